"""Slides whose animations clients carry over to the user's shapes. What a file holds beside its effects depends on the
class of its animation, which the slide's type names. Formulas count in parts of the slide, so one size serves all."""

import json

from canvas import Canvas
from looks import LOOKS
from package import md5
from pictures import landscape
from store import SCREENS, template_tags
from timing import Timing

FIRST_NUMBER = 20260301
DIM = 0.35
SMOOTH = ' accel="40000" decel="40000"'

CODES = {1: "1_1_1_1", 2: "1_2_2_2", 3: "1_2_3_2", 4: "1_2_3_2_1", 5: "1_9_2_2", 6: "1_3_2_3", 7: "1_4_2_3", 8: "1_5_2_2",
         9: "1_5_3_2", 13: "1_2_4_5_2", 14: "1_2_4_6_2", 15: "1_2_4_7_2", 16: "1_9_4_6_2", 17: "1_7_3_2", 18: "1_2_5_1",
         19: "1_5_5_1", 20: "1_7_6_3", 21: "0_8_2", 22: "0_8_4_8", 23: "0_8_4_9", 24: "0_8_4_10", 25: "0_8_1_1", 26: "0_3_2_3",
         27: "0_8_1_3", 28: "0_9_1", 29: "0_10_2", 30: "0_11_7", 31: "0_11_2_2"}

GROUPS = {"steps": ("One by one", "逐个出现"), "together": ("All at once", "同时出现"), "lines": ("Line by line", "逐行出现"),
          "focus": ("Draw attention", "突出重点"), "places": ("Change places", "移动位置"), "cards": ("Cards and marks", "卡片与标记"),
          "clicks": ("Answer to clicks", "点击互动"), "numbers": ("Numbers", "数字"), "titles": ("Titles", "标题")}

# -- effects ---------------------------------------------------------------------------------------------------------
# Each is what Timing.add takes: by what name programs know it, and what it does.

FADE = ("entr", 10, 0), lambda b, s=0.5: b.show().filter("fade", s)
WIPE = ("entr", 22, 8), lambda b, s=0.6: b.show().filter("wipe(left)", s)
WHEEL = ("entr", 21, 1), lambda b: b.show().filter("wheel(1)", 0.9)
RISE = ("entr", 42, 0), lambda b: (b.show().filter("fade", 0.7).move("ppt_x", "#ppt_x", "#ppt_x", 0.7)
                                   .move("ppt_y", "#ppt_y+.08", "#ppt_y", 0.7, ' decel="100000"'))
ZOOM = ("entr", 53, 0), lambda b: (b.show().move("ppt_w", "#ppt_w*.6", "#ppt_w", 0.5, SMOOTH)
                                   .move("ppt_h", "#ppt_h*.6", "#ppt_h", 0.5, SMOOTH).filter("fade", 0.5))
SLIDE_IN = ("entr", 2, 8), lambda b: (b.show().move("ppt_x", "0-#ppt_w/2", "#ppt_x", 0.7, ' decel="100000"')
                                      .move("ppt_y", "#ppt_y", "#ppt_y", 0.7))
FADE_OUT = ("exit", 10, 0), lambda b: b.filter("fade", 0.5, "out").hide(0.5)
DIMMED = ("emph", 9, 0), lambda b: b.opacity(DIM)
GROW = ("emph", 6, 0), lambda b: b.scale(112, 0.4, SMOOTH)
RESTORE = ("emph", 6, 0), lambda b: b.scale(100, 0.4, SMOOTH)
PULSE = ("emph", 6, 0), lambda b: b.scale(110, 0.35, ' autoRev="1" repeatCount="2000"' + SMOOTH)
BLINK = ("emph", 6, 0), lambda b: b.scale(92, 0.25, ' autoRev="1"' + SMOOTH)
# In the middle of the slide, until it is sent home.
IN_THE_MIDDLE = ("entr", 10, 0), lambda b: b.show().move("ppt_x", ".5", ".5", 0.5).move("ppt_y", ".5", ".5", 0.5).filter("fade", 0.5)
COUNT = ("entr", 153, 0), lambda b: b.show(2)
COUNT_DOWN = ("entr", 153, 1), lambda b: b.show(2)


