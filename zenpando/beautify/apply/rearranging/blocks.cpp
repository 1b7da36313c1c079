/*
 * Sorts the outermost shapes of a slide into a title, things that stay and things that move, then
 * gathers the moving ones into at most three blocks in reading order. Shapes are passed around as
 * positions in the slide's list, frames as they are seen on the page. Clusters joins what belongs
 * together, first by meaning, such as a caption and its picture, then by distance. blocksOf gives
 * up at several points and returns what it has found so far, so an empty list of blocks is a
 * normal result.
 */
#include "zenpando/beautify/apply/rearranging/blocks.h"

#include "host/document/fillformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/layout/unit_objects.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Ends the joining by distance as soon as it is reached; a slide that still has more gets no
// blocks.
constexpr size_t mostBlocks = 3;

double areaOf(const QRectF& box)
{
    return box.width() * box.height();
}

// With an empty index, the type alone decides.
bool isRead(const _Slide& slide, const Shape& shape, const QString& type, const QString& index = {})
{
    const auto tag = [&](const QString& key) {
        return currentRecognition().tagValueForShape(slide.id(), shape.id(), key, true);
    };
    return tag(TagKey::unitType) == type && (index.isEmpty() || tag(TagKey::unitIndex) == index);
}

bool isObject(const Shape& shape)
{
    return shape.drawing().isPicture() || shape.hasChart() == TriTrue || shape.drawing().isEmbeddedObject();
}

// Only the first run of each leaf is looked at, so larger words later in a text don't count. 0
// without text.
double lettersOf(Shape& shape)
{
    double largest = 0;
    for (const drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({&shape}), Collect::Leaves))
        if (leaf->hasText())
            largest = std::max(largest, double(leaf->api().textFrame().textRange().run(1).font().size()));
    return largest;
}

// No words stand above it, and none are as large.
int largestAtHead(_Slide& slide, const std::vector<Shape*>& shapes)
{
    constexpr double head = 0.25;
    int title = -1;
    double largest = 0;
    for (int i = 0; i < int(shapes.size()); ++i)
        if (const double letters = lettersOf(*shapes[size_t(i)]); letters >= largest) {
            // An equally large text takes the title away again: sizes 28, 40, 18 give the second
            // shape, but 28, 40, 40 give none unless something larger follows.
            title = letters > largest ? i : -1;
            largest = letters;
        }
    const bool isAtHead = title >= 0 && shapeHasText(shapes[size_t(title)]) &&
                          seenFrame(*shapes[size_t(title)]).center().y() < head * slide.size().height();
    return isAtHead ? title : -1;
}

// Three attempts, the surest first: a title shape with words, a text recognised as "a", then the
// largest letters in the top quarter of the page. -1 when all fail.
int findTitle(_Slide& slide, const std::vector<Shape*>& shapes)
{
    const auto find = [&](auto isIt) {
        const auto found = std::ranges::find_if(shapes, isIt);
        return found == shapes.end() ? -1 : int(found - shapes.begin());
    };
    const int title = find([](Shape* shape) { return shape->isTitle() && shapeHasText(shape); });
    const int read =
        title >= 0 ? title : find([&](Shape* shape) { return shapeHasText(shape) && isRead(slide, *shape, "a"); });
    return read >= 0 ? read : largestAtHead(slide, shapes);
}

// Short words right below or above a picture say what it shows.
bool isCaption(Shape& text, const QRectF& words, Shape& picture, const QRectF& frame)
{
    // For a picture from 100 to 300, the words may begin above 320 and end below 80, so words upon
    // it count as well. Their middle has to lie between its sides.
    constexpr int longest = 60;
    constexpr double farthest = 20;
    return isObject(picture) && shapeHasText(&text) && text.textFrame().textRange().text().size() <= longest &&
           frame.left() < words.center().x() && words.center().x() < frame.right() &&
           words.top() < frame.bottom() + farthest && words.bottom() > frame.top() - farthest;
}

