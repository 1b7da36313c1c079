#include "service/composing/tidying/drawing.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// What stands together: a picture with its heading and text, a figure with its caption.
struct Group {
    QVector<int> shapes;
    QRectF box;
};

// With the room that its lines can take by now.
QRectF boxOfGroup(const Drawing& drawing, int shape)
{
    QRectF box = drawing.coveredBy(shape);
    if (const SlideShape& one = drawing.at(shape); one.kind == Kind::Picture) // it may be turned
        box = transformBetween(one.box, drawing.boxes[shape]).mapRect(one.bounds());
    if (const SlideShape& one = drawing.at(shape);
        one.hasText() && !one.isPainted && box.height() > 1.9 * one.size() * drawing.growth * one.lines.size()) {
        const QRectF frame = drawing.withoutInsets(shape, drawing.boxes[shape]);
        box.setRight(std::max(box.right(), frame.right())); // its lines can break elsewhere by now
    }
    for (const int member : drawing.body)
        if (drawing.at(member).group == shape && drawing.raised[member] != 1)
            box |= drawing.coveredBy(member); // it has outgrown its group
    return drawing.isLine(shape) ? grown(box, 0.5) : box;
}

// Finds groups that are made alike and stand in rows and columns.
class Grouper
{
public:
    explicit Grouper(const Drawing& drawing)
        : m_drawing(drawing)
    {
        for (const int shape : drawing.body)
            if (drawing.at(shape).group < 0 && !drawing.at(shape).isHidden)
                m_shapes += shape;
    }

    // Empty when there are none. The first of them that appear as more and more distant shapes are taken together.
    QVector<Group> run() const
    {
        constexpr int most = 40;
        constexpr double clearer = 1.3; // gaps between groups, against those within them
        constexpr double least = 4;     // points
        const int count = m_shapes.size();
        if (count < 2 || count > most)
            return {};
        QVector<QRectF> boxes;
        for (const int shape : m_shapes)
            boxes += boxOfGroup(m_drawing, shape);
        for (const QVector<int>& groupOf : groupingsOf(boxes, clearer, least * m_drawing.scale))
            if (const QVector<Group> groups = alikeAmong(groupOf, boxes); !groups.isEmpty())
                return groups;
        return {};
    }

private:
    QVector<Group> alikeAmong(const QVector<int>& groupOf, const QVector<QRectF>& boxes) const
    {
        constexpr int fewest = 2, most = 8;
        constexpr double narrowest = 0.4; // against the widest
        QMap<int, Group> all;
        for (int i = 0; i < groupOf.size(); ++i) {
            all[groupOf[i]].shapes += m_shapes[i];
            all[groupOf[i]].box |= boxes[i];
        }
        QMap<QString, QVector<Group>> kinds;
        for (const Group& group : qAsConst(all))
            if (isWorthACard(group))
                kinds[makeOf(group)] += group;
        for (const QVector<Group>& alike : qAsConst(kinds)) {
            const auto [least, largest] = std::minmax_element(
                alike.begin(), alike.end(), [](auto& a, auto& b) { return a.box.width() < b.box.width(); });
            if (alike.size() >= fewest && alike.size() <= most && 2 * alike.size() > all.size() &&
                least->box.width() > narrowest * largest->box.width())
                return alike;
        }
        return {};
    }

    QString makeOf(const Group& group) const
    {
        QStringList parts;
        for (const int shape : group.shapes)
            if (m_drawing.at(shape).hasText())
                parts += QString::number(std::lround(m_drawing.at(shape).size() / 2));
        parts.sort();
        const bool hasFigures = std::any_of(group.shapes.begin(), group.shapes.end(), [&](int shape) {
            return !m_drawing.at(shape).hasText() && !m_drawing.isLine(shape);
        });
        return parts.join(' ') + (hasFigures ? " and figures" : "");
    }

    // Not a single line, nor what has a panel already.
    bool isWorthACard(const Group& group) const
    {
        constexpr int fewestLetters = 12;
        constexpr double leastPanel = 0.3;
        int letters = 0;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = m_drawing.at(shape);
            if (!group.shapes.contains(m_drawing.topOf(shape)))
                continue;
            if (one.isPainted && one.kind == Kind::Text && shareIn(group.box, m_drawing.boxes[shape]) > leastPanel)
                return false;
            letters += one.isPainted ? 0 : widthOf(one.text());
        }
        const bool hasLines = group.shapes.size() > 1 || m_drawing.at(group.shapes.first()).lines.size() > 1;
        return letters >= fewestLetters && hasLines;
    }

    const Drawing& m_drawing;
    QVector<int> m_shapes;
};

