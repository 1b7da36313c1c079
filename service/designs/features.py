"""Designs for a part of a slide: diagrams, and one each for tables and groups of pictures."""

from math import cos, radians, sin

from look import Look

INKS = ("accent1", "accent3", "accent6", "accent2", "accent4", "tx2")


class Features(Look):
    def orbit(self, c, count):
        """Stations on an arc, each with its text to the right."""
        h, wide = c.height, c.width > 800
        radius, x = 190, 190 if wide else 110
        c.shape(x - radius, h / 2 - radius, 2 * radius, 2 * radius, None, "tx1 80", 2, geometry="ellipse", name="Orbit")
        c.shape(x - 104, h / 2 - 104, 208, 208, "bg2", geometry="ellipse", name="Centre")
        c.shape(x - 74, h / 2 - 74, 148, 148, "accent1", geometry="ellipse", name="Centre")
        spread = {2: 30, 3: 48, 4: 58, 5: 64, 6: 68}[count]
        size = 18 if count < 4 else 16 if count < 6 else 14
        for i in range(count):
            angle = radians(-spread + 2 * spread * i / (count - 1))
            mx, my = x + radius * cos(angle), h / 2 + radius * sin(angle) * (1.12 if count > 4 else 1)
            r = 27 if count < 6 else 23
            c.shape(mx - r, my - r, 2 * r, 2 * r, INKS[i], "bg1", 4, geometry="ellipse", name="Station")
            c.text(mx - r, my - r, 2 * r, 2 * r, str(i + 1), 20, "bg1", "mj", True, align="ctr", anchor="ctr")
            left, room = mx + r + 18, min(76, 400 / count)
            self.heading(c, i + 1, left, my - room / 2, c.width - 64 - left, room * 0.42, size + 2, ink=INKS[i])
            self.detail(c, i + 1, left, my - room * 0.06, c.width - 64 - left, room * 0.62, max(size - 3, 12), ink="tx1 20", spacing=100)

    def stairs(self, c, count):
        """Columns that grow from left to right."""
        m, w, h = self.margin(c), c.width, c.height
        lefts, bw = self.columns(m, w - 2 * m, count, 8)
        size = {2: 18, 3: 17, 4: 15}.get(count, 13)
        low = 250
        high = min(h - 100, low + 76 * (count - 1))
        for i, x in enumerate(lefts):
            top = h - 50 - (low + (high - low) * i / (count - 1))
            c.shape(x, top, bw, h - 50 - top, INKS[i], geometry="round2SameRect", adjust={"adj1": 9000, "adj2": 0}, name="Step")
            c.text(x + 14, top + 12, bw - 28, 50, str(i + 1), 36, "bg1 @70", "mj", True, anchor="ctr")
            self.heading(c, i + 1, x + 14, top + 64, bw - 28, 44, size + 3, ink="bg1", anchor="ctr")
            self.detail(c, i + 1, x + 14, top + 112, bw - 28, 130, size, ink="bg1", spacing=105)

    def table(self, c):
        m = self.margin(c)
        c.table(m, 120, c.width - 2 * m, 52, [("Item", "First", "Second", "Third")]
                + [(f"Row {i}", "Text", "Text", "Text") for i in range(1, 6)])

    def carousel(self, c, photos):
        """The middle picture in front, its neighbours smaller at the sides."""
        w, h = c.width, c.height
        marks = {"OVO_VQ_UNIT_DIAGRAM_MODELTYPE": "flashPicture", "OVO_VQ_UNIT_FLASH_PICTURE_MODE": 1,
                 "OVO_VQ_UNIT_FLASH_PICTURE_RATE": 2, "OVO_VQ_UNIT_FLASH_PICTURE_TIMES": 1}
        for number, centre, width in ((2, 0.22, 0.34), (3, 0.78, 0.34), (1, 0.5, 0.48)):
            width *= w
            c.picture(w * centre - width / 2, h / 2 - width * 0.375, width, width * 0.75, photos[number % len(photos)],
                      geometry="roundRect", adjust={"adj": 5000}, unit=("d", str(number), marks))

    def collage(self, c, photos):
        """One large picture and three small ones."""
        m, w, h = self.margin(c), c.width, c.height
        gap, top, height = 8, 70, h - 140
        large = (w - 2 * m) * 0.62
        small = (height - 2 * gap) / 3
        boxes = [(m, top, large, height)] + [(m + large + gap, top + i * (small + gap), w - 2 * m - large - gap, small)
                                             for i in range(3)]
        for number, (x, y, bw, bh) in enumerate(boxes, 1):
            share = (bw / bh) / (4 / 3)  # what the frame shows of a photo of 4:3
            side = (0, 50 - 50 / share, 0, 50 - 50 / share) if share > 1 else (50 - 50 * share, 0, 50 - 50 * share, 0)
            c.picture(x, y, bw, bh, photos[number % len(photos)], side, unit=("d", str(number)))
