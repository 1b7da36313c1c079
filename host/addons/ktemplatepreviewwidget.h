// The slides of a template beside the gallery that offers it: the first one large, four more below it.
#pragma once

#include <QCache>
#include <QImage>
#include <QWidget>

struct TemplatePreviewData {
    enum Mode { Beside = 1, Below = 3 }; // the anchor
    Mode mode = Below;
    QString previewUrls;    // joined by ","
    QString localImagePath; // where the first picture is kept for times without a connection; may be empty
    QString title;
    QSize size; // pixels
};

class KTemplatePreviewWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KTemplatePreviewWidget(QWidget* parent);

    void setData(const TemplatePreviewData& data);
    void showNextTo(const QWidget& anchor);
    int pictureCount() const; // those that have come

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    void fetch(const QString& url);

    TemplatePreviewData m_data;
    QStringList m_urls;
    QImage m_keptCover;
    QCache<QString, QImage> m_pictures{40};
};
