"""make.py FOLDER: writes a plain talk as people make them, without any tag, for trying the features on.

talk-en-16x9.pptx is one of eight: English and Chinese, 16:9 and 4:3, plain and "-branded" (a template with a logo).
"""

import itertools
import re
import subprocess
import sys
import tempfile
from pathlib import Path
from xml.sax.saxutils import escape, quoteattr

sys.path.append(str(Path(__file__).resolve().parents[2] / "service" / "designs"))
import package
import pictures
from package import A, EMU, GROUP, HEAD, NAMESPACES, R, Package, theme_xml
from words import HARVEST, LANGUAGES

HEIGHT = 540
MARGIN = 54
TOP = 132  # of the body
BOTTOM = 486
CHART = "http://schemas.openxmlformats.org/drawingml/2006/chart"
COLOR_NAMES = ("dk1", "lt1", "dk2", "lt2", *(f"accent{i}" for i in range(1, 7)), "hlink", "folHlink")
PLAIN = "000000 FFFFFF 44546A E7E6E6 4472C4 ED7D31 A5A5A5 FFC000 5B9BD5 70AD47 0563C1 954F72"
BRANDED = "1E2A22 FFFFFF 24553B EEF3EA 2E7D4F C9821B 5C8FA8 8A6B4A 7FA650 B5523B 1F6F8B 6B5B7B"
COLOR_MAP = ('<p:clrMap bg1="lt1" tx1="dk1" bg2="lt2" tx2="dk2" '
             + " ".join(f'{name}="{name}"' for name in COLOR_NAMES[4:]) + "/>")
OWN_COLORS = "<p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr>"


def fill(color):
    return f'<a:solidFill><a:schemeClr val="{color}"/></a:solidFill>' if color else "<a:noFill/>"


def frame(box, space="a"):
    x, y, w, h = (round(side * EMU) for side in box)
    return f'<{space}:xfrm><a:off x="{x}" y="{y}"/><a:ext cx="{w}" cy="{h}"/></{space}:xfrm>'


def outline(box, geometry="rect"):
    return f'{frame(box)}<a:prstGeom prst="{geometry}"><a:avLst/></a:prstGeom>'


def level(number, size, more="", mark="<a:buNone/>", ink="tx1", font="mn"):
    return (f'<a:lvl{number}pPr {more}>{mark}<a:defRPr sz="{size * 100}">{fill(ink)}<a:latin typeface="+{font}-lt"/>'
            f'<a:ea typeface="+{font}-ea"/></a:defRPr></a:lvl{number}pPr>')


