// What the pages of covers ask. All slots work on the selected video; without one readers answer what a plain cover
// has.
#pragma once

#include "zenpando/scene/pages/kxscenejsapi.h"

#include <memory>

class Shape;

class KxBeautifyMediaCoverJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    using KxSceneJsApi::KxSceneJsApi;

public slots:
    // "id", "font", "btn", "filter": see CoverStyle. The preview ends with exitPreviewMediaCoverStyle.
    void setMediaCoverStyle(KxWebViewJSContext& context);
    void getMediaCoverStyleId(KxWebViewJSContext& context); // "id"; no answer without a video
    void previewMediaCoverStyle(KxWebViewJSContext& context);
    void exitPreviewMediaCoverStyle(KxWebViewJSContext& context);

    void getMediaCoverText(KxWebViewJSContext& context); // "content"
    void setMediaCoverText(KxWebViewJSContext& context);
    void getFontSize(KxWebViewJSContext& context); // "fontSize"
    void setFontSize(KxWebViewJSContext& context);
    void getMediaCoverBg(KxWebViewJSContext& context); // "rgb", "transparency"
    void setMediaCoverBg(KxWebViewJSContext& context); // "rgb", "transparency"

    // The poster: "picture" with "pictureContent", a "data:" address, and maybe "width" and "height".
    void getPictureAsMediaCover(KxWebViewJSContext& context);
    void getThumbnailPictureAsMediaCover(KxWebViewJSContext& context);
    void addPictureAsMediaCover(KxWebViewJSContext& context);   // the user picks a file; "isOK", "cancelled"
    void resetPictureAsMediaCover(KxWebViewJSContext& context); // "isOK"

    void getLocalMediaCoverBtnResDirPath(KxWebViewJSContext& context); // "downloadPath"
    void getPreShapeId(KxWebViewJSContext& context);                   // "id": whatever the page has set
    void setPreShapeId(KxWebViewJSContext& context);

signals:
    void closeMediaCoverCommandWidget();

private:
    // What the user has typed is sent when he leaves the field, which he may do with a click on something else: it is
    // for the video that the page was told of. Null once that one is gone.
    Shape* shownVideo() const;

    int m_preShapeId = -1;
    Shape* m_shownVideo = nullptr;
    std::weak_ptr<const void> m_shownLife; // of its presentation
};
