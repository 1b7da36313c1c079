"""Windows that one photo shows through. The service puts them where the photo is."""

import math
import random
import re

from box import Box
from canvas import Canvas, covers
from looks import PLAIN
from package import EMU
from pictures import landscape

FIRST_NUMBER = 20260201
MASK = 32  # columns and rows of the record of what the windows show
ACCENT = "accent1"


class Windows(Canvas):
    """One group of windows and ornaments. What is drawn in the ink "window" shows the photo."""
    PHOTO = "accent6 @99"

    def tags_of(self, unit, prompt):
        tags = super().tags_of(unit, prompt)
        del tags["OVO_VQ_TAG_VERSION"]  # no colours of a diagram are on record
        return tags

    def bounds(self):
        return Box.around(item["box"] for item in self.items if item["fill"] == self.PHOTO)

    def mask(self):
        """Row by row, "1" where a window is."""
        bounds = self.bounds()
        windows = [item for item in self.items if item["fill"] == self.PHOTO]
        def shows(item, x, y):
            return covers({**item, "geometry": item["geometry"].replace("donut", "ellipse")}, x, y)

        return ["".join("01"[any(shows(item, bounds.x + bounds.w * (x + 0.5) / MASK, bounds.y + bounds.h * (y + 0.5) / MASK)
                                 for item in windows)] for x in range(MASK)) for y in range(MASK)]

    def window(self, draw, *args, **style):
        draw(*args, self.PHOTO, name="Window", **style)
        self.items[-1]["unit"] = ("d", str(sum(item["fill"] == self.PHOTO for item in self.items)))

    def shapes_xml(self, package, part):
        relation = package.relate(part, "image", "/" + self._media(package, PHOTO))
        bounds = [side * EMU for side in self.bounds()]

        def show_photo(match):
            """The part of the photo that lies behind this window."""
            place = [int(side) for side in re.search(r'<a:off x="(\d+)" y="(\d+)"/><a:ext cx="(\d+)" cy="(\d+)"/>', match[0]).groups()]
            sides = "".join(f' {name}="{round(100000 * share)}"' for name, share in (
                ("l", (place[0] - bounds[0]) / bounds[2]), ("t", (place[1] - bounds[1]) / bounds[3]),
                ("r", 1 - (place[0] + place[2] - bounds[0]) / bounds[2]), ("b", 1 - (place[1] + place[3] - bounds[1]) / bounds[3])))
            fill = (f'<a:blipFill rotWithShape="1"><a:blip r:embed="{relation}"/><a:srcRect{sides}/><a:stretch><a:fillRect/>'
                    "</a:stretch></a:blipFill>")
            return re.sub(r'<a:solidFill><a:schemeClr val="accent6"><a:alpha val="99000"/></a:schemeClr></a:solidFill>', fill, match[0])

        return re.sub(r"<p:sp>.*?</p:sp>", show_photo, super().shapes_xml(package, part), flags=re.S)


PHOTO = landscape(480, 360)


def brush(c):
    """One broad stroke. The bristles run out at both ends, each by itself."""
    chance = random.Random(11)
    rows, top, height = 15, 92, 356
    left, right = [], []
    for i in range(rows):
        y, step = top + height * i / rows, height / rows
        bow = 46 * (2 * (i + 0.5) / rows - 1) ** 2
        for edge, sign, base in ((left, 1, 238), (right, -1, 722)):
            tip = base + sign * (bow + chance.uniform(-6, 26))
            notch = tip + sign * chance.uniform(16, 62)
            edge += [(notch, y), (tip + sign * 7, y + step * 0.3), (tip, y + step * 0.55), (tip + sign * 9, y + step * 0.8)]
    c.window(c.path, right + left[::-1])


def ring(c):
    middle, radius = (480, 270), 190
    c.window(c.shape, middle[0] - 158, middle[1] - 158, 316, 316, geometry="ellipse")
    c.window(c.shape, middle[0] - radius, middle[1] - radius, 2 * radius, 2 * radius, geometry="donut", adjust={"adj": 4200})


def arch(c):
    x, y, w, h, k = 340, 70, 300, 400, 0.5523
    r = w / 2
    c.window(c.path, [(x, y + h), (x, y + r), (x, y + r - k * r, x + r - k * r, y, x + r, y),
                      (x + r + k * r, y, x + w, y + r - k * r, x + w, y + r), (x + w, y + h)])
    c.shape(x + 14, y + h - 22, w - 28, 5, ACCENT)


def blob(c):
    middle, count = (480, 270), 7
    reach = (198, 176, 200, 168, 190, 204, 172)
    points = [(middle[0] + r * 1.08 * math.cos(2 * math.pi * i / count), middle[1] + r * math.sin(2 * math.pi * i / count))
              for i, r in enumerate(reach)]

    def handle(i, sign):
        before, behind = points[i - 1], points[(i + 1) % count]
        return (points[i][0] + sign * (behind[0] - before[0]) / 5.6, points[i][1] + sign * (behind[1] - before[1]) / 5.6)

    curve = [(*handle(i, 1), *handle((i + 1) % count, -1), *points[(i + 1) % count]) for i in range(count)]
    c.window(c.path, [points[0]] + curve)


def honeycomb(c):
    side, gap = 74, 5
    step = side * math.sqrt(3)
    centres = [(0, 0)] + [(step * math.cos(math.pi * i / 3), step * math.sin(math.pi * i / 3)) for i in range(6)]
    for x, y in centres:
        c.window(c.path, [(480 + x + (side - gap) * math.sin(math.pi * i / 3), 270 + y + (side - gap) * math.cos(math.pi * i / 3))
                          for i in range(6)])


def stripes(c):
    """They lean to the right; the outer ones are shorter."""
    width, gap, lean = 92, 8, 54
    for i, (top, bottom) in enumerate(((130, 410), (95, 430), (80, 460), (110, 445), (130, 410))):
        def at(y, x=220 + i * (width + gap)):
            return x + lean * (270 - y) / 190
        c.window(c.path, [(at(top), top), (at(top) + width, top), (at(bottom) + width, bottom), (at(bottom), bottom)])


def tiles(c):
    side, gap = 104, 7
    for i, cell in enumerate(Box(250, 100, 4 * side + 3 * gap, 3 * side + 2 * gap).grid(12, 4, gap)):
        if i in (0, 11):
            c.shape(*cell, ACCENT if i else f"{ACCENT} 40", geometry="roundRect", adjust={"adj": 9000})
        else:
            c.window(c.shape, *cell, geometry="roundRect", adjust={"adj": 9000})


def printed(c):
    """A photo laid down at a slant, with a line inside its edge."""
    c.window(c.shape, 230, 95, 480, 350, rotate=-4)
    c.shape(246, 111, 448, 318, None, "bg1 @80", 2, rotate=-4)


def make(store):
    for number, draw in enumerate((brush, ring, arch, blob, honeycomb, stripes, tiles, printed), FIRST_NUMBER):
        slide = Windows(960, 540)
        with slide.group():
            draw(slide)
        name = f"crop-{draw.__name__}"
        for item in slide.items:
            item["marks"].update({"OVO_VQ_UNIT_DIAGRAM_MODELTYPE": "creativeCrop",
                                  "OVO_VQ_CREATIVE_CROP_TEMPLATE_ID": number})
        store.add(PLAIN, slide, "creativecrop", name, "none", template=("mixed", number, 1), variant=name, takes="picture",
                  windows={"box": slide.bounds().rounded(), "mask": slide.mask()})
