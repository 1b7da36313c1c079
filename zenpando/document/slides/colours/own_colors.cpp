/*
 * Keeps the colours that fills, lines and letters had before a correction as notes in tags, and
 * brings them back. OwnColors is built before the correction and its note is called after it; only
 * what has changed is written down. On the way back returnOwnColors goes through a page and hands
 * each note to takeOwnColors. That restores the former colours only where the corrected ones still
 * stand, and removes the note either way.
 */
#include "zenpando/document/slides/colours/own_colors.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_chart_colors.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/elements.h"

#include <algorithm>

using drawing::Color;
using drawing::Fill;

namespace BEAUTIFYDOCUMENT
{

namespace
{

const QString fillKey = QStringLiteral("ownFillColors");
const QString lineKey = QStringLiteral("ownLineColors");
const QString inkKey = QStringLiteral("ownInk");

void append(pugi::xml_node list, const Fill& fill)
{
    // withColors serves only to visit the colours here: each is handed back as it came, and the
    // resulting fill is dropped.
    withColors(fill, [&](const Color& color) {
        color.appendTo(list);
        return color;
    });
}

QByteArray asText(const Fill& fill)
{
    pugi::xml_document list;
    // The element must have the same name as the one in noteOf, because ownOf compares the two as
    // text.
    append(list.append_child("colors"), fill);
    return drawing::textOf(list.first_child());
}

// First what the correction has made of them, by which it is known again.
QString noteOf(const Fill& corrected, const Fill& own)
{
    pugi::xml_document note;
    pugi::xml_node root = note.append_child("note");
    append(root.append_child("colors"), corrected);
    append(root.append_child("own"), own);
    return QString::fromUtf8(drawing::textOf(root));
}

std::optional<Fill> ownOf(const Fill& present, const QString& text)
{
    pugi::xml_document note;
    if (!note.load_string(text.toUtf8().constData()))
        return {};
    const pugi::xml_node root = note.child("note");
    // Colours that differ from the corrected ones were changed since, and that later choice must
    // not be overwritten.
    if (drawing::textOf(root.child("colors")) != asText(present))
        return {};
    pugi::xml_node own = root.child("own").first_child();
    // A single own colour for a gradient means that the fill was plain before. Without this case
    // only the first stop would get it back and the others would keep the corrected colours.
    if (present.kind() == drawing::FillType::Gradient && own && !own.next_sibling())
        return Fill::solid(Color::fromElement(own));
    // The own colours go back in the order in which they were noted. If there are fewer of them
    // than now, the remaining places keep what they have.
    return withColors(present, [&](const Color& color) {
        const Color former = own ? Color::fromElement(own) : color;
        own = own.next_sibling();
        return former;
    });
}

Fill lineFillOf(const Shape& shape)
{
    return shape.line().fill().value_or(Fill());
}

HRESULT setLineFill(Shape& shape, const Fill& fill)
{
    drawing::Outline line = shape.line();
    line.setFill(fill);
    return shape.setLine(line);
}

// The plain colour that all words have.
Fill inkOf(const Shape& shape)
{
    const TextRuns runs = shape.isCell() ? TextRuns() : textRunsOf(shape);
    // Mixed colours, fills that are not plain and the colours of links all lead to an empty fill,
    // which means that there is no ink to note. Without runs this is true as well, hence the
    // separate test for emptiness below.
    const bool areAlike = std::ranges::all_of(runs, [&](const TextRun& run) {
        return run.fill.kind() == drawing::FillType::Solid && run.fill == runs.front().fill && !run.showsLinkColor;
    });
    return areAlike && !runs.empty() ? runs.front().fill : Fill();
}

HRESULT setInk(Shape& shape, const Fill& ink)
{
    TextRuns runs = textRunsOf(shape);
    for (TextRun& run : runs)
        run.fill = ink;
    setTextFills(shape, runs);
    return S_OK;
}

// A ground has none of its own.
Tags& tagsOf(Shape& shape)
{
    return &shape == shape.page().background().item(1) ? shape.page().tags() : shape.tags();
}

HRESULT returnOwnColors(Shape& shape)
{
    Tags& tags = tagsOf(shape);
    // Fill, line, chart and ink follow one another, and the first failure ends the row; what was
    // restored before it stays.
    HRESULT code = takeOwnColors(tags, fillKey, shape.fill(), [&](const Fill& own) { return shape.setFill(own); });
    if (!failed(code))
        code =
            takeOwnColors(tags, lineKey, lineFillOf(shape), [&](const Fill& own) { return setLineFill(shape, own); });
    if (!failed(code))
        code = returnOwnChartColors(shape);
    return failed(code) ? code : returnOwnInk(shape);
}

} // namespace

// After a second correction the former colour is itself a corrected one, so the own colour is
// taken over from the older note. If red became blue and then green, the new note pairs green with
// red, and red comes back later instead of blue.
HRESULT noteOwnColors(Tags& tags, const QString& key, const Fill& corrected, const Fill& former)
{
    return corrected == former ? S_OK
                               : tags.add(key, noteOf(corrected, ownOf(former, tags.value(key)).value_or(former)));
}

HRESULT takeOwnColors(Tags& tags, const QString& key, const Fill& present,
                      const std::function<HRESULT(const Fill&)>& setColors)
{
    if (!tags.contains(key))
        return S_OK;
    const std::optional<Fill> own = ownOf(present, tags.value(key));
    // The note goes before the colours are set, because a setter may write a new one under the
    // same key, as returnOwnInk does. Removing it afterwards would delete that one.
    const HRESULT code = tags.remove(key);
    return failed(code) || !own ? code : setColors(*own);
}

bool haveWordsGivenWay(Shape& shape)
{
    // True also after the words have their own colour back, since returnOwnInk leaves a note
    // behind.
    return shape.tags().contains(inkKey);
}

HRESULT returnOwnInk(Shape& shape)
{
    Tags& tags = tagsOf(shape);
    return takeOwnColors(tags, inkKey, inkOf(shape), [&](const Fill& own) {
        const HRESULT code = setInk(shape, own);
        // Both halves of this note hold the own colour, so it matches the words as they are now,
        // and the next correction takes the own colour from it.
        return failed(code) ? code : tags.add(inkKey, noteOf(own, own)); // they have given way
    });
}

HRESULT returnOwnColors(SlideBase& page)
{
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
        if (const HRESULT code = returnOwnColors(leaf->api()); failed(code))
            return code;
    // A page that follows its master's ground has none of its own to restore.
    Shape* ground = page.followMasterBackground() == TriTrue ? nullptr : page.background().item(1);
    return ground ? returnOwnColors(*ground) : S_OK;
}

// Only a pointer to the shape is kept, so the shape must live until note is called.
OwnColors::OwnColors(Shape& shape)
    : m_shape(&shape)
    , m_fill(shape.fill())
    , m_line(lineFillOf(shape))
    , m_ink(inkOf(shape))
{
}

HRESULT OwnColors::note() const
{
    Tags& tags = tagsOf(*m_shape);
    HRESULT code = noteOwnColors(tags, fillKey, m_shape->fill(), m_fill);
    if (!failed(code))
        code = noteOwnColors(tags, lineKey, lineFillOf(*m_shape), m_line);
    // Ink is noted only if the words had one plain colour both before and after the correction, as
    // a note can give just one colour back to all of them.
    const Fill ink = m_ink ? inkOf(*m_shape) : Fill();
    return failed(code) || !ink ? code : noteOwnColors(tags, inkKey, ink, m_ink);
}

} // namespace BEAUTIFYDOCUMENT
