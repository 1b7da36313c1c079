#include "zenpando/beautify/apply/memory/former_slides.h"

#include "zenpando/beautify/apply/memory/colours/color_samples.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/covers/crossed_drawings.h"
#include "zenpando/beautify/apply/memory/covers/framed_photos.h"
#include "zenpando/beautify/apply/memory/covers/photo_strips.h"
#include "zenpando/beautify/apply/memory/covers/regained_crops.h"
#include "zenpando/beautify/apply/memory/covers/regained_gaps.h"
#include "zenpando/beautify/apply/memory/covers/regained_icons.h"
#include "zenpando/beautify/apply/memory/covers/regained_title.h"
#include "zenpando/beautify/apply/memory/covers/room_of_art.h"
#include "zenpando/beautify/apply/memory/covers/sign_boards.h"
#include "zenpando/beautify/apply/memory/covers/sketches.h"
#include "zenpando/beautify/apply/memory/covers/sunk_art.h"
#include "zenpando/beautify/apply/memory/grounds/backdrops.h"
#include "zenpando/beautify/apply/memory/grounds/displaced_pictures.h"
#include "zenpando/beautify/apply/memory/grounds/ground_sets.h"
#include "zenpando/beautify/apply/memory/grounds/old_colors.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/beautify/apply/memory/logos/logo_by_title.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/apply/memory/slides_of_kinds.h"
#include "zenpando/beautify/apply/memory/words/hidden_texts.h"
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/animation/animationeffect.h"
#include "host/animation/timeline.h"
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <functional>
#include <map>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

namespace
{

double brightnessOf(_Slide& slide) // of most of it, of 255
{
    const QImage seen = drawing::paintSlide(slide, smallPage, {.paintsText = false});
    std::vector<int> grays;
    for (int y = 0; y < seen.height(); ++y)
        for (int x = 0; x < seen.width(); ++x)
            grays.push_back(qGray(seen.pixel(x, y)));
    std::ranges::sort(grays);
    return grays.empty() ? 0 : grays[grays.size() / 2];
}

// Abstract art has large areas with long edges; a photo, a drawing or a name has fine parts.
bool showsSomething(const drawing::PictureAtom& picture)
{
    constexpr QSize size(320, 180);
    constexpr int visible = 8; // of 255
    constexpr double least = 0.1;
    const QImage image = picture.image().toImage(size).convertToFormat(QImage::Format_RGB32);
    int edges = 0;
    for (int y = 1; y < image.height(); ++y)
        for (int x = 1; x < image.width(); ++x)
            edges += std::max(differenceBetween(image.pixel(x, y), image.pixel(x - 1, y)),
                              differenceBetween(image.pixel(x, y), image.pixel(x, y - 1))) > visible;
    return !image.isNull() && edges > least * image.width() * image.height();
}

// Largest share of the page on which each picture is seen.
QHash<QByteArray, double> picturesOn(_Slide& slide)
{
    QHash<QByteArray, double> shares;
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (const drawing::PictureAtomPtr picture = isShown(leaf->api()) ? pictureOf(*leaf) : nullptr)
                shares[picture->digest()] = std::max(shares.value(picture->digest()), shareOfPage(leaf->api()));
    return shares;
}

bool showsPicture(_Slide& slide, const QByteArray& digest)
{
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
        const drawing::PictureAtomPtr picture = isShown(leaf->api()) ? pictureOf(*leaf) : nullptr;
        return picture && picture->digest() == digest;
    });
}

// The look of a deck is what most of its slides share.
bool isOfFew(const _Slide& slide, const std::function<bool(_Slide&)>& isAlike)
{
    const std::vector<_Slide*> all = slide.presentation().slides().all();
    const auto alike = std::ranges::count_if(all, [&](_Slide* one) { return isAlike(*one); });
    const bool areCoverAndEnd = alike == 2 && all.size() > 2;
    return alike == 1 || areCoverAndEnd || 2 * size_t(alike) < all.size();
}

