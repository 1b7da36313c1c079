"""Diagrams that show values from 0 to 100, one in each of one to six items. They bring a quiet design of their own, light or
dark. What shows a value is tagged with the way in which it changes; its text stands in a container of its own."""

from box import Box
from canvas import Canvas, PartFill
from color_tags import INDEXES
from icon_shapes import icons
from look import SANS, scheme
from looks.plain import Plain
from store import SCREENS

IN_GALLERY = True
FIRST_NUMBER = 20261201
MOST = 6
TOP, BOTTOM = 132, 500
VALUES = (80, 60, 40, 90, 30, 70)
ICONS = ("people", "cart", "heart", "star", "globe-americas", "lightbulb")
ICON_COLOR = (110, 127, 150)  # can be seen on light and dark
REST = "bg2"  # what a value leaves empty
GRAPHIC = "\u03b5"

FILL, SIZE, ARC, TEXT = 1, 8, 16, 32
UP, RIGHT = 1, 8


class Light(Plain):
    name = "Figures"
    number = 20260031
    colors = scheme("222B38", "FFFFFF", "33465E", "E4E9F0", "2F6FDE", "1B9C96", "E0812B", "8A5BD0", "D9507A", "3C8FCB")


class Dark(Light):
    name = "Figures dark"
    number = 20260032
    colors = scheme("141C2B", "F5F7FC", "33425C", "DCE3EE", "5B93F5", "3CC4BD", "F5A35C", "AE86EA", "F07FA2", "6BB5EA")
    dark = True


class NumberCanvas(Canvas):
    def __init__(self, width, height, number):
        super().__init__(width, height)
        self.graphic = GRAPHIC
        self.number = number
        self.text(64, 36, width - 128, 70, "", 32, font="mj", unit=("a", "1"), placeholder=("title", None), name="Title", role="title")
        self.items[-1]["follows_layout"] = True
        self.begin_body()

    def visual(self, modes, value, container=1, part=1, letter="i", **marks):
        """Makes the last shape show the value of its item."""
        item = self.items[-1]
        item["unit"] = f"{GRAPHIC}_h_h_{letter}", f"1_{self._item}_{container}_{part}"
        keys = {"OVO_VQ_UNIT_DIAGRAM_ISNUMVISUAL": 1, "OVO_VQ_UNIT_DIAGRAM_NUMVISUAL_BIND_NUMID": self._item,
                "OVO_VQ_UNIT_DIAGRAM_NUMVISUAL_CHANGE_MODES": modes, "OVO_VQ_UNIT_DIAGRAM_NUM_VALUE": value}
        item["marks"].update({**keys, **{f"OVO_VQ_UNIT_DIAGRAM_{key}": mark for key, mark in marks.items()}})

    def label_beside(self, side, gap):
        """The value's text keeps its place beside the last shape."""
        self.items[-1]["marks"].update({
            "OVO_VQ_UNIT_DIAGRAM_FOLLOW_CHANGE_POS_IDS": f"diagram{self.number}_1*{GRAPHIC}_h_h_i*1_{self._item}_2_1",
            "OVO_VQ_UNIT_DIAGRAM_FOLLOW_RELATIVE_POSTIONS": gap, "OVO_VQ_UNIT_DIAGRAM_FOLLOW_RELATIVE_DIRECTIONS": side})

    def value_text(self, x, y, w, h, value, size, align="ctr", moves=False):
        self.text(x, y, w, h, f"{value}%", size, "tx1", "mj", True, align=align, anchor="ctr", name="Value")
        self.visual(TEXT, value, container=2, **({"IS_NEED_ADD_PATH_ANIM": 1} if moves else {}))

    def icon(self, x, y, side):
        name = ICONS[self._item - 1]
        self.picture(x, y, side, side, picture_of(name), name="Icon")
        item = self.items[-1]
        item["unit"] = f"{GRAPHIC}_h_x", f"1_{self._item}_1"
        item["marks"].update({"OVO_VQ_UNIT_ICON_FILEID": name, "OVO_VQ_UNIT_ICON_STYLE": 2})

    def figure(self, x, y, side, part, value, upwards):
        """A person who fills up with the value."""
        ink = f"accent{self._item}"
        fill = ink if value >= 100 else REST if value <= 0 else PartFill(270 if upwards else 0, value, ink, REST)
        self._add("Figure", ("i", "1"), (x, y, side, side), 0, "", icons()["person"].geometry(side, side), fill, None, 1, False)
        self.visual(FILL, value, 1, part, "x", NUMVISUAL_GRADIENT_DIRECTION=6 if upwards else 3,
                    NUM_VISUAL_MAIN_COLOR=INDEXES[ink], NUM_VISUAL_SECOND_COLOR=INDEXES[REST])
        self.items[-1]["marks"].update({"OVO_VQ_UNIT_ICON_FILEID": "person", "OVO_VQ_UNIT_ICON_STYLE": 1, "OVO_VQ_UNIT_ICON_FILL_STYLE": 1,
                                        "OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX": INDEXES[ink if value > 0 else REST]})


PICTURES = {}


def picture_of(name):
    """The same object each time, so that a file holds it once."""
    if name not in PICTURES:
        PICTURES[name] = icons()[name].png(ICON_COLOR)
    return PICTURES[name]


