"""The icons, from icons/icons.tsv: name, Chinese words, fill rule and outline, a line each. An outline lies in a square of 16."""

import functools
import math
import pathlib
import re
from typing import NamedTuple

from package import EMU
from pictures import Raster

SIDE = 16
NUMBER = re.compile(r"[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?")
ARGUMENTS = {"m": 2, "l": 2, "h": 1, "v": 1, "c": 6, "s": 4, "q": 4, "t": 2, "a": 7, "z": 0}


def numbers_of(command, text):
    """The flags of arcs may be written without a blank between them."""
    found, at = [], 0
    while match := re.compile(r"[\s,]*").match(text, at):
        at = match.end()
        if at == len(text):
            return found
        if command == "a" and len(found) % 7 in (3, 4):
            found.append(float(text[at]))
            at += 1
        else:
            number = NUMBER.match(text, at)
            found.append(float(number.group()))
            at = number.end()


def arc_curves(start, radii, turn, large, sweep, end):
    """An arc of an ellipse as curves, each three points."""
    (x1, y1), (x2, y2), (rx, ry) = start, end, map(abs, radii)
    if start == end or not rx or not ry:
        return [(start, end, end)]
    cos, sin = math.cos(math.radians(turn)), math.sin(math.radians(turn))
    dx, dy = (x1 - x2) / 2, (y1 - y2) / 2
    px, py = cos * dx + sin * dy, cos * dy - sin * dx
    grow = math.sqrt(max(1, (px / rx) ** 2 + (py / ry) ** 2))
    rx, ry = rx * grow, ry * grow
    rest = max(0, (rx * ry) ** 2 - (rx * py) ** 2 - (ry * px) ** 2)
    shift = math.sqrt(rest / ((rx * py) ** 2 + (ry * px) ** 2)) * (-1 if large == sweep else 1)
    ox, oy = shift * rx * py / ry, -shift * ry * px / rx
    cx, cy = cos * ox - sin * oy + (x1 + x2) / 2, sin * ox + cos * oy + (y1 + y2) / 2
    first = math.atan2((py - oy) / ry, (px - ox) / rx)
    way = (math.atan2((-py - oy) / ry, (-px - ox) / rx) - first) % (2 * math.pi)
    if not sweep and way:
        way -= 2 * math.pi
    parts = max(1, math.ceil(abs(way) / (math.pi / 2) - 1e-6))
    reach = 4 / 3 * math.tan(way / parts / 4)

    def at(x, y):
        return cx + cos * rx * x - sin * ry * y, cy + sin * rx * x + cos * ry * y

    curves = []
    for part in range(parts):
        a, b = first + way * part / parts, first + way * (part + 1) / parts
        curves.append((at(math.cos(a) - reach * math.sin(a), math.sin(a) + reach * math.cos(a)),
                       at(math.cos(b) + reach * math.sin(b), math.sin(b) - reach * math.cos(b)), at(math.cos(b), math.sin(b))))
    return curves


def read_outline(text):
    """Closed figures; each a start and then curves of three points."""
    figures, here, control, last = [], (0, 0), None, ""
    for letter, rest in re.findall(r"([a-zA-Z])([^a-zA-Z]*(?:e-?\d+[^a-zA-Z]*)*)", text):
        command = letter.lower()
        values, count = numbers_of(command, rest), ARGUMENTS[command]
        if command == "z":
            here, last = figures[-1][0], "z"
            continue
        for first in range(0, len(values), count):
            given = values[first:first + count]
            ox, oy = here if letter.islower() else (0, 0)
            if command == "h":
                points = [(ox + given[0], here[1])]
            elif command == "v":
                points = [(here[0], oy + given[0])]
            elif command == "a":
                points = [(ox + given[5], oy + given[6])]
            else:
                points = [(ox + x, oy + y) for x, y in zip(given[::2], given[1::2])]
            mirrored = (2 * here[0] - control[0], 2 * here[1] - control[1]) if control and last in "cs" else here
            if command == "m" and first == 0:
                figures.append([points[0]])
                here, control, last = points[0], None, "m"
                continue
            if last == "z":
                figures.append([here])
            if command == "a":
                curves = arc_curves(here, given[:2], given[2], given[3], given[4], points[0])
            elif command == "c":
                curves = [tuple(points)]
            elif command == "s":
                curves = [(mirrored, *points)]
            elif command == "q":
                (qx, qy), end = points
                curves = [(((here[0] + 2 * qx) / 3, (here[1] + 2 * qy) / 3), ((end[0] + 2 * qx) / 3, (end[1] + 2 * qy) / 3), end)]
            else:
                curves = [(here, points[-1], points[-1])]
            figures[-1].extend(curves)
            here, control, last = curves[-1][2], curves[-1][1], command
    return figures


