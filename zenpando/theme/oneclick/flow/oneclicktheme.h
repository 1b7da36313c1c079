// Turns a fetched theme into work on a presentation: slide by slide, or as a whole where it is still blank.
#pragma once

#include "zenpando/convert/theme/restore_theme_data.h"
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"
#include "zenpando/theme/oneclick/theme_records.h"

#include <QPointer>

class _Presentation;

namespace theme
{
struct ApplyThemeOptions;
class KxApplyTheme;
class KxThemeReplaceDoc;
class ThemeChange;
} // namespace theme

namespace slide_theme
{

class ChangeThemeTimeInfoCollector;
class TemplataData;

class OneClickTheme : public QObject
{
    Q_OBJECT

public:
    using TimeCollector = std::shared_ptr<ChangeThemeTimeInfoCollector>;

    ~OneClickTheme() override;

    void setDownloadToFile(bool toFile) { m_downloadToFile = toFile; }
    void setRestoreData(const ThemeRestoreData& data) { m_restoreData = data; } // of a theme made of a presentation

    // These three end with success, failure or downloadFailure, in a later turn. False: there is no presentation.
    bool applyFetchedTheme(_Presentation* presentation, const ThemeTemplateFetchData& data, TimeCollector times = {});
    // For callers who have the maps, and perhaps the file. Indexes count from 0; without any nothing happens.
    void applyTheme(const ThemeTemplateFetchData& data, _Presentation* presentation,
                    const std::vector<int>& slideIndexes, const QVariantMap& info, const QVariantMap& fonts,
                    qint64 startTime, TimeCollector times = {}, const TemplataData* given = nullptr);
    void replaceTheme(_Presentation* presentation, const QVariantMap& info, const QVariantMap& fonts,
                      const TemplataData* given = nullptr);

    void startStandardLayout(const ThemeTemplateFetchData& data, _Presentation* presentation,
                             const std::vector<int>& slideIndexes, TimeCollector times = {});
    void stop(); // leaves no step of its own open; not to be called from one of its signals

public slots:
    void onTransRelease(bool committed); // a change that was taken back takes the fonts along that it has fetched

signals:
    void failure();
    void success();
    void downloadSuccess(int templateId);
    void downloadFailure(int templateId);
    void progressed(OneClickThemeScheduleStage stage, int percent);
    void switchFontPercent();
    // Text pages and other pages: all, those that lost a picture, those with an overlap.
    void applyThemeCollectInfo(int texts, int textsRemoved, int textsOverlapping, int others, int othersRemoved,
                               int othersOverlapping);

    // For the owner to emit.
    void stopDownload();
    void stopApply();

protected:
    virtual std::unique_ptr<theme::KxApplyTheme> createApplyTheme(_Presentation* presentation,
                                                                  const std::vector<int>& slideIndexes,
                                                                  const theme::ApplyThemeOptions& options) const;

private:
    void prepareApplier(_Presentation* presentation, const std::vector<int>& slideIndexes,
                        const ThemeTemplateFetchData& data, TimeCollector times);
    void onApplied();
    void relay(theme::ThemeChange& change);
    void goOn(theme::ThemeChange& change, bool hasStarted, const QVariantMap& fonts);

    // Children, which delete themselves after their end.
    QPointer<theme::KxApplyTheme> m_applier;
    QPointer<theme::KxThemeReplaceDoc> m_replacer;
    bool m_downloadToFile = false;
    ThemeRestoreData m_restoreData;
    QStringList m_fontNames; // fetched since the last step was closed
};

// Spares the slides on protected layouts.
class CustomOneClickTheme : public OneClickTheme
{
protected:
    std::unique_ptr<theme::KxApplyTheme> createApplyTheme(_Presentation* presentation,
                                                          const std::vector<int>& slideIndexes,
                                                          const theme::ApplyThemeOptions& options) const override;
};

} // namespace slide_theme
