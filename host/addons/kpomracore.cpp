/*
 * Answers questions about presentations and panes by name, opens the theme and feature panes, and
 * keeps a list of the resources used. call() picks a helper by the question's name and wraps its
 * answer in a map. The helpers start from kxApp and treat a missing application, window or
 * presentation as an ordinary case with an answer of its own. User options are read from and
 * written to the settings at each call, so nothing is cached here.
 */
#include "host/addons/kpomracore.h"

#include "host/addons/kloadingtoast.h"
#include "host/addons/ktemplatepreviewwidget.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/runtime/runtime.h"
#include "host/runtime/settings.h"
#include "host/shell/commandrows.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxfeaturepanecommand.h"
#include "host/shell/kxtaskpanecontainer.h"

namespace
{

constexpr int MostRecords = 1000;
const QString ThemePane = QStringLiteral("changeThemeSideWidget");

bool isPlaying(const QVariantMap& arguments)
{
    const IKApplication* core = kxApp ? kxApp->coreApplication() : nullptr;
    if (!core)
        return false;
    // A window may be named by its address; only living ones are looked at.
    const quint64 address = arguments.value(QStringLiteral("mwObj")).toULongLong();
    // Without an address, or with one that isn't a number, a slide show in whichever window
    // counts.
    if (address == 0)
        return core->runningSlideShows() > 0;
    // The address is compared with those of the existing windows and never followed, so one of a
    // closed window matches nothing and gives false.
    for (KMainWindow* window : kxApp->getMainWindows())
        if (reinterpret_cast<quintptr>(window) == address)
            return window->activePresentation() && window->activePresentation()->slideShowState() == 1;
    return false;
}

bool isReadOnly(const QVariantMap& arguments)
{
    const IKApplication* core = kxApp ? kxApp->coreApplication() : nullptr;
    const _Presentation* active = core ? core->activePresentation() : nullptr;
    // With no active presentation, the caller's "default" is the answer, and that is false if it
    // is absent.
    return active ? active->isReadOnly() : arguments.value(QStringLiteral("default")).toBool();
}

KMainWindow* windowOf(const QVariantMap& arguments)
{
    const quint64 address = arguments.value(QStringLiteral("mwObj")).toULongLong();
    // Address 0 stands for the current main window. That one, too, is given only if it is in the
    // list of windows.
    for (KMainWindow* window : kxApp ? kxApp->getMainWindows() : QList<KMainWindow*>())
        if (address == 0 ? window == kxApp->currentMainWindow() : reinterpret_cast<quintptr>(window) == address)
            return window;
    return nullptr;
}

bool canShowChangeTheme(const IKPomraCore& core, const QVariantMap& arguments)
{
    const KMainWindow* window = windowOf(arguments);
    if (!window || !window->activePresentation())
        return false;
    // A request by the user needs no more than a window with a presentation. With "autoPop" the
    // pane would open by itself, so the user's option must be on and the task pane container
    // unlocked.
    return !arguments.value(QStringLiteral("autoPop")).toBool() ||
           (core.userOption(ThemePane) && !window->taskpaneContainer()->isLock());
}

// The arguments are taken by value because "invokeMethod" is added to them, replacing an entry the
// caller may have made. Without "tpCmdId" the theme pane is meant. The conditions of
// canShowChangeTheme() are not asked here; that is up to the caller.
bool showChangeTheme(QVariantMap arguments)
{
    const KMainWindow* window = windowOf(arguments);
    KCommand* pane = window ? window->commands()->command(arguments.value("tpCmdId", ThemePane).toString()) : nullptr;
    arguments.insert(QStringLiteral("invokeMethod"), QStringLiteral("onOpenTpbyAction"));
    return pane && window->taskpaneContainer()->activateItem(pane, arguments);
}

QString optionKey(const QString& name)
{
    return QStringLiteral("kpomracore/options/") + name;
}

} // namespace

bool IFeaturePane::isAvailable(int) const
{
    // The first row of that name decides, and it counts only if the class it names is registered
    // with the command factory.
    for (const CommandRow& row : commandRows(QStringLiteral("feature")))
        if (row.name == QLatin1String("TpReleatedDiagramV2"))
            return KCommandFactory::isRegistered(row.className);
    return false;
}

bool IFeaturePane::open(KMainWindow* window, const QVariantMap& parameters)
{
    KCommand* pane = window ? window->commands()->command(QStringLiteral("PomraTpFeature")) : nullptr;
    // qobject_cast passes null through, so a missing window, a missing command and one of another
    // class all end in false.
    auto* features = qobject_cast<KxFeaturePaneCommand*>(pane);
    return features && features->open(parameters);
}

void IResourceUse::record(const _Presentation& presentation, int kind, const QString& id, int number)
{
    // Keeps the latest 1000: the 1001st record pushes out the first. The presentation's id is
    // stored, not a pointer, so a record may outlive its presentation.
    if (m_records.size() >= MostRecords)
        m_records.removeFirst();
    m_records.append({presentation.id(), kind, id, number});
}

QVariantMap IKPomraCore::call(const QString& name, const QVariantMap& arguments)
{
    if (name == QLatin1String("isPandoPlaying"))
        return {{QStringLiteral("result"), isPlaying(arguments)}};
    if (name == QLatin1String("isDocumentReadOnly"))
        return {{QStringLiteral("isReadOnly"), isReadOnly(arguments)}};
    if (name == QLatin1String("canShowChangeTheme"))
        return {{name, canShowChangeTheme(*this, arguments)}};
    if (name == QLatin1String("showChangeTheme"))
        return {{name, showChangeTheme(arguments)}};
    return {};
}

bool IKPomraCore::userOption(const QString& name) const
{
    // An option that was never stored is off, except that of the theme pane, which is on until the
    // user turns it off.
    return ovrt::KPluginsSettings().value(optionKey(name), name == ThemePane).toBool();
}

void IKPomraCore::setUserOption(const QString& name, bool on)
{
    ovrt::KPluginsSettings().setValue(optionKey(name), on);
}

KTemplatePreviewWidget* IKPomraCore::createWidget(QWidget* parent, const QString& className)
{
    return className == QLatin1String("KTemplatePreviewWidget") ? new KTemplatePreviewWidget(parent) : nullptr;
}

bool IKPomraCore::isChart(const Shape& shape) const
{
    return shape.hasChart() == TriTrue;
}

bool IKPomraCore::isBeingTyped(const Shape& shape) const
{
    const IKApplication* core = kxApp ? kxApp->coreApplication() : nullptr;
    _Presentation* active = core ? core->activePresentation() : nullptr;
    // A selected shape alone isn't enough: the selection must also have a text range. The shape is
    // then looked for by its address among those selected.
    if (!active || !active->selection().textRange())
        return false;
    const ShapeRange chosen = active->selection().shapes();
    return std::find(chosen.begin(), chosen.end(), &shape) != chosen.end();
}

KLoadingToast* IKPomraCore::loadingToast(const QString& text, const QString& failure, KxView* view)
{
    return new KLoadingToast(text, failure, view);
}

IKPomraCore* pomraCore()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<IKPomraCore>() : nullptr;
}
