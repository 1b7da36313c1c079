/*
 * Two commands on a slide: one gives it the look of a skin file, the other arranges its content by
 * a layout file. Text pages keep their arrangement in a skin, while the units of other pages are
 * paired with the places of a template slide. Changing the skin remembers and rebinds colours,
 * dresses the slide, recolours it and settles the rest; then it compares with the source slide and
 * may start again as a text page or fall back to the former slide. Tidying passes its slide on
 * only if the layout check holds.
 */
#include "zenpando/fulltext/engine/commands/design_commands.h"
#include "zenpando/beautify/apply/memory/covers/room_below_title.h"

#include "host/document/design.h"
#include "host/document/pagescale.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textlayout.h"
#include "zenpando/beautify/apply/deck/krepeatedshapegroups.h"
#include "zenpando/beautify/apply/deck/section_numbers.h"
#include "zenpando/beautify/apply/deck/shape_pairing.h"
#include "zenpando/beautify/apply/layout/layout_check.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/covers/own_places.h"
#include "zenpando/beautify/apply/memory/covers/regained_cover.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/grounds/old_colors.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/beautify/apply/memory/logos/logo_bands.h"
#include "zenpando/beautify/apply/memory/losses/lost_photos.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/kdoceditguard.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/template_slides.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slide_backgrounds.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/fulltext/engine/commands/color_rebinding.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/theme/colour/changer/kslidethemecolorchanger.h"
#include "zenpando/theme/colour/changethemecolor.h"
#include "zenpando/theme/template/fonts/theme_fonts.h"
#include "zenpando/theme/template/slide/agenda_entries.h"
#include "zenpando/theme/template/slide/bands.h"
#include "zenpando/theme/template/slide/drawings.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/lines_above_title.h"
#include "zenpando/theme/template/slide/mirrored_places.h"
#include "zenpando/theme/template/slide/ornaments.h"
#include "zenpando/theme/template/slide/text_fitting.h"
#include "zenpando/theme/template/slide/title_place.h"

#include <QScopedValueRollback>
#include <QScopeGuard>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static const FullTextCommandItem<KxChangeSkin> skinItem("ChangeSkin");
static const FullTextCommandItem<KxTidyLayout> layoutItem("TidyLayout");

