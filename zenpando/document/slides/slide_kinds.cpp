/*
 * Answers what kind of slide, presentation or model is at hand, and whether a slide can be laid
 * out anew as the type recognised for it. Simple questions are answered from tags, and those about
 * units by a KBeautifySlide, whose units have to be built first. slideTypeToLayOut() joins the
 * small checks above it, which measure words, boxes, photos and objects against the page; if one
 * speaks against the recognised type, the slide is treated as plain text. Most of these checks
 * share wordsOn() as their view of the slide's words.
 */
#include "zenpando/document/slides/slide_kinds.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/embedded_objects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/blank_templates.h"
#include "zenpando/document/slides/masked_pictures.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/scenemodel.h"

#include "host/animation/timeline.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/drawing/abstractshape.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QRegularExpression>
#include <QStringList>

#include <algorithm>
#include <optional>

namespace BEAUTIFYDOCUMENT
{

namespace
{

const QString contents = QStringLiteral("contents");

} // namespace

QString slideTypeOf(_Slide* slide)
{
    return slide ? KBeautifySlide(slide).slideType() : QString();
}

QString currentSlideType()
{
    return slideTypeOf(getCurrentSlide());
}

// Looks at the tag alone, so a slide without one is neither a title slide nor a text slide.
bool isTitleSlide(_Slide* slide)
{
    return slide && slide->tags().value(TagKey::slideType) == QLatin1String("title");
}

bool isTextSlide(_Slide* slide)
{
    return slide && slide->tags().value(TagKey::slideType) == QLatin1String("text");
}

// Compares addresses, as the presentation lists the slides themselves. The only slide of a deck is
// both first and last.
bool isFirstOrLast(const _Slide& slide)
{
    const std::vector<_Slide*>& all = slide.presentation().slides().all(); // index() would look through them
    return !all.empty() && (all.front() == &slide || all.back() == &slide);
}

// The first and the last slide are in whatever their layout, and the limit doesn't hold for them.
// So at most 13 come back: 12 up to the limit and then the last. In a long deck the given slide
// itself may be missing.
std::vector<_Slide*> slidesWithArtLike(const _Slide& slide)
{
    constexpr size_t mostSlides = 12;
    std::vector<_Slide*> alike;
    for (_Slide* other : slide.presentation().slides().all())
        if (isFirstOrLast(*other) || (alike.size() < mostSlides && other->layout() == slide.layout()))
            alike.push_back(other);
    return alike;
}

bool hasHeadingLayout(const _Slide& slide)
{
    return slide.layoutCode() == LayoutTitle || slide.layoutCode() == LayoutSectionHeader;
}

bool slideHasGraphicUnit(_Slide* slide)
{
    KBeautifySlide units(slide);
    // The units have to be built before they can be asked about.
    units.buildUnits();
    return units.hasGraphicUnit();
}

// Empty pictures, lines and unknown OLE objects don't count, as one shape has to be neither
// textless nor unknown.
bool slideHasContent(_Slide* slide)
{
    if (!slide)
        return false;
    const ShapeRange shapes = slide->shapes().range();
    return std::any_of(shapes.begin(), shapes.end(),
                       [](Shape* shape) { return !isTextlessShape(shape) && !isUnknownOleObject(shape); });
}

static bool showsLargeObject(_Slide& slide)
{
    // On a page of 960 × 540 points the limit is 129,600 square points: an object of 480 × 300 is
    // above it, one of 400 × 300 isn't.
    constexpr double largeShare = 0.25;
    const QSizeF page = slide.size();
    return std::ranges::any_of(slide.shapes().range(), [page](const Shape* shape) {
        return (shape->drawing().isEmbeddedObject() || shape->type() == ShapeType::LinkedObject) &&
               shape->width() * shape->height() > largeShare * page.width() * page.height();
    });
}

static bool showsIconOfFile(_Slide& slide)
{
    return std::ranges::any_of(slide.shapes().range(), [](const Shape* shape) {
        return shapenode::embeddedObject(shape->node()).attribute("showAsIcon").as_bool();
    });
}

// Placeholders, shapes with words and groups may move without counting. An effect may have no
// target, so that is checked first.
static bool hasMovingDrawing(_Slide& slide)
{
    return std::ranges::any_of(slide.timeline().mainSequence().effects(), [](const AnimationEffect* effect) {
        const Shape* target = effect->target();
        return target && !target->isPlaceholder() && !target->drawing().hasText() && !target->drawing().isGroup();
    });
}

// Boxes with nothing but blanks are dropped, and so are headers and footers, which would otherwise
// spoil the counts of boxes that callers rely on. The order of the collected shapes is kept.
static DrawingShapes wordsOn(_Slide& slide)
{
    DrawingShapes words = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::erase_if(words, [](const drawing::AbstractShape* leaf) {
        return !leaf->hasText() || getShapeTextRange(&leaf->api()).text().trimmed().isEmpty() ||
               placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind()));
    });
    return words;
}

