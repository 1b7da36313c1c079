#include "host/web/kxcommonwebwidget.h"

#include "host/document/presentation.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/web/kxwebviewcontainer.h"
#include "host/web/pagedrag.h"

#include <QGuiApplication>
#include <QShortcut>
#include <QVBoxLayout>
#include <QWebEnginePage>
#include <QWebEngineView>

namespace ovolite
{

KxCommonWebWidget::KxCommonWebWidget(QWidget* parent)
    : QWidget(parent)
    , m_stack(new QStackedLayout(this))
{
}

KxCommonWebWidget::~KxCommonWebWidget() = default;

void KxCommonWebWidget::init(const QString& url, const QString&, bool, int flag)
{
    m_url = url;
    m_flag = flag;
    m_container = new KxWebViewContainer(this);
    m_stack->addWidget(m_container);
    if (!m_waiting)
        setWaitingWidget(createWaitingWidget());
    showWaiting();

    connect(m_container, &KxWebViewContainer::browserCreated, this, [this] {
        KxWebViewHost::addInstance(m_container, m_flag);
        onBrowserCreated();
    });
    connect(m_container, &KxWebViewContainer::loadFinished, this, &KxCommonWebWidget::tellLoaded);
    m_container->createBrowser();
}

void KxCommonWebWidget::setWaitingWidget(QWidget* waiting)
{
    m_waiting = waiting;
    if (m_waiting)
        m_stack->addWidget(m_waiting);
    showWaiting();
}

void KxCommonWebWidget::load()
{
    if (!m_container->loadURL(m_url)) // an address that is never opened
        tellLoaded(false);
}

void KxCommonWebWidget::tellLoaded(bool ok)
{
    const QPointer<KxCommonWebWidget> self(this);
    onLoadedFinishedWithCode(ok, ok ? 0 : -1);
    if (self)
        emit loadFinished(ok);
}

KxWebViewContainer* KxCommonWebWidget::webViewContainer() const
{
    return m_container;
}

void KxCommonWebWidget::reload(const QString& url, const QString&)
{
    m_url = url;
    m_errorPage = false;
    showWaiting();
    if (m_container && m_container->hasBrowser())
        load();
}

void KxCommonWebWidget::onBrowserCreated()
{
    useJsApi(createJsApi());
    initWebView();
    load();
}

void KxCommonWebWidget::useJsApi(KxCommonJsApi* api)
{
    m_api = api;
    if (!m_api) {
        m_container->setApi(nullptr);
        return;
    }
    if (!m_api->parent())
        m_api->setParent(m_container);
    m_api->init();
    m_api->jsConnect();
    connect(m_api, qOverload<>(&KxCommonJsApi::closeWindow), this, [this] { closeWindow(0); });
    connect(m_api, qOverload<>(&KxCommonJsApi::reload), this, [this] { reload(m_url, {}); });
    connect(m_api, &KxCommonJsApi::sig_mouseevent, this, [this](const QString& event) { onMouseEvent(event); });
    if (hasFullPageApi())
        connect(m_api, SIGNAL(showView()), this, SLOT(showPage()));
}

bool KxCommonWebWidget::hasFullPageApi() const
{
    return m_api && m_api->metaObject()->indexOfSignal("showView()") >= 0;
}

void KxCommonWebWidget::onLoadedFinishedWithCode(bool ok, int)
{
    onLoadedFinished(ok);
}

void KxCommonWebWidget::onLoadedFinished(bool ok)
{
    if (ok) {
        if (!hasFullPageApi() || m_errorPage)
            showPage();
        return;
    }
    // When the error page itself fails, nothing more is loaded.
    const QString errorPage = getErrorPage();
    if (errorPage.isEmpty() || std::exchange(m_errorPage, true))
        return;
    m_container->loadURL(errorPage);
}

void KxCommonWebWidget::showPage()
{
    if (m_container)
        m_stack->setCurrentWidget(m_container);
}

void KxCommonWebWidget::showWaiting()
{
    if (m_waiting)
        m_stack->setCurrentWidget(m_waiting);
}

void KxCommonWebWidget::closeWindow(int)
{
    onCloseWindow();
}

void KxCommonWebWidget::onCloseWindow()
{
    if (qobject_cast<KMainWindow*>(window())) // which holds the user's documents as well
        hide();
    else
        window()->close();
}

void KxCommonWebDragableWidget::initWebView()
{
    if (jsApi())
        new PageDrag(*this, *jsApi());
}

namespace
{

// The widget inside a dialog: its page API is made by the dialog's owner.
class DialogPage : public KxCommonWebDragableWidget
{
public:
    DialogPage(KxCommonWebDialog::ApiFactory factory, KxCommonWebDialog& dialog)
        : KxCommonWebDragableWidget(&dialog)
        , m_factory(std::move(factory))
        , m_dialog(dialog)
    {
    }

