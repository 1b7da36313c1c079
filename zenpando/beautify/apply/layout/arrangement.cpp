/*
 * Measures how a slide is arranged and tells whether a new arrangement has lost something against
 * a former one. The constructor reads the slide once into lists of texts, objects, cards and
 * frames, and the comparisons then work on these lists alone. Paragraphs are found again by their
 * words as wordsIn() reduces them, pictures by the digest of their data. lossAgainst() is called
 * on the new arrangement with the former one; it returns a word for the first loss it meets, or an
 * empty string. noteSizes() leaves sizes in a tag of the slide, which the constructor of a later
 * measurement reads as its scale.
 */
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "host/animation/timeline.h"
#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <QRegularExpression>
#include <QSet>

#include <algorithm>
#include <cmath>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

double areaOf(const QRectF& box)
{
    return box.width() * box.height();
}

// Typed marks may become real ones.
QString wordsIn(const QString& paragraph)
{
    // Takes off leading marks and one typed number, so "1. Plan - build" and a numbered "Plan -
    // build" both become "Plan build" and are found as the same text.
    static const QRegularExpression mark("^\\W*(\\d+[.)、．）]\\W*)?", QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression gaps("[^\\w]+", QRegularExpression::UseUnicodePropertiesOption);
    return QString(paragraph).remove(mark).replace(gaps, " ").trimmed();
}

// An arrow at the beginning counts as well.
bool hasArrowAtEnd(const QString& paragraph)
{
    static const QRegularExpression arrow("^\\s*[←→⇐⇒]|[←→⇐⇒]\\s*$");
    return paragraph.contains(arrow);
}

// None of a plain box or disc.
QString signOf(const drawing::AbstractShape& shape)
{
    static const QStringList plain{"rect", "ellipse", "parallelogram", "flowChartProcess", "flowChartAlternateProcess"};
    const std::optional<drawing::Geometry2D> form = shape.geometry();
    const QString name = form ? form->presetName() : QString();
    // The ending covers the family of boxes with other corners, such as "roundRect".
    return name.endsWith("Rect") || plain.contains(name) ? QString() : name;
}

// Or is nothing else.
bool beginsWithNumber(const QString& paragraph)
{
    // "3) Costs" and a lone "2024" match. "2.5 million" doesn't, because a digit follows the
    // point.
    static const QRegularExpression number("^\\s*\\d+([.)、．）](?!\\d)|\\s*$)");
    return paragraph.contains(number);
}

bool endsSentence(const QString& paragraph)
{
    // Closing quotes and brackets may follow the mark, as in: He said "yes."
    static const QRegularExpression end("[.!?…。！？][\\s\"'”’»)）」]*$");
    return paragraph.contains(end);
}

QString textOfLine(const text::TextBody& body, int number)
{
    const text::TextSpan line = body.layout().line(number);
    return body.text(line.start, line.length);
}

bool isOneWord(const QString& line)
{
    // Characters from U+2E80 on are left out, as Chinese and Japanese are written without spaces
    // and a whole line would pass for one word.
    static const QRegularExpression word("^\\s*[^\\s\\x{2E80}-\\x{FFFF}]+\\s*$");
    return line.contains(word);
}

bool endsInHyphen(const QString& line)
{
    // A letter or digit must stand before the hyphen, so a dash after a space is no broken word.
    static const QRegularExpression part("\\w[-\\x{2010}]$", QRegularExpression::UseUnicodePropertiesOption);
    return line.contains(part);
}

// The mean size in points as shown, weighted by length: 10 characters of 480 twips and 30 of 240
// make 12000 / 40 / 20 = 15, before the font scale of the body. An empty span gives 0.
double lettersIn(const text::TextBody& body, const text::TextSpan& span)
{
    constexpr double point = 20; // twips
    double sum = 0;
    for (int at = span.start, end = at + span.length; at < end;) {
        const text::TextSpan run = body.run(body.runAt(at));
        // At least 1, or an empty run would keep the loop from moving on.
        const int length = std::max(1, std::min(end, run.start + run.length) - at);
        sum += length * body.runProperties(at).size();
        at += length;
    }
    return sum / std::max(1, span.length) / point * body.shownFontScale();
}

QString nameOf(const drawing::AbstractShape& shape)
{
    const drawing::PictureAtomPtr atom = shape.api().picture().atom();
    // The digest stays the same when a picture moves or is inserted anew. Tables, charts and other
    // objects share the name "data" and are told apart only by their order.
    return atom ? QString::fromLatin1(atom->digest().toHex()) : shape.isPicture() ? "picture" : "data";
}

// The area of what lies on something else, or on the page's own things.
double overlapOf(const QVector<QRectF>& boxes, const QHash<int, QRectF>& fixtures)
{
    constexpr double touch = 2; // points
    double overlap = 0;
    const auto add = [&](const QRectF& shared) {
        // The narrower side decides, so boxes that merely touch along an edge add nothing however
        // long that edge is.
        overlap += std::min(shared.width(), shared.height()) > touch ? areaOf(shared) : 0;
    };
    for (int i = 0; i < boxes.size(); ++i) {
        // Starts after i, so each pair is counted once.
        for (int k = i + 1; k < boxes.size(); ++k)
            add(boxes[i] & boxes[k]);
        for (const QRectF& fixture : fixtures)
            add(boxes[i] & fixture);
    }
    return overlap;
}

bool isNear(const QRectF& one, const QRectF& other, double reach)
{
    return std::abs(one.left() - other.left()) < reach && std::abs(one.top() - other.top()) < reach &&
           std::abs(one.right() - other.right()) < reach && std::abs(one.bottom() - other.bottom()) < reach;
}

// Lines that break elsewhere begin, end or have their middle there.
bool isInPlace(const QRectF& one, const QRectF& other, double reach)
{
    // All three points must keep their height, but one is enough sideways: a box from 100 to 300
    // that now goes from 100 to 420 still begins where it did.
    const QPointF ends[] = {one.topLeft() - other.topLeft(), one.bottomRight() - other.bottomRight(),
                            one.center() - other.center()};
    return std::ranges::all_of(ends, [&](const QPointF& way) { return std::abs(way.y()) < reach; }) &&
           std::ranges::any_of(ends, [&](const QPointF& way) { return std::abs(way.x()) < reach; });
}

QVector<AnimationEffect*> effectsOf(_Slide& slide)
{
    const Timeline& timeline = slide.timeline();
    QVector<AnimationEffect*> effects;
    // -1 stands for the main sequence, so both kinds go through one loop.
    for (int i = -1; i < timeline.interactiveSequenceCount(); ++i)
        for (AnimationEffect* effect : (i < 0 ? timeline.mainSequence() : timeline.sequenceAt(i)).effects())
            effects.append(effect);
    return effects;
}

constexpr double smallestCard = 0.02; // of the page

// What stands out behind words and pictures. A thin rule or a small mark makes no other slide.
bool isCard(Shape& shape, const QSizeF& page)
{
    // On a page of 960 by 540 the limit is 10368, so 100 by 110 is a card and 100 by 100 isn't.
    const QSizeF size = shape.frame().size();
    return shape.picture().isNull() && shape.fillFormat().visible() == TriTrue &&
           size.width() * size.height() > smallestCard * page.width() * page.height();
}

// Across, such as below a headline.
bool isRule(const Shape& shape)
{
    constexpr double thick = 5, shortest = 40; // points
    const QRectF frame = shape.frame();
    return frame.height() < thick && frame.width() > shortest;
}

// How its words stand in its cells.
struct TableLines {
    explicit TableLines(Shape& shape)
    {
        // Without a table the loop doesn't run and everything stays 0; growthFrom() takes rows > 0
        // as the sign of a table.
        const Table* table = shape.table();
        for (int row = 1; table && row <= table->rowCount(); ++row) {
            // A row without words still takes up one line.
            int most = 1;
            for (int column = 1; column <= table->columnCount(); ++column)
                if (const Shape* cell = table->cell(row, column); cell && cell->drawing().hasText()) {
                    const text::TextBody& body = *cell->drawing().textBody();
                    most = std::max(most, body.layout().lineCount());
                    // Weighted by length, so the caller gets the mean by dividing by the length of
                    // all cells.
                    letters += lettersIn(body, {0, body.length()}) * body.length();
                    length += body.length();
                    brokenWords += hasTornLine(body);
                }
            rows += most;
        }
    }

    int rows = 0;       // each as high as its fullest cell
    double letters = 0; // the sizes of all together
    int length = 0;
    int brokenWords = 0; // also numbers without their units
};

// Holds two numbers with a space between: the mean size of letters, then the area of the objects.
const QString sizesTag = QStringLiteral("OVO_VQ_LAYOUT_SIZES");

} // namespace