// Those of three or more; panels would show what nobody notices between free figures.
bool haveEvenGaps(const QVector<std::pair<double, double>>& extents, double scale)
{
    constexpr double most = 1.5;
    constexpr double nearly = 6; // points
    double least = 1e9, largest = 0;
    for (int i = 1; i < extents.size(); ++i) {
        const double gap = extents[i].first - extents[i - 1].second;
        least = std::min(least, gap);
        largest = std::max(largest, gap);
    }
    return extents.size() < 3 || largest <= std::max(most * least, least + nearly * scale);
}

// Boxes in rows and columns, by one axis. Empty when some of them stand between two.
QVector<QVector<int>> linesOf(const QVector<Group>& groups, bool isLevel)
{
    const auto from = [&](int i) { return isLevel ? groups[i].box.top() : groups[i].box.left(); };
    const auto to = [&](int i) { return isLevel ? groups[i].box.bottom() : groups[i].box.right(); };
    QVector<int> order(groups.size());
    std::iota(order.begin(), order.end(), 0);
    std::sort(order.begin(), order.end(), [&](int a, int b) { return from(a) + to(a) < from(b) + to(b); });
    QVector<QVector<int>> lines;
    double end = 0;
    for (const int one : qAsConst(order)) {
        if (lines.isEmpty() || from(one) >= end) {
            lines += QVector<int>{one};
            end = to(one);
            continue;
        }
        const int first = lines.last().first();
        const double shared = std::min(to(one), to(first)) - std::max(from(one), from(first));
        if (shared < 0.5 * std::min(to(one) - from(one), to(first) - from(first)))
            return {};
        lines.last() += one;
        end = std::max(end, to(one));
    }
    return lines;
}

QVector<QRectF> cardsFor(const QVector<Group>& groups, double padding, bool isEven, double scale)
{
    const QVector<QVector<int>> rows = linesOf(groups, true), columns = linesOf(groups, false);
    if (rows.isEmpty() || columns.isEmpty() || rows.size() * columns.size() != groups.size())
        return {};
    constexpr double beside = 1.4; // against above and below
    QVector<QRectF> cards(groups.size());
    const auto extent = [&](const QVector<int>& line) {
        QRectF all;
        for (const int one : line)
            all |= groups[one].box;
        return all.adjusted(-beside * padding, -padding, beside * padding, padding);
    };
    double width = 0, height = 0;
    for (const QVector<int>& column : columns)
        width = std::max(width, extent(column).width());
    for (const QVector<int>& row : rows)
        height = std::max(height, extent(row).height());
    for (const QVector<int>& column : columns) {
        const QRectF all = extent(column);
        const double spare = isEven ? width - all.width() : 0;
        for (const int one : column)
            cards[one].setCoords(all.left() - spare / 2, 0, all.right() + spare / 2, 0);
    }
    for (const QVector<int>& row : rows) {
        const QRectF all = extent(row);
        for (const int one : row) {
            cards[one].setTop(all.top());
            cards[one].setBottom(isEven ? all.top() + height : all.bottom());
        }
    }
    QVector<std::pair<double, double>> across, down;
    for (const QVector<int>& column : columns)
        across += {cards[column.first()].left(), cards[column.first()].right()};
    for (const QVector<int>& row : rows)
        down += {cards[row.first()].top(), cards[row.first()].bottom()};
    return haveEvenGaps(across, scale) && haveEvenGaps(down, scale) ? cards : QVector<QRectF>();
}

} // namespace

// Of a text, and wide ones up to its frame's end.
static QRectF boxOfText(const Drawing& drawing, int shape, bool isWide)
{
    const QRectF frame = drawing.withoutInsets(shape, drawing.boxes[shape]);
    const Inheritance inherited(drawing.slide, drawing.at(shape).node);
    QRectF box = boxOfGroup(drawing, shape);
    const pugi::xml_attribute align = inherited.ofParagraph(drawing.at(shape).lines.first().paragraph, "algn");
    if (isWide && qstrcmp(align.value(), "ctr") == 0)
        box.setLeft(std::min(box.left(), frame.left()));
    return isWide ? QRectF(box.topLeft(), QPointF(std::max(box.right(), frame.right()), box.bottom())) : box;
}

