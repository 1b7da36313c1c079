// Whether what is drawn on a slide stands out from what is painted behind it: white lines and icons were made for a
// dark ground, black ones for a light one.
#pragma once

#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/base/result.h"

#include "host/document/cellborders.h"
#include "host/drawing/color.h"

#include <QHash>

#include <compare>
#include <map>
#include <optional>

class Shape;
class SlideBase;

namespace BEAUTIFYDOCUMENT
{

// Taken before a change.
class ShapeContrasts
{
public:
    struct Look {
        float fill = 0; // 0: there is none in plain colours
        float line = 0;
        double tint = 0;     // of a pale card on a pale ground
        bool isVeil = false; // see-through in the colour of the ground: it makes what it covers paler
        bool isVeilOfDesign = false;
        bool isColored = false;
        float marks = 0; // of its list, where they have a colour of their own
        bool areMarksLikeWords = false;
        std::optional<QRgb> color;   // of its fill
        bool isOfTheme = false;      // that colour
        bool isLighter = false;      // than its ground: the fill, or the line where there is none
        quint32 fadingStops = 0;     // of a gradient: those in the colour of its ground, a bit for each
        float toPage = 0;            // the same beside the page's own ground, 0 where that has more than one colour
        float edgeToPage = 0;        // that of its line
        std::optional<QRgb> pointer; // of a line that shows something on a picture
        enum { NoGround, DarkGround, LightGround } ground = NoGround; // of the whole slide, in one colour
        double hiddenPart = 0;                                        // of an arrow or line, before the change
    };

    explicit ShapeContrasts(SlideBase& slide); // or the art of a master or layout
    Look of(int shapeId) const { return m_looks.value(shapeId); }
    std::optional<QRgb> page() const { return m_page; } // its ground in one colour
    struct Words { // on cards of one colour; the contrast that they need, 0 for none
        float light = 0;
        float dark = 0;
    };
    Words wordsOn(QRgb card) const { return m_cards.value(card); }
    std::optional<QRgb> cardOfDarkWords(int shapeId) const; // below this text
    std::vector<SharedColors::Former> partsOf(int shapeId) const { return m_parts.value(shapeId); }
    struct Rule { // a line between cells
        int row, column;
        CellBorder side;
        auto operator<=>(const Rule&) const = default;
    };
    using Rules = std::map<Rule, float>; // their contrasts
    Rules rulesOf(int tableId) const { return m_rules.value(tableId); }

private:
    QHash<int, Look> m_looks;
    QHash<QRgb, Words> m_cards;
    QHash<int, QRgb> m_darkWords;
    QHash<int, std::vector<SharedColors::Former>> m_parts;
    QHash<int, Rules> m_rules;
    std::optional<QRgb> m_page;
};

// What has sunk into its ground takes another colour of the theme that stands out about as much as before: an accent
// for a colour, else one of those for texts and grounds. A shape behind the whole slide doesn't become light on dark
// pages, nor dark on light ones. An icon on a card is to be seen clearly. Light cards with words on them may sink.
// What nobody could see doesn't come to light, and what was faint stays so. What was a pale ground stays one, in the
// tint of its new colour, and a large area as quiet as it was. Cards in a colour go on bearing their light or dark
// words. A gradient goes on fading into its ground. What was small and light on a band is so again, and a see-through
// panel on a dark page is as quiet on a light one. A veil goes with its ground, and marks of lists with their words if
// they could be seen. Arrows and rings on a picture keep their colour, as it does, and so does a patch that hides a
// part of it. To be asked before keepTextsReadable; stands inside the caller's step.
HRESULT keepShapesVisible(SlideBase& slide, const ShapeContrasts& before);
// When these have their colours: on a gradient only some of the marks may have sunk into it before.
HRESULT keepMarksLikeWords(SlideBase& slide, const ShapeContrasts& before);

// It lets light words be read on a photo. With a light page it would turn into a fog over both, so it stays.
bool isDarkVeilOnPhoto(Shape& shape);

// How far a colour stands out from most of a ground: as a contrast, but equally light colours are told apart, too.
float contrastOnGround(const std::vector<QRgb>& ground, QRgb color);

} // namespace BEAUTIFYDOCUMENT
