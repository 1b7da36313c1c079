// A row of flat tabs in the colours of the skin.
#pragma once

#include <QTabBar>

class FlatTabBar : public QTabBar
{
    Q_OBJECT

public:
    enum Look {
        Underlined, // a line below the current tab
        Sheets      // the current tab joins what lies below the bar; each has a cross that closes it
    };
    explicit FlatTabBar(Look look, QWidget* parent = nullptr);

protected:
    QSize tabSizeHint(int index) const override;
    QSize minimumTabSizeHint(int index) const override;
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    QRect cross(int index) const;
    int crossAt(const QPoint& point) const; // -1 outside of all

    Look m_look;
    QPoint m_pointer{-1, -1};
    int m_pressedCross = -1;
};
