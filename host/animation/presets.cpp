/*
 * Translates between the effect types that callers use and the timing markup of a presentation.
 * One table of presets is read both ways: typeOf goes from the class and number in a file to a
 * type, presetXml from a type and class to a complete effect. For the latter, enter, leave, stress
 * or a motion path fill a Behaviours object, whose text is then wrapped in the outer node.
 * valuesFor stands apart and gives the values with which a wipe or stretch starts from another
 * side.
 */
#include "host/animation/presets.h"

#include <string_view>

namespace animation
{

namespace
{

struct Preset {
    EffectType type;
    EffectClass effectClass;
    int number; // in the file
};

// Searched from the top, so a pair of type and class, or of class and number, must not occur
// twice. The number alone says little: 1 is Appear for an entrance or exit, but FillColor for an
// emphasis, whose type callers know as 54.
constexpr Preset presets[] = {
    {EffectType::Appear, EffectClass::Entrance, 1},      {EffectType::Fade, EffectClass::Entrance, 10},
    {EffectType::Stretch, EffectClass::Entrance, 17},    {EffectType::Wheel, EffectClass::Entrance, 21},
    {EffectType::Wipe, EffectClass::Entrance, 22},       {EffectType::Count, EffectClass::Entrance, 153},
    {EffectType::Appear, EffectClass::Exit, 1},          {EffectType::Fade, EffectClass::Exit, 10},
    {EffectType::Stretch, EffectClass::Exit, 17},        {EffectType::Wheel, EffectClass::Exit, 21},
    {EffectType::Wipe, EffectClass::Exit, 22},           {EffectType::FillColor, EffectClass::Emphasis, 1},
    {EffectType::FontColor, EffectClass::Emphasis, 3},   {EffectType::LineColor, EffectClass::Emphasis, 7},
    {EffectType::ColorBlend, EffectClass::Emphasis, 19}, {EffectType::PathLeft, EffectClass::Path, 35},
    {EffectType::PathRight, EffectClass::Path, 63},      {EffectType::PathUp, EffectClass::Path, 64},
};

// Serves reading and writing alike. Other has no name here, so it is what classOf falls back to.
constexpr struct {
    EffectClass effectClass;
    const char* name;
} classNames[] = {
    {EffectClass::Entrance, "entr"},
    {EffectClass::Emphasis, "emph"},
    {EffectClass::Exit, "exit"},
    {EffectClass::Path, "path"},
};

const char* nameOf(EffectClass effectClass)
{
    for (const auto& one : classNames)
        if (one.effectClass == effectClass)
            return one.name;
    return "";
}

// Puts together the behaviours of one effect on one shape.
class Behaviours
{
public:
    // The target is built once and repeated in each behaviour, so all of them act on the same
    // shape.
    explicit Behaviours(int shape)
        : m_target("<p:tgtEl><p:spTgt spid=\"" + std::to_string(shape) + "\"/></p:tgtEl>")
    {
    }

