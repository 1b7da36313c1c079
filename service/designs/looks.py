"""The eight looks. Each has colours, fonts and arrangements of its own."""

from look import DETAIL, HEADING, Look, scheme

SANS = "Noto Sans CJK SC"
SERIF = "Noto Serif CJK SC"


class Harbour(Look):
    """Deep blue panels with a coral note; cards in a row."""
    name = "Harbour"
    colors = scheme("1B2A41", "FFFFFF", "0F2C52", "EEF3F8", "1F5FA8", "EF6F61", "2A9D9B", "E9A93B", "73869E", "5868B8")
    fonts = (("Carlito", SANS), ("Carlito", SANS))

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        split = w * 0.62
        c.shape(0, 0, split, h, "tx2")
        c.shape(split, 0, w - split, h, "accent1")
        c.shape(split + (w - split) * 0.18, h * 0.5 - 130, 260, 260, "accent1 25", geometry="ellipse")
        c.shape(split - 70, h - 190, 140, 140, "accent2", geometry="ellipse")
        c.shape(m, 150, 56, 6, "accent2")
        self.head(c, m, 172, split - m - 90, 140, 50 if w > 800 else 42, ink="bg1", anchor="t")
        self.sub(c, m, 330, split - m - 90, 60, 20, ink="bg1")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        panel = w * 0.34
        c.shape(0, 0, panel, h, "tx2")
        c.shape(m, 206, 48, 6, "accent2")
        self.head(c, m, 226, panel - m - 24, 90, 36, "Contents", ink="bg1", anchor="t")
        top, step = 80, (h - 160) / count
        for i in range(count):
            y = top + i * step
            c.text(panel + 56, y, 60, step, f"{i + 1:02}", 28, "accent1", "mj", True, anchor="ctr")
            self.entry(c, i + 1, panel + 126, y, w - panel - 126 - m, step, 22)
            if i:
                c.rule(panel + 56, y, w - m, y, "tx1 80", 0.75)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "accent1")
        c.shape(w - 330, h / 2 - 230, 460, 460, "accent1 25", geometry="ellipse")
        c.shape(w - 210, h - 150, 110, 110, "accent2", geometry="ellipse")
        c.shape(m, 190, 56, 6, "bg1")
        self.head(c, m, 210, w * 0.6 - m, 110, 44, ink="bg1", anchor="t")
        self.note(c, m, 336, w * 0.56 - m, 60, 18, ink="bg1")

    def text(self, c, count):
        m, w = self.margin(c), c.width
        c.shape(0, 52, 10, 44, "accent2")
        self.head(c, m, 42, w - 2 * m, 64, 32)
        per_row = count if count <= (4 if w > 800 else 3) else 3
        two_rows = count > per_row
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 140, c.height - 52, 20, per_row)):
            ink = ("accent1", "accent3", "accent6", "accent2")[i % 4]
            c.shape(x, y, bw, bh, "bg1", "tx1 88", 0.75, shadow=True, name="Card")
            c.shape(x, y, bw, 5, ink)
            c.text(x + 20, y + 20, 60, 30, f"{i + 1:02}", 22, ink, "mj", True)
            if two_rows:
                self.heading(c, i + 1, x + 56, y + 16, bw - 72, 34, 17, anchor="ctr")
                self.detail(c, i + 1, x + 20, y + 62, bw - 40, bh - 76, 13, ink="tx1 20")
            else:
                self.heading(c, i + 1, x + 20, y + 62, bw - 40, 50, 20, anchor="t")
                self.detail(c, i + 1, x + 20, y + 122, bw - 40, bh - 142, 15, ink="tx1 20")

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "tx2")
        c.shape(-120, h - 250, 360, 360, "accent1", geometry="ellipse")
        c.shape(w - 250, -130, 340, 340, "accent1", geometry="ellipse")
        c.shape(w - 170, 130, 70, 70, "accent2", geometry="ellipse")
        self.head(c, m, 190, w - 2 * m, 90, 52, "Thank you", ink="bg1", align="ctr")
        self.sub(c, m, 292, w - 2 * m, 40, 18, ink="bg1", align="ctr")


LOOKS = [Harbour()]
