from look import SANS, Look, scheme, wide


class Harbour(Look):
    """Deep blue panels with a coral note; white cards in a row."""
    name = "Harbour"
    colors = scheme("1B2A41", "FFFFFF", "0F2C52", "EEF3F8", "1F5FA8", "EF6F61", "2A9D9B", "E9A93B", "73869E", "5868B8")
    fonts = (("Carlito", SANS), ("Carlito", SANS))

    def edge(self, c):
        c.shape(0, 0, c.width, 14, "tx2", name="Band")
        c.shape(c.width - 96, 0, 96, 14, "accent2")

    def crown(self, c, box, size):
        c.shape(0, 0, c.width, 92, "tx2", name="Band")
        c.shape(c.width - 132, -76, 152, 152, "accent1", geometry="ellipse")
        c.shape(c.width - 140, 34, 34, 34, "accent2", geometry="ellipse")
        self.head(c, box.x, 12, c.width - 156 - box.x, box.h, size, ink="bg1")

    def motif(self, c, box):
        c.shape(*box, "accent1", geometry="ellipse")
        c.shape(*box.inset(box.w * 0.7, box.w * 0.62, -box.w * 0.08, 0), "accent2", geometry="ellipse")

    def card(self, c, box, i=0):
        c.shape(*box, "bg2", name="Card")
        c.shape(box.x, box.y, 4, box.h, self.ink(i))

    def mark(self, c, cx, cy, side, i=0, fill=None):
        super().mark(c, cx, cy, side, i, fill or "accent2")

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
        self.sub(c, m, 328, split - m - 90, 56, 20, ink="bg1", foot=h - 48)

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        panel = w * 0.34
        c.shape(0, 0, panel, h, "tx2")
        c.shape(-90, h - 150, 240, 240, "accent1", geometry="ellipse")
        self.head(c, m, 150, panel - m - 16, 90, 36, "Contents", ink="bg1", anchor="b")
        c.shape(m, 254, 48, 5, "accent2")
        step = min(86, (h - 130) / count)
        top = (h - step * count) / 2
        c.begin_body()
        for i in range(count):
            c.begin(i + 1)
            y = top + i * step
            c.text(panel + 52, y, 60, step, f"{i + 1:02}", 30, "accent1", "mj", True, anchor="ctr", name="Number")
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

    def points(self, c, count):
        per_row = self.per_row(count, self.most(c))
        rows = -(-count // per_row)
        size = {2: 20, 3: 18, 4: 16}.get(count, 15)
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 138, c.height - (72 if rows == 1 else 48), 20, per_row)):
            c.begin(i + 1)
            ink = ("accent1", "accent3", "accent6", "accent2")[i % 4]
            c.shape(x, y, bw, bh, "bg1", "tx1 88", 0.75, shadow=True, name="Card")
            c.shape(x, y, bw, 6, ink)
            if rows > 1:
                c.text(x + 18, y + 20, 36, 28, f"{i + 1:02}", 20, ink, "mj", True, anchor="ctr", name="Number")
                self.heading(c, i + 1, x + 54, y + 20, bw - 66, 28, 18, anchor="ctr")
                self.detail(c, i + 1, x + 18, y + 58, bw - 36, bh - 68, 15, ink="tx1 20")
            else:
                c.text(x + 24, y + 30, 100, 52, f"{i + 1:02}", 40, ink, "mj", True, anchor="ctr", name="Number")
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
