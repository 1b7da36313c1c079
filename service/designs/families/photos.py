"""Text with one picture, and two to four pictures with a caption or point each.

A picture that may not be cropped fills only a part of its place, so nothing here is drawn to fit around one."""

from box import Box
from kit import BODY_BOTTOM, wide
from looks import LOOKS, PLAIN
from samples import photo
from store import canvases

FIRST_INDEX = 500


def left(look, c):
    body = look.frame(c)
    picture, text = body.split(body.w * 0.52, 36 if wide(c) else 26)
    photo(look, c, picture.at_most(picture.w / 1.15, 0.5))
    look.passage(c, text, 22, "list")


def right(look, c):
    body = look.frame(c)
    text, picture = body.at_most(body.w * 0.47, 0.5).split(body.w * 0.46, 14)
    look.card(c, text)
    look.passage(c, text.inset(26, 16, 20, 16), 22, "list")
    photo(look, c, picture)


def band(look, c):
    """A wide picture, with the text below it."""
    picture, text = look.frame(c).cut(250, 12)
    look.card(c, picture)
    photo(look, c, picture)
    look.passage(c, text, 20, "list")


def belt(look, c):
    """The text on full colour; the picture stands out above and below it."""
    body = look.frame(c)
    width = body.w * 0.46
    picture = Box(body.right - width - 28, body.y, width, body.h).at_most(width / 1.1, 0.5)
    panel = body.at_most(max(picture.h - 56, 300), 0.5)
    look.plate(c, panel, look.panel)
    look.passage(c, panel.inset(30, 16, width + 52, 16), 22, "list", ink=look.on_panel)
    photo(look, c, picture)


def edge(look, c):
    """The picture takes one half of the slide, up to its edges."""
    m, half = look.margin(c), c.width * 0.48
    photo(look, c, Box(half, 0, c.width - half, c.height), bleed=True)
    width = half - m - 30
    look.head(c, m, 36, width, 104, 32 if wide(c) else 26, ink=look.heading_ink, anchor="b")
    for i in range(3):
        look.mark(c, m + 6 + i * 20, 158, 11, i)
    look.passage(c, c.begin_body(Box(m, 184, width, BODY_BOTTOM - 184)), 22, "list", anchor="t")


def split(look, c):
    """The text on full colour, and beside it the picture as large as it can be."""
    text, picture = look.frame(c).split(c.width * 0.36, 24)
    look.plate(c, text, look.panel)
    look.passage(c, text.inset(26, 20, 24, 20), 22, "list", ink=look.on_panel)
    photo(look, c, picture)


def gallery(look, c, count):
    """Side by side, each above its caption."""
    body = look.frame(c)
    cells = body.columns(count, 18 if count < 4 else 12)
    height = min(cells[0].w / (1.45 if count == 2 else 1.1), 280)
    for i, cell in c.each([cell.at_most(height + 140) for cell in cells]):
        picture, card = cell.cut(height, 8)
        photo(look, c, picture, i + 1)
        look.card(c, card, i)
        look.point(c, i + 1, card.inset(14, 8), 20 if cell.w > 220 else 17, "caption", align="ctr", anchor="ctr")


def picture_rows(look, c, count):
    """Each picture beside its text."""
    body = look.frame(c)
    for i, cell in c.each(body.grid(4, 2, 24, 18) if count == 4 else body.rows(count, 14)):
        width = min(cell.h * 1.55, cell.w * 0.52)
        picture, text = cell.split(width, 16 if count == 4 else 28)
        photo(look, c, picture.at_most(width / 1.15, 0.5), i + 1)
        if count < 4 and i:
            look.line(c, text.x, cell.y - 7, text.right, cell.y - 7)
        look.point(c, i + 1, text, 22 if count < 4 else 18, "caption", anchor="ctr")


def make(store):
    for look, new in canvases([*LOOKS, PLAIN]):
        for draw, most in ((left, 600), (right, 450), (band, 250), (belt, 300), (edge, 450)):
            if not (look.own and draw is edge):
                draw(look, slide := new())
                store.add(look, slide, "text", f"picture-{draw.__name__}", "list", 1, takes="picture", letters=(0, most))
        for name, draw, letters in (("gallery", gallery, (0, 90)), ("picture-rows", picture_rows, (20, 220))):
            for count in range(2, 5):
                draw(look, slide := new(), count)
                store.add(look, slide, "text", name, "points", count, takes="picture", letters=letters)
        if look.own:
            split(look, slide := new())
            store.add(look, slide, "text", "split", "none", takes="figures", rearranges=True)
            right(look, slide := new())
            store.add(look, slide, "text", "beside", "none", takes="any", rearranges=True)
            right(look, slide := new())
            store.add(look, slide, "text", "joined", "none", takes="joined", rearranges=True)
            right(look, slide := new())
            store.add(look, slide, "text", "remarks", "none", takes="figures", rearranges=True)
            photo(look, slide := new(), look.frame(slide))
            store.add(look, slide, "text", "filled", "none", takes="picture", rearranges=True)
            right(look, slide := new())
            store.add(look, slide, "text", "parts", "none", takes="parts", rearranges=True)
            photo(look, slide := new(), look.frame(slide))
            store.add(look, slide, "text", "album", "none", takes="picture", rearranges=True)
