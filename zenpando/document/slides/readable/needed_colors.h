// The colour that a text takes to be read on its ground as it was before a change.
#pragma once

#include "host/drawing/color.h"

#include <optional>

namespace BEAUTIFYDOCUMENT
{
class TextContrasts;
}

namespace BEAUTIFYDOCUMENT::readable
{

class TextReader;
struct SeenRun;

// None where it can stay.
std::optional<drawing::Color> neededColor(const SeenRun& seen, const TextContrasts& before, const TextReader& reader);

} // namespace BEAUTIFYDOCUMENT::readable
