/*
 * Answers the calls of the table page by turning its arguments into calls of the shared
 * KTableBeautify and sending the outcome back. A preview applies a choice inside an open
 * transaction and remembers it in m_shown. When the page then sets a choice, keepShown() compares
 * the two: an equal one is kept as it stands, a different one is rolled back and the new choice
 * applied. Other calls that change the table drop the preview first, so that they start from the
 * real state of the document.
 */
#include "zenpando/table/editing/kxtablejsapi.h"

#include "host/runtime/language.h"
#include "zenpando/beautify/apply/kxoppreviewadapter.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/table/editing/ktablebeautify.h"

namespace
{

const KJsApiFactoryItem<KxTableJsApi> item("smartTable");

// Fetched anew for each call, so no pointer to the module's object is held between calls of the
// page.
KTableBeautify& tables()
{
    return *ZenPandoManager::instance()->getTableBeautify();
}

// Ends the preview without keeping its changes; the second argument is the one that keepShown()
// sets to true to keep them.
void dropPreview()
{
    ZenPandoManager::instance()->endOpPreview(false, false);
}

QVariantMap answer(bool ok)
{
    return {{"isOk", ok}};
}

// The arguments that make the difference, whatever else a page sends along.
QVariantMap skinChoice(const KxWebViewJSContext& context)
{
    // Previewing and setting both build their map here, with the same keys and converted types, so
    // that keepShown() can compare them with ==. A key added here takes part in that comparison.
    return {{"skinIdx", context.getValue("skinIdx").toInt()},
            {"colorIdx", context.getValue("colorIdx").toString()},
            {"rgbs", context.getValue("rgbs").toList()}};
}

QVariantMap emphasisChoice(const KxWebViewJSContext& context)
{
    return {{"row", context.getValue("row").toInt()}, {"id", context.getValue("id").toInt()}};
}

bool applySkin(const QVariantMap& choice, bool withUndo)
{
    return tables().setSkin(choice["skinIdx"].toInt(), choice["colorIdx"].toString(), choice["rgbs"].toList(),
                            withUndo);
}

bool applyEmphasis(const QVariantMap& choice)
{
    return tables().setEmphasize(choice["row"].toInt(), choice["id"].toInt(), {});
}

} // namespace

void KxTableJsApi::getSkinInfo(KxWebViewJSContext& context)
{
    // The starting values are -1, so an index that the call leaves unwritten does not look like
    // the valid index 0.
    int skin = -1;
    int onekeySkin = -1;
    QString colorIndex;
    if (tables().getSkinInfo(&skin, &onekeySkin, &colorIndex))
        setResult(context, QVariantMap{{"skinIdx", skin}, {"colorIdx", colorIndex}, {"onekeySkinIdx", onekeySkin}});
}

// True when this very choice is on the slide already: it stays, as a step of its own. Any other goes.
bool KxTableJsApi::keepShown(const QVariantMap& choice)
{
    ZenPandoManager* module = ZenPandoManager::instance();
    const KxOpPreviewAdapter* preview = module->opPreviewAdapter();
    // An empty m_shown never matches, so a preview whose change failed is not kept. The
    // transaction is tested as well, because m_shown may outlast a preview that was ended
    // elsewhere, as by dropPreview().
    const bool isShown = preview && preview->hasTransaction() && !m_shown.isEmpty() && m_shown == choice;
    // Cleared before the preview ends, so one preview can be kept only once.
    m_shown.clear();
    module->endOpPreview(false, isShown);
    return isShown;
}

void KxTableJsApi::setSkin(KxWebViewJSContext& context)
{
    const QVariantMap choice = skinChoice(context);
    // The order inside || matters: keepShown() has always ended the preview before applySkin()
    // starts, and applySkin() is skipped if the shown skin was kept. This time the undo step is
    // asked for, since no preview provides one.
    setResult(context, answer(keepShown(choice) || applySkin(choice, true)));
}

