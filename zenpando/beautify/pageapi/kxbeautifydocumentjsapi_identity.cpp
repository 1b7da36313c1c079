#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/design_indexes.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/slides/slide_zones.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include <QRect>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The related slide's first, then those of the designs from the last one back, then those of the other slides.
QVariantList usedTemplateKeys(_Presentation* presentation, int relatedSlide)
{
    QVariantList keys;
    if (failed(collectDesignTemplateCatIdx(presentation, &keys)))
        return {};
    std::reverse(keys.begin(), keys.end());
    if (failed(collectUsedTemplateCatIdx(presentation, -1, &keys)))
        return {};
    TemplateName related;
    collectSlidesTemplateCatIdx(presentation, relatedSlide, &related);
    if (const int position = keys.indexOf(related.category + '*' + related.index); position > 0)
        keys.move(position, 0);
    return keys;
}

} // namespace

QString KxBeautifyDocumentJsApi::getModelType() const
{
    return property("modelType").toString();
}

void KxBeautifyDocumentJsApi::getModelType(KxWebViewJSContext& context)
{
    context.setResult(getModelType());
}

QString KxBeautifyDocumentJsApi::getDiagramID() const
{
    return command() ? command()->property("diagramID").toString() : QString();
}

void KxBeautifyDocumentJsApi::setDiagramID(const QString& key)
{
    if (command())
        command()->setProperty("diagramID", key);
}

void KxBeautifyDocumentJsApi::getDiagramId(KxWebViewJSContext& context)
{
    context.setResult(getDiagramID());
}

void KxBeautifyDocumentJsApi::getTemplateInfo(KxWebViewJSContext& context)
{
    const KBeautifySlide slide(getCurrentSlide());
    if (slide.slide())
        setResult(context,
                  QVariantMap{{"templateCate", slide.templateCategory()}, {"templateIndex", slide.templateIndex()}});
}

void KxBeautifyDocumentJsApi::getSelectedSlideTemplateCatIdx(KxWebViewJSContext& context)
{
    _Presentation* presentation = getActivePresentation();
    if (!presentation)
        return;
    TemplateName name;
    collectSlidesTemplateCatIdx(presentation, getRelatedSlideIndex(), &name);
    setResult(context, QVariantMap{{"cat", name.category}, {"tdx", name.index}});
}

void KxBeautifyDocumentJsApi::getAllUsedTemplateCatIdx(KxWebViewJSContext& context)
{
    QVariantList templates;
    for (const QVariant& key : usedTemplateKeys(getActivePresentation(), getRelatedSlideIndex()))
        if (const QStringList parts = key.toString().split('*'); parts.size() == 2 && isCustomOrBaseTag(parts[0]))
            templates.append(QVariantMap{{"cat", parts[0]}, {"tdx", parts[1]}});
    setResult(context, QVariant(templates));
}

HRESULT KxBeautifyDocumentJsApi::getOnlineDiagramInfo(KxWebViewJSContext& context)
{
    QVariantMap info;
    if (const QString key = getDiagramID(); !key.isEmpty())
        slideDiagramInfoAt(getActivePresentation(), getRelatedSlideIndex(), key, &info);
    setResult(context, info);
    return info.isEmpty() ? E_FAIL : S_OK;
}

void KxBeautifyDocumentJsApi::isUseSourceFormatApplyDiagram(KxWebViewJSContext& context)
{
    const QString key = getDiagramID();
    context.setResult(!key.isEmpty() && unitUsesSourceFormatAt(getActivePresentation(), getRelatedSlideIndex(), key));
}

void KxBeautifyDocumentJsApi::getZoneInfos(KxWebViewJSContext& context)
{
    QRect bounds;
    QVector<QRect> zones;
    if (failed(getCurrentSlideZoneInfos(getDiagramID(), &bounds, &zones)) && !zones.isEmpty())
        return setResult(context, QVariantMap{{"isOK", false}});
    const QVariantMap zone{{"idx", 1}, {"width", bounds.width()}, {"height", bounds.height()}, {"isExt", 0}};
    setResult(context, QVariantMap{{"isOK", true}, {"zoneInfos", QVariantList{zone}}});
}

HRESULT KxBeautifyDocumentJsApi::getPreferTemplateScreenTypeCommon(KxWebViewJSContext& context)
{
    context.setResult(int(activePresentationScreenType()));
    return S_OK;
}

void KxBeautifyDocumentJsApi::_adjustSequence(QVariantList& schemes)
{
    for (int position = schemes.size() - 1; position > 0; --position)
        if (schemes[position].toMap().value("name").toString() == "Quarx")
            return schemes.move(position, 0);
}
