/*
 * Lays out the chat as a scrolled column of bubbles, progress and cards above an input line, and
 * offers it as a task pane command. What the user writes goes through send to ChatTalk, whose
 * signals come back to the slots that add to the column. The column ends in a stretch, and new
 * items go in just before it, so they stay in order from the top. Examples, progress, retry and
 * result are held by QPointer, as they come and go while the pane lives.
 */
#include "host/shell/chat/chatpane.h"

#include "host/runtime/language.h"
#include "host/shell/chat/chatresult.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/useredit.h"
#include "host/shell/widgets/skinned.h"

#include <QLineEdit>
#include <QPainter>
#include <QScrollArea>
#include <QScrollBar>
#include <QVBoxLayout>

static const KCommandFactoryItem<KxChatPaneCommand, KxMainWindow> item("KxChatPaneCommand");

namespace
{

constexpr int Margin = 12;
constexpr int Space = 8;

QString translated(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text);
}

// What somebody says, on a ground of his own.
class Bubble : public KLiteLabel
{
public:
    Bubble(const QString& text, bool isUsers, QWidget* parent)
        : KLiteLabel(text, parent)
        , m_isUsers(isUsers)
    {
        setTextFormat(Qt::PlainText);
        setWordWrap(true);
        setTextInteractionFlags(Qt::TextSelectableByMouse);
        setContentsMargins(scaled(10), scaled(7), scaled(10), scaled(7));
    }

protected:
    void paintEvent(QPaintEvent* event) override
    {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.fillPath(KDrawHelper::getBoundPathF(rect(), KQUARXStyle::dpiScaled(8)),
                         commonColor(m_isUsers ? "pressed" : "hover"));
        // The ground's painter has to end first, since the base class paints the text on the same
        // widget and Qt allows one active painter on it at a time.
        painter.end();
        KLiteLabel::paintEvent(event);
    }

private:
    const bool m_isUsers;
};

// Before anything is written, undo and redo mean the deck, not the words that were sent.
class Entry : public QLineEdit
{
public:
    using QLineEdit::QLineEdit;

    bool event(QEvent* event) override
    {
        if (!text().isEmpty() || !asksForUndoOrRedo(*event))
            return QLineEdit::event(event);
        // Ignored and reported as unhandled, so that Qt can offer the keys elsewhere; QLineEdit
        // would claim them even with nothing to undo.
        event->ignore();
        return false;
    }
};

// Its own button may be the one that was clicked.
void drop(QPointer<QWidget>& widget)
{
    if (!widget)
        return;
    // Hidden at once so that the layout closes up, but deleted from the event loop, because a
    // button must outlive its own clicked signal. The pointer is cleared by hand, as the widget
    // still exists for a while and a second call must find nothing.
    widget->hide();
    widget->deleteLater();
    widget.clear();
}

} // namespace

ChatPane::ChatPane(KMainWindow& window, QWidget* parent)
    : QWidget(parent)
    , m_window(window)
    , m_scroll(new QScrollArea(this))
    , m_input(new Entry(this))
    , m_send(new KLiteButton(this))
{
    auto* content = new QWidget(m_scroll);
    m_bubbles = new QVBoxLayout(content);
    m_bubbles->setContentsMargins(scaled(Margin), scaled(Margin), scaled(Margin), scaled(Margin));
    m_bubbles->setSpacing(scaled(Space));
    m_bubbles->addStretch();
    m_scroll->setWidget(content);
    m_scroll->setWidgetResizable(true);
    m_scroll->setFrameShape(QFrame::NoFrame);
    m_scroll->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);

    QScrollBar* bar = m_scroll->verticalScrollBar(); // what is new is shown
    // The range grows only once the layout has taken in a new item, so scrolling right after an
    // insertion would stop at the old end.
    connect(bar, &QScrollBar::rangeChanged, bar, [bar](int, int last) { bar->setValue(last); });

    setFocusProxy(m_input);
    m_input->setPlaceholderText(translated("What shall I do?"));
    m_input->setProperty("qtspyName", "chatInput");
    m_send->applyThemeClass(QStringLiteral("KLiteButton_Status_Highlight"));
    auto* line = new QHBoxLayout;
    line->setContentsMargins(scaled(Margin), 0, scaled(Margin), scaled(Margin));
    line->addWidget(m_input);
    line->addWidget(m_send);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(m_scroll);
    column->addLayout(line);

    // Return sends even while the talk is busy, and ChatTalk::send then stops the running work
    // first; the button stops it without sending, and leaves the input as it is.
    connect(m_input, &QLineEdit::returnPressed, this, [this] { send(m_input->text()); });
    connect(m_send, &QAbstractButton::clicked, this,
            [this] { m_talk.isBusy() ? m_talk.stop() : send(m_input->text()); });
    connect(&m_talk, &ChatTalk::busyChanged, this, &ChatPane::showBusy);
    connect(&m_talk, &ChatTalk::said, this, [this](const QString& text) { addBubble(text, Speaker::Assistant); });
    connect(&m_talk, &ChatTalk::progressed, this, &ChatPane::showProgress);
    connect(&m_talk, &ChatTalk::failed, this, &ChatPane::showFailure);
    connect(&m_talk, &ChatTalk::cardsCame, this, &ChatPane::showCards);
    connect(&m_talk, &ChatTalk::cardChanged, this, [this](const QString& image, const QString& state) {
        if (m_result)
            m_result->setCardState(image, state);
    });
    connect(&m_talk, &ChatTalk::cardsEnded, this, [this] {
        if (m_result)
            m_result->endCards();
    });
    connect(&m_talk, &ChatTalk::resultEnded, this, [this] {
        if (m_result)
            m_result->setEnabled(false);
    });
    connect(&m_talk, &ChatTalk::documentLeft, this, [this] { drop(m_retry); });
    const auto follow = [this] { m_talk.follow(m_window.activePresentation()); };
    connect(m_window.mdiTabBar(), &KMdiTabBar::currentSubWindowChanged, this, follow);
    connect(&m_talk, &ChatTalk::busyChanged, this, follow, Qt::QueuedConnection); // cards that come too late
    showBusy();
    addExamples();
}

