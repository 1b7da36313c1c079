"""The eight looks. Each has colours, fonts and arrangements of its own.

Panels are painted with tx2 or an accent and carry text in bg1, so that a slide stays readable in any other theme."""

from look import Look, scheme

SANS = "Noto Sans CJK SC"
SERIF = "Noto Serif CJK SC"


def wide(c):
    return c.width > 800


class Harbour(Look):
    """Deep blue panels with a coral note; white cards in a row."""
    name = "Harbour"
    colors = scheme("1B2A41", "FFFFFF", "0F2C52", "EEF3F8", "1F5FA8", "EF6F61", "2A9D9B", "E9A93B", "73869E", "5868B8")
    fonts = (("Carlito", SANS), ("Carlito", SANS))

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        split = w * 0.66
        c.shape(0, 0, w, h, "tx2")
        c.shape(split, 0, w - split, h, "accent1")
        r = min(250, (w - split) * 0.8)
        c.shape((split + w - r) / 2, 110, r, r, "accent1 22", geometry="ellipse")
        c.shape(split - 62, h - 186, 124, 124, "accent2", geometry="ellipse")
        self.head(c, m, 96, split - m - 70, 190, 48 if wide(c) else 40, ink="bg1", anchor="b")
        c.shape(m, 304, 56, 5, "accent2")
        self.sub(c, m, 328, split - m - 90, 56, 20, ink="bg1")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        panel = w * 0.34
        c.shape(0, 0, panel, h, "tx2")
        c.shape(-90, h - 150, 240, 240, "accent1", geometry="ellipse")
        self.head(c, m, 150, panel - m - 16, 90, 36, "Contents", ink="bg1", anchor="b")
        c.shape(m, 254, 48, 5, "accent2")
        step = min(86, (h - 130) / count)
        top = (h - step * count) / 2
        for i in range(count):
            y = top + i * step
            c.text(panel + 52, y, 60, step, f"{i + 1:02}", 30, "accent1", "mj", True, anchor="ctr")
            self.entry(c, i + 1, panel + 122, y, w - panel - 122 - m, step, 22)
            if i:
                c.rule(panel + 52, y, w - m, y, "tx1 80", 0.75)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "accent1")
        c.shape(w - 330, h / 2 - 210, 420, 420, "accent1 22", geometry="ellipse")
        c.shape(w - 350, h - 176, 96, 96, "accent2", geometry="ellipse")
        self.head(c, m, 130, w * 0.62 - m, 150, 44, ink="bg1", anchor="b")
        c.shape(m, 298, 56, 5, "bg1")
        self.note(c, m, 320, w * 0.52 - m, 60, 18, ink="bg1")

    def text(self, c, count):
        m, w = self.margin(c), c.width
        c.shape(0, 50, 10, 48, "accent2")
        self.head(c, m, 40, w - 2 * m, 68, 32)
        per_row = self.per_row(count, self.most(c))
        rows = -(-count // per_row)
        size = {2: 20, 3: 18, 4: 16}.get(count, 15)
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 138, c.height - (72 if rows == 1 else 48), 20, per_row)):
            ink = ("accent1", "accent3", "accent6", "accent2")[i % 4]
            c.shape(x, y, bw, bh, "bg1", "tx1 88", 0.75, shadow=True, name="Card")
            c.shape(x, y, bw, 6, ink)
            if rows > 1:
                c.text(x + 18, y + 20, 36, 28, f"{i + 1:02}", 20, ink, "mj", True, anchor="ctr")
                self.heading(c, i + 1, x + 54, y + 20, bw - 66, 28, 18, anchor="ctr")
                self.detail(c, i + 1, x + 18, y + 58, bw - 36, bh - 68, 15, ink="tx1 20")
            else:
                c.text(x + 24, y + 30, 100, 52, f"{i + 1:02}", 40, ink, "mj", True, anchor="ctr")
                self.heading(c, i + 1, x + 24, y + 94, bw - 48, 36, size + 5, anchor="ctr")
                self.detail(c, i + 1, x + 24, y + 140, bw - 48, bh - 164, size, ink="tx1 20")

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "tx2")
        c.shape(-120, h - 230, 340, 340, "accent1", geometry="ellipse")
        c.shape(w - 230, -120, 330, 330, "accent1", geometry="ellipse")
        c.shape(w - 262, 56, 64, 64, "accent2", geometry="ellipse")
        self.head(c, m + 90, 160, w - 2 * m - 180, 110, 54 if wide(c) else 44, "Thank you", ink="bg1", align="ctr", anchor="b")
        c.shape(w / 2 - 28, 288, 56, 5, "accent2")
        self.sub(c, m, 312, w - 2 * m, 40, 18, ink="bg1", align="ctr")


