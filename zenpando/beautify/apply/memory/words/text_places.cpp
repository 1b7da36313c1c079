#include "zenpando/beautify/apply/memory/words/text_places.h"

#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"

#include <QFontMetricsF>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double tolerance = 15; // twips: a pixel
constexpr double unseen = 0.1;   // of a letter
constexpr double sameSize = 0.3; // points
constexpr double unseenWay = 0.3;
constexpr double harmOfStep = 0.08; // of letters that are a step smaller

struct Letters {
    double touched = 0;
    double all = 0;
};

// How many letters of a text something there touches. One that is only grazed counts in part.
Letters lettersAt(const QRectF& place, const std::vector<QRectF>& lines)
{
    constexpr double widthOfLetter = 0.6; // in heights
    constexpr double wholeDepth = 0.15;
    Letters letters;
    for (const QRectF& line : lines) {
        const QRectF common = line & place;
        const double letter = widthOfLetter * line.height();
        letters.all += line.width() / letter;
        letters.touched += common.width() / letter * std::min(1.0, common.height() / line.height() / wholeDepth);
    }
    return letters;
}

// How many letters of a text look out of the card that they were written on.
double lettersBeside(const QRectF& card, const std::vector<QRectF>& lines)
{
    constexpr double widthOfLetter = 0.6; // in heights
    constexpr double wholeDepth = 0.15;
    double letters = 0;
    for (const QRectF& line : lines) {
        const QRectF common = line & card;
        const double hidden = std::min(1.0, (1 - common.height() / line.height()) / wholeDepth);
        letters += (line.width() - common.width() * (1 - hidden)) / (widthOfLetter * line.height());
    }
    return letters;
}

// A line that had air beside it on its card doesn't fill it from edge to edge. Longer texts break.
QRectF withoutRim(const QRectF& card, const std::vector<QRectF>& lines)
{
    constexpr double least = 0.4; // heights of a line
    if (lines.size() != 1)
        return card;
    const QRectF line = lines.front();
    const double rim = std::min({least * line.height(), line.left() - card.left(), card.right() - line.right()});
    return rim > 0 ? card.adjusted(rim, 0, -rim, 0) : card;
}

// What lay on something is to go on lying on it, and what stood beside it to stay beside. In letters that don't.
double harmAt(const QRectF& place, const std::vector<QRectF>& before, const std::vector<QRectF>& now)
{
    const Letters former = lettersAt(place, before);
    const Letters present = lettersAt(place, now);
    if (former.all == 0 || present.all == 0)
        return 0;
    // Wider letters are no more letters.
    const double more = present.touched / present.all * former.all - former.touched;
    const double worse = former.touched < former.all / 2 ? more : -more;
    return std::max(0.0, worse - unseen);
}

// Of letters of one size it is at one height in all faces.
double baselineOf(const QRectF& line)
{
    constexpr double below = 0.23; // of the line's height
    return line.bottom() - below * line.height();
}

int lengthOfWord(const QString& letters, int start)
{
    const auto end =
        std::find_if(letters.begin() + start, letters.end(), [](QChar letter) { return letter.isSpace(); });
    return int(end - letters.begin()) - start;
}

bool isSeenWithoutText(drawing::AbstractShape& leaf)
{
    Shape& shape = leaf.api();
    return shape.type() != ShapeType::Line &&
           (shape.hasTextFrame() != TriTrue || shape.fillFormat().visible() == TriTrue);
}

bool holdsNumber(const Shape& shape)
{
    static const QRegularExpression number("^\\d{1,3}$");
    return shape.textFrame().textRange().text().trimmed().contains(number) && !shape.isPlaceholder() &&
           shape.rotation() == 0 && shape.textFrame().orientation() == 1 && shape.fillFormat().visible() != TriTrue;
}

