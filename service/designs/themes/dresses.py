"""The art of the themes, on a slide of 960 by 540. A dress draws the ground of each kind of slide and tells where the
words go. Shapes that belong together are a group: on slides of another form each figure keeps its proportions, while
bars and whatever runs from edge to edge stretch."""

from typing import NamedTuple

from themes.figures import arc, arch, cloud, diamond, disc, dots, leaf, on_circle, ridge, ring, slant, sparkle, sprig

PANEL = 320  # the width of the panel beside the contents


class Words(NamedTuple):
    """A column for title, subtitle and the small print."""
    x: float
    w: float
    ink: str
    text: str
    accent: str  # of the rule and of a section's number
    align: str = "l"
    rise: float = 0  # above the usual height


class Dress:
    has_panel = True  # the contents' title stands on a panel; else above cards, with art at the right
    has_rule = True  # below the titles of covers and the numbers of sections

    def __init__(self, dark):
        self.dark = dark
        self.deep, self.on_deep = ("bg2", "tx1") if dark else ("tx2", "bg1")  # a dark surface and its text
        self.night = "bg1" if dark else "tx2 -30"  # darker still
        self.paper = "bg1" if dark else "bg2"
        self.heading = "tx1" if dark else "tx2"
        self.quiet = "tx2" if dark else "tx1 15"

    def on_dark(self, x, w, accent, **more):
        return Words(x, w, self.on_deep, self.on_deep, accent, **more)

    def on_paper(self, x, w, accent="accent1", **more):
        return Words(x, w, self.heading, "tx1", accent, **more)

    def panel(self, c, fill=None):
        c.shape(0, 0, PANEL, c.height, fill or self.deep, name="Panel")

    # These three answer their Words.
    def cover(self, c): ...
    def section(self, c): ...

    def end(self, c):
        return self.cover(c)

    def contents(self, c): ...

    def edge(self, c):
        """Of slides that keep their content: nothing further in than 4 % of the page."""


class Bare(Dress):
    """Nothing but the words."""
    has_panel = has_rule = False

    def cover(self, c):
        return self.on_paper(120, 720, align="ctr")

    end = cover

    def section(self, c):
        return self.on_paper(88, 784)


class Orbs(Dress):
    """Large discs that rise out of a deep ground."""

    def cover(self, c):
        c.ground = (35, self.night, self.deep)
        with c.group():
            ring(c, 850, 330, 330, f"{self.on_deep} @14")
            disc(c, 850, 330, 270, "accent1 @28")
            disc(c, 850, 330, 205, (60, "accent1 15", "accent1 -25"))
            disc(c, 672, 428, 62, (60, "accent2 15", "accent2"))
            disc(c, *on_circle(850, 330, 330, 232), 9, "accent3")
            dots(c, 806, 196, 6, 5, f"{self.on_deep} @55", 18)
        return self.on_dark(72, 490, "accent2")

    def section(self, c):
        c.ground = (0, self.night, self.deep)
        with c.group():
            ring(c, 960, 270, 290, f"{self.on_deep} @16")
            disc(c, 960, 270, 230, (90, "accent1 15", "accent1 -25"))
            disc(c, 752, 368, 42, "accent2")
            dots(c, 822, 190, 5, 4, f"{self.on_deep} @55", 18)
        return self.on_dark(88, 560, "accent2")

    def end(self, c):
        c.ground = (35, self.night, self.deep)
        for x, y, turn, fill in ((10, 540, -40, "accent3"), (950, 0, 140, "accent2")):
            with c.group():
                ring(c, x, y, 240, f"{self.on_deep} @14")
                disc(c, x, y, 185, (60, "accent1 15", "accent1 -25"))
                disc(c, *on_circle(x, y, 185, turn), 32, fill)
        return self.on_dark(200, 560, "accent2", align="ctr")

    def contents(self, c):
        self.panel(c)
        with c.group():
            ring(c, 50, 520, 205, f"{self.on_deep} @16")
            disc(c, 50, 520, 160, (60, "accent1 15", "accent1 -25"))
            disc(c, 186, 436, 30, "accent2")

    def edge(self, c):
        c.shape(0, 42, 22, 44, "accent1")
        c.shape(26, 42, 6, 44, "accent2")
        c.shape(0, 530, 960, 10, (0, self.deep, "accent1"))
        c.shape(860, 530, 100, 10, "accent2")