// If both follow the master, their own fills don't matter and aren't read. If just one does, they
// differ. Only two grounds of their own are compared by fill.
static bool haveSameGround(_Slide& one, _Slide& other)
{
    const bool follows = one.followMasterBackground() == TriTrue;
    return follows == (other.followMasterBackground() == TriTrue) &&
           (follows || one.background().item(1)->fill() == other.background().item(1)->fill());
}

// Few words on a page like all others, such as a command or a question, open no chapter.
static bool isLikeContentPages(_Slide& slide)
{
    // Across and down are added up. On a page 960 wide the limit is 19.2, so a box moved by 10 and
    // 8 still stands alike, while one moved by 10 and 10 doesn't.
    constexpr double near = 0.02; // of the page's width
    constexpr int manyLetters = 150;
    const DrawingShapes words = wordsOn(slide);
    // The check for no words also guards the access to the first box below.
    if (hasHeadingLayout(slide) || words.empty())
        return false;
    // The first box found serves as the heading, whether or not it is a title.
    const Shape& heading = words.front()->api();
    if (words.size() == 1 && heading.isPlaceholder() && !heading.isTitle())
        return true; // it stands where the others have their text
    const auto standsAlike = [&](const drawing::AbstractShape* other) {
        const QPointF way = other->api().frame().topLeft() - heading.frame().topLeft();
        return way.manhattanLength() < near * slide.size().width();
    };
    // The other page has to be a real content page: same layout and ground, at least two boxes of
    // words and more than 150 letters in them. Otherwise two chapter pages of one layout would
    // vouch for each other.
    return std::ranges::any_of(slide.presentation().slides().all(), [&](_Slide* other) {
        if (other == &slide || other->layout() != slide.layout() || !haveSameGround(*other, slide))
            return false;
        const DrawingShapes there = wordsOn(*other);
        int letters = 0;
        for (const drawing::AbstractShape* leaf : there)
            letters += int(getShapeTextRange(&leaf->api()).text().size());
        return there.size() > 1 && letters > manyLetters && std::ranges::any_of(there, standsAlike);
    });
}

// A chapter has a name. Whole sentences, such as a quotation, need more room than designs have for that.
static bool isHeadedBySentences(_Slide& slide)
{
    constexpr int shortest = 60; // letters
    // The end of a sentence may be followed by one closing quotation mark.
    static const QRegularExpression end(QStringLiteral("[.!?\u3002][\"'\u201d\u2019\u00bb\u201c]?$"));
    // Needs all three at once: a title, 60 letters or more, and a sentence's end. A long title
    // without a full stop may still name a chapter.
    return std::ranges::any_of(wordsOn(slide), [](const drawing::AbstractShape* leaf) {
        const QString words = getShapeTextRange(&leaf->api()).text().trimmed();
        return leaf->api().isTitle() && words.size() >= shortest && words.contains(end);
    });
}

// "50" above "words by the second birthday" is not the number of a chapter, and is to be read before its words.
static bool showsFigure(_Slide& slide)
{
    constexpr int mostChapters = 20;
    // Allows one sign before the number and one unit behind it, either a symbol or up to three
    // letters. Group 1 is the leading number, group 3 the unit.
    static const QRegularExpression figure(
        QStringLiteral("^\\D?(\\d+)([.,\\s]\\d+)*\\s?([%\u2030\u20ac$\u00a3\u00b0]|\\p{L}{1,3})?$"));
    const DrawingShapes words = wordsOn(slide);
    // "50" is above the 20 chapters a deck may have, and "3%" has a unit, so both are figures. A
    // bare "3" may number a chapter. With more or fewer than two boxes the question doesn't arise.
    return words.size() == 2 && std::ranges::any_of(words, [](const drawing::AbstractShape* leaf) {
               const QRegularExpressionMatch number = figure.match(getShapeTextRange(&leaf->api()).text().trimmed());
               return number.hasMatch() && (number.captured(1).toInt() > mostChapters || !number.captured(3).isEmpty());
           });
}

