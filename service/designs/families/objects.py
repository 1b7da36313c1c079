"""A table, a chart or a figure, alone or with up to four points. One point stands for a list of any length."""

from looks import LOOKS, PLAIN
from samples import figure
from store import canvases

FIRST_INDEX = 600
STRIP = 88  # points of height for the texts above or below an object


def whole(look, c):
    figure(c, look.frame(c))


def framed(look, c):
    body = look.frame(c)
    look.plate(c, body, None, "Frame", line=look.hairline)
    c.shape(body.cx - 40, body.y, 80, 4, look.ink(0))
    figure(c, body.inset(22, 20, 22, 16))


def carded(look, c):
    body = look.frame(c)
    look.card(c, body)
    figure(c, body.inset(22, 16))


def aside(look, c):
    figure(c, look.side(c))


def below(look, c, count):
    strip, room = look.frame(c).cut(STRIP, 14)
    if count == 1:
        look.passage(c, strip, 20, "list", spacing=100)
    else:
        for i, cell in c.each(strip.columns(count, 20)):
            c.shape(cell.x, cell.y + 6, 4, cell.h - 12, look.ink(i))
            look.point(c, i + 1, cell.inset(16, 0, 0, 0), 20 if count < 4 else 18, anchor="ctr", spacing=100)
    figure(c, room)


def above(look, c, count):
    body = look.frame(c)
    room, strip = body.cut(body.h - STRIP - 18, 14)
    figure(c, room)
    if count == 1:
        look.card(c, strip)
        look.passage(c, strip.inset(22, 6), 20, "list", spacing=100)
        return
    for i, cell in c.each(strip.columns(count, 12)):
        look.card(c, cell, i)
        look.point(c, i + 1, cell.inset(16, 6, 12, 6), 19 if count < 4 else 17, anchor="ctr", spacing=100)


def beside(look, c, count):
    """The object on two thirds, with cards at its right."""
    body = look.frame(c)
    room, column = body.split(body.w * 0.65, 22)
    figure(c, room)
    if count == 1:
        look.card(c, column)
        look.passage(c, column.inset(20, 14, 14, 14), 20, "list", spacing=104)
        return
    for i, cell in c.each(column.rows(count, 12)):
        look.card(c, cell, i)
        look.point(c, i + 1, cell.inset(20, 8, 14, 8), 20 if count < 4 else 18, anchor="ctr")


def right(look, c, count):
    """The texts first, on lines; a list gets more room than points do."""
    body = look.frame(c)
    column, room = body.split(body.w * (0.42 if count == 1 else 0.32), 28)
    if count == 1:
        look.passage(c, column, 22, "list", spacing=104)
        look.line(c, column.right + 14, body.y + 8, column.right + 14, body.bottom - 8)
    else:
        for i, cell in c.each(column.at_most(count * 130, 0.5).rows(count)):
            if i:
                look.line(c, cell.x, cell.y, cell.right, cell.y)
            look.mark(c, cell.x + 8, cell.cy, 12, i)
            look.point(c, i + 1, cell.inset(28, 6, 0, 6), 20 if count < 4 else 18, anchor="ctr")
    figure(c, room)


def make(store):
    for look, new in canvases([*LOOKS, PLAIN]):
        for draw in (whole, framed, carded) if look.own else (whole, framed, carded, aside):
            draw(look, slide := new())
            store.add(look, slide, "text", draw.__name__, "none", takes="any")
        for name, draw, most in (("below", below, 100), ("above", above, 100), ("aside", beside, 150), ("right", right, 150)):
            for count in range(1, 5):
                draw(look, slide := new(), count)
                store.add(look, slide, "text", f"object-{name}", "points" if count > 1 else "list", count, takes="any",
                          letters=(0, most if count > 1 else 3 * most))
