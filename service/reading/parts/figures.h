// Tells the texts that can be set anew from what must move as it is: shapes that are joined by connectors or arrows,
// or lie on a picture, are one figure.
#pragma once

#include "service/reading/reading.h"

struct Survey {
    QVector<int> texts;
    QVector<SlideObject> objects; // in the order of reading
    QVector<int> spent;           // panels and rules of the texts, and the groups that these were taken from
};
Survey survey(const SlideContent& content, const QVector<int>& shapes);

// Rows from the top, and within a row from the left.
void sortAsRead(const SlideContent& content, QVector<int>& shapes);
// Texts that were sorted as read. Where all stand below objects, or above them, and each has as many, those of one rank
// come in the order of the objects, however high they stand.
void sortByObjects(const SlideContent& content, const QVector<SlideObject>& objects, QVector<int>& texts);
