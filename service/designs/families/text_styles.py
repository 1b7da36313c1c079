"""Styles for one text box: a file of one slide each, with the text that gives its look and what lies behind it.

The text grows with what it holds. Each ornament follows a rule for its place: percent of the text's width or height, and
points on top. In the file and on the thumbnail they stand where the rules put them."""

import functools
import json
import logging
import math
import re
from typing import NamedTuple
from xml.sax.saxutils import escape

from box import Box
from canvas import Canvas, color
from fetched_fonts import TTFont
from fontTools.pens.basePen import BasePen
from icon_shapes import icons
from looks import PLAIN
from package import EMU, Master, md5
from timing import Timing

logging.getLogger("fontTools").setLevel(logging.ERROR)  # it doubts the dates in some of the files

IN_GALLERY = True
NUMBER = 20280000  # of the template that they make together
FILE, TILE = (960, 540), (400, 225)
TAG = "OVO_VQ_UNIT_TEXTBOXSTYLE_"
NORMAL, DECORATE, FADE_OUT, ABOVE, BELOW, DIVIDER, EMPHASIZE, ANIMATION, ICONS, NUMBERS, ONLY_ICONS = range(11)
INDENT = 20
SAMPLES = ("Say one thing here", "Second level", "Third level", "Fourth level", "Fifth level")


class Level(NamedTuple):
    size: float
    ink: str = "tx1"
    mark: str = "<a:buNone/>"
    font: str = "mn"
    bold: bool = False
    indent: float = 0  # of the text behind its bullet


class Words(NamedTuple):
    """What a thumbnail shows, and how wide it is."""
    lines: tuple
    size: float
    width: float


TITLE = Words(("Project plan",), 32, 162)
CHINESE_TITLE = Words(("项目计划",), 32, 128)
PROSE = Words(("Short texts are read, long ones are not.", "Say one thing, say it well, and stop."), 16, 262)
LIST = Words(("Budget", "Team", "Schedule"), 20, 200)
LINE = 1.2207  # height of a line, as a share of the size


def sign(letter, font="Arial", ink="accent1"):
    return f'<a:buClr>{color(ink)}</a:buClr><a:buFont typeface="{font}"/><a:buChar char="{letter}"/>'


def count(kind, ink="accent1"):
    return f'<a:buClr>{color(ink)}</a:buClr><a:buFont typeface="+mj-lt"/><a:buAutoNum type="{kind}"/>'


# -- outlines ----------------------------------------------------------------------------------------------------------

class Outline(BasePen):
    """A glyph as commands, with its baseline at 0 and y growing downwards."""

    def __init__(self, glyphs, scale):
        super().__init__(glyphs)
        self.scale = scale
        self.steps = []

    def _add(self, name, *points):
        self.steps.append((name, [(x * self.scale, -y * self.scale) for x, y in points]))

    def _moveTo(self, point):
        self._add("moveTo", point)

    def _lineTo(self, point):
        self._add("lnTo", point)

    def _curveToOne(self, *points):
        self._add("cubicBezTo", *points)

    def _closePath(self):
        self.steps.append(("close", []))


def advance(letter, font):
    source = TTFont(f"/usr/share/fonts/truetype/crosextra/{font}.ttf", lazy=True)
    return source.getGlyphSet()[source.getBestCmap()[ord(letter)]].width


@functools.cache
def glyph(letter, font):
    """Its outline, one unit wide or high, around (0, 0)."""
    source = TTFont(f"/usr/share/fonts/truetype/crosextra/{font}.ttf", lazy=True)
    source["glyf"]  # noqa: B018  lazy tables must be read before the file closes
    glyphs = source.getGlyphSet()
    glyphs[source.getBestCmap()[ord(letter)]].draw(pen := Outline(glyphs, 1 / source["head"].unitsPerEm))
    xs, ys = zip(*(point for _, points in pen.steps for point in points))
    side = max(max(xs) - min(xs), max(ys) - min(ys))
    cx, cy = (min(xs) + max(xs)) / 2, (min(ys) + max(ys)) / 2
    return [(name, [((x - cx) / side, (y - cy) / side) for x, y in points]) for name, points in pen.steps]


def moved(steps, scale, dx, dy):
    return [(name, [(x * scale + dx, y * scale + dy) for x, y in points]) for name, points in steps]


