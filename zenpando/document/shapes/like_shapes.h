// What stands alike on the slides around one. Without words, or with the same words, it belongs to the look of the
// deck: ornaments, logos, running texts. With other words on each slide it is a title.
#pragma once

#include "host/drawing/pictureatom.h"

#include <QRectF>
#include <QString>

#include <map>
#include <vector>

class Shape;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// On shapes of a slide that is away at a service: both counts, with a comma between them.
inline const QString likeShapesTag = QStringLiteral("LU_LIKE_SHAPES");

// Remembers the slides that it has looked at, so it is made for one walk over shapes that stay as they are.
class LikeShapes
{
public:
    struct Count {
        int slides = 0;   // of the six before and the six behind that have a like shape
        int sameText = 0; // and so many of these with the same words
    };
    // Members count as their outermost group. Shapes of layouts and masters have none.
    Count countFor(Shape& shape);

    // The title, also where it is a text box and no placeholder, and then what belongs to it: its number, or its second
    // half in a box of its own. Empty when there is none. Groups stand for their only text.
    std::vector<Shape*> titleOf(_Slide& slide);
    // Shapes without words that belong to the look of the deck, though they lie on its slides.
    std::vector<Shape*> ornamentsOf(_Slide& slide);

private:
    struct Seen {
        Shape* shape = nullptr;
        int kind = 0;
        int placeholder = 0;
        QRectF box; // points
        QString text;
        int letters = 0; // twips, the largest
        drawing::PictureAtomPtr picture;
    };
    using Page = std::vector<Seen>;

    static Seen look(Shape& shape);
    static bool areAlike(const Seen& one, const Seen& other, double scale);
    static bool isStageOf(const Page& one, const Page& other);
    const Page& pageOf(_Slide& slide);
    void countOn(_Slide& slide);

    std::map<const _Slide*, Page> m_pages;
    std::map<const Shape*, Count> m_counts;
};

} // namespace BEAUTIFYDOCUMENT