bool losesGroundPhoto(_Slide& former, const QHash<QByteArray, double>& present, _Slide& now)
{
    const drawing::PictureAtomPtr picture = groundPictureOf(former), presentGround = groundPictureOf(now);
    return picture && !isTexture(pageOfGround(former).background().item(1)->fill(), former.size()) &&
           !present.contains(picture->digest()) && !(presentGround && presentGround->digest() == picture->digest()) &&
           isOfFew(former, [&](_Slide& slide) { return haveGroundOfOneSet(former, slide); }) && isPhoto(*picture) &&
           (former.followMasterBackground() != TriTrue || (!isOfOurDesign(former) && showsSomething(*picture)));
}

// What stands alike on most slides, or on a layout for them, is an ornament of the old look.
bool losesPhoto(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.1, smallestRepeated = 0.25, ground = 0.9; // of the page
    constexpr double mostSmaller = 0.4;
    constexpr double muchLighter = 60; // of 255
    const QHash<QByteArray, double> present = picturesOn(now);
    if (losesGroundPhoto(former, present, now))
        return true;
    LikeShapes likes;
    const auto lostPicture = [&](drawing::AbstractShape* leaf, double least) -> drawing::PictureAtomPtr {
        const double share = shareOfPage(leaf->api());
        const bool isSeen = share >= least && isShown(leaf->api()) && !isHiddenByPicture(leaf->api()) &&
                            (leaf->isPicture() || !isTexture(leaf->api().fill(), leaf->api().frame().size()));
        const drawing::PictureAtomPtr picture = isSeen ? pictureOf(*leaf) : nullptr;
        return picture && present.value(picture->digest()) < mostSmaller * share ? picture : nullptr;
    };
    const auto isDrawing = [](const drawing::PictureAtom& picture) { // thin lines on a plain ground of its own
        return !isSeeThrough(smallCopyOf(picture)) && showsSomething(picture);
    };
    const auto isOwn = [&](drawing::AbstractShape* leaf, const drawing::PictureAtom& picture) {
        return likes.countFor(leaf->api()).slides == 0 ||
               (shareOfPage(leaf->api()) >= smallestRepeated && !isOfOurDesign(former) &&
                isOfFew(former, [&](_Slide& slide) { return showsPicture(slide, picture.digest()); }) &&
                showsSomething(picture));
    };
    for (drawing::AbstractShape* leaf : collectSlideShapes(former.shapes(), Collect::Leaves)) {
        if (const drawing::PictureAtomPtr picture = lostPicture(leaf, smallest);
            picture && (isPhoto(*picture) || isDrawing(*picture)) && isOwn(leaf, *picture))
            return true;
        if (leaf->isPicture() && shareOfPage(leaf->api()) > ground &&
            brightnessOf(now) > brightnessOf(former) + muchLighter)
            return true; // it is half clear, and its page was dark
    }
    if (!former.layout() || !isOfFew(former, [&](_Slide& slide) { return slide.layout() == former.layout(); }))
        return false;
    return std::ranges::any_of(
        collectSlideShapes(former.layout()->shapes(), Collect::Leaves), [&](drawing::AbstractShape* leaf) {
            const drawing::PictureAtomPtr picture = lostPicture(leaf, smallestRepeated);
            const bool isDrawn = picture && !isOfOurDesign(former) && showsSomething(*picture); // no abstract art
            if (!picture || shareOfPage(leaf->api()) < ground)
                return picture && (isDrawn || isPhoto(*picture));
            return isDrawn && isPhoto(*picture) &&
                   isOfFew(former, [&](_Slide& slide) { return haveGroundOfOneSet(former, slide); });
        });
}

// But for those of marks and headers that stand alike on other slides: they come with the old look.
bool losesEffects(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.01; // of the page
    LikeShapes likes;
    const std::vector<AnimationEffect*> effects = former.timeline().mainSequence().effects();
    return std::ranges::count_if(effects, [&](const AnimationEffect* effect) {
               Shape* target = effect->target();
               return target && (target->drawing().hasText() || shareOfPage(*target) > smallest) &&
                      likes.countFor(*target).slides == 0;
           }) > std::ssize(now.timeline().mainSequence().effects());
}

struct Words {
    QString text;
    double size; // of the first letter, as it is seen
    bool isTitle;
};

