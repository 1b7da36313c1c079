/*
 * Gives slides another layout, from an online template or from the deck's own designs. For an
 * online one, changeOnlineLayout stores the wish in members and starts getting the file;
 * applyTemplate later has applyChangeLayout do the work, then reports it and emits
 * afterChangeLayout. While the last change is still the top undo step, changeInTurn replaces it
 * instead of adding to it, so trying several layouts leaves one step. The state for this (copy of
 * the slide, step number, shape pairs) is dropped together by forgetPairs.
 */
#include "zenpando/beautify/newslide/layout/konlinechangelayoutdataservice.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/shell/ikview.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/info/thumbnails.h"
#include "zenpando/beautify/newslide/templaterecords.h"
#include "zenpando/beautify/pageapi/page_properties.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/online/requests/kslideinfocoll.h"
#include "zenpando/web/utils/local_folders.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDir>
#include <QFile>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString lastOperationHasCategory = QStringLiteral("LASTOP_HASCATEGORY");

QVariantMap recordOf(_Slide* slide)
{
    QVariantMap record;
    buildSlideRecordJson(slide, &record);
    return record;
}

// A missing key still writes an empty text, so the report keeps its full set of fields.
void copyText(const QVariantMap& from, const char* key, QVariantMap& to, const char* name)
{
    to.insert(QLatin1String(name), from.value(QLatin1String(key)).toString());
}

} // namespace

KOnlineChangeLayoutDataService* ZenPandoManager::getOnlineChangeLayoutDataService()
{
    return service<KOnlineChangeLayoutDataService>([] { return new KOnlineChangeLayoutDataService; });
}

void ZenPandoManager::fetchTextUnitTemplate()
{
    getOnlineChangeLayoutDataService()->downloadTextUnitTemplate();
}

KOnlineChangeLayoutDataService::KOnlineChangeLayoutDataService(QObject* parent)
    : KPandoBeautifyOnlineDataServiceBase(parent)
{
    // An undo from outside takes the slide back to a state that the kept pairs and copy no longer
    // describe.
    if (const KSceneEvent* steps = ZenPandoManager::instance()->getSceneEvent())
        connect(steps, &KSceneEvent::transactionUndo, this, &KOnlineChangeLayoutDataService::forgetPairs);
}

// Without m_former, isLastChange says no, so the next change adds a step of its own.
void KOnlineChangeLayoutDataService::forgetPairs()
{
    m_changedSlide = {};
    m_formerPairs.clear();
    m_changingStep = 0;
    m_former.reset();
}

// True only if undoing the top step would take back this service's own change and nothing else:
// same slide, untouched since, and no newer step above it. changeInTurn relies on this before it
// calls undo.
bool KOnlineChangeLayoutDataService::isLastChange(const _Slide& slide) const
{
    return m_former && m_changedSlide.slide() == &slide && m_changedSlide.isUnchanged() &&
           slide.presentation().transactionTool().topStep() == m_changingStep;
}

// The slide a new layout starts from: the one in the kept copy while the last change can still be
// replaced, otherwise the slide itself. The copy was made of a single slide, hence item 1.
_Slide* KOnlineChangeLayoutDataService::offeredSlide(_Slide* slide) const
{
    return slide && isLastChange(*slide) ? m_former->slides().item(1) : slide;
}

// Makes the change, or puts it in place of the last one. After layout A, a choice of B first
// undoes A and then applies B to the slide as it was, so one undo leads back to before both.
HRESULT KOnlineChangeLayoutDataService::changeInTurn(_Slide& slide, const std::function<HRESULT()>& change)
{
    TransactionTool& steps = slide.presentation().transactionTool();
    const bool replaces = isLastChange(slide);
    // Copied only for the first change of a row and before it happens; when replacing, the copy
    // already kept shows that same state.
    std::unique_ptr<_Presentation> former = replaces ? nullptr : createPresentationOfSlides(SlideRange({&slide}));
    if (former) // it has no slides around it there
        markLikes(slide.shapes().range(), former->slides().item(1)->shapes().range());
    // Has to stand before the undo below: its signal would otherwise reach forgetPairs and drop
    // the copy and step number in the middle of the replacement.
    const KSceneEventBlocker ownSteps(KSceneEvent::BlockUndo);
    if (replaces && steps.undo() != S_OK)
        return E_FAIL;
    // Read after the undo, so it marks the state that the new change starts from.
    const quint32 below = steps.topStep();
    const HRESULT code = change();
    if (failed(code)) {
        // Brings the former change back, so a failed choice leaves the slide as the user last saw
        // it. The members weren't touched and still describe that change.
        if (replaces)
            steps.redo();
        return code;
    }
    if (steps.topStep() == below) { // nothing was changed, and the step below is the user's own
        // Keeping the state could make a later call undo that step.
        forgetPairs();
        return code;
    }
    if (!replaces)
        m_former = std::move(former);
    // Taken after the change, so that isUnchanged measures from the new look. The pairs belong to
    // the former change; applyChangeLayout stores the new ones.
    m_changedSlide = SlideReference(&slide);
    m_formerPairs.clear();
    m_changingStep = steps.topStep();
    return code;
}

