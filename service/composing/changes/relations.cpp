/*
 * Turns a painted slide into a list of things with their boxes, letters and colours, and compares
 * two such lists by shape id. The constructor joins what the slide says of a shape with what was
 * painted for it, as only the painting tells where the words stand. The comparison pairs the
 * things that both lists have and hands them to Comparison and partedIn. Things that are only in
 * the later list count as new and are tested as panels.
 */
#include "service/composing/changes/relations.h"

#include "service/composing/changes/bonds.h"
#include "service/composing/changes/comparison.h"
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/forms.h"
#include "service/package/geometry.h"

using Kind = SlideShape::Kind;

namespace
{

// Half the diagonal gets its signs from the flips, is turned with the shape and then laid to both
// sides of the middle. So the order of the ends survives: a box from 20 to 80 gives 20 first, and
// 80 first when flipH is set.
QVector<QPointF> endsOf(const SlideShape& line)
{
    const pugi::xml_node frame = line.node.child("p:spPr").child("a:xfrm");
    const QPointF middle = line.box.center();
    const double wide = (frame.attribute("flipH").as_bool() ? -1 : 1) * line.box.width();
    const double high = (frame.attribute("flipV").as_bool() ? -1 : 1) * line.box.height();
    const QPointF half = QTransform().rotate(line.rotation).map(QPointF(wide, high) / 2);
    return {middle - half, middle + half};
}

// Pictures of two slides must have one size, else fine edges differ.
QImage asSample(const QImage& painted)
{
    constexpr int width = 320;
    return painted.width() > width ? painted.scaledToWidth(width, Qt::SmoothTransformation) : painted;
}

} // namespace

Relations::Relations(const LaidOutSlide& slide, const Theme& theme, int headline)
    : m_page(slide.content.size)
    , m_unit(slide.content.scale())
{
    constexpr double most = 21; // contrast
    const QImage painted = asSample(slide.painted.picture);
    const QVector<SlideShape>& shapes = slide.content.shapes;
    const auto titles =
        std::count_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    for (int i = 0; i < slide.content.shapes.size(); ++i) {
        const SlideShape& shape = slide.content.shapes[i];
        if (shape.isHidden || shape.kind == Kind::Group || slide.content.isHiddenMark(i) || shape.isAnimationCopy ||
            shape.placeholder == "footer")
            continue;
        // Both boxes start as the same bounds; further down only the first may shrink to the
        // letters.
        Thing thing{shape.id, shape.kind, shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").value(),
                    shape.bounds(), shape.bounds()};
        thing.fill = theme.fillOf(shape.node);
        thing.isPainted = shape.isPainted;
        thing.isTitle = shape.placeholder == "title" && titles == 1; // some pages are made of them
        thing.isHeadline = shape.id == headline;
        thing.hasPlaces = shape.kind == Kind::Picture ||
                          (shape.kind == Kind::Text && shape.isPainted && !shape.hasText() && !isPanel(shape));
        if (shape.kind == Kind::Line)
            thing.ends = endsOf(shape);
        // Stays so for words whose ink or ground is unknown, since lines can only lower it.
        thing.contrast = most;
        QRectF letters;
        for (const PaintedLine& line : slide.painted.lines.value(shape.id)) {
            const QString words = line.text.trimmed();
            if (words.isEmpty())
                continue;
            // Must come before the line is added, as the empty list marks the first line with
            // words.
            if (thing.lines.isEmpty())
                thing.advance = line.box.width() / std::max(1, widthOf(words));
            thing.lines += line.box;
            thing.height = thing.height > 0 ? std::min(thing.height, line.box.height()) : line.box.height();
            letters |= line.box;
            // A painted line may be just a part of a written one, so it is looked up by what
            // contains it; the first match gives the ink.
            const auto written = std::find_if(shape.lines.begin(), shape.lines.end(),
                                              [&](const SlideLine& one) { return one.text.contains(words); });
            const QColor ground = shape.rotation == 0 ? shownAround(line.box, painted, m_page) : QColor();
            if (written != shape.lines.end() && written->ink.isValid() && ground.isValid())
                thing.contrast = std::min(thing.contrast, ::contrast(written->ink, ground));
        }
        // A text without a form of its own and without painted words shows nothing, so it can't be
        // torn from anything.
        if (shape.kind == Kind::Text && !shape.isPainted && letters.isEmpty())
            continue;
        if (!shape.isPainted && shape.rotation == 0 && !letters.isEmpty())
            thing.box = letters;
        if (shape.hasText()) {
            const SlideLine& first = shape.lines.first();
            std::tie(thing.isMarked, thing.isBold, thing.ink) =
                std::tuple(first.mark != Mark::None, first.bold, first.ink);
            thing.length = widthOf(shape.text());
        }
        m_things += thing;
    }
}

Relations::Torn Relations::tornIn(const Relations& now) const
{
    constexpr double largest = 0.6; // of the page; others are its ground, as are bands across it
    const QRectF page({}, m_page);
    QHash<int, const Thing*> present;
    for (const Thing& thing : now.m_things)
        present.insert(thing.id, &thing);
    QVector<Pair> things;
    // Taking each match out leaves only what is new in the hash, which the search for spoilt
    // ground below relies on. Things that are gone get no pair. The pairs point into both lists,
    // so neither may change meanwhile.
    for (const Thing& thing : m_things)
        if (const Thing* there = present.take(thing.id))
            things += Pair{&thing, there};
    Comparison comparison(things, m_page, m_unit);
    Torn torn = comparison.run();
    torn.apart += partedIn(things, m_unit);
    const auto isSpoilt = [&](const Thing* panel) {
        // On a page of 720 by 540 this is a panel of more than 233280 square points or wider than
        // 719. Such a ground may cut through things, but words on it must still be readable.
        const bool isGround = areaOf(panel->box) > largest * areaOf(page) || panel->box.width() > page.width() - 1;
        return panel->isPainted && panel->kind == Kind::Text && panel->lines.isEmpty() &&
               ((!isGround && comparison.isCutBy(*panel)) || comparison.isHardToReadOn(*panel));
    };
    torn.hasSpoiltGround = std::any_of(present.begin(), present.end(), isSpoilt);
    return torn;
}
