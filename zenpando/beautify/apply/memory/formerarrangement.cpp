/*
 * Records how the texts, shapes and picture placeholders of a slide look before a redesign, and
 * afterwards puts back or enlarges what came out worse. The constructor takes the record, so it
 * has to run before the slide is changed. Later calls match shapes to it by id and texts also by
 * their letters, so a text whose words were edited is left as it is. Attempts that may fail run in
 * transactions whose result code decides whether they stay. The record itself is not changed after
 * construction: the lists of known texts point into it.
 */
#include "zenpando/beautify/apply/memory/formerarrangement.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/beautify/apply/memory/words/marks_beside.h"
#include "zenpando/beautify/apply/memory/words/near_places.h"
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/beautify/apply/memory/words/texts_in_room.h"
#include "zenpando/beautify/apply/memory/words/title_off_art.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textframe.h"

#include <QRegularExpression>

#include <algorithm>
#include <limits>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int shortest = 60; // letters of a long text

std::vector<drawing::AbstractShape*> textsOf(_Slide& slide)
{
    std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    // Callers use textBody() of these leaves without a null check, which rests on this filter.
    std::erase_if(leaves, [](const drawing::AbstractShape* leaf) { return !leaf->hasText(); });
    return leaves;
}

// Most of the page's left margin has another colour than the rest.
bool isPainted(_Slide& slide, double margin)
{
    // A page of 960 by 540 is painted as 96 by 54 pixels, enough to compare areas of colour.
    constexpr double scale = 0.1;
    // Compared with the sum of the differences in red, green and blue. A grey 40 levels away gives
    // 120 and does not count, one 41 levels away gives 123 and does.
    constexpr int apart = 120; // in three channels
    // The slide's own shapes are left out, so what is compared is what lies behind them.
    const QImage ground = drawing::paintSlide(slide, (slide.size() * scale).toSize(), {.paintsOwnShapes = false});
    // The margin has to be narrower than the page, or nothing is left to average. A margin under
    // 10 becomes 0 pixels wide, and the answer is then false.
    const int width = int(margin * scale);
    // Smooth scaling to a single pixel gives the average colour of the page to the right of the
    // margin.
    const QRgb rest = ground.copy(width, 0, ground.width() - width, ground.height())
                          .scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                          .pixel(0, 0);
    int painted = 0;
    for (int y = 0; y < ground.height(); ++y)
        for (int x = 0; x < width; ++x) {
            const QRgb one = ground.pixel(x, y);
            // The comparison binds looser than the sums and tighter than the assignment, so a
            // pixel adds 0 or 1.
            painted += std::abs(qRed(one) - qRed(rest)) + std::abs(qGreen(one) - qGreen(rest)) +
                           std::abs(qBlue(one) - qBlue(rest)) >
                       apart;
        }
    return 2 * painted > width * ground.height();
}

// A page number stands where the design wants it, unless the slide itself has a mark for it.
bool isFreeFooter(const drawing::AbstractShape& leaf, const FormerText& former, _Slide& slide)
{
    constexpr double mark = 0.25; // of the page's width
    // A mark is a shown shape without text that is narrower than 240 on a page 960 wide and
    // crosses the former frame. With one, the footer is not free and goes back like other texts,
    // so that a number does not part from the disc it stood on.
    return placeholder::isHeaderOrFooter(PlaceholderKind(leaf.api().placeholderKind())) &&
           std::ranges::none_of(
               collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const drawing::AbstractShape* other) {
                   const QRectF frame = other->api().frame();
                   return other != &leaf && isShown(other->api()) && !other->hasText() &&
                          frame.width() < mark * slide.size().width() && frame.intersects(former.frame);
               });
}

// The width of what the old look has painted at the left of a slide of nothing but texts, 0 for none.
double panelBeside(_Slide& slide)
{
    constexpr double narrowest = 0.2; // of the page's width
    // Begins at the full width, so a slide on which no text counts fails the test for half the
    // page below and gives 0.
    double left = slide.size().width();
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isShown(leaf->api()) && !placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind()))) {
            if (!leaf->hasText() || leaf->api().fill() || leaf->api().parentGroup())
                return 0; // it stays, and its texts with it
            // The words of a centred text begin further left or right with their length, so its
            // frame tells better where its column begins.
            const bool isCentred = leaf->api().textFrame().textRange().paragraphFormat().alignment() == AlignCenter;
            left = std::min(left, isCentred ? leaf->api().left() : shapeWordBounds(leaf->api()).left());
        }
    // On a page 960 wide the texts have to begin between 192 and 480, both excluded. The upper
    // limit also leaves isPainted more than half of the page to compare with.
    const bool isWide = left > narrowest * slide.size().width() && left < slide.size().width() / 2;
    return isWide && isPainted(slide, left) ? left : 0;
}

