"""The main object of a picture, cut out and stood on a coloured form, beside the slide's text."""

import functools

from box import Box
from looks import LOOKS, PLAIN
from pictures import plant
from store import canvases

FIRST_INDEX = 900

sample = functools.cache(lambda: plant(200, 250))


def stand(c, box):
    """The sample keeps its form; the place is the whole box."""
    spare = 50 * (box.w / box.h / 0.8 - 1)
    crop = (-spare, 0, -spare, 0) if spare > 0 else (0, 100 - 80 * box.h / box.w, 0, 0)
    c.picture(*box, sample(), crop, unit=("d", "1"), fit="stand")


def disc(look, c, body):
    text, room = body.split(body.w * 0.48, 24)
    side = min(room.w, room.h) * 0.94
    c.shape(*Box.square(room.cx, room.cy, side), "accent1 @16", geometry="ellipse", name="Panel")
    c.shape(*Box.square(room.cx, room.cy, side * 0.78), "accent1 @45", geometry="ellipse", name="Panel")
    stand(c, Box.square(room.cx, room.cy, side * 0.88))
    look.passage(c, text, 22, "list")


def arch(look, c, body):
    room, text = body.split(body.w * 0.44, 36)
    c.shape(*room.inset(room.w * 0.1, 56, None, 0), "accent1 @40", geometry="round2SameRect",
            adjust={"adj1": 50000, "adj2": 0}, name="Panel")
    c.rule(room.x, room.bottom, room.right, room.bottom, "accent1", 2)
    stand(c, room.inset(0, 6, 0, 1))
    look.passage(c, text, 22, "list")


def panel(look, c, body):
    """It rises above the panel that carries the text."""
    plate = body.inset(0, 76, 0, 0)
    look.plate(c, plate, look.panel)
    look.passage(c, plate.inset(32, 16, body.w * 0.48, 16), 22, "list", ink=look.on_panel)
    stand(c, body.inset(body.w * 0.55, 0, 24, 0))


def stage(look, c, body):
    look.card(c, body)
    room, text = body.inset(24, 18).split(body.w * 0.44, 28)
    c.shape(room.x, room.bottom - 56, room.w, 56, "accent1 @40", geometry="ellipse", name="Panel")
    stand(c, room.inset(20, 0, 20, 22))
    look.passage(c, text, 22, "list")


def make(store):
    for look, new in canvases([*LOOKS, PLAIN]):
        for draw in (disc, arch, panel, stage):
            slide = new()
            draw(look, slide, look.frame(slide))
            store.add(look, slide, "cutout", f"cutout-{draw.__name__}", "list", 1, takes="cutout", letters=(0, 400))
