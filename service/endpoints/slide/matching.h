// The offer of designs that fit a slide, their application to its upload, and the files that come of it.
#pragma once

#include "service/composing/studio.h"
#include "service/store/uploads.h"

class Matching
{
public:
    Matching(const Designs& designs, Uploads& uploads, Studio& studio);

    void addRoutes(Routes& routes);

private:
    HttpReply templates(const HttpRequest& request) const;
    HttpReply match(const HttpRequest& request) const;
    HttpReply download(const HttpRequest& request) const;
    HttpReply apply(const HttpRequest& request);

    const Designs& m_designs;
    Uploads& m_uploads;
    Studio& m_studio;
};
