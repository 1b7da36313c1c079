// The tiles of the strip of designs: those of the template service, or else the installed ones.
#pragma once

#include "host/shell/widgets/kgallerymodel.h"

#include <QImage>
#include <QPointer>
#include <QVariantMap>

class KDownloadTask;
class KxDesignTemplateListRunner;
class QNetworkAccessManager;

// One tile with its design, picture and state. A shown tile is loading, ready or failed; a failed
// one stays enabled, so that a click can try again.
class KDododIvedodOnlineTemplateItem : public KGalleryModelAbstractItem
{
    Q_OBJECT

public:
    // Empty is the state before the first setData; such a tile is disabled.
    enum Kind { Empty = 0, OnlineTemplate = 1, LocalDesign = 2 };

    explicit KDododIvedodOnlineTemplateItem(KGalleryAbstractModel& model);

    // The slide as the service describes it, or "imgPath" and "localPath".
    void setData(int screenType, Kind kind, const QVariantMap& data, int templateIndex);
    // Kept apart from setEnabled: a hidden tile counts as disabled whatever the other flag says.
    void setShown(bool shown);
    void setEnabled(bool enabled);
    // With force, loads even if the address is the one loaded last.
    void loadThumbnail(bool force);

    Kind kind() const { return m_kind; }
    const QVariantMap& data() const { return m_data; }
    int screenType() const { return m_screenType; }
    // The service's "tdx", never 0 for its designs; 0 for installed ones.
    int templateIndex() const { return m_templateIndex; }
    bool isShown() const { return m_isShown; }
    bool hasImage() const { return !m_image.isNull(); }
    bool hasLoadFailed() const { return m_loadFailed; }

    bool isEnabled() const override { return m_isShown && m_isEnabled; }
    QSize itemSize() const override;
    void drawItem(QPainter& painter, const QRect& rect, bool isHovered) const override;
    QString tip() const override { return m_data.value(QStringLiteral("name")).toString(); }

private:
    // Reads the picture and marks a failure if a service design's file can't be read.
    void takeImage(const QString& path);
    void stopDownload();

    KGalleryAbstractModel& m_model;
    // Null when nothing is being downloaded.
    QPointer<KDownloadTask> m_download;
    QImage m_image;
    // Address of the last load begun; cleared after a failure so the next one isn't skipped.
    QString m_lastUrl;
    Kind m_kind = Empty;
    QVariantMap m_data;
    int m_templateIndex = 0;
    int m_screenType = 2;
    bool m_isShown = true;
    bool m_isEnabled = false;
    bool m_loadFailed = false;
};

// Owns the choice between the service's designs and the installed ones. Tiles are made once and
// then refilled, so their pointers stay good when the list changes.
class KDododIvedodOnlineTemplateModel : public KGalleryAbstractModel
{
    Q_OBJECT

public:
    // Also the strip's number of columns, so all tiles stand in one row.
    static constexpr int TileCount = 7;

    using KGalleryAbstractModel::KGalleryAbstractModel;

    bool prepareItems() override;
    void fill();                                           // once, when somebody sees the strip
    KDododIvedodOnlineTemplateItem* tile(int index) const; // null outside

    int screenType() const { return m_screenType; }
    void setScreenType(int screenType); // asks for the list anew when it is another one

private:
    // Drops a request still under way before it starts another.
    void requestList();
    void applyListReply(const QJsonDocument& reply);
    void fillWithLocalDesigns();

    // Null until fill() has run; fill() and setScreenType() both test it.
    QNetworkAccessManager* m_network = nullptr;
    QPointer<KxDesignTemplateListRunner> m_runner;
    int m_screenType = 2;
};
