"""A surface to lay shapes out on, in points. What lies on it becomes the shapes of a slide, a layout or a master."""

import contextlib
import functools
import itertools
from typing import NamedTuple
from xml.sax.saxutils import escape, quoteattr

from box import Box
from color_tags import color_tags, item_inks
from package import EMU

FLAG = "#vq#"
# What a decoration is to its item, where clients animate or colour it by that: its ground, its number, a small mark.
PARTS = {**dict.fromkeys(("Card", "Bar", "Tile", "Panel", "Part", "Hexagon", "Band", "Column", "Box"), "b"), "Number": "e",
         **dict.fromkeys(("Mark", "Edge"), "c")}


@functools.cache
def color(ink):
    """"accent1", "tx1", "accent2 80" (80 % towards white), "accent2 -25" (25 % darker), "bg1 @60" (60 % opaque)."""
    name, *changes = ink.split()
    inner = ""
    for change in changes:
        if change[0] == "@":
            inner += f'<a:alpha val="{int(change[1:]) * 1000}"/>'
        elif change[0] == "-":
            inner += f'<a:lumMod val="{(100 - int(change[1:])) * 1000}"/>'
        else:
            inner += f'<a:lumMod val="{(100 - int(change)) * 1000}"/><a:lumOff val="{int(change) * 1000}"/>'
    return f'<a:schemeClr val="{name}">{inner}</a:schemeClr>'


class PartFill(tuple):
    """One colour up to a share of the way, in percent, and another one after it."""

    def __new__(cls, angle, share, full, rest):
        made = super().__new__(cls, (angle, full, full, rest, rest))
        made.positions = (0, share, share, 100)
        return made


def paint(fill):
    """A colour, or a gradient (angle, colour, colour, ...); with "round" for the angle it begins in the middle."""
    if fill is None:
        return "<a:noFill/>"
    if isinstance(fill, str):
        return f"<a:solidFill>{color(fill)}</a:solidFill>"
    angle, *stops = fill
    positions = getattr(fill, "positions", None) or [100 * i / (len(stops) - 1) for i in range(len(stops))]
    marks = "".join(f'<a:gs pos="{int(1000 * at)}">{color(stop)}</a:gs>' for at, stop in zip(positions, stops))
    way = ('<a:path path="circle"><a:fillToRect l="50000" t="50000" r="50000" b="50000"/></a:path>' if angle == "round"
           else f'<a:lin ang="{angle * 60000}" scaled="0"/>')
    return f'<a:gradFill rotWithShape="1"><a:gsLst>{marks}</a:gsLst>{way}</a:gradFill>'


class Cell(NamedTuple):
    """The look of a table's cell. Lines are (colour, width)."""
    ink: str = "tx1"
    fill: str = None
    bold: bool = False
    sides: tuple = None
    above: tuple = None
    below: tuple = None


def banded(row, first, last):
    ink, fill = ("bg1", "accent1") if row == 0 else ("tx1", "bg2" if row % 2 == 0 else "bg1")
    return Cell(ink, fill, row == 0 or first, below=("tx1 80", 0.75))


def covers(item, x, y):
    box, corners = item["box"], item["corners"]
    if corners:
        edges = zip(corners, corners[1:] + corners[:1])
        return sum((ay > y) != (by > y) and x < ax + (bx - ax) * (y - ay) / (by - ay) for (ax, ay), (bx, by) in edges) % 2 == 1
    if 'prst="ellipse"' in item["geometry"]:
        return ((x - box.cx) / box.w) ** 2 + ((y - box.cy) / box.h) ** 2 <= 0.25
    return box.holds(Box(x, y, 0, 0))