std::vector<Words> paragraphsOf(_Slide& slide)
{
    std::vector<Words> all;
    for (const auto& [shape, range, words] : shownParagraphs(slide))
        if (words.size() > 1 || (words.front().isLetter() && !isCounter(words)))
            all.push_back({words, range.characters(0, 1).font().size(),
                           shape->isTitle() || isTitleUnitType(shape->tags().value(TagKey::unitType))});
    return all;
}

// How large the letters are now, on average; larger ones make up for nothing.
double sizeKept(const std::vector<Words>& before, const std::vector<Words>& after)
{
    double former = 0, present = 0;
    for (const Words& words : before) {
        const auto same = std::ranges::find_if(after, [&](const Words& other) {
            return other.text.contains(words.text) || words.text.contains(other.text);
        });
        if (same == after.end())
            continue;
        former += words.text.size() * words.size;
        present += words.text.size() * std::min(same->size, words.size);
    }
    return former > 0 ? present / former : 1;
}

// The few words of a cover or an end are small letters now, or what was the largest text by far isn't any more.
bool losesHeading(_Slide& former, _Slide& now)
{
    constexpr double clearly = 1.2, farLarger = 1.4, leastSize = 0.6, large = 0.06; // of the page's height
    constexpr int fewLetters = 200;
    const std::vector<Words> before = paragraphsOf(former);
    std::vector<Words> after = paragraphsOf(now);
    std::erase_if(after, [&](const Words& words) { // numbers and prompts of the look
        return std::ranges::none_of(before, [&](const Words& one) { return one.text.contains(words.text); });
    });
    const bool isText = now.tags().value(TagKey::slideType) == QLatin1String("text");
    const int letters = std::accumulate(before.begin(), before.end(), 0,
                                        [](int sum, const Words& words) { return sum + words.text.size(); });
    const bool areSmall =
        std::ranges::all_of(after, [&](const Words& words) { return words.size < large * now.size().height(); });
    const bool hasTitle = std::ranges::any_of(
        former.shapes().range(), [](const Shape* shape) { return shape->isTitle() && shape->drawing().hasText(); });
    if (letters <= fewLetters && !(isText && hasTitle) && areSmall && sizeKept(before, after) < leastSize)
        return true;
    const auto heading = std::ranges::max_element(before, {}, &Words::size);
    const auto isRival = [&](const Words& words) {
        return words.text != heading->text && words.size * clearly > heading->size;
    };
    if (heading == before.end() || std::ranges::any_of(before, isRival))
        return false;
    double present = 0;
    for (const Words& words : after)
        if (words.text == heading->text)
            present = std::max(present, words.size);
    return present > 0 && std::ranges::any_of(after, [&](const Words& words) {
               return words.size > farLarger * present && !(isText && words.isTitle);
           });
}

// A frame that was drawn around a number or a heading is empty now.
bool emptiesFrames(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.02, largest = 0.5; // of the page
    constexpr double nearMiddle = 0.1;               // of the frame's sides
    constexpr int longest = 24;                      // letters
    const std::vector<drawing::AbstractShape*> texts = collectSlideShapes(now.shapes(), Collect::Leaves);
    const auto isAround = [&](Shape& frame, const QRectF& words) {
        const QRectF place = seenFrame(frame);
        const QPointF way = place.center() - words.center();
        return place.contains(words) && std::abs(way.x()) < nearMiddle * place.width() &&
               std::abs(way.y()) < nearMiddle * place.height();
    };
    for (drawing::AbstractShape* text : collectSlideShapes(former.shapes(), Collect::Leaves)) {
        const QString letters = text->hasText() ? text->textBody()->text().simplified() : QString();
        if (letters.isEmpty() || letters.size() > longest || !isShown(text->api()))
            continue;
        const QRectF words = shapeWordBounds(text->api());
        for (Shape* frame : former.shapes().range()) {
            const double share = frame->drawing().isPicture() ? shareOfPage(*frame) : 0;
            Shape* present = share > smallest && share < largest && isAround(*frame, words)
                                 ? now.shapes().findById(frame->id())
                                 : nullptr;
            if (present && present->drawing().isPicture() && isShown(*present) &&
                std::ranges::none_of(texts, [&](const drawing::AbstractShape* one) {
                    return one->hasText() && seenFrame(*present).intersects(shapeWordBounds(one->api()));
                }))
                return true;
        }
    }
    return false;
}

