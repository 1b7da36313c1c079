// Classifiers name shapes by their places in a picture. This finds them again on the slide. Made for one answer; it
// holds plain pointers to shapes.
#pragma once

#include <QJsonValue>
#include <QRectF>
#include <QString>

#include <optional>
#include <set>
#include <vector>

class Shape;
class _Presentation;
class _Slide;

namespace beautify_ai_recognize
{

struct VirtualShapeBox {
    Shape* shape = nullptr;
    int shapeId = -1;
    QRectF shapeBox; // points, around the shape as it is turned
    bool isTaken = false;
};

// One line of a text, or an empty title.
struct KVirtualTextShape : VirtualShapeBox {
    QString text; // empty where it is an example
    QRectF paragraphBox;
};
using TextMatches = std::vector<const KVirtualTextShape*>;

// [left, top, right, bottom], each divided by its side of the unit.
std::optional<QRectF> readPositionRect(const QJsonValue& position, const QSizeF& unit);
bool isSameRect(const QRectF& one, const QRectF& other); // to within a point

class ClassifierAnswerContext
{
public:
    explicit ClassifierAnswerContext(_Presentation* presentation);

    bool setImageSize(const QSize& pixels); // false when the slides have no size
    QSizeF slideSize() const { return m_slideSize; }

    // Both forget what was collected before.
    void collectSlideShapes(_Slide& slide);
    void collectOnly(Shape& shape);

    // By "ori_positions" and "position", else by "shape_ids". Of things at the same place each is named in its turn.
    TextMatches matchVirtualShapes(const QJsonValue& element);
    const VirtualShapeBox* matchObject(const QJsonValue& element); // one without text, else any; null without one

    std::set<int> collectedShapeIds() const;

    std::set<int> excludedShapeIds; // not collected

private:
    void collectShape(Shape& shape);

    _Presentation* m_presentation;
    QSizeF m_slideSize;
    QSizeF m_scale{1, 1};
    std::vector<KVirtualTextShape> m_textShapes;
    std::vector<VirtualShapeBox> m_otherShapes;
};

} // namespace beautify_ai_recognize
