"""All of a slide's text in one place: a list of any length and depth, prose, or a single statement."""

from box import Box
from kit import wide
from looks import LOOKS, PLAIN
from store import canvases

FIRST_INDEX = 400


def card(look, c, role):
    body = look.frame(c)
    look.card(c, body)
    look.passage(c, body.inset(*((56, 24) if role == "prose" and wide(c) else (30, 16))), 24, role)


def open_text(look, c, role):
    """The most room: nothing but the text, and for a look's prose a bar beside it."""
    body = look.frame(c)
    if role == "list" or look.own:
        look.passage(c, body.inset(0, 4, 0, 0), 34 if look.own and role != "list" else 24, role,
                     anchor="ctr" if role == "statement" else "t")
        return
    room = body.inset(0, 16)
    c.shape(room.x, room.y, 5, room.h, look.ink(0))
    look.passage(c, room.inset(34, 0, 70 if wide(c) else 10, 0), 24, role, spacing=118)


def aside(look, c, role):
    look.passage(c, look.side(c), 30 if role == "statement" else 24, role)


def corners(look, c, role):
    """Held by two opposite corners."""
    box = look.frame(c).at_most(300).inset(30 if wide(c) else 8, 0)
    for x, y, towards in ((box.x, box.y, 1), (box.right, box.bottom, -1)):
        steps = ((0, 0), (64, 0), (64, 6), (6, 6), (6, 64), (0, 64))
        c.path([(x + towards * dx, y + towards * dy) for dx, dy in steps], look.ink(0), name="Corner")
    look.passage(c, box.inset(48, 26), 32, role, font="mj")


def centred(look, c, role):
    box = look.frame(c).at_most(330)
    for i in range(3):
        look.mark(c, box.cx + (i - 1) * 28, box.y + 24, 14, i)
    look.passage(c, box.inset(60 if wide(c) else 20, 52, None, 36), 34, role, font="mj", align="ctr", ink=look.heading_ink)
    c.rule(box.cx - 60, box.bottom - 16, box.cx + 60, box.bottom - 16, look.ink(0), 1.5)


def banner(look, c, role):
    box = look.frame(c).at_most(290)
    look.plate(c, box, look.panel)
    side = 0 if look.own else 120 if wide(c) else 84
    look.motif(c, Box(box.right - side - 36, box.cy - side / 2, side, side))
    look.passage(c, box.inset(44, 24, side + 60, 24), 32 if wide(c) else 28, role, font="mj", ink=look.on_panel)


TEXTS = (("card", card), ("open", open_text), ("aside", aside))
STATEMENTS = (("banner", banner), ("centred", centred), ("corners", corners), ("aside", aside))
OPEN = (("open", open_text),)  # in the deck's own look: a panel behind the same words is no gain


def make(store):
    for look, new in canvases([*LOOKS, PLAIN]):
        for role, arrangements, letters in (("list", TEXTS, (0, 2000)), ("prose", TEXTS, (120, 2000)),
                                            ("statement", STATEMENTS, (0, 200))):
            for name, draw in OPEN if look.own else arrangements:
                draw(look, slide := new(), role)
                store.add(look, slide, "text", name, role, 1, letters=letters)
