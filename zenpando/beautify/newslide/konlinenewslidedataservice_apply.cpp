/*
 * Puts the slides of the fetched files into the deck and tells the reports and the page properties
 * what came of it. applyTemplate() leads: insertTemplateSlides() makes its edits in one step,
 * first the new slides, then the removal of an untouched title slide, then the animation. Reports,
 * the list of templates used lately and a hint at further features follow. Slides on the deck's
 * own layouts go through insertLayoutSlide() and need no file. Place, flags and records are those
 * of the request that start() let in.
 */
#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"

#include "zenpando/beautify/newslide/decklook.h"
#include "zenpando/beautify/newslide/templaterecords.h"
#include "zenpando/beautify/pageapi/page_properties.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/slides/fresh_slides.h"
#include "zenpando/document/slides/kaniassfactory.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/effects/stripe/kstripeenumerationdataservice.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/scene/animations/kaniassbase.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString coverType = QStringLiteral("title");

QString stepOfNewSlides()
{
    return ovrt::kCachedTr("pando_pandocore", "insert slide", "QV_InsertSlide");
}

// What reports call the layouts of slides, by their codes from 1 on.
QString layoutName(int code)
{
    // The order is the numbering: a name stands at its code less 1, so none may be moved, dropped
    // or put in between.
    static const QStringList names{"Title",
                                   "Text",
                                   "TwoColumnText",
                                   "Table",
                                   "TextAndChart",
                                   "ChartAndText",
                                   "Orgchart",
                                   "Chart",
                                   "TextAndClipart",
                                   "ClipartAndText",
                                   "TitleOnly",
                                   "Blank",
                                   "TextAndObject",
                                   "ObjectAndText",
                                   "LargeObject",
                                   "Object",
                                   "TextAndMediaClip",
                                   "MediaClipAndText",
                                   "ObjectOverText",
                                   "TextOverObject",
                                   "TextAndTwoObjects",
                                   "TwoObjectsAndText",
                                   "TwoObjectsOverText",
                                   "FourObjects",
                                   "VerticalText",
                                   "ClipArtAndVerticalText",
                                   "VerticalTitleAndText",
                                   "VerticalTitleAndTextOverChart",
                                   "TwoObjects",
                                   "ObjectAndTwoObjects",
                                   "TwoObjectsAndObject",
                                   "Custom",
                                   "SectionHeader",
                                   "Comparison",
                                   "ContentWithCaption",
                                   "PictureWithCaption",
                                   "Diagram",
                                   "ObjectOnly",
                                   "PictureText",
                                   "TwoTextAndTwoObjects",
                                   "TextClipArt"};
    // Code 12 reads names[11] and gives "qvLayoutBlank". A code outside the list gives an empty
    // value, which stays empty instead of becoming the bare prefix.
    const QString name = code == LayoutUnset ? QStringLiteral("Mixed") : names.value(code - 1);
    return name.isEmpty() ? name : QStringLiteral("qvLayout") + name;
}

QString layoutBackgroundType(const _Slide& slide)
{
    // Items count from 1. A slide without a layout, or a layout without shapes, gives empty text.
    Shape* first = slide.layout() ? slide.layout()->shapes().item(1) : nullptr;
    return first ? first->tags().value(TagKey::slideBackgroundType) : QString();
}

} // namespace

void KOnlineNewSlideDataService::resetCancelState()
{
    if (KDownloadWindow::isShownFor(*this))
        KDownloadWindow::showPage(*this, KDownloadWindow::Page::Busy,
                                  ovrt::kCachedTr("zenpando_translate", "Inserting slide, Please wait."));
}

bool KOnlineNewSlideDataService::applyTemplate()
{
    // Written before anything can fail, so that a failed insertion does not leave the "1" of an
    // earlier one.
    setPageProperty(QStringLiteral("LASTOP_HASCATEGORY"), QStringLiteral("0"));
    // Runs through the m_turns that start() uses, as the insertion reads members that the next
    // start() would reset.
    const HRESULT code = m_turns.holdBack(this, [this] { return insertTemplateSlides(); });
    m_animEffect.clear();
    // Sent before the check, so that failures are reported as well as successes.
    reportNewSlideApply(code);
    if (failed(code))
        return false;

    // The list must be that of this screen type before the records are added, or they would join
    // the list of another.
    loadRecentOf(m_screenType);
    recordRecentTemplates();
    const KMatchTemplateInfo& info = templateInfo();
    if (m_isFullTemplate || (!info.tdx.isEmpty() && isCustomOrBaseTag(info.category)))
        setPageProperty(QStringLiteral("LASTOP_HASCATEGORY"), QStringLiteral("1"));
    if (m_isFullTemplate)
        setPageProperty(QStringLiteral("INSERT_FULL_TEMPLATE"), QStringLiteral("1"));
    recommendFurther();
    return true;
}

