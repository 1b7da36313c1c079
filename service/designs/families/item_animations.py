"""Slides whose animations clients carry over to a diagram part by part: each animates one item, whose parts stand for all
parts of their kind. Clients give every item a click of its own, and find the parts by letter and subtype."""

import json

from families.animations import DIM, FADE, ZOOM, write_animation
from looks import LOOKS
from store import SCREENS

FIRST_NUMBER = 20260351

# The parts that the items of our designs have, and those that clients find among plain shapes: letter, subtype.
WORDS = ("a", ""), ("f", "")
GROUND, NUMBER, MARK, FOUND_NUMBER = ("i", "b"), ("i", "e"), ("i", "c"), ("i", "d")
SHAPES = ("i", ""), GROUND, NUMBER, MARK, FOUND_NUMBER, ("x", ""), ("d", "")
INK, SECONDS = "accent1", 0.4

# -- effects ---------------------------------------------------------------------------------------------------------

FILL = ("emph", 1, 2), lambda b: b.color("fillcolor", INK, SECONDS).set("fill.type", "solid").set("fill.on", "true")
LINE = ("emph", 7, 2), lambda b: b.color("stroke.color", INK, SECONDS).set("stroke.on", "true")
LETTERS = ("emph", 3, 2), lambda b: b.color("style.color", INK, SECONDS)
BOTH = ("emph", 19, 0), lambda b: (b.color("style.color", INK, SECONDS).color("fillcolor", INK, SECONDS)
                                   .set("fill.type", "solid").set("fill.on", "true"))
DIMMED = ("emph", 9, 0), lambda b: b.opacity(DIM)
CLEAR = ("emph", 9, 0), lambda b: b.opacity(1)


def lit(*parts):
    """Each part takes the colour, and gives it back: clients know the part's own one."""
    return [(part, [effect, effect], 0) for part, effect in parts]


def of_all(*effects, words_later=0.0):
    return [(part, effects, 0) for part in SHAPES] + [(part, effects, words_later) for part in WORDS]


# -- the list --------------------------------------------------------------------------------------------------------
# Class, name, Chinese name, how its tile moves, the effects of the parts; clients know those with an id by it. `needs`:
# what the items must have.

ANIMATIONS = (
    (10, "Light up words", "点亮文字", "lines-light", lit((NUMBER, BOTH), (FOUND_NUMBER, BOTH), *((part, LETTERS) for part in WORDS)),
     3110630, ""),
    (10, "Light up cards and numbers", "点亮卡片与编号", "light", lit((GROUND, FILL), (NUMBER, BOTH)), 3110632, "any"),
    (10, "Outline in turn", "依次描边", "outline", lit((GROUND, LINE), (MARK, FILL), (NUMBER, BOTH)), 3110626, "ground"),
    (11, "Spotlight in turn", "依次聚光", "dim", of_all(DIMMED, CLEAR, DIMMED), None, ""),
    (12, "Fade in, words last", "淡入，文字稍后", "fade", of_all(FADE, words_later=0.25), None, ""),
    (12, "Zoom in, words last", "缩放，文字稍后", "zoom", of_all(ZOOM, words_later=0.25), None, ""))
CODES = {10: "2_6_3", 11: "2_6_3_4", 12: "2_6_2"}


def one_item(parts):
    def draw(c):
        for place, ((letter, subtype), effects, delay) in enumerate(parts):
            x, y = 40 + 220 * (place % 4), 60 + 150 * (place // 4)
            if letter in "af":
                c.words(x, y, 200, 60, "Words", 24)
            else:
                c.shape(x, y, 200, 100, INK, name="Sample")
            shape = c.mark(f"l_h_{letter}", "1_1_1", **({"SUBTYPE": subtype} if subtype else {}))
            for effect in effects:
                c.play(shape, effect, delay=delay)
    return draw


def make(store):
    master = store.master(LOOKS[0], SCREENS["16:9"])
    catalogue = []
    for number, (kind, name, chinese, motion, parts, fixed_id, needs) in enumerate(ANIMATIONS, FIRST_NUMBER):
        known = {"id": fixed_id} if fixed_id else {}
        file = write_animation(store, master, number, name, CODES[kind], one_item(parts), **known)
        catalogue.append({"file": file, "class": kind, "names": {"en": name, "zh": chinese}, "motion": motion, "needs": needs})
    store.write_as("item-animations.json", json.dumps(catalogue).encode())