// What belongs to the deck's look instead of to this slide's content. Starts from all top-level
// shapes and drops placeholders, what isn't near an edge, and what doesn't recur.
std::vector<Shape*> fixturesOf(_Slide& slide)
{
    constexpr double acrossPage = 0.9, highest = 0.15, edgeZone = 0.12;
    constexpr double headZone = 0.2; // for what is drawn below the titles
    LikeShapes likes;
    std::vector<Shape*> fixtures = slide.shapes().range().shapes();
    std::erase_if(fixtures, [&](Shape* shape) {
        if (shape->isPlaceholder())
            return true;
        const LikeCount count = likes.countFor(*shape);
        const QSizeF size = shape->frame().size(), page = slide.size();
        const bool isBand = size.width() > acrossPage * page.width() && size.height() < highest * page.height();
        const QRectF frame = seenFrame(*shape);
        const double middle = frame.center().y() / page.height();
        const bool isWordless = std::ranges::none_of(collectRangeShapes(ShapeRange({shape}), Collect::Leaves),
                                                     [](const auto* leaf) { return leaf->hasText(); });
        // The middle of the shape counts. On a page 540 high a shape with words must have it above
        // 64.8 or below 475.2, while one without words may have it down to 108. What sticks out of
        // the page counts as at the edge wherever it is.
        const bool isAtEdge =
            middle < (isWordless ? headZone : edgeZone) || middle > 1 - edgeZone || !QRectF({}, page).contains(frame);
        // The same text found twice is enough. Without that, a shape must be on two slides and be
        // wordless or a band, since boxes with different words may look alike by chance.
        return !isAtEdge || (count.sameText < 2 && !(count.slides >= 2 && (isWordless || isBand)));
    });
    return fixtures;
}