class Canvas:
    def __init__(self, width, height, layout_type=None):
        self.width = width
        self.height = height
        self.screen_width = width  # stays when an arrangement is given a part of the width
        self.layout_type = layout_type
        self.layout = None
        self.ground = None  # the fill of a layout's own background
        self.tags = {}
        self.timing = None  # its animations, see timing.py
        self.items = []
        self.graphic = "l"  # the letter of the kind of diagram that items belong to; None in a table of contents
        self.unit_tags = {}  # given to every unit
        self.spare = []  # places that get a shape only when the user has something for them
        self.first_of_body = None  # what lies before it among the items is ground and head
        self._body = None
        self._item = None
        self._group = None

    # -- what belongs together ---------------------------------------------------------------------------------------

    def begin_body(self, box=None):
        """What follows is the arrangement, which may be fitted into another room. Without a box: as large as it is drawn."""
        self.first_of_body = len(self.items)
        self._body = box
        return box

    def body_box(self):
        return self._body or Box.around(item["box"] for item in self.items[self.first_of_body:])

    def begin(self, item):
        """What follows belongs to this item, counted from 1; after None, to no item."""
        self._item = item

    def each(self, cells):
        """Counts through the cells from 0, each as an item."""
        for i, cell in enumerate(cells):
            self.begin(i + 1)
            yield i, cell
        self.begin(None)

    @contextlib.contextmanager
    def group(self):
        """What is drawn meanwhile is one figure, which stays together on slides of another form."""
        self._group = len(self.items)
        yield
        self._group = None

    def places(self):
        """The shapes that take the user's content."""
        return [item for item in self.items if item["role"]]

    def grounds(self, text):
        """The fills below the middle of a text, the lowest first."""
        x, y = text["box"].cx, text["box"].cy
        below = self.items[:text["id"] - 1] if text["id"] else self.items
        fills = [item["fill"] for item in below if item["fill"] and covers(item, x, y)]
        return [self.ground, *fills] if self.ground else fills

    def keep_free(self, role, box, size, ink, **style):
        self.spare.append({"role": role, "name": role, "box": box, "size": size, "ink": ink, "bold": False, "facts": style,
                           "id": None, "item": None, "picture": None})

    # -- shapes ------------------------------------------------------------------------------------------------------

    def shape(self, x, y, w, h, fill="accent1", line=None, width=1, geometry="rect", adjust=None, rotate=0, flip="",
              shadow=False, name="Decoration", unit=("i", "1")):
        guides = "".join(f'<a:gd name="{key}" fmla="val {value}"/>' for key, value in (adjust or {}).items())
        self._add(name, unit, (x, y, w, h), rotate, flip,
                  f'<a:prstGeom prst="{geometry}"><a:avLst>{guides}</a:avLst></a:prstGeom>', fill, line, width, shadow)

    def rule(self, x1, y1, x2, y2, line="tx1", width=1, dash=None):
        self._add("Line", ("i", "1"), (min(x1, x2), min(y1, y2), abs(x2 - x1), abs(y2 - y1)), 0,
                  ' flipV="1"' if (x2 - x1) * (y2 - y1) < 0 else "",
                  '<a:prstGeom prst="line"><a:avLst/></a:prstGeom>', None, line, width, False, dash=dash)

    def path(self, points, fill="accent1", name="Decoration"):
        """A closed figure through the points; a point of six numbers is a curve."""
        xs = [p[i] for p in points for i in range(0, len(p), 2)]
        ys = [p[i] for p in points for i in range(1, len(p), 2)]
        x, y, w, h = min(xs), min(ys), max(xs) - min(xs), max(ys) - min(ys)
        steps = ""
        for number, point in enumerate(points):
            step = "moveTo" if number == 0 else "lnTo" if len(point) == 2 else "cubicBezTo"
            marks = "".join(f'<a:pt x="{round((point[i] - x) * EMU)}" y="{round((point[i + 1] - y) * EMU)}"/>'
                            for i in range(0, len(point), 2))
            steps += f"<a:{step}>{marks}</a:{step}>"
        self._add(name, ("i", "1"), (x, y, w, h), 0, "", '<a:custGeom><a:avLst/><a:gdLst/><a:ahLst/><a:cxnLst/>'
                  '<a:rect l="0" t="0" r="r" b="b"/><a:pathLst>'
                  f'<a:path w="{round(w * EMU)}" h="{round(h * EMU)}">{steps}<a:close/></a:path></a:pathLst></a:custGeom>',
                  fill, None, 1, False, corners=[point[-2:] for point in points])

    def text(self, x, y, w, h, text, size, ink="tx1", font="mn", bold=False, align="l", anchor="t", spacing=100,
             tracking=0, unit=None, placeholder=None, name=None, geometry="rect", fill=None, inset=0, caps=False,
             lists=False, role=None):
        """A text box. With `unit` (type, index) its text is a prompt that the user's own replaces."""
        look = (f' sz="{round(size * 100)}" b="{int(bold)}"' + (f' spc="{tracking}"' if tracking else "")
                + (' cap="all"' if caps else ""))
        letters = f'<a:solidFill>{color(ink)}</a:solidFill><a:latin typeface="+{font}-lt"/><a:ea typeface="+{font}-ea"/>'
        run = f'<a:rPr lang="en-US"{look} dirty="0">{letters}</a:rPr>'
        margin = round(inset * EMU)
        indents = f'marL="0" indent="0" algn="{align}"'
        lines = (f'<a:lnSpc><a:spcPct val="{spacing * 1000}"/></a:lnSpc><a:spcBef><a:spcPts val="0"/></a:spcBef>'
                 "<a:buNone/>")
        runs = [f"<a:r>{run}<a:t>{escape(line)}</a:t></a:r>" for line in text.split("\n")]
        if placeholder and placeholder[0] == "sldNum":
            runs = [f'<a:fld id="{{5B1F0C52-7A3E-4D19-9C64-2E8A7D03B6F1}}" type="slidenum">{run}<a:t>‹#›</a:t></a:fld>']
        paragraphs = "".join(f"<a:p><a:pPr {indents}>{lines}</a:pPr>{one}</a:p>" for one in runs)
        # What users write on slides looks like the prompt of their layout; lists keep the bullets of the master.
        style = (f"<a:lvl1pPr {indents}>{lines}<a:defRPr{look}>{letters}</a:defRPr></a:lvl1pPr>"
                 if self.layout_type and not lists else "")
        body = (f'<p:txBody><a:bodyPr wrap="square" lIns="{margin}" tIns="{margin}" rIns="{margin}" bIns="{margin}" '
                f'rtlCol="0" anchor="{anchor}"><a:normAutofit/></a:bodyPr><a:lstStyle>{style}</a:lstStyle>{paragraphs}</p:txBody>')
        self._add(name or ("Text" if unit else "Label"), unit or ("i", "1"), (x, y, w, h), 0, "",
                  f'<a:prstGeom prst="{geometry}"><a:avLst/></a:prstGeom>', fill, None, 1, False, body=body,
                  placeholder=placeholder, prompt=text if unit else None, size=size, ink=ink, bold=bold, font=font, caps=caps,
                  role=role, style={"align": align, "anchor": anchor, "spacing": spacing})

    def picture(self, x, y, w, h, data, crop=(0, 0, 0, 0), geometry="rect", adjust=None, name="Picture", unit=None,
                **facts):
        """PNG data; crop: left, top, right, bottom in percent. With `unit` it stands for an object of the user's, and
        `facts` tell the service how to put it there."""
        guides = "".join(f'<a:gd name="{key}" fmla="val {value}"/>' for key, value in (adjust or {}).items())
        sides = "".join(f' {side}="{round(part * 1000)}"' for side, part in zip("ltrb", crop) if part)
        self._add(name, unit or ("i", "1"), (x, y, w, h), 0, "",
                  f'<a:prstGeom prst="{geometry}"><a:avLst>{guides}</a:avLst></a:prstGeom>', None, None, 1, False,
                  picture=(data, sides), role="object" if unit else None, facts=facts)

    def table(self, x, y, w, row_height, rows, size=16, style=banded):
        """Rows of texts; the first is the heading. `style(row, is first column, is last row)` answers a Cell."""
        column = w / len(rows[0])

        def cell(text, row, first):
            ink, fill, bold, *lines = style(row, first, row == len(rows) - 1)
            edges = "".join(f'<a:{side} w="{round(line[1] * EMU)}">{paint(line[0])}</a:{side}>' if line
                            else f"<a:{side}><a:noFill/></a:{side}>"
                            for side, line in zip(("lnL", "lnR", "lnT", "lnB"), (lines[0], *lines)))
            run = (f'<a:rPr lang="en-US" sz="{size * 100}" b="{int(bold)}" dirty="0"><a:solidFill>{color(ink)}'
                   '</a:solidFill><a:latin typeface="+mn-lt"/><a:ea typeface="+mn-ea"/></a:rPr>')
            return (f'<a:tc><a:txBody><a:bodyPr/><a:lstStyle/><a:p><a:pPr algn="{"l" if first else "ctr"}"/><a:r>{run}<a:t>'
                    f'{escape(text)}</a:t></a:r></a:p></a:txBody><a:tcPr marL="152400" marR="152400" anchor="ctr">{edges}'
                    f"{paint(fill)}</a:tcPr></a:tc>")

        grid = f'<a:gridCol w="{round(column * EMU)}"/>' * len(rows[0])
        lines = "".join(f'<a:tr h="{round(row_height * EMU)}">{"".join(cell(t, i, j == 0) for j, t in enumerate(row))}</a:tr>'
                        for i, row in enumerate(rows))
        self._add("Table", ("\u03b2", "1"), (x, y, w, row_height * len(rows)), 0, "", "", None, None, 1, False,
                  table=f'<a:tbl><a:tblPr firstRow="1" bandRow="1"/><a:tblGrid>{grid}</a:tblGrid>{lines}</a:tbl>',
                  role="object", facts={"fit": "contain"})

    def outline(self, x, y, w, h, levels):
        """A text with one paragraph for each level, which is a size and the XML of its bullet."""
        paragraphs = ""
        for level, (size, mark) in enumerate(levels):
            indent = 22 * EMU
            paragraphs += (f'<a:p><a:pPr marL="{indent * (level + 1)}" indent="-{indent}" lvl="{level}">'
                           f'<a:lnSpc><a:spcPct val="110000"/></a:lnSpc><a:spcBef><a:spcPts val="300"/></a:spcBef>{mark}'
                           f'</a:pPr><a:r><a:rPr lang="en-US" sz="{size * 100}" dirty="0"><a:solidFill>{color("tx1")}'
                           '</a:solidFill><a:latin typeface="+mn-lt"/><a:ea typeface="+mn-ea"/></a:rPr>'
                           f"<a:t>Level {level + 1}</a:t></a:r></a:p>")
        self._add("Text", ("f", "1"), (x, y, w, h), 0, "", '<a:prstGeom prst="rect"><a:avLst/></a:prstGeom>', None, None, 1,
                  False, body=f'<p:txBody><a:bodyPr wrap="square"><a:normAutofit/></a:bodyPr><a:lstStyle/>{paragraphs}'
                  "</p:txBody>")

    def _add(self, name, unit, box, rotate, flip, geometry, fill, line, width, shadow, body="", placeholder=None,
             prompt=None, size=None, dash=None, picture=None, table=None, style=None, ink=None, bold=False, role=None,
             corners=None, facts=None, font=None, caps=False):
        item = dict(locals(), box=Box(*box), facts=facts or {}, marks={}, id=len(self.items) + 2, item=self._item,
                    group=self._group, hidden=False, label=None, is_unit=True, follows_layout=False)
        item.pop("self")
        if unit[0] == "i":
            item["unit"] = self._decoration()
            item["subtype"] = PARTS.get(name)
        self.items.append(item)

    def _decoration(self):
        if not (self._item and self.graphic):
            return "i", "1"
        kind = f"{self.graphic}_h_i"
        drawn = sum(item["item"] == self._item and item["unit"][0] == kind for item in self.items)
        return kind, f"1_{self._item}_{drawn + 1}"

    # -- XML ---------------------------------------------------------------------------------------------------------

    def shapes_xml(self, package, part):
        xml = ""
        inks = item_inks(self.items)
        for group, members in itertools.groupby(enumerate(self.items, 2), lambda member: member[1]["group"]):
            members = list(members)
            shapes = "".join(self._shape_xml(package, part, number, inks, **item) for number, item in members)
            xml += shapes if group is None else self._group_xml(len(self.items) + 2 + group, members, shapes)
        return xml

    def ground_xml(self):
        return f"<p:bg><p:bgPr>{paint(self.ground)}<a:effectLst/></p:bgPr></p:bg>" if self.ground else ""

    @staticmethod
    def _group_xml(number, members, shapes):
        x, y, w, h = (round(side * EMU) for side in Box.around(item["box"] for _, item in members))
        return (f'<p:grpSp><p:nvGrpSpPr><p:cNvPr id="{number}" name="Ornament {number - 1}"/><p:cNvGrpSpPr/><p:nvPr/>'
                f'</p:nvGrpSpPr><p:grpSpPr><a:xfrm><a:off x="{x}" y="{y}"/><a:ext cx="{w}" cy="{h}"/><a:chOff x="{x}" y="{y}"/>'
                f'<a:chExt cx="{w}" cy="{h}"/></a:xfrm></p:grpSpPr>{shapes}</p:grpSp>')

    def _shape_xml(self, package, part, number, inks, name, unit, box, rotate, flip, geometry, fill, line, width, shadow,
                   body, ink, placeholder, prompt, size, dash, picture, table, marks, hidden, label, is_unit, follows_layout,
                   subtype=None, **_):
        x, y, w, h = (round(side * EMU) for side in box)
        turn = f' rot="{round(rotate * 60000)}"' if rotate else ""
        frame = f'<a:xfrm{turn}{flip}><a:off x="{x}" y="{y}"/><a:ext cx="{w}" cy="{h}"/></a:xfrm>'
        stroke = "<a:ln><a:noFill/></a:ln>"
        if line:
            pattern = f'<a:prstDash val="{dash}"/>' if dash else ""
            stroke = f'<a:ln w="{round(width * EMU)}">{paint(line)}{pattern}</a:ln>'
        effect = ('<a:effectLst><a:outerShdw blurRad="190500" dist="50800" dir="5400000" algn="t" rotWithShape="0">'
                  '<a:srgbClr val="000000"><a:alpha val="14000"/></a:srgbClr></a:outerShdw></a:effectLst>') if shadow else ""
        own = f'<p:ph type="{placeholder[0]}"' + (f' idx="{placeholder[1]}"' if placeholder[1] else "") + "/>" \
            if placeholder else ""
        tags = {**(self.tags_of(unit, prompt) if self.unit_tags and is_unit else {}), **marks}
        if "OVO_VQ_TAG_VERSION" in tags:
            tags.update(color_tags(unit, fill, line, ink, inks))
            if subtype and unit[0] == "l_h_i":
                tags["OVO_VQ_UNIT_SUBTYPE"] = subtype
        if tags:
            own += f'<p:custDataLst><p:tags r:id="{package.add_tags(part, tags)}"/></p:custDataLst>'

        label = quoteattr(label or f"{name} {number - 1}") + (' hidden="1"' if hidden else "")
        if table:
            return (f'<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="{number}" name={label}/><p:cNvGraphicFramePr/><p:nvPr>'
                    f'{own}</p:nvPr></p:nvGraphicFramePr>{frame.replace("a:xfrm", "p:xfrm")}<a:graphic><a:graphicData '
                    f'uri="http://schemas.openxmlformats.org/drawingml/2006/table">{table}</a:graphicData></a:graphic>'
                    "</p:graphicFrame>")
        if picture:
            data, sides = picture
            target = self._media(package, data)
            relation = package.relate(part, "image", "/" + target)
            return (f'<p:pic><p:nvPicPr><p:cNvPr id="{number}" name={label}/><p:cNvPicPr/><p:nvPr>{own}</p:nvPr></p:nvPicPr>'
                    f'<p:blipFill><a:blip r:embed="{relation}"/><a:srcRect{sides}/><a:stretch><a:fillRect/></a:stretch>'
                    f"</p:blipFill><p:spPr>{frame}{geometry}{stroke}{effect}</p:spPr></p:pic>")
        if follows_layout:
            paragraphs = "".join(f'<a:p><a:r><a:rPr lang="en-US"/><a:t>{escape(line)}</a:t></a:r></a:p>' for line in prompt.split("\n"))
            return (f'<p:sp><p:nvSpPr><p:cNvPr id="{number}" name={label}/><p:cNvSpPr/><p:nvPr>{own}</p:nvPr></p:nvSpPr><p:spPr/>'
                    f"<p:txBody><a:bodyPr/><a:lstStyle/>{paragraphs}</p:txBody></p:sp>")
        box_kind = ' txBox="1"' if body and not placeholder and fill is None else ""
        text = body or ('<p:txBody><a:bodyPr rtlCol="0" anchor="ctr"/><a:lstStyle/><a:p><a:endParaRPr lang="en-US"/></a:p>'
                        "</p:txBody>")
        return (f'<p:sp><p:nvSpPr><p:cNvPr id="{number}" name={label}/><p:cNvSpPr{box_kind}/><p:nvPr>{own}</p:nvPr></p:nvSpPr>'
                f"<p:spPr>{frame}{geometry}{paint(fill)}{stroke}{effect}</p:spPr>{text}</p:sp>")

    def _media(self, package, data):
        for name, known in package.parts.items():
            if known is data:
                return name
        name = f"ppt/media/image{1 + sum(n.startswith('ppt/media/') for n in package.parts)}.png"
        package.add(name, data)
        return name

    def tags_of(self, unit, prompt):
        kind, index, *more = unit
        tags = {**self.unit_tags, **(more[0] if more else {})}
        tags["OVO_VQ_BEAUTIFY_FLAG"] = FLAG
        tags["OVO_VQ_UNIT_TYPE"] = kind
        tags["OVO_VQ_UNIT_INDEX"] = index
        tags["OVO_VQ_UNIT_ID"] = f"{tags['OVO_VQ_TEMPLATE_CATEGORY']}{tags['OVO_VQ_TEMPLATE_INDEX']}_1*{kind}*{index}"
        if "_" in kind:
            tags["OVO_VQ_DIAGRAM_GROUP_CODE"] = f"{kind[0]}1-1"
        if prompt is not None:
            tags["OVO_VQ_UNIT_PRESET_TEXT"] = prompt
        return tags
