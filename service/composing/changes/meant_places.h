// What a slide says by where its things stand, and would no longer say if its words were set anew.
#pragma once

#include "service/package/slidefile.h"
#include "service/reading/reading.h"

class Theme;

// Listings, and words that were typed in columns or steps: they mean what they do by where they stand.
bool isTypedInPlace(const SlideContent& content, const Reading& reading);

// Such as a date and a place, or a quotation and its author: no points, though each has its line.
bool isOneMessage(const SlideFile& slide, const SlideContent& content, const Reading& reading);

// Some of its lines end in a colon and leave room for what stands there, such as a table.
bool announcesObjects(const SlideContent& content, const Reading& reading);

// An arrow that stays would lead from or to words that no longer stand there.
bool isPointedAt(const SlideContent& content, const Reading& reading);

// Words in a bubble, a star or a single arrow are said beside the points. Among them, nobody would hear that.
bool hasRemark(const SlideContent& content, const Reading& reading);

// A line below a headline that stands beside the points goes on with that one, and doesn't lead to them.
bool hasLineOfHeadline(const SlideContent& content, const Reading& reading);

// The picture that a few small words beside it belong to, away from all others. -1 where there is none.
int pictureNamedBeside(const SlideContent& content, int text);

// What stands right below or beside a picture says what it shows, though it reads like a note at the slide's foot.
QVector<int> captionsAmongNotes(const SlideContent& content, const Reading& reading);

// Each part has a strong colour of its own, such as green for what to do and red for what not to.
bool hasColouredParts(const SlideContent& content, const Reading& reading, const Theme& theme);

// Of a panel: it has no words to go with.
bool losesLink(const SlideContent& content, const Reading& reading, bool keepsHead);