Arrangement::Arrangement(_Slide& slide)
    : Arrangement(slide, SlideGrounds(slide, SlideGrounds::PageAlone))
{
}

// The slide is only read here. The scales at the end need the finished lists of texts and objects,
// so they must stay last.
Arrangement::Arrangement(_Slide& slide, const SlideGrounds& page)
    : m_page(slide.size())
{
    const std::vector<QRectF> art = artBeside(slide, {});
    m_panels = panelsAmong(art, m_page, page);
    m_edges = edgesAcross(art, m_page, page);
    constexpr double shortEnd = 0.3; // of the first line
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& api = shape->api();
        // The lowest end of a place for content; keepsFoot() lets words reach down to it.
        if (api.isPlaceholder() && !api.isTitle() && !isHeaderOrFooter(api))
            m_lowestPlace = std::max(m_lowestPlace, double(api.frame().bottom()));
        if (isCard(api, m_page))
            m_cards.append(api.frame());
        if (isRule(api))
            m_rules.append(api.frame());
        if (shape->isPicture() || shape->isEmbeddedObject() || shape->hasSmartArt() || api.table() || api.hasChart()) {
            const TableLines table(api);
            m_objects.append({nameOf(*shape), rectTwipsToPoints(shownPlace(api)) & QRectF({}, m_page), table.rows,
                              table.letters / std::max(1, table.length)});
            // Objects and texts both add to m_boxes, from which the overlap is computed.
            m_boxes.append(m_objects.last().box);
            m_brokenWords += table.brokenWords;
        }
        const text::TextBody* body = shape->hasText() ? shape->textBody() : nullptr;
        // The words of a table were counted with its object above, and those of headers and
        // footers are no content.
        if (!body || api.table() || isHeaderOrFooter(api))
            continue;
        if (const QString form = signOf(*shape); !form.isEmpty())
            m_signs.append(form);
        m_namesPlaces |= namesPlace(body->text());
        const QTransform toPage = shapeToPage(*shape);
        QRectF all;
        bool isParted = false;
        for (int i = 0; i < body->paragraphCount(); ++i) {
            const text::TextSpan span = body->paragraph(i);
            const QString words = wordsIn(body->text(span.start, span.length));
            if (words.isEmpty()) {
                // A blank paragraph parts only what has text before it in the same shape, so
                // leading ones don't count. The mark goes to the next paragraph with words, where
                // std::exchange resets it.
                isParted = !all.isEmpty();
                continue;
            }
            // Typed and real numbers count alike, so turning one into the other loses nothing.
            m_numbers += body->paragraphProperties(span.start).bulletKind() == BulletNumbered ||
                         beginsWithNumber(body->text(span.start, span.length));
            const QRectF box = toPage.mapRect(body->layout().rectangle(span.start, span.length));
            const text::TextLayout& layout = body->layout();
            // Both are numbers of lines in the layout. The last character is asked for, not the
            // one after it, which may be on the next paragraph's line.
            const int first = layout.lineAt(span.start), last = layout.lineAt(span.start + span.length - 1);
            // The values follow the order of the fields of Text, so a new field needs its value at
            // the same place here. A last line under 0.3 of the first line's width is noted as
            // short, and a last line of one word only where there is more than one line.
            m_texts.append(
                {words, box, lettersIn(*body, span), last - first + 1,
                 paragraphBulletKind(body->paragraphProperties(span.start)) != BulletNone,
                 layout.lineRectangle(last).width() < shortEnd * layout.lineRectangle(first).width(),
                 body->runProperties(span.start).fill().color().toRgb(slide.themeAgent().interpreter()),
                 api.fillFormat().visible() == TriTrue, shape->fill().color().toRgb(slide.themeAgent().interpreter()),
                 paragraphLevel(body->paragraphProperties(span.start)),
                 body->runProperties(span.start).get(text::RunBold) > 0, api.id(), std::exchange(isParted, false),
                 hasArrowAtEnd(body->text(span.start, span.length)), last > first && isOneWord(textOfLine(*body, last)),
                 api.isTitle(), endsSentence(body->text(span.start, span.length))});
            // Looks at each line but the last, because a hyphen there breaks nothing.
            for (int line = first + 1; line <= last; ++line)
                m_brokenWords += endsInHyphen(textOfLine(*body, line - 1));
            all |= box;
        }
        if (!all.isEmpty())
            m_boxes.append(all);
        const QRectF whole({}, m_page);
        // True for words that are partly on the page and run more than 4 past its edge.
        m_isCut |= whole.intersects(all) && !whole.adjusted(-4, -4, 4, 4).contains(all); // else it is kept beside it
        m_brokenWords += brokenWordCount(api) + hasTornLine(*body);
        m_spilling += textOverflowsFrame(shape);
    }

    // Sorted, so that the order of the shapes on the slide makes no difference.
    m_signs.sort();

    QSet<QPair<Shape*, int>> moving;
    for (const AnimationEffect* effect : effectsOf(slide)) {
        ++m_effects;
        // Counts what is animated, not how often: an entrance and an exit of one paragraph are two
        // effects but one moving thing. A loss of either number shows in lossAgainst().
        moving.insert({effect->target(), effect->paragraph()});
    }
    m_moving = moving.size();

    // All top-level frames go in, because keepsFixtures() looks up the fixtures of the former
    // arrangement here by their id.
    for (const Shape* shape : slide.shapes().range())
        m_frames.insert(shape->id(), shape->frame());
    for (const Shape* shape : fixturesOf(slide))
        m_fixtures.insert(shape->id(), shape->frame());

    const QStringList noted = slide.tags().value(sizesTag).split(' ');
    const auto scaleOf = [&noted](int place, double now) { // the slide may have had no texts or objects then
        // Without the tag this is 0 and the scale is 1. With 18 noted and a mean of 24 now the
        // scale is 0.75, so a later return to 18 counts as no loss. Sizes below the noted ones
        // don't raise it over 1.
        const double first = noted.value(place).toDouble();
        return first > 0 && now > 0 ? std::min(1.0, first / now) : 1;
    };
    m_lettersScale = scaleOf(0, meanLetters());
    m_objectsScale = scaleOf(1, areaOfObjects());
}

