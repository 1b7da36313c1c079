// Says who may use the assistant. Methods are called by their names; the receiver's slot has the answer in a later
// turn.
#pragma once

#include <QObject>
#include <QVariantMap>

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


    // The slot takes (bool, {"reason_code"}). Who hasn't agreed yet is asked. False: no answer will come.
    Q_INVOKABLE bool checkAIAccess(const QVariantMap& parameters, QObject* receiver, const QString& slot);
    // Adds, by product, what its functions are called where they are counted.
    Q_INVOKABLE void getAiCopilotMap(QVariantMap& sources);

private:
    QString answerLater(QObject* receiver, const QString& slot);
};
