"""Where a family puts what it has made: files under names that change with their content, and the list of them."""

import json

from box import Box
from canvas import FLAG, Canvas
from checks import faults
from constraints import constrain
from package import Master, md5

SCREENS = {"16:9": (960, 540), "4:3": (720, 540)}
SLIDE_TYPES = ("title", "contents", "sectionTitle", "text", "endPage")


def template_tags(category, number):
    return {"OVO_VQ_TEMPLATE_CATEGORY": category, "OVO_VQ_TEMPLATE_INDEX": number, "OVO_VQ_TAG_VERSION": "3.0"}


def canvases(looks):
    """For each look and screen, the look and what makes an empty slide."""
    for size in SCREENS.values():
        for look in looks:
            yield look, lambda size=size: Canvas(*size)


def fill_name(grounds):
    """The fill right below a text; of a gradient its middle."""
    fill = grounds[-1] if grounds else ""
    return fill if isinstance(fill, str) else fill[len(fill) // 2]


def describe_place(slide, item):
    place = {"role": item["role"], "box": item["box"].rounded(), **item["facts"]}
    if item["ink"]:
        place.update(size=item["size"], ink=item["ink"], ground=fill_name(slide.grounds(item)))
        place.update(item.get("style") or {}, **{key: item[key] for key in ("font", "bold", "caps") if item.get(key)})
    if item["id"]:
        place.update(type=item["unit"][0], index=item["unit"][1], shape=item["id"])
    if item["item"]:
        place["item"] = item["item"]
    return place


def describe(slide, own):
    """What the service must know of a slide to choose and to fill it."""
    places = slide.places()
    texts = [item["box"] for item in places if item["item"] and item["role"] not in ("heading", "object")]
    objects = [item for item in places if item["role"] == "object"]
    numerals = [item for item in slide.items if item["name"] == "Number" and not item["role"]]
    beside = max((sum(box.y < one.cy < box.bottom for box in texts) for one in texts), default=1)
    beside += any(item["box"].y < one["box"].cy < item["box"].bottom for item in objects for one in places if one["ink"])
    entry = {"shapes": [describe_place(slide, item) for item in places], "numbered": bool(numerals), "columns": beside,
             "objects": bool(objects), "objectCount": len(objects), "own": own}
    if slide.first_of_body is not None:
        entry["body"] = {"box": slide.body_box().rounded(), "first": slide.items[slide.first_of_body]["id"]}
        numbers = sorted({item["item"] for item in slide.items if item["item"]})
        entry["itemShapes"] = [[item["id"] for item in slide.items if item["item"] == number] for number in numbers]
        entry["body"]["drawn"] = Box.around(item["box"] for item in slide.items[slide.first_of_body:]).rounded()
    if slide.spare:
        entry["spare"] = [describe_place(slide, item) for item in slide.spare]
    if own:
        entry["labels"] = [{"shape": item["id"], "ink": item["ink"], "ground": fill_name(slide.grounds(item))}
                           for item in numerals]
    return entry


class Store:
    def __init__(self, folder, first_index):
        self.folder = folder
        self.first_index = first_index
        self.designs = []
        self.files = []
        self.counts = {}  # (look, screen) -> slides so far
        self.masters = {}  # (look, size) -> Master
        self.sheets = {}  # Master -> (slide, name of its picture)

    def write(self, data, stem, ending):
        return self.write_as(f"{stem}-{md5(data)[:12]}.{ending}", data)

    def write_as(self, name, data):
        (self.folder / name).write_bytes(data)
        self.files.append(name)
        return name

    def master(self, look, size):
        """A look has one master in all its files, so that a presentation needs it only once."""
        if (look, size) not in self.masters:
            tags = {**template_tags("custom", look.number), "OVO_VQ_BEAUTIFY_FLAG": FLAG}
            self.masters[look, size] = Master(look, size, look.layouts(*size), tags)
        return self.masters[look, size]

    def add(self, look, slide, kind, arrangement, holds, items=0, template=None, variant=None, own=False, **entry):
        """One slide with its marks as a file of its own. `template`: category, number and index, where it is not one of
        the look's own slides. `entry`: more for the list."""
        size = slide.width, slide.height
        screen = next(name for name, known in SCREENS.items() if known == size)
        variant = f"{arrangement}-{holds}" if variant is None else variant
        stem = "-".join(filter(None, (look.name.lower(), kind.lower() + str(items or ""), variant, screen.replace(":", "x"))))
        for fault in faults(look, slide, own):
            raise ValueError(f"{stem}: {fault}")

        count = self.counts[look, screen] = self.counts.get((look, screen), 0) + 1
        category, number, index = template or ("custom", look.number, self.first_index + count)
        slide_type = kind if kind in SLIDE_TYPES else "text"
        slide.unit_tags = template_tags(category, number)
        slide.tags.update({**slide.unit_tags, "OVO_VQ_BEAUTIFY_FLAG": FLAG, "OVO_VQ_SLIDE_ID": f"{category}{number}_{index}",
                           "OVO_VQ_SLIDE_INDEX": index, "OVO_VQ_SLIDE_TYPE": slide_type})
        if any(item["item"] for item in slide.items):
            slide.tags.update({"OVO_VQ_SLIDE_ITEM_CNT": items, "OVO_VQ_DIAGRAM_GROUP_CODE": f"{slide.graphic or 'l'}1-1"})
        constrain(slide, 101 if kind in ("diagram", "smartdiagram") else 1)  # a diagram may join another design on a slide

        master = self.master(look, size)
        slide.layout = master.layouts[f"bare {slide_type}"]
        data = master.deck([slide], f"{look.name} {kind}")
        name = self.write(data, stem, "pptx")
        self.sheets.setdefault(master, []).append((slide, name.replace(".pptx", ".png")))
        self.designs.append({"kind": kind, "arrangement": arrangement, "holds": holds, "items": items, "ordered": False,
                             "screen": screen, "look": look.name, "variant": variant, "category": category,
                             "number": number, "index": index, **describe(slide, own or look.own), **entry,
                             "file": name,
                             "thumbnail": name.replace(".pptx", ".jpg"), "md5": md5(data), "size": len(data)})

    def write_sheets(self, folder):
        """One deck for each look and size: painting it is far quicker than painting each design by itself."""
        folder.mkdir(parents=True)
        for number, (master, slides) in enumerate(self.sheets.items()):
            (folder / f"{number}.pptx").write_bytes(master.deck([slide for slide, _ in slides], "Sheet"))
            (folder / f"{number}.json").write_text(json.dumps([name for _, name in slides]))
