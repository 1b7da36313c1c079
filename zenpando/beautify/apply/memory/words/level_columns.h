// Texts side by side, as large as each other: "for" and "against", two lists. They are compared line by line.
#pragma once

#include <QHash>
#include <QString>

#include <vector>

class _Slide;

namespace drawing
{
class AbstractShape;
}

class LevelColumns
{
public:
    explicit LevelColumns(_Slide& slide);

    // Where a change has made one of them smaller, or set its lines closer, the others follow. Those that stand on
    // their last lines go on beginning side by side, though one would need a line less now.
    void keep(_Slide& slide) const;

private:
    struct Column {
        int id;
        QString letters;
        int lines;
        double top; // of its words, points
    };
    static void keepFirstLines(const std::vector<Column>& row, const std::vector<drawing::AbstractShape*>& columns);

    std::vector<std::vector<Column>> m_rows;
};
