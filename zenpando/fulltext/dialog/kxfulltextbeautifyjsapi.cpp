#include "zenpando/fulltext/dialog/kxfulltextbeautifyjsapi.h"

#include "host/document/presentation.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxfeaturepanecommand.h"
#include "host/text/fontlibrary.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/sdk/kxfullbeautifysdkcontroller.h"
#include "zenpando/web/utils/host_access.h"

void KxFullTextBeautifyJsApi::setSdkController(kxFullBeautifySdkController* controller)
{
    if (m_sdk)
        m_sdk->disconnect(this);
    m_sdk = controller;
    if (!controller)
        return;
    using Sdk = kxFullBeautifySdkController;
    connect(controller, &Sdk::downloadPercentChanged, this, &KxFullTextBeautifyJsApi::notifyDownloadPercent);
    connect(controller, &Sdk::beginApplyTemplate, this, &KxFullTextBeautifyJsApi::notifyBeginApplyTemplate);
    connect(controller, &Sdk::downloadTemplateFailed, this, &KxFullTextBeautifyJsApi::notifyDownloadTemplateFailed);
    connect(controller, &Sdk::applyTemplateFinished, this, &KxFullTextBeautifyJsApi::notifyApplyTemplateFinished);
}

void KxFullTextBeautifyJsApi::sendEvent(const QString& name, const QVariant& value)
{
    callbackToJS(name, value.isValid() ? formatResult(value) : QString());
}

void KxFullTextBeautifyJsApi::notifyDownloadPercent(int percent)
{
    sendEvent(QStringLiteral("updateDownloadPercent"), percent);
}

void KxFullTextBeautifyJsApi::notifyDownloadTemplateFailed()
{
    sendEvent(QStringLiteral("downloadTemplateFailed"), {});
}

void KxFullTextBeautifyJsApi::notifyBeginApplyTemplate()
{
    sendEvent(QStringLiteral("beginApplyTemplate"), {});
}

void KxFullTextBeautifyJsApi::notifyApplyTemplateFinished(bool ok)
{
    sendEvent(QStringLiteral("applyTemplateFinished"), ok);
}

void KxFullTextBeautifyJsApi::closeWebview(KxWebViewJSContext& context)
{
    if (m_sdk)
        m_sdk->closeDialog(parseContextArgs(context));
}

void KxFullTextBeautifyJsApi::getUploadDocObjKey(KxWebViewJSContext& context)
{
    if (!m_sdk)
        return;
    QVariantMap result = m_sdk->uploadResult();
    result.insert("is_ok", result.contains("slideObjKey"));
    setResult(context, result);
}

void KxFullTextBeautifyJsApi::applyDoc(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (!m_sdk || arguments.isEmpty())
        return;
    if (failed(m_sdk->downloadDocument(arguments)))
        setResult(context, QVariantMap{{"is_ok", false}, {"msg", "apply doc error."}});
}

void KxFullTextBeautifyJsApi::stopDownload(KxWebViewJSContext& context)
{
    if (!m_sdk || parseContextArgs(context).isEmpty())
        return;
    m_sdk->stopDownload();
    setResult(context, QVariantMap{{"is_ok", true}});
}

void KxFullTextBeautifyJsApi::getDocInfo(KxWebViewJSContext& context)
{
    if (!m_sdk)
        return;
    QVariantMap info{{"is_ok", true}};
    m_sdk->getDocInfo(info);
    setResult(context, info);
}

void KxFullTextBeautifyJsApi::showMoreThemeColor(KxWebViewJSContext& context)
{
    QVariantMap request = parseContextArgs(context);
    if (!m_sdk || request.isEmpty())
        return;
    request.insert("entrance", "restab_aicolor_tips");
    m_sdk->setPendingMoreThemeColor(request);
}

void KxFullTextBeautifyJsApi::showSideWidget(KxWebViewJSContext& context)
{
    if (const QVariantMap request = parseContextArgs(context); m_sdk && !request.isEmpty())
        m_sdk->setPendingSideWidget(request);
}

// "targetid": one of the features of that pane.
void KxFullTextBeautifyJsApi::notifyToPomraFeature(KxWebViewJSContext& context)
{
    KCommand* command = findCommand(currentMainWindow(), QStringLiteral("PomraTpFeature"));
    if (auto* pane = qobject_cast<KxFeaturePaneCommand*>(command))
        QMetaObject::invokeMethod(
            pane, [pane, request = parseContextArgs(context)] { pane->open(request); }, Qt::QueuedConnection);
}

// Of the presentation's only design.
void KxFullTextBeautifyJsApi::getMasterLayoutInfo(KxWebViewJSContext& context)
{
    _Presentation* presentation = getActivePresentation();
    const std::vector<_Master*> masters = presentation ? presentation->designs().masters() : std::vector<_Master*>();
    QVariantMap info{{"is_ok", false}, {"tdx", -1}, {"cat", ""}};
    if (masters.size() == 1) {
        const BEAUTIFYDOCUMENT::TemplateName name = BEAUTIFYDOCUMENT::templateOf(masters.front()->design());
        info = {{"is_ok", true}, {"tdx", name.index.toInt()}, {"cat", name.category}};
    }
    setResult(context, info);
}

void KxFullTextBeautifyJsApi::getPageRatio(KxWebViewJSContext& context)
{
    enum Ratio { Unknown = -1, Wide = 0, Other = 1 };
    _Presentation* presentation = getActivePresentation();
    const Ratio ratio = !presentation                                                                   ? Unknown
                        : BEAUTIFYDOCUMENT::slideSizeKind(presentation) == BEAUTIFYDOCUMENT::WideSlides ? Wide
                                                                                                        : Other;
    setResult(context, QVariantMap{{"is_ok", ratio != Unknown}, {"ratioType", ratio}});
}

void KxFullTextBeautifyJsApi::getEnumSystemFonts(KxWebViewJSContext& context)
{
    constexpr quint32 eastAsian = FontFamilyInfo::SimplifiedChinese | FontFamilyInfo::TraditionalChinese |
                                  FontFamilyInfo::Japanese | FontFamilyInfo::KoreanWansung;
    QVariantList latin, asian;
    for (const FontFamilyInfo& family : installedFontFamilies()) {
        if (!family.isListable)
            continue;
        if (family.codePages & FontFamilyInfo::Latin1)
            latin.append(family.faceName);
        if (family.codePages & eastAsian)
            asian.append(family.faceName);
    }
    const bool isOk = !latin.isEmpty() && !asian.isEmpty();
    setResult(context, isOk ? QVariantMap{{"is_ok", true}, {"fontLatins", latin}, {"fontAsians", asian}}
                            : QVariantMap{{"is_ok", false}});
}

void KxFullTextBeautifyJsApi::getAppInfo(KxWebViewJSContext& context)
{
    KxWebViewJSContext common;
    KxSmartBeautifyJsApiBase::getAppInfo(common);
    QVariantMap info = common.result().toObject().toVariantMap();
    info.insert("clientWidth", m_clientSize.width());
    info.insert("clientHight", m_clientSize.height());
    setResult(context, info);
}

void KxFullTextBeautifyJsApi::sendInfoCollect(KxWebViewJSContext& context)
{
    if (m_sdk)
        m_sdk->sendInfoCollect(parseContextArgs(context));
    if (m_engine)
        m_engine->postPageEvent(parseContextArgs(context));
    setResult(context, QVariantMap{{"is_ok", true}});
}
