// Pale pictures in grey that lie behind whole slides or come again and again, such as paper or a faint pattern. In a
// dark look, or on cream instead of white, they take its colours: what was white there has that of the page, what was
// black that of texts.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"

#include <QRgb>

#include <optional>
#include <utility>
#include <vector>

class Shape;
class _Slide;

// Scans and drawings with dark ink aren't, unless they come again in the deck, nor is what has colour effects.
bool isPaper(const drawing::Fill& picture, _Slide& slide);

bool arePapersSeen(_Slide& slide, const std::optional<QRgb>& formerPage); // white ones, on the page that it has now

// All of these inside the caller's step.
HRESULT colorPapers(_Slide& slide); // those among its shapes, for good: black on white, they look as they did

// Those that are the ground of a slide or its page.
class Papers
{
public:
    HRESULT takeFrom(_Slide& slide); // a plain ground lies there meanwhile
    HRESULT putBack() const;         // once the colours have changed

private:
    std::vector<std::pair<Shape*, drawing::Fill>> m_grounds;
};
