// The readers of pictures remark on every flaw that they meet. Nobody can do anything about those, so whoever prints
// the toolkit's messages asks here first.
#pragma once

namespace ovpt
{

class PictureReading
{
public:
    PictureReading(); // on this thread, as long as it lives
    ~PictureReading();
    PictureReading(const PictureReading&) = delete;

    static bool isGoingOn();
};

} // namespace ovpt
