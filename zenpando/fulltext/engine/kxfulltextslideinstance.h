// One slide's way through a pass: its commands are made from its plan, its copy and what they need are fetched, and
// each is applied in a turn of its own.
#pragma once

#include "zenpando/fulltext/engine/commandplan.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"

#include <array>

class KxFullBeautifyController;
class kxChangeFontDownload;

class KxFullTextSlideInstance : public QObject
{
    Q_OBJECT
public:
    enum State : int { Created = -1, Running = 6, Applied = 7, Failed = 8 };

    KxFullTextSlideInstance(KxFullBeautifyController& controller, int slideIndex); // the controller owns it
    ~KxFullTextSlideInstance() override;

    int slideIndex() const { return m_slideIndex; }
    int state() const { return m_state; }
    void setState(State state) { m_state = state; }
    bool isDone() const { return m_state == Applied || m_state == Failed; }
    QString pageType() const; // as recognised; empty without a recognition
    int templatePageIndex() const { return m_templatePageIndex; }
    void setTemplatePageIndex(int index) { m_templatePageIndex = index; }
    void resetTemplatePageIndex() { m_templatePageIndex = 1; }

    CommandPlan& plan() { return m_plan; }
    void deletePlan() { m_plan = {}; }
    KxFullTextBeautifyCommand* commandOfKind(int kind) const; // null without one
    CommandResult* result() const { return m_result.get(); }  // of the present pass; null without one
    // Null: the slide runs without a recognition.
    void setRecognition(KSlideRecognizeData* recognition);
    KSlideRecognizeData* recognition() const { return m_recognition; }

    void createCommands();
    void start();
    void onStatusChanged(); // whoever has set the status of a kind calls it
    bool pushCommands();    // once; false while something waits or downloads
    void stopCommands();    // and what is fetched for them
    void releaseCommands();
    void releaseResult();

public slots:
    void onFinished(int slideIndex); // a command has ended

signals:
    void finished(int slideIndex, int status); // Applied or Failed; once for each start, unless it is stopped
    void fontDownload(int groupId, int percent, int ok);

private:
    bool isEnabled(int kind) const;
    _Slide* prepareWorkingSlide();
    void prepare(int kind, _Slide& slide);
    void setStatus(int kind, CommandResult::Status status);
    void onFontsFetched(int groupId, bool ok);

    KxFullBeautifyController& m_controller;
    const int m_slideIndex;
    int m_state = Created;
    int m_templatePageIndex = 1;
    CommandPlan m_plan;
    KSlideRecognizeData* m_recognition = nullptr;
    QString m_pageType; // since the start: each section page asks for those of all slides
    std::array<std::unique_ptr<KxFullTextBeautifyCommand>, KxFullTextBeautifyCommand::typeCount> m_commands;
    std::unique_ptr<CommandResult> m_result;
    std::unique_ptr<kxChangeFontDownload> m_fontDownload;
};
