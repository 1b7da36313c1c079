"""Title, section and end: with a picture in our looks, and with words alone on the ground of the user's own deck."""

from box import Box
from kit import wide
from look import TITLE
from looks import LOOKS, PLAIN
from samples import photo
from store import canvases

FIRST_INDEX = 700


def words(look, c, kind, box, ink):
    """Title, subtitle and byline, one below the other."""
    title, rest = box.cut(box.h - 138, 30)
    size = 44 if box.w > 360 else 36 if box.w > 280 else 30
    look.head(c, *title, size, "Thank you" if kind == "endPage" else TITLE, ink=ink, anchor="b")
    c.shape(box.x, title.bottom + 13, 56, 4, "accent1" if look.second == "tx1" else look.second)
    (look.note if kind == "sectionTitle" else look.sub)(c, *rest.cut(50)[0], 20 if wide(c) else 18, ink=ink)


def right(look, c, kind):
    """The picture takes one half, up to the edges."""
    m, half = look.margin(c) * 0.85, c.width * 0.48
    c.shape(0, 0, c.width, c.height, look.panel, name="Ground")
    look.motif(c, Box(m, 44, 56, 56))
    photo(look, c, Box(half, 0, c.width - half, c.height), bleed=True)
    words(look, c, kind, Box(m, 116, half - m - 28, 340), look.on_panel)


def left(look, c, kind):
    """The picture lies across the edge of a coloured panel."""
    m, width = look.margin(c) * 0.85, c.width * 0.46
    c.shape(0, 0, c.width * 0.3, c.height, look.panel, name="Panel")
    photo(look, c, Box(m, 0, width, c.height).at_most(width / 1.25, 0.5))
    x = m + width + (44 if wide(c) else 30)
    words(look, c, kind, Box(x, 100, c.width - x - 36, 340), look.heading_ink)


def band(look, c, kind):
    """A coloured band through the slide, on which the picture stands."""
    m, width = look.margin(c), c.width * 0.42
    c.shape(0, 0, c.width, c.height, "bg1" if look.dark else "bg2", name="Ground")
    c.shape(0, 120, c.width, 330, look.panel, name="Band")
    picture = Box(c.width - m * 0.75 - width, 70, width, width / 1.2)
    photo(look, c, picture)
    for i in range(3):
        look.mark(c, m + 8 + i * 26, 84, 15, i)
    words(look, c, kind, Box(m, 136, picture.x - m - 30, 304), look.on_panel)


def room(look, c):
    m = look.margin(c)
    return c.begin_body(Box(m, 90, c.width - 2 * m, 360))


def stacked(look, c, kind):
    """The number large above the title, everything from one edge."""
    body = room(look, c)
    if kind == "sectionTitle":
        look.section_number(c, body.x, body.y, 200, 96, 80, ink="accent1", align="l", anchor="b")
    look.head(c, body.x, body.y + 104, body.w, 130, 50, "Thank you" if kind == "endPage" else TITLE, anchor="b")
    c.shape(body.x, body.y + 248, 72, 5, "accent1")
    look.note(c, body.x, body.y + 266, body.w, 36, 22)


def beside(look, c, kind):
    """The words along a bar in the accent, the number before it."""
    body = room(look, c)
    left = body.x
    if kind == "sectionTitle":
        look.section_number(c, left, body.y + 90, 150, 130, 96, ink="accent1", align="r")
        left += 172
    c.shape(left, body.y + 70, 6, 220, "accent1")
    look.head(c, left + 32, body.y + 70, body.right - left - 32, 130, 48, "Thank you" if kind == "endPage" else TITLE, anchor="b")
    look.note(c, left + 32, body.y + 212, body.right - left - 32, 36, 22)


def make(store):
    for look, new in canvases([PLAIN]):
        for kind in ("title", "sectionTitle", "endPage"):
            for draw in (stacked, beside):
                draw(look, slide := new(), kind)
                store.add(look, slide, kind, f"cover-{draw.__name__}", "cover")
            look.title(slide := new())
            store.add(look, slide, kind, "whole", "cover")
    for look, new in canvases(LOOKS):
        for kind in ("title", "sectionTitle", "endPage"):
            for draw in (right, left, band):
                draw(look, slide := new(), kind)
                store.add(look, slide, kind, f"cover-{draw.__name__}", "cover", takes="picture")