// Empty lines at the end of a text had their share in the size and place of its words. The change may have taken them
// away, or given them other letters.
void keepAsWithEmptyLines(const FormerText& former, drawing::AbstractShape& leaf)
{
    constexpr double same = 0.5, seen = 2; // points
    // Needs two breaks at the end with nothing but white space between them: one break after the
    // last word does not match.
    static const QRegularExpression emptyLine(QStringLiteral("[\\r\\v]\\s*[\\r\\v]$"));
    const QString text = leaf.textBody()->text();
    // bringBackInRoom comes here with texts whose letters are unchanged, so a shorter text has
    // lost something that does not count as letters.
    const bool areGone = text.size() < former.length;
    if (!areGone && !(leaf.api().isTitle() && text.contains(emptyLine)))
        return;
    // Letters of 24 points that had 20 are scaled by 20 / 24. A difference of up to half a point
    // is left alone.
    if (const double size = FormerText::sizeOf(leaf); areGone && size > former.size + same)
        identify::layout::scaleShapeFonts(leaf.api(), former.size / size);
    // The scaled letters have to be laid out before their bounds are read for the shift below.
    leaf.textBody()->layoutNow();
    // Words whose top is at 100 and was at 80 give -20, so the shape moves up by 20. It is the
    // words that are matched, not the frame, because the lost lines have changed where they stand
    // in it.
    if (const double way = former.words.top() - shapeWordBounds(leaf.api()).top(); std::abs(way) > seen)
        leaf.api().setTop(leaf.api().top() + float(way));
}

bool isOpaque(const drawing::AbstractShape& shape)
{
    const drawing::PictureAtomPtr picture = shape.picture().blip().blipAtom();
    // Without picture data there is nothing to look through, and the shape counts as opaque.
    return !picture || !isSeeThrough(smallCopyOf(*picture));
}

// The page was as light as the picture, and may no longer be. The foot of a line has hardly any letters.
bool runsOntoPicture(const drawing::AbstractShape& leaf, const std::vector<QRectF>& pictures)
{
    constexpr double foot = 0.2, least = 3; // of the letters, points
    // The strip left out at the foot is 8 points for letters of 40, and the least of 3 for letters
    // of 10, where a fifth would be 2.
    const double touching = std::max(least, foot * FormerText::sizeOf(leaf));
    const QRectF words = shapeWordBounds(leaf.api()).adjusted(least, least, -least, -touching);
    // Words that lie wholly within a picture do not count, just those that cross its edge.
    return std::ranges::any_of(pictures,
                               [&](const QRectF& one) { return one.intersects(words) && !one.contains(words); });
}

// It was larger than a text that is larger now.
bool losesRank(const drawing::AbstractShape& title, const FormerText& former, const KnownTexts& texts)
{
    // A title of 40 above a text of 20 has lost its rank when they are now 24 and 28. The title
    // may be in the list itself: its size is not larger than its own, so it does not match.
    return std::ranges::any_of(texts, [&](const auto& text) {
        return former.size > text.second->size && FormerText::sizeOf(title) < FormerText::sizeOf(*text.first);
    });
}

// Without its band, a title is told from the text by its size.
double sizeAbove(const FormerText& title, const KnownTexts& texts)
{
    constexpr double clearly = 1.2;
    // Stays 0 if no text was smaller than the title, and enlarge does nothing for a size of 0.
    // With texts that are now 18 and 20, the title should get 24.
    double size = 0;
    for (const auto& [leaf, former] : texts)
        if (title.size > former->size)
            size = std::max(size, clearly * FormerText::sizeOf(*leaf));
    return size;
}