class Stage(Canvas):
    """A slide with its animations."""

    def __init__(self):
        super().__init__(*SCREENS["16:9"])
        self.timing = Timing()

    def play(self, shape, effect, *start, **how):
        self.timing.add(shape, *effect, *start, **how)

    def mark(self, kind, index="1", **tags):
        """What the last shape is to the animation."""
        shape = self.items[-1]
        shape.update(unit=(kind, index, {f"OVO_VQ_UNIT_{name}": value for name, value in tags.items()}))
        return shape

    def block(self, i=0):
        self.shape(60 + 210 * i, 200, 180, 140, "accent1", name="Item")
        self.items[-1]["is_unit"] = False
        return self.items[-1]

    def words(self, x, y, w, h, text, size, **style):
        self.text(x, y, w, h, text, size, **style)
        return self.items[-1]


def plain(*effects, start="click"):
    """The effects by themselves; the class says which shape gets which, and when."""
    def draw(c):
        for i, effect in enumerate(effects):
            c.play(c.block(i), effect, start)
    return draw


def by_lines(effect, following="click"):
    def draw(c):
        text = c.words(60, 150, 600, 200, "First point\nSecond point\nThird point", 24)
        text["is_unit"] = False
        for line in range(3):
            c.play(text, effect, "click" if line == 0 else following, paragraph=line)
    return draw


def on_click(clicked, others):
    """Both end at fixed values, so that any order of clicks gives the same picture."""
    def draw(c):
        first, second = c.block(), c.block(1)
        c.play(first, clicked, on=first)
        c.play(second, others, "with", on=first)
    return draw


def shadow(c):
    c.play(c.block(), RISE, "with")
    c.shape(200, 420, 300, 26, ("round", "tx1 @22", "tx1 @0"), geometry="ellipse", name="Shadow")
    c.play(c.mark("i", SUBTYPE="f"), FADE, "with", delay=0.2)


def card(c, top=120):
    """A title and its text on a see-through card."""
    c.shape(60, top, 420, 150, "accent1 @14", geometry="roundRect", adjust={"adj": 7000}, name="Card")
    c.play(c.mark("i"), ZOOM)
    title(c, 80, top + 14)


def mark(c):
    """The same with a mark at the left."""
    c.shape(60, 124, 26, 26, "accent1", geometry="ellipse", name="Mark")
    c.play(c.mark("i"), ZOOM)
    title(c, 98, 120)


def title(c, x, y):
    c.words(x, y, 380, 34, "Heading", 22, bold=True, ink="accent1", anchor="ctr")
    c.play(c.mark("a"), WIPE, "with")
    c.words(x, y + 38, 380, 84, "One thought\nAnd the next", 17)
    c.play(c.mark("f"), FADE, "with", delay=0.2)


def swap(c):
    """Two pictures take each other's place, and come back."""
    frames = []
    for i, hour in enumerate(("morning", "evening")):
        c.picture(44 + 322 * i, 160, 310, 220, landscape(620, 440, hour), name="Picture")
        frames.append(c.mark("i", f"1_1_{i + 1}"))
    away = ["#ppt_x+#ppt_w*1.0387", "#ppt_x-#ppt_w*1.0387"]
    for start, end in ((["#ppt_x"] * 2, away), (away, ["#ppt_x"] * 2)):
        for i, frame in enumerate(frames):
            c.play(frame, (("path", 63, 0), lambda b, i=i: b.move("ppt_x", start[i], end[i], 0.9, SMOOTH)), "with" if i else "click")


def by_roles(c):
    c.words(60, 120, 600, 80, "Title", 44)
    c.play(c.mark("a"), WIPE, "with")
    c.words(60, 220, 600, 50, "Subtitle", 22)
    c.play(c.mark("b"), RISE, "after")


