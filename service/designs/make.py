#!/usr/bin/env python3
"""Makes the designs that the service hands out: make.py FOLDER."""

import json
import pathlib
import sys

from canvas import FLAG, Canvas
from diagrams import STYLES, diagram
from features import Features
from looks import LOOKS
from package import deck, md5
from pictures import crop_landscape, landscape, logo, plant

SCREENS = {"16:9": (960, 540), "4:3": (720, 540)}
KINDS = ("title", "contents", "sectionTitle", "text", "endPage")
COUNTS = range(2, 7)
FIRST_LOOK = 20260001
FIRST_FEATURE = 20260101
FIRST_DIAGRAM = 20260201


class Store:
    """Writes files under names that change with their content, and remembers them in designs.json."""

    def __init__(self, folder):
        self.folder = folder
        self.designs = []
        self.names = set()
        self.layouts = {}  # (look, size) -> name -> layout
        self.sheets = {}  # (look, size) -> (slide, name of its picture), for thumbnails.py

    def write(self, data, stem, ending):
        name = f"{stem}-{md5(data)[:12]}.{ending}"
        (self.folder / name).write_bytes(data)
        self.names.add(name)
        return name

    def add(self, look, slide, layout, category, number, index, kind, items=0, **entry):
        """One slide with its marks as a file of its own."""
        template = {"OVO_VQ_TEMPLATE_CATEGORY": category, "OVO_VQ_TEMPLATE_INDEX": number, "OVO_VQ_TAG_VERSION": "3.0"}
        slide.unit_tags = template
        slide.tags.update({**template, "OVO_VQ_BEAUTIFY_FLAG": FLAG, "OVO_VQ_SLIDE_ID": f"{category}{number}_{index}",
                           "OVO_VQ_SLIDE_INDEX": index, "OVO_VQ_SLIDE_TYPE": kind if kind in KINDS else "text"})
        if items:
            slide.tags.update({"OVO_VQ_SLIDE_ITEM_CNT": items, "OVO_VQ_DIAGRAM_GROUP_CODE": "l1-1"})
        sheet = look, (slide.width, slide.height)
        if sheet not in self.layouts:
            self.layouts[sheet] = look.layouts(*sheet[1])
        layouts = self.layouts[sheet]
        slide.layout = layouts[layout]
        data = deck(look, [slide], layouts, {**template, "OVO_VQ_BEAUTIFY_FLAG": FLAG}, f"{look.name} {kind}")

        screen = next(name for name, size in SCREENS.items() if size == (slide.width, slide.height))
        stem = "-".join(filter(None, (look.name.lower(), kind.lower() + str(items or ""), entry.get("variant", ""),
                                      screen.replace(":", "x"))))
        name = self.write(data, stem, "pptx")
        self.sheets.setdefault(sheet, []).append((slide, name.replace(".pptx", ".png")))
        self.designs.append({"id": 1000 + len(self.designs), "kind": kind, "items": items, "screen": screen,
                             "look": look.name, "category": category, "number": number, "index": index, **entry,
                             "shapes": slide.units, "file": name, "thumbnail": name.replace(".pptx", ".jpg"),
                             "md5": md5(data), "size": len(data)})

    def finish(self):
        for old in self.folder.iterdir():
            if old.is_file() and old.name not in self.names and old.with_suffix(".pptx").name not in self.names:
                old.unlink()
        (self.folder / "designs.json").write_text(json.dumps(self.designs, indent=1))

        # One deck for each look and size: painting it is far quicker than painting each design by itself.
        sheets = self.folder / "sheets"
        sheets.mkdir(exist_ok=True)
        for (look, (width, height)), slides in self.sheets.items():
            stem = sheets / f"{look.name.lower()}-{width}x{height}"
            stem.with_suffix(".pptx").write_bytes(
                deck(look, [slide for slide, _ in slides], self.layouts[look, (width, height)], {}, look.name))
            stem.with_suffix(".json").write_text(json.dumps([name for _, name in slides]))


def arrange_beside_picture(slide, look, count, photo):
    """The look's arrangement on the left part of the slide, and a place for the user's pictures, tables or charts."""
    width = slide.width
    slide.width = width * 0.62
    look.text(slide, count)
    left, slide.width = slide.width - 10, width
    room, height = width - left - look.margin(slide), slide.height - 112
    slide.picture(left, 56, room, height, photo, crop_landscape(room, height, 62), unit=("d", "1"))


