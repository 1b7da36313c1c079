#!/usr/bin/env python3
"""Draws the play buttons beside it. They are three times as fine as they show, and say so in their dots per inch."""

import math
import struct
import zlib
from pathlib import Path

FINE = 3
SAMPLES = 4  # a side, in each dot
DARK, WHITE = (20, 22, 26), (255, 255, 255)


# Shapes answer how far a point lies outside of them.
def disc(x, y, radius):
    return math.hypot(x, y) - radius


def box(x, y, width, height, corner):
    dx, dy = abs(x) - width / 2 + corner, abs(y) - height / 2 + corner
    return math.hypot(max(dx, 0), max(dy, 0)) + min(max(dx, dy), 0) - corner


def triangle(x, y, side, corner=2):
    """Points to the right, with its centre of gravity in the middle and round corners."""
    reach = side / math.sqrt(3) - 2 * corner
    ends = [(reach * math.cos(turn), reach * math.sin(turn)) for turn in (0, 2 * math.pi / 3, 4 * math.pi / 3)]
    nearest, inside = math.inf, True
    for (ax, ay), (bx, by) in zip(ends, ends[1:] + ends[:1]):
        ex, ey, px, py = bx - ax, by - ay, x - ax, y - ay
        share = min(max((px * ex + py * ey) / (ex * ex + ey * ey), 0), 1)
        nearest = min(nearest, math.hypot(px - ex * share, py - ey * share))
        inside = inside and ex * py - ey * px >= 0
    return (-nearest if inside else nearest) - corner


# Layers from the back: shape, colour, opacity.
BUTTONS = {
    "disc": (56, 56, [(lambda x, y: disc(x, y, 27), DARK, 0.62), (lambda x, y: triangle(x + 0.5, y, 27), WHITE, 1)]),
    "ring": (60, 60, [(lambda x, y: disc(x, y, 29), DARK, 0.25),
                      (lambda x, y: abs(disc(x, y, 26.5)) - 1.6, WHITE, 1), (lambda x, y: triangle(x + 0.5, y, 25), WHITE, 1)]),
    "light": (56, 56, [(lambda x, y: disc(x, y, 27), WHITE, 0.94), (lambda x, y: triangle(x + 0.5, y, 26), DARK, 0.92)]),
    "tile": (56, 56, [(lambda x, y: box(x, y, 54, 54, 12), DARK, 0.62), (lambda x, y: triangle(x + 0.5, y, 27), WHITE, 1)]),
    "pill": (84, 44, [(lambda x, y: box(x, y, 82, 42, 21), WHITE, 0.94), (lambda x, y: triangle(x + 0.5, y, 22), DARK, 0.92)]),
    "bare": (56, 60, [(lambda x, y: triangle(x + 5, y, 58, 5), DARK, 0.3), (lambda x, y: triangle(x + 5, y, 52, 4), WHITE, 1)]),
}


def covered(shape, x, y):
    places = [(i + 0.5) / SAMPLES / FINE for i in range(SAMPLES)]
    return sum(shape(x + dx, y + dy) < 0 for dx in places for dy in places) / SAMPLES ** 2


def dot(layers, x, y):
    red, green, blue, alpha = 0, 0, 0, 0
    for shape, color, opacity in layers:
        cover = covered(shape, x, y) * opacity
        red, green, blue = (c * cover + old * (1 - cover) for c, old in zip(color, (red, green, blue)))
        alpha = cover + alpha * (1 - cover)
    return bytes(round(c / alpha) if alpha else 0 for c in (red, green, blue)) + bytes([round(255 * alpha)])


def png(width, height, rows):
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

    dots_per_meter = round(96 * FINE / 0.0254)
    return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", width, height, 8, 6, 0, 0, 0))
            + chunk(b"pHYs", struct.pack(">IIB", dots_per_meter, dots_per_meter, 1))
            + chunk(b"IDAT", zlib.compress(b"".join(b"\0" + row for row in rows), 9)) + chunk(b"IEND", b""))


for name, (width, height, layers) in BUTTONS.items():
    rows = [b"".join(dot(layers, x / FINE - width / 2, y / FINE - height / 2) for x in range(width * FINE))
            for y in range(height * FINE)]
    Path(__file__).with_name(f"{name}.png").write_bytes(png(width * FINE, height * FINE, rows))
