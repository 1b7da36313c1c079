"""Diagrams of two to six items. They leave room for the title of the slide that they are inserted into, and take only
colours of its theme, so that they look at home on light and dark slides alike."""

from math import cos, radians, sin

from canvas import Canvas
from look import Look
from looks import LOOKS
from store import SCREENS

IN_GALLERY = True
FIRST_NUMBER = 20260201
TOP, BOTTOM = 132, 500
INKS = ("accent1", "accent3", "accent6", "accent2", "accent5", "tx2")


class DiagramCanvas(Canvas):
    """What is drawn without a unit of its own belongs to the item that is being drawn, else to the diagram."""

    def __init__(self, width, height, graphic):
        super().__init__(width, height)
        self.graphic = graphic
        self.begin_body()

    def _decoration(self):
        return super()._decoration() if self._item else (f"{self.graphic}_i", "1_1")


def arc(cx, cy, inner, outer, start, end):
    """The outline of a part of a ring, between two angles in degrees."""
    def point(radius, angle):
        return cx + radius * cos(angle), cy + radius * sin(angle)

    def curve(radius, a, b):
        reach = radius * 4 / 3 * (sin((b - a) / 4) / cos((b - a) / 4))
        (x1, y1), (x2, y2) = point(radius, a), point(radius, b)
        return (x1 - reach * sin(a), y1 + reach * cos(a), x2 + reach * sin(b), y2 - reach * cos(b), x2, y2)

    a, b = radians(start), radians(end)
    parts = max(1, round((end - start) / 45))
    marks = [a + (b - a) * i / parts for i in range(parts + 1)]
    return ([point(outer, a)] + [curve(outer, p, q) for p, q in zip(marks, marks[1:])] + [point(inner, b)]
            + [curve(inner, q, p) for p, q in reversed(list(zip(marks, marks[1:])))])


