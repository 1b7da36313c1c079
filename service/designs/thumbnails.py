#!/usr/bin/env python3
"""Has the application paint the designs that galleries show: thumbnails.py FOLDER PROGRAM."""

import json
import os
import pathlib
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor


def paint(program, folder, sheet):
    names = json.loads(sheet.with_suffix(".json").read_text())
    if all((folder / name).exists() for name in names):
        return
    with tempfile.TemporaryDirectory(dir=folder) as pictures:
        subprocess.run([program, sheet, "--pictures", pictures], check=True,
                       env={**os.environ, "QT_QPA_PLATFORM": "offscreen", "XDG_RUNTIME_DIR": pictures})
        for number, name in enumerate(names, 1):
            os.replace(pathlib.Path(pictures) / f"slide-{number}.png", folder / name)


def main(folder, program):
    with ThreadPoolExecutor(4) as pool:
        list(pool.map(lambda sheet: paint(program, folder, sheet), (folder / "sheets").glob("*/*.pptx")))


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1]), sys.argv[2])