def echoes(*inks):
    """Copies of the text that drift apart while it comes."""
    def leave(i):
        x, y = (("+.03", "+.05"), ("-.02", "-.04"))[i]
        return ("exit", 10, 0), lambda b: (b.move("ppt_x", "#ppt_x", f"#ppt_x{x}", 0.9, SMOOTH)
                                           .move("ppt_y", "#ppt_y", f"#ppt_y{y}", 0.9, SMOOTH)
                                           .filter("fade", 0.9, "out").hide(0.9))

    def draw(c):
        for number, (role, entrance) in enumerate((("a", FADE), ("b", FADE)), 1):
            c.words(60, 20 + 110 * number, 600, 80, "Text", 40)
            c.play(c.mark(role, f"{number}_1"), entrance, "with")
            for i, ink in enumerate(inks):
                c.words(60, 20 + 110 * number, 600, 80, "Text", 40, ink=ink)
                c.play(c.mark("i", f"{number}_{i + 2}"), leave(i), "with", delay=0.1 * i)
    return draw


def letters(c):
    c.words(60, 120, 60, 60, "A", 40)
    c.play(c.mark("i"), (ZOOM[0], lambda b: (b.show().move("ppt_w", "#ppt_w*2", "#ppt_w", 0.14)
                                             .move("ppt_h", "#ppt_h*2", "#ppt_h", 0.14).filter("fade", 0.14))), "after")
    c.words(60, 220, 600, 80, "All letters", 40)
    c.play(c.mark("a"), (("entr", 1, 0), lambda b: b.show()), "after")


def pen(c):
    """It writes with its upper left corner."""
    c.words(60, 120, 600, 80, "Title", 44)
    c.play(c.mark("a"), (WIPE[0], lambda b: WIPE[1](b, 1)), "with")
    x, y = 300, 300
    c.path([(x, y), (x + 22, y + 7), (x + 92, y + 77), (x + 77, y + 92), (x + 7, y + 22)], "accent1", "Pen")
    shape = c.mark("i", SUBTYPE="f")
    c.play(shape, (("path", 0, 0), lambda b: b.path("M 0 0 L 0.4 0 E", 1)), "with")
    c.play(shape, (FADE_OUT[0], lambda b: b.filter("fade", 0.3, "out").hide(0.3)), "after")


def number(effect, **tags):
    def draw(c):
        c.words(60, 160, 300, 100, "10", 60)
        c.play(c.mark("i", **tags), effect)
    return draw


# -- the list --------------------------------------------------------------------------------------------------------
# Class, name, Chinese name, group, how its tile moves, what draws it, and where it is offered beside the user's selection:
# p(ages), d(iagrams), e(mphasis of timelines), q (pages with a QR code).

