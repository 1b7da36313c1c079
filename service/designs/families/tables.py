"""Ways to dress a table. The sample shows head, odd, even and last row, each in the first column and in the others."""

from canvas import Cell
from looks import LOOKS, PLAIN
from store import canvases

FIRST_INDEX = 800
ROWS = [("Item", "First", "Second", "Third")] + [(f"Row {i}", "Text", "Text", "Text") for i in range(1, 6)]
THIN, STRONG = ("tx1 @20", 0.75), ("accent1", 2)


def banded(look, row, first, last):
    if row == 0:
        return Cell("bg1", "accent1", True)
    return Cell(fill="accent1 @10" if row % 2 == 0 else None, below=("accent1", 1) if last else None)


def lines(look, row, first, last):
    """As in a book: strong lines at head and foot."""
    edge = ("tx1", 1.5)
    if row == 0:
        return Cell(bold=True, above=edge, below=("tx1", 0.75))
    return Cell(below=edge if last else THIN)


def grid(look, row, first, last):
    line = ("accent1 @45", 0.75)
    return Cell(fill="accent1 @20" if row == 0 else None, bold=row == 0, sides=line, above=line, below=line)


def column(look, row, first, last):
    """The first column leads."""
    if row == 0:
        return Cell(bold=True, below=STRONG)
    return Cell("bg1", "accent1", True, below=("bg1 @40", 0.75)) if first else Cell(below=THIN)


def dark(look, row, first, last):
    if row == 0:
        return Cell("bg1", "tx1" if look.own else "tx2", True, below=("accent1" if look.own else look.ink(1), 3))
    return Cell(fill="tx1 @7" if first else None, bold=first, below=THIN)


def soft(look, row, first, last):
    """Tinted cells with gaps between them."""
    gap = ("bg1", 3)
    return Cell(fill="accent1 @32" if row == 0 else "accent1 @16" if first else "accent1 @8", bold=row == 0 or first,
                sides=gap, above=gap, below=gap)


def make(store):
    for look, new in canvases([*LOOKS, PLAIN]):
        for style in (banded, lines, grid, column, dark, soft):
            body = look.frame(slide := new())
            slide.table(body.x, body.y, body.w, body.h / len(ROWS), ROWS, 18, lambda *where: style(look, *where))
            store.add(look, slide, "table", f"table-{style.__name__}", "none", takes="table")