HRESULT KOnlineNewSlideDataService::insertTemplateSlides()
{
    const KSceneEventBlocker ownStep(KSceneEvent::BlockCommit);
    // Fetching the files took time, so the place is looked up only now: the deck may be gone.
    _Presentation* presentation = m_place.presentation();
    const int position = m_place.position();
    if (!presentation || position < 0)
        return E_FAIL;
    refreshPresentation(presentation);

    const Records records = templateInfos();
    const _Slide* first = presentation->slides().item(1);
    // A cover put right behind the first slide may take its place if that slide stands on the
    // title layout or is no cover by its kind. A cover on another layout stays. Whether the slide
    // is untouched is for removeUntouchedTitleSlide() to find out below.
    const bool makesRoom = position == 1 && records.front()->stp == coverType && first &&
                           (first->layoutCode() == LayoutTitle || slideTypeAt(presentation, 1) != coverType);
    // The number of the first new slide. Behind slide 1, two new ones become 2 and 3; when slide 1
    // is then removed they are 1 and 2, so this falls from 2 to 1. The animation and the
    // description below rely on it.
    int firstNumber = position + 1;
    // One step holds insertion, removal and animation, so that one undo takes them all back.
    const HRESULT code = inStep(*presentation, stepOfNewSlides(), [&] {
        const HRESULT inserted = insertRecords(*presentation, position, records);
        // A failure ends the work here: slide 1 is removed only once its substitute is in.
        if (failed(inserted))
            return inserted;
        if (makesRoom && removeUntouchedTitleSlide(presentation, 1))
            firstNumber = 1;
        if (_Slide* slide = presentation->slides().item(firstNumber))
            applyNewSlideAnimation(*slide);
        return inserted;
    });
    if (failed(code))
        return code;
    refreshPresentation(presentation);
    // Described after the step, when the numbers of the slides no longer change.
    describeInserted(*presentation, firstNumber);
    return S_OK;
}

HRESULT KOnlineNewSlideDataService::insertRecords(_Presentation& presentation, int position, const Records& records)
{
    NewSlidesChoice choice;
    // m_usesSourceFormat decides rebuilds, matchesDestination and the look together, so that they
    // cannot contradict each other; the size is chosen apart.
    choice.rebuilds = m_usesSourceFormat;
    choice.takesSize = m_usesSourceSlideSize;
    choice.matchesDestination = !m_usesSourceFormat;
    const SlideLook look = m_usesSourceFormat ? SlideLook::AsChosen : SlideLook::OfDeck;
    // Behind 3 slides, two records go in behind 3 and then behind 4, so they stand in the order of
    // the list; each record is counted as one slide. The effect's file is passed over without
    // moving the position. The first failure stops the rest.
    for (const KMatchTemplateInfo* record : records)
        if (record != m_animationFile)
            if (const HRESULT code = bringTemplateSlides(presentation, position++, *record, choice, look); failed(code))
                return code;
    return S_OK;
}

// Its file has come with the others. Slides do without it where it can't be had.
void KOnlineNewSlideDataService::applyNewSlideAnimation(_Slide& slide) const
{
    const auto text = [&](const char* key) { return m_animEffect.value(QLatin1String(key)).toString(); };
    QString modelType;
    QString diagramKey;
    // This way takes the diagram key from the slide itself. A slide without a model falls through
    // to the general assistant below, as other effects do.
    if (m_animationFile && text("modelType") == QLatin1String("stripeEnum") &&
        KSceneBeautifyAssistant::extractModel(&slide, &modelType, &diagramKey)) {
        using Service = KStripeEnumerationDataService;
        ZenPandoManager::instance()->getStripeEnumerationDataService()->applyStripeTemplate(
            slide, diagramKey, m_animationFile->localPath, text("key"), Service::StripeKind::WholeItems, text("tid"));
        return;
    }
    // Without a file, or without an assistant for the type, the slide stays as it is. The
    // assistant is owned here and lives for this one call.
    const std::unique_ptr<KAniAssBase> assistant(m_animationFile ? createAniAssistant(text("modelType")) : nullptr);
    if (assistant)
        assistant->applyAnimation(text("id").toInt(), m_animationFile->localPath, text("key"), slide);
}

