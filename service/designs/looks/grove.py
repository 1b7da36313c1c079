from look import SANS, SERIF, Look, scheme, wide


class Grove(Look):
    """Greens, soft leaves and round numbers; tinted tiles in two columns."""
    name = "Grove"
    colors = scheme("1F302A", "FFFFFF", "23483D", "EDF4EE", "2A7758", "7D9F3C", "CF8F28", "378C8A", "C56D4E", "6C8F80")
    fonts = (("Caladea", SERIF), ("Carlito", SANS))
    inks = ("accent1", "accent4 -12", "accent2 -28")
    heading_font = "mj"

    def leaf(self, c, x, y, size, fill, mirrored=False):
        """A leaf is a square with two opposite corners rounded away."""
        c.shape(x, y, size, size, fill, geometry="round2DiagRect", adjust={"adj1": 0 if mirrored else 50000,
                                                                          "adj2": 50000 if mirrored else 0}, name="Leaf")

    def edge(self, c):
        self.leaf(c, c.width - 46, c.height - 46, 46, "accent1")
        self.leaf(c, c.width - 30, c.height - 80, 30, "accent3", True)

    def crown(self, c, box, size):
        self.edge(c)
        self.leaf(c, box.x, box.cy - 19, 38, "accent2")
        self.head(c, *box.inset(54, 0, 0, 0), size, ink="tx2")

    def motif(self, c, box):
        for leaf, fill, mirrored in zip(box.grid(4, 2, 5), ("accent1", "accent2", "accent3", "accent1 40"), (0, 1, 1, 0)):
            self.leaf(c, leaf.x, leaf.y, leaf.w, fill, mirrored)

    def outline(self, box):
        return {"geometry": "round2DiagRect", "adjust": {"adj1": self.corner(box, min(26, box.h / 3)), "adj2": 0}}

    def token(self, c, box, fill):
        self.leaf(c, box.x, box.y, box.w, fill)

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
        self.sub(c, m, 308, x - m - 40, 60, 20, ink="accent1", foot=h - 48)

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "bg2")
        self.leaf(c, m, 62, 54, "accent2")
        self.head(c, m + 72, 54, w - 2 * m - 72, 70, 36, "Contents", ink="tx2")
        c.begin_body()
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 160, h - 60, 18, 2 if count > 3 else 1)):
            c.begin(i + 1)
            high = min(bh, 88)
            y += (bh - high) / 2
            c.shape(x, y, bw, high, "bg1", geometry="roundRect", adjust={"adj": 50000}, name="Pill")
            c.shape(x + 8, y + 8, high - 16, high - 16, ("accent1", "accent2", "accent3", "accent4", "accent5", "accent6")[i],
                    geometry="ellipse")
            c.text(x + 8, y + 8, high - 16, high - 16, str(i + 1), 26, "bg1", "mj", True, align="ctr", anchor="ctr", name="Number")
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

    def points(self, c, count):
        h = c.height
        boxes = self.cells(c, count, 132, h - 50, 18, 1 if count <= 3 or self.most(c) == 2 else 2)
        size = 20 if count == 2 else 17 if count == 3 else 15
        for i, (x, y, bw, bh) in enumerate(boxes):
            c.begin(i + 1)
            ink = ("accent1", "accent3", "accent4", "accent5", "accent2", "accent6")[i]
            c.shape(x, y, bw, bh, "bg2", geometry="roundRect", adjust={"adj": 12000 if count <= 3 else 14000}, name="Tile")
            r = 62 if count <= 3 else 46
            c.shape(x + 22, y + (bh - r) / 2, r, r, ink, geometry="ellipse")
            c.text(x + 22, y + (bh - r) / 2, r, r, str(i + 1), 28 if count <= 3 else 21, "bg1", "mj", True, align="ctr",
                   anchor="ctr", name="Number")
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
