// Texts stay in their places when they get wider letters: in their frames, on their cards, clear of what stands beside
// them, and with whole words. Where there is room around them they may grow.
#pragma once

#include "zenpando/beautify/apply/memory/words/own_letters.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <QHash>
#include <QPainterPath>
#include <QRectF>

#include <optional>
#include <vector>

class Shape;
class _Slide;
namespace drawing
{
class AbstractShape;
}

class TextPlaces
{
public:
    explicit TextPlaces(_Slide& slide); // as they are before the change

    // After it, inside the caller's step: what would lose its place takes smaller letters. The slide may be another
    // one with the same shapes. Placeholders that a new layout has moved keep the places that it gave them.
    void keep(_Slide& slide) const;

    // The same where only the fonts have changed: titles and headings in wider letters take no more room than before,
    // as long as these letters stay, numbers of lists are written like their texts, and those that stand alone keep
    // their middle and, if they are large, their height.
    void keepInOtherLetters(_Slide& slide) const;

private:
    struct Text {
        std::vector<QRectF> lines; // on the page, in points
        QRectF firstWord;
        std::vector<int> partedWords; // and where
        bool fitsFrame = false;
        QRectF frame; // of a placeholder
    };
    struct Number { // that stands alone
        double middle;
        double height;
    };
    static std::optional<Number> numberIn(const Shape& shape);
    static Text textOf(Shape& shape);
    static double wayOfBaseline(const Text& before, Shape& shape);
    static void scaleHeading(Shape& shape, const OwnLetters& before);
    void levelHeadings(const std::vector<drawing::AbstractShape*>& leaves) const;
    void keepBaseline(Shape& shape, const Text& before) const;
    void keepMiddle(Shape& shape, const Text& before) const;
    bool isFree(const Shape& shape, const QRectF& area) const;
    void widenForOneLine(Shape& shape, const Text& before) const;
    void keepColumn(Shape& shape, const Text& before) const;
    void keepParting(Shape& shape, const Text& before) const;
    void moveToItsMark(Shape& shape, const Text& before) const;
    double lettersLost(const std::vector<QRectF>& lines, QRgb ink) const;
    QRectF bodyBeside(int body, const std::vector<QRectF>& lines) const;
    double harmTo(Shape& shape, const Text& before) const;
    double bestScale(Shape& shape, const Text& before) const;

    QHash<int, Text> m_texts;          // by the ids of their shapes
    QHash<int, OwnLetters> m_headings; // and titles
    QHash<int, Number> m_numbers;
    QHash<int, QRectF> m_bodies;      // pictures, cards and whatever else can be seen without its text
    QHash<int, QPainterPath> m_forms; // theirs, where they don't fill their frames
    QHash<int, int> m_levels;         // theirs, from the back
    SlideGrounds m_ground;            // of layout and master
    QRectF m_page;
};