class Terracotta(Look):
    """Cream paper, arches in clay and olive, serif headlines; rows beside a standing title."""
    name = "Terracotta"
    colors = scheme("3A2E29", "FDF9F3", "5B3A2E", "F2E7D8", "BF5636", "C98A42", "6B7B52", "8C5A45", "A8937A", "4F6D7A")
    fonts = (("Caladea", SERIF), ("Carlito", SANS))

    def arch(self, c, x, y, w, h, fill):
        c.shape(x, y, w, h, fill, geometry="round2SameRect", adjust={"adj1": 50000, "adj2": 0}, name="Arch")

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
        self.sub(c, m, 340, left - m - 40, 60, 18, ink="tx1 25")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 52, w - 2 * m, 70, 38, "Contents")
        c.rule(m, 132, w - m, 132, "accent1", 1.5)
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 160, h - 60, 28, 2 if count > 3 else count)):
            if count <= 3:
                self.arch(c, x, y + 10, bw, bh - 10, ("accent1", "accent2", "accent3")[i])
                c.text(x, y + 60, bw, 80, str(i + 1), 60, "bg1", "mj", anchor="ctr", align="ctr")
                self.entry(c, i + 1, x + 16, y + 150, bw - 32, 110, 22, ink="bg1", align="ctr", anchor="t")
            else:
                c.text(x, y, 56, bh, str(i + 1), 46, ("accent1", "accent2 -15", "accent3")[i % 3], "mj", anchor="ctr")
                self.entry(c, i + 1, x + 64, y, bw - 64, bh, 22)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        self.arch(c, m, 90, 260 if wide(c) else 200, h - 90, "accent1")
        c.text(m, 190, 260 if wide(c) else 200, 130, "1", 110, "bg1", "mj", align="ctr", anchor="ctr", unit=("e", "1"),
               name="Number")
        x = m + (320 if wide(c) else 240)
        self.head(c, x, 130, w - x - m, 160, 42 if wide(c) else 34, anchor="b")
        c.rule(x, 310, x + 90, 310, "accent1", 2)
        self.note(c, x, 328, w - x - m, 70, 18, ink="tx1 25")

    def text(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        top, bottom, left = 56, h - 50, m
        if self.most(c) > 2:
            panel = w * 0.31
            c.shape(0, 0, panel, h, "bg2")
            self.arch(c, m, h - 190, panel - m - 34, 190, "accent1")
            self.arch(c, m + (panel - m - 34) * 0.45, h - 110, (panel - m - 34) * 0.55, 110, "accent2")
            self.head(c, m, 64, panel - m - 20, 200, 32 if wide(c) else 26, anchor="t")
            left = panel + 40
        else:
            self.head(c, m, 40, w - 2 * m, 72, 30)
            top = 128
        step = (bottom - top) / count
        size = 20 if count == 2 else 17 if count < 5 else 15
        for i in range(count):
            y = top + i * step
            if i:
                c.rule(left, y, w - m, y, "accent5 50", 0.75)
            c.text(left, y, 54, step, str(i + 1), 44 if count < 5 else 34, "accent1", "mj", anchor="ctr")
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


class Midnight(Look):
    """Dark, with light rings; a line of stations with text above and below."""
    name = "Midnight"
    colors = scheme("0F172E", "F5F7FC", "1B2747", "B8C5E0", "46C2EC", "8F7FF7", "F075B5", "3DD6A3", "F9BF4B", "6AA5FB")
    fonts = (("Liberation Sans", SANS), ("Liberation Sans", SANS))
    dark = True

    def rings(self, c, x, y, radius, inks=("accent1", "accent2", "accent3")):
        for i, ink in enumerate(inks):
            r = radius * (1 - 0.24 * i)
            c.shape(x - r, y - r, 2 * r, 2 * r, None, ink, 2.5 if i else 3.5, geometry="ellipse", name="Ring")

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        self.rings(c, w - 120, h / 2, 300 if wide(c) else 230)
        c.shape(w - 120 - (300 if wide(c) else 230) - 12, h / 2 - 12, 24, 24, "accent1", geometry="ellipse")
        self.head(c, m, 120, w - m - (444 if wide(c) else 374), 170, 42 if wide(c) else 32, anchor="b")
        self.sub(c, m, 308, w * 0.5 - m, 60, 18, ink="tx2")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 50, w - 2 * m, 64, 34, "Contents", align="ctr")
        per_row = self.per_row(count, 5 if wide(c) else 3)
        top, bottom = (170, h - 130) if per_row == count else (140, h - 60)
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, top, bottom, 18, per_row)):
            ink = ("accent1", "accent2", "accent3", "accent4", "accent5", "accent6")[i]
            c.shape(x, y, bw, bh, "bg2", geometry="roundRect", adjust={"adj": 7000}, name="Card")
            tall = bh > 220
            r = 30 if tall else 20
            top = y + bh * (0.26 if tall else 0.30)
            c.shape(x + bw / 2 - r, top - r, 2 * r, 2 * r, None, ink, 2.5, geometry="ellipse", name="Ring")
            c.text(x + bw / 2 - r, top - r, 2 * r, 2 * r, str(i + 1), 24 if tall else 17, ink, "mj", True, align="ctr",
                   anchor="ctr")
            self.entry(c, i + 1, x + 12, top + r + 12, bw - 24, y + bh - top - r - 22, 20 if tall else 17, align="ctr",
                       anchor="t")

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        self.rings(c, w / 2, h + 150, 300)
        self.head(c, m + 60, 130, w - 2 * m - 120, 150, 44, align="ctr", anchor="b")
        self.note(c, m + 60, 300, w - 2 * m - 120, 60, 18, ink="tx2", align="ctr")

    def text(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 36, w - 2 * m, 64, 30)
        both = count > self.most(c)
        line = 306 if both else 190
        c.rule(m, line, w - m, line, "tx2 @50", 2)
        gap = 26
        # With both sides in use, text may be twice as wide as the way between two stations.
        lefts, bw = self.columns(m, w - 2 * m, count + 1 if both else count, gap)
        box = 2 * bw + gap if both else bw
        size = {2: 19, 3: 17, 4: 15}.get(count, 14)
        for i, x in enumerate(lefts[:count]):
            ink = ("accent1", "accent2", "accent3", "accent4", "accent5", "accent6")[i]
            mark = x + 14
            c.shape(mark - 14, line - 14, 28, 28, "bg1", ink, 3, geometry="ellipse", name="Station")
            c.shape(mark - 5, line - 5, 10, 10, ink, geometry="ellipse")
            if not both:
                c.text(x, line + 34, bw, 40, f"{i + 1:02}", 28, ink, "mj", True, anchor="ctr")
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