def circle(radius, reverse=False):
    k = radius * 4 / 3 * math.tan(math.pi / 8)
    r, turn = radius, -1 if reverse else 1
    corners = [(r, 0), (0, r), (-r, 0), (0, -r)]
    steps = [("moveTo", [corners[0]])]
    for (ax, ay), (bx, by) in zip(corners, corners[1:] + corners[:1]):
        steps.append(("cubicBezTo", [(ax - ay / r * k, ay + ax / r * k), (bx + by / r * k, by - bx / r * k), (bx, by)]))
    return [(name, [(x, y * turn) for x, y in points]) for name, points in steps] + [("close", [])]


def square(side):
    h = side / 2
    return [("moveTo", [(-h, -h)]), *(("lnTo", [corner]) for corner in ((h, -h), (h, h), (-h, h))), ("close", [])]


def geometry(steps, side):
    """A figure in a square around (0, 0)."""
    xml = "".join(f"<a:{name}>" + "".join(f'<a:pt x="{round((x + side / 2) * EMU)}" y="{round((y + side / 2) * EMU)}"/>'
                                          for x, y in points) + f"</a:{name}>" if points else f"<a:{name}/>"
                  for name, points in steps)
    return ('<a:custGeom><a:avLst/><a:gdLst/><a:ahLst/><a:cxnLst/><a:rect l="0" t="0" r="r" b="b"/><a:pathLst>'
            f'<a:path w="{round(side * EMU)}" h="{round(side * EMU)}">{xml}</a:path></a:pathLst></a:custGeom>')


# -- what a style is drawn with ----------------------------------------------------------------------------------------

class Sheet(Canvas):
    """A slide with one styled text; as a thumbnail with words, else with a sample of each level."""

    def __init__(self, size, words=None):
        super().__init__(*size)
        self.words = words

    def give(self, levels, inset=(6, 4, 6, 4), row=None, beside=0):
        """The look of the text; what is drawn from now on lies around it. `row`: the height of a thumbnail's lines; `beside`:
        the room that it leaves at its left."""
        self.levels, self.inset, self.row = levels, inset, row if self.words else None
        left, top, right, bottom = inset
        if not self.words:
            self.main = Box(120, 120, 720, top + sum(level.size for level in levels) * LINE + bottom)
            return
        height = top + len(self.words.lines) * (self.row or self.words.size * LINE) + bottom
        width = left + self.words.width + right
        self.main = Box((self.width - width + beside) / 2, (self.height - height) / 2, width, height)

    def behind(self, left=(0, 0), top=(0, 0), width=(100, 0), height=(100, 0), fill="accent1", shape="rect", adjust=None,
               line=None, thick=1, rotate=0, xml=None, index=None, body="", name="Ornament"):
        """Each rule: percent of the text's width or height, and points."""
        m = self.main
        box = (m.x + m.w * left[0] / 100 + left[1], m.y + m.h * top[0] / 100 + top[1],
               m.w * width[0] / 100 + width[1], m.h * height[0] / 100 + height[1])
        guides = "".join(f'<a:gd name="{key}" fmla="val {value}"/>' for key, value in (adjust or {}).items())
        self._add(name, ("i", "1"), box, rotate, "", xml or f'<a:prstGeom prst="{shape}"><a:avLst>{guides}</a:avLst></a:prstGeom>',
                  fill, line, thick, False, body=body)
        rules = {"ADJUSTLEFT": left, "ADJUSTTOP": top, "ADJUSTWIDTH": width, "ADJUSTHEIGTH": height}
        if index is not None:  # what belongs to one paragraph is placed by that
            rules = {key: rule for key, rule in rules.items() if key != "ADJUSTTOP"}
        self.items[-1]["marks"] = {TAG + "SHAPETYPE": 1, **{TAG + key: f"{rule[0]:g}_{rule[1]:g}" for key, rule in rules.items()}}
        if index is not None:
            self.items[-1]["marks"][TAG + "DECORATEINDEX"] = index
        return self.items[-1]

    def mark(self, number, outline, box):
        """Of a point; clients size and place it."""
        self._add("Mark", ("i", "1"), box, 0, "", outline, "accent1", None, 1, False)
        self.items[-1]["marks"] = {TAG + "SHAPETYPE": 1, TAG + "DECORATEINDEX": number}

    def styled(self, kind, fill=None, line=None, thick=1.5, shape="rect", adjust=None, dash=None, run=""):
        """`run`: the fill of the letters, where it is no colour; a list has one for each."""
        samples = [(line, self.levels[0]._replace(size=self.words.size)) for line in self.words.lines] if self.words \
            else list(zip(SAMPLES, self.levels))
        paragraphs = ""
        for i, (text, level) in enumerate(samples):
            depth = 0 if self.words else i
            indent = f'marL="{round((level.indent + depth * INDENT) * EMU)}" indent="{round(-level.indent * EMU)}"' + \
                (f' lvl="{depth}"' if depth else "")
            space = f'<a:lnSpc><a:spcPts val="{self.row * 100}"/></a:lnSpc>' if self.row else ""
            bold = ' b="1"' if level.bold else ""
            letters = list(zip(text, run)) if isinstance(run, list) else [(text, run or f"<a:solidFill>{color(level.ink)}</a:solidFill>")]
            runs = "".join(f'<a:r><a:rPr lang="en-US" sz="{round(level.size * 100)}"{bold} dirty="0">{paint}<a:latin '
                           f'typeface="+{level.font}-lt"/><a:ea typeface="+{level.font}-ea"/></a:rPr><a:t>{escape(part)}</a:t></a:r>'
                           for part, paint in letters)
            paragraphs += f"<a:p><a:pPr {indent}>{space}{level.mark}</a:pPr>{runs}</a:p>"
        sides = " ".join(f'{side}="{round(value * EMU)}"' for side, value in zip(("lIns", "tIns", "rIns", "bIns"), self.inset))
        body = (f'<p:txBody><a:bodyPr wrap="square" {sides} rtlCol="0" anchor="t"><a:spAutoFit/></a:bodyPr><a:lstStyle/>'
                f"{paragraphs}</p:txBody>")
        guides = "".join(f'<a:gd name="{key}" fmla="val {value}"/>' for key, value in (adjust or {}).items())
        self._add("Text", ("i", "1"), self.main, 0, "",
                  f'<a:prstGeom prst="{shape}"><a:avLst>{guides}</a:avLst></a:prstGeom>', fill, line, thick, False, body=body, dash=dash)
        self.items[-1]["marks"] = {TAG + "SHAPETYPE": 0, TAG + "TEMPLATETYPE": kind}