static QVector<QRectF> picturesIn(const Drawing& drawing, const QVector<QVector<int>>& groups)
{
    QVector<QRectF> pictures; // one for each group that has some
    for (const QVector<int>& group : groups) {
        QRectF all;
        for (const int shape : group)
            if (drawing.at(shape).kind == Kind::Picture)
                all |= drawing.shownBox(shape);
        if (!all.isEmpty())
            pictures += all;
    }
    return pictures;
}

// In points, on a slide of the usual size.
static double largestLetters(const Drawing& drawing, const QVector<QVector<int>>& groups)
{
    double largest = 0;
    for (const QVector<int>& group : groups)
        for (const int shape : group)
            if (drawing.at(shape).hasText())
                largest = std::max(largest, drawing.at(shape).size() * drawing.growth * drawing.raised[shape]);
    return largest / drawing.scale;
}

bool areUneven(const QVector<QRectF>& pictures)
{
    constexpr double level = 0.9;
    const auto [lowest, highest] =
        std::minmax_element(pictures.begin(), pictures.end(), [](auto& a, auto& b) { return a.height() < b.height(); });
    return !pictures.isEmpty() && lowest->height() < level * highest->height();
}

// One for each, of the same size where there is room for that.
bool Drawing::layCards(const QVector<QVector<int>>& groups, const QVector<QRectF>& boxes, double leastPadding)
{
    constexpr double leastMargin = 0.03; // of the page's width
    constexpr double leastGap = 7;
    constexpr double leastBelowTitle = 5; // its letters have some room of their own
    constexpr double leastShare = 0.6;    // of the widest one's width
    constexpr double softly = 3;          // contrast; grounds may run from dark to light
    constexpr double ofLetters = 0.6;     // of the largest ones; else a card is tight
    const QVector<double> paddings{16, 12, 8, 6};
    QVector<Group> made;
    for (int i = 0; i < groups.size(); ++i)
        made += Group{groups[i], boxes[i]};
    const QVector<QRectF> pictures = picturesIn(*this, groups);
    if (areUneven(pictures))
        return false;
    leastPadding = std::max(leastPadding, std::min(paddings.first(), ofLetters * largestLetters(*this, groups)));
    const Passages& title = order.drawing.title;
    const QRectF headline = title.isEmpty() ? QRectF() : letters[title.first().parts.first().shape];
    const bool areLists = std::all_of(groups.begin(), groups.end(), [](auto& group) { return group.size() == 1; }) &&
                          std::any_of(boxes.begin(), boxes.end(), [&](const QRectF& box) {
                              return box.top() < boxes.first().bottom() && box.left() > boxes.first().right();
                          });
    // Left of a headline that begins with the lists or pictures.
    const auto hangsOut = [&](const QRectF& card, const QRectF& words) {
        constexpr double inLine = 4, near = 40;
        const double before = headline.left() - words.left();
        const bool beginsThere =
            areLists ? before < near * scale : !pictures.isEmpty() && std::abs(before) < inLine * scale;
        return !headline.isEmpty() && beginsThere && card.left() < headline.left() - inLine * scale;
    };
    // A line that the page draws between them would be squeezed.
    const auto isParted = [&](const QRectF& upper, const QRectF& lower) {
        const QRectF between(upper.left(), upper.bottom(), upper.width(), lower.top() - upper.bottom());
        return between.height() > 0 && lower.left() < upper.right() && upper.left() < lower.right() &&
               !isEvenIn(between, order.inks.groundOf(between));
    };
    const auto isFree = [&](const QVector<QRectF>& cards) {
        const auto [narrowest, widest] =
            std::minmax_element(cards.begin(), cards.end(), [](auto& a, auto& b) { return a.width() < b.width(); });
        if (!cards.isEmpty() && narrowest->width() < leastShare * widest->width())
            return false;
        for (int i = 0; i < cards.size(); ++i) {
            if (!grown(page, -leastMargin * page.width()).contains(cards[i]) || hangsOut(cards[i], boxes[i]) ||
                !(isEvenIn(cards[i], order.inks.groundOf(cards[i]), softly) || isFaintIn(cards[i])) ||
                cardLookBelow(groups[i], cards[i]).isEmpty() ||
                (!headline.isEmpty() && cards[i].intersects(grown(headline, leastBelowTitle * scale))))
                return false;
            for (int other = i + 1; other < cards.size(); ++other)
                if (gapBetween(cards[i], cards[other]) < leastGap * scale || isParted(cards[i], cards[other]))
                    return false;
            for (const int shape : qAsConst(body))
                if (at(shape).group < 0 && !at(shape).isHidden && !groups[i].contains(shape) &&
                    grown(coveredBy(shape), at(shape).kind == Kind::Picture ? leastGap * scale : 0.5)
                        .intersects(cards[i]))
                    return false;
        }
        return !cards.isEmpty();
    };
    for (const bool isEven : areLists ? QVector<bool>{true} : QVector<bool>{true, false})
        for (const double padding : paddings)
            if (const auto cards = cardsFor(made, padding * scale, isEven, scale);
                padding >= leastPadding && isFree(cards)) {
                QStringList looks; // before one of them belongs to the ground
                for (int i = 0; i < cards.size(); ++i)
                    looks += cardLookBelow(groups[i], cards[i]);
                for (int i = 0; i < cards.size(); ++i)
                    addBelow("Card", cards[i], looks[i]);
                return true;
            }
    return false;
}

