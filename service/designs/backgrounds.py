"""The seven layouts whose shapes clients lay behind a slide's content. Clients look for them from place 12 on, in this
order, and by the tags on their first shape. Large surfaces are tints, so that the slide's text can be read everywhere."""

from box import Box
from canvas import Canvas


def general(look, c, edge):
    """Lies under content that is not moved, and so keeps to the edge."""
    c.shape(0, c.height - edge / 2, c.width, edge / 2, look.ink(0))
    c.shape(0, c.height - edge / 2, c.width * 0.16, edge / 2, look.second)
    for i in range(3):
        look.mark(c, c.width - edge * 0.9, edge * (1.2 + i * 0.9), edge * 0.55, i)


def frame(look, c, edge):
    page = Box(0, 0, c.width, c.height)
    c.shape(*page, look.ink(0))
    c.shape(0, 0, c.width * 0.16, c.height * 0.3, look.second)
    look.plate(c, page.inset(edge * 0.7), "bg1")


def left_right(look, c, edge):
    c.shape(0, 0, c.width * 0.34, c.height, "bg2")
    c.shape(0, 0, edge / 2, c.height, look.ink(0))
    c.shape(0, 0, edge / 2, c.height * 0.22, look.second)


def top_bottom(look, c, edge):
    c.shape(0, 0, c.width, c.height * 0.21, "bg2")
    c.shape(0, 0, c.width, edge / 2, look.ink(0))
    c.shape(0, 0, c.width * 0.16, edge / 2, look.second)


def bottom_top(look, c, edge):
    c.shape(0, c.height * 0.7, c.width, c.height * 0.3, "bg2")
    c.shape(0, c.height - edge / 2, c.width, edge / 2, look.ink(0))
    c.shape(c.width * 0.84, c.height - edge / 2, c.width * 0.16, edge / 2, look.second)


def navigation(look, c, edge):
    c.shape(0, 0, c.width, edge * 1.2, look.ink(0))
    for i in range(3):
        look.mark(c, look.margin(c) + edge * (0.25 + i * 0.9), edge * 0.6, edge / 2, fill="bg1")


def belt(look, c, edge):
    top, height = c.height * 0.28, c.height * 0.5
    c.shape(0, top, c.width, height, "bg2")
    c.shape(0, top, edge / 2, height, look.ink(0))
    c.shape(c.width - edge / 2, top, edge / 2, height, look.second)


KINDS = {"general": general, "frame": frame, "leftRight": left_right, "topBottom": top_bottom, "bottomTop": bottom_top,
         "navigation": navigation, "belt": belt}


def backgrounds(look, width, height):
    layouts = {}
    for kind, draw in KINDS.items():
        layout = layouts[kind] = Canvas(width, height, "cust")
        draw(look, layout, height * 0.04)
        layout.items[0]["marks"].update({"OVO_VQ_SLIDE_BACKGROUND_TYPE": kind,
                                         "OVO_VQ_SLIDE_BK_DARK_LIGHT": 1 if look.dark else 2})
        look.title_bar(layout)
        look.footers(layout)
    return layouts
