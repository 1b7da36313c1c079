"""Pairs of faces for headings and texts, with a card for each that shows it. They are no designs for slides."""

import functools
import json
import logging
import subprocess
from typing import NamedTuple

from fetched_fonts import ANTIQUA, FETCHED_FONTS, ROUNDED, TTFont
from fontTools.pens.svgPathPen import SVGPathPen
from fontTools.pens.transformPen import TransformPen
from look import SANS, SERIF

logging.getLogger("fontTools").setLevel(logging.ERROR)  # it doubts the dates in some of the files

FIRST_ID = 20282001
FETCHED, INSTALLED = 1, 2  # kinds of fonts, as clients number them
CARD = (320, 150)
LETTERS = "etaoinshrdlucmfwypvbgk etaoinshr"  # about as often as texts have them

# Faces that many decks name, and the installed ones that are as wide.
TWINS = {"Arial": "Liberation Sans", "Helvetica": "Nimbus Sans", "Calibri": "Carlito", "Cambria": "Caladea",
         "Times New Roman": "Liberation Serif", "Arial Narrow": "Liberation Sans Narrow", "Verdana": "DejaVu Sans",
         "Palatino Linotype": "P052", "Century Schoolbook": "C059", "Bookman Old Style": "URW Bookman",
         "Century Gothic": "URW Gothic"}


class Pair(NamedTuple):
    name: str
    chinese_name: str
    heading: str
    body: str
    styles: str


PAIRS = [
    Pair("Clear", "清晰", "Liberation Sans", "Carlito", "simple business"),
    Pair("Classic", "经典", "Caladea", "Carlito", "business simple"),
    Pair("Editorial", "刊物", "P052", "Nimbus Sans", "simple business"),
    Pair("Bookish", "书卷", "C059", "P052", "chinese simple"),
    Pair("Geometric", "几何", "URW Gothic", "Carlito", "technology simple"),
    Pair("Friendly", "亲切", "Quicksand", "Carlito", "cartoon simple"),
    Pair("Storybook", "童话", "URW Bookman", "Quicksand", "cartoon"),
    Pair("Compact", "紧凑", "Liberation Sans Narrow", "Liberation Sans", "business technology"),
    Pair("Technical", "工程", "DejaVu Sans", "Nimbus Sans", "technology"),
    Pair("Formal", "正式", "Liberation Serif", "Caladea", "business chinese"),
    Pair("Handwritten", "手札", "Z003", "P052", "chinese cartoon"),
    Pair("Modern", "现代", "Nimbus Sans", "URW Gothic", "technology simple"),
    Pair("Campus", "学院", "C059", "Carlito", "simple business"),
    Pair("Rounded", "圆润", ROUNDED.family, "Nimbus Sans", "cartoon simple"),
    Pair("Antiqua", "古典", ANTIQUA.family, "Caladea", "chinese business"),
    Pair("Salon", "雅集", ANTIQUA.family, ROUNDED.family, "simple chinese"),
]
SERIFS = {"Caladea", "P052", "C059", "URW Bookman", "Liberation Serif", "Z003", ANTIQUA.family}


@functools.cache
def font_of(family):
    for fetched in FETCHED_FONTS:
        if fetched.family == family:
            return TTFont(fetched.source, lazy=True)
    answer = subprocess.run(["fc-match", "-f", "%{family}|%{file}|%{index}", f"{family}:style=Regular"], check=True,
                            capture_output=True, text=True).stdout
    found, path, index = answer.split("|")
    if family not in found.split(","):
        raise ValueError(f"{family} is not installed")
    return TTFont(path, fontNumber=int(index) & 0xFFFF, lazy=True)


@functools.cache
def glyphs_of(family):
    return font_of(family).getGlyphSet()


def glyph_for(letter, families):
    for family in families:
        if name := font_of(family).getBestCmap().get(ord(letter)):
            return family, glyphs_of(family)[name]
    raise ValueError(f"{families} lack {letter}")


def width_of(family):
    """Of its letters on average, as a share of the size."""
    return round(sum(glyph_for(letter, [family])[1].width for letter in LETTERS) / len(LETTERS) /
                 font_of(family)["head"].unitsPerEm, 4)


def line(x, y, text, size, families):
    """The outlines of a line of text as the data of a path."""
    outlines = []
    for letter in text:
        family, glyph = glyph_for(letter, families)
        scale = size / font_of(family)["head"].unitsPerEm
        pen = SVGPathPen(glyphs_of(family), ntos=lambda value: f"{value:.1f}".removesuffix(".0"))
        glyph.draw(TransformPen(pen, (scale, 0, 0, -scale, x, y)))
        outlines.append(pen.getCommands())
        x += glyph.width * scale
    return "".join(outlines)


def asian(family):
    return SERIF if family in SERIFS else SANS


def card(pair):
    heading, body = ((family, asian(family)) for family in (pair.heading, pair.body))
    paths = (line(20, 62, "Heading 标题", 38, heading), line(20, 98, "Text that is easy to read", 18, body),
             line(20, 124, "让每一页都清晰易读", 16, body))
    width, height = CARD
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">'
            + "".join(f'<path d="{path}"/>' for path in paths) + "</svg>").encode()


def make(store):
    fetched = {font.family: font.id for font in FETCHED_FONTS}
    groups = []
    for number, pair in enumerate(PAIRS, FIRST_ID):
        faces = (asian(pair.heading), asian(pair.body), pair.heading, pair.body)
        fonts = [{"id": fetched.get(face, 0), "name": face, "font_type": FETCHED if face in fetched else INSTALLED,
                  "use_type": use} for use, face in enumerate(faces, 1)]
        groups.append({"id": number, "names": {"en": pair.name, "zh": pair.chinese_name}, "styles": pair.styles.split(),
                       "fonts": fonts, "card": store.write(card(pair), f"font-pair-{pair.name.lower()}", "svg")})
    families = sorted({family for pair in PAIRS for family in (pair.heading, pair.body)} | set(TWINS.values()))
    widths = {family: width_of(family) for family in families}
    widths.update({name: widths[twin] for name, twin in TWINS.items()})
    store.write_as("fonts.json", json.dumps({"groups": groups, "widths": widths}, ensure_ascii=False).encode())
