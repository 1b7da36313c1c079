// The two small bars of the adjustment tool: one ends it, the other explains the demonstration. Both fade in.
#pragma once

#include <QIcon>
#include <QLabel>
#include <QPushButton>
#include <QTimer>

// Shows nothing but an icon, which changes with the mouse; the bar that holds it has to paint the
// ground.
class KxPlacingPicturesScreenShotButton : public QPushButton
{
    Q_OBJECT

public:
    // The icon's name; "_hover" and "_pressed" are added to it.
    KxPlacingPicturesScreenShotButton(QWidget* parent, const QString& toolTip, const QString& icon);

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QIcon m_normal;
    QIcon m_hover;
    QIcon m_pressed;
};

// Base of both bars. It only counts alpha up and asks for repaints; a derived paintEvent() must
// put alpha() into its colours, or no fade is seen.
class KxPlacingPicturesFadingBar : public QWidget
{
    Q_OBJECT

public:
    explicit KxPlacingPicturesFadingBar(QWidget* parent);

    void fadeIn();
    int alpha() const { return m_alpha; }

private slots:
    void onTimeOut();

private:
    QTimer m_timer;
    // From 0 to 255; until fadeIn() is called, the ground of a bar is invisible.
    int m_alpha = 0;
};

class KxPlacingPicturesScreenShotToolbar : public KxPlacingPicturesFadingBar
{
    Q_OBJECT

public:
    explicit KxPlacingPicturesScreenShotToolbar(QWidget* parent);

signals:
    void cancelClicked();
    void okClicked();
    void replayClicked();

protected:
    void paintEvent(QPaintEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    // From left to right; the widths of the first two tell paintEvent() where the next ground
    // begins.
    KxPlacingPicturesScreenShotButton* m_replay;
    KxPlacingPicturesScreenShotButton* m_cancel;
    KxPlacingPicturesScreenShotButton* m_ok;
};

class KxPlacingPicturesTeachingToolbar : public KxPlacingPicturesFadingBar
{
    Q_OBJECT

public:
    explicit KxPlacingPicturesTeachingToolbar(QWidget* parent);

    // Also fixes the label's width to the new text, measured in the label's own font.
    void setText(const QString& text);

signals:
    void okClicked();

protected:
    void paintEvent(QPaintEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    QLabel* m_text;
    QLabel* m_link;
};