namespace
{

using Flag = KSlideThemeColorChanger::Flag;

// These page types are told apart below. One that is none of them goes the general way, through
// dressOtherSlide() or arrangeOtherSlide().
const QString textPage = QStringLiteral("text");
const QString contentsPage = QStringLiteral("contents");
const QString sectionPage = QStringLiteral("sectionTitle");

// The former slide is handed over for comparison. The recognition must have a store, as it is
// dereferenced here; change() returns early without one.
HRESULT recolor(_Slide& slide, _Slide& former, const KSlideRecognizeData& recognition, const QVector<QColor>& colors,
                int flags)
{
    KSlideThemeColorChanger changer;
    changer.setFormerSlide(former);
    changer.setRecognitionContext(*recognition.store);
    return changer.applyThemeColors(&slide, colors, flags, BackgroundLight2);
}

// On the deck's own ground its titles can be read, and keep their colours.
HRESULT correctColorsBesideTitle(_Slide& slide, const KSlideRecognizeData& recognition)
{
    const SlideRecContext reading = *recognition.store;
    std::vector<Shape*> shapes;
    for (Shape* shape : slide.shapes().range())
        if (!isTitleUnitType(readUnitTypeAndTextSubtype(shape, &reading, true).type))
            shapes.push_back(shape);
    KSlideThemeColorChanger changer;
    changer.setRecognitionContext(reading);
    // No colours are given and neither of the Recolour flags is set, unlike in the calls of
    // recolor(): texts and shapes beside the title are corrected, and nothing is repainted by a
    // new set of colours.
    return changer.applyThemeColorsToSlide(&slide, ShapeRange(shapes), {}, Flag::CorrectTexts | Flag::CorrectShapes,
                                           BackgroundLight2);
}

// A kind noted on the slide itself wins. Otherwise it is derived from the tag that lists the
// kinds.
QString backgroundKindOf(_Slide& slide)
{
    const QString own = slide.tags().value(TagKey::slideBackgroundType);
    return own.isEmpty() ? slideBackgroundStyle(slide.tags().value(TagKey::slideBackgroundKinds)) : own;
}

// Adds the pairs found by the first slide of the design to those in the result. Without a find the
// result stays untouched, so a pairing that was empty remains empty. Callers rely on that: a skin
// then applies the template slide as a whole, and tidying gives up.
void pairByTemplate(CommandResult& result, _Presentation& design, KSlideRecognizeData& recognition, int slideId)
{
    const FeatureResult::UidPairs pairs = pairFirstSlideWithRecognition(&design, *recognition.store, slideId);
    if (pairs.isEmpty())
        return;
    if (!result.pairing)
        result.pairing = CommandResult::ShapePairing();
    result.pairing->units += pairs;
}

// The height that a text takes; blank paragraphs at its end count for nothing.
double heightOf(const text::TextBody& body)
{
    const QString text = body.text();
    // For "Sales" with two paragraph breaks behind it, end goes from 7 to 5, and the height is
    // that of the first five characters. A text of blanks alone ends at 0.
    int end = text.size();
    while (end > 0 && text[end - 1].isSpace())
        --end;
    return body.layout().rectangle(0, end).height();
}

bool fitsItsFrame(const drawing::AbstractShape& shape)
{
    // 20 twips are one point, so a text of 400 twips still fits into a frame of 385. The shape
    // must have a text body: the constructor below checks for one, and keep() asks about shapes
    // that passed there.
    constexpr double tolerance = 20; // twips
    const text::TextBody& body = *shape.textBody();
    return heightOf(body) <= body.outerRectangle().height() + tolerance;
}

// Of a skin the fonts may be wider. What fitted before is made to fit again; labels that reach out of their shapes, and
// texts that always did, are meant to. Boxes that grow with their text may not leave the slide.
class TextsInFrames
{
public:
    // To be built before the look is applied, as it measures the old state. It goes into groups,
    // and leaves out tables and texts that already overflow.
    explicit TextsInFrames(_Slide& slide)
    {
        for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
            if (shape->hasText() && shape->textBody() && !shape->api().table() && fitsItsFrame(*shape))
                m_fitting.insert(shape->id(), shape->api().frame());
    }

    HRESULT keep(_Slide& slide) const
    {
        // Texts of one or two lines are left as they are, even if they no longer fit.
        constexpr int fewestLines = 3;
        for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
            TextFrame frame = shape->api().textFrame();
            const auto former = m_fitting.find(shape->id());
            if (former == m_fitting.end() || frame.textRange().lineCount() < fewestLines)
                continue;
            const double foot = slide.size().height();
            // On a slide 540 high, a box that ended at 530 and now ends at 560 has grown out. One
            // that reached 560 before has not, and is left there.
            const bool hasGrownOut = shape->api().frame().bottom() > foot && former->bottom() <= foot;
            // A box that grows with its text still fits it after growing, so the test for the
            // frame alone would let it run off the slide.
            if (!hasGrownOut && fitsItsFrame(*shape))
                continue;
            // Shrinking is switched on before the former frame is set. While the box still grew
            // with its text, that frame would not last.
            HRESULT code = frame.setAutoSize(FitShrinkText);
            if (succeeded(code) && hasGrownOut)
                code = shape->api().setFrame(*former);
            if (failed(code))
                return code;
        }
        return S_OK;
    }

private:
    // Former frames by shape id, for texts that fitted. A shape that isn't in here, such as one
    // the look has brought, is not touched.
    QHash<int, QRectF> m_fitting;
};

