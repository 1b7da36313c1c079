// Asks what masters the design of a slide brings, for the page of the full-text beautify service.
#pragma once

#include "host/base/result.h"

#include <QJsonObject>
#include <QObject>

class QNetworkAccessManager;
class _Presentation;

class kxFullTextMasterInfoRequest : public QObject
{
    Q_OBJECT
public:
    explicit kxFullTextMasterInfoRequest(QObject* parent = nullptr);

    // Slides count from 0. With success the signal comes once, in a later turn.
    HRESULT request(_Presentation& presentation, int slideIndex);

signals:
    // False without a known template. When the service has failed the designs come without their "masterType".
    void masterInfoRequestFinished(bool ok, const QJsonObject& masterInfo);

private:
    QNetworkAccessManager* m_network;
};