// Keeps for each item the smallest number in its cluster. Of four items, [0,1,2,3] becomes
// [0,1,2,1] when 1 and 3 are joined, then [0,0,2,0] when 0 and 3 are. blocksOf relies on a cluster
// being named after its first member.
class Clusters
{
public:
    explicit Clusters(size_t count)
        : m_first(count)
    {
        std::iota(m_first.begin(), m_first.end(), 0);
    }
    void join(size_t one, size_t other)
    {
        // Copies, not references into the list: replace would otherwise overwrite the value it is
        // still searching for.
        const int from = m_first[std::max(one, other)], to = m_first[std::min(one, other)];
        std::ranges::replace(m_first, std::max(from, to), std::min(from, to));
    }
    size_t count() const
    {
        std::vector<int> all = m_first;
        // Sorted on a copy, since unique only drops equal neighbours and the order in m_first is
        // the items' own.
        std::ranges::sort(all);
        return size_t(std::ranges::unique(all).begin() - all.begin());
    }
    const std::vector<int>& firsts() const { return m_first; }

private:
    std::vector<int> m_first;
};

bool isBareText(Shape& shape)
{
    return shapeHasText(&shape) && !isObject(shape) && !shape.table() && !isGroupApiShape(&shape) &&
           shape.fillFormat().visible() == TriFalse && shape.lineFormat().visible() == TriFalse;
}

// It says no more when it is blown up.
bool isOrnament(Shape& picture)
{
    constexpr double largest = 0.06; // of the page
    // On a page of 960 by 540, that is less than 31104 square points, about 176 by 176.
    const QSizeF page = picture.page().size();
    return areaOf(picture.frame()) < largest * page.width() * page.height() && isCutOut(picture.drawing());
}

RoomBlock::Kind kindOf(const SlideBlock& block, const std::vector<Shape*>& shapes)
{
    Shape& first = *shapes[size_t(block.shapes.front())];
    const bool isAlone = block.shapes.size() == 1;
    const auto isPictureAt = [&](int number) { return isPicture(*shapes[size_t(number)]); };
    // The order matters: a lone ornament fails the first test and becomes Captioned through the
    // second. What gets past both has no pictures, and of that only a single flowing text may take
    // another width. The block must not be empty.
    if (std::ranges::all_of(block.shapes, isPictureAt) && !(isAlone && isOrnament(first)))
        return RoomBlock::Picture;
    if (std::ranges::any_of(block.shapes, isPictureAt))
        return RoomBlock::Captioned;
    return isAlone && isFlowingText(first) ? RoomBlock::Text : RoomBlock::Fixed;
}

// Texts written like two that stay with a drawing are labels of it, too.
void joinLabels(Clusters& clusters, const std::vector<int>& moving, const std::vector<Shape*>& shapes)
{
    const auto areAlike = [&](size_t one, size_t other) {
        Shape &first = *shapes[size_t(moving[one])], &second = *shapes[size_t(moving[other])];
        return isBareText(first) && isBareText(second) && lettersOf(first) == lettersOf(second) &&
               first.textFrame().textRange().paragraphs().count() ==
                   second.textFrame().textRange().paragraphs().count();
    };
    for (size_t figure = 0; figure < moving.size(); ++figure) {
        if (!isObject(*shapes[size_t(moving[figure])]))
            continue;
        for (size_t text = 0; text < moving.size(); ++text) {
            int labels = 0;
            for (size_t other = 0; other < moving.size(); ++other)
                labels +=
                    other != text && clusters.firsts()[other] == clusters.firsts()[figure] && areAlike(text, other);
            // Two labels have to be with the figure already. If two texts of one paragraph in 12
            // points stand by a drawing, a third like them joins however far away it is; with a
            // single label, nothing is drawn in.
            if (labels > 1)
                clusters.join(figure, text);
        }
    }
}

bool isReadFromRight(Shape& shape)
{
    // The first paragraph speaks for the whole text.
    return shapeHasText(&shape) && shape.drawing().textBody()->paragraphProperties(0).get(text::RightToLeft) > 0;
}

} // namespace

