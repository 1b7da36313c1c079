"""Two to six points, each in a place of its own, with or without headings."""

from box import Box
from kit import wide
from looks import LOOKS, PLAIN
from store import canvases

FIRST_INDEX = 100


class Points:
    def __init__(self, look, c, count, headed):
        self.look, self.c, self.count, self.headed = look, c, count, headed

    def words(self, i, box, size, anchor="ctr", **style):
        """A point, or heading and detail: side by side in a low box, else one above the other."""
        look, c = self.look, self.c
        if not self.headed:
            look.point(c, i + 1, box, size, anchor=anchor, **style)
            return
        size = min(size, 22)
        heading = {"ink": look.heading_ink, "font": look.heading_font, "spacing": 95, **style}
        detail = {"ink": look.quiet, "spacing": 104, **style}
        if box.w > 4 * box.h and box.w > 400:
            left, right = box.split(box.w * 0.3, 20)
            look.heading(c, i + 1, *left, size, anchor="ctr", **heading)
            look.detail(c, i + 1, *right, size - 3, anchor="ctr", **detail)
            return
        lines = 2 if box.w < 260 and box.h > 150 else 1
        top, rest = box.cut(size * 1.2 * lines + 2, 6)
        look.heading(c, i + 1, *top, size, anchor="b" if anchor == "b" else "ctr", **heading)
        look.detail(c, i + 1, *rest, size - 4, **detail)

    def per_row(self):
        return self.count if self.count <= 3 else 2 if self.count == 4 or not wide(self.c) else 3

    def stacked(self, body, height, gap=0):
        return body.at_most(self.count * (height + gap) - gap, 0.3).rows(self.count, gap)

    def size(self):
        return 24 if self.count <= 3 else 22 if self.count <= 5 else 20

    # -- for points in any order -------------------------------------------------------------------------------------

    def cards(self):
        look, c = self.look, self.c
        body, one_row = look.frame(c), self.count <= 3
        room = body.at_most(340 if self.headed else 270) if one_row else body.inset(0, 6, 0, 6)
        for i, cell in c.each(room.grid(self.count, self.per_row(), 18, fills=True)):
            if look.own:
                self.edged_card(cell, i, one_row)
                continue
            look.card(c, cell, i)
            pad = 26 if cell.w > 220 else 18
            if one_row:
                look.mark(c, cell.x + pad + 12, cell.y + 40, 24, i)
                self.words(i, cell.inset(pad, 72, pad - 4, 18), 24 if cell.w > 220 else 21, "t")
            elif self.headed:
                self.words(i, cell.inset(24, 16, 18, 12), 20)
            else:
                look.mark(c, cell.x + 30, cell.cy, 15, i)
                self.words(i, cell.inset(54, 12, 18, 12), 22 if cell.w > 300 else 20)

    def edged_card(self, cell, i, stands):
        """In the deck's own look a coloured edge says more than a dot, and leaves the letters more room."""
        look, c = self.look, self.c
        c.shape(*cell, look.tint, name="Card")
        c.shape(cell.x, cell.y, *((cell.w, 9) if stands else (9, cell.h)), look.ink(i), name="Edge")
        pad = 22 if cell.w > 220 else 16
        if stands:
            self.words(i, cell.inset(pad, 26, pad - 4, 16), 24 if cell.w > 220 else 21, "t")
        else:
            self.words(i, cell.inset(24, 12, 14, 12), 20 if self.headed else 22 if cell.w > 300 else 20)

    def rows(self, body=None):
        """In the deck's own look each point has a strip with a coloured edge: lines between them hardly show there."""
        look, c = self.look, self.c
        if look.own:
            gap = 10 if self.count < 7 else 6
            for i, cell in c.each(self.stacked(look.frame(c), 124 if self.headed else 100, gap)):
                c.shape(*cell, look.tint, name="Card")
                c.shape(cell.x, cell.y, 9, cell.h, look.ink(i), name="Edge")
                self.words(i, cell.inset(26, 6, 14, 6), self.size())
            return
        for i, cell in c.each(self.stacked(body or look.frame(c), 124 if self.headed else 100)):
            if i:
                look.line(c, cell.x, cell.y, cell.right, cell.y)
            look.mark(c, cell.x + 10, cell.cy, 15, i)
            self.words(i, cell.inset(38, 6, 0, 6), self.size())

    def whole(self):
        """One paragraph or statement on such a strip, which is as high as its words need."""
        look, c = self.look, self.c
        for _, cell in c.each([look.frame(c)]):
            c.shape(*cell, look.tint, name="Card")
            c.shape(cell.x, cell.y, 9, cell.h, look.ink(0), name="Edge")
            self.words(0, cell.inset(34, 6, 26, 6), 34)

    def aside(self):
        look, c = self.look, self.c
        body = look.side(c)
        if not self.headed:
            self.rows(body)
            return
        for i, cell in c.each(self.stacked(body, 130, 14)):
            c.shape(cell.x, cell.y + 2, 4, cell.h - 4, look.ink(i))
            self.words(i, cell.inset(22, 0, 0, 0), 22 if self.count < 5 else 19)

    def columns(self):
        """Open columns below a line each."""
        look, c = self.look, self.c
        body, one_row = look.frame(c), self.count <= 3
        room = body.at_most(330 if self.headed else 250) if one_row else body.inset(0, 14, 0, 0)
        for i, cell in c.each(room.grid(self.count, self.per_row(), 36 if wide(c) else 26, 16)):
            look.line(c, cell.x, cell.y + 2.5, cell.right, cell.y + 2.5)
            c.shape(cell.x, cell.y, 56, 5, look.ink(i))
            self.words(i, cell.inset(0, 24 if one_row else 16, 0, 0), 26 if one_row and wide(c) else 22, "t")

    def bands(self):
        """Bars over the whole width, each with a coloured end."""
        look, c = self.look, self.c
        for i, cell in c.each(self.stacked(look.frame(c), 96, 12 if self.count < 6 else 9)):
            end, bar = cell.split(22 if look.own else 46, 6)
            look.solid(c, end, i)
            if not look.own:
                look.mark(c, end.cx, end.cy, 14, fill="bg1")
            look.card(c, bar, i)
            self.words(i, bar.inset(24, 5, 20, 5), self.size())

    def tiles(self):
        """Short points, large, on full colour."""
        look, c = self.look, self.c
        body = look.frame(c)
        room = body.at_most(230) if self.count <= 3 else body.inset(0, 10, 0, 14)
        for i, cell in c.each(room.grid(self.count, self.per_row(), 14, fills=True)):
            look.solid(c, cell, i)
            self.words(i, cell.inset(22, 14), 26 if cell.w > 240 and self.count < 5 else 22, ink="bg1", align="ctr")

    def labels(self):
        """The heading on a label, its detail on a card beside it."""
        look, c = self.look, self.c
        for i, cell in c.each(self.stacked(look.frame(c), 130, 12 if self.count < 6 else 8)):
            label, card = cell.split(cell.w * 0.27, 6)
            look.solid(c, label, i)
            look.card(c, card, i)
            look.heading(c, i + 1, *label.inset(16, 4), 22 if self.count < 5 else 19, ink="bg1", anchor="ctr",
                         font=look.heading_font, spacing=95)
            look.detail(c, i + 1, *card.inset(22, 5, 16, 5), 19 if self.count < 5 else 17, anchor="ctr", spacing=104)

    def numbers(self):
        """Large numerals above the points, or before them."""
        look, c = self.look, self.c
        body = look.frame(c)
        if self.count <= 3:
            for i, cell in c.each(body.at_most(350 if self.headed else 290).columns(self.count, 48 if wide(c) else 32)):
                if i:
                    x = cell.x - (24 if wide(c) else 16)
                    look.line(c, x, cell.y + 8, x, cell.bottom)
                top, rest = cell.cut(80, 8)
                look.numeral(c, top, f"{i + 1:02}", 60, look.ink(i))
                self.words(i, rest, 24 if wide(c) else 21, "t")
            return
        for i, cell in c.each(body.at_most(330 if self.count == 4 and not self.headed else 400).grid(self.count, 2, 36, 0)):
            if i > 1:
                look.line(c, cell.x, cell.y, cell.right, cell.y)
            left, rest = cell.inset(0, 12, 0, 8).split(66 if wide(c) else 54, 8)
            look.numeral(c, left.cut(54)[0] if self.headed else left, f"{i + 1:02}", 42 if wide(c) else 36, look.ink(i),
                         anchor="t" if self.headed else "ctr")
            self.words(i, rest, 22 if wide(c) else 20)

    # -- for points that follow each other ---------------------------------------------------------------------------

    def steps(self):
        """Stations on a line from the top down."""
        look, c = self.look, self.c
        cells = self.stacked(look.frame(c), 110 if self.headed else 92, 10)
        side = 46 if self.count < 6 else 40
        x = cells[0].x + side / 2
        c.rule(x, cells[0].cy, x, cells[-1].cy, look.hairline, 2)
        for i, cell in c.each(cells):
            look.badge(c, x, cell.cy, side, i)
            card = cell.inset(side + 18, 0, 0, 0)
            look.card(c, card, i)
            self.words(i, card.inset(24, 5, 18, 5), self.size())

    def path(self):
        """From left to right: arrows with cards below them, or with more points a line with texts on both sides."""
        look, c = self.look, self.c
        body = look.frame(c)
        if self.count > (4 if wide(c) else 3):
            self.stations(body)
            return
        for i, cell in c.each(body.at_most(350 if self.headed else 280).columns(self.count, 12)):
            arrow, card = cell.cut(52, 10)
            c.shape(*arrow, look.ink(i), geometry="homePlate", adjust={"adj": 36000}, name="Arrow")
            look.numeral(c, arrow.inset(20, 0, 30, 0), f"{i + 1:02}", 24, "bg1")
            look.card(c, card, i)
            self.words(i, card.inset(20, 22, 14, 14), 22 if cell.w > 220 else 20, "t")

    def stations(self, body):
        look, c = self.look, self.c
        step, side = body.w / (self.count + 1), 38
        c.shape(body.x, body.cy - 1.5, body.w - 14, 3, look.hairline, name="Line")
        c.path([(body.right - 14, body.cy - 9), (body.right, body.cy), (body.right - 14, body.cy + 9)], look.hairline, "Arrow")
        for i in range(self.count):
            c.begin(i + 1)
            x, above = body.x + i * step + side / 2, i % 2 == 0
            top = body.y + 30 if above else body.cy + side / 2 + 14
            text = Box(x + 14, top, 2 * step - side / 2 - 22, body.h / 2 - side / 2 - 44)
            c.rule(x, text.y if above else body.cy, x, body.cy if above else text.bottom, look.ink(i), 1.25)
            look.badge(c, x, body.cy, side, i)
            self.words(i, text, 20 if wide(c) else 18, "t" if above or self.headed else "b")


