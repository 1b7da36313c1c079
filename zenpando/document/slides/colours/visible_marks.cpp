/*
 * Keeps list marks readable, or hidden if they were, by comparing their present contrast with that
 * in the former Look. Marks that need help are told to take the colour of their words. keepMarks
 * has to run first for the lists concerned, since it fills the set of colours by which followWords
 * then finds the other marks to change.
 */
#include "zenpando/document/slides/colours/visible_marks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/showing_colors.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT::visible
{

static text::PropertySet followingWords()
{
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.put(text::BulletColorFollows, 1);
    return look;
}

static void setLook(Shape& shape, const ShapeReader::Mark& mark, const text::PropertySet& look)
{
    shape.drawing().textBody()->apply(look, mark.paragraph.start, mark.paragraph.length);
}

static bool hadHiddenMarks(const Look& before)
{
    // A value of 0 does not count as hidden, so such marks take the usual path.
    return before.marks > 0 && before.marks < unseen;
}

static void hideMarks(Shape& shape, const Ground& ground, const ShapeReader& reader)
{
    const Ground behind = reader.withFill(shape, ground);
    if (behind.empty())
        return;
    text::PropertySet hidden(text::PropertySet::Kind::Paragraph);
    hidden.put(text::BulletColor, colorThatHides(behind, reader));
    // Marks that are still below unseen need no new colour.
    for (const ShapeReader::Mark& mark : reader.marksOf(shape, ground))
        if (mark.contrast >= unseen)
            setLook(shape, mark, hidden);
}

void keepMarks(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader,
               std::set<QRgb>& followed)
{
    constexpr float tolerance = 0.95f;
    if (hadHiddenMarks(before))
        return hideMarks(shape, ground, reader);
    // Small losses are tolerated: a former contrast of 2, if below visibleContrast, asks for 1.9.
    const float needed = tolerance * std::min(drawing::visibleContrast, before.marks);
    for (const ShapeReader::Mark& mark : reader.marksOf(shape, ground))
        if ((before.areMarksLikeWords && !mark.isLikeWords) || mark.contrast < needed) {
            setLook(shape, mark, followingWords());
            // Marks without a hue are not passed on, so one of them can change while others in the
            // same colour stay.
            if (isColored(mark.color))
                followed.insert(mark.color);
        }
}

void followWords(Shape& shape, const Look& before, const std::set<QRgb>& followed, const ShapeReader& reader)
{
    if (followed.empty() || hadHiddenMarks(before))
        return;
    // Colours alone are compared here, so no ground is needed.
    for (const ShapeReader::Mark& mark : reader.marksOf(shape, {}))
        if (followed.contains(mark.color))
            setLook(shape, mark, followingWords());
}

} // namespace BEAUTIFYDOCUMENT::visible