// Words that had no bullet get none: many have a typed number or dash. A mark that stays needs its room: all levels of
// the text keep theirs then, or points below others would stand in line with them.
void keepMarks(drawing::AbstractShape& leaf, const FormerText& former)
{
    constexpr double widthOfMark = 0.8; // in heights of letters
    text::TextBody& body = *leaf.textBody();
    const auto formerLook = [](const text::PropertySet::Values& before) {
        return text::PropertySet(text::PropertySet::Kind::Paragraph, before, nullptr);
    };
    // Found for the whole text before the loop below changes indents. With letters of 20 points a
    // mark needs 16: one that hung by 18 and now hangs by 10 makes the text tight, one that still
    // hangs by 17 does not.
    const bool isTight = std::ranges::any_of(former.paragraphs, [&](const auto& paragraph) {
        const text::PropertySet now = body.paragraphProperties(paragraph.first.start);
        const text::PropertySet old = formerLook(paragraph.second);
        // A hanging first line has a negative indent, so the sign is turned to get the room for
        // the mark.
        const auto hanging = [](const text::PropertySet& look) { return -look.get(text::FirstLineIndent); };
        const double size = body.runProperties(paragraph.first.start).size();
        return now.bulletKind() > BulletNone && old.bulletKind() == now.bulletKind() && hanging(now) < hanging(old) &&
               hanging(now) < widthOfMark * size;
    });
    for (const auto& [span, before] : former.paragraphs) {
        const text::PropertySet now = body.paragraphProperties(span.start);
        const text::PropertySet old = formerLook(before);
        const auto hasBullet = [](const text::PropertySet& look) { // some have a blank for one
            return look.bulletKind() > BulletNone && look.get(text::BulletCharacterProperty) != ' ';
        };
        // A blank used as a bullet counts as none, so a visible mark in its place is new and is
        // taken away.
        const bool isNew = !hasBullet(old) && hasBullet(now);
        // In a tight text, paragraphs without a bullet before and now pass too, since their kinds
        // are equal. That keeps the levels in step with each other.
        if (!isNew && !(isTight && old.bulletKind() == now.bulletKind()))
            continue;
        // Begins empty, so that applying it touches nothing but the bullet and the indents set
        // here.
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        if (isNew)
            look.setBulletKind(BulletNone);
        // An indent with no remembered value is set to 0 rather than left to the design, whose
        // indent would make room for a mark that is gone.
        for (const quint32 indent : {text::LeftIndent, text::FirstLineIndent})
            look.set(indent, old.has(indent) ? old.get(indent) : 0);
        if (isNew && old.bulletKind() > BulletNone) { // without its blank no line needs room for it
            // With a left indent of 18 and a first line at -18, both become 0, so further lines
            // begin where the first one does. The sum has to be taken before the first line's
            // indent is cleared.
            look.set(text::LeftIndent, look.get(text::LeftIndent) + look.get(text::FirstLineIndent));
            look.set(text::FirstLineIndent, 0);
        }
        body.apply(look, span.start, span.length);
    }
}

// A design has its air between the lines of its own places: in a text box the last one would run into what stands
// below.
void keepLineDistances(drawing::AbstractShape& leaf, const FormerText& former)
{
    // The text has to have been a box and still be no placeholder: one that now stands in a place
    // of the design takes the design's distances.
    if (!former.isBox || leaf.api().isPlaceholder())
        return;
    text::TextBody& body = *leaf.textBody();
    for (const auto& [span, before] : former.paragraphs) {
        const text::PropertySet now = body.paragraphProperties(span.start);
        text::PropertySet::Values distances;
        // Goes back just for distances that were remembered for the paragraph and are now
        // different or gone. The others stay as the design has them.
        for (const auto kind : {text::LineSpacing, text::SpaceBefore, text::SpaceAfter})
            if (const auto own = before.find(kind); own != before.end())
                if (const text::PropertyValue* value = now.find(kind); !value || *value != own->second)
                    distances.insert(*own);
        if (!distances.empty())
            body.apply({text::PropertySet::Kind::Paragraph, distances, nullptr}, span.start, span.length);
    }
}

// A line that never breaks gets longer in other letters instead.
bool leavesPage(const drawing::AbstractShape& leaf, const FormerText& former)
{
    // On a page 960 wide the words may reach from 48 to 912. Where they already went further, to
    // 930 for example, that is the limit instead.
    constexpr double margin = 0.05; // of the page's width
    const double width = leaf.api().page().size().width();
    const QRectF words = shapeWordBounds(leaf.api());
    return leaf.api().textFrame().wordWrap() == TriFalse &&
           (words.left() < std::min(former.words.left(), margin * width) ||
            words.right() > std::max(former.words.right(), (1 - margin) * width));
}

