"""The parts that arrangements are built from. An arrangement is written once; each look draws these parts its own way."""

from box import Box

HEAD_TOP, HEAD_HEIGHT = 26, 68
BODY_TOP, BODY_BOTTOM = 112, 496


def wide(c):
    return c.width > 800


class Kit:
    inks = ("accent1",)  # that items take in turn; dark enough to carry bg1
    heading_ink = "tx2"
    quiet = "tx1 12"  # for details
    hairline = "tx1 @20"
    tint = "bg2"  # of cards
    panel = "tx2"  # of large coloured surfaces
    on_panel = "bg1"
    radius = 0
    heading_font = "mn"

    def ink(self, i):
        return self.inks[i % len(self.inks)]

    # -- ground and head ---------------------------------------------------------------------------------------------

    def frame(self, c):
        """Draws ground and head of a slide with content; answers the room for its body."""
        m = self.margin(c)
        self.crown(c, Box(m, HEAD_TOP, c.width - 2 * m, HEAD_HEIGHT), 30 if wide(c) else 28)
        return c.begin_body(Box(m, BODY_TOP, c.width - 2 * m, BODY_BOTTOM - BODY_TOP))

    def crown(self, c, box, size):
        """The title in the box, and the ornament that goes with it."""
        self.head(c, *box, size)

    def side(self, c):
        """The same with the title on a panel at the left."""
        m, width = self.margin(c), c.width * 0.32
        left = m * 0.75
        c.shape(0, 0, width, c.height, self.panel, name="Panel")
        self.motif(c, Box(left, c.height - 44 - 132, 132, 132))
        self.head(c, left, 56, width - left - 22, 280, 32 if wide(c) else 26, ink=self.on_panel, anchor="t")
        return c.begin_body(Box(width + left, 48, c.width - width - left - m, BODY_BOTTOM - 48))

    def motif(self, c, box):
        """The look's emblem within a square, to stand on its panel."""

    # -- surfaces ----------------------------------------------------------------------------------------------------

    def outline(self, box):
        """The form of cards and pictures."""
        if not self.radius:
            return {}
        return {"geometry": "roundRect", "adjust": {"adj": self.corner(box, self.radius)}}

    @staticmethod
    def corner(box, radius):
        return min(50000, round(100000 * radius / min(box.w, box.h)))

    def plate(self, c, box, fill, name="Panel", **style):
        c.shape(*box, fill, name=name, **self.outline(box), **style)

    def card(self, c, box, i=0):
        """A quiet surface for text in tx1."""
        self.plate(c, box, self.tint, "Card")

    def solid(self, c, box, i=0):
        """A strong surface for text in bg1."""
        self.plate(c, box, self.ink(i), "Tile")

    def line(self, c, x1, y1, x2, y2):
        c.rule(x1, y1, x2, y2, self.hairline, 0.75)

    # -- marks -------------------------------------------------------------------------------------------------------

    def token(self, c, box, fill):
        """The look's small form, filling a square."""
        c.shape(*box, fill, geometry="ellipse", name="Mark")

    def mark(self, c, cx, cy, side, i=0, fill=None):
        """What stands before a point in place of a bullet."""
        self.token(c, Box.square(cx, cy, side), fill or self.ink(i))

    def badge(self, c, cx, cy, side, i):
        """The number of an item on the look's form."""
        box, first = Box.square(cx, cy, side), len(c.items)
        self.token(c, box, self.ink(i))
        for shape in c.items[first:]:
            shape["subtype"] = "e"
        self.numeral(c, box, str(i + 1), round(side * 0.46), "bg1", align="ctr")

    def numeral(self, c, box, text, size, ink, **style):
        c.text(*box, text, size, ink, "mj", self.title_bold, name="Number", **{"anchor": "ctr", **style})