// Places for photos have taken in a drawing or a logo, or there was no room for it.
bool distortsDrawings(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.005, largestLogo = 0.05; // of the page
    constexpr double mostLarger = 2.5, mostSmaller = 0.4;
    constexpr double turned = 5; // degrees
    const auto picturesOf = [](_Slide& slide) {
        std::map<QByteArray, std::vector<Shape*>> shapes;
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            if (const drawing::PictureAtomPtr picture = isShown(leaf->api()) ? pictureOf(*leaf) : nullptr)
                shapes[picture->digest()].push_back(&leaf->api());
        return shapes;
    };
    const auto present = picturesOf(now);
    return std::ranges::any_of(picturesOf(former), [&](const auto& picture) {
        const auto same = present.find(picture.first);
        const double share = shareOfPage(*picture.second.front());
        if (same == present.end() || same->second.size() != 1 || picture.second.size() != 1 || share < smallest)
            return false;
        Shape &before = *picture.second.front(), &after = *same->second.front();
        if (std::abs(std::remainder(before.rotation() - after.rotation(), 360.0)) > turned)
            return true;
        const double growth = after.width() * after.height() / (before.width() * before.height());
        return (growth > mostLarger || growth < mostSmaller) &&
               (share < largestLogo || isSeeThrough(smallCopyOf(*pictureOf(before.drawing()))));
    });
}

// Words that stood beside the user's picture lie on it.
bool coversPicture(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.1, much = 0.3, hardly = 0.05; // of the page, of the words
    const auto bearsWords = [](const QRectF& picture, _Slide& slide, double least) {
        return std::ranges::any_of(
            collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
                const QRectF words = leaf->hasText() && isShown(leaf->api()) ? shapeWordBounds(leaf->api()) : QRectF();
                return !words.isEmpty() && rectFillExceeds(words, picture, least);
            });
    };
    return std::ranges::any_of(now.shapes().range(), [&](Shape* shape) {
        Shape* before = former.shapes().findById(shape->id());
        return before && shape->drawing().isPicture() && isShown(*shape) && shareOfPage(*shape) > smallest &&
               bearsWords(shape->frame(), now, much) && !bearsWords(before->frame(), former, hardly);
    });
}

// The look had no room for a logo, a header or a drawing: what is left of it stands aside, and small.
bool shrinksDrawings(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.002; // of the page
    constexpr double mostSmaller = 0.4;
    const auto isTextAlone = [](const Shape& shape) { // lines that it has no room for count as well
        return shape.drawing().hasText() && !shape.fill() && !shape.line().isVisible();
    };
    return std::ranges::any_of(now.shapes().range(), [&](Shape* shape) {
        Shape* before = shape->isPlaceholder() || !isShown(*shape) || isTextAlone(*shape)
                            ? nullptr
                            : former.shapes().findById(shape->id());
        const double share = before && !before->isPlaceholder() && isShown(*before) ? shareOfPage(*before) : 0;
        return share > smallest && shareOfPage(*shape) < mostSmaller * share;
    });
}

// A sign around the words or beside them. What else covers have, and what stands alike on other slides, comes with the
// look; but a sketch has its place there.
bool losesDrawing(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.03, largest = 0.6; // of the page
    if (std::ranges::any_of(signsOn(former), [&](const Shape* sign) { return !now.shapes().findById(sign->id()); }))
        return true;
    if (former.index() == 1 || former.index() == former.presentation().slides().count())
        return tearsSketches(former, now);
    LikeShapes likes;
    return std::ranges::any_of(former.shapes().range(), [&](Shape* shape) {
        const double share = shape->isPlaceholder() || !isShown(*shape) || shape->drawing().hasText() ||
                                     shape->drawing().isPicture() || now.shapes().findById(shape->id())
                                 ? 0
                                 : shareOfPage(*shape);
        return share > smallest && share < largest && likes.countFor(*shape).slides == 0;
    });
}

// Across the page it names the deck; a smaller one would stand beside the look's own art.
bool movesBanner(_Slide& former, _Slide& now)
{
    constexpr double near = 1; // points
    return std::ranges::any_of(former.shapes().range(), [&](const Shape* banner) {
        const Shape* present = now.shapes().findById(banner->id());
        return isShown(*banner) && isBanner(*banner) &&
               (!present || !isShown(*present) || std::abs(present->width() - banner->width()) > near ||
                std::abs(present->top() - banner->top()) > near);
    });
}

