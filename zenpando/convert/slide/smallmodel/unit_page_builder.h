// The page of a slide's content tree, from the units that the recognition in force finds on the slide.
#pragma once

#include "zenpando/convert/slide/content_tree.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include <set>

namespace slide_convert
{

// Each text and object gets at most one node: whoever adds first has it.
class UnitPageBuilder
{
public:
    UnitPageBuilder(_Slide& slide, beautify_common_data::Page& page, const ShapeGuids& guids);

    void appendDiagrams();
    void appendOutlines(); // of texts, in the order of reading
    void appendFormulaAndWebShapes();
    void appendUnits(); // all that has no node yet

private:
    void buildUnitNode(const KPandoBeautifyUnit& unit, bool isInDiagram = false);
    void addText(std::unique_ptr<beautify_common_data::Span> node, const KPandoBeautifyUnit& unit);
    // Null for a shape that is not marked.
    beautify_common_data::Picture* addPicture(std::unique_ptr<beautify_common_data::Picture> node, const Shape* shape);
    void addLogo(const Shape* shape);
    bool isUnitConsumed(const KPandoBeautifyUnit& unit) const;

    _Slide& m_slide;
    beautify_common_data::Page& m_page;
    const ShapeGuids& m_guids;
    KBeautifySlide m_units;
    std::set<const KPandoBeautifyUnit*> m_consumedUnits;
    std::set<int> m_consumedShapes; // their ids
};

} // namespace slide_convert
