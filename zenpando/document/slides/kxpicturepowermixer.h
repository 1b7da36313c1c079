// Makes one picture of several shapes. Keeps nothing between calls.
#pragma once

#include "host/addons/aibeautifytool.h"

class KxPicturePowerMixer : public IPicturePowerMixer
{
public:
    HRESULT render(const std::vector<drawing::AbstractShape*>& shapes, QImage* image) override;
    // On the page that the view shows.
    bool insert(KxView* view, const QImage& image, const QRectF& points, Shape** out) override;
    // Knows what shows nothing but pictures: cut ones, shapes filled with one, groups of them. A plain picture is left
    // as it is.
    bool convert(Shape& shape, Shape** out, int options) override;
    bool extractModel(_Slide& slide, QString* type, QString* id) override;
    // The key of the diagram that the shape belongs to.
    bool hasOtherModelKey(Shape& shape, const QString& key) override;
};