class Arches(Dress):
    """An arcade in the evening sun."""
    has_panel = False

    def cover(self, c):
        c.ground = "bg2"
        with c.group():
            arch(c, 616, 58, 274, 482, None, "accent1", 1.25)
            arch(c, 630, 72, 246, 468, (90, "accent1 22", "accent1"))
            disc(c, 753, 214, 54, "accent2 55")
            arch(c, 790, 290, 170, 250, "accent2")
            arch(c, 560, 380, 150, 160, "accent4")
            arch(c, 690, 410, 130, 130, "bg1")
            sprig(c, 755, 540, 150, -88, "accent3", 3)
        return self.on_paper(72, 470)

    def section(self, c):
        c.ground = "accent1"
        with c.group():
            for i, fill in enumerate(("accent1 -16", "accent2", "accent2 55", "bg2")):
                arch(c, 640 + 36 * i, 110 + 36 * i, 320 - 72 * i, 430 - 36 * i, fill)
            sprig(c, 800, 540, 110, -90, "accent3", 3)
        return Words(88, 520, "bg1", "bg1", "accent2 65")

    def end(self, c):
        c.ground = "bg2"
        fills = ("accent3", "accent1", "accent2", "accent1 35", "accent2 45", "accent4", "accent1", "accent3")
        with c.group():
            for i, (fill, height) in enumerate(zip(fills, (190, 130, 84, 60, 60, 84, 130, 190))):
                arch(c, i * 120, 540 - height, 120, max(height, 120), fill)
        return self.on_paper(200, 560, align="ctr", rise=50)

    def contents(self, c):
        c.ground = "bg1"
        with c.group():
            arch(c, 770, 150, 190, 390, (90, "accent1 22", "accent1"))
            disc(c, 865, 262, 40, "accent2 55")
            arch(c, 730, 390, 120, 150, "accent2")
            sprig(c, 900, 540, 120, -90, "bg2", 3)

    def edge(self, c):
        with c.group():
            arch(c, 0, 46, 18, 36, "accent1")
            arch(c, 18, 58, 16, 24, "accent2")
        c.shape(0, 532, 960, 8, "bg2")
        with c.group():
            for i, fill in enumerate(("accent3", "accent2", "accent1")):
                arch(c, 832 + 24 * i, 520, 24, 24, fill)


