// The paragraphs of a shape as an outline.
#pragma once

#include "zenpando/document/commontree/diagrams.h"

#include <QList>

class Shape;

namespace slide_convert
{

struct ParagraphInfo {
    int level = 0;          // from 0; a bullet makes it one deeper
    bool formatted = false; // indented or aligned in another way than plain text
    QString text;
};

QList<ParagraphInfo> paragraphList(const Shape& shape, bool skipsEmpty);
QString shapeText(const Shape& shape); // its paragraphs as lines, without empty ones

// Empty paragraphs are left out; the outline may be left without entries. All entries name the shape.
std::unique_ptr<beautify_common_data::OutLine> paragraphsOutline(const QList<ParagraphInfo>& paragraphs,
                                                                 const QString& shapeGuid = {},
                                                                 const QString& attachmentId = {});
std::unique_ptr<beautify_common_data::OutLine> outlineFromShape(const Shape& shape, const QString& shapeGuid = {},
                                                                const QString& attachmentId = {});

} // namespace slide_convert
