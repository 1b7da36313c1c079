"""What every design must keep to. There are too many to look at each, so one that breaks a rule fails the build."""

from itertools import combinations

from box import Box
from contrast import contrast


def faults(look, canvas, own=False):
    """`own`: it will get the colours of the user's theme, so the service must see to the contrast."""
    places = canvas.places() + canvas.spare
    page = Box(0, 0, canvas.width, canvas.height)
    for place in places:
        if not page.holds(place["box"]) or min(place["box"].w, place["box"].h) < (place["size"] or 20):
            yield f"{place['name']} is too small or off the slide"
        if place["ink"] and not own:
            large = place["size"] >= 24 or place["size"] >= 18 and place["bold"]
            if contrast(look, place["ink"], canvas.grounds(place)) < (3 if large else 4.5):
                yield f"{place['name']} in {place['ink']} can't be read on {canvas.grounds(place)}"
    for one, other in combinations(places, 2):
        if not (one["picture"] and other["picture"]) and one["box"].meets(other["box"]):
            yield f"{one['name']} lies over {other['name']}"
    if canvas.first_of_body is not None:
        body = canvas.body_box()
        for item in canvas.items[canvas.first_of_body:]:
            if not body.holds(item["box"]):
                yield f"{item['name']} leaves the body"
