#!/usr/bin/env python3
"""Has the application paint the designs that galleries show, in English and Chinese: thumbnails.py FOLDER PROGRAM."""

import itertools
import json
import os
import pathlib
import re
import subprocess
import sys
import tempfile
import zipfile
from concurrent.futures import ThreadPoolExecutor
from xml.sax.saxutils import escape, unescape


def translate(sheet, words, target):
    def text(match):
        return f"<a:t>{escape(words.get(unescape(match[1]), unescape(match[1])))}</a:t>"

    with zipfile.ZipFile(sheet) as deck, zipfile.ZipFile(target, "w") as copy:
        for name in deck.namelist():
            data = deck.read(name)
            if name.startswith("ppt/slides/slide"):
                data = re.sub("<a:t>([^<]*)</a:t>", text, data.decode()).encode()
            copy.writestr(name, data)


def paint(program, folder, sheet, words):
    names = json.loads(sheet.with_suffix(".json").read_text())
    if words:
        names = [name.replace(".png", "-zh.png") for name in names]
    if all((folder / name).exists() for name in names):
        return
    with tempfile.TemporaryDirectory(dir=folder) as pictures:
        deck = sheet
        if words:
            deck = pathlib.Path(pictures) / "sheet.pptx"
            translate(sheet, words, deck)
        subprocess.run([program, deck, "--pictures", pictures], check=True,
                       env={**os.environ, "QT_QPA_PLATFORM": "offscreen", "XDG_RUNTIME_DIR": pictures})
        for number, name in enumerate(names, 1):
            os.replace(pathlib.Path(pictures) / f"slide-{number}.png", folder / name)


def main(folder, program):
    chinese = json.loads((folder / "samples.json").read_text())
    sheets = itertools.product((folder / "sheets").glob("*/*.pptx"), ({}, chinese))
    with ThreadPoolExecutor(4) as pool:
        list(pool.map(lambda one: paint(program, folder, *one), sheets))


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1]), sys.argv[2])
