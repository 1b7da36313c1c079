from look import SANS, Look, scheme, wide


class Sunrise(Look):
    """Coral to plum; solid tiles that run through the colours."""
    name = "Sunrise"
    colors = scheme("38223C", "FFFFFF", "5A2A57", "FFF4EE", "D23B47", "C6521A", "B0396B", "7C3A70", "F4B860", "C63F5E")
    fonts = (("Carlito", SANS), ("Carlito", SANS))
    inks = ("accent2", "accent1", "accent3", "accent4")
    panel = (90, "tx2", "accent3")
    second = "accent5"
    radius = 16
    steps = ("accent2", "accent1", "accent6", "accent3", "accent4", "tx2")

    def edge(self, c):
        c.shape(0, 0, 8, c.height, (90, "accent2", "accent1", "accent4"))

    def crown(self, c, box, size):
        c.shape(c.width - 112, -84, 176, 176, "accent5 @28", geometry="ellipse")
        c.shape(c.width - 84, -56, 120, 120, "accent5", geometry="ellipse", name="Sun")
        self.edge(c)
        self.head(c, *box.inset(0, 0, 70, 0), size + 2, ink="tx2")

    def motif(self, c, box):
        c.shape(*box, "bg1 @16", geometry="ellipse")
        c.shape(*box.inset(box.w * 0.17), "accent5", geometry="ellipse", name="Sun")

    def card(self, c, box, i=0):
        self.plate(c, box, f"{self.ink(i)} @10", "Card")

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, (45, "accent2", "accent1", "accent4"))
        c.shape(w / 2 - 290, h - 220, 580, 580, "bg1 @16", geometry="ellipse")
        c.shape(w / 2 - 200, h - 140, 400, 400, "accent5", geometry="ellipse", name="Sun")
        self.head(c, m, 36, w - 2 * m, 124, 50 if wide(c) else 42, ink="bg1", align="ctr", anchor="b")
        self.sub(c, m, 170, w - 2 * m, 40, 20, ink="bg1", align="ctr", foot=h - 224)

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        self.head(c, m, 44, w - 2 * m, 70, 36, "Contents", ink="tx2")
        per_row = count if count <= 3 else 2 if count == 4 else 3
        c.begin_body()
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 136, h - (130 if count <= 3 else 56), 16, per_row)):
            c.begin(i + 1)
            c.shape(x, y, bw, bh, self.steps[i], geometry="roundRect", adjust={"adj": 8000}, name="Tile")
            c.text(x + 22, y + 16, 120, 60, str(i + 1), 44, "bg1", "mj", True, anchor="ctr", name="Number")
            self.entry(c, i + 1, x + 22, y + bh - 86, bw - 44, 70, 22, ink="bg1", anchor="b", bold=True)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, (0, "accent4", "accent1", "accent2"))
        c.shape(w - 330, h / 2 - 280, 560, 560, "bg1 @14", geometry="ellipse")
        c.shape(w - 250, h / 2 - 200, 400, 400, "accent5", geometry="ellipse", name="Sun")
        self.section_number(c, w - 240, h / 2 - 70, 216, 140, 96, ink="accent4", bold=True)
        self.head(c, m, 120, w - m - 350, 150, 46 if wide(c) else 36, ink="bg1", anchor="b")
        self.note(c, m, 288, w - m - 360, 80, 18, ink="bg1")

    def points(self, c, count):
        h = c.height
        per_row = self.per_row(count, min(3, self.most(c)))
        size = {2: 20, 3: 18}.get(count, 16)
        for i, (x, y, bw, bh) in enumerate(self.cells(c, count, 132, h - (84 if count == per_row else 50), 16, per_row)):
            c.begin(i + 1)
            c.shape(x, y, bw, bh, self.steps[i], geometry="roundRect", adjust={"adj": 7000}, name="Tile")
            if count == per_row:
                c.shape(x + 26, y + 28, 54, 54, "bg1 @22", geometry="ellipse")
                c.text(x + 26, y + 28, 54, 54, str(i + 1), 26, "bg1", "mj", True, align="ctr", anchor="ctr", name="Number")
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
