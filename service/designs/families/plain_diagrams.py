"""Diagrams in no colour but that of the text, so that they can be tinted as a person likes. Their grounds are see-through:
words stay readable on them in any tint. No shape covers the whole of its item."""

from box import Box
from families.diagrams import BOTTOM, TOP, DiagramCanvas, Diagrams
from looks import LOOKS
from store import SCREENS

IN_GALLERY = True
FIRST_NUMBER = 20260231
INK, GROUND = "tx1", "tx1 @9"


class PlainDiagrams(Diagrams):
    def words(self, c, number, box, size):
        """Side by side in a low box, else one above the other."""
        small = max(12, size - 4)
        if box.w > 4 * box.h:
            left, right = box.split(box.w * 0.32, 16)
            self.heading(c, number, *left, size, anchor="ctr")
            self.detail(c, number, *right, small, anchor="ctr", spacing=104)
            return
        head, rest = box.cut(size * 1.6, 4)
        self.heading(c, number, *head, size, anchor="ctr")
        self.detail(c, number, *rest, small, spacing=104)

    def bands(self, c, count):
        """Bands one below the other, each behind its number."""
        m, gap = self.margin(c), 12
        height = min(96, (BOTTOM - TOP - gap * (count - 1)) / count)
        body = Box(m, TOP, c.width - 2 * m, BOTTOM - TOP).at_most(count * (height + gap) - gap, 0.5)
        for i, row in c.each(body.rows(count, gap)):
            number, band = row.split(row.h, 6)
            c.shape(*band, GROUND, name="Band")
            self.number(c, i, number.x, number.y, row.h, round(row.h * 0.36), INK, geometry="rect")
            self.words(c, i + 1, band.inset(22, 4, 16, 4), 20 if height > 80 else 17)

    def columns_of(self, c, count, height):
        """Cells side by side, in two rows where there are too many."""
        most = self.most(c)
        room = Box(self.margin(c), TOP, c.width - 2 * self.margin(c), BOTTOM - TOP)
        if count <= most:
            return room.at_most(height, 0.4).columns(count, 18)
        return room.grid(count, self.per_row(count, most), 16, fills=True)

    def numbered(self, c, count):
        """Columns below their numbers."""
        for i, cell in c.each(self.columns_of(c, count, 290)):
            is_tall = cell.h > 200
            head, column = cell.cut(54 if is_tall else 34, 6)
            c.text(*head, f"{i + 1:02}", 26 if is_tall else 18, "bg1", "mj", True, align="ctr", anchor="ctr", fill=INK, name="Number")
            c.shape(*column, GROUND, name="Column")
            self.words(c, i + 1, column.inset(16, 12 if is_tall else 6, 12, 6), 20 if is_tall else 17)

    def boxes(self, c, count):
        """Outlined boxes with a number on the upper edge."""
        for i, cell in c.each(self.columns_of(c, count, 270)):
            side = 40 if cell.h > 200 else 30
            box = cell.inset(0, side / 2, 0, 0)
            c.shape(*box, GROUND, line="tx1 @50", width=1.25, name="Box")
            self.number(c, i, box.x + 16, cell.y, side, round(side * 0.45), INK, geometry="rect")
            self.words(c, i + 1, box.inset(16, side / 2 + 6, 12, 8), 20 if cell.h > 200 else 17)


STYLES = (("bands", PlainDiagrams.bands), ("numbered", PlainDiagrams.numbered), ("boxes", PlainDiagrams.boxes))


def make(store):
    for size in SCREENS.values():
        for number, (name, draw) in enumerate(STYLES, FIRST_NUMBER):
            for count in range(2, 7):
                slide = DiagramCanvas(*size, "l")
                draw(PlainDiagrams(), slide, count)
                store.add(LOOKS[0], slide, "diagram", name, "headed", count, ("diagram", number, count), name, own=True,
                          letters=(0, 110), structure="parallel")
