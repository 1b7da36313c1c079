// Paragraphs that would get one more line in other letters, often for a single short word, or a wider one that takes in
// the next word. Others reach the arrow beside them.
#pragma once

#include <QHash>
#include <QString>

#include <vector>

namespace text
{
class TextBody;
}
class _Slide;

class KeptLines
{
public:
    explicit KeptLines(_Slide& slide);

    // Where that is enough, their letters move closer together, by as little as it takes. On a picture they also move
    // apart: a panel may be painted there, out of which a wider line would stick. A justified title whose words would
    // stand far apart is no longer justified.
    void keep(_Slide& slide) const;

    // What its user gave the texts that were changed so, for other letters that are to come now.
    static void giveBack(_Slide& slide);

private:
    struct Text {
        QString letters;
        std::vector<int> lines;     // of each paragraph
        std::vector<double> widths; // of the widest of them
        double blank;               // the widest between the words of a title
        std::vector<double> toArrows;
    };
    QHash<int, Text> m_texts;
};

// Whether no line should end between them: within a word, or between a number and its unit or sign.
bool belongTogether(const QString& before, const QString& after);

// Whether this line begins with what belongs to the one above.
bool isTornOff(const text::TextBody& body, int line);
bool hasTornLine(const text::TextBody& body);

int wholeParagraphCount(const text::TextBody& body); // each on a single line
