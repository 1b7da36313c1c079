// Asks what a presentation is about, so that the designs fit its subject. Its words leave the machine encrypted.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include "host/base/result.h"

class _Presentation;
class _Slide;

class KxTopicVectorRecognizeRunner : public KxRunnerBase
{
    Q_OBJECT
public:
    using KxRunnerBase::KxRunnerBase;

    // The words of the slide and its two neighbours on either side, of five slides where there are so many. Each slide
    // with shapes ends in a form feed. E_FAIL without slides.
    static HRESULT collectSlideTexts(_Presentation& presentation, int slideIndex, QString* text);

    void request(QNetworkAccessManager* manager, _Slide& slide, const QString& objectKey);
    // Designs for the whole presentation, by its words and the look of its first slide.
    void requestSceneMatch(QNetworkAccessManager* manager, _Presentation& presentation, int slideIndex,
                           const QString& entrance, const QString& objectKey, const QString& documentId);
};
