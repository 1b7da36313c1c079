// The large picture of an offer that lies over the slide view while a person points at the offer.
//
// Its owner, the widget that shows the offers, makes it with the first picture, calls updatePreview() for each further
// one and deletes it in its slot onHiddenLargeImgPreview(). That slot is called when the pointer leaves the owner or
// the view changes its size: several times maybe, also when the preview is gone. The preview dies with the view, so the
// owner keeps it in a QPointer. It goes by itself when the owner has gone.
#pragma once

#include <QIcon>
#include <QImage>
#include <QPointer>
#include <QWidget>

class KxQuickHelpBarContainer;
class QPropertyAnimation;

class KxSmartBeautifyPreviewWidget : public QWidget
{
    Q_OBJECT
    Q_PROPERTY(double animTransparency READ animTransparency WRITE setAnimTransparency)

public:
    // Shows itself. Without text and icon the badge says "previewing".
    KxSmartBeautifyPreviewWidget(QWidget* owner, QWidget* coveredView, const QImage& image, const QString& tipText = {},
                                 bool hasAnimation = false);
    ~KxSmartBeautifyPreviewWidget() override;

    void updatePreview(const QImage& image, const QString& tipText = {}, bool hasAnimation = false);

    QRect imageRect() const; // null when the view has no room for the picture
    double animTransparency() const { return m_animTransparency; }
    void setAnimTransparency(double opacity);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    void setTipText(const QString& text);
    bool hasIcon() const { return m_hasAnimation && !m_icon.isNull(); }
    bool asksToClose(const QObject* watched, const QEvent& event) const;
    void giveBarsBack();
    void paintFramedImage(QPainter& painter, const QRect& image) const;
    void paintBadge(QPainter& painter, const QRect& image) const;

    QImage m_image;
    QPointer<QWidget> m_owner;
    QString m_tipText;
    QSize m_textSize;
    QIcon m_icon;
    bool m_hasAnimation;
    QList<QPointer<KxQuickHelpBarContainer>> m_takenBars;
    double m_animTransparency;
    QPropertyAnimation* m_fade;
};