// Places that get nothing of the user's would show their samples. The file is open for other slides, too: the guard
// gives them back.
class WithoutSamples
{
public:
    WithoutSamples(_Presentation& design, const FeatureResult::UidPairs& pairs)
        : m_step(design.transactionTool(), QStringLiteral("Samples"))
    {
        // The last letter of the unit type decides. Shapes without a unit id or type stay as well.
        static const QString letters = QStringLiteral("abcdf"); // numbers and ornaments stay
        _Slide* slide = design.slides().item(1);
        for (Shape* shape : slide ? slide->shapes().range() : ShapeRange()) {
            const QString id = shape->tags().value(TagKey::unitId);
            const QString type = shape->tags().value(TagKey::unitType);
            // In a pair the first key names the unit on the user's slide and the second the place
            // in the template, so places are looked for among the second ones.
            const bool isPaired =
                std::any_of(pairs.begin(), pairs.end(), [&](auto& pair) { return pair.second == id; });
            if (!id.isEmpty() && !type.isEmpty() && letters.contains(type.back()) && !isPaired)
                shape->remove();
        }
    }

private:
    // As success is never reported, the removals are undone when this object goes. It has to live
    // until the layout has been applied.
    KUndoTransactionGuard m_step; // never successful
};

// Ids whose shapes have gone are passed over, so a list of ids stays usable across steps that
// remove shapes, where pointers would dangle.
ShapeRange shapesOfIds(_Slide& slide, const std::vector<int>& ids)
{
    std::vector<Shape*> shapes;
    for (const int id : ids)
        if (Shape* shape = slide.shapes().findById(id))
            shapes.push_back(shape);
    return ShapeRange(shapes);
}

// A picture that belongs to a drawing stays there.
void leaveDrawings(FeatureResult::UidPairs& pairs, _Slide& slide)
{
    KBeautifySlide units(&slide);
    units.refreshUnits();
    // The pair's first key is looked up among the units of the slide. A pair whose unit or shape
    // can't be found is kept.
    const auto isDrawn = [&](const QPair<QString, QString>& pair) {
        const KPandoBeautifyUnit* unit = findUnitOfKey(units, pair.first);
        return unit && unit->shape() && theme_template::isInDrawing(*unit->shape());
    };
    pairs.erase(std::remove_if(pairs.begin(), pairs.end(), isDrawn), pairs.end());
}

// Texts take the letters of the look's own.
void followFontsInTables(_Slide& slide)
{
    // Without a font scheme there is nothing to follow, and the tables keep their fonts.
    const drawing::ThemeFontScheme* scheme = slide.themeAgent().fontScheme();
    if (!scheme)
        return;
    ThemeFontTable fonts;
    buildThemeFontTable(*scheme, fonts);
    for (Shape* shape : slide.shapes().range())
        if (shape->table())
            applyThemeFontsToShape(*shape, fonts, false);
}

// The slide is its former self, in the colours of the look. Where these don't reach it, and it would lose no more than
// art, it stays in the look: it would be left over from the old one.
HRESULT returnInColors(_Slide& former, _Slide& slide)
{
    // The look's colours are read from the master first, and what would be lost is judged first,
    // too: both need the dressed slide, which replaceWith() overwrites.
    const LookColors colors(*slide.master());
    const bool isNeeded = losesMoreThanPanels(former, slide);
    // Count and value, so the list holds this slide once if the former one was on the ground of
    // the deck, and is empty otherwise. With braces it would be a list of two elements.
    const std::vector<_Slide*> leavingGround(isOnGroundOfDeck(former) ? 1 : 0, &slide);
    bool isLeftOver = false;
    // E_FAIL makes the transaction take the replacement back, so the dressed slide is there again.
    // The flag tells this wanted way out from a real failure: the first is reported as S_OK, the
    // second with its own code.
    const HRESULT code = slide.presentation().transactionTool().change([&] {
        HRESULT done = slide.replaceWith(former);
        if (!failed(done))
            done = colors.applyTo({&slide}, &former, leavingGround);
        isLeftOver = !failed(done) && !isNeeded && staysInOldColors(former, slide);
        return isLeftOver ? E_FAIL : done;
    });
    return isLeftOver ? S_OK : code;
}

