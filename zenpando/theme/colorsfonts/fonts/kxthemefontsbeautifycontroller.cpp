#include "zenpando/theme/colorsfonts/fonts/kxthemefontsbeautifycontroller.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/drawing/theme.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/progress/kxbeautifytoastwidget.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/theme_info.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/theme/colorsfonts/fonts/fontpreviewevents.h"
#include "zenpando/theme/colorsfonts/fonts/kxunitedfontprogressdialog.h"
#include "zenpando/theme/colorsfonts/kfontassistant.h"

using namespace BEAUTIFYDOCUMENT;
using Command = KxFullTextBeautifyCommand;

namespace
{

constexpr int SlideFrame = 1;

KFontAssistant* fontAssistant()
{
    return ZenPandoManager::instance()->getFontAssistant();
}

} // namespace

KxThemeFontsBeautifyController::KxThemeFontsBeautifyController(QObject* parent)
    : SchemeController(parent)
{
    using Controller = KxThemeFontsBeautifyController;
    if (const KFontAssistant* assistant = fontAssistant()) { // it serves others as well
        connect(assistant, &KFontAssistant::fontDownloadProgress, this, [this](int group, int percent) {
            if (m_awaitsFonts && group == groupId())
                emit fontsProgress(group, percent);
        });
        connect(assistant, &KFontAssistant::groupFontDownloadSuccess, this,
                [this](int group) { onFontsEnded(group, true); });
        connect(assistant, &KFontAssistant::groupFontDownloadError, this,
                [this](int group) { onFontsEnded(group, false); });
    }
    connect(this, &SchemeController::previewFinished, this, &Controller::onPreviewFinished);
    connect(this, &KxFullBeautifyController::interrupted, this, [this] {
        if (m_toast)
            emit previewStopped();
    });
    connect(this, &SchemeController::slidesProcessed, this, [this](int done, int total) {
        if (m_progress) // in halves of pages; the recognition of the others is mostly over by now
            m_progress->updateProgress(int(2 * (done > 1 ? 0.4 * done + 0.6 * total : done)));
    });
    connect(this, &SchemeController::writingBack, this, [this] {
        if (m_progress)
            m_progress->applying();
    });
    const auto endProgress = [this] {
        if (m_progress)
            m_progress->finish();
    };
    connect(this, &SchemeController::applySucceeded, this, endProgress);
    connect(this, &SchemeController::applyCancelled, this, endProgress);
    connect(this, &SchemeController::applyFailed, this, endProgress);
    connect(this, &SchemeController::applyFailed, this, &Controller::onApplyFailed);
}

KxThemeFontsBeautifyController::~KxThemeFontsBeautifyController()
{
    if (m_progress)
        m_progress->finish();
    if (m_toast)
        m_toast->close();
}

int KxThemeFontsBeautifyController::groupId() const
{
    return m_parameters.value("font").toMap().value("font_group_id").toInt();
}

bool KxThemeFontsBeautifyController::isForSelectedSlides() const
{
    return m_parameters.value("applySelectSlide").toBool();
}

HRESULT KxThemeFontsBeautifyController::preview(const QVariantMap& parameters)
{
    if (isBusy() || !presentation() || !getActiveViewSlide())
        return E_FAIL;
    m_parameters = parameters;
    showLoading();
    return begin();
}

HRESULT KxThemeFontsBeautifyController::apply(const QVariantMap& parameters)
{
    if (isBusy() || !presentation())
        return E_FAIL;
    m_parameters = parameters;
    m_slides = allSlides();
    if (isForSelectedSlides()) {
        const QVector<int> selected = getSortedSelectedSlideIndexes();
        m_slides.assign(selected.begin(), selected.end());
    }
    if (m_slides.empty())
        return E_FAIL;
    setBusy("fetching fonts");
    const HRESULT code = begin();
    if (failed(code))
        cancelApply();
    return code;
}

// The same for both: addresses, fonts, slides.
HRESULT KxThemeFontsBeautifyController::begin()
{
    const FontScheme scheme = m_parameters.value("font").toMap();
    if (Command::typeFromName(m_parameters.value("method").toString()) != Command::ChangeFont || !fontAssistant() ||
        (scheme.value("fonts").toList().isEmpty() && !FontAddresses::areMissing(scheme)))
        return E_FAIL;
    dropFetches();
    if (!FontAddresses::areMissing(scheme)) {
        fetchFonts();
        return S_OK;
    }
    m_addresses = std::make_unique<FontAddresses>();
    connect(m_addresses.get(), &FontAddresses::finished, this, [this](const FontScheme& complete) {
        m_addresses.release()->deleteLater();
        if (complete.isEmpty())
            return onFontsEnded(groupId(), false);
        m_parameters["font"] = complete;
        fetchFonts();
    });
    m_awaitsFonts = true;
    m_addresses->request(scheme, isBusy() ? FontAddresses::Purpose::Apply : FontAddresses::Purpose::Preview);
    return S_OK;
}

