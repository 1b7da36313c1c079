// How a text stands on its slide and looks, so that it can do so again after a change.
#pragma once

#include "host/drawing/fill.h"
#include "host/drawing/geometry2d.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <QRectF>
#include <QString>

#include <optional>
#include <utility>
#include <vector>

namespace drawing
{
class AbstractShape;
}

struct FormerText {
    using Formats = std::vector<std::pair<text::TextSpan, text::PropertySet::Values>>;
    using Weights = std::vector<std::pair<text::TextSpan, bool>>;

    static FormerText of(const drawing::AbstractShape& leaf);
    void writeTo(drawing::AbstractShape& leaf) const;
    void keepPanel(drawing::AbstractShape& leaf) const; // back in its place, where the new layout has none for it

    void takeWideGapsOf(const FormerText& other); // of the same letters, between points that stand clearly apart

    // Without the empty lines at its end, which a change may take away.
    static QString lettersOf(const drawing::AbstractShape& leaf);
    static double sizeOf(const drawing::AbstractShape& leaf); // of the first letter, as it is seen
    static bool isBold(const drawing::AbstractShape& leaf, const text::TextSpan& span);

    bool operator==(const FormerText& other) const; // in place and formats

    QRectF frame;
    bool followsLayout;
    QString letters;
    double size; // of the first one, as it is seen
    int lines;
    int anchor;
    int alignment;
    text::FrameStyle style;
    Formats paragraphs;
    Formats runs;
    QRectF words;
    int length;          // with the empty lines at its end
    Weights bold;        // as seen
    drawing::Fill panel; // that its layout had for it
    std::optional<drawing::Geometry2D> form;
    bool isBox; // whose letters no layout gave their size
};