// A colour or a gradient, and no art of its old look that would be missed.
bool hasBarePage(_Slide& slide)
{
    const page_shares::Ornaments page = page_shares::ornamentsOn(slide, false);
    return page.edges == 0 && page.area == 0 && !page_shares::hasPageOfItsOwn(slide);
}

} // namespace

// Works in stages that pass on one code, each running only if those before it succeeded.
// Everything up to settle() makes the new look; what comes after compares it with the source slide
// and chooses between keeping it, a second run and the former slide.
HRESULT KxChangeSkin::change(CommandResult& result)
{
    _Presentation* design = controller() && !result.skinTemplateFile.isEmpty()
                                ? controller()->templateFile(result.skinTemplateFile)
                                : nullptr;
    if (!design || !slide() || !recognition() || !recognition()->store || !controller()->workingCopy())
        return E_FAIL;
    // The guards hold until this method returns, so they cover the second run further down as
    // well.
    const KDocEditGuard edits(*design);
    const KRecognitionStoreScope reading(recognition()->store);
    bindStoreToSlide(slide(), recognition()->store);
    // The skin is brought to the size of this slide before places are taken from it, or these
    // would be in another measure.
    if (failed(spreadPresentation(*design, slide()->size())))
        return E_FAIL;
    _Slide* source = controller()->workingCopy()->sourceSlide(result.slideIndex());
    // Without a source the slide stands in for its own former self. It has changed by the time of
    // the comparisons, which is why the method returns before them in that case.
    _Slide& former = source ? *source : *slide();
    // Must come before the rebinding, which alters the very colours that are to be remembered.
    // Text pages also have fonts and design remembered, other pages their shapes.
    SlideMemory before(*slide(),
                       SlideMemory::Colors | (result.pageType == textPage ? SlideMemory::Fonts | SlideMemory::Design
                                                                          : SlideMemory::Shapes),
                       source);
    HRESULT code = rebindSlideColors(*controller(), *slide());

    std::vector<int> art; // that comes onto the slide itself
    if (!failed(code))
        code = theme_template::showHiddenOrnaments(*slide());
    if (!failed(code))
        code = result.pageType == textPage ? dressTextSlide(*design, result, art) : dressOtherSlide(*design, result);
    if (succeeded(code))
        code = recolor(*slide(), former, *recognition(), themeColorsOfModel(slide()),
                       Flag::RecolourShapes | Flag::RecolourTexts | Flag::CorrectShapes | Flag::CorrectTexts);
    if (succeeded(code) && result.pageType == textPage) { // tables, and what was coloured by hand
        UpdateThemeColorParams params;
        // Art that came with the look is left out, so that this step reaches the user's own shapes
        // and not the ones just brought in. For pages other than text the list would be empty.
        params.keptShapes = QSet<int>(art.begin(), art.end());
        theme_color::ChangeThemeColor().updateThemeColor(slide(), true, &params);
    }
    // Used twice: settle() gets it as a step of its own, and it runs once more below if the slide
    // has its own background. It does nothing on pages other than text.
    const auto hideOrnaments = [&] {
        return result.pageType == textPage ? theme_template::hideOrnamentsInTheWay(*slide(), shapesOfIds(*slide(), art))
                                           : S_OK;
    };
    if (succeeded(code))
        code = before.settle(hideOrnaments);
    if (succeeded(code) && slide()->followMasterBackground() != TriTrue) // it may have got a strong one by now
        if (const HRESULT hidden = hideOrnaments(); failed(hidden))
            return hidden;
    if (failed(code) || !source)
        return code;
    // Text pages and contents pages skip this, so it is for covers, section titles and the like:
    // what the old cover had is regained first, and then ornaments are hidden below the pictures
    // that are there by now.
    if (result.pageType != textPage && result.pageType != contentsPage) {
        if (const HRESULT whole = regainCover(former, *slide()); failed(whole))
            return whole;
        if (const HRESULT hidden = theme_template::hideOrnamentsBelowPictures(*slide(), former); failed(hidden))
            return hidden;
        before.keepDrawingsVisible(); // discs have come back behind them, and ornaments have gone
    }
    // Nothing of the user's is lost, so the new look stands. Logos and a side panel are the last
    // touches, and the ways back below are not taken.
    if (!losesContent(former, *slide())) {
        levelLogosWithoutBands(former, *slide());
        const HRESULT brought = bringSidePanel(former, *slide());
        return failed(brought) ? brought : code;
    }
    const bool canJoinOthers = isOnPictureOfDeck(former) || (hasBarePage(former) && leavesOwnPlaces(former, *slide()));
    // The slide is reset to its former self and changed again as a text page. This can happen
    // once: the second run has the type "text" and fails this condition. The page type is put back
    // when the block ends, whatever the run returns.
    if (result.pageType != textPage && canJoinOthers) { // arranged as it was, on the page of the others
        const HRESULT returned = slide()->replaceWith(former);
        const QScopedValueRollback<QString> arranged(result.pageType, textPage);
        return failed(returned) ? returned : change(result);
    }
    return returnInColors(former, *slide());
}

