// What a slide shows in colours, as its memory compares them: shapes and cells of tables, with their words.
#pragma once

#include "zenpando/document/shapes/text_colors.h"

#include "host/drawing/scheme.h"

#include <QRectF>
#include <QString>

#include <functional>
#include <optional>
#include <utility>
#include <vector>

class Shape;
class _Slide;

namespace theme_color
{
class IShapeFillAgent;
}

namespace colored
{

constexpr int same = 16;     // of 255
constexpr int otherHue = 30; // degrees

enum class Tone { None, Red, Amber, Green };

// Less strict than for ticks and crosses: each deck has its own red for what has been stopped.
Tone toneOf(QRgb color);

bool hasOtherHue(QRgb one, QRgb other); // a yellow that is a blue or a grey now

struct Paint {
    drawing::Fill fill;
    QRgb color = 0;
    bool isPicked = false; // by hand
    bool isOfPage = false; // the theme's, for grounds and words: it turns with these
};

constexpr int leastChroma = 20, leastOfWords = 40; // pale cards count
std::optional<Paint> paintOf(const std::optional<drawing::Fill>& fill, const drawing::SchemeColorInterpreter& theme,
                             int least = leastChroma);
drawing::Fill fixed(const Paint& paint); // as it is seen, whatever theme comes
// None for greys and for the theme's.
std::optional<QRgb> pickedColorOf(const BEAUTIFYDOCUMENT::TextRun& run, int least = leastOfWords);

// Nothing but a number, with its unit.
bool isFigure(const QString& text);
bool isMarkOfSign(const QString& text); // "!" and the like, as on a sign

struct Thing {                 // a shape or a cell
    std::pair<int, int> place; // by shape and cell, 0 for the shape itself
    QRectF frame;              // none of a cell
    std::optional<Paint> fill;
    std::optional<Paint> line;
    std::optional<Paint> ground;      // the same as its fill, or one too pale to count
    std::optional<Paint> stroke;      // and as its line
    BEAUTIFYDOCUMENT::TextRuns words; // accents of the theme as they are seen
    bool hasAccents = false;          // among these
    QString text;
    bool isSketch = false;
    bool isFreeform = false; // drawn point by point
    bool isLarge = false;    // but not the whole page
    int row = 0;             // of a table, from 1
    int column = 0;
    std::optional<drawing::Fill> gradient; // instead of a ground in one colour
    bool isCross = false;                  // as above a pharmacy
    bool isOfStyle = false;                // a plain cell, whatever its table paints there

    bool isOfTable() const { return place.second > 0; }
    bool isLike(const Thing& other, double tolerance = 0.1) const; // of its width and height
    bool isNearlyLike(const Thing& other) const;                   // cards are as large as their words need it
    bool hasSideOf(const Thing& other) const;                      // as wide or as high
    bool hasGroundOf(const Thing& other) const;
    bool hasColorsOf(const Thing& other) const;
    bool isEqual(const Thing& other) const;      // in size and colours
    bool isInLineWith(const Thing& other) const; // as long or short parts of one bar
    bool isStepBeside(const Thing& other) const; // in a row or a column that may grow
    bool isCaptionOf(const Thing& other) const;  // which may have the same frame
};

const std::optional<Paint>& mainPaintOf(const Thing& thing); // its ground, or else its line

using Things = std::vector<const Thing*>;

// Shapes in colours of their own or the theme's accents, from left to right or from the top down. They are as wide or
// as high as the first one; long texts have made some higher, and others grow on purpose.
using Line = Things;
std::vector<Line> linesOf(const std::vector<Thing>& things);

// All that hang together, by way of others or at once.
std::vector<Things> heapsOf(Things things, const std::function<bool(const Thing&, const Thing&)>& hangTogether);
size_t countKinds(const Things& things, const std::function<bool(const Thing&, const Thing&)>& areAlike);

// Not those of titles, pictures and charts. A cell comes without its shape.
void forEachThing(_Slide& slide,
                  const std::function<void(const std::pair<int, int>&, Shape*, theme_color::IShapeFillAgent&)>& visit);

// `theme`: of the look in which the slide is seen.
std::vector<Thing> thingsOf(_Slide& slide, const drawing::SchemeColorInterpreter& theme);

QRgb mainColorOf(_Slide& slide); // the theme's first accent

// The colours in which the deck is dressed: those of its titles and of what its master and layouts paint.
class Dress
{
public:
    explicit Dress(_Slide& slide);

    bool isKnown() const; // titles or art have colours at all
    bool has(QRgb color) const;
    bool hasWordsIn(QRgb color) const;
    bool hasArtIn(QRgb color) const;
    bool isMain(QRgb color) const;
    bool hasMainHue(QRgb color, int within) const;
    bool hasHueOf(QRgb color, int within = otherHue) const; // in any shade
    bool writesInHueOf(QRgb color, int within) const;       // in its headlines; where these have none, its art tells
    bool isOfOtherHue(QRgb color) const;                    // titles or art have hues, and none is near this one's
    bool isAllIn(QRgb color) const;                         // titles and art have no other hue

private:
    QRgb m_main = 0;
    std::vector<QRgb> m_art;
    std::vector<QRgb> m_words;
    std::vector<QRgb> m_repeated;  // of areas that somebody has put on slide after slide
    std::optional<QRgb> m_heading; // of clearly the largest letters on the slide, which may be no title
};

} // namespace colored
