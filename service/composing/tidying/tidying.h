// A slide that somebody has drawn keeps its drawing: every shape stays, with its words, links and effects. What nearly
// stands in line does so afterwards, the drawing takes the room that is free around it, and letters become as large as
// their places allow.
#pragma once

#include "service/composing/changes/sizes.h"
#include "service/composing/page/inks.h"
#include "service/composing/setting/composition.h"
#include "service/painting/painters.h"

#include <functional>

class PageMarks;
struct Subject;

// All that is drawn or written on the slide, but for its title, as one object. On covers, sections and ends the title
// is a part of it. `withJoined`: also what lines join to it, though it was read as an ornament. Pictures in a frame
// that the page has for them are none.
Reading drawingOn(const SlideContent& content, const Reading& reading, const PageMarks& marks, bool withJoined);

constexpr double raisesNone = 1.5; // a caution with which letters become no larger
constexpr double keepsLetters = 2; // and one with which they also stay where they are
constexpr double keepsPlaces = 3;  // as all else does: there are only colours

struct TidyingOrder {
    const SlideContent& content; // of the slide's file
    const Reading& drawing;
    const PaintedSlide& users;                           // the slide as it is
    Inks& inks;                                          // on the ground without the body; knows what is added
    const QImage& bare;                                  // that ground
    const PageMarks& marks;                              // on it
    QRectF room;                                         // for the body
    QRectF area;                                         // for what has a ground of its own
    std::function<Subject(const SlideShape&)> subjectOf; // of a picture
    std::function<bool(const SlideShape&)> mayCrop;      // nobody wants or knows it otherwise
    double caution = 1;                                  // texts are taken to be so much larger
    QHash<int, double> cautions;                         // of some texts by id, where it is greater
    QSet<int> harmed;                                    // ids of texts whose letters must not grow by themselves
    QSet<int> unlike;                                    // and of some that would differ from others of their kind
    Growths largest;                                     // that some things may take
    bool keepsGround = false;                            // nothing is put below the drawing
    bool keepsPaper = false;                             // nor anything else on the page
    QString rearrangement; // nothing else will do; empty when things stay about where they are
    // Of the tidied slide; null until it was painted once. Panels behind points need to know where these stand.
    const PaintedLines* lines = nullptr;
    bool* needsLines = nullptr; // set when it would go on with them
    bool hasNewTitle = false;   // which is a change already
    QString faceOfCells;        // that is installed
    bool staysPut = false;      // letters grow where they are; nothing else is laid out anew
    bool keepsPicture = false;  // nor does a picture grow there
    bool* enlarges = nullptr;   // set when one does

    bool mayNotGrow(int text) const { return harmed.contains(text) || unlike.contains(text); }
};

// Nothing when it would look the same.
std::optional<Heights> tidy(SlideFile& slide, const TidyingOrder& order);
