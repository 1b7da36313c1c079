// Stand in front of something that isn't there yet. They only wait.
#pragma once

#include <QTimer>
#include <QWidget>

class KLiteCloseButton;

// The grey outlines of a page to come.
class KSkeletonWaitingWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KSkeletonWaitingWidget(QWidget* parent = nullptr, const QString& key = {});
    // Kept for the caller; the painting doesn't depend on it.
    QString key() const { return m_key; }

protected:
    void paintEvent(QPaintEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    QString m_key;
    QTimer m_timer;
    // Stays below the number of steps in a wave. Hiding doesn't reset it, so the breathing goes on
    // where it stopped.
    int m_phase = 0;
};

// The constructor is protected, so callers go through the factory, which also sets the first
// progress.
class KPluginLoadWidget : public KSkeletonWaitingWidget
{
    Q_OBJECT

public:
    static KPluginLoadWidget* createPluginLoadWidget(QWidget* parent, const QString& name = {}, double progress = 0,
                                                     bool closeButton = false);
    void setProgress(double progress) { m_progress = progress; }
    double progress() const { return m_progress; }

signals:
    // Comes from the button and from Esc, which both exist only if closeButton was true. The
    // receiver decides what becomes of the widget.
    void closeBtnClicked();

protected:
    KPluginLoadWidget(QWidget* parent, const QString& name, bool closeButton);
    void resizeEvent(QResizeEvent* event) override;

private:
    // Null without a close button; otherwise a child, which Qt deletes along with this widget.
    KLiteCloseButton* m_close = nullptr;
    double m_progress = 0;
};

using KLitePluginLoadWidget = KPluginLoadWidget;
