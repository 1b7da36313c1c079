"""Seven to twelve short points, and as many lines of an agenda."""

from kit import wide
from looks import LOOKS, PLAIN
from store import canvases

FIRST_INDEX = 300


class Lines:
    def __init__(self, look, c, count, agenda):
        self.look, self.c, self.count, self.agenda = look, c, count, agenda
        if agenda:
            c.graphic = None

    def words(self, i, box, size, **style):
        if self.agenda:
            self.look.entry(self.c, i + 1, *box, size, **style)
        else:
            self.look.point(self.c, i + 1, box, size, **{"anchor": "ctr", "spacing": 100, **style})

    def two_columns(self):
        """Read down the first, then down the second."""
        look, c = self.look, self.c
        rows = -(-self.count // 2)
        room = look.frame(c).at_most(rows * 88, 0.3)
        on_strips = look.own and not self.agenda
        between = 14 if on_strips else 44 if wide(c) else 28
        columns = room.columns(2, between)
        cells = [cell for column in columns for cell in column.rows(rows, 8 if on_strips else 0)][:self.count]
        for i, cell in c.each(cells):
            if on_strips:
                c.shape(*cell, look.tint, name="Card")
                c.shape(cell.x, cell.y, 9, cell.h, look.ink(i), name="Edge")
                self.words(i, cell.inset(24, 4, 12, 4), 24)
                continue
            if i % rows:
                look.line(c, cell.x, cell.y, cell.right, cell.y)
            if self.agenda:
                look.badge(c, cell.x + 19, cell.cy, 38, i)
            else:
                look.mark(c, cell.x + 8, cell.cy, 12, i // rows)
            self.words(i, cell.inset(54 if self.agenda else 28, 4, 0, 4), 22 if wide(c) and rows < 6 else 20)

    def grid(self):
        look, c = self.look, self.c
        per_row = 3 if self.count in (5, 6, 9) or not wide(c) else 4
        room = look.frame(c).inset(0, 4).at_most(-(-self.count // per_row) * 180)
        for i, cell in c.each(room.grid(self.count, per_row, 12, fills=True)):
            look.card(c, cell, i)
            inner = cell.inset(18, 8, 12, 8)
            if not self.agenda:
                self.words(i, inner, 20 if cell.h > 100 else 18, align="ctr")
            elif cell.h > 140:
                top, rest = inner.inset(0, 8, 0, 0).cut(44, 6)
                look.numeral(c, top, f"{i + 1:02}", 34, look.ink(i))
                self.words(i, rest, 21, anchor="t")
            else:
                left, rest = inner.split(34, 6)
                look.numeral(c, left, f"{i + 1:02}", 24, look.ink(i))
                self.words(i, rest, 19 if cell.h > 100 else 18)

    def ruled(self, body=None):
        """One below the other, each on a line."""
        look, c = self.look, self.c
        for i, cell in c.each((body or look.frame(c)).at_most(self.count * 72, 0.3).rows(self.count)):
            if i:
                look.line(c, cell.x, cell.y, cell.right, cell.y)
            size = 22 if cell.h > 52 else 20 if cell.h > 38 else 18
            if self.agenda:
                look.numeral(c, cell.split(44)[0], f"{i + 1:02}", size, look.ink(0))
            else:
                look.mark(c, cell.x + 8, cell.cy, 10)
            self.words(i, cell.inset(50 if self.agenda else 30, 1, 0, 1), size)

    def aside(self):
        self.ruled(self.look.side(self.c))


ARRANGEMENTS = (("two-columns", Lines.two_columns, (0, 90)), ("grid", Lines.grid, (0, 60)), ("ruled", Lines.ruled, (35, 180)),
                ("aside", Lines.aside, (0, 70)))


def make(store):
    for look, new in canvases([*LOOKS, PLAIN]):
        for name, draw, letters in ARRANGEMENTS:
            if look.own and draw is Lines.aside:
                continue
            for kind, holds in (("text", "points"), ("contents", "entries")):
                # For shorter contents the looks have arrangements of their own.
                most = 16 if look.own and kind == "text" and draw is Lines.two_columns else 12
                for count in range(2 if look.own and kind == "contents" else 7, most + 1):
                    draw(Lines(look, slide := new(), count, kind == "contents"))
                    store.add(look, slide, kind, name, holds, count, letters=letters)
