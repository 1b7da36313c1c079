/*
 * Leads a click through the whole one-click flow on the active presentation: sign-in, progress
 * toast, fetch, and then a controller that applies the result. changeTheme ends any earlier flow
 * first, and endFlow is the single place where a flow is torn down. Callbacks of the sign-in check
 * m_isWanted, so one that arrives after a stop does nothing. When sign-in or fetch fails, the
 * toast stays and a retry repeats the stage that failed. Listeners hear of the outcome through
 * finished, in a later turn.
 */
#include "zenpando/theme/oneclick/ioneclickthemeservice.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/klitetoastwidget.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/theme/oneclick/fetch/ithemefetchctrl.h"
#include "zenpando/theme/oneclick/flow/customerwaiter.h"
#include "zenpando/theme/oneclick/flow/oneclickthemectrl.h"
#include "zenpando/theme/oneclick/presentationmonitor.h"
#include "zenpando/theme/oneclick/toast/ithemetoast.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

#include <QTimer>

namespace slide_theme
{

namespace
{

constexpr int RetryDelay = 2000; // ms

// Ends previews and typing. Null where no change may start.
_Presentation* freeActivePresentation()
{
    // All conditions are checked before the selection is touched, so a refused call leaves the
    // user's editing as it was.
    _Presentation* presentation = getActivePresentation();
    if (!currentMainWindow() || !BEAUTIFYDOCUMENT::canChangeActivePresentation() ||
        !presentation->transactionTool().readyForUser())
        return nullptr;
    if (presentation->textEditState() == 1)
        presentation->selection().unselect();
    return presentation;
}

class OneClickThemeService : public IOneClickThemeService
{
public:
    OneClickThemeService();
    ~OneClickThemeService() override { endFlow(); }

    void setEntrance(const QString& entrance) override { m_entrance = entrance; }
    bool changeTheme(const QVariantMap& params) override;

protected:
    // The one point where the two services differ. The return value matters only if it is Refused;
    // themes and other errors come through the callbacks.
    virtual int fetchTheme(IThemeFetchCtrl& fetch, IThemeFetchCtrl::Callback onSuccess, ThemeErrorCallback onError)
    {
        return fetch.getThemeAsync(this, std::move(onSuccess), std::move(onError));
    }

private:
    bool signIn();
    void tellSignIn();
    bool openBar();
    void start();
    void showToast(const QVariantMap& taskPaneData);
    void fetch();
    void onFetched(ThemeTemplateFetchData data);
    void onChangThemeError(const ThemeErrorInfo& error);
    void tellFinished(bool success);
    void endFlow();

    QString m_entrance;
    QVariantMap m_params;
    CustomerWaiter m_waiter;
    PresentationMonitor m_monitor;
    QTimer m_retry;
    QPointer<KLiteToastWidget> m_signInNotice;

