/*
 * Gives large words in a plain text box on a first or last slide the look of the deck's real
 * titles. The slides are first sorted into those with a title placeholder and those with such a
 * box. The look shared by more than half of the placeholders is the model, and without one nothing
 * happens. Each box then takes the model's colour if it had that of the titles before, and after
 * that their face and weight if its words still fit.
 */
#include "zenpando/beautify/apply/memory/covers/titles_in_boxes.h"

#include "zenpando/beautify/apply/memory/colours/equal_titles.h"
#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/kept_faces.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Pairs a text as it was with the same text as it is now. Both shapes belong to their slides,
// which must outlive this.
struct Title {
    const Shape* former;
    Heading now;
};

Font fontOf(const Shape& text)
{
    return text.textFrame().textRange().font();
}

QRgb colorOf(const Shape& text)
{
    // Made opaque, so that two colours are not told apart by their alpha alone.
    return fontOf(text).color().toRgb(text.page().themeAgent().interpreter()) | 0xFF000000;
}

float sizeOf(const Shape* text)
{
    return text->textFrame().textRange().characters(0, 1).font().size();
}

std::optional<Title> titleInPlace(const SlideInLook& slide)
{
    const Shape* former = titlePlaceholderOf(slide.former->shapes());
    Shape* now = titlePlaceholderOf(slide.now->shapes());
    const std::optional<drawing::Color> color = now ? colorOfAllWords(*now) : std::nullopt;
    // Words in several colours give no title, since there would be no single colour to compare or
    // to replace.
    return former && former->drawing().hasText() && color ? std::optional(Title{former, {slide.now, now, *color}})
                                                          : std::nullopt;
}

// The largest words of the slide, which are no mere figure.
std::optional<Title> titleInBox(const SlideInLook& slide)
{
    constexpr size_t mostLines = 3;
    const std::vector<Shape*> texts = textsOfCover(*slide.now);
    const auto largest = std::ranges::max_element(texts, {}, sizeOf);
    // It must be the one largest text: two of the same size leave open which is the title. A
    // placeholder is not taken for a box, and the end is tested before anything is read.
    if (largest == texts.end() || (*largest)->isPlaceholder() ||
        std::ranges::count(texts, sizeOf(*largest), sizeOf) > 1 ||
        linesWithWords(*(*largest)->drawing().textBody()).size() > mostLines)
        return {};
    const QString words = (*largest)->textFrame().textRange().text();
    // A number or a sign alone, however large, has no letter and is passed over.
    if (std::ranges::none_of(words, [](QChar letter) { return letter.isLetter(); }))
        return {};
    const Shape* former = slide.former->shapes().findById((*largest)->id());
    const std::optional<drawing::Color> color = colorOfAllWords(**largest);
    return former && former->drawing().hasText() && color ? std::optional(Title{former, {slide.now, *largest, *color}})
                                                          : std::nullopt;
}

// As most others are; none where they differ.
const Title* usualOf(const std::vector<Title>& titles)
{
    const auto countLike = [&](const Title& title) {
        return std::ranges::count_if(titles, [&](const Title& other) {
            const Font one = fontOf(*title.now.shape), another = fontOf(*other.now.shape);
            return one.name() == another.name() && one.bold() == another.bold() && title.now.color == other.now.color;
        });
    };
    const auto usual = std::ranges::max_element(titles, {}, countLike);
    // More than one and more than half must agree: 3 of 5 will do, 2 of 4 will not, and a single
    // title is no custom. The result points into the given list, which must neither change nor go
    // away while it is used.
    return usual != titles.end() && countLike(*usual) > 1 && 2 * countLike(*usual) > std::ssize(titles) ? &*usual
                                                                                                        : nullptr;
}

