// Has the service carry a design onto a slide that was uploaded before, and finds the file that came of it.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QSize>
#include <QVariantMap>

class NetworkManager;

class KxApplyRunner : public KxRunnerBase
{
    Q_OBJECT
public:
    using KxRunnerBase::KxRunnerBase;

    struct Task {
        QString userSlideObjectKey; // of the uploads
        QString recognizeDataObjectKey;
        QJsonObject templateInfo; // the design as the match offered it
        QVariantMap parameters;
        bool denyCrop = false;
        bool generateFile = false;
        bool generateThumbnail = false;
        QSize thumbnailSize;
    };
    void request(QNetworkAccessManager* manager, const Task& task, const QString& entrance, const QString& requestId);

    static QString taskName(const QJsonArray& featureTypes); // the first one counts
};

// The address of a file by its voucher. Nothing but the user's login says who asks.
class KxGetApplyFileUrlRunner : public KxRunnerBase
{
    Q_OBJECT
public:
    explicit KxGetApplyFileUrlRunner(QObject* parent = nullptr);

    // An empty address stands for the usual service.
    void request(const QString& voucher, const QString& requestId, const QString& address = {});

private:
    void prepareRequest(QNetworkRequest& request) override;

    NetworkManager* m_network; // of its own, so that cookies of other requests stay out
};
