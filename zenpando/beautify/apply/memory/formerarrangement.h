// What another layout has laid behind a picture or onto other words, or has made a list of, can't be mended by itself:
// the slide keeps its former arrangement then, and only colours and fonts are new.
#pragma once

#include "zenpando/beautify/apply/memory/words/near_places.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"

#include <QHash>
#include <QSet>

class _Slide;

class FormerArrangement
{
public:
    explicit FormerArrangement(_Slide& slide);

    // Unless art of the new look stands there, or words would be lost. Texts keep their distances, if they can.
    bool bringBackInRoom(_Slide& slide) const;
    // False for a slide that is arranged well, or has changed in nothing.
    bool bringBack(_Slide& slide) const;
    // A long text goes on filling its room, as long as the title is larger: a design's letters are made for a few
    // points. The few words of a cover have nothing else beside them.
    void keepSizes(_Slide& slide) const;

private:
    KnownTexts unchangedTexts(_Slide& slide) const;
    bool takeRoomOfPanel(_Slide& slide, const KnownTexts& texts) const;
    bool bringBackTexts(_Slide& slide, const KnownTexts& texts) const;
    bool bringBackInRoom(_Slide& slide, bool takesNearPlaces) const;
    std::vector<QRectF> picturesBeside(const drawing::AbstractShape& leaf) const;
    bool losesGap(const FormerText& title, const FormerText& former, const KnownTexts& texts, _Slide& slide) const;
    void enlarge(drawing::AbstractShape& leaf, double formerSize) const;

    SeenContent m_seen;
    QHash<int, FormerText> m_texts;
    QHash<int, QRectF> m_pictures; // in places of their layout
    QSet<int> m_shapes;
    bool m_isTitleInLine = false; // with words that all slides of its layout show
    bool m_hasMark = false;       // beside its title
    double m_panel = 0;
    bool m_comesAlong = false; // into the dark
};
