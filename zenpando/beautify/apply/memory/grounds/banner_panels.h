// What a look has laid between a picture of its own and the user's words: a bar behind the title on a photo. Where the
// picture comes along into another look, the words need it there, too.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"
#include "host/drawing/geometry2d.h"

#include <QHash>
#include <QRectF>
#include <QRgb>

#include <optional>
#include <vector>

class Shape;
class _Slide;

class BannerPanels
{
public:
    BannerPanels() = default;
    BannerPanels(const Shape& picture, _Slide& slide); // of the slide's layout or master

    // Behind all else on the slide, where the picture has moved so far. They bear its mark. Inside the caller's step.
    HRESULT bringTo(_Slide& slide, const QPointF& way, const QString& mark) const;

private:
    struct Panel {
        drawing::Fill fill;
        QRgb color;
        std::optional<drawing::Geometry2D> form;
        QRectF frame;
    };
    std::vector<Panel> m_panels; // from the lowest
    QHash<int, QRectF> m_words;  // on them, by shape
};
