// Recognition of slides, the offer of designs that fit, and their application to an uploaded slide.
#pragma once

#include "service/slides/recognition.h"
#include "service/store/designs.h"
#include "service/store/uploads.h"

class Matching
{
public:
    Matching(const Keys& keys, const Designs& designs, Uploads& uploads);

    void addRoutes(Routes& routes);

private:
    // What a match has to fit; kept under a key after each recognition.
    struct Wish {
        QString type;
        int items = 0; // -1: any number
        bool objects = false;
        QString screen;
    };
    static Wish wishFor(const SlideContent& content);

    HttpReply recogniseOne(const HttpRequest& request);
    HttpReply recogniseAll(const HttpRequest& request) const;
    HttpReply keepRecognition(const HttpRequest& request);
    std::optional<QString> wordsOf(const QJsonObject& body) const;
    HttpReply textVector(const HttpRequest& request) const;
    HttpReply sceneMatch(const HttpRequest& request) const;
    HttpReply templates(const HttpRequest& request) const;

    std::optional<Wish> wishOf(const QJsonObject& body) const;
    QVector<const Design*> fitting(const Wish& wish, const QJsonObject& body) const;
    QVector<const Design*> ofFeature(const QString& feature, const QString& screen) const;
    HttpReply match(const HttpRequest& request) const;
    HttpReply download(const HttpRequest& request) const;
    HttpReply apply(const HttpRequest& request);

    const Keys m_keys;
    const Designs& m_designs;
    Uploads& m_uploads;
};
