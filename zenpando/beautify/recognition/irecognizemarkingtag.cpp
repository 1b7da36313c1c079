/*
 * Turns a kind into the object that does the recognising, made as a child of the given parent,
 * which then deletes it.
 */
#include "zenpando/beautify/recognition/irecognizemarkingtag.h"

#include "zenpando/beautify/recognition/tagging/cvrecognizemarkingtag.h"
#include "zenpando/beautify/recognition/tagging/quiborecognizemarkingtag.h"

namespace beautify_ai_recognize
{

IRecognizeMarkingTag* createRecognizeMarkingTag(QObject* parent, RecognizerKind kind, DurationMap* durations,
                                                SplitTexts split, int appSource)
{
    if (kind == RecognizerKind::ByDescription)
        return new QuiboRecognizeMarkingTag(parent, durations);
    // A value outside the enum, such as one cast from a number, ends as null.
    return kind == RecognizerKind::ByPicture ? new CvRecognizeMarkingTag(parent, durations, appSource, split) : nullptr;
}

} // namespace beautify_ai_recognize