    // Switches a value at once after the delay, without steps between. The hold keeps it when the
    // duration is over.
    Behaviours& set(const char* attribute, const char* value, int duration = 1, int delay = 0)
    {
        m_xml += "<p:set><p:cBhvr><p:cTn id=\"0\" dur=\"" + std::to_string(duration) +
                 "\" fill=\"hold\"><p:stCondLst><p:cond delay=\"" + std::to_string(delay) +
                 "\"/></p:stCondLst></p:cTn>" + m_target + names({attribute}) + "</p:cBhvr><p:to><p:strVal val=\"" +
                 value + "\"/></p:to></p:set>";
        return *this;
    }
    // Has no hold, unlike the other behaviours: whether the shape shows afterwards is up to the
    // visibility that enter and leave set.
    Behaviours& filter(bool in, const char* filter, int duration)
    {
        m_xml += std::string("<p:animEffect transition=\"") + (in ? "in" : "out") + "\" filter=\"" + filter +
                 "\"><p:cBhvr><p:cTn id=\"0\" dur=\"" + std::to_string(duration) + "\"/>" + m_target +
                 "</p:cBhvr></p:animEffect>";
        return *this;
    }
    // Two keys, at 0 and at 100000, which is the full duration in thousandths of a percent, with a
    // straight line between them.
    Behaviours& run(const char* attribute, const char* from, const char* to, int duration)
    {
        m_xml += "<p:anim calcmode=\"lin\" valueType=\"num\"><p:cBhvr additive=\"base\"><p:cTn id=\"0\" dur=\"" +
                 std::to_string(duration) + "\" fill=\"hold\"/>" + m_target + names({attribute}) +
                 "</p:cBhvr><p:tavLst><p:tav tm=\"0\"><p:val><p:strVal val=\"" + from +
                 "\"/></p:val></p:tav><p:tav tm=\"100000\"><p:val><p:strVal val=\"" + to +
                 "\"/></p:val></p:tav></p:tavLst></p:anim>";
        return *this;
    }
    Behaviours& color(const char* attribute, int duration)
    {
        const std::string children = std::string_view(attribute) == "style.color" ? " override=\"childStyle\"" : "";
        // The goal is a colour of the theme and not a fixed one, so the effect follows the slide's
        // colour scheme.
        m_xml += "<p:animClr clrSpc=\"rgb\" dir=\"cw\"><p:cBhvr" + children + "><p:cTn id=\"0\" dur=\"" +
                 std::to_string(duration) + "\" fill=\"hold\"/>" + m_target + names({attribute}) +
                 "</p:cBhvr><p:to><a:schemeClr val=\"accent2\"/></p:to></p:animClr>";
        return *this;
    }
    Behaviours& move(const char* path, int duration)
    {
        m_xml += std::string("<p:animMotion origin=\"layout\" path=\"") + path +
                 "\" pathEditMode=\"relative\" ptsTypes=\"\"><p:cBhvr><p:cTn id=\"0\" dur=\"" +
                 std::to_string(duration) + "\" fill=\"hold\"/>" + m_target + names({"ppt_x", "ppt_y"}) +
                 "</p:cBhvr></p:animMotion>";
        return *this;
    }
    const std::string& xml() const { return m_xml; }

private:
    static std::string names(std::initializer_list<const char*> attributes)
    {
        std::string all = "<p:attrNameLst>";
        for (const char* one : attributes)
            all += std::string("<p:attrName>") + one + "</p:attrName>";
        return all + "</p:attrNameLst>";
    }

