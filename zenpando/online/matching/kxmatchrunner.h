// Asks for designs that fit slides which have been recognised.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QVariantMap>

#include <vector>

class _Slide;

struct MatchQuestion {
    QString feature; // decides which part of the service is asked: "smartlayout", "collage" ...
    QVariantMap parameters;
    QJsonObject extra; // in place of parameters of the same name
    QString entrance;
    QString requestId;
};

// One slide. The designs of the slides around it go along, so that the offers match them.
class KxMatchRunner : public KxRunnerBase
{
    Q_OBJECT
public:
    using KxRunnerBase::KxRunnerBase;

    static QString featureUrl(const QString& feature);

    void request(QNetworkAccessManager* manager, const MatchQuestion& question, _Slide& slide, int page,
                 const QString& documentId);

    struct UsedIds {
        QJsonArray templates;
        QJsonArray assemblyLayouts;
    };
    // The neighbours come from the nearest on.
    static UsedIds collectUsedIds(const QString& slideType, const QVariantList& neighbours);
};

// Several slides of one document.
class KxMultiMatchRunner : public KxRunnerBase
{
    Q_OBJECT
public:
    explicit KxMultiMatchRunner(QObject* parent = nullptr);

    void request(QNetworkAccessManager* manager, const MatchQuestion& question, int timeoutMs,
                 const std::vector<int>& pages);

    // Of the last request, for whoever reads its answer.
    const std::vector<int>& pages() const { return m_pages; }
    QString feature() const { return m_feature; }

private:
    std::vector<int> m_pages;
    QString m_feature;
};

// A title, section or end page.
class KxSpecialPageMatchRunner : public KxRunnerBase
{
    Q_OBJECT
public:
    using KxRunnerBase::KxRunnerBase;

    void request(QNetworkAccessManager* manager, const MatchQuestion& question, int page);
    int pageIndex() const { return m_page; }

private:
    int m_page = 0;
};
