from look import SANS, Look, scheme


class Plain(Look):
    """No look of its own: its arrangements go into the body area of the user's layouts. They take only the text colour,
    the first accent and see-through tints, which suit any theme and any ground."""
    name = "Plain"
    colors = scheme("222222", "FFFFFF", "44546A", "F2F2F2", "2F5FA3", "C55A11", "6B6B6B", "997300", "2E75B6", "548235")
    fonts = (("Carlito", SANS), ("Carlito", SANS))
    own = True
    quiet = heading_ink = "tx1"
    tint = "accent1 @18"
    panel = "accent1"
    radius = 6

    def title(self, c):
        m = self.margin(c)
        self.head(c, m, 130, c.width - 2 * m, 160, 44, anchor="b")
        self.sub(c, m, 300, c.width - 2 * m, 60, 20)

    section = end = title

    def contents(self, c, count):
        self.frame(c)
