// Texts side by side, as large as each other: "for" and "against", two lists. They are compared line by line.
#pragma once

#include <QHash>
#include <QString>

#include <vector>

class _Slide;

class LevelColumns
{
public:
    explicit LevelColumns(_Slide& slide);

    // Where a change has made one of them smaller, or set its lines closer, the others follow.
    void keep(_Slide& slide) const;

private:
    struct Column {
        int id;
        QString letters;
    };
    std::vector<std::vector<Column>> m_rows;
};