double Arrangement::meanLetters() const
{
    double sum = 0, count = 0;
    for (const Text& text : m_texts) {
        sum += text.letters * text.words.size();
        count += text.words.size();
    }
    return count > 0 ? sum / count : 0;
}

double Arrangement::areaOfObjects() const
{
    return std::accumulate(m_objects.begin(), m_objects.end(), 0.0,
                           [](double sum, const Object& one) { return sum + areaOf(one.box); });
}

HRESULT Arrangement::noteSizes(_Slide& slide) const
{
    // Scaled back before writing, so 0.75 * 24 notes 18 again and growth in between doesn't raise
    // the mark.
    return slide.tags().add(sizesTag, QStringLiteral("%1 %2")
                                          .arg(m_lettersScale * meanLetters(), 0, 'f', 2)
                                          .arg(m_objectsScale * areaOfObjects(), 0, 'f', 0));
}

const Arrangement::Text* Arrangement::find(const QString& words) const
{
    const auto found = std::ranges::find(m_texts, words, &Text::words);
    return found == m_texts.end() ? nullptr : &*found;
}

std::vector<const Arrangement::Text*> Arrangement::partsOf(const QString& paragraph) const
{
    std::vector<const Text*> parts;
    // Meant for a paragraph that was joined or split: "Cost 40 percent" finds a text that contains
    // it, and also "Cost" and "40 percent", its beginning and its end. A piece from its middle
    // isn't found.
    for (const Text& one : m_texts)
        if (one.words.contains(paragraph) || paragraph.startsWith(one.words) || paragraph.endsWith(one.words))
            parts.push_back(&one);
    return parts;
}