void KOnlineNewSlideDataService::describeInserted(_Presentation& presentation, int first)
{
    // A single slide is described by what is read back from the deck, a set by the number and
    // kinds of its slides.
    if (!m_isMulti) {
        QVariantMap record;
        buildSlideRecordJson(presentation.slides().item(first), &record);
        m_infoCollect.insert(QStringLiteral("slideID"), record.value(QStringLiteral("sid")));
        m_infoCollect.insert(QStringLiteral("slideType"), record.value(QStringLiteral("slideType")));
        m_infoCollect.insert(QStringLiteral("itemCnt"),
                             itemCountBucket(record.value(QStringLiteral("itemCnt")).toInt()));
        return;
    }
    const int count = int(m_templateInfoList.size());
    const KMatchTemplateInfo& info = templateInfo();
    m_infoCollect.insert(QStringLiteral("selectedPageNum"), count);
    // parseTemplateDetail() has already written the templateID of a template asked for by kinds,
    // from "cat" and "newId".
    if (!m_isFullTemplate)
        m_infoCollect.insert(QStringLiteral("templateID"), info.category + '_' + info.tdx);
    m_infoCollect.insert(QStringLiteral("slideTypeCnt"), summarizeSlideTypes(&presentation, first, count));
}

void KOnlineNewSlideDataService::recommendFurther() const
{
    IKPomraCore* core = getPomraCore();
    IFeaturePane* pane = core ? core->featurePane() : nullptr;
    if (!pane || !pane->isAvailable(0))
        return;
    QString type;
    QString id;
    KSceneBeautifyAssistant::extractModel(&type, &id);
    // List models lead to further diagrams, the others to picture tools; recommendPictureProcess()
    // passes over those that it has no entry for.
    if (modelTypeKind(type) != ListModel) {
        recommendPictureProcess(type);
        return;
    }
    // The diagrams are offered only where the template pane is already in view.
    if (isTemplateFeaturePaneVisible())
        pane->open(currentMainWindow(), {{QStringLiteral("func"), QStringLiteral("pomra_infeature")},
                                         {QStringLiteral("first_entry"), property("entrance").toString()},
                                         {QStringLiteral("second_func"), QStringLiteral("smartart")},
                                         {QStringLiteral("second_entry"), QStringLiteral("nepando")},
                                         {QStringLiteral("pluginName"), QStringLiteral("zenpando")},
                                         {QStringLiteral("targetid"), QStringLiteral("TpReleatedDiagramV2")}});
}

bool KOnlineNewSlideDataService::recommendPictureProcess(const QString& modelType) const
{
    static const QMap<int, QString> entries{{5, QStringLiteral("proce_pic_jigsaw")},
                                            {6, QStringLiteral("proce_pic_crop")},
                                            {7, QStringLiteral("proce_pic_mag")}};
    IKPomraCore* core = getPomraCore();
    // A kind that is not among the entries gives empty text, and nothing opens. featurePane() is
    // not tested for null here, because recommendFurther() has done so.
    const QString entry = core ? entries.value(core->kindOfModel(modelType)) : QString();
    return !entry.isEmpty() &&
           core->featurePane()->open(currentMainWindow(),
                                     {{QStringLiteral("func"), QStringLiteral("pomra_infeature")},
                                      {QStringLiteral("first_entry"), QStringLiteral("rknull")},
                                      {QStringLiteral("second_func"), QStringLiteral("picture")},
                                      {QStringLiteral("second_entry"), entry},
                                      {QStringLiteral("pluginName"), QStringLiteral("ovpomrapandopicture")},
                                      {QStringLiteral("targetid"), QStringLiteral("TpPomraPictureProcess")}});
}

