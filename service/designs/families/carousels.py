"""Carousels that clients make of a slide's pictures. Each has three frames with a stand-in picture; a client fills them,
and copies the first one where it needs more. Stacks bring the effects with which the pictures come; rows and columns bring
none, for clients move their frames on by one place at a time."""

import functools
import json

from canvas import Canvas
from looks import LOOKS
from package import md5
from pictures import Raster, crop_landscape
from store import SCREENS, template_tags
from timing import Timing

FIRST_NUMBER = 20260401
FRAMES = 3
ITEM = "\u03b6_h"
WHITE = {"line": "bg1", "width": 6, "shadow": True}

FADE = ("entr", 10, 0), lambda b: b.show().filter("fade", 1)
WIPE = ("entr", 22, 8), lambda b: b.show().filter("wipe(left)", 1)
LEAVE = ("exit", 10, 0), lambda b: b.filter("fade", 1, "out").hide(1)


@functools.cache
def stand_in(width=320, height=240):
    """A plain sign for a picture, the same in all files: by it clients know a frame that the user has not filled."""
    picture = Raster(width, height)
    for x in range(width):
        picture.fill(x, 0, height, (222, 225, 229))
    picture.disc(width * 0.64, height * 0.36, height * 0.07, (190, 195, 201))
    for middle, top, reach, tone in ((0.42, 0.40, 0.24, 190), (0.60, 0.52, 0.16, 204)):
        for x in range(width):
            rise = 1 - abs(x / width - middle) / reach
            picture.fill(x, height * (0.70 - (0.70 - top) * rise), height * 0.70, (tone, tone + 5, tone + 11))
    return picture.png(False)


class Carousel(Canvas):
    def __init__(self, number):
        super().__init__(*SCREENS["16:9"])
        self.unit_tags = template_tags("carousel", number)
        self.timing = Timing()

    def tag(self, frame, part, **more):
        """The last shape belongs to that frame, counted from 1; part 1 is its picture."""
        kind, index = f"{ITEM}_{'d' if part == 1 else 'i'}", f"1_{frame}_{part}"
        marks = {"OVO_VQ_UNIT_DIAGRAM_MODELTYPE": "flashPicture", **more}
        if part > 1:
            marks["OVO_VQ_UNIT_RELATE_UNITID"] = f"carousel{self.unit_tags['OVO_VQ_TEMPLATE_INDEX']}_1*{ITEM}_d*1_{frame}_1"
        self.items[-1].update(unit=(kind, index, marks))
        return self.items[-1]

    def frame(self, number, x, y, w, h, geometry="rect", adjust=None, **look):
        self.picture(x, y, w, h, stand_in(), crop_landscape(w, h), geometry=geometry, adjust=adjust, name="Frame")
        self.items[-1].update(look)
        return self.tag(number, 1, OVO_VQ_UNIT_FLASH_PICTURE_MODE=1, OVO_VQ_UNIT_FLASH_PICTURE_RATE=2,
                        OVO_VQ_UNIT_FLASH_PICTURE_TIMES=1)

    def mount(self, x, y, w, h, fill, **look):
        """Stays when the pictures change, and goes with the carousel."""
        self.shape(x, y, w, h, fill, name="Mount", **look)
        self.items[-1].update(unit=("i", "1", {"OVO_VQ_UNIT_SUBTYPE": "f", "OVO_VQ_UNIT_DIAGRAM_MODELTYPE": "flashPicture"}))

    def stack(self, x, y, w, h, effect, leaves=False, **look):
        """Each frame lies on the one before, and comes with a click."""
        frames = [self.frame(number, x, y, w, h, **look) for number in range(1, FRAMES + 1)]
        for before, frame in zip([None, *frames], frames):
            self.timing.add(frame, *effect, "click" if before else "with")
            if before and leaves:
                self.timing.add(before, *LEAVE, "with")
        return frames


# Frames have the form of most photos, 3 to 2. One size serves all slides: clients scale the whole.

def fade(c):
    c.stack(0, 0, 720, 480, FADE)


def wipe(c):
    c.stack(10, 10, 700, 467, WIPE, **WHITE)