const Arrangement::Text* Arrangement::findOnly(const QString& words, const Arrangement& former) const
{
    // Words that stood there more than once can't be told apart, so they give null, like words
    // that are gone.
    return std::ranges::count(former.m_texts, words, &Text::words) == 1 ? find(words) : nullptr;
}

bool Arrangement::keepsFixtures(const Arrangement& former) const
{
    for (auto one = former.m_fixtures.begin(); one != former.m_fixtures.end(); ++one)
        if (!isNear(m_frames.value(one.key()), *one, 2))
            return false;
    return true;
}

// What stood below the headline doesn't get above it.
bool Arrangement::keepsOrder(const Arrangement& former) const
{
    // The text with the largest letters is taken for the headline, whether it is a title or not.
    // If it isn't found now, there is nothing to compare and the order passes.
    const auto head = std::ranges::max_element(former.m_texts, {}, &Text::letters);
    const Text* now = head == former.m_texts.end() ? nullptr : find(head->words);
    return !now || std::ranges::all_of(former.m_texts, [&](const Text& one) {
        const Text* there = find(one.words);
        return !there || one.letters == head->letters || one.box.center().y() < head->box.bottom() ||
               there->box.center().y() > now->box.top();
    });
}

// Compares sizes word by word, so that paragraphs may be split or joined meanwhile. Each word
// weighs as much as it has letters, and the former sizes are scaled by what the tag had noted.
Arrangement::Growth Arrangement::growthFrom(const Arrangement& former) const
{
    constexpr double clearly = 0.87;
    // 24 on a page 960 wide. A headline word that still has this size doesn't count as shrunken.
    const double large = m_page.width() / 40;
    const auto sizesIn = [](const Arrangement& one) {
        QHash<QString, QVector<double>> sizes;
        for (const Text& text : one.m_texts)
            for (const QString& word : text.words.split(' '))
                sizes[word].append(text.letters);
        // Sorted, so a word that occurs several times is compared smallest with smallest, wherever
        // its places are now.
        for (QVector<double>& list : sizes)
            std::sort(list.begin(), list.end());
        return sizes;
    };
    // A headline that stays as it is makes up for nothing.
    const auto head = std::ranges::max_element(former.m_texts, {}, &Text::letters);
    // A single text is all the content there is, so it isn't set aside as a headline. This check
    // also keeps head from being read when there are no texts.
    const QStringList headline = former.m_texts.size() > 1 ? head->words.split(' ') : QStringList();
    Growth growth;
    double letters = 0, content = 0, sum = 0;
    const QHash<QString, QVector<double>> before = sizesIn(former), now = sizesIn(*this);
    for (auto word = before.begin(); word != before.end(); ++word) {
        const QVector<double> sizes = now.value(word.key());
        for (int i = 0; i < std::min(sizes.size(), word->size()); ++i) {
            // From 20 to 16 points the share is 0.8, which is below 0.87 and counts as shrunken.
            // With a former scale of 0.75 it would be 16 / 15 and count as growth.
            const double share = sizes[i] / (former.m_lettersScale * (*word)[i]);
            const bool isHead = headline.contains(word.key());
            letters += word.key().size();
            if (!isHead) {
                content += word.key().size();
                sum += share * word.key().size();
            }
            growth.shrunken += share < clearly && !(isHead && sizes[i] >= large) ? word.key().size() : 0;
        }
    }
    if (content > 0)
        growth.mean = sum / content;
    if (letters > 0)
        growth.shrunken /= letters;
    // A copy from which each match is removed, so two equal pictures are compared with two and not
    // both with the first.
    QVector<Object> left = m_objects;
    for (const Object& object : former.m_objects) {
        const auto found = std::find_if(left.begin(), left.end(), [&](auto& one) { return one.name == object.name; });
        if (found == left.end() || object.box.isEmpty())
            continue;
        // A share of areas, whereas those of letters above are shares of lengths.
        const double share = areaOf(found->box) / (former.m_objectsScale * areaOf(object.box));
        growth.smallest = std::min(growth.smallest, share);
        growth.largest = std::max(growth.largest, share);
        growth.table = std::min(growth.table, object.rows > 0 ? share : 1);
        left.erase(found);
    }
    return growth;
}

