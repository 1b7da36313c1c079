"""Tells clients that fill a design by themselves how its texts may grow, and which must have letters of one size."""

import json
from urllib.parse import quote

SMALLEST_LETTERS = 12  # points
TOP_EDGE, HEIGHT = 4, 128
OFFSET, RATIO = 0, 1
SAME_LETTERS = 512
CLEARANCE = 6  # points that a text keeps to what is below it
LOWEST = 44  # points above the slide's lower edge; the footers follow


def capacity(item):
    """The letters that a box holds."""
    line = item["size"] * 1.2 * item["style"]["spacing"] / 100
    return max(1, int(item["box"].h / line)) * int(item["box"].w / (item["size"] * 0.55))


def floor_below(canvas, item):
    """How far down a text may reach: to the next shape, or to the end of its card."""
    box, floor = item["box"], canvas.height - LOWEST
    for other in canvas.items:
        there = other["box"]
        if other is item or there.x >= box.right or there.right <= box.x:
            continue
        if there.y >= box.bottom - 0.5:
            floor = min(floor, there.y - CLEARANCE)
        elif there.holds(box):
            floor = min(floor, there.bottom - CLEARANCE)
    return max(floor, box.bottom)


def constrain(canvas, first_id):
    """Ranges are measured from the text's own box, so they hold wherever and at whatever size the design is put."""
    def relative(number, measure, kind, least, most):
        return {"shapes": [number], "paramRelativePosType": measure, "paramRelativeValueType": kind, "minValue": least,
                "maxValue": most}

    areas, headings, details = [], [], []
    texts = [item for item in canvas.places() if item["prompt"] and not item["placeholder"] and item["role"] != "number"]
    for number, item in enumerate(texts, first_id):
        item["marks"].update({"OVO_VQ_UNIT_ADJUSTLAYOUT_ID": number, "OVO_VQ_UNIT_PRESET_TEXT_LEN": capacity(item),
                              "OVO_VQ_UNIT_PRESET_TEXT_FONT_MINSIZE": SMALLEST_LETTERS})
        if item["role"] in ("heading", "entry"):
            headings.append(number)
            continue
        details.append(number)
        # Clients take all the room at once: a text that doesn't hang from its top would slip away from its mark.
        growth = (floor_below(canvas, item) - item["box"].y) / item["box"].h if item["style"]["anchor"] == "t" else 1
        areas.append({"shapes": [number], "constraintT": relative(number, TOP_EDGE, OFFSET, 0, 0),
                      "constraintH": relative(number, HEIGHT, RATIO, 1, round(growth, 3))})
    if not texts:
        return
    series = [{"areagroup": [{"shapes": [number]} for number in numbers], "paramRelativePosType": SAME_LETTERS}
              for numbers in (headings, details) if len(numbers) > 1]
    document = {"slideConstraint": {"singleAreas": areas, "seriesAreas": series}}
    canvas.tags["OVO_VQ_SLIDE_CONSTRAINT"] = quote(json.dumps(document, separators=(",", ":")))
