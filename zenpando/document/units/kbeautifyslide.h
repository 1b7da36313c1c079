// A slide read as units. Made for one call: it holds plain pointers to shapes and doesn't see later changes.
//
//     KBeautifySlide slide(getCurrentSlide());
//     slide.buildUnits();
//     if (KPandoBeautifyUnit* title = slide.findUnit("a", "1")) ...
#pragma once

#include "zenpando/document/units/kbeautifyunitroot.h"
#include "zenpando/document/units/recognized_units.h"

#include <functional>

class _Slide;

class KBeautifySlide : public KBeautifyUnitRoot
{
public:
    explicit KBeautifySlide(_Slide* slide); // null: no shapes, and tags only in memory
    ~KBeautifySlide() override;

    _Slide* slide() const { return m_slide; }
    // From the back; a group is followed by all its members, but for inner groups. Filled by the builders.
    const std::vector<Shape*>& shapes() const { return m_shapes; }

    void clear() override;
    void collectSlideShapes();
    void buildUnits(); // one for each shape with a unit type, and their parents
    // The same, where a recogniser knows more than the tags do. What it says of a shape comes first; the index that the
    // unit gets is written back.
    using FindRecognized = std::function<RecognizedUnit*(Shape&)>;
    void buildRecognizedUnits(const FindRecognized& find = recognitionRecord);
    // As the recognition that is in force reads the slide, whatever its tags say; without one as buildUnits().
    void refreshUnits();
    // Adds the units that a shape's text would make. Answers their diagram; null without one.
    KPandoBeautifyUnit* addStoreUnits(Shape* shape);
    KPandoBeautifyUnit& createUnitForShape(Shape* shape, const UnitIdentity& identity);
    // Top-level shapes with this id, type and index, joined by '*', become units of another type and index.
    void addUnitsForUnitId(const QString& fullUnitId, const QString& unitType, const QString& unitIndex);

    KBeautifyTags& tags() const { return *m_tags; }
    QString tagValue(const QString& name, const QString& fallback = {}) const;
    HRESULT setTag(const QString& name, const QString& value) { return m_tags->setValue(name, value); }
    HRESULT removeTag(const QString& name) { return m_tags->remove(name); }

    QString templateCategory() const; // "diagram" when nothing is written
    HRESULT setTemplateCategory(const QString& category);
    QString templateIndex() const;
    HRESULT setTemplateIndex(const QString& index);
    QString templateSubcategory() const;
    QString slideSubtype() const;
    QString constraint() const;
    QString diagramGroupCode() const;
    int slideIndex() const;
    int itemCount() const; // -1 when nothing is written

    bool isBeautifySlide() const;
    HRESULT setBeautifyFlag();

    // Templates mark their master, or a shape on it.
    Tags* masterTemplateTags() const; // null on other masters
    QString masterTemplateCategory() const;
    QString masterTemplateIndex() const;
    HRESULT setMasterTemplateCategory(const QString& category);
    HRESULT setMasterTemplateIndex(const QString& index);
    bool isBeautifyMaster() const;

    // As written, else as recognised, else as the slide looks: "title", "sectionTitle" or "text".
    QString slideType() const;
    QString recognizedSlideType() const; // empty when the recognition in force is of another slide
    // The body of a text slide without diagrams; null on others. Builds the units.
    Shape* textBodyShape();
    // Builds the units of a text slide and reads its only body as a list: units for its paragraphs take its place.
    // False, with the units as they are, when there are diagrams or several bodies.
    bool splitTextSlide();
    // Of item n of the slide's diagram, among shapes().
    std::vector<Shape*> diagramItemShapes(int n) const;

private:
    KPandoBeautifyUnit& addSlideUnit(std::unique_ptr<KPandoBeautifyUnit> unit);
    QString computeSlideType() const;
    HRESULT setMasterTag(const QString& name, const QString& value);

    _Slide* m_slide;
    std::vector<Shape*> m_shapes;
    std::unique_ptr<KBeautifyTags> m_tags;
};
