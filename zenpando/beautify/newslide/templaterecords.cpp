#include "zenpando/beautify/newslide/templaterecords.h"

#include "host/document/slide.h"
#include "zenpando/beautify/newslide/decklook.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/online/requests/client_body.h"
#include "zenpando/web/utils/kmatchtemplateinfo.h"

#include <QJsonDocument>
#include <QJsonObject>

namespace
{

KMatchTemplateInfo::UnitPairs pairsIn(const QVariant& list, const QString& user, const QString& design)
{
    KMatchTemplateInfo::UnitPairs pairs;
    for (const QVariant& entry : list.toList())
        pairs.append({entry.toMap().value(user).toString(), entry.toMap().value(design).toString()});
    return pairs;
}

} // namespace

QVariantMap templateDetailBody(int templateId)
{
    QVariantMap body = clientBody();
    body.insert(QStringLiteral("tid"), templateId);
    return body;
}

QVariantMap templateDetailOf(const QByteArray& reply)
{
    const QJsonObject root = QJsonDocument::fromJson(reply).object();
    return root[QLatin1String("result")].isString() ? root[QLatin1String("data")]["detail"].toObject().toVariantMap()
                                                    : QVariantMap();
}

void readUnitPairs(const QVariantMap& match, KMatchTemplateInfo& record)
{
    record.diagramPairs =
        pairsIn(match.value(QStringLiteral("dUidMap")), QStringLiteral("cdUid"), QStringLiteral("sdUid"));
    record.shapePairs =
        pairsIn(match.value(QStringLiteral("sUidMap")), QStringLiteral("csUid"), QStringLiteral("ssUid"));
}

HRESULT tagTemplateSlides(const SlideRange& slides, const KMatchTemplateInfo& record, bool tagsUnits)
{
    const BEAUTIFYDOCUMENT::TemplateName name{record.category, record.tdx};
    for (_Slide* slide : slides) {
        if (const HRESULT code = setTemplateName(slide->tags(), name); failed(code))
            return code;
        KBeautifySlide units(slide);
        if (tagsUnits)
            units.buildUnits();
        for (KPandoBeautifyUnit* unit : units.units())
            if (Shape* shape = unit->shape())
                if (const HRESULT code = setTemplateName(shape->tags(), name); failed(code))
                    return code;
    }
    return S_OK;
}

HRESULT bringTemplateSlides(_Presentation& presentation, int position, const KMatchTemplateInfo& record,
                            NewSlidesChoice choice, SlideLook look)
{
    choice.path = record.localPath;
    choice.password = record.fileKeyDigest;
    choice.category = record.category;
    const bool isDeckLook = look == SlideLook::OfDeck;
    SlideRange slides;
    HRESULT code = isDeckLook ? insertSlideInDeckLook(presentation, position, choice, &slides)
                              : BEAUTIFYDOCUMENT::insertNewSlideFromFile(&presentation, position, choice, &slides);
    if (succeeded(code) && record.fileType == TemplateFile::Slide)
        code = tagTemplateSlides(slides, record, !isDeckLook);
    if (succeeded(code))
        code = turnSamplesIntoPrompts(slides);
    if (failed(code))
        return code;
    return BEAUTIFYDOCUMENT::letEventsPass(presentation) ? S_OK : E_FAIL;
}
