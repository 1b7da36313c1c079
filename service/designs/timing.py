"""The animations of a slide, in the three levels of the format: click, step, effect."""

import itertools
import re

BEGIN = '<p:stCondLst><p:cond delay="{}"/></p:stCondLst>'
AT_ONCE = BEGIN.format(0)
HELD = 'fill="hold"'


class Behaviours:
    """What one effect does to its target. Times are seconds; `delay` counts from the start of the effect."""

    def __init__(self, target):
        self.target = target
        self.xml = ""

    def _common(self, seconds, attribute="", delay=0, held=True, more=""):
        time = f'<p:cTn id="@" dur="{round(seconds * 1000)}"{" " + HELD if held else ""}{more}>{BEGIN.format(round(delay * 1000))}</p:cTn>'
        names = f"<p:attrNameLst><p:attrName>{attribute}</p:attrName></p:attrNameLst>" if attribute else ""
        return f"<p:cBhvr>{time}{self.target}{names}</p:cBhvr>"

    def set(self, attribute, value, delay=0, seconds=0.001):
        self.xml += (f'<p:set>{self._common(seconds, attribute, delay)}<p:to><p:strVal val="{value}"/></p:to></p:set>')
        return self

    def show(self, seconds=0.001):
        return self.set("style.visibility", "visible", seconds=seconds)

    def hide(self, after):
        return self.set("style.visibility", "hidden", after - 0.001)

    def color(self, attribute, ink, seconds):
        """To a colour of the theme; the attribute is "fillcolor", "stroke.color" or "style.color"."""
        behaviour = self._common(seconds, attribute)
        if attribute == "style.color":
            behaviour = behaviour.replace("<p:cBhvr>", '<p:cBhvr override="childStyle">')
        self.xml += f'<p:animClr clrSpc="rgb" dir="cw">{behaviour}<p:to><a:schemeClr val="{ink}"/></p:to></p:animClr>'
        return self

    def filter(self, name, seconds, way="in"):
        self.xml += f'<p:animEffect transition="{way}" filter="{name}">{self._common(seconds, held=False)}</p:animEffect>'
        return self

    def move(self, attribute, start, end, seconds, more=""):
        """From one formula to another: "#ppt_x" is the shape's own place."""
        values = "".join(f'<p:tav tm="{time}"><p:val><p:strVal val="{value}"/></p:val></p:tav>'
                         for time, value in ((0, start), (100000, end)))
        self.xml += (f'<p:anim calcmode="lin" valueType="num">{self._common(seconds, attribute, more=more)}'
                     f"<p:tavLst>{values}</p:tavLst></p:anim>")
        return self

    def scale(self, percent, seconds, more="", way="to"):
        """`to` ends at that size, `by` grows from the present one."""
        size = f'x="{percent * 1000}" y="{percent * 1000}"'
        self.xml += f"<p:animScale>{self._common(seconds, more=more)}<p:{way} {size}/></p:animScale>"
        return self

    def opacity(self, share):
        """From now on."""
        time = '<p:cTn id="@" dur="indefinite"/>'
        self.xml += (f'<p:set><p:cBhvr rctx="PPT">{time}{self.target}<p:attrNameLst><p:attrName>style.opacity</p:attrName>'
                     f'</p:attrNameLst></p:cBhvr><p:to><p:strVal val="{share}"/></p:to></p:set><p:animEffect filter="image" '
                     f'prLst="opacity: {share}"><p:cBhvr rctx="IE">{time}{self.target}</p:cBhvr></p:animEffect>')
        return self

    def path(self, path, seconds):
        """Parts of the slide, from the shape's own place."""
        self.xml += (f'<p:animMotion origin="layout" path="{path}" pathEditMode="relative">'
                     f'{self._common(seconds, "ppt_x").replace("</p:attrName>", "</p:attrName><p:attrName>ppt_y</p:attrName>")}'
                     "</p:animMotion>")
        return self