HRESULT KOnlineChangeLayoutDataService::changeOnlineLayout(const LayoutRequest& request)
{
    beginRequest(request.showDownloadWindow, request.asker);
    _Slide* slide = getActivePresentationSlide(request.slide);
    if (!slide)
        return E_FAIL;
    // The slide may be deleted while the file is on its way; applyChangeLayout then finds none and
    // fails.
    m_slide = SlideReference(slide);
    m_screenType = request.screenType;
    m_takesDesign = request.takesDesign;
    m_asNewSlide = request.asNewSlide;
    m_infoCollect = request.infoCollect;
    m_infoCollect.insert(QStringLiteral("changeColorWay"), m_takesDesign);
    m_infoCollect.insert(QStringLiteral("screenType"), screenTypeName(m_screenType));
    m_previewData = request.templateInfo.value(QStringLiteral("previewData")).toMap();
    m_transferData = request.templateInfo.value(QStringLiteral("transferData")).toString();

    const bool begins =
        parseTemplateInfo(request.templateInfo) && downloadOrFetchFileInfo(request.files, currentTemplateId());
    // Meanwhile pages may ask for other slides.
    const RecognitionStore inForce = recognitionStore();
    // A copy of its own, so later recognitions can't alter it. It is made after parseTemplateInfo,
    // which may select a reading by regIndex, so that choice is already in force.
    m_recognition = inForce ? std::make_shared<SlideRecContext>(*inForce) : nullptr;
    return begins ? S_OK : E_FAIL;
}

// Needs no download and works at once. The layout goes to the whole selection, while the report
// gives the old and new layout of the one slide in the request.
HRESULT KOnlineChangeLayoutDataService::changeLocalLayout(const TemplateRequest& request)
{
    _Presentation* presentation = getActivePresentation();
    _Slide* slide = getSlideByIndex(presentation, request.slide);
    if (!slide || request.templateInfo.isEmpty())
        return E_FAIL;
    settlePendingEdits(*slide);
    m_screenType = request.screenType;
    m_transferData = request.templateInfo.value(QStringLiteral("transferData")).toString();

    // Called before and after the change, so it looks the layout up anew each time. A slide
    // without a layout is reported as "-2".
    const auto codeOfLayout = [slide] {
        constexpr int unknown = -2;
        const CustomLayout* layout = slide->layout();
        return QString::number(layout ? layout->code() : unknown);
    };
    QVariantMap report = request.infoCollect;
    report.insert(QStringLiteral("changeColorWay"), true);
    report.insert(QStringLiteral("screenType"), screenTypeName(m_screenType));
    report.insert(QStringLiteral("oldLayoutType"), codeOfLayout());
    const int layoutId = request.templateInfo.value(QStringLiteral("layoutId")).toInt();
    const HRESULT code = changeSlidesLayout(presentation, getSelectionSlideRange(), layoutId);
    if (failed(code))
        return code;
    report.insert(QStringLiteral("newLayoutType"), codeOfLayout());
    buildApplyDiagramTemplateEvent(report);
    return code;
}

bool KOnlineChangeLayoutDataService::parseTemplateInfo(const QVariantMap& info)
{
    if (!KPandoBeautifyOnlineDataServiceBase::parseTemplateInfo(info))
        return false;
    readUnitPairs(info, templateInfo());
    // Tested for being there, not for its value, as 0 is an index like others.
    if (const QVariant reading = info.value(QStringLiteral("regIndex")); reading.isValid())
        KBeautifyOperations::instance().selectRecognizedSlide(reading.toInt());
    // Only asAccurate equal to 1 turns adapting off; a missing value reads as 0 and leaves it on.
    templateInfo().needsAdapting = info.value(QStringLiteral("asAccurate")).toInt() != 1;
    return true;
}

