"""For themes that are made of a user's deck: the bare one that the service fills, and a deck to try it on."""

import re

from canvas import Canvas
from looks import PLAIN
from package import Master
from pictures import logo
from themes import FIRST_NUMBER
from themes.dresses import Bare
from themes.theme import KINDS, SIZE, Theme

HOUSE_COLORS = {"accent1": "0B5D5B", "accent2": "E4A11B", "tx1": "2B2F33", "bg1": "FFFFFF"}
HOUSE_FONTS = {"+mj-lt": "Caladea", "+mn-lt": "Liberation Sans"}
HOUSE_SLIDES = (("Northwind Orchards", "The year in review"),
                ("A good harvest", "Apples rose by a fifth\nPears held their ground\nThe new press ran all autumn"),
                ("Our customers", "Forty shops take our juice\nSchools order every week\nThe market stall sold out twice"),
                ("What went wrong", "Late frost cost the cherries\nBottles were scarce in spring"),
                ("Next year", "Plant the north slope\nOpen the farm shop\nHire two more hands"),
                ("Thank you", "Come and visit us in May"))


class ByHand(Canvas):
    """Its colours and fonts are written out, as by somebody who has never heard of themes."""

    def shapes_xml(self, package, part):
        xml = re.sub(r'<a:schemeClr val="(\w+)"></a:schemeClr>', lambda found: f'<a:srgbClr val="{HOUSE_COLORS[found[1]]}"/>',
                     super().shapes_xml(package, part))
        return re.sub(r"\+m[jn]-lt", lambda found: HOUSE_FONTS[found[0]], xml)


def house_style():
    master, mark = Master(PLAIN, SIZE, {"Blank": Canvas(*SIZE, "blank")}, {}), logo()
    slides = []
    for number, (title, text) in enumerate(HOUSE_SLIDES):
        c = ByHand(*SIZE)
        c.layout = master.layouts["Blank"]
        c.shape(0, 510, 960, 30, "accent1", name="Band")
        c.shape(0, 505, 960, 5, "accent2", name="Stripe")
        c.picture(872, 24, 64, 64, mark, name="Logo")
        if number in (0, len(HOUSE_SLIDES) - 1):
            c.text(80, 150, 800, 110, title, 52, "accent1", "mj", True, align="ctr", anchor="b")
            c.text(80, 280, 800, 50, text, 24, align="ctr")
        else:
            c.text(64, 30, 780, 64, title, 34, "accent1", "mj", True, anchor="ctr")
            c.text(64, 130, 832, 340, text, 24, spacing=150)
        slides.append(c)
    return master.deck(slides, "House style")


def make(store):
    bare = Theme(PLAIN, Bare, "white", "", "", "Bare")
    bare.number = FIRST_NUMBER - 1
    master = bare.master()
    store.write_as("bare-theme.pptx", master.deck([bare.slide(master, kind) for kind in KINDS], bare.name))
    store.write_as("house-style.pptx", house_style())
