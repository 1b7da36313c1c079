// The tags in which a shape keeps the theme colours that it, and its text, had when they were first seen.
#pragma once

#include "zenpando/document/base/tag_keys.h"

namespace BEAUTIFYDOCUMENT
{

// The names of the tags for one gradient, of a fill or a line.
struct GradientKeys {
    QString style;
    QString angle;
    QString direction;
};

// Holds the names of tags, not their values. Shape and text have a set each, so the same code can
// record and apply both.
struct SchemeColorKeys {
    // Its value marks the fill as recorded: while it is missing, the fill is looked at anew.
    QString fillType;
    // The value is the theme index in digits, "5" for the first accent.
    QString fillFore;
    // Recorded for patterns, the fills with a second colour.
    QString fillBack;
    // Marks the line as recorded, as fillType does for the fill.
    QString lineType;
    QString lineFore;
    // Shadow and glow have no type beside them; the colour's own tag shows that it was recorded.
    QString shadow;
    QString glow;
    GradientKeys fillGradient;
    GradientKeys lineGradient;
};

// These names stand in saved documents, so a changed spelling, even of the odd "Direction", would
// lose what they hold.
inline const SchemeColorKeys shapeColorKeys = {
    .fillType = QStringLiteral("OVO_VQ_UNIT_FILL_TYPE"),
    .fillFore = TagKey::fillSchemeColor,
    .fillBack = QStringLiteral("OVO_VQ_UNIT_FILL_BACK_SCHEMECOLOR_INDEX"),
    .lineType = QStringLiteral("OVO_VQ_UNIT_LINE_FILL_TYPE"),
    .lineFore = QStringLiteral("OVO_VQ_UNIT_LINE_FORE_SCHEMECOLOR_INDEX"),
    .shadow = QStringLiteral("OVO_VQ_UNIT_SHADOW_SCHEMECOLOR_INDEX"),
    .glow = QStringLiteral("OVO_VQ_UNIT_GLOW_SCHEMECOLOR_INDEX"),
    .fillGradient = {QStringLiteral("OVO_VQ_UNIT_FILL_GRADIENT_TYPE"),
                     QStringLiteral("OVO_VQ_UNIT_FILL_GRADIENT_ANGLE"),
                     QStringLiteral("OVO_VQ_UNIT_FILL_GRADIENT_Direction")},
    .lineGradient = {QStringLiteral("OVO_VQ_UNIT_LINE_GRADIENT_TYPE"),
                     QStringLiteral("OVO_VQ_UNIT_LINE_GRADIENT_ANGLE"),
                     QStringLiteral("OVO_VQ_UNIT_LINE_GRADIENT_Direction")},
};

// Both sets are tags of one and the same shape, so no name may occur in both. The fields match
// those of the shape's set one by one.
inline const SchemeColorKeys textColorKeys = {
    .fillType = QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_TYPE"),
    .fillFore = QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_FORE_SCHEMECOLOR_INDEX"),
    .fillBack = QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_BACK_SCHEMECOLOR_INDEX"),
    .lineType = QStringLiteral("OVO_VQ_UNIT_TEXT_LINE_FILL_TYPE"),
    .lineFore = QStringLiteral("OVO_VQ_UNIT_TEXT_FORE_SCHEMECOLOR_INDEX"), // "LINE" is missing in all files
    .shadow = QStringLiteral("OVO_VQ_UNIT_TEXT_SHADOW_SCHEMECOLOR_INDEX"),
    .glow = QStringLiteral("OVO_VQ_UNIT_TEXT_GLOW_SCHEMECOLOR_INDEX"),
    .fillGradient = {QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_GRADIENT_TYPE"),
                     QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_GRADIENT_ANGLE"),
                     QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_GRADIENT_Direction")},
    .lineGradient = {QStringLiteral("OVO_VQ_UNIT_TEXT_LINE_GRADIENT_TYPE"),
                     QStringLiteral("OVO_VQ_UNIT_TEXT_LINE_GRADIENT_ANGLE"),
                     QStringLiteral("OVO_VQ_UNIT_TEXT_LINE_GRADIENT_Direction")},
};

} // namespace BEAUTIFYDOCUMENT