class Icon(NamedTuple):
    name: str
    words: str
    rule: str
    path: str

    def svg(self, color):
        return (f'<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64" viewBox="0 0 {SIDE} {SIDE}" fill="{color}">'
                f'<path fill-rule="{self.rule}" d="{self.path}"/></svg>')

    def polygons(self):
        steps = 16
        for start, *curves in read_outline(self.path):
            points = [start]
            for b, c, d in curves:
                a = points[-1]
                for i in range(1, steps + 1):
                    t = i / steps
                    shares = ((1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t ** 3)
                    points.append(tuple(sum(share * p[axis] for share, p in zip(shares, (a, b, c, d))) for axis in (0, 1)))
            yield points

    def box(self):
        """Left, top, width and height of what is drawn."""
        xs, ys = zip(*(point for polygon in self.polygons() for point in polygon))
        return min(xs), min(ys), max(xs) - min(xs), max(ys) - min(ys)

    def geometry(self, width, height):
        """The outline as the geometry of a shape that it fills."""
        left, top, w, h = self.box()

        def point(x, y):
            return f'<a:pt x="{round((x - left) / w * width * EMU)}" y="{round((y - top) / h * height * EMU)}"/>'

        steps = ""
        for start, *curves in read_outline(self.path):
            steps += f"<a:moveTo>{point(*start)}</a:moveTo>"
            steps += "".join(f'<a:cubicBezTo>{"".join(point(*one) for one in curve)}</a:cubicBezTo>' for curve in curves)
            steps += "<a:close/>"
        return ('<a:custGeom><a:avLst/><a:gdLst/><a:ahLst/><a:cxnLst/><a:rect l="0" t="0" r="r" b="b"/><a:pathLst>'
                f'<a:path w="{round(width * EMU)}" h="{round(height * EMU)}">{steps}</a:path></a:pathLst></a:custGeom>')

    def png(self, color, size=128):
        edges = []
        for points in self.polygons():
            scaled = [(x * size / SIDE, y * size / SIDE) for x, y in points]
            edges += [(p, q) for p, q in zip(scaled, scaled[1:] + scaled[:1]) if p[0] != q[0]]

        picture, samples = Raster(size, size), 4
        for x in range(size):
            cover = [0.0] * size
            for sample in range(samples):
                at = x + (sample + 0.5) / samples
                crossings = sorted(((py + (qy - py) * (at - px) / (qx - px), 1 if qx > px else -1)
                                    for (px, py), (qx, qy) in edges if (px <= at) != (qx <= at)))
                winding = 0
                for (upper, way), (lower, _) in zip(crossings, crossings[1:]):
                    winding += way
                    if winding % 2 if self.rule == "evenodd" else winding:
                        for y in range(max(0, int(upper)), min(size, math.ceil(lower))):
                            cover[y] += (min(lower, y + 1) - max(upper, y)) / samples
            for y, share in enumerate(cover):
                for plane, value in zip(picture.planes, (*color, round(255 * min(1, share)))):
                    plane[x * size + y] = value
        return picture.png(True)


@functools.cache
def icons():
    text = (pathlib.Path(__file__).parent / "icons" / "icons.tsv").read_text()
    return {line.split("\t")[0]: Icon(*line.split("\t")) for line in text.splitlines()}
