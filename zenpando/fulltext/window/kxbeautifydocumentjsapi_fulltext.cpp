/*
 * Lets a page open the beautifying of the whole document at a tab of its choice.
 */
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"
#include "zenpando/fulltext/window/fulltext_entries.h"

#include <QCoreApplication>
#include <QTimer>

void KxBeautifyDocumentJsApi::openFullTextBeautifyDlg(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    // Copied out of the context now, as the lambda runs when this call is over and must not use
    // it.
    const QVariantMap from{{"source", context.getValue("source").toString()},
                           {"pomraOrigin", context.getValue("pomraOrigin").toString()}};
    const FullTextTab tab = fullTextTab(context.getValue("page").toString());
    // The window stays until it is closed; the page's call ends before.
    QTimer::singleShot(0, qApp, [from, tab] { openFullTextBeautifyDialog({{"transferData", from}}, tab); });
}
