"""Places for carousels on a slide: alone, or beside, above or below the text. The user's pictures lie on each other there
and take turns; the variant says how they come."""

from kit import wide
from looks import PLAIN
from pictures import crop_landscape, photos
from samples import SAMPLE_WIDTH
from store import canvases

FIRST_INDEX = 1700
STRIP = 96  # points of height for a text above or below
MARKS = {"OVO_VQ_UNIT_DIAGRAM_MODELTYPE": "flashPicture", "OVO_VQ_UNIT_FLASH_PICTURE_MODE": 1,
         "OVO_VQ_UNIT_FLASH_PICTURE_RATE": 2, "OVO_VQ_UNIT_FLASH_PICTURE_TIMES": 1}
ROUND = {"geometry": "roundRect", "adjust": {"adj": 4000}}
SNIPPED = {"geometry": "round2DiagRect", "adjust": {"adj1": 12000, "adj2": 0}}


def frame(c, box, form):
    c.picture(*box, photos(SAMPLE_WIDTH)[1], crop_landscape(box.w, box.h), unit=("\u03b6_h_d", "1_1_1", MARKS), fit="fill", **form)


def alone(look, c, form):
    frame(c, look.frame(c), form)


def left(look, c, form):
    body = look.frame(c)
    picture, text = body.split(body.w * 0.6, 30 if wide(c) else 22)
    frame(c, picture, form)
    look.passage(c, text, 22, "list")


def right(look, c, form):
    body = look.frame(c)
    text, picture = body.split(body.w * 0.37, 30 if wide(c) else 22)
    frame(c, picture, form)
    look.passage(c, text, 22, "list")


def above(look, c, form):
    """The pictures above the text."""
    body = look.frame(c)
    picture, text = body.cut(body.h - STRIP - 14, 14)
    frame(c, picture, form)
    look.passage(c, text, 20, "list", anchor="t")


def below(look, c, form):
    text, picture = look.frame(c).cut(STRIP, 14)
    frame(c, picture, form)
    look.passage(c, text, 20, "list")


SLIDES = ((alone, "fade", {}, "plain"), (alone, "wipe", ROUND, "round"), (alone, "fade", SNIPPED, "leaf"),
          (alone, "wipe", {}, "wipe"), (left, "fade", {}, "left"), (right, "wipe", ROUND, "right"), (above, "fade", ROUND, "above"),
          (below, "wipe", {}, "below"), (left, "wipe", SNIPPED, "left-leaf"), (right, "fade", {}, "right-plain"))


def make(store):
    for look, new in canvases([PLAIN]):
        for draw, effect, form, name in SLIDES:
            draw(look, slide := new(), form)
            slide.tags["OVO_VQ_UNIT_FLASH_PICTURE_TYPE"] = 0
            holds = "none" if draw is alone else "list"
            store.add(look, slide, "carousel", f"carousel-{name}", holds, 0 if draw is alone else 1, variant=effect,
                      takes="picture", letters=(0, 450))
