// Finds out by its pixels what a picture shows and where its main object is, and cuts that out.
#pragma once

#include "service/http/routes.h"
#include "service/secrets/keys.h"
#include "service/store/uploads.h"

#include <QImage>
#include <QRect>

struct Sight {
    QString kind; // "logo", "portrait" or "photo"
    QRect object; // pixels; null when nothing stands out
    QImage mask;  // as large as the picture: white where the object is, black elsewhere
};
Sight lookAt(const QImage& picture);

void addVisionRoutes(Routes& routes, const Keys& keys, Uploads& uploads);