// Until the first message.
void ChatPane::addExamples()
{
    m_examples = new QWidget(this);
    auto* column = new QVBoxLayout(m_examples);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(scaled(Space));
    column->addWidget(new KLiteLabel(translated("For example:"), m_examples));
    for (const char* example :
         {"Make it blue", "A business look", "Friendlier fonts", "Turn this into steps", "Beautify this slide"}) {
        const QString text = translated(example);
        auto* button = new KLiteButton(text, m_examples);
        button->setProperty("qtspyName", example);
        connect(button, &QAbstractButton::clicked, this, [this, text] { send(text); });
        column->addWidget(button);
    }
    m_bubbles->insertWidget(m_bubbles->count() - 1, m_examples);
}

void ChatPane::send(const QString& message)
{
    _Presentation* presentation = m_window.activePresentation();
    // Nothing is cleared or dropped before this check, so a message written with no deck open
    // stays in the input.
    if (message.trimmed().isEmpty() || !presentation)
        return;
    drop(m_examples);
    drop(m_retry);
    m_input->clear();
    // Shown before the talk gets it, since ChatTalk::send can fail at once and the failure has to
    // stand below the message.
    addBubble(message.trimmed(), Speaker::User);
    m_talk.send(*presentation, message.trimmed());
}

KLiteLabel* ChatPane::addBubble(const QString& text, Speaker speaker)
{
    showProgress({});
    const bool isUsers = speaker == Speaker::User;
    auto* bubble = new Bubble(text, isUsers, this);
    auto* row = new QHBoxLayout;
    if (isUsers)
        row->addStretch(1);
    // Stretch factors of 4 and 1 give the bubble about four fifths of the row, say 240 of 300
    // pixels, to the right for the user and to the left for the assistant.
    row->addWidget(bubble, 4);
    if (!isUsers)
        row->addStretch(1);
    m_bubbles->insertLayout(m_bubbles->count() - 1, row);
    return bubble;
}

void ChatPane::showProgress(const QString& text)
{
    if (text.isEmpty()) {
        // Deleting null does nothing, and the QPointer turns null by itself, so the next text
        // makes a new label.
        delete m_progress;
        return;
    }
    if (!m_progress) {
        m_progress = new KLiteLabel(this);
        m_bubbles->insertWidget(m_bubbles->count() - 1, m_progress);
    }
    m_progress->setText(text);
}

void ChatPane::showFailure(const QString& text, bool canRetry)
{
    addBubble(text, Speaker::Assistant);
    if (!canRetry)
        return;
    auto* retry = new KLiteButton(translated("Retry"), this);
    retry->setProperty("qtspyName", "Retry");
    drop(m_retry);
    m_retry = retry;
    connect(retry, &QAbstractButton::clicked, this, [this] {
        // Dropped before the retry, which can fail at once and have showFailure put a new button
        // into m_retry; the other way round that new one would go.
        drop(m_retry);
        m_talk.retry();
    });
    m_bubbles->insertWidget(m_bubbles->count() - 1, retry, 0, Qt::AlignLeft);
}

// New cards take the place of those before: they are of the same request.
void ChatPane::showCards(const ChatCards& cards)
{
    // An enabled result is still open, since resultEnded is what disables it. Its cards are then
    // swapped without another bubble, so cards.text and the usual words appear only with the first
    // cards of a request.
    if (m_result && m_result->isEnabled()) {
        m_result->hide();
        m_result->deleteLater();
        showProgress({});
    } else {
        const char* usual = cards.chosen.isEmpty() ? "Choose one:" : "Done. You can also choose another one:";
        addBubble(cards.text.isEmpty() ? translated(usual) : cards.text, Speaker::Assistant);
    }
    m_result = new ChatResult(cards, m_talk, this);
    m_bubbles->insertWidget(m_bubbles->count() - 1, m_result);
}

void ChatPane::showBusy()
{
    const char* name = m_talk.isBusy() ? "Stop" : "Send";
    m_send->setText(translated(name));
    m_send->setProperty("qtspyName", name);
    if (!m_talk.isBusy())
        showProgress({});
}

void KxChatPaneCommand::update()
{
    const KMainWindow* window = mainWindow();
    const KxTaskPaneContainer* panes = window ? window->taskpaneContainer() : nullptr;
    // With a copilot but no deck open the command is visible and greyed out; without a copilot it
    // is hidden.
    setVisible(ChatTalk::copilot());
    setEnabled(window && window->activePresentation() && ChatTalk::copilot());
    setChecked(panes && panes->isActivated(this));
}

void KxChatPaneCommand::trigger()
{
    KxTaskPaneCommand::trigger();
    const KxTaskPaneContainer* panes = mainWindow() ? mainWindow()->taskpaneContainer() : nullptr;
    // Only after the base class has run is the pane looked up. The focus then reaches the input
    // through the pane's focus proxy.
    if (QWidget* pane = panes ? panes->contentOf(this) : nullptr)
        pane->setFocus();
}

QWidget* KxChatPaneCommand::createExtendedWidget(QWidget* parent)
{
    // The pane keeps a reference to the window, so the window has to exist here and outlive the
    // pane.
    return new ChatPane(*mainWindow(), parent);
}