// Such as 71% or $20.
bool beginsWithNumber(const Shape& shape)
{
    static const QRegularExpression number("^[^\\w\\s]?\\d");
    return shape.textFrame().textRange().text().trimmed().contains(number);
}

bool isLarge(const Shape& text)
{
    constexpr double large = 0.06; // of the page's height
    return shownSizeOf(text) >= large * text.page().size().height();
}

// Words that are as large in a text box are a heading, too, or a name.
bool isHeading(const Shape& shape)
{
    return shape.isTitle() || (!shape.isPlaceholder() && !holdsNumber(shape) && isLarge(shape));
}

std::vector<drawing::AbstractShape*> shownLeaves(_Slide& slide)
{
    std::vector<drawing::AbstractShape*> shapes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::erase_if(shapes, [](const drawing::AbstractShape* leaf) { return !isShown(leaf->api()); });
    return shapes;
}

// Beside a 71% that is as large a plain 534 stands on one line with it, and is written like it.
bool isOneOfFigures(const Shape& number, const std::vector<drawing::AbstractShape*>& leaves)
{
    return holdsNumber(number) && isLarge(number) &&
           std::ranges::any_of(leaves, [&](const drawing::AbstractShape* leaf) {
               const Shape& other = leaf->api();
               return leaf->hasText() && !other.isTitle() && isHeading(other) && beginsWithNumber(other) &&
                      std::abs(shownSizeOf(other) - shownSizeOf(number)) < sameSize;
           });
}

} // namespace

TextPlaces::TextPlaces(_Slide& slide)
    : m_ground(slide, SlideGrounds::PageAlone)
    , m_page(QPointF(), slide.size())
{
    const std::vector<drawing::AbstractShape*> leaves = shownLeaves(slide);
    for (drawing::AbstractShape* leaf : leaves) {
        if (isSeenWithoutText(*leaf)) {
            m_levels.insert(leaf->id(), int(m_levels.size()));
            m_bodies.insert(leaf->id(), rectTwipsToPoints(drawing::CalcOutRect(*leaf)));
            m_forms.insert(leaf->id(), shapeForm(*leaf));
        }
        if (leaf->hasText())
            m_texts.insert(leaf->id(), textOf(leaf->api()));
        if (!leaf->hasText())
            continue;
        if (isHeading(leaf->api()) || isOneOfFigures(leaf->api(), leaves))
            m_headings.insert(leaf->id(), ownLettersOf(leaf->api(), leaf->api()));
        else if (const std::optional<Number> number = numberIn(leaf->api()))
            m_numbers.insert(leaf->id(), *number);
    }
}

// As on a disc or above a line: where the middle of its digits is, down from the baseline. That stays in its place in
// each face, but the digits have other heights.
std::optional<TextPlaces::Number> TextPlaces::numberIn(const Shape& shape)
{
    constexpr int size = 200;
    if (!holdsNumber(shape))
        return {};
    const QRectF digits =
        QFontMetricsF(latinFaceOf(shape, size)).tightBoundingRect(shape.textFrame().textRange().text().trimmed());
    const double scale = shownSizeOf(shape) / size;
    return Number{digits.center().y() * scale, digits.height() * scale};
}

TextPlaces::Text TextPlaces::textOf(Shape& shape)
{
    const text::TextBody& body = *shape.drawing().textBody();
    const text::TextLayout& layout = body.layout();
    const QTransform toPage = shapeToPage(shape.drawing());
    Text text;
    const QString letters = body.text();
    for (const text::TextSpan& line : linesWithWords(body)) {
        QRectF area = layout.rectangle(line.start, line.length);
        constexpr double air = 0.15; // above the letters
        area.setTop(area.top() + air * area.height());
        if (text.lines.empty())
            text.firstWord = toPage.mapRect(layout.rectangle(line.start, lengthOfWord(letters, line.start)));
        text.lines.push_back(toPage.mapRect(area));
    }
    if (shape.textFrame().orientation() == 1)
        text.partedWords = partedWordsOf(shape);
    const QRectF room = body.outerRectangle();
    const QRectF taken = body.textRectangle();
    text.fitsFrame = taken.width() <= room.width() + tolerance && taken.height() <= room.height() + tolerance;
    if (shape.isPlaceholder())
        text.frame = shape.frame();
    return text;
}