class Grove(Look):
    """Greens, soft leaves and round numbers; tinted tiles in two columns."""
    name = "Grove"
    colors = scheme("1F302A", "FFFFFF", "23483D", "EDF4EE", "2E7D5E", "7D9F3C", "CF8F28", "378C8A", "C56D4E", "6C8F80")
    fonts = (("Caladea", SERIF), ("Carlito", SANS))

    def leaf(self, c, x, y, size, fill, mirrored=False):
        """A leaf is a square with two opposite corners rounded away."""
        c.shape(x, y, size, size, fill, geometry="round2DiagRect", adjust={"adj1": 0 if mirrored else 50000,
                                                                          "adj2": 50000 if mirrored else 0}, name="Leaf")

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        s = 150 if wide(c) else 116
        x, y = w - m - 2 * s - 8, (h - 2 * s - 8) / 2
        self.leaf(c, x, y, s, "accent1")
        self.leaf(c, x + s + 8, y, s, "accent2", True)
        self.leaf(c, x, y + s + 8, s, "accent3", True)
        self.leaf(c, x + s + 8, y + s + 8, s, "tx2")
        self.head(c, m, 110, x - m - 40, 180, 46 if wide(c) else 36, anchor="b", ink="tx2")
        self.sub(c, m, 308, x - m - 40, 60, 20, ink="accent1")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        self.leaf(c, m, 62, 54, "accent2")
        self.head(c, m + 72, 54, w - 2 * m - 72, 70, 36, "Contents", ink="tx2")
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 160, h - 60, 18, 2 if count > 3 else 1)):
            high = min(bh, 88)
            y += (bh - high) / 2
            c.shape(x, y, bw, high, "bg1", geometry="roundRect", adjust={"adj": 50000}, name="Pill")
            c.shape(x + 8, y + 8, high - 16, high - 16, ("accent1", "accent2", "accent3", "accent4", "accent5", "accent6")[i],
                    geometry="ellipse")
            c.text(x + 8, y + 8, high - 16, high - 16, str(i + 1), 26, "bg1", "mj", True, align="ctr", anchor="ctr")
            self.entry(c, i + 1, x + high + 14, y, bw - high - 44, high, 22)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "tx2")
        s = 170
        self.leaf(c, w - s, h - s, s, "accent1")
        self.leaf(c, w - 2 * s - 8, h - s, s, "accent2", True)
        self.leaf(c, w - s, h - 2 * s - 8, s, "accent3", True)
        self.head(c, m, 110, w - 2 * s - m + 90, 140, 44, ink="bg1", anchor="b")
        self.note(c, m, 268, w - 2 * s - 2 * m, 80, 18, ink="bg2")

    def text(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.leaf(c, m, 48, 44, "accent2")
        self.head(c, m + 60, 36, w - 2 * m - 60, 68, 32, ink="tx2")
        boxes = self.cells(c, count, 132, h - 50, 18, 1 if count <= 3 or self.most(c) == 2 else 2)
        size = 20 if count == 2 else 17 if count == 3 else 15
        for i, (x, y, bw, bh) in enumerate(boxes):
            ink = ("accent1", "accent3", "accent4", "accent5", "accent2", "accent6")[i]
            c.shape(x, y, bw, bh, "bg2", geometry="roundRect", adjust={"adj": 12000 if count <= 3 else 14000}, name="Tile")
            r = 62 if count <= 3 else 46
            c.shape(x + 22, y + (bh - r) / 2, r, r, ink, geometry="ellipse")
            c.text(x + 22, y + (bh - r) / 2, r, r, str(i + 1), 28 if count <= 3 else 21, "bg1", "mj", True, align="ctr",
                   anchor="ctr")
            left = x + 22 + r + 20
            middle = y + bh * 0.46
            self.heading(c, i + 1, left, middle - 32, x + bw - 20 - left, 30, size + 4, ink="tx2")
            self.detail(c, i + 1, left, middle + 2, x + bw - 20 - left, y + bh - middle - 8, size, ink="tx1 15", spacing=105)

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        s, count = 80, int(w // 88)
        left = (w - count * 88 + 8) / 2
        fills = ("accent1", "accent2", "tx2", "accent3", "accent1 40", "accent4")
        for i in range(count):
            self.leaf(c, left + i * 88, h - s - 40, s, fills[i % 6], i % 2 == 1)
        self.head(c, m, 120, w - 2 * m, 110, 54, "Thank you", align="ctr", anchor="b", ink="tx2")
        self.sub(c, m, 248, w - 2 * m, 40, 20, ink="accent1", align="ctr")


class Ink(Look):
    """Black, white and one red; large serif numbers over ruled columns."""
    name = "Ink"
    colors = scheme("151515", "FFFFFF", "2B2B2B", "F4F2ED", "D62839", "6E6E6E", "B08D57", "3F5E73", "A3A3A3", "7D4E57")
    fonts = (("Liberation Serif", SERIF), ("Liberation Sans", SANS))

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        block = w * 0.27
        c.shape(w - block, 0, block, h, "tx1")
        c.shape(w - block - 60, h - 180, 120, 120, "accent1")
        c.rule(m, 70, w - block - 60, 70, "tx1", 3)
        self.head(c, m, 90, w - block - m - 60, 260, 60 if wide(c) else 46, anchor="t", spacing=90)
        self.sub(c, m, h - 128, w - block - m - 100, 60, 17, ink="accent2", anchor="b")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        c.rule(m, 56, w - m, 56, "tx1", 3)
        self.head(c, m, 70, w * 0.36, 80, 46 if wide(c) else 36, "Contents", anchor="t")
        c.shape(m, h - 104, 44, 44, "accent1")
        left = w * 0.42
        step = (h - 116) / count
        for i in range(count):
            y = 56 + i * step
            if i:
                c.rule(left, y, w - m, y, "tx1 70", 0.75)
            self.entry(c, i + 1, left, y, w - m - left - 80, step, 24, font="mj")
            c.text(w - m - 70, y, 70, step, str(i + 1), 30, "accent1", "mj", align="r", anchor="ctr")

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "tx1")
        c.shape(w - m - 120, 0, 120, 250, "accent1")
        c.text(w - m - 120, 130, 120, 110, "1", 80, "bg1", "mj", True, align="ctr", anchor="ctr", unit=("e", "1"),
               name="Number")
        c.rule(m, 300, w - m, 300, "bg1", 1)
        self.head(c, m, 120, w - 2 * m - 170, 164, 54 if wide(c) else 42, ink="bg1", anchor="b", spacing=90)
        self.note(c, m, 320, w - 2 * m - 170, 80, 18, ink="bg1 -25")

    def text(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        c.rule(m, 44, w - m, 44, "tx1", 3)
        self.head(c, m, 54, w - 2 * m, 76, 36, anchor="ctr")
        per_row = self.per_row(count, self.most(c))
        rows = -(-count // per_row)
        size = {2: 19, 3: 17, 4: 15}.get(count, 14)
        lefts, bw = self.columns(m, w - 2 * m, per_row, 40)
        tops, bh = self.columns(156, h - 156 - 44, rows, 16)
        for i in range(count):
            x, y = lefts[i % per_row], tops[i // per_row]
            if i % per_row:
                c.rule(x - 20, y + 6, x - 20, y + bh - 10, "tx1 70", 0.75)
            if rows == 1:
                c.text(x, y, bw, 90, str(i + 1), 84, "accent1", "mj", anchor="ctr")
                self.heading(c, i + 1, x, y + 106, bw, 34, size + 5, font="mj", anchor="ctr")
                self.detail(c, i + 1, x, y + 146, bw, bh - 156, size, ink="tx1 30")
            else:
                c.text(x, y, 40, 46, str(i + 1), 40, "accent1", "mj", anchor="ctr")
                self.heading(c, i + 1, x + 42, y, bw - 42, 46, 18, font="mj", anchor="ctr")
                self.detail(c, i + 1, x, y + 54, bw, bh - 60, size, ink="tx1 30")

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.rule(m, 70, w - m, 70, "tx1", 3)
        self.head(c, m, 90, w - 2 * m, 200, 80 if wide(c) else 64, "Thank you", anchor="t")
        c.shape(w - m - 120, h - 180, 120, 120, "accent1")
        c.rule(m, h - 60, w - m, h - 60, "tx1", 1)
        self.sub(c, m, h - 120, w - 2 * m - 160, 50, 17, ink="accent2", anchor="b")


class Sunrise(Look):
    """Coral to plum; solid tiles that run through the colours."""
    name = "Sunrise"
    colors = scheme("38223C", "FFFFFF", "5A2A57", "FFF4EE", "DD4C53", "D76A2B", "B0396B", "7C3A70", "F4B860", "CB4663")
    fonts = (("Carlito", SANS), ("Carlito", SANS))
    steps = ("accent2", "accent1", "accent6", "accent3", "accent4", "tx2")

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, (45, "accent2", "accent1", "accent4"))
        c.shape(w / 2 - 290, h - 250, 580, 580, "bg1 @16", geometry="ellipse")
        c.shape(w / 2 - 200, h - 160, 400, 400, "accent5", geometry="ellipse", name="Sun")
        self.head(c, m, 50, w - 2 * m, 140, 50 if wide(c) else 42, ink="bg1", align="ctr", anchor="b")
        self.sub(c, m, 204, w - 2 * m, 50, 20, ink="bg1", align="ctr")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 44, w - 2 * m, 70, 36, "Contents", ink="tx2")
        per_row = count if count <= 3 else 2 if count == 4 else 3
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 136, h - (130 if count <= 3 else 56), 16, per_row)):
            c.shape(x, y, bw, bh, self.steps[i], geometry="roundRect", adjust={"adj": 8000}, name="Tile")
            c.text(x + 22, y + 16, 120, 60, str(i + 1), 44, "bg1", "mj", True, anchor="ctr")
            self.entry(c, i + 1, x + 22, y + bh - 86, bw - 44, 70, 22, ink="bg1", anchor="b", bold=True)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, (0, "accent4", "accent1", "accent2"))
        c.shape(w - 330, h / 2 - 280, 560, 560, "bg1 @14", geometry="ellipse")
        c.shape(w - 250, h / 2 - 200, 400, 400, "accent5", geometry="ellipse", name="Sun")
        self.head(c, m, 120, w - m - 350, 150, 46 if wide(c) else 36, ink="bg1", anchor="b")
        self.note(c, m, 288, w - m - 360, 80, 18, ink="bg1")

    def text(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 38, w - 2 * m, 70, 32, ink="tx2")
        per_row = self.per_row(count, min(3, self.most(c)))
        size = {2: 20, 3: 18}.get(count, 16)
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 132, h - (84 if count == per_row else 50), 16, per_row)):
            c.shape(x, y, bw, bh, self.steps[i], geometry="roundRect", adjust={"adj": 7000}, name="Tile")
            if count == per_row:
                c.shape(x + 26, y + 28, 54, 54, "bg1 @22", geometry="ellipse")
                c.text(x + 26, y + 28, 54, 54, str(i + 1), 26, "bg1", "mj", True, align="ctr", anchor="ctr")
                self.heading(c, i + 1, x + 26, y + 104, bw - 52, 44, size + 6, ink="bg1", anchor="ctr")
                self.detail(c, i + 1, x + 26, y + 156, bw - 52, bh - 176, size, ink="bg1")
            else:
                self.heading(c, i + 1, x + 20, y + 16, bw - 40, 36, 19, ink="bg1", anchor="ctr")
                self.detail(c, i + 1, x + 20, y + 58, bw - 40, bh - 70, size, ink="bg1")

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, (90, "accent4", "accent1", "accent2"))
        c.shape(w / 2 - 250, h - 210, 500, 500, "bg1 @14", geometry="ellipse")
        c.shape(w / 2 - 170, h - 130, 340, 340, "accent5", geometry="ellipse", name="Sun")
        self.head(c, m, 100, w - 2 * m, 120, 56, "Thank you", ink="bg1", align="ctr", anchor="b")
        self.sub(c, m, 236, w - 2 * m, 40, 20, ink="bg1", align="ctr")