void KxThemeFontsBeautifyController::fetchFonts()
{
    m_awaitsFonts = true;
    fontAssistant()->downloadGroupFonts(groupId(), m_parameters.value("font").toMap().value("fonts").toList());
}

void KxThemeFontsBeautifyController::dropFetches()
{
    m_addresses.reset();
    m_awaitsFonts = false;
    ++m_fetch;
}

// In a later turn: with nothing to fetch the success comes before the page has its answer.
void KxThemeFontsBeautifyController::onFontsEnded(int group, bool areThere)
{
    if (group != groupId() || !std::exchange(m_awaitsFonts, false))
        return;
    if (areThere) {
        emit fontsReady(group);
        const auto goOn = [this, fetch = m_fetch] {
            if (fetch == m_fetch)
                changeSlides();
        };
        QMetaObject::invokeMethod(this, goOn, Qt::QueuedConnection);
        return;
    }
    emit fontsFailed(group);
    if (isBusy())
        endApply(false);
    else
        showPreviewFailed();
}

QVariantMap KxThemeFontsBeautifyController::commandParameters() const
{
    QVariantMap parameters = m_parameters;
    parameters["replaceAllText"] = true;                                // else the command does nothing
    parameters["replaceThemeFont"] = isBusy() && isForSelectedSlides(); // the others follow their theme
    parameters["replaceOtherFont"] = m_replaceAllText;
    parameters["isUpdataDocTheme"] = !isBusy(); // of the working copy, which a preview shows
    return parameters;
}

void KxThemeFontsBeautifyController::changeSlides()
{
    if (!isBusy()) {
        if (m_toast && failed(startPreview(commandParameters(), true)))
            showPreviewFailed();
        return;
    }
    if (!m_replaceAllText && !isForSelectedSlides())
        return endApply(!failed(changeOnlyDesigns()));
    if (failed(startApply(commandParameters(), m_slides, true)))
        emit applyFailed(); // whoever asked for it has had a good answer
    else
        showProgress();
}

HRESULT KxThemeFontsBeautifyController::changeOnlyDesigns()
{
    return presentation() ? inStep(*presentation(), Command::undoTextOfType(Command::ChangeFont),
                                   [this] { return changeDesigns(); })
                          : E_FAIL;
}

HRESULT KxThemeFontsBeautifyController::changeDesigns()
{
    if (isForSelectedSlides())
        return S_OK;
    const QVariantList fonts = m_parameters.value("font").toMap().value("fonts").toList();
    return changeLook(presentation()->slides().all(), SlideMemory::Fonts, [&] {
        for (_Master* master : std::vector(presentation()->designs().masters())) {
            drawing::ThemeFontScheme scheme = master->fontScheme();
            if (!applyFontListToScheme(fonts, scheme))
                return E_FAIL;
            scheme.setName(scheme.majorFont().latinFont() + " - " + scheme.minorFont().latinFont());
            if (const HRESULT code = master->setFontScheme(scheme); failed(code))
                return code;
        }
        return S_OK;
    });
}

void KxThemeFontsBeautifyController::onSlideFinished(int slideIndex, int status)
{
    if (isBusy() && !isInterrupted() && status == KxFullTextSlideInstance::Failed)
        return endApply(false); // all slides, or none
    SchemeController::onSlideFinished(slideIndex, status);
}

void KxThemeFontsBeautifyController::cancelApply()
{
    if (isBusy())
        dropFetches();
    SchemeController::cancelApply();
}

void KxThemeFontsBeautifyController::endPreview()
{
    if (isBusy())
        return;
    if (const QVector<int> chosen = std::exchange(m_chosenSlides, {}); presentation() == getActivePresentation())
        selectSlidesByIndexes(chosen);
    dropFetches();
    resetIfIdle();
    if (!m_toast)
        return;
    std::exchange(m_toast, nullptr)->close();
    postFontPreviewEvent("stay", m_loading.elapsed(), m_parameters.value("points").toMap());
}

// --- the toast of the preview ---

