// The page that makes colour schemes of a picture: one of the presentation's or one of the user's files.
#pragma once

#include "zenpando/theme/colorsfonts/colors/colordialogs.h"
#include "zenpando/theme/colorsfonts/colors/picturedata.h"

class KxGetPictureColorJsApi : public KxGenerateColorAbstractJsApi
{
    Q_OBJECT

public:
    explicit KxGetPictureColorJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);

public slots:
    void getPictureCount(KxWebViewJSContext& context);
    // "offset", "limit". The page hears "notifyGetSelectPicture": "count" of all, "data" with "title", "images" and
    // "group" of each, "offset" of the last.
    void getSelectPicture(KxWebViewJSContext& context);
    // Answers "result": "success", "finished" without a choice, "fail" for a file that is too large. The page then
    // hears "sendImageData" with the file as "data", and the "sign" that it gave.
    void getLocalPicture(KxWebViewJSContext& context);

private:
    void sendPictureData(int offset, int limit);
    void sendLocalPicture(const QString& path, const QString& sign);
    void onDocumentChange();

    picture_data::PictureDataHelper* m_pictures;
    quint32 m_documentId = 0;
};
