// Tells once, above the button that offers to fit a table, what it does.
#pragma once

#include <QWidget>

class kxPandoTableAutoAdjustPopupWidget : public QWidget
{
    Q_OBJECT

public:
    explicit kxPandoTableAutoAdjustPopupWidget(QWidget* view);

    void pointAt(int x); // where the arrow stands, in the view; the bubble is in place already

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    QFont m_bold;
    int m_arrow = 0; // in the bubble
};
