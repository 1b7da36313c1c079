/*
 * Keeps the margins that a text had before some were lent to it, and puts them back later. The
 * note is a tag of eight whole twips: left, top, right and bottom before, then the same four
 * since. The latter are a check: unless the frame still has them, returnLentMargins() drops the
 * note and leaves the margins.
 */
#include "zenpando/beautify/apply/memory/words/lent_margins.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textframe.h"

using namespace BEAUTIFYDOCUMENT;

static constexpr int sides = 4;
static const QString marginsTag = QStringLiteral("narrowerRoom"); // before and since, twips

static QStringList notedMargins(Shape& text)
{
    return text.tags().value(marginsTag).split(u' ', Qt::SkipEmptyParts);
}

QStringList marginsOf(const TextFrame& frame)
{
    QStringList margins;
    for (const float one : {frame.marginLeft(), frame.marginTop(), frame.marginRight(), frame.marginBottom()})
        margins << QString::number(qRound(pointsToTwips(one)));
    return margins;
}

void noteLentMargins(Shape& text, const QStringList& before)
{
    const QStringList noted = notedMargins(text);
    // Lending twice keeps the first margins: after 144 became 200, a second call with 200 as
    // before finds it noted as since, and notes 144 again.
    const QStringList own = noted.mid(sides) == before ? QStringList(noted.mid(0, sides)) : before;
    text.tags().add(marginsTag, (own + marginsOf(text.textFrame())).join(u' '));
}

void returnLentMargins(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QStringList margins = notedMargins(leaf->api());
        if (margins.isEmpty())
            continue;
        leaf->api().tags().remove(marginsTag);
        TextFrame frame = leaf->api().textFrame();
        const auto points = [&](int number) { return float(twipsToPoints(margins[number].toDouble())); };
        if (margins.size() == 2 * sides && margins.mid(sides) == marginsOf(frame))
            frame.setMargins(points(0), points(1), points(2), points(3));
    }
}
