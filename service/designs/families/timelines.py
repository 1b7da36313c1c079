"""Timelines of three to six events on a slide; longer ones go on, on the next slide. They take only colours of the theme.

Each shape of an event has a role, the same in every event. Two more slides of each style show all roles once: as an event
looks that is emphasised, and as the others look then."""

from dataclasses import dataclass

from box import Box
from canvas import Canvas
from families.diagrams import arc
from look import Look
from looks import LOOKS
from store import SCREENS

IN_GALLERY = True
FIRST_NUMBER = 20261101
FEWEST, MOST = 3, 6
TOP, BOTTOM = 132, 500
INSET = 10  # of a text in its card


class TimelineCanvas(Canvas):
    def __init__(self, width, height):
        super().__init__(width, height)
        self.graphic = "m"

    def _decoration(self):
        return super()._decoration() if self._item else ("m_i", f"1_{sum(item['unit'][0] == 'm_i' for item in self.items) + 1}")

    def give_roles(self):
        for item in self.items:
            if item["item"]:
                kind, index = item["unit"][:2]
                item["marks"]["OVO_VQ_UNIT_TIMELINE_IDINGROUP"] = kind[4:] + index.split("_")[-1]


@dataclass
class Inks:
    """How events look. "{}" stands for the event's own accent."""
    dot: str = "{}"
    rim: str = "bg1"
    card: str = "{} @12"
    edge: str = None
    date: str = "tx1"
    text: str = "tx1 20"


NORMAL = Inks()
# Of a template's colours the first one stays and the others are replaced, so what stands out has the second.
EMPHASISED = Inks("accent2", "accent2 @35", "accent2 @30", "accent2", "tx1", "tx1")
PLAIN = Inks("tx1 45", "bg1", "tx1 @6", None, "tx1 25", "tx1 30")


