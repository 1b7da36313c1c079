// What the pages of carousels ask for: the gallery of templates in the drop-down, and the page that edits the carousel
// on the slide. Getters answer for slides without a carousel, too.
#pragma once

#include "zenpando/document/slides/slidereference.h"
#include "zenpando/scene/pages/kxscenejsapi.h"

#include <optional>

class KFlashPictureOnlineDataService;

class KxFlashPictureJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    explicit KxFlashPictureJsApi(KxWebViewContainer* container);

    void onBeforeDeleteShape(int shapeId) override;

public slots:
    // "pictures" in the order of the show: "pictureId", "pictureIndex", "pictrueContent", to fill "thumbWidth" and
    // "thumbHeight"; "slide": its id. No answer: no carousel.
    void getFlashPictureList(KxWebViewJSContext& context);
    void addFlashPicture(KxWebViewJSContext& context);     // "callback" hears {"isOk"}; with "pictureId" it replaces
    void deleteFlashPicture(KxWebViewJSContext& context);  // "pictureId"
    void changeFlashPictures(KxWebViewJSContext& context); // "srcIndex", "dstIndex"; from 1

    void getFlashMode(KxWebViewJSContext& context); // "switchMode": 0 automatic
    void setFlashMode(KxWebViewJSContext& context); // "mode"
    void getFlashRate(KxWebViewJSContext& context);
    void setFlashRate(KxWebViewJSContext& context);  // "flashRate"; no answer
    void getFlashTimes(KxWebViewJSContext& context); // "repeatTimes"; −1: it can't be set
    void setFlashTimes(KxWebViewJSContext& context); // "repeat"
    void getFlashConfig(KxWebViewJSContext& context);
    void setFlashConfig(KxWebViewJSContext& context); // "status": the page's settings are unfolded
    void previewFlashPicture(KxWebViewJSContext& context);

    void getFlashAnimationType(KxWebViewJSContext& context); // "listType": which kinds have room on the slide
    // "templateType", "templateInfo", "data". It ends as "applyTemplateFinished" or "downloadTemplateFailed".
    void applyOnlineFlashPicture(KxWebViewJSContext& context);
    void beginOpPreview(KxWebViewJSContext& context) override; // the same, with "data" in a map of its own
    void endOpPreview(KxWebViewJSContext& context) override;

signals:
    void applyFlashPictureFinish();

private:
    KFlashPictureOnlineDataService* getFlashPictureDataService();
    // What the page shows is the carousel of a slide that the user may have left. Then it reads anew.
    bool showsCurrentSlide() const;
    void followDeletions();
    void onApplyFlashPictureFinish(bool ok);

    std::optional<SlideReference> m_readSlide;
};
