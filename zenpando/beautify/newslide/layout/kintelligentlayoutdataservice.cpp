#include "zenpando/beautify/newslide/layout/kintelligentlayoutdataservice.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/presentation_files.h"

using namespace BEAUTIFYDOCUMENT;

KIntelligentLayoutDataService* ZenPandoManager::getIntelligentLayoutDataService()
{
    return service<KIntelligentLayoutDataService>([] { return new KIntelligentLayoutDataService; });
}

HRESULT KIntelligentLayoutDataService::requestPreview(const LayoutRequest& request, const QSize& size)
{
    beginRequest(false, request.asker);
    m_screenType = request.screenType;
    m_takesDesign = request.takesDesign;
    m_previewSize = size;
    m_page = request.asker;
    m_previewData = request.templateInfo.value(QStringLiteral("previewData")).toMap();
    m_transferData = request.templateInfo.value(QStringLiteral("transferData")).toString();
    const bool begins = parseTemplateInfo(request.templateInfo) &&
                        downloadOrFetchFileInfo(request.files, currentTemplateId());
    return begins ? S_OK : E_FAIL;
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
    emit getPreview(previewIntelligentLayout(templateInfo(), m_screenType, m_takesDesign, m_previewSize));
    return true;
}
