/*
 * Takes a presentation through beautifying on a working copy and reports the progress as statuses.
 * The copy is filled, its slides are recognised and moved onto standard layouts, the theme is
 * applied, and a separate call then beautifies the slides. Changes of theme, single slides,
 * colours or fonts need a filled copy with nothing running, and reply through an Answer or a bool.
 * The workers are child objects that report by signals; they are dropped before the final status
 * or answer is given, so that a listener can start the next part. What must outlast them is copied
 * into members first.
 */
#include "zenpando/fulltext/window/steps/kxcontroller.h"

#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/fulltext/window/steps/beautifysingleslideproc.h"
#include "zenpando/fulltext/window/steps/changepropprocs.h"
#include "zenpando/fulltext/window/steps/changethemeproc.h"
#include "zenpando/fulltext/window/steps/copypresdoc.h"
#include "zenpando/fulltext/window/steps/steps_log.h"
#include "zenpando/theme/oneclick/apply/kxapplytheme.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"

#include "host/document/presentation.h"

#include <QUuid>

using namespace BEAUTIFYDOCUMENT;

namespace fulltext_beautify
{

using namespace proc;

namespace
{

const QString workName = QStringLiteral("beautify the document");
const QVariantMap networkError{{"message", "network error"}};

// Only for the log. A code without a name here comes out as its number, NoApplier as -99.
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

// Children are deleted here because ~QObject would do it only after the members, m_deck among
// them, are gone. Direct children suffice, as each takes its own along; a deep search would delete
// those twice. Objects that stop() has only marked with deleteLater() are included.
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
    m_deck = std::make_unique<WorkingDeck>(presentation);
    m_sessionUuid = QUuid::createUuid().toString(QUuid::WithoutBraces);
    ConvertCache* cache = ConvertCache::instance();
    // The cache limit is raised to the number of slides if it is lower. With a limit of 20 and 50
    // slides, 20 is remembered and 50 set; a later presentation with 80 raises it again but keeps
    // the 20, which the destructor restores. A negative saved value means that nothing was
    // changed.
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
    // StandardLayoutFinished ends the work only when no theme is wanted. With m_startsTheme set,
    // the theme belongs to the same run.
    const bool goesOn = status == RecognizeFinished || status == Thematizing || status == Beautifying ||
                        (status == StandardLayoutFinished && m_startsTheme);
    // Moved into a local, so the next work opens before the former one closes, and a listener that
    // starts something during the signal can set m_work without touching it.
    const std::unique_ptr<OpenWork> former = std::move(m_work);
    if (goesOn)
        m_work = std::make_unique<OpenWork>(workName);
    emit statusChanged(status, data);
}

void KxController::fail(const QVariantMap& data)
{
    // Queued, so that a caller such as prepareCopy() has returned before listeners hear of the
    // failure.
    QMetaObject::invokeMethod(
        this, [this, data] { setStatus(Failed, data); }, Qt::QueuedConnection);
}

bool KxController::canChange() const
{
    return m_isPrepared && !isRunning() && slideCount() > 0 && workingPresentation();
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
    if (!m_deck)
        return fail();
    m_copyPass = new CopyPresDoc(m_deck->document(), slideCount(), this);
    connect(m_copyPass, &CopyPresDoc::signCopyDirtyDocFinish, this, &KxController::onCopyFinished);
    m_copyPass->copyNext();
}

void KxController::onCopyFinished(bool ok)
{
    logStep("KxController::onCopyDirtyDocFinish");
    // The pass is still emitting the signal that leads here, hence deleteLater(). On the direct
    // call from prepareCopy() there is no pass.
    if (m_copyPass)
        m_copyPass->deleteLater();
    m_copyPass.clear();
    m_isPrepared = ok;
    if (!ok)
        return setStatus(Failed);
    ensureChangeTheme();
    // Read only now, so a theme asked for while the copy was being filled is picked up here.
    // Without one, standard layouts that are already kept are just reported, and otherwise they
    // are made.
    if (m_startsTheme)
        startTheme();
    else if (m_deck->standardLayouts())
        QMetaObject::invokeMethod(
            this, [this] { setStatus(StandardLayoutFinished); }, Qt::QueuedConnection);
    else
        m_changeTheme->preStandardLayout();
}

// --- the theme ---

ChangeThemeProc& KxController::makeChangeTheme(std::vector<int> slideIndexes)
{
    // The former worker is halted first, so that two theme runs do not change the copy at once.
    // The collector goes along only until a theme has been applied.
    stopAndCacheChangeTheme();
    m_changeTheme = new ChangeThemeProc(*workingPresentation(), std::move(slideIndexes),
                                        m_isThemeApplied ? nullptr : m_themeEvent, this);
    if (m_isThemeApplied || m_deck->standardLayouts())
        m_changeTheme->skipStandardLayout();
    return *m_changeTheme;
}

void KxController::ensureChangeTheme()
{
    if (m_changeTheme)
        return;
    // finished() stays unconnected: success() and failure() cover the run, and the case without
    // either, a missing theme number, is left to startTheme().
    ChangeThemeProc& change = makeChangeTheme(m_deck->allSlides());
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
    // Copied out, as the object that holds them is dropped after the theme, while
    // startBeautifySlides() still needs them.
    m_recognizeResults = m_changeTheme->recognizeResult();
    m_deck->readSlideTypes();
    setStatus(RecognizeFinished);
}

void KxController::onStandardLayoutFinished()
{
    logStep("KxController::onStandardLayoutFinished");
    // Kept before listeners are told and before a waiting theme starts. applySingleSlideTheme()
    // later takes slides from this snapshot.
    m_deck->keepStandardLayouts();
    setStatus(StandardLayoutFinished);
}

void KxController::startFulltextbeautify(const QVariantList& themes, const slide_theme::ThemeTemplateFetchData& theme)
{
    logStep("KxController::startFulltextbeautify");
    // A run that only prepares layouts may be joined; one that already starts a theme or
    // beautifies slides may not.
    if (isRunning() && (m_startsTheme || m_beautifyPass))
        return;
    m_startsTheme = true;
    m_themeParams = toTemplateInfoMap(theme);
    m_themeEvent->setValue("is_change_theme", 1);
    // Asked before setStatus() opens work for the theme. If nothing was running, the copy is
    // prepared from here. If the copy is full, the theme starts, or waits inside ChangeThemeProc
    // while the layouts move. If the copy is still being filled, nothing is called and
    // onCopyFinished() starts the theme.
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
    // The ground comes first, as the theme has to land on the standard layouts. start() returns an
    // error only without a theme number, and then sends just finished(), which is not connected
    // for this run, so fail() does the telling.
    if (succeeded(m_deck->setGround(WorkingDeck::Ground::StandardLayouts)) &&
        succeeded(m_changeTheme->start(m_themeParams)))
        logStep("KxController::startChangeTheme");
    else
        fail();
}

void KxController::onChangeThemeSuccess()
{
    m_startsTheme = false;
    m_isThemeApplied = true;
    for (const int index : m_deck->keepDesignOfTheme())
        emit progressChanged(index + 1, Thematizing, NoError); // it looks otherwise than when it had the theme
    stopAndCacheChangeTheme();                                 // another run needs another one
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

void KxController::applyTheme(const QVariantMap& params, const Answer& answer)
{
    if (!canChange() || failed(m_deck->setGround(WorkingDeck::Ground::StandardLayouts)))
        return answer(false);
    ChangeThemeProc& change = makeChangeTheme(m_deck->allSlides());
    // success() comes before finished(), so these are up to date when answer() runs. Fonts and
    // colours chosen for the former theme are forgotten.
    connect(&change, &ChangeThemeProc::success, this, [this, params] { // else the slides keep what they have
        m_fontParams.clear();
        m_colorParams.clear();
        m_themeParams = params;
        m_isThemeApplied = true;
        m_deck->keepDesignOfTheme();
    });
    connect(&change, &ChangeThemeProc::finished, this, [this, answer](bool ok) {
        stopAndCacheChangeTheme(); // the next run needs one that tells it more
        answer(ok);
    });
    // The result can be ignored: finished() also comes when the theme number is missing, so
    // answer() is called either way.
    change.start(params);
}

void KxController::stopAndCacheChangeTheme()
{
    if (!m_changeTheme)
        return;
    // A failed theme has emptied its data, so the last one with a number stays cached.
    if (m_changeTheme->templateId() != 0)
        m_cachedThemeDatas = m_changeTheme->datas();
    // Cut off before the halt, so that nothing it emits arrives here. Callers may be inside one of
    // its signals, hence deleteLater().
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
    if (!m_deck || !m_isPrepared || failed(m_deck->setGround(WorkingDeck::Ground::UsersOwn)))
        return fail();
    m_themeEvent->setValue("is_beautify", 1);
    m_beautifyPass = new BeautifySingleSlideProc(this);
    m_beautifyPass->init(m_recognizeResults, themeTemplateId());
    connect(m_beautifyPass, &BeautifySingleSlideProc::finished, this, &KxController::beautifyfinished);
    connect(m_beautifyPass, &BeautifySingleSlideProc::slideFinished, this, [this](int slideIndex, int failed) {
        // The pass counts slides from 1, the deck from 0. A slide that ended well but has no
        // recommendation had nothing done to it, so it is not noted as changed.
        if (!failed && !m_beautifyPass->chosenRecommendation(slideIndex).isEmpty())
            m_deck->noteChanged(slideIndex - 1);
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
        // Read before the pass is dropped, which clears the pointer.
        const bool isOffline = m_beautifyPass->errorCode() == BeautifySingleSlideProc::NetworkError;
        stopAndCacheBeautifySingleSlide();
        setStatus(Failed, isOffline ? networkError : QVariantMap());
    });
    // Told before start(), so that no slide's progress runs ahead of the Beautifying status.
    setStatus(Beautifying);
    if (m_beautifyPass) // a listener may have stopped it
        m_beautifyPass->start(m_deck->document());
}

void KxController::stopAndCacheBeautifySingleSlide()
{
    if (!m_beautifyPass)
        return;
    // Collected while the pass still exists. Each slide is written, so one without a
    // recommendation in this pass gets an empty object in place of an earlier choice.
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
    if (!canChange() || slideIndex < 1 || slideIndex > slideCount() ||
        failed(m_deck->setGround(WorkingDeck::Ground::UsersOwn)))
        return answer(false);
    logStep(QStringLiteral("singleSlideThemeStart(slideIndex: %1, followTheme: %2.)")
                .arg(slideIndex)
                .arg(followTheme ? "true" : "false"));
    delete m_slideService;
    m_chosenRecommendations.insert(slideIndex, {});

    const int index = slideIndex - 1;
    if (!followTheme || !m_isThemeApplied) // the only theme that it has had is the user's
        return answer(m_deck->giveBack(index));
    _Presentation* snapshot = m_deck->standardLayouts();
    if (!snapshot)
        return answer(false);

    _Presentation& working = *workingPresentation();
    const auto end = [this, index, answer](bool ok) {
        if (ok)
            m_deck->noteChanged(index);
        answer(ok);
    };
    // A text slide takes the kept design directly, starting from its standard layout. Without a
    // kept design it is given back and then gets the one used most. Other slides go through a
    // theme run of their own.
    const bool isText = slideType(slideIndex) == QLatin1String("text");
    if (isText && m_deck->keptDesign())
        return end(succeeded(SingleSlideThemeProc::apply(working, *snapshot, *m_deck->keptDesign(), index)));
    if (isText)
        return end(m_deck->giveBack(index) && m_deck->applyMostUsedDesign(index));
    // A step of its own, so that one undo() can take it back if the theme fails.
    if (failed(inStep(working, Step::ChangeTheme, [&] { return insertSlideCopy(&working, index, snapshot, index); })))
        return answer(false);
    ChangeThemeProc& change = makeChangeTheme({index});
    connect(&change, &ChangeThemeProc::finished, this, [this, slideIndex, end](bool ok) {
        // Halting comes before undo(): what the theme run left open has to be gone for undo() to
        // reach the copy step.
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
    _Slide* slide = m_deck->slide(slideIndex - 1);
    if (!slide)
        return;
    // Brings the slide onto the design that the deck keeps, or onto the most used one if none is
    // kept. No step is opened when the slide has the kept design already.
    if (!m_deck->keptDesign())
        m_deck->applyMostUsedDesign(slideIndex - 1);
    else if (slide->design() != m_deck->keptDesign())
        inStep(*workingPresentation(), Step::ChangeTheme, [&] { return slide->setDesign(*m_deck->keptDesign()); });
}

void KxController::beautifySlide(const QVariantMap& params, const Answer& answer)
{
    const int slideIndex = params.value("index").toInt();
    logStep(QStringLiteral("KxController::beautifySlideStart(slideIndex : %1)").arg(slideIndex));
    if (!canChange() || slideIndex < 1 || slideIndex > slideCount() ||
        failed(m_deck->setGround(WorkingDeck::Ground::UsersOwn)))
        return answer(false);
    delete m_slideService;
    m_slideService =
        new KxFullDocBeautifySingleService(m_deck->document(), {slideIndex, {}, nullptr, themeTemplateId()}, this);
    // The parameters are recorded as the slide's choice whether or not they could be applied; only
    // a success marks the slide as changed.
    const auto end = [this, slideIndex, params, answer](StatusCode status) {
        const bool ok = status == StatusCode::Success;
        m_chosenRecommendations.insert(slideIndex, QJsonObject::fromVariantMap(params));
        if (ok)
            m_deck->noteChanged(slideIndex - 1);
        logStep(QStringLiteral("KxController::BeautifySlideEnd(slideIndex : %1 : %2)")
                    .arg(slideIndex)
                    .arg(ok ? "success" : "fail"));
        // The service is let go before answer(), so a caller that starts another slide from there
        // finds the pointer clear. It is still emitting, hence deleteLater().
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
    if (!canChange() || failed(m_deck->setGround(WorkingDeck::Ground::UsersOwn)))
        return answer(false);
    // Deleting the former object also ends a font change still under way; the newest one counts.
    delete m_changeFont;
    m_changeFont = new ChangeFontProc(*workingPresentation(), m_deck->keptDesign(), this);
    connect(m_changeFont, &ChangeFontProc::finished, this, [this, params, answer](bool ok) {
        if (ok) {
            m_fontParams = params;
            m_deck->noteAllChanged();
        }
        answer(ok);
    });
    m_changeFont->start(params);
}

bool KxController::applyThemeColor(const QVariantMap& params)
{
    // Runs to its end within this call, unlike the fonts. The colours are tried only once the
    // ground is set, and the parameters are kept only after a success.
    if (!canChange() || failed(m_deck->setGround(WorkingDeck::Ground::UsersOwn)) ||
        failed(ChangeColorsProc::start(*workingPresentation(), m_deck->keptDesign(), params)))
        return false;
    m_colorParams = params;
    m_deck->noteAllChanged();
    return true;
}

// --- the end ---

void KxController::stop()
{
    m_startsTheme = false;
    // Deleting the pass also drops its queued turns, so no further slides are copied.
    delete m_copyPass;
    stopAndCacheChangeTheme();
    if (m_changeFont) {
        delete m_changeFont;
        logStep("KxController::stopAndCacheChangeFont");
    }
    stopAndCacheBeautifySingleSlide();
    delete m_slideService;
    // Comes last, when the workers have been let go: it closes the open work, and a listener may
    // start something new.
    setStatus(Stopped);
}

} // namespace fulltext_beautify
