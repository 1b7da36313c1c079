"""Writes one-slide presentations: theme, master, layouts, slide and tags."""

import functools
import hashlib
import struct
import zlib
from xml.sax.saxutils import escape, quoteattr

EMU = 12700  # one point

A = "http://schemas.openxmlformats.org/drawingml/2006/main"
R = "http://schemas.openxmlformats.org/officeDocument/2006/relationships"
P = "http://schemas.openxmlformats.org/presentationml/2006/main"
NAMESPACES = f'xmlns:a="{A}" xmlns:r="{R}" xmlns:p="{P}"'
HEAD = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
GROUP = ('<p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr><a:xfrm>'
         '<a:off x="0" y="0"/><a:ext cx="0" cy="0"/><a:chOff x="0" y="0"/><a:chExt cx="0" cy="0"/></a:xfrm></p:grpSpPr>')

OFFICE = "application/vnd.openxmlformats-officedocument."
TYPES = {
    "ppt/presentation.xml": OFFICE + "presentationml.presentation.main+xml",
    "ppt/slides/": OFFICE + "presentationml.slide+xml",
    "ppt/slideLayouts/": OFFICE + "presentationml.slideLayout+xml",
    "ppt/slideMasters/": OFFICE + "presentationml.slideMaster+xml",
    "ppt/notesSlides/": OFFICE + "presentationml.notesSlide+xml",
    "ppt/notesMasters/": OFFICE + "presentationml.notesMaster+xml",
    "ppt/charts/": OFFICE + "drawingml.chart+xml",
    "ppt/theme/": OFFICE + "theme+xml",
    "ppt/tags/": OFFICE + "presentationml.tags+xml",
    "docProps/core.xml": "application/vnd.openxmlformats-package.core-properties+xml",
    "docProps/app.xml": OFFICE + "extended-properties+xml",
}


class Package:
    """The parts of one file. Relations are numbered in the order in which they are made."""

    def __init__(self, base=None):
        """`base`: a package that this one adds to. Its parts are not packed again."""
        self.base = base
        self.parts = dict(base.parts) if base else {}
        self.relations = {}
        self.tag_lists = base.tag_lists if base else 0

    def add(self, name, data):
        self.parts[name] = data.encode() if isinstance(data, str) else data

    def relate(self, source, kind, target):
        relations = self.relations.setdefault(source, [])
        relations.append((kind, target))
        return f"rId{len(relations)}"

    def add_tags(self, source, tags):
        self.tag_lists += 1
        name = f"ppt/tags/tag{self.tag_lists}.xml"
        self.add(name, f'{HEAD}<p:tagLst xmlns:p="{P}">{"".join(map(tag_xml, tags, tags.values()))}</p:tagLst>')
        return self.relate(source, "tags", "/" + name)

    @functools.cached_property
    def packed(self):
        return Archive(self.own_files())

    def own_files(self):
        files = {name: data for name, data in self.parts.items() if not (self.base and name in self.base.parts)}
        for source, relations in self.relations.items():
            folder, _, name = source.rpartition("/")
            items = "".join(f'<Relationship Id="rId{i}" Type="{kind if "://" in kind else R + "/" + kind}" '
                            f'Target="{target}"' + (' TargetMode="External"/>' if "://" in target else "/>")
                            for i, (kind, target) in enumerate(relations, 1))
            path = f"{folder}/_rels/{name}.rels" if folder else f"_rels/{name}.rels"
            files[path] = (f'{HEAD}<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships">'
                           f"{items}</Relationships>")
        return files

    def bytes(self):
        content = "".join(map(override_xml, self.parts))
        types = (f'{HEAD}<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types">'
                 '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>'
                 '<Default Extension="xml" ContentType="application/xml"/>'
                 f'<Default Extension="png" ContentType="image/png"/>{content}</Types>')
        return Archive({"[Content_Types].xml": types, **self.own_files()}, self.base and self.base.packed).bytes()


class Archive:
    """A zip file that others can continue. Thousands of files share their masters, which zipfile would read or pack anew
    for each."""
    SMALL = 1000  # bytes; packing less gains nothing
    DATE = 44 << 9 | 1 << 5 | 1  # fixed, so that equal content gives equal files

    def __init__(self, files, base=None):
        self.entries = bytearray(base.entries if base else b"")
        self.directory = bytearray(base.directory if base else b"")
        self.count = len(files) + (base.count if base else 0)
        for name, data in files.items():
            self._add(name.encode(), data.encode() if isinstance(data, str) else data)

    def _add(self, name, data):
        packs = len(data) > self.SMALL and not name.endswith(b".png")
        stored = zlib.compress(data, 3)[2:-4] if packs else data
        facts = struct.pack("<5H3I2H", 20, 0, zlib.DEFLATED if packs else 0, 0, self.DATE, zlib.crc32(data), len(stored),
                            len(data), len(name), 0)
        self.directory += b"PK\1\2\x14\0" + facts + struct.pack("<3H2I", 0, 0, 0, 0, len(self.entries)) + name
        self.entries += b"PK\3\4" + facts + name + stored

    def bytes(self):
        end = struct.pack("<4H2IH", 0, 0, self.count, self.count, len(self.directory), len(self.entries), 0)
        return b"".join((self.entries, self.directory, b"PK\5\6", end))