bool KOnlineChangeLayoutDataService::applyTemplate()
{
    // Reset before the attempt, so a failed change doesn't leave the "1" of an earlier one. On
    // failure there is also no report and no afterChangeLayout.
    setPageProperty(lastOperationHasCategory, QStringLiteral("0"));
    if (failed(applyChangeLayout()))
        return false;
    if (!templateInfo().tdx.isEmpty() && isCustomOrBaseTag(templateInfo().category))
        setPageProperty(lastOperationHasCategory, QStringLiteral("1"));
    buildApplyDiagramTemplateEvent(m_infoCollect);
    emit afterChangeLayout();
    return true;
}

HRESULT KOnlineChangeLayoutDataService::applyChangeLayout()
{
    KMatchTemplateInfo& info = templateInfo();
    _Slide* slide = m_slide.slide();
    if (!slide || info.localPath.isEmpty())
        return E_FAIL;
    settlePendingEdits(*slide);
    // The recognition says which letters of a text are which unit.
    const bool isRecognized = m_recognition && m_recognition->speaksOf(*slide) && !m_recognition->readings().isEmpty();
    // Comes after settlePendingEdits, so edits that were still open count as well. Without a
    // recognition, a slide changed since the request is still accepted.
    if (isRecognized && !m_slide.isUnchanged())
        return E_ABORT;

    const bool takesTurn = !m_asNewSlide && isLastChange(*slide);
    // The page's pairs name the shapes from before the last change. If that change is about to be
    // undone they fit as they are. If it stays, each first shape is now the second one of the
    // former pair at the same place: former (A, B) and new (A, C) give (B, C). With another slide
    // or another number of pairs nothing can be carried over.
    if (!takesTurn && m_changedSlide.slide() == slide && m_formerPairs.size() == info.shapePairs.size())
        for (int i = 0; i < info.shapePairs.size(); ++i)
            info.shapePairs[i].first = m_formerPairs[i].second;
    else if (!takesTurn)
        forgetPairs();

    _Presentation& presentation = slide->presentation();
    // Read now, since the change below alters this very slide.
    const QVariantMap former = recordOf(slide);
    _Slide* changed = nullptr;
    const auto apply = [&] {
        // Puts the recognition kept for this request in force while the layout is applied.
        const KRecognitionStoreScope reading(m_recognition);
        LayoutChoice choice = layoutChoice(info, m_takesDesign);
        choice.onCopy = m_asNewSlide;
        const HRESULT applied = applyIntelligentLayout(&presentation, slide->index(), layoutSource(info), choice);
        // A result of 1 wouldn't count as failed, so it is turned into a failure: changeInTurn
        // then restores the former change, and nothing is reported.
        if (applied != S_OK) // 1: there was nothing to do
            return E_FAIL;
        // A copy is looked for right behind its original: from slide 3 it is slide 4.
        changed = m_asNewSlide ? getSlideByIndex(&presentation, slide->index() + 1) : slide;
        if (!changed)
            return E_FAIL;
        return info.fileType == TemplateFile::Slide ? tagTemplateSlides(SlideRange({changed}), info, m_takesDesign)
                                                    : S_OK;
    };
    // Layout and tags go into one step, as changeInTurn takes back a single step when it replaces
    // a change.
    const auto change = [&] { return inStep(presentation, BEAUTIFYDOCUMENT::Step::IntelligentLayout, apply); };
    // A new slide leaves the original as it is, so there is no earlier change to replace.
    const HRESULT code = m_asNewSlide ? change() : changeInTurn(*slide, change);
    if (failed(code))
        return code;

    if (m_asNewSlide)
        forgetPairs();
    else
        m_formerPairs = info.shapePairs;
    // From the new slide if one was made, otherwise from the same slide in its new layout.
    const QVariantMap newer = recordOf(changed);
    copyText(former, "sid", m_infoCollect, "oldSlideID");
    copyText(former, "slideType", m_infoCollect, "oldSlideType");
    copyText(newer, "sid", m_infoCollect, "newSlideID");
    copyText(newer, "slideType", m_infoCollect, "newSlideType");
    copyText(newer, "itemCnt", m_infoCollect, "itemCnt");
    return S_OK;
}

