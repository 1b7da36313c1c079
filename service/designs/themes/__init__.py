"""The sixteen themes: each look in its own colours, and in a second scheme."""

from fetched_fonts import ROUNDED
from look import SANS, scheme
from looks import LOOKS
from themes import dresses
from themes.theme import Theme

FIRST_NUMBER = 20270001

harbour, terracotta, midnight, grove, ink, sunrise, slate, orchid = LOOKS

THEMES = [
    Theme(harbour, dresses.Orbs, "blue", "business simple", "business general health"),
    Theme(terracotta, dresses.Arches, "orange", "simple", "general education"),
    Theme(midnight, dresses.Orbits, "black", "technology", "technology"),
    Theme(grove, dresses.Garden, "green", "simple", "health education general"),
    Theme(ink, dresses.Blocks, "white", "simple business", "general business"),
    Theme(sunrise, dresses.Hills, "red", "cartoon", "education general"),
    Theme(slate, dresses.Slants, "grey", "business", "business technology"),
    Theme(orchid, dresses.Gems, "purple", "business technology", "technology business"),
    Theme(harbour, dresses.Orbs, "purple", "business technology", "business technology", "Eclipse", dark=True, mirrored=True,
          colors=scheme("16112B", "F7F5FD", "292050", "CBC4E8", "8F78F5", "F6B94A", "4FD1C5", "F07FA8", "9AA3C7", "62A8F5")),
    Theme(terracotta, dresses.Scales, "red", "chinese", "general education", "Vermilion",
          colors=scheme("33211D", "FFFCF6", "7A1A1A", "F8EFDF", "B3261E", "D4A24C", "3F6B5E", "8C4A32", "8F7B66", "3E5C76")),
    Theme(midnight, dresses.Orbits, "white", "technology simple", "technology health", "Daybreak", dark=False, mirrored=True,
          colors=scheme("17233B", "FFFFFF", "16356B", "ECF3FC", "0B7FC2", "4A5BE0", "9A48D0", "0D8A6A", "C9780C", "5B7491")),
    Theme(grove, dresses.Bamboo, "green", "chinese", "health general", "Bamboo", dark=True,
          colors=scheme("0F211C", "F4F7EF", "1B3A30", "C2D6C4", "6FBF8E", "B5CC6A", "E6C677", "6CC0BC", "E39A7B", "9DB8A8")),
    Theme(ink, dresses.Peaks, "black", "chinese", "general business", "Lacquer", dark=True,
          colors=scheme("141112", "F8F3EA", "282021", "D8CBB6", "E5483C", "D9B26A", "8FB3A3", "8AA5C2", "B0A69A", "C98A8F")),
    Theme(sunrise, dresses.Waves, "blue", "cartoon", "education health", "Lagoon",
          colors=scheme("16323F", "FFFFFF", "0C4660", "EFF9FB", "0E74A8", "1596AE", "128C7E", "5566C4", "FFC845", "E8674F")),
    Theme(slate, dresses.Slants, "grey", "technology business", "technology business", "Graphite", dark=True,
          colors=scheme("15191D", "F4F6F7", "252C33", "BAC5CC", "2FC4A5", "C8E64C", "5FB2F0", "F2A65A", "97A6B0", "D98BC0")),
    Theme(orchid, dresses.Balloons, "yellow", "cartoon", "education", "Carnival",
          fonts=((ROUNDED.family, SANS), ("Carlito", SANS)),
          colors=scheme("33294D", "FFFFFF", "43307A", "FFF9E8", "E5446D", "2B9BD9", "1FA583", "8A63D8", "FFC93C", "F0823C")),
]

for number, theme in enumerate(THEMES, FIRST_NUMBER):
    theme.number = number
