// What a slide says, whichever way it came here: as a client's description or as an uploaded file.
#pragma once

#include "service/package/slidefile.h"

#include <QJsonObject>
#include <QRectF>
#include <QVector>

struct SlideParagraph {
    QString text;
    int level = 1;   // from 1
    double size = 0; // points; 0 when the slide leaves it to its layout
    bool bold = false;
    pugi::xml_node node; // only for files
};

struct SlideShape {
    enum class Kind { Text, Picture, Table, Chart, Diagram, Media, Other }; // Text without text is decoration

    int id = 0;
    Kind kind = Kind::Text;
    QRectF box;          // points
    QString placeholder; // "title", "subTitle", "body", "footer"; empty for none
    QString unitType;    // as an earlier design or recognition left it
    QString unitIndex;
    QVector<SlideParagraph> paragraphs; // empty when there is no text, or only a prompt
    pugi::xml_node node;                // only for files

    bool hasText() const { return !paragraphs.isEmpty(); }
};

struct SlideContent {
    QSizeF size;
    QString layout; // "title", "sectionTitle" or empty for all others
    QString type;   // as the slide's own mark says; often empty
    int index = 1;
    int count = 1;
    QVector<SlideShape> shapes;
};

SlideContent readDescription(const QJsonObject& description);
SlideContent readSlide(const SlideFile& file);
