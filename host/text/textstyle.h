// Everything that the layout needs to know about characters, paragraphs and frames, with all inheritance resolved.
// Lengths are twips.
#pragma once

#include "host/text/fonts.h"
#include "host/text/propertyset.h"

#include <QMarginsF>
#include <QVector>

#include <optional>

namespace drawing
{
class ThemeFontScheme;
} // namespace drawing

namespace text
{

struct CharacterStyle {
    double size = 360;
    bool bold = false;
    bool italic = false;
    int underline = 0; // see underlineNames
    int strike = 0;
    int capitals = 0;
    double spacing = 0;
    bool kerning = true;
    double baseline = 0; // of the size, up is positive
    QString latin;
    QString eastAsian;
    QString complex;
    bool isEastAsianText = false;
    bool isLink = false;
    std::optional<drawing::Fill> fill; // absent: the text colour, for links the theme's link colour
    std::optional<drawing::Fill> underlineFill;
    std::optional<drawing::Outline> outline;
    std::optional<drawing::EffectList> effects;
    std::optional<drawing::Color> highlight;

    const QString& faceName(Script script) const;
};

struct Bullet {
    int kind = 0; // 0 none, 1 character, 2 numbered, 3 picture
    uint character = 0x2022;
    int style = 3;
    int start = 1;
    drawing::Blip picture;
    QString font;                        // empty: as the text
    std::optional<drawing::Color> color; // absent: as the text
    int size = 100;                      // percent of the text's size; negative: points
};

struct TabStop {
    double position = 0;
    char kind = 'l'; // l, c, r, d
};

struct ParagraphStyle {
    int level = 0;
    int alignment = 1; // 1 left, 2 centre, 3 right, 4 justified, 5 distributed
    double left = 0;
    double first = 0; // of the first line, on top of "left"
    double right = 0;
    double defaultTab = 1440;
    bool rightToLeft = false;
    bool hangsPunctuation = true; // an East Asian comma or stop may stand beyond the end of a line
    Spacing lines{1, true};
    Spacing before{0, false};
    Spacing after{0, false};
    QVector<TabStop> tabs;
    Bullet bullet;
};

enum class TextDirection { Horizontal, Rotated90, Rotated270, EastAsianVertical, Stacked, Mongolian };

struct FrameStyle {
    QMarginsF margins{144, 72, 144, 72};
    int anchor = 1; // 1 top, 3 middle, 4 bottom
    bool isCell = false;
    bool isCentered = false;
    TextDirection direction = TextDirection::Horizontal;
    bool wraps = true;
    int columns = 1;
    double columnGap = 0;
    double rotation = 0;    // degrees, clockwise
    bool isUpright = false; // stays level when the shape is turned
    int fit = 0;            // 0 none, 1 the shape grows, 2 the text shrinks
    double fontScale = 1;
    double lineReduction = 0; // taken off each line spacing, as a fraction of a line

    bool operator==(const FrameStyle&) const = default;
};

CharacterStyle characterStyle(const PropertySet& set, const drawing::ThemeFontScheme* fonts);
ParagraphStyle paragraphStyle(const PropertySet& set, const drawing::ThemeFontScheme* fonts);

// "+mn-lt" and its likes lead to the theme's faces; other names answer themselves. For theme names without a face
// the language decides.
QString resolvedFace(const QString& name, const drawing::ThemeFontScheme* fonts, const QString& language);

} // namespace text
