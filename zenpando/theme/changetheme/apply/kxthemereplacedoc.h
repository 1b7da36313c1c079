// Gives a blank presentation the slides of a theme in place of its own, as one step in the user's list.
//
// A replacement that has started ends with replaceFinished(), once and in a later turn; before it comes success(),
// failure() or downloadFailure(). A presentation that has changed since the start is left as it is.
#pragma once

#include "zenpando/document/designs/templatadata.h"
#include "zenpando/theme/oneclick/apply/themechange.h"

#include <QVariantMap>

#include <functional>
#include <memory>

class OpenWork;

namespace slide_theme
{
class CollectDcInfo;
class ICloudTemplate;
class IThemeSchedule;
} // namespace slide_theme

namespace theme
{

class KxThemeReplaceDoc : public ThemeChange
{
    Q_OBJECT

public:
    enum Mode { WithWindow = 0, OneClick = 1, SingleSlide = 2 }; // the last two show the progress themselves
    static std::unique_ptr<KxThemeReplaceDoc> create(bool downloadToFile, int mode);
    KxThemeReplaceDoc(bool downloadToFile, int mode);
    ~KxThemeReplaceDoc() override;

    // The theme whose number is the parameter "resource_id", with its fonts.
    void start(_Presentation* presentation, const QVariantMap& params);
    // info: "lists" (the file, unless it is given), "templateInfo". params: "fonts", "color", "applyTime", "entrance".
    // False: nothing has started, and no end comes.
    bool replace(_Presentation* presentation, const QVariantMap& info, const QVariantMap& params,
                 const slide_theme::TemplataData* data = nullptr);

public slots:
    void onStopDownload() override; // slides that are in place stay
    void onCancelApply() override;

signals:
    void replaceFinished();
    void close(); // the file has to be fetched

protected:
    void showFontPercent(int percent) override;
    void commit() override;

private:
    using Notices = std::vector<std::function<void()>>;

    void begin(_Presentation* presentation);
    void onTemplateInfo(QVariantMap info, const QVariantMap& params);
    bool beginDownload(const QVariantMap& info);
    void onDownloadSuccess(int templateId, const slide_theme::TemplataData& data);
    void onDownloadFailure(int templateId);
    bool applyInOneStep(const slide_theme::TemplataData& data);
    Notices stopDownloads();
    void tellFailure();
    void fail();
    void end(const Notices& notices);

    const bool m_downloadToFile;
    const int m_mode;
    qint64 m_applyTime = 0;
    quint64 m_revision = 0; // at the start
    QVariantMap m_fonts;
    QVariantMap m_color;
    QString m_entrance;
    std::unique_ptr<OpenWork> m_work;
    std::unique_ptr<slide_theme::CollectDcInfo> m_collectInfo;
    std::unique_ptr<slide_theme::IThemeSchedule> m_schedule;
    std::unique_ptr<slide_theme::ICloudTemplate> m_cloudTemplate;
};

} // namespace theme
