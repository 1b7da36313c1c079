/*
 * Clears a slide of what its old design and template left on it: covering pictures and
 * decorations, patches that repeat the ground, prompts and example texts. It also renumbers agenda
 * items and checks for overlaps. What a shape is for is read mainly from its unit tags, and the
 * passes walk a list of leaf shapes collected up front. Several of them only hand a test to
 * `removeLeaves`, which does the removing. The example texts need two calls: `exampleUnitsOf`
 * before a new layout comes, and `removeExampleTexts` with its result afterwards.
 */
#include "zenpando/theme/template/slide/shape_passes.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/deck/section_numbers.h"
#include "zenpando/beautify/identify/model/rect_measures.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/blank_templates.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/theme/template/shapes/likeness.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;
using identify::diagram::area;

namespace theme_template
{

namespace
{

DrawingShapes leavesOf(_Slide& slide)
{
    return collectSlideShapes(slide.shapes(), Collect::Leaves);
}

QString unitSubTypeOf(Shape& shape)
{
    return shape.tags().value(TagKey::unitSubType);
}

QString trimmedTextOf(Shape& shape)
{
    return getShapeTextRange(&shape).text().trimmed();
}

// The page is the inner rectangle here and the frame the outer one. The other way round, a small
// shape on the page would count as covering it.
bool coversSlide(const Shape& shape)
{
    return isRectMostlyInside(QRectF({}, shape.page().size()), shape.frame());
}

// Headers and footers don't count, so a photo with nothing but a footer text on its page is still
// a page without words.
bool hasWords(_Slide& slide)
{
    return std::ranges::any_of(leavesOf(slide), [](const drawing::AbstractShape* leaf) {
        return leaf->hasText() && !placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind()));
    });
}

// What can't be painted leaves its ground as it is, too.
bool isOpaque(const QImage& picture)
{
    // One pixel in eight is looked at each way, and none in the outer eight, so a soft edge does
    // no harm.
    constexpr int step = 8;
    for (int y = step; y < picture.height() - step; y += step)
        for (int x = step; x < picture.width() - step; x += step)
            if (qAlpha(picture.pixel(x, y)) < 250)
                return false;
    // A side of 16 pixels or less leaves nothing to sample: with a height of 16 the loop would
    // start at 8 and end before 8. Such a picture, or an empty one, must not pass unseen.
    return picture.width() > 2 * step && picture.height() > 2 * step;
}

// An even shift of the colours is hardly seen, nor is the grain of a ground. Thin lines and pale drawings are.
bool lookAlike(const std::vector<QRgb>& some, const std::vector<QRgb>& others)
{
    // The first bounds the mean shift of a channel, the second how far a single sample may stray
    // from that mean. Shifts of 20, 20, 20 and 40 have a mean of 25, which is allowed, but 40
    // strays by 15, so the two differ.
    constexpr int hardlySeen = 28, grain = 8; // of 255
    // Without samples nothing is proven, and the mean below would divide by zero.
    if (some.empty())
        return false;
    // Blue, green and red of a `QRgb`. Samples are compared pair by pair, so both lists must come
    // from the same points in the same order.
    for (const int bits : {0, 8, 16}) {
        std::vector<int> shifts(some.size());
        std::ranges::transform(some, others, shifts.begin(), [bits](QRgb one, QRgb other) {
            return int(one >> bits & 0xFF) - int(other >> bits & 0xFF);
        });
        const int mean = std::accumulate(shifts.begin(), shifts.end(), 0) / int(shifts.size());
        if (std::abs(mean) >= hardlySeen ||
            std::ranges::any_of(shifts, [mean](int shift) { return std::abs(shift - mean) > grain; }))
            return false;
    }
    return true;
}

// True if at least one removal succeeded; a failed one is passed over. `goes` is asked only about
// leaves that aren't free, so tests needn't check that themselves.
template<class Test>
bool removeLeaves(_Slide& slide, const Test& goes)
{
    bool hasRemoved = false;
    for (drawing::AbstractShape* leaf : leavesOf(slide))
        if (!leaf->isFree() && goes(leaf->api()))
            hasRemoved |= succeeded(leaf->api().remove());
    return hasRemoved;
}