class Diagrams(Look):
    def number(self, c, i, x, y, side, size, fill, ink="bg1", geometry="ellipse"):
        c.text(x, y, side, side, str(i + 1), size, ink, "mj", True, align="ctr", anchor="ctr", geometry=geometry, fill=fill,
               name="Number")

    def cards(self, c, count):
        """Tinted cards, each with its number on the upper edge."""
        boxes = self.cells(c, count, TOP + 26, BOTTOM, 20, self.most(c))
        rows = len({y for _, y, _, _ in boxes})
        if rows == 1:  # no taller than their text needs
            boxes = [(x, y + 30, w, 240) for x, y, w, _ in boxes]
        else:  # the numbers of the lower row stand free
            boxes = [(x, y, w, h - 18) for x, y, w, h in boxes]
        for i, (x, y, w, h) in enumerate(boxes):
            c.begin(i + 1)
            side = 52 if rows == 1 else 38
            c.shape(x, y, w, h, f"{INKS[i]} @12", geometry="roundRect", adjust={"adj": 6000 if rows == 1 else 9000}, name="Card")
            self.number(c, i, x + 20, y - side / 2, side, 22 if rows == 1 else 17, INKS[i])
            top = y + side / 2 + 8
            tall = 40 if rows == 1 else 28
            self.heading(c, i + 1, x + 20, top, w - 40, tall, 20 if rows == 1 else 17, anchor="ctr")
            self.detail(c, i + 1, x + 20, top + tall + 4, w - 40, y + h - top - tall - 16, 15 if rows == 1 else 13, ink="tx1 20")

    def timeline(self, c, count):
        """Stations on a line; their texts stand above and below it in turn."""
        m, middle = self.margin(c), (TOP + BOTTOM) / 2
        step = (c.width - 2 * m) / (count + 1 if count > 2 else count)
        c.shape(m, middle - 3, c.width - 2 * m, 6, "tx1 @14", geometry="roundRect", adjust={"adj": 50000}, name="Line")
        for i in range(count):
            c.begin(i + 1)
            x = m + 26 + i * step
            above = i % 2 == 0
            width = min(2 * step - 40, 330) if count > 2 else step - 60
            far = middle - 150 if above else middle + 150
            c.rule(x, min(middle, far), x, max(middle, far), INKS[i], 1.5)
            self.number(c, i, x - 19, middle - 19, 38, 17, INKS[i])
            top = middle - 150 if above else middle + 36
            self.heading(c, i + 1, x + 16, top, width, 28, 18, anchor="ctr", ink=INKS[i])
            self.detail(c, i + 1, x + 16, top + 32, width, 82, 14, ink="tx1 20")

    def orbit(self, c, count):
        """Stations on an arc, each with its text to the right."""
        middle, wide = (TOP + BOTTOM) / 2, c.width > 800
        radius, x = 176, 236 if wide else 170
        c.path(arc(x, middle, radius - 1.5, radius + 1.5, -90, 90), "tx1 @20", name="Orbit")
        c.shape(x - 118, middle - 118, 236, 236, "accent1 @14", geometry="ellipse", name="Centre")
        c.shape(x - 86, middle - 86, 172, 172, "accent1", geometry="ellipse", name="Centre")
        reach = {2: 0.56, 3: 0.8, 4: 0.88}.get(count, 0.95) * radius
        side, size, tall, small = (50, 19, 27, 14) if count < 5 else (42, 16, 22, 12)
        for i in range(count):
            c.begin(i + 1)
            lift = reach * (2 * i / (count - 1) - 1)
            mx, my = x + (radius ** 2 - lift ** 2) ** 0.5, middle + lift
            self.number(c, i, mx - side / 2, my - side / 2, side, size, INKS[i])
            left = mx + side / 2 + 16
            width = c.width - self.margin(c) - left
            self.heading(c, i + 1, left, my - tall, width, tall, size, ink=INKS[i], anchor="ctr")
            self.detail(c, i + 1, left, my, width, 3 * small, small, ink="tx1 20", spacing=100)

    def arrows(self, c, count):
        """A row of arrows, with the details below."""
        m, point, height = self.margin(c), 24, 88
        top = TOP + 52
        lefts, width = self.columns(m, c.width - 2 * m, count, 6 - point)
        size = {2: 22, 3: 20, 4: 18}.get(count, 15)
        for i, x in enumerate(lefts):
            c.begin(i + 1)
            c.shape(x, top, width, height, INKS[i], geometry="chevron" if i else "homePlate",
                    adjust={"adj": round(100000 * point / height)}, name="Arrow")
            inset = point + 8 if i else 14
            self.heading(c, i + 1, x + inset, top, width - inset - point, height, size, ink="bg1", align="ctr", anchor="ctr")
            left = x + (point if i else 4)
            c.text(left, top + height + 22, 60, 34, f"{i + 1:02}", 26, INKS[i], "mj", True, anchor="ctr", name="Number")
            self.detail(c, i + 1, left, top + height + 62, width - point - 16, 130, 16 if count < 4 else 14 if count < 5 else 13,
                        ink="tx1 20")

    def stairs(self, c, count):
        """Columns that grow from left to right."""
        m = self.margin(c)
        lefts, width = self.columns(m, c.width - 2 * m, count, 10)
        low, high = 208, BOTTOM - TOP
        size = {2: 17, 3: 16, 4: 14}.get(count, 12)
        for i, x in enumerate(lefts):
            c.begin(i + 1)
            top = BOTTOM - (low + (high - low) * i / (count - 1))
            c.shape(x, top, width, BOTTOM - top, INKS[i], geometry="round2SameRect", adjust={"adj1": 8000, "adj2": 0}, name="Step")
            c.text(x + 14, top + 10, width - 28, 44, str(i + 1), 32, "bg1 @70", "mj", True, anchor="ctr", name="Number")
            self.heading(c, i + 1, x + 14, top + 56, width - 28, 30, size + 3, ink="bg1", anchor="ctr")
            self.detail(c, i + 1, x + 14, top + 90, width - 28, 112, size, ink="bg1", spacing=105)

    def cycle(self, c, count):
        """A ring in parts, with the texts to both sides."""
        m, cx, cy = self.margin(c), c.width / 2, (TOP + BOTTOM) / 2
        outer, inner, step = 172 if c.width > 800 else 150, 104 if c.width > 800 else 92, 360 / count
        right = (count + 1) // 2
        c.shape(cx - inner + 16, cy - inner + 16, 2 * inner - 32, 2 * inner - 32, "accent1 @12", geometry="ellipse", name="Centre")
        for i in range(count):
            c.begin(i + 1)
            middle = (i - (right - 1) / 2) * step
            c.path(arc(cx, cy, inner, outer, middle - step / 2 + 1.2, middle + step / 2 - 1.2), INKS[i], name="Part")
            angle, radius = radians(middle), (inner + outer) / 2
            c.text(cx + radius * cos(angle) - 22, cy + radius * sin(angle) - 22, 44, 44, str(i + 1), 24, "bg1", "mj", True,
                   align="ctr", anchor="ctr", name="Number")
            y, side = cy + outer * 0.86 * sin(angle), 1 if i < right else -1
            start = cx + side * (outer ** 2 - (y - cy) ** 2) ** 0.5 + side * 6
            near = cx + side * (outer + 26)
            c.rule(start, y, near, y, INKS[i], 1.5)
            width, align = c.width / 2 - outer - 36 - m + 10, "l" if side > 0 else "r"
            left = near + 10 if side > 0 else near - 10 - width
            self.heading(c, i + 1, left, y - 14, width, 28, 18, ink=INKS[i], align=align, anchor="ctr")
            self.detail(c, i + 1, left, y + 16, width, 56, 13, ink="tx1 20", align=align, spacing=104)

    def pyramid(self, c, count):
        """Layers from the top to the ground, with a line of text each."""
        m, gap, height = self.margin(c), 5, BOTTOM - TOP
        half = 190 if c.width > 800 else 150
        cx, layer = m + half, (height - gap * (count - 1)) / count
        for i in range(count):
            c.begin(i + 1)
            top = TOP + i * (layer + gap)
            a, b = half * (top - TOP) / height, half * (top + layer - TOP) / height
            upper = [(cx, top)] if i == 0 else [(cx - a, top), (cx + a, top)]
            c.path([*upper, (cx + b, top + layer), (cx - b, top + layer)], INKS[i], name="Layer")
            lift = layer * 0.16 if i == 0 else 0
            c.text(cx - 30, top + lift, 60, layer, str(i + 1), min(26, layer * 0.42), "bg1", "mj", True, align="ctr",
                   anchor="ctr", name="Number")
            left = m + 2 * half + 30
            c.rule(cx + b + 6, top + layer, c.width - m, top + layer, "tx1 @18", 1)
            size, tall = (19, 28) if count < 5 else (16, 22)
            detail = min(layer - tall - 4, 60)
            first = top + (layer - tall - detail) / 2
            self.heading(c, i + 1, left, first, c.width - m - left, tall, size, ink=INKS[i], anchor="ctr")
            self.detail(c, i + 1, left, first + tall, c.width - m - left, detail, 14 if count < 5 else 12, ink="tx1 20", spacing=100)

    def rows(self, c, count):
        """Bars one below the other: number, heading, detail."""
        m, gap = self.margin(c), 12
        height = min(104, (BOTTOM - TOP - gap * (count - 1)) / count)
        top = (TOP + BOTTOM - count * height - (count - 1) * gap) / 2
        size = 20 if height > 80 else 17
        for i in range(count):
            c.begin(i + 1)
            y = top + i * (height + gap)
            c.shape(m, y, c.width - 2 * m, height, f"{INKS[i]} @12", geometry="roundRect", adjust={"adj": 10000}, name="Bar")
            self.number(c, i, m, y, height, size + 6, INKS[i], geometry="roundRect")
            left = m + height + 22
            middle = left + (c.width - m - left) * 0.32
            self.heading(c, i + 1, left, y + 4, middle - left - 12, height - 8, size, anchor="ctr")
            self.detail(c, i + 1, middle, y + 4, c.width - m - middle - 18, height - 8, 14 if height > 60 else 13, ink="tx1 20",
                        anchor="ctr", spacing=104)

    def honeycomb(self, c, count):
        """Hexagons side by side, with centred texts below."""
        m = self.margin(c)
        lefts, width = self.columns(m, c.width - 2 * m, count, 14 if count > 4 else 24)
        side = min(width * 0.82, 140)
        height = side * 0.866
        top = TOP + 140 - height
        size = {2: 20, 3: 20, 4: 18}.get(count, 16)
        for i, x in enumerate(lefts):
            c.begin(i + 1)
            cx = x + width / 2
            c.shape(cx - side / 2 - 8, top - 7, side + 16, height + 14, f"{INKS[i]} @16", geometry="hexagon",
                    adjust={"adj": 28868, "vf": 115470}, name="Hexagon")
            c.shape(cx - side / 2, top, side, height, INKS[i], geometry="hexagon", adjust={"adj": 28868, "vf": 115470}, name="Hexagon")
            c.text(cx - side / 2, top, side, height, f"{i + 1:02}", side * 0.28, "bg1", "mj", True, align="ctr", anchor="ctr",
                   name="Number")
            below = top + height + 24
            self.heading(c, i + 1, x, below, width, 30, size, ink=INKS[i], align="ctr", anchor="ctr")
            self.detail(c, i + 1, x, below + 36, width, BOTTOM - below - 36, 15 if count < 4 else 13, ink="tx1 20", align="ctr")


# Name, letter of the diagram's kind, its structure and what draws it.
STYLES = (("orbit", "l", "parallel", Diagrams.orbit), ("stairs", "m", "steps", Diagrams.stairs),
          ("cards", "l", "parallel", Diagrams.cards), ("arrows", "m", "steps", Diagrams.arrows),
          ("timeline", "m", "steps", Diagrams.timeline), ("cycle", "q", "cycle", Diagrams.cycle),
          ("pyramid", "o", "pyramid", Diagrams.pyramid), ("rows", "l", "parallel", Diagrams.rows),
          ("honeycomb", "l", "parallel", Diagrams.honeycomb))
ROUND = ("orbit", "cycle", "honeycomb")  # they must not be stretched


def make(store):
    for size in SCREENS.values():
        for number, (name, graphic, structure, draw) in enumerate(STYLES, FIRST_NUMBER):
            for count in range(2, 7):
                slide = DiagramCanvas(*size, graphic)
                draw(Diagrams(), slide, count)
                store.add(LOOKS[0], slide, "diagram", name, "headed", count, ("diagram", number, count), name,
                          ordered=graphic != "l", own=True, letters=(0, 110), structure=structure,
                          rigid=name in ROUND)