class Page:
    """The shapes of a slide, a layout or a master. Each method answers the id of its shape."""

    def __init__(self, talk, part):
        self.talk = talk
        self.part = part
        self.shapes = []

    def relate(self, kind, target):
        return self.talk.package.relate(self.part, kind, target)

    def paragraphs(self, lines, look="", inside="", settings="", mark=""):
        """A tab at the start of a line is a level; words in square brackets are a link."""
        def run(text, is_link):
            link = f'<a:hlinkClick r:id="{self.relate("hyperlink", "https://example.org/rules")}"/>' if is_link else ""
            return f'<a:r><a:rPr lang="{self.talk.words["lang"]}"{look}>{inside}{link}</a:rPr><a:t>{escape(text)}</a:t></a:r>'

        return "".join(f'<a:p><a:pPr lvl="{line.count(chr(9))}"{settings}>{mark}</a:pPr>'
                       + "".join(run(text, i % 2) for i, text in enumerate(re.split(r"[\[\]]", line.strip())) if text)
                       + "</a:p>" for line in lines)

    def add(self, name, write):
        number = len(self.shapes) + 2
        self.shapes.append(write(f'<p:cNvPr id="{number}" name={quoteattr(f"{name} {number - 1}")}/>'))
        return number

    def placeholder(self, kind, index, text, box=None, style="", anchor=None):
        name = {"title": "Title", "ctrTitle": "Title", "subTitle": "Subtitle", "ftr": "Footer"}.get(kind, "Content")
        which = (f' type="{kind}"' if kind else "") + (f' idx="{index}"' if index else "")
        body = f'<a:bodyPr anchor="{anchor}"><a:normAutofit/></a:bodyPr>' if anchor else "<a:bodyPr/>"
        return self.add(name, lambda head: (
            f'<p:sp><p:nvSpPr>{head}<p:cNvSpPr><a:spLocks noGrp="1"/></p:cNvSpPr><p:nvPr><p:ph{which}/></p:nvPr></p:nvSpPr>'
            f'<p:spPr>{outline(box) if box else ""}</p:spPr><p:txBody>{body}<a:lstStyle>{style}</a:lstStyle>'
            f"{text if isinstance(text, str) else self.paragraphs(text)}</p:txBody></p:sp>"))

    def shape(self, box, text="", size=18, ground=None, ink="tx1", geometry="rect", bold=False, align="ctr", anchor="ctr"):
        words = self.paragraphs([text], f' sz="{size * 100}" b="{int(bold)}"', fill(ink), f' algn="{align}"')
        return self.add("Shape" if ground else "TextBox", lambda head: (
            f'<p:sp><p:nvSpPr>{head}<p:cNvSpPr txBox="{int(not ground)}"/><p:nvPr/></p:nvSpPr><p:spPr>{outline(box, geometry)}'
            f'{fill(ground)}</p:spPr><p:txBody><a:bodyPr wrap="square" anchor="{anchor}"/><a:lstStyle/>{words}</p:txBody></p:sp>'))

    def arrow(self, box, joins=None, ink="tx2"):
        ends = f'<a:stCxn id="{joins[0]}" idx="3"/><a:endCxn id="{joins[1]}" idx="1"/>' if joins else ""
        return self.add("Arrow", lambda head: (
            f"<p:cxnSp><p:nvCxnSpPr>{head}<p:cNvCxnSpPr>{ends}</p:cNvCxnSpPr><p:nvPr/></p:nvCxnSpPr><p:spPr>"
            f'{outline(box, "straightConnector1")}<a:ln w="25400">{fill(ink)}<a:tailEnd type="triangle"/></a:ln></p:spPr></p:cxnSp>'))

    def picture(self, name, box, turn=0, crop="", place=""):
        self.talk.package.add(f"ppt/media/{name}.png", self.talk.pictures[name])
        relation = self.relate("image", f"../media/{name}.png")
        frame_of = outline(box).replace("<a:xfrm", f'<a:xfrm rot="{turn * 60000}"') if turn else outline(box)
        return self.add("Picture", lambda head: (
            f'<p:pic><p:nvPicPr>{head}<p:cNvPicPr><a:picLocks noChangeAspect="1"/></p:cNvPicPr><p:nvPr>{place}</p:nvPr>'
            f'</p:nvPicPr><p:blipFill><a:blip r:embed="{relation}"/>{crop}<a:stretch><a:fillRect/></a:stretch></p:blipFill>'
            f"<p:spPr>{frame_of}</p:spPr></p:pic>"))

    def graphic(self, name, box, kind, content):
        return self.add(name, lambda head: (
            f"<p:graphicFrame><p:nvGraphicFramePr>{head}<p:cNvGraphicFramePr/><p:nvPr/></p:nvGraphicFramePr>{frame(box, 'p')}"
            f'<a:graphic><a:graphicData uri="{kind}">{content}</a:graphicData></a:graphic></p:graphicFrame>'))

    def table(self, box, rows):
        def cell(text, column):
            words = self.paragraphs([text], ' sz="1600"', settings=' algn="r"' if column else "")
            return f'<a:tc><a:txBody><a:bodyPr/><a:lstStyle/>{words}</a:txBody><a:tcPr anchor="ctr"/></a:tc>'

        shares = [2] + [1] * (len(rows[0]) - 1)
        grid = "".join(f'<a:gridCol w="{round(box[2] * share / sum(shares) * EMU)}"/>' for share in shares)
        lines = "".join(f'<a:tr h="{round(box[3] / len(rows) * EMU)}">{"".join(map(cell, row, range(len(row))))}</a:tr>'
                        for row in rows)
        self.graphic("Table", box, "http://schemas.openxmlformats.org/drawingml/2006/table",
                     '<a:tbl><a:tblPr firstRow="1" bandRow="1"><a:tableStyleId>{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}'
                     f"</a:tableStyleId></a:tblPr><a:tblGrid>{grid}</a:tblGrid>{lines}</a:tbl>")

    def chart(self, box, categories, names):
        def points(values):
            return f'<c:ptCount val="{len(values)}"/>' + "".join(
                f'<c:pt idx="{i}"><c:v>{value}</c:v></c:pt>' for i, value in enumerate(values))

        def axis(kind, number, side, more=""):
            return (f'<c:{kind}><c:axId val="{number}"/><c:scaling/><c:delete val="0"/><c:axPos val="{side}"/>{more}'
                    f'<c:crossAx val="{3 - number}"/></c:{kind}>')

        series = "".join(
            f'<c:ser><c:idx val="{i}"/><c:order val="{i}"/><c:tx><c:v>{name}</c:v></c:tx><c:spPr>{fill(f"accent{i + 1}")}'
            f"</c:spPr><c:cat><c:strLit>{points(categories)}</c:strLit></c:cat><c:val><c:numLit>{points(values)}</c:numLit>"
            "</c:val></c:ser>" for i, (name, values) in enumerate(zip(names, HARVEST)))
        self.talk.package.add("ppt/charts/chart1.xml", (
            f'{HEAD}<c:chartSpace xmlns:c="{CHART}" xmlns:a="{A}"><c:roundedCorners val="0"/><c:chart><c:autoTitleDeleted val="1"/>'
            f'<c:plotArea><c:barChart><c:barDir val="col"/><c:grouping val="clustered"/><c:varyColors val="0"/>{series}'
            f'<c:axId val="1"/><c:axId val="2"/></c:barChart>{axis("catAx", 1, "b")}{axis("valAx", 2, "l", "<c:majorGridlines/>")}'
            '</c:plotArea><c:legend><c:legendPos val="b"/><c:overlay val="0"/></c:legend></c:chart><c:txPr><a:bodyPr/>'
            '<a:lstStyle/><a:p><a:pPr><a:defRPr sz="1400"/></a:pPr></a:p></c:txPr></c:chartSpace>'))
        self.graphic("Chart", box, CHART,
                     f'<c:chart xmlns:c="{CHART}" xmlns:r="{R}" r:id="{self.relate("chart", "../charts/chart1.xml")}"/>')

    def write(self, root, attributes="", name="", ground="", after=OWN_COLORS):
        title = f" name={quoteattr(name)}" if name else ""
        self.talk.package.add(self.part, f'{HEAD}<p:{root} {NAMESPACES}{attributes}><p:cSld{title}>{ground}<p:spTree>{GROUP}'
                              f'{"".join(self.shapes)}</p:spTree></p:cSld>{after}</p:{root}>')


