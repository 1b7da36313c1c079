// What the identification knows of a shape. Records are loaded on the UI thread and know nothing of the document
// afterwards, so any one thread may work on them.
#pragma once

#include <QRectF>
#include <QString>

#include <memory>
#include <vector>

class Shape;

namespace identify::diagram
{

constexpr int topLevel = -1;
inline const QString numberRole = QStringLiteral("d");

struct OriginalShape {
    int id = -1;
    QString text; // trimmed; the example text while the user has written none
    QString presetText;
    QRectF rect; // points on the page: around the text when there is one, else around the shape
    int zOrder = 0;
    int parentZOrder = topLevel;       // of its group
    OriginalShape* attached = nullptr; // the next of the small pieces that count as one with this shape
    QString unitType;                  // as in the tags; both are empty until it is identified
    QString unitIndex;
    QString role;
    // Of the largest characters.
    QString fontName;
    float fontSize = 0;    // points, as shown
    bool fontFlag = false; // bold
    bool fromPresetText = false;
    bool isSetApart = false; // no pass looks at it; it stands in the way all the same

    bool hasText() const { return !text.isEmpty(); }
};

using ShapeList = std::vector<OriginalShape*>; // owns nothing

struct ShapeFilter {
    bool contentShapesOnly = true; // no shapes that show nothing
    bool skipSpecialShapes = true; // no dates, footers, slide numbers and giant words
};

// Owns records. They keep their addresses while they are in it.
class OriginalShapes
{
public:
    OriginalShape* append(OriginalShape shape);
    // A record for the shape, or for each member of a group. None for hidden shapes, videos and smart art.
    void addShape(Shape& shape, ShapeFilter filter = {}, int parentZOrder = topLevel);

    template<class Test>
    void removeIf(Test test)
    {
        std::erase_if(m_records, [&](const std::unique_ptr<OriginalShape>& record) { return test(*record); });
    }

    ShapeList list() const; // in the order of loading
    size_t size() const { return m_records.size(); }

private:
    std::vector<std::unique_ptr<OriginalShape>> m_records;
};

} // namespace identify::diagram
