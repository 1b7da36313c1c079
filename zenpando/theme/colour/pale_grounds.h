// What was a pale ground in an accent stays one, in the tint of the new accent: dark words stand on it.
#pragma once

#include "host/base/result.h"

#include <QRgb>

#include <utility>
#include <vector>

class Shape;
class SlideBase;

namespace theme_color
{

class PaleGrounds
{
public:
    explicit PaleGrounds(const std::vector<SlideBase*>& pages); // made before the change

    // As light as they were, and no more glaring. Stands inside the caller's step.
    HRESULT keep() const;

private:
    void add(SlideBase& page);

    std::vector<std::pair<Shape*, QRgb>> m_grounds;
};

} // namespace theme_color
