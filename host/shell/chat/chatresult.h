// Cards in the chat, with what can be done to them.
#pragma once

#include "host/shell/chat/chattalk.h"
#include "host/shell/widgets/klitebutton.h"

#include <QImage>
#include <QWidget>

class ChatCard : public KLiteButton
{
    Q_OBJECT

public:
    ChatCard(const copilotprotocol::reply::GraphicImg& image, QWidget* parent);
    ~ChatCard() override;

    QString id() const { return m_id; }
    void setState(const QString& state); // "start", "end", "error"; empty: it isn't chosen
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    void fetch(const QString& address);
    void show(const QByteArray& bytes);

    QString m_id;
    QString m_state;
    QImage m_picture;
    int m_request = 0;
};

class ChatResult : public QWidget
{
    Q_OBJECT

public:
    ChatResult(const ChatCards& cards, ChatTalk& talk, QWidget* parent);

    void setCardState(const QString& image, const QString& state);
    void endCards(); // the result can still be kept or discarded

private:
    KLiteButton* addButton(const QString& text);

    QList<ChatCard*> m_cards;
};
