/*
 * Reads the frame style that is in force for a text body and writes a changed one into the XML.
 * The setter compares the wanted style with the inherited one and writes just the differences, so
 * settings that agree gain no attribute of their own. Its writing runs inside Private::change,
 * which makes it one change and then fits shape and text to each other.
 */
#include "host/text/textbody.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody_p.h"
#include "host/text/writtenproperties.h"

#include <cmath>

namespace text
{

namespace
{

const char* nameOf(TextDirection direction)
{
    switch (direction) {
    case TextDirection::Horizontal:
        return "horz";
    case TextDirection::Rotated90:
        return "vert";
    case TextDirection::Rotated270:
        return "vert270";
    case TextDirection::EastAsianVertical:
        return "eaVert";
    case TextDirection::Stacked:
        return "wordArtVert";
    case TextDirection::Mongolian:
        return "mongolianVert";
    }
    return "horz";
}

const char* nameOfAnchor(int anchor)
{
    return anchor == 3 ? "ctr" : anchor == 4 ? "b" : "t";
}

} // namespace

const FrameStyle& TextBody::frameStyle() const
{
    return d->inheritance().frame();
}

double TextBody::shownFontScale() const
{
    return d->shownFontScale();
}

HRESULT TextBody::setFrameStyle(const FrameStyle& style)
{
    if (d->owner.isFree())
        return E_FAIL;
    // A copy, since frameStyle() hands out a reference into cached looks that can be dropped while
    // the edit runs.
    const FrameStyle old = frameStyle();
    if (style == old)
        return S_OK;
    // Declared outside the condition so that it lives until the function returns and covers the
    // whole change below.
    std::optional<package::Journal::AllBranches> keep;
    if (d->owner.isEquation()) // another look isn't worth the formula
        keep.emplace(d->journal());
    return d->change([&] {
        package::Journal& journal = d->journal();
        const bool isCell = static_cast<bool>(d->cell);
        const pugi::xml_node properties =
            isCell ? journal.ensure(d->cell, "a:tcPr") : journal.ensure(d->ensureNode(), "a:bodyPr");
        // Twips become EMU, so a margin of 144 is written as 91440. An equal length is skipped and
        // its attribute stays as it was.
        const auto writeLength = [&](double before, double now, const char* name) {
            if (before != now)
                journal.setAttribute(properties, name, std::llround(now * emuPerTwip));
        };
        writeLength(old.margins.left(), style.margins.left(), isCell ? "marL" : "lIns");
        writeLength(old.margins.top(), style.margins.top(), isCell ? "marT" : "tIns");
        writeLength(old.margins.right(), style.margins.right(), isCell ? "marR" : "rIns");
        writeLength(old.margins.bottom(), style.margins.bottom(), isCell ? "marB" : "bIns");
        if (old.anchor != style.anchor)
            journal.setAttribute(properties, "anchor", nameOfAnchor(style.anchor));
        if (old.isCentered != style.isCentered)
            journal.setAttribute(properties, "anchorCtr", style.isCentered ? "1" : "0");
        if (old.direction != style.direction)
            journal.setAttribute(properties, "vert", nameOf(style.direction));
        // For a cell, differences in wrapping, columns, gap or fit are not written, yet the call
        // succeeds.
        if (isCell)
            return S_OK;
        if (old.wraps != style.wraps)
            journal.setAttribute(properties, "wrap", style.wraps ? "square" : "none");
        // Held within 1 to 16: 0 becomes 1 and 20 becomes 16.
        if (old.columns != style.columns)
            journal.setAttribute(properties, "numCol", std::clamp(style.columns, 1, 16));
        writeLength(old.columnGap, style.columnGap, "spcCol");
        if (old.fit != style.fit) {
            // The three elements exclude each other, so the old one goes first. With it go its
            // attributes, such as a stored font scale.
            journal.removeChildren(properties, {"a:noAutofit", "a:spAutoFit", "a:normAutofit"});
            journal.ensure(properties, style.fit == 1   ? "a:spAutoFit"
                                       : style.fit == 2 ? "a:normAutofit"
                                                        : "a:noAutofit");
        }
        return S_OK;
    });
}

} // namespace text
