"""Designs for groups of pictures, which take a part of the slide."""

from look import Look
from looks import LOOKS
from pictures import crop_landscape, photos
from store import canvases

IN_GALLERY = True
FIRST_NUMBER = 20260102


class Groups(Look):
    def carousel(self, c, photos):
        """The middle picture in front, its neighbours smaller at the sides."""
        w, h = c.width, c.height
        marks = {"OVO_VQ_UNIT_DIAGRAM_MODELTYPE": "flashPicture", "OVO_VQ_UNIT_FLASH_PICTURE_MODE": 1,
                 "OVO_VQ_UNIT_FLASH_PICTURE_RATE": 2, "OVO_VQ_UNIT_FLASH_PICTURE_TIMES": 1}
        for number, centre, width in ((2, 0.22, 0.34), (3, 0.78, 0.34), (1, 0.5, 0.48)):
            width *= w
            c.picture(w * centre - width / 2, h / 2 - width * 0.375, width, width * 0.75, photos[number % len(photos)],
                      geometry="roundRect", adjust={"adj": 5000}, unit=("d", str(number), marks))

    def collage(self, c, photos):
        """One large picture and three small ones."""
        m, w, h = self.margin(c), c.width, c.height
        gap, top, height = 8, 70, h - 140
        large = (w - 2 * m) * 0.62
        small = (height - 2 * gap) / 3
        boxes = [(m, top, large, height)] + [(m + large + gap, top + i * (small + gap), w - 2 * m - large - gap, small)
                                             for i in range(3)]
        for number, (x, y, bw, bh) in enumerate(boxes, 1):
            c.picture(x, y, bw, bh, photos[number % len(photos)], crop_landscape(bw, bh), unit=("d", str(number)))


def make(store):
    for look, new in canvases(LOOKS[:1]):
        for number, kind in enumerate(("carousel", "collage"), FIRST_NUMBER):
            slide = new()
            getattr(Groups(), kind)(slide, photos())
            if kind == "carousel":
                slide.tags["OVO_VQ_UNIT_FLASH_PICTURE_TYPE"] = 0
            store.add(look, slide, kind, kind, "none", template=("mixed", number, 1), variant="", takes="picture")
