"""The icons, as drawings in a colour that can be seen on light and dark grounds, and their list."""

import json

from icon_shapes import icons
from package import md5

COLOR = "#6E7F96"


def make(store):
    records = []
    for icon in icons().values():
        data = icon.svg(COLOR).encode()
        records.append({"id": icon.name, "words": f"{icon.name.replace('-', ' ')} {icon.words}", "file": store.write(data, icon.name, "svg"),
                        "md5": md5(data), "size": len(data)})
    store.write_as("icons.json", json.dumps(records, ensure_ascii=False).encode())
