"""What each look arranges in a way of its own: title, section and end, short contents, points with headings."""

from box import Box
from looks import LOOKS
from samples import photo
from store import canvases

COUNTS = range(2, 7)


def beside_picture(look, c, count):
    """The look's points on the left part of the slide, and a picture."""
    body = look.frame(c)
    c.begin_body()
    c.width *= 0.62
    look.points(c, count)
    c.begin(None)
    left, c.width = c.width - 24, c.screen_width
    points = c.body_box()
    photo(look, c, Box(left, points.y, body.right - left, points.h))


def make(store):
    for look, new in canvases(LOOKS):
        name = look.name.lower()
        for kind, draw in (("title", look.title), ("sectionTitle", look.section), ("endPage", look.end)):
            draw(slide := new())
            store.add(look, slide, kind, name, "cover", variant="")
        for count in COUNTS:
            slide = new()
            slide.graphic = None
            look.contents(slide, count)
            store.add(look, slide, "contents", name, "entries", count, variant="", letters=(0, 50))
            look.text(slide := new(), count)
            store.add(look, slide, "text", name, "headed", count, variant="", ordered=look.ordered, letters=(30, 160))
            if count <= 4:
                beside_picture(look, slide := new(), count)
                store.add(look, slide, "text", f"{name}-picture", "headed", count, variant="picture", takes="picture",
                          ordered=look.ordered, letters=(20, 90))