bool isPicture(Shape& shape)
{
    const DrawingShapes leaves = collectRangeShapes(ShapeRange({&shape}), Collect::Leaves);
    // The test for no leaves is needed because all_of is true for an empty list.
    return isObject(shape) || (!leaves.empty() && std::ranges::all_of(leaves, &drawing::AbstractShape::isPicture));
}

QMarginsF marginsOf(const Shape& text)
{
    const TextFrame frame = text.textFrame();
    return {frame.marginLeft(), frame.marginTop(), frame.marginRight(), frame.marginBottom()};
}

bool isFlowingText(Shape& shape)
{
    const TextFrame text = shape.textFrame();
    return isBareText(shape) && shape.rotation() == 0 && text.wordWrap() != TriFalse && text.orientation() == 1 &&
           text.columnCount() <= 1;
}

QRectF seenPlace(Shape& shape)
{
    // A text box can be far larger than its words, so flowing text is measured by the words. The
    // least thickness matters because QRectF finds no intersection with a rectangle of no width or
    // height.
    return thickened(isFlowingText(shape) ? shapeTextBounds(&shape) : seenFrame(shape));
}

bool isTitleOfCover(Shape& title)
{
    constexpr double lowestHead = 0.35; // of the page's height
    return seenPlace(title).center().y() > lowestHead * title.page().size().height();
}

double startOfWords(Shape& title)
{
    const auto alignment = title.textFrame().textRange().paragraphFormat().alignment();
    return alignment == AlignCenter || alignment == AlignRight ? 0 : seenPlace(title).left();
}

