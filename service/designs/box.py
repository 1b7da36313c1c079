"""Rectangles in points, and the ways to divide them."""

from typing import NamedTuple


class Box(NamedTuple):
    x: float
    y: float
    w: float
    h: float

    @property
    def right(self):
        return self.x + self.w

    @property
    def bottom(self):
        return self.y + self.h

    @property
    def cx(self):
        return self.x + self.w / 2

    @property
    def cy(self):
        return self.y + self.h / 2

    @staticmethod
    def around(boxes):
        boxes = list(boxes)
        x, y = min(box.x for box in boxes), min(box.y for box in boxes)
        return Box(x, y, max(box.right for box in boxes) - x, max(box.bottom for box in boxes) - y)

    @staticmethod
    def square(cx, cy, side):
        return Box(cx - side / 2, cy - side / 2, side, side)

    def rounded(self):
        return [round(side, 1) for side in self]

    def inset(self, left, top=None, right=None, bottom=None):
        """One measure for all sides, two for across and down, or four."""
        top = left if top is None else top
        right, bottom = left if right is None else right, top if bottom is None else bottom
        return Box(self.x + left, self.y + top, self.w - left - right, self.h - top - bottom)

    def holds(self, other, slack=0.5):
        return (other.x >= self.x - slack and other.y >= self.y - slack and other.right <= self.right + slack
                and other.bottom <= self.bottom + slack)

    def meets(self, other, slack=0.5):
        return (min(self.right, other.right) - max(self.x, other.x) > slack
                and min(self.bottom, other.bottom) - max(self.y, other.y) > slack)

    def at_most(self, height, share=0.4):
        """No higher than that; `share` of what is left over lies above, a little less than half to the eye's middle."""
        height = min(height, self.h)
        return Box(self.x, self.y + (self.h - height) * share, self.w, height)

    def split(self, width, gap=0):
        """A left part of that width, and the rest."""
        return Box(self.x, self.y, width, self.h), self.inset(width + gap, 0, 0, 0)

    def cut(self, height, gap=0):
        """An upper part of that height, and the rest."""
        return Box(self.x, self.y, self.w, height), self.inset(0, height + gap, 0, 0)

    def columns(self, count, gap=0):
        width = (self.w - gap * (count - 1)) / count
        return [Box(self.x + i * (width + gap), self.y, width, self.h) for i in range(count)]

    def rows(self, count, gap=0):
        height = (self.h - gap * (count - 1)) / count
        return [Box(self.x, self.y + i * (height + gap), self.w, height) for i in range(count)]

    def grid(self, count, per_row, gap, row_gap=None, fills=False):
        """Row by row. With `fills` the rows are as even as can be, and each takes the whole width."""
        rows = self.rows(-(-count // per_row), gap if row_gap is None else row_gap)
        if not fills:
            return [box for row in rows for box in row.columns(per_row, gap)][:count]
        least, more = divmod(count, len(rows))
        return [box for i, row in enumerate(rows) for box in row.columns(least + (i < more), gap)]
