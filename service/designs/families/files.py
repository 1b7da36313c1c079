"""Files that are no designs: sample pictures, the formats of outline levels, and how often clients show tips."""

import json

from canvas import Canvas
from looks import LOOKS
from pictures import landscape, logo, plant
from store import SCREENS

SIZES = (20, 18, 16, 14, 14, 12, 12, 12, 12)
BULLETS = [f'<a:buFont typeface="Arial"/><a:buChar char="{mark}"/>' for mark in "•–▪◦"]
NUMBERS = [f'<a:buFont typeface="+mj-lt"/><a:buAutoNum type="{style}"/>'
           for style in ("arabicPeriod", "alphaLcParenR", "romanLcPeriod", "arabicParenBoth")]


# For each model, and for all together.
TIPS = {model: {"weekly": 3, "daily": 1, "process": 1} for model in ("total", "timeline", "numdgm", "cover", "dynamicNum")}


def text_units(master, size):
    """Clients take from it the format of levels that a design lacks: bullets from slide 7, numbers from slide 8. They stop
    reading at the first paragraph of another kind, and want the first four levels to differ."""
    slides = [Canvas(*size) for _ in range(8)]
    for slide in slides:
        slide.layout = master.layouts["blank"]
    for slide, marks in zip(slides[6:], (BULLETS, NUMBERS)):
        slide.outline(40, 30, size[0] - 80, size[1] - 60, [(points, marks[i % 4]) for i, points in enumerate(SIZES)])
    return master.deck(slides, "Text formats")


def make(store):
    for name, data in (("photo", landscape()), ("logo", logo()), ("plant", plant())):
        store.write(data, name, "png")
    store.write_as("tips.json", json.dumps({"tips_after_n_days": 0, **TIPS}).encode())
    size = SCREENS["16:9"]
    store.write_as("text_uint_calculation.pptx", text_units(store.master(LOOKS[0], size), size))