// A title that the design would show in more lines than it had.
void keepLineCount(drawing::AbstractShape& leaf, const FormerText& former, double smallest = 1)
{
    constexpr double step = 0.95;
    const TextRange words = leaf.api().textFrame().textRange();
    const auto isLonger = [&] { return words.lineCount() > former.lines || leavesPage(leaf, former); };
    // The next size is tested before it is set. With a former size of 40 and the default limit, 44
    // goes to 41.8 and stops there, because 39.7 would be smaller than the title was. The loop can
    // therefore end with too many lines, which callers have to accept or test.
    while (isLonger() && FormerText::sizeOf(leaf) * step >= smallest * former.size)
        if (failed(identify::layout::scaleShapeFonts(leaf.api(), step)))
            return;
}

// In its own size, but bolder letters. Rather a little smaller than in a line more.
void keepLinesOfTitle(drawing::AbstractShape& leaf, const FormerText& former)
{
    // A title of 40 may shrink to about 34.3 in three steps. The next would give 32.6, below the
    // limit of 34.
    constexpr double smallest = 0.85;
    if (leaf.api().isTitle())
        leaf.api().presentation().transactionTool().change([&] {
            keepLineCount(leaf, former, smallest);
            const bool hasItsLines = leaf.api().textFrame().textRange().lineCount() <= former.lines;
            // If the smallest size still gives a line too many, the failure gives the smaller
            // letters up, since they would have gained nothing.
            return hasItsLines && !leavesPage(leaf, former) ? S_OK : E_FAIL;
        });
}

// Words in the middle of a frame move down when it gets higher.
void keepBelowTitle(drawing::AbstractShape& leaf, const FormerText& former)
{
    // In a frame that grows from 100 to 200, centred words move down by 50 and away from their
    // title. Anchoring them at the top prevents that. Growth of up to 30 percent keeps the anchor.
    constexpr double muchHigher = 1.3;
    TextFrame frame = leaf.api().textFrame();
    if (leaf.api().frame().height() > muchHigher * former.frame.height() && frame.anchor() == AnchorMiddle &&
        former.anchor == AnchorMiddle)
        frame.setAnchor(AnchorTop);
}

// The points above others may have had their weight from their layout.
bool hasBoldAndLight(const FormerText& text)
{
    // Without runs the condition is not called, so front() is not reached then.
    return std::ranges::any_of(text.bold, [&](const auto& run) { return run.second != text.bold.front().second; });
}

// Below the headline, in the same frame.
bool holdsWholeText(const FormerText& title)
{
    // That is from 120 letters on.
    return title.letters.size() >= 2 * shortest;
}

void keepWeights(drawing::AbstractShape& leaf, const FormerText& former)
{
    for (const auto& [span, bold] : former.bold)
        if (FormerText::isBold(leaf, span) != bold)
            leaf.api().textFrame().textRange().characters(span.start, span.length).font().setBold(bold);
}

int bulletOf(const FormerText& text)
{
    // Needs at least one paragraph. The first one speaks for the whole text.
    const auto kind = text.paragraphs.front().second.find(text::BulletKindProperty);
    return kind == text.paragraphs.front().second.end() ? int(BulletNone) : std::get<int>(kind->second);
}

// A list of one short text, or a long text in letters a third smaller.
bool isWorseThan(const FormerText& former, const FormerText& now, const Shape& shape)
{
    constexpr double smallest = 0.67;
    // A text of several paragraphs may become a list without being worse. For the size, 30 points
    // may go down to 20.1, and texts under 60 letters and titles are not judged.
    return (now.paragraphs.size() == 1 && bulletOf(former) == BulletNone && bulletOf(now) > BulletNone) ||
           (now.size < smallest * former.size && now.letters.size() >= shortest && !shape.isTitle());
}

// The layout has written something below it that begins where it begins, and stays on the page.
bool isInLineWithLayout(const drawing::AbstractShape& title, const _Slide& slide)
{
    constexpr double same = 2; // points
    const QRectF words = shapeWordBounds(title.api());
    return slide.layout() &&
           std::ranges::any_of(
               collectSlideShapes(slide.layout()->shapes(), Collect::Leaves), [&](const drawing::AbstractShape* other) {
                   // What does not count becomes an empty rectangle at the page's origin, which is
                   // not below words that stand on the page.
                   const QRectF its =
                       other->hasText() && !other->api().isPlaceholder() ? shapeWordBounds(other->api()) : QRectF();
                   return its.top() > words.bottom() && std::abs(its.left() - words.left()) < same;
               });
}

