from look import SANS, SERIF, Look, scheme, wide


class Ink(Look):
    """Black, white and one red; large serif numbers over ruled columns."""
    name = "Ink"
    colors = scheme("151515", "FFFFFF", "2B2B2B", "F4F2ED", "D62839", "6E6E6E", "B08D57", "3F5E73", "A3A3A3", "7D4E57")
    fonts = (("Liberation Serif", SERIF), ("Liberation Sans", SANS))
    heading_ink = "tx1"
    heading_font = "mj"
    panel = second = "tx1"

    def edge(self, c):
        c.shape(0, c.height - 7, c.width, 7, "tx1")
        c.shape(c.width - 46, c.height - 7, 46, 7, "accent1")

    def crown(self, c, box, size):
        c.rule(box.x, box.y, box.right, box.y, "tx1", 3)
        c.shape(box.right - 26, box.y - 1.5, 26, 26, "accent1")
        self.head(c, *box.inset(0, 6, 44, -4), size + 3)

    def motif(self, c, box):
        c.shape(*box.inset(0, box.h * 0.3, box.w * 0.3, 0), "accent1")
        c.shape(*box.inset(box.w * 0.4, 0, 0, box.h * 0.4), None, "bg1", 1.5)

    def card(self, c, box, i=0):
        c.shape(*box, "bg2", name="Card")
        c.shape(box.x, box.y, box.w, 2, "tx1")

    def solid(self, c, box, i=0):
        c.shape(*box, "tx1", name="Tile")

    def token(self, c, box, fill):
        c.shape(*box, fill, name="Mark")

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        block = w * 0.27
        c.shape(w - block, 0, block, h, "tx1")
        c.shape(w - block - 60, h - 180, 120, 120, "accent1")
        c.rule(m, 70, w - block - 60, 70, "tx1", 3)
        self.head(c, m, 90, w - block - m - 60, 260, 60 if wide(c) else 46, anchor="t", spacing=90)
        self.sub(c, m, h - 170, w - block - m - 100, 60, 17, ink="accent2", anchor="b")

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        c.rule(m, 56, w - m, 56, "tx1", 3)
        self.head(c, m, 70, w * 0.40 - m, 160, 46 if wide(c) else 36, "Contents", anchor="t")
        c.shape(m, h - 104, 44, 44, "accent1")
        left = w * 0.42
        step = (h - 116) / count
        c.begin_body()
        for i in range(count):
            c.begin(i + 1)
            y = 56 + i * step
            if i:
                c.rule(left, y, w - m, y, "tx1 70", 0.75)
            self.entry(c, i + 1, left, y, w - m - left - 80, step, 24, font="mj")
            c.text(w - m - 70, y, 70, step, str(i + 1), 30, "accent1", "mj", align="r", anchor="ctr", name="Number")

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "tx1")
        c.shape(w - m - 120, 0, 120, 250, "accent1")
        self.section_number(c, w - m - 120, 130, 120, 110, 80, bold=True)
        c.rule(m, 300, w - m, 300, "bg1", 1)
        self.head(c, m, 120, w - 2 * m - 170, 164, 54 if wide(c) else 42, ink="bg1", anchor="b", spacing=90)
        self.note(c, m, 320, w - 2 * m - 170, 80, 18, ink="bg1 -25")

    def points(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        per_row = self.per_row(count, self.most(c))
        rows = -(-count // per_row)
        size = {2: 19, 3: 17, 4: 15}.get(count, 14)
        lefts, bw = self.columns(m, w - 2 * m, per_row, 40)
        tops, bh = self.columns(132, h - 132 - 44, rows, 16)
        for i in range(count):
            c.begin(i + 1)
            x, y = lefts[i % per_row], tops[i // per_row]
            if i % per_row:
                c.rule(x - 20, y + 6, x - 20, y + bh - 10, "tx1 70", 0.75)
            if rows == 1:
                c.text(x, y, bw, 90, str(i + 1), 84, "accent1", "mj", anchor="ctr", name="Number")
                self.heading(c, i + 1, x, y + 106, bw, 34, size + 5, font="mj", anchor="ctr")
                self.detail(c, i + 1, x, y + 146, bw, bh - 156, size, ink="tx1 30")
            else:
                c.text(x, y, 40, 46, str(i + 1), 40, "accent1", "mj", anchor="ctr", name="Number")
                self.heading(c, i + 1, x + 42, y, bw - 42, 46, 18, font="mj", anchor="ctr")
                self.detail(c, i + 1, x, y + 54, bw, bh - 60, size, ink="tx1 30")

    def end(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.rule(m, 70, w - m, 70, "tx1", 3)
        self.head(c, m, 90, w - 2 * m, 200, 80 if wide(c) else 64, "Thank you", anchor="t")
        c.shape(w - m - 120, h - 180, 120, 120, "accent1")
        c.rule(m, h - 60, w - m, h - 60, "tx1", 1)
        self.sub(c, m, h - 176, w - 2 * m - 160, 50, 17, ink="accent2", anchor="b")
