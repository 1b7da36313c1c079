from box import Box
from look import SANS, Look, scheme, wide


class Midnight(Look):
    """Dark, with light rings; a line of stations with text above and below."""
    name = "Midnight"
    colors = scheme("0F172E", "F5F7FC", "1B2747", "B8C5E0", "46C2EC", "8F7FF7", "F075B5", "3DD6A3", "F9BF4B", "6AA5FB")
    fonts = (("Carlito", SANS), ("Carlito", SANS))
    inks = ("accent1", "accent2", "accent3", "accent4")
    heading_ink = on_panel = "tx1"
    quiet = "tx2"
    panel = "bg2"
    radius = 12
    ordered = True
    dark = True

    def rings(self, c, x, y, radius, inks=("accent1", "accent2", "accent3")):
        for i, ink in enumerate(inks):
            r = radius * (1 - 0.24 * i)
            c.shape(x - r, y - r, 2 * r, 2 * r, None, ink, 2.5 if i else 3.5, geometry="ellipse", name="Ring")

    def edge(self, c):
        self.rings(c, c.width - 16, 4, 40)

    def crown(self, c, box, size):
        self.rings(c, c.width - 16, 4, 92)
        self.head(c, *box.inset(0, 0, 70, 0), size)

    def motif(self, c, box):
        self.rings(c, box.cx, box.cy, box.w / 2)

    def card(self, c, box, i=0):
        self.plate(c, box, "bg2", "Card", line=f"{self.ink(i)} @45", width=1)

    def mark(self, c, cx, cy, side, i=0, fill=None):
        c.shape(*Box.square(cx, cy, side), None, fill or self.ink(i), max(2, side / 7), geometry="ellipse", name="Mark")

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        self.rings(c, w - 120, h / 2, 300 if wide(c) else 230)
        c.shape(w - 120 - (300 if wide(c) else 230) - 12, h / 2 - 12, 24, 24, "accent1", geometry="ellipse")
        self.head(c, m, 120, w - m - (444 if wide(c) else 374), 170, 42 if wide(c) else 32, anchor="b")
        self.sub(c, m, 308, w * 0.5 - m, 60, 18, ink="tx2", foot=h - 48)

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 50, w - 2 * m, 64, 34, "Contents", align="ctr")
        per_row = self.per_row(count, 5 if wide(c) else 3)
        top, bottom = (170, h - 130) if per_row == count else (140, h - 60)
        c.begin_body()
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, top, bottom, 18, per_row)):
            c.begin(i + 1)
            ink = ("accent1", "accent2", "accent3", "accent4", "accent5", "accent6")[i]
            c.shape(x, y, bw, bh, "bg2", geometry="roundRect", adjust={"adj": 7000}, name="Card")
            tall = bh > 220
            r = 30 if tall else 20
            top = y + bh * (0.26 if tall else 0.30)
            c.shape(x + bw / 2 - r, top - r, 2 * r, 2 * r, None, ink, 2.5, geometry="ellipse", name="Ring")
            c.text(x + bw / 2 - r, top - r, 2 * r, 2 * r, str(i + 1), 24 if tall else 17, ink, "mj", True, align="ctr",
                   anchor="ctr", name="Number")
            self.entry(c, i + 1, x + 12, top + r + 12, bw - 24, y + bh - top - r - 22, 20 if tall else 17, align="ctr",
                       anchor="t")

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        self.rings(c, w / 2, h + 190, 300)
        self.head(c, m + 60, 130, w - 2 * m - 120, 150, 44, align="ctr", anchor="b")
        self.note(c, m + 60, 300, w - 2 * m - 120, 60, 18, ink="tx2", align="ctr")

    def points(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        both = count > self.most(c)
        line = 306 if both else 190
        c.rule(m, line, w - m, line, "tx2 @50", 2)
        gap = 26
        # With both sides in use, text may be twice as wide as the way between two stations.
        lefts, bw = self.columns(m, w - 2 * m, count + 1 if both else count, gap)
        box = 2 * bw + gap if both else bw
        size = {2: 19, 3: 17, 4: 15}.get(count, 14)
        for i, x in enumerate(lefts[:count]):
            c.begin(i + 1)
            ink = ("accent1", "accent2", "accent3", "accent4", "accent5", "accent6")[i]
            mark = x + 14
            c.shape(mark - 14, line - 14, 28, 28, "bg1", ink, 3, geometry="ellipse", name="Station")
            c.shape(mark - 5, line - 5, 10, 10, ink, geometry="ellipse")
            if not both:
                c.text(x, line + 34, bw, 40, f"{i + 1:02}", 28, ink, "mj", True, anchor="ctr", name="Number")
                self.heading(c, i + 1, x, line + 78, bw, 36, size + 4, anchor="ctr")
                self.detail(c, i + 1, x, line + 120, bw, h - line - 170, size, ink="tx2")
            elif i % 2 == 0:
                self.heading(c, i + 1, x, line - 156, box, 28, size + 4, anchor="ctr", ink=ink)
                self.detail(c, i + 1, x, line - 124, box, 100, size, ink="tx2")
            else:
                self.heading(c, i + 1, x, line + 30, box, 28, size + 4, anchor="ctr", ink=ink)
                self.detail(c, i + 1, x, line + 62, box, 108, size, ink="tx2")

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        self.rings(c, 0, h, 230)
        self.rings(c, w, 0, 230, ("accent3", "accent2", "accent1"))
        self.head(c, m + 90, 150, w - 2 * m - 180, 120, 54 if wide(c) else 44, "Thank you", align="ctr", anchor="b")
        self.sub(c, m, 290, w - 2 * m, 40, 18, ink="tx2", align="ctr")