bool runOntoEachOther(const KnownTexts& texts) // where they stood apart
{
    constexpr double close = 4; // points
    const auto areClose = [](const QRectF& one, const QRectF& other) {
        return one.adjusted(-close, -close, close, close).intersects(other);
    };
    // Texts that were already close in the old look do not count, so that a tight slide is not
    // held against the new arrangement.
    const auto areOn = [&](const KnownText& one, const KnownText& other) {
        return areClose(shapeWordBounds(one.first->api()), shapeWordBounds(other.first->api())) &&
               !areClose(one.second->words, other.second->words);
    };
    // Comparing with the earlier ones alone meets each pair once and no text with itself.
    for (auto one = texts.begin(); one != texts.end(); ++one)
        if (std::any_of(texts.begin(), one, [&](const KnownText& other) { return areOn(*one, other); }))
            return true;
    return false;
}

HRESULT moveTo(const QRectF& frame, Shape& picture)
{
    // Has to be read before the frame is set, because followFrame is given the size the picture
    // comes from.
    const QSizeF former = picture.frame().size();
    if (picture.frame() == frame)
        return S_OK;
    const HRESULT code = picture.setFrame(frame);
    return failed(code) || !picture.drawing().isPicture() ? code : picture.picture().followFrame(former);
}

} // namespace

FormerArrangement::FormerArrangement(_Slide& slide)
    : m_seen(slide)
{
    for (drawing::AbstractShape* leaf : textsOf(slide)) {
        m_texts.insert(leaf->id(), FormerText::of(*leaf));
        // On a slide with more than one title, the last one decides both flags.
        if (leaf->api().isTitle()) {
            m_isTitleInLine = isInLineWithLayout(*leaf, slide);
            m_hasMark = !marksBeside(leaf->api(), slide.shapes().range().shapes()).empty();
        }
    }
    // Holds the leaves with and without text. Later an unknown id shows that the new look has
    // added a shape.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        m_shapes.insert(leaf->id());
    for (const Shape* shape : slide.shapes().range())
        if (shape->isPlaceholder() && (shape->drawing().isPicture() || shape->drawing().isEquation()))
            m_pictures.insert(shape->id(), shape->frame());
    // Measured while the old look is still there. takeRoomOfPanel later uses this width to see
    // whether the panel has gone.
    m_panel = panelBeside(slide);
    m_comesAlong = m_panel > 0 && hasSidePanel(slide);
}

bool FormerArrangement::bringBackInRoom(_Slide& slide) const
{
    const KnownTexts texts = unchangedTexts(slide);
    // Here the texts move into the empty place of the panel. Bringing them back afterwards would
    // open it again, so nothing is restored.
    if (takeRoomOfPanel(slide, texts))
        return false;
    // Asked before the pictures move, to tell below whether there was a text to bring back.
    const bool haveMoved =
        std::ranges::any_of(texts, [](const auto& text) { return FormerText::of(*text.first) != *text.second; });
    bool areBack = false;
    const HRESULT code = slide.presentation().transactionTool().change([&] { // words stood beside their pictures
        for (Shape* shape : slide.shapes().range())
            if (const auto former = m_pictures.find(shape->id()); former != m_pictures.end())
                if (const HRESULT moved = moveTo(*former, *shape); failed(moved))
                    return moved;
        areBack = bringBackTexts(slide, texts);
        // If texts have changed but cannot go back, the pictures must not go back alone and lose
        // the words beside them. If no text has changed, the pictures may.
        return areBack || !haveMoved ? S_OK : E_FAIL;
    });
    // The second try leaves the pictures where the design has put them. Without remembered
    // pictures it would repeat the first try and is skipped.
    return succeeded(code) ? areBack : !m_pictures.isEmpty() && bringBackTexts(slide, texts);
}

bool FormerArrangement::bringBackTexts(_Slide& slide, const KnownTexts& texts) const
{
    constexpr double seen = 8, level = 2; // points
    // One text that is off is enough to make this false. A title with a mark beside it may shift
    // up or down by 2 points, and a left-aligned one in line with the layout may shift sideways by
    // 8. Other places are compared when the text follows its layout both before and now, footers
    // excepted.
    const bool areNearby = std::ranges::all_of(texts, [&](const auto& text) {
        const FormerText now = FormerText::of(*text.first);
        if (text.first->api().isTitle() && m_hasMark &&
            std::abs(now.words.center().y() - text.second->words.center().y()) > level)
            return false;
        if (text.first->api().isTitle() && m_isTitleInLine && now.alignment == AlignLeft &&
            std::abs(now.words.left() - text.second->words.left()) > seen)
            return false;
        return !now.followsLayout || !text.second->followsLayout || isNearby(now, *text.second, slide) ||
               placeholder::isHeaderOrFooter(PlaceholderKind(text.first->api().placeholderKind()));
    });
    // If something is too far off, the exact former places are tried first. Should that fail, or
    // not be needed, texts may keep places near to where they were.
    return (!areNearby && bringBackInRoom(slide, false)) || bringBackInRoom(slide, true);
}

