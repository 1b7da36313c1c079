/*
 * Drives one theme applier for a list of slides, in two stages. preStandardLayout() opens a
 * transaction and asks for standard layouts; once they are there, the transaction is closed as a
 * success. start() runs the theme itself, or parks it in m_waiting while that transaction is open.
 * The applier's success and downloadFailure only leave notes, which its applyThemeFinished turns
 * into success() or failure(), then finished(). SingleSlideThemeProc handles one slide directly,
 * without an applier.
 */
#include "zenpando/fulltext/window/steps/changethemeproc.h"

#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/fulltext/window/steps/steps_log.h"
#include "zenpando/theme/oneclick/apply/kxapplytheme.h"
#include "zenpando/theme/template/slide/template_slide.h"
#include "zenpando/theme/template/themetemplateoptions.h"

#include "host/document/presentation.h"

#include <QDateTime>

using namespace BEAUTIFYDOCUMENT;
using theme::KxApplyTheme;

namespace fulltext_beautify::proc
{

namespace
{

constexpr int WholeDocumentSource = 1;
constexpr int ByPicture = 2;

} // namespace

ChangeThemeProc::ChangeThemeProc(_Presentation& presentation, std::vector<int> slideIndexes,
                                 std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> themeEvent, QObject* parent)
    : QObject(parent)
    , m_presentation(presentation)
    , m_slideIndexes(std::move(slideIndexes))
    , m_themeEvent(std::move(themeEvent))
{
}

ChangeThemeProc::~ChangeThemeProc()
{
    halt();
}

// The applier's step stands inside the other one.
void ChangeThemeProc::halt()
{
    // The applier is cut off first, so that whatever stopping it emits finds no listener here. A
    // layout step that is still open then goes without setSuccess().
    if (m_applier) {
        m_applier->disconnect(this);
        m_applier->onStopDownload();
    }
    m_layoutStep.reset();
}

KxApplyTheme& ChangeThemeProc::ensureApplyTheme()
{
    if (m_applier)
        return *m_applier;
    m_applier = new KxApplyTheme(&m_presentation, m_slideIndexes,
                                 {.entryKind = KxApplyTheme::oneClickEntry,
                                  .isProfessional = false,
                                  .recognizeModel = ByPicture,
                                  .timeCollector = m_themeEvent});
    m_applier->setParent(this);
    m_applier->setAppSource(WholeDocumentSource);
    m_applier->setCollectResult(false);
    connect(m_applier, &KxApplyTheme::success, this, [this] { m_hasSucceeded = true; });
    connect(m_applier, &KxApplyTheme::downloadFailure, this, [this] { m_failure = "downloadFailure"; });
    connect(m_applier, &KxApplyTheme::applyThemeFinished, this, &ChangeThemeProc::onApplyThemeFinished);
    connect(m_applier, &KxApplyTheme::slideFinished, this,
            [this](int index, int state) { emit slideFinished(index + 1, state); });
    // Copied before the signal, because KxController reads recognizeResult() as soon as it hears
    // it.
    connect(m_applier, &KxApplyTheme::recognizeFinished, this, [this] {
        m_recognizeResult = m_applier->recognizeResult();
        emit recognizeFinished();
    });
    connect(m_applier, &KxApplyTheme::standardLayoutFinished, this, &ChangeThemeProc::onStandardLayoutFinished);
    return *m_applier;
}

void ChangeThemeProc::preStandardLayout()
{
    logStep("ChangeThemeProc::preStandardLayout");
    if (m_layoutStep)
        return;
    // Opened before the request, so that what the request changes falls inside it. While it is
    // held, start() only parks its theme and a second preStandardLayout() does nothing.
    m_layoutStep =
        std::make_unique<KUndoTransactionGuard>(m_presentation.transactionTool(), stepName(Step::ChangeTheme));
    ensureApplyTheme().requestStandardLayout();
}

void ChangeThemeProc::onStandardLayoutFinished()
{
    if (m_layoutStep) {
        m_layoutStep->setSuccess();
        m_layoutStep->finish();
        m_layoutStep.reset();
    }
    // Told before a parked theme starts: KxController keeps the standard layouts during this
    // signal, and a theme begun earlier could already show in them. exchange() empties m_waiting,
    // so the parked theme starts once.
    emit standardLayoutFinished();
    if (m_waiting && failed(startChangeTheme(*std::exchange(m_waiting, {}))))
        endChangeTheme(QStringLiteral("applyThemeFailure"));
}

HRESULT ChangeThemeProc::start(const QVariantMap& theme)
{
    m_datas = theme.value("datas").toMap();
    // Here finished(false) comes alone, without failure(), beside the E_FAIL. If the applier
    // refuses further down, start() still returns S_OK, and failure() and finished() tell it
    // later.
    if (templateId() == 0) {
        logStepError("ChangeThemeProc() fail: pres is null or (m_templateId == 0)");
        QMetaObject::invokeMethod(
            this, [this] { emit finished(false); }, Qt::QueuedConnection);
        return E_FAIL;
    }
    if (m_layoutStep)
        m_waiting = theme;
    else if (failed(startChangeTheme(theme)))
        endChangeTheme(QStringLiteral("applyThemeFailure"));
    return S_OK;
}

HRESULT ChangeThemeProc::startChangeTheme(const QVariantMap& theme)
{
    logStep(QStringLiteral("ChangeThemeProc::startChangeTheme(templateId: %1)").arg(templateId()));
    const QVariantMap fonts = theme.value("fonts").toMap();
    const QVariantMap look{{"color", theme.value("color")}, {"fonts", fonts}};
    const HRESULT code =
        ensureApplyTheme().apply(theme, look, QDateTime::currentMSecsSinceEpoch(), nullptr, m_skipsStandardLayout);
    if (succeeded(code))
        m_applier->downloadFonts(fonts.value("lists").toList());
    return code;
}

int ChangeThemeProc::errorCode() const
{
    return m_applier ? m_applier->recognizeCode() : NoApplier;
}

void ChangeThemeProc::onApplyThemeFinished()
{
    // Still held only if the applier ends before the layouts are finished.
    m_layoutStep.reset();
    if (!m_hasSucceeded)
        return endChangeTheme(m_failure);
    logStep("ChangeThemeProc::onSuccess");
    // A listener of success() may delete this object; the pointer shows that before finished() is
    // emitted.
    const QPointer self(this);
    emit success();
    if (self)
        emit finished(true);
}

// In a later turn: the start has returned by then.
void ChangeThemeProc::endChangeTheme(const QString& reason)
{
    logStepError("ChangeThemeProc::endChangeTheme : " + reason);
    // Emptied data make templateId() 0, which keeps KxController from caching a theme that failed.
    const auto tell = [this] {
        m_datas.clear(); // no slide has this theme
        const QPointer self(this);
        emit failure();
        if (self)
            emit finished(false);
    };
    QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
}

// Both changes share one step. Slide items count from 1, so slideIndex 3 copies index 3 of the
// snapshot and then themes item 4.
HRESULT SingleSlideThemeProc::apply(_Presentation& working, _Presentation& snapshot, Design& design, int slideIndex)
{
    return inStep(working, Step::ChangeTheme, [&] {
        const HRESULT code = insertSlideCopy(&working, slideIndex, &snapshot, slideIndex);
        if (failed(code))
            return code;
        ThemeTemplateOptions options;
        loadThemeTemplateOptions(options);
        theme_template::TemplateApplyContext context;
        return theme_template::applyTemplateSlide(context, *working.slides().item(slideIndex + 1), design, {&options});
    });
}

} // namespace fulltext_beautify::proc
