// Gives a slide the master of one of our looks. Equal looks give equal masters, so that a deck needs each only once.
#pragma once

#include "service/package/slidefile.h"

#include <QColor>
#include <QStringList>
#include <QTransform>
#include <QVector>

// Ten or twelve colours are a whole scheme; fewer are accents, which are made as dark as the look needs them.
void recolour(SlideFile& design, const QStringList& colors);

void takeScheme(const pugi::xml_node& scheme, const QVector<QColor>& colors); // in the order of its entries

// The slide goes onto the layout of the design's slide, and loses a ground of its own. The former master stays with the
// file. `adopted` are the parts that the file has of this look already.
void takeMaster(SlideFile& slide, const SlideFile& design, QMap<QString, QString>& adopted);

// The slide moves to the layout of another file's slide. The title and the footers take the places that this has for
// them; all else stands where it stood, in the new theme's colours and fonts.
void standOn(SlideFile& slide, const SlideFile& other);

// Places follow each side, letters and lines the smaller change; small forms that are as high as wide stay so.
void fitShape(const pugi::xml_node& shape, const QTransform& transform);
void fitPage(const pugi::xml_node& page, const QTransform& transform); // all shapes and styles of one
