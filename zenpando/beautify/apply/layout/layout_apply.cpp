// A template's slide is laid on one of the user's: a copy of it takes his content, and its shapes take the place of
// his.
#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/deck/section_numbers.h"
#include "zenpando/beautify/apply/deck/shape_pairing.h"
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/layout/calm_panels.h"
#include "zenpando/beautify/apply/layout/card_air.h"
#include "zenpando/beautify/apply/layout/content_room.h"
#include "zenpando/beautify/apply/layout/content_transfer.h"
#include "zenpando/beautify/apply/layout/feature_steps.h"
#include "zenpando/beautify/apply/layout/item_colors.h"
#include "zenpando/beautify/apply/layout/layout_check.h"
#include "zenpando/beautify/apply/layout/overlying_shapes.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/layout/shown_things.h"
#include "zenpando/beautify/apply/layout/template_copy.h"
#include "zenpando/beautify/apply/layout/text_sizes.h"
#include "zenpando/beautify/apply/layout/title_signs.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/apply/memory/words/reading_directions.h"
#include "zenpando/beautify/apply/slide_insertion.h"
#include "zenpando/beautify/identify/kcorrectprevtext.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include <QScopeGuard>
#include <QSet>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Both ways to lay a slide, applyLayout and applyThemeLayoutToSlide, run under this one step name.
const QString layoutStep = QStringLiteral("beautifySlideLayout");

// Tells applyInStep which helper slides to fill before the layout. None also turns off what
// SlideMemory is asked to look after.
enum class Preparation { None, Diagrams, TitleContents };

// The template's texts are made for its own ground. A picture that the user chose as his stays, unless the caller
// knows better.
TakenDesign designToTake(_Slide& slide, const LayoutChoice& choice, bool isRebuilt)
{
    if (!choice.takesDesign)
        return TakenDesign::Nothing;
    const bool hasOwnPicture = !slide.followMasterBackground() && slide.background().item(1)->fill().hasBlip();
    // With features the caller's flag alone decides. Without them a rebuilt copy never gives its
    // ground, and a picture of the user's own holds unless followsMasterBackground is set.
    const bool takesGround = choice.features ? choice.followsMasterBackground
                                             : !isRebuilt && (!hasOwnPicture || choice.followsMasterBackground);
    return takesGround ? TakenDesign::Background : TakenDesign::Layout;
}

HRESULT fitTexts(_Slide& slide, const FeatureResult& features, const QString& category)
{
    // Content that only moved as a whole keeps the user's sizes.
    const auto hasTemplate = [](const FeatureResult::TitleContentInfo& group) { return !group.path.isEmpty(); };
    // The test for an empty list is needed, because none_of is true for one and would skip the
    // fitting for answers without any groups.
    if (!features.titleContents.isEmpty() && std::ranges::none_of(features.titleContents, hasTemplate))
        return S_OK;
    // Sizes are made alike first. Only diagrams are then fitted once more, and a failure of the
    // first pass is returned as it is.
    const HRESULT code = unifyUnitFontSizes(collectSlideShapes(slide.shapes(), Collect::Leaves), SmallestInLayout);
    return failed(code) || category != QLatin1String("diagram") ? code : fitDiagramTextAutoSize(slide);
}