ANIMATIONS = (
    (28, "Rise", "上浮", "together", "rise", plain(RISE, start="with"), "p"),
    (28, "Fade", "淡入", "together", "fade", plain(FADE, start="with"), "pd"),
    (28, "Zoom", "缩放", "together", "zoom", plain(ZOOM, start="with"), "p"),
    (28, "Pulse", "脉动", "focus", "pulse", plain(PULSE, start="with"), "e"),
    (5, "Rise on a click", "单击上浮", "together", "rise", plain(RISE), "pd"),
    (5, "Slide in", "飞入", "together", "slide", plain(SLIDE_IN), "p"),
    (5, "Wheel", "轮子", "together", "wheel", plain(WHEEL), ""),
    (5, "Grow", "放大", "focus", "grow", plain(GROW), "e"),
    (2, "Wipe one by one", "逐个擦除", "steps", "wipe", plain(WIPE), "pd"),
    (2, "Rise one by one", "逐个上浮", "steps", "rise", plain(RISE), "d"),
    (2, "Zoom one by one", "逐个缩放", "steps", "zoom", plain(ZOOM), "d"),
    (2, "Wheel one by one", "逐个轮转", "steps", "wheel", plain(WHEEL), "d"),
    (2, "Beat one by one", "逐个跳动", "focus", "pulse", plain(BLINK), "e"),
    (3, "Then step back", "出现后淡化", "steps", "dim", plain(FADE, DIMMED), ""),
    (4, "Stress in turn", "依次强调", "focus", "grow", plain(GROW, RESTORE), ""),
    (17, "One in place of the other", "原位轮换", "places", "replace", plain(FADE, FADE_OUT), ""),
    (6, "Gather", "聚拢出现", "places", "gather", plain(ZOOM), ""),
    (26, "Gather from the start", "自动聚拢", "places", "gather", plain(ZOOM, start="with"), ""),
    (7, "Leave one by one", "逐个离开", "places", "leave", plain(FADE_OUT), ""),
    (27, "Leader first", "主角先行", "places", "lead", plain(IN_THE_MIDDLE, RISE, start="with"), ""),
    (29, "Line up", "依次排列", "places", "gather", plain(ZOOM, PULSE, FADE, start="after"), "q"),
    (20, "Swap pictures", "图片换位", "places", "swap", swap, ""),
    (8, "Spotlight", "点击聚焦", "clicks", "spotlight", on_click(
        (("emph", 6, 0), lambda b: b.opacity(1).scale(108, 0.4, SMOOTH)),
        (("emph", 9, 0), lambda b: b.opacity(DIM).scale(100, 0.4, SMOOTH))), ""),
    (9, "Step forward", "点击放大", "clicks", "grow", on_click(
        (("emph", 6, 0), lambda b: b.scale(118, 0.4, SMOOTH)), (("emph", 6, 0), lambda b: b.scale(90, 0.4, SMOOTH))), ""),
    (13, "Fade by lines", "逐行淡入", "lines", "lines-fade", by_lines(FADE), ""),
    (14, "Wipe by lines", "逐行擦除", "lines", "lines-wipe", by_lines(WIPE), ""),
    (15, "Rise by lines", "逐行上浮", "lines", "lines-rise", by_lines(RISE), ""),
    (16, "Lines without clicks", "自动逐行", "lines", "lines-wipe", by_lines(WIPE, "after"), ""),
    (18, "Cards", "卡片", "cards", "card", card, ""),
    (19, "Marks", "标记", "cards", "mark", mark, ""),
    (1, "With a shadow", "带投影", "together", "shadow", shadow, ""),
    (31, "Count up", "数字滚动", "numbers", "count", number(COUNT), ""),
    (30, "Count seconds", "正计时", "numbers", "count", number(COUNT, DYNAMIC_NUM_END="1"), ""),
    (30, "Count down", "倒计时", "numbers", "countdown", number(COUNT_DOWN, DYNAMIC_NUM_START="1"), ""),
    (21, "Title, then the rest", "先标题后内容", "titles", "wipe", by_roles, "p"),
    (22, "Coloured echo", "彩色回声", "titles", "echo", echoes("accent1 40", "accent2 40"), "p"),
    (24, "Echo", "回声", "titles", "echo", echoes("tx1", "tx1"), "p"),
    (23, "Letter by letter", "逐字出现", "titles", "letters", letters, "p"),
    (25, "Written by a pen", "钢笔书写", "titles", "pen", pen, "p"))


# -- a presentation that shows them all --------------------------------------------------------------------------------

SAYINGS = {"en": ("Click to go on", "Plan", "Build", "Show", "What we planned\nWhat we built\nWhat comes next", "Click a card", "Hello"),
           "zh": ("单击继续", "计划", "实施", "展示", "我们的计划\n我们的成果\n下一步", "单击卡片", "你好世界")}


class Demo(Stage):
    def __init__(self, name, hint):
        super().__init__()
        self.words(60, 40, 840, 54, name, 34, font="mj", bold=True, ink="tx2", anchor="ctr")
        self.words(60, 94, 840, 28, hint, 15, ink="tx1 40")

    def row(self, words):
        """A card for each word."""
        cards = []
        for i, (word, ink) in enumerate(zip(words, ("accent1", "accent3", "accent6"))):
            self.text(60 + 285 * i, 190, 270, 190, word, 30, "bg1", bold=True, align="ctr", anchor="ctr", geometry="roundRect",
                      fill=ink, name="Card")
            cards.append(self.items[-1])
        return cards


