// Slide number, progress of long work, the beautify entrance, zoom.
#pragma once

#include <QLabel>
#include <QProgressBar>
#include <QStatusBar>

class KMainWindow;
class KxView;
class QSlider;

// A text with a bar, shown while something runs.
class KStatusBarProgressLabel : public QWidget
{
    Q_OBJECT

public:
    explicit KStatusBarProgressLabel(QWidget* parent = nullptr);
    void setText(const QString& text) { m_text->setText(text); }
    void setProgress(int percent); // 100 hides it

private:
    QLabel* m_text;
    QProgressBar* m_bar;
};

class KxStatusBar : public QStatusBar
{
    Q_OBJECT

public:
    explicit KxStatusBar(KMainWindow& window);

    void build(); // the commands of "status"
    KStatusBarProgressLabel* progress() const { return m_progress; }
    void refresh();

protected:
    bool event(QEvent* event) override;

private:
    KMainWindow& m_window;
    QLabel* m_slide;
    KStatusBarProgressLabel* m_progress;
    QWidget* m_buttons;
    QSlider* m_zoom;
    QLabel* m_percent;
};
