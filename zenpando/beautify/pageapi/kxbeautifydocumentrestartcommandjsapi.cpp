/*
 * Puts a step before the calls of a gallery page that insert slides, log in or open a new widget:
 * the popup around the page is closed first, and then the base class does the work with the same
 * context. For login and navigation the gallery command is also told to detach its popup widget.
 * Apart from this it holds the name of one page function, which the page registers and
 * notifySlideChange calls.
 */
#include "zenpando/beautify/pageapi/kxbeautifydocumentrestartcommandjsapi.h"

#include "zenpando/web/webgallery.h"

KxBeautifyDocumentRestartCommandJsApi::KxBeautifyDocumentRestartCommandJsApi(KxWebViewContainer* container,
                                                                             QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
{
    setShowDownloadWindow(true);
}

void KxBeautifyDocumentRestartCommandJsApi::detachFromPopup()
{
    closeSurroundingPopup(); // without its page it would stand there empty
    // The cast gives null when the command is missing or of another kind; the popup has been
    // closed by then and nothing is detached.
    if (auto* gallery = qobject_cast<KxBeautifyDocumentWebGalleryRestartCommand*>(command()))
        gallery->detachPopupWidget();
}

void KxBeautifyDocumentRestartCommandJsApi::login(KxWebViewJSContext& context)
{
    detachFromPopup();
    KxBeautifyDocumentJsApi::login(context);
}

void KxBeautifyDocumentRestartCommandJsApi::navigateOnNewWidget(KxWebViewJSContext& context)
{
    detachFromPopup();
    KxBeautifyDocumentJsApi::navigateOnNewWidget(context);
}

void KxBeautifyDocumentRestartCommandJsApi::navigateOnNewWidgetCef(KxWebViewJSContext& context)
{
    detachFromPopup();
    KxBeautifyDocumentJsApi::navigateOnNewWidgetCef(context);
}

void KxBeautifyDocumentRestartCommandJsApi::insertOnlineSlide(KxWebViewJSContext& context)
{
    closeSurroundingPopup(); // which lets the page go
    KxBeautifyDocumentJsApi::insertOnlineSlide(context);
}

void KxBeautifyDocumentRestartCommandJsApi::insertRecentSlide(KxWebViewJSContext& context)
{
    closeSurroundingPopup(); // which lets the page go
    KxBeautifyDocumentJsApi::insertRecentSlide(context);
}

void KxBeautifyDocumentRestartCommandJsApi::insertOnlineSlideByUrl(KxWebViewJSContext& context)
{
    closeSurroundingPopup(); // which lets the page go
    KxBeautifyDocumentJsApi::insertOnlineSlideByUrl(context);
}

void KxBeautifyDocumentRestartCommandJsApi::insertMultiOnlineSlideByType(KxWebViewJSContext& context)
{
    closeSurroundingPopup();
    KxBeautifyDocumentJsApi::insertMultiOnlineSlideByType(context);
}

void KxBeautifyDocumentRestartCommandJsApi::registeredNotifySlideChange(KxWebViewJSContext& context)
{
    // Only one name is held, so a later registration replaces the earlier one.
    m_slideChangeCallback = context.getValue("callback").toString();
}

void KxBeautifyDocumentRestartCommandJsApi::notifySlideChange()
{
    callbackToJS(m_slideChangeCallback, {});
}