// Numbers of sections and items are no examples, although nobody typed them.
bool showsExampleText(Shape& shape)
{
    const QString letter = lastPathPart(unitTypeOf(shape));
    const QString example = shapePresetText(&shape).simplified();
    // Spaces and line breaks are evened out on both sides before comparing. The example must not
    // be empty, or an empty shape without a preset text would pass for one that shows its example.
    return (isTitleOrSubTitleUnitType(letter) || isTextUnitType(letter)) && !example.isEmpty() &&
           trimmedTextOf(shape).simplified() == example;
}

// Shapes of the same type and subtype share a key, so keeping one of them keeps them all.
QString exampleKeyOf(Shape& shape)
{
    return unitTypeOf(shape) + QLatin1Char('*') + unitSubTypeOf(shape);
}

} // namespace

bool removeFullSlidePictures(_Slide& slide, bool countCheck)
{
    // This counts the entries of the slide's own collection, while the pass for decorations counts
    // leaves.
    if (countCheck && slide.shapes().count() <= 3)
        return false;
    const bool isGround = hasWords(slide);
    return removeLeaves(slide, [&](Shape& shape) {
        if (shape.drawing().hasText())
            return false;
        // Content pictures go only from behind words, and only if they cover the slide and play
        // nothing. Ornaments of subtype "h" go whatever their size, with or without words.
        if (unitTypeOf(shape) == QLatin1String("d"))
            return isGround && !shape.drawing().hasMedia() && coversSlide(shape);
        return isOrnamentUnitType(unitTypeOf(shape)) && unitSubTypeOf(shape) == QLatin1String("h");
    });
}

bool removeFullSlideDecorations(_Slide& slide, bool countCheck, bool keepsPictures)
{
    if (countCheck && leavesOf(slide).size() <= 2)
        return false;
    // On a slide without words pictures stay even if the caller doesn't ask for it. Other covering
    // ornaments go in either case.
    const bool sparesPictures = keepsPictures || !hasWords(slide);
    return removeLeaves(slide, [&](Shape& shape) {
        return !shape.drawing().hasText() && isOrnamentUnitType(unitTypeOf(shape)) && coversSlide(shape) &&
               !(sparesPictures && shape.drawing().isPicture());
    });
}

// Builds the ground up shape by shape and compares the colours in a picture's place before and
// after it is added. The leaves must therefore come from back to front.
void removeGroundPatches(_Slide& slide)
{
    constexpr double leastShare = 0.4; // of the slide
    constexpr int everyPixel = 1 << 20;
    // Hides the function `area` in here, which is why the seen size is multiplied out below.
    const double area = slide.size().width() * slide.size().height();
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    std::vector<QRectF> words; // the grounds don't show them
    for (drawing::AbstractShape* leaf : leavesOf(slide)) {
        Shape& shape = leaf->api();
        const QRectF seen = shape.frame() & QRectF({}, slide.size());
        if (leaf->hasText() || leaf->hasTable() || leaf->hasSmartArt())
            words.push_back(seenRect(shape));
        // Only the part on the slide counts: half the slide is enough, a quarter is not. A picture
        // above words stays, as it may be hiding them and the colours wouldn't tell.
        const bool mayGo = leaf->isPicture() && !leaf->hasMedia() && !shape.hasLink() && !shape.parentGroup() &&
                           seen.width() * seen.height() >= leastShare * area &&
                           std::ranges::none_of(words, [&](const QRectF& rect) { return rect.intersects(seen); });
        const auto colors = [&] { return grounds.colorsBehind(QPolygonF(seen), everyPixel); };
        // Has to be sampled before the next line adds the shape.
        const std::vector<QRgb> below = mayGo ? colors() : std::vector<QRgb>();
        // Shapes that stay are added too, being ground for those above them.
        grounds.add(shape);
        if (mayGo && lookAlike(colors(), below) && isOpaque(drawing::paintShapes({leaf})))
            shape.remove();
    }
}

