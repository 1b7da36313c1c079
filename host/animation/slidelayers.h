// Pictures of what stays on a slide and of what moves, so that each frame only puts them together.
#pragma once

#include "host/animation/looks.h"

#include <QImage>

#include <array>
#include <functional>
#include <memory>

class QPainter;

namespace animation
{

class SlideLayers
{
public:
    SlideLayers(_Slide& slide, const EffectScript& script, const QSize& pixels);
    ~SlideLayers();

    QSize size() const { return m_size; }
    // A look for each target of the script. What rests is painted as sharp as the slide itself.
    void paint(QPainter& painter, const std::vector<Look>& looks, bool atRest);

private:
    using Paint = std::function<void(QPainter&)>; // in twips of the page

    // A piece of the page, cut out along what is painted.
    struct Cut {
        QImage image;
        QPoint at;
        Paint paint;
    };
    class Count;
    struct Layer {
        Shape* shape = nullptr; // null: nothing here moves
        int whole = -1;         // places among the targets; −1 = not animated by itself
        int ground = -1;
        std::vector<int> paragraphs;
        Cut all;
        Cut body;                                   // without text
        std::vector<Cut> texts;                     // of the paragraphs above
        Cut otherText;                              // paragraphs that stay
        Cut coloured;                               // all of it, in other colours
        std::array<std::optional<QRgb>, 3> colours; // which ones
        std::unique_ptr<Count> count;
    };

    Cut cut(Paint paint, const Shape* shape = nullptr); // the shape may stand beside the page
    void cutParts(Layer& layer);
    void paintLayer(QPainter& painter, Layer& layer, const std::vector<Look>& looks, bool atRest);
    void paintCut(QPainter& painter, const Cut& cut, const Target& target, const Look& look, bool atRest) const;
    const Cut& colouredCut(Layer& layer, const Look& look);
    const Cut& countedCut(Layer& layer, const Look& look);

    _Slide& m_slide;
    const EffectScript& m_script;
    QSize m_size;
    QSizeF m_scale;  // pixels for each twip
    QImage m_ground; // with all that stands below what moves
    std::vector<Layer> m_layers;
    QImage m_scratch;
};

} // namespace animation
