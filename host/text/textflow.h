// Lines of a text, made and placed in their own space: x runs along the lines, y from line to line. The layout maps
// this space to the shape, turned when the text is vertical.
#pragma once

#include "host/text/textlayoutinput.h"

#include <QTextLayout>

namespace text
{

// Lines are as high as their letters' size asks, whatever the face: a substitute moves nothing. Only the lines of
// tables are as high as their face, so that rows take the room that other programs give them.
constexpr FaceHeights lineHeights{1, 0.2};

// Lines may break beside quotation marks between ideographs, but not beside those between Latin words. The layout gets
// brackets in their place that have the right rules and the same width; the marks are painted.
constexpr char16_t quotesBetweenIdeographs[] = u"\u201C\u201D\u2018\u2019";
constexpr char16_t quoteStandIns[] = u"\u3016\u3017\u3018\u3019";

// Characters that share font and style.
struct FlowPiece {
    int start = 0; // in the paragraph
    int length = 0;
    const CharacterStyle* style = nullptr;
    Script script = Script::Latin;
    QFont font;
    double size = 0;        // of the glyphs
    double raise = 0;       // of superscripts
    double inset = 0;       // of the glyph in its place, when letters are stacked
    bool isUpright = false; // stands upright in vertical text
    bool hasStandIns = false;

    FaceHeights heights = lineHeights;

    double ascent() const { return heights.ascent * size + raise; }
    double descent() const { return heights.descent * size - raise; }
};

struct FlowBullet {
    std::unique_ptr<QTextLayout> text; // null for pictures
    double width = 0;
    double size = 0;
    double distance = 0; // from its start to the text's
    const CharacterStyle* style = nullptr;
};

struct FlowParagraph {
    const LayoutParagraph* source = nullptr;
    int start = 0; // in the body
    std::unique_ptr<QTextLayout> text;
    std::vector<FlowPiece> pieces;
    std::optional<FlowBullet> bullet;
};

struct FlowLine {
    int paragraph = 0;
    int number = 0;       // in the paragraph
    int start = 0;        // in the body
    int length = 0;       // with its break or mark
    double left = 0;      // added to what the text layout answers
    double textStart = 0; // where the first character stands
    double textEnd = 0;   // trailing spaces and a hanging mark left out
    double top = 0;
    double height = 0;
    double baseline = 0; // from the top
};

struct TextFlow {
    TextFlow(const TextLayoutInput& input, const QSizeF& room);

    std::vector<FlowParagraph> paragraphs;
    std::vector<FlowLine> lines;
    double height = 0; // of the highest column, before anchoring

private:
    void addParagraph(const LayoutParagraph& source, int start);
    static double startOfText(FlowParagraph& paragraph);
    FlowLine fillLine(const FlowParagraph& paragraph, QTextLine line, double start) const;
    void breakLines(FlowParagraph& paragraph, double& y);
    void placeInColumns();

    const TextLayoutInput& m_input;
    QSizeF m_room;
    double m_columnWidth = 0;
    int m_lettersLeft; // to be laid out
};

} // namespace text
