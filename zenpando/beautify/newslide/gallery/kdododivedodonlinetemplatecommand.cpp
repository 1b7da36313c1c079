/*
 * Opens the full-text window on its skin tab from two commands, and shows or hides menu entries by
 * what the installation supports. The registering starts while the static objects are built: the
 * factory items name the commands, and the Callbacks object hands runAtLoad the functions that set
 * the visibility callbacks. A click goes to telemetry and to the window under the same source
 * word.
 */
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplatecommand.h"

#include "host/addons/runatload.h"
#include "host/runtime/configvalues.h"
#include "host/shell/commoncallback.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/fulltext/window/fulltext_entries.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/telemetry.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KDododIvedodOnlineTemplateCommand, KxMainWindow> menuItem("KDododIvedodOnlineTemplateCommand");
const KCommandFactoryItem<KDododIvedodMoreOnlineTemplateCommand, KxMainWindow>
    moreItem("KDododIvedodMoreOnlineTemplateCommand");

// A command shows where all the wanted things are there and the unwanted ones aren't.
void showWith(const QString& callback, const QStringList& wanted, const QStringList& unwanted)
{
    // The lambda copies both lists, because it is called after this function's arguments are gone.
    // An empty unwanted list hides nothing, since none_of is true of it.
    commoncallback::registerCallback(callback, [=](KCommand& command) {
        const auto isThere = [](const QString& key) { return ovrt::ovcmc::support(key); };
        command.setVisible(std::all_of(wanted.begin(), wanted.end(), isThere) &&
                           std::none_of(unwanted.begin(), unwanted.end(), isThere));
        return false;
    });
}

// Exists for its constructor alone. The lambdas copy the strings, which are gone once the
// constructor returns.
const struct Callbacks {
    Callbacks()
    {
        const QString online = QStringLiteral("OnlineFeatures");
        const QString intranet = QStringLiteral("IntranetVersion");
        const QString more = QStringLiteral("PandoAssistOnlineMoreTemplate");
        runAtLoad(
            [=] {
                showWith(QStringLiteral("ZenPandoDododIvedodOnlineTemplateMenuEntry"), {online}, {intranet});
                // The same text serves as the callback's name and as a feature that must be
                // supported.
                showWith(more, {online, more}, {intranet});
                showWith(QStringLiteral("PandoPopSlideDesign"), {online}, {});
            },
            [=] {
                // Empty callbacks replace the three set above; a name added there belongs here
                // too.
                for (const QString& name : {QStringLiteral("ZenPandoDododIvedodOnlineTemplateMenuEntry"), more,
                                            QStringLiteral("PandoPopSlideDesign")})
                    commoncallback::registerCallback(name, {});
            });
    }
} callbacks;

void postClick(const QString& source)
{
    EventArgs click = makeEventArgs({{"btn_name", source}, {"source", source}});
    postTelemetryEvent(QStringLiteral("zq_fulltextbeauty_button_click"), click);
}

} // namespace

// All three conditions have to hold, so a missing window or a mode without editing is enough to
// grey the entry out.
void KDododIvedodOnlineTemplateCommand::update()
{
    setEnabled(activePresentationAllowsEditing() && canEditInCurrentMode() && getActiveSubWindow());
}

void KDododIvedodOnlineTemplateCommand::openDialog()
{
    // The source travels twice, flat and under "transferData". The copy is made before the
    // insertion, so the nested map holds just the two source values.
    const QVariantMap source{{"source", "right_click"}, {"sub_source", property("_LOGIN_POS_").toString()}};
    QVariantMap parameters = source;
    parameters.insert("transferData", source);
    openFullTextBeautifyDialog(parameters, FullTextTab::Skin);
    postClick(QStringLiteral("right_click"));
}

// Gives way to the tab of themes: while that is shown, the button is both hidden and disabled.
void KDododIvedodMoreOnlineTemplateCommand::update()
{
    setVisible(!isMoreThemeTabShown());
    setEnabled(!isMoreThemeTabShown() && getActiveSubWindow() && canChangeActivePresentation());
}

void KDododIvedodMoreOnlineTemplateCommand::onTriggered()
{
    postClick(QStringLiteral("morede"));
    openFullTextBeautifyDialog({{"source", "morede"}, {"transferData", QVariantMap{{"source", "morede"}}}},
                               FullTextTab::Skin);
}