// The foot of the page is the deck's, but for words that stood there before, and places that it has for more of them.
// Cards may come a bit closer to it.
bool Arrangement::keepsFoot(const Arrangement& former) const
{
    constexpr double foot = 0.86, footBelowCards = 0.9;
    constexpr double tolerance = 2;
    // On a page 540 high, words may reach 464.4, or 486 when each text that goes lower has a card.
    // What already stood lower, or a placeholder that reaches lower, moves the limit down.
    const bool standOnCards = std::ranges::all_of(
        m_texts, [&](const Text& text) { return text.box.bottom() < foot * m_page.height() || cardOf(text); });
    const auto lowest = [](const Arrangement& one) {
        return std::accumulate(one.m_texts.begin(), one.m_texts.end(), 0.0,
                               [](double low, const Text& text) { return std::max(low, text.box.bottom()); });
    };
    return lowest(*this) <=
           std::max({(standOnCards ? footBelowCards : foot) * m_page.height(), lowest(former), former.m_lowestPlace}) +
               tolerance;
}

// Words that run over the edge of a card.
int Arrangement::textsOnEdges() const
{
    constexpr double least = 0.05;
    return int(std::ranges::count_if(m_texts, [&](const Text& text) {
        return std::ranges::any_of(m_cards, [&](const QRectF& card) {
            // Between 5 and 95 percent of the text lies on the card. Less is a mere touch, and
            // more counts as inside.
            const double share = areaOf(card & text.box) / std::max(1.0, areaOf(text.box));
            return least < share && share < 1 - least;
        });
    }));
}

// Every third text that had a line for itself has more of them now, or every third such point of a list.
bool Arrangement::breaksLines(const Arrangement& former, bool inLists) const
{
    constexpr double tolerance = 2;
    int single = 0, broken = 0;
    for (const Text& one : former.m_texts) {
        // With inLists only points with a mark are looked at.
        const Text* now = one.lines == 1 && (one.hasMark || !inLists) ? find(one.words) : nullptr;
        // A text that hasn't moved is left out of both counts, so it can't thin out the share of
        // the broken ones.
        if (!now || isNear(now->box, one.box, tolerance))
            continue;
        ++single;
        broken += now->lines > 1;
    }
    // Two broken of six are enough, one of six isn't. With none to look at the answer is false.
    return broken > 0 && 3 * broken >= single;
}

// One card is full while the one beside it is nearly empty.
bool Arrangement::hasUnevenCards() const
{
    constexpr double full = 0.7, nearlyEmpty = 0.16;
    double most = 0, least = 1;
    for (const QRectF& card : m_cards) {
        QRectF words;
        // A text belongs to the card that holds its middle. The height from the first to the last
        // of them is then set against the card's, so gaps between texts count as filled.
        for (const Text& text : m_texts)
            if (card.contains(text.box.center()))
                words |= text.box;
        // A card without words may be there for a picture, so it doesn't count as empty.
        if (words.isEmpty())
            continue;
        most = std::max(most, words.height() / card.height());
        least = std::min(least, words.height() / card.height());
    }
    // Cards 200 high with words of 150 and 30 give 0.75 and 0.15, which is uneven.
    return most > full && least < nearlyEmpty;
}

