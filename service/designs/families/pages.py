"""For pages without any art, in the user's own look: a picture as high as the page, and the title beside it."""

from box import Box
from kit import wide
from looks import PLAIN
from samples import figure, photo
from store import canvases

FIRST_INDEX = 1100


def beside(look, c, share, holds):
    """The title stands in the middle, or above the slide's text."""
    page, m = c.begin_body(Box(0, 0, c.width, c.height)), look.margin(c)
    column, picture = page.split(c.width * (1 - share))
    column = column.inset(m, 54, 34, 54)
    photo(look, c, picture, bleed=True)
    if holds == "none":
        title, _ = column.cut(column.h * 0.62)
        look.head(c, *title, 40 if wide(c) else 32, anchor="b")
        c.shape(column.x, title.bottom + 16, 72, 5, look.ink(0))
        return
    title, text = column.cut(96, 34)
    look.head(c, *title, 34 if wide(c) else 28, anchor="b")
    c.shape(column.x, title.bottom + 12, 72, 5, look.ink(0))
    look.passage(c, text, 24, holds, anchor="t")


def above(look, c):
    """For a wide picture: the title on a panel below it."""
    picture, panel = c.begin_body(Box(0, 0, c.width, c.height)).cut(c.height * 0.78)
    photo(look, c, picture, bleed=True)
    c.shape(*panel, look.panel, name="Panel")
    m = look.margin(c)
    look.head(c, *panel.inset(m, 12), 36 if wide(c) else 30, ink=look.on_panel)


def aside(look, c):
    """For a picture that is no photo: it stays whole beside a panel with the title."""
    panel, room = c.begin_body(Box(0, 0, c.width, c.height)).split(c.width * 0.3)
    c.shape(*panel, look.panel, name="Panel")
    look.head(c, *panel.inset(look.margin(c) * 0.6, 60, 20, 60), 32 if wide(c) else 26, ink=look.on_panel, anchor="t")
    figure(c, room.inset(30, 24))


def make(store):
    for look, new in canvases([PLAIN]):
        aside(look, slide := new())
        store.add(look, slide, "text", "page-aside", "none", takes="picture")
        above(look, slide := new())
        store.add(look, slide, "text", "page-above", "none", takes="picture")
        for name, share, holds in (("page", 0.5, "none"), ("page-wide", 0.64, "none"), ("page-text", 0.44, "list")):
            beside(look, slide := new(), share, holds)
            store.add(look, slide, "text", name, holds, int(holds == "list"), takes="picture", letters=(0, 450))
