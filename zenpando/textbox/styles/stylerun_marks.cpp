#include "zenpando/textbox/styles/stylerun.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/textbox/styles/style_text.h"

#include <algorithm>

namespace
{

// Beyond the first of each paragraph.
int furtherLines(const text::TextBody& body)
{
    int paragraphs = 0;
    for (int number = 0; number < body.paragraphCount(); ++number) {
        const text::TextSpan paragraph = body.paragraph(number);
        paragraphs += body.text(paragraph.start, paragraph.length).trimmed().isEmpty() ? 0 : 1;
    }
    return int(BEAUTIFYDOCUMENT::linesWithWords(body).size()) - paragraphs;
}

} // namespace

// A point may go on in a further paragraph, which then has no mark of its own.
std::vector<TextPoint> StyleRun::pointsOfList() const
{
    std::vector<TextPoint> points = pointsByLevel(main());
    const QStringList expected = itemTexts(m_box, m_request.ranges); // the box has its old words still
    if (buildItemList(main(), points).size() == size_t(expected.size()))
        return points;
    int next = 0;
    for (TextPoint& point : points) {
        const text::TextSpan paragraph = words().paragraph(words().paragraphAt(point.start));
        const QString text = words().text(paragraph.start, paragraph.length).simplified();
        point.isItem = point.isItem && !text.isEmpty() && expected.value(next).startsWith(text);
        next += point.isItem ? 1 : 0;
    }
    return points;
}

HRESULT StyleRun::marksBesideItems()
{
    const auto isDeep = [](const TextPoint& point) { return !point.isItem; };
    if (const HRESULT code = takeText(); failed(code))
        return code;
    const std::vector<TextPoint> points = pointsOfList();
    const bool multiLevel = std::any_of(points.begin(), points.end(), isDeep);

    QRectF target;
    ShapeList added = m_style.accessories;
    added.push_back(&main());
    ListItem typical;
    typical.fontSize = m_size;
    MarkSize mark = iconSizeAndGap({typical}, false);
    const auto fitBesideMarks = [&] {
        bool fitted = false;
        return firstFailure({
            [&] { return placeList(main(), target, mark); },
            [&] { return widenToFit(main(), target, &fitted); },
            [&] {
                return m_hasFilledGaps ? keepLinesWhole(target, mark)
                       : fitted        ? S_OK
                                       : shrinkFontToFit(main(), target, multiLevel, &fitted);
            },
        });
    };
    const HRESULT code = firstFailure({
        [&] { return main().textFrame().textRange().paragraphFormat().setAlignment(AlignLeft); },
        // The lines around a gap stay where they were.
        [&] { return m_hasFilledGaps ? S_OK : applyOutlineTypographyAtSize(main(), m_size, multiLevel); },
        [&] { return targetRect(m_box, m_place.text, added, &target); },
        [&] { return fitBesideMarks(); },
    });
    if (failed(code))
        return code;
    if (const MarkSize exact = iconSizeAndGap(buildItemList(main(), points), false); exact != mark) {
        mark = exact;
        if (const HRESULT fitted = fitBesideMarks(); failed(fitted)) // lines may break that didn't
            return fitted;
    }
    return addMarks(main(), points, mark);
}

HRESULT StyleRun::iconsBesideOwnText()
{
    std::vector<TextPoint> points;
    QRectF target;
    HRESULT code = removeItemBullets(m_box, m_request.ranges, &points);
    if (succeeded(code))
        code = targetRect(m_box, m_place.text, {&main()}, &target);
    if (failed(code))
        return code;
    const MarkSize mark = iconSizeAndGap(buildItemList(m_box, points), true);
    for (const QString& key : {StyleTag::guid, StyleTag::shapeType, StyleTag::templateType})
        m_box.tags().add(key, main().tags().value(key));
    return firstFailure({
        [&] { return main().remove(); },
        [&] { return placeList(m_box, target, mark); },
        [&] { return addMarks(m_box, points, mark); },
    });
}