HRESULT takeLetters(const Title& title, const Title& usual)
{
    constexpr double step = 0.97, smallest = 0.85; // of its size
    const TextRange words = title.now.shape->textFrame().textRange();
    const Font look = fontOf(*usual.now.shape);
    const bool isOfTheme = words.font().themeReference(Font::Latin) != Font::OwnFace;
    const bool hasFace = title.now.slide->master()->fontScheme().majorFont().latinFont() == look.name();
    const bool hadWeight = fontOf(*title.former).bold() == fontOf(*usual.former).bold();
    // A face chosen for these words alone is respected. The look's heading face is set only where
    // the other titles really show it, or the box would differ from them all the same.
    if (!isOfTheme || !hasFace)
        return S_FALSE;
    const CoverWords cover(*title.now.slide);
    // Places and lines are noted before the face changes, because the new letters are judged by
    // them.
    const std::vector<PlacedWords> places = cover.places();
    text::TextBody& body = *title.now.shape->drawing().textBody();
    const size_t lines = linesWithWords(body).size();
    HRESULT code = setLatinFace(words, "+mj-lt");
    if (succeeded(code) && hadWeight)
        code = words.font().setBold(look.bold() == TriTrue);
    // Tries the full size first, then shrinks by 3% at a time until the words need no more lines
    // than before and are clear. The limit is tested before shrinking: 0.859 is still above 0.85,
    // so the sixth and last try is at about 0.833. Then the failure makes the caller's step undo
    // face, weight and size together.
    for (double size = 1; succeeded(code); size *= step) {
        body.layoutNow();
        if (linesWithWords(body).size() <= lines && cover.isClear(places))
            return S_OK;
        code = size < smallest ? E_FAIL : identify::layout::scaleShapeFonts(*title.now.shape, step);
    }
    return code;
}

std::optional<QRgb> groundBehind(const Shape& text)
{
    const std::optional<QColor> ground = SlideGrounds(text.page()).behind(shapeWordBounds(text));
    return ground ? std::optional(ground->rgb()) : std::nullopt;
}

// Or was white on a page of its own, and stands on one like theirs now.
bool hadColorOf(const Title& usual, const Title& title)
{
    constexpr int alike = 24;       // of 255
    constexpr double asLight = 1.3; // two whites
    const QRgb before = colorOf(*title.former), ofOthers = colorOf(*usual.former);
    // Two colours without a hue count as one if they hardly contrast, so a white and a slightly
    // darker one match, while black and white do not.
    if (areTitlesAlikeIn(before, ofOthers) ||
        (!isColored(before) && !isColored(ofOthers) && drawing::contrast(before, ofOthers) <= asLight))
        return true;
    const auto areOnOneGround = [](const Shape& one, const Shape& other) {
        const std::optional<QRgb> ground = groundBehind(one), another = groundBehind(other);
        return ground && another && differenceBetween(*ground, *another) <= alike;
    };
    // A white title on a dark cover differed from black ones on white pages because of its ground.
    // If all stand on the same ground now, that reason is gone and it may take their colour. A
    // ground that cannot be told counts as a different one.
    return !isColored(before) && areOnOneGround(*title.now.shape, *usual.now.shape) &&
           !areOnOneGround(*title.former, *usual.former);
}

HRESULT takeColor(const Title& title, const Title& usual)
{
    std::optional<double> contrastThere;
    if (title.now.color == usual.now.color || !hadColorOf(usual, title) ||
        !canTakeColorOf(usual.now, title.now, contrastThere))
        return S_FALSE;
    const OwnColors own(*title.now.shape);
    fontOf(*title.now.shape).setColor(usual.now.color);
    return own.note();
}

// Only the slides that change may be at hand as they are now, and any of them is the first one there.
bool isCoverOrEnd(const SlideInLook& slide)
{
    return isFirstOrLast(*slide.former) && isFirstOrLast(*slide.now);
}

} // namespace

HRESULT dressTitlesInBoxes(const std::vector<SlideInLook>& slides)
{
    std::vector<Title> titles, inBoxes;
    for (const SlideInLook& slide : slides)
        if (const std::optional<Title> title = titleInPlace(slide))
            titles.push_back(*title);
        else if (const std::optional<Title> box = isCoverOrEnd(slide) ? titleInBox(slide) : std::nullopt)
            inBoxes.push_back(*box);
    constexpr double smallest = 0.8; // of other titles
    const Title* usual = inBoxes.empty() ? nullptr : usualOf(titles);
    if (!usual)
        return S_FALSE;
    // Measured on the former slides, before the look changed any size: with usual titles of 40
    // points, a box needs at least 32.
    std::erase_if(inBoxes, [&](const Title& title) { return sizeOf(title.former) < smallest * sizeOf(usual->former); });
    HRESULT done = S_FALSE;
    for (const Title& title : inBoxes) {
        const HRESULT code = takeColor(title, *usual);
        if (failed(code))
            return code;
        // The letters have a step of their own, so a face that does not fit is undone without
        // taking back the colour. Its failure is not passed on, unlike that of the colour.
        const HRESULT dressed =
            title.now.slide->presentation().transactionTool().change([&] { return takeLetters(title, *usual); });
        if (code == S_OK || dressed == S_OK)
            done = S_OK;
    }
    return done;
}