// Its title stands above the text, which is higher than the room that designs have below the title of an end.
static bool endsInText(_Slide& slide)
{
    // On a page 540 high the title's centre has to lie above 135, and the other words have to be
    // higher than 189 in all.
    constexpr double headZone = 0.25, room = 0.35; // of the page's height
    double height = 0;
    bool hasHeadline = false;
    // Measures the words and not their boxes, so a tall box with one line doesn't count as much
    // text. Heights are added up even for boxes that stand side by side.
    for (const drawing::AbstractShape* leaf : wordsOn(slide)) {
        const QRectF words = shapeWordBounds(leaf->api());
        if (leaf->api().isTitle())
            hasHeadline = words.center().y() < headZone * slide.size().height();
        else
            height += words.height();
    }
    return hasHeadline && height > room * slide.size().height();
}

// What a viewer sees of a shape's words, for comparing their places and sizes.
struct SeenWords {
    QRectF place;          // with the box in which they stand
    double letterSize = 0; // of the largest, in points
};

static SeenWords seenWordsOf(const Shape& shape)
{
    // A filled box is seen as a whole, so its frame counts. Without a fill only the words
    // themselves are seen.
    SeenWords words{shape.fill() ? shape.frame() : shapeWordBounds(shape)};
    for (const TextRun& run : textRunsOf(shape))
        words.letterSize = std::max(words.letterSize, run.size);
    return words;
}

// A sticker in a corner: in line with no other words, and no headline.
static bool isOutOfLine(const SeenWords& box, const std::vector<SeenWords>& all, double pageWidth)
{
    // The box has to be an element of the list and not a copy, because it is told from the others
    // by its address. As a copy it would be in line with itself.
    constexpr double near = 0.03; // of the page's width
    const auto areNear = [&](double one, double other) { return std::abs(one - other) < near * pageWidth; };
    // In line means overlapping, or sharing a left edge, a centre or a right edge. On a page 960
    // wide, edges less than 28.8 apart count as shared.
    const auto isInLine = [&](const SeenWords& other) {
        const QRectF &text = other.place, &frame = box.place;
        return &other != &box &&
               (text.intersects(frame) || areNear(text.left(), frame.left()) ||
                areNear(text.center().x(), frame.center().x()) || areNear(text.right(), frame.right()));
    };
    // A box whose letters are larger than all others is taken for a headline and not for a
    // sticker. A box that stands alone isn't out of line either, as there is nothing to compare it
    // with.
    return std::ranges::none_of(all, isInLine) && std::ranges::any_of(all, [&](const SeenWords& other) {
               return &other != &box && other.letterSize >= box.letterSize;
           });
}

// A box, a badge or a speech bubble with words of its own.
static bool isBoxOfWords(const drawing::AbstractShape* leaf, const QSizeF& page)
{
    // On 960 × 540 points this is 10,368 square points: a badge of 120 × 80 is too small, one of
    // 120 × 90 counts.
    constexpr double smallest = 0.02; // of the page
    const QRectF frame = leaf->api().frame();
    if (!leaf->api().fill() || leaf->isPlaceholder() ||
        frame.width() * frame.height() <= smallest * page.width() * page.height())
        return false;
    // A plain rectangle, or a shape whose form isn't known, needs at least two paragraphs to count
    // as a box of words. Other forms, such as a bubble, count with one.
    const std::optional<drawing::Geometry2D> form = leaf->geometry();
    const bool isPlain = !form || form->presetName() == "rect" || form->presetName() == "roundRect";
    return !isPlain || getShapeTextRange(&leaf->api()).paragraphCount() > 1;
}

// In the places of a design its words would run on among the others.
static bool hasBoxBesideText(_Slide& slide)
{
    std::vector<SeenWords> all;
    // Positions and not pointers, since the list grows in the loop and may move its elements.
    std::vector<size_t> boxes, texts; // among these
    for (const drawing::AbstractShape* leaf : wordsOn(slide)) {
        // The position is noted before the words are added, so it names the entry that follows
        // below. Titles without a fill and small boxes go into neither list but still into the
        // whole one, where isOutOfLine() looks for neighbours.
        if (!leaf->api().fill() && !leaf->api().isTitle())
            texts.push_back(all.size());
        else if (isBoxOfWords(leaf, slide.size()))
            boxes.push_back(all.size());
        all.push_back(seenWordsOf(leaf->api()));
    }
    return std::ranges::any_of(boxes, [&](size_t number) {
        const QRectF& box = all[number].place;
        return isOutOfLine(all[number], all, slide.size().width()) || std::ranges::any_of(texts, [&](size_t other) {
                   // Beside means sharing some height but no width. A box from 500 to 700 across
                   // has a text that ends at 480 beside it, but not one that ends at 520.
                   const QRectF& text = all[other].place;
                   return text.top() < box.bottom() && text.bottom() > box.top() &&
                          (text.right() <= box.left() || text.left() >= box.right());
               });
    });
}