// Keeps the user's shapes in place and puts the look around them. The ids of shapes that the look
// adds are returned in art, by which change() spares them when recolouring and hides those in the
// way.
HRESULT KxChangeSkin::dressTextSlide(_Presentation& design, const CommandResult& result, std::vector<int>& art)
{
    // Repeated shapes go first. Later they would be among the slide's own shapes, and the list
    // below would hold pointers to removed ones.
    if (KRepeatedShapeGroups* repeated = controller()->repeatedShapes())
        if (const HRESULT code = repeated->stripSlide(*slide(), recognition()->store.get(), result.slideIndex(), false);
            failed(code))
            return code;
    const TextsInFrames texts(*slide());
    // Taken just before the template is applied: whatever is on the slide afterwards and not in
    // this list counts as art of the look.
    const std::vector<Shape*> own = slide()->shapes().range().shapes();
    TemplateSlide look;
    look.backgroundKind = backgroundKindOf(*slide());
    HRESULT code = applyTemplateSlide(&slide()->presentation(), slide(), &design, look);
    if (succeeded(code))
        code = texts.keep(*slide());
    if (succeeded(code))
        followFontsInTables(*slide());
    for (const Shape* shape : slide()->shapes().range())
        if (std::ranges::find(own, shape) == own.end())
            art.push_back(shape->id());
    if (succeeded(code))
        theme_template::keepOffBands(*slide(), shapesOfIds(*slide(), art));
    return code;
}

