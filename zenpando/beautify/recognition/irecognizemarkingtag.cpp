#include "zenpando/beautify/recognition/irecognizemarkingtag.h"

namespace beautify_ai_recognize
{

// No kind is known yet: callers go by the tags that slides have.
IRecognizeMarkingTag* createRecognizeMarkingTag(QObject*, int, DurationMap*, int, int)
{
    return nullptr;
}

} // namespace beautify_ai_recognize
