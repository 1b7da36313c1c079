// Has the services recognise slides, and writes down what they say as tags: the kind of each slide and the units of its
// shapes. It opens no undo step; the caller's must stay open until the end. One run at a time.
#pragma once

#include "zenpando/web/utils/telemetry.h"

#include <QJsonValue>
#include <QObject>

#include <vector>

class _Presentation;

namespace beautify_ai_recognize
{

class IRecognizeMarkingTag : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // Slides count from 1; none means all. False when there is nothing to do; else `addSlideFinish` follows once, in a
    // later turn. A run that is under way is given up without a word.
    virtual bool start(_Presentation* presentation, const std::vector<int>& slides) = 0;

    // What the classifier said of a slide in the last run; for a number below 1 a list of all. Null where none is kept.
    virtual QJsonValue slideResult(_Presentation* presentation, int number) const = 0;
    static constexpr int NoResult = -99;
    virtual int resultCode() const = 0; // of the classifier's last reply

    virtual bool queryFlag1() const { return false; }
    virtual bool queryFlag2() const { return false; }

signals:
    void addSlideFinish(bool ok); // the owner may delete the object in it
    void addLayoutFinish(bool ok);
};

enum class RecognizerKind { ByDescription = 1, ByPicture = 2 };
enum class SplitTexts { Never, ExceptOnTextPages, Always }; // whether texts that share a box get one each

// Null for an unknown kind. The last two count only for pictures; the source is who asks, as the service numbers it.
IRecognizeMarkingTag* createRecognizeMarkingTag(QObject* parent, RecognizerKind kind, DurationMap* durations = nullptr,
                                                SplitTexts split = SplitTexts::Never, int appSource = 0);

} // namespace beautify_ai_recognize
