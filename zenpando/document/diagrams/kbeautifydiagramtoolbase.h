// What an application can do with a diagram as a whole. Each overrides what it supports; the rest answers E_NOTIMPL.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kbeautifyunitroot.h"

#include <QSizeF>

class IKView;
class QPainter;
class ViewEditContext;

namespace drawing
{
class ThemeColorScheme;
}

class KBeautifyDiagramToolBase
{
public:
    virtual ~KBeautifyDiagramToolBase() = default;

    // The units of these shapes and their parents; shapes that are no units are left out. Null without shapes.
    virtual std::unique_ptr<KBeautifyUnitRoot> buildUnitTree(const BEAUTIFYDOCUMENT::DrawingShapes& shapes) const;

    // Diagram files are small presentations whose first slide holds one diagram. The password opens protected ones.
    virtual HRESULT measureDiagramFile(const QString& path, QSizeF* points, const QString& password = {}) const;
    // On the page that the view shows, in the colours of its theme. The new shapes are selected.
    virtual HRESULT insertDiagramFile(IKView* view, const QString& path, const QString& password = {}) const;
    // The file's diagram, which has one item more, takes the place of the one whose text is selected, with its texts.
    // The new item comes before or after the selected one.
    virtual HRESULT addDiagramItem(const ViewEditContext& context, const QString& path, bool after) const;

    // The shapes in another colour scheme, as large as fits, in the middle of a box that begins at the painter's
    // origin.
    virtual HRESULT renderDiagram(QPainter* painter, const QSizeF& box, const ShapeRange& shapes,
                                  const drawing::ThemeColorScheme& scheme) const;
    // Gives the shapes the colours that the scheme has for their recorded roles. E_FAIL without shapes.
    HRESULT applySchemeColors(const ShapeRange& shapes, const drawing::ThemeColorScheme& scheme) const;
};
