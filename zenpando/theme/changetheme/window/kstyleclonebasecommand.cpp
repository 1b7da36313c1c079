/*
 * Two commands that lead to a theme taken from a file share one path for a click: the base class
 * posts a telemetry event and then opens the dialog. Both steps ask the virtual entrance(), so the
 * derived button goes by its own name. That button also takes its text, tip and icon from a
 * delivered configuration, once, after construction; the icon may follow later by a signal.
 */
#include "zenpando/theme/changetheme/window/kstyleclonebasecommand.h"

#include "host/addons/kappicons.h"
#include "host/addons/kpomraaccount.h"
#include "host/runtime/addresses.h"
#include "host/runtime/appinfo.h"
#include "host/runtime/configvalues.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/kskin.h"
#include "zenpando/convert/theme/kxdoctothemescheduledialog.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/signing.h"
#include "zenpando/web/utils/telemetry.h"

#include <QDateTime>
#include <QUuid>

namespace
{

const KCommandFactoryItem<KStyleCloneBaseCommand, KxMainWindow> item("KStyleCloneBaseCommand");
const KCommandFactoryItem<KPandoConvertTemplateFromFileCommand, KxMainWindow>
    buttonItem("KPandoConvertTemplateFromFileCommand");

// The icon is added and fetched under this one key; with two different ones it would never be
// found.
const QString IconId = QStringLiteral("styleCloneConfigIcon");

} // namespace

KStyleCloneBaseCommand::KStyleCloneBaseCommand(KMainWindow* window, QObject* parent)
    : KTriggerCommand(window, parent)
{
    setText(tr("From file"));
    setIcon(KDrawHelper::loadIcon(QStringLiteral("change_theme_from_file")));
}

void KStyleCloneBaseCommand::onTriggered()
{
    // Posted first, so the click is counted whatever becomes of the dialog.
    postClick();
    doc_to_theme::KxDocToThemeScheduleDialog::showStyleClone(mainWindow(), entrance());
}

// Documents here have no check value and lie on no drive, so those fields stay empty.
void KStyleCloneBaseCommand::postClick() const
{
    // Without a presentation only the event is left out; onTriggered() goes on to the dialog.
    if (!getActivePresentation())
        return;
    // entry_id is the hash of a new UUID, so two clicks don't share one.
    EventArgs fields{{"event_id", "45748"},
                     {"page_name", "classpage"},
                     {"module_name", "nav_bar"},
                     {"element_name", "fromfile"},
                     {"element_type", "button"},
                     {"entry_id", QString::fromLatin1(md5Hex(QUuid::createUuid().toByteArray()))},
                     {"func_version", ovrt::info::version()},
                     {"is_login", isUserSignedIn() ? "true" : "false"},
                     {"event_time", QDateTime::currentDateTime().toString("yyyy-MM-dd hh::mm:ss")},
                     {"first_entry", entrance()},
                     {"component", "pando"}};
    for (const char* key : {"klm", "pre_klm", "integritycheckvalue", "integritycheckuuid", "cloud_file_id"})
        fields.insert(QLatin1String(key), {});
    postTelemetryEvent(QStringLiteral("pomra_changetheme_click"), fields);
}

KPandoConvertTemplateFromFileCommand::KPandoConvertTemplateFromFileCommand(KMainWindow* window, QObject* parent)
    : KStyleCloneBaseCommand(window, parent)
{
    // Replaces what the base constructor has set, and stays where nothing is delivered.
    setText(tr("Style Clone"));
    setIcon(KDrawHelper::loadIcon(QStringLiteral("zenpando_styleclone")));
    // Queued, so it runs from the event loop when the object is fully built.
    QMetaObject::invokeMethod(this, &KPandoConvertTemplateFromFileCommand::configButtonByFpc, Qt::QueuedConnection);
}

void KPandoConvertTemplateFromFileCommand::update()
{
    setEnabled(getActivePresentation() && BEAUTIFYDOCUMENT::canChangeActivePresentation());
    // The split menu of "More Theme" already holds the base command, so this button would be a
    // second way to the same dialog.
    const bool isInMenu = isUseSplitThemeCommand() && isMoreThemeTabShown();
    if (isInMenu || ovrt::oventrycontrol::isEntryNeedHide(QStringLiteral("cmd/KPandoConvertTemplateFromFileCommand")))
        setVisible(false);
}

void KPandoConvertTemplateFromFileCommand::configButtonByFpc()
{
    // The default is empty, which below means: keep what the constructor set.
    const auto delivered = [](const char* key) { return jsonString(ThemeEntriesFeature, QLatin1String(key), {}); };
    if (const QString text = delivered("buttonText"); !text.isEmpty())
        setText(text);
    const QString title = delivered("buttonTipsTitle");
    const QString content = delivered("buttonTipsContent");
    // The two go together: with a title alone the tip stays as it was.
    if (!title.isEmpty() && !content.isEmpty()) {
        setProperty("tipTitle", title);
        setProperty("tipContent", content);
        // Escaped because the tip is rich text, where "A < B" could be read as markup; the
        // properties above keep the plain words. Both places are filled by one arg(), so a "%2"
        // within the title stays as typed.
        setTip(QStringLiteral("<b>%1</b><br>%2").arg(title.toHtmlEscaped(), content.toHtmlEscaped()));
    }
    const QString url = delivered("buttonIconUrl");
    KAppIcons* icons = KAppIcons::instance();
    // An empty address ends here too, as it doesn't start with "https".
    if (!icons || !url.startsWith(QLatin1String("https")) || !ovrt::ovsafe::KProcess::checkUrl(url))
        return;
    // Connected before the address is added, so that no finished load is missed. The direct call
    // at the end serves an icon that is already there.
    connect(icons, &KAppIcons::loadIconFinished, this, &KPandoConvertTemplateFromFileCommand::applyServerIcon);
    icons->addIconUrl(IconId, url);
    applyServerIcon();
}

void KPandoConvertTemplateFromFileCommand::applyServerIcon()
{
    // This slot isn't told which icon has finished, so a null one just means that ours isn't there
    // yet. The instance was checked before the connection was made.
    if (const QIcon icon = KAppIcons::instance()->getIcon(IconId); !icon.isNull())
        setIcon(icon);
}