// In the place of a title a caption would take the room from its photo.
static bool isPhotoWithCaption(_Slide& slide)
{
    // On 960 × 540 points the letters have to be smaller than 24.3 points and the photo larger
    // than 155,520 square points, such as 600 × 300.
    constexpr double largePhoto = 0.3, largestLetters = 0.045; // of the page, of its height
    const DrawingShapes words = wordsOn(slide);
    if (words.size() != 1 || words.front()->api().isTitle())
        return false;
    const SeenWords caption = seenWordsOf(words.front()->api());
    const QSizeF page = slide.size();
    return caption.letterSize < largestLetters * page.height() &&
           std::ranges::any_of(slide.shapes().range(), [&](const Shape* shape) {
               // The photo has to end above the middle of the caption, so a slight overlap is
               // allowed, but words set on the photo aren't a caption.
               return shape->type() == ShapeType::Picture && shape->frame().bottom() <= caption.place.center().y() &&
                      shape->width() * shape->height() > largePhoto * page.width() * page.height();
           });
}

// A layout with a place for it beside the text is made for content. The page of a chapter has no room for it.
static bool hasPictureInPlace(_Slide& slide)
{
    // The shape has to be both the layout's place for a picture and a picture by now. An empty
    // place doesn't count.
    return std::ranges::any_of(slide.shapes().range(), [](const Shape* shape) {
        return PlaceholderKind(shape->placeholderKind()) == PlaceholderKind::Picture && shape->drawing().isPicture();
    });
}

QString slideTypeToLayOut(_Slide& slide, const QString& recognized)
{
    // A large object speaks against every type. The checks for chapters and ends are asked only
    // for their own type, and those for boxes and captions for all but "contents". The result is
    // either the recognised type or "text", never a third one.
    const bool staysAsItIs =
        showsLargeObject(slide) ||
        (recognized == QLatin1String("sectionTitle") &&
         (hasMovingDrawing(slide) || showsIconOfFile(slide) || hasPictureInPlace(slide) || isLikeContentPages(slide) ||
          isHeadedBySentences(slide) || showsFigure(slide))) ||
        (recognized == QLatin1String("endPage") && endsInText(slide)) ||
        (recognized != QLatin1String("contents") && (hasBoxBesideText(slide) || isPhotoWithCaption(slide)));
    return staysAsItIs ? QStringLiteral("text") : recognized;
}

bool isOfOurDesign(const _Slide& slide)
{
    // The index is read from the master, not from the slide, and blank templates have one without
    // being a design.
    const QString index = slide.master() ? slide.master()->tags().value(TagKey::templateIndex) : QString();
    return !index.isEmpty() && !isBlankTemplate(index);
}

_Slide* findSlideOfType(_Presentation* presentation, const QString& type, int itemCount)
{
    if (!presentation)
        return nullptr;
    // The count matters only for "contents", and 0 stands for any number. Asked for "text" with 5
    // items, the search takes the first text slide whatever its count.
    const bool countsItems = itemCount != 0 && type == contents;
    const std::vector<_Slide*>& slides = presentation->slides().all();
    const auto found = std::find_if(slides.begin(), slides.end(), [&](_Slide* slide) {
        const Tags& tags = slide->tags();
        return tags.value(TagKey::slideType) == type &&
               (!countsItems || tags.value(TagKey::slideItemCount).toInt() == itemCount);
    });
    return found == slides.end() ? nullptr : *found;
}

// 0 can mean that there is no such slide, that it has no count, or that its tag isn't a number.
int slideItemCount(_Presentation* presentation, int number)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    return slide ? slide->tags().value(TagKey::slideItemCount).toInt() : 0;
}

QString currentSlideItemCount()
{
    _Slide* slide = getCurrentSlide();
    return slide ? slide->tags().value(TagKey::slideItemCount) : QString();
}