void KxTableJsApi::onekeyStructBeautify(KxWebViewJSContext& context)
{
    dropPreview();
    const QPointer<KxTableJsApi> self(this); // the document may be closed meanwhile, and the page with it
    const int onekeySkin = context.getValue("onekeySkinIdx").toInt();
    const bool ok =
        tables().onekeyStructBeautify(context.getValue("skinIdx").toInt(), onekeySkin,
                                      context.getValue("colorIdx").toString(), context.getValue("rgbs").toList(), true);
    // After the long call this object may be gone; the guard prevents setResult() from being
    // called on a deleted one.
    if (self)
        setResult(context, ok ? QVariantMap{{"isOk", true}, {"onekeySkinIdx", onekeySkin}} : answer(false));
}

void KxTableJsApi::getPreviewEmphasizeInfo(KxWebViewJSContext& context)
{
    int row = -1;
    const bool ok = tables().getSelectedRow(&row);
    // The row is sent even if "isOk" is false; it is then -1 unless the call wrote something else.
    setResult(context, QVariantMap{{"isOk", ok}, {"emphasizeRow", row}});
}

void KxTableJsApi::getEmphasizeInfo(KxWebViewJSContext& context)
{
    int style = 0;
    int row = 0;
    int rowCount = 0;
    int columnCount = 0;
    int ignored = 0;
    // The table is asked for its size only if the emphasis could be read. Of the four numbers only
    // the column count is wanted, so the others share one variable.
    const bool ok = tables().getEmphasizeInfo(&style, &row, &rowCount) &&
                    tables().getTableInfo(&ignored, &columnCount, &ignored, &ignored);
    setResult(context, ok ? QVariantMap{{"isOk", true},
                                        {"rowCnt", rowCount},
                                        {"columnCnt", columnCount}, // of a single one no row can stand out
                                        {"currentRow", row},
                                        {"id", style}}
                          : answer(false));
}

void KxTableJsApi::setEmphasize(KxWebViewJSContext& context)
{
    const QVariantMap choice = emphasisChoice(context);
    setResult(context, answer(keepShown(choice) || applyEmphasis(choice)));
}

void KxTableJsApi::clearEmphasize(KxWebViewJSContext& context)
{
    dropPreview();
    setResult(context, answer(tables().clearEmphasize({})));
}

void KxTableJsApi::beginOpPreview(KxWebViewJSContext& context)
{
    m_shown.clear();
    dropPreview(); // what was typed is final before the next one begins
    tables().finishInput();
    // A call without arguments only ends the running preview and finishes the input; it starts
    // nothing and sets no result.
    if (context.arguments().isEmpty())
        return;
    const bool isEmphasis = context.getValue("type").toString() == QLatin1String("emphasize");
    const QVariantMap choice = isEmphasis ? emphasisChoice(context) : skinChoice(context);
    // A skin without a colour index or colours is refused before a transaction opens, so there is
    // nothing to roll back.
    if (!isEmphasis && (choice["colorIdx"].toString().isEmpty() || choice["rgbs"].toList().isEmpty()))
        return setResult(context, answer(false));
    const QString step =
        isEmphasis ? ovrt::kCachedTr("zenpando_translate", "set table emphasis", "ZenBeautify_TableEmphaszie")
                   : ovrt::kCachedTr("zenpando_translate", "change table skin", "ZenBeautify_ChangeTableSkin");
    ZenPandoManager::instance()->beginOpPreview(this, {}, step)->beginPreviewStep();
    // The skin is applied without an undo step of its own, because the preview opened above
    // already carries the step's name.
    const bool ok = isEmphasis ? applyEmphasis(choice) : applySkin(choice, false);
    // After a failure the preview stays open but m_shown stays empty, so the next setSkin() or
    // setEmphasize() rolls it back and applies its choice afresh.
    if (ok)
        m_shown = choice;
    setResult(context, answer(ok));
}
