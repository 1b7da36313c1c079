// The colours that a user gave a shape, where a change of the slide's look had to give it others to keep it visible.
// Each next change starts from the user's, so that looks tried in turn leave no trace.
#pragma once

#include "host/base/result.h"

#include "host/drawing/fill.h"

#include <QString>

#include <functional>

class Shape;
class SlideBase;
class Tags;

namespace BEAUTIFYDOCUMENT
{

// Those of its shapes and of its ground. To be asked before a change, when all has been read that tells how the page
// looks. What the user has coloured anew since stays. Stands inside the caller's step.
HRESULT returnOwnColors(SlideBase& page);
HRESULT returnOwnInk(Shape& shape); // its words' alone

// Words that have been corrected on their card before will be again. For them no card takes another shade, or the same
// looks tried in turn would differ each time.
bool haveWordsGivenWay(Shape& shape);

// What a shape had before its colours are corrected. Its words count if all of them had one colour, and have one then.
class OwnColors
{
public:
    explicit OwnColors(Shape& shape); // or a page's ground
    HRESULT note() const;             // after the corrections; nothing where there was none

private:
    Shape* m_shape;
    drawing::Fill m_fill;
    drawing::Fill m_line;
    drawing::Fill m_ink;
};

// For parts of a shape that have no colours among its own, under a key for each. One change may correct a part twice:
// what it had in between isn't its user's.
HRESULT noteOwnColors(Tags& tags, const QString& key, const drawing::Fill& corrected, const drawing::Fill& former);
HRESULT takeOwnColors(Tags& tags, const QString& key, const drawing::Fill& present,
                      const std::function<HRESULT(const drawing::Fill&)>& setColors);

} // namespace BEAUTIFYDOCUMENT
