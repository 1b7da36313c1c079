"""Diagrams that are made of the user's words or pictures, beside those of the gallery: each of its styles with one text an
item, and styles for half a slide, for many points, for a centre with its parts, for two sides and for pictures."""

from math import cos, radians, sin

from box import Box
from families.diagrams import BOTTOM, INKS, ROUND, STYLES, TOP, DiagramCanvas, Diagrams, arc
from looks import LOOKS
from pictures import crop_landscape, photos
from store import SCREENS

FIRST_NUMBER = 20260601
NARROW = 400  # a column beside something else


def ink(i):
    return INKS[i % len(INKS)]


class Flat(Diagrams):
    """The styles of the gallery with one text where they have a heading and a detail."""
    anchors = {"rows": "ctr", "pyramid": "ctr", "orbit": "ctr"}

    def __init__(self, style):
        self.style = style
        self.head = None

    def heading(self, c, number, x, y, w, h, size, **style):
        self.head = Box(x, y, w, h)

    def detail(self, c, number, x, y, w, h, size, **style):
        box = Box.around([self.head, Box(x, y, w, h)])
        if self.style == "orbit":  # in the middle of its station
            box = Box(x, y - box.h / 2, w, box.h)
        style.pop("spacing", None)
        self.point(c, number, box, min(size + 4, 18), **{"anchor": self.anchors.get(self.style, "t"), **style})

    def arrows(self, c, count):
        """The numbers stand in the arrows."""
        m, point, height = self.margin(c), 24, 70
        lefts, width = self.columns(m, c.width - 2 * m, count, 6 - point)
        for i, x in enumerate(lefts):
            c.begin(i + 1)
            c.shape(x, TOP + 40, width, height, INKS[i], geometry="chevron" if i else "homePlate",
                    adjust={"adj": round(100000 * point / height)}, name="Arrow")
            c.text(x + point, TOP + 40, width - 2 * point, height, str(i + 1), 26, "bg1", "mj", True, align="ctr", anchor="ctr",
                   name="Number")
            left = x + (point if i else 4)
            self.point(c, i + 1, Box(left, TOP + height + 62, width - point - 14, 200), 18, anchor="t", ink="tx1 20")


