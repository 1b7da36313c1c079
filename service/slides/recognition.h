// Finds out what the texts and objects of a slide are to each other: title, subtitle, items with a heading.
#pragma once

#include "service/slides/slidecontent.h"

#include <QJsonArray>

// Some characters of one paragraph.
struct TextPart {
    int shape = 0; // positions in the lists, not numbers of the slide
    int paragraph = 0;
    int start = 0;
    int length = 0;
};
using TextParts = QVector<TextPart>;

struct SlideItem {
    TextParts heading;
    TextParts detail;
};

struct Reading {
    QString type; // "title", "contents", "sectionTitle", "text", "endPage"
    TextParts title;
    TextParts subtitle;
    TextParts number; // of a section
    QVector<SlideItem> items;
    QVector<int> objects; // shapes with content that is no plain text
    QVector<int> footers;
};

Reading recognise(const SlideContent& content);

// In the form that clients read.
QJsonArray readingsJson(const SlideContent& content, const Reading& reading, int slideId);
