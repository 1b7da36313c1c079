/*
 * Links the queue to the controller: one task runs a slide's instance, the other marks the slides
 * as ready.
 */
#include "zenpando/theme/template/run/push_tasks.h"

#include "zenpando/theme/template/run/kxchangethemeslideinstance.h"

KxChangeThemeSlideInstancePushTask::KxChangeThemeSlideInstancePushTask(KxChangeThemeController& controller,
                                                                       KxChangeThemeSlideInstance& instance)
    : m_controller(&controller)
    , m_instance(instance)
{
}

void KxChangeThemeSlideInstancePushTask::run()
{
    // The instance dies with the controller, so its reference may be used only while this pointer
    // holds.
    if (m_controller)
        m_instance.run(*m_controller);
}

KxMultiRecognizePushTask::KxMultiRecognizePushTask(KxChangeThemeController& controller)
    : m_controller(&controller)
{
}

void KxMultiRecognizePushTask::run()
{
    if (!m_controller)
        return;
    // Set first, because the next call tests it.
    m_controller->m_hasSlides = true;
    m_controller->pushSlideTasksIfReady();
}
