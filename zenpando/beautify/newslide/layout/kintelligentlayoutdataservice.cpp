#include "zenpando/beautify/newslide/layout/kintelligentlayoutdataservice.h"

#include "host/document/presentation.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/presentation_files.h"

using namespace BEAUTIFYDOCUMENT;

KIntelligentLayoutDataService* ZenPandoManager::getIntelligentLayoutDataService()
{
    return service<KIntelligentLayoutDataService>([] { return new KIntelligentLayoutDataService; });
}

HRESULT KIntelligentLayoutDataService::begin(const TemplateRequest& request, const QSize& size)
{
    beginRequest(false, request.asker);
    m_screenType = request.screenType;
    m_previewSize = size;
    m_previewData = request.templateInfo.value(QStringLiteral("previewData")).toMap();
    m_transferData = request.templateInfo.value(QStringLiteral("transferData")).toString();
    const bool begins = parseTemplateInfo(request.templateInfo) &&
                        downloadOrFetchFileInfo(request.files, currentTemplateId());
    return begins ? S_OK : E_FAIL;
}

HRESULT KIntelligentLayoutDataService::requestPreview(const LayoutRequest& request, const QSize& size)
{
    m_diagram = {};
    m_takesDesign = request.takesDesign;
    return begin(request, size);
}

HRESULT KIntelligentLayoutDataService::requestPreview(const DiagramRequest& request, const QSize& size)
{
    m_diagramSlide = SlideReference(getActivePresentationSlide(request.slide));
    m_pageSource = request.pageSource;
    m_diagram = {request.diagramKey, request.templateInfo.value(QStringLiteral("unitType")).toString(),
                 request.templateInfo.value(QStringLiteral("unitIndex")).toString(), request.useSourceFormat};
    return request.diagramKey.isEmpty() ? E_FAIL : begin(request, size);
}

// On a copy of the slide.
QString KIntelligentLayoutDataService::previewDiagram()
{
    using Kind = KOnlineDiagramDataService::DiagramChangeKind;
    _Slide* slide = m_diagramSlide.slide();
    const std::unique_ptr<_Presentation> copy = slide ? createPresentationOfSlides(SlideRange({slide})) : nullptr;
    if (!copy)
        return {};
    const DiagramChange change = KOnlineDiagramDataService::changeKindOf(m_pageSource) == Kind::Style
                                     ? DiagramChange::Style
                                     : DiagramChange::ItemCount;
    const HRESULT code = changeDiagramStyleOrNum(copy.get(), 1, change, layoutSource(templateInfo()), m_diagram);
    return failed(code) ? QString() : exportSlideRangeThumbnail(copy->slides().range(1), m_previewSize);
}

QString KIntelligentLayoutDataService::currentSlidePreview(const QSize& size) const
{
    return renderSelectedSlidesThumbnail(size);
}

void KIntelligentLayoutDataService::loadTemplateInfoFromServer(const QString& id)
{
    if (!id.isEmpty()) // to look at a layout is no use of it, so it isn't recorded
        httpPost(fileUrlsAddress(), fileUrlsBody({id}, {{QStringLiteral("try"), true}}),
                 QStringLiteral("downloadTemplateInfo"));
}

bool KIntelligentLayoutDataService::applyTemplate()
{
    emit getPreview(m_diagram.unitKey.isEmpty()
                        ? previewIntelligentLayout(templateInfo(), m_screenType, m_takesDesign, m_previewSize)
                        : previewDiagram());
    return true;
}