def demo_slides(language):
    hint, *words, lines, touch, hello = SAYINGS[language]
    names = {key: pair[language == "zh"] for key, pair in GROUPS.items()}
    slides = []

    def new(group, text=hint):
        slides.append(Demo(names[group], text))
        return slides[-1]

    c = new("steps")
    for shape in c.row(words):
        c.play(shape, RISE)
    c = new("together")
    for i, shape in enumerate(c.row(words)):
        c.play(shape, ZOOM, "with" if i else "click", delay=0.1 * i)
    c = new("lines")
    text = c.words(60, 180, 840, 220, lines, 32, spacing=150)
    for line in range(3):
        c.play(text, WIPE, paragraph=line)
    c = new("focus")
    cards = c.row(words)
    for before, shape in zip([None, *cards], cards):
        c.play(shape, GROW)
        if before:
            c.play(before, RESTORE, "with")
    c.play(cards[-1], RESTORE)
    swap(new("places"))
    card(new("cards"), 180)
    c = new("clicks", touch)
    cards = c.row(words)
    for clicked in cards:
        c.play(clicked, (("emph", 6, 0), lambda b: b.opacity(1).scale(108, 0.4, SMOOTH)), on=clicked)
        for other in cards:
            if other is not clicked:
                c.play(other, (("emph", 9, 0), lambda b: b.opacity(DIM).scale(100, 0.4, SMOOTH)), "with", on=clicked)
    c = new("numbers")
    c.play(c.words(60, 190, 840, 170, "1,250", 120, bold=True, ink="accent1", align="ctr", anchor="ctr"), COUNT)
    c = new("titles")
    for i, letter in enumerate(hello):
        c.play(c.words(480 + 84 * (i - len(hello) / 2), 200, 84, 150, letter, 76, bold=True, ink="accent1", align="ctr", anchor="ctr"), ZOOM,
               "after" if i else "click")
    return slides


def write_demo(store, master, language):
    slides = demo_slides(language)
    for slide in slides:
        slide.layout = master.layouts["bare blank"]
    data = master.deck(slides, "Smart animation")
    return {"file": store.write(data, f"animations-{language}", "pptx"), "md5": md5(data)}


def write_animation(store, master, number, name, code, draw, **known):
    """A slide with one animation as a file of its own; answers its name. `known`: more for the list of designs."""
    c = Stage()
    c.unit_tags = template_tags("animation", number)
    draw(c)
    c.layout = master.layouts["bare blank"]
    c.tags = {"OVO_VQ_SLIDE_ANIMATION_TYPE": code}
    data = master.deck([c], name)
    file = store.write(data, f"animation-{name.lower().replace(',', '').replace(' ', '-')}", "pptx")
    store.designs.append({"kind": "animation", "arrangement": name, "holds": "none", "items": 0, "screen": "16:9",
                          "look": LOOKS[0].name, "category": "animation", "number": number, "index": 1, "shapes": [],
                          "file": file, "md5": md5(data), "size": len(data), **known})
    return file


def make(store):
    master = store.master(LOOKS[0], SCREENS["16:9"])
    catalogue = []
    for number, (kind, name, chinese, group, motion, draw, offered) in enumerate(ANIMATIONS, FIRST_NUMBER):
        file = write_animation(store, master, number, name, CODES[kind], draw)
        catalogue.append({"file": file, "class": kind, "names": {"en": name, "zh": chinese}, "group": group, "motion": motion,
                          "offered": offered})
    groups = {key: {"en": name, "zh": chinese} for key, (name, chinese) in GROUPS.items()}
    demos = {language: write_demo(store, master, language) for language in SAYINGS}
    store.write_as("animations.json", json.dumps({"groups": groups, "animations": catalogue, "demos": demos}).encode())