bool TextPlaces::isFree(const Shape& shape, const QRectF& area) const
{
    const auto isMet = [&](const QRectF& other) { return other.intersects(area); };
    for (auto body = m_bodies.begin(); body != m_bodies.end(); ++body)
        if (body.key() != shape.id() && isMet(*body) && !body->contains(shape.frame()))
            return false;
    for (auto text = m_texts.begin(); text != m_texts.end(); ++text)
        if (text.key() != shape.id() && std::ranges::any_of(text->lines, isMet))
            return false;
    return true;
}

// A single line of a text box that has broken, though there is room beside it.
void TextPlaces::widenForOneLine(Shape& shape, const Text& before) const
{
    constexpr double step = 1.05;
    constexpr int mostSteps = 6;
    if (before.lines.size() != 1 || textOf(shape).lines.size() < 2 || shape.isPlaceholder() || shape.parentGroup() ||
        shape.rotation() != 0 || shape.textFrame().orientation() != 1 || m_bodies.contains(shape.id()))
        return;
    const QRectF former = shape.frame();
    const int alignment = shape.textFrame().textRange().paragraphFormat().alignment();
    const double share = alignment == AlignCenter  ? 0.5
                         : alignment == AlignRight ? 1
                                                   : 0; // of what it gets at its left
    const double margin = std::min({former.left(), m_page.right() - former.right(), m_page.width() / 20});
    const QRectF page = m_page.adjusted(margin, 0, -margin, 0);
    shape.presentation().transactionTool().change([&] {
        for (int number = 1; number <= mostSteps; ++number) {
            const double more = former.width() * (std::pow(step, number) - 1);
            const QRectF wider = former.adjusted(-share * more, 0, (1 - share) * more, 0);
            const QRectF left(wider.topLeft(), former.bottomLeft());
            const QRectF right(former.topRight(), wider.bottomRight());
            if (wider.left() < page.left() || wider.right() > page.right() || !isFree(shape, left) ||
                !isFree(shape, right))
                return E_FAIL;
            shape.setFrame(wider);
            shape.drawing().textBody()->layoutNow();
            if (textOf(shape).lines.size() == 1)
                return S_OK;
        }
        return E_FAIL;
    });
}

// Words that reach further in narrower letters, though there is something beside them.
void TextPlaces::keepColumn(Shape& shape, const Text& before) const
{
    constexpr double air = 2; // points
    const Shape* place = shape.placeholderSource();
    const bool isInOwnPlace = place && shape.frame() == before.frame && shape.frame() != place->frame();
    if (before.lines.size() < 2 || (shape.isPlaceholder() && !isInOwnPlace) || shape.parentGroup() ||
        shape.rotation() != 0 || shape.textFrame().orientation() != 1 || m_bodies.contains(shape.id()) ||
        shape.textFrame().textRange().paragraphFormat().alignment() != AlignLeft || harmTo(shape, before) < harmOfStep)
        return;
    double right = 0;
    for (const QRectF& line : before.lines)
        right = std::max(right, line.right() + shape.textFrame().marginRight() + air);
    if (right >= shape.frame().right() || right <= shape.frame().left())
        return;
    shape.presentation().transactionTool().change([&] {
        QRectF column = shape.frame();
        column.setRight(right);
        shape.setFrame(column);
        shape.drawing().textBody()->layoutNow();
        return harmTo(shape, before) < harmOfStep ? S_OK : E_FAIL;
    });
}

