"""Designs for groups of pictures, which take a part of the slide."""

from look import Look
from looks import LOOKS
from pictures import photos
from store import canvases

IN_GALLERY = True
NUMBER = 20260102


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


def make(store):
    for look, new in canvases(LOOKS[:1]):
        Groups().carousel(slide := new(), photos())
        slide.tags["OVO_VQ_UNIT_FLASH_PICTURE_TYPE"] = 0
        store.add(look, slide, "carousel", "carousel", "none", template=("mixed", NUMBER, 1), variant="", takes="picture")
