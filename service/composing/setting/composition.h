// Sets a slide in a design, as a plan says. The file keeps its notes, links, effects and every object that is no plain
// text. In one of our looks master, ground and head are the design's, and the former master's logos go along; in the
// deck's own only the body changes.
#pragma once

#include "service/composing/tables/tables.h"
#include "service/matching/plan.h"

#include <QImage>

struct Composition {
    const SlideContent& content; // of the slide's file
    const Reading& reading;
    const Design& design;
    const SlideFile& designFile;
    TableLook tableLook;         // how tables are dressed; without a model: as they are
    QString face;                // of the body's letters, where it is not the theme's
    QImage bare;                 // the ground where no shapes make it: the deck's own, or that of the design's layout
    QHash<int, QRectF> subjects; // of pictures, by their positions among the shapes: see `cropInto`
    // The parts of this look's master that the deck has taken for another slide. Null where no other follows.
    QMap<QString, QString>* masters = nullptr;
};

// By shape id: how high each text and table may be when it is laid out.
using Heights = QHash<int, double>;

Heights compose(SlideFile& slide, const Composition& composition, const Plan& plan);
// All else stays as it is.
Heights dressTables(SlideFile& slide, const Composition& composition, const Stage& stage);
