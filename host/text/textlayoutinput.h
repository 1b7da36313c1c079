// What a layout is made from: plain values, so that it can be made for any text, size and factor.
#pragma once

#include "host/text/textstyle.h"

#include <QRectF>

#include <memory>
#include <vector>

namespace text
{

struct LayoutRun {
    int start = 0; // in the paragraph
    int length = 0;
    CharacterStyle style;
};

struct LayoutParagraph {
    QString text; // without the mark; U+000B breaks a line
    ParagraphStyle style;
    std::vector<LayoutRun> runs;
    CharacterStyle endStyle; // of the mark; gives an empty paragraph its height
};

struct TextLayoutInput {
    FrameStyle frame;
    QRectF area; // the shape's rectangle for text, margins included; twips from the shape's corner
    std::shared_ptr<const std::vector<LayoutParagraph>> paragraphs;

    bool operator==(const TextLayoutInput&) const = default;
};

} // namespace text
