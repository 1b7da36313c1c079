// Has the service make a theme of a presentation, and tells how far it is. Each run ends once: with success or with a
// failure, in a later turn; after `stop` with neither.
#pragma once

#include <QJsonObject>
#include <QObject>

#include <memory>

class KCommonHttpAccess;
class NetworkManager;
class QNetworkReply;

namespace doc_to_theme
{

// Where the service finds the presentation.
struct ThemeSource {
    QString objectKey; // of an uploaded copy; else the other two
    qint64 cloudFileId = 0;
    qint64 cloudGroupId = 0;
    int leadingSlides = 0; // that it is to look at, and so many at the end
    int trailingSlides = 0;

    bool isCloudFile() const { return cloudFileId != 0; }
};

class KConvertThemeTemplate : public QObject
{
    Q_OBJECT

public:
    explicit KConvertThemeTemplate(QObject* parent = nullptr);
    ~KConvertThemeTemplate() override;

    bool start(const ThemeSource& source); // false without a source; a run under way is given up
    void stop();

signals:
    void sigExtractFinish();
    void sigGenarateColorFinish(); // spelt as its listeners know them
    void sigGenarateFontFinish();
    void sigExportingFileFinish(const QString& url); // of the theme's file
    void sigExportFinished(const QJsonObject& data, const QString& requestId);
    void sigSucceed();
    void sigFaild(int code, const QString& message); // the service's code, the status of the answer, or 0

private:
    void onReadyRead();
    void onFinished();
    void handleResponse(const QString& event);
    void fail(int code, const QString& message);
    void detach();

    NetworkManager* m_network;
    QNetworkReply* m_reply = nullptr;
    std::unique_ptr<KCommonHttpAccess> m_access; // while a run is under way
};

} // namespace doc_to_theme