KxBeautifyToastWidget* KxThemeFontsBeautifyController::toast()
{
    using Toast = KxBeautifyToastWidget;
    using Controller = KxThemeFontsBeautifyController;
    QWidget* frame = findMainWindowFrameWidget(SlideFrame);
    if (m_toast || !frame)
        return m_toast;
    const double lowDown = 0.92; // the title stays in sight
    m_toast = new Toast(frame, {.withChangeButton = false, .placeInView = lowDown, .withSlideButtons = true});
    m_toast->setStatusText(BeautifyStatus::Applying, {tr("beautify working, please wait a while..."), scaled(320)});
    m_toast->setStatusText(BeautifyStatus::Finished, {tr("finished, click to apply"), scaled(400)});
    m_toast->setApplyButtonText(tr("immediate use"));
    connect(m_toast, &Toast::sigStopClicked, this, &Controller::onStopClicked);
    connect(m_toast, &Toast::sigCancelClicked, this, &Controller::onStopClicked);
    connect(m_toast, &Toast::sigApplyClicked, this, &Controller::onApplyClicked);
    connect(m_toast, &Toast::sigRetryClicked, this, &Controller::onRetryClicked);
    connect(m_toast, &Toast::sigSlideWanted, this, &Controller::onSlideWanted);
    return m_toast;
}

void KxThemeFontsBeautifyController::showLoading()
{
    if (!toast())
        return;
    m_toast->setBeautifyStatus(BeautifyStatus::Applying);
    m_toast->show();
    m_loading.start();
    postFontPreviewEvent("display", 0, m_parameters.value("points").toMap());
    postFontPreviewEvent("display", "load_pop", {}, m_parameters.value("points").toMap());
}

void KxThemeFontsBeautifyController::onPreviewFinished(const QImage& slide)
{
    if (slide.isNull())
        return showPreviewFailed();
    if (!m_toast)
        return;
    m_toast->setBeautifyStatus(BeautifyStatus::Finished);
    m_toast->show();
    m_toast->activateWindow();
    postFontPreviewEvent("load", m_loading.elapsed(), m_parameters.value("points").toMap());
}

void KxThemeFontsBeautifyController::showPreviewFailed()
{
    if (!m_toast)
        return;
    m_toast->setBeautifyStatus(BeautifyStatus::Failed);
    m_toast->show();
    postFontPreviewEvent("load", m_loading.elapsed(), m_parameters.value("points").toMap());
}

void KxThemeFontsBeautifyController::onStopClicked()
{
    const bool isFinished = m_toast && m_toast->isFinished();
    postFontPreviewEvent("click", isFinished ? "operate_pop" : "load_pop", "cancel",
                         m_parameters.value("points").toMap());
    emit previewStopped();
}

void KxThemeFontsBeautifyController::onApplyClicked()
{
    const QVariantMap parameters = m_parameters;
    emit previewStopped();
    init();
    if (failed(apply(parameters)))
        onApplyFailed();
}

void KxThemeFontsBeautifyController::onRetryClicked()
{
    postFontPreviewEvent("click", "load_pop", "retry", m_parameters.value("points").toMap());
    if (!isBusy())
        previewAgain();
}

void KxThemeFontsBeautifyController::onSlideWanted(int by)
{
    const _Slide* slide = isBusy() ? nullptr : getActiveViewSlide();
    _Slide* wanted = slide ? slide->presentation().slides().item(slide->index() + by) : nullptr;
    if (!wanted)
        return;
    if (m_chosenSlides.isEmpty() && isForSelectedSlides())
        m_chosenSlides = getSelectedSlideIndexes();
    emit previewLeaves();
    wanted->select();
    previewAgain();
}

void KxThemeFontsBeautifyController::previewAgain()
{
    resetIfIdle();
    init();
    if (failed(preview(QVariantMap(m_parameters))))
        showPreviewFailed();
}

// --- an apply ---

void KxThemeFontsBeautifyController::showProgress()
{
    if (isPandoPlaying())
        return;
    m_progress = new KxUnitedFontProgressDialog(int(m_slides.size()), currentMainWindow(), presentation());
    connect(m_progress, &KxPomraProgressDialog::cancel, this, &KxThemeFontsBeautifyController::cancelApply);
    m_progress->show();
}

void KxThemeFontsBeautifyController::onApplyFailed()
{
    const auto offerRetry = [this] {
        const QPointer<SchemeController> self = this;
        if (!asksForRetry(currentMainWindow()) || !self || isBusy())
            return;
        init();
        if (failed(apply(QVariantMap(m_parameters))))
            onApplyFailed();
    };
    QMetaObject::invokeMethod(this, offerRetry, Qt::QueuedConnection);
}
