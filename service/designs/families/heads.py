"""In the deck's own look: cards side by side, each below a band in full colour that says what it is about."""

from kit import wide
from looks import PLAIN
from store import canvases

FIRST_INDEX = 750


def heads(look, c, count):
    band = 62 if count < 4 else 50
    for i, cell in c.each(look.frame(c).grid(count, count if count < 4 else 2, 18)):
        head, card = cell.cut(band)
        pad = 20 if cell.w > 240 else 14
        c.shape(*card, look.tint, name="Card")
        c.shape(*head, look.ink(i), name="Head")
        look.heading(c, i + 1, *head.inset(pad, 4), 26, ink="bg1", anchor="ctr", font=look.heading_font, spacing=95)
        look.detail(c, i + 1, *card.inset(pad, 14 if count < 4 else 10, pad - 4, 10), 24 if wide(c) else 22, spacing=104)


def make(store):
    for look, new in canvases([PLAIN]):
        for count in range(2, 5):
            heads(look, slide := new(), count)
            store.add(look, slide, "text", "heads", "headed", count, letters=(0, 400))
        look.card(slide := new(), look.frame(slide))
        store.add(look, slide, "text", "listing", "none", takes="words", rearranges=True)