// Works in three stages: it measures the user's slide, replaces its content by way of a temporary
// copy of the template, then corrects the result against the measures. Each step runs only while
// code is a success, so the first failure is what the caller gets.
HRESULT beautifySlideLayout(ApplyState& state, _Slide& templateSlide, const UnitPairs& pairs,
                            const LayoutChoice& choice)
{
    _Slide& slide = state.userSlide;
    const FeatureResult* features = choice.features;
    const bool hasOverlying = features && !features->overlyingUids.isEmpty();
    const KBeautifySlide model(&templateSlide);
    const QString category = choice.category.isEmpty() ? model.templateCategory() : choice.category;
    const bool keepsLook = choice.takesDesign && !isCustomOrBaseTag(category);
    // A rebuilt copy is used for a template that keeps its look, except when features ask to
    // follow the master's background. The same flag later keeps designToTake from taking the
    // ground.
    const bool isRebuilt = keepsLook && !(features && choice.followsMasterBackground);
    state.look = keepsLook ? ShapeRange::KeepLook : ShapeRange::TargetLook;
    state.keepsDrawings = !choice.takesDesign;

    // From here to the room all is read from the user's slide and must stay above the transfer,
    // which replaces the shapes that these values describe.
    const float formerSize = usualTextSize(slide);
    const int formerShortLines = shortLineCount(slide);
    const ItemColors colors(slide);
    const TitleSigns signs(slide);
    const bool isText = model.slideType() == QLatin1String("text"); // where a number says something else
    // Stays 0 on text slides, so that a number typed there isn't handed on as that of a section.
    const int sectionNumber = isText ? 0 : typedSectionNumber(slide);
    // An empty room means that the caller didn't ask for it or that there is none. The later steps
    // test the rectangle, not the choice.
    const QRectF room = choice.keepsRoom ? contentRoom(slide) : QRectF();
    QRectF roomForTexts = room;
    // In a room from 100 to 500, content that starts at 140 moves the top to 140, content that
    // starts at 60 leaves it at 100, and a start at 520 changes nothing.
    if (const double top = topOfContent(slide); top < room.bottom())
        roomForTexts.setTop(std::max(room.top(), top));
    // The art of the deck's covers leaves no room for anything but their title.
    if (choice.keepsRoom && room.isEmpty() && slide.layout() && slide.layout()->code() == LayoutTitle)
        return E_FAIL;

    // The tags must be on the shapes before the transfer, since restoreOverlyingPairs is called
    // after it.
    HRESULT code = hasOverlying ? tagOverlyingPairs(slide) : S_OK;
    if (succeeded(code))
        code = clearAdjustLayoutIds(slide);
    // This changes the template's slide itself, so it has to come before the copy is taken from
    // it.
    if (succeeded(code) && choice.keepsRoom && ReadingDirections(slide).areFromTheRight())
        code = mirrorPlaces(templateSlide);
    if (failed(code))
        return code;

    _Slide* copy = isRebuilt ? insertRebuiltCopy(slide, templateSlide, ShapeRange::KeepLook)
                             : insertTemplateCopy(slide, templateSlide, choice.takesDesign);
    if (!copy)
        return state.fail(isRebuilt ? SlideNotAdded : TemplateNotInserted);
    PlacesInRoom places;
    // The places are fitted while the copy still holds only the template's shapes. The record of
    // where they came from and went is needed again by fitToConstraint; without a room it stays
    // empty.
    if (!room.isEmpty())
        code = fitPlacesIntoRoom(*copy, room, &places, standsBesideTitle(slide, room));
    if (succeeded(code))
        code = applyTemplateSlideContent(state, *copy, pairs, designToTake(slide, choice, isRebuilt));
    // The content is on the user's slide by now, and all that follows works there. The copy must
    // not remain as an extra slide.
    if (succeeded(code))
        code = copy->remove();
    if (succeeded(code))
        code = tagSourceFormatApply(slide, choice.takesDesign);
    if (succeeded(code))
        code = fitToConstraint(slide, templateSlide, places.from, places.to);
    // Tables can be judged only after they have been filled. One that doesn't stand in the room
    // fails the whole layout; otherwise the room is noted on the slide.
    if (succeeded(code) && !room.isEmpty())
        code = tablesStandInRoom(slide, room) ? noteContentRoom(slide, room) : E_FAIL;
    if (succeeded(code) && hasOverlying)
        code = restoreOverlyingPairs(slide);
    if (succeeded(code) && !features)
        code = numberSampleAs(slide, sectionNumber);
    if (succeeded(code))
        signs.keepClear(slide);
    if (succeeded(code) && model.slideType() == QLatin1String("text"))
        code = KCorrectPrevText().correctSlide(slide, {.requireUnchangedPreset = true});
    // The steps from here to calmPanelsOverArt are for layouts without features and measure
    // against the user's former text size. Layouts with features get fitTexts at the end instead.
    if (succeeded(code) && !features)
        code = setItemTextsAlike(slide, formerSize);
    // The two ways exclude each other: plain texts grow in a template's design, headed ones in the
    // deck's own look.
    if (succeeded(code) && !features)
        code = choice.takesDesign ? growPlainTexts(slide, formerSize) : growHeadedTexts(slide, formerSize);
    if (succeeded(code) && !features && choice.takesDesign)
        code = raiseHeadings(slide, formerSize);
    if (succeeded(code) && !features && !choice.takesDesign && !room.isEmpty())
        code = giveTextsRoom(slide, roomForTexts, formerSize);
    if (succeeded(code) && !features)
        code = loosenLoneText(slide, formerSize, formerShortLines);
    if (succeeded(code) && !features && !room.isEmpty())
        code = giveCardsAir(slide, room, formerSize);
    if (succeeded(code) && !features && !choice.takesDesign)
        code = suitPanelsToPage(slide);
    // Comes after the panels have been suited to the page and before they are calmed, so that
    // calmPanelsOverArt works on the colours given here.
    if (succeeded(code) && !features && !choice.takesDesign)
        code = colors.keep(slide);
    if (succeeded(code) && !features && !choice.takesDesign)
        code = calmPanelsOverArt(slide);
    return failed(code) || !features ? code : fitTexts(slide, *features, category);
}

