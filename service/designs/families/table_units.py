"""Empty tables in a good dress, for inserting. Only their thumbnails have words in them."""

import json
from typing import NamedTuple
from xml.sax.saxutils import escape

from canvas import Canvas, Cell, color, paint
from families.tables import banded, grid, lines
from looks import PLAIN
from package import EMU, md5
from store import SCREENS

IN_GALLERY = True
COLUMNS = 5
BODY_ROWS = 5
THIN, STRONG = ("tx1 @20", 0.75), ("accent1", 2)
SAMPLE = ["Spring", "128", "64", "75", "31"], ["Summer", "245", "90", "112", "58"], ["Autumn", "163", "71", "98", "44"], \
    ["Winter", "52", "18", "27", "9"]
TOTAL, OTHER = ["Total", "588", "243", "312", "142"], ["Holidays", "86", "35", "40", "22"]


def clear(look, row, first, last):
    """Nothing but a line below the head."""
    return Cell(bold=True, below=STRONG) if row == 0 else Cell(below=("accent1 @45", 0.75) if last else None)


STYLES = {"banded": (banded, "Banded", "隔行底纹"), "ruled": (lines, "Ruled", "横线"), "open": (clear, "Open", "简洁"),
          "boxed": (grid, "Boxed", "网格")}
EXTRAS = {"": ("", ""), "title": (", with a title row", "，含标题行"), "levels": (", with a head of two levels", "，双层表头"),
          "column": (", with a strong first column", "，突出首列"), "total": (", with a total row", "，含合计行")}
UNITS = [("banded", ""), ("ruled", "total"), ("open", "column"), ("boxed", "levels"),
         ("banded", "title"), ("ruled", "levels"), ("open", "title"), ("boxed", ""),
         ("banded", "total"), ("ruled", "column"), ("open", "total"), ("boxed", "title")]


class Part(NamedTuple):
    """A cell with its share of the grid; a hidden one lies below another."""
    look: Cell
    text: str = ""
    across: int = 1
    down: int = 1
    hidden: str = ""
    size: float = 1


def head_rows(style, extra):
    head = style(PLAIN, 0, False, False)
    names = ["Season", "Visitors", "Members", "Meals", "Talks"]
    if extra == "levels":
        upper = head._replace(below=("bg1 @60" if head.fill == "accent1" else "tx1 @20", 0.75))
        return [[Part(head, "Season", down=2), Part(upper, "Guests", 2), Part(upper, hidden="h"), Part(upper, "Events", 2),
                 Part(upper, hidden="h")], [Part(head, hidden="v"), *(Part(head, name) for name in names[1:])]]
    row = [Part(head, name) for name in names]
    if extra != "title":
        return [row]
    title = Part(Cell(bold=True), "The garden's year", COLUMNS, size=1.3)
    return [[title, *[Part(Cell(), hidden="h")] * (COLUMNS - 1)], row]


def body_rows(style, extra):
    for number, words in enumerate([*SAMPLE, TOTAL if extra == "total" else OTHER], 1):
        last = number == BODY_ROWS
        cells = [style(PLAIN, number, first, last) for first in [True] + [False] * (COLUMNS - 1)]
        if extra == "column":
            cells[0] = Cell("bg1", "accent1", True, below=("bg1 @40", 0.75))
        if extra == "total" and last:
            cells = [cell._replace(bold=True, above=("accent1", 1.5)) for cell in cells]
        yield [Part(look, text) for look, text in zip(cells, words)]


def cell_xml(part, is_first, size, has_words):
    ink, fill, bold, *edges = part.look
    sides = "".join(f'<a:{side} w="{round(line[1] * EMU)}">{paint(line[0])}</a:{side}>' if line
                    else f"<a:{side}><a:noFill/></a:{side}>"
                    for side, line in zip(("lnL", "lnR", "lnT", "lnB"), (edges[0], *edges)))
    look = (f'lang="en-US" sz="{round(size * part.size) * 100}" b="{int(bold)}"><a:solidFill>{color(ink)}</a:solidFill>'
            '<a:latin typeface="+mn-lt"/><a:ea typeface="+mn-ea"/>')
    words = f"<a:r><a:rPr {look}</a:rPr><a:t>{escape(part.text)}</a:t></a:r>" if has_words and part.text else ""
    spans = (f' rowSpan="{part.down}"' * (part.down > 1) + f' gridSpan="{part.across}"' * (part.across > 1)
             + {"h": ' hMerge="1"', "v": ' vMerge="1"', "": ""}[part.hidden])
    align = "l" if is_first else "ctr"
    return (f'<a:tc{spans}><a:txBody><a:bodyPr/><a:lstStyle/><a:p><a:pPr algn="{align}"/>{words}<a:endParaRPr {look}</a:endParaRPr>'
            f'</a:p></a:txBody><a:tcPr marL="114300" marR="114300" anchor="ctr">{sides}{paint(fill)}</a:tcPr></a:tc>')


def slide_with(master, size, unit, has_words):
    name, extra = unit
    rows = [*head_rows(STYLES[name][0], extra), *body_rows(STYLES[name][0], extra)]
    slide = Canvas(*size)
    slide.layout = master.layouts["bare text"]
    margin, letters = (80, 18) if size[0] > 800 else (48, 16)
    height = 40
    if has_words:  # a thumbnail shows little else
        margin, letters, height = 30, letters + 8, (size[1] - 60) // len(rows)
    width = size[0] - 2 * margin
    first = width * 0.28
    widths = [first] + [(width - first) / (COLUMNS - 1)] * (COLUMNS - 1)
    columns = "".join(f'<a:gridCol w="{round(column * EMU)}"/>' for column in widths)
    cells = "".join(f'<a:tr h="{height * EMU}">'
                    f'{"".join(cell_xml(part, i == 0, letters, has_words) for i, part in enumerate(row))}</a:tr>' for row in rows)
    top = (size[1] - height * len(rows)) / 2 if has_words else 140
    slide._add("Table", ("i", "1"), (margin, top, width, height * len(rows)), 0, "", "", None, None, 1, False,
               table=f'<a:tbl><a:tblPr firstRow="1"/><a:tblGrid>{columns}</a:tblGrid>{cells}</a:tbl>')
    return slide


def make(store):
    catalogue = []
    for screen, size in SCREENS.items():
        master = store.master(PLAIN, size)
        for unit in UNITS:
            data = master.deck([slide_with(master, size, unit, False)], "Table")
            file = store.write(data, "-".join(filter(None, ("table-unit", *unit, screen.replace(":", "x")))), "pptx")
            store.sheets.setdefault(master, []).append((slide_with(master, size, unit, True), file.replace(".pptx", ".png")))
            (_, english, chinese), (more, chinese_more) = STYLES[unit[0]], EXTRAS[unit[1]]
            catalogue.append({"id": "-".join(filter(None, unit)), "screen": screen, "names": {"en": english + more, "zh": chinese + chinese_more},
                              "file": file, "thumbnail": file.replace(".pptx", ".jpg"), "md5": md5(data)})
    store.write_as("table-units.json", json.dumps(catalogue, ensure_ascii=False).encode())
