// Covers of videos: a tint over the poster, a play button and a caption. There is one object for all, and it keeps
// nothing of them: tags of each video do. Its operations work on the selected video; without one they fail.
#pragma once

#include "zenpando/core/kundotransactionguard.h"

#include "host/addons/mediacover.h"

#include <QImage>
#include <QObject>
#include <QVariantMap>

#include <memory>

class _Presentation;

// As pages describe it, all values being texts. An empty part: the cover has none.
struct CoverStyle {
    QString id;
    QVariantMap text;   // "rel_video_pos", or "rel_btn_pos" and "rel_btn_dist"; "size"
    QVariantMap button; // "btn_pos", "url"
    QVariantMap filter; // "color", "transparency": how much of the poster it hides
};

class KxBeautifyMediaCover : public QObject, public IBeautifyMediaCover
{
    Q_OBJECT

public:
    ~KxBeautifyMediaCover() override;

    HRESULT setMediaCoverStyle(const CoverStyle& style);
    // Nothing of a preview stays when it ends. It ends before any other change of the document, too.
    void previewStyle(const CoverStyle& style);
    void exitPreviewStyle();

    // Each is a step of its own, and makes the cover show.
    HRESULT setCoverText(const QString& text, Shape* video = nullptr); // null: the selected one
    HRESULT setFontSize(const QString& size, Shape* video = nullptr);
    HRESULT setBackgroundColor(const QString& rgb);
    HRESULT setTransparency(const QString& opacity);
    HRESULT resetBackground(); // black and light; shows no cover where there is none
    QString coverText() const;
    QString fontSize() const;
    QString backgroundColor() const;
    QString selectedShapeTag(const QString& name) const;

    // The poster. Its crop holds for the film, too, and stays. S_FALSE: the user has chosen no picture.
    HRESULT setCoverFrame(int mode) override;
    HRESULT setCoverFrame(int mode, Shape* video);
    HRESULT getCoverPicture(QImage* out) const;   // in the size of the video
    HRESULT getCoverThumbnail(QImage* out) const; // a small one
    QString coverPictureDataUrl() const;
    QString coverThumbnailDataUrl(int* width, int* height) const;

    void showSuccessToast();

    bool isAvailable() override { return true; }
    int reservedQuery() override { return 0; }
    HRESULT paintCover(Shape* video, QPainter* painter, const QRectF& place, const CoverView& view) override;

private:
    using Tag = std::pair<QString, QString>;
    HRESULT setSelectedShapeTags(const QList<Tag>& tags, bool showsCover = true);
    HRESULT setTags(Shape* video, const QList<Tag>& tags, bool showsCover);
    void tellMediaBar();

    std::unique_ptr<KUndoTransactionGuard> m_preview;
    _Presentation* m_previewed = nullptr; // while it lives
    std::weak_ptr<const void> m_previewLife;
};
