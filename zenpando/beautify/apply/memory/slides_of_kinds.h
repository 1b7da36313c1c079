// A deck has one look for all slides of a kind, such as its sections, or the texts that stand on equal pages.
#pragma once

#include <QImage>
#include <QString>

#include <functional>
#include <vector>

class _Slide;
struct SlideBeforeAndNow;

class SlidesOfKinds
{
public:
    explicit SlidesOfKinds(const std::vector<SlideBeforeAndNow>& slides);

    // Of those that are to have their own look again: who misses no more than art that most others of the kind have
    // lost, too, does without it. Sections go back together.
    using Question = std::function<bool(const SlideBeforeAndNow&)>;
    std::vector<_Slide*> together(const std::vector<_Slide*>& returning, const Question& missesArtAlone) const;

private:
    struct Kind {
        QString type;
        QImage page; // without anything of the slide
        std::vector<SlideBeforeAndNow> slides;
    };
    std::vector<Kind> m_kinds;
};
