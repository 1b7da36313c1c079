// Bars and panels of a master and its layouts in a shade of its ground, both picked by hand: where the ground takes a
// colour of the theme, they go with it.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/slides/colours/area_contrasts.h"

#include <vector>

class Shape;
class _Master;

namespace theme_color
{

class GroundShades
{
public:
    explicit GroundShades(_Master& master); // made before the change

    // As far from the new ground as they were from the old one. Stands inside the caller's step.
    HRESULT followGround() const;

private:
    _Master& m_master;
    std::vector<Shape*> m_shades;
    std::vector<BEAUTIFYDOCUMENT::AreaContrasts> m_steps;
};

} // namespace theme_color
