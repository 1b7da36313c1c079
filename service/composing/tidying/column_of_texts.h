// Texts that stand one below the other, and the room that they would take in another width.
#pragma once

#include "service/composing/tidying/drawing.h"
#include "service/matching/measure.h"

class ColumnOfTexts
{
public:
    explicit ColumnOfTexts(Drawing& drawing)
        : m_drawing(drawing)
    {
    }

    // `by`: letters grow by so much.
    double heightIn(double width, double by);
    double heightOf(int text, double width, double by);
    double between(int i) const; // a text and the one before it
    bool keepsWords(double width, double by);
    // The share of short lines, which the user has whole, that would be broken.
    double brokenLines(double width, double by);
    QRectF letters() const;
    // Their frames begin with their words.
    void dropIndent(int text);

    static bool isBlank(const pugi::xml_node& paragraph);

    QVector<int> texts;

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    struct Frame {
        double innerWidth, indent;
        int blanks; // within its words
    };
    Frame frameOf(int text);
    double indentOf(int text) const;
    std::vector<pugi::xml_node> blanksOf(int text) const;
    int blanksWithin(int text) const;
    int rowsOf(int text, double width, double by, double indent);

    Drawing& m_drawing;
    Measure m_measure;
    QHash<int, Frame> m_frames; // by texts: all arrangements ask
};
