// Paints a slide with each scheme of its diagram, on a hidden copy, one in each turn of the event loop.
#pragma once

#include "zenpando/beautify/identify/model/diagram.h"
#include "zenpando/beautify/identify/schemes/kxdiagramdirtydocument.h"
#include "zenpando/beautify/identify/schemes/scheme.h"
#include "zenpando/document/slides/slidereference.h"

#include "host/base/openwork.h"

#include <QImage>
#include <QMap>
#include <QObject>

#include <optional>

namespace identify::exten
{

class DiagramOperate : public QObject
{
    Q_OBJECT

public:
    // The diagram and the schemes must outlive it. The working copy goes after the last picture.
    DiagramOperate(std::unique_ptr<KxDiagramDirtyDocument> workingCopy, _Slide& slide, const diagram::Diagram& diagram,
                   const layout::Schemes& schemes);

    // Starts the painting; once that has started, tells of the pictures so far again.
    void markTags();
    QImage imageOf(const QString& name) const { return m_images.value(name); } // one pixel for a point; or null
    bool lastSchemeReached() const { return m_next == m_schemes.size(); }

    _Slide* findSourceSlide() const; // null when it is gone, or no longer what the schemes were made for

signals:
    void finished(const QString& name);
    void failed(const QString& name);
    void ended(); // on every path, in a later turn; once for all calls of markTags since the last one

private:
    void runScheme();
    QImage paint(const layout::Scheme& scheme) const;

    std::unique_ptr<KxDiagramDirtyDocument> m_workingCopy;
    _Slide* m_workingSlide = nullptr; // once it has its tags
    SlideReference m_source;
    const diagram::Diagram& m_diagram;
    const layout::Schemes& m_schemes;
    size_t m_next = 0;
    QMap<QString, QImage> m_images;
    std::optional<OpenWork> m_work;
};

} // namespace identify::exten