    QString errorPage;
    using KxCommonWebWidget::setWaitingWidget;

protected:
    QString getErrorPage() const override { return errorPage; }
    KxCommonJsApi* createJsApi() override
    {
        return m_factory ? m_factory(webViewContainer(), this) : new KxCommonJsApi(webViewContainer());
    }
    void initWebView() override
    {
        KxCommonWebDragableWidget::initWebView();
        if (jsApi())
            connect(jsApi(), qOverload<const QString&, const QString&>(&KxCommonJsApi::returnNewWidgetResult),
                    &m_dialog, &KxCommonWebDialog::returnNewWidgetResult);
    }

private:
    KxCommonWebDialog::ApiFactory m_factory;
    KxCommonWebDialog& m_dialog;
};

// What a page has changed in the document is taken back in its window, too. What was done before it opened stays.
void addUndoKeys(QWidget& dialog)
{
    const QPointer<KMainWindow> window = kxApp->currentMainWindow();
    _Presentation* presentation = window ? window->activePresentation() : nullptr;
    if (!presentation)
        return;
    const quint32 id = presentation->id();
    const quint32 stepBefore = presentation->transactionTool().topStep();
    const std::pair<QKeySequence::StandardKey, const char*> keys[] = {{QKeySequence::Undo, "Undo"},
                                                                      {QKeySequence::Redo, "Redo"}};
    for (const auto& [key, command] : keys)
        QObject::connect(new QShortcut(key, &dialog), &QShortcut::activated, &dialog,
                         [window, id, stepBefore, isUndo = key == QKeySequence::Undo, name = QString(command)] {
                             _Presentation* now = window ? window->activePresentation() : nullptr;
                             if (now && now->id() == id && (!isUndo || now->transactionTool().topStep() > stepBefore))
                                 commandNamed(static_cast<KxMainWindow&>(*window), name)->trigger();
                         });
}

} // namespace

KxCommonWebDialog::KxCommonWebDialog(ApiFactory factory, QWidget* parent, int width, int height, bool modal,
                                     bool closeButton, int)
    : QDialog(parent, closeButton ? Qt::Dialog : Qt::Dialog | Qt::FramelessWindowHint)
    , m_widget(new DialogPage(std::move(factory), *this))
{
    setModal(modal);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_widget);
    resize(KQUARXStyle::dpiScaledSize(QSizeF(width, height)).toSize());
    addUndoKeys(*this);
}

KxCommonWebDialog::~KxCommonWebDialog() = default;

void KxCommonWebDialog::setErrorPage(const QString& address)
{
    static_cast<DialogPage*>(m_widget)->errorPage = address;
}

void KxCommonWebDialog::setWaitingWidget(QWidget* waiting)
{
    static_cast<DialogPage*>(m_widget)->setWaitingWidget(waiting);
}

bool KxCommonWebDialog::init(const QString& url, const QVariantMap& properties, const QString& name, bool visible)
{
    setProperty("qtspyName", name);
    setWindowTitle(QGuiApplication::applicationDisplayName()); // for pages without a title
    m_widget->init(url, name, visible);
    KxWebViewContainer* container = m_widget->webViewContainer();
    connect(m_widget, &KxCommonWebWidget::loadFinished, this, [this, container](bool ok) {
        if (!ok)
            return;
        const QPointer<QWebEngineView> view = container->getWebView();
        const auto takeTitle = [this, view] {
            if (!view)
                return;
            const QPointer<KxCommonWebDialog> self(this);
            view->page()->runJavaScript(QStringLiteral("document.title"), [self](const QVariant& title) {
                if (!title.toString().isEmpty() && self) // a page that dies with its dialog answers without a title
                    self->setWindowTitle(title.toString());
            });
        };
        takeTitle();
        // A page may have one in the user's language a little later. Views tell of another title while they die, too.
        disconnect(view, &QWebEngineView::titleChanged, this, nullptr);
        connect(view, &QWebEngineView::titleChanged, this, takeTitle, Qt::QueuedConnection);
    });
    for (auto property = properties.cbegin(); property != properties.cend(); ++property)
        container->setProperty(property.key().toUtf8(), property.value());
    return true;
}

void KxCommonWebDialog::showWindow()
{
    show();
    raise();
}

} // namespace ovolite
