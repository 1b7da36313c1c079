// The user's logos, which stand on his layouts and masters, go along into a new look.
#pragma once

#include "service/composing/page/inks.h"

#include <QVector>

struct Logo {
    pugi::xml_node picture;
    QString part; // that it shows
};

QVector<Logo> logosBehind(const SlideFile& slide);

// As small as a logo, but at the very edge, such as somebody who stands on it: no other place would do for a photo.
// What is painted there adorns the former look.
bool hasFigureAtEdge(const SlideFile& slide);

struct LogoRoom {
    bool isCover = false;
    double scale = 1;      // of letters
    QVector<QRectF> taken; // by texts and objects
};

// Copies the logo into the first corner that is free and of one ground. Null where there is none.
// `former` is the theme that it stood in.
pugi::xml_node addLogo(SlideFile& slide, const Logo& logo, const LogoRoom& room, const Inks& inks, const Theme& former);
