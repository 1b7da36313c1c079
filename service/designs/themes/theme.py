"""A theme: a look in a dress, as a master with the standard layouts, and a slide of each kind."""

import copy

from box import Box
from canvas import FLAG, Canvas
from checks import faults
from families import covers
from package import Master
from store import SCREENS, template_tags
from themes.dresses import PANEL
from themes.figures import mirror

SIZE = SCREENS["16:9"]
KINDS = ("title", "contents", "sectionTitle", "text", "endPage")
HAS_STANDARD_LAYOUTS = 29  # as a template's subcategory
EDGE = 0.04

# The same in all themes, so that a deck goes from one to the next without a move.
HEAD = Box(56, 28, 848, 72)
BODY = Box(56, 112, 848, 380)

# A text that equals its prompt counts as none, so these are words that nobody writes.
PROMPTS = {"title": "Add a title", "subtitle": "Add a subtitle", "author": "Add the speaker's name", "date": "Add the date",
           "contents": "Add a title", "entry": "Add an entry", "section": "Add a section title", "end": "Add closing words",
           "text": "Add text", "heading": "Add a heading"}


def unit(kind, index="1", **tags):
    return kind, index, {f"OVO_VQ_UNIT_{key.upper()}": value for key, value in tags.items()}


class Theme:
    def __init__(self, look, dress, color, styles, scenes, name=None, colors=None, dark=None, mirrored=False, fonts=None):
        self.based_on = look.name
        self.look = copy.copy(look)
        self.look.name = self.name = name or look.name
        self.look.colors = colors or look.colors
        self.look.dark = look.dark if dark is None else dark
        self.look.fonts = fonts or look.fonts
        self.look.master_canvas = self.master_canvas
        self.dress = dress(self.look.dark)
        self.color, self.styles, self.scenes = color, styles.split(), scenes.split()
        self.mirrored = mirrored
        self.number = 0

    def with_heading_font(self, latin):
        other = copy.copy(self)
        other.look = copy.copy(self.look)
        (_, asian), minor = self.look.fonts
        other.look.fonts = (latin, asian), minor
        return other

    def tags(self):
        return {**template_tags("custom", self.number), "OVO_VQ_BEAUTIFY_FLAG": FLAG,
                "OVO_VQ_TEMPLATE_SUBCATEGORY": HAS_STANDARD_LAYOUTS}

    def canvas(self, layout_type=None):
        c = Canvas(*SIZE, layout_type)
        c.unit_tags = template_tags("custom", self.number)
        return c

    # -- words: the same on a layout and on its slide ----------------------------------------------------------------

    def title(self, c, box, text, size, ink, unit=unit("a"), **style):
        c.text(*box, text, size, ink, "mj", self.look.title_bold, spacing=95, unit=unit, placeholder=("title", None),
               name="Title", role="title", **style)

    def cover_words(self, c, at, title, texts):
        y = -at.rise
        self.title(c, Box(at.x, y + 112, at.w, 176), title, 52, at.ink, anchor="b", align=at.align)
        for role, top, height, size, place, kind in (("subtitle", 326, 60, 20, ("subTitle", 1), unit("b")),
                                                     ("author", 396, 26, 16, ("body", 13), unit("f", "1", subtype="b")),
                                                     ("date", 422, 26, 16, ("body", 14), unit("f", "2", subtype="c"))):
            c.text(at.x, y + top, at.w, height, texts[role], size, at.text, align=at.align, unit=kind, placeholder=place,
                   name=role.title(), role=role)

    def section_words(self, c, at, texts):
        y = -at.rise
        c.text(at.x, y + 116, at.w, 88, "01", 66, at.accent, "mj", self.look.title_bold, anchor="b", unit=unit("e"),
               placeholder=("body", 13), name="Number", role="number")
        self.title(c, Box(at.x, y + 236, at.w, 104), texts["section"], 44, at.ink)
        c.text(at.x, y + 346, at.w, 66, texts["subtitle"], 18, at.text, unit=unit("b"), placeholder=("body", 1),
               name="Subtitle", role="subtitle")

    def contents_title(self, c, text):
        heading = unit("a", iscontentstitle=1)
        if self.dress.has_panel:
            self.title(c, Box(48, 96, PANEL - 96, 130), text, 36, self.dress.on_deep, heading, anchor="b")
        else:
            self.title(c, Box(72, 36, 620, 88), text, 36, self.dress.heading, heading, anchor="ctr")

    def contents_room(self):
        return Box(PANEL + 64, 56, 960 - PANEL - 128, 428) if self.dress.has_panel else Box(72, 134, 620, 350)

    def entries(self, c, texts):
        look, count, room = self.look, len(texts), self.contents_room()
        ruled = self.dress.has_panel
        rows = room.at_most(count * 92, 0.5).rows(count) if ruled else room.at_most(count * 92, 0.2).rows(count, 10)
        for i, row in c.each(rows):
            number = {"font": "mj", "bold": True, "anchor": "ctr", "name": "Number", "role": "number",
                      "unit": unit("l_h_i", f"1_{i + 1}_1", subtype="d")}
            if ruled:
                look.line(c, row.x, row.bottom, row.right, row.bottom)
                c.text(*row.split(60)[0].inset(0, 6), f"{i + 1:02}", 30, "accent1", **number)
            else:
                look.card(c, row, i)
                badge = Box.square(row.x + 42, row.cy, min(44, row.h - 14))
                look.token(c, badge, look.ink(i))
                c.text(*badge, str(i + 1), 20, "bg1", align="ctr", **number)
            c.text(*row.inset(72 if ruled else 84, 4, 16, 4), texts[i], 24 if count < 6 else 22, anchor="ctr", spacing=95,
                   unit=unit("l_h_a", f"1_{i + 1}_1"), name="Entry", role="entry")
            ornaments = [item for item in c.items if item["item"] == i + 1 and not item["role"]]
            for place, item in enumerate(ornaments, 2):  # the first place is the number's
                item["unit"] = unit("l_h_i", f"1_{i + 1}_{place}")

    def text_title(self, c, text):
        self.title(c, HEAD, text, 30, self.dress.heading, anchor="ctr")

    @staticmethod
    def body(c, box, number=1, kind="obj", text=PROMPTS["text"], size=22):
        c.text(*box, text, size, unit=unit("f", str(number)), placeholder=(kind, number), name="Text", role="list", lists=True)

    @staticmethod
    def footers(c, ink):
        for kind, index, x, width, align in (("dt", 10, HEAD.x, 160, "l"), ("ftr", 11, 300, 360, "ctr"),
                                             ("sldNum", 12, HEAD.right - 100, 100, "r")):
            c.text(x, 496, width, 20, "", 11, ink, align=align, anchor="ctr", placeholder=(kind, index), name=kind)

    # -- master and layouts ------------------------------------------------------------------------------------------

    def art(self, c, kind):
        """Draws the ground of a cover, section or end with the rule between its words, and answers where these go."""
        at = {"title": self.dress.cover, "sectionTitle": self.dress.section, "endPage": self.dress.end}[kind](c)
        same_as_cover = kind == "endPage" and "end" not in vars(type(self.dress))
        if self.mirrored != same_as_cover and kind != "sectionTitle":
            mirror(c)
            if at.align == "l":  # lines begin beside the art now, and need more air there than their ends did
                at = at._replace(x=c.width - at.x - at.w + 64, w=at.w - 40)
        x = at.x if at.align == "l" else at.x + at.w / 2 - 28
        if self.dress.has_rule:
            c.shape(x, (214 if kind == "sectionTitle" else 304) - at.rise, 56, 4, at.accent, name="Rule")
        return at

    def words(self, c, kind, at, texts):
        if kind == "sectionTitle":
            return self.section_words(c, at, texts)
        self.cover_words(c, at, texts["title" if kind == "title" else "end"], texts)

    def text_layout(self, layout_type, *bodies, titled=True):
        c = self.canvas(layout_type)
        self.dress.edge(c)
        inside = Box(0, 0, *SIZE).inset(SIZE[0] * EDGE, SIZE[1] * EDGE)
        if any(item["box"].meets(inside) for item in c.items):
            raise ValueError(f"{self.name}: the edge reaches into the content")
        if titled:
            self.text_title(c, PROMPTS["title"])
        else:  # the mark beside a title would lie under whatever begins there
            beside = Box(0, HEAD.y, HEAD.x, HEAD.h)
            c.items = [item for item in c.items if not beside.meets(item["box"])]
        for number, box in enumerate(bodies, 1):
            self.body(c, box, number)
        return c

    def layouts(self):
        """Clients know them by these names and in this order."""
        special = {}
        for kind, layout_type in (("title", "title"), ("sectionTitle", "secHead"), ("endPage", "cust")):
            c = special[kind] = self.canvas(layout_type)
            self.words(c, kind, self.art(c, kind), PROMPTS)

        contents = self.canvas("cust")
        self.dress.contents(contents)
        self.contents_title(contents, PROMPTS["contents"])
        self.body(contents, self.contents_room(), kind="body")
        contents.items[-1]["body"] = contents.items[-1]["body"].replace('anchor="t"', 'anchor="ctr"', self.dress.has_panel)

        halves = BODY.columns(2, 32)
        comparison = self.text_layout("twoTxTwoObj", *(half.inset(0, 48, 0, 0) for half in halves))
        for number, half in enumerate(halves, 3):
            comparison.text(*half.cut(40)[0], PROMPTS["heading"], 22, self.dress.heading, bold=True, anchor="ctr",
                            unit=unit("f", str(number)), placeholder=("body", number), name="Heading", role="heading")
        subtitled = self.text_layout("cust")
        subtitled.text(*BODY.cut(40)[0], PROMPTS["subtitle"], 20, self.dress.quiet, unit=unit("b"),
                       placeholder=("subTitle", 1), name="Subtitle", role="subtitle")

        layouts = {"标题幻灯片": special["title"], "标题和内容": self.text_layout("obj", BODY), "目录": contents,
                   "节标题": special["sectionTitle"], "两栏内容": self.text_layout("twoObj", *halves), "比较": comparison,
                   "仅标题": self.text_layout("titleOnly"), "空白": self.text_layout("blank", titled=False),
                   "仅内容": self.text_layout("objOnly", Box.around((HEAD.inset(0, 16, 0, 0), BODY)), titled=False),
                   "标题和副标题": subtitled, "末尾幻灯片": special["endPage"]}
        for name, layout in layouts.items():
            self.check(layout, name)
            self.footers(layout, layout.places()[1]["ink"] if layout in special.values() else self.dress.quiet)
            for item in layout.items:
                item["is_unit"] = bool(item["role"])
        return layouts

    def master_canvas(self, width, height):
        c = Canvas(width, height)
        c.shape(0, 0, 1, 1, None)
        c.items[0].update(label="OVO_TEMPLATE", hidden=True, marks=self.tags())
        self.text_title(c, PROMPTS["title"])
        self.body(c, BODY, kind="body")
        self.footers(c, self.dress.quiet)
        return c

    def master(self):
        return Master(self.look, SIZE, self.layouts(), self.tags())

    def check(self, c, name):
        for fault in faults(self.look, c):
            raise ValueError(f"{self.name}, {name}: {fault}")

    # -- slides ------------------------------------------------------------------------------------------------------

    def slide(self, master, kind, count=4, texts=PROMPTS):
        c = self.canvas()
        if kind == "contents":
            entries = texts.get("entries") or [texts["entry"]] * count
            self.contents_title(c, texts["contents"])
            self.entries(c, entries)
            c.tags.update({"OVO_VQ_SLIDE_ITEM_CNT": count, "OVO_VQ_DIAGRAM_GROUP_CODE": "l1-1"})
            self.dress.contents(on_ground := self.canvas())
            self.entries(on_ground, entries)
            self.check(on_ground, kind)
        elif kind == "text":
            self.text_title(c, texts.get("headline", texts["title"]))
            self.body(c, BODY, text=texts["text"])
        else:
            self.words(c, kind, self.art(self.canvas(), kind), texts)
        for item in c.items:
            item["follows_layout"] = bool(item["placeholder"])

        return self.marked(c, master, kind, count)

    def design(self, master, kind, count=4):
        """The same words on shapes that stand by themselves, for the service to fill. The art stays on the layout."""
        c = self.canvas()
        if kind == "contents":
            self.contents_title(c, PROMPTS["contents"])
            c.begin_body(self.contents_room())
            self.entries(c, [PROMPTS["entry"]] * count)
            for item in c.items:
                if item["name"] == "Number":  # the service counts
                    item["role"] = None
        else:
            at = self.art(self.canvas(), kind)
            self.words(c, kind, at, PROMPTS)
            byline = [item["box"] for item in c.items if item["role"] in ("author", "date")]
            if byline:
                del c.items[-len(byline):]
                c.keep_free("byline", Box.around(byline), 16, at.text, align=at.align)
        return self.marked(c, master, kind, count)

    def cover_with_picture(self, master, kind):
        c = self.canvas()
        covers.right(self.look, c, kind)
        self.marked(c, master, kind, 4)
        c.layout = master.layouts["空白"]
        return c

    def marked(self, c, master, kind, count):
        index = KINDS.index(kind) + 1 if count == 4 else len(KINDS) + count
        c.tags.update({**self.tags(), "OVO_VQ_SLIDE_ID": f"custom{self.number}_{index}", "OVO_VQ_SLIDE_INDEX": index,
                       "OVO_VQ_SLIDE_TYPE": kind})
        if kind == "title":
            c.tags["OVO_VQ_SLIDE_THEME_ID"] = self.number
        c.layout = master.layouts[dict(zip(KINDS, ("标题幻灯片", "目录", "节标题", "标题和内容", "末尾幻灯片")))[kind]]
        return c
