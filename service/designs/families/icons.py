"""The icons, as drawings in a colour that can be seen on light and dark grounds, as shapes on slides, and their list."""

import json

from canvas import Canvas
from icon_shapes import icons
from looks import PLAIN
from package import Master, md5

COLOR = "#6E7F96"
SIZE, SIDE = (960, 540), 64


def file_record(store, data, stem, ending):
    return {"file": store.write(data, stem, ending), "md5": md5(data), "size": len(data)}


def on_slide(master, icon):
    """As one shape in the first accent."""
    _, _, width, height = icon.box()
    scale = SIDE / max(width, height)
    box = (SIZE[0] - width * scale) / 2, (SIZE[1] - height * scale) / 2, width * scale, height * scale
    slide = Canvas(*SIZE)
    slide.layout = master.layouts["blank"]
    slide._add("Icon", ("i", "1"), box, 0, "", icon.geometry(*box[2:]), "accent1", None, 1, False)
    return master.deck([slide], icon.name)


def make(store):
    master = Master(PLAIN, SIZE, {"blank": Canvas(*SIZE, "blank")}, {})
    records = []
    for number, icon in enumerate(icons().values(), 1):
        records.append({"id": icon.name, "number": number, "words": f"{icon.name.replace('-', ' ')} {icon.words}",
                        **file_record(store, icon.svg(COLOR).encode(), icon.name, "svg"),
                        "slide": file_record(store, on_slide(master, icon), f"icon-{icon.name}", "pptx")})
    store.write_as("icons.json", json.dumps(records, ensure_ascii=False).encode())