// The new look had no free place for it.
bool losesLogo(_Slide& former, _Slide& now)
{
    return !isOfOurDesign(former) && !KeptLogos(former).areAllOn(now);
}

// A sheet on a wall or a photo would leave the slide as light as it was.
bool onlyTheNewCanBeDark(_Slide& former, _Slide& now)
{
    constexpr double mostly = 0.5;
    const auto isOnLight = [](_Slide& slide) {
        return shareOf(drawing::paintSlide(slide, smallPage, {.paintsText = false, .paintsOwnShapes = false}),
                       isLight) > mostly;
    };
    return isOnLight(former) && !isOnLight(now) && !isPlainAndLight(former, true);
}

double whiteShareOf(_Slide& slide)
{
    constexpr QSize size(64, 36);
    constexpr int white = 240; // of 255
    const QImage seen = drawing::paintSlideOnce(slide, size);
    int count = 0;
    for (int y = 0; y < seen.height(); ++y)
        for (int x = 0; x < seen.width(); ++x) {
            const QRgb pixel = seen.pixel(x, y);
            count += std::min({qRed(pixel), qGreen(pixel), qBlue(pixel)}) > white;
        }
    return seen.isNull() ? 0 : double(count) / (double(seen.width()) * seen.height());
}

bool becomesWhiter(_Slide& former, _Slide& now)
{
    constexpr double clearly = 0.25; // of the page
    return whiteShareOf(former) < whiteShareOf(now) - clearly;
}

// A cover or an end lives by its ground: few words on a white page are none.
bool becomesBare(_Slide& former, _Slide& now)
{
    constexpr double bare = 0.7; // of the page
    constexpr int fewLetters = 150;
    constexpr double picture = 0.1; // of the page
    const QString type = now.tags().value(TagKey::slideType);
    const bool isAtEnd = now.index() == 1 || now.index() == now.presentation().slides().count();
    const bool isGroundOfDeck = // which all others lose as well
        groundPictureOf(former) && !isOfFew(former, [&](_Slide& slide) { return haveGroundOfOneSet(former, slide); });
    if (isOfOurDesign(former) || isGroundOfDeck || (!isAtEnd && (type.isEmpty() || type == QLatin1String("text"))))
        return false;
    int letters = 0;
    for (drawing::AbstractShape* leaf : collectSlideShapes(now.shapes(), Collect::Leaves))
        if (leaf->hasText())
            letters += leaf->textBody()->text().simplified().size();
        else if (isShown(leaf->api()) && shareOfPage(leaf->api()) > picture)
            return false;
    if (letters == 0 || letters > fewLetters)
        return false;
    return whiteShareOf(now) > bare && becomesWhiter(former, now);
}

bool losesOrnaments(_Slide& former, _Slide& now)
{
    return !isOfOurDesign(former) && areOrnamentsLost(ornamentsOn(former, false), ornamentsOn(now, false));
}

// Dark as the new look, with a photo or drawings behind its content that the look has nothing for.
bool isRicherInTheDark(_Slide& former, _Slide& now)
{
    constexpr int manyEdges = 250, largeArea = 250; // of some 5000 pixels
    const auto isDark = [](_Slide& slide) {
        return isMostlyDark(drawing::paintSlide(slide, smallPage, {.paintsText = false}));
    };
    if (isOfOurDesign(former) || !isDark(former) || !isDark(now) || (groundPictureOf(former) && isPlainAndDark(former)))
        return false;
    const Ornaments before = ornamentsOn(former, true), present = ornamentsOn(now, true);
    return before.edges > present.edges + manyEdges || before.area > present.area + largeArea;
}

// Bands and lines in fixed colours are no reason to leave a slide as it is.
bool staysInPlainColors(_Slide& former, _Slide& tried)
{
    constexpr int visible = 12; // of 255
    if (groundPictureOf(former))
        return false;
    const QImage before = drawing::paintSlide(former, smallPage, {.paintsText = false, .paintsOwnShapes = false});
    const QImage after = drawing::paintSlide(tried, smallPage, {.paintsText = false, .paintsOwnShapes = false});
    for (int y = 0; y < before.height(); ++y)
        for (int x = 0; x < before.width(); ++x)
            if (differenceBetween(before.pixel(x, y), after.pixel(x, y)) > visible)
                return false;
    return true;
}

