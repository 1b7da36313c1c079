"""Each look by itself, in both shapes, for decks that take it as a whole. Its cover stands for it on pages."""

from looks import LOOKS, PLAIN
from store import canvases

FIRST_INDEX = 980
IN_GALLERY = True


def make(store):
    for look, new in canvases([PLAIN, *LOOKS]):
        look.title(slide := new())
        store.add(look, slide, "design", "whole", "cover")
