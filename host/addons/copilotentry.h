// Says who may use the assistant. Methods are called by their names; the receiver's slot has the answer in a later
// turn.
#pragma once

#include <QObject>

class QWidget;

class CopilotEntry : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // Both answer the tag that comes back as the slot's first value; the others say whether the question could be
    // answered, and how.
    Q_INVOKABLE QString queryIsAcceptedProtocol(const QString& user, QObject* receiver, const QString& slot);
    Q_INVOKABLE QString queryUserCertification(QObject* receiver, const QString& slot);
    // Asks the user. The slot takes the answer alone.
    Q_INVOKABLE QString showProtocolWidget(QWidget* parent, const QString& source, QObject* receiver,
                                           const QString& slot);

private:
    QString answerLater(QObject* receiver, const QString& slot);
};
