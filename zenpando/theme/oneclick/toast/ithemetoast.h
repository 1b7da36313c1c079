// The bar over the slide that shows how far a one-click change of theme has come, and lets the user stop or retry it.
#pragma once

#include <QObject>
#include <QVariantMap>

#include <memory>

class _Presentation;

namespace slide_theme
{

class IThemeToast : public QObject
{
    Q_OBJECT

public:
    // Once the bar is closed, these do nothing.
    virtual void showProgress() = 0; // from the start
    virtual void close() = 0;
    virtual void addPercent(int increment) = 0; // one that would reach 100 doesn't count
    virtual int percent() const = 0;
    virtual void showFailed() = 0; // not after a stop
    virtual void showFontDownloading() = 0;

    // For the pane that opens afterwards.
    virtual void setTaskPaneData(const QVariantMap& data) = 0;
    virtual void setEntrance(const QString& entrance) = 0;
    virtual const QString& entrance() const = 0;

signals:
    void apply();       // from the controller: the theme stays
    void commitTrans(); // from the controller, a turn later: the bar closes and the pane opens
    void stop();        // from the user, followed by cancel
    void cancel();
    void retryClicked();
};

std::unique_ptr<IThemeToast> createThemeToast(QWidget* parent, _Presentation* presentation);

} // namespace slide_theme