bool Drawing::hasSpeechBubbles() const
{
    return std::any_of(body.begin(), body.end(), [this](int shape) {
        return QString(at(shape).node.child("p:spPr").child("a:prstGeom").attribute("prst").value())
            .contains("Callout");
    });
}

bool Drawing::isHeadlineBesidePicture() const
{
    constexpr double atEdge = 0.02; // of the page's height: such pictures stay there
    constexpr double inLine = 4;    // points
    const Passages& title = order.drawing.title;
    const QRectF headline = title.isEmpty() ? QRectF() : letters[title.first().parts.first().shape];
    const bool leadsWords = std::any_of(body.begin(), body.end(), [&](int text) {
        return isPlainText(text) && std::abs(letters[text].left() - headline.left()) < inLine * scale;
    });
    return !title.isEmpty() && std::any_of(body.begin(), body.end(), [&](int shape) {
        const QRectF picture = shownBox(shape);
        const bool isLevel = picture.top() < headline.center().y();
        return at(shape).kind == Kind::Picture && picture.top() > atEdge * page.height() &&
               picture.bottom() > headline.center().y() && !picture.intersects(headline) &&
               (isLevel || (leadsWords && picture.right() < headline.left()));
    });
}

bool Drawing::putGroupsOnCards()
{
    constexpr double leastShare = 0.6; // of the drawing's sides
    // A line between columns does already what cards would do.
    const auto isRule = [this](int shape) {
        const QSizeF size = boxes[shape].size();
        return isLine(shape) && isSeen(shape) && size.width() < 1 && size.height() > 0.5 * shownArea().height();
    };
    if (bare.isNull() || hasSpeechBubbles() || std::any_of(body.begin(), body.end(), isRule))
        return false;
    QVector<QVector<int>> groups;
    QVector<QRectF> boxes;
    QRectF all;
    for (const Group& group : Grouper(*this).run()) {
        groups += group.shapes;
        boxes += group.box;
        all |= group.box;
    }
    const QRectF shown = shownArea();
    return all.width() >= leastShare * shown.width() && all.height() >= leastShare * shown.height() &&
           layCards(groups, boxes);
}

QVector<QVector<int>> Drawing::longTexts() const
{
    constexpr int fewest = 24;       // in Latin letters
    constexpr double near = 1.5;     // lines
    constexpr double most = 0.7;     // of all letters; else the cards would lie there like patches
    constexpr double ofNotes = 0.65; // of the largest letters: sources and the like, which no card shall stress
    QVector<int> shorts;
    QVector<QVector<int>> texts;
    int all = 0, held = 0;
    double largest = 0;
    for (const int shape : body)
        if (at(shape).hasText() && at(shape).lines.size() > 1 && !at(shape).isHidden)
            largest = std::max(largest, at(shape).size() * raised[shape]);
    for (const int shape : body) {
        const SlideShape& one = at(shape);
        all += one.isHidden ? 0 : widthOf(one.text());
        if (!one.hasText() || one.kind != Kind::Text || one.isPainted || one.isHidden || liesOnPanel(shape))
            continue;
        const double size = one.size() * growth * raised[shape];
        const bool isLong = widthOf(one.text()) >= fewest && letters[shape].height() > 1.9 * size &&
                            one.size() * raised[shape] >= ofNotes * largest;
        if (isLong && (one.group >= 0 || one.rotation != 0))
            return {};
        if (isLong)
            texts += QVector<int>{shape};
        else if (one.group < 0)
            shorts += shape;
    }
    for (const int shape : qAsConst(shorts))
        for (QVector<int>& text : texts) {
            const QRectF &block = letters[text.first()], &line = letters[shape];
            const double beside = std::min(block.right(), line.right()) - std::max(block.left(), line.left());
            if (beside > 0.5 * line.width() && gapBetween(block, line) < near * at(shape).size() * growth) {
                text += shape;
                break;
            }
        }
    for (const QVector<int>& text : qAsConst(texts))
        for (const int shape : text)
            held += widthOf(at(shape).text());
    return held >= most * all ? texts : QVector<QVector<int>>();
}