class Timing:
    """Effects come in the order in which they are added. `start`: "click", "with" or "after" the one before. With `on`, a
    click on that shape starts the effect; all effects on one shape then make a sequence of their own."""

    def __init__(self):
        self.effects = []

    def add(self, shape, preset, build, start="click", delay=0, paragraph=None, on=None, more=""):
        """`preset`: class, number and subtype, by which programs name the effect. `build(behaviours)` fills it."""
        part = f'<p:txEl><p:pRg st="{paragraph}" end="{paragraph}"/></p:txEl>' if paragraph is not None else ""
        target = f'<p:tgtEl><p:spTgt spid="{shape["id"]}">{part}</p:spTgt></p:tgtEl>' if part else \
            f'<p:tgtEl><p:spTgt spid="{shape["id"]}"/></p:tgtEl>'
        build(behaviours := Behaviours(target))
        self.effects.append({"shape": shape, "preset": preset, "xml": behaviours.xml, "start": start, "delay": delay,
                             "paragraph": paragraph, "on": on and on["id"], "more": more})

    @staticmethod
    def _effect(effect):
        kind, number, subtype = effect["preset"]
        group = "" if effect["shape"]["picture"] else ' grpId="0"'
        return (f'<p:par><p:cTn id="@" presetID="{number}" presetClass="{kind}" presetSubtype="{subtype}" {HELD}{effect["more"]}'
                f'{group} nodeType="{effect["start"]}Effect">{BEGIN.format(round(effect["delay"] * 1000))}'
                f'<p:childTnLst>{effect["xml"]}</p:childTnLst></p:cTn></p:par>')

    @staticmethod
    def _length(effect):
        """When the last of its behaviours ends, in milliseconds."""
        times = re.findall(r'dur="(\d+)"[^>]*><p:stCondLst><p:cond delay="(\d+)"', effect["xml"])
        return round(effect["delay"] * 1000) + max((int(length) + int(delay) for length, delay in times), default=0)

    def _clicks(self, effects, waits):
        """`waits`: the delay of a step that a click begins."""
        xml = ""
        starts = [i for i, effect in enumerate(effects) if i == 0 or effect["start"] == "click"]
        for first, end in itertools.zip_longest(starts, starts[1:]):
            steps, begin, longest = [], 0, 0
            for effect in effects[first:end]:
                if effect["start"] == "after" or not steps:
                    begin += longest
                    longest = 0
                    steps.append((begin, []))
                steps[-1][1].append(self._effect(effect))
                longest = max(longest, self._length(effect))
            inner = "".join(f'<p:par><p:cTn id="@" {HELD}>{BEGIN.format(begin)}<p:childTnLst>{"".join(parts)}</p:childTnLst>'
                            "</p:cTn></p:par>" for begin, parts in steps)
            by_itself = '<p:cond evt="onBegin" delay="0"><p:tn val="2"/></p:cond>' if effects[first]["start"] != "click" else ""
            xml += (f'<p:par><p:cTn id="@" {HELD}><p:stCondLst><p:cond delay="{waits}"/>{by_itself}</p:stCondLst><p:childTnLst>{inner}'
                    "</p:childTnLst></p:cTn></p:par>")
        return xml

    def _main_sequence(self, effects):
        slide = "<p:tgtEl><p:sldTgt/></p:tgtEl>"
        return (f'<p:seq concurrent="1" nextAc="seek"><p:cTn id="@" dur="indefinite" nodeType="mainSeq"><p:childTnLst>'
                f'{self._clicks(effects, "indefinite")}</p:childTnLst></p:cTn><p:prevCondLst><p:cond evt="onPrev" delay="0">{slide}'
                f'</p:cond></p:prevCondLst><p:nextCondLst><p:cond evt="onNext" delay="0">{slide}</p:cond></p:nextCondLst></p:seq>')

    def _click_sequence(self, shape, effects):
        click = f'<p:cond evt="onClick" delay="0"><p:tgtEl><p:spTgt spid="{shape}"/></p:tgtEl></p:cond>'
        return (f'<p:seq concurrent="1" nextAc="seek"><p:cTn id="@" restart="whenNotActive" {HELD} evtFilter="cancelBubble" '
                f'nodeType="interactiveSeq"><p:stCondLst>{click}</p:stCondLst><p:endSync evt="end" delay="0"><p:rtn val="all"/>'
                f'</p:endSync><p:childTnLst>{self._clicks(effects, 0)}</p:childTnLst></p:cTn><p:nextCondLst>{click}</p:nextCondLst></p:seq>')

    def _builds(self):
        """Shapes that can hold text must be listed, with how they are built."""
        builds = {}
        for effect in self.effects:
            shape = effect["shape"]
            if not shape["picture"]:
                how = ' build="p"' if effect["paragraph"] is not None else ' animBg="1"' if shape["fill"] else ""
                builds[shape["id"]] = f'<p:bldP spid="{shape["id"]}" grpId="0"{how}/>'
        return f'<p:bldLst>{"".join(builds.values())}</p:bldLst>' if builds else ""

    def xml(self):
        if not self.effects:
            return ""
        main = [effect for effect in self.effects if not effect["on"]]
        sequences = self._main_sequence(main) if main else ""
        for shape in dict.fromkeys(effect["on"] for effect in self.effects if effect["on"]):
            sequences += self._click_sequence(shape, [effect for effect in self.effects if effect["on"] == shape])
        ids = itertools.count(1)
        tree = re.sub('id="@"', lambda _: f'id="{next(ids)}"',
                      '<p:par><p:cTn id="@" dur="indefinite" restart="never" nodeType="tmRoot"><p:childTnLst>'
                      f"{sequences}</p:childTnLst></p:cTn></p:par>")
        return f"<p:timing><p:tnLst>{tree}</p:tnLst>{self._builds()}</p:timing>"
