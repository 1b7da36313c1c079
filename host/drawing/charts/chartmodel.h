// What a chart's part says, as plain values. Only the stored values are read, never the embedded workbook.
#pragma once

#include "host/drawing/outline.h"

#include <QStringList>

#include <map>
#include <optional>
#include <vector>

class Shape;

namespace chart
{

// How a text of the chart looks. The size is in twips.
struct TextStyle {
    double size = 200;
    bool bold = false;
    bool italic = false;
    QString face = QStringLiteral("+mn-lt");
    drawing::Fill fill = drawing::Fill::solid(drawing::Color(drawing::Color::Text1));
    std::optional<double> rotation; // degrees, clockwise
};

// Absent members are left to the chart's default look.
struct ShapeLook {
    std::optional<drawing::Fill> fill;
    std::optional<drawing::Outline> line;

    static ShapeLook read(pugi::xml_node properties, const package::Part* part); // "c:spPr"
};

// Fractions of the chart's size. Without a position the part is placed by itself.
struct ManualLayout {
    std::optional<double> x;
    std::optional<double> y;
    std::optional<double> width;
    std::optional<double> height;
    bool isInner = false; // of the plot area: the axes' rectangle, without their labels
};

struct Title {
    QStringList lines;
    TextStyle style;
    ManualLayout layout;
    bool overlays = false;
};

struct Labels {
    bool value = false;
    bool category = false;
    bool series = false;
    bool percent = false;
    QString separator = QStringLiteral("; ");
    QString format;
    QByteArray position; // "outEnd", "ctr" ...; empty = the kind's own
    TextStyle style;

    bool isShown() const { return value || category || series || percent; }
};

struct Point {
    ShapeLook look;
    double explosion = 0; // of the radius
};

struct Marker {
    QByteArray symbol; // "none", "circle" ...; empty = by the series' number
    double size = 100; // twips
    ShapeLook look;
};

struct Series {
    int index = 0; // gives the default colour
    QString name;
    QStringList categories;
    std::vector<double> values; // not a number where nothing is stored
    std::vector<double> x;      // of scatter charts
    std::vector<double> sizes;  // of bubbles
    QString format;             // of the values
    QString categoryFormat;
    ShapeLook look;
    Marker marker;
    Labels labels;
    std::map<int, Point> points;
    std::map<int, Labels> pointLabels;
    bool isSmooth = false;
    double explosion = 0;
};

enum class Kind { Other, Bar, Column, Line, Area, Pie, Doughnut, Scatter, Radar };
enum class Grouping { Clustered, Standard, Stacked, Percent };

// Series that are painted in one way on one pair of axes.
struct Group {
    Kind kind = Kind::Other;
    Grouping grouping = Grouping::Standard;
    std::vector<Series> series;
    bool variesColors = false;
    bool hasMarkers = true; // of lines
    bool hasLines = true;   // of scatter charts
    bool isFilled = false;  // of radars
    double gapWidth = 1.5;  // of a column's width
    double overlap = 0;
    double firstAngle = 0; // degrees, clockwise from the top
    double holeSize = 0.5;
    std::vector<QByteArray> axes;

    bool isStacked() const { return grouping == Grouping::Stacked || grouping == Grouping::Percent; }
    bool isHorizontal() const { return kind == Kind::Bar; }
    bool isRound() const { return kind == Kind::Pie || kind == Kind::Doughnut; }
    bool showsLine() const { return kind == Kind::Line || kind == Kind::Scatter || (kind == Kind::Radar && !isFilled); }
};

enum class AxisKind { Category, Value, Date, Series };
enum class TickMark { None, Inside, Outside, Cross };

struct Axis {
    QByteArray id;
    QByteArray crossingId;
    AxisKind kind = AxisKind::Value;
    bool isDeleted = false;
    bool isReversed = false;
    std::optional<double> minimum;
    std::optional<double> maximum;
    std::optional<double> majorUnit;
    std::optional<double> logBase;
    QByteArray crosses; // "autoZero", "min", "max"; where this one stands on the other
    std::optional<double> crossesAt;
    bool crossesBetween = true; // categories stand between the tick marks
    std::optional<ShapeLook> majorGridlines;
    std::optional<ShapeLook> minorGridlines;
    TickMark majorTicks = TickMark::Outside;
    QByteArray labelPosition = "nextTo"; // "low", "high", "none"
    QString format;
    bool formatFromSource = true;
    int labelInterval = 0; // 0 = as many as there is room for
    ShapeLook look;
    TextStyle style;
    std::optional<Title> title;
};

struct Legend {
    char place = 'r'; // r, l, t, b; c = upper right corner
    TextStyle style;
    ManualLayout layout;
    ShapeLook look;
    bool overlays = false;
    std::vector<int> deletedEntries;
};

struct Model {
    std::vector<Group> groups;
    std::vector<Axis> axes;
    std::optional<Title> title;
    std::optional<Legend> legend;
    ManualLayout plotLayout;
    ShapeLook look;
    ShapeLook plotLook;
    bool hasRoundedCorners = false;

    const Axis* axis(const QByteArray& id) const;
    bool isPainted() const; // false when a group is of a kind that we don't paint

    static Model read(const package::Part& part);
};

// Where a shape's chart is stored; null for other shapes, and when it can't be read.
const package::Part* partOf(const Shape& shape);

} // namespace chart