HRESULT KOnlineNewSlideDataService::insertLayoutSlide(const QVariantMap& info)
{
    _Presentation* presentation = m_place.presentation();
    const int position = m_place.position();
    // A missing id reads as -1 and is refused below; 0 goes on as an id.
    const int layoutId = info.value(QStringLiteral("layoutId"), -1).toInt();
    if (!presentation || position < 0 || layoutId == -1)
        return E_FAIL;
    SlideRange inserted;
    if (const HRESULT code = insertNewSlideWithLayout(presentation, position, layoutId, &inserted); failed(code))
        return code;
    _Slide& slide = *inserted.item(1);
    EventArgs event = makeEventArgs({{QStringLiteral("tid"), slide.tags().value(TagKey::templateIndex)},
                                     {QStringLiteral("layout_type"), layoutName(slide.layoutCode())},
                                     {QStringLiteral("background_layout"), layoutBackgroundType(slide)}});
    // Sent only for a slide that is in; reportLayoutSlide() covers failures as well.
    postTelemetryEvent(QStringLiteral("zq_newslide_master_download"), event);
    return S_OK;
}

void KOnlineNewSlideDataService::reportNewSlideApply(HRESULT result)
{
    const QVariantMap page = property("newslide_collectInfo").toMap();
    // One event for each record: a set of three gives three, with the same code but their own ids.
    for (const auto& record : m_templateInfoList) {
        EventArgs event{{QStringLiteral("resource_id"), record->sid},
                        {QStringLiteral("set_id"), record->tid},
                        {QStringLiteral("type"), QStringLiteral("pomra")},
                        {QStringLiteral("error_code"), QString::number(result)}};
        // Keys that the page did not leave are sent as empty text, so the event has these fields
        // each time.
        for (const char* key :
             {"entry", "page_way", "page_name", "resource_name", "set_name", "style", "items", "color"})
            event.insert(QLatin1String(key), page.value(QLatin1String(key)).toString());
        if (failed(result)) {
            const QJsonObject reason{{QStringLiteral("local_path"), record->localPath},
                                     {QStringLiteral("url"), record->url}};
            event.insert(QStringLiteral("error_reason"),
                         QString::fromUtf8(QJsonDocument(reason).toJson(QJsonDocument::Compact)));
        }
        postTelemetryEvent(QStringLiteral("pomra_newslide_apply"), event);
    }
}

void KOnlineNewSlideDataService::reportLayoutSlide(const QString& layoutId, HRESULT result)
{
    const QVariantMap page = property("newslide_collectInfo").toMap();
    EventArgs event{{QStringLiteral("resource_id"), layoutId},
                    {QStringLiteral("type"), QStringLiteral("master")},
                    {QStringLiteral("error_code"), QString::number(result)}};
    for (const char* key : {"entry", "page_way", "page_name"})
        event.insert(QLatin1String(key), page.value(QLatin1String(key)).toString());
    postTelemetryEvent(QStringLiteral("pomra_newslide_apply"), event);
}

QString KOnlineNewSlideDataService::slideBackgroundColorText(const QString& slideType)
{
    // A cover gets no colour, whatever the deck has.
    if (slideType == coverType)
        return {};
    // The layout is sought by name, so the texts must match those in the master: section header,
    // title only, and blank for the other kinds. A master without such a layout gives empty text.
    const QString wanted = slideType == QLatin1String("sectionTitle") ? QStringLiteral("节标题")
                           : slideType == QLatin1String("endPage")    ? QStringLiteral("仅标题")
                                                                      : QStringLiteral("空白");
    // The new slides go behind this one, so its master is the one to ask.
    const _Slide* slide = getActivePresentationSlide(m_place.position());
    const _Master* master = slide ? slide->master() : nullptr;
    CustomLayout* layout = master ? master->layoutByName(wanted) : nullptr;
    return layout ? backgroundColorOfLayout(*layout) : QString();
}

bool KOnlineNewSlideDataService::collectSlideCanvasInfo(QJsonArray& infos)
{
    // The ids are kept as text and sent as numbers; one that is empty or no number becomes 0.
    for (const KMatchTemplateInfo* record : templateInfos())
        infos.append(QJsonObject{{QStringLiteral("templateIndex"), record->tdx.toInt()},
                                 {QStringLiteral("slideID"), record->sid.toInt()},
                                 {QStringLiteral("slideType"), record->stp},
                                 {QStringLiteral("slideIndex"), record->sdx},
                                 {QStringLiteral("slideCanvasColor"), slideBackgroundColorText(record->stp)}});
    return true;
}
