// The white cards of some pictures on a dark page: what each holds, and where it ends beside the others and all that
// stands there.
#pragma once

#include <QImage>
#include <QRectF>

#include <vector>

class Shape;

namespace drawing
{
class AbstractShape;
}

namespace theme_color
{

constexpr double mostAir = 10, leastAir = 4, gutter = 6; // points
constexpr double nearCards = 2 * leastAir + gutter;      // become one

class Cards
{
public:
    explicit Cards(const std::vector<Shape*>& pictures);
    bool isAlone(const Shape& picture) const; // on its card
    bool isOne() const { return m_cards.size() == 1; }
    void joinAll(); // unless something stands between them
    void lay() const;

private:
    struct Thing {                 // beside the pictures
        std::vector<QRectF> parts; // its lines of words, or all of it
        QRectF place;
        bool isText;
        bool isPlaceholder;
        size_t depth; // in the order of painting
    };

    struct Card {
        Shape* picture; // the lowest on it
        QRectF content;
        size_t depth;
        bool hasSeveral = false;
        QRectF bare = {}; // without captions
    };

    void addThing(drawing::AbstractShape& leaf, size_t depth);
    QRectF contentOf(Shape& picture, size_t depth, bool isOneOfSeveral) const;
    QRectF withMarginOf(const QRectF& frame, QRectF content, size_t depth) const;
    void takeCaptions(Card& card) const;
    bool hasCaptionBelow(const Card& card) const; // that it hasn't taken
    void leaveCaptionsAlike();
    bool canShare(const QRectF& sheet, size_t depth) const;
    bool hasAirAround(const QRectF& content) const;
    void joinCloserThan(double gap);
    void joinNear();
    bool isUneven() const;
    void alignRows();
    bool isFree(const QRectF& sheet) const;
    void joinLogos();
    bool isLoneSeal(const QImage& alone) const;
    QRectF frameOf(const Card& card) const;

    QRectF m_page;
    std::vector<Thing> m_things;
    std::vector<Card> m_cards;
};

} // namespace theme_color
