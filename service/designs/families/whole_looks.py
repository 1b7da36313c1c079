"""Each look by itself, in both shapes, for decks that take it as a whole. Its cover stands for it on pages."""

import copy

from canvas import Canvas
from looks import LOOKS, PLAIN
from store import canvases

FIRST_INDEX = 980
IN_GALLERY = True
COVER = "cover with art"  # clients know it by this name


def with_cover(look):
    """The art of a cover lies on its slide, which decks don't take over. Here it has a layout as well."""
    def layouts(width, height):
        cover = Canvas(width, height, "title")
        look.title(cover)
        look.footers(cover)
        return {**look.layouts(width, height), COVER: cover}

    whole = copy.copy(look)
    whole.layouts = layouts
    return whole


def make(store):
    for look, new in canvases([PLAIN, *map(with_cover, LOOKS)]):
        look.title(slide := new())
        store.add(look, slide, "design", "whole", "cover")
