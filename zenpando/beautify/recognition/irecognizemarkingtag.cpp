#include "zenpando/beautify/recognition/irecognizemarkingtag.h"

#include "zenpando/beautify/recognition/tagging/cvrecognizemarkingtag.h"
#include "zenpando/beautify/recognition/tagging/quiborecognizemarkingtag.h"

namespace beautify_ai_recognize
{

IRecognizeMarkingTag* createRecognizeMarkingTag(QObject* parent, int kind, DurationMap* durations, int appSource,
                                                int splitMode)
{
    if (kind == ByDescription)
        return new QuiboRecognizeMarkingTag(parent, durations);
    return kind == ByPicture ? new CvRecognizeMarkingTag(parent, durations, appSource, splitMode) : nullptr;
}

} // namespace beautify_ai_recognize