ItemArrangement itemArrangement(_Slide* slide)
{
    KBeautifySlide units(slide);
    units.buildUnits();
    std::vector<QPointF> corners;
    // Items count from one, so the last one is itemCount() itself.
    for (int item = 1; item <= units.itemCount(); ++item) {
        QRectF bounds;
        for (Shape* shape : units.diagramItemShapes(item))
            bounds |= getShapeOutRect(shape);
        // Items without shapes or extent are skipped; their empty bounds would otherwise put a
        // corner at (0, 0).
        if (!bounds.isEmpty())
            corners.push_back(bounds.topLeft());
    }
    // What the items go down and aside from the first to the last.
    const QPointF way = corners.empty() ? QPointF() : corners.back() - corners.front();
    // From (100, 100) to (120, 400) the way is 20 aside and 300 down, so the items stand one below
    // the other. Equal ways, a single item or none give side by side.
    return way.y() > way.x() ? OneBelowTheOther : SideBySide;
}

HRESULT removeSlideFamilyTags(_Slide* slide)
{
    return slide ? clearTags(KBeautifySlide(slide).tags(), TagsToClear::Family) : E_FAIL;
}

bool isDefaultBlankSlide(_Slide* slide)
{
    if (!slide)
        return false;
    // All three tags have to agree, so a slide of the same template with another subtype isn't the
    // default one.
    const Tags& tags = slide->tags();
    return tags.value(TagKey::slideSubtype) == QLatin1String("defaultBlank") &&
           tags.value(TagKey::beautifyFlag) == TagKey::beautifyFlagValue &&
           tags.value(TagKey::templateIndex) == QLatin1String("20205081");
}

// Exactly two placeholders, both able to hold text and both without any. One more shape, even an
// empty one, and the slide no longer counts.
bool isEmptyTitleSlide(_Slide* slide)
{
    if (!slide || slide->shapes().count() != 2)
        return false;
    const ShapeRange shapes = slide->shapes().range();
    return std::all_of(shapes.begin(), shapes.end(), [](const Shape* shape) {
        return shape->isPlaceholder() && shape->hasTextFrame() == TriTrue && shape->textFrame().hasText() != TriTrue;
    });
}

bool isBlankPresentation(_Presentation* presentation)
{
    if (!presentation || presentation->slides().count() > 1)
        return false;
    // A presentation without slides has no first one and counts as blank, while a missing
    // presentation doesn't.
    _Slide* only = presentation->slides().item(1);
    return !only || (isDefaultBlankSlide(only) && isEmptyTitleSlide(only));
}

ModelTypeKind modelTypeKind(const QString& modelType)
{
    static const QStringList special = {
        QStringLiteral("endPage"),      QStringLiteral("sectionTitle"), QStringLiteral("cover"),
        QStringLiteral("flashPicture"), QStringLiteral("dynamicNum"),   QStringLiteral("dynamicNumDgm"),
        QStringLiteral("smartChart"),   QStringLiteral("diagram"),      QStringLiteral("numdgm"),
        QStringLiteral("creativeNum"),  QStringLiteral("null"),         QStringLiteral("mediaCover")};
    // Depends on the slide shown at the moment, so the same model type can give another kind
    // elsewhere. It has to come before the question for list types, which could otherwise answer
    // first.
    if (modelType == QLatin1String("stripeEnum") && currentSlideType() == contents)
        return SpecialModel;
    // Asked before the special names, so a name known to both is a list.
    if (SceneModel::isListType(modelType))
        return ListModel;
    return special.contains(modelType) ? SpecialModel : OtherModel;
}

bool isVirtualSceneDiagram(Shape* shape, QString* modelType, QString* modelId)
{
    // The model type is read only after it was extracted, so the caller has to pass a place for
    // it. Case doesn't matter here, whereas modelTypeKind() leaves that to the default.
    return extractSlideModel(querySlideInterface(shape), modelType, modelId) &&
           SceneModel::isListType(*modelType, Qt::CaseInsensitive);
}

QString slideBackgroundStyle(const QString& json)
{
    const QJsonArray allowed = QJsonDocument::fromJson(json.toUtf8()).array();
    // The order of this list decides, not that of the JSON: ["frame", "belt"] gives "belt". Text
    // that isn't a JSON array leaves nothing allowed and ends in "general".
    for (const char* style : {"topBottom", "bottomTop", "leftRight", "belt", "navigation", "frame"})
        if (allowed.contains(QLatin1String(style)))
            return QLatin1String(style);
    return QStringLiteral("general");
}

} // namespace BEAUTIFYDOCUMENT
