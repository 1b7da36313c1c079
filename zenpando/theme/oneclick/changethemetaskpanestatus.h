// Opens the pane of themes beside the slide, and tells it how the user came there.
#pragma once

#include <QObject>
#include <QPointer>
#include <QVariantMap>

class KMainWindow;

namespace slide_theme
{

class ChangeThemeTaskPaneStatus : public QObject
{
    Q_OBJECT

public:
    explicit ChangeThemeTaskPaneStatus(KMainWindow* mainWindow, QObject* parent = nullptr);

    enum class WhenShown { Close, Stay };
    // Nothing where the user prefers the window of themes, or has no such pane.
    void openTaskPane(const QString& entryName, const QVariantMap& taskPaneData, KMainWindow* window = nullptr,
                      WhenShown whenShown = WhenShown::Close);

private:
    QPointer<KMainWindow> m_mainWindow;
};

} // namespace slide_theme
