// Columns that were set with tabs. In letters of another width a word may end before an earlier stop, and the next one
// slips out of its column.
#pragma once

#include <QHash>
#include <QString>

#include <vector>

class _Slide;

class TabbedColumns
{
public:
    explicit TabbedColumns(_Slide& slide);
    void keep(_Slide& slide) const; // inside the caller's step

private:
    struct Text {
        QString letters;
        double width; // of the frame, twips
        // Where the words after each tab begin, in twips from the beginning of their paragraph.
        std::vector<std::vector<double>> paragraphs;
    };
    QHash<int, Text> m_texts; // by the ids of their shapes
};