// Nothing has moved but together with all the rest.
bool Arrangement::isLike(const Arrangement& former) const
{
    const double hair = m_page.width() / 30;
    const auto hasMoreCards = [&](const Arrangement& one, const Arrangement& other) {
        constexpr double surely = 1.2; // some are only just large enough to count
        const double least = surely * smallestCard * m_page.width() * m_page.height();
        // The clearly large cards of one side are held against all cards of the other, so one that
        // is just around the limit makes no difference by itself.
        return std::ranges::count_if(one.m_cards, [&](const QRectF& card) { return areaOf(card) > least; }) >
               other.m_cards.size();
    };
    if (hasMoreCards(*this, former) || hasMoreCards(former, *this) || m_texts.size() != former.m_texts.size() ||
        m_objects.size() != former.m_objects.size())
        return false;
    using Seen = QPair<QString, QRectF>;
    const auto seenOn = [](const Arrangement& one) {
        QVector<Seen> seen;
        for (const Text& text : one.m_texts)
            seen.append({text.words, text.box});
        for (const Object& object : one.m_objects)
            seen.append({object.name, object.box});
        return seen;
    };
    const QVector<Seen> now = seenOn(*this);
    QVector<Seen> moved = seenOn(former);
    const auto isThere = m_objects.isEmpty() ? isInPlace : isNear; // lines beside a picture may get room by that
    const auto standsNow = [&](const Seen& one, const QPointF& way) {
        return std::ranges::any_of(now, [&](const Seen& other) {
            return other.first == one.first && isThere(one.second.translated(way), other.second, hair);
        });
    };
    // What still stands where it was is taken out first. Only the rest has to have moved the same
    // way.
    moved.erase(std::remove_if(moved.begin(), moved.end(), [&](const Seen& one) { return standsNow(one, {}); }),
                moved.end());
    const auto allWentWith = [&](const Seen& one) { // the middle of a drawing that has become a bit smaller
        return std::ranges::any_of(now, [&](const Seen& there) {
            // Each possible partner gives a way to try, as the same words may occur twice. If
            // points all went 60 to the right below a headline that stayed, that way fits them all
            // and the slides are alike.
            const QPointF way = there.second.center() - one.second.center();
            return there.first == one.first &&
                   std::ranges::all_of(moved, [&](const Seen& other) { return standsNow(other, way); });
        });
    };
    return moved.isEmpty() || std::ranges::any_of(moved, allWentWith);
}

