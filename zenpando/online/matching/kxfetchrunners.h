// Where the files of templates are: by the vouchers that a match has brought, or by the templates' ids. All are asked
// for with the user's login.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QStringList>
#include <QVariantList>

#include <vector>

class KxFetchRunnerBase : public KxRunnerBase
{
    Q_OBJECT
protected:
    explicit KxFetchRunnerBase(QObject* parent);
    void fetch(QNetworkAccessManager* manager, const QString& entrance, const QString& url, const QVariantMap& body);
};

class KxFeatureDownloadRunner : public KxFetchRunnerBase
{
    Q_OBJECT
public:
    explicit KxFeatureDownloadRunner(QObject* parent = nullptr);

    // The index is kept for whoever reads the answer.
    void request(QNetworkAccessManager* manager, const QString& voucher, int index, const QString& entrance);
    int index() const { return m_index; }

private:
    int m_index = -1;
};

class KxMultiFeatureDownloadRunner : public KxFetchRunnerBase
{
    Q_OBJECT
public:
    explicit KxMultiFeatureDownloadRunner(QObject* parent = nullptr);

    void request(QNetworkAccessManager* manager, const QStringList& vouchers, const std::vector<int>& indexes,
                 const QString& entrance);
    const std::vector<int>& indexes() const { return m_indexes; }

private:
    std::vector<int> m_indexes;
};

class KxFetchfileurlsRunner : public KxFetchRunnerBase
{
    Q_OBJECT
public:
    explicit KxFetchfileurlsRunner(QObject* parent = nullptr);
    void request(QNetworkAccessManager* manager, const QVariantList& ids);
};
