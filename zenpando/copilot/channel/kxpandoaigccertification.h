// May the user have the assistant? Who hasn't agreed to it yet is asked.
#pragma once

#include <QObject>

namespace pando_aigc
{

class KxPandoAIGCCertification : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void startCertification();

signals:
    void certifyFinished(bool isCertified); // once, in a later turn

public slots: // called by name
    void onQueryIsAcceptedProtocol(const QString& tag, bool isKnown, bool isAccepted);
    void onGetUserCertificationInfo(const QString& tag, bool isKnown, bool isCertified);
    void onProtocolCertificationFinished(bool isAccepted);

private:
    void requestProtocolWidget();

    QString m_tag; // of the last question
};

} // namespace pando_aigc