bool FormerArrangement::bringBack(_Slide& slide) const
{
    std::vector<drawing::AbstractShape*> changed;
    bool isWorse = false;
    for (drawing::AbstractShape* leaf : textsOf(slide)) {
        const auto former = m_texts.find(leaf->id());
        // Leaves out new texts, edited ones and those that look as before.
        if (former == m_texts.end() || former->letters != FormerText::lettersOf(*leaf) ||
            FormerText::of(*leaf) == *former)
            continue;
        leaf->textBody()->layoutNow();
        const FormerText now = FormerText::of(*leaf);
        // Compared again after a fresh layout: a difference that has gone with it is no change.
        if (now == *former)
            continue;
        changed.push_back(leaf);
        isWorse = isWorse || isWorseThan(*former, now, leaf->api());
    }
    // One text that is worse, or words that can no longer be seen, bring back the changed texts
    // together. Going back one by one could mix places of both looks. Unlike bringBackInRoom, this
    // does not test whether there is room.
    if (changed.empty() || (!isWorse && m_seen.wordsLostIn(SeenContent(slide)).isEmpty()))
        return false;
    for (drawing::AbstractShape* leaf : changed)
        m_texts[leaf->id()].writeTo(*leaf);
    return true;
}

void FormerArrangement::keepSizes(_Slide& slide) const
{
    const KnownTexts texts = unchangedTexts(slide);
    const bool isCover = isCoverOfWords(slide);
    // Comes before the sizes, because enlarge tests the height of the text with these distances in
    // it.
    for (const auto& [leaf, former] : texts)
        keepLineDistances(*leaf, *former);
    // Without a title there is no limit. With one, long texts do not get larger letters than it
    // has, which is why titles go first.
    double largest = std::numeric_limits<double>::max();
    for (const auto& [leaf, former] : texts)
        if (leaf->api().isTitle()) {
            // Counted before the title grows, so that words the design already breaks are not
            // blamed on the larger size.
            const int broken = brokenWordCount(leaf->api());
            if (former->isBox || leaf->api().frame() == former->frame || losesRank(*leaf, *former, texts))
                enlarge(*leaf, former->size); // a design's letters are made for its own place
            enlarge(*leaf, sizeAbove(*former, texts));
            // Takes back what the two enlargements cost in lines, but does not go below the former
            // size.
            keepLineCount(*leaf, *former);
            if (brokenWordCount(leaf->api()) > broken)
                keepWordsWhole(leaf->api());
            largest = FormerText::sizeOf(*leaf);
        }
    for (const auto& [leaf, former] : texts) {
        if (leaf->api().isTitle()) {
            if (hasBoldAndLight(*former) || holdsWholeText(*former)) // which a design's one weight would make alike
                keepWeights(*leaf, *former);
            continue;
        }
        if (placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind()))) {
            // Footers get their size back and nothing else: marks, weights and anchors are for the
            // text of the slide.
            enlarge(*leaf, former->size);
            continue;
        }
        keepMarks(*leaf, *former);
        // Bold letters are wider, so the weights have to be in place before enlarge tests what
        // fits.
        keepWeights(*leaf, *former);
        // Short texts keep the design's size except on a cover of words. A long text that had 28
        // points under a title of 24 is tried at 24.
        if (isCover || former->letters.size() >= shortest)
            enlarge(*leaf, std::min(former->size, largest));
        keepBelowTitle(*leaf, *former);
    }
}

KnownTexts FormerArrangement::unchangedTexts(_Slide& slide) const
{
    KnownTexts texts;
    for (drawing::AbstractShape* leaf : textsOf(slide))
        if (const auto former = m_texts.find(leaf->id());
            former != m_texts.end() && former->letters == FormerText::lettersOf(*leaf))
            texts.emplace_back(leaf, &*former);
    return texts;
}