class Talk:
    def __init__(self, words, width, branded, drawn):
        self.words = words
        self.width = width
        self.inner = width - 2 * MARGIN
        self.branded = branded
        self.pictures = drawn
        self.package = Package()
        self.layouts = {}
        self.slides = []

    def theme(self, page, number):
        colors = dict(zip(COLOR_NAMES, (BRANDED if self.branded else PLAIN).split()))
        fonts = (("Caladea" if self.branded else "Carlito", "Noto Sans CJK SC"), ("Carlito", "Noto Sans CJK SC"))
        self.package.add(f"ppt/theme/theme{number}.xml", theme_xml("Garden" if self.branded else "Plain", colors, fonts))
        page.relate("theme", f"../theme/theme{number}.xml")

    def master(self):
        master = Page(self, "ppt/slideMasters/slideMaster1.xml")
        if self.branded:
            master.shape((0, 0, 18, HEIGHT), ground="accent1")
            master.shape((MARGIN, 494, self.inner, 2), ground="accent2")
            master.picture("logo", (self.width - 76, 16, 56, 56))
        master.placeholder("title", 0, ["Click to add a title"], (MARGIN, 30, self.inner - 30 * self.branded, 90), anchor="ctr")
        master.placeholder("body", 1, ["Click to add text"], (MARGIN, TOP, self.inner, BOTTOM - TOP), anchor="t")
        master.placeholder("ftr", 3, [""], (MARGIN, 502, 360, 26), level(1, 12), "ctr")
        master.placeholder("sldNum", 4, [""], (self.width - MARGIN - 80, 502, 80, 26), level(1, 12, 'algn="r"'), "ctr")

        def centred(size, **more):
            return level(1, size, 'marL="0" indent="0" algn="ctr"', **more)

        heading = {"ink": "tx2" if self.branded else "tx1", "font": "mj"}
        half = self.inner / 2 - 9
        title = ("title", 0)
        layouts = {
            "title": ("Title Slide", [("ctrTitle", 0, (MARGIN, 120, self.inner, 150), centred(48, **heading), "b"),
                                      ("subTitle", 1, (MARGIN, 280, self.inner, 110), centred(22))]),
            "obj": ("Title and Content", [title, (None, 1)]),
            "secHead": ("Section Header", [(*title, (MARGIN, 150, self.inner, 170), level(1, 48, **heading), "b"),
                                           ("body", 1, (MARGIN, 326, self.inner, 90), level(1, 22, 'marL="0" indent="0"'))]),
            "twoObj": ("Two Content", [title, (None, 1, (MARGIN, TOP, half, BOTTOM - TOP)),
                                       (None, 2, (MARGIN + half + 18, TOP, half, BOTTOM - TOP))]),
            "titleOnly": ("Title Only", [title]),
            "blank": ("Blank", []),
        }
        ids = ""
        for number, (kind, (name, places)) in enumerate(layouts.items(), 1):
            self.layouts[kind] = f"../slideLayouts/slideLayout{number}.xml"
            layout = Page(self, f"ppt/slideLayouts/slideLayout{number}.xml")
            layout.relate("slideMaster", "../slideMasters/slideMaster1.xml")
            for place, index, *more in places:
                layout.placeholder(place, index, ["Click to add text" if index else "Click to add a title"], *more)
            layout.placeholder("ftr", 11, [""])
            layout.placeholder("sldNum", 12, [""])
            layout.write("sldLayout", f' type="{kind}" preserve="1"', name)
            ids += f'<p:sldLayoutId id="{2147483648 + number}" r:id="{master.relate("slideLayout", self.layouts[kind])}"/>'

        bullet = '<a:spcBef><a:spcPts val="600"/></a:spcBef><a:buFont typeface="Arial"/><a:buChar char="•"/>'
        body = "".join(level(i, size, f'marL="{(i * 30 - 12) * EMU}" indent="{-18 * EMU}"', bullet)
                       for i, size in enumerate((22, 20, 18, 16, 16), 1))
        self.theme(master, 1)
        master.write("sldMaster", ground='<p:bg><p:bgRef idx="1001"><a:schemeClr val="bg1"/></p:bgRef></p:bg>',
                     after=f"{COLOR_MAP}<p:sldLayoutIdLst>{ids}</p:sldLayoutIdLst><p:txStyles><p:titleStyle>"
                           f"{level(1, 38, **heading)}</p:titleStyle><p:bodyStyle>{body}</p:bodyStyle>"
                           f"<p:otherStyle>{level(1, 18)}</p:otherStyle></p:txStyles>")

    def slide(self, layout, title, box=None):
        slide = Page(self, f"ppt/slides/slide{len(self.slides) + 1}.xml")
        slide.relate("slideLayout", self.layouts[layout])
        slide.placeholder("ctrTitle" if layout == "title" else "title", 0, [title], box)
        self.slides.append((slide, layout != "title"))
        return slide

    def note(self, slide, text):
        master = Page(self, "ppt/notesMasters/notesMaster1.xml")
        master.placeholder("body", 1, ["Notes"], (54, 340, 432, 320))
        self.theme(master, 2)
        master.write("notesMaster", after=COLOR_MAP)
        notes = Page(self, "ppt/notesSlides/notesSlide1.xml")
        notes.relate("notesMaster", "/" + master.part)
        notes.relate("slide", "/" + slide.part)
        notes.placeholder("body", 1, [text])
        notes.write("notes")
        slide.relate("notesSlide", "/" + notes.part)

    def text_slides(self):
        words = self.words
        cover = self.slide("title", words["cover"][0], (MARGIN, 290, self.inner, 90))
        cover.placeholder("subTitle", 1, words["cover"][1:], (MARGIN, 384, self.inner, 90))
        cover.picture("morning", (self.width / 2 - 160, 44, 320, 240))
        self.slide("obj", words["agenda"][0]).placeholder(None, 1, words["agenda"][1])
        self.slide("secHead", words["section"][0]).placeholder("body", 1, words["section"][1:])
        for name in ("short", "long", "nested"):
            self.slide("obj", words[name][0]).placeholder(None, 1, words[name][1])
        self.note(self.slides[3][0], words["note"])
        prose = self.slide("obj", words["prose"][0])
        prose.placeholder(None, 1, prose.paragraphs(words["prose"][1], settings=' marL="0" indent="0"', mark="<a:buNone/>"))

    def object_slides(self):
        words, half = self.words, self.inner / 2 - 9
        photo = self.slide("twoObj", words["photo"][0])
        photo.placeholder(None, 1, words["photo"][1])
        photo.picture("evening", (MARGIN + half + 18, TOP + 10, half, half * 3 / 4))

        screen, left = self.slide("titleOnly", words["screenshot"][0]), self.width / 2 - 160
        screen.picture("screen", (left, TOP + 10, 440, 330))
        for text, y, length in zip(words["screenshot"][1:], (250, 436), (60, 330)):
            screen.shape((left - 150, y - 22, 130, 44), text, 14, "accent2", "bg1", "roundRect")
            screen.arrow((left - 20, y, length, 0), ink="accent2")

        self.slide("titleOnly", words["table"][0]).table((MARGIN, TOP + 10, self.inner, 308), words["table"][1])
        self.slide("titleOnly", words["chart"][0]).chart((MARGIN, TOP, self.inner, BOTTOM - TOP), *words["chart"][1:])

        flow, step = self.slide("titleOnly", words["flow"][0]), (self.inner + 40) / 4
        boxes = [flow.shape((MARGIN + i * step, 230, step - 40, 90), text, 18, "accent1", "bg1", "roundRect")
                 for i, text in enumerate(words["flow"][1])]
        for i, joins in enumerate(zip(boxes, boxes[1:]), 1):
            flow.arrow((MARGIN + i * step - 40, 275, 40, 0), joins)
        flow.shape((MARGIN, 460, self.inner, 24), words["flow"][2], 11, align="l")

        cards, step = self.slide("titleOnly", words["cards"][0]), (self.inner + 24) / 3
        for i, (heading, detail) in enumerate(words["cards"][1]):
            x = MARGIN + i * step
            cards.shape((x, 190, step - 24, 200), ground="bg2")
            cards.shape((x + step / 2 - 39, 206, 54, 54), f"0{i + 1}", 16, "accent1", "bg1", "ellipse", True)
            cards.shape((x + 8, 270, step - 40, 36), heading, 20, bold=True)
            cards.shape((x + 8, 308, step - 40, 66), detail, 16, anchor="t")

    def bytes(self):
        self.master()
        self.text_slides()
        self.object_slides()
        self.slide("title", self.words["end"][0]).placeholder("subTitle", 1, self.words["end"][1:])

        self.package.relate("", "officeDocument", "ppt/presentation.xml")
        deck, ids = Page(self, "ppt/presentation.xml"), ""
        for number, (slide, has_footers) in enumerate(self.slides, 1):
            if self.branded and has_footers:
                slide.placeholder("ftr", 11, [self.words["footer"]])
                slide.placeholder("sldNum", 12, '<a:p><a:fld id="{6D1F0A52-3B7C-4E19-8A40-52C1D97E0B36}" type="slidenum">'
                                                f"<a:t>{number}</a:t></a:fld></a:p>")
            slide.write("sld")
            ids += f'<p:sldId id="{255 + number}" r:id="{deck.relate("slide", "/" + slide.part)}"/>'
        deck.relate("theme", "theme/theme1.xml")
        self.package.add(deck.part, (
            f'{HEAD}<p:presentation {NAMESPACES}><p:sldMasterIdLst><p:sldMasterId id="2147483648" '
            f'r:id="{deck.relate("slideMaster", "slideMasters/slideMaster1.xml")}"/></p:sldMasterIdLst><p:notesMasterIdLst>'
            f'<p:notesMasterId r:id="{deck.relate("notesMaster", "notesMasters/notesMaster1.xml")}"/></p:notesMasterIdLst>'
            f'<p:sldIdLst>{ids}</p:sldIdLst><p:sldSz cx="{self.width * EMU}" cy="{HEIGHT * EMU}"/>'
            f'<p:notesSz cx="6858000" cy="9144000"/><p:defaultTextStyle>{level(1, 18)}</p:defaultTextStyle></p:presentation>'))
        return self.package.bytes()


