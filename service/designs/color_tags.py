"""What a unit has on record about its colours, so that its diagram can take other ones item by item."""

import json

INDEXES = {name: number for number, name in enumerate(
    "dk1 lt1 dk2 lt2 accent1 accent2 accent3 accent4 accent5 accent6 hlink folHlink tx1 bg1 tx2 bg2".split(), 1)}
LEAVE = 1


def names_in(paint):
    """The theme colours of an ink or a gradient."""
    inks = [] if not paint else [paint] if isinstance(paint, str) else paint[1:]
    return {ink.split()[0] for ink in inks}


def item_of(unit):
    """From 1. What belongs to no item is coloured with the first one; None for what is no part of a diagram."""
    kind, index = unit[:2]
    parts = index.split("_")
    if "_" not in kind or len(parts) not in (3, 4):
        return None if "_" not in kind else 1
    return int(parts[1] if kind[0] == "\u03b5" else parts[-2])  # what shows a number stands in a container of its own


def item_inks(shapes):
    """The one ink of each item, in their order. Empty when they all have the same, or when one has none or several."""
    accents, dark = {}, set()
    for shape in shapes:
        if item := item_of(shape["unit"]):
            names = names_in(shape["fill"]) | names_in(shape["line"]) | names_in(shape["ink"])
            accents.setdefault(item, set()).update(name for name in names if name.startswith("accent"))
            if "tx2" in names:
                dark.add(item)
    inks = [accents.get(item) or ({"tx2"} if item in dark else set()) for item in range(1, max(accents, default=0) + 1)]
    if any(len(names) != 1 for names in inks) or len(set().union(*inks)) < 2:
        return []
    return [min(names) for names in inks]


def color_record(ink, own):
    name, *changes = ink.split()
    index = INDEXES["accent1" if name == own == "tx2" else name]  # only accents follow their item
    record = {"colorType": 1, "foreColorIndex": index, "brightness": 0, "transparency": 0}
    for change in changes:
        if change[0] == "@":
            record["transparency"] = (100 - int(change[1:])) / 100
        else:
            record["brightness"] = int(change) / 100
    return record


def paint_record(paint, own, solid="solid", gradient_type=3):
    if not paint:
        return {"type": 0}
    if isinstance(paint, str):
        return {"type": 1, solid: color_record(paint, own)}
    stops = paint[1:]
    return {"type": gradient_type, "gradient": [{**color_record(stop, own), "pos": 100000 * i // (len(stops) - 1) / 100000}
                                                for i, stop in enumerate(stops)]}


def color_tags(unit, fill, line, ink, inks):
    item = item_of(unit)
    own = inks[item - 1] if item and inks else None
    match = {"shape": {"fill": paint_record(fill, own), "line": paint_record(line, own, "solidLine", 2)},
             "text": {"fill": paint_record(ink, own)}}
    used = {"theme_color_indexes": [INDEXES[name] for name in inks] or [LEAVE]}
    return {"OVO_VQ_DIAGRAM_COLOR_MATCH_VALUE": json.dumps(match, separators=(",", ":")),
            "OVO_VQ_DIAGRAM_USE_COLOR_VALUE": json.dumps(used, separators=(",", ":"))}
