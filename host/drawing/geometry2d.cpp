/*
 * Turns preset and free shapes into outlines and reads and writes them as DrawingML. Presets are
 * parsed once from a text table, and a preset's type number is its position there; a geometry
 * shares that definition and keeps only the adjusts set on it. A free shape has a definition of
 * its own and also keeps its source XML, which is what gets compared and written back. Both sorts
 * are built through GeometryBuilder, so outlines handles them in the same way.
 */
#include "host/drawing/geometry2d.h"

#include "host/drawing/elements.h"
#include "host/drawing/geometrydefinition.h"
#include "host/drawing/presetgeometries.h"
#include "host/package/journal.h"

namespace drawing
{

namespace
{

constexpr double emuPerTwip = 635;

// The definition is constant and shared by every geometry of this type.
struct Preset {
    QByteArray name;
    std::shared_ptr<const GeometryDefinition> definition;
};

// A view need not end in a zero byte, so the length has to be passed on.
QByteArray bytes(std::string_view text)
{
    return QByteArray(text.data(), static_cast<int>(text.size()));
}

// "name rest of the formula"
std::pair<std::string_view, std::string_view> named(std::string_view text)
{
    // Without a space the search gives npos, and both limits fall back to the text's end: the
    // whole text is the name and the rest is empty. "val 16667" gives "val" and "16667".
    const size_t space = std::min(text.find(' '), text.size());
    return {text.substr(0, space), text.substr(std::min(space + 1, text.size()))};
}

// Parts are separated by semicolons. The first holds width, height, fill and stroke, and all four
// must be there; each later one is a command letter with its arguments. "100 50 norm 1;M 0 0;L 100
// 50;Z" is a stroked path of 100 by 50 with three commands.
void readPath(GeometryBuilder& builder, std::string_view text)
{
    const std::vector<std::string_view> parts = split(text, ';');
    const std::vector<std::string_view> head = split(parts[0], ' ');
    builder.addPath(bytes(head[0]).toDouble(), bytes(head[1]).toDouble(), head[2], head[3] == "1");
    for (size_t i = 1; i < parts.size(); ++i) {
        std::vector<std::string_view> arguments = split(parts[i], ' ');
        const char kind = arguments[0][0];
        arguments.erase(arguments.begin());
        builder.addCommand(kind, arguments);
    }
}

// The first character of a line tells its kind: v for adjusts, g for guides, r for the text
// rectangle, p for a path. The content starts at the third character, and substr throws for lines
// shorter than two. Other kinds are skipped.
GeometryDefinition readPreset(const std::vector<std::string_view>& lines)
{
    GeometryBuilder builder;
    for (const std::string_view line : lines) {
        const std::string_view rest = line.substr(2);
        if (line[0] == 'v') {
            for (const std::string_view part : split(rest, ';'))
                builder.addAdjust(named(part).first, named(part).second);
        } else if (line[0] == 'g') {
            for (const std::string_view part : split(rest, ';'))
                builder.addGuide(named(part).first, named(part).second);
        } else if (line[0] == 'r') {
            const std::vector<std::string_view> sides = split(rest, ' ');
            builder.setTextRectangle({sides[0], sides[1], sides[2], sides[3]});
        } else if (line[0] == 'p') {
            readPath(builder, rest);
        }
    }
    return builder.take();
}

std::vector<Preset> readPresets()
{
    // A line that starts with a space continues the one before, and the two are joined with
    // nothing in between. The views made below point into this buffer, so it must stay alive and
    // unchanged during the loop.
    const QByteArray text = QByteArray(presetGeometries).replace("\n ", "");
    std::vector<Preset> presets;
    for (const std::string_view block : split({text.constData(), static_cast<size_t>(text.size())}, '#')) {
        std::vector<std::string_view> lines = split(block, '\n');
        if (lines.empty())
            continue;
        // The first line of a block is the preset's name, the others describe it.
        const QByteArray name = bytes(lines[0]);
        lines.erase(lines.begin());
        presets.push_back({name, std::make_shared<const GeometryDefinition>(readPreset(lines))});
    }
    return presets;
}

// Parsed on first use and never changed afterwards, so positions in it can serve as type numbers
// for the whole run.
const std::vector<Preset>& presets()
{
    static const std::vector<Preset> all = readPresets();
    return all;
}

// Lists x and y in turn, so a curve with three points gives six entries. They remain text because
// a coordinate may name a guide instead of being a number. The views point into the XML document
// and are valid only while it is unchanged.
std::vector<std::string_view> pointsOf(pugi::xml_node command)
{
    std::vector<std::string_view> points;
    for (const pugi::xml_node point : command.children("a:pt")) {
        points.emplace_back(point.attribute("x").value());
        points.emplace_back(point.attribute("y").value());
    }
    return points;
}

// Translates elements to the command letters that preset paths use as well. Unknown elements are
// passed over.
void readCommand(GeometryBuilder& builder, pugi::xml_node command)
{
    const std::string_view name = command.name();
    if (name == "a:moveTo")
        builder.addCommand('M', pointsOf(command));
    else if (name == "a:lnTo")
        builder.addCommand('L', pointsOf(command));
    else if (name == "a:quadBezTo")
        builder.addCommand('Q', pointsOf(command));
    else if (name == "a:cubicBezTo")
        builder.addCommand('C', pointsOf(command));
    else if (name == "a:close")
        builder.addCommand('Z', {});
    else if (name == "a:arcTo")
        builder.addCommand('A', {command.attribute("wR").value(), command.attribute("hR").value(),
                                 command.attribute("stAng").value(), command.attribute("swAng").value()});
}

GeometryDefinition readCustom(pugi::xml_node geometry)
{
    GeometryBuilder builder;
    for (const pugi::xml_node guide : geometry.child("a:avLst").children("a:gd"))
        builder.addAdjust(guide.attribute("name").value(), guide.attribute("fmla").value());
    for (const pugi::xml_node guide : geometry.child("a:gdLst").children("a:gd"))
        builder.addGuide(guide.attribute("name").value(), guide.attribute("fmla").value());
    if (const pugi::xml_node rect = geometry.child("a:rect"))
        builder.setTextRectangle({rect.attribute("l").value(), rect.attribute("t").value(), rect.attribute("r").value(),
                                  rect.attribute("b").value()});
    for (const pugi::xml_node path : geometry.child("a:pathLst").children("a:path")) {
        // A path that says nothing is filled normally and stroked.
        builder.addPath(number(path.attribute("w")), number(path.attribute("h")),
                        path.attribute("fill").as_string("norm"), path.attribute("stroke").as_bool(true));
        for (const pugi::xml_node command : path.children())
            readCommand(builder, command);
    }
    return builder.take();
}

constexpr int turnedGrid = 100000; // side of the square in which turned paths are written

// Writes an outline as plain numbers on the turned grid, so the path must already be scaled to it.
void appendPath(pugi::xml_node list, const GeometryPath& drawn)
{
    // Indexed by the value of PathFill, so the two must keep the same order.
    static const char* const fills[] = {"none", "norm", "lighten", "lightenLess", "darken", "darkenLess"};
    pugi::xml_node path = list.append_child("a:path");
    path.append_attribute("w") = turnedGrid;
    path.append_attribute("h") = turnedGrid;
    path.append_attribute("fill") = fills[static_cast<int>(drawn.fill)];
    path.append_attribute("stroke") = drawn.stroke ? "1" : "0";

    pugi::xml_node command;
    QPointF start;
    for (int i = 0; i < drawn.path.elementCount(); ++i) {
        const QPainterPath::Element element = drawn.path.elementAt(i);
        // Qt stores a cubic curve as one curve element and two data elements. The data elements
        // open no command of their own but add their points to the current one, which gives
        // a:cubicBezTo its three points.
        if (element.type != QPainterPath::CurveToDataElement)
            command = path.append_child(element.isMoveTo()   ? "a:moveTo"
                                        : element.isLineTo() ? "a:lnTo"
                                                             : "a:cubicBezTo");
        pugi::xml_node point = command.append_child("a:pt");
        point.append_attribute("x") = qRound(element.x);
        point.append_attribute("y") = qRound(element.y);

        // QPainterPath has no element for closing; a closed figure simply ends where it began. A
        // figure ends at the last element or before the next move, and gets a:close when that
        // point equals its start.
        const bool endsFigure = i + 1 == drawn.path.elementCount() || drawn.path.elementAt(i + 1).isMoveTo();
        if (element.isMoveTo())
            start = element;
        else if (endsFigure && start == element)
            path.append_child("a:close");
    }
}

} // namespace

// Unites the filled parts; paths without a fill are only lines and add no area. The first filled
// path is taken as it is, without a union that would rebuild its curves.
QPainterPath GeometryOutlines::whole() const
{
    QPainterPath result;
    for (const GeometryPath& one : paths) {
        if (one.fill != PathFill::None)
            result = result.isEmpty() ? one.path : result.united(one.path);
    }
    return result;
}

// Numbers outside the table become a rectangle. That includes the -1 that typeOfName gives for an
// unknown name, so the constructor below relies on this too.
Geometry2D::Geometry2D(int type)
{
    setGeometryType(type >= 0 && type < presetCount() ? type : rectangleType);
}

Geometry2D::Geometry2D(const QByteArray& presetName)
    : Geometry2D(typeOfName(presetName))
{
}

void Geometry2D::setGeometryType(int type)
{
    // Unknown types are ignored, and setting the current type again keeps its adjusts. The
    // definition is checked as well because a new object can carry the right number before it has
    // one.
    if (type < 0 || type >= presetCount() || (type == m_type && m_definition))
        return;
    m_type = type;
    m_definition = presets()[type].definition;
    // Adjusts belong to the names of the old definition, and the source only to a free shape, so
    // neither may survive the change.
    m_adjusts.clear();
    m_source.clear();
}

QByteArray Geometry2D::presetName() const
{
    // A free shape has no place in the table, so its type must not be used as an index.
    return isCustom() ? QByteArray() : presets()[m_type].name;
}

// The definition's list in its own order, with stated values in place of the defaults. Stated
// names that the definition lacks do not appear.
QVector<Geometry2D::Adjust> Geometry2D::adjustValues() const
{
    QVector<Adjust> values = m_definition->adjusts;
    for (Adjust& value : values) {
        for (const Adjust& stated : m_adjusts)
            if (stated.name == value.name)
                value.value = stated.value;
    }
    return values;
}

double Geometry2D::adjust(const QByteArray& name, double absent) const
{
    for (const Adjust& value : adjustValues())
        if (value.name == name)
            return value.value;
    return absent;
}

// Replaces an earlier value of the same name, so each name is stored at most once.
void Geometry2D::setAdjust(const QByteArray& name, double value)
{
    for (Adjust& stated : m_adjusts) {
        if (stated.name == name) {
            stated.value = value;
            return;
        }
    }
    m_adjusts.append({name, value});
}

// Gives 0 past the end; the position must not be negative.
double Geometry2D::adjustAt(int position) const
{
    const QVector<Adjust> values = adjustValues();
    return position < values.size() ? values[position].value : 0;
}

// A width of 1440 twips is calculated as 914400 EMU, and paths and text rectangle are divided by
// 635 again at the end.
GeometryOutlines Geometry2D::outlines(const QSizeF& twips) const
{
    // Free paths may be given in EMU of the shape, so everything is calculated in them.
    GeometryOutlines result = m_definition->outlines(adjustValues(), twips * emuPerTwip);
    const QTransform toTwips = QTransform::fromScale(1 / emuPerTwip, 1 / emuPerTwip);
    for (GeometryPath& one : result.paths)
        one.path = toTwips.map(one.path);
    result.textRectangle = toTwips.mapRect(result.textRectangle);
    return result;
}

// Only free shapes are rewritten; presets, full turns and empty sizes return unchanged. The size
// is that before the turn and is needed to resolve the guides.
Geometry2D Geometry2D::turned(int quarters, const QSizeF& twips) const
{
    if (!isCustom() || quarters % 4 == 0 || twips.isEmpty())
        return *this;
    // In a square a quarter turn maps the box onto itself, so the same grid suits a shape of 200
    // by 100 and its turned box of 100 by 200.
    const QTransform toSquare = QTransform::fromScale(turnedGrid / twips.width(), turnedGrid / twips.height());
    // The calls apply from last to first: centre to the origin, turn clockwise, and back. One
    // quarter takes the top left corner (0, 0) to (100000, 0), the top right.
    const QTransform turn = QTransform()
                                .translate(turnedGrid / 2.0, turnedGrid / 2.0)
                                .rotate(90.0 * quarters)
                                .translate(-turnedGrid / 2.0, -turnedGrid / 2.0);
    // Building XML and reading it back gives the result a definition and a source that match. Only
    // paths are written, so the new shape has no adjusts, guides or text rectangle.
    pugi::xml_document properties;
    pugi::xml_node paths = properties.append_child("a:custGeom").append_child("a:pathLst");
    for (const GeometryPath& one : outlines(twips).paths)
        appendPath(paths, {(toSquare * turn).map(one.path), one.fill, one.stroke});
    return readFrom(properties);
}

// Compares effective adjusts, so a value stated equal to its default is the same as one not
// stated. Free shapes are compared by their source text, so one drawing written in two ways counts
// as different.
bool Geometry2D::operator==(const Geometry2D& other) const
{
    return m_type == other.m_type && m_source == other.m_source && adjustValues() == other.adjustValues();
}

int Geometry2D::presetCount()
{
    return static_cast<int>(presets().size());
}

// The index is built once, which is sound because the table never changes.
int Geometry2D::typeOfName(const QByteArray& presetName)
{
    static const QHash<QByteArray, int> types = [] {
        QHash<QByteArray, int> result;
        for (int i = 0; i < presetCount(); ++i)
            result.insert(presets()[i].name, i);
        return result;
    }();
    return types.value(presetName, -1);
}

bool Geometry2D::isIn(pugi::xml_node properties)
{
    return properties.child("a:prstGeom") || properties.child("a:custGeom");
}

// A free shape wins if both elements are present. An unknown preset name gives a rectangle.
Geometry2D Geometry2D::readFrom(pugi::xml_node properties)
{
    if (const pugi::xml_node free = properties.child("a:custGeom")) {
        Geometry2D result;
        result.m_type = customType;
        result.m_definition = std::make_shared<const GeometryDefinition>(readCustom(free));
        result.m_source = textOf(free);
        return result;
    }
    const pugi::xml_node preset = properties.child("a:prstGeom");
    Geometry2D result(QByteArray(preset.attribute("prst").value()));
    for (const pugi::xml_node guide : preset.child("a:avLst").children("a:gd")) {
        // Only the part after the first space is read as a number; text that is none counts as 0.
        const std::string_view value = named(guide.attribute("fmla").value()).second; // "val 16667"
        result.setAdjust(guide.attribute("name").value(), bytes(value).toDouble());
    }
    return result;
}

void Geometry2D::writeTo(package::Journal& journal, pugi::xml_node properties) const
{
    // The presence check is needed too, since reading a node without geometry can also give a
    // rectangle that equals this one.
    if (isIn(properties) && readFrom(properties) == *this)
        return;
    if (isCustom()) {
        // Makes an element at the place that the order of children demands, puts the kept source
        // next to it, and then removes this placeholder.
        const pugi::xml_node place = journal.insertOrdered(properties, "a:custGeom");
        journal.insertXml(properties, {m_source.constData(), static_cast<size_t>(m_source.size())}, place);
        journal.remove(place);
        // Looks up the child afresh each time, as a removed node can't lead to the next one.
        for (pugi::xml_node old = properties.child("a:prstGeom"); old; old = properties.child("a:prstGeom"))
            journal.remove(old);
        return;
    }
    journal.removeChildren(properties, {"a:custGeom"});
    const pugi::xml_node preset = journal.ensure(properties, "a:prstGeom");
    journal.setAttribute(preset, "prst", presetName().constData());
    const pugi::xml_node list = journal.ensure(preset, "a:avLst");
    // The list is emptied and written anew, so adjusts that are no longer stated disappear.
    // Defaults are not written out.
    journal.removeChildren(list, {"a:gd"});
    for (const Adjust& adjust : m_adjusts) {
        const pugi::xml_node guide = journal.insertOrdered(list, "a:gd");
        journal.setAttribute(guide, "name", adjust.name.constData());
        // Values are rounded to whole numbers: 16666.7 is written as "val 16667".
        journal.setAttribute(guide, "fmla", ("val " + QByteArray::number(qRound64(adjust.value))).constData());
    }
}

} // namespace drawing
