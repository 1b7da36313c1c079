// Texts that stand one below the other, and the room that they would take in another width.
#pragma once

#include "service/composing/tidying/drawing.h"
#include "service/matching/fitting/measure.h"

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
    bool keepsLines(int text, double width, double by); // all that the user sees, whatever measuring its words says
    // The share of short lines, which the user has whole, that would be broken.
    double brokenLines(double width, double by);
    bool breaksHeadings(double width, double by);    // bold lines above others, whole so far
    bool leavesLoneWords(double width, double by);   // one or two, of a line that the user has whole
    bool needsMoreRows(double width, double by);     // than some text has
    bool keepsCode(double width, double by) const;   // each of its lines stays whole
    bool keepsTypedIndents(double width, double by); // lines moved in by blanks would go on further left
    bool partsUnits(double width, double by);        // a number and what it counts, on one line so far
    int poorEnds(double width, double by);           // paragraphs whose last line is but a sign or a syllable
    QRectF letters() const;
    // Its letters fill the place, which is as high as they need. `isAlone`: they may also stand in its middle.
    void set(int text, const QRectF& place, double by, bool isAlone);
    // Effects name paragraphs by their numbers, which must stay when blank ones go.
    bool countsBlanks(int text) const;
    bool isCrossedBy(int text, const QRectF& box); // its words; lines end earlier than their frame
    void alignLeft(int text);                      // but for what ends at the right
    void closeUp(int text);                        // blank lines that kept room for a picture go, but for one

    QVector<int> texts;
    QSet<int> boxed; // of these, with a fill of their own that goes along

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    bool breaks(int text, const SlideLine& line, double width, double by);
    struct Frame {
        double innerWidth, indent;
        int blanks; // within its words
    };
    static bool isBlank(const pugi::xml_node& paragraph);
    Frame frameOf(int text);
    QRectF outlineOf(int text) const;                 // its box, else its letters
    double paddingOf(int text) const;                 // on both sides of its letters
    double growthInBox(int text, double width) const; // of its letters, at most, where all lines stay whole
    void dropIndent(int text);                        // its frame begins with its words
    double indentOf(int text) const;
    std::vector<pugi::xml_node> blanksOf(int text) const;
    int blanksWithin(int text) const;
    int rowsOf(int text, double width, double by, double indent);
    int rowsNow(int text); // as the user has it
    double pitchOf(int text);

    Drawing& m_drawing;
    Measure m_measure;
    std::vector<pugi::xml_node> surplusOf(int text) const;

    QSet<int> m_closed;
    QHash<int, Frame> m_frames; // by texts: all arrangements ask
};
