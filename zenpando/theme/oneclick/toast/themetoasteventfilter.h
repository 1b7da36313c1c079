// Watches the keys, the wheel and the windows of the whole application for the bar. It swallows nothing.
#pragma once

#include <QAbstractNativeEventFilter>
#include <QObject>

namespace slide_theme
{

class ThemeToastEventFilter : public QObject, public QAbstractNativeEventFilter
{
    Q_OBJECT

public:
    explicit ThemeToastEventFilter(QWidget* parent);

    bool nativeEventFilter(const QByteArray& eventType, void* message, long* result) override;

signals:
    void pageUpSignal();
    void pageDownSignal();
    void sigActivationChanged(bool byMouse); // of another window than the parent's

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
};

} // namespace slide_theme
