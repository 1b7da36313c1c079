// Writes the user's words into the shapes of a design. What he has marked in them stays marked: bold, slanted and
// coloured words, links, fields and equations.
#pragma once

#include "service/composing/page/inks.h"
#include "service/composing/setting/effects.h"
#include "service/matching/plan.h"

class Writer
{
public:
    // `former` is the theme that the user's shapes, which must still be on the slide, were written for.
    Writer(const SlideContent& content, const Theme& former, const Inks& inks, Heirs& heirs, bool isOwnLook);

    // In place of the shape's sample, whose look the words take. `contrast`: the least that they must have.
    void write(pugi::xml_node shape, const PlannedText& text, const QColor& ground, double contrast);
    // Once all is written: a shape with an equation gets a second form, for programs that know none.
    static void addPlainForm(pugi::xml_node shape);

private:
    struct Look {
        pugi::xml_node letters; // the design's
        QColor ground;
        double contrast = 0;
        double size = 0;
        bool bold = false;
        QString label;           // the ink of a heading among the text
        QColor ofRank;           // the user's, where the points above have another
        bool keepsPlain = false; // words of a heading beside its bold ones
    };

    QString inkFor(const PlannedText& text, const QColor& ground) const;
    void writeMark(pugi::xml_node properties, const PlannedParagraph& paragraph, const Look& look);
    void writePart(pugi::xml_node paragraph, const TextPart& part, const Look& look) const;
    pugi::xml_node appendRun(pugi::xml_node paragraph, const QString& text, const Look& look) const;
    template<class Differs>
    bool standsOut(const SlideShape& shape, const SlideLine& line, bool alsoOnSlide, Differs differs) const;
    bool standsBesideCells() const;
    void keepEmphasis(pugi::xml_node letters, const pugi::xml_node& source, const TextPart& part,
                      const Look& look) const;

    const SlideContent& m_content;
    const Theme& m_former;
    const Inks& m_inks;
    Heirs& m_heirs;
    const bool m_isOwnLook;
    QVector<int> m_firstNumbers; // by level: of the numbered paragraphs in a row
};