class Timelines(Look):
    def __init__(self, inks=NORMAL):
        self.inks_of_events = inks

    def ink(self, name, i):
        ink = getattr(self.inks_of_events, name)
        return ink and ink.format(f"accent{i % 6 + 1}")

    def dot(self, c, i, cx, cy, side=22):
        c.shape(*Box.square(cx, cy, side), self.ink("dot", i), line=self.ink("rim", i), width=4, geometry="ellipse", name="Dot")

    def event(self, c, i, x, y, w, h, align="l"):
        """A card with the date above what happened."""
        size, small = (20, 14) if c.width > 800 else (18, 13)
        c.shape(x, y, w, h, self.ink("card", i), line=self.ink("edge", i), width=1.5, geometry="roundRect",
                adjust={"adj": round(100000 * 8 / min(w, h))}, name="Card")
        self.heading(c, i + 1, x + INSET, y + 6, w - 2 * INSET, 26, size, "Date", ink=self.ink("date", i), align=align, anchor="ctr")
        c.text(x + INSET, y + 34, w - 2 * INSET, h - 40, "What happened, in a few words", small, self.ink("text", i), align=align,
               spacing=104, unit=("m_h_f", f"1_{i + 1}_1"), name="Detail", role="detail")

    def line(self, c, count):
        """Cards hang from a line."""
        m, y = self.margin(c), TOP + 62
        c.shape(m, y - 2, c.width - 2 * m, 4, "tx1 @18", name="Line")
        lefts, width = self.columns(m, c.width - 2 * m, count, 14)
        for i, x in enumerate(lefts):
            c.begin(i + 1)
            c.rule(x + width / 2, y, x + width / 2, y + 44, self.ink("dot", i), 1.5)
            self.dot(c, i, x + width / 2, y)
            self.event(c, i, x, y + 44, width, 170, "ctr")

    def alternating(self, c, count):
        """Cards above and below a line in turn."""
        m, y, height, reach = self.margin(c), (TOP + BOTTOM) / 2, 116, 40
        step = (c.width - 2 * m) / count
        width = min(1.5 * step, 300)
        c.shape(m, y - 2, c.width - 2 * m, 4, "tx1 @18", name="Line")
        for i in range(count):
            c.begin(i + 1)
            cx, way = m + (i + 0.5) * step, -1 if i % 2 == 0 else 1
            x = min(max(cx - width / 2, m), c.width - m - width)
            c.rule(cx, min(y, y + way * reach), cx, max(y, y + way * reach), self.ink("dot", i), 1.5)
            self.dot(c, i, cx, y)
            self.event(c, i, x, y + reach if way > 0 else y - reach - height, width, height)

    def vertical(self, c, count):
        """One below the other, the dates at the left of a line."""
        m, gap = self.margin(c), 10
        height = min(84, (BOTTOM - TOP - gap * (count - 1)) / count)
        top = (TOP + BOTTOM - count * height - (count - 1) * gap) / 2
        size, small, aside = (22, 15, 150) if c.width > 800 else (20, 14, 120)
        x = m + aside + 24
        c.shape(x - 2, top, 4, count * (height + gap) - gap, "tx1 @18", name="Line")
        for i in range(count):
            c.begin(i + 1)
            y, left = top + i * (height + gap), x + 34
            self.dot(c, i, x, y + height / 2)
            c.shape(left, y, c.width - m - left, height, self.ink("card", i), line=self.ink("edge", i), width=1.5,
                    geometry="roundRect", adjust={"adj": round(100000 * 8 / height)}, name="Card")
            self.heading(c, i + 1, m, y, aside, height, size, "Date", ink=self.ink("date", i), align="r", anchor="ctr")
            c.text(left + 14, y + 4, c.width - m - left - 28, height - 8, "What happened, in a few words", small,
                   self.ink("text", i), anchor="ctr", spacing=104, unit=("m_h_f", f"1_{i + 1}_1"), name="Detail", role="detail")

    def winding(self, c, count):
        """A road that turns once."""
        m, upper, drop, wide = self.margin(c), TOP + 14, 188, 10
        columns = -(-count // 2)
        turn = c.width - m - drop / 2 - wide / 2
        step = (turn - m) / columns
        last = turn - (count - columns - 0.5) * step
        c.shape(m, upper - wide / 2, turn - m, wide, "tx1 @16", name="Road")
        c.path(arc(turn, upper + drop / 2, drop / 2 - wide / 2, drop / 2 + wide / 2, -90, 90), "tx1 @16", name="Road")
        c.shape(last, upper + drop - wide / 2, turn - last, wide, "tx1 @16", name="Road")
        for i in range(count):
            c.begin(i + 1)
            row = i // columns
            cx = m + (i + 0.5) * step if row == 0 else turn - (i - columns + 0.5) * step
            y = upper + row * drop
            self.dot(c, i, cx, y, 26)
            self.event(c, i, cx - step / 2 + 7, y + 24, step - 14, 118 if row == 0 else 126, "ctr")


STYLES = (("line", Timelines.line), ("alternating", Timelines.alternating), ("vertical", Timelines.vertical),
          ("winding", Timelines.winding))


def empty_slide(size, name):
    slide = TimelineCanvas(*size)
    slide.text(64, 36, slide.width - 128, 70, "", 32, font="mj", unit=("a", "1"), placeholder=("title", None), name="Title", role="title")
    slide.items[-1]["follows_layout"] = True
    slide.begin_body()
    slide.tags.update({"OVO_VQ_SLIDE_TIMELINE_TYPE": name, "OVO_VQ_SLIDE_TIMELINE_MINITEMS": FEWEST,
                       "OVO_VQ_SLIDE_TIMELINE_MAXITEMS": MOST})
    return slide


def sample_of_roles(size, name, draw, inks):
    """The first event alone."""
    slide = empty_slide(size, name)
    draw(Timelines(inks), slide, FEWEST)
    slide.items = [item for item in slide.items if item["item"] == 1]
    for number, item in enumerate(slide.items, 2):
        item["id"] = number
    slide.first_of_body = None
    return slide


def make(store):
    for size in SCREENS.values():
        for number, (name, draw) in enumerate(STYLES, FIRST_NUMBER):
            for count in range(FEWEST, MOST + 1):
                slide = empty_slide(size, name)
                draw(Timelines(), slide, count)
                slide.give_roles()
                store.add(LOOKS[0], slide, "timeline", name, "headed", count, ("diagram", number, count), name, ordered=True, own=True)
            for index, (variant, inks) in enumerate((("emphasised", EMPHASISED), ("plain", PLAIN)), 21):
                slide = sample_of_roles(size, name, draw, inks)
                slide.give_roles()
                store.add(LOOKS[0], slide, "timelineEvent", name, "none", 1, ("diagram", number, index), variant, own=True)
