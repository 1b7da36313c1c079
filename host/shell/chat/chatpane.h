// The pane "Chat": what the user and the assistant say, and cards with what can be done to the deck.
#pragma once

#include "host/shell/chat/chattalk.h"
#include "host/shell/kcommand.h"

#include <QWidget>

class ChatResult;
class KLiteButton;
class KLiteLabel;
class KMainWindow;
class QLineEdit;
class QScrollArea;
class QVBoxLayout;

class ChatPane : public QWidget
{
    Q_OBJECT

public:
    ChatPane(KMainWindow& window, QWidget* parent);

    void send(const QString& message);

private:
    enum class Speaker { User, Assistant };

    KLiteLabel* addBubble(const QString& text, Speaker speaker);
    void addExamples();
    void showProgress(const QString& text);
    void showFailure(const QString& text, bool canRetry);
    void showCards(const ChatCards& cards);
    void showBusy();

    KMainWindow& m_window;
    ChatTalk m_talk;
    QScrollArea* m_scroll;
    QVBoxLayout* m_bubbles;
    QLineEdit* m_input;
    KLiteButton* m_send;
    QPointer<QWidget> m_examples;
    QPointer<KLiteLabel> m_progress;
    QPointer<QWidget> m_retry;
    QPointer<ChatResult> m_result; // the last one
};

class KxChatPaneCommand : public KxTaskPaneCommand
{
    Q_OBJECT

public:
    using KxTaskPaneCommand::KxTaskPaneCommand;

    void trigger() override; // whoever opens it goes on writing
    void update() override;  // there with an add-on that can do something to decks
    QWidget* createExtendedWidget(QWidget* parent) override;
};
