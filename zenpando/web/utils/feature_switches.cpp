/*
 * Answers yes-or-no questions by asking typed switches, configuration values, delivered parameter
 * blocks, an online parameter or an INI file. The querySwitch functions return the caller's
 * default when the switch settings can't be reached, and the named questions build on them or on
 * the delivered parameters. The theme tab and the assistant keep their delivered answer in a
 * function static, so the first call decides for the whole process and should come after delivery.
 * The assistant is also subject to a mark on a command of the window, which is read anew on each
 * call.
 */
#include "zenpando/web/utils/feature_switches.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/configvalues.h"
#include "host/runtime/kfpccomb.h"
#include "host/runtime/kicsettings.h"
#include "host/shell/kcommand.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/local_folders.h"

#include <QCoreApplication>
#include <QJsonArray>
#include <QSettings>

namespace
{
// Numbers of delivered parameters.
constexpr int ThemeTabs = 48801;
constexpr int OneKeyEntrances = 53288;
constexpr int Assistant = 48309;

const QString sceneRecommend = QStringLiteral("type.scene_recommend");
const char forceSingleBeautify[] = "assistantForceSingleBeautify";

KicSettings* switches()
{
    // Without a QCoreApplication the wrapper isn't touched at all; callers take null as "use the
    // default".
    KicWrapper* wrapper = QCoreApplication::instance() ? KicWrapper::instance() : nullptr;
    return wrapper ? wrapper->settings() : nullptr;
}

QString typeOf(SwitchKind kind)
{
    switch (kind) {
    case SwitchKind::SceneRecommend:
        return sceneRecommend;
    case SwitchKind::Template:
        return QStringLiteral("type.template");
    case SwitchKind::ShellExtension:
        return QStringLiteral("type.vas_shellext");
    case SwitchKind::CloudShellExtension:
        return QStringLiteral("type.cloud_shellext");
    }
    // Reached for a number outside the enumeration, such as 2, which is a gap between Template (1)
    // and ShellExtension (3). querySwitchByKind then returns the default without asking the
    // settings.
    return {};
}

bool isThemeTabDelivered()
{
    const KFpccomb* delivered = KFpccomb::getInstance();
    const auto block = delivered ? delivered->getData(KFpccomb::Product, ThemeTabs) : nullptr;
    if (!block)
        return false;
    const KFpccombEntry entry = block->entries.value(QStringLiteral("MoreThemeTabShow"));
    // The type is tested first, so an entry that isn't a yes-or-no value counts as off whatever it
    // holds.
    return entry.type == KFpccombEntry::YesNo && entry.value.toBool();
}

bool isAssistantDelivered()
{
    const IKPomraCoreLite* core = getPomraCoreLite();
    // A core that isn't ready counts as "not delivered", and isBeautifyAssistantEnabled keeps that
    // answer if this was its first call.
    return core && core->isReady() &&
           core->parameters(KFpccomb::Product, Assistant).value(QLatin1String("beautifyassistant_switch")).toBool();
}

KCommand* featurePaneCommand(const KMainWindow* window)
{
    return findCommand(window, QStringLiteral("PomraTpFeature"));
}
} // namespace

bool querySwitch(const QString& name, bool otherwise)
{
    const KicSettings* settings = switches();
    return settings ? settings->querySwitch(name, otherwise) : otherwise;
}

bool querySwitchWithType(const QString& name, const QString& type, bool otherwise)
{
    const KicSettings* settings = switches();
    return settings ? settings->querySwitchWithType(name, type, otherwise) : otherwise;
}

bool querySwitchByKind(const QString& name, SwitchKind kind, bool otherwise)
{
    const QString type = typeOf(kind);
    return type.isEmpty() ? otherwise : querySwitchWithType(name, type, otherwise);
}

bool isSpecialEdition()
{
    return ovrt::ovcmc::value(QStringLiteral("PandoBeautify"), QStringLiteral("version")) == QLatin1String("vy");
}

bool isSmartTableButtonShown()
{
    return querySwitchWithType(QStringLiteral("smarttable_btn"), sceneRecommend, true) &&
           ovrt::ovcmc::support(QStringLiteral("PandoSmartTableBtnShow"));
}

bool isSmartTableBubbleSwitchOn()
{
    return querySwitchWithType(QStringLiteral("smarttable_bubble"), sceneRecommend, true);
}

bool isToolbarButtonSwitchOn()
{
    return querySwitchWithType(QStringLiteral("toolbar_btn"), sceneRecommend, true);
}

bool isBeautifyDocumentSupported()
{
    return ovrt::ovcmc::support(QStringLiteral("BeautifyDocument"));
}

bool isMoreThemeTabShown()
{
    static const bool shown = isThemeTabDelivered();
    return shown;
}

bool isOneKeyEntranceEnabled(const QString& entrance)
{
    // The online parameter outranks the list, in both directions: when it is false, "beautify" is
    // refused even if the list names it. Only a parameter that is missing, invalid or null leads
    // on to the list.
    QVariant forAll;
    if (ovrt::onlineparams::getParam_extra(QStringLiteral("pc_pando_beautify"), QStringLiteral("changeThemeOneClick"),
                                           forAll) &&
        forAll.isValid() && !forAll.isNull())
        return forAll.toBool();

    // The comparison is exact, so a list with "beautify" doesn't enable "Beautify". A missing core
    // or list means off.
    const IKPomraCoreLite* core = getPomraCoreLite();
    return core && core->parameters(KFpccomb::Product, OneKeyEntrances)
                       .value(QLatin1String("oneKeyEntranceList"))
                       .toArray()
                       .contains(entrance);
}

bool isBeautifyAssistantEnabled(const KMainWindow* window)
{
    static const bool delivered = isAssistantDelivered();
    if (!delivered)
        return false;
    const KCommand* command = featurePaneCommand(window);
    // No window, no command or no mark leaves the delivered answer standing; only a mark set by
    // setForceSingleBeautify turns it off.
    return !command || !command->property(forceSingleBeautify).toBool();
}

void setForceSingleBeautify(const KMainWindow* window)
{
    // The mark lives on the command, so this does nothing in a window where the command hasn't
    // been added yet.
    if (KCommand* command = featurePaneCommand(window))
        command->setProperty(forceSingleBeautify, true);
}

bool readSceneRecommendOnceFlag(const QString& key, bool useUp)
{
    // Here the text serves as the name of a switch, not as a type. While it is off the answer is
    // false and the flag isn't used up.
    if (!querySwitch(sceneRecommend, true))
        return false;
    const QString path = commonSettingsFile();
    // With no file there is nowhere to record the use, so the flag stays on with each call.
    if (path.isEmpty())
        return true;
    QSettings settings(path, QSettings::IniFormat);
    // The codec has to be set before the first value is read or written.
    settings.setIniCodec("UTF-8");
    // The application's name in front keeps the flags of applications that use the same file
    // apart.
    const QString name = ovrt::appName() + key;
    const bool flag = settings.value(name, true).toBool();
    // The caller gets the value from before the write: the first call with useUp returns true, the
    // next one false.
    if (flag && useUp)
        settings.setValue(name, false);
    return flag;
}

bool isResultOk(const QString& result, const QString&, int code)
{
    // Both must fit: "ok" with code 1 is a failure. The message plays no part.
    return result == QLatin1String("ok") && code == 0;
}

bool isUsageLimitExceeded(const QString& message)
{
    return message == QLatin1String("daily times exceeded") || message == QLatin1String("monthly times exceeded");
}

bool isNoRecordMessage(const QString& message)
{
    return message == QLatin1String("no record");
}