def title_levels(ink="tx1", bold=False):
    return [Level(size, ink, font="mj", bold=bold) for size in (32, 24, 20, 18, 16)]


def prose_levels(ink="tx1"):
    return [Level(size, ink) for size in (16, 15, 14, 13, 12)]


def list_levels(*marks, ink="tx1"):
    """The marks of the levels in turn."""
    return [Level(size, ink, marks[i % len(marks)] if marks else "<a:buNone/>", indent=INDENT + 4 if marks else 0)
            for i, size in enumerate((20, 18, 16, 14, 14))]


# -- titles ------------------------------------------------------------------------------------------------------------

def band(c):
    c.give(title_levels("bg1"))
    c.behind((0, -22), width=(100, 44), fill="tx2")
    c.behind((0, -30), width=(0, 8), fill="accent1")
    c.styled(DECORATE)


def underline(c):
    c.give(title_levels())
    c.behind((0, 6), (100, 0), (100, -12), (0, 4))
    c.styled(DECORATE)


def side_bar(c):
    c.give(title_levels())
    c.behind((0, -8), (0, 6), (0, 6), (100, -12))
    c.styled(DECORATE)


def brackets(c):
    c.give(title_levels())
    for place, way in (((0, -8), 1), ((100, -1), -1)):
        corners = [(way * 20, -20), (-way * 20, -20), (-way * 20, 20), (way * 20, 20)]
        steps = [("moveTo" if i == 0 else "lnTo", [corner]) for i, corner in enumerate(corners)]
        c.behind(place, width=(0, 9), fill=None, line="accent1", thick=2.5, xml=geometry(steps, 40), name="Bracket")
    c.styled(DECORATE)


def label(c):
    c.give(title_levels("bg1"), (20, 5, 20, 5))
    c.styled(NORMAL, "tx2", shape="roundRect", adjust={"adj": 22000})


