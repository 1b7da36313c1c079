#pragma once

namespace drawing
{

extern const char presetGeometries[]; // the form is described beside it

} // namespace drawing
