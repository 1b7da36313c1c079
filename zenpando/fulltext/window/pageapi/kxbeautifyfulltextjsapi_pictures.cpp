// The pictures of slides that the page shows, and how long it waits for them.
#include "zenpando/fulltext/window/pageapi/kxbeautifyfulltextjsapi.h"

#include "host/document/presentation.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"

using Guard = KxBeautifyFullTextGuard;

// The page has the first slide before its script runs.
void KxBeautifyFullTextJsApi::showFirstSlide()
{
    constexpr int width = 309;
    constexpr int usualHeight = 173;
    _Presentation* presentation = m_controller->sourcePresentation();
    const QSizeF page =
        presentation ? QSizeF(presentation->pageSetup().width(), presentation->pageSetup().height()) : QSizeF();
    // Keeps the proportions of the page: 960 by 540 gives 173, and 720 by 540 gives 231, both
    // rounded down. The check for an empty size also prevents a division by zero when there is no
    // document.
    const int height = page.isEmpty() ? usualHeight : int(page.height() * width / page.width());
    saveImageAsync(m_controller->sourceSlideThumbnail(1, {width, height}), "png")
        .finally(this, [this](const Settled<QString>& address) {
            // The container may be gone when the picture is ready. A failed picture leaves an
            // empty address. The variable is set directly, as notify() would wait for the script.
            if (webViewContainer())
                webViewContainer()->executeJavaScript("window.thumbnail=\"" + address.valueOr({}) + '"');
        });
}

Future<QString> KxBeautifyFullTextJsApi::makeSlideImage(int slideIndex, const QSize& size, const QString& format,
                                                        bool isUsersSlide)
{
    // Ends when the picture is asked for, not when it is there; onThumbnailDelivered() ends the
    // next stage then. Later requests change nothing.
    if (isUsersSlide && slideIndex == 1)
        m_guard.stop(Guard::OriginalFetched);
    return saveImageAsync(isUsersSlide ? m_controller->sourceSlideThumbnail(slideIndex, size)
                                       : m_controller->workingSlideThumbnail(slideIndex, size),
                          format);
}

void KxBeautifyFullTextJsApi::getSlideThumbnail(KxWebViewJSContext& context)
{
    const int slideIndex = context.getValue("index").toInt();
    const QSize size(context.getValue("width").toInt(), context.getValue("height").toInt());
    constexpr int largest = 8192;
    if (slideIndex < 1)
        return refuse(context, "parameter of index is invalid");
    // 1 to 8192 pass. Sizes are checked before they are remembered below.
    if (size.width() < 1 || size.width() > largest)
        return refuse(context, "parameter of width is invalid");
    if (size.height() < 1 || size.height() > largest)
        return refuse(context, "parameter of height is invalid");

    // onProgressChanged() makes its pictures in this size, so the latest valid request decides,
    // also one for an original slide.
    m_thumbnailSize = size;
    // Any other type, or none, means the working copy.
    const bool isUsersSlide = context.getValue("type").toString() == QLatin1String("original");
    const QString callback = context.getValue("callback").toString();
    makeSlideImage(slideIndex, size, context.getValue("format", "png").toString(), isUsersSlide)
        .finally(this, [=, this](const Settled<QString>& address) {
            // A failed picture is answered with "ok" and an empty address.
            answerPage(callback, {{"callstatus", "ok"}, {"result", address.valueOr({})}});
            onThumbnailDelivered(isUsersSlide, slideIndex);
        });
}

bool KxBeautifyFullTextJsApi::isThemeChanged() const
{
    QString text;
    // The flag is set as a number but read back as text.
    return m_themeEvent->value("is_change_theme", &text) && text == QLatin1String("1");
}

void KxBeautifyFullTextJsApi::onProgressChanged(int slideIndex, Controller::Status status)
{
    const bool isTheme = status == Controller::Thematizing;
    if (slideIndex == 1)
        m_guard.stop(isTheme ? Guard::ThemeFirstFinished : Guard::BeautyFirstFinished);
    if (!isTheme)
        setSaveState(true); // what is there can be kept

    // Read once and copied, so the event names the type that the choice below was based on.
    const QString type = m_controller->slideType(slideIndex);
    // Also used without a picture: the path is then empty, but the delivery still counts for the
    // timers.
    const auto tellReady = [this, slideIndex, type](const QString& address) {
        onThumbnailDelivered(false, slideIndex);
        notify("pageready", {{"index", slideIndex}, {"path", address}, {"type", type}, {"stage", "beautifying"}});
    };
    // Text slides wait for their own design; the others are done when they have the theme.
    const bool isText = type == QLatin1String("text");
    // With a new theme each slide gets one picture: a text slide in the beautifying pass, any
    // other in the theme pass. Without a new theme there is no earlier picture, so the others get
    // theirs while beautifying.
    if ((isTheme && isText) || (!isTheme && !isText && isThemeChanged()))
        return tellReady({});
    makeSlideImage(slideIndex, m_thumbnailSize, "jpeg", false)
        .finally(this, [tellReady](const Settled<QString>& address) { tellReady(address.valueOr({})); });
}

void KxBeautifyFullTextJsApi::onThumbnailDelivered(bool isUsersSlide, int slideIndex)
{
    if (isUsersSlide) {
        if (slideIndex == 1)
            m_guard.stop(Guard::OriginalGenerated);
        return;
    }
    // With a new theme, the first delivery of slide 1 ends the theme's stage and the next one the
    // beautifying stage. Without one, the first delivery already ends the latter.
    if (slideIndex == 1)
        m_guard.stop(isThemeChanged() && m_guard.isRunning(Guard::ThemeFirstFetched) ? Guard::ThemeFirstFetched
                                                                                     : Guard::BeautyFirstFetched);
    // Deliveries count only from the one that ended the stage above, as the increment isn't
    // reached before. With 12 slides the twelfth of them ends the last stage.
    if (!m_guard.isRunning(Guard::BeautyFirstFetched) && ++m_deliveredThumbnails == m_controller->slideCount())
        m_guard.stop(Guard::BeautyFetched);
}

void KxBeautifyFullTextJsApi::renderingSlideThumbnail(KxWebViewJSContext& context)
{
    const int type = context.getValue("rendering_type", -1).toInt();
    // This number begins the pause and gets no answer. For a blank document nothing is offered, so
    // beginRun() subtracts nothing.
    if (type == Guard::StartOffered) {
        if (!m_isBlank)
            m_guard.offerStart();
        return;
    }
    // A missing type is -1, which the guard doesn't know, so the answer is "fail".
    setResult(context, QVariant(m_guard.stopPageTiming(type) ? QStringLiteral("success") : QStringLiteral("fail")));
}
