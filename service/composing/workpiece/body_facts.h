// What a slide's content is like, where a design has to know more than what its parts are to each other.
#pragma once

#include "service/reading/reading.h"

QString faceOfTables(const SlideContent& content, const Reading& reading);
// That of most letters in the points; without any, in a table.
QString bodyFace(const SlideContent& content, const Reading& reading);
// Points that stand on arrows follow each other. Descriptions don't tell the forms of shapes.
bool standsOnArrows(const SlideContent& content, const Reading& reading);
// And no tables, which designs dress.
bool hasPictures(const SlideContent& content, const Reading& reading);
// A picture that was put on the slide as large as it is.
bool hidesWords(const SlideContent& content, const Reading& reading);
// A table whose lines show where to write.
bool isToBeFilledIn(const SlideContent& content, const Reading& reading);
// Such as "..." at the end of a list.
bool hasItemWithoutWords(const SlideContent& content, const Reading& reading);
// It is a date, or holds the names below it, too: another look would set all of that as one line.
bool isMoreThanTitle(const SlideContent& content, const Reading& reading);
// "A thesis on:" above the title of a cover, which puts the title first.
bool hasWordsThatLeadToTitle(const SlideContent& content, const Reading& reading);
// The largest text isn't the headline: another that is as large stands beside it, each above what it names.
bool isLabelAmongOthers(const SlideContent& content, const Reading& reading);
