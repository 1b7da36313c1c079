#!/usr/bin/env python3
"""Makes the designs that the service hands out.

make.py FOLDER family NAME    the files of families/NAME.py, and their list
make.py FOLDER join NAME...   designs.json from these families' lists

A family has `make(store)`. FIRST_INDEX keeps the numbers of its slides within a look apart from those of other
families. With IN_GALLERY, pages show its designs as they are, and their thumbnails are painted during the build."""

import importlib
import json
import pathlib
import re
import shutil
import sys

FIRST_ID = 1000
HERE = pathlib.Path(__file__).resolve().parent


def make_family(folder, name):
    from store import Store  # joining needs none of the drawing

    family = importlib.import_module(f"families.{name}")
    lists, sheets = folder / "lists", folder / "sheets" / name
    lists.mkdir(parents=True, exist_ok=True)
    store = Store(folder, getattr(family, "FIRST_INDEX", 0))
    family.make(store)
    shutil.rmtree(sheets, ignore_errors=True)
    if getattr(family, "IN_GALLERY", False):
        store.write_sheets(sheets)

    # The build makes a family again when one of the scripts that it used has changed.
    target = lists / f"{name}.json"
    paths = (pathlib.Path(module.__file__).resolve() for module in sys.modules.values() if getattr(module, "__file__", None))
    scripts = " ".join(str(path).replace(" ", "\\ ") for path in paths if HERE in path.parents)
    target.with_suffix(".d").write_text(str(target).replace(" ", "\\ ") + f": {scripts}\n")
    target.write_text(json.dumps({"designs": store.designs, "files": store.files}))


def join(folder, names):
    lists = [json.loads((folder / "lists" / f"{name}.json").read_text()) for name in names]
    designs = [design for family in lists for design in family["designs"]]
    taken = {}
    for number, design in enumerate(designs, FIRST_ID):
        design.setdefault("id", number)  # clients know some by an id of their own
        other = taken.setdefault(tuple(design[key] for key in ("category", "number", "index", "screen")), design)
        if other is not design:
            sys.exit(f"{design['file']} and {other['file']} have the same slide id")

    stems = {pathlib.Path(name).stem for family in lists for name in family["files"]}
    for path in folder.iterdir():
        stem = path.stem.removesuffix("-zh")
        if re.search("-[0-9a-f]{12}$", stem) and stem not in stems:
            path.unlink()
    shutil.copy(HERE / "words" / "samples.json", folder)
    lines = ",\n".join(json.dumps(design, separators=(",", ":")) for design in designs)
    (folder / "designs.json").write_text(f"[{lines}]\n")


if __name__ == "__main__":
    _, target, action, *families = sys.argv
    if action == "family":
        make_family(pathlib.Path(target), *families)
    else:
        join(pathlib.Path(target), families)
