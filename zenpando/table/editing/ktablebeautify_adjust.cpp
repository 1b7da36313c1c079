/*
 * Offers to fit a table into the frame that the user dragged it to, when its texts have made it
 * differ from that. A finished drag saves the frame in the table's tags and, if the height is far
 * off, shows a popup with a mantle. Its button leads to onAutoAdjustAction, which fits the table,
 * undoes that or redoes it. The fit reads the frame from the tags and not from the popup, so
 * saving has to come first. The host's frames are in twips, the saved ones in whole points.
 */
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/table/editing/ktablebeautify.h"
#include "zenpando/table/editing/kxpandotableautoadjustcommandcontainer.h"
#include "zenpando/table/editing/table_tags.h"
#include "zenpando/table/emphasis/ktableemphasizeset.h"
#include "zenpando/table/fit/ktableadjusttip.h"
#include "zenpando/table/fit/ktablefitcontext.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/runtime/settings.h"
#include "host/shell/ikview.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using Container = KxPandoTableAutoAdjustCommandContainer;

namespace
{

// Twips in a point.
constexpr double twips = 20;
// With another key, users who have had the tips would get them again.
const QString tipsKey = QStringLiteral("table_autoadjust_tips_showed");

// The application's own name for it: to the user it is part of the resize.
QString stepName()
{
    // onAutoAdjustAction also compares this with the names of the steps to undo and redo, so the
    // fit has to be named by the same function.
    return ovrt::kCachedTr("ovo_dguil", "Resize Object", "DgUil_ResizeObject");
}

// In points; empty for a table that was never dragged.
QRectF readEndDragRect(Shape& table)
{
    // Splitting an empty value gives one part, so a table without the tag fails the count below.
    const QStringList sides = table.tags().value(TagKey::tableDraggedFrame).split('*');
    if (sides.size() != 4)
        return {};
    const QRectF frame(sides[0].toInt(), sides[1].toInt(), sides[2].toInt(), sides[3].toInt());
    // Parts that aren't numbers read as 0, and so does a side saved from less than a point. Such a
    // frame can't be fitted into.
    return frame.width() >= 1 && frame.height() >= 1 ? frame : QRectF();
}

} // namespace

HRESULT ZenPandoInterface::shapeResized(const QPoint& from, const QPoint& to, const ShapeFrames& before,
                                        const ShapeFrames& dragged, const ShapeFrames& laidOut)
{
    // Only a real drag of exactly one shape counts. All else is ignored, which isn't an error to
    // the host.
    if (from == to || before.size() != 1 || dragged.size() != 1 || laidOut.size() != 1)
        return S_OK;
    Shape* table = before.firstKey();
    KTableBeautify* tables = ZenPandoManager::instance()->getTableBeautify();
    // Each map has one entry, but that alone doesn't make it the same shape's.
    if (tables && table->table() && dragged.contains(table) && laidOut.contains(table))
        tables->tableResized(*table, before[table], dragged[table], laidOut[table]);
    return S_OK;
}

void ZenPandoInterface::closeAutoAdjustPopup()
{
    if (KTableBeautify* tables = ZenPandoManager::instance()->getTableBeautify())
        tables->closeAutoAdjustPopup();
}

void KTableBeautify::tableResized(Shape& table, const QRectF& before, const QRectF& dragged, const QRectF& laidOut)
{
    if (before.isEmpty())
        return;
    // The same size means a mere move: the offer goes and nothing is saved. If only the button is
    // switched off, the offer goes too, but the new frame is still saved below.
    if (before.size() == dragged.size() || !isSmartTableButtonShown()) {
        closeAutoAdjustPopup();
        if (before.size() == dragged.size())
            return;
    }
    if (failed(saveEndDragRects(table, dragged)) || !isSmartTableButtonShown())
        return;
    // The dragged height is turned into points, the laid out one stays in twips. Dragged to 4000
    // and laid out at 6000, this compares 201 with 300: the difference of 99 is far off where
    // dpiScaled leaves 70 as it is.
    const bool mantle = needsAutoAdjust(laidOut, dragged.height() / twips + 1);
    showAutoAdjustEntry(table, before, dragged, mantle);
    // There may be no popup, as when the active view shows another page.
    if (!mantle || !isShown(m_autoAdjust))
        return;
    m_autoAdjust->showLineFrame(dragged, Container::AfterResize);
    if (shouldShowAutoAdjustTips())
        showAutoAdjustTips();
}

