// A switch that a server can set: whether slides are told as JSON. Off until a reply says otherwise.
#pragma once

#include <QObject>

class QNetworkReply;

class KGetSlideToJsonConfig : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    bool isEnabled() const { return m_enabled; }

public slots:
    void onConfigReplyFinished(QNetworkReply* reply); // the reply is released in any case

private:
    bool m_enabled = false;
};
