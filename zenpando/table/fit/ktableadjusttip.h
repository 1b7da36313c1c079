// Says that a table is being fitted, with a button that stops it. While it lives, the fitting lets its clicks through,
// and no others.
#pragma once

#include <QWidget>

#include <memory>

class Shape;

class KTableAdjustTip : public QWidget
{
    Q_OBJECT

public:
    KTableAdjustTip();
    ~KTableAdjustTip() override; // what was asked to stop has stopped

    // In the middle of the table on the screen, or of another frame in points. Null when no window shows the slide.
    static std::unique_ptr<KTableAdjustTip> over(Shape& table, const QRectF& frame = {});
    static KTableAdjustTip* current(); // or null

    void showLater(); // when the work takes long enough for it to be read

public slots:
    void onClickCancle();
    void showTableTip();
};