// Where a panel has gone, texts that stood beside it would leave its place empty.
bool FormerArrangement::takeRoomOfPanel(_Slide& slide, const KnownTexts& texts) const
{
    const auto title = std::ranges::find_if(texts, [](const auto& text) { return text.first->api().isTitle(); });
    // Nothing is done if the title's words begin beyond half the panel, which is 150 for a panel
    // of 300, or if the margin is still painted.
    if (m_panel == 0 || title == texts.end() || 2 * shapeWordBounds(title->first->api()).left() > m_panel ||
        isPainted(slide, m_panel) || (m_comesAlong && isPageDark(slide)))
        return false;
    enlarge(*title->first, title->second->size);
    const double left = title->first->api().frame().left();
    for (const auto& [leaf, former] : texts)
        if (QRectF frame = leaf->api().frame();
            frame == former->frame && former->alignment == AlignLeft && frame.left() > left && frame.left() < m_panel) {
            frame.setLeft(left);
            leaf->api().setFrame(frame);
        }
    return true;
}

bool FormerArrangement::bringBackInRoom(_Slide& slide, bool takesNearPlaces) const
{
    // Gathered for the changed texts before one of them moves, so that the tests below use the
    // surroundings of the new look.
    struct Change {
        drawing::AbstractShape* leaf;
        FormerText former;
        std::vector<QRectF> art; // beside it
        std::vector<QRectF> pictures;
    };
    std::vector<Change> changed;
    const KnownTexts texts = unchangedTexts(slide);
    for (const KnownText& text : texts) {
        const auto& [leaf, former] = text;
        if (FormerText::of(*leaf) == *former) // its program may have fitted the letters otherwise than we do
            continue;
        leaf->textBody()->layoutNow();
        const FormerText now = FormerText::of(*leaf);
        const auto leavesNeighbours = [&, &leaf = leaf, &former = former] {
            return leaf->api().isTitle() ? losesGap(now, *former, texts, slide)
                                         : leavesPictureBeside(now, *former, slide) || leavesBoxBelow(text, texts);
        };
        // A text stays near its new place if that is close to the old one, is not level with its
        // own place, and leaves its neighbours their distance. Otherwise the remembered look is
        // wanted as it was.
        const bool takesPlace = takesNearPlaces && isNearby(now, *former, slide) && !isLevelWithOwnPlace(text, texts) &&
                                !leavesNeighbours();
        const FormerText wanted = takesPlace ? inPlaceOf(text, texts) : *former;
        if (now != wanted && !isFreeFooter(*leaf, *former, slide))
            changed.push_back({leaf, wanted, seenBesidePanels(artBeside(slide, shapeTextBounds(&leaf->api())), slide),
                               picturesBeside(*leaf)});
    }
    if (changed.empty())
        return false;
    // Titles come last, when the other texts already stand where they will stay. The order is
    // otherwise kept.
    std::ranges::stable_partition(changed, [](const Change& one) { // a title looks for room above all others
        return !one.leaf->api().isTitle();
    });
    return succeeded(slide.presentation().transactionTool().change([&] {
        bool hasMadeWay = false;
        for (const auto& [leaf, former, art, pictures] : changed) {
            // Taken before the former look is written, as the way back if this text finds no room.
            const FormerText ofDesign = FormerText::of(*leaf);
            const int broken = brokenWordCount(leaf->api());
            former.writeTo(*leaf);
            leaf->textBody()->layoutNow();
            // The size and shift for lost lines come before the title's line count, which has to
            // be judged with the final letters.
            keepAsWithEmptyLines(former, *leaf);
            keepLinesOfTitle(*leaf, former);
            // The search for room comes last in the condition, so it is tried just for a title
            // that has passed the other tests.
            bool isBack = brokenWordCount(leaf->api()) <= broken && !runsOntoPicture(*leaf, pictures) &&
                          (!leaf->api().isTitle() || findsRoomOff(art, *leaf));
            // A text that does not fit returns to the design's look without stopping the others.
            if (!isBack) {
                ofDesign.writeTo(*leaf);
                leaf->textBody()->layoutNow();
            }
            // Measures the words again at each call, since the text may have been put back in
            // between.
            const auto isOnArt = [&, &leaf = leaf, &art = art] {
                const QRectF words = shapeTextBounds(&leaf->api());
                return std::ranges::any_of(art, [&](const QRectF& one) { return one.intersects(words); });
            };
            if (isOnArt() && !former.followsLayout &&
                !leaf->api().isTitle()) { // it has made way, as lines at the foot do
                ofDesign.writeTo(*leaf);
                leaf->textBody()->layoutNow();
                isBack = false;
                hasMadeWay = true;
            }
            // On art even after that, the text makes the whole attempt fail, including the texts
            // already brought back.
            if (isOnArt())
                return E_FAIL;
            if (isBack)
                former.keepPanel(*leaf);
        }
        // A text that stayed with the design can now meet one that went back, so the pairs are
        // tested once all have their places.
        if (hasMadeWay && runOntoEachOther(texts))
            return E_FAIL;
        return m_seen.wordsLostIn(SeenContent(slide)).isEmpty() ? S_OK : E_FAIL;
    }));
}

