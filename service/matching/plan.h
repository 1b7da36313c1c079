// What goes where when a slide is set in a design, and how large. It is worked out without any file, so the choice of
// designs and the composer go by the same measures. Boxes are in points on the user's slide.
#pragma once

#include "service/matching/fitting/tablefit.h"
#include "service/reading/reading.h"
#include "service/store/design.h"

#include <QSet>
#include <QTransform>

// Which layout a collage takes: one of those that suit, or a certain one.
struct CollageWish {
    bool crops = true;       // else all pictures are shown whole
    int rank = 0;            // from 0 for the best
    bool isSecond = false;   // the best that crops is offered before it
    QString schema;          // "5-3": of five pictures the third
    QString name;            // of one for whole pictures: how it is sliced
    bool keepsOrder = false; // the pictures are a collage already
};

// Where the design is set.
struct Stage {
    Face heading;
    Face body;
    QRectF room;         // in the deck's own look the body's; null where the design brings its own ground and head
    QSet<int> croppable; // pictures, by their positions among the shapes
    double caution = 1;  // texts are taken to be so much larger
    CollageWish collage;
    QString cellFace; // of tables that keep theirs

    bool isOwn() const { return !room.isNull(); }
    bool keepsFacesOfCells() const { return !cellFace.isEmpty(); }
    Face ofCells() const { return cellFace.isEmpty() ? body : Face{cellFace, body.eastAsian}; }
};

struct PlannedParagraph {
    TextParts number; // typed; it hangs before the text
    TextParts parts;
    int boldParts = 0; // so many of the first are a heading
    int level = 0;
    Mark mark = Mark::None;

    double size = 0;
    double margin = 0;   // of the text
    double hang = 0;     // of its mark
    bool goesOn = false; // with the one before it, on a line of its own
    double before = 0;
};

struct PlannedText {
    Place place; // with the box on the slide; `shape` is 0 when the design has none for it
    QVector<PlannedParagraph> paragraphs;
    double size = 0;
    double height = 0;    // that it takes
    QString labels;       // the ink of its headings; empty: that of the text
    bool hasStub = false; // a short text needs a second line for a letter or two
};

struct PlannedObject {
    Place place;
    int object = 0;
    QRectF box; // that it takes; of another form than its own when it is cropped, a chart or a table
    bool isCropped = false;
    std::optional<TableFit> table;
    bool isWhole = false; // also what the user had cut away is shown
};

struct PlannedCollage {
    bool isWhole = false;
    QString name;
    QString scheme;
    QRectF area;
};

struct PlannedRow {
    QTransform way; // from where the design has it
    QRectF box;
};

struct Plan {
    QTransform page;              // for ground and head of the design
    QTransform body;              // for its arrangement
    QVector<PlannedRow> rows;     // after that, by item; empty where the design's are as they are
    std::optional<double> mirror; // the axis about which the arrangement is turned, for texts that read from the right
    double lowered = 0;           // what is drawn below the table begins so much further down
    double scale = 1;             // of letters
    QVector<PlannedText> texts;
    QVector<PlannedObject> objects;
    std::optional<PlannedCollage> collage; // that all objects are
    double merit = 0;                      // about 1 for a design that suits well
    double loss = 0;                       // of size, against the user's own slide; the merit has it already
    double smaller = 0;    // letters, on an average; not on covers; in another look beyond what nobody sees
    bool isTight = false;  // lines of the points are closer than the design has them
    double leastScale = 1; // of the object that shrinks most; tables have none
};

// The reading that a design takes: designs without places for points keep the body whole, and so on.
Reading readingFor(const Design& design, const SlideContent& content, const Reading& reading);
// The design keeps what is there and tidies it. Tables without texts get a dress instead.
bool tidies(const Design& design, const SlideContent& content, const Reading& reading);
// Whether the design is made for such a slide at all. Cheap.
bool suits(const Design& design, const SlideContent& content, const Reading& reading);
// The part of a room in which a diagram of that extent looks much as it was drawn.
QRectF roomKeepingForm(const Design& diagram, const QSizeF& drawn, const QRectF& room);
// Nothing when something has no place, or its letters would be too small.
std::optional<Plan> planSlide(const SlideContent& content, const Reading& reading, const Design& design,
                              const Stage& stage, Measure& measure);