class Numbers(Plain):
    def caption(self, c, i, x, y, w, h, size, **style):
        self.heading(c, i + 1, x, y, w, h, size, "Name it", **{"anchor": "ctr", "ink": "tx1", "bold": False, **style})

    def rows_of(self, c, count, tallest):
        """Tops and height of rows in the middle of the room."""
        gap = 14
        height = min(tallest, (BOTTOM - TOP - gap * (count - 1)) / count)
        top = (TOP + BOTTOM - count * height - (count - 1) * gap) / 2
        return [top + i * (height + gap) for i in range(count)], height

    def bars(self, c, count):
        m = self.margin(c)
        tops, height = self.rows_of(c, count, 74)
        aside, label = (190, 74) if c.width > 800 else (120, 64)
        for i, y in enumerate(tops):
            c.begin(i + 1)
            side, thick = min(40, height * 0.7), height * 0.44
            c.icon(m, y + (height - side) / 2, side)
            self.caption(c, i, m + 52, y, aside, height, 18 if c.width > 800 else 15)
            left = m + 52 + aside + 14
            longest = c.width - m - label - left
            bar = y + (height - thick) / 2
            c.shape(left, bar, longest, thick, REST, name="Scale")
            c.shape(left, bar, longest * VALUES[i] / 100, thick, f"accent{i + 1}", name="Bar")
            c.visual(SIZE, VALUES[i], NUMVISUAL_CHANGE_DIRECTIONS=RIGHT, NUMVISUAL_MAX_WIDTH=round(longest, 3))
            c.label_beside("r", 6)
            c.value_text(left + longest * VALUES[i] / 100 + 6, y, label - 6, height, VALUES[i], 20 if height > 50 else 17, "l", True)

    def columns_up(self, c, count):
        m = self.margin(c)
        lefts, width = self.columns(m, c.width - 2 * m, count, 18)
        thick, tallest, ground = min(84, width * 0.56), 226, TOP + 264
        for i, x in enumerate(lefts):
            c.begin(i + 1)
            left, top = x + (width - thick) / 2, ground - tallest * VALUES[i] / 100
            c.shape(left, ground - tallest, thick, tallest, REST, name="Scale")
            c.shape(left, top, thick, ground - top, f"accent{i + 1}", name="Column")
            c.visual(SIZE, VALUES[i], NUMVISUAL_CHANGE_DIRECTIONS=UP, NUMVISUAL_MAX_HEIGHT=tallest)
            c.label_beside("t", 4)
            c.value_text(x, top - 34, width, 30, VALUES[i], 22 if width > 110 else 18, moves=True)
            c.icon(x + width / 2 - 15, ground + 12, 30)
            self.caption(c, i, x, ground + 46, width, 52, 18 if width > 110 else 15, align="ctr", anchor="t")

    def rings(self, c, count):
        m = self.margin(c)
        lefts, width = self.columns(m, c.width - 2 * m, count, 20)
        side = min(width, 210)
        thick, top = side * 0.1, TOP + (236 - side) / 2
        for i, x in enumerate(lefts):
            c.begin(i + 1)
            ring = Box(x + (width - side) / 2, top, side, side).inset(thick / 2, thick / 2, thick / 2, thick / 2)
            c.shape(*ring, None, REST, thick, "ellipse", name="Scale")
            end = round(16200000 + 216000 * VALUES[i]) % 21600000
            c.shape(*ring, None, f"accent{i + 1}", thick, "arc", {"adj1": 16199997, "adj2": end}, name="Ring")
            c.visual(ARC, VALUES[i])
            c.value_text(*Box.square(x + width / 2, top + side / 2, side * 0.7), VALUES[i], round(side * 0.19))
            c.icon(x + width / 2 - 16, top + side + 16, 32)
            self.caption(c, i, x, top + side + 52, width, 52, 18 if width > 110 else 15, align="ctr", anchor="t")

    def people(self, c, count):
        m = self.margin(c)
        tops, height = self.rows_of(c, count, 92)
        aside, label = (180, 84) if c.width > 800 else (120, 74)
        left = m + aside + 16
        step = (c.width - m - label - left) / 10
        side = min(height, step * 0.92)
        for i, y in enumerate(tops):
            c.begin(i + 1)
            self.caption(c, i, m, y, aside, height, 18 if c.width > 800 else 15)
            for part in range(10):
                share = min(100, max(0, VALUES[i] * 10 - 100 * part))
                c.figure(left + part * step, y + (height - side) / 2, side, part + 1, share, False)
            c.value_text(c.width - m - label, y, label, height, VALUES[i], 26 if height > 50 else 20, "r")

    def person(self, c, count):
        m = self.margin(c)
        lefts, width = self.columns(m, c.width - 2 * m, count, 20)
        side = min(width * 0.94, 210)
        top = TOP + (222 - side) / 2
        for i, x in enumerate(lefts):
            c.begin(i + 1)
            c.figure(x + (width - side) / 2, top, side, 1, VALUES[i], True)
            c.value_text(x, top + side + 16, width, 44, VALUES[i], 34 if width > 150 else 26)
            self.caption(c, i, x, top + side + 64, width, 52, 18 if width > 110 else 15, align="ctr", anchor="t")


STYLES = (("bars", Numbers.bars), ("columns", Numbers.columns_up), ("rings", Numbers.rings), ("people", Numbers.people),
          ("person", Numbers.person))


def make(store):
    looks = Light(), Dark()
    for size in SCREENS.values():
        for shade, look in enumerate(looks):
            for number, (name, draw) in enumerate(STYLES, FIRST_NUMBER):
                for count in range(1, MOST + 1):
                    slide = NumberCanvas(*size, number)
                    draw(Numbers(), slide, count)
                    store.add(look, slide, "number", name, "headed", count, ("diagram", number, 10 * shade + count),
                              "dark" if look.dark else "light")
