#include "host/addons/kpomracore.h"

#include "host/document/presentation.h"
#include "host/runtime/runtime.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

namespace
{

constexpr int MostRecords = 1000;

bool isPlaying(const QVariantMap& arguments)
{
    const IKApplication* core = kxApp ? kxApp->coreApplication() : nullptr;
    if (!core)
        return false;
    // A window may be named by its address; only living ones are looked at.
    const quint64 address = arguments.value(QStringLiteral("mwObj")).toULongLong();
    if (address == 0)
        return core->runningSlideShows() > 0;
    for (KMainWindow* window : kxApp->getMainWindows())
        if (reinterpret_cast<quintptr>(window) == address)
            return window->activePresentation() && window->activePresentation()->slideShowState() == 1;
    return false;
}

bool isReadOnly(const QVariantMap& arguments)
{
    const IKApplication* core = kxApp ? kxApp->coreApplication() : nullptr;
    const _Presentation* active = core ? core->activePresentation() : nullptr;
    return active ? active->isReadOnly() : arguments.value(QStringLiteral("default")).toBool();
}

} // namespace

void IResourceUse::record(const _Presentation& presentation, int kind, const QString& id, int number)
{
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
    return {};
}

bool IKPomraCore::userOption(const QString& name) const
{
    return name == QLatin1String("changeThemeSideWidget");
}

IKPomraCore* pomraCore()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<IKPomraCore>() : nullptr;
}
