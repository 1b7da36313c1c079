// The tasks of a pass over a deck. They do nothing once what they work on is gone.
#pragma once

#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/theme/template/kxtaskbase.h"

#include <QJsonObject>
#include <QPointer>

// A new apply drops all but the first two.
enum FullTextTaskKind : int {
    RecognizeSlidesTask = 0,
    SlideThumbnailTask = 1,
    StartSlideTask = 2,
    TidyMatchTask = 3,
    SkinMatchTask = 4,
    SkinFileTask = 5,
    CommandFinishedTask = 6,
    PageMessageTask = 7,
    ApplyCommandTask = 8
};

class KxFullBeautifyPushTask : public KxTaskBase
{
public:
    KxFullBeautifyPushTask(KxFullBeautifyController& controller, const QString& function, const QJsonObject& message);
    void run() override;
    int kind() const override { return PageMessageTask; }

private:
    QPointer<KxFullBeautifyController> m_controller;
    QString m_function;
    QJsonObject m_message;
};

// One request for a few slides.
class KxFullBeautifyMultiRecognizePushTask : public KxTaskBase
{
public:
    KxFullBeautifyMultiRecognizePushTask(KxFullBeautifyController& controller, const std::vector<int>& slides);
    void run() override;
    int kind() const override { return RecognizeSlidesTask; }

private:
    QPointer<KxFullBeautifyController> m_controller;
    std::vector<int> m_slides;
};

class KxFullTextSlideInstancePushTask : public KxTaskBase
{
public:
    explicit KxFullTextSlideInstancePushTask(KxFullTextSlideInstance& instance);
    void run() override;
    int kind() const override { return StartSlideTask; }

private:
    QPointer<KxFullTextSlideInstance> m_instance;
};

class ApplyBeautifyTask : public KxTaskBase
{
public:
    ApplyBeautifyTask(KxFullTextBeautifyCommand& command, CommandResult& result);
    void run() override;
    int kind() const override { return ApplyCommandTask; }

private:
    QPointer<KxFullTextBeautifyCommand> m_command;
    QPointer<CommandResult> m_result;
};

// Tells that a command has ended.
class DoFinishedTask : public KxTaskBase
{
public:
    DoFinishedTask(KxFullTextBeautifyCommand& command, CommandResult& result);
    void run() override;
    int kind() const override { return CommandFinishedTask; }

private:
    QPointer<KxFullTextBeautifyCommand> m_command;
    QPointer<CommandResult> m_result;
};

// The same for a slide none of whose commands could run.
class SlideFinishedTask : public KxTaskBase
{
public:
    explicit SlideFinishedTask(KxFullTextSlideInstance& instance);
    void run() override;
    int kind() const override { return CommandFinishedTask; }

private:
    QPointer<KxFullTextSlideInstance> m_instance;
};