// Copies of slides in the colours of a look; null without success.
std::unique_ptr<_Presentation> tryColors(_Presentation& like, const std::vector<_Slide*>& slides,
                                         const LookColors& colors)
{
    std::unique_ptr<_Presentation> trial = _Presentation::createLike(like);
    const bool isDone = trial && succeeded(SlideRange(slides).copyTo(*trial, trial->slides().count(), nullptr)) &&
                        succeeded(colors.applyTo(trial->slides().all()));
    return isDone ? std::move(trial) : nullptr;
}

// Some designs turn light in the colours of a dark look, or take none of them.
bool staysAsDark(_Presentation& copies, const std::vector<_Slide*>& former, const std::vector<_Slide*>& now,
                 const LookColors& colors, bool mustChange)
{
    constexpr double little = 25; // of 255
    const std::unique_ptr<_Presentation> trial = tryColors(copies, former, colors);
    if (!trial)
        return false;
    const std::vector<_Slide*> tried = trial->slides().all();
    size_t unchanged = 0;
    for (size_t i = 0; i < tried.size(); ++i)
        unchanged += staysInPlainColors(*former[i], *tried[i]);
    if (mustChange && 2 * unchanged > tried.size())
        return false;
    const auto brightness = [](const std::vector<_Slide*>& slides) {
        double sum = 0;
        for (_Slide* slide : slides)
            sum += brightnessOf(*slide);
        return sum / double(slides.size());
    };
    return brightness(tried) <= std::min(brightness(former), brightness(now)) + little;
}

bool shrinksWords(_Slide& former, _Slide& now)
{
    constexpr double half = 0.55;
    const std::vector<Words> after = paragraphsOf(now);
    return std::ranges::any_of(paragraphsOf(former), [&](const Words& words) {
        const auto isSame = [&](const Words& other) { return other.text == words.text; };
        return std::ranges::any_of(after, isSame) && std::ranges::none_of(after, [&](const Words& other) {
                   return isSame(other) && other.size >= half * words.size;
               });
    });
}

// What stood on a panel or beside a drawing stands on bare ground now, or a sketch on the look's own art.
bool losesPlace(_Slide& former, _Slide& now)
{
    return losesPanel(former, now) || crossesSketches(former, now) ||
           (!isOfOurDesign(former) && leavesRoomEmpty(former, now) && !takesSidePanel(former, now));
}

// The slides that lose only ornaments of a former look, which would keep its colours while most have lost theirs.
QVector<int> losersOfOldLook(_Presentation& copies, const std::vector<_Slide*>& former, const std::vector<_Slide*>& now,
                             const LookColors& colors)
{
    std::vector<_Slide*> asked;
    QVector<int> ids;
    for (size_t i = 0; i < now.size(); ++i)
        if (!losesMoreThanPanels(*former[i], *now[i]) && !shrinksWords(*former[i], *now[i]) &&
            !becomesBare(*former[i], *now[i])) {
            asked.push_back(former[i]);
            ids.append(now[i]->id());
        }
    const std::unique_ptr<_Presentation> trial = asked.empty() ? nullptr : tryColors(copies, asked, colors);
    const auto tried = trial ? trial->slides().all() : std::vector<_Slide*>();
    QVector<int> losers;
    for (size_t i = 0; i < tried.size(); ++i)
        if (staysInOldColors(*asked[i], *tried[i]))
            losers.append(ids[int(i)]);
    return losers;
}

} // namespace

HRESULT keepOneDesign(const std::vector<SlideInLook>& slides)
{
    constexpr int few = 3; // one of so many
    const auto isKept = [](const SlideInLook& one) { return one.now->master()->tags().contains(recoloredCopy); };
    const auto texts = std::ranges::count_if(slides, &SlideInLook::isText);
    const auto kept = std::ranges::count_if(slides, [&](const auto& one) { return one.isText && isKept(one); });
    const auto dressed = std::ranges::min_element(
        slides, {}, [&](const SlideInLook& one) { return std::pair(isKept(one), !one.isText); });
    if (kept < 2 || few * kept < texts || isKept(*dressed))
        return S_FALSE;
    const LookColors colors(*dressed->now->master());
    std::vector<_Slide*> former, now;
    for (const SlideInLook& one : slides) {
        former.push_back(one.former);
        now.push_back(one.now);
    }
    const HRESULT code = SlideRange(now).replaceWith(SlideRange(former));
    return failed(code) ? code : colors.applyTo(now);
}

