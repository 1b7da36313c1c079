#!/usr/bin/env python3
"""Lays what belongs to an installation beside the program: the looks as presentation templates with a picture inside, and
plain slides to start from. installed.py DESIGNS TEMPLATES PRESETS."""

import json
import pathlib
import sys
import zipfile

from canvas import Canvas
from look import TITLE
from looks import PLAIN
from package import Master
from store import SCREENS

RELATIONS = "_rels/.rels"
TYPES = "[Content_Types].xml"
THUMBNAIL = ('<Relationship Id="rId99" Type="http://schemas.openxmlformats.org/package/2006/relationships/metadata/thumbnail" '
             'Target="docProps/thumbnail.png"/></Relationships>')
PRESETS = ("body", "two", "comparison", "picture", "wide", "text")


PROMPTS = {"title": TITLE, "body": "Add text", "pic": "Add a picture"}


def preset(layout):
    """A slide whose places are those of its layout."""
    slide = Canvas(layout.width, layout.height)
    slide.layout = layout
    for item in layout.items:
        if item["placeholder"] and item["placeholder"][0] in PROMPTS:
            prompt = PROMPTS[item["placeholder"][0]]
            slide.text(*item["box"], prompt, item["size"], placeholder=item["placeholder"], name=item["name"])
            slide.items[-1].update(follows_layout=True, prompt=prompt)
    return slide


def write_template(deck, picture, target):
    with zipfile.ZipFile(deck) as source, zipfile.ZipFile(target, "w", zipfile.ZIP_DEFLATED) as template:
        for name in source.namelist():
            data = source.read(name)
            if name == TYPES:
                data = data.replace(b"presentationml.presentation.main+xml", b"presentationml.template.main+xml")
            if name == RELATIONS:
                data = data.replace(b"</Relationships>", THUMBNAIL.encode())
            template.writestr(name, data)
        template.writestr("docProps/thumbnail.png", picture.read_bytes())


def main(designs, templates, presets):
    for folder in (templates, presets):
        folder.mkdir(parents=True, exist_ok=True)
    (presets / "manifest.json").write_text(json.dumps({"name": presets.name, "version": "1.0.0.0"}))
    for design in json.loads((designs / "designs.json").read_text()):
        if design["kind"] == "design" and design["look"] != PLAIN.name:
            name = design["look"] + (" 4x3" if design["screen"] == "4:3" else "")
            picture = designs / design["thumbnail"].replace(".jpg", ".png")
            write_template(designs / design["file"], picture, templates / f"{name}.potx")
    for size in SCREENS.values():
        layouts = PLAIN.layouts(*size)
        master = Master(PLAIN, size, layouts, {})
        for number, name in enumerate(PRESETS, 1):
            (presets / f"{number}-{name}-{size[0]}.pptx").write_bytes(master.deck([preset(layouts[name])], name))


if __name__ == "__main__":
    main(*map(pathlib.Path, sys.argv[1:]))