class Slate(Look):
    """Calm grey and teal, cut at an angle; arrows that lead from point to point."""
    name = "Slate"
    colors = scheme("25323A", "FFFFFF", "33444E", "EEF2F3", "0B7A75", "E08E2B", "4F6D7A", "5C6FB1", "8A9BA3", "9B5D73")
    fonts = (("Liberation Sans", SANS), ("Carlito", SANS))

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.path([(w * 0.66, 0), (w, 0), (w, h), (w * 0.48, h)], "tx2")
        c.path([(w * 0.80, 0), (w, 0), (w, h * 0.62)], "accent1")
        c.path([(w * 0.66, 0), (w * 0.685, 0), (w * 0.505, h), (w * 0.48, h)], "accent2")
        self.head(c, m, 110, w * 0.52 - m, 170, 42 if wide(c) else 32, anchor="b")
        self.sub(c, m, 298, w * 0.46 - m, 60, 18, ink="accent3")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        c.path([(0, 0), (w * 0.40, 0), (w * 0.24, h), (0, h)], "tx2")
        c.path([(w * 0.40, 0), (w * 0.42, 0), (w * 0.26, h), (w * 0.24, h)], "accent2")
        self.head(c, m, h / 2 - 60, w * 0.30 - m, 120, 32 if wide(c) else 25, "Contents", ink="bg1")
        step = min(84, (h - 100) / count)
        top = (h - step * count) / 2
        for i in range(count):
            y = top + i * step + step / 2
            left = w * 0.42 - w * 0.16 * y / h + 40
            c.shape(left, y - 22, 58, 44, "accent1", geometry="homePlate", adjust={"adj": 30000}, name="Arrow")
            c.text(left, y - 22, 48, 44, str(i + 1), 20, "bg1", "mj", True, align="ctr", anchor="ctr")
            self.entry(c, i + 1, left + 76, y - step / 2, w - m - left - 76, step, 22)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "accent1")
        c.path([(w * 0.74, 0), (w, 0), (w, h), (w * 0.58, h)], "tx2")
        c.path([(w * 0.74, 0), (w * 0.765, 0), (w * 0.605, h), (w * 0.58, h)], "accent2")
        self.head(c, m, 120, w * 0.60 - m, 160, 42 if wide(c) else 34, ink="bg1", anchor="b")
        self.note(c, m, 300, w * 0.55 - m, 80, 18, ink="bg1")

    def text(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        c.path([(0, 48), (m - 18, 48), (m - 30, 96), (0, 96)], "accent1")
        self.head(c, m, 38, w - 2 * m, 68, 30)
        per_row = self.per_row(count, self.most(c))
        rows = -(-count // per_row)
        size = {2: 20, 3: 18, 4: 16}.get(count, 15)
        inks = ("accent1", "accent3", "tx2") if count > 4 else ("accent1", "accent3", "tx2", "accent2 -15")
        lefts, bw = self.columns(m, w - 2 * m, per_row, -8)
        tops, bh = self.columns(*((164, h - 230, 1) if rows == 1 else (140, h - 180, rows)), 12)
        bar = 72 if rows == 1 else 46
        for i in range(count):
            x, y = lefts[i % per_row], tops[i // per_row]
            first = i % per_row == 0
            c.shape(x, y, bw, bar, inks[i % len(inks)], geometry="homePlate" if first else "chevron",
                    adjust={"adj": 30000}, name="Arrow")
            self.heading(c, i + 1, x + (18 if first else 34), y, bw - (44 if first else 60), bar, size + 4, ink="bg1",
                         anchor="ctr")
            if rows == 1:
                c.text(x + 18, y + bar + 26, bw - 50, 50, f"{i + 1:02}", 38, inks[i % len(inks)], "mj", True, anchor="ctr")
            drop = 84 if rows == 1 else 12
            self.detail(c, i + 1, x + 18, y + bar + drop, bw - 50, bh - bar - drop - 6, size, ink="tx1 15")

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "tx2")
        c.path([(0, 0), (w * 0.24, 0), (0, h * 0.80)], "accent1")
        c.path([(w, h), (w * 0.76, h), (w, h * 0.20)], "accent1")
        c.path([(w * 0.76, h), (w * 0.735, h), (w, h * 0.117), (w, h * 0.20)], "accent2")
        self.head(c, m + 110, 150, w - 2 * m - 220, 120, 52 if wide(c) else 42, "Thank you", ink="bg1", align="ctr",
                  anchor="b")
        self.sub(c, m, 288, w - 2 * m, 40, 18, ink="bg1", align="ctr")


class Orchid(Look):
    """Violet and rose, overlapping rounded squares; labelled rows."""
    name = "Orchid"
    colors = scheme("2B2850", "FFFFFF", "443A82", "F5F2FC", "6A5AE0", "CB5893", "0F8F81", "CC7A2C", "8A93AD", "4387D0")
    fonts = (("Carlito", SANS), ("Liberation Sans", SANS))

    def square(self, c, x, y, size, fill, rotate=0):
        c.shape(x, y, size, size, fill, geometry="roundRect", adjust={"adj": 18000}, rotate=rotate, name="Square")

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        s = 290 if wide(c) else 220
        x = w - m - s * 0.95
        self.square(c, x, h / 2 - s / 2 - 50, s, "accent1", 45)
        self.square(c, x - s * 0.26, h / 2 + s * 0.10, s * 0.52, "accent2 @88", 45)
        self.square(c, x + s * 0.56, h / 2 + s * 0.30, s * 0.34, "accent3", 45)
        self.head(c, m, 110, x - m - s * 0.27, 170, 46 if wide(c) else 34, anchor="b", ink="tx2")
        self.sub(c, m, 298, x - m - s * 0.34, 60, 19, ink="accent1")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        radius = 300
        centre = -70 if wide(c) else -120
        c.shape(centre - radius, h / 2 - radius, 2 * radius, 2 * radius, "accent1", geometry="ellipse")
        self.head(c, m - 16, h / 2 - 50, centre + radius - m - 10, 100, 34 if wide(c) else 27, "Contents", ink="bg1")
        step = min(88, (h - 90) / count)
        for i in range(count):
            y = h / 2 + (i - (count - 1) / 2) * step
            x = centre + (radius ** 2 - (y - h / 2) ** 2) ** 0.5 + 34
            c.shape(x, y - 25, 50, 50, ("accent2", "accent3", "accent4", "accent6", "accent2", "accent3")[i],
                    geometry="ellipse")
            c.text(x, y - 25, 50, 50, str(i + 1), 22, "bg1", "mj", True, align="ctr", anchor="ctr")
            self.entry(c, i + 1, x + 70, y - step / 2, w - m - x - 70, step, 22)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "tx2")
        self.square(c, w - 330, h / 2 - 170, 340, "accent1", 45)
        self.square(c, w - 370, h / 2 + 80, 130, "accent2", 45)
        self.head(c, m, 120, w - m - 400, 160, 44 if wide(c) else 34, ink="bg1", anchor="b")
        self.note(c, m, 298, w - m - 440, 80, 18, ink="bg2")

    def text(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.square(c, m, 56, 30, "accent2", 45)
        self.head(c, m + 50, 36, w - 2 * m - 50, 70, 32, ink="tx2")
        size = 20 if count == 2 else 17 if count < 5 else 15
        inks = ("accent1", "accent2", "accent3", "accent4", "accent6", "tx2")
        label = 230 if wide(c) else 170 if self.most(c) > 2 else 150
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 130, h - 48, 14, 1)):
            c.shape(x + label - 40, y, bw - label + 40, bh, "bg2", geometry="roundRect", adjust={"adj": 14000}, name="Row")
            c.shape(x, y, label, bh, inks[i], geometry="roundRect", adjust={"adj": 14000}, name="Label")
            self.heading(c, i + 1, x + 20, y, label - 40, bh, size + 5, ink="bg1", anchor="ctr")
            self.detail(c, i + 1, x + label + 26, y + 4, bw - label - 50, bh - 8, size, anchor="ctr", ink="tx1 10",
                        spacing=105)

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        self.square(c, -110, h - 210, 300, "accent1", 45)
        self.square(c, 130, h - 90, 110, "accent2 @88", 45)
        self.square(c, w - 190, -110, 300, "accent1", 45)
        self.square(c, w - 240, 40, 90, "accent3", 45)
        self.head(c, m + 100, 150, w - 2 * m - 200, 120, 56 if wide(c) else 44, "Thank you", align="ctr", anchor="b",
                  ink="tx2")
        self.sub(c, m, 288, w - 2 * m, 40, 20, ink="accent1", align="ctr")


LOOKS = [Harbour(), Terracotta(), Midnight(), Grove(), Ink(), Sunrise(), Slate(), Orchid()]