static bool losesMoreThanSize(_Slide& former, _Slide& now) // of its heading
{
    return showsOnlyItsLayout(former) || losesEffects(former, now) || losesPhoto(former, now) ||
           crossesDrawings(former, now) || coversPicture(former, now) || emptiesFrames(former, now) ||
           shrinksDrawings(former, now) || movesBanner(former, now) || losesLogo(former, now) ||
           losesDrawing(former, now) || distortsDrawings(former, now) || displacesPictures(former, now) ||
           tearsBackdrop(former, now) || fadesPictures(former, now) || losesSamples(former, now) ||
           !SeenContent(former).wordsLostIn(SeenContent(now)).isEmpty();
}

bool losesMoreThanPanels(_Slide& former, _Slide& now)
{
    return losesHeading(former, now) || losesMoreThanSize(former, now);
}

bool losesContent(_Slide& former, _Slide& now)
{
    return losesMoreThanPanels(former, now) || (losesPlace(former, now) && !onlyTheNewCanBeDark(former, now));
}

// Beside its words, where the old look had drawn something.
static bool missesRoomAlone(const SlideBeforeAndNow& slide)
{
    auto& [former, now] = slide;
    return !losesMoreThanPanels(*former, *now) && !losesPanel(*former, *now) && !crossesSketches(*former, *now) &&
           !shrinksWords(*former, *now) && !becomesBare(*former, *now);
}

FormerSlides::FormerSlides(_Presentation& presentation)
    : m_copies(_Presentation::createLike(presentation))
{
}

FormerSlides::~FormerSlides() = default;

void FormerSlides::add(_Slide& slide)
{
    SlideRange copies;
    if (m_copies && !m_ids.contains(slide.id()) &&
        succeeded(SlideRange({&slide}).copyTo(*m_copies, m_copies->slides().count(), &copies)))
        m_ids.insert(slide.id(), copies.item(1)->id());
}

HRESULT regainCover(_Slide& former, _Slide& now)
{
    HRESULT code = regainCrops(former, now);
    if (!failed(code))
        code = bringFramesAlong(former, now);
    if (failed(code))
        return code;
    const TextSizes sizes = sizesBeforeLooks(former);
    regainSteps(former, now);
    closeUpToTitle(now);
    ::regainSizes(sizes, now);
    regainTitleLine(former, now);
    regainGaps(former, now);
    ::regainSizes(sizes, now); // lines that have left the foot of the page may have found room
    if (sinkArtBelowWords(sizes, former, now))
        regainGaps(former, now);
    keepLogoByTitle(former, now);
    regainIcons(former, now);
    keepAirBesideTitle(former, now);
    code = bringSignBoards(former, now);
    return failed(code) ? code : moveCrossedSketches(former, now);
}

HRESULT FormerSlides::regainSizes(_Slide& slide) const
{
    _Slide* former = m_copies ? m_copies->findSlideById(m_ids.value(slide.id(), -1)) : nullptr;
    return former ? regainCover(*former, slide) : S_OK;
}

void FormerSlides::compare(_Slide& slide)
{
    _Slide* former = m_copies ? m_copies->findSlideById(m_ids.value(slide.id(), -1)) : nullptr;
    if (!former)
        return;
    m_compared.append(slide.id());
    if (losesContent(*former, slide))
        m_losers.append(slide.id());
    else if (becomesBare(*former, slide))
        m_bare.append(slide.id());
    if (isRicherInTheDark(*former, slide))
        m_richer.append(slide.id());
}