// Goes from the title to what stays, what moves, clusters and finally sorted blocks. moving is
// filled only after the tests for drawn shapes and for close neighbours, so a return before that
// leaves it empty; later returns keep it, but without blocks.
SlideBlocks blocksOf(_Slide& slide)
{
    constexpr double largestBlock = 0.8; // more is the ground
    constexpr double foot = 0.9;
    constexpr double smallestPicture = 0.02;
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    const std::vector<Shape*> fixtures = fixturesOf(slide);
    const QRectF page({}, slide.size());
    SlideBlocks found;
    found.title = findTitle(slide, shapes);
    if (found.title >= 0 && isTitleOfCover(*shapes[size_t(found.title)]))
        return found;
    // Without a title, the head of a page 540 high ends at 64.8.
    const double headEnd =
        found.title >= 0 ? seenPlace(*shapes[size_t(found.title)]).bottom() : headOfPage * page.height();
    std::vector<int> moving;
    std::vector<QRectF> frames;
    bool hasIcon = false; // it goes with its words only
    for (int i = 0; i < int(shapes.size()); ++i) {
        Shape& shape = *shapes[size_t(i)];
        const QRectF frame = seenPlace(shape);
        // A placeholder still waiting for its content is dropped altogether, neither staying nor
        // moving, like hidden shapes and those off the page.
        const bool isEmpty = shape.isPlaceholder() && !shapeHasText(&shape) && !isObject(shape) && !shape.table() &&
                             shape.hasSmartArt() != TriTrue && shape.programId().isEmpty();
        if (i == found.title || isEmpty || !isShown(shape) || !page.intersects(frame))
            continue;
        // At the head the middle of a shape decides, at the foot its top: on a page 540 high, what
        // begins below 486 stays.
        const bool stays = isHeaderOrFooter(shape) || std::ranges::count(fixtures, &shape) > 0 ||
                           areaOf(frame) > largestBlock * areaOf(page) || frame.center().y() < headEnd ||
                           frame.top() > foot * page.height() || isRead(slide, shape, "j") ||
                           isRead(slide, shape, "f", "3");
        if (stays) {
            found.staying.push_back(i);
            continue;
        }
        if (!isPicture(shape) && !isBareText(shape)) // who draws, means it as it stands
            return found;
        // Under 2 percent of the page, about 100 by 100 points on 960 by 540. One such picture is
        // enough to leave the slide without blocks.
        hasIcon |= isPicture(shape) && areaOf(frame) < smallestPicture * areaOf(page);
        moving.push_back(i);
        frames.push_back(frame);
    }

    // Captions at the foot and signs at the head would lose what they speak of.
    constexpr double near = 20;
    for (const int number : found.staying) {
        Shape& shape = *shapes[size_t(number)];
        const QRectF reach = seenPlace(shape).adjusted(-near, -near, near, near);
        // The deck's own things and large grounds are left out, as they may well lie close to
        // everything. Any other staying shape within 20 points of a moving one ends the search.
        if (!isHeaderOrFooter(shape) && std::ranges::count(fixtures, &shape) == 0 &&
            areaOf(reach) < largestBlock * areaOf(page) &&
            std::ranges::any_of(frames, [&](const QRectF& frame) { return frame.intersects(reach); }))
            return found;
    }

    found.moving = moving;
    if (hasIcon)
        return found;
    Clusters clusters(moving.size());
    // Every pair is tried in both directions, since isCaption wants the text first and the picture
    // second.
    for (size_t i = 0; i < moving.size(); ++i)
        for (size_t k = 0; k < moving.size(); ++k)
            if (isCaption(*shapes[size_t(moving[i])], frames[i], *shapes[size_t(moving[k])], frames[k]))
                clusters.join(i, k);
    // So do headings and the texts below them.
    constexpr double belowHeading = 32;
    for (size_t i = 0; i < moving.size(); ++i)
        for (size_t k = i + 1; k < moving.size(); ++k)
            if (isBareText(*shapes[size_t(moving[i])]) && isBareText(*shapes[size_t(moving[k])]) &&
                frames[i].adjusted(0, -belowHeading, 0, belowHeading).intersects(frames[k]))
                clusters.join(i, k);
    // What stands closest belongs together.
    for (const double reach : {0., 6., 10., 15., 22., 32.}) {
        for (size_t i = 0; i < moving.size(); ++i)
            for (size_t k = i + 1; k < moving.size(); ++k)
                if (frames[i].adjusted(-reach, -reach, reach, reach).intersects(frames[k]))
                    clusters.join(i, k);
        if (clusters.count() <= mostBlocks)
            break;
    }
    // Before the count below, so that stray labels can still bring the number of blocks down to
    // three.
    joinLabels(clusters, moving, shapes);
    constexpr int fewLetters = 20;
    int letters = 0, pictures = 0;
    for (const int number : moving) {
        letters += shapeHasText(shapes[size_t(number)]) ? shapes[size_t(number)]->textFrame().textRange().length() : 0;
        pictures += isPicture(*shapes[size_t(number)]);
    }
    // Pictures with hardly a word are a picture of their own.
    const bool isLoneText = moving.size() == 1 && isFlowingText(*shapes[size_t(moving.front())]);
    // A single picture needs no words, but several shapes need 20 letters between them. Without
    // pictures, only one flowing text alone is arranged.
    if (clusters.count() > mostBlocks || (pictures == 0 && !isLoneText) || (moving.size() > 1 && letters < fewLetters))
        return found;
    for (size_t first = 0; first < moving.size(); ++first) {
        SlideBlock block;
        // Only a cluster's first member finds anything here; for the others the block stays empty
        // and is skipped, so each cluster gives one block.
        for (size_t i = 0; i < moving.size(); ++i)
            if (clusters.firsts()[i] == int(first)) {
                block.shapes.push_back(moving[i]);
                block.frame |= frames[i];
            }
        if (block.shapes.empty())
            continue;
        block.kind = kindOf(block, shapes);
        found.blocks.push_back(block);
    }
    found.isFromRight =
        std::ranges::any_of(moving, [&](int number) { return isReadFromRight(*shapes[size_t(number)]); });
    std::ranges::sort(found.blocks, [&](const SlideBlock& one, const SlideBlock& other) {
        // Blocks from 100 to 300 and from 150 to 350 are beside each other, as each begins above
        // the other's middle; the reading direction then decides. If the second began at 220, the
        // upper one would come first.
        const bool isBeside = one.frame.top() < other.frame.center().y() && other.frame.top() < one.frame.center().y();
        const bool isFirst =
            found.isFromRight ? one.frame.right() > other.frame.right() : one.frame.left() < other.frame.left();
        return isBeside ? isFirst : one.frame.top() < other.frame.top();
    });
    return found;
}
