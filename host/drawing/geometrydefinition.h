// A shape's form as guide formulas and paths. Names have become places in one row of values: first those that
// come with the size, then one for each cell, which may use everything before it.
#pragma once

#include "host/drawing/geometry2d.h"

#include <QHash>

#include <array>
#include <string_view>
#include <vector>

namespace drawing
{

struct GeometryDefinition {
    enum class Operation {
        Constant,
        AdjustValue,
        Copy,
        MultiplyDivide,
        AddSubtract,
        AddDivide,
        IfElse,
        Absolute,
        ArcTan,
        CosArcTan,
        Cosine,
        Maximum,
        Minimum,
        Modulus,
        Pin,
        SinArcTan,
        Sine,
        SquareRoot,
        Tangent,
    };
    struct Cell {
        Operation operation = Operation::Constant;
        std::array<int, 3> arguments{}; // places; for AdjustValue the number of the adjust value
        double constant = 0;
    };
    struct Command {
        char kind = 'Z'; // Move, Line, Arc, Quadratic, Cubic, Z = close
        std::array<int, 6> arguments{};
    };
    struct Path {
        double width = 0; // of the grid that the points are given in; 0 = the shape's
        double height = 0;
        PathFill fill = PathFill::Normal;
        bool stroke = true;
        std::vector<Command> commands;
    };

    QVector<Geometry2D::Adjust> adjusts;
    std::vector<Cell> cells;
    std::vector<Path> paths;
    std::array<int, 4> textRectangle{}; // places of left, top, right, bottom

    GeometryOutlines outlines(const QVector<Geometry2D::Adjust>& adjusts, const QSizeF& emu) const;

private:
    std::vector<double> values(const QVector<Geometry2D::Adjust>& adjusts, const QSizeF& emu) const;
};

// Puts a definition together in the order of the file. Names that are not known yet count as 0.
class GeometryBuilder
{
public:
    GeometryBuilder();

    void addAdjust(std::string_view name, std::string_view formula);
    void addGuide(std::string_view name, std::string_view formula);
    void setTextRectangle(const std::array<std::string_view, 4>& sides);
    void addPath(double width, double height, std::string_view fill, bool stroke);
    void addCommand(char kind, const std::vector<std::string_view>& arguments); // to the latest path

    GeometryDefinition take() { return std::move(m_result); }

private:
    int placeOf(std::string_view nameOrNumber);
    int append(const GeometryDefinition::Cell& cell);

    GeometryDefinition m_result;
    QHash<QByteArray, int> m_places;
};

std::vector<std::string_view> split(std::string_view text, char separator);

} // namespace drawing
