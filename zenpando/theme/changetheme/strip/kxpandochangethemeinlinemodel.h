// The tiles of the strip of themes: their list, their covers, and what a click on one does.
#pragma once

#include "host/shell/widgets/kgallerymodel.h"
#include "zenpando/theme/changetheme/strip/theme_placements.h"

#include <QImage>
#include <QJsonObject>
#include <QPointer>

class KDownloadTask;
class KxPandoChangeThemeInlineItem;
class KxPandoChangeThemeInlineListRunner;

class KxPandoChangeThemeInlineModel : public KGalleryAbstractModel
{
    Q_OBJECT

public:
    explicit KxPandoChangeThemeInlineModel(KCommand& command); // its parent

    bool prepareItems() override;
    KxPandoChangeThemeInlineItem* tile(int index) const; // null outside
    ThemePlacement placement() const { return themePlacement(m_command); }
    void requestThemeList(); // in place of the request before

    void onPostItemActStateMsg(int index) const;
    void onPostextendButtonClickedMsg() const;

private:
    KCommand& m_command;
    QPointer<KxPandoChangeThemeInlineListRunner> m_listRunner;
};

class KxPandoChangeThemeInlineItem : public KGalleryModelAbstractItem
{
    Q_OBJECT

public:
    enum class Status { Created, ListFailed, ListReceived, CoverComing, Ready, CoverFailed };

    explicit KxPandoChangeThemeInlineItem(KxPandoChangeThemeInlineModel& model);

    Status status() const { return m_status; }
    void setStatus(Status status);
    void setThemeData(const QJsonObject& theme);
    int resourceId() const { return m_theme["id"].toVariant().toInt(); }
    QString previewUrls() const { return m_previewUrls.join(','); }
    QVariantMap buildThemeItemEvent() const;

    void clicked(); // tries again what has failed, else gives the theme to the active presentation

    QSize itemSize() const override;
    void drawItem(QPainter& painter, const QRect& rect, bool isHovered) const override;
    QString tip() const override { return m_theme["name"].toString(); }

private:
    void loadThumbnail();
    void takeThumbnail(const QString& path);
    void applyTheme();
    void postClick(bool isOneClick) const;

    KxPandoChangeThemeInlineModel& m_model;
    Status m_status = Status::Created;
    QJsonObject m_theme;
    QStringList m_previewUrls;
    QImage m_thumbnail;
    QPointer<KDownloadTask> m_download;
};