// Paragraphs are parted by carriage returns, and empty ones are dropped, so that blank lines never
// count as new text.
QStringList paragraphsOf(const text::TextBody& body)
{
    return body.text().split(QChar::CarriageReturn, Qt::SkipEmptyParts);
}

// Collects from the whole slide, not shape by shape, so that a paragraph which merely moved to
// another shape is still known.
QSet<QString> paragraphsOn(_Slide& slide)
{
    QSet<QString> all;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        for (const QString& paragraph : leaf->hasText() ? paragraphsOf(*leaf->textBody()) : QStringList())
            all.insert(paragraph);
    return all;
}

// What stood there as a paragraph before is known to the slide's memory.
ShapeRange textsWithNewParagraphs(_Slide& slide, const QSet<QString>& known)
{
    // One unknown paragraph is enough to choose a shape. If "Water" and "Reap" were paragraphs
    // before, a shape with both is left out, but one with the single paragraph "Water, Reap" is
    // taken.
    std::vector<Shape*> shapes;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && std::ranges::any_of(paragraphsOf(*leaf->textBody()), [&](const QString& paragraph) {
                return !known.contains(paragraph);
            }))
            shapes.push_back(&leaf->api());
    return ShapeRange(shapes);
}

// Takes its records of the slide first, changes it, then holds the outcome against them. Any of
// these checks may turn a layout that was carried out into E_FAIL.
HRESULT applyInStep(ApplyState& state, _Presentation& source, const UnitPairs& pairs, const LayoutChoice& choice,
                    Preparation preparation)
{
    _Slide& slide = state.userSlide;
    // Whole documents are looked at by who changes them, after all else. A change of look remembers effects, too.
    const int touches = preparation == Preparation::None ? 0
                        : choice.features                ? SlideMemory::Shapes
                                                         : SlideMemory::Shapes | SlideMemory::Colors;
    SlideMemory before(slide, touches);
    const QSet<QString> paragraphs = paragraphsOn(slide);
    const bool isInOwnLook = !choice.features && !choice.takesDesign;
    // The check is made for each layout in the deck's own look, judged or not, and for designs
    // only when they are judged. Its flag tells the two cases apart.
    const std::optional<LayoutCheck> check =
        isInOwnLook || choice.isJudged ? std::optional<LayoutCheck>(std::in_place, slide, !isInOwnLook) : std::nullopt;
    // This and the record below exclude each other: a judged design must still show all things,
    // while a judged layout in the own look is compared by its arrangement.
    const std::optional<ShownThings> shown =
        choice.isJudged && !isInOwnLook ? std::optional<ShownThings>(slide) : std::nullopt;
    const std::optional<Arrangement> former =
        isInOwnLook && choice.isJudged ? std::optional<Arrangement>(slide) : std::nullopt;
    // Contrasts are read only when there is an arrangement to compare, as they are used under the
    // same condition below.
    const TextContrasts contrasts = former ? TextContrasts(slide) : TextContrasts();
    // Sizes are brought together before any slide is prepared or copied, so that the places taken
    // from the source already suit the deck.
    HRESULT code = choice.features || choice.takesDesign
                       ? adaptSlideSize(&source, &slide.presentation(), false)
                       : matchPresentationSlideSize(&source, &slide.presentation(), false);
    if (succeeded(code) && preparation == Preparation::Diagrams)
        code = prepareDiagramSlides(state, choice.takesDesign);
    if (succeeded(code) && preparation == Preparation::TitleContents)
        code = prepareTitleContentSlides(state, choice.takesDesign, pairs);
    // Only the first slide of the source is used. applyLayout has made sure that there is one.
    if (succeeded(code))
        code = beautifySlideLayout(state, *source.slides().item(1), pairs, choice);
    if (succeeded(code) && choice.features && choice.features->itemCount > 0)
        code = applyPresetTextCount(slide, choice.features->itemCount, true);
    if (succeeded(code))
        code = releaseFeatureResultSlides(state);
    // The memory settles after the last change to the content and before texts are made readable,
    // so that the latter sees the colours as they finally stand.
    if (succeeded(code))
        code = before.settle();
    if (succeeded(code) && !choice.features)
        code = keepNewTextsReadable(slide, textsWithNewParagraphs(slide, paragraphs)); // such as former lines
    if (succeeded(code) && check && !check->keepsContent())                            // there is no offer then
        code = E_FAIL;
    if (succeeded(code) && shown && !ShownThings(slide).holdAllOf(*shown))
        code = E_FAIL;
    // Any one of four findings rejects the layout: a loss in the arrangement, faded text, a panel
    // across a band, or scraps between panels.
    if (succeeded(code) && former &&
        (!Arrangement(slide).lossAgainst(*former).isEmpty() || TextContrasts(slide).hasFaded(contrasts) ||
         hasPanelAcrossBand(slide) || hasScrapsBetweenPanels(slide)))
        code = E_FAIL;
    // Sizes are noted only for a layout that has passed all the checks.
    if (succeeded(code) && former)
        code = former->noteSizes(slide);
    if (succeeded(code) && !choice.features)
        slide.select();
    // Other success codes are flattened to S_OK, so callers may compare with it.
    return failed(code) ? code : S_OK;
}

