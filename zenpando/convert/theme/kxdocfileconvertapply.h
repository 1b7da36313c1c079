// Gives the open presentation the look of another one: that goes to the service as a small copy, comes back as a theme,
// and is applied in one step that stays open until the user has decided. A theme that was made before is taken from
// the cache. The source is never changed.
#pragma once

#include "zenpando/convert/slide/uploadaspptx.h"
#include "zenpando/convert/theme/kconvertthemetemplate.h"
#include "zenpando/theme/oneclick/flow/oneclicktheme.h"
#include "zenpando/theme/oneclick/themetrans.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"
#include "zenpando/theme/template/download/icloudtemplate.h"

#include "host/base/openwork.h"

#include <optional>

class KSlideMappingData;
struct ThemeRestoreData;

namespace doc_to_theme
{

// The numbers go to the page.
enum class FrontDisplayState : int {
    Uploaded = 1,
    Extracted = 2,
    FirstStyle = 3, // colours or fonts, whichever come first
    SecondStyle = 4,
    Applying = 5,
    Finished = 6, // now the user decides
    Failed = -1,
    Unreadable = -2,
    TooLarge = -3,
    NoSlides = -5,
    CannotOpen = -6
};

class KxDocFileConvertApply : public QObject
{
    Q_OBJECT

public:
    // The entrance names where the user asked.
    KxDocFileConvertApply(_Presentation& target, const QString& entrance, QObject* parent = nullptr);
    ~KxDocFileConvertApply() override; // what is not kept by then is taken back

    void startLocalFile(const QString& path, qint64 size);
    void startCloudFile(qint64 fileId, qint64 groupId, qint64 size = -1);

public slots:
    void onStopClicked();
    void onRetryClicked(); // the step that has failed, once more
    void onFrontFinish(bool isAccepted);

signals:
    void sigUpdateCurrentState(FrontDisplayState state);
    void sigFinished(bool isDecided); // false: stopped. Once

private:
    enum Step { // the numbers go to reports
        Created = 0,
        AskingTime = 1,
        Fingerprint = 2,
        CloudChecksum = 3,
        Compressing = 6,
        Uploading = 7,
        Converting = 8,
        Applying = 9,
        Styling = 10,
        Finished = 11,
        Stopped = 17
    };

    void start();
    void startCollectInfo();
    void loadSlideCountConfig();
    void requestServerTime();
    void getFileFingerprint();
    void getCloudFileChecksum();
    void findLocalTemplateCache();
    void compressAndUploadFile();
    bool compressDocument(_Presentation& source);
    void uploadCompressedFile();
    void onUploadDocFinished(const QString& key);

    void convertFile();
    void onStyleGenerated();
    void onExportFinished(const QJsonObject& data, const QString& requestId);
    void onConvertFailed(int code, const QString& message);
    void applyTemplate();
    void applyToPresentation(_Presentation& target);
    void downloadOnly();
    void onApplyFinished();
    void finishApply();
    void halt(); // for good
    void stopEngine();
    QVariantList themeFiles() const;
    ThemeRestoreData restoreData() const;

    _Presentation* target() const; // null once it is closed
    bool isOver() const { return m_step == Finished || m_step == Stopped; }
    void tell(FrontDisplayState state);
    void fail(FrontDisplayState state, const QString& why);
    void postCloneRulesEvent();

    _Presentation* m_target;
    std::weak_ptr<const void> m_targetLife;
    const QString m_entrance;
    Step m_step = Created;
    std::optional<FrontDisplayState> m_failure;
    std::optional<bool> m_decision;
    std::optional<OpenWork> m_work; // until there is something to decide

    QString m_localPath;
    qint64 m_fileSize = 0;
    ThemeSource m_source;
    QByteArray m_fingerprint;
    QByteArray m_compressed;
    QString m_templateUrl;
    bool m_hasStyle = false;

    std::shared_ptr<KSlideMappingData> m_mapping; // null for a file of the drive
    std::optional<slide_theme::TemplataData> m_cachedTemplate;
    std::unique_ptr<slide_convert::UploadAsPptx> m_uploader;
    std::unique_ptr<KConvertThemeTemplate> m_task;
    std::unique_ptr<slide_theme::ICloudTemplate> m_download;
    std::unique_ptr<slide_theme::ThemeTrans> m_transaction;
    std::unique_ptr<slide_theme::OneClickTheme> m_engine;

    // The timers write to the collector: they go first.
    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> m_times;
    std::optional<ScopedDurationTimer> m_totalTimer;
    std::optional<ScopedDurationTimer> m_stepTimer;
    EventArgs m_collected;
    const qint64 m_startTime;
};

} // namespace doc_to_theme
Q_DECLARE_METATYPE(doc_to_theme::FrontDisplayState)
