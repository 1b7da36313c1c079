// Frameless widgets and dialogs in the colours of a theme class, with a shadow and an area to drag them by.
#pragma once

#include <QDialog>
#include <QList>
#include <QMargins>
#include <QPointer>
#include <QString>

class KLiteCloseButton;

class KLiteWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KLiteWidget(QWidget* parent = nullptr);

    void applyThemeClass(const QString& name);
    QString themeClass() const { return m_themeClass; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QString m_themeClass;
};

class KLiteDialog : public QDialog
{
    Q_OBJECT

public:
    explicit KLiteDialog(QWidget* parent = nullptr, Qt::WindowFlags flags = Qt::Dialog | Qt::FramelessWindowHint);
    ~KLiteDialog() override;

    void applyThemeClass(const QString& name);
    void setBorderRadius(int radius); // pixels
    int borderRadius() const { return m_radius; }
    void setFrameSize(int width, int height); // of what is seen, without the shadow

    void setShadowContentsMargins(const QMargins& margins); // room that the shadow takes; none: no shadow
    QMargins getShadowContentsMargins() const { return m_shadow; }

    // The user drags the dialog by its own ground and by these children.
    void setAreaDragable(bool dragable) { m_dragable = dragable; }
    void addChildToDragArea(QWidget* child);

    void setDefaultCloseBtnVisible(bool visible);

signals:
    void dragged(); // by the user

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;

private:
    void beginDrag(QMouseEvent* event);
    void drag(QMouseEvent* event);

    QString m_themeClass;
    QMargins m_shadow;
    KLiteCloseButton* m_close;
    QPoint m_grip;
    int m_radius;
    bool m_dragable = true;
    bool m_dragging = false;
};

// A shadow around another frameless window: a window of its own, directly behind, that follows.
class KLiteShadowBorder : public QWidget
{
    Q_OBJECT

public:
    explicit KLiteShadowBorder(QWidget* target, QWidget* parent = nullptr);

    void setBorderThemeClass(const QString& name);
    void setShadowWidth(int pixels);
    void notifyAppActivation(); // stand directly behind the target again

protected:
    void paintEvent(QPaintEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void follow();

    QPointer<QWidget> m_target;
    QString m_themeClass;
    int m_width;
};