class Scales(Dress):
    """A golden moon over the old pattern of waves."""

    @staticmethod
    def waves(c, left, right, top, fill, line, r=48):
        for row, y in enumerate(range(top + r, 540 + r, r // 2)):
            for x in range(left + r * (row % 2), right + 1, 2 * r):
                c.shape(x - r, y - r, 2 * r, 2 * r, fill, line, 1.25, geometry="ellipse", name="Wave")
                for share in (0.72, 0.44):
                    ring(c, x, y, r * share, line, 0.75)

    def cover(self, c):
        c.ground = (90, "accent1 -28", "accent1")
        with c.group():
            ring(c, 770, 330, 176, "accent2 @50")
            disc(c, 770, 330, 156, (90, "accent2 60", "accent2"))
        with c.group():
            self.waves(c, 0, 960, 462, "accent1 -22", "accent2")
        return Words(72, 490, "bg1", "bg1", "accent2 40", rise=44)

    def section(self, c):
        c.ground = "bg2"
        with c.group():
            disc(c, 790, 410, 110, "accent1")
            self.waves(c, 0, 960, 480, "bg1", "accent2")
        return self.on_paper(88, 560, rise=20)

    def contents(self, c):
        self.panel(c, (90, "accent1 -28", "accent1"))
        with c.group():
            disc(c, 200, 440, 62, (90, "accent2 60", "accent2"))
            self.waves(c, 0, 280, 470, "accent1 -22", "accent2", 40)

    def edge(self, c):
        c.shape(0, 0, 960, 7, "accent1")
        c.rule(0, 11, 960, 11, "accent2", 0.75)
        c.shape(24, 50, 8, 28, "accent1")
        with c.group():
            self.waves(c, 816, 960, 522, "bg1", "accent2", 18)


class Orbits(Dress):
    """Instruments of light: rings, arcs and their satellites."""
    has_panel = False

    def dial(self, c, x, y, r):
        with c.group():
            disc(c, x, y, r * 0.86, "accent2 @7")
            for share in (1, 0.86, 0.58):
                ring(c, x, y, r * share, "tx2 @28", 0.75)
            for degrees in range(0, 360, 10):
                c.rule(*on_circle(x, y, r * 0.68, degrees), *on_circle(x, y, r * 0.72, degrees), "tx2 @50", 1)
            arc(c, x, y, r * 0.86, 130, 290, (90, "accent1", "accent2"), r * 0.03)
            arc(c, x, y, r * 0.58, 300, 170, (0, "accent2", "accent3"), r * 0.016)
            disc(c, x, y, r * 0.46, "accent1 @14")
            disc(c, x, y, r * 0.38, (50, "accent1", "accent2", "accent3"))
            for share, degrees, size, fill in ((1, 205, 0.026, "accent1"), (1, 118, 0.018, "accent4"), (0.58, 170, 0.032, "accent2")):
                disc(c, *on_circle(x, y, r * share, degrees), r * size, fill)

    def cover(self, c):
        c.ground = (20, "bg1", "bg1", "bg2")
        self.dial(c, 820, 270, 290)
        return self.on_paper(72, 450)

    def section(self, c):
        c.ground = (20, "bg2", "bg1")
        self.dial(c, 900, 470, 270)
        return self.on_paper(88, 550)

    def end(self, c):
        c.ground = (90, "bg1", "bg2")
        self.dial(c, 20, 520, 210)
        self.dial(c, 940, 20, 210)
        return self.on_paper(210, 540, align="ctr")

    def contents(self, c):
        self.dial(c, 950, 300, 220)

    def edge(self, c):
        c.shape(0, 0, 960, 5, (0, "accent1", "accent2", "accent3"))
        with c.group():  # round the corner, which suits titles at any height
            ring(c, 0, 540, 34, "accent2 @60", 1)
            ring(c, 0, 540, 25, "accent1", 2)
            disc(c, 0, 540, 14, (50, "accent1", "accent2"))


class Garden(Dress):
    """Sprigs before a pale sun."""

    def cover(self, c):
        c.ground = (0, "bg1", "bg2")
        with c.group():
            disc(c, 790, 330, 230, "accent1 @10")
            disc(c, 820, 170, 74, "accent3 35")
            sprig(c, 800, 545, 250, -122, "accent2 20")
            sprig(c, 850, 545, 250, -66, "accent4")
            sprig(c, 810, 545, 340, -96, "accent1", 5)
            sprig(c, 890, 550, 150, -100, "tx2", 3)
        return self.on_paper(72, 470)

    def section(self, c):
        c.ground = (0, self.night, self.deep)
        with c.group():
            disc(c, 850, 400, 190, "accent1 @40")
            sprig(c, 880, 545, 210, -128, "accent3", 3)
            sprig(c, 880, 545, 300, -98, "accent2")
        return self.on_dark(88, 560, "accent3 25")

    def end(self, c):
        c.ground = "bg2"
        for x, side in ((20, 1), (940, -1)):
            with c.group():
                sprig(c, x, 545, 190, -90 + 48 * side, "accent2 20", 3)
                sprig(c, x, 545, 290, -90 + 12 * side, "accent1")
        return self.on_paper(210, 540, align="ctr")

    def contents(self, c):
        self.panel(c)
        with c.group():
            sprig(c, 70, 545, 150, -48, "accent3", 3)
            sprig(c, 60, 545, 200, -84, "accent2")

    def edge(self, c):
        with c.group():
            leaf(c, 0, 78, 42, -48, "accent1")
            leaf(c, 0, 78, 33, 4, "accent2")
        c.shape(0, 533, 960, 7, (0, "accent1", "accent2", "accent3"))


class Bamboo(Dress):
    """A grove under the full moon."""

    @staticmethod
    def stalk(c, x, width, fill, first, twigs=()):
        for y in range(first - 130, 640, 130):  # far beyond the edges, for slides that are higher
            c.shape(x, y, width, 126, fill, geometry="roundRect", adjust={"adj": 22000}, name="Stalk")
        for joint, side in twigs:
            for length, degrees in ((96, 2), (112, 30), (84, 62)):
                leaf(c, x + width / 2, first + 130 * joint, length, 90 - side * (90 - degrees), fill, 0.11)

    def cover(self, c):
        c.ground = (30, "bg1", "bg2")
        with c.group():
            disc(c, 740, 210, 150, "accent3 @10")
            disc(c, 740, 210, 124, (90, "accent3 65", "accent3 20"))
        with c.group():
            self.stalk(c, 900, 12, "accent1 -62", -50, ((2, -1), (5, -1)))
            self.stalk(c, 790, 15, "accent1 -48", -90, ((2, -1), (4, -1), (6, 1)))
            self.stalk(c, 846, 22, "accent1 -20", -20, ((1, 1), (3, -1), (4, 1)))
        return self.on_paper(72, 490, "accent3")

    def section(self, c):
        c.ground = (0, "bg2", "bg1")
        with c.group():
            self.stalk(c, 830, 13, "accent1 -58", -80, ((2, -1), (4, -1)))
            self.stalk(c, 886, 20, "accent1 -25", -30, ((1, -1), (3, -1), (4, 1)))
        return self.on_paper(88, 580, "accent3")

    def contents(self, c):
        self.panel(c)
        with c.group():
            self.stalk(c, 14, 14, "accent1 -30", -30, ((3, 1),))

    def edge(self, c):
        with c.group():
            self.stalk(c, 12, 8, "accent1 -35", -30)
        c.shape(880, 527, 80, 2, "accent3")


class Blocks(Dress):
    """Rules, black and one red, as in a well-set magazine."""
    has_panel = False

    def __init__(self, dark):
        super().__init__(dark)
        self.heading = "tx1"

    def cover(self, c):
        c.ground = "bg2"
        c.shape(690, 0, 270, 540, "tx1")
        with c.group():
            for i in range(9):
                c.rule(750 + 20 * i, 0, 750 + 20 * i, 90 + 24 * i, "bg1 @45", 1)
        with c.group():
            disc(c, 690, 370, 104, "accent1")
            ring(c, 790, 370, 104, "bg1", 1.25)
        c.rule(72, 64, 620, 64, "tx1", 3)
        c.rule(72, 71, 620, 71, "tx1", 0.75)
        return self.on_paper(72, 500)

    def section(self, c):
        c.ground = "tx1"
        c.rule(88, 64, 872, 64, "bg1", 0.75)
        with c.group():
            disc(c, 850, 400, 130, "accent1")
            ring(c, 760, 400, 130, "bg1", 1.25)
        return Words(88, 530, "bg1", "bg1", "accent1 15")

    def contents(self, c):
        c.shape(790, 0, 170, 540, "tx1")
        with c.group():
            disc(c, 790, 420, 58, "accent1")
            ring(c, 848, 420, 58, "bg1", 1.25)

    def edge(self, c):
        c.shape(56, 15, 848, 3, "tx1")
        c.shape(864, 0, 40, 18, "accent1")
        c.rule(56, 524, 904, 524, "tx1", 0.75)


class Peaks(Dress):
    """Mountains in the mist and a red sun."""

    @staticmethod
    def range(c, scale):
        for heights, top in (((60, 110, 80, 150, 110, 250, 170, 300, 210), "accent2 -48"),
                             ((90, 50, 80, 50, 120, 80, 190, 120, 150), "accent2 -68"),
                             ((30, 56, 26, 50, 30, 84, 50), "bg2")):
            ridge(c, [height * scale for height in heights], (90, top, "bg1"), 0.36)

    def cover(self, c):
        disc(c, 740, 215, 112, (90, "accent1", "accent1 -30"))
        self.range(c, 1)
        return self.on_paper(72, 500, "accent2", rise=40)

    def section(self, c):
        c.ground = (90, "bg2", "bg1")
        disc(c, 810, 330, 64, (90, "accent1", "accent1 -30"))
        self.range(c, 0.62)
        return self.on_paper(88, 580, "accent2", rise=30)

    def contents(self, c):
        self.panel(c, (90, "bg2", "bg1"))
        disc(c, 200, 450, 64, (90, "accent1", "accent1 -30"))
        ridge(c, (70, 110, 50, 70, 30, 16, 24, 12, 30, 18), (90, "accent2 -55", "bg1"), 0.36)

    def edge(self, c):
        disc(c, 24, 64, 9, "accent1")
        ridge(c, (5, 9, 5, 11, 7, 16, 9, 20, 13), (0, "bg2", "accent2 -40"), 0.36)


class Hills(Dress):
    """The sun behind soft hills."""
    has_panel = False
    sky = (90, "bg2", "accent5 55")
    layers = ((0, "accent5", "accent2 25"), (0, "accent1 10", "accent3"), (0, "accent4", "tx2"))
    lines = ((70, 50, 130, 210), (40, 80, 60, 150, 110), (52, 24, 44, 84))

    def land(self, c, x, r, scale, y=None):
        y = y or 540 - 250 * scale
        with c.group():
            for grown, fill in ((1.6, "bg1 @30"), (1.3, "bg1 @45"), (1, (90, "accent5 25", "accent5 -8"))):
                disc(c, x, y, r * grown, fill)
            cloud(c, x - r * 1.5, y + r * 0.1, r * 1.2, "bg1")
            cloud(c, x + r * 0.5, y - r * 0.8, r * 0.9, "bg1")
        for heights, fill in zip(self.lines, self.layers):
            ridge(c, [height * scale for height in heights], fill)

    def cover(self, c):
        c.ground = self.sky
        self.land(c, 770, 110, 1)
        return self.on_paper(72, 500, rise=44)

    def section(self, c):
        c.ground = self.sky
        self.land(c, 810, 70, 0.62)
        return self.on_paper(88, 580, rise=30)

    def contents(self, c):
        c.ground = (90, "bg1", "bg2")
        self.land(c, 836, 66, 0.3, 300)

    def edge(self, c):
        with c.group():
            disc(c, 4, 64, 30, "accent5 @30")
            disc(c, 4, 64, 20, "accent5")
        ridge(c, (10, 6, 12, 21), self.layers[0])
        ridge(c, (5, 10, 5, 12, 8), self.layers[1])


class Waves(Hills):
    """The same sun over the sea."""
    sky = (90, "accent2 78", "bg2")
    layers = ("accent2 40", (0, "accent2", "accent3"), (0, "accent1", "tx2"))
    lines = ((70, 92, 72, 110, 100, 160, 140, 190, 165), (64, 42, 66, 48, 88, 70, 120, 96, 130), (18, 36, 18, 40, 24, 54, 36, 70, 48))


class Slants(Dress):
    """Planes cut at an angle."""

    def planes(self, c, x, width):
        slant(c, x - 46, 46, "accent1 @14")
        slant(c, x, 600, (90, self.deep, self.night if not self.dark else "bg2 6"))
        slant(c, x + width * 0.3, width * 0.42, (90, "accent1", "accent1 -35"))
        slant(c, x + width * 0.8, width * 0.06, f"{self.on_deep} @16")
        slant(c, x - 5, 10, "accent2")

    def cover(self, c):
        c.ground = (0, "bg1", self.paper)
        self.planes(c, 700, 300)
        return self.on_paper(72, 480)

    def section(self, c):
        c.ground = (0, self.night, self.deep)
        slant(c, 800, 110, (90, "accent1", "accent1 -35"))
        slant(c, 780, 8, "accent2")
        slant(c, 926, 26, f"{self.on_deep} @14")
        return self.on_dark(88, 540, "accent2 15")

    def contents(self, c):
        c.path([(0, 0), (PANEL + 20, 0), (PANEL - 80, 540), (0, 540)], self.deep, "Panel")
        slant(c, PANEL + 6, 22, (90, "accent1", "accent1 -35"), -100)
        slant(c, PANEL + 34, 5, "accent2", -100)

    def edge(self, c):
        with c.group():
            c.path([(0, 44), (26, 44), (15, 84), (0, 84)], "accent1")
            c.path([(31, 44), (37, 44), (26, 84), (20, 84)], "accent2")
        c.shape(0, 532, 960, 8, self.deep)
        with c.group():
            c.path([(826, 522), (960, 522), (960, 540), (820, 540)], "accent1")
            c.path([(810, 522), (820, 522), (814, 540), (804, 540)], "accent2")


class Gems(Dress):
    """Rounded squares that float like cut glass."""
    has_panel = False

    def cluster(self, c, x, y, side):
        with c.group():
            diamond(c, x, y, side * 1.3, "accent1 @10")
            diamond(c, x, y, side, (0, "accent1 25", "accent1 -12"))
            diamond(c, x + side * 0.1, y - side * 0.06, side * 0.56, None, "bg1 @55")
            diamond(c, x - side * 0.5, y + side * 0.42, side * 0.46, (0, "accent2 30", "accent2 @88"))
            diamond(c, x + side * 0.26, y + side * 0.74, side * 0.2, "accent3")
            diamond(c, x - side * 0.62, y - side * 0.56, side * 0.11, "accent4 25")

    def cover(self, c):
        c.ground = (30, "bg1", "bg2", "accent1 82")
        self.cluster(c, 790, 240, 270)
        return self.on_paper(72, 470)

    def section(self, c):
        c.ground = (30, self.night, self.deep)
        self.cluster(c, 860, 270, 230)
        return self.on_dark(88, 540, "accent2 40")

    def end(self, c):
        c.ground = (30, "accent1 86", "bg1", "accent1 86")
        self.cluster(c, 110, 420, 150)
        self.cluster(c, 890, 70, 160)
        return self.on_paper(230, 500, align="ctr")

    def contents(self, c):
        c.ground = "bg2"
        self.cluster(c, 890, 280, 180)

    def edge(self, c):
        with c.group():
            diamond(c, 2, 64, 44, (0, "accent1 25", "accent1"))
            diamond(c, 22, 84, 16, "accent2")
        c.shape(0, 535, 960, 5, (0, "accent1", "accent2", "accent4 25"))


class Balloons(Dress):
    """A party in the sky."""
    has_panel = False

    @staticmethod
    def bunch(c, x, y, size):
        with c.group():
            balloons = [(x + dx * size, y + dy * size, r * size, fill) for dx, dy, r, fill in
                        ((-0.62, 0.2, 0.42, "accent2"), (0.62, 0.12, 0.44, "accent3"), (0, -0.38, 0.52, "accent1"),
                         (0.08, 0.56, 0.36, "accent4"))]
            for cx, cy, r, _ in balloons:
                c.rule(cx, cy + r * 1.2, x, y + size * 2.1, "tx2 @45", 1.25)
            for cx, cy, r, fill in balloons:
                c.shape(cx - r * 0.13, cy + r * 1.1, r * 0.26, r * 0.2, fill, geometry="triangle")
                c.shape(cx - r, cy - r * 1.16, 2 * r, 2.32 * r, (60, f"{fill} 28", fill), geometry="ellipse", name="Balloon")
                c.shape(cx - r * 0.62, cy - r * 0.8, r * 0.26, r * 0.5, "bg1 @55", geometry="ellipse", rotate=30)
            for dx, dy, r, fill in ((-1.05, -0.7, 0.11, "bg1"), (0.9, -0.85, 0.08, "accent1"), (0.85, 1.1, 0.1, "bg1"),
                                    (-0.8, 1.15, 0.07, "accent3")):
                sparkle(c, x + dx * size, y + dy * size, r * size, fill)

    @staticmethod
    def clouds(c):
        with c.group():
            for i, r in enumerate((46, 62, 44, 56, 42, 60, 78, 96, 74, 104)):
                disc(c, 30 + i * 100, 552, r + 14, "bg1")

    def cover(self, c):
        c.ground = (90, "accent5 25", "accent5 62")
        self.bunch(c, 760, 200, 140)
        self.clouds(c)
        return self.on_paper(72, 490, "accent1 -15", rise=30)

    def section(self, c):
        c.ground = (90, "accent2 70", "accent2 88")
        self.bunch(c, 810, 260, 100)
        self.clouds(c)
        return self.on_paper(88, 560, "accent1 -15", rise=20)

    def contents(self, c):
        c.ground = (90, "accent5 62", "bg2")
        self.bunch(c, 840, 250, 90)

    def edge(self, c):
        with c.group():
            for i in range(24):
                c.path([(i * 40 + 3, 0), (i * 40 + 37, 0), (i * 40 + 20, 17)], f"accent{(1, 5, 2, 3, 4)[i % 5]} 20", "Pennant")
        sparkle(c, 24, 64, 13, "accent5")
        c.shape(0, 534, 960, 6, "accent5")
