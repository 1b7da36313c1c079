"""What every look has: colours, fonts, and an arrangement for each kind of slide."""

import copy

from backgrounds import backgrounds
from box import Box
from canvas import Canvas
from kit import Kit, wide

SANS = "Noto Sans CJK SC"
SERIF = "Noto Serif CJK SC"

TITLE = "Add a title"
SUBTITLE = "Add a subtitle or a name"
HEADING = "Heading"
POINT = "Say one thing here, in a few words"
DETAIL = "Describe this point in a few words. One clear thought is easier to remember."
LONG_DETAIL = DETAIL[:-1] + " than three, so leave out what can just as well be said aloud."


def scheme(dark, light, dark2, light2, *accents):
    values = (dark, light, dark2, light2, *accents, accents[0], accents[4])
    names = ("dk1", "lt1", "dk2", "lt2", "accent1", "accent2", "accent3", "accent4", "accent5", "accent6", "hlink", "folHlink")
    return dict(zip(names, values))


class Look(Kit):
    name = ""
    number = 0  # of its template
    colors = {}
    fonts = (("Carlito", "Noto Sans CJK SC"), ("Carlito", "Noto Sans CJK SC"))
    dark = False
    own = False  # its arrangements can fill the body area of any layout
    ordered = False  # its own arrangement of points leads from one to the next
    second = "accent2"  # the colour beside the first in ornaments
    title_bold = True

    # Each look fills a canvas with these.
    def title(self, c): ...
    def contents(self, c, count): ...
    def section(self, c): ...
    def points(self, c, count): ...
    def end(self, c): ...

    def text(self, c, count):
        self.frame(c)
        c.begin_body()
        self.points(c, count)

    # -- parts that take the user's content --------------------------------------------------------------------------

    def head(self, c, x, y, w, h, size, text=TITLE, **style):
        style = {"font": "mj", "bold": self.title_bold, "anchor": "ctr", "spacing": 95, **style}
        c.text(x, y, w, h, text, size, unit=("a", "1"), placeholder=("title", None), name="Title", role="title", **style)

    def sub(self, c, x, y, w, h, size, text=SUBTITLE, foot=None, **style):
        """Below it names may stand, line by line, as far down as the ground is free."""
        c.text(x, y, w, h, text, size, unit=("b", "1"), placeholder=("subTitle", 1), name="Subtitle", role="subtitle",
               **style)
        top = y + h + 4
        self.byline(c, Box(x, top, w, foot - top if foot else 54), **style)

    def note(self, c, x, y, w, h, size, text=SUBTITLE, **style):
        """The subtitle of a slide whose layout has a body instead."""
        c.text(x, y, w, h, text, size, unit=("b", "1"), placeholder=("body", 1), name="Subtitle", role="subtitle",
               **style)
        self.byline(c, Box(x, y + h + 4, w, 54), **style)

    def byline(self, c, box, ink="tx1", align="l", **_):
        c.keep_free("byline", box, 15, ink, align=align, anchor="t")

    def section_number(self, c, x, y, w, h, size, **style):
        c.text(x, y, w, h, "1", size, font="mj", unit=("e", "1"), name="Number", role="number",
               **{"ink": "bg1", "align": "ctr", "anchor": "ctr", **style})

    def entry(self, c, number, x, y, w, h, size, text=HEADING, **style):
        """One line of the contents."""
        c.text(x, y, w, h, text, size, unit=("l_t", f"1_{number}"), name="Entry", role="entry",
               **{"anchor": "ctr", **style})

    def heading(self, c, number, x, y, w, h, size, text=HEADING, **style):
        c.text(x, y, w, h, text, size, unit=(f"{c.graphic}_h_a", f"1_{number}_1"), name="Heading", role="heading",
               **{"bold": True, "anchor": "b", **style})

    def detail(self, c, number, x, y, w, h, size, **style):
        roomy = size >= 15 and w * h / size ** 2 > 170
        text = LONG_DETAIL if roomy else DETAIL
        c.text(x, y, w, h, text, size, unit=(f"{c.graphic}_h_f", f"1_{number}_1"), name="Detail", role="detail",
               **{"spacing": 112, **style})

    def point(self, c, number, box, size, role="point", **style):
        """An item without a heading."""
        c.text(*box, POINT, size, unit=(f"{c.graphic}_h_f", f"1_{number}_1"), name=role.title(), role=role,
               **{"spacing": 104, **style})

    def passage(self, c, box, size, role, **style):
        """The one place for all of a slide's text: a list, a statement or prose."""
        text = {"list": "\n".join([POINT] * 3), "statement": POINT, "prose": LONG_DETAIL}[role]
        c.text(*box, text, size, unit=("f", "1"), name="Text", role=role, **{"spacing": 110, "anchor": "ctr", **style})

    # -- measures ----------------------------------------------------------------------------------------------------

    @staticmethod
    def margin(c):
        return 64 if c.screen_width > 800 else 46

    @staticmethod
    def most(c):
        """Items that fit side by side."""
        return 4 if c.width > 800 else 3 if c.width > 620 else 2

    @staticmethod
    def per_row(count, most):
        """Items in a row when at most `most` fit: rows as even as can be."""
        if (count, most) == (3, 2):
            return 1
        return -(-count // -(-count // most))

    @staticmethod
    def columns(left, width, count, gap):
        """Left edges and the common width of columns side by side."""
        column = (width - gap * (count - 1)) / count
        return [left + i * (column + gap) for i in range(count)], column

    def cells(self, c, count, top, bottom, gap, per_row, left=None, width=None):
        """Boxes for `count` cells in rows of at most `per_row`; a shorter last row keeps the size of the others."""
        left = self.margin(c) if left is None else left
        width = c.width - 2 * left if width is None else width
        per_row = self.per_row(count, per_row)
        rows = -(-count // per_row)
        lefts, w = self.columns(left, width, per_row, gap)
        tops, h = self.columns(top, bottom - top, rows, gap)
        boxes = [(x, y, w, h) for y in tops for x in lefts][:count]
        missing = rows * per_row - count
        if missing:  # centre the last row
            shift = missing * (w + gap) / 2
            first = (rows - 1) * per_row
            boxes[first:] = [(x + shift, y, w, h) for x, y, w, h in boxes[first:]]
        return boxes

    # -- master and layouts ------------------------------------------------------------------------------------------

    def placeholders(self, arranged, layout_type):
        """The layout that belongs to an arranged slide: its placeholders without the decoration."""
        layout = Canvas(arranged.width, arranged.height, layout_type)
        for item in arranged.items:
            if item["placeholder"]:
                x, y, w, h = item["box"]
                layout.text(x, y, w, h, item["prompt"], item["size"], placeholder=item["placeholder"], name=item["name"],
                            font="mj" if item["unit"][0] == "a" else "mn", bold=item["unit"][0] == "a" and self.title_bold,
                            **item["style"])
        self.footers(layout)
        return layout

    def headed(self, width, height, layout_type, *places):
        """A layout for slides that users fill by themselves: a title, and places of a kind, with a box in shares of the
        room below it."""
        layout = Canvas(width, height, layout_type)
        m, top = self.margin(layout), 60
        if layout_type != "objOnly":
            self.title_bar(layout)
            top = 130
        for number, (kind, x, y, w, h) in enumerate(places, 1):
            box = m + x * (width - 2 * m), top + y * (height - top - 60), w * (width - 2 * m), h * (height - top - 60)
            if kind == "heading":
                layout.text(*box, "Add a heading", 22, placeholder=("body", number), name="Heading", bold=True, anchor="b")
            elif kind == "picture":
                layout.text(*box, "Add a picture", 20, placeholder=("pic", number), name="Picture")
            else:
                layout.text(*box, "Add text", 24, placeholder=("body", number), name="Text", lists=True)
        self.footers(layout)
        return layout

    def title_bar(self, canvas):
        m = self.margin(canvas)
        canvas.text(m, 36, canvas.width - 2 * m, 70, TITLE, 32, font="mj", bold=self.title_bold, anchor="ctr",
                    placeholder=("title", None), name="Title")

    def footers(self, canvas):
        m, w, h = self.margin(canvas), canvas.width, canvas.height
        for kind, index, x, width, align in (("dt", 10, m, 160, "l"), ("ftr", 11, w / 2 - 130, 260, "ctr"),
                                             ("sldNum", 12, w - m - 100, 100, "r")):
            canvas.text(x, h - 40, width, 22, "", 10, "tx2", align=align, anchor="ctr", placeholder=(kind, index),
                        name=kind)

    def edge(self, c):
        """The look's ornament on layouts: at the edge, where neither titles nor content lie. Where the look's own slides
        have the same, it lies behind that."""

    def adorned(self, layout):
        page = copy.copy(layout)
        page.items = []
        self.edge(page)
        page.items += layout.items
        return page

    def layouts(self, width, height):
        def arranged(fill, *arguments):
            canvas = Canvas(width, height)
            fill(canvas, *arguments)
            return canvas

        blank = Canvas(width, height, "blank")
        self.footers(blank)
        half, second = 0.48, 0.52
        # Clients find the layouts for titles, sections, contents and ends by their places: 1, 3, 6 and 11.
        usual = {
            "title": self.placeholders(arranged(self.title), "title"),
            "body": self.headed(width, height, "obj", ("text", 0, 0, 1, 1)),
            "sectionTitle": self.placeholders(arranged(self.section), "secHead"),
            "text": self.headed(width, height, "titleOnly"),
            "two": self.headed(width, height, "twoObj", ("text", 0, 0, half, 1), ("text", second, 0, half, 1)),
            "contents": self.placeholders(arranged(self.contents, 4), "titleOnly"),
            "comparison": self.headed(width, height, "twoTxTwoObj", ("heading", 0, 0, half, 0.12),
                                      ("text", 0, 0.16, half, 0.84), ("heading", second, 0, half, 0.12),
                                      ("text", second, 0.16, half, 0.84)),
            "blank": blank,
            "picture": self.headed(width, height, "picTx", ("picture", 0, 0, 0.6, 1), ("text", 0.64, 0, 0.36, 1)),
            "wide": self.headed(width, height, "objOnly", ("text", 0, 0, 1, 1)),
            "endPage": self.placeholders(arranged(self.end), "cust"),
        }
        # The look's own slides have art of their own, and bring these along into decks of other looks.
        bare = {f"bare {kind}": usual[kind] for kind in ("title", "contents", "sectionTitle", "text", "endPage", "blank")}
        return {**{name: self.adorned(layout) for name, layout in usual.items()}, **backgrounds(self, width, height), **bare}

    def master_canvas(self, width, height):
        m = self.margin(Canvas(width, height))
        canvas = Canvas(width, height)
        self.title_bar(canvas)
        canvas.text(m, 130, width - 2 * m, height - 190, "Add text", 20, placeholder=("body", 1), name="Text")
        self.footers(canvas)
        return canvas
