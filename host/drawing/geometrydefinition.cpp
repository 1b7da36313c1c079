/*
 * Turns guide formulas and path commands into painter paths. GeometryBuilder replaces each name or
 * number by a place in a row of values as it is fed, so guides must arrive before whatever uses
 * them and a path before its commands. For a given size, values() fills that row in one pass from
 * front to back, which works because a cell's operands were placed before the cell itself.
 * outlines() then draws the paths and the text rectangle from the same row.
 */
#include "host/drawing/geometrydefinition.h"

#include <QtMath>

#include <charconv>
#include <cmath>

namespace drawing
{

namespace
{

using Operation = GeometryDefinition::Operation;

constexpr double fullTurn = 21600000; // angles are in 1/60000 degree

// A quarter turn of 5400000 becomes π/2. Formulas and arcs keep the file's unit and convert just
// before the trigonometry.
double radians(double angle)
{
    return angle / fullTurn * 2 * M_PI;
}

double fixedAngle(double radians)
{
    return radians / (2 * M_PI) * fullTurn;
}

// Division by zero counts as 0. values() would turn an infinite result into 0 as well, but here
// the division does not even happen.
double quotient(double value, double divisor)
{
    return divisor == 0 ? 0 : value / divisor;
}

// What every formula may use without stating it.
struct SizeValue {
    const char* name;
    double (*value)(double w, double h);
};

double side(double w, double h)
{
    return std::min(w, h);
}

// The position in this table is the place of the value, for the builder and for values() alike.
// "l" has to stay first, or another value that is 0: operands and command arguments that were not
// given keep place 0 and must read as 0.
constexpr SizeValue sizeValues[] = {
    {"l", [](double, double) { return 0.0; }},
    {"t", [](double, double) { return 0.0; }},
    {"r", [](double w, double) { return w; }},
    {"b", [](double, double h) { return h; }},
    {"w", [](double w, double) { return w; }},
    {"h", [](double, double h) { return h; }},
    {"hc", [](double w, double) { return w / 2; }},
    {"vc", [](double, double h) { return h / 2; }},
    {"ls", [](double w, double h) { return std::max(w, h); }},
    {"ss", [](double w, double h) { return side(w, h); }},
    {"wd2", [](double w, double) { return w / 2; }},
    {"wd3", [](double w, double) { return w / 3; }},
    {"wd4", [](double w, double) { return w / 4; }},
    {"wd5", [](double w, double) { return w / 5; }},
    {"wd6", [](double w, double) { return w / 6; }},
    {"wd8", [](double w, double) { return w / 8; }},
    {"wd10", [](double w, double) { return w / 10; }},
    {"wd12", [](double w, double) { return w / 12; }},
    {"wd32", [](double w, double) { return w / 32; }},
    {"hd2", [](double, double h) { return h / 2; }},
    {"hd3", [](double, double h) { return h / 3; }},
    {"hd4", [](double, double h) { return h / 4; }},
    {"hd5", [](double, double h) { return h / 5; }},
    {"hd6", [](double, double h) { return h / 6; }},
    {"hd8", [](double, double h) { return h / 8; }},
    {"hd10", [](double, double h) { return h / 10; }},
    {"hd12", [](double, double h) { return h / 12; }},
    {"hd32", [](double, double h) { return h / 32; }},
    {"ssd2", [](double w, double h) { return side(w, h) / 2; }},
    {"ssd4", [](double w, double h) { return side(w, h) / 4; }},
    {"ssd6", [](double w, double h) { return side(w, h) / 6; }},
    {"ssd8", [](double w, double h) { return side(w, h) / 8; }},
    {"ssd16", [](double w, double h) { return side(w, h) / 16; }},
    {"ssd32", [](double w, double h) { return side(w, h) / 32; }},
    {"cd2", [](double, double) { return fullTurn / 2; }},
    {"cd4", [](double, double) { return fullTurn / 4; }},
    {"cd8", [](double, double) { return fullTurn / 8; }},
    {"3cd4", [](double, double) { return fullTurn * 3 / 4; }},
    {"3cd8", [](double, double) { return fullTurn * 3 / 8; }},
    {"5cd8", [](double, double) { return fullTurn * 5 / 8; }},
    {"7cd8", [](double, double) { return fullTurn * 7 / 8; }},
};

// Operands that an operation does not have arrive as the value of place 0 and are ignored. Angles
// come in and go out in the file's unit; only cat2 and sat2 work with an angle that stays inside
// the formula.
double calculated(Operation operation, double x, double y, double z)
{
    switch (operation) {
    case Operation::Constant:
    case Operation::AdjustValue:
    case Operation::Copy:
        return x;
    case Operation::MultiplyDivide:
        return quotient(x * y, z);
    case Operation::AddSubtract:
        return x + y - z;
    case Operation::AddDivide:
        return quotient(x + y, z);
    // Zero takes the second branch, as negative values do.
    case Operation::IfElse:
        return x > 0 ? y : z;
    case Operation::Absolute:
        return std::abs(x);
    // The formula names x first, std::atan2 wants y first: "at2 0 100" is a quarter turn, 5400000.
    case Operation::ArcTan:
        return fixedAngle(std::atan2(y, x));
    // x is scaled by the direction of the point (y, z). "cat2 10 3 4" gives 10 * 3 / 5 = 6, and
    // sat2 gives 8 for the same operands.
    case Operation::CosArcTan:
        return x * std::cos(std::atan2(z, y));
    case Operation::Cosine:
        return x * std::cos(radians(y));
    case Operation::Maximum:
        return std::max(x, y);
    case Operation::Minimum:
        return std::min(x, y);
    // The length of a vector, not a remainder: "mod 3 4 0" is 5.
    case Operation::Modulus:
        return std::sqrt(x * x + y * y + z * z);
    // x is the lower limit, y the value and z the upper limit: "pin 0 60000 50000" gives 50000.
    // The limits may be crossed, which std::clamp would not allow.
    case Operation::Pin:
        return y < x ? x : std::min(y, z);
    case Operation::SinArcTan:
        return x * std::sin(std::atan2(z, y));
    case Operation::Sine:
        return x * std::sin(radians(y));
    case Operation::SquareRoot:
        return std::sqrt(std::max(x, 0.0));
    case Operation::Tangent:
        return x * std::tan(radians(y));
    }
    return 0;
}

struct OperationName {
    std::string_view name;
    Operation operation;
    // So many operands are read from the formula; further ones are ignored and lacking ones count
    // as 0.
    int arguments;
};

// "val" is a Copy and not a Constant because its operand may be a name; for a number, placeOf()
// makes the Constant cell that is copied.
constexpr OperationName operationNames[] = {
    {"val", Operation::Copy, 1},        {"*/", Operation::MultiplyDivide, 3}, {"+-", Operation::AddSubtract, 3},
    {"+/", Operation::AddDivide, 3},    {"?:", Operation::IfElse, 3},         {"abs", Operation::Absolute, 1},
    {"at2", Operation::ArcTan, 2},      {"cat2", Operation::CosArcTan, 3},    {"cos", Operation::Cosine, 2},
    {"max", Operation::Maximum, 2},     {"min", Operation::Minimum, 2},       {"mod", Operation::Modulus, 3},
    {"pin", Operation::Pin, 3},         {"sat2", Operation::SinArcTan, 3},    {"sin", Operation::Sine, 2},
    {"sqrt", Operation::SquareRoot, 1}, {"tan", Operation::Tangent, 2},
};

// Names not listed here, an empty one included, mean the normal fill.
PathFill fillNamed(std::string_view name)
{
    if (name == "none")
        return PathFill::None;
    if (name == "lighten")
        return PathFill::Lighten;
    if (name == "lightenLess")
        return PathFill::LightenLess;
    if (name == "darken")
        return PathFill::Darken;
    if (name == "darkenLess")
        return PathFill::DarkenLess;
    return PathFill::Normal;
}

// An angle as seen from the centre, turned into the one that the ellipse's equation counts with.
double ellipseAngle(double angle, double radiusX, double radiusY)
{
    // std::atan2 answers only between −π and π, so whole turns are put aside and added again.
    // Otherwise an arc from 90 to 270 degrees would end at −90 and run backwards.
    const double turns = std::floor(angle / (2 * M_PI) + 0.5);
    const double rest = angle - turns * 2 * M_PI;
    // With radii of 200 and 100, a direction of 45 degrees becomes about 63.4, where the ellipse's
    // point is (89.4, 89.4).
    return std::atan2(radiusX * std::sin(rest), radiusY * std::cos(rest)) + turns * 2 * M_PI;
}

// Radii and angles are those of the path's grid; the scale leads to the shape.
void addArc(QPainterPath& path, double radiusX, double radiusY, double start, double sweep, const QPointF& scale)
{
    // One radius of 0 still draws, as an ellipse pressed flat.
    if ((radiusX == 0 && radiusY == 0) || sweep == 0)
        return;
    // More than one turn would only retrace the ellipse. The limit also keeps the number of pieces
    // small for absurd sweeps.
    sweep = std::clamp(sweep, -fullTurn, fullTurn);
    const double from = ellipseAngle(radians(start), radiusX, radiusY);
    double to = ellipseAngle(radians(start + sweep), radiusX, radiusY);
    // Set directly, because a huge start angle swallows the sweep in the sum and would leave no
    // arc at all.
    if (std::abs(sweep) == fullTurn)
        to = from + (sweep > 0 ? 2 : -2) * M_PI;
    // Scaled only now: the angles above belong to the grid's radii, and unequal scales would shift
    // the end points if they came first.
    radiusX *= scale.x();
    radiusY *= scale.y();

    // The file gives no centre. It follows from the current point, which is where the arc starts.
    const QPointF centre = path.currentPosition() - QPointF(radiusX * std::cos(from), radiusY * std::sin(from));
    // One cubic curve for each quarter turn or part of it, so 100 degrees take two. The small
    // deduction keeps rounding from adding a piece to exact quarters.
    const int pieces = std::max(1, static_cast<int>(std::ceil(std::abs(to - from) / (M_PI / 2) - 1e-9)));
    const double step = (to - from) / pieces;
    // About 0.5523 for a quarter turn. A backward sweep makes the step and this length negative,
    // which turns the control points the right way round.
    const double reach = 4.0 / 3 * std::tan(step / 4); // of the control points, for a unit circle
    for (int i = 0; i < pieces; ++i) {
        const double a = from + i * step;
        const double b = a + step;
        const auto point = [&](double x, double y) { return centre + QPointF(radiusX * x, radiusY * y); };
        path.cubicTo(point(std::cos(a) - reach * std::sin(a), std::sin(a) + reach * std::cos(a)),
                     point(std::cos(b) + reach * std::sin(b), std::sin(b) - reach * std::cos(b)),
                     point(std::cos(b), std::sin(b)));
    }
}

QPainterPath painterPath(const GeometryDefinition::Path& path, const std::vector<double>& values, const QSizeF& size)
{
    // Each axis has its own scale: a grid 100 wide in a shape of 2000 gives 20. Without a grid the
    // points already are in the shape's unit.
    const double scaleX = path.width > 0 ? size.width() / path.width : 1;
    const double scaleY = path.height > 0 ? size.height() / path.height : 1;

    QPainterPath result;
    QPointF start;
    bool closed = true; // a line after a closed figure starts where that one did
    for (const GeometryDefinition::Command& command : path.commands) {
        const auto value = [&](int i) { return values[command.arguments[i]]; };
        const auto point = [&](int i) { return QPointF(value(2 * i) * scaleX, value(2 * i + 1) * scaleY); };
        if (command.kind == 'M') {
            start = point(0);
            result.moveTo(start);
            closed = false;
            continue;
        }
        if (command.kind == 'Z') {
            // A second close in a row is passed over.
            if (!closed)
                result.closeSubpath();
            closed = true;
            continue;
        }
        // addArc() reads the current position, so it has to be right before any segment. If no
        // move came first, the figure starts at the origin.
        if (closed)
            result.moveTo(start);
        closed = false;
        if (command.kind == 'L')
            result.lineTo(point(0));
        else if (command.kind == 'Q')
            result.quadTo(point(0), point(1));
        else if (command.kind == 'C')
            result.cubicTo(point(0), point(1), point(2));
        else if (command.kind == 'A')
            addArc(result, value(0), value(1), value(2), value(3), {scaleX, scaleY});
    }
    return result;
}

} // namespace

// Empty pieces are dropped, so repeated spaces do not shift the operands of a formula. The parts
// point into the given text and must not outlive it.
std::vector<std::string_view> split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    while (!text.empty()) {
        const size_t end = std::min(text.find(separator), text.size());
        if (end > 0)
            parts.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

// The parameter hides the member of the same name. It must hold a value for each adjust value of
// the definition, in that order, since the cells refer to them by number.
std::vector<double> GeometryDefinition::values(const QVector<Geometry2D::Adjust>& adjusts, const QSizeF& emu) const
{
    std::vector<double> values;
    values.reserve(std::size(sizeValues) + cells.size());
    for (const SizeValue& one : sizeValues)
        values.push_back(one.value(emu.width(), emu.height()));
    for (const Cell& cell : cells) {
        if (cell.operation == Operation::Constant)
            values.push_back(cell.constant);
        else if (cell.operation == Operation::AdjustValue)
            values.push_back(adjusts[cell.arguments[0]].value);
        else
            values.push_back(calculated(cell.operation, values[cell.arguments[0]], values[cell.arguments[1]],
                                        values[cell.arguments[2]]));
        // Done cell by cell, so that an overflow such as 1e300 * 1e300 becomes 0 before later
        // cells calculate with it.
        if (!std::isfinite(values.back()))
            values.back() = 0;
    }
    return values;
}

GeometryOutlines GeometryDefinition::outlines(const QVector<Geometry2D::Adjust>& adjusts, const QSizeF& emu) const
{
    const std::vector<double> row = values(adjusts, emu);
    GeometryOutlines result;
    for (const Path& path : paths)
        result.paths.append({painterPath(path, row, emu), path.fill, path.stroke});
    const auto& [left, top, right, bottom] = textRectangle;
    // Made from two corners without normalizing, so formulas that cross over give a negative width
    // or height.
    result.textRectangle = QRectF(QPointF(row[left], row[top]), QPointF(row[right], row[bottom]));
    return result;
}

GeometryBuilder::GeometryBuilder()
{
    for (int i = 0; i < static_cast<int>(std::size(sizeValues)); ++i)
        m_places.insert(sizeValues[i].name, i);
    // The whole shape, unless the description says otherwise. The names have to be in m_places by
    // now.
    setTextRectangle({"l", "t", "r", "b"});
}

int GeometryBuilder::append(const GeometryDefinition::Cell& cell)
{
    m_result.cells.push_back(cell);
    // The table holds 41 values at places 0 to 40, so the first cell gets place 41.
    return static_cast<int>(std::size(sizeValues) + m_result.cells.size()) - 1;
}

int GeometryBuilder::placeOf(std::string_view nameOrNumber)
{
    double number = 0;
    const char* end = nameOrNumber.data() + nameOrNumber.size();
    // The text must be a number to its very end. An empty text counts as the number 0.
    const bool isNumber = std::from_chars(nameOrNumber.data(), end, number).ptr == end; // "3cd4" is none
    if (!isNumber) {
        const auto known = m_places.constFind(QByteArray::fromRawData(nameOrNumber.data(), int(nameOrNumber.size())));
        if (known != m_places.constEnd())
            return *known;
        // The start of an unknown name such as "3x" may have been read as 3.
        number = 0;
    }
    return append({GeometryDefinition::Operation::Constant, {}, number});
}

void GeometryBuilder::addAdjust(std::string_view name, std::string_view formula)
{
    const std::vector<std::string_view> parts = split(formula, ' ');
    double value = 0;
    // Only the last part counts, 50000 in "val 50000". If it is no number, the value stays 0.
    if (!parts.empty())
        std::from_chars(parts.back().data(), parts.back().data() + parts.back().size(), value);
    const QByteArray key(name.data(), static_cast<int>(name.size()));
    const int number = m_result.adjusts.size();
    m_result.adjusts.append({key, value});
    m_places.insert(key, append({GeometryDefinition::Operation::AdjustValue, {number}, 0}));
}

void GeometryBuilder::addGuide(std::string_view name, std::string_view formula)
{
    const std::vector<std::string_view> parts = split(formula, ' ');
    // An unknown operation or an empty formula leaves this as the constant 0, so the name still
    // gets a place.
    GeometryDefinition::Cell cell;
    for (const OperationName& known : operationNames) {
        if (parts.empty() || parts[0] != known.name)
            continue;
        cell.operation = known.operation;
        for (int i = 0; i < known.arguments; ++i)
            cell.arguments[i] = placeOf(i + 1 < static_cast<int>(parts.size()) ? parts[i + 1] : "0");
    }
    // Entered after its operands are resolved, so a guide that reuses a name can still build on
    // the earlier value. Places handed out before do not change.
    m_places.insert(QByteArray(name.data(), static_cast<int>(name.size())), append(cell));
}

void GeometryBuilder::setTextRectangle(const std::array<std::string_view, 4>& sides)
{
    for (int i = 0; i < 4; ++i)
        m_result.textRectangle[i] = placeOf(sides[i]);
}

void GeometryBuilder::addPath(double width, double height, std::string_view fill, bool stroke)
{
    m_result.paths.push_back({width, height, fillNamed(fill), stroke, {}});
}

void GeometryBuilder::addCommand(char kind, const std::vector<std::string_view>& arguments)
{
    GeometryDefinition::Command command{kind, {}};
    // At most six arguments are kept, three points for a cubic curve. Lacking ones stay at place
    // 0, the value of "l". addPath() must have been called before.
    for (size_t i = 0; i < std::min(arguments.size(), command.arguments.size()); ++i)
        command.arguments[i] = placeOf(arguments[i]);
    m_result.paths.back().commands.push_back(command);
}

} // namespace drawing
