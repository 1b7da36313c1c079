from look import SANS, Look, scheme, wide


class Orchid(Look):
    """Violet and rose, overlapping rounded squares; labelled rows."""
    name = "Orchid"
    colors = scheme("2B2850", "FFFFFF", "443A82", "F5F2FC", "6353DB", "CB5893", "0F8F81", "CC7A2C", "8A93AD", "4387D0")
    fonts = (("Carlito", SANS), ("Liberation Sans", SANS))
    inks = ("accent1", "accent2 -18", "accent3 -10")
    radius = 14

    def square(self, c, x, y, size, fill, rotate=0):
        c.shape(x, y, size, size, fill, geometry="roundRect", adjust={"adj": 18000}, rotate=rotate, name="Square")

    def edge(self, c):
        self.square(c, c.width - 42, -20, 50, "accent1", 45)
        self.square(c, c.width - 54, 22, 18, "accent2 @88", 45)

    def crown(self, c, box, size):
        c.shape(0, 0, c.width, c.height, "bg2", name="Ground")
        self.square(c, c.width - 84, -34, 96, "accent1", 45)
        self.square(c, c.width - 112, 36, 34, "accent2 @88", 45)
        self.head(c, *box.inset(0, 0, 84, 0), size + 2, ink="tx2")

    def side(self, c):
        c.shape(0, 0, c.width, c.height, "bg2", name="Ground")
        return super().side(c)

    def motif(self, c, box):
        self.square(c, box.x + box.w * 0.22, box.y + box.w * 0.1, box.w * 0.68, "accent1", 45)
        self.square(c, box.x + box.w * 0.06, box.y + box.w * 0.56, box.w * 0.36, "accent2 @88", 45)

    def card(self, c, box, i=0):
        self.plate(c, box, "bg1", "Card", line="accent1 @18", width=0.75)

    def token(self, c, box, fill):
        self.square(c, box.x, box.y, box.w, fill)

    def mark(self, c, cx, cy, side, i=0, fill=None):
        side *= 0.86
        self.square(c, cx - side / 2, cy - side / 2, side, fill or self.ink(i), 45)

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        s = 290 if wide(c) else 220
        x = w - m - s * 0.95
        self.square(c, x, h / 2 - s / 2 - 50, s, "accent1", 45)
        self.square(c, x - s * 0.26, h / 2 + s * 0.10, s * 0.52, "accent2 @88", 45)
        self.square(c, x + s * 0.56, h / 2 + s * 0.30, s * 0.34, "accent3", 45)
        self.head(c, m, 110, x - m - s * 0.27, 170, 46 if wide(c) else 34, anchor="b", ink="tx2")
        self.sub(c, m, 298, x - m - s * 0.34, 60, 19, ink="accent1", foot=h - 48)

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        radius = 300
        centre = -70 if wide(c) else -120
        c.shape(centre - radius, h / 2 - radius, 2 * radius, 2 * radius, "accent1", geometry="ellipse")
        self.head(c, m - 16, h / 2 - 50, centre + radius - m - 10, 100, 34 if wide(c) else 27, "Contents", ink="bg1")
        step = min(88, (h - 90) / count)
        c.begin_body()
        for i in range(count):
            c.begin(i + 1)
            y = h / 2 + (i - (count - 1) / 2) * step
            x = centre + (radius ** 2 - (y - h / 2) ** 2) ** 0.5 + 34
            c.shape(x, y - 25, 50, 50, ("accent2", "accent3", "accent4", "accent6", "accent2", "accent3")[i],
                    geometry="ellipse")
            c.text(x, y - 25, 50, 50, str(i + 1), 22, "bg1", "mj", True, align="ctr", anchor="ctr", name="Number")
            self.entry(c, i + 1, x + 70, y - step / 2, w - m - x - 70, step, 22)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "tx2")
        self.square(c, w - 330, h / 2 - 170, 340, "accent1", 45)
        self.square(c, w - 370, h / 2 + 80, 130, "accent2", 45)
        self.head(c, m, 120, w - m - 400, 160, 44 if wide(c) else 34, ink="bg1", anchor="b")
        self.note(c, m, 298, w - m - 440, 80, 18, ink="bg2")

    def points(self, c, count):
        h = c.height
        size = 20 if count == 2 else 17 if count < 5 else 15
        inks = ("accent1", "accent2", "accent3", "accent4", "accent6", "tx2")
        label = 230 if wide(c) else 170 if self.most(c) > 2 else 150
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 130, h - 48, 14, 1)):
            c.begin(i + 1)
            c.shape(x + label - 40, y, bw - label + 40, bh, "bg1", geometry="roundRect", adjust={"adj": 14000}, name="Row")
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
