/*
 * Lays a frameless modal dialog over the main window, with a row of buttons above a web page, and
 * follows that window when it moves. Abort, Escape and a close from the window system meet in
 * onCloseClicked(), which asks about an unsaved result, while close() called from code ends the
 * dialog without a question. Saving itself is left to whoever listens to the signals. A derived
 * class calls initLayout() in its constructor and then runs exec(), after which the object is
 * gone.
 */
#include "zenpando/fulltext/window/frame/kxbeautifyfullcommondialog.h"

#include "host/document/presentation.h"
#include "host/runtime/folders.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/klitecontentdlg.h"
#include "host/shell/widgets/klitewidget.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/fulltext/window/frame/kxbeautifyfullcommonwebwidget.h"
#include "zenpando/fulltext/window/frame/kxbeautifyfullquitdlg.h"

#include <QBoxLayout>
#include <QCloseEvent>
#include <QDateTime>
#include <QKeyEvent>
#include <QPainter>
#include <QStorageInfo>
#include <QUrlQuery>
#include <QUuid>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString themeClass = QStringLiteral("KxBeautifyFullCommonDialog");

double slideRatio()
{
    // Stands in when there is no presentation or its page has no usable size, so the division
    // never meets a zero. The cast keeps the fraction: 960 by 720 gives 1.333, not 1.
    constexpr double usual = 16.0 / 9;
    _Presentation* presentation = getActivePresentation();
    const PageSetup* page = presentation ? &presentation->pageSetup() : nullptr;
    return page && page->width() > 0 && page->height() > 0 ? double(page->width()) / page->height() : usual;
}

} // namespace

KxBeautifyFullCommonDialog::KxBeautifyFullCommonDialog(QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::FramelessWindowHint | Qt::MSWindowsFixedSizeDialogHint)
    , m_entryId(QUuid::createUuid().toString(QUuid::Id128))
{
    setAttribute(Qt::WA_ShowModal);
    setAttribute(Qt::WA_DeleteOnClose);
}

// Not part of the constructor, because it calls createPageReporter() and createButtonReporter():
// from the base constructor these would reach the versions here, which return null, and not those
// of the derived class. A null filter is ignored by Qt.
void KxBeautifyFullCommonDialog::initLayout(const QIcon& icon, const QString& title, const QString& url,
                                            const QString& appId)
{
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(0, 0, 0, 0);
    all->setSpacing(0);
    all->addWidget(createToolBar(icon, title));
    all->addWidget(createWebWidget(url, appId), 1);
    installEventFilter(createPageReporter(this));
}

QWidget* KxBeautifyFullCommonDialog::createToolBar(const QIcon& icon, const QString& title)
{
    auto* bar = new KLiteWidget(this);
    bar->applyThemeClass(themeClass + "_ToolWidget");
    bar->setProperty("qtspyName", "toolwidget");

    auto* sign = new QLabel(bar);
    sign->setPixmap(icon.pixmap(scaled(16), scaled(16)));
    sign->setProperty("qtspyName", "icon");
    auto* name = new KLiteLabel(title, bar);
    name->setProperty("qtspyName", "title");
    QFont font = name->font();
    font.setWeight(QFont::DemiBold);
    font.setPixelSize(scaled(14));
    name->setFont(font);

    auto* row = new QHBoxLayout(bar);
    row->setContentsMargins(scaled(20), scaled(10), scaled(16), scaled(10));
    row->setSpacing(scaled(12));
    row->addWidget(sign);
    row->addWidget(name);
    row->addStretch();

    const auto addButton = [&](Button id, const QString& text, const char* spyName, const QString& look) {
        auto* button = new KLiteButton(text, bar);
        button->setSizeType(KLiteButton::Large);
        button->applyThemeClass(look);
        button->setProperty("qtspyName", spyName);
        button->setFocusPolicy(Qt::TabFocus);
        // Save and Save As stay disabled until setButtonState() enables them; leaving is possible
        // from the start.
        button->setEnabled(id == Abort);
        button->installEventFilter(createButtonReporter(id, button));
        row->addWidget(button);
        m_buttons.insert(id, button);
        return button;
    };
    KLiteButton* save = addButton(Save, tr("Complete Beautify"), "save", "KLiteButton_Status_Highlight");
    KLiteButton* saveAs = addButton(SaveAs, tr("SaveAs"), "saveas", "KLiteButton");
    KLiteButton* abort = addButton(Abort, tr("Abort"), "close", "KLiteButton");
    connect(save, &QAbstractButton::clicked, this, &KxBeautifyFullCommonDialog::saveClicked);
    connect(saveAs, &QAbstractButton::clicked, this, &KxBeautifyFullCommonDialog::saveAsClicked);
    connect(abort, &QAbstractButton::clicked, this, &KxBeautifyFullCommonDialog::onCloseClicked);
    return bar;
}

