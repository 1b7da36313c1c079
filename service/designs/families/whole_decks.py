"""The files of the themes, their pictures and their catalogue. They are no designs for single slides."""

import json

from fetched_fonts import FETCHED_FONTS, ROUNDED, ROUNDED_TWIN
from package import md5
from store import describe
from themes import THEMES
from themes.theme import KINDS, PROMPTS

IN_GALLERY = True
ITEM_COUNTS = range(2, 7)
ON_LIGHT_1, ON_DARK_1 = 1, 4  # styles of the background, as clients number them

# Pictures show a talk, not prompts.
SAMPLE = {**PROMPTS, "subtitle": "A clear story, well told", "author": "Alex Morgan", "date": "Spring meeting",
          "contents": "Contents", "entries": ["Where we stand", "What we have learned", "The way ahead", "Next steps"],
          "section": "Where we stand", "headline": "What we have learned", "end": "Thank you",
          "text": "One thought on each slide\nFew words, set large\nA picture says the rest"}


def write_deck(store, master, slides, theme, stem):
    data = master.deck(slides, theme.name)
    return {"file": store.write(data, f"theme-{theme.number}{stem}", "pptx"), "md5": md5(data), "size": len(data)}


def write_pictures(store, master, theme):
    """Each has a file of its own, from which the service paints it where the build has not."""
    if theme.look.fonts[0][0] == ROUNDED.family:
        master = theme.with_heading_font(ROUNDED_TWIN).master()
    names = []
    for kind in KINDS:
        slide = theme.slide(master, kind, texts={**SAMPLE, "title": theme.name})
        stem = write_deck(store, master, [slide], theme, f"-{kind.lower()}-picture")["file"].removesuffix(".pptx")
        store.sheets.setdefault(master, []).append((slide, f"{stem}.png"))
        names.append(f"{stem}.jpg")
    return names


def write_designs(store, master, theme):
    """The theme's cover, section and end, the same with a picture, and its contents for each number of entries, as designs
    for a single slide."""
    covers = ("title", "sectionTitle", "endPage")
    drawn = [(kind, 0, "theme", theme.design(master, kind), {"artOnLayout": True}) for kind in covers]
    drawn += [(kind, 0, "picture", theme.cover_with_picture(master, kind), {"takes": "picture"}) for kind in covers]
    drawn += [("contents", count, "theme", theme.design(master, "contents", count), {"artOnLayout": True, "letters": (0, 60)})
              for count in ITEM_COUNTS]
    return [{"kind": kind, "holds": "entries" if count else "cover", "items": count, "screen": "16:9",
             "arrangement": f"{form}-{kind}", "look": f"theme {theme.number}", "category": "custom", "number": theme.number,
             "index": slide.tags["OVO_VQ_SLIDE_INDEX"], **describe(slide, False), **facts,
             **write_deck(store, master, [slide], theme, f"-{kind.lower()}{count or ''}-{form}-design")}
            for kind, count, form, slide, facts in drawn]


def make(store):
    catalogue = []
    for theme in THEMES:
        look, master = theme.look, theme.master()
        (major_latin, major_asian), (minor_latin, minor_asian) = look.fonts
        catalogue.append({
            "id": theme.number, "name": theme.name, "look": theme.based_on, "color": theme.color, "styles": theme.styles,
            "scenes": theme.scenes, "dark": look.dark, "style": ON_DARK_1 if look.dark else ON_LIGHT_1,
            "colors": [f"#{value}" for value in look.colors.values()],
            "fonts": [major_asian, minor_asian, major_latin, minor_latin],
            **write_deck(store, master, [theme.slide(master, kind) for kind in KINDS], theme, ""),
            "contents": [{"items": count, **write_deck(store, master, [theme.slide(master, "contents", count)], theme,
                                                       f"-contents{count}")} for count in ITEM_COUNTS],
            "designs": write_designs(store, master, theme),
            "pictures": write_pictures(store, master, theme)})
    store.write_as("themes.json", json.dumps({"themes": catalogue, "fonts": [font.write(store) for font in FETCHED_FONTS]}).encode())