// Called on the new arrangement. The first check that fails gives the answer, so the order of the
// checks decides which loss is named when there are several. Those from the growth on weigh a loss
// against what has become larger.
QString Arrangement::lossAgainst(const Arrangement& former) const
{
    constexpr double hardly = 0.002; // of the page
    constexpr double mostShrunken = 0.15;
    constexpr double leastOfObject = 0.75, leastInBlock = 0.5;
    constexpr double leastOfRunning = 0.7; // of letters that ran off the page
    constexpr double little = 0.05;
    constexpr double hair = 0.03;         // sizes are whole points
    constexpr double forSections = 0.13;  // which gain more than they lose
    constexpr double forCard = 0.1;       // it needs some air
    constexpr double worthLooking = 1.15; // where all stands as before
    constexpr double worthBreaking = 1.15, worthGaps = 1.1, worthMixing = 1.3;
    constexpr double mostLines = 1.3; // times as many, where nothing gets larger
    if (m_effects < former.m_effects || m_moving < former.m_moving)
        return "effects";
    if (!keepsFixtures(former) || !keepsFoot(former))
        return "page";
    if (!keepsOrder(former))
        return "order";
    if (!keepsMarks(former) || m_numbers < former.m_numbers)
        return "marks";
    if (m_brokenWords > former.m_brokenWords)
        return "words";
    if (!keepsRows(former))
        return "rows";
    if (!keepsConclusion(former) || !keepsLastWords(former) || !keepsLastLine(former))
        return "conclusion";
    if (!keepsWeights(former))
        return "weights";
    if (!keepsColors(former) || !keepsBoxes(former) || !keepsLikeness(former) || !keepsCardsEqual(former))
        return "emphasis";
    if (!keepsWordsBelowPictures(former) || !keepsCaptions(former) || !keepsFormOfCaptions(former) ||
        !keepsPicturesInLine(former) || !keepsLinesAtPictures(former))
        return "pictures";
    if (!keepsLabels(former) || !keepsBoxesFree(former))
        return "drawing";
    if (!keepsHeadline(former))
        return "headline";
    if (!keepsTextsApart(former) || !keepsListsApart(former) || !keepsPointsWhole(former) || !keepsRemarksWhole(former))
        return "lists";
    if (!keepsCompany(former))
        return "company";
    if (!keepsGroups(former))
        return "groups";
    // Both sides are measured against the former fixtures, so the two sums compare. On a page of
    // 960 by 540 the overlap may rise by 5 percent and 1036.8 square points.
    if (overlapOf(m_boxes, former.m_fixtures) >
        overlapOf(former.m_boxes, former.m_fixtures) * (1 + little) + hardly * m_page.width() * m_page.height())
        return "overlap";
    if (m_spilling > former.m_spilling || textsOnEdges() > former.textsOnEdges() || fullCards() > former.fullCards() ||
        thingsOnPanelEdges() > former.thingsOnPanelEdges())
        return "frames";
    if (!keepsEdges(former) || !keepsMargins(former))
        return "edges";
    if (!keepsNamedPlaces(former) || !keepsPointing(former))
        return "places";
    const Growth growth = growthFrom(former);
    // Sections that are set apart may cost up to 13 percent of the mean size, and several checks
    // below are then left out.
    const bool setsApart = growth.mean > 1 - forSections && setsSectionsApart(former);
    // Words that ran off the page have to get smaller to fit, so there only the mean must stay at
    // 0.7 or more. Otherwise at most 15 percent of the letters may have clearly shrunk.
    if (former.m_isCut ? growth.mean < leastOfRunning : growth.shrunken > mostShrunken)
        return "letters";
    if (!former.m_isCut && !keepsAir(former))
        return "air";
    // Gathering pictures excuses a smallest share between 0.5 and 0.75, not one below.
    const bool gathers = growth.smallest > leastInBlock && gathersPictures(former);
    if (growth.smallest < leastOfObject && !gathers)
        return "objects";
    // A larger picture makes up for the broken lines of texts, but not for those of points.
    if ((growth.mean < worthBreaking && !setsApart && breaksLines(former, growth.largest > 1 + little)) ||
        (growth.largest <= 1 + little && growth.mean < worthGaps && hasUnevenCards()))
        return "lines";
    if (growth.largest <= 1 + little && !setsApart && !keepsLinesWhole(former))
        return "lines";
    if (stacksLines(former, growth.largest > 1 + little))
        return "column";
    // The mean is a share of lengths and is squared to compare with that of areas: letters 1.2
    // times as large count as 1.44.
    if (!setsApart && squeezesTexts(former, std::max(growth.largest, growth.mean * growth.mean)))
        return "column";
    const bool hasGrown = growth.largest > 1 + little || growth.mean > 1 + little;
    if (!hasGrown && !m_objects.isEmpty() && lineCount() > mostLines * former.lineCount())
        return "lines";
    if (growth.largest < worthMixing && growth.mean < worthGaps && mixesThings(former))
        return "order";
    // Objects may lose 5 percent of their area, or 10 where cards were added.
    const double least = 1 - (m_cards.size() > former.m_cards.size() ? forCard : little);
    const bool hasShrunk = growth.smallest < least || growth.mean < 1 - (setsApart ? forSections : hair);
    const bool isTableFlat = growth.table < least; // a larger remark beside it doesn't make up for that
    // A slide whose words were cut off may get smaller in any case, since that brings them back.
    if ((isTableFlat || (hasShrunk && !hasGrown && !gathers)) && !former.m_isCut)
        return "size";
    const bool hasPlateAlone = m_cards.size() == former.m_cards.size() + 1; // below what stands as before
    // Stricter for objects than hasGrown: a picture 10 percent larger is growth, but no reason to
    // change a slide on which all else stands as before.
    const bool isWorthIt = growth.largest > worthLooking || growth.mean > 1 + little;
    // Nothing is lost at this point, but too little may be gained. The empty string says that the
    // new arrangement holds.
    return (!hasGrown && hasPlateAlone) || (!isWorthIt && isLike(former)) ? "difference" : QString();
}
