#!/usr/bin/env python3
"""Makes the designs that the service hands out: make.py FOLDER."""

import json
import pathlib
import sys

from canvas import FLAG, Canvas
from looks import LOOKS
from package import deck, md5
from pictures import landscape

SCREENS = {"16:9": (960, 540), "4:3": (720, 540)}
KINDS = ("title", "contents", "sectionTitle", "text", "endPage")
COUNTS = range(2, 7)
FIRST_NUMBER = 20260001


class Store:
    """Writes files under names that change with their content, and remembers them in designs.json."""

    def __init__(self, folder):
        self.folder = folder
        self.designs = []

    def add(self, data, stem, **entry):
        digest = md5(data)
        name = f"{stem}-{digest[:12]}.pptx"
        (self.folder / name).write_bytes(data)
        self.designs.append({"id": 1000 + len(self.designs), **entry, "file": name,
                             "thumbnail": name.replace(".pptx", ".jpg"), "md5": digest, "size": len(data)})


def arrange_beside_picture(slide, look, count, photo):
    """The look's arrangement on the left part of the slide, and a place for the user's pictures, tables or charts."""
    width = slide.width
    slide.width = width * 0.62
    look.text(slide, count)
    left, slide.width = slide.width - 10, width
    room, height = width - left - look.margin(slide), slide.height - 112
    visible = 100 * (room / height) / (4 / 3)  # of a photo of 4:3, in percent of its width
    slide.picture(left, 56, room, height, photo, (62 - visible / 2, 0, 38 - visible / 2, 0), unit=("d", "1"))


def add_design(store, look, number, kind, count, screen, photo=None):
    slide = Canvas(*SCREENS[screen])
    template = {"OVO_VQ_TEMPLATE_CATEGORY": "custom", "OVO_VQ_TEMPLATE_INDEX": number, "OVO_VQ_TAG_VERSION": "3.0"}
    fill = {"title": look.title, "contents": look.contents, "sectionTitle": look.section, "text": look.text,
            "endPage": look.end}[kind]
    slide.unit_tags = template
    if photo:
        arrange_beside_picture(slide, look, count, photo)
    else:
        fill(slide, *([count] if count else []))
    index = KINDS.index(kind) * 10 + count + (50 if photo else 0)
    slide.tags = {**template, "OVO_VQ_BEAUTIFY_FLAG": FLAG, "OVO_VQ_SLIDE_ID": f"custom{number}_{index}",
                  "OVO_VQ_SLIDE_INDEX": index, "OVO_VQ_SLIDE_TYPE": kind}
    if count:
        slide.tags["OVO_VQ_SLIDE_ITEM_CNT"] = count
        slide.tags["OVO_VQ_DIAGRAM_GROUP_CODE"] = "l1-1"

    layouts = look.layouts(*SCREENS[screen])
    slide.layout = layouts[kind]
    data = deck(look, slide, layouts, {**template, "OVO_VQ_BEAUTIFY_FLAG": FLAG}, f"{look.name} {kind}")
    stem = f"{look.name.lower()}-{kind.lower()}{count or ''}{'-picture' if photo else ''}-{screen.replace(':', 'x')}"
    store.add(data, stem, kind=kind, items=count, screen=screen, objects=bool(photo), look=look.name,
              category="custom", number=number, index=index, shapes=slide.units)


def main(folder):
    folder.mkdir(parents=True, exist_ok=True)
    store = Store(folder)
    photos = [landscape(hour=hour) for hour in ("morning", "evening", "noon")]
    for number, look in enumerate(LOOKS, FIRST_NUMBER):
        for screen in SCREENS:
            for kind in ("title", "sectionTitle", "endPage"):
                add_design(store, look, number, kind, 0, screen)
            for kind in ("contents", "text"):
                for count in COUNTS:
                    add_design(store, look, number, kind, count, screen)
            for count in COUNTS:
                add_design(store, look, number, "text", count, screen, photos[number % 3])

    known = {entry["file"] for entry in store.designs}
    for old in folder.glob("*.pptx"):
        if old.name not in known:
            old.unlink()
    (folder / "designs.json").write_text(json.dumps(store.designs, indent=1))


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1]))
