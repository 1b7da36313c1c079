"""Figures that the art of themes is made of."""

import math

from box import Box


def disc(c, cx, cy, r, fill):
    c.shape(*Box.square(cx, cy, 2 * r), fill, geometry="ellipse")


def ring(c, cx, cy, r, line, width=1):
    c.shape(*Box.square(cx, cy, 2 * r), None, line, width, geometry="ellipse", name="Ring")


def on_circle(cx, cy, r, degrees):
    """Clockwise from the right."""
    return cx + r * math.cos(math.radians(degrees)), cy + r * math.sin(math.radians(degrees))


def arc(c, cx, cy, r, start, end, fill, width):
    c.shape(*Box.square(cx, cy, 2 * r + width), fill, geometry="blockArc", name="Arc",
            adjust={"adj1": start % 360 * 60000, "adj2": end % 360 * 60000, "adj3": round(100000 * width / (2 * r + width))})


def dots(c, x, y, columns, rows, fill, gap=16, r=2):
    for column in range(columns):
        for row in range(rows):
            disc(c, x + column * gap, y + row * gap, r, fill)


def arch(c, x, y, w, h, fill, line=None, width=1):
    """No lower than it is wide."""
    c.shape(x, y, w, h, fill, line, width, geometry="round2SameRect", adjust={"adj1": 50000, "adj2": 0}, name="Arch")


def diamond(c, cx, cy, side, fill, line=None, width=1.5, turn=45):
    c.shape(*Box.square(cx, cy, side), fill, line, width, geometry="roundRect", adjust={"adj": 20000}, rotate=turn)


def slant(c, top, width, fill, lean=-150):
    """A stripe from the upper edge to the lower, cut off at the right one."""
    end, foot = top + width, top + lean
    c.path([(top, 0), (min(end, c.width), 0), (min(end + lean, c.width), c.height), (foot, c.height)], fill)


def ridge(c, heights, fill, softness=0.5):
    """Land or water across the slide: a smooth line through these heights above the lower edge, evenly apart."""
    step = c.width / (len(heights) - 1)
    points = [(i * step, c.height - height) for i, height in enumerate(heights)]
    reach = step * softness
    curves = [(x1 + reach, y1, x2 - reach, y2, x2, y2) for (x1, y1), (x2, y2) in zip(points, points[1:])]
    c.path([points[0], *curves, (c.width, c.height), (0, c.height)], fill, "Ridge")


def leaf(c, x, y, length, degrees, fill, girth=0.3):
    """From its stalk at x, y."""
    def at(along, across):
        return on_circle(*on_circle(x, y, along * length, degrees), across * length, degrees + 90)

    c.path([(x, y), (*at(0.2, -girth), *at(0.7, -girth * 0.9), *at(1, 0)), (*at(0.7, girth * 0.9), *at(0.2, girth), x, y)],
           fill, "Leaf")


def sprig(c, x, y, length, degrees, fill, pairs=4):
    """A stem with pairs of leaves that grow smaller towards its tip."""
    c.rule(x, y, *on_circle(x, y, length, degrees), fill, 2)
    for pair in range(pairs):
        node = on_circle(x, y, length * (pair + 0.7) / pairs, degrees)
        for side in (-46, 46):
            leaf(c, *node, length * (0.4 - 0.04 * pair), degrees + side, fill)
    leaf(c, *on_circle(x, y, length * 0.97, degrees), length * 0.3, degrees, fill)


def cloud(c, x, y, width, fill):
    """From the left end of its flat underside."""
    c.shape(x, y - width * 0.24, width, width * 0.24, fill, geometry="roundRect", adjust={"adj": 50000}, name="Cloud")
    disc(c, x + width * 0.36, y - width * 0.24, width * 0.2, fill)
    disc(c, x + width * 0.64, y - width * 0.21, width * 0.15, fill)


def sparkle(c, cx, cy, r, fill):
    c.shape(*Box.square(cx, cy, 2 * r), fill, geometry="star4", adjust={"adj": 14000}, name="Sparkle")


def mirror(c):
    """Turns what has been drawn so far left for right."""
    for item in c.items:
        box = item["box"]
        flipped = ' flipH="1"' not in item["flip"]
        item.update(box=box._replace(x=c.width - box.right), rotate=-item["rotate"] % 360,
                    flip=item["flip"].replace(' flipH="1"', "") + (' flipH="1"' if flipped else ""),
                    corners=item["corners"] and [(c.width - x, y) for x, y in item["corners"]])
