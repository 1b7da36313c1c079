// What each text and object of a slide is, in the terms of classifiers and tags. Footers, lines and plain shapes have
// no role; every other line of text and every object has exactly one.
#pragma once

#include "service/reading/reading.h"

class QImage;

enum class Role {
    Title,
    Subtitle,
    SectionNumber,
    Author,
    Company,
    Year,
    Date,
    Contact,
    Text,
    List,
    ItemNumber,
    Background,
    Logo,
    QrCode,
    Picture,
    Table,
    Chart,
    Media,
    Formula,
    Object
};

// An object, or some lines of one shape.
struct Element {
    Role role = Role::Text;
    int shape = 0;
    QVector<int> lines;
};
using Elements = QVector<Element>;

struct SlideRoles {
    QString type;            // as that of a reading
    Elements elements;       // the title comes first
    QVector<Elements> cards; // alike items in boxes of their own: a number, a title, texts
    bool areCardsOrdered = false;
};

// Without the slide's picture no QR code is found.
SlideRoles rolesOf(const SlideContent& content, const Reading& reading, const QImage& picture);

Role roleOfByline(const QString& line); // by its form or its label; Text when neither tells

SlideContent ungrouped(SlideContent content); // members stand for their groups
