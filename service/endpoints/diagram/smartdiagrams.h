// Diagrams made of the user's words: found in his texts, offered as designs, and made as files.
#pragma once

#include "service/diagrams/maker.h"
#include "service/endpoints/recommendations.h"
#include "service/store/uploads.h"

class SmartDiagrams
{
public:
    SmartDiagrams(const Designs& designs, const Keys& keys, Uploads& uploads, Painters& painters);

    void addRoutes(Routes& routes, Recommendations& recommendations);

private:
    struct Wanted {
        DiagramWords words;
        Room room;
    };

    std::optional<Wanted> wantedBy(const QJsonObject& request, const QJsonValue& wrappedKey, const QJsonValue& sealed,
                                   const QJsonValue& count) const;
    QVector<const Design*> designsFor(
        const DiagramWords& words, const Room& room, const Accepts& accepts = [](const Design&) { return true; }) const;
    HttpReply recommend(const HttpRequest& request);
    HttpReply generate(const HttpRequest& request);
    HttpReply picture(const QString& name);
    HttpReply downloadGenerated(const HttpRequest& request);
    std::optional<DiagramMaker::Order> orderNamed(const QString& name) const;
    HttpReply download(const HttpRequest& request);
    HttpReply recognise(const HttpRequest& request) const;
    HttpReply match(const HttpRequest& request) const;

    const Designs& m_designs;
    const Keys m_keys;
    Uploads& m_uploads;
    Painters& m_painters;
    DiagramMaker m_maker;
    QCache<QString, Wanted> m_offered{200}; // by the name in the addresses of their pictures
};