def keep_head(slide, look, gap):
    """Leaves the head of the look's text slides; answers the free room below or beside it."""
    look.text(slide, 3)
    head = next(i for i, item in enumerate(slide.items) if item["placeholder"])
    del slide.items[head + 1:]
    del slide.units[1:]
    x, y, w, h = slide.items[head]["box"]
    m = look.margin(slide)
    left, top = (x + w + 60, 56) if h > 100 else (m, y + h + gap)
    return left, top, slide.width - m - left, slide.height - 54 - top


def arrange_picture(slide, look, photo):
    """The place for the user's pictures, tables or charts under the look's head."""
    left, top, width, height = keep_head(slide, look, 18)
    slide.picture(left, top, width, height, photo, crop_landscape(width, height), unit=("d", "1"))


def arrange_list(slide, look, photo=None):
    """One place for a list of any length under the look's head; beside it perhaps one for pictures."""
    left, top, width, height = keep_head(slide, look, 22)
    if photo:
        side = width * 0.42
        slide.picture(left + width - side, top, side, height, photo, crop_landscape(side, height, 62), unit=("d", "1"))
        width -= side + 24
    slide.shape(left, top, width, height, "bg2", name="Card")
    slide.shape(left, top, 6, height, "accent1")
    look.detail(slide, 1, left + 34, top + 28, width - 62, height - 56, 20, anchor="ctr", spacing=130)


def add_look(store, look, number, size, photo):
    def add(kind, count=0, beside=None):
        slide = Canvas(*size)
        if kind == "text" and count == 1:
            arrange_list(slide, look, beside)
        elif beside and not count:
            arrange_picture(slide, look, beside)
        elif beside:
            arrange_beside_picture(slide, look, count, beside)
        else:
            arrange = {"title": look.title, "contents": look.contents, "sectionTitle": look.section, "text": look.text,
                       "endPage": look.end}[kind]
            arrange(slide, *([count] if count else []))
        index = KINDS.index(kind) * 10 + count + (50 if beside else 0)
        store.add(look, slide, kind, "custom", number, index, kind, count, objects=bool(beside),
                  variant="picture" if beside else "")

    for kind in ("title", "sectionTitle", "endPage"):
        add(kind)
    add("text", 0, photo)
    add("text", 1)
    add("text", 1, photo)
    for count in COUNTS:
        add("contents", count)
        add("text", count)
        add("text", count, photo)


def add_features(store, look, size, photos):
    features = Features()
    for number, style in enumerate(STYLES, FIRST_DIAGRAM):
        for count in COUNTS:
            for kind in ("diagram", "textToDiagram") if (number, count) == (FIRST_DIAGRAM, 4) else ("diagram",):
                store.add(look, diagram(style, count, size), "text", "diagram", number, count, kind, count, variant=style[0])
    for number, (kind, arrange) in enumerate((("table", features.table), ("carousel", features.carousel),
                                              ("collage", features.collage)), FIRST_FEATURE):
        slide = Canvas(*size)
        arrange(slide, *([photos] if kind != "table" else []))
        if kind == "carousel":
            slide.tags["OVO_VQ_UNIT_FLASH_PICTURE_TYPE"] = 0
        store.add(look, slide, "text", "mixed", number, 1, kind)


def text_units(look, size):
    """The file from which clients take the format of outline levels that a design lacks: slides 7 and 8 hold it."""
    layouts = look.layouts(*size)
    slides = []
    for number in range(1, 9):
        slide = Canvas(*size)
        slide.layout = layouts["text"]
        sizes = (20, 18, 16, 14, 14, 12, 12, 12, 12) if number < 8 else (18, 16, 14, 14, 12, 12, 12, 10, 10)
        slide.outline(40, 30, size[0] - 80, size[1] - 60, sizes)
        slides.append(slide)
    return deck(look, slides, layouts, {}, "Text formats")


def main(folder):
    folder.mkdir(parents=True, exist_ok=True)
    store = Store(folder)
    photos = [landscape(hour=hour) for hour in ("morning", "evening", "noon")]
    for size in SCREENS.values():
        for number, look in enumerate(LOOKS):
            add_look(store, look, FIRST_LOOK + number, size, photos[number % 3])
        add_features(store, LOOKS[0], size, photos)

    for name, data in (("photo", photos[0]), ("logo", logo()), ("plant", plant())):
        store.write(data, name, "png")
    (folder / "text_uint_calculation.pptx").write_bytes(text_units(LOOKS[0], SCREENS["16:9"]))
    store.names.add("text_uint_calculation.pptx")
    store.finish()


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1]))
