"""Places for collages: alone, or beside, above or below the text. The service divides each among the user's pictures."""

from kit import wide
from looks import PLAIN
from samples import photo
from store import canvases

FIRST_INDEX = 1500
STRIP = 96  # points of height for a text above or below


def alone(look, c):
    photo(look, c, look.frame(c))


def left(look, c):
    body = look.frame(c)
    picture, text = body.split(body.w * 0.6, 30 if wide(c) else 22)
    photo(look, c, picture)
    look.passage(c, text, 22, "list")


def right(look, c):
    body = look.frame(c)
    text, picture = body.split(body.w * 0.37, 30 if wide(c) else 22)
    photo(look, c, picture)
    look.passage(c, text, 22, "list")


def above(look, c):
    """The pictures above the text."""
    body = look.frame(c)
    picture, text = body.cut(body.h - STRIP - 14, 14)
    photo(look, c, picture)
    look.passage(c, text, 20, "list", anchor="t")


def below(look, c):
    text, picture = look.frame(c).cut(STRIP, 14)
    photo(look, c, picture)
    look.passage(c, text, 20, "list")


def make(store):
    for look, new in canvases([PLAIN]):
        for draw in (alone, left, right, above, below):
            draw(look, slide := new())
            name = "collage" if draw is alone else f"collage-{draw.__name__}"
            store.add(look, slide, "collage", name, "none" if draw is alone else "list", 0 if draw is alone else 1,
                      takes="picture", letters=(0, 450))