// Where the list begins. What stands in its gaps stands beside its words, too: these stay, if the marks have room.
double StyleRun::besideMarks(double width) const
{
    const double moved = m_place.bounds.left() + width;
    if (!m_hasFilledGaps)
        return moved;
    const text::TextBody& former = *m_box.drawing().textBody();
    const double words = m_box.left() + former.layout().rectangle(firstLetter(former), 1).left() / twipsPerPoint;
    const double own = std::min(moved, words - main().textFrame().marginLeft());
    const QRectF marks(own - width, m_place.text.top(), width, m_place.text.height());
    ShapeList added = m_style.accessories;
    added.push_back(&main());
    return marks.left() >= 0 && !isTaken(m_box, marks, added) ? own : moved;
}

// Beside the marks, as wide as it was or as its words need, if there is room for them.
HRESULT StyleRun::placeList(Shape& list, const QRectF& target, const MarkSize& mark)
{
    constexpr double leastShare = 0.5; // of the width that the words had
    const double left = besideMarks(mark.width());
    const double own = std::max(1.0, m_place.bounds.right() - left);
    const double room = target.right() - left;
    const auto place = [&](double width) {
        return list.setFrame({left, m_place.bounds.top(), width, double(list.height())});
    };
    // Something else may stand over the empty part of its frame. Lines that break would move what stands below a gap.
    const bool isNarrowed = room < own && room > leastShare * m_place.text.width() && !m_hasFilledGaps;
    if (const HRESULT code = place(isNarrowed ? room : std::max(own, room)); failed(code))
        return code;
    const text::TextBody& body = *list.drawing().textBody();
    const TextFrame frame = list.textFrame();
    const double needed = body.textRectangle().width() / twipsPerPoint + frame.marginLeft() + frame.marginRight() + 1;
    if (!isNarrowed || BEAUTIFYDOCUMENT::brokenWordCount(list) > 0)
        if (const HRESULT code = place(std::clamp(needed, own, std::max(own, room))); failed(code))
            return code;
    // A list in the middle of its frame stays there.
    const double spare = m_place.bounds.height() - list.height();
    if (&list == &m_box || spare <= 0 || m_place.anchor == AnchorTop)
        return S_OK;
    return list.setTop(float(m_place.bounds.top() + (m_place.anchor == AnchorMiddle ? spare / 2 : spare)));
}

// A line that breaks moves all below it, over what stands in a gap or under the list. Smaller letters take as much height
// as the larger ones did.
HRESULT StyleRun::keepLinesWhole(const QRectF& target, const MarkSize& mark)
{
    constexpr double smallest = 10;
    constexpr double smallestShare = 0.6; // of the size that was asked for
    constexpr double step = 0.92;
    const int former = furtherLines(*m_box.drawing().textBody());
    while (furtherLines(words()) > former && firstFontSize(main()) * step > std::max(smallest, m_size * smallestShare)) {
        const HRESULT code = firstFailure({
            [&] { return scaleText(main(), step); },
            [&] { return scaleLineSpacing(main(), 1 / step); },
            [&] { return placeList(main(), target, mark); },
        });
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT StyleRun::addMarks(const Shape& list, const std::vector<TextPoint>& points, const MarkSize& mark)
{
    const ListItems items = buildItemList(list, points);
    const bool areNumbers = m_type == TemplateType::NumberIcon;
    if (items.empty() || (!areNumbers && items.size() != m_request.icons.size()))
        return E_FAIL;
    const HRESULT code = areNumbers ? collectNumberDecorations(m_style, items, &m_marks)
                                    : pasteItemIcons(m_slide, m_request.icons, m_request.guid, &m_marks);
    if (failed(code))
        return code;
    m_style.accessories.insert(m_style.accessories.end(), m_marks.begin(), m_marks.end());
    return placeItemMarks(m_marks, items, mark, !areNumbers);
}
