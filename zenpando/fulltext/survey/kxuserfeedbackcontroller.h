// Whether the user is asked how he liked the beautifying of his document, the question, and the way of his answer to
// the service. There is one for the process; the dialog that beautifies tells it what happens.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QJsonObject>

class KxUserFeedBackConfigRunner : public KxRunnerBase
{
    Q_OBJECT
public:
    using KxRunnerBase::KxRunnerBase;
    void requestConfig(QNetworkAccessManager* manager);
};

class KxUserFeedBackParamRunner : public KxRunnerBase
{
    Q_OBJECT
public:
    explicit KxUserFeedBackParamRunner(QObject* parent = nullptr);
    void requestLimit(QNetworkAccessManager* manager);
    void submitFeedback(QNetworkAccessManager* manager, const QJsonObject& answer);
};

class KxUserFeedBackController : public QObject
{
    Q_OBJECT
public:
    explicit KxUserFeedBackController(QObject* parent = nullptr);

    // A dialog opens: forgets the one before, and asks whether a survey may follow.
    void startConfigRequest();

    void setFileId(const QString& id, int type);
    void setBeaFileId(const QString& id, int type);
    void setUseFunc(const QString& name) { m_useFunc = name; }
    void setApplied(bool applied) { m_isApplied = applied; }

    bool isApplied() const { return m_isApplied; }
    bool canShowAfterFinish() const { return m_showAfterFinish; }
    bool canShowAfterQuit() const { return m_showAfterQuit; }
    void showSurvey();

private:
    struct FileId {
        QString id;
        int type = 0;
    };
    void onConfig(const QJsonObject& answer);
    void onLimit(const QJsonObject& answer);
    void sendAnswer(bool uploadFiles, QJsonObject answer);
    template<class Runner, class Ask, class Then>
    void ask(Ask send, Then then);

    QNetworkAccessManager* m_network;
    QPointer<KxRunnerBase> m_question; // under way, of the present dialog
    FileId m_file;
    FileId m_result;
    QString m_useFunc;
    qint64 m_lastShowTime = -1; // seconds since the epoch; -1 never
    bool m_isLastShowTimeRead = false;
    bool m_showAfterFinish = false;
    bool m_showAfterQuit = false;
    bool m_isApplied = false;
};
