"""The places for the user's pictures and objects, each with a sample in it."""

from pictures import columns, crop_landscape, photos

SAMPLE_WIDTH = 400  # pixels; each of some hundred files holds its own copy


def photo(look, c, box, number=1, bleed=False):
    data = photos(SAMPLE_WIDTH)[(look.number + number) % 3]
    form = {"bleed": True} if bleed else look.outline(box)
    c.picture(*box, data, crop_landscape(box.w, box.h, 55 if box.w < box.h else 50), unit=("d", str(number)), fit="fill", **form)


def figure(c, box):
    """For a table, a chart, a drawing or a picture that must stay whole."""
    c.picture(*box, columns(), unit=("d", "1"), fit="contain")
