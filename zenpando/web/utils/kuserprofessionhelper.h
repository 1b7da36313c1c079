// The user's profession and its groups, by which pages choose what they show. A server's answer is kept for seven days.
#pragma once

#include "host/net/kdownloadparams.h"

#include <QElapsedTimer>
#include <QObject>
#include <QPointer>

class KDownloadTask;

class KUserProfessionHelper : public QObject
{
    Q_OBJECT

public:
    static KUserProfessionHelper* instance(); // null once the module is unloaded

    explicit KUserProfessionHelper(QObject* parent = nullptr);
    ~KUserProfessionHelper() override;

    // "tag_groups", the groups joined by ";". Asks the server when nothing valid is stored; its answer counts for the
    // next call.
    QString professionText();

private slots:
    void onQueryInfoSuccess(TASKID task, const QString& text);
    void onQueryInfoError(TASKID task, const KDownloadErrorInfo& error);

private:
    void loadProfession();
    void queryProfession();
    void store();
    void releaseQuery();

    QString m_tag;
    QString m_groups;
    QPointer<KDownloadTask> m_query;
    QElapsedTimer m_sinceBadAnswer; // runs only after one
};