// Gives the units of the slide the places of a template slide. What the slide had is noted before
// the layout is applied, and the steps after it use those notes for mirroring, joining and moving
// leftovers.
HRESULT KxChangeSkin::dressOtherSlide(_Presentation& design, CommandResult& result)
{
    // The current entry of a contents page has to be read before anything is moved or removed. It
    // is marked again near the end; on other pages the name is empty.
    const QString current = result.pageType == contentsPage
                                ? theme_template::currentEntryOf(*slide(), recognition()->store.get())
                                : QString();
    if (const HRESULT code = removeBackgroundShapes(slide(), recognition()->store.get(), false); failed(code))
        return code;
    if (result.pageType != contentsPage) // whose entries need the room
        theme_template::markDrawings(*slide(), controller()->workingCopy()->sourceSlide(result.slideIndex()));
    // The marks are needed only while this method works, and there are several early returns, so a
    // scope guard takes them off.
    const auto unmark = qScopeGuard([this] { theme_template::unmarkDrawings(*slide()); });
    // A pairing made earlier may have the keys of another slide id, hence it is rebased. A fresh
    // one is made with this slide's id.
    if (result.pairing)
        rebaseUnitKeys(*result.pairing, slide()->id());
    else
        pairByTemplate(result, design, *recognition(), slide()->id());
    // Still no pairs: the template slide of this kind is applied as a whole, without any of the
    // steps below.
    if (!result.pairing) {
        TemplateSlide look;
        look.slideKind = result.pageType;
        return applyTemplateSlide(&slide()->presentation(), slide(), &design, look);
    }

    if (!result.features)
        result.features.emplace();
    result.features->textUnitReferenceFile = controller()->layoutApplyContext();
    // A section with template index 3 gets the number 3. With index 0, or if the slide counts by
    // letters, itemCount is 0 and the sample numbers are removed after the layout. Pages that are
    // no sections count as counted and keep the itemCount they came with.
    const bool isCounted = result.pageType != sectionPage || (result.templateIndex != 0 && !countsByLetters(*slide()));
    if (result.pageType == sectionPage)
        result.features->itemCount = isCounted ? result.templateIndex : 0;
    BEAUTIFYDOCUMENT::bringLeftoversBack(*slide());
    // Leftovers are brought back first, so that these notes on the former content include them.
    const theme_template::FormerContent former(*slide());
    // Before the samples are taken out: a place whose pair is dropped here gets nothing, and so
    // its sample has to go as well.
    leaveDrawings(result.pairing->units, *slide());
    // It needs a name. A temporary would end with this statement and give the samples back before
    // the layout is applied.
    const WithoutSamples tailored(design, result.pairing->units);
    LayoutChoice choice;
    choice.category = result.pairing->category;
    choice.takesDesign = true;
    choice.followsMasterBackground = true;
    choice.features = &*result.features;
    HRESULT code =
        KBeautifyOperations::instance().applyLayoutForChangeSkin(*slide(), design, result.pairing->units, choice);
    if (succeeded(code))
        code = isCounted ? removeRepeatedNumber(*slide(), result.features->itemCount) : removeSampleNumbers(*slide());
    if (failed(code))
        return code;
    theme_template::mirrorPlaces(*slide(), former);
    if (result.pageType != contentsPage) {
        theme_template::joinLeftoverTexts(*slide(), former, theme_template::JoinedLook::OfText);
        shareRoomBelowTitle(*slide());
        if (Shape* title = theme_template::titleOf(*slide()))
            theme_template::keepTypedLines(*title);
        theme_template::keepLinesAboveTitle(*slide(), former);
    }
    theme_template::markEntry(*slide(), current);
    if (result.pageType == contentsPage)
        theme_template::dropTypedNumbers(*slide());
    // Comes last, when mirroring and joining have found places for what they could. What is still
    // left over then goes aside.
    theme_template::moveLeftoversAside(*slide(), former);
    return code;
}