// Two words that were typed as one, since their line ends between them anyway: in narrower letters it would end later.
void TextPlaces::keepParting(Shape& shape, const Text& before) const
{
    constexpr double step = 0.03, most = 0.45; // of the frame's width
    constexpr size_t mostLines = 3;            // of a label
    if (before.partedWords.empty() || before.lines.size() > mostLines || shape.textFrame().orientation() != 1 ||
        partedWordsOf(shape) == before.partedWords)
        return;
    TextFrame frame = shape.textFrame();
    const int alignment = frame.textRange().paragraphFormat().alignment();
    const double share = alignment == AlignCenter ? 0.5 : alignment == AlignRight ? 1 : 0; // of what its left loses
    const double left = frame.marginLeft(), right = frame.marginRight();
    shape.presentation().transactionTool().change([&] {
        for (double narrower = step; narrower < most; narrower += step) {
            const double less = narrower * shape.width();
            frame.setMargins(float(left + share * less), frame.marginTop(), float(right + (1 - share) * less),
                             frame.marginBottom());
            shape.drawing().textBody()->layoutNow();
            if (partedWordsOf(shape) == before.partedWords)
                return textOf(shape).lines.size() == before.lines.size() ? S_OK : E_FAIL;
        }
        return E_FAIL;
    });
}

// A number before a title may stand on a mark of its own, which it leaves when the centred line gets longer or shorter.
void TextPlaces::moveToItsMark(Shape& shape, const Text& before) const
{
    constexpr double highest = 3; // in lines: what is higher lies behind the slide
    if (before.lines.size() != 1 || shape.isPlaceholder() || m_bodies.contains(shape.id()))
        return;
    const QRectF line = before.lines.front();
    const QPointF place = before.firstWord.center();
    const auto isMark = [&](const QRectF& body) {
        return body.contains(place) && body.right() < line.center().x() && body.height() <= highest * line.height();
    };
    if (std::ranges::none_of(m_bodies, isMark))
        return;
    if (const Text now = textOf(shape); now.lines.size() == 1)
        shape.setLeft(shape.left() + float(place.x() - now.firstWord.center().x()));
}

// Those that don't stand out from the art of layout and master. A card of the slide hides it.
double TextPlaces::lettersLost(const std::vector<QRectF>& lines, QRgb ink) const
{
    constexpr int samples = 60;
    constexpr double widthOfLetter = 0.6; // in heights
    double lost = 0;
    for (const QRectF& line : lines) {
        if (std::ranges::any_of(m_bodies, [&](const QRectF& body) { return body.contains(line.center()); }))
            continue;
        const std::vector<QRgb> ground = m_ground.colorsBehind(QPolygonF(line), samples);
        const auto hidden = std::ranges::count_if(
            ground, [ink](QRgb below) { return drawing::contrast(ink, below) < drawing::visibleContrast; });
        if (!ground.empty())
            lost += double(hidden) / double(ground.size()) * line.width() / (widthOfLetter * line.height());
    }
    return lost;
}

// What there is of it at the height of these lines.
QRectF TextPlaces::bodyBeside(int body, const std::vector<QRectF>& lines) const
{
    const QRectF frame = m_bodies[body];
    const QPainterPath form = m_forms[body];
    if (form.isEmpty())
        return frame;
    double top = frame.bottom(), bottom = frame.top();
    for (const QRectF& line : lines) {
        top = std::min(top, line.top());
        bottom = std::max(bottom, line.bottom());
    }
    QPainterPath row;
    row.addRect(frame & QRectF(frame.left(), top, frame.width(), bottom - top));
    return form.intersected(row).boundingRect();
}

