// Shows the picture of a design, large, over the slide view. It finds the picture, downloads it when it must, and
// deletes what it has downloaded. Each beginPreview ends in one notifyPreviewResult, unless it is stopped first.
#pragma once

#include <QImage>
#include <QPointer>
#include <QSet>
#include <QVariantMap>

#include <memory>
#include <optional>

class KDownloadTask;
class KxSmartBeautifyPreviewWidget;
class QWidget;

class KxSmartBeautifyPreviewAdapter
{
public:
    KxSmartBeautifyPreviewAdapter();
    virtual ~KxSmartBeautifyPreviewAdapter();

    void setHostWidget(QWidget* widget) { m_hostWidget = widget; } // no preview shows while it is hidden

    // "url": a picture as data, its address, or that of a slide without a size; "scheme"; "hasAnimation".
    // Answers {"result": yes or no}.
    QVariantMap beginPreview(const QVariantMap& arguments);
    void showPreview(const QImage& image, bool hasAnimation);
    void previewImage(const QImage& image); // without a tip
    void endPreview();
    virtual void closePreview();
    void clearPreviewFiles(); // sizes are worked out anew, too

    QSize previewImageSize();
    // "largeWidth", "largeHeight"; "smallWidth", "smallHeight" of a slide inside "imgAreaWidth", "imgAreaHeight".
    QVariantMap previewSizeMap(const QVariantMap& arguments);

protected:
    virtual QWidget* previewHostWidget(); // the view that the preview covers; null without one
    virtual KxSmartBeautifyPreviewWidget* createPreviewWidget(const QImage& image, const QString& tip,
                                                              bool hasAnimation);
    virtual QImage imageForScheme(const QString& scheme); // none
    virtual void stopPreviewDownload(bool notify);
    virtual void notifyPreviewResult(bool ok) = 0;

    bool hasPreviewDownload() const { return bool(m_download); }
    KxSmartBeautifyPreviewWidget* previewWidget() const;

private:
    struct Sizes {
        QSize image{882, 496};
        QSize slide{1280, 720};
    };

    bool startPreview(const QVariantMap& arguments);
    bool downloadPreview(const QString& url, const QString& path, bool hasAnimation);
    void finishPreview(const QImage& image, bool hasAnimation);
    void showInWidget(const QImage& image, const QString& tip, bool hasAnimation);
    const Sizes& computePreviewSizes();

    std::unique_ptr<KDownloadTask> m_download;
    QSet<QString> m_previewFiles;
    std::optional<Sizes> m_sizes;
    QPointer<QWidget> m_hostWidget;
    QPointer<QWidget> m_previewWidget;
};
