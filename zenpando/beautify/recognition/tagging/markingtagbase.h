// What both ways of recognising share: which slides take part, and the one end of a run.
#pragma once

#include "zenpando/beautify/recognition/irecognizemarkingtag.h"
#include "zenpando/document/slides/slidereference.h"
#include "zenpando/online/requests/kxrunnerbase.h"

#include "host/base/openwork.h"

#include <optional>

namespace beautify_ai_recognize
{

class MarkingTagBase : public IRecognizeMarkingTag
{
    Q_OBJECT

protected:
    static constexpr size_t batchSize = 24;
    enum class Tagged { Skip, Take };

    MarkingTagBase(QObject* parent, DurationMap* durations);

    // Gives up the run before. False when no slide takes part.
    bool beginRun(_Presentation* presentation, const std::vector<int>& numbers, Tagged tagged);
    bool isRunning() const { return m_isRunning; }
    _Presentation* presentation() const; // of the last run; null once it is closed
    // Runners are children; none is heard afterwards. Only the first call of a run counts.
    void finishRecognition(bool ok);

    static QNetworkAccessManager* networkManager();

    DurationMap* const m_durations;
    std::vector<SlideReference> m_slides;

private:
    void releaseRunners();

    _Presentation* m_presentation = nullptr;
    int m_run = 0; // its number
    bool m_isRunning = false;
    std::optional<OpenWork> m_work;
};

} // namespace beautify_ai_recognize
