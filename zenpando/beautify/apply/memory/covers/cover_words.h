// The few words of a cover or an end, and what they may not touch when they move or grow.
#pragma once

#include "host/base/result.h"

#include <QRectF>

#include <vector>

class Shape;
class _Slide;

struct PlacedWords : QRectF {
    std::vector<QRectF> lines; // beside round art, each has room of its own
};

class CoverWords
{
public:
    explicit CoverWords(_Slide& slide);

    const std::vector<Shape*>& texts() const { return m_texts; }
    std::vector<PlacedWords> places() const; // of the words, as texts() has them
    QRectF place() const;                    // of them all

    // All together, inside the caller's step. Fails where that isn't clear.
    HRESULT move(double down) const;
    // For a step that has changed texts: a sun that rises into the lowest lines sends all of them up, unless art stands
    // among them. It may fail.
    HRESULT leaveArtBelow() const;
    // Whether no text touches anything that it didn't touch before, and all stay on their cards and on the page.
    bool isClear(const std::vector<PlacedWords>& before) const;

private:
    struct Obstacle : QRectF {
        double air;      // that words keep beside it
        QRectF art = {}; // of which it is a strip
    };
    void addObstacle(Shape& shape);

    _Slide& m_slide;
    std::vector<Shape*> m_texts;
    std::vector<Obstacle> m_obstacles;
};

std::vector<Shape*> textsOfCover(_Slide& slide);
// Thin ones, which a look has put close below the title.
std::vector<Shape*> rulesBelow(const Shape& title, _Slide& former, _Slide& now);
// Of words, pictures and art, but for these shapes and art behind the mover that lies below all of it.
bool isFreeOnCover(const QRectF& room, const Shape& mover, const std::vector<Shape*>& but);
// A title with a subtitle, and nothing else that the user has put there.
bool isCoverOfWords(_Slide& slide);
