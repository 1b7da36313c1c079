"""Places for one video, alone or with the text of its slide. It is never cut, so what it lies on shows at its sides."""

from box import Box
from kit import wide
from looks import PLAIN
from samples import photo
from store import canvases

FIRST_INDEX = 1600
DARK = "accent1 -70"  # in any theme
STRIP = 100  # points of height for a text above or below
STAND = 26


def film(look, c, box):
    photo(look, c, box)
    c.items[-1].update(facts={"fit": "contain"}, geometry='<a:prstGeom prst="rect"><a:avLst/></a:prstGeom>')


def band(look, c, has_text):
    """On a dark band, with the text below it."""
    body = look.frame(c)
    room = body.cut(body.h - STRIP - 14)[0] if has_text else body
    c.shape(*room, DARK, name="Band")
    film(look, c, room.inset(20, 14))
    if has_text:
        look.passage(c, body.inset(0, body.h - STRIP, 0, 0), 20, "list", anchor="t")


def screen(look, c, has_text):
    """In a drawn screen on its stand."""
    body = look.frame(c)
    room, text = body.split(body.w * 0.62, 30 if wide(c) else 20) if has_text else (body.inset(body.w * 0.08, 0), None)
    height = min(room.h - STAND, room.w * 0.62)
    top = room.y + (room.h - STAND - height) / 2
    case = Box(room.x, top, room.w, height)
    c.shape(room.cx - 26, case.bottom - 2, 52, STAND - 6, DARK, name="Stand")
    c.shape(room.cx - 70, case.bottom + STAND - 8, 140, 8, DARK, geometry="roundRect", adjust={"adj": 50000}, name="Stand")
    c.shape(*case, DARK, geometry="roundRect", adjust={"adj": look.corner(case, 12)}, name="Screen")
    film(look, c, case.inset(12))
    if has_text:
        look.passage(c, text, 22, "list")


def beside(look, c, has_text):
    """Beside its points, behind a line; alone within a frame."""
    body = look.frame(c)
    if not has_text:
        look.plate(c, body, None, "Frame", line=look.hairline)
        c.shape(body.cx - 40, body.y, 80, 4, look.ink(0))
        film(look, c, body.inset(20, 18, 20, 14))
        return
    text, room = body.split(body.w * 0.36, 36)
    look.passage(c, text, 22, "list")
    c.shape(text.right + 16, body.y + body.h * 0.12, 4, body.h * 0.76, look.ink(0))
    film(look, c, room)


def across(look, c, has_text):
    """In the full width, as high as there is room."""
    body = look.frame(c)
    if not has_text:
        return film(look, c, body)
    text, room = body.cut(STRIP - 16, 12)
    look.passage(c, text, 20, "list", anchor="b")
    film(look, c, room)


def make(store):
    for look, new in canvases([PLAIN]):
        for draw in (band, screen, beside, across):
            for has_text in (False, True):
                draw(look, slide := new(), has_text)
                store.add(look, slide, "video", f"video-{draw.__name__}", "list" if has_text else "none", int(has_text),
                          takes="video", letters=(0, 450))
