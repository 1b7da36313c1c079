#include "zenpando/diagram/gallery/konlinetxttodgmdataservice.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/kxoppreviewadapter.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/online/requests/kslideinfocoll.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"
#include "zenpando/web/utils/telemetry.h"

#include <QFile>
#include <QUuid>

using namespace BEAUTIFYDOCUMENT;

KOnlineTxtToDgmDataService* ZenPandoManager::getOnlineTxtToDgmDataService()
{
    return service<KOnlineTxtToDgmDataService>([] { return new KOnlineTxtToDgmDataService; });
}

HRESULT KOnlineTxtToDgmDataService::downloadTemplate(const TextDiagramRequest& request)
{
    beginRequest(request.showDownloadWindow, request.asker);
    auto* slide = request.text && !request.text->isFree() ? dynamic_cast<_Slide*>(&request.text->page()) : nullptr;
    if (!slide || request.templateInfo.isEmpty())
        return E_FAIL;
    m_slide = SlideReference(slide);
    m_shapeId = request.text->id();
    m_reading = request.reading;
    m_target = request.target;
    m_isPreview = request.isPreview;
    return fetchDiagram(request);
}

QVariantMap KOnlineTxtToDgmDataService::diagramInfoOfShape(Shape* shape) const
{
    QVariantMap info;
    return succeeded(getShapeTextToSmartArtInfo(shape, &info)) ? info : QVariantMap();
}

bool KOnlineTxtToDgmDataService::useSignedRequest()
{
    return ZenPandoManager::instance()->isOpPreviewing();
}

void KOnlineTxtToDgmDataService::onDownloadTemplateData()
{
    KOnlineDiagramDataService::onDownloadTemplateData();
    EventArgs fields;
    for (auto value = m_infoCollect.constBegin(); value != m_infoCollect.constEnd(); ++value)
        fields.insert(value.key(), value->toString());
    const QString list = fields.value("module_name") == "hot_resource_list" ? QStringLiteral("hot_resource_list")
                                                                            : QStringLiteral("resource_list");
    fields.insert("KLM", QStringLiteral("pomra_tosmartart.dropdown_page.%1.resource[resource](x)").arg(list));
    fields.insert("act", "download");
    fields.insert("entry_id", QUuid::createUuid().toString(QUuid::Id128));
    fields.insert("component", "pando");
    postTelemetryEvent("pomra_tosmartart_click", fields);
}

Shape* KOnlineTxtToDgmDataService::target() const
{
    _Slide* slide = m_slide.slide();
    return slide ? slide->shapes().findById(m_shapeId) : nullptr;
}

bool KOnlineTxtToDgmDataService::applyTemplate()
{
    const KMatchDiagramInfo& info = diagramInfo();
    KxOpPreviewAdapter* preview = ZenPandoManager::instance()->opPreviewAdapter();
    if (m_isPreview && !(preview && preview->isPreviewing()))
        return false;
    if (preview && preview->isPreviewing()) {
        preview->beginPreviewStep(); // the text is back from here on
        preview->setPreviewFile(info.localPath);
    }
    Shape* text = target();
    if (!text || !QFile::exists(info.localPath))
        return false;

    _Slide& slide = *m_slide.slide();
    int items = 0;
    textToSmartArtItemCount(text, &items);
    m_infoCollect.insert(QStringLiteral("dgmItemCnt"), QString::number(items));
    const KSceneBeautifyAssistant::Marks marks(&slide);
    const HRESULT code = inStep(slide.presentation(), BEAUTIFYDOCUMENT::Step::PageSetup, [&] {
        KBeautifyOperations& operations = KBeautifyOperations::instance();
        QVariantMap diagram; // by this reading the text's items are found
        if (const HRESULT read = operations.getTextToSmartArtInfo(*text, m_reading, diagram); failed(read))
            return read;
        if (KxPandoTextboxBeautifyDataService* styles = ZenPandoManager::instance()->getTextboxBeautifyDataService())
            styles->removeStyleDecorations(text);
        const HRESULT applied =
            operations.applyDiagramToShape(*text, layoutSource(info), info.unitType, info.unitIndex, m_target);
        QString type;
        QString key;
        if (succeeded(applied) && KSceneBeautifyAssistant::extractModel(&slide, &type, &key))
            selectInView(key);
        return applied;
    });
    if (succeeded(code)) {
        m_infoCollect.insert(QStringLiteral("unitType"), info.unitType);
        if (preview && preview->isPreviewing())
            preview->setProperty("infoCollect", m_infoCollect);
        else
            buildSplitTextEvent(m_infoCollect);
    }
    if (preview)
        preview->releasePresentationToken();
    return succeeded(code);
}