// In letters that can't be read.
double TextPlaces::harmTo(Shape& shape, const Text& before) const
{
    constexpr double brokenWord = 5;
    constexpr double newLine = 1;
    constexpr size_t mostLinesOfLabel = 2;
    constexpr double rim = 0.02; // of the page's height
    const Text now = textOf(shape);
    const double margin = rim * m_page.height();
    const QRectF page = m_page.adjusted(margin, margin, -margin, -margin);
    const auto newlyParted = std::ranges::count_if(now.partedWords, [&](int place) {
        return std::ranges::find(before.partedWords, place) == before.partedWords.end();
    });
    double harm = std::max(0.0, lettersBeside(page, now.lines) - lettersBeside(page, before.lines) - unseen) +
                  brokenWord * double(newlyParted);
    const QRgb ink =
        shape.textFrame().textRange().characters(0, 1).font().color().toRgb(shape.page().themeAgent().interpreter());
    constexpr double byChance = 1.25; // on a photo that the letters lie on anyway
    harm += std::max(0.0, lettersLost(now.lines, ink) - byChance * lettersLost(before.lines, ink) - unseen);
    std::vector<QRectF> lines = before.lines;
    lines.insert(lines.end(), now.lines.begin(), now.lines.end());
    const bool isOnOwnCard = m_bodies.contains(shape.id()) && shape.textFrame().autoSize() != FitGrowShape;
    for (auto body = m_bodies.begin(); body != m_bodies.end(); ++body)
        if (const QRectF card = withoutRim(*body, before.lines); body.key() == shape.id() && isOnOwnCard)
            harm += std::max(0.0, lettersBeside(card, now.lines) - lettersBeside(card, before.lines));
        else if (body.key() != shape.id() && (!isOnOwnCard || m_levels[body.key()] > m_levels[shape.id()]))
            harm += harmAt(bodyBeside(body.key(), lines), before.lines, now.lines); // its card hides those behind it
    for (auto other = m_texts.begin(); other != m_texts.end(); ++other)
        if (other.key() != shape.id())
            for (const QRectF& line : other->lines)
                harm += harmAt(line, before.lines, now.lines);
    // A box that is as large as its few words is a part of a drawing, which another line would change.
    const bool isLabel = shape.textFrame().autoSize() == FitGrowShape && before.lines.size() <= mostLinesOfLabel;
    const double newLines = newLine * (double(now.lines.size()) - double(before.lines.size()));
    const bool keepsLines = shape.isTitle() || before.lines.size() == 1;
    return harm + (isLabel ? newLines : keepsLines ? std::max(0.0, newLines) : 0);
}

// As little as it takes: smaller letters are a harm, too.
double TextPlaces::bestScale(Shape& shape, const Text& before) const
{
    constexpr double step = 0.95;
    constexpr int mostSteps = 3, mostStepsOfHeading = 6; // it is large
    const int steps = isHeading(shape) ? mostStepsOfHeading : mostSteps;
    double least = harmTo(shape, before);
    double scale = 1;
    if (least < harmOfStep)
        return scale;
    shape.presentation().transactionTool().change([&] {
        // Letters that are shown smaller to fit would first grow by as much.
        double tried = shape.drawing().textBody()->shownFontScale();
        identify::layout::scaleShapeFonts(shape, tried);
        for (int number = 1; number <= steps && number * harmOfStep < least; ++number) {
            identify::layout::scaleShapeFonts(shape, step);
            tried *= step;
            const double harm = harmTo(shape, before) + number * harmOfStep;
            if (harm < least) {
                least = harm;
                scale = tried;
            }
        }
        return E_FAIL; // these were trials
    });
    return scale;
}