// Turns down a slide that is gone and a source without slides before anything is changed, then
// does the work within one step, on the slide or on a copy of it.
HRESULT applyLayout(_Slide& given, _Presentation& source, const UnitPairs& pairs, const LayoutChoice& choice,
                    Preparation preparation)
{
    // Holds the given slide, so that a failure can be reported even when no copy of it came about.
    const ApplyState start(given, choice.features);
    if (given.isFree())
        return start.fail(SlideGone);
    if (source.slides().count() == 0)
        return start.fail(TemplateWithoutSlides);

    // The pairs name the given slide, not its copy.
    const bool wasOnCopy = onlineLayoutChangeFlag();
    // A flag that an outer call has set stays set. The guard puts the former value back on every
    // way out, including a failed duplicate.
    setOnlineLayoutChangeFlag(wasOnCopy || choice.onCopy);
    const auto restore = qScopeGuard([&] { setOnlineLayoutChangeFlag(wasOnCopy); });

    return inStep(given.presentation(), layoutStep, [&] {
        // The copy is made inside the step, so that it belongs to the same change as the layout.
        _Slide* slide = choice.onCopy ? given.duplicate() : &given;
        if (!slide)
            return start.fail(SlideNotCopied);
        // The copy works with the reading of the given slide, whose id the pairs were made for.
        // The scope has to last until applyInStep is done.
        const KRecognitionStoreScope reading(recognitionFor(given, *slide));
        ApplyState state(*slide, choice.features);
        return applyInStep(state, source, pairs, choice, preparation);
    });
}

// Compares the whole name of the colour scheme, so a deck with the same colours under another name
// isn't recognised.
bool hasColorsOfNewPresentation(const _Slide& slide)
{
    const QString name = slide.colorScheme().name();
    return name == QLatin1String("Zavuri") || name == QStringLiteral("新版空白演示配色");
}