QWidget* KxBeautifyFullCommonDialog::createWebWidget(const QString& url, const QString& appId)
{
    QUrl address(url, QUrl::TolerantMode);
    // Starts from the query that the address already has, so its own parameters survive the
    // setQuery() below.
    QUrlQuery query(address);
    query.addQueryItem("skin_name", KDrawHelper::getCurrentSkinNameFromTheme());
    query.addQueryItem("enable_blur", "0");
    query.addQueryItem("page_count", QString::number(getActivePresentationSlideCount()));
    // Six significant digits: 16/9 is sent as 1.77778.
    query.addQueryItem("page_ratio", QString::number(slideRatio(), 'g', 6));
    query.addQueryItem("create_time", QString::number(QDateTime::currentMSecsSinceEpoch()));
    address.setQuery(query);

    auto* widget = new KxBeautifyFullCommonWebWidget(*this);
    widget->setProperty("qtspyName", "webwidget");
    connect(this, &KxBeautifyFullCommonDialog::flashWindow, widget, &KxBeautifyFullCommonWebWidget::onFlashWindow);
    // Runs from the event loop, when the derived constructor has finished and virtual calls on the
    // dialog reach the derived class. If the widget is destroyed before, Qt drops the call.
    QMetaObject::invokeMethod(
        widget, [widget, address, appId] { widget->init(address.toString(), appId); }, Qt::QueuedConnection);
    return widget;
}

void KxBeautifyFullCommonDialog::setButtonState(int id, bool enabled, const QString& toolTip)
{
    // An id without a button gives null and is ignored.
    if (QWidget* button = m_buttons.value(id)) {
        button->setEnabled(enabled);
        button->setToolTip(toolTip);
    }
}

// --- over the main window ---

void KxBeautifyFullCommonDialog::coverMainWindow()
{
    if (const KMainWindow* window = kxApp->findRelativeMainWindowX(parentWidget())) {
        setFixedSize(window->size());
        // The dialog is a window of its own, so it needs the place on the screen, not one relative
        // to the main window.
        move(window->mapToGlobal(QPoint(0, 0)));
    }
}

int KxBeautifyFullCommonDialog::exec()
{
    if (KMainWindow* window = kxApp->findRelativeMainWindowX(parentWidget())) {
        window->installEventFilter(this);
        coverMainWindow();
    }
    // With WA_DeleteOnClose, QDialog::exec() deletes this object before it returns. Nothing may
    // touch a member after this call.
    return QDialog::exec();
}

bool KxBeautifyFullCommonDialog::eventFilter(QObject* watched, QEvent* event)
{
    // The filter sits on the main window alone, so the watched object needs no check. The window
    // already has its new geometry when these events arrive.
    if (event->type() == QEvent::Move || event->type() == QEvent::Resize)
        coverMainWindow();
    return QDialog::eventFilter(watched, event);
}

