// The form of a shape: one of the format's presets or free paths, both described by guide formulas.
#pragma once

#include <QByteArray>
#include <QPainterPath>
#include <QVector>

#include <pugixml.hpp>

#include <memory>

namespace package
{
class Journal;
} // namespace package

namespace drawing
{

struct GeometryDefinition;

enum class PathFill { None, Normal, Lighten, LightenLess, Darken, DarkenLess };

struct GeometryPath {
    QPainterPath path;
    PathFill fill = PathFill::Normal;
    bool stroke = true;
};

// Measured from the shape's own top-left corner, in the unit of the size that was asked for.
struct GeometryOutlines {
    QVector<GeometryPath> paths;
    QRectF textRectangle;

    QPainterPath whole() const; // all filled paths as one, for clips and shadows
};

class Geometry2D
{
public:
    // Numbers of the presets, as the object model knows them: position in the format's list from 0.
    static constexpr int customType = -1;
    static constexpr int rectangleType = 4;

    Geometry2D()
        : Geometry2D(rectangleType)
    {
    }
    explicit Geometry2D(int type);
    explicit Geometry2D(const QByteArray& presetName); // a rectangle for unknown names

    int geometryType() const { return m_type; }
    void setGeometryType(int type); // −1 leaves it; adjust values start anew
    bool isCustom() const { return m_type == customType; }
    QByteArray presetName() const; // "roundRect"; empty for free paths

    struct Adjust {
        QByteArray name;
        double value = 0;
        bool operator==(const Adjust&) const = default;
    };
    // Effective values in the preset's order: its own ones where the shape states none.
    QVector<Adjust> adjustValues() const;
    double adjust(const QByteArray& name, double absent = 0) const;
    void setAdjust(const QByteArray& name, double value);
    double adj1() const { return adjustAt(0); }
    double adj2() const { return adjustAt(1); }

    // A size in twips, before flips and rotation.
    GeometryOutlines outlines(const QSizeF& twips) const;

    // Free paths as they lie in a shape of this size, turned clockwise inside their frame. Presets stay as they are.
    Geometry2D turned(int quarters, const QSizeF& twips) const;

    bool operator==(const Geometry2D& other) const;

    static int presetCount();
    static int typeOfName(const QByteArray& presetName); // −1 when unknown

    // The geometry below "p:spPr"; a rectangle when it has none.
    static Geometry2D readFrom(pugi::xml_node properties);
    static bool isIn(pugi::xml_node properties);
    // An equal geometry makes no edit. Free paths are copied as they are.
    void writeTo(package::Journal& journal, pugi::xml_node properties) const;

private:
    double adjustAt(int position) const;

    int m_type = rectangleType;
    QVector<Adjust> m_adjusts; // stated by the shape
    std::shared_ptr<const GeometryDefinition> m_definition;
    QByteArray m_source; // the element of free paths, as it stands in the file
};

} // namespace drawing
