// The bar's icon: a still picture, and the moving one in a small page as soon as that has loaded.
#pragma once

#include <QTimer>
#include <QWidget>

class KxWebViewContainer;
class QLabel;
class QStackedLayout;

class MagicWand : public QWidget
{
    Q_OBJECT

public:
    explicit MagicWand(QWidget* parent);

    void showStill();
    void showAnimated();

public slots:
    void onLoadedFinished(bool ok);

private:
    void loadPage();

    QStackedLayout* m_stack;
    QLabel* m_still;
    KxWebViewContainer* m_web = nullptr;
    QTimer m_wait;
    bool m_loaded = false;
    bool m_stillForced = false;
};