// By one factor for all in these letters. A text box may be a part of a drawing, which is made for the width of its
// words. Larger ones of a list would come down onto what lies below it.
void TextPlaces::scaleHeading(Shape& shape, const OwnLetters& before)
{
    constexpr int mostLines = 2; // that grow
    constexpr double nearly = 0.97, smallest = 0.5, largest = 1.25;
    text::TextBody& body = *shape.drawing().textBody();
    body.layoutNow();
    const double present = shownSizeOf(shape);
    const double ratio = before.width / letterWidthOf(shape);
    const bool mayGrow = !shape.isTitle() && shape.textFrame().textRange().lineCount() <= mostLines;
    const bool changes = ratio > smallest && (ratio < nearly || (mayGrow && ratio * nearly > 1));
    const double wanted = before.size * (changes ? std::min(ratio, largest) : 1);
    // A broken line may have made them smaller than they need be.
    const bool isShrunk = changes && present < wanted - sameSize && present / body.shownFontScale() > wanted + sameSize;
    if (isShrunk || wanted < present - sameSize ||
        (wanted > present + sameSize && (!before.areShown || (changes && present > before.size - sameSize))))
        identify::layout::scaleShapeFonts(shape, wanted / present * body.shownFontScale());
}

// One that had less room has got smaller letters than those that were as large.
void TextPlaces::levelHeadings(const std::vector<drawing::AbstractShape*>& leaves) const
{
    const auto isOwn = [this](const drawing::AbstractShape* leaf) {
        return m_headings.contains(leaf->id()) && leaf->hasText() && !leaf->api().isTitle();
    };
    for (drawing::AbstractShape* leaf : leaves) {
        if (!isOwn(leaf))
            continue;
        const double present = shownSizeOf(leaf->api());
        double smallest = present;
        for (const drawing::AbstractShape* other : leaves)
            if (isOwn(other) && std::abs(m_headings[other->id()].size - m_headings[leaf->id()].size) < sameSize)
                smallest = std::min(smallest, shownSizeOf(other->api()));
        if (smallest < present - sameSize)
            identify::layout::scaleShapeFonts(leaf->api(), smallest / present * leaf->textBody()->shownFontScale());
    }
}

// Where a single line has got another size.
double TextPlaces::wayOfBaseline(const Text& before, Shape& shape)
{
    const Text now = textOf(shape);
    return isLarge(shape) && before.lines.size() == 1 && now.lines.size() == 1
               ? baselineOf(before.lines.front()) - baselineOf(now.lines.front())
               : 0;
}

// A name or heading that a drawing was made for.
void TextPlaces::keepBaseline(Shape& shape, const Text& before) const
{
    if (shape.isPlaceholder() || before.lines.size() != 1 || shape.rotation() != 0 ||
        shape.textFrame().orientation() != 1 || shape.fillFormat().visible() == TriTrue)
        return;
    const Text now = textOf(shape);
    if (now.lines.size() != 1)
        return;
    if (const double way = baselineOf(before.lines.front()) - baselineOf(now.lines.front()); std::abs(way) > unseenWay)
        shape.setTop(shape.top() + float(way));
}

// A single line that stands in the middle of a disc or card stays there.
void TextPlaces::keepMiddle(Shape& shape, const Text& before) const
{
    constexpr double nearly = 0.05, large = 0.5; // of its width; of the page's
    if (before.lines.size() != 1 || shape.isPlaceholder() || shape.parentGroup() || shape.rotation() != 0 ||
        shape.textFrame().orientation() != 1 || m_bodies.contains(shape.id()))
        return;
    const QRectF line = before.lines.front();
    const bool isInTheMiddle = std::ranges::any_of(m_bodies, [&](const QRectF& body) {
        return body.contains(line) && body.width() < large * m_page.width() &&
               std::abs(body.center().x() - line.center().x()) < nearly * body.width();
    });
    const Text now = textOf(shape);
    if (!isInTheMiddle || now.lines.size() != 1)
        return;
    if (const double way = line.center().x() - now.lines.front().center().x(); std::abs(way) > unseenWay)
        shape.setLeft(shape.left() + float(way));
}

