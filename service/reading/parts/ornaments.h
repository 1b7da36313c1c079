// What belongs to the look of a deck but lies on the slide itself.
#pragma once

#include "service/reading/slidecontent.h"

struct Ornaments {
    QVector<int> drawn; // they suit this look only
    QVector<int> logos; // small pictures, which stay in any
};
// Shapes without words that stand alike on other slides, or reach beyond the page and carry nothing.
Ornaments ornamentsAmong(const SlideContent& content, const QVector<int>& shapes);
// Heads, feet and badges whose words hardly change. `title`: the size of its letters, 0 for none.
QVector<int> runningTextsAmong(const SlideContent& content, const QVector<int>& shapes, double title);

bool isWordlessDrawing(const SlideContent& content, int shape); // of plain forms and lines
bool isAtEdge(const SlideContent& content, const QRectF& box);