bool Drawing::putTextsOnCards()
{
    constexpr double leastPadding = 8;
    constexpr double largestWindow = 0.7; // of the page
    const QVector<QVector<int>> texts = longTexts();
    // A panel behind one of them is no gain, but code is known by it, unless the page draws a window for it.
    const bool isInWindow = areaOf(sheet) < largestWindow * areaOf(page);
    if (bare.isNull() || texts.isEmpty() ||
        (texts.size() == 1 && (isInWindow || !hasListing(at(texts.first().first())))))
        return false;
    // Among figures they look like patches.
    if (std::any_of(body.begin(), body.end(), [&](int shape) { return isSeen(shape) && !at(shape).hasText(); }))
        return false;
    // Centred words are said by themselves, such as a quotation or thanks.
    const auto isCentred = [&](const QVector<int>& text) {
        const SlideShape& one = at(text.first());
        return Inheritance(slide, one.node).ofParagraph(one.lines.first().paragraph, "algn").as_string() ==
               QString("ctr");
    };
    if (std::all_of(texts.begin(), texts.end(), isCentred))
        return false;
    for (const bool isWide : {true, false}) {
        QVector<QRectF> boxes;
        for (const QVector<int>& text : texts) {
            QRectF box;
            for (const int shape : text)
                box |= boxOfText(*this, shape, isWide);
            boxes += box;
        }
        if (layCards(texts, boxes, leastPadding))
            return true;
    }
    return false;
}

// What the user's slide shows of letters, with all that lies above them.
static double contrastOf(const Drawing& drawing, int shape, const QColor& ground)
{
    const QImage& picture = drawing.order.users.picture;
    const SlideShape& one = drawing.at(shape);
    const bool hasFormula = is(one.node, "mc:AlternateContent");
    const QRectF box = hasFormula ? one.box : drawing.order.users.bounds.value(idOf(one.node), one.box);
    const QRect pixels = transformBetween(drawing.page, picture.rect()).mapRect(box).toRect() & picture.rect();
    double most = 1;
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            most = std::max(most, contrast(picture.pixelColor(x, y), ground));
    return most;
}

// A contents slide on which all but the present section are pale.
bool Drawing::markStrongRow()
{
    constexpr double pale = 2.6; // contrast
    constexpr double strong = 3; // formulas are thin
    constexpr double most = 0.5; // of the drawing's height
    constexpr int fewest = 3;
    constexpr double padding = 4; // points
    if (order.users.picture.isNull())
        return false;
    QVector<std::pair<QRectF, double>> texts;
    QRectF all;
    for (const int shape : qAsConst(body)) {
        const SlideShape& one = at(shape);
        if (one.isHidden || isLine(shape) || one.kind == Kind::Group)
            continue;
        if (one.kind != Kind::Text)
            return false;
        if (one.hasText()) {
            texts += {lineOfWords(shape), contrastOf(*this, shape, order.inks.groundOf(shownBox(shape)))};
            all |= shownBox(shape);
        }
    }
    QRectF marked;
    QVector<QRectF> others;
    for (const auto& [box, strength] : qAsConst(texts)) {
        if (strength > pale && strength < strong)
            return false;
        if (strength < strong)
            others += box;
        else
            marked |= box;
    }
    for (const int shape : qAsConst(body)) // what stands before the words
        if (const QRectF box = shownBox(shape);
            !isLine(shape) &&
            shareIn(box, {all.left() - box.width() - 40 * scale, marked.top(), all.width(), marked.height()}) > 0.5)
            all |= box;
    if (others.size() < fewest || marked.isEmpty() || marked.height() > most * all.height())
        return false;
    QRectF band(all.left(), marked.top(), all.width(), marked.height());
    band = band.adjusted(-3 * padding * scale, -padding * scale, 3 * padding * scale, padding * scale);
    const QColor ground = order.inks.groundOf(band);
    if (std::any_of(others.begin(), others.end(), [&](const QRectF& box) { return shareIn(box, band) > 0.25; }) ||
        !page.contains(band) || !isEvenIn(band, ground))
        return false;
    addBelow("Card", band, tint(ground));
    return true;
}
