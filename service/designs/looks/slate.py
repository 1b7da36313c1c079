from kit import HEAD_HEIGHT, HEAD_TOP
from look import SANS, Look, scheme, wide


class Slate(Look):
    """Calm grey and teal, cut at an angle; arrows that lead from point to point."""
    name = "Slate"
    colors = scheme("25323A", "FFFFFF", "33444E", "EEF2F3", "0B7A75", "E08E2B", "4F6D7A", "5C6FB1", "8A9BA3", "9B5D73")
    fonts = (("Liberation Sans", SANS), ("Carlito", SANS))
    inks = ("accent1", "tx2")
    ordered = True

    def edge(self, c):
        x, top, bottom = self.margin(c), HEAD_TOP + 12, HEAD_TOP + HEAD_HEIGHT - 12
        c.path([(0, top), (x - 18, top), (x - 30, bottom), (0, bottom)], "accent1")

    def crown(self, c, box, size):
        w = c.width
        self.edge(c)
        c.path([(w - 74, 0), (w, 0), (w, 88), (w - 102, 88)], "tx2")
        c.path([(w - 90, 0), (w - 80, 0), (w - 108, 88), (w - 118, 88)], "accent2")
        self.head(c, *box.inset(0, 0, 84, 0), size - 2)

    def motif(self, c, box):
        for left, width, fill in ((0, 0.42, "accent1"), (0.5, 0.14, "accent2")):
            x, lean, width = box.x + box.w * left, box.w * 0.32, box.w * width
            c.path([(x + lean, box.y), (x + lean + width, box.y), (x + width, box.bottom), (x, box.bottom)], fill)

    def outline(self, box):
        return {"geometry": "snip1Rect", "adjust": {"adj": self.corner(box, min(22, box.h / 4))}}

    def token(self, c, box, fill):
        c.shape(*box, fill, geometry="snip2DiagRect", adjust={"adj1": 0, "adj2": 30000}, name="Mark")

    def title(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.path([(w * 0.66, 0), (w, 0), (w, h), (w * 0.48, h)], "tx2")
        c.path([(w * 0.80, 0), (w, 0), (w, h * 0.62)], "accent1")
        c.path([(w * 0.66, 0), (w * 0.685, 0), (w * 0.505, h), (w * 0.48, h)], "accent2")
        self.head(c, m, 110, w * 0.52 - m, 170, 42 if wide(c) else 32, anchor="b")
        self.sub(c, m, 298, w * 0.46 - m, 60, 18, ink="accent3", foot=h - 48)

    def contents(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        c.path([(0, 0), (w * 0.40, 0), (w * 0.24, h), (0, h)], "tx2")
        c.path([(w * 0.40, 0), (w * 0.42, 0), (w * 0.26, h), (w * 0.24, h)], "accent2")
        self.head(c, m, h / 2 - 60, w * 0.30 - m, 120, 32 if wide(c) else 25, "Contents", ink="bg1")
        step = min(84, (h - 100) / count)
        top = (h - step * count) / 2
        c.begin_body()
        for i in range(count):
            c.begin(i + 1)
            y = top + i * step + step / 2
            left = w * 0.42 - w * 0.16 * y / h + 40
            c.shape(left, y - 22, 58, 44, "accent1", geometry="homePlate", adjust={"adj": 30000}, name="Arrow")
            c.text(left, y - 22, 48, 44, str(i + 1), 20, "bg1", "mj", True, align="ctr", anchor="ctr", name="Number")
            self.entry(c, i + 1, left + 76, y - step / 2, w - m - left - 76, step, 22)

    def section(self, c):
        m, w, h = self.margin(c), c.width, c.height
        c.shape(0, 0, w, h, "accent1")
        c.path([(w * 0.74, 0), (w, 0), (w, h), (w * 0.58, h)], "tx2")
        c.path([(w * 0.74, 0), (w * 0.765, 0), (w * 0.605, h), (w * 0.58, h)], "accent2")
        self.head(c, m, 120, w * 0.60 - m, 160, 42 if wide(c) else 34, ink="bg1", anchor="b")
        self.note(c, m, 300, w * 0.55 - m, 80, 18, ink="bg1")

    def points(self, c, count):
        m, w, h = self.margin(c), c.width, c.height
        per_row = self.per_row(count, self.most(c))
        rows = -(-count // per_row)
        size = {2: 20, 3: 18, 4: 16}.get(count, 15)
        inks = ("accent1", "accent3", "tx2") if count > 4 else ("accent1", "accent3", "tx2", "accent2 -30")
        lefts, bw = self.columns(m, w - 2 * m, per_row, -8)
        tops, bh = self.columns(*((164, h - 230, 1) if rows == 1 else (140, h - 180, rows)), 12)
        bar = 72 if rows == 1 else 46
        for i in range(count):
            c.begin(i + 1)
            x, y = lefts[i % per_row], tops[i // per_row]
            first = i % per_row == 0
            c.shape(x, y, bw, bar, inks[i % len(inks)], geometry="homePlate" if first else "chevron",
                    adjust={"adj": 30000}, name="Arrow")
            self.heading(c, i + 1, x + (18 if first else 34), y, bw - (44 if first else 60), bar, size + 4, ink="bg1",
                         anchor="ctr")
            if rows == 1:
                c.text(x + 18, y + bar + 26, bw - 50, 50, f"{i + 1:02}", 38, inks[i % len(inks)], "mj", True, anchor="ctr", name="Number")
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