class Smart(Diagrams):
    """`headed` tells whether items have a heading above their detail."""

    def __init__(self, headed):
        self.headed = headed

    def words(self, c, number, box, size, anchor="ctr", head_ink="tx1", ink="tx1 20", **style):
        if not self.headed:
            self.point(c, number, box, size, anchor=anchor, ink=ink, **style)
            return
        tall = size * 1.35
        self.heading(c, number, box.x, box.y, box.w, tall, size, ink=head_ink, anchor="ctr", **style)
        self.detail(c, number, box.x, box.y + tall + 2, box.w, box.h - tall - 2, size - 3, ink=ink, **style)

    # -- half a slide ------------------------------------------------------------------------------------------------

    def ladder(self, c, count):
        """Numbers on a line that leads down."""
        height = (BOTTOM - TOP) / count
        side = min(40, height * 0.62)
        c.shape(40 + side / 2 - 1.5, TOP + height / 2, 3, height * (count - 1), "tx1 @18", name="Line")
        for i in range(count):
            c.begin(i + 1)
            y = TOP + i * height
            self.number(c, i, 40, y + (height - side) / 2, side, round(side * 0.45), ink(i))
            self.words(c, i + 1, Box(40 + side + 16, y + 3, NARROW - side - 16, height - 6), 18 if count < 5 else 16)

    def tabs(self, c, count):
        """Cards with a coloured edge."""
        gap = 10
        height = (BOTTOM - TOP - gap * (count - 1)) / count
        for i in range(count):
            c.begin(i + 1)
            y = TOP + i * (height + gap)
            c.shape(40, y, NARROW, height, f"{ink(i)} @12", name="Card")
            c.shape(40, y, 7, height, ink(i), name="Edge")
            self.words(c, i + 1, Box(64, y + 4, NARROW - 36, height - 8), 18 if count < 5 else 16)

    def descent(self, c, count):
        """Marks that point at the next one below."""
        gap = 6
        height = (BOTTOM - TOP - gap * (count - 1)) / count
        for i in range(count):
            c.begin(i + 1)
            y, tip = TOP + i * (height + gap), min(14, height * 0.2)
            c.path([(40, y), (40 + 28, y + tip), (40 + 56, y), (40 + 56, y + height - tip), (40 + 28, y + height),
                    (40, y + height - tip)], ink(i), name="Step")
            c.text(40, y + tip, 56, height - 2 * tip, str(i + 1), 20, "bg1", "mj", True, align="ctr", anchor="ctr", name="Number")
            self.words(c, i + 1, Box(114, y + 3, NARROW - 74, height - 6), 18 if count < 5 else 16)

    # -- many points -------------------------------------------------------------------------------------------------

    def grid_of(self, c, count, per_row, gap, low_gap):
        m = self.margin(c)
        rows = -(-count // per_row)
        return Box(m, TOP, c.width - 2 * m, BOTTOM - TOP).grid(count, -(-count // rows), gap, low_gap, fills=True)

    def tiles(self, c, count):
        """Tinted tiles with a number in the corner."""
        for i, cell in enumerate(self.grid_of(c, count, 4 if c.width > 800 else 3, 12, 12)):
            c.begin(i + 1)
            c.shape(*cell, f"{ink(i)} @12", geometry="roundRect", adjust={"adj": 7000}, name="Tile")
            c.text(cell.x + 12, cell.y + 8, 40, 24, f"{i + 1:02}", 17, ink(i), "mj", True, anchor="ctr", name="Number")
            self.words(c, i + 1, cell.inset(12, 34, 10, 8), 15, "t")

    def roll(self, c, count):
        """Two columns of lines with a mark each."""
        half = -(-count // 2)
        m, gap = self.margin(c), 30
        for side, column in enumerate(Box(m, TOP, c.width - 2 * m, BOTTOM - TOP).columns(2, gap)):
            rows = column.rows(half, 8)
            for place, row in enumerate(rows[:half if side == 0 else count - half]):
                i = side * half + place
                c.begin(i + 1)
                mark = min(34, row.h * 0.7)
                c.shape(row.x, row.bottom + 3, row.w, 1, "tx1 @14", name="Rule")
                self.number(c, i, row.x, row.cy - mark / 2, mark, round(mark * 0.44), ink(i), geometry="roundRect")
                self.words(c, i + 1, Box(row.x + mark + 14, row.y, row.w - mark - 14, row.h), 16)

    def track(self, c, count):
        """Arrows in rows, one after the other."""
        for i, cell in enumerate(self.grid_of(c, count, 4 if c.width > 800 else 3, 0, 14)):
            c.begin(i + 1)
            tall = min(34, cell.h * 0.34)
            c.shape(cell.x, cell.y, cell.w - 4, tall, ink(i), geometry="homePlate", adjust={"adj": 40000}, name="Arrow")
            c.text(cell.x + 12, cell.y, 50, tall, str(i + 1), 17, "bg1", "mj", True, anchor="ctr", name="Number")
            self.words(c, i + 1, Box(cell.x + 2, cell.y + tall + 6, cell.w - 22, cell.h - tall - 8), 15, "t")

    # -- further cycles and pyramids ---------------------------------------------------------------------------------

    def loop(self, c, count):
        """Stations on a thin ring, with arrow heads between them and the texts at both sides."""
        m, cx, cy = self.margin(c), c.width / 2, (TOP + BOTTOM) / 2
        radius, side, step = 140 if c.width > 800 else 122, 54 if count < 6 else 46, 360 / count
        right = (count + 1) // 2
        c.path(arc(cx, cy, radius - 2, radius + 2, 0, 359.9), "tx1 @20", name="Ring")
        for i in range(count):
            middle = (i - (right - 1) / 2) * step
            c.begin(i + 1)
            angle = radians(middle)
            x, y = cx + radius * cos(angle), cy + radius * sin(angle)
            turn = radians(middle + step / 2)
            c.shape(cx + radius * cos(turn) - 8, cy + radius * sin(turn) - 8, 16, 16, ink(i), geometry="triangle",
                    rotate=(middle + step / 2 + 180) % 360, name="Head")
            self.number(c, i, x - side / 2, y - side / 2, side, round(side * 0.42), ink(i))
            outward = 1 if i < right else -1
            near = x + outward * (side / 2 + 14)
            far = c.width - m if outward > 0 else m
            left, width = min(near, far), abs(far - near)
            tall = 84 if count < 5 else 74
            top = min(max(y - tall / 2, TOP), BOTTOM - tall)
            self.words(c, i + 1, Box(left, top, width, tall), 17 if count < 5 else 15, align="l" if outward > 0 else "r")

    def funnel(self, c, count):
        """Layers that narrow to the ground."""
        m, gap, height = self.margin(c), 5, BOTTOM - TOP
        half = 190 if c.width > 800 else 150
        cx, layer = m + half, (height - gap * (count - 1)) / count
        narrowest = 0.22
        for i in range(count):
            c.begin(i + 1)
            top = TOP + i * (layer + gap)
            a, b = (half * (1 - (1 - narrowest) * (y - TOP) / height) for y in (top, top + layer))
            c.path([(cx - a, top), (cx + a, top), (cx + b, top + layer), (cx - b, top + layer)], ink(i), name="Layer")
            c.text(cx - 30, top, 60, layer, str(i + 1), min(26, layer * 0.42), "bg1", "mj", True, align="ctr", anchor="ctr",
                   name="Number")
            left = m + 2 * half + 30
            c.rule(cx + b + 6, top + layer, c.width - m, top + layer, "tx1 @18", 1)
            self.words(c, i + 1, Box(left, top + 3, c.width - m - left, layer - 8), 18 if count < 5 else 16)

    # -- a centre with its parts: the centre is the first item ---------------------------------------------------------

    def middle(self, c, box, geometry):
        c.begin(1)
        c.shape(*box, "accent1", geometry=geometry, name="Centre")
        inner = box.inset(box.w * 0.12, box.h * 0.12)
        self.point(c, 1, inner, 20, ink="bg1", align="ctr", anchor="ctr", bold=True)

    def hub(self, c, count):
        """Parts at both sides of a disc."""
        m, cx, cy = self.margin(c), c.width / 2, (TOP + BOTTOM) / 2
        parts, radius = count - 1, 92 if c.width > 800 else 78
        right = (parts + 1) // 2
        for i in range(parts):
            c.begin(i + 2)
            outward, place, of = (1, i, right) if i < right else (-1, parts - 1 - i, parts - right)
            tall = min(104, (BOTTOM - TOP) / max(of, 1) - 12)
            y = cy + (place - (of - 1) / 2) * (tall + 14)
            edge = cx + outward * (radius + 46)
            width = abs((c.width - m if outward > 0 else m) - edge)
            left = edge if outward > 0 else edge - width
            c.rule(cx, cy, edge, y, ink(i + 1), 2)
            c.shape(left, y - tall / 2, width, tall, f"{ink(i + 1)} @14", geometry="roundRect", adjust={"adj": 9000}, name="Part")
            self.words(c, i + 2, Box(left, y - tall / 2, width, tall).inset(14, 6), 17 if of < 3 else 15)
        self.middle(c, Box.square(cx, cy, 2 * radius), "ellipse")

    def branches(self, c, count):
        """Parts to the right of what they belong to."""
        m, cy = self.margin(c), (TOP + BOTTOM) / 2
        parts, root = count - 1, 210 if c.width > 800 else 168
        gap = 10
        tall = min(110, (BOTTOM - TOP - gap * (parts - 1)) / parts)
        left, fork = m + root + 60, m + root + 30
        top = cy - (parts * tall + (parts - 1) * gap) / 2
        for i in range(parts):
            c.begin(i + 2)
            y = top + i * (tall + gap)
            c.rule(m + root, cy, fork, cy, ink(i + 1), 1.5)
            c.rule(fork, cy, fork, y + tall / 2, ink(i + 1), 1.5)
            c.rule(fork, y + tall / 2, left, y + tall / 2, ink(i + 1), 1.5)
            c.shape(left, y, c.width - m - left, tall, f"{ink(i + 1)} @14", name="Part")
            self.words(c, i + 2, Box(left, y, c.width - m - left, tall).inset(16, 5), 18 if parts < 5 else 16)
        self.middle(c, Box(m, cy - 90, root, 180), "roundRect")

    # -- two sides ---------------------------------------------------------------------------------------------------

    def sides(self, c, count):
        """Two panels that face each other."""
        m, gap = self.margin(c), 18
        for i, panel in enumerate(Box(m, TOP, c.width - 2 * m, BOTTOM - TOP).columns(count, gap)):
            c.begin(i + 1)
            tint = ("accent1", "accent2")[i]
            c.shape(*panel, f"{tint} @12", name="Panel")
            c.shape(panel.x, panel.y, panel.w, 6, tint, name="Edge")
            self.words(c, i + 1, panel.inset(24, 26, 24, 16), 22, "t", head_ink=tint)

    def scales(self, c, count):
        """Two bars with an edge between them; what they hold stands below."""
        m, middle = self.margin(c), c.width / 2
        tall, slant = (54, 22) if self.headed else (14, 6)
        for i in range(count):
            c.begin(i + 1)
            tint = ("accent1", "accent2")[i]
            left, width = (m, middle - m - 14) if i == 0 else (middle + 14, middle - m - 14)
            points = [(left, TOP), (middle + slant - 5, TOP), (middle - slant - 5, TOP + tall), (left, TOP + tall)] if i == 0 else \
                [(middle + slant + 5, TOP), (c.width - m, TOP), (c.width - m, TOP + tall), (middle - slant + 5, TOP + tall)]
            c.path(points, tint, name="Bar")
            if self.headed:
                inner = left + (14 if i == 0 else slant + 6)
                self.heading(c, i + 1, inner, TOP, width - slant - 20, 54, 20, ink="bg1", anchor="ctr")
                self.detail(c, i + 1, left + 6, TOP + 74, width - 12, BOTTOM - TOP - 74, 18, ink="tx1 20")
            else:
                self.point(c, i + 1, Box(left + 6, TOP + 34, width - 12, BOTTOM - TOP - 34), 20, anchor="t", ink="tx1 20")
        c.begin(None)
        c.shape(middle - 0.75, TOP + tall + 20, 1.5, BOTTOM - TOP - tall - 20, "tx1 @18", name="Rule")

    # -- pictures ----------------------------------------------------------------------------------------------------

    def frames(self, c, count):
        """Frames of one size, with a coloured edge below."""
        per_row = count if count <= 3 else -(-count // 2)
        m = self.margin(c)
        for i, cell in enumerate(Box(m, TOP, c.width - 2 * m, BOTTOM - TOP).grid(count, per_row, 16, fills=True)):
            c.begin(i + 1)
            picture = cell.inset(0, 0, 0, 8)
            c.picture(*picture, photos()[i % len(photos())], crop_landscape(picture.w, picture.h), unit=("l_h_d", f"1_{i + 1}_1"))
            c.shape(cell.x, picture.bottom + 2, cell.w, 6, ink(i), name="Edge")

    def mosaic(self, c, count):
        """The first picture is the largest."""
        m, gap = self.margin(c), 10
        whole = Box(m, TOP, c.width - 2 * m, BOTTOM - TOP)
        large, rest = whole.split(whole.w * (0.5 if count != 3 else 0.62) - gap / 2, gap)
        cells = [large, *rest.grid(count - 1, 2 if count > 4 else 1, gap, fills=True)]
        for i, cell in enumerate(cells):
            c.begin(i + 1)
            c.picture(*cell, photos()[i % len(photos())], crop_landscape(cell.w, cell.h), geometry="roundRect",
                      adjust={"adj": round(600000 / min(cell.w, cell.h))}, unit=("l_h_d", f"1_{i + 1}_1"))


# Name, letter of its kind, structure, form, numbers of items.
MORE = (
    ("ladder", "m", "steps", "column", range(2, 7)), ("tabs", "l", "parallel", "column", range(2, 7)),
    ("descent", "m", "steps", "column", range(2, 7)),
    ("tiles", "l", "parallel", "wide", range(7, 13)), ("roll", "l", "parallel", "wide", range(7, 13)),
    ("track", "m", "steps", "wide", range(7, 13)),
    ("loop", "q", "cycle", "wide", range(3, 7)), ("funnel", "o", "pyramid", "wide", range(2, 7)),
    ("hub", "l", "centre", "wide", range(3, 8)), ("branches", "l", "centre", "wide", range(3, 8)),
    ("sides", "l", "contrast", "wide", range(2, 3)), ("scales", "l", "contrast", "wide", range(2, 3)),
)
PICTURES = ("frames", "mosaic")


def make(store):
    def add(number, slide, name, holds, count, **entry):
        # The second form of a style has numbers of its own within the template.
        index = count + (20 if holds == "points" else 0)
        store.add(LOOKS[0], slide, "smartdiagram", name, holds, count, ("diagram", number, index), f"{name}-{holds}", own=True,
                  rigid=name in (*ROUND, "loop"), **entry)

    for size in SCREENS.values():
        for number, (name, graphic, structure, _) in enumerate(STYLES, FIRST_NUMBER):
            for count in range(2, 7):
                slide = DiagramCanvas(*size, graphic)
                look = Flat(name)
                getattr(look, name)(slide, count)
                add(number, slide, name, "points", count, ordered=structure != "parallel", letters=(0, 150), structure=structure)
        for number, (name, graphic, structure, form, counts) in enumerate(MORE, FIRST_NUMBER + len(STYLES)):
            for headed in (True, False):
                for count in counts:
                    slide = DiagramCanvas(*size, graphic)
                    getattr(Smart(headed), name)(slide, count)
                    add(number, slide, name, "headed" if headed else "points", count, letters=(0, 150), structure=structure,
                        ordered=structure in ("steps", "cycle", "pyramid"), form=form)
        for number, name in enumerate(PICTURES, FIRST_NUMBER + len(STYLES) + len(MORE)):
            for count in range(2, 7):
                slide = DiagramCanvas(*size, "l")
                getattr(Smart(False), name)(slide, count)
                add(number, slide, name, "none", count, structure="pictures", takes="picture")
