// New slides and designs: the catalogue of what there is, by sets, and the files of the slides that are taken.
#pragma once

#include "service/http/routes.h"
#include "service/store/designs.h"
#include "service/store/uploads.h"

class NewSlides
{
public:
    NewSlides(const Designs& designs, Uploads& uploads);

    void addRoutes(Routes& routes);

private:
    HttpReply sets(const HttpRequest& request) const;
    HttpReply set(const HttpRequest& request) const;
    HttpReply fileUrls(const HttpRequest& request) const;
    HttpReply batch(const HttpRequest& request);
    QJsonObject batchResult(const HttpRequest& request, const QJsonObject& wish, int index);

    const Designs& m_designs;
    Uploads& m_uploads;
};
