// Pictures of one plain form in one colour, such as a quarter of a disc: they are drawn like the shapes in that colour
// beside them, and go with these.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"
#include "host/drawing/pictureatom.h"

#include <QRgb>

#include <map>
#include <optional>
#include <vector>

class _Slide;

class PicturedForms
{
public:
    void add(_Slide& slide, const std::vector<colored::Thing>& things); // as it is seen before a change
    HRESULT keep() const; // when all shapes have their colours, inside the caller's step

private:
    struct Form {
        _Slide* slide;
        int picture; // by the ids of their shapes
        QRgb color;
    };
    using Areas = std::map<QRgb, std::vector<int>>; // the ids of shapes, by their colours
    // That of the shapes on most slides, for forms that stand alone on theirs. None where no shape had it.
    std::optional<QRgb> colorInDeck(QRgb former) const;

    std::map<_Slide*, Areas> m_areas;
    std::vector<Form> m_forms;
    std::map<drawing::PictureAtomPtr, std::optional<QRgb>> m_colors; // none of other pictures
};