// Part of the user's step: they go with it when he takes it back.
HRESULT KTableBeautify::saveEndDragRects(Shape& table, const QRectF& dragged)
{
    // Turns twips into whole points, cutting off the rest: 2010 becomes 100. A frame of 1440, 720,
    // 4000, 2000 is saved as 72*36*200*100, and readEndDragRect relies on that order.
    const auto joined = [](std::initializer_list<double> sides) {
        QStringList texts;
        for (const double side : sides)
            texts.append(QString::number(int(side / twips)));
        return texts.join('*');
    };
    KUndoTransactionGuard step(table.presentation().transactionTool(), stepName(), KUndoTransactionGuard::JoinPrevious);
    HRESULT code = table.tags().add(TagKey::tableDraggedSize, joined({dragged.width(), dragged.height()}));
    if (succeeded(code))
        code = table.tags().add(TagKey::tableDraggedFrame,
                                joined({dragged.left(), dragged.top(), dragged.width(), dragged.height()}));
    // Leaves without setSuccess, so that the step doesn't count as done with only one of the two
    // tags.
    if (failed(code))
        return code;
    step.setSuccess();
    return step.finish();
}

bool KTableBeautify::needsAutoAdjust(const QRectF& laidOut, double height) const
{
    constexpr double farOff = 70;
    // Too low counts as much as too high, and a difference equal to the limit is still near.
    return isSmartTableBubbleSwitchOn() &&
           std::abs(height - std::trunc(laidOut.height() / twips)) > std::trunc(KQUARXStyle::dpiScaled(farOff));
}

void KTableBeautify::showAutoAdjustEntry(Shape& table, const QRectF& before, const QRectF& dragged, bool mantle)
{
    IKView* view = getActiveView();
    // The popup belongs to the active view, so it can only stand beside a table on the page shown
    // there.
    if (!view || view->page() != &table.page())
        return;
    // A popup that is hidden or sits in another view isn't used again. Deleting it clears the
    // QPointer, which makes the next condition true.
    if (m_autoAdjust && (!isShown(m_autoAdjust) || m_autoAdjust->parentWidget() != &view->view()))
        delete m_autoAdjust;
    if (!m_autoAdjust)
        m_autoAdjust = new Container(view->view());
    // A popup that is still open may show the state of an earlier fit, so everything is set back
    // before it is shown again.
    m_autoAdjust->setButtonState(Container::Offered);
    m_autoAdjust->setMantle(mantle);
    m_autoAdjust->setTipsShown(false);
    m_autoAdjust->showAt(table, before, dragged);
    EventArgs args = makeEventArgs(
        {{"button_name", "entrance_button"}, {"type_name", mantle ? "mantle_entrance" : "nomantle_entrance"}});
    postTelemetryEvent(QStringLiteral("zq_beautitable_plan3_button_show"), args);
}

bool KTableBeautify::shouldShowAutoAdjustTips()
{
    if (!m_autoAdjustTipsShowed) {
        ovrt::KPluginsSettings settings;
        settings.beginGroup(QLatin1String(getModuleAppTag()));
        // Without an entry the answer is false, so the tips are due. It is kept, and the settings
        // are read once at most.
        m_autoAdjustTipsShowed = settings.value(tipsKey, false).toBool();
    }
    return !*m_autoAdjustTipsShowed;
}