bool isRealTemplateSlide(_Slide& slide)
{
    const Tags& tags = slide.tags();
    const QString index = tags.value(TagKey::templateIndex);
    if (index.isEmpty() || tags.value(TagKey::beautifyFlag) != TagKey::beautifyFlagValue ||
        !isValidTemplateCategory(tags.value(TagKey::templateCategory)))
        return false;
    if (!isBlankTemplate(index))
        return true;
    const QString id = tags.value(TagKey::slideId);
    // The id is cut at its last underscore, so "custom20205081_3" is looked up as
    // "custom20205081". An id without one is looked up whole.
    return !id.isEmpty() && !QStringLiteral("custom20205081,custom20205175,custom20205176,custom20187308")
                                 .contains(id.left(id.lastIndexOf(QLatin1Char('_'))));
}

void renumberSections(_Slide& slide, int offset)
{
    for (drawing::AbstractShape* leaf : leavesOf(slide)) {
        Shape& shape = leaf->api();
        const QStringList index = shape.tags().value(TagKey::unitIndex).split(QLatin1Char('_'));
        // The tag needs at least three parts, of which the second is the item: "1_2_1" with an
        // offset of 5 gives 7. Counting from the tag, not from the shown text, keeps the offset
        // from being added to an already shifted number.
        if (!isOrnamentUnitType(lastPathPart(unitTypeOf(shape))) || unitSubTypeOf(shape) != QLatin1String("d") ||
            index.size() < 3)
            continue;
        bool isNumber = false;
        const int item = index[1].toShort(&isNumber);
        if (QString words = trimmedTextOf(shape); isNumber && renumberSectionTitle(words, item + offset))
            setShapeText(&shape, words);
    }
}

void removePromptTextShapes(_Slide& slide)
{
    // Compared exactly but for outer spaces, so case and double spaces inside matter, hence the
    // near repeats.
    static const QStringList prompts = {"点击此处添加文本标题",
                                        "Click Here To Add A Title",
                                        "ADD YOUR TEXT HERE  ADD YOUR TEXT HERE",
                                        "CLICK HERE TO ADD A TITLE",
                                        "CLICK HERE  TO ADD A TITLE",
                                        "Please enter text here",
                                        "输入您的标题",
                                        "单击输入你的正文",
                                        "单击此处添加副标题内容",
                                        "单击此处输入你的正文"};
    // Those of the template that the slide was once made from; the theme's own are places for the user.
    removeLeaves(slide, [](Shape& shape) {
        return shape.tags().value(TagKey::unitId).contains(QString::number(recognizedTemplateIndex)) &&
               prompts.contains(trimmedTextOf(shape));
    });
}

QSet<QString> exampleUnitsOf(_Slide& slide)
{
    QSet<QString> keys;
    for (drawing::AbstractShape* leaf : leavesOf(slide))
        if (showsExampleText(leaf->api()))
            keys.insert(exampleKeyOf(leaf->api()));
    return keys;
}

void removeExampleTexts(_Slide& slide, const QSet<QString>& kept)
{
    for (drawing::AbstractShape* leaf : leavesOf(slide)) {
        Shape& shape = leaf->api();
        if (leaf->isFree() || !showsExampleText(shape) || kept.contains(exampleKeyOf(shape)))
            continue;
        // Only text is taken from a title; its shape stays on the slide.
        if (shape.isTitle())
            leaf->textBody()->setText({});
        else
            shape.remove();
    }
}

bool hasOverlappedPlaceholder(_Slide& slide)
{
    std::vector<QRectF> placeholders;
    std::vector<QRectF> others;
    // Takes the slide's own entries, not leaves, so a group counts with its whole frame. Two
    // placeholders on each other are not reported.
    for (const Shape* shape : slide.shapes().range()) {
        using enum PlaceholderType;
        const auto type = PlaceholderType(shape->placeholderType());
        const bool counts = type == Title || type == CenterTitle || type == Subtitle || type == Object;
        (counts ? placeholders : others).push_back(shape->frame());
    }
    return std::ranges::any_of(placeholders, [&](const QRectF& place) {
        return std::ranges::any_of(others, [&](const QRectF& other) {
            // Measured against the smaller of the two: with areas of 5000 and 1000 an overlap of
            // 200 still passes, 240 doesn't.
            return place.intersects(other) && area(place & other) > std::min(area(place), area(other)) / 5;
        });
    });
}

} // namespace theme_template
