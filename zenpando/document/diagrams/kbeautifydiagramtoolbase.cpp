/*
 * Gives the default answers for an application that supports nothing: no unit tree, and E_NOTIMPL
 * for files, items and pictures. Recolouring by scheme is the exception, as it works on the leaves
 * of a range without help from a derived class.
 */
#include "zenpando/document/diagrams/kbeautifydiagramtoolbase.h"

#include "zenpando/document/units/scheme_color_tags.h"

#include "host/document/shaperange.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

std::unique_ptr<KBeautifyUnitRoot> KBeautifyDiagramToolBase::buildUnitTree(const DrawingShapes&) const
{
    return nullptr;
}

HRESULT KBeautifyDiagramToolBase::measureDiagramFile(const QString&, QSizeF*, const QString&) const
{
    return E_NOTIMPL;
}

HRESULT KBeautifyDiagramToolBase::insertDiagramFile(IKView*, const QString&, const QString&) const
{
    return E_NOTIMPL;
}

HRESULT KBeautifyDiagramToolBase::addDiagramItem(const ViewEditContext&, const QString&, bool) const
{
    return E_NOTIMPL;
}

HRESULT KBeautifyDiagramToolBase::renderDiagram(QPainter*, const QSizeF&, const ShapeRange&,
                                                const drawing::ThemeColorScheme&) const
{
    return E_NOTIMPL;
}

HRESULT KBeautifyDiagramToolBase::applySchemeColors(const ShapeRange& shapes,
                                                    const drawing::ThemeColorScheme& scheme) const
{
    const DrawingShapes leaves = collectRangeShapes(shapes, Collect::Leaves);
    if (leaves.empty())
        return E_FAIL;
    // The first leaf's page gives the mapping for the whole range, so the shapes should share a
    // page.
    const drawing::SchemeColorMapping mapping = leaves.front()->page().themeAgent().colorMapping();
    // The qualified name is needed, since the method hides the free function of the same name.
    return BEAUTIFYDOCUMENT::applySchemeColors(leaves, drawing::SchemeColorInterpreter(scheme, mapping));
}