    bool m_isWanted = false; // from the click until a stop or the end
    // Of the flow that runs, or ran last.
    _Presentation* m_presentation = nullptr;
    std::shared_ptr<IThemeToast> m_toast;
    std::unique_ptr<IThemeFetchCtrl> m_fetchCtrl;
    std::unique_ptr<IOneClickThemeCtrl> m_ctrl;
};

OneClickThemeService::OneClickThemeService()
{
    m_retry.setSingleShot(true);
    m_retry.setInterval(RetryDelay);
    connect(&m_retry, &QTimer::timeout, this, [this] {
        // The fetch controller is created only after a successful sign-in, so its presence tells
        // which stage has to be repeated.
        if (m_fetchCtrl)
            fetch();
        else
            signIn();
    });
    connect(&m_monitor, &PresentationMonitor::destroyed, this, &OneClickThemeService::endFlow);
    if (const ZenPandoManager* manager = ZenPandoManager::instance())
        connect(manager, &ZenPandoManager::quitBegins, this, &OneClickThemeService::endFlow);
}

bool OneClickThemeService::changeTheme(const QVariantMap& params)
{
    const QString secondEntry = params["second_entry"].toString();
    // Checked before endFlow, so a refused click leaves a running flow alone.
    if (secondEntry == "beautify" && !isOneKeyEntranceEnabled(secondEntry))
        return false;
    // Must come before the fields are set, since it clears m_isWanted.
    endFlow();
    m_isWanted = true;
    m_params = params;
    const bool isSignedIn = signIn();
    if (!isSignedIn)
        tellSignIn();
    // Collected after signIn, because the record says whether the user was signed in at the click.
    // Clicks from these two entrances are not collected here.
    if (m_entrance != "exhibitionstand" && m_entrance != "restab")
        CollectDcInfo({{"first_entry", m_entrance}}).collectClick(isSignedIn, "ClickOneClick");
    return true;
}

// The bar is there already when this is tried again.
bool OneClickThemeService::signIn()
{
    // Wraps what follows the wait. It goes on only if the service still exists, the flow is still
    // wanted, and there is a presentation: on the first try openBar has to find one, on a retry
    // the earlier one is used. If openBar finds none, the flow ends there without a signal.
    const auto goOn = [self = QPointer(this)](const std::function<void()>& next) {
        return [=] {
            if (self && self->m_isWanted && (self->m_presentation || self->openBar()))
                next();
        };
    };
    return m_waiter.wait(
        goOn([this] { start(); }),
        goOn([this] { onChangThemeError({ThemeErrorInfo::noCode, "not signed in", "OneClickThemeService::signIn"}); }));
}

// It can take a while, and the bar comes only then.
void OneClickThemeService::tellSignIn()
{
    constexpr int longest = 10000; // ms
    KMainWindow* window = currentMainWindow();
    if (!window)
        return;
    // The window owns the notice and may delete it first, which is why it is held in a QPointer.
    m_signInNotice = new KLiteToastWidget(window);
    m_signInNotice->setText(tr("Signing in ..."));
    m_signInNotice->setDurations(300, longest, 300);
    m_signInNotice->show(window, Qt::AlignCenter);
}

bool OneClickThemeService::openBar()
{
    // The notice goes even if no bar follows. The presentation is picked only now, so it is the
    // one active after the sign-in, not the one at the click.
    delete m_signInNotice;
    m_presentation = freeActivePresentation();
    if (!m_presentation)
        return false;
    m_monitor.setPresentation(m_presentation);
    showToast(m_params["taskPaneData"].toMap());
    return true;
}

void OneClickThemeService::start()
{
    if (m_fetchCtrl) // two clicks that both waited for the sign-in
        return;
    m_fetchCtrl = createThemeFetchCtrl(m_presentation);
    // Fractions become whole percent, as in the controller's stage: 0.25 adds 25.
    connect(m_fetchCtrl.get(), &IThemeFetchCtrl::progressed, this,
            [this](OneClickThemeScheduleStage, double delta) { m_toast->addPercent(int(delta * 100)); });
    fetch();
}

void OneClickThemeService::showToast(const QVariantMap& taskPaneData)
{
    m_toast = createThemeToast(currentMainWindow(), m_presentation);
    m_toast->setEntrance(m_entrance);
    m_toast->setTaskPaneData(taskPaneData);
    m_toast->showProgress();
    CollectDcInfo::collectLoadPopDisplay(m_entrance);

    // Covers the time before the controller exists: a waiting retry is called off, a late sign-in
    // is ignored and a running fetch is stopped. Once there is a controller, it hears the same
    // signal itself.
    connect(m_toast.get(), &IThemeToast::stop, this, [this] {
        m_retry.stop();
        m_isWanted = false;
        if (m_fetchCtrl)
            m_fetchCtrl->stop();
    });
    // Clicking again during the delay restarts the timer, so several quick clicks lead to one
    // attempt.
    connect(m_toast.get(), &IThemeToast::retryClicked, this, [this] {
        if (!m_ctrl) // else the theme is there, and the retry is the controller's
            m_retry.start();
    });
}

void OneClickThemeService::fetch()
{
    const int result = fetchTheme(
        *m_fetchCtrl, [this](QObject*, const ThemeTemplateFetchData& data) { onFetched(data); },
        [this](const ThemeErrorInfo& error) { onChangThemeError(error); });
    // A refusal is told by the return value, so it is turned into the same error that the callback
    // would report.
    if (result == IThemeFetchCtrl::Refused)
        onChangThemeError({ThemeErrorInfo::noCode, "no theme is named", "OneClickThemeService::fetchTheme"});
}

void OneClickThemeService::onFetched(ThemeTemplateFetchData data)
{
    m_ctrl = std::make_unique<OneClickThemeCtrlProfessional>();
    // Connected before changeTheme, so that no result is missed. The controller reports success
    // only; its failures are shown on the toast, where the user can retry, and don't lead to
    // finished.
    connect(m_ctrl.get(), &IOneClickThemeCtrl::success, this, [this] { tellFinished(true); });
    connect(this, &IOneClickThemeService::applyTest, m_ctrl.get(), &IOneClickThemeCtrl::applyTest);
    data.firstEntry = m_entrance;
    data.secondEntry = m_params["second_entry"].toString();
    m_ctrl->changeTheme(m_presentation, data, m_toast);
}

void OneClickThemeService::onChangThemeError(const ThemeErrorInfo& error)
{
    writeThemeLog("slide_theme::OneClickThemeServiceRetry::onChangThemeError",
                  QStringLiteral("errorCode: %1 errorMsg:%2 description:%3")
                      .arg(QString::number(error.code), error.errorMsg, error.description));
    // The toast is there by now, since openBar comes before every path to this point. The flow
    // isn't torn down, so finished(false) can still be followed by finished(true) after a retry.
    m_toast->showFailed();
    tellFinished(false);
}

// In a turn of its own: whoever hears it may let go of the service.
void OneClickThemeService::tellFinished(bool success)
{
    // The service is the context of the queued call, which is dropped if the service is deleted
    // first.
    QMetaObject::invokeMethod(this, [this, success] { emit finished(success); }, Qt::QueuedConnection);
}

void OneClickThemeService::endFlow()
{
    // The controller goes before the other flow objects, since deleting it takes back a change
    // that wasn't kept. No finished is emitted here. The entrance stays for the next flow, and a
    // second call finds nothing left to end.
    m_retry.stop();
    m_isWanted = false;
    delete m_signInNotice;
    m_ctrl.reset();
    m_fetchCtrl.reset();
    m_toast.reset();
    m_monitor.setPresentation(nullptr);
    m_presentation = nullptr;
}

// Runs the same flow for a style chosen beforehand; only the fetch call differs.
class OneClickSpecifyThemeService : public OneClickThemeService
{
public:
    bool changeSpecifiedTheme(const RecommendFetchSimplifyData& style, int index, const QVariantMap& params) override
    {
        // Stored before changeTheme, which may get as far as the fetch. A retry reads the same
        // fields again and so asks for the same style.
        m_style = style;
        m_param.fileType = index;
        return changeTheme(params);
    }

private:
    int fetchTheme(IThemeFetchCtrl& fetch, IThemeFetchCtrl::Callback onSuccess, ThemeErrorCallback onError) override
    {
        return fetch.getSpecifiedThemeAsync(m_style, m_param, this, std::move(onSuccess), std::move(onError));
    }

    RecommendFetchSimplifyData m_style;
    CollectInfo m_param;
};

} // namespace

// The flag selects the kind of fetch; everything else in the flow is shared by both services.
std::shared_ptr<IOneClickThemeService> createOneClickThemeService(bool specify)
{
    if (specify)
        return std::make_shared<OneClickSpecifyThemeService>();
    return std::make_shared<OneClickThemeService>();
}

} // namespace slide_theme
