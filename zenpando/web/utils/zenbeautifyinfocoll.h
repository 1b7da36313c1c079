// Reports one user action to the server for usage data. Nothing leaves the machine unless the application sends such
// data at all.
#pragma once

#include <QObject>
#include <QStringList>

class QNetworkAccessManager;

class ZenBeautifyInfoColl : public QObject
{
    Q_OBJECT

public:
    explicit ZenBeautifyInfoColl(QObject* parent);

    QString address(const QString& action, const QStringList& params) const;
    void postInfo(const QString& action, const QStringList& params);

private slots:
    void _onRequestFinish();

private:
    QNetworkAccessManager* m_network = nullptr;
};