// Also what the new look has laid on the slide itself.
std::vector<QRectF> FormerArrangement::picturesBeside(const drawing::AbstractShape& leaf) const
{
    const QRectF words = shapeWordBounds(leaf.api());
    std::vector<QRectF> pictures;
    for (const drawing::AbstractShape* other : collectSlideShapes(leaf.api().page().shapes(), Collect::Leaves))
        if (const QRectF frame = seenFrame(other->api());
            (other->isPicture() ? isOpaque(*other) : !other->hasText() && !m_shapes.contains(other->id())) &&
            isShown(other->api()) && !frame.intersects(words))
            pictures.push_back(frame);
    return pictures;
}

// To what stays below it: a text that goes back to a place of its own, a table or a picture.
bool FormerArrangement::losesGap(const FormerText& title, const FormerText& former, const KnownTexts& texts,
                                 _Slide& slide) const
{
    constexpr double tight = 0.3, much = 0.5; // of the size of its letters, of the former gap
    // Takes the title at its present middle but with its former height, as it would be in its old
    // letters.
    const double foot = title.words.center().y() + former.words.height() / 2;
    const auto isTight = [&](const QRectF& below) {
        // With the middle at 100 and a former height of 40, the foot is at 120. Something at 130
        // leaves a gap of 10: for letters of 40 that had a gap of 40, this is under both 12 and 20
        // and so too tight. What was not below the title before does not count.
        const double before = below.top() - former.words.bottom(), gap = below.top() - foot;
        return before > 0 && gap < tight * former.size && gap < much * before && below.left() < title.words.right() &&
               below.right() > title.words.left();
    };
    return std::ranges::any_of(texts,
                               [&](const auto& text) {
                                   // A text near its old place may stay where it is now, so its
                                   // former place says nothing about the gap.
                                   return isTight(text.second->words) &&
                                          !isNearby(FormerText::of(*text.first), *text.second, slide);
                               }) ||
           std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves),
                               [&](const drawing::AbstractShape* leaf) {
                                   return m_shapes.contains(leaf->id()) && !leaf->hasText() && isShown(leaf->api()) &&
                                          isTight(seenFrame(leaf->api()));
                               });
}

void FormerArrangement::enlarge(drawing::AbstractShape& leaf, double formerSize) const
{
    constexpr double step = 0.95;
    constexpr double tolerance = 1.05;
    const text::TextBody& body = *leaf.textBody();
    // On a page that is not a slide this is null, and the loop does not run.
    _Slide* slide = dynamic_cast<_Slide*>(&leaf.api().page());
    const double size = FormerText::sizeOf(leaf);
    constexpr double air = 4; // points
    // Looks 4 points to the left and right of the text, so that larger letters do not reach
    // something that was clear of them.
    const auto contentBeside = [&] { return contentAt(leaf, {air, 0, air, 0}).size(); };
    const size_t beside = contentBeside();
    // Tries the former size first and then 5 percent less each time. From 20 to 28 that is 28,
    // 26.6, 25.3, 24.0, 22.8 and 21.7. The next, 20.6, is within 5 percent of the present size and
    // not worth a change.
    for (double wanted = formerSize; slide && size > 0 && wanted > tolerance * size; wanted *= step) {
        const HRESULT code = slide->presentation().transactionTool().change([&] {
            // The factor refers to the size measured before the loop, so it is right just because
            // a failed try has been undone.
            identify::layout::scaleShapeFonts(leaf.api(), wanted / size);
            leaf.textBody()->layoutNow();
            // The size is read back because the letters may not have reached the one wanted. If no
            // try passes, the text keeps the size it came with.
            const bool fits = body.textRectangle().height() <= body.outerRectangle().height() &&
                              FormerText::sizeOf(leaf) * tolerance > wanted && contentBeside() <= beside &&
                              !leavesPage(leaf, m_texts[leaf.id()]);
            return fits && m_seen.wordsLostIn(SeenContent(*slide)).isEmpty() ? S_OK : E_FAIL;
        });
        if (succeeded(code))
            return;
    }
}
