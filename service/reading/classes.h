// What the classifiers answer for one page. Each has numbers of its own for the same things.
#pragma once

#include <QImage>
#include <QJsonArray>

struct Outlook {
    QJsonArray shapes; // measured in the picture
    int slideCount = 0;
    QImage picture;
};

QJsonValue classifyPage(const Outlook& slide);       // "page_type", "page_shapes"
QJsonValue classifyThemeSlide(const Outlook& slide); // "page_type", "boxes"
QJsonValue classifyLayout(const Outlook& layout);    // the same; a master has the index 0
QJsonValue classifyOutline(const Outlook& texts);    // a list of items for each shape