@functools.cache
def tag_xml(name, value):
    return f"<p:tag name={quoteattr(name)} val={quoteattr(str(value))}/>"


@functools.cache
def override_xml(part):
    return "".join(f'<Override PartName="/{part}" ContentType="{kind}"/>' for start, kind in TYPES.items() if part.startswith(start))


def theme_xml(name, colors, fonts):
    """colors: 12 names to six hex digits; fonts: (major, minor), each (latin, East Asian)."""
    scheme = "".join(f'<a:{key}><a:srgbClr val="{value}"/></a:{key}>' for key, value in colors.items())
    font = "".join(f'<a:{kind}Font><a:latin typeface="{latin}"/><a:ea typeface="{asian}"/><a:cs typeface=""/>'
                   f"</a:{kind}Font>" for kind, (latin, asian) in zip(("major", "minor"), fonts))
    fill = '<a:solidFill><a:schemeClr val="phClr"/></a:solidFill>'
    lines = "".join(f'<a:ln w="{width}">{fill}</a:ln>' for width in (6350, 12700, 19050))
    return (f'{HEAD}<a:theme xmlns:a="{A}" name={quoteattr(name)}><a:themeElements>'
            f"<a:clrScheme name={quoteattr(name)}>{scheme}</a:clrScheme>"
            f"<a:fontScheme name={quoteattr(name)}>{font}</a:fontScheme>"
            f"<a:fmtScheme name={quoteattr(name)}><a:fillStyleLst>{fill * 3}</a:fillStyleLst><a:lnStyleLst>{lines}"
            f"</a:lnStyleLst><a:effectStyleLst>{'<a:effectStyle><a:effectLst/></a:effectStyle>' * 3}</a:effectStyleLst>"
            f"<a:bgFillStyleLst>{fill * 3}</a:bgFillStyleLst></a:fmtScheme></a:themeElements></a:theme>")


def text_styles(look):
    """Title, body and other text of the master."""
    def level(number, size, bullet, font="mn", bold=""):
        indent = 18 * EMU if bullet else 0
        margin = indent * (2 * number - 1)  # each level's marks begin clearly within the words above
        above = (600 if number == 1 else 300) if bullet else 0  # and stay close to them
        mark = ('<a:buClr><a:schemeClr val="accent1"/></a:buClr><a:buFont typeface="Arial"/><a:buChar char="•"/>'
                if bullet else "<a:buNone/>")
        return (f'<a:lvl{number}pPr marL="{margin}" indent="-{indent}" algn="l"><a:lnSpc><a:spcPct val="110000"/>'
                f'</a:lnSpc><a:spcBef><a:spcPts val="{above}"/></a:spcBef>{mark}'
                f'<a:defRPr sz="{size * 100}"{bold}><a:solidFill><a:schemeClr val="tx1"/></a:solidFill>'
                f'<a:latin typeface="+{font}-lt"/><a:ea typeface="+{font}-ea"/></a:defRPr></a:lvl{number}pPr>')

    title = level(1, 32, False, "mj", ' b="1"' if look.title_bold else "").replace('val="110000"', 'val="95000"')
    body = "".join(level(i, size, True) for i, size in enumerate((24, 20, 18, 16, 16), 1))
    other = "".join(level(i, 16, False) for i in range(1, 6))
    return (f"<p:txStyles><p:titleStyle>{title}</p:titleStyle><p:bodyStyle>{body}</p:bodyStyle>"
            f"<p:otherStyle>{other}</p:otherStyle></p:txStyles>")


def color_map(look):
    light, dark = ("dk", "lt") if look.dark else ("lt", "dk")
    accents = " ".join(f'accent{i}="accent{i}"' for i in range(1, 7))
    return (f'<p:clrMap bg1="{light}1" tx1="{dark}1" bg2="{light}2" tx2="{dark}2" {accents} '
            'hlink="hlink" folHlink="folHlink"/>')


