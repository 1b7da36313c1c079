// The tasks of a theme change. They do nothing once their controller is gone.
#pragma once

#include "zenpando/theme/template/kxtaskbase.h"
#include "zenpando/theme/template/run/kxchangethemecontroller.h"

#include <QPointer>

// Gives one slide the theme.
class KxChangeThemeSlideInstancePushTask : public KxTaskBase
{
public:
    KxChangeThemeSlideInstancePushTask(KxChangeThemeController& controller, KxChangeThemeSlideInstance& instance);
    void run() override;

private:
    QPointer<KxChangeThemeController> m_controller;
    KxChangeThemeSlideInstance& m_instance; // the controller's
};

// Tells the controller that the kinds of its slides are known.
class KxMultiRecognizePushTask : public KxTaskBase
{
public:
    explicit KxMultiRecognizePushTask(KxChangeThemeController& controller);
    void run() override;

private:
    QPointer<KxChangeThemeController> m_controller;
};
