/*
 * Runs one theme change inside an undoable step and keeps the toast in line with it. changeTheme
 * sets the toast and the step, which the other slots rely on, and applyTemplate opens the step and
 * starts the work. Success commits through the toast's apply signal, while failure, cancel or
 * deletion rolls back. After a failure, a retry lets the progress climb for a moment and then runs
 * applyTemplate again.
 */
#include "zenpando/theme/oneclick/flow/oneclickthemectrl.h"

#include "zenpando/document/base/steps.h"
#include "zenpando/theme/oneclick/toast/ithemetoast.h"

#include <QDateTime>

namespace slide_theme
{

namespace
{
constexpr int FetchPercent = 40;
constexpr int RetryTime = 2000; // ms
} // namespace

using Ctrl = OneClickThemeCtrlProfessional;

Ctrl::OneClickThemeCtrlProfessional()
{
    connect(&m_theme, &OneClickTheme::success, this, &Ctrl::onApplied);
    // Queued: the work that has failed is deleted there.
    connect(&m_theme, &OneClickTheme::failure, this, &Ctrl::onFailure, Qt::QueuedConnection);
    connect(&m_theme, &OneClickTheme::downloadFailure, this, &Ctrl::onFailure, Qt::QueuedConnection);
    connect(this, &Ctrl::transRelease, &m_theme, &OneClickTheme::onTransRelease);

    m_retryClimb.setDuration(RetryTime);
    m_retryClimb.setStartValue(0);
    m_retryClimb.setEndValue(FetchPercent);
    connect(&m_retryClimb, &QVariantAnimation::valueChanged, this, [this](const QVariant& percent) {
        // Only the missing part is added, so the bar never moves back: with the toast at 20, a
        // climb value of 25 adds 5 and one of 15 adds nothing.
        if (percent.toInt() > m_toast->percent())
            m_toast->addPercent(percent.toInt() - m_toast->percent());
    });
    // An animation stopped before its end doesn't emit finished, which is how onRollback calls off
    // a waiting retry.
    connect(&m_retryClimb, &QAbstractAnimation::finished, this, &Ctrl::applyTemplate);
}

Ctrl::~OneClickThemeCtrlProfessional()
{
    // Has to happen in the destructor's body, while the step and m_theme still exist.
    onRollback();
}

bool Ctrl::changeTheme(_Presentation* presentation, const ThemeTemplateFetchData& data,
                       const std::shared_ptr<IThemeToast>& toast)
{
    m_dcInfo.emplace(toTemplateInfoMap(data).value("templateInfo").toMap(), QDateTime::currentMSecsSinceEpoch());
    writeThemeLog("slide_theme::OneClickThemeCtrlProfessional::changeTheme", "start change theme professional");
    m_presentation = presentation;
    m_toast = toast;
    m_fetchData = data;
    m_fetchData.firstEntry = toast->entrance();
    m_trans.emplace(presentation);
    // Comes before applyTemplate, so that the toast gets the first progress too.
    connectToast();
    applyTemplate();
    return true;
}

void Ctrl::connectToast()
{
    IThemeToast* toast = m_toast.get();
    // With the toast as context and a plain pointer captured, the connection ends with the toast
    // and doesn't keep it alive.
    connect(&m_theme, &OneClickTheme::progressed, toast,
            [toast](OneClickThemeScheduleStage, int percent) { toast->addPercent(percent); });
    connect(&m_theme, &OneClickTheme::switchFontPercent, toast, &IThemeToast::showFontDownloading);
    // Runs within the emit, so the step is committed before the queued commitTrans below gets its
    // turn.
    connect(toast, &IThemeToast::apply, this, [this] {
        m_trans->commit();
        emit transRelease(true);
    });
    connect(toast, &IThemeToast::apply, toast, &IThemeToast::commitTrans, Qt::QueuedConnection);
    connect(toast, &IThemeToast::stop, this, &Ctrl::onStop);
    connect(toast, &IThemeToast::cancel, this, [this] {
        onRollback();
        // After a stop, onStop has already collected the stay; this avoids counting it twice.
        if (!m_stopped)
            m_dcInfo->collectStay(true);
    });
    connect(toast, &IThemeToast::retryClicked, this, &Ctrl::onRetryClicked, Qt::QueuedConnection);
}

void Ctrl::applyTemplate()
{
    m_trans->begin(BEAUTIFYDOCUMENT::stepName(BEAUTIFYDOCUMENT::Step::ChangeTheme));
    m_theme.applyFetchedTheme(m_presentation, m_fetchData);
}

void Ctrl::onApplied()
{
    // The emit commits the step through connectToast's handler, so it must come before success,
    // whose listeners expect a closed step.
    emit m_toast->apply();
    emit success();
}

void Ctrl::onStop()
{
    // Set before the signals, so that a failure caused by the stop is ignored in onFailure.
    m_stopped = true;
    emit m_theme.stopApply(); // first: either ends the work, but only this one reports a result
    emit m_theme.stopDownload();
    m_dcInfo->collectClick(true, "load_cancel");
    m_dcInfo->collectStay(true);
}

// The inner step ends first, since the tool always ends its innermost one.
void Ctrl::onRollback()
{
    m_retryClimb.stop();
    m_theme.stop();
    // The fonts are given back only if a step was really rolled back. Before changeTheme there is
    // no m_trans at all.
    if (m_trans && m_trans->rollback())
        emit transRelease(false);
}

void Ctrl::onFailure()
{
    // The failure arrives queued, so the user may have stopped or the step may have been closed in
    // the meantime.
    if (m_stopped || !m_trans->isOpen())
        return;
    onRollback();
    m_toast->showFailed();
}

void Ctrl::onRetryClicked()
{
    // Fits only the state that onFailure leaves behind: step closed, nothing committed. A second
    // click during the climb changes nothing, since starting a running animation has no effect.
    if (!m_stopped && !m_trans->isOpen() && !m_trans->isCommitted())
        m_retryClimb.start();
}

} // namespace slide_theme
