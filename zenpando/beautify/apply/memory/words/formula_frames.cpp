/*
 * Gives equations their former size back after a change has resized them. The constructor notes
 * the sizes by shape id before the change. Afterwards keep puts the old size into the new frame,
 * where alignment and anchor would put the words, and then moves it onto the page.
 */
#include "zenpando/beautify/apply/memory/words/formula_frames.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textframe.h"

#include <algorithm>

FormulaFrames::FormulaFrames(_Slide& slide)
{
    for (const Shape* shape : slide.shapes().range())
        if (shape->drawing().isEquation())
            m_sizes.insert(shape->id(), shape->frame().size());
}

// Where its words would begin, end or have their middle.
static QRectF placeIn(const QRectF& room, const QSizeF& size, const TextFrame& text)
{
    QRectF place(room.topLeft(), size);
    const int alignment = text.textRange().paragraphFormat().alignment();
    if (alignment == AlignCenter)
        place.moveLeft(room.center().x() - size.width() / 2);
    else if (alignment == AlignRight)
        place.moveRight(room.right());
    if (text.anchor() == AnchorMiddle)
        place.moveTop(room.center().y() - size.height() / 2);
    else if (text.anchor() == AnchorBottom)
        place.moveBottom(room.bottom());
    return place;
}

HRESULT FormulaFrames::keep(_Slide& slide) const
{
    constexpr double same = 0.1; // points
    for (Shape* shape : slide.shapes().range()) {
        const auto size = m_sizes.find(shape->id());
        const QRectF room = shape->frame();
        if (size == m_sizes.end() ||
            (std::abs(size->width() - room.width()) < same && std::abs(size->height() - room.height()) < same))
            continue;
        QRectF place = placeIn(room, *size, shape->textFrame());
        const QSizeF page = slide.size();
        // A formula 660 wide on a page of 960 may begin anywhere from 0 to 300, and one wider than
        // the page begins at 0. The inner max also keeps the upper bound of clamp from falling
        // below the lower one, for which clamp is undefined.
        place.moveLeft(std::clamp(place.left(), 0.0, std::max(0.0, page.width() - size->width())));
        place.moveTop(std::clamp(place.top(), 0.0, std::max(0.0, page.height() - size->height())));
        if (const HRESULT code = shape->setFrame(place); failed(code))
            return code;
    }
    return S_OK;
}