// By the slide's tags; the recognition adds what they don't tell.
UnitPairs pairsForTheme(_Slide& slide, _Slide& themeSlide)
{
    // Tags win over recognition: a pair is added only if its first part isn't in the list yet.
    // With "a" tagged, a recognised pair for "a" is passed over and one for "b" is added.
    UnitPairs pairs = pairSlideWithSlide(slide, themeSlide, slide.id());
    if (const RecognitionStore store = recognitionStore())
        for (const auto& pair : pairSlideWithRecognition(themeSlide, *store, slide.id()))
            if (findPair(pairs, pair.first) < 0)
                pairs.append(pair);
    return pairs;
}

} // namespace

HRESULT KBeautifyOperations::applyLayoutFromTemplateFile(_Presentation&, _Slide& slide, const LayoutSource& file,
                                                         const LayoutChoice& given)
{
    if (file.path.isEmpty())
        return ApplyState(slide, given.features).fail(NoTemplatePath);
    // The source belongs to this scope, so it must stay open until applyLayout has returned.
    const KEditTransactionScope opened(file.path, file.password);
    if (!opened.presentation())
        return E_FAIL;

    LayoutChoice choice = given;
    // A deck still in the colours of a new presentation takes the template's design even if the
    // caller didn't ask for it, unless the answer wants the decision on the scheme kept. This
    // applies only to answers with features.
    if (choice.features && !choice.features->keepSchemeDecision && hasColorsOfNewPresentation(slide))
        choice.takesDesign = true;
    return applyLayout(slide, *opened.presentation(), file.shapePairs, choice, Preparation::Diagrams);
}

HRESULT KBeautifyOperations::applyLayoutForChangeSkin(_Slide& slide, _Presentation& source, const UnitPairs& pairs,
                                                      const LayoutChoice& choice)
{
    return applyLayout(slide, source, pairs, choice, Preparation::None);
}

HRESULT KBeautifyOperations::applyLayoutForTidy(_Slide& slide, _Presentation& source, const UnitPairs& pairs,
                                                const LayoutChoice& choice)
{
    return applyLayout(slide, source, pairs, choice, Preparation::TitleContents);
}

// Goes its own way past applyInStep: there is no memory of the slide and no check of the outcome,
// only the transfer from a fitting slide of the theme and the handling of its number.
HRESULT KBeautifyOperations::applyThemeLayoutToSlide(_Slide& slide, _Presentation& theme, const ThemeLayout& layout)
{
    // The count of items helps to choose only among contents slides. Other types are looked up
    // with 0, whatever the caller filled in.
    const int items = layout.name == QLatin1String("contents") ? layout.itemCount : 0;
    _Slide* themeSlide = findSlideOfType(&theme, layout.name, items);
    if (!themeSlide || slide.isFree() || failed(matchPresentationSlideSize(&theme, &slide.presentation(), false)))
        return E_FAIL;

    return inStep(slide.presentation(), layoutStep, [&] {
        const KRecognitionStoreScope reading(recognitionFor(slide, slide));
        _Slide* copy = insertTemplateCopy(slide, *themeSlide, layout.takesDesign);
        if (!copy)
            return E_FAIL;
        UnitPairs pairs = pairsForTheme(slide, *themeSlide);
        // The state is given the address of this empty answer, so it must be declared before the
        // state and last as long.
        FeatureResult features;
        ApplyState state(slide, &features);

        // A typed number goes before the transfer, or it would be carried over beside the one that
        // is written below.
        HRESULT code = layout.sectionNumber > 0 ? removeSectionNumberShapes(slide, pairs) : S_OK;
        if (succeeded(code))
            code = applyTemplateSlideContent(state, *copy, pairs,
                                             layout.takesDesign ? TakenDesign::Background : TakenDesign::Nothing);
        // With section number 3, the 3 is written into the theme's sample. A section title without
        // a number loses the sample instead, so that the theme's placeholder number doesn't show.
        if (succeeded(code) && layout.sectionNumber > 0)
            code = applyPresetTextCount(slide, layout.sectionNumber, false);
        else if (succeeded(code) && layout.name == QLatin1String("sectionTitle"))
            code = removeSampleNumbers(slide);
        return failed(code) ? code : copy->remove();
    });
}
