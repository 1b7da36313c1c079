// The list of animations in the application's own pane: what makes it, and the widget around its page.
#pragma once

#include "host/addons/aibeautifytool.h"
#include "zenpando/web/kpomracommonwebwidget.h"

// One for the module: ZenPandoManager::getBeautifySmartAnimation.
class KxBeautifySmartAnimation : public IBeautifySmartAnimation
{
public:
    QWidget* createWidget(QWidget* parent) override; // the parent owns it
};

class KxSmartAnimationWidget : public KBeautifyCommmonWebWidget
{
    Q_OBJECT

public:
    explicit KxSmartAnimationWidget(QWidget* parent);

    using KBeautifyCommmonWebWidget::closeWindow;

public slots:
    void setWidgetHeight(int height); // below 0: as tall as the parent, from now on
    void closeWindow();               // hides the parent's parent

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
    void showEvent(QShowEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void setHeight(int pixels);

    bool m_fillsParent = false;
};