ANY, SHORT, MIDDLE, LONG = (0, 400), (0, 60), (15, 160), (35, 400)
# How it is drawn; the lengths that suit it without and with headings (None: not made); whether it is ordered.
ARRANGEMENTS = ((Points.cards, MIDDLE, LONG, False), (Points.rows, ANY, ANY, False), (Points.columns, MIDDLE, LONG, False),
                (Points.bands, ANY, None, False), (Points.tiles, SHORT, None, False), (Points.labels, None, ANY, False),
                (Points.aside, ANY, MIDDLE, False), (Points.numbers, MIDDLE, MIDDLE, False), (Points.steps, ANY, ANY, True),
                (Points.path, (0, 110), (0, 130), True))


def make(store):
    for look, new in canvases([*LOOKS, PLAIN]):
        for draw, *lengths, ordered in ARRANGEMENTS:
            for holds, letters in zip(("points", "headed"), lengths):
                if not letters or look.own and draw is Points.aside:
                    continue
                for count in range(2, 11 if look.own and draw is Points.rows else 7):
                    draw(Points(look, slide := new(), count, holds == "headed"))
                    store.add(look, slide, "text", draw.__name__, holds, count, ordered=ordered, letters=letters)
    for look, new in canvases([PLAIN]):
        Points(look, slide := new(), 1, False).whole()
        store.add(look, slide, "text", "rows", "points", 1, letters=ANY)
