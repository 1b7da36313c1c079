// What the two theme classifiers say of layouts and slides, in the words of the tags. Readers answer false at the first
// thing that has another form; what they have read until then is of no use. Places are divided by the image's size.
#pragma once

#include <QJsonArray>
#include <QRectF>
#include <QString>

#include <vector>

namespace beautify_ai_recognize
{

struct TagShape {
    QString unitType; // empty for what is not to be tagged
    QString unitSubType;
    QString unitIndex;
    QRectF rect;
};
using TagShapes = std::vector<TagShape>;

struct TagLayout {
    QString name; // of its kind
    TagShapes shapes;
};

struct TagLayouts {
    bool fromJson(const QJsonArray& answer, const QSizeF& imageSize);

    std::vector<TagLayout> layouts;
};

struct TagDiagram {
    std::vector<TagShapes> items;
    TagShapes shapes; // of no item
};

struct TagSlide {
    QString pageKind;
    TagShapes shapes;
    std::vector<TagDiagram> diagrams;
};

struct TagSlides {
    // Without contentsDiagrams the entries of contents are plain shapes of their slide.
    bool fromJson(const QJsonArray& answer, const QSizeF& imageSize, bool contentsDiagrams);

    std::vector<TagSlide> slides;
};

} // namespace beautify_ai_recognize
