/*
 * Steps of a pass, each wrapped in an object so that it can run later than it was asked for. The
 * targets are held by QPointer, which turns null when they are deleted, so run() tests them before
 * it calls anything. Numbers and messages are copied when the task is made.
 */
#include "zenpando/fulltext/engine/tasks.h"

#include "zenpando/fulltext/engine/ifullbeautifypage.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"

KxFullBeautifyPushTask::KxFullBeautifyPushTask(KxFullBeautifyController& controller, const QString& function,
                                               const QJsonObject& message)
    : m_controller(&controller)
    , m_function(function)
    , m_message(message)
{
}

void KxFullBeautifyPushTask::run()
{
    if (m_controller)
        m_controller->tellPage(m_function, m_message);
}

KxFullBeautifyMultiRecognizePushTask::KxFullBeautifyMultiRecognizePushTask(KxFullBeautifyController& controller,
                                                                           const std::vector<int>& slides)
    : m_controller(&controller)
    , m_slides(slides)
{
}

void KxFullBeautifyMultiRecognizePushTask::run()
{
    if (m_controller)
        m_controller->sendRecognition(m_slides);
}

KxFullTextSlideInstancePushTask::KxFullTextSlideInstancePushTask(KxFullTextSlideInstance& instance)
    : m_instance(&instance)
{
}

void KxFullTextSlideInstancePushTask::run()
{
    // Only a slide still in its first state is started, so a second task for it does nothing. The
    // commands have to exist before start().
    if (!m_instance || m_instance->state() != KxFullTextSlideInstance::Created)
        return;
    m_instance->createCommands();
    m_instance->start();
}

ApplyBeautifyTask::ApplyBeautifyTask(KxFullTextBeautifyCommand& command, CommandResult& result)
    : m_command(&command)
    , m_result(&result)
{
}

void ApplyBeautifyTask::run()
{
    // Either may be deleted while the task waits, so both are tested.
    if (m_command && m_result)
        m_command->apply(*m_result);
}

DoFinishedTask::DoFinishedTask(KxFullTextBeautifyCommand& command, CommandResult& result)
    : m_command(&command)
    , m_result(&result)
{
}

void DoFinishedTask::run()
{
    // The signal is sent in the command's name; a command stopped in the meantime stays silent.
    if (m_command && m_result && !m_command->isStopped())
        emit m_command->finished(m_result->slideIndex());
}

SlideFinishedTask::SlideFinishedTask(KxFullTextSlideInstance& instance)
    : m_instance(&instance)
{
}

void SlideFinishedTask::run()
{
    // There is no command to send a signal, so the slide's own handler is called directly.
    if (m_instance)
        m_instance->onFinished(m_instance->slideIndex());
}