void TextPlaces::keepInOtherLetters(_Slide& slide) const
{
    const std::vector<drawing::AbstractShape*> leaves = shownLeaves(slide);
    for (drawing::AbstractShape* leaf : leaves) {
        if (!m_texts.contains(leaf->id()) || !leaf->hasText())
            continue;
        text::TextBody& body = *leaf->textBody();
        for (int number = 0; number < body.paragraphCount(); ++number) {
            const text::TextSpan span = body.paragraph(number);
            const text::PropertySet look = body.paragraphProperties(span.start);
            if (look.bulletKind() != BulletNumbered || look.get(text::BulletFontFollows) == 1 ||
                !look.text(text::BulletFont).startsWith('+'))
                continue;
            text::PropertySet like(text::PropertySet::Kind::Paragraph);
            like.set(text::BulletFontFollows, 1);
            body.apply(like, span.start, span.length);
        }
        if (const auto heading = m_headings.find(leaf->id()); heading != m_headings.end())
            scaleHeading(leaf->api(), *heading);
        if (const auto former = m_numbers.find(leaf->id()); former != m_numbers.end() && isLarge(leaf->api()))
            if (const std::optional<Number> now = numberIn(leaf->api());
                now && std::abs(former->height - now->height) > sameSize)
                identify::layout::scaleShapeFonts(leaf->api(), former->height / now->height);
    }
    keep(slide);
    levelHeadings(leaves);
    for (drawing::AbstractShape* leaf : leaves)
        if (m_headings.contains(leaf->id()) && leaf->hasText()) {
            keepBaseline(leaf->api(), m_texts[leaf->id()]);
            keepMiddle(leaf->api(), m_texts[leaf->id()]);
        }
    for (drawing::AbstractShape* leaf : leaves)
        if (const auto former = m_numbers.find(leaf->id()); former != m_numbers.end() && leaf->hasText())
            if (const std::optional<Number> now = numberIn(leaf->api())) {
                const double way = former->middle - now->middle + wayOfBaseline(m_texts[leaf->id()], leaf->api());
                if (std::abs(way) > unseenWay)
                    leaf->api().setTop(leaf->api().top() + float(way));
            }
    for (drawing::AbstractShape* leaf : leaves)
        if (const auto heading = m_headings.find(leaf->id()); heading != m_headings.end() && leaf->hasText())
            noteOwnLetters(*heading, leaf->api(), leaf->api());
}

void TextPlaces::keep(_Slide& slide) const
{
    TextPlaces places(slide);
    for (auto body = m_bodies.begin(); body != m_bodies.end(); ++body)
        if (places.m_bodies.contains(body.key())) {
            places.m_bodies.insert(body.key(), *body);
            places.m_forms.insert(body.key(), m_forms[body.key()]);
        }
    for (auto text = m_texts.begin(); text != m_texts.end(); ++text)
        if (places.m_texts.contains(text.key()) && places.m_texts.value(text.key()).frame == text->frame)
            places.m_texts.insert(text.key(), *text);
    for (drawing::AbstractShape* leaf : shownLeaves(slide)) {
        const auto before = m_texts.find(leaf->id());
        Shape& shape = leaf->api();
        if (before == m_texts.end() || !leaf->hasText())
            continue;
        // A text that has left its placeholder and shrinks by itself needs no smaller letters on top.
        if (const Text now = textOf(shape);
            now.lines == before->lines ||
            (now.frame != before->frame && (shape.isPlaceholder() || shape.textFrame().autoSize() == FitShrinkText)))
            continue;
        const text::TextBody& body = *leaf->textBody();
        if (shape.textFrame().autoSize() != FitShrinkText || body.shownFontScale() < body.frameStyle().fontScale)
            leaf->textBody()->layoutNow();
        if (before->fitsFrame && !textOf(shape).fitsFrame)
            setTextFrameModes(&shape);
        places.widenForOneLine(shape, *before);
        places.moveToItsMark(shape, *before);
        places.keepColumn(shape, *before);
        places.keepParting(shape, *before);
        if (const double scale = places.bestScale(shape, *before); scale < 1) {
            identify::layout::scaleShapeFonts(shape, scale);
            places.moveToItsMark(shape, *before);
        }
    }
}