class Master:
    """Theme, master and layouts of a look, for any number of files. `layouts` maps a name to a canvas of placeholders."""

    def __init__(self, look, size, layouts, template_tags):
        self.layouts = layouts
        self.package = Package()
        self.package.add("ppt/theme/theme1.xml", theme_xml(look.name, look.colors, look.fonts))
        add_master(self.package, "ppt/slideMasters/slideMaster1.xml", look, layouts, template_tags, look.master_canvas(*size))

    def deck(self, slides, title):
        """Slides, each on one of the layouts."""
        package = Package(self.package)
        presentation = "ppt/presentation.xml"
        properties = "http://schemas.openxmlformats.org/package/2006/relationships/metadata/core-properties"
        package.relate("", "officeDocument", presentation)
        package.relate("", properties, "docProps/core.xml")
        package.relate("", "extended-properties", "docProps/app.xml")
        package.relate(presentation, "slideMaster", "slideMasters/slideMaster1.xml")
        package.relate(presentation, "theme", "theme/theme1.xml")

        ids = "".join(f'<p:sldId id="{256 + i}" r:id="{package.relate(presentation, "slide", f"slides/slide{i + 1}.xml")}"/>'
                      for i in range(len(slides)))
        width, height = slides[0].width, slides[0].height
        kind = ' type="screen4x3"' if width * 3 == height * 4 else ""
        package.add(presentation, f'{HEAD}<p:presentation {NAMESPACES}><p:sldMasterIdLst><p:sldMasterId id="2147483648" '
                    f'r:id="rId1"/></p:sldMasterIdLst><p:sldIdLst>{ids}</p:sldIdLst><p:sldSz cx="{width * EMU}" '
                    f'cy="{height * EMU}"{kind}/><p:notesSz cx="6858000" cy="9144000"/></p:presentation>')

        for number, slide in enumerate(slides, 1):
            part = f"ppt/slides/slide{number}.xml"
            layout = 1 + list(self.layouts.values()).index(slide.layout)
            package.relate(part, "slideLayout", f"../slideLayouts/slideLayout{layout}.xml")
            shapes = slide.shapes_xml(package, part)
            marks = tags_xml(package.add_tags(part, slide.tags)) if slide.tags else ""
            package.add(part, f"{HEAD}<p:sld {NAMESPACES}><p:cSld><p:spTree>{GROUP}{shapes}</p:spTree>{marks}</p:cSld>"
                        f'<p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr>{slide.timing.xml() if slide.timing else ""}</p:sld>')

        package.add("docProps/core.xml", f'{HEAD}<cp:coreProperties xmlns:cp="http://schemas.openxmlformats.org/package/2006/'
                    'metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/">'
                    f"<dc:title>{escape(title)}</dc:title></cp:coreProperties>")
        package.add("docProps/app.xml", f'{HEAD}<Properties xmlns="http://schemas.openxmlformats.org/officeDocument/2006/'
                    f'extended-properties"><Slides>{len(slides)}</Slides></Properties>')
        return package.bytes()


def tags_xml(relation):
    return f'<p:custDataLst><p:tags r:id="{relation}"/></p:custDataLst>'


def add_master(package, master, look, layouts, template_tags, canvas):
    ids = ""
    for number, (name, layout) in enumerate(layouts.items(), 1):
        part = f"ppt/slideLayouts/slideLayout{number}.xml"
        package.relate(part, "slideMaster", "../slideMasters/slideMaster1.xml")
        relation = package.relate(master, "slideLayout", f"../slideLayouts/slideLayout{number}.xml")
        ids += f'<p:sldLayoutId id="{2147483648 + number}" r:id="{relation}"/>'
        package.add(part, f'{HEAD}<p:sldLayout {NAMESPACES} type="{layout.layout_type}" preserve="1"><p:cSld '
                    f"name={quoteattr(name)}>{layout.ground_xml()}<p:spTree>{GROUP}{layout.shapes_xml(package, part)}"
                    "</p:spTree></p:cSld><p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr></p:sldLayout>")
    package.relate(master, "theme", "../theme/theme1.xml")
    shapes = canvas.shapes_xml(package, master)
    marks = tags_xml(package.add_tags(master, template_tags)) if template_tags else ""
    package.add(master, f'{HEAD}<p:sldMaster {NAMESPACES}><p:cSld><p:bg><p:bgPr><a:solidFill><a:schemeClr val="bg1"/>'
                f"</a:solidFill><a:effectLst/></p:bgPr></p:bg><p:spTree>{GROUP}{shapes}</p:spTree>{marks}</p:cSld>"
                f"{color_map(look)}<p:sldLayoutIdLst>{ids}</p:sldLayoutIdLst>{text_styles(look)}</p:sldMaster>")


def md5(data):
    return hashlib.md5(data).hexdigest()