def frame(c):
    c.give(title_levels(), (16, 5, 16, 5))
    c.styled(NORMAL, line="accent1", thick=2.25)


def marker(c):
    """A broad stroke of a pen through the lower half, a little uneven."""
    numbers = [20 * int(value) / 500 - 20 for value in """
        0 180 120 20 330 100 500 60 690 10 880 80 1000 0 996 300 992 620 1000 920 860 860 700 990 520 940
        340 900 160 1000 8 960 14 700 10 440 0 180""".split()]
    points = list(zip(numbers[::2], numbers[1::2]))
    steps = [("moveTo", points[:1]), *(("cubicBezTo", points[i:i + 3]) for i in range(1, len(points), 3)), ("close", [])]
    c.give(title_levels())
    c.behind((0, -2), (52, 0), (100, 4), (40, 0), "accent1 @40", xml=geometry(steps, 40), name="Stroke")
    c.styled(EMPHASIZE)


def fading(start, end, last):
    stops = "".join(f'<a:gs pos="{round(1000 * at)}">{color(ink)}</a:gs>' for at, ink in ((start, "tx1"), (end, "tx1 @20"), (last, "tx1 @20")))
    return f'<a:gradFill rotWithShape="1"><a:gsLst>{stops}</a:gsLst><a:lin ang="0" scaled="0"/></a:gradFill>'


def fade_out(c):
    """Each letter fades to its right. Clients give it the colours anew, by its place in the text."""
    c.give(title_levels())
    if not c.words:
        return c.styled(FADE_OUT, run=fading(0, 50, 100))
    widths = [advance(letter, "Carlito-Regular") for letter in c.words.lines[0]]
    runs, left = [], 0
    for width in widths:
        start = 100 * left / sum(widths)
        runs.append(fading(start, min(100, start + 150 * width / sum(widths)), 100))
        left += width
    return c.styled(FADE_OUT, run=runs)


def drawn_line(c):
    c.give(title_levels())
    rule = c.behind((0, 6), (100, 0), (100, -12), (0, 3), "accent2")
    c.timing = Timing()
    c.timing.add(rule, ("entr", 22, 8), lambda rule: rule.show().filter("wipe(left)", 0.6), start="after")
    c.styled(ANIMATION)


def two_rules(c):
    c.give(title_levels(), (10, 4, 10, 4))
    c.behind((0, 0), (0, -3), (100, 0), (0, 1.5), "tx1")
    c.behind((0, 0), (100, 2), (100, 0), (0, 1.5), "tx1")
    c.behind((50, -18), (100, 0), (0, 36), (0, 5), "accent1")
    c.styled(DECORATE)


def corners(c):
    thin = {"adj1": 16000, "adj2": 16000}
    c.give(title_levels())
    c.behind((0, -8), (0, -6), (0, 18), (0, 18), shape="halfFrame", adjust=thin)
    c.behind((100, -10), (100, -12), (0, 18), (0, 18), shape="halfFrame", adjust=thin, rotate=180)
    c.styled(DECORATE)


def blocks(c):
    c.give(title_levels(), beside=26)
    c.behind((0, -26), (50, -13), (0, 18), (0, 18), "accent1")
    c.behind((0, -16), (50, -3), (0, 14), (0, 14), "accent2 @70")
    c.styled(DECORATE)


def ribbon(c):
    c.give(title_levels("bg1"), beside=-16)
    c.behind((0, -16), width=(100, 48), fill="tx2", shape="homePlate", adjust={"adj": 38000})
    c.styled(DECORATE)


def second_line(c, caps="", **place):
    """A text that shrinks to fit, in which the translation stands."""
    text = TITLE.lines[0] if c.words else "English"
    body = ('<p:txBody><a:bodyPr wrap="square" lIns="0" tIns="0" rIns="0" bIns="0" rtlCol="0" anchor="ctr"><a:normAutofit/>'
            f'</a:bodyPr><a:lstStyle/><a:p><a:r><a:rPr lang="en-US" sz="1400"{caps} dirty="0"><a:solidFill>{color("tx1 25")}'
            f'</a:solidFill><a:latin typeface="+mn-lt"/><a:ea typeface="+mn-ea"/></a:rPr><a:t>{text}</a:t></a:r></a:p></p:txBody>')
    c.behind((0, 6), width=(100, -12), fill=None, body=body, name="English", **place)


