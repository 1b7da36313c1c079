// A diagram as the identification sees it: items that repeat, called sections, and what belongs to none of them.
#pragma once

#include "zenpando/beautify/identify/model/originalshape.h"
#include "zenpando/beautify/identify/model/rect_measures.h"

struct RecognizedDiagram;

namespace identify::diagram
{

struct Section {
    static constexpr int baseNumber = -1; // no number

    ShapeList shapes;
    QRectF rect; // around the shapes, when it was last computed
    int number = baseNumber;
    OriginalShape* numberShape = nullptr; // one of the shapes: it shows nothing but the number
    bool longNumberText = false;

    static Section of(OriginalShape* shape) { return {{shape}, shape->rect}; }

    void addShape(OriginalShape* shape) { shapes.push_back(shape); } // leaves the bound alone
    void updateBound();
    bool holds(const OriginalShape* shape) const;
    int textCount() const; // of shapes with text
};

enum class DiagramStatus { Unchecked = 0, Regular = 1, Irregular = 2 };
enum class TagVersion { Template = 0, LocalRules = 1, Service = 2 }; // "1.0", "2.0" and "3.0" in the tags

// It points to the records of the identification that built it, and so do its copies, until it is detached. From then
// on it has records of its own, and so has each copy.
class Diagram
{
public:
    Diagram() = default;
    Diagram(const Diagram& other);
    Diagram(Diagram&&) = default;
    Diagram& operator=(const Diagram& other) { return *this = Diagram(other); }
    Diagram& operator=(Diagram&&) = default;

    void detach();
    Diagram detached() const;
    bool ownsShapes() const { return m_ownsShapes; }
    Section& appendCopyOf(size_t section); // with records of its own

    ShapeList sectionShapes() const; // section by section
    ShapeList allShapes() const;     // the same, then its own

    std::vector<Section> sections;
    ShapeList shapes; // of no section
    DiagramStatus status = DiagramStatus::Unchecked;
    QString reason; // why it was rejected; of an accepted one, what is odd about it
    TagVersion tagVersion = TagVersion::LocalRules;

private:
    void copyRecords(ShapeList& list, OriginalShape** marked = nullptr);

    OriginalShapes m_records;
    bool m_ownsShapes = false;
};

using Diagrams = std::vector<Diagram>;

// It is in no section, and none of the diagram's own shapes. Without a diagram all are.
bool isFreeShape(const OriginalShape* shape, const Diagram* diagram);
ShapeList freeShapes(const ShapeList& pool, const Diagram* diagram);

Rects rectsOf(const ShapeList& shapes);
Rects sectionRects(const Diagram& diagram);
QRectF diagramBound(const Diagram& diagram); // with its own shapes
double largestSectionArea(const Diagram& diagram);
int totalTextLength(const Diagram& diagram);
bool isBetterResult(const Diagram& a, const Diagram& b); // more sections, else more text, else larger ones

RecognizedDiagram recognizedUnitsOf(const Diagram& diagram); // as units and tags take it

} // namespace identify::diagram
