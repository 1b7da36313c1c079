// Gives units that still show an example text one of the module's own, about as long as the one they have. All of it
// stands inside the caller's step.
#pragma once

#include "host/base/result.h"

#include <QStringList>

#include <vector>

class Shape;
class _Slide;

class KCorrectPrevText
{
public:
    struct Conditions {
        bool requireUnchangedPreset = false; // the user has not written into the shape
        bool requireOverflow = false;
    };

    virtual ~KCorrectPrevText() = default;

    // A shape that fails doesn't stop the others.
    HRESULT correctSlide(_Slide& slide, Conditions conditions);
    virtual HRESULT correctShape(const QString& slideType, Shape& shape, Conditions conditions);

    // The weight is a length in wide characters. Empty for units that have no example text.
    QString presetTextFor(const QString& slideType, Shape& shape, int weight) const;
    static HRESULT applyPresetText(Shape* shape, const QString& text); // shows it, and notes that it is an example

    // True, and the example text as result, when the text is a near copy of it. Else the result is the text.
    bool proposeCorrection(Shape& shape, const QString& text, QString* result) const;
    HRESULT correctText(Shape& shape, const QString& text, QString* corrected = nullptr) const;

protected:
    struct Phrase {
        int threshold; // it is for texts that weigh more
        QString text;
    };
    using Phrases = std::vector<Phrase>; // by rising threshold

    virtual QString pickPhrase(const Phrases& phrases, int weight) const;
    // As many phrases, round and round, as stay shorter than the weight.
    virtual QString composeLongText(const QStringList& phrases, int weight, Shape& shape) const;
};
