/*
 * Brings the various ways to ask for beautifying together in openFullTextBeautifyDialog(), which
 * chooses between the local window and the online dialog. Tabs come in as numbers or names and are
 * turned into the enum first, with the first tab for whatever is unknown.
 */
#include "zenpando/fulltext/window/fulltext_entries.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/fulltext/dialog/fulltext_web_dialog.h"
#include "zenpando/fulltext/window/kxbeautifyfulltextdialog.h"
#include "zenpando/web/utils/telemetry.h"

#include <array>

namespace
{

constexpr int WindowSwitchItem = 62135;

const std::array<QString, 4>& tabNames()
{
    // In the order of FullTextTab, as positions here are cast to the enum and back.
    static const std::array<QString, 4> names{"skin", "layout", "color", "font"};
    return names;
}

// The places that have several entries name the one that was used.
QString sourceOf(const QVariantMap& parameters)
{
    const QVariantMap data = parameters.value("transferData").toMap();
    const QString source = data.value("source").toString();
    // "ribbon" with "item" gives "ribbon_item"; "list" stays "list" whatever the entry is.
    const QString entry = data.value("sub_source").toString();
    if (entry.isEmpty() || (source != QLatin1String("ribbon") && source != QLatin1String("right_click")))
        return source;
    return source + '_' + entry;
}

} // namespace

FullTextTab fullTextTab(int index)
{
    return index >= 0 && index < int(tabNames().size()) ? FullTextTab(index) : FullTextTab::Skin;
}

FullTextTab fullTextTab(const QString& name)
{
    const auto found = std::find(tabNames().begin(), tabNames().end(), name);
    // An unknown name ends at position 4, one past the last, which the other overload turns into
    // the first tab.
    return fullTextTab(int(found - tabNames().begin()));
}

QString fullTextTabName(FullTextTab tab)
{
    return tabNames()[size_t(tab)];
}

void openFullTextBeautifyDialog(const QVariantMap& parameters, FullTextTab tab)
{
    // The switch counts as on when it isn't configured. The other tabs go online regardless of it.
    if (tab == FullTextTab::Skin && jsonBool(WindowSwitchItem, "isShowNewFullTextBeautifyDialog", true))
        openAiFullTextBeautifyWindow(sourceOf(parameters));
    else
        openFullTextWebDialog(parameters, tab);
}

void openFullTextBeautifyBySource(const QString& source)
{
    openFullTextBeautifyDialog({{"transferData", QVariantMap{{"source", source}}}}, FullTextTab::Skin);
    // For a signed-in user this is reached after the local window has closed, since opening it
    // blocks.
    EventArgs values = makeEventArgs({{"btn_name", source}, {"source", source}, {"entrance_type", "change_style"}});
    postTelemetryEvent("zq_fulltextbeauty_button_click", values);
}

void ZenPandoManager::openFullTextBeautify(const QVariantMap& parameters, int tab)
{
    openFullTextBeautifyDialog(parameters, fullTextTab(tab));
}

void ZenPandoManager::openFullTextBeautify(const QVariantMap& parameters, const QString& tab)
{
    openFullTextBeautifyDialog(parameters, fullTextTab(tab));
}
