// One design for a slide, as the chat offers it: its picture, its finished file, and the slide that takes it.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QVariantMap>

class KxAiSlideBeautifyController;
class KxTemplateDownloadRunner;

class KxAiSlideBeautifyApplyItem : public QObject
{
    Q_OBJECT

public:
    using RunnerResult = BEAUTIFYDOCUMENT::RunnerResult;

    KxAiSlideBeautifyApplyItem(KxAiSlideBeautifyController& owner, const QJsonObject& design); // a child of the owner
    ~KxAiSlideBeautifyApplyItem() override;                                                    // its file goes with it

    // With the file, the service makes it at once, and the design is applied as soon as it is here.
    void startThumbnail(bool withFile);
    bool isThumbDone() const { return m_isThumbDone; }
    bool isAnswered() const { return m_isAnswered; } // else nobody knows whether the design suits the slide
    QString thumbUrl() const { return m_thumbUrl; }  // empty after a failure
    void apply();                                    // ends in `applyDone`
    void cancel();                                   // of an apply, without a word

    const QJsonObject& design() const { return m_design; }
    const QVariantMap& params() const { return m_params; } // of the call that made or chose it
    void setParams(const QVariantMap& params) { m_params = params; }

signals:
    void getImgUrlDone();
    // The result of the request that failed; Success where nothing but the slide is to blame.
    void applyDone(bool ok, BEAUTIFYDOCUMENT::RunnerResult result);

private:
    template<class Runner>
    static void release(Runner*& runner);

    void requestThumbnail(bool withFile);
    void onThumbnail(RunnerResult result, const QJsonDocument& reply);
    void requestFile();
    void onFileMade(RunnerResult result, const QJsonDocument& reply);
    void requestAddress(const QString& voucher);
    void onAddress(RunnerResult result, const QJsonDocument& reply);
    void tryAgain(RunnerResult result);
    void applyFile();

    KxAiSlideBeautifyController& m_owner;
    const QJsonObject m_design;
    QVariantMap m_params;
    QString m_thumbUrl;
    QString m_localFile;
    bool m_isThumbDone = false;
    bool m_isAnswered = false;
    bool m_wantsFile = false; // with the picture
    int m_thumbRetries = 1;
    int m_applyRetries = 1;
    KxRunnerBase* m_thumbRunner = nullptr; // these while they are under way
    KxRunnerBase* m_applyRunner = nullptr;
    KxTemplateDownloadRunner* m_download = nullptr;
};