class PhotoTalk(Talk):
    """Photos as people drop them on slides: 2 two, 3 five of all kinds, 4 nine, 5 three beside a text, 6 a single one."""

    def text_slides(self):
        cover = self.slide("title", self.words["cover"][0])
        cover.placeholder("subTitle", 1, self.words["cover"][1:])
        self.note(cover, self.words["note"])

    def object_slides(self):
        titles = [self.words[name][0] for name in ("short", "long", "nested", "prose", "photo")]
        two = self.slide("titleOnly", titles[0])
        two.picture("upright", (80, 150, 216, 288))
        two.picture("wide", (480, 210, 352, 220))

        five = self.slide("obj", titles[1])
        five.picture("upright", (60, 140, 180, 240), place='<p:ph idx="1"/>')
        five.picture("wide", (200, 300, 264, 220), crop='<a:srcRect l="25000"/>')
        five.picture("panorama", (420, 130, 480, 140))
        five.picture("evening", (600, 300, 200, 150), turn=90)
        five.picture("screen", (300, 150, 200, 150))

        nine = self.slide("titleOnly", titles[2])
        for i in range(9):
            name, w, h = (("upright", 84, 112), ("wide", 176, 110), ("morning", 144, 108), ("evening", 144, 108))[i * 5 % 4]
            nine.picture(name, (60 + i % 3 * 290 + i * 7 % 40, 124 + i // 3 * 126, w, h))

        among = self.slide("obj", titles[3])
        among.placeholder(None, 1, self.words["short"][1])
        for name, box in (("morning", (560, 140, 240, 180)), ("wide", (640, 300, 240, 150)), ("upright", (540, 310, 120, 160))):
            among.picture(name, box)

        self.slide("titleOnly", titles[4]).picture("morning", (220, 140, 440, 330))


class FilmTalk(Talk):
    """With a film: 2 below a title, 3 beside points."""

    def film(self, slide, box):
        media = "../media/film.mp4"
        self.package.add("ppt/media/film.mp4", self.pictures["film"])
        link, embedded = (slide.relate(kind, media) for kind in (
            "video", "http://schemas.microsoft.com/office/2007/relationships/media"))
        slide.picture("poster", box, place=(
            f'<a:videoFile r:link="{link}"/><p:extLst><p:ext uri="{{DAA4B4D4-6D71-4841-9C94-3DE7FCFB9230}}"><p14:media '
            f'xmlns:p14="http://schemas.microsoft.com/office/powerpoint/2010/main" r:embed="{embedded}"/></p:ext></p:extLst>'))

    def text_slides(self):
        cover = self.slide("title", self.words["cover"][0])
        cover.placeholder("subTitle", 1, self.words["cover"][1:])
        self.note(cover, self.words["note"])

    def object_slides(self):
        self.film(self.slide("titleOnly", self.words["photo"][0]), (220, 140, 512, 288))
        points = self.slide("twoObj", self.words["short"][0])
        points.placeholder(None, 1, self.words["short"][1])
        self.film(points, (500, 170, 400, 225))


def photo(*arguments, **options):
    """A landscape with the grain that tells photos from drawings."""
    command = ["ffmpeg", "-nostdin", "-loglevel", "error", "-i", "-", "-vf", "noise=alls=2", "-pix_fmt", "rgb24", "-threads", "1"]
    return subprocess.run([*command, "-f", "image2pipe", "-c:v", "png", "-"], input=pictures.landscape(*arguments, **options),
                          stdout=subprocess.PIPE, check=True).stdout


def film(panorama):
    """Passes over the picture from left to right. Answers the film and the picture that it begins with."""
    with tempfile.TemporaryDirectory() as folder:
        Path(folder, "panorama.png").write_bytes(panorama)

        def convert(*arguments):
            subprocess.run(["ffmpeg", "-nostdin", "-loglevel", "error", "-threads", "1", *arguments], cwd=folder, check=True)

        convert("-loop", "1", "-i", "panorama.png", "-vf", "crop=480:270:n*8:0", "-frames:v", "60", "-r", "25", "-c:v", "libx264",
                "-pix_fmt", "yuv420p", "-fflags", "+bitexact", "-flags:v", "+bitexact", "film.mp4")
        convert("-i", "film.mp4", "-frames:v", "1", "poster.png")
        return Path(folder, "film.mp4").read_bytes(), Path(folder, "poster.png").read_bytes()


def screenshot():
    """A form with a grid of beds and a button."""
    picture = pictures.Raster(640, 480)

    def box(x, y, w, h, color):
        for column in range(x, x + w):
            picture.fill(column, y, y + h, color)

    box(0, 0, 640, 480, (240, 242, 245))
    box(0, 0, 640, 44, (52, 64, 84))
    box(24, 16, 140, 12, (230, 234, 240))
    box(60, 70, 260, 14, (120, 128, 140))
    for row, column in itertools.product(range(3), range(5)):
        box(60 + column * 106, 116 + row * 92, 94, 80, (196, 201, 209) if (row * 2 + column) % 3 == 2 else (126, 190, 132))
    box(456, 408, 122, 40, (40, 110, 200))
    return picture.png(False)


def main(folder):
    folder.mkdir(parents=True, exist_ok=True)
    drawn = {"morning": photo(), "evening": photo(hour="evening"), "logo": pictures.logo(), "screen": screenshot()}
    for (language, words), (screen, width), branded in itertools.product(
            LANGUAGES.items(), {"16x9": 960, "4x3": 720}.items(), (False, True)):
        name = f"talk-{language}-{screen}{'-branded' if branded else ''}.pptx"
        (folder / name).write_bytes(Talk(words, width, branded, drawn).bytes())
    drawn.update(upright=photo(360, 480, "noon"), wide=photo(640, 400, "morning"),
                 panorama=photo(960, 280, "evening"))
    (folder / "talk-photos.pptx").write_bytes(PhotoTalk(LANGUAGES["en"], 960, False, drawn).bytes())
    package.TYPES["ppt/media/film.mp4"] = "video/mp4"
    drawn["film"], drawn["poster"] = film(drawn["panorama"])
    (folder / "talk-film.pptx").write_bytes(FilmTalk(LANGUAGES["en"], 960, False, drawn).bytes())


if __name__ == "__main__":
    main(Path(sys.argv[1]))
