/*
 * Reads the JSON of the theme classifiers into shapes with a type, a subtype and an index for
 * tagging. BoxReader does this for layouts and slides alike, given the class list that fits. A box
 * gives one shape, while a list of items or a diagram gives groups whose types and indexes are
 * built on those of what holds them. Indexes are given by assignShapeIndexes once a group is
 * complete, because they depend on its sorted order. A false result stops the reading and leaves
 * what was read so far in place.
 */
#include "zenpando/beautify/recognition/answers/tag_model.h"

#include "zenpando/beautify/recognition/answers/classifieranswercontext.h"

#include <QStringList>

#include <algorithm>

namespace beautify_ai_recognize
{

namespace
{

// Both numbers lie beyond the end of slideClasses, so readShape refuses them and they must be told
// apart before it is called.
constexpr int diagramClass = 20;
constexpr int itemClass = 21;

// By class: the letter of the type, then that of the subtype.
const QStringList layoutClasses = {"a", "b", "e", "fa", "i", "*", "*", "*", "fb", "fe", "fc", "fg", "fd"};
// The same number means different things in the two lists: class 2 is "e" in a layout, but "i"
// with subtype "d" on a slide.
const QStringList slideClasses = {"a", "b", "id", "d", "e", "fa", "i", "fb", "fc", "fe", "fg", "fd"};

const QStringList layoutNames = {"基础版式", "标题幻灯片", "标题和内容", "目录",   "节标题",       "两栏内容",
                                 "比较",     "仅标题",     "空白",       "仅内容", "标题和副标题", "末尾幻灯片"};
// Entry 0 is empty on purpose of the check in readSlide: a page type of 0, or none at all, is
// refused.
const QStringList pageKinds = {"", "contents", "endPage", "sectionTitle", "text", "title"};

QString below(const QString& prefix, const QString& part)
{
    return prefix.isEmpty() ? part : prefix + QLatin1Char('_') + part;
}

// Sorts the shapes in place by type, subtype, left and top, then counts from 1 within each type.
// The subtype does not restart the count: "fa" and "fc" are both of type "f" and get 1 and 2.
// Below the prefix "1_2" they would be "1_2_1" and "1_2_2".
void assignShapeIndexes(TagShapes& shapes, const QString& prefix)
{
    std::ranges::stable_sort(shapes, {}, [](const TagShape& shape) {
        return std::tuple(shape.unitType.toStdString(), shape.unitSubType.toStdString(), shape.rect.left(),
                          shape.rect.top());
    });
    int number = 0;
    for (size_t i = 0; i < shapes.size(); ++i) {
        number = i > 0 && shapes[i].unitType == shapes[i - 1].unitType ? number + 1 : 1;
        shapes[i].unitIndex = below(prefix, QString::number(number));
    }
}

class BoxReader
{
public:
    BoxReader(const QStringList& classes, const QSizeF& imageSize)
        : m_classes(classes)
        , m_imageSize(imageSize)
    {
    }

    bool readShape(const QJsonValue& box, const QString& typePrefix, TagShapes& shapes) const
    {
        const QString letters = m_classes.value(box["class_id"].toInt(-1));
        const std::optional<QRectF> rect = readPositionRect(box["position"], m_imageSize);
        if (letters.isEmpty() || !rect)
            return false;
        const QString type = below(typePrefix, letters.left(1));
        // The first letter is the type and the rest the subtype: "fa" below "l_h" gives "l_h_f"
        // and "a". A bare "*" leaves the type empty.
        shapes.push_back({type == u'*' ? QString() : type, letters.mid(1), {}, *rect});
        return true;
    }

    bool readShapes(const QJsonValue& boxes, const QString& typePrefix, TagShapes& shapes) const
    {
        // Both iterators must come from one array, so it is kept in a variable. An empty array is
        // accepted; a value that is no array is not.
        const QJsonArray all = boxes.toArray();
        return boxes.isArray() && std::all_of(all.begin(), all.end(), [&](const QJsonValue& box) {
                   return readShape(box, typePrefix, shapes);
               });
    }

    // A title that is all the text of its item is its text.
    bool readItem(const QJsonValue& boxes, const QString& index, const QString& typePrefix, TagShapes& item) const
    {
        if (!readShapes(boxes, typePrefix, item))
            return false;
        // With one title and no body, "l_h_a" becomes "l_h_f". This has to come before the indexes
        // are given, since sorting and counting go by type.
        const QString title = below(typePrefix, "a"), body = below(typePrefix, "f");
        if (std::ranges::count(item, title, &TagShape::unitType) == 1 &&
            std::ranges::count(item, body, &TagShape::unitType) == 0)
            std::ranges::find(item, title, &TagShape::unitType)->unitType = body;
        assignShapeIndexes(item, index);
        return true;
    }