// A click on a window that is blocked takes the activation away for a moment.
void KxBeautifyFullCommonDialog::changeEvent(QEvent* event)
{
    constexpr int longestFlash = 100; // ms
    if (event->type() == QEvent::ActivationChange) {
        // The time runs from losing the activation to getting it back: 60 ms count as a click on
        // the blocked window, 400 ms as a real switch to another one. Invalidating the timer keeps
        // one loss from being counted twice.
        if (!isActiveWindow()) {
            m_deactivateTimer.start();
        } else if (m_deactivateTimer.isValid()) {
            const bool isFlash = !m_deactivateTimer.hasExpired(longestFlash);
            m_deactivateTimer.invalidate();
            if (isFlash)
                emit flashWindow();
        }
    }
    QDialog::changeEvent(event);
}

void KxBeautifyFullCommonDialog::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    KDrawHelper::drawBackGround(painter, rect(), themeClass);
}

// --- the end ---

void KxBeautifyFullCommonDialog::keyPressEvent(QKeyEvent* event)
{
    // QDialog would reject on Escape and so close without asking. The key that the web widget
    // posts in closeWindow() arrives here as well.
    if (event->matches(QKeySequence::Cancel))
        onCloseClicked();
    else
        QDialog::keyPressEvent(event);
}

// The window system asks. The question comes in a later turn: a window that is just closing can't be closed.
void KxBeautifyFullCommonDialog::closeEvent(QCloseEvent* event)
{
    // Not spontaneous means that close() was called in the program, where the decision has already
    // been made.
    if (!event->spontaneous())
        return QDialog::closeEvent(event);
    event->ignore();
    QMetaObject::invokeMethod(this, &KxBeautifyFullCommonDialog::onCloseClicked, Qt::QueuedConnection);
}

void KxBeautifyFullCommonDialog::onCloseClicked()
{
    // The Abort button is also the lock: it is disabled just below, so a second Escape or close
    // request during the question does nothing. The same holds while others have disabled it
    // through setButtonState().
    if (!m_buttons.value(Abort)->isEnabled())
        return;
    for (const int id : {Save, SaveAs, Abort})
        setButtonState(id, false, {});
    // Remains the answer when the result is saved and no question is asked.
    int answer = KxBeautifyFullQuitDlg::Quit;
    if (!isSaved()) {
        emit closeShow();
        // The question runs an event loop of its own, so this tells whether the dialog still
        // exists before a member is used again.
        const QPointer self(this);
        KxBeautifyFullQuitDlg question(this, [this](const QString& address) { openFeedbackPage(address); });
        answer = question.exec();
        if (!self)
            return;
    }
    emit closeClicked(answer);
    // Takes the same way as the Save button. The dialog isn't closed here, and its buttons stay
    // disabled.
    if (answer == KxBeautifyFullQuitDlg::ApplyAndQuit) {
        emit saveClicked();
    } else if (answer == KxBeautifyFullQuitDlg::Quit) {
        close();
    } else {
        // The user stays. Save and Save As come back only if the work has started, as there is
        // nothing to save before.
        setButtonState(Abort, true, {});
        if (isStarted())
            for (const int id : {Save, SaveAs})
                setButtonState(id, true, {});
    }
}

bool checkDiskSpace()
{
    // 100 MiB, that is 104857600 bytes, on the volume of the temporary folder, under which the
    // page's pictures are written.
    constexpr qint64 leastSpace = 100 * 1024 * 1024;
    const qint64 free = QStorageInfo(ovrt::dirs::temporary()).bytesAvailable();
    if (free < 0 || free >= leastSpace) // negative: nobody knows
        return true;
    KLiteContentDlg notice(kxApp->currentMainWindow());
    notice.setTitle(KxBeautifyFullCommonDialog::tr("Prompt"));
    notice.setContent(KxBeautifyFullCommonDialog::tr("There is no space left, please retry after cleaning the disk"));
    notice.setButtonTexts(KxBeautifyFullCommonDialog::tr("Knowned"));
    notice.exec();
    return false;
}