// Arranges the slide in the current working copy and, if all went well, hands it to the prior one.
// On failure the prior copy is not touched.
HRESULT KxTidyLayout::change(CommandResult& result)
{
    KxDirtyDocument* copy = controller() ? controller()->workingCopy() : nullptr;
    KxDirtyDocument* tidied = controller() ? controller()->priorWorkingCopy() : nullptr;
    // The design is looked up only if there is a working copy, so the test for a design below
    // covers a missing copy, too.
    _Presentation* design =
        copy && !result.layoutTemplateFile.isEmpty() ? controller()->templateFile(result.layoutTemplateFile) : nullptr;
    if (!design || !tidied || !slide() || !recognition() || !recognition()->store || isDrawnFigure(*slide()))
        return E_FAIL;
    const KDocEditGuard edits(*design);
    const KRecognitionStoreScope reading(recognition()->store);
    bindStoreToSlide(slide(), recognition()->store);
    if (KRepeatedShapeGroups* repeated = controller()->repeatedShapes())
        if (const HRESULT code = repeated->stripSlide(*slide(), recognition()->store.get(), result.slideIndex(), true);
            failed(code))
            return code;

    // Takes in the slide before it is arranged, but after the repeated shapes have gone, so that
    // these aren't missed when isFulfilled() is asked at the end.
    const LayoutCheck check(*slide());
    // A negative number means that no reading was chosen, and the store keeps its current unit.
    if (result.pairing && result.pairing->currentReading >= 0)
        recognition()->store->setCurrentUnit(result.pairing->currentReading);
    // Section titles don't use the pairing they came with. It is reset first because
    // pairByTemplate() adds to what is there, and old pairs would mix with new ones. If no new
    // ones are found, the command fails.
    if (result.pageType == sectionPage) {
        result.pairing.reset();
        recognition()->selectTagRecord();
        pairByTemplate(result, *design, *recognition(), slide()->id());
    }
    if (!result.pairing)
        return E_FAIL;
    rebaseUnitKeys(*result.pairing, slide()->id());
    // A preserved design stays in the file even when no slide uses it any more.
    slide()->design()->setPreserved(true);

    HRESULT code = result.pageType == textPage ? arrangeTextSlide(*design, result) : arrangeOtherSlide(*design, result);
    if (succeeded(code))
        code = correctColorsBesideTitle(*slide(), *recognition());
    // All steps may have succeeded and the arrangement still fail the check. It is then reported
    // as a failure, before anything reaches the prior copy.
    if (succeeded(code) && !check.isFulfilled())
        code = E_FAIL;
    if (failed(code))
        return code;
    tidied->setPriorDocument(copy);
    return tidied->copyPriorSlide(result.slideIndex());
}

// Needs a pairing, which change() has made sure of. The reference points into the result and holds
// as long as its features aren't replaced.
FeatureResult& KxTidyLayout::preparedFeatures(CommandResult& result) const
{
    if (!result.features)
        result.features.emplace();
    result.features->textUnitReferenceFile = controller()->layoutApplyContext();
    result.features->pairHints = result.pairing->extras;
    return *result.features;
}

HRESULT KxTidyLayout::arrangeTextSlide(_Presentation& design, CommandResult& result)
{
    const KBeautifySlide model(slide());
    // Asked before the layout is applied, which may change what the slide is recognised as.
    const bool hasOwnGround = model.isBeautifySlide() || model.isBeautifyMaster();
    LayoutChoice choice;
    choice.category = result.pairing->category;
    choice.features = &preparedFeatures(result);
    HRESULT code = KBeautifyOperations::instance().applyLayoutForTidy(*slide(), design, result.pairing->units, choice);
    // If a skin follows, the background is not restored here. Otherwise the slide's own
    // presentation serves as target and template at once, with the index of its present design.
    if (succeeded(code) && hasOwnGround && !skinFollows()) {
        TemplateSlide look; // its own background once more
        look.design = slide()->design()->index();
        look.backgroundKind = backgroundKindOf(*slide());
        _Presentation& own = slide()->presentation();
        code = applyTemplateSlide(&own, slide(), &own, look);
    }
    // The counterpart of stripSlide() in change(): backgrounds among the repeated shapes come back
    // once the slide has been arranged.
    if (KRepeatedShapeGroups* repeated = controller()->repeatedShapes(); repeated && succeeded(code))
        code = repeated->restoreBackgrounds(*slide(), result.slideIndex());
    return code;
}

HRESULT KxTidyLayout::arrangeOtherSlide(_Presentation& design, CommandResult& result)
{
    FeatureResult& features = preparedFeatures(result);
    // Zero is a valid index and is recorded. A negative one means that there is none, and
    // itemCount then stays as it was.
    if (result.pageType == sectionPage)
        if (const int number = controller()->templatePageIndexOf(result.slideIndex()); number >= 0) {
            features.itemCount = number;
            controller()->recordTemplatePageIndex(result.slideIndex(), number);
        }
    // Has to outlive the call below, which reads the places from the design while the unpaired
    // samples are out of it.
    const WithoutSamples tailored(design, result.pairing->units);
    return KBeautifyOperations::instance().tidyContentArea(*slide(), design, result.pairing->units,
                                                           recognition()->contentRect, false, features);
}