// A look that is plainer or whiter than most of the slides was chosen as such.
void FormerSlides::compareLooks(const std::vector<_Slide*>& slides)
{
    QVector<int> plainer;
    int whiter = 0;
    for (_Slide* slide : slides) {
        _Slide* former = m_copies ? m_copies->findSlideById(m_ids.value(slide->id(), -1)) : nullptr;
        if (!former || m_losers.contains(slide->id()))
            continue;
        if (shrinksWords(*former, *slide))
            m_losers.append(slide->id());
        else if (m_bare.contains(slide->id()) || losesOrnaments(*former, *slide))
            plainer.append(slide->id());
        else
            whiter += becomesWhiter(*former, *slide);
    }
    m_bare.clear();
    if (2 * (plainer.size() + whiter) <= int(slides.size()))
        m_losers += plainer;
    if (2 * m_losers.size() > int(slides.size())) // one deck has one design
        for (const _Slide* slide : slides)
            if (m_ids.contains(slide->id()) && !m_losers.contains(slide->id()))
                m_losers.append(slide->id());
}

HRESULT FormerSlides::bringBackLosers(_Presentation& presentation, _Master& look) const
{
    std::vector<_Slide*> slides, former;
    const auto choose = [&](const QVector<int>& ids) {
        slides.clear();
        former.clear();
        for (const int id : ids)
            if (_Slide* slide = presentation.findSlideById(id)) {
                slides.push_back(slide);
                former.push_back(m_copies->findSlideById(m_ids.value(id)));
            }
    };
    const LookColors colors(look);
    const QVector<int> allLosers = m_losers + m_bare;
    const bool isRicher = 2 * m_richer.size() > m_compared.size();
    const bool areMost = isRicher || (allLosers.size() < m_compared.size() && 2 * allLosers.size() > m_compared.size());
    choose(areMost ? m_compared : allLosers); // one deck has one design
    if (areMost && !isRicher && !slides.empty() && !staysAsDark(*m_copies, former, slides, colors, false))
        choose(allLosers);
    const bool areAll = allLosers.size() == m_compared.size();
    if ((isRicher || areAll) && !slides.empty() && !staysAsDark(*m_copies, former, slides, colors, isRicher)) {
        QVector<int> losers = allLosers;
        for (size_t i = 0; i < slides.size();
             ++i) { // a panel isn't worth a light page, nor a heading a deck of two kinds
            const bool losesMore =
                areAll ? losesMoreThanSize(*former[i], *slides[i])
                       : !losesPlace(*former[i], *slides[i]) || losesMoreThanPanels(*former[i], *slides[i]);
            if (!losesMore && !becomesBare(*former[i], *slides[i]))
                losers.removeAll(slides[i]->id());
        }
        choose(losers);
    }
    if (2 * slides.size() < size_t(m_compared.size())) {
        const QVector<int> ofOldLook = losersOfOldLook(*m_copies, former, slides, colors);
        QVector<int> losers;
        for (const _Slide* slide : slides)
            if (!ofOldLook.contains(slide->id()))
                losers.append(slide->id());
        choose(losers);
    }
    std::vector<SlideBeforeAndNow> kept;
    for (const int id : m_compared)
        if (_Slide* slide = presentation.findSlideById(id))
            kept.push_back({m_copies->findSlideById(m_ids.value(id)), slide});
    if (!slides.empty() && slides.size() < kept.size()) {
        QVector<int> losers;
        for (const _Slide* slide : SlidesOfKinds(kept).together(slides, missesRoomAlone))
            losers.append(slide->id());
        choose(losers);
    }
    std::erase_if(kept, [&](const auto& one) { return std::ranges::find(slides, one.now) != slides.end(); });
    alignTitlesAgain(kept);
    for (const SlideBeforeAndNow& slide : kept) {
        HRESULT code = bringSidePanel(*slide.former, *slide.now);
        if (succeeded(code))
            code = colorBareStrip(*slide.now);
        if (failed(code))
            return code;
        takeRoomOfArt(*slide.former, *slide.now);
    }
    if (slides.empty())
        return S_FALSE;
    const std::vector<_Master*> known = presentation.designs().masters();
    HRESULT code = SlideRange(slides).replaceWith(SlideRange(former));
    for (const _Master* master : std::vector(presentation.designs().masters()))
        if (succeeded(code) && std::ranges::find(known, master) == known.end())
            code = master->design()->setPreserved(false); // it goes again with its last slide
    return failed(code) ? code : colors.applyTo(slides);
}
