/*
 * Shows a wand icon that starts as a still picture and becomes an animated web page if the change
 * lasts. showAnimated starts a wait of 1.5 seconds, after which loadPage creates the browser, and
 * onLoadedFinished brings the page to the front of the stack. showStill can break in at any of
 * these stages, and the still picture also remains if the page fails to load.
 */
#include "zenpando/theme/oneclick/toast/magicwand.h"

#include "host/shell/kskin.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/theme/oneclick/toast/toast_support.h"

#include <QLabel>
#include <QMovie>
#include <QStackedLayout>
#include <QWebEngineView>

MagicWand::MagicWand(QWidget* parent)
    : QWidget(parent)
    , m_stack(new QStackedLayout(this))
    , m_still(new QLabel(this))
{
    setFixedSize(slide_theme::toastIconSize("Icon"));
    QMovie movie(QStringLiteral(":/icons/magic_wand.gif"));
    movie.jumpToFrame(0);
    // Scaled in device pixels and then marked with the ratio: at a ratio of 2, an icon 20 wide
    // gets 40 pixels and is still drawn 20 wide.
    QPixmap first =
        movie.currentPixmap().scaled(size() * devicePixelRatioF(), Qt::KeepAspectRatio, Qt::SmoothTransformation);
    first.setDevicePixelRatio(devicePixelRatioF());
    m_still->setPixmap(first);
    m_stack->addWidget(m_still);

    // Starting a browser takes as long as the whole change of a small deck.
    constexpr int ShortChange = 1500; // ms
    m_wait.setSingleShot(true);
    m_wait.setInterval(ShortChange);
    connect(&m_wait, &QTimer::timeout, this, &MagicWand::loadPage);
}

void MagicWand::loadPage()
{
    m_web = new KxWebViewContainer(this);
    m_web->setAttribute(Qt::WA_TransparentForMouseEvents);
    m_stack->addWidget(m_web);
    // Both signals are connected before createBrowser is called, so neither can be missed; the
    // view is touched and the URL loaded only once the browser exists.
    connect(m_web, &KxWebViewContainer::loadFinished, this, &MagicWand::onLoadedFinished);
    connect(m_web, &KxWebViewContainer::browserCreated, this, [this] {
        m_web->getWebView()->setEnabled(false); // the keys stay the bar's
        m_web->getWebView()->page()->setBackgroundColor(
            KDrawHelper::getColorFromTheme(slide_theme::toastClass(), KDrawHelper::Prop_Background, Qt::white));
        m_web->loadURL(QStringLiteral("qrc:/web/common/magic_wand.html"));
    });
    m_web->createBrowser();
}

void MagicWand::onLoadedFinished(bool ok)
{
    // Kept even while the still picture is forced, so that a later showAnimated can switch to the
    // page at once.
    m_loaded = ok;
    if (ok && !m_stillForced)
        m_stack->setCurrentWidget(m_web);
}

void MagicWand::showStill()
{
    // Stopping the timer keeps a browser from being started; one that is already loading goes on,
    // and this flag keeps its page from coming forward.
    m_stillForced = true;
    m_wait.stop();
    m_stack->setCurrentWidget(m_still);
}

void MagicWand::showAnimated()
{
    m_stillForced = false;
    // While the browser is still loading, neither branch applies and onLoadedFinished makes the
    // switch; before that, each call starts the full wait again.
    if (m_loaded)
        m_stack->setCurrentWidget(m_web);
    else if (!m_web)
        m_wait.start();
}