def english_below(c):
    c.words = c.words and CHINESE_TITLE
    c.give(title_levels())
    c.behind((0, -8), (0, 8), (0, 4), (100, 8))
    second_line(c, top=(100, -2), height=(0, 20))
    c.styled(BELOW)


def english_above(c):
    c.words = c.words and CHINESE_TITLE
    c.give(title_levels())
    second_line(c, ' cap="all" spc="100"', top=(0, -16), height=(0, 18))
    c.styled(ABOVE)


# -- prose -------------------------------------------------------------------------------------------------------------

def card(c):
    c.give(prose_levels(), (18, 14, 18, 14))
    c.styled(NORMAL, "accent1 @14", shape="roundRect", adjust={"adj": 6000})


def quotation(c):
    c.give(prose_levels(), (44, 8, 8, 8))
    c.behind((0, 2), (0, 4), (0, 30), (0, 30), "accent1 @60", xml=geometry(moved(glyph("“", "Caladea-Bold"), 28, 0, 0), 30),
             name="Quote")
    c.styled(DECORATE)


def side_rule(c):
    c.give(prose_levels(), (18, 4, 6, 4))
    c.behind(width=(0, 4))
    c.styled(DECORATE)


def note(c):
    c.give(prose_levels(), (16, 12, 16, 20))
    c.styled(NORMAL, "accent4 @24", shape="foldedCorner", adjust={"adj": 14000})


def dashed(c):
    c.give(prose_levels(), (16, 12, 16, 12))
    c.styled(NORMAL, line="accent1", thick=1.5, dash="dash")


def between_rules(c):
    c.give(prose_levels(), (4, 14, 4, 12))
    c.behind(height=(0, 3))
    c.behind(top=(100, -1), height=(0, 1), fill="tx1 @40")
    c.styled(DECORATE)


def offset(c):
    c.give(prose_levels(), (16, 12, 24, 20))
    c.behind((0, 8), (0, 8), (100, -8), (100, -8), "accent1 @35")
    c.behind((0, 0), (0, 0), (100, -8), (100, -8), "bg1", line="accent1", thick=1.25)
    c.styled(DECORATE)


def tab(c):
    c.give(prose_levels(), (18, 20, 18, 12))
    c.behind(top=(0, 8), height=(100, -8), fill="accent1 @12")
    c.behind((0, 16), (0, 0), (0, 56), (0, 8), "accent1")
    c.styled(DECORATE)


# -- lists -------------------------------------------------------------------------------------------------------------

def plain_list(*marks):
    def draw(c):
        c.give(list_levels(*marks), row=32)
        c.styled(NORMAL)
    return draw


dots = plain_list(sign("•"), sign("–"), sign("▪"), sign("◦"))
squares = plain_list(sign("■"), sign("□"), sign("▪"))
arrows = plain_list(sign("►"), sign("›"), sign("–"))
numbers = plain_list(count("arabicPeriod"), count("alphaLcParenR"), count("romanLcPeriod"), count("arabicParenBoth"))
circled = plain_list(count("circleNumDbPlain"), sign("•"), sign("–"))


def dividers(c):
    row = 38
    c.give(list_levels(), row=row)
    for index in range(len(c.words.lines) if c.words else 12):
        c.behind(top=(0, row * (index + 1) + 6) if c.words else (0, 8 * index), height=(0, 1), fill="accent1 @60", index=index)
    c.styled(DIVIDER)


def list_card(c):
    c.give(list_levels(sign("•"), sign("–"), sign("▪"), sign("◦")), (18, 8, 18, 14), row=30)
    c.styled(NORMAL, "accent1 @14", shape="roundRect", adjust={"adj": 6000})


def list_rule(c):
    c.give(list_levels(sign("–"), sign("•"), sign("▪")), (18, 2, 6, 6), row=32)
    c.behind(width=(0, 4))
    c.styled(DECORATE)


