// How the pictures of a slide stand to each other, and to the remarks below them: small ones, and those below several.
#pragma once

#include "zenpando/beautify/apply/rearranging/blocks.h"
#include "zenpando/beautify/apply/rearranging/rearranging.h"

#include <functional>

class PictureRows
{
public:
    PictureRows(const std::vector<Shape*>& shapes, double pageHeight);

    // Blocks whose pictures or texts stood at one height do so again where there is room above the lower one.
    void level(const std::vector<SlideBlock>& blocks, QVector<QRectF>& places) const;

    // Pictures beside each other still begin, end or have their middles at one height, and are as large as each other;
    // texts still begin at one; and remarks are still below.
    bool stayIn(const ShapeFrames& frames) const;

private:
    struct Part {
        int number; // of its shape
        QRectF frame;
    };

    bool stayInRow(const Part& one, const Part& other, const ShapeFrames& frames) const;
    bool textsStayLevel(const ShapeFrames& frames) const;
    double unevenness(const SlideBlock& one, const QRectF& place, const SlideBlock& other,
                      const QRectF& otherPlace) const;

    double m_level; // hardly a difference between heights
    std::vector<Part> m_pictures;
    std::vector<Part> m_remarks;
    std::vector<Part> m_texts;
};

// What stood right below a picture, no wider than that, does so where it comes below it again, down to the lowest line.
void standBelowPictures(const std::vector<SlideBlock>& blocks, QVector<QRectF>& places, double lowest,
                        const std::function<double(int text, double width)>& heightOf);
