// What the application's buttons call.
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"

#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/fulltext/window/fulltext_entries.h"
#include "zenpando/web/utils/telemetry.h"

#include <QSplitter>

#include <algorithm>

namespace
{

void reportClick(const QString& button, const QString& pathId)
{
    EventArgs values = makeEventArgs({{"btn_name", button}, {"path_id", pathId}, {"version", "2"}});
    postTelemetryEvent("zq_sm_btn_click", values);
}

} // namespace

// The unnamed flag has no effect here.
void ZenPandoInterface::onSmartBeautifyEntrance(const RecognitionSnapshot* snapshot, bool, bool fromList,
                                                const QString& entrance)
{
    ZenPandoManager::instance()->getSmartBeautifyService()->onSmartBeautifyEntrance(snapshot, fromList, entrance);
}

void ZenPandoInterface::onFullTextBeautifyButtonClicked(const QString& source, const QString& button)
{
    ZenPandoManager::instance()->getSmartBeautifyService()->onFullTextBeautifyButtonClicked(source, button);
}

void ZenPandoInterface::smartLayoutCounts(int* typeOne, int* typeZero)
{
    const auto& infos = ZenPandoManager::instance()->getSmartBeautifyService()->smartBeautifyInfos();
    // Either pointer may be null, and that count is skipped. The capture copies type under its own
    // name, because a lambda can't capture a structured binding directly before C++20.
    for (const auto& [type, count] : {std::pair(1, typeOne), std::pair(0, typeZero)})
        if (count)
            *count = int(std::count_if(infos.begin(), infos.end(), [type = type](const SmartBeautifyInfo& info) {
                return info.featureName == "smartlayout" && info.smartLayoutType == type;
            }));
}

void KxSmartBeautifyService::onSmartBeautifyEntrance(const RecognitionSnapshot* snapshot, bool fromList,
                                                     const QString& source)
{
    // Without a slide view in the current window there is nothing to open, and the click ends
    // here.
    auto* view = qobject_cast<KxView*>(BEAUTIFYDOCUMENT::findMainWindowFrameWidget(IKView::SlideFrame));
    if (!view)
        return;
    // value() returns an empty record for an unknown view and doesn't add one.
    KxSmartBeautifyPane* pane = m_views.value(view).pane;
    // An open pane makes the same button a close button. isHidden() tells whether the pane itself
    // was hidden, so one in a window that is out of sight still counts as open.
    if (pane && !pane->isHidden())
        return pane->onHiddenButtonClicked(fromList ? "list_close" : "click");

    // Sent before the checks below, and without a path id, as a new one may be made only further
    // down.
    reportClick("list_entrance", {});
    auto* splitter = nearestOf<QSplitter>(view);
    // The record must exist already, since m_views[view] below would otherwise add one that isn't
    // removed with its view.
    if (!m_views.contains(view) || !splitter)
        return;
    if (!fromList)
        reportClick("entrance", pathId(view, true));
    view->finishInput(); // written later, it would close the pane again
    // A hidden pane is used again. Otherwise a new one is made beside the splitter's second widget
    // and stored as a QPointer, which turns null when the pane is destroyed.
    if (pane)
        pane->showPane(snapshot);
    else
        m_views[view].pane = pane = new KxSmartBeautifyPane(*splitter, *view, splitter->widget(1), snapshot);
    // Comes last, because the properties go to the pane's web widget and so need the pane.
    if (!source.isEmpty())
        pane->setTransferData({{"transferData", QVariantMap{{"source", source}}}});
}

void KxSmartBeautifyService::onFullTextBeautifyButtonClicked(const QString& source, const QString& button)
{
    // Opens at the Skin tab and hands over the source in the same form as the pane gets it.
    openFullTextBeautifyDialog({{"transferData", QVariantMap{{"source", source}}}}, FullTextTab::Skin);
    EventArgs values = makeEventArgs({{"btn_name", button}, {"source", source}});
    postTelemetryEvent("zq_fulltextbeauty_button_click", values);
}
