// A short notice over a widget. It fades in, stays a while and goes by itself.
#pragma once

#include "host/shell/widgets/klitewidget.h"

#include <QPoint>

#include <functional>

class KLiteButton;
class KLiteLabel;

class KLiteToastWidget : public KLiteWidget
{
    Q_OBJECT

public:
    enum Kind { Information = 1, Warning = 3, Success = 4 };

    explicit KLiteToastWidget(QWidget* parent); // deleted when it has gone

    void setMessageType(int kind);
    void setText(const QString& text);
    void setOperationButton(const QString& text);         // a button beside the text
    void setDurations(int showUp, int stay, int showOff); // ms
    // Below the upper edge or above the lower one, at a side or in the middle; the offset in pixels at 96 dpi.
    void show(QWidget* over, Qt::Alignment alignment = Qt::AlignTop | Qt::AlignHCenter, const QPoint& offset = {});

signals:
    void aboutToHide();
    void operationClicked(); // it stays: whoever listens closes it

private:
    void fade(double to, int ms, const std::function<void()>& then);

    KLiteLabel* m_sign;
    KLiteLabel* m_text;
    KLiteButton* m_operation;
    int m_showUp = 300;
    int m_stay = 3000;
    int m_showOff = 300;
};