bool KOnlineChangeLayoutDataService::canMatchLayout(int number) const
{
    _Slide* slide = getActivePresentationSlide(number);
    if (!slide || getSelectionSlideRange().count() > 1)
        return false;
    bool isUnknown = false;
    // An empty slide can be matched. One with shapes is refused only if hasPlainShapes says yes
    // and also sets isUnknown; the order matters, since the flag is filled by that call.
    return slide->shapes().count() == 0 || !hasPlainShapes(slide, &isUnknown) || !isUnknown;
}

bool KOnlineChangeLayoutDataService::isFetchAllSameSlideTypeLayout(int number) const
{
    _Slide* slide = getActivePresentationSlide(number);
    // False only for a slide that exists and has no shapes; a missing slide counts as true.
    return !slide || slide->shapes().count() > 0;
}

QVariantList KOnlineChangeLayoutDataService::getRelativeSlideBeautifyInfo(int number)
{
    // The page now learns of the slide as it stands, and pairs it sends later name these shapes;
    // carrying over older pairs would lead them astray. The next change thus becomes a step of its
    // own.
    forgetPairs();
    QVariantList infos;
    slideMatchInfoAt(getActivePresentation(), number, infos);
    return infos;
}

QString KOnlineChangeLayoutDataService::getSlideRequestId(int number)
{
    _Presentation* presentation = getActivePresentation();
    const _Slide* slide = getSlideByIndex(presentation, number);
    if (!slide)
        return {};
    // The lookup adds an empty entry for a new slide, filled just below, so a slide keeps its id
    // on later calls. Presentation 4 and slide 256 share the key "4_256"; the presentation's part
    // keeps equal slide ids of two decks apart.
    QString& id = m_requestIds[QStringLiteral("%1_%2").arg(presentation->id()).arg(slide->id())];
    if (id.isEmpty())
        id = makeTempPptxObjectKey();
    return id;
}

int KOnlineChangeLayoutDataService::getMasterLayoutThumbnailCount() const
{
    _Presentation* presentation = getActiveView() ? getActivePresentation() : nullptr;
    // Adds up the layouts of all designs, which are numbered from 1: designs with 11 and 5 layouts
    // give 16. Without an active view the sum stays 0.
    int count = 0;
    for (int i = 1; presentation && i <= presentation->designs().count(); ++i)
        count += int(presentation->designs().item(i)->master().layouts().size());
    return count;
}

QVariantList KOnlineChangeLayoutDataService::getMasterLayoutThumbnails(int screenType, int start, int count,
                                                                       const QSize& size, bool keepsPageRatio) const
{
    const IKView* view = getActiveView();
    if (!view)
        return {};
    QSize pixels = size.isEmpty() ? thumbnailSizeForScreenType(screenType) : size;
    // Overrules a size given by the caller, too.
    if (screenType == PhoneScreen)
        pixels = KQUARXStyle::dpiScaledSize(QSizeF(117, 208)).toSize();
    return masterLayoutThumbnails(getActivePresentation(), view->page(), pixels, start, count, keepsPageRatio);
}

void KOnlineChangeLayoutDataService::downloadTextUnitTemplate()
{
    const QString path =
        QDir(getOnlineTemplateCacheDir()).filePath(QStringLiteral("online/componentlayout/text_uint_calculation.pptx"));
    const QString url = getDomainUrlWithPath(
        QStringLiteral("dlquarxmdquarx"),
        QStringLiteral("/quarx/cdnquarx/upload/official/template/2019-05-28/text_uint_calculation.pptx"));
    // A file already there is kept, so the download happens once per cache folder.
    if (QFile::exists(path) || url.isEmpty())
        return;
    // Beside any request for a layout. Whoever needs the file looks for it where it belongs; the next start tries anew.
    QDir().mkpath(QFileInfo(path).path());
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    auto* task = new KDownloadTask(this);
    task->attach(manager->createTask(templateDownload(url, path, QStringLiteral("template download"), {})), manager);
    // The task removes itself however it ends; until then the service owns it. Both connections
    // precede run, so a quick end isn't missed.
    connect(task, &KDownloadTask::onSuccess, task, &QObject::deleteLater);
    connect(task, &KDownloadTask::onError, task, &QObject::deleteLater);
    task->run();
}

QString KOnlineChangeLayoutDataService::slideBackgroundColorText()
{
    // Speaks of the slide from the latest changeOnlineLayout, not of the one selected now; empty
    // if that slide is gone.
    _Slide* slide = m_slide.slide();
    return slide ? backgroundColorOfSlide(*slide) : QString();
}
