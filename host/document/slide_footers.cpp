// Date, footer and number shapes.
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/package/journal.h"

namespace
{

// Fields stay fields, so that the number shows the slide's own.
void copyParagraphs(package::Journal& journal, const Shape& from, Shape& to)
{
    const pugi::xml_node source = from.node().child("p:txBody");
    const pugi::xml_node target = to.node().child("p:txBody");
    if (!source || !target)
        return;
    // Only the paragraphs are exchanged; the other children of the target's text body stay its
    // own.
    journal.removeChildren(target, {"a:p"});
    for (pugi::xml_node paragraph : source.children("a:p"))
        journal.insertCopy(target, paragraph);
}

Shape* withKind(const ShapeRange& shapes, int kind)
{
    for (Shape* shape : shapes)
        if (shape->placeholderKind() == kind)
            return shape;
    return nullptr;
}

} // namespace

ShapeRange SlideBase::GetHeadersFooters()
{
    std::vector<Shape*> found;
    for (Shape* shape : shapes().range())
        if (placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())))
            found.push_back(shape);
    return ShapeRange(std::move(found));
}

// The present shapes are looked up anew for each given one, so those just added count too. Of two
// given dates, the first stays with keep and the second without it.
HRESULT _Slide::AddHeadersFooters(const ShapeRange& given, bool keep)
{
    if (isFree())
        return E_FAIL;
    return presentation().transactionTool().change([&] {
        for (const Shape* source : given) {
            if (source->isFree())
                return E_FAIL;
            if (Shape* present = withKind(GetHeadersFooters(), source->placeholderKind())) {
                if (keep)
                    continue;
                present->remove();
            }
            Shape* added = placeholder::addTo(*this, *source);
            if (!added)
                return E_FAIL;
            copyParagraphs(journal(), *source, *added);
        }
        return S_OK;
    });
}

int _Slide::headersFooters() const
{
    // The cast is needed only because GetHeadersFooters isn't const; nothing is changed here.
    return triState(const_cast<_Slide*>(this)->GetHeadersFooters().count() > 0);
}

HRESULT _Slide::setHeadersFooters(bool on)
{
    if (isFree())
        return E_FAIL;
    // One such shape is enough to count as on. A slide that shows only its number gives S_FALSE
    // for on, and no date or footer is added.
    if (triState(on) == headersFooters())
        return S_FALSE;
    if (!on)
        return GetHeadersFooters().remove();
    CustomLayout* layout = this->layout();
    // The slide has none at this point, so keep matters only when the layout has two of one kind:
    // the first is taken.
    return layout ? AddHeadersFooters(layout->GetHeadersFooters(), true) : E_FAIL;
}