def change(c):
    """Before a panel that looks out below, at the left."""
    c.mount(0, 60, 420, 440, "accent1")
    c.stack(30, 0, 690, 460, FADE, leaves=True)


def small_pictures(c):
    """They share the width of the large one, however many there are."""
    c.stack(0, 0, 720, 430, FADE)
    for number in range(1, FRAMES + 1):
        c.picture(244 * (number - 1), 442, 232, 116, stand_in(), crop_landscape(232, 116), name="Small picture")
        c.tag(number, 2)


def dots(c):
    """A ring for each picture; that of the present one is filled."""
    c.stack(0, 0, 720, 480, FADE, geometry="roundRect", adjust={"adj": 3500})
    rings, marks = [], []
    for number in range(1, FRAMES + 1):
        x = 360 - 33 + 26 * (number - 1)
        c.shape(x, 498, 14, 14, "tx1 @25", geometry="ellipse", name="Ring")
        rings.append(c.tag(number, 2))
    for number in range(1, FRAMES + 1):
        c.shape(360 - 33 + 26 * (number - 1), 498, 14, 14, "accent1", geometry="ellipse", name="Dot")
        marks.append(c.tag(number, 3))
    pictures, c.timing = [effect["shape"] for effect in c.timing.effects], Timing()
    for before, picture, mark in zip([None, *marks], pictures, marks):
        c.timing.add(picture, *FADE, "click" if before else "with")
        c.timing.add(mark, *FADE, "with")
        if before:
            c.timing.add(before, *LEAVE, "with")


def row(c):
    for number in range(1, FRAMES + 1):
        c.frame(number, 336 * (number - 1), 0, 320, 280, geometry="roundRect", adjust={"adj": 4000})


def large_middle(c):
    for number, x, y, w, h in ((1, 0, 90, 200, 150), (2, 220, 0, 440, 330), (3, 680, 90, 200, 150)):
        c.frame(number, x, y, w, h, **WHITE)


def column(c):
    for number in range(1, FRAMES + 1):
        c.frame(number, 0, 214 * (number - 1), 360, 200, geometry="roundRect", adjust={"adj": 4000})


def large_middle_column(c):
    for number, x, y, w, h in ((1, 120, 0, 160, 107), (2, 0, 123, 400, 267), (3, 120, 406, 160, 107)):
        c.frame(number, x, y, w, h, **WHITE)


# Name, Chinese name, type, how its tile moves, what draws it.
CAROUSELS = (
    ("Crossfade", "淡入淡出", "stack", "fade", fade),
    ("Wipe", "擦除", "stack", "wipe", wipe),
    ("Before a panel", "色块衬底", "stack", "change", change),
    ("With small pictures", "缩略图", "stack", "small", small_pictures),
    ("With dots", "圆点指示", "stack", "dots", dots),
    ("Row", "横向排列", "horizontal", "row", row),
    ("Row, large in the middle", "横向居中放大", "horizontal", "row-large", large_middle),
    ("Column", "纵向排列", "vertical", "column", column),
    ("Column, large in the middle", "纵向居中放大", "vertical", "column-large", large_middle_column))


def make(store):
    master = store.master(LOOKS[0], SCREENS["16:9"])
    catalogue = []
    for number, (name, chinese, kind, motion, draw) in enumerate(CAROUSELS, FIRST_NUMBER):
        draw(slide := Carousel(number))
        slide.layout = master.layouts["bare blank"]
        data = master.deck([slide], name)
        file = store.write(data, f"carousel-{motion}", "pptx")
        catalogue.append({"file": file, "type": kind, "names": {"en": name, "zh": chinese}, "motion": motion})
        store.designs.append({"kind": "flashpicture", "arrangement": motion, "holds": "none", "items": 0, "screen": "16:9",
                              "look": LOOKS[0].name, "category": "carousel", "number": number, "index": 1, "shapes": [],
                              "file": file, "thumbnail": file.replace(".pptx", ".jpg"), "md5": md5(data), "size": len(data)})
    store.write_as("carousels.json", json.dumps(catalogue).encode())
