// The diagrams of presentations.
#pragma once

#include "zenpando/document/diagrams/kbeautifydiagramtoolbase.h"

// Supports every operation that the base class leaves open, for diagrams on the pages of
// presentations. The private constructor makes instance() the way to get it. It has no fields and
// its methods are const, so callers share one object and pass in all they work on.
class KPandoBeautifyDiagramTool : public KBeautifyDiagramToolBase
{
public:
    static const KPandoBeautifyDiagramTool& instance();

    std::unique_ptr<KBeautifyUnitRoot> buildUnitTree(const BEAUTIFYDOCUMENT::DrawingShapes& shapes) const override;
    HRESULT measureDiagramFile(const QString& path, QSizeF* points, const QString& password = {}) const override;
    HRESULT insertDiagramFile(IKView* view, const QString& path, const QString& password = {}) const override;
    HRESULT addDiagramItem(const ViewEditContext& context, const QString& path, bool after) const override;
    HRESULT renderDiagram(QPainter* painter, const QSizeF& box, const ShapeRange& shapes,
                          const drawing::ThemeColorScheme& scheme) const override;

private:
    KPandoBeautifyDiagramTool() = default;
};
