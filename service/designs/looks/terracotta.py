from box import Box
from look import SANS, SERIF, Look, scheme, wide


class Terracotta(Look):
    """Cream paper, arches in clay and olive, serif headlines; rows beside a standing title."""
    name = "Terracotta"
    colors = scheme("3A2E29", "FDF9F3", "5B3A2E", "F2E7D8", "B8502F", "C98A42", "6B7B52", "8C5A45", "A8937A", "4F6D7A")
    fonts = (("Caladea", SERIF), ("Carlito", SANS))
    inks = ("accent1", "accent3 -10", "accent4")
    hairline = "accent5 @55"
    heading_font = "mj"

    def arch(self, c, x, y, w, h, fill):
        c.shape(x, y, w, h, fill, geometry="round2SameRect", adjust={"adj1": 50000, "adj2": 0}, name="Arch")

    def edge(self, c):
        for left, width, height, fill in ((30, 22, 30, "accent1"), (54, 20, 21, "accent2"), (74, 16, 13, "accent3")):
            self.arch(c, c.width - left, c.height - height, width, height, fill)

    def crown(self, c, box, size):
        for left, width, height, fill in ((84, 34, 46, "accent1"), (50, 28, 32, "accent2"), (22, 22, 20, "accent3")):
            self.arch(c, box.right - left, box.bottom - height, width, height, fill)
        c.rule(box.x, box.bottom, box.right, box.bottom, "accent1", 1.25)
        self.head(c, *box.inset(0, 0, 100, 2), size, ink="tx2")

    def motif(self, c, box):
        self.arch(c, box.x, box.y, box.w * 0.62, box.h, "accent1")
        self.arch(c, box.x + box.w * 0.46, box.y + box.h * 0.38, box.w * 0.54, box.h * 0.62, "accent2")

    def outline(self, box):
        return {"geometry": "round2SameRect", "adjust": {"adj1": self.corner(box, min(28, box.h / 5)), "adj2": 0}}

    def token(self, c, box, fill):
        self.arch(c, *box, fill)

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        base, unit = h, (w * 0.4) / 3
        left = w - m - 3 * unit
        self.arch(c, left, base - 400, unit * 1.5, 400, "accent1")
        self.arch(c, left + unit * 1.5, base - 290, unit * 1.5, 290, "accent2")
        self.arch(c, left + unit * 0.75, base - 170, unit * 1.5, 170, "accent3")
        c.shape(left + unit * 2.0, 110, unit * 0.62, unit * 0.62, "accent1 35", geometry="ellipse")
        self.head(c, m, 100, left - m - 36, 200, 46 if wide(c) else 36, anchor="b")
        c.rule(m, 320, m + 90, 320, "accent1", 2)
        self.sub(c, m, 340, left - m - 40, 60, 18, ink="tx1 25", foot=h - 48)

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 52, w - 2 * m, 70, 38, "Contents")
        c.rule(m, 132, w - m, 132, "accent1", 1.5)
        c.begin_body()
        for i, (x, y, bw, bh) in enumerate(Box(m, 160, w - 2 * m, h - 220).grid(count, 2 if count > 3 else count, 28)):
            c.begin(i + 1)
            if count <= 3:
                self.arch(c, x, y + 10, bw, bh - 10, self.ink(i))
                c.text(x, y + 60, bw, 80, str(i + 1), 60, "bg1", "mj", anchor="ctr", align="ctr", name="Number")
                self.entry(c, i + 1, x + 16, y + 150, bw - 32, 110, 22, ink="bg1", align="ctr", anchor="t")
            else:
                c.text(x, y, 56, bh, str(i + 1), 46, ("accent1", "accent2 -15", "accent3")[i % 3], "mj", anchor="ctr", name="Number")
                self.entry(c, i + 1, x + 64, y, bw - 64, bh, 22)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        self.arch(c, m, 90, 260 if wide(c) else 200, h - 90, "accent1")
        self.section_number(c, m, 190, 260 if wide(c) else 200, 130, 110)
        x = m + (320 if wide(c) else 240)
        self.head(c, x, 130, w - x - m, 160, 42 if wide(c) else 34, anchor="b")
        c.rule(x, 310, x + 90, 310, "accent1", 2)
        self.note(c, x, 328, w - x - m, 70, 18, ink="tx1 25")

    def text(self, c, count):
        m, h, panel = self.margin(c), c.height, c.width * 0.31
        c.shape(0, 0, panel, h, "bg2")
        self.arch(c, m, h - 190, panel - m - 34, 190, "accent1")
        self.arch(c, m + (panel - m - 34) * 0.45, h - 110, (panel - m - 34) * 0.55, 110, "accent2")
        self.head(c, m, 64, panel - m - 20, 260, 32 if wide(c) else 26, anchor="t")
        c.begin_body()
        self.points(c, count, panel + 40, 56)

    def points(self, c, count, left=None, top=120):
        m, w, bottom = self.margin(c), c.width, c.height - 50
        left = left or m
        step = (bottom - top) / count
        size = 20 if count == 2 else 17 if count < 5 else 15
        for i in range(count):
            c.begin(i + 1)
            y = top + i * step
            if i:
                c.rule(left, y, w - m, y, "accent5 50", 0.75)
            c.text(left, y, 54, step, str(i + 1), 44 if count < 5 else 34, "accent1", "mj", anchor="ctr", name="Number")
            x = left + 66
            middle = y + step * (0.42 if count < 3 else 0.47)
            self.heading(c, i + 1, x, middle - 34, w - m - x, 30, size + 4, font="mj")
            self.detail(c, i + 1, x, middle, w - m - x, y + step - middle - 4, size, ink="tx1 20", spacing=105)

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 110, w - 2 * m, 110, 54, "Thank you", align="ctr", anchor="b")
        c.rule(w / 2 - 45, 238, w / 2 + 45, 238, "accent1", 2)
        self.sub(c, m, 256, w - 2 * m, 40, 18, ink="tx1 25", align="ctr")
        fills = ("accent3", "accent1", "accent2", "accent1 35", "accent3 30", "accent2", "accent1", "accent4")
        heights = (110, 170, 90, 140, 140, 90, 170, 110)
        for i, (fill, height) in enumerate(zip(fills, heights)):
            self.arch(c, i * w / 8, h - height, w / 8, height, fill)
