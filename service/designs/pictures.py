"""Pictures drawn by formula: a landscape, a logo and a drawing on a transparent ground. PNG, without any library."""

import functools
import math
import struct
import zlib


class Raster:
    """Planes of red, green, blue and opacity. Columns lie one after the other, since shapes are filled column by column."""

    def __init__(self, width, height):
        self.width = width
        self.height = height
        self.planes = [bytearray(width * height) for _ in range(4)]

    def fill(self, x, top, bottom, color, opacity=1.0):
        """Part of a column; its ends may lie within a pixel. A colour for each end makes a run from one to the other."""
        top, bottom = max(top, 0.0), min(bottom, float(self.height))
        if top >= bottom:
            return
        first, last = int(top), min(int(math.ceil(bottom)), self.height)
        start, end = color if isinstance(color[0], tuple) else (color, color)
        rows = range(first, last)
        if opacity == 1 and last - first > 2:  # whole pixels need no mixing
            at, count = x * self.height + first + 1, last - first - 2
            for plane, a, b in zip(self.planes, start, end):
                step = (b - a) / (bottom - top)
                shift = a + (first + 1 - top) * step + 0.5
                plane[at:at + count] = bytes([a]) * count if a == b else bytes(int(shift + i * step) for i in range(count))
            self.planes[3][at:at + count] = b"\xff" * count
            rows = (first, last - 1)
        for y in rows:
            cover = (min(bottom, y + 1) - max(top, y)) * opacity
            share = (y - top) / (bottom - top) if start is not end else 0
            at = x * self.height + y
            below = self.planes[3][at] / 255
            total = cover + below * (1 - cover)
            for plane, a, b in zip(self.planes, start, end):
                plane[at] = round(((a + (b - a) * share) * cover + plane[at] * below * (1 - cover)) / total)
            self.planes[3][at] = round(255 * total)

    def disc(self, cx, cy, radius, color, opacity=1.0, hole=0.0):
        for x in range(max(0, int(cx - radius)), min(self.width, int(cx + radius) + 1)):
            reach = radius ** 2 - (x + 0.5 - cx) ** 2
            if reach <= 0:
                continue
            half = math.sqrt(reach)
            inner = math.sqrt(max(hole ** 2 - (x + 0.5 - cx) ** 2, 0))
            self.fill(x, cy - half, cy - inner, color, opacity)
            self.fill(x, cy + inner, cy + half, color, opacity)

    def png(self, transparent):
        channels = 4 if transparent else 3
        rows = bytearray()
        for y in range(self.height):
            row = bytearray(self.width * channels)
            for channel in range(channels):
                row[channel::channels] = self.planes[channel][y::self.height]
            # Differences to the pixel on the left pack far better.
            rows.append(1)
            rows += row[:channels] + bytes((a - b) & 255 for a, b in zip(row[channels:], row))

        def chunk(kind, data):
            return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

        size = struct.pack(">IIBBBBB", self.width, self.height, 8, 6 if transparent else 2, 0, 0, 0)
        return b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", size) + chunk(b"IDAT", zlib.compress(bytes(rows), 6)) + chunk(b"IEND", b"")


def landscape(width=640, height=480, hour="morning"):
    """Hills before a low sun; the hours differ in colour."""
    sky, sun, near, far = {
        "morning": (((118, 168, 204), (252, 222, 188)), (255, 244, 214), (24, 62, 66), (164, 186, 190)),
        "evening": (((62, 58, 110), (246, 152, 108)), (255, 220, 150), (36, 22, 54), (190, 112, 122)),
        "noon": (((86, 158, 214), (214, 236, 246)), (255, 255, 240), (30, 92, 62), (156, 200, 190)),
    }[hour]
    picture = Raster(width, height)
    for x in range(width):
        picture.fill(x, 0, height, sky)
    for radius, opacity in ((0.22, 0.12), (0.16, 0.18), (0.09, 1.0)):
        picture.disc(width * 0.68, height * 0.40, height * radius, sun, opacity)
    layers = 5
    for layer in range(layers):
        depth = layer / (layers - 1)
        tone = tuple(round(f + (n - f) * depth) for f, n in zip(far, near))
        mist = tuple(round(t + (f - t) * 0.45) for t, f in zip(tone, far))
        for x in range(width):
            u = x / width * (5 - 2.2 * depth) + layer * 1.7
            ridge = math.sin(u * 2.1) * 0.5 + math.sin(u * 5.3 + 1) * 0.22 + math.sin(u * 11.7 + layer) * 0.07
            picture.fill(x, height * (0.50 + 0.105 * layer - 0.075 * ridge * (1.15 - 0.3 * depth)), height, (tone, mist))
    return picture.png(False)


@functools.cache
def photos(width=640):
    return [landscape(width, width * 3 // 4, hour) for hour in ("morning", "evening", "noon")]


@functools.cache
def columns(width=480, height=270):
    """A chart without words, on a transparent ground."""
    picture = Raster(width, height)
    shares = (0.34, 0.48, 0.42, 0.64, 0.76, 0.92)
    for x in range(width):
        for line in range(1, 6):
            picture.fill(x, height * line / 5 - 1, height * line / 5, (140, 150, 165), 0.4)
        number, within = divmod(x * len(shares) / width, 1)
        if 0.22 < within < 0.78:
            picture.fill(x, height * (1 - shares[int(number)]), height, (140, 150, 165))
    return picture.png(True)


def crop_landscape(width, height, centre=50):
    """What a frame hides of a landscape, as Canvas.picture takes it. `centre`: of what a narrow frame shows, in percent."""
    share = (width / height) / (4 / 3)
    if share > 1:
        return 0, 50 - 50 / share, 0, 50 - 50 / share
    return centre - 50 * share, 0, 100 - centre - 50 * share, 0


def logo(size=256):
    """Two rings and a dot."""
    picture = Raster(size, size)
    picture.disc(size * 0.40, size * 0.5, size * 0.34, (31, 95, 168), hole=size * 0.22)
    picture.disc(size * 0.62, size * 0.5, size * 0.34, (239, 111, 97), 0.9, hole=size * 0.22)
    picture.disc(size * 0.51, size * 0.5, size * 0.07, (15, 44, 82))
    return picture.png(True)


def plant(width=320, height=400):
    """A potted plant, to stand on any ground."""
    picture = Raster(width, height)
    for number, (lean, reach) in enumerate(((-1.0, 0.62), (1.0, 0.66), (-0.55, 0.86), (0.55, 0.90), (0.0, 1.0))):
        green = ((46, 125, 94), (61, 154, 110), (111, 170, 90))[number % 3]
        steps = 150
        for step in range(steps):
            t = step / steps
            x = width * (0.5 + lean * 0.36 * t ** 1.3)
            y = height * (0.72 - reach * 0.66 * t + abs(lean) * 0.10 * t * t)
            picture.disc(x, y, width * 0.085 * math.sin(math.pi * min(1, t * 0.92 + 0.06)) ** 0.8 + 1, green)
    for x in range(int(width * 0.28), int(width * 0.72)):
        edge = abs(x / width - 0.5) / 0.22
        picture.fill(x, height * 0.70, height * (0.98 if edge < 0.78 else 0.98 - (edge - 0.78) * 1.27), ((197, 109, 78), (150, 76, 52)))
        picture.fill(x, height * 0.68, height * 0.745, (214, 128, 96))
    return picture.png(True)