    std::string m_target;
    std::string m_xml;
};

void enter(Behaviours& all, EffectType type)
{
    // Its single set carries the 2000 milliseconds of the count, so the short one below must not
    // be added as well.
    if (type == EffectType::Count) {
        all.set("style.visibility", "visible", 2000);
        return;
    }
    // Comes first and without delay, or the shape would stay hidden while its filter or stretch
    // runs.
    all.set("style.visibility", "visible");
    if (type == EffectType::Fade)
        all.filter(true, "fade", 500);
    if (type == EffectType::Wheel)
        all.filter(true, "wheel(1)", 2000);
    if (type == EffectType::Wipe)
        all.filter(true, "wipe(down)", 500);
    // Only the width changes. As the centre stays, the shape grows to both sides; the other three
    // run from a value to itself, and are the same four that valuesFor gives for a direction.
    if (type == EffectType::Stretch)
        all.run("ppt_x", "#ppt_x", "#ppt_x", 500)
            .run("ppt_y", "#ppt_y", "#ppt_y", 500)
            .run("ppt_w", "0", "#ppt_w", 500)
            .run("ppt_h", "#ppt_h", "#ppt_h", 500);
}

void leave(Behaviours& all, EffectType type)
{
    int duration = type == EffectType::Wheel ? 2000 : 500;
    if (type == EffectType::Fade)
        all.filter(false, "fade", duration);
    if (type == EffectType::Wheel)
        all.filter(false, "wheel(1)", duration);
    if (type == EffectType::Wipe)
        all.filter(false, "wipe(down)", duration);
    if (type == EffectType::Stretch)
        all.run("ppt_x", "ppt_x", "ppt_x", duration)
            .run("ppt_y", "ppt_y", "ppt_y", duration)
            .run("ppt_w", "ppt_w", "0", duration)
            .run("ppt_h", "ppt_h", "ppt_h", duration);
    if (type == EffectType::Appear)
        duration = 1;
    // Hides the shape in the last millisecond, because hiding it earlier would cut the effect off:
    // a fade of 500 is hidden at 499, a wheel of 2000 at 1999, and Appear with its duration of 1
    // at 0.
    all.set("style.visibility", "hidden", 1, duration - 1);
}

void stress(Behaviours& all, EffectType type)
{
    const int duration = type == EffectType::ColorBlend ? 500 : 2000;
    if (type == EffectType::FontColor || type == EffectType::ColorBlend)
        all.color("style.color", duration);
    // A colour alone would not show on a shape without a fill, so the fill is made solid and
    // turned on too. The line below is treated likewise.
    if (type == EffectType::FillColor || type == EffectType::ColorBlend)
        all.color("fillcolor", duration).set("fill.type", "solid", duration).set("fill.on", "true", duration);
    if (type == EffectType::LineColor)
        all.color("stroke.color", duration).set("stroke.on", "true", duration);
}

// Must agree with what enter and leave build: 4 belongs to "wipe(down)", as in valuesFor, and 1 to
// "wheel(1)".
int usualSubtype(EffectType type)
{
    switch (type) {
    case EffectType::Stretch:
        return 10; // across
    case EffectType::Wheel:
        return 1;
    case EffectType::Wipe:
        return 4;
    case EffectType::FillColor:
    case EffectType::FontColor:
    case EffectType::LineColor:
        return 2;
    default:
        return 0;
    }
}

} // namespace

EffectClass classOf(pugi::xml_node effect)
{
    // A missing node or attribute reads as empty text, which matches no name and so ends as Other.
    const std::string_view name = effect.child("p:cTn").attribute("presetClass").value();
    for (const auto& one : classNames)
        if (name == one.name)
            return one.effectClass;
    return EffectClass::Other;
}

EffectType typeOf(pugi::xml_node effect)
{
    const EffectClass effectClass = classOf(effect);
    // Without the attribute this is 0, a number that no preset has, so the type is Other.
    const int number = effect.child("p:cTn").attribute("presetID").as_int();
    for (const Preset& preset : presets)
        if (preset.effectClass == effectClass && preset.number == number)
            return preset.type;
    return EffectType::Other;
}

std::string presetXml(EffectType type, EffectClass effectClass, int shape)
{
    for (const Preset& preset : presets) {
        if (preset.type != type || preset.effectClass != effectClass)
            continue;
        Behaviours all(shape);
        if (effectClass == EffectClass::Entrance)
            enter(all, type);
        if (effectClass == EffectClass::Exit)
            leave(all, type);
        if (effectClass == EffectClass::Emphasis)
            stress(all, type);
        // Paths are in parts of the slide, with y growing downwards: -0.25 moves left or up by a
        // quarter of it. The last case is PathUp, the only other path in the table.
        if (effectClass == EffectClass::Path)
            all.move(type == EffectType::PathLeft    ? "M 0 0 L -0.25 0 E"
                     : type == EffectType::PathRight ? "M 0 0 L 0.25 0 E"
                                                     : "M 0 0 L 0 -0.25 E",
                     2000);
        // For paths, 50000 is half the duration: of 2000 milliseconds, the first 1000 speed up and
        // the last 1000 slow down.
        return "<p:par><p:cTn id=\"0\" presetID=\"" + std::to_string(preset.number) + "\" presetClass=\"" +
               nameOf(effectClass) + "\" presetSubtype=\"" + std::to_string(usualSubtype(type)) + "\"" +
               (effectClass == EffectClass::Path ? " accel=\"50000\" decel=\"50000\"" : "") +
               " fill=\"hold\" nodeType=\"clickEffect\"><p:stCondLst><p:cond "
               "delay=\"0\"/></p:stCondLst><p:childTnLst>" +
               all.xml() + "</p:childTnLst></p:cTn></p:par>";
    }
    return {};
}

DirectionValues valuesFor(EffectType type, Direction direction)
{
    if (type != EffectType::Wipe && type != EffectType::Stretch)
        return {};
    // The subtype is not the direction's own number: Bottom is 3 for callers but 4 in the file,
    // Left is 4 but 8.
    switch (direction) {
    case Direction::Top:
        return {1, "wipe(up)", "#ppt_x", "#ppt_y-#ppt_h/2", "#ppt_w", "0"};
    // The shape starts as a line on its right edge. With its centre at 0.5 and a width of 0.2, it
    // starts at 0.6 with width 0; halfway the centre is 0.55 and the width 0.1, so the right edge
    // stays at 0.6.
    case Direction::Right:
        return {2, "wipe(right)", "#ppt_x+#ppt_w/2", "#ppt_y", "0", "#ppt_h"};
    case Direction::Bottom:
    case Direction::BottomToo:
        return {4, "wipe(down)", "#ppt_x", "#ppt_y+#ppt_h/2", "#ppt_w", "0"};
    case Direction::Left:
        return {8, "wipe(left)", "#ppt_x-#ppt_w/2", "#ppt_y", "0", "#ppt_h"};
    case Direction::None:
        break;
    }
    return {};
}

} // namespace animation
