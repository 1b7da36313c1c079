#include "zenpando/fulltext/dialog/kxfulltextbeautifywebview.h"

#include "host/runtime/settings.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/fulltext/dialog/kxfulltextbeautifyjsapi.h"
#include "zenpando/fulltext/dialog/kxfulltextuploadfilewidget.h"
#include "zenpando/fulltext/engine/sdk/kxfullbeautifysdkcontroller.h"
#include "zenpando/web/kwebresourcelocator.h"

#include <QCursor>
#include <QGuiApplication>
#include <QScreen>

#include <algorithm>

namespace
{

constexpr int longestLoad = 20000; // ms

QSize sizeUnderMouse()
{
    const QScreen* screen = QGuiApplication::screenAt(QCursor::pos());
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    return KxFulltextBeautifyWebView::sizeOn(screen->availableGeometry().size() / KQUARXStyle::dpi());
}

} // namespace

QSize KxFulltextBeautifyWebView::sizeOn(const QSize& screen)
{
    constexpr int low = 768, high = 1200, lowest = 680, highest = 1020;
    constexpr int broad = 1600, narrowWidth = 1000, broadWidth = 1500;
    const double share = std::clamp(double(screen.height() - low) / (high - low), 0.0, 1.0);
    return {screen.width() >= broad ? broadWidth : narrowWidth, int(lowest + share * (highest - lowest))};
}

KxFulltextBeautifyWebView::KxFulltextBeautifyWebView(QWidget* parent, const QString& pageUrl,
                                                     const QVariantMap& parameters)
    : KxCommonWebDialog(
          [this](KxWebViewContainer* container, QWidget*) -> ovolite::KxCommonJsApi* {
              auto* api = new KxFullTextBeautifyJsApi(container);
              api->setSdkController(m_controller);
              api->setClientSize(size());
              connect(api, qOverload<>(&KPomraCommonJsApi::showView), this, [this] {
                  m_isPageShown = true;
                  m_patience.stop();
                  emit pageShown();
              });
              return api;
          },
          parent, sizeUnderMouse().width(), sizeUnderMouse().height(), true, true)
    , m_pageUrl(pageUrl)
    , m_parameters(parameters)
    , m_uploadPage(new KxFullTextUploadFileWidget)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setWindowTitle(tr("Beautify document"));
    setErrorPage(makeErrorUrlBuilder(1, true));
    setWaitingWidget(m_uploadPage);
    m_patience.setSingleShot(true);
    connect(&m_patience, &QTimer::timeout, m_uploadPage, &KxFullTextUploadFileWidget::showError);
    connect(m_uploadPage, &KxFullTextUploadFileWidget::retry, this, &KxFulltextBeautifyWebView::uploadFileRetry);
}

void KxFulltextBeautifyWebView::loadPage(kxFullBeautifySdkController* controller)
{
    m_controller = controller;
    m_uploadPage->setProgress(100);
    m_patience.start(ovrt::KPluginsSettings().value(QStringLiteral("webwidget/timeout"), longestLoad).toInt());
    if (webWidget()->webViewContainer())
        return webWidget()->reload(m_pageUrl, {});
    init(m_pageUrl, m_parameters, QStringLiteral("full_beautify_dialog"), false);
    webWidget()->webViewContainer()->disableScrollBar();
}
