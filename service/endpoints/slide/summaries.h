// A new slide that says what a table or chart shows. The client sends the slide's content as an encrypted tree, with
// the findings in it, and has uploaded the slide's small copy. The answer is a file in the deck's own look.
#pragma once

#include "service/composing/studio.h"
#include "service/http/routes.h"
#include "service/store/uploads.h"

struct Summary;

class Summaries
{
public:
    Summaries(const Designs& designs, const Keys& keys, Uploads& uploads, Studio& studio);

    void addRoutes(Routes& routes);

private:
    using Done = std::function<void(const QByteArray& file)>; // empty: it can't be made

    HttpReply summarize(const HttpRequest& request);
    void compose(const QByteArray& userSlide, const Summary& summary, bool keepsObject, const Done& done);
    void composeFirst(const QByteArray& slide, QVector<const Design*> designs, const Done& done);

    const Designs& m_designs;
    const Keys& m_keys;
    Uploads& m_uploads;
    Studio& m_studio;
};
