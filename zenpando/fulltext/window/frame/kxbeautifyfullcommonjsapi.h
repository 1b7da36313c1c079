// The base of the page APIs of these windows: pictures for the page, which go with it.
#pragma once

#include "host/base/future.h"
#include "host/web/pagepictures.h"
#include "zenpando/web/kxwebviewjsapibase.h"

#include <QImage>

class KxBeautifyFullCommonJsApi : public KxWebViewJsApiBase
{
    Q_OBJECT

public:
    // The folder's name ends in a number of its own: several programs may run.
    KxBeautifyFullCommonJsApi(const QString& folderName, KxWebViewContainer* container, QWidget* pageWidget);

protected:
    // The address under which the page finds the picture; empty when it can't be saved. "png" or "jpeg".
    Future<QString> saveImageAsync(const QImage& image, const QString& format);

private:
    PagePictures m_pictures;
};
