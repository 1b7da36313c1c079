// Whether each text of a slide stands out from what is really painted behind it: a picture, a shape, the page. To be
// asked at the end of every change of colours, theme or look.
#pragma once

#include "host/base/result.h"

#include <QColor>
#include <QHash>
#include <QSet>
#include <QString>

#include <optional>
#include <vector>

class Shape;
class ShapeRange;
class SlideBase;
class _Slide;

namespace drawing
{
class SchemeColorInterpreter;
}

namespace BEAUTIFYDOCUMENT
{

constexpr float clearOnDark = 5.5f; // there letters in a colour or a grey look fainter than their contrast says

// How far the texts of a slide stand out, taken before a change. The texts are known by their words, so it may be
// compared with another slide that holds them.
class TextContrasts
{
public:
    TextContrasts() = default; // nothing is known
    explicit TextContrasts(SlideBase& page);

    bool isNull() const { return m_paragraphs.isEmpty(); }
    struct Stretch { // of a paragraph, in one colour
        int end = 0;
        float contrast = 0;
        QRgb ground = 0;
        std::optional<QRgb> color; // a plain one
        int shape = 0;             // its id
        float mark = 0;            // contrast of its highlight to what lies behind it
        bool isTitle = false;      // the only one
        bool isFooter = false;     // a place for one; the next look may have none
        bool isLeftOver = false;   // in the colour of its ground, among letters that are seen there
    };
    // At a place in a paragraph; equal ones count from the back, from 0. Null for other words.
    const Stretch* at(const QString& paragraph, int number, int position) const;
    int endOfColorAt(const QString& paragraph, int number, int position) const; // in that paragraph
    bool wasBlurred(const QString& paragraph) const;                            // by a shadow that doesn't set it off
    bool wasBuried(const QString& paragraph) const;                             // forgotten in the colour of its ground
    bool wasBuriedIn(int shape, const QString& paragraph) const;                // equal ones may stand elsewhere
    std::vector<float> ofSmartArt(int shape) const { return m_smartArts.value(shape); } // its texts, in their order
    bool hasFaded(const TextContrasts& before) const; // words that were clearer can hardly be read

private:
    struct Piece {
        QString paragraph; // a known one; none where nothing is known
        int start = 0;     // of it; before the beginning for a later line of it
    };
    Piece pieceAt(const QString& paragraph, int position) const;
    Piece inJoined(const QString& paragraph, int position) const;
    Piece inParted(const QString& line) const;

    QHash<QString, std::vector<std::vector<Stretch>>> m_paragraphs;
    QSet<QString> m_blurred;
    QHash<QString, QSet<int>> m_buried; // with the shapes
    QHash<int, std::vector<float>> m_smartArts;
};

// What stands out less than before, and less than its letters need (host/drawing/contrast.h), takes the nearest colour
// of the theme that does: another shade of its own, or the theme's colour for texts or for grounds. Without knowledge
// of before all texts are looked at; with it, words that came with a design stay as they are, and buried ones stay
// unseen, as do highlights in the colour of their ground; others go on standing out; and texts that shared one colour
// share one again.
// Shadows that were made for light letters leave those that are dark now. Of a master or layout only what slides show
// of it counts: no placeholders. Stands inside the caller's step.
HRESULT keepTextsReadable(SlideBase& page, const TextContrasts& before = {});
HRESULT keepNewTextsReadable(_Slide& slide, const ShapeRange& added); // the user's own stay as they are
HRESULT keepAwaitedTextsReadable(_Slide& slide);                      // those that empty places and boxes ask for
// The same for a drawn sign in one colour.
HRESULT keepMarkVisible(Shape& mark, const QColor& ground, const drawing::SchemeColorInterpreter& theme);

} // namespace BEAUTIFYDOCUMENT