void KTableBeautify::showAutoAdjustTips()
{
    if (isShown(m_autoAdjust))
        m_autoAdjust->showTipsBubble();
    // Set even if no bubble could be shown. Both places are needed: this one answers for the rest
    // of the session, the settings for later ones.
    m_autoAdjustTipsShowed = true;
    ovrt::KPluginsSettings settings;
    settings.beginGroup(QLatin1String(getModuleAppTag()));
    settings.setValue(tipsKey, true);
    postEventWithPluginVersion(QStringLiteral("zq_beautitable_plan3_bubble_show"));
}

void KTableBeautify::closeAutoAdjustPopup()
{
    if (m_autoAdjust)
        m_autoAdjust->closeUnlessBusy();
}

void KTableBeautify::refreshAutoAdjustContainer()
{
    if (!isShown(m_autoAdjust))
        return;
    // The current table follows the selection, so it may be another one than the popup was opened
    // for.
    if (const Shape* table = currentTable())
        m_autoAdjust->refresh(*table);
    else
        m_autoAdjust->close();
}

bool KTableBeautify::onAutoAdjustAction(int buttonState)
{
    if (buttonState == Container::Offered)
        return succeeded(autoAdjustTable());
    const Shape* table = currentTable();
    if (!table)
        return false;
    // Only its own step: the user may have done something else since.
    TransactionTool& steps = table->presentation().transactionTool();
    // If the fit was step 12 and the user has typed since, the top step is another one and nothing
    // is undone. Comparing with S_OK also rules out success codes such as S_FALSE.
    if (buttonState == Container::Applied)
        return steps.topStep() == m_fitStep && steps.undoName() == stepName() && steps.undo() == S_OK;
    if (steps.redoCount() == 0 || steps.redoName() != stepName() || steps.redo() != S_OK)
        return false;
    // Noted anew, or the next press on the button wouldn't recognise the step as its own.
    m_fitStep = steps.topStep();
    return true;
}

HRESULT KTableBeautify::autoAdjustTable()
{
    Shape* table = currentTable();
    const QRectF frame = table ? readEndDragRect(*table) : QRectF();
    if (frame.isEmpty())
        return E_FAIL;
    // A request to cancel that is left from an earlier fit would otherwise reach this one.
    setTableFitCancelRequested(false);
    _Presentation& presentation = table->presentation();
    // Taken before the fit, because the reference can't tell whether the presentation still exists
    // afterwards.
    const std::weak_ptr<const void> life = presentation.transactionTool().life();
    const std::unique_ptr<KTableAdjustTip> tip = KTableAdjustTip::over(*table, frame);
    if (tip)
        tip->showLater();
    // The saved frame goes back from points to twips: 72, 36 becomes 1440, 720.
    if (isShown(m_autoAdjust))
        m_autoAdjust->showLineFrame({frame.topLeft() * twips, frame.size() * twips}, Container::WhileFitting);
    const LongOperation operation(kxApp->coreApplication(), kxApp->deferredEvents());
    // Everything inside is one step under the name of the resize, so a single undo takes back the
    // fit, the frame, the tag and the copies.
    const HRESULT code = inStep(presentation, stepName(), [&] {
        HRESULT code = ZenPandoManager::instance()->getTableFitContext()->fitTableIntoRect(table, frame);
        // The frame is set after the fit, once the contents have been made to suit it.
        if (succeeded(code))
            code = table->setFrame(frame);
        if (succeeded(code))
            code = table->tags().add(TagKey::tableIsAdjusted, QStringLiteral("1"));
        // The copies come last, since they show the finished table. After a failure they are left
        // alone and its code is returned; if only they fail, the result is E_FAIL.
        return failed(code) || KTableEmphasizeSet::reapplyAll(table) ? code : E_FAIL;
    });
    // The life is checked before the presentation is touched. A failed fit keeps the former
    // number.
    if (succeeded(code) && !life.expired())
        m_fitStep = presentation.transactionTool().topStep();
    return code;
}