    bool readLayout(const QJsonValue& object, TagLayout& layout) const
    {
        layout.name = layoutNames.value(object["page_type"].toInt(-1));
        if (layout.name.isEmpty() || !object["boxes"].isArray())
            return false;
        // Shapes of items already have indexes such as "1_2". They are kept apart until the
        // layout's own shapes are numbered, or they would be numbered anew.
        TagShapes ofItems;
        for (const QJsonValue box : object["boxes"].toArray()) {
            const QJsonValue items = box["items"];
            if (items.isUndefined() || items.isNull() ? !readShape(box, {}, layout.shapes) : !readItems(items, ofItems))
                return false;
        }
        assignShapeIndexes(layout.shapes, {});
        layout.shapes.insert(layout.shapes.end(), ofItems.begin(), ofItems.end());
        return true;
    }

    bool readSlide(const QJsonValue& object, bool contentsDiagrams, TagSlide& slide) const
    {
        slide.pageKind = pageKinds.value(object["page_type"].toInt());
        if (slide.pageKind.isEmpty() || !object["boxes"].isArray())
            return false;
        // A contents page can have its diagram laid flat: the entries join the slide's shapes and
        // are numbered with them, and no TagDiagram is made.
        const bool isFlat = !contentsDiagrams && slide.pageKind == QLatin1String("contents");
        for (const QJsonValue box : object["boxes"].toArray()) {
            const bool isRead = box["class_id"] != diagramClass ? readShape(box, {}, slide.shapes)
                                : isFlat                        ? readContentsDiagram(box["items"], slide.shapes)
                                                                : readDiagram(box["items"], slide.diagrams);
            if (!isRead)
                return false;
        }
        assignShapeIndexes(slide.shapes, {});
        return true;
    }

private:
    bool readItems(const QJsonValue& items, TagShapes& shapes) const
    {
        int number = 0;
        for (const QJsonValue boxes : items.toArray()) {
            TagShapes item;
            // Items count from 1, so the first shape of the second item gets the index "2_1".
            if (!readItem(boxes, QString::number(++number), "h", item))
                return false;
            shapes.insert(shapes.end(), item.begin(), item.end());
        }
        return items.isArray();
    }

    bool readContentsDiagram(const QJsonValue& items, TagShapes& shapes) const
    {
        // Titles stay titles here, as readItem is not used.
        for (const QJsonValue item : items.toArray())
            if (item["class_id"] == itemClass ? !readShapes(item["shapes"], {}, shapes) : !readShape(item, {}, shapes))
                return false;
        return items.isArray();
    }

    bool readDiagram(const QJsonValue& items, std::vector<TagDiagram>& diagrams) const
    {
        TagDiagram& diagram = diagrams.emplace_back();
        const QString index = QString::number(diagrams.size());
        int position = 0;
        for (const QJsonValue item : items.toArray()) {
            // The position counts shapes outside items too: an item that follows one such shape is
            // "1_2" in the first diagram.
            const QString itemIndex = below(index, QString::number(++position));
            if (!item["class_id"].isDouble())
                return false;
            if (item["class_id"] != itemClass)
                readShape(item, "l", diagram.shapes); // the diagram can do without it
            else if (!readItem(item["shapes"], itemIndex, "l_h", diagram.items.emplace_back()))
                return false;
        }
        assignShapeIndexes(diagram.shapes, index);
        return items.isArray();
    }

    const QStringList& m_classes;
    const QSizeF m_imageSize;
};

} // namespace

// Layouts are added in the order of the answer, so a place in one is a place in the other. Nothing
// is cleared first: a second call would add to what is there.
bool TagLayouts::fromJson(const QJsonArray& answer, const QSizeF& imageSize)
{
    const BoxReader reader(layoutClasses, imageSize);
    return std::all_of(answer.begin(), answer.end(),
                       [&](const QJsonValue& layout) { return reader.readLayout(layout, layouts.emplace_back()); });
}

bool TagSlides::fromJson(const QJsonArray& answer, const QSizeF& imageSize, bool contentsDiagrams)
{
    const BoxReader reader(slideClasses, imageSize);
    return std::all_of(answer.begin(), answer.end(), [&](const QJsonValue& slide) {
        return reader.readSlide(slide, contentsDiagrams, slides.emplace_back());
    });
}

} // namespace beautify_ai_recognize
