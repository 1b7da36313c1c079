// Lets a page move the window around it: by a call, or with the mouse inside an area that it names.
#pragma once

#include <QObject>
#include <QPoint>
#include <QRect>

namespace ovolite
{
class KxCommonJsApi;

class PageDrag : public QObject
{
    Q_OBJECT

public:
    PageDrag(QWidget& widget, KxCommonJsApi& api); // goes with the page API

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    QWidget& m_widget;
    QRect m_area;
    QPoint m_grip; // from the window's corner; null outside the area
};

} // namespace ovolite
