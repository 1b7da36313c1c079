"""How well one colour of a look can be read on another."""

import colorsys
import functools


@functools.cache
def _resolve(look, ink):
    """Red, green and blue from 0 to 1, and the opacity."""
    name, *changes = ink.split()
    if name[:2] in ("tx", "bg"):
        name = ("dk" if (name[:2] == "tx") != look.dark else "lt") + name[2]
    hue, light, saturation = colorsys.rgb_to_hls(*(part / 255 for part in bytes.fromhex(look.colors[name])))
    opacity = 1
    for change in changes:
        if change[0] == "@":
            opacity = int(change[1:]) / 100
        else:
            share = int(change) / 100
            light = light * (1 - abs(share)) + max(share, 0)
    return colorsys.hls_to_rgb(hue, light, saturation), opacity


def _luminance(look, layers):
    mixed = (0, 0, 0)
    for layer in ("bg1", *layers):
        color, opacity = _resolve(look, layer)
        mixed = [below + (part - below) * opacity for below, part in zip(mixed, color)]
    linear = [part / 12.92 if part <= 0.03928 else ((part + 0.055) / 1.055) ** 2.4 for part in mixed]
    return 0.2126 * linear[0] + 0.7152 * linear[1] + 0.0722 * linear[2]


def contrast(look, ink, grounds):
    """From 1 to 21. `grounds`: the fills below the text, the lowest first; of a gradient its worst colour counts."""
    for at, ground in enumerate(grounds):
        if not isinstance(ground, str):
            return min(contrast(look, ink, [*grounds[:at], stop, *grounds[at + 1:]]) for stop in ground[1:])
    darker, lighter = sorted((_luminance(look, grounds), _luminance(look, [*grounds, ink])))
    return (lighter + 0.05) / (darker + 0.05)
