#include "zenpando/fulltext/window/steps/kxcontroller.h"

#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/fulltext/window/steps/beautifysingleslideproc.h"
#include "zenpando/fulltext/window/steps/changepropprocs.h"
#include "zenpando/fulltext/window/steps/changethemeproc.h"
#include "zenpando/fulltext/window/steps/copypresdoc.h"
#include "zenpando/fulltext/window/steps/steps_log.h"
#include "zenpando/theme/oneclick/apply/kxapplytheme.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"

#include "host/document/presentation.h"

#include <QUuid>

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace fulltext_beautify
{

using namespace proc;

namespace
{

const QString workName = QStringLiteral("beautify the document");
const QVariantMap networkError{{"message", "network error"}};

QString errorText(int code)
{
    switch (code) {
    case ChangeThemeProc::UnknownError:
        return QStringLiteral("UnknowError");
    case ChangeThemeProc::ServerError:
        return QStringLiteral("ServerError");
    case ChangeThemeProc::NetworkError:
        return QStringLiteral("NetworkError");
    case ChangeThemeProc::Timeout:
        return QStringLiteral("Timeout");
    default:
        return QString::number(code);
    }
}

} // namespace

KxController::KxController(QObject* parent)
    : QObject(parent)
    , m_themeEvent(std::make_shared<slide_theme::ChangeThemeTimeInfoCollector>("pomra_beautifyfile_upload"))
{
}

KxController::~KxController()
{
    stop();
    // They work on the copy, which goes next.
    qDeleteAll(findChildren<QObject*>(QString(), Qt::FindDirectChildrenOnly));
    ConvertCache* cache = ConvertCache::instance();
    if (!cache)
        return;
    if (const _Presentation* working = workingPresentation())
        cache->removeDocument(working->id());
    if (m_savedCacheCapacity >= 0)
        cache->setMaxCost(m_savedCacheCapacity);
}

void KxController::setPresentation(_Presentation* presentation)
{
    m_layoutSnapshot.reset();
    m_former.reset();
    m_document = std::make_unique<KxDirtyDocument>(presentation);
    m_sessionUuid = QUuid::createUuid().toString(QUuid::WithoutBraces);
    ConvertCache* cache = ConvertCache::instance();
    if (cache && slideCount() > cache->maxCost()) {
        if (m_savedCacheCapacity < 0)
            m_savedCacheCapacity = cache->maxCost();
        cache->setMaxCost(slideCount());
    }
}

void KxController::setThemeEvent(std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> event)
{
    m_themeEvent = std::move(event);
}

// What runs is held open until a status ends it, and told after that: a listener may begin the next part.
void KxController::setStatus(Status status, const QVariantMap& data)
{
    m_status = status;
    const bool goesOn = status == RecognizeFinished || status == Thematizing || status == Beautifying ||
                        (status == StandardLayoutFinished && m_startsTheme);
    const std::unique_ptr<OpenWork> former = std::move(m_work);
    if (goesOn)
        m_work = std::make_unique<OpenWork>(workName);
    emit statusChanged(status, data);
}

void KxController::fail(const QVariantMap& data)
{
    QMetaObject::invokeMethod(
        this, [this, data] { setStatus(Failed, data); }, Qt::QueuedConnection);
}

bool KxController::canChange() const
{
    return m_isPrepared && !isRunning() && slideCount() > 0 && workingPresentation();
}

std::vector<int> KxController::allSlideIndexes() const
{
    std::vector<int> indexes;
    for (int index = 0; index < slideCount(); ++index)
        indexes.push_back(index);
    return indexes;
}

_Slide* KxController::workingSlide(int slideIndex) const
{
    return m_document ? m_document->dirtySlide(slideIndex - 1) : nullptr;
}

// --- the working copy ---

void KxController::preStandardLayout()
{
    if (isRunning())
        return;
    logStep("KxController::preStandardLayout");
    m_startsTheme = false;
    prepareCopy();
}

void KxController::prepareCopy()
{
    m_work = std::make_unique<OpenWork>(workName);
    if (m_isPrepared)
        return onCopyFinished(true);
    if (!m_document)
        return fail();
    m_copyPass = new CopyPresDoc(*m_document, slideCount(), this);
    connect(m_copyPass, &CopyPresDoc::signCopyDirtyDocFinish, this, &KxController::onCopyFinished);
    m_copyPass->copyNext();
}

void KxController::onCopyFinished(bool ok)
{
    logStep("KxController::onCopyDirtyDocFinish");
    if (m_copyPass)
        m_copyPass->deleteLater();
    m_copyPass.clear();
    m_isPrepared = ok;
    if (!ok)
        return setStatus(Failed);
    ensureChangeTheme();
    if (m_startsTheme)
        startTheme();
    else if (m_layoutSnapshot)
        QMetaObject::invokeMethod(
            this, [this] { setStatus(StandardLayoutFinished); }, Qt::QueuedConnection);
    else
        m_changeTheme->preStandardLayout();
}

HRESULT KxController::setGround(Ground ground)
{
    if (m_ground == ground || !m_layoutSnapshot)
        return S_OK;
    const bool isUsers = ground == Ground::UsersOwn;
    _Presentation* from = isUsers ? sourcePresentation() : m_layoutSnapshot->workingPresentation();
    std::vector<_Slide*> slides;
    std::vector<_Slide*> copies;
    for (const int index : allSlideIndexes()) {
        if (m_changedSlides.contains(index))
            continue;
        slides.push_back(workingSlide(index + 1));
        copies.push_back(isUsers ? m_document->sourceSlide(index) : getSlideByIndex(from, index + 1));
        if (!slides.back() || !copies.back())
            return E_FAIL;
    }
    const HRESULT code = slides.empty() ? S_OK : inStep(*workingPresentation(), Step::ChangeTheme, [&] {
        const HRESULT replaced = SlideRange(slides).replaceWith(SlideRange(copies));
        for (const int index : allSlideIndexes())
            if (succeeded(replaced) && isUsers && !m_changedSlides.contains(index))
                workingSlide(index + 1)->tags().add(TagKey::slideType, slideType(index + 1));
        return replaced;
    });
    if (succeeded(code))
        m_ground = ground;
    return code;
}

void KxController::noteAllChanged()
{
    const std::vector<int> all = allSlideIndexes();
    m_changedSlides = {all.begin(), all.end()};
    m_ground = Ground::UsersOwn;
}

// --- the theme ---

ChangeThemeProc& KxController::makeChangeTheme(std::vector<int> slideIndexes)
{
    stopAndCacheChangeTheme();
    m_changeTheme = new ChangeThemeProc(*workingPresentation(), std::move(slideIndexes),
                                        m_isThemeApplied ? nullptr : m_themeEvent, this);
    if (m_isThemeApplied || m_layoutSnapshot)
        m_changeTheme->skipStandardLayout();
    return *m_changeTheme;
}

void KxController::ensureChangeTheme()
{
    if (m_changeTheme)
        return;
    ChangeThemeProc& change = makeChangeTheme(allSlideIndexes());
    connect(&change, &ChangeThemeProc::success, this, &KxController::onChangeThemeSuccess);
    connect(&change, &ChangeThemeProc::failure, this, &KxController::onChangeThemeFailure);
    connect(&change, &ChangeThemeProc::recognizeFinished, this, &KxController::onRecognizeFinished);
    connect(&change, &ChangeThemeProc::standardLayoutFinished, this, &KxController::onStandardLayoutFinished);
    connect(&change, &ChangeThemeProc::slideFinished, this, [this](int slideIndex, int state) {
        emit progressChanged(slideIndex, Thematizing, state == 1 ? NoError : SlideFailed);
    });
    collectDocumentFileSize(*sourcePresentation(), m_themeEvent->durations());
}

void KxController::onRecognizeFinished()
{
    logStep("KxController::onRecognizeFinished");
    m_recognizeResults = m_changeTheme->recognizeResult();
    refreshSlideTypes();
    setStatus(RecognizeFinished);
}

void KxController::onStandardLayoutFinished()
{
    logStep("KxController::onStandardLayoutFinished");
    m_layoutSnapshot = std::make_unique<KxDirtyDocument>(workingPresentation());
    for (const int index : allSlideIndexes())
        m_layoutSnapshot->dirtySlide(index);
    m_ground = Ground::StandardLayouts;
    setStatus(StandardLayoutFinished);
}

void KxController::startFulltextbeautify(const QVariantList& themes, const slide_theme::ThemeTemplateFetchData& theme)
{
    logStep("KxController::startFulltextbeautify");
    if (isRunning() && (m_startsTheme || m_beautifyPass))
        return;
    m_startsTheme = true;
    m_themeParams = toTemplateInfoMap(theme);
    m_themeEvent->setValue("is_change_theme", 1);
    const bool isPreparing = isRunning();
    setStatus(Thematizing, {{"themes", themes}});
    if (isPreparing && m_isPrepared)
        startTheme();
    else if (!isPreparing)
        prepareCopy();
}

void KxController::startTheme()
{
    ensureChangeTheme();
    if (succeeded(setGround(Ground::StandardLayouts)) && succeeded(m_changeTheme->start(m_themeParams)))
        logStep("KxController::startChangeTheme");
    else
        fail();
}

void KxController::onChangeThemeSuccess()
{
    m_startsTheme = false;
    onChangeThemeDesign();
    stopAndCacheChangeTheme(); // another run needs another one
    logStep("KxController::endChangeTheme : success");
    setStatus(ThemeFinished);
}

void KxController::onChangeThemeFailure()
{
    m_startsTheme = false;
    const int code = m_changeTheme ? m_changeTheme->errorCode() : ChangeThemeProc::NoApplier;
    logStepError(QStringLiteral("KxController::endChangeTheme : fail(error : %1)").arg(errorText(code)));
    stopAndCacheChangeTheme();
    setStatus(Failed, code == ChangeThemeProc::NetworkError ? networkError : QVariantMap());
}

// The design stays while single slides leave it; that of an earlier theme goes when nothing uses it any more.
void KxController::onChangeThemeDesign()
{
    m_isThemeApplied = true;
    noteAllChanged();
    giveBackLayoutPictures();
    Design* former = keptDesign();
    m_keptDesign = mostUsedDesign();
    if (m_keptDesign)
        m_keptDesign->setPreserved(true);
    if (!former || former == m_keptDesign)
        return;
    former->setPreserved(false);
    if (!former->isFree() && !former->master().isUsed())
        former->remove();
}

// A slide without anything of its own shows what its layout has. With the layout that would be gone.
void KxController::giveBackLayoutPictures()
{
    for (const int index : allSlideIndexes()) {
        _Slide* slide = m_document->sourceSlide(index);
        if (slide && showsOnlyItsLayout(*slide))
            giveBackSlide(index);
    }
}

bool KxController::giveBackSlide(int index)
{
    const bool ok = succeeded(inStep(*workingPresentation(), Step::ChangeTheme, [&] {
        return insertSlideCopy(workingPresentation(), index, usersSlides(), index);
    }));
    if (ok && m_former) // the document has another one by now
        m_changedSlides.insert(index);
    else if (ok)
        m_changedSlides.erase(index);
    return ok;
}

Design* KxController::keptDesign() const
{
    return m_keptDesign && !m_keptDesign->isFree() ? m_keptDesign : nullptr;
}

Design* KxController::mostUsedDesign() const
{
    const _Presentation* working = workingPresentation();
    if (!working)
        return nullptr;
    std::map<Design*, int> uses;
    for (const _Slide* slide : workingPresentation()->slides().all())
        ++uses[slide->design()];
    Design* most = nullptr;
    for (const _Master* master : workingPresentation()->designs().masters()) // the first of equals
        if (Design* design = master->design(); !most || uses[design] > uses[most])
            most = design;
    return most;
}

void KxController::applyTheme(const QVariantMap& params, const Answer& answer)
{
    if (!canChange() || failed(setGround(Ground::StandardLayouts)))
        return answer(false);
    ChangeThemeProc& change = makeChangeTheme(allSlideIndexes());
    connect(&change, &ChangeThemeProc::success, this, [this, params] { // else the slides keep what they have
        m_fontParams.clear();
        m_colorParams.clear();
        m_themeParams = params;
        onChangeThemeDesign();
    });
    connect(&change, &ChangeThemeProc::finished, this, [this, answer](bool ok) {
        stopAndCacheChangeTheme(); // the next run needs one that tells it more
        answer(ok);
    });
    change.start(params);
}

void KxController::stopAndCacheChangeTheme()
{
    if (!m_changeTheme)
        return;
    if (m_changeTheme->templateId() != 0)
        m_cachedThemeDatas = m_changeTheme->datas();
    m_changeTheme->disconnect(this);
    m_changeTheme->halt();
    m_changeTheme->deleteLater();
    m_changeTheme.clear();
    logStep("KxController::stopAndCacheChangeTheme");
}

// --- the slides ---

void KxController::startBeautifySlides()
{
    if (isRunning() || m_beautifyPass)
        return;
    if (!m_document || !m_isPrepared || failed(setGround(Ground::UsersOwn)))
        return fail();
    m_themeEvent->setValue("is_beautify", 1);
    m_beautifyPass = new BeautifySingleSlideProc(this);
    m_beautifyPass->init(m_recognizeResults, themeTemplateId());
    connect(m_beautifyPass, &BeautifySingleSlideProc::finished, this, &KxController::beautifyfinished);
    connect(m_beautifyPass, &BeautifySingleSlideProc::slideFinished, this, [this](int slideIndex, int failed) {
        if (!failed && !m_beautifyPass->chosenRecommendation(slideIndex).isEmpty())
            m_changedSlides.insert(slideIndex - 1);
        emit progressChanged(slideIndex, Beautifying, failed ? SlideFailed : NoError);
    });
    connect(m_beautifyPass, &BeautifySingleSlideProc::success, this, [this](const QList<int>& failPages) {
        QVariantList pages;
        for (const int page : failPages)
            pages.append(page);
        m_themeEvent->setValue("is_complete", 1);
        stopAndCacheBeautifySingleSlide();
        setStatus(Finished, {{"beautifyFailPages", pages}});
    });
    connect(m_beautifyPass, &BeautifySingleSlideProc::failure, this, [this] {
        m_themeEvent->setValue("is_complete", 1);
        const bool isOffline = m_beautifyPass->errorCode() == BeautifySingleSlideProc::NetworkError;
        stopAndCacheBeautifySingleSlide();
        setStatus(Failed, isOffline ? networkError : QVariantMap());
    });
    setStatus(Beautifying);
    if (m_beautifyPass) // a listener may have stopped it
        m_beautifyPass->start(*m_document);
}

void KxController::stopAndCacheBeautifySingleSlide()
{
    if (!m_beautifyPass)
        return;
    for (int slideIndex = 1; slideIndex <= slideCount(); ++slideIndex)
        m_chosenRecommendations.insert(slideIndex, m_beautifyPass->chosenRecommendation(slideIndex));
    m_beautifyPass->disconnect(this);
    m_beautifyPass->halt();
    m_beautifyPass->deleteLater();
    m_beautifyPass.clear();
    logStep("KxController::stopAndCacheBeautifySingleSlide");
}

void KxController::applySingleSlideTheme(int slideIndex, bool followTheme, const Answer& answer)
{
    if (!canChange() || slideIndex < 1 || slideIndex > slideCount() || failed(setGround(Ground::UsersOwn)))
        return answer(false);
    logStep(QStringLiteral("singleSlideThemeStart(slideIndex: %1, followTheme: %2.)")
                .arg(slideIndex)
                .arg(followTheme ? "true" : "false"));
    delete m_slideService;
    m_chosenRecommendations.insert(slideIndex, {});

    const int index = slideIndex - 1;
    if (!followTheme || !m_isThemeApplied) // the only theme that it has had is the user's
        return answer(giveBackSlide(index));
    if (!m_layoutSnapshot)
        return answer(false);

    _Presentation& working = *workingPresentation();
    _Presentation* snapshot = m_layoutSnapshot->workingPresentation();
    const auto end = [this, index, answer](bool ok) {
        if (ok)
            m_changedSlides.insert(index);
        answer(ok);
    };
    const bool isText = slideType(slideIndex) == QLatin1String("text");
    if (isText && keptDesign())
        return end(succeeded(SingleSlideThemeProc::apply(working, *snapshot, *keptDesign(), index)));
    if (isText)
        return end(giveBackSlide(index) && applyMostUsedDesign(slideIndex));
    if (failed(inStep(working, Step::ChangeTheme, [&] { return insertSlideCopy(&working, index, snapshot, index); })))
        return answer(false);
    ChangeThemeProc& change = makeChangeTheme({index});
    connect(&change, &ChangeThemeProc::finished, this, [this, slideIndex, end](bool ok) {
        stopAndCacheChangeTheme();
        if (ok)
            onSingleSlideThemeFinished(slideIndex);
        else
            workingPresentation()->transactionTool().undo(); // the slide has its design again
        end(ok);
    });
    change.start(m_themeParams);
}

void KxController::onSingleSlideThemeFinished(int slideIndex)
{
    _Slide* slide = workingSlide(slideIndex);
    if (!slide)
        return;
    if (!keptDesign())
        applyMostUsedDesign(slideIndex);
    else if (slide->design() != keptDesign())
        inStep(*workingPresentation(), Step::ChangeTheme, [&] { return slide->setDesign(*keptDesign()); });
}

bool KxController::applyMostUsedDesign(int slideIndex)
{
    _Slide* slide = workingSlide(slideIndex);
    Design* design = mostUsedDesign();
    return slide && design &&
           succeeded(inStep(*workingPresentation(), Step::ChangeTheme, [&] { return slide->setDesign(*design); }));
}

void KxController::beautifySlide(const QVariantMap& params, const Answer& answer)
{
    const int slideIndex = params.value("index").toInt();
    logStep(QStringLiteral("KxController::beautifySlideStart(slideIndex : %1)").arg(slideIndex));
    if (!canChange() || slideIndex < 1 || slideIndex > slideCount() || failed(setGround(Ground::UsersOwn)))
        return answer(false);
    delete m_slideService;
    m_slideService =
        new KxFullDocBeautifySingleService(*m_document, {slideIndex, {}, nullptr, themeTemplateId()}, this);
    const auto end = [this, slideIndex, params, answer](StatusCode status) {
        const bool ok = status == StatusCode::Success;
        m_chosenRecommendations.insert(slideIndex, QJsonObject::fromVariantMap(params));
        if (ok)
            m_changedSlides.insert(slideIndex - 1);
        logStep(QStringLiteral("KxController::BeautifySlideEnd(slideIndex : %1 : %2)")
                    .arg(slideIndex)
                    .arg(ok ? "success" : "fail"));
        m_slideService->disconnect(this);
        m_slideService->deleteLater();
        m_slideService.clear();
        answer(ok);
    };
    connect(m_slideService, &KxPandoBeautifySingleSlideService::applyFinish, this, end);
    m_slideService->startBeautify();
    m_slideService->applyFile(params.value("url").toString(), {}, false);
}

// --- colours and fonts ---

void KxController::applyThemeFont(const QVariantMap& params, const Answer& answer)
{
    if (!canChange() || failed(setGround(Ground::UsersOwn)))
        return answer(false);
    delete m_changeFont;
    m_changeFont = new ChangeFontProc(*workingPresentation(), keptDesign(), this);
    connect(m_changeFont, &ChangeFontProc::finished, this, [this, params, answer](bool ok) {
        if (ok) {
            m_fontParams = params;
            noteAllChanged();
        }
        answer(ok);
    });
    m_changeFont->start(params);
}

bool KxController::applyThemeColor(const QVariantMap& params)
{
    if (!canChange() || failed(setGround(Ground::UsersOwn)) ||
        failed(ChangeColorsProc::start(*workingPresentation(), keptDesign(), params)))
        return false;
    m_colorParams = params;
    noteAllChanged();
    return true;
}

// --- the end ---

void KxController::stop()
{
    m_startsTheme = false;
    delete m_copyPass;
    stopAndCacheChangeTheme();
    if (m_changeFont) {
        delete m_changeFont;
        logStep("KxController::stopAndCacheChangeFont");
    }
    stopAndCacheBeautifySingleSlide();
    delete m_slideService;
    setStatus(Stopped);
}

} // namespace fulltext_beautify