def marked(kind, marks, spare=None, ink="tx1", bold=False):
    """The first level has marks beside it instead of bullets: outlines by number, and one for all further points."""
    def draw(c):
        row, side = 40, 28
        first = list_levels(ink=ink if c.words else "tx1")[0]._replace(bold=bold)
        c.give([first, *list_levels(sign("•"), sign("•"), sign("–"), sign("▪"), sign("◦"))[1:]], row=row, beside=side + 12)
        for i, steps in enumerate(marks[:len(c.words.lines) if c.words else 9 if spare else 0]):
            outline = steps if isinstance(steps, str) else geometry(steps, 40)
            box = (c.main.x - side - 12, c.main.y + 14 + row * i, side, side) if c.words else (40 + 50 * i, 420, 40, 40)
            c.mark(i + 1, outline, box)
        if spare and not c.words:
            c.mark(0, geometry(spare, 40), (500, 420, 40, 40))
        c.styled(kind)
    return draw


def digits(scale, around):
    return [[*around, *moved(glyph(str(number), "Carlito-Bold"), scale, 0, 0)] for number in range(1, 10)]


samples = [icons()[name].geometry(28, 28) for name in ("wallet", "people", "calendar")]
ring = circle(20) + circle(17.5, True)
discs = marked(NUMBERS, digits(21, circle(20)), circle(20))
tiles = marked(NUMBERS, digits(22, square(40)), square(40))
rings = marked(NUMBERS, digits(20, ring), ring)
smart_icons = marked(ICONS, samples)
bold_icons = marked(ICONS, samples, bold=True)
only_icons = marked(ONLY_ICONS, samples, ink="accent2 -25")


STYLES = {
    "title": (TITLE, {
        "Band 色带": band, "Underline 下划线": underline, "Side bar 侧边条": side_bar, "Brackets 方括号": brackets, "Label 标签": label,
        "Frame 边框": frame, "Marker 荧光笔": marker, "Fade-out 渐隐": fade_out, "Drawn line 动态划线": drawn_line,
        "Two rules 双线": two_rules, "Corners 边角": corners, "Blocks 色块": blocks, "Ribbon 箭头条": ribbon,
        "English below 下方英文": english_below, "English above 上方英文": english_above}),
    "text": (PROSE, {
        "Card 卡片": card, "Quotation 引言": quotation, "Side rule 侧线": side_rule, "Note 便签": note, "Dashed frame 虚线框": dashed,
        "Between rules 上下线": between_rules, "Offset panel 叠影": offset, "Tab 页签": tab}),
    "list": (LIST, {
        "Icons 智能图标": smart_icons, "Numbers on discs 圆形编号": discs, "Numbers on tiles 方形编号": tiles,
        "Numbers in rings 圆环编号": rings, "Icons and bold points 图标加粗": bold_icons, "Icons, text as it is 仅添加图标": only_icons,
        "Dots 圆点": dots, "Numbers 数字": numbers, "Squares 方块": squares, "Arrows 箭头": arrows, "Circled numbers 带圈数字": circled,
        "Dividers 分隔线": dividers, "Card 卡片": list_card, "Side rule 侧线": list_rule}),
}


def small_master(size):
    return Master(PLAIN, size, {"blank": Canvas(*size, "blank")}, {})


def make(store):
    master, tiles_master = small_master(FILE), small_master(TILE)
    catalogue = []
    for group, (words, styles) in STYLES.items():
        for names, draw in styles.items():
            name, chinese = names.rsplit(" ", 1)
            stem = f"text-style-{group}-{re.sub('[^a-z]+', '-', name.lower())}"
            draw(slide := Sheet(FILE))
            draw(tile := Sheet(TILE, words))
            tile.timing = None
            slide.layout, tile.layout = master.layouts["blank"], tiles_master.layouts["blank"]
            data = master.deck([slide], name)
            file = store.write(data, stem, "pptx")
            store.sheets.setdefault(tiles_master, []).append((tile, file.replace(".pptx", ".png")))
            kind = next(item["marks"][TAG + "TEMPLATETYPE"] for item in slide.items if TAG + "TEMPLATETYPE" in item["marks"])
            catalogue.append({"file": file, "for": group, "type": kind, "names": {"en": name, "zh": chinese}})
            store.designs.append({"kind": "textStyle", "arrangement": stem, "holds": "none", "items": 0, "screen": "16:9",
                                  "look": PLAIN.name, "variant": group, "category": "custom", "number": NUMBER,
                                  "index": len(catalogue), "file": file, "thumbnail": file.replace(".pptx", ".jpg"),
                                  "md5": md5(data), "size": len(data)})
    store.write_as("text-styles.json", json.dumps(catalogue, ensure_ascii=False).encode())
