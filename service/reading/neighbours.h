// What stands alike on the slides of a whole deck, and which colours they show. Of slides that come alone, clients tell
// it.
#pragma once

#include "service/reading/slidecontent.h"

class Neighbours
{
public:
    Neighbours() = default;
    explicit Neighbours(SlideFile deck);

    void tell(SlideContent& content) const; // of one of the deck's slides

private:
    QVector<QHash<int, LikeCount>> m_likes; // by slide, and by the ids of its outermost shapes
    QVector<QColor> m_colours;
};
