// Designs of templates on the user's slides, and all that asks about designs and themes.
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/kdoceditguard.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/designs/changed_layouts.h"
#include "zenpando/document/designs/designs_from_files.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/template_slides.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/designs/theme_info.h"
#include "zenpando/document/diagrams/kpandobeautifydiagramtool.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/slides/fresh_slides.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/web/utils/kmatchtemplateinfo.h"

#include "host/document/small_decks_test.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/elements.h"
#include "host/drawing/scheme.h"
#include "host/package/journal.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QJsonArray>
#include <QTimer>
#include <QWindow>

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::SchemeColorMapping;

namespace
{

// A template with two slides, light text on a dark ground, and layouts that nobody uses.
Deck templateDeck(const QString& index = QStringLiteral("20260001"))
{
    Deck one = deck().theme("dark").slide(LayoutTitle).slide(LayoutObject);
    // The tests in the window know the template's design by this name.
    one.designs().item(1)->setName("Night");
    setTemplateName(one.designs().item(1)->master().tags(), {"text", index});
    return one;
}

Deck userDeck()
{
    // Three slides with three different layouts: a title, a title with a text of two paragraphs,
    // and a blank one with a free shape. Several tests below rest on these counts.
    Deck one = deck().slide(LayoutTitle);
    one.shape(1, 1).textFrame().textRange().setText("Harvest");
    one.slide(LayoutObject);
    one.shape(2, 2).textFrame().textRange().setText("Apples\rPears");
    return one.slide(LayoutBlank).shape();
}

// Writes the template to a folder that goes with this object, so the path is good only as long as
// the object lives. Category and index are the same as in the tags of the template's master.
struct TemplateFile {
    TemplateFile()
    {
        file.localPath = folder.filePath("night.pptx");
        file.category = "text";
        file.tdx = "20260001";
        writeFile(file.localPath, templateDeck().saved());
    }
    QTemporaryDir folder;
    KMatchTemplateInfo file;
};

QJsonArray twelveColors()
{
    QJsonArray colors;
    // The hues run from 0 to 330 in steps of 30, so no two entries are equal and one in the wrong
    // place would show.
    for (int i = 0; i < 12; ++i)
        colors.append(QColor::fromHsv(i * 30, 200, 200).name());
    return colors;
}

QStringList layoutNames(const Deck& one)
{
    // In the order of the slides, so two lists can be compared before and after a change.
    QStringList names;
    for (const _Slide* slide : one.slides().range())
        names += slide->layout()->name();
    return names;
}

HRESULT code(bool success)
{
    // Lets a function that returns bool stand among the edits, which return HRESULT.
    return success ? S_OK : E_FAIL;
}

} // namespace

// Every function that changes slides, designs or themes: its effect, one undo, one redo, and a failure in the middle.
TEST(Designs, editsAreTakenBackWholly)
{
    // The document is prepared so that the edits below have something to change: a second and a
    // third design, a group, a filled background and frames that were moved.
    Deck one = userDeck();
    const Deck source = templateDeck();
    const TemplateFile night;
    const Deck narrow = deck();
    // Another width than the document's 960, so that adaptSlideSize() has work to do.
    narrow.presentation().pageSetup().setSize(720, 540);
    const drawing::Fill blue = drawing::Fill::solid(drawing::Color::fromRgb(0xFF336699));
    // A fill that copyMasterBackgroundFill() can carry over to the user's document.
    source.designs().item(1)->master().background().item(1)->setFill(blue);
    _Presentation& document = one.presentation();
    _Slide* slide = &one.on(2);
    // The functions take the id of a layout, not its code.
    const int titleOnly = slide->master()->layoutByCode(LayoutTitleOnly)->id();
    const auto design = [&](int number) { return one.designs().item(number); };
    _Slide* copy = nullptr; // follows a design of its own from the same template
    {
        // The two copies become designs 2 and 3. Slide 4 takes the one and slide 3 the other, so
        // mergeDuplicateDesigns() finds an equal pair that is in use.
        ASSERT_TRUE(one.designs().insertCopy(source.designs().item(1)->master()));
        ASSERT_TRUE(one.designs().insertCopy(source.designs().item(1)->master()));
        copy = one.slide(LayoutBlank).slides().item(4);
        ASSERT_EQ(copy->setDesign(*design(2)), S_OK);
        ASSERT_EQ(one.on(3).setDesign(*design(3)), S_OK);
    }
    one.slide().shape("a").shape("b");
    // The pointer is taken before the shapes are grouped and then leads to a member of the group,
    // which is what ungroupWithAncestors() starts from.
    Shape* inner = &one.shape(5, 1);
    ASSERT_TRUE(ShapeRange({inner, &one.shape(5, 2)}).group());
    one.on(3).background().item(1)->setFill(blue);
    QMap<int, QRectF> frames = placeholderFrames(slide);
    // The title and the text of slide 2.
    ASSERT_EQ(frames.size(), 2);
    // Frames that are where they were would give restoreFrames() nothing to do.
    for (QRectF& frame : frames)
        frame.translate(10, 10);

    // The edits run on one document in this order and hold references to the locals above. A new
    // function that changes the document gets a line here, with a name that tells which edit has
    // failed.
    const std::pair<const char*, std::function<HRESULT()>> edits[] = {
        {"setPresentationScreenType", [&] { return setPresentationScreenType(&document, PhoneScreen); }},
        {"changeSlidesLayout", [&] { return changeSlidesLayout(&document, one.slides().range(), titleOnly); }},
        {"insertNewSlideWithLayout", [&] { return insertNewSlideWithLayout(&document, 1, titleOnly); }},
        {"loadDesignFromFile", [&] { return loadDesignFromFile(&document, night.file.localPath); }},
        {"applyDesignTemplateToSlides",
         [&] {
             return applyDesignTemplateToSlides(&document, {0, 1}, night.file);
         }},
        {"beautifySpecialDocument",
         [&] {
             // The list of layouts is shorter than that of the positions, so the slides are not
             // laid out and get only the design.
             return beautifySpecialDocument(&document, {0, 1, 2, 3}, night.file, {});
         }},
        {"removeUnusedLayouts", [&] { return removeUnusedLayouts(getFirstSlideMaster(&document)); }},
        {"applyTemplateSlide",
         [&] {
             TemplateSlide choice;
             choice.slideKind = "contents";
             return applyTemplateSlide(&document, slide, &source.presentation(), choice);
         }},
        {"applyTemplateDesign",
         [&] { return applyTemplateDesign(&document, slide, &source.presentation(), TemplateSlide()); }},
        {"adaptSlideSize", [&] { return adaptSlideSize(&document, &narrow.presentation(), false); }},
        {"restoreFrames", [&] { return restoreFrames(slide, frames); }},
        {"mergeDuplicateDesigns", [&] { return mergeDuplicateDesigns(&document); }},
        {"setTemplateName",
         [&] {
             return setTemplateName(slide->tags(), {"text", "7"});
         }},
        {"setThemeSchemeColors, slide", [&] { return setThemeSchemeColors(slide, twelveColors()); }},
        {"setThemeSchemeColors, master", [&] { return setThemeSchemeColors(slide->master(), twelveColors()); }},
        {"setBackgroundFillThemeColor", [&] { return setBackgroundFillThemeColor(&one.on(3), 4); }},
        {"copyMasterBackgroundFill", [&] { return copyMasterBackgroundFill(&source.presentation(), &document); }},
        {"ungroupWithAncestors", [&] { return ungroupWithAncestors(inner); }},
        {"removeUntouchedTitleSlide", [&] { return code(removeUntouchedTitleSlide(&document, 2)); }},
    };
    // The name goes along with each call, as all edits share this one line.
    for (const auto& [name, edit] : edits)
        expectWholeEdit(document, name, edit);
}

TEST(Designs, slidesKeepTheirLayoutsAndNameTheirTemplate)
{
    Deck one = userDeck();
    const QStringList layouts = layoutNames(one);
    const Design* old = one.designs().item(1);
    const TemplateFile night;
    Design* design = nullptr;
    // Positions count from 0, so slides 1 and 3 get the design and slide 2 keeps the old one.
    ASSERT_EQ(applyDesignTemplateToSlides(&one.presentation(), {0, 2}, night.file, &design), S_OK);
    EXPECT_EQ(slidesUsingDesign(design), (QVector<int>{0, 2}));
    EXPECT_EQ(slidesUsingDesign(old), (QVector<int>{1}));
    EXPECT_EQ(slidesOfTemplateDesigns(&one.presentation(), "text", "20260001"), (QVector<int>{0, 2}));
    // The index has to fit as well: the category alone finds no slide.
    EXPECT_EQ(slidesOfTemplateDesigns(&one.presentation(), "text", ""), QVector<int>());
    // A slide with the new design still has a layout of the same name as before.
    EXPECT_EQ(layoutNames(one), layouts);
    // The file record has an index, so the slides that were given are named after the template.
    // Slide 2 was not among them and stays without a name.
    EXPECT_EQ(one.on(3).tags().value(TagKey::templateIndex), "20260001");
    EXPECT_EQ(one.on(2).tags().value(TagKey::templateIndex), "");
    EXPECT_EQ(one.tool().undoName(), stepName(Step::DesignTemplate));

    // A design goes with its last slide, however its file has kept it.
    ASSERT_EQ(applyDesignTemplateToSlides(&one.presentation(), {0, 1, 2}, night.file), S_OK);
    // Slide 2 held the old design and slides 1 and 3 the first copy of the template. Now all three
    // follow a second copy, so both others are gone.
    EXPECT_EQ(one.designs().count(), 1);

    KMatchTemplateInfo missing = night.file;
    // No file has this path yet, so the call fails before its step begins.
    missing.localPath += "x";
    const std::string before = contentOf(one.presentation());
    EXPECT_EQ(applyDesignTemplateToSlides(&one.presentation(), {0}, missing), E_FAIL);
    // Now there is a file, but it can't be loaded, so the failure comes inside the step, which has
    // to leave the document as it was.
    writeFile(missing.localPath, "no presentation");
    EXPECT_EQ(applyDesignTemplateToSlides(&one.presentation(), {0}, missing), E_FAIL);
    EXPECT_TRUE(contentOf(one.presentation()) == before);
}

// Titles go on beginning at the top, and pictures aren't squeezed.
TEST(Designs, aDesignForWideSlidesFillsOthers)
{
    Deck wide = templateDeck();
    _Master& master = wide.designs().item(1)->master();
    // Taken from the wide template, to compare with the frame after loading.
    const QRectF title = master.shapes().item(1)->frame();
    ASSERT_TRUE(master.shapes().addPicture(pngOf(plainImage(Qt::red)), 860, 440, 80, 80));
    const TemplateFile night;
    writeFile(night.file.localPath, wide.saved());
    Deck one = userDeck();
    // Three quarters of the template's width of 960, at the same height.
    one.presentation().pageSetup().setSize(720, 540);
    Design* design = nullptr;
    ASSERT_EQ(loadDesignFromFile(&one.presentation(), night.file.localPath, {}, &design), S_OK);
    Shapes& shapes = design->master().shapes();
    // A title shrinks only across: left and width are multiplied by 720 / 960 = 0.75, while top
    // and height stay.
    EXPECT_EQ(shapes.item(1)->frame().toRect(),
              QRectF(title.left() * 0.75, title.top(), title.width() * 0.75, title.height()).toRect());
    // A picture shrinks both ways around its own middle height: left 860 * 0.75 = 645, size 80 *
    // 0.75 = 60, and the centre at 440 + 40 = 480 gives a top of 480 - 30 = 450.
    EXPECT_EQ(shapes.item(shapes.count())->frame(), QRectF(645, 450, 60, 60));
}

TEST(Designs, onlyOneLayoutHasToStay)
{
    Deck one = userDeck();
    _Master* master = getFirstSlideMaster(&one.presentation());
    ASSERT_EQ(removeUnusedLayouts(master), S_OK);
    // One for each of the three slides, which all use different layouts.
    EXPECT_EQ(master->layoutCount(), 3);
    Design* unused = one.designs().add("Unused");
    ASSERT_EQ(removeUnusedLayouts(&unused->master()), S_OK);
    // No slide uses this design, so all its layouts could go; the last one is kept.
    EXPECT_EQ(unused->master().layoutCount(), 1);
    // With that one layout a slide can still take the design.
    EXPECT_EQ(one.on(1).setDesign(*unused), S_OK);
}

TEST(Designs, aLayoutThatWasChangedTwiceIsNotTakenForOneOfTheChanges)
{
    Deck user = deck().slide(LayoutTitle).slide(LayoutTitle);
    // Each change leaves a shape with the name of its tag in the layout, so the shapes tell which
    // changes a layout has been through. The second string is the same for all, so the tag alone
    // tells the changes apart.
    const auto take = [&](int slide, const QString& name) {
        return takeChangedLayout(user.on(slide), name, "here", [&](CustomLayout& layout) {
            layout.shapes().addShape("rect", 0, 0, 50, 50)->setName(name);
            return S_OK;
        });
    };
    ASSERT_EQ(take(1, "sun"), S_OK);
    // This copy is made from the one with "sun", so it holds both shapes.
    ASSERT_EQ(take(1, "moon"), S_OK);
    // The copy with "sun" alone has no slide any more and goes. The one that is left holds "sun",
    // too, but also "moon".
    ASSERT_EQ(removeUnusedLayouts(user.on(1).master()), S_OK);

    // Slide 2 still has the layout both slides began with. It must get a new copy of that one, not
    // the copy of slide 1.
    ASSERT_EQ(take(2, "sun"), S_OK);

    EXPECT_TRUE(user.on(2).layout()->shapes().item("sun"));
    EXPECT_FALSE(user.on(2).layout()->shapes().item("moon"));
}

TEST(Designs, aTemplateSlideLeavesEffectsAndConnectorsAsTheyWere)
{
    // The title, the text and one free shape are shapes 1 to 3; the connector below becomes the
    // fourth.
    Deck one = deck().slide(LayoutObject).shape();
    _Slide& slide = one.on(1);
    // Reads the id at the time of the call, in quotes as it stands in the XML, so a shape that
    // gets another id later shows in the comparison.
    const auto idOf = [&](int number) { return '"' + std::to_string(one.shape(1, number).id()) + '"'; };
    std::string effects;
    for (const int number : {1, 2, 3}) {
        one.shape(1, number).textFrame().textRange().setText("Words");
        // One entrance effect for each shape, aimed at it by its id. The first follows on its own
        // and the others wait for a click, so a changed start would be seen, too.
        effects += std::string("<p:par><p:cTn presetID=\"1\" presetClass=\"entr\" nodeType=") +
                   (number == 1 ? "\"afterEffect\"" : "\"clickEffect\"") +
                   "><p:childTnLst><p:set><p:cBhvr><p:cTn/><p:tgtEl><p:spTgt spid=" + idOf(number) +
                   "/></p:tgtEl></p:cBhvr></p:set></p:childTnLst></p:cTn></p:par>";
    }
    // The connector and the effects are written as XML, with the ids of the shapes they belong to.
    edit(one.presentation(), [&](package::Journal& journal) {
        journal.insertXml(slide.shapeTree(),
                          R"(<p:cxnSp><p:nvCxnSpPr><p:cNvPr id="50" name="Tie"/><p:cNvCxnSpPr><a:stCxn idx="2" id=)" +
                              idOf(1) + R"(/><a:endCxn idx="0" id=)" + idOf(2) +
                              "/></p:cNvCxnSpPr><p:nvPr/></p:nvCxnSpPr><p:spPr/></p:cxnSp>");
        // The effects need the whole frame around them: a root, in it the main sequence, in that
        // the list of effects.
        journal.insertXml(journal.ensure(slide.node(), "p:timing"),
                          R"(<p:tnLst><p:par><p:cTn nodeType="tmRoot"><p:childTnLst><p:seq><p:cTn nodeType="mainSeq">)"
                          "<p:childTnLst>" +
                              effects + "</p:childTnLst></p:cTn></p:seq></p:childTnLst></p:cTn></p:par></p:tnLst>");
    });
    // The timing, the connector and the three ids in one text: it stays equal only if the effects
    // and the ties keep their targets and these keep their ids.
    const auto ties = [&] {
        return (drawing::textOf(slide.node().child("p:timing")) + drawing::textOf(one.shape(1, 4).node()))
                   .toStdString() +
               idOf(1) + idOf(2) + idOf(3);
    };
    const std::string before = ties();
    TemplateSlide choice;
    choice.slideKind = "contents";

    ASSERT_EQ(applyTemplateSlide(&one.presentation(), &slide, &templateDeck().presentation(), choice), S_OK);

    // The title has become an ordinary shape but kept its id, otherwise the next comparison would
    // fail.
    EXPECT_FALSE(one.shape(1, 1).isPlaceholder());
    EXPECT_EQ(ties(), before);
}

TEST(Designs, aPlateWithTheFillOfTheBackgroundHasItsColor)
{
    // A shape as large as the slide, which covers its background.
    Deck one = deck().slide().shape().at(0, 0, 960, 540).tagged(TagKey::unitType, "y");
    // With this attribute the shape is painted with the fill of the slide's background instead of
    // one of its own.
    edit(one.presentation(),
         [&](package::Journal& journal) { journal.setAttribute(one.lastShape().node(), "useBgFill", "1"); });
    EXPECT_EQ(backgroundColorOfSlide(one.on(1)), "ffffff");
    // Only the background changes, and the colour told for the slide has to follow. Colours are
    // told as six hex digits without '#'.
    one.on(1).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF123456)));
    EXPECT_EQ(backgroundColorOfSlideWithLayout(one.on(1)), "123456");
}

TEST(Designs, aTemplateSlideBringsItsDesignOnce)
{
    Deck one = userDeck();
    Deck source = templateDeck();
    // Another size than the user's document, so that the call has to adapt the template first.
    source.presentation().pageSetup().setSize(720, 540);
    TemplateSlide choice;
    choice.slideKind = "contents";
    ASSERT_EQ(applyTemplateSlide(&one.presentation(), &one.on(1), &source.presentation(), choice), S_OK);
    // The template that was passed in is changed by the call: it now has the width of the user's
    // document.
    EXPECT_EQ(source.presentation().pageSetup().width(), 960);
    EXPECT_EQ(one.designs().count(), 2);
    EXPECT_EQ(one.on(1).design(), one.designs().item(2));
    // For "contents" the sixth layout of the template is taken, which leaves the slide without
    // placeholders.
    EXPECT_EQ(one.on(1).layout(), one.designs().item(2)->master().layout(6));
    EXPECT_EQ(placeholderFrames(&one.on(1)).size(), 0);
    choice.slideKind = "text";
    ASSERT_EQ(applyTemplateSlide(&one.presentation(), &one.on(2), &source.presentation(), choice), S_OK);
    // The design that came with slide 1 is found again and used for slide 2, though this slide is
    // of another kind.
    EXPECT_EQ(one.designs().count(), 2);
    EXPECT_EQ(one.on(2).design(), one.on(1).design());
    EXPECT_EQ(one.on(2).layout()->code(), LayoutObject);

    // The same template again changes nothing when the caller says so.
    choice.skipsSameTemplate = true;
    // Another kind than before, so without the skip the slide would have to change. The call still
    // reports success.
    choice.slideKind = "endPage";
    const std::string before = contentOf(one.presentation());
    EXPECT_EQ(applyTemplateSlide(&one.presentation(), &one.on(2), &source.presentation(), choice), S_OK);
    EXPECT_TRUE(contentOf(one.presentation()) == before);

    // The template has a single design, so there is no ninth one to take.
    choice.design = 9;
    EXPECT_EQ(applyTemplateSlide(&one.presentation(), &one.on(3), &source.presentation(), choice), E_FAIL);
    // Designs without a name of their template are never taken for another one.
    Deck plain = deck().slide();
    // Both designs lose their tags. Two empty names must not count as equal.
    plain.designs().item(1)->master().tags().clear();
    one.on(3).master()->tags().clear();
    // The colours are those of the template's design, which is in the document, too, so equal
    // colours alone must not be enough for a match.
    plain.designs().item(1)->master().setColorScheme(source.on(1).colorScheme());
    plain.designs().item(1)->setName("Other");
    EXPECT_EQ(findMatchingDesign(&one.presentation(), plain.designs().item(1)), nullptr);
}

TEST(Designs, copiesOfOneTemplateAreMerged)
{
    // Each case changes one thing in the third design, or nothing, before the merge. "designs" is
    // the count afterwards: 2 if the copies became one, 3 if they stayed apart.
    const struct {
        const char* name;
        std::function<void(Deck&)> prepare;
        int designs;
    } cases[] = {
        {"equal", [](Deck&) {}, 2},
        {"other colours", [](Deck& one) { setThemeSchemeColors(&one.designs().item(3)->master(), twelveColors()); }, 3},
        {"other background",
         [](Deck& one) { one.designs().item(3)->master().setColorMapping(SchemeColorMapping::light()); }, 3},
        {"other template",
         [](Deck& one) {
             setTemplateName(one.designs().item(3)->master().tags(), {"text", "8"});
         },
         3},
        {"no name",
         [](Deck& one) {
             // An index without a category is no full name, so this copy isn't taken for one of
             // the template.
             setTemplateName(one.designs().item(3)->master().tags(), {"", "20260001"});
         },
         3},
        {"other layouts",
         [](Deck& one) {
             // The layouts in use get a name that the other design doesn't have, so the slides
             // could not keep their layouts if the designs were merged.
             for (Design* design : {one.designs().item(2), one.designs().item(3)})
                 for (_Slide* slide : one.slides().range())
                     if (slide->design() == design)
                         slide->layout()->setName(design == one.designs().item(2) ? "A" : "B");
         },
         3},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        Deck one = userDeck();
        const Deck source = templateDeck();
        // Slides 2 and 3 each get a copy of their own, so both copies are in use and neither goes
        // merely for lack of slides.
        for (int number : {2, 3}) {
            Design* copy = one.designs().insertCopy(source.designs().item(1)->master());
            ASSERT_TRUE(copy);
            ASSERT_EQ(one.on(number).setDesign(*copy), S_OK);
        }
        test.prepare(one);
        ASSERT_EQ(mergeDuplicateDesigns(&one.presentation()), S_OK);
        EXPECT_EQ(one.designs().count(), test.designs);
        // The two slides share a design exactly when the copies were merged.
        EXPECT_EQ(one.on(2).design() == one.on(3).design(), test.designs == 2);
        // The user's own design stays out of the merge in all cases.
        EXPECT_NE(one.on(1).design(), one.on(2).design());
    }
}

TEST(Designs, untouchedTitleSlidesMakeRoom)
{
    // Each case does one thing to the first slide and tells whether the slide still goes. Another
    // page size doesn't count as a touch. Some cases change the master and not the slide, and that
    // is enough to keep it.
    const struct {
        const char* name;
        std::function<void(_Slide&)> touch;
        bool goes;
    } cases[] = {
        {"untouched", [](_Slide&) {}, true},
        {"of another form", [](_Slide& slide) { setPresentationScreenType(&slide.presentation(), StandardScreen); },
         true},
        {"typed into", [](_Slide& slide) { slide.shapes().item(1)->textFrame().textRange().setText("A"); }, false},
        {"moved", [](_Slide& slide) { slide.shapes().item(1)->setLeft(3); }, false},
        {"turned", [](_Slide& slide) { slide.shapes().item(1)->setRotation(3); }, false},
        {"coloured", [](_Slide& slide) { slide.background().item(1)->setFill(drawing::Fill()); }, false},
        {"drawn on", [](_Slide& slide) { slide.shapes().addLine(0, 0, 9, 9); }, false},
        {"with notes", [](_Slide& slide) { slide.setNotesText("Greet everybody"); }, false},
        {"with a transition",
         [](_Slide& slide) {
             SlideTransition transition;
             transition.entryEffect = 1;
             slide.setTransition(transition);
         },
         false},
        {"on a coloured master", [](_Slide& slide) { slide.master()->background().item(1)->setFill(drawing::Fill()); },
         false},
        {"of another design", [](_Slide& slide) { slide.master()->shapes().addLine(0, 0, 9, 9); }, false},
    };
    testApplication();
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        // A new document for each case, so that no touch reaches the next one.
        const std::shared_ptr<_Presentation> document = _Presentation::create();
        Deck one(document);
        // The new document brings a slide of its own, so there are three now, and two when the
        // first one goes.
        one.slide().slide();
        _Slide* first = &one.on(1);
        test.touch(*first);
        EXPECT_EQ(removeUntouchedTitleSlide(document.get(), 1), test.goes);
        EXPECT_EQ(one.slides().count(), test.goes ? 2 : 3);
        // The pointer may still be asked after the removal; isFree() then tells that the slide has
        // left the document.
        EXPECT_EQ(first->isFree(), test.goes);
    }
    const std::shared_ptr<_Presentation> fresh = _Presentation::create();
    Deck(fresh).slide();
    // The removal has to be one step as well, which a single undo takes back.
    expectWholeEdit(*fresh, "goes", [&] { return code(removeUntouchedTitleSlide(fresh.get(), 1)); });
    // One with another layout stands behind the title slide that has come.
    Deck one = deck().slide(LayoutBlank).slide().slide().slide();
    const _Slide* first = &one.on(1);
    EXPECT_FALSE(slideMatchesFreshSlide(&one.presentation(), 1)); // though it is as empty as its layout
    EXPECT_TRUE(removeUntouchedTitleSlide(&one.presentation(), 1));
    // This slide is not deleted: it has changed places and is now the second, and the call
    // returned true for that as well.
    EXPECT_EQ(first->index(), 2);
    // The document has four slides, so this number lies behind the last.
    EXPECT_FALSE(removeUntouchedTitleSlide(&one.presentation(), 5));
}

TEST(Themes, backgroundsAreKnownByTheirStyle)
{
    const Deck one = deck().slide();
    _Master* master = one.on(1).master();
    // The entries of these arrays belong together by their index: mapping, number and colour of
    // each standard style.
    const SchemeColorMapping mappings[] = {SchemeColorMapping::light(), SchemeColorMapping::light(),
                                           SchemeColorMapping::dark(), SchemeColorMapping::dark()};
    // The index follows the list of styles, the number has an order of its own in which the last
    // two are exchanged: index 2 is number 4 and index 3 is number 3.
    const int numbers[] = {1, 2, 4, 3};
    const drawing::Color::SchemeColor shown[] = {drawing::Color::Light1, drawing::Color::Light2, drawing::Color::Dark1,
                                                 drawing::Color::Dark2};
    for (int index = 0; index < 4; ++index) {
        // The mapping is set first, as it decides which theme colour the style ends in.
        master->setColorMapping(mappings[index]);
        master->background().item(1)->drawing().setStyle(standardBackgroundStyles()[index]);
        EXPECT_EQ(backgroundStyleIndex(master), index);
        EXPECT_EQ(backgroundStyleNumber(&one.on(1)), numbers[index]); // the slide follows its master
        // A pixel near the corner shows the background as it is painted, so the style is checked
        // by its effect and not just by its index.
        EXPECT_EQ(QColor(one.painted(1).pixel(5, 5)), QColor(themeColorNames(master)[shown[index]])) << index;
    }
    // A fill of its own is no style, even if its colour comes from the theme, so the number is 0.
    one.on(1).background().item(1)->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Dark2)));
    EXPECT_EQ(backgroundStyleNumber(&one.on(1)), 0);
    EXPECT_EQ(backgroundStyleIndex(nullptr), -1);
}

TEST(Themes, coloursAreSetAllTogether)
{
    Deck one = deck().slide().slide();
    QJsonArray colors = twelveColors();
    const QStringList before = themeColorNames(&one.on(1));
    // A text that is no colour and a null value, each put in the sixth place of a list that is
    // right otherwise.
    for (const QJsonValue& wrong : {QJsonValue("no colour"), QJsonValue()}) {
        QJsonArray list = colors;
        list[5] = wrong;
        EXPECT_EQ(setThemeSchemeColors(&one.on(1), list), E_FAIL);
    }
    QJsonArray eleven = colors;
    eleven.removeLast();
    EXPECT_EQ(setThemeSchemeColors(&one.on(1), eleven), E_FAIL);
    // The five good colours before the wrong one must not have been set either.
    EXPECT_EQ(themeColorNames(&one.on(1)), before);

    ASSERT_EQ(setThemeSchemeColors(&one.on(1), colors), S_OK);
    EXPECT_EQ(QJsonArray::fromStringList(themeColorNames(&one.on(1))), colors);
    // Both slides have the same master, but the colours were set for the first one alone.
    EXPECT_EQ(themeColorNames(&one.on(2)), before);
    // The key of the design is still made from the former colours, as the change went to the slide
    // and not to its master.
    EXPECT_EQ(themeColorKey(one.on(1).design()), before.join("") + "0");
}

TEST(Themes, fontListsNeedFontsForHeadings)
{
    const auto font = [](int use, const char* name) { return QVariantMap{{"use_type", use}, {"name", QString(name)}}; };
    // The uses are 1 and 3 for headings, 2 and 4 for texts; odd pairs are east Asian first, then
    // Latin. In the first case texts have no fonts and take those of the headings. In the second a
    // font without a use counts as 1, the empty name is passed over, and A wins over B because it
    // comes first. The third has no Latin font for headings, so nothing is set, and the number in
    // the list is no obstacle.
    const struct {
        QVariantList list;
        const char* fonts; // headings and texts, Latin and east Asian
    } cases[] = {
        {{font(1, "Song"), font(3, "Carlito")}, "Carlito Song Carlito Song"},
        {{QVariantMap{{"name", "Song"}}, font(3, ""), font(3, "A"), font(3, "B"), font(2, "Kai"), font(4, "C")},
         "A Song C Kai"},
        {{font(1, "Song"), font(2, "Kai"), font(4, "C"), 7}, "   "},
    };
    for (const auto& test : cases) {
        drawing::ThemeFontScheme scheme;
        // The expected text begins with a blank when all four fonts stay empty, and then the
        // function has to return false.
        EXPECT_EQ(applyFontListToScheme(test.list, scheme), test.fonts[0] != ' ');
        EXPECT_EQ((QStringList{scheme.majorFont().latinFont(), scheme.majorFont().eastAsianFont(),
                               scheme.minorFont().latinFont(), scheme.minorFont().eastAsianFont()})
                      .join(' '),
                  test.fonts);
    }
}

// In the window: what the user sees, and what his selection decides.
class ActiveDesigns : public HostFixture
{
protected:
    _Slide* slide(int number) const { return presentation().slides().item(number); }
    // A member, so that the file lasts as long as the test that uses its path.
    const TemplateFile night;
};

TEST_F(ActiveDesigns, templatesGoWhereTheUserWorks)
{
    TransactionTool& tool = presentation().transactionTool();
    const QString& path = night.file.localPath;
    // All blocks below start from this content, as takeBack() returns to it.
    const std::string before = contentOf(presentation());
    slide(2)->select();
    const auto isNight = [&](int number) { return slide(number)->design()->name() == "Night"; };
    // A single undo has to bring back the whole content, so this also proves that the edit before
    // it was one step.
    const auto takeBack = [&] {
        EXPECT_EQ(tool.undo(), S_OK);
        EXPECT_TRUE(contentOf(presentation()) == before);
    };

    ASSERT_EQ(applyDesignTemplate(path, "text", "5"), S_OK);
    EXPECT_FALSE(isNight(1));
    EXPECT_TRUE(isNight(2));
    EXPECT_EQ(slide(2)->tags().value(TagKey::templateIndex), "5");
    // The change of design has not moved the user to another slide.
    EXPECT_EQ(presentation().currentSlideNumber(), 2);
    takeBack();

    // Two slides that aren't neighbours, given in reverse order.
    presentation().selection().setSlides(SlideRange({slide(3), slide(1)}));
    ASSERT_EQ(applyDesignTemplate(path), S_OK);
    EXPECT_TRUE(isNight(1) && !isNight(2) && isNight(3));
    // No category and index were passed, so the slide keeps the template name that it had before.
    EXPECT_EQ(slide(1)->tags().value(TagKey::templateIndex), "20205081");
    takeBack();

    slide(2)->select();
    KMatchTemplateInfo file = night.file;
    file.fileType = 43; // its design takes the name that the service gives it
    file.tdx = "20260009";
    ASSERT_EQ(applyTemplateInfo(&presentation(), file, {}), S_OK);
    // The index is read from the design and not from the slide, so the name has reached the
    // master's tags as well.
    EXPECT_EQ(templateOf(slide(1)->design()).index, "20260009");
    // Only slide 2 is selected, but this function goes to the other two as well.
    EXPECT_TRUE(isNight(1) && isNight(2) && isNight(3));
    EXPECT_EQ(presentation().currentSlideNumber(), 2);
    // The step inside, which brings the design, has not left a name of its own in the list.
    EXPECT_EQ(tool.undoName(), stepName(Step::BeautifyDocument));
    takeBack();

    getActiveSubWindow()->setViewType(KxSubWindow::MasterView);
    presentation().selection().setMasterPage(slide(1)->master());
    ASSERT_EQ(applyDesignTemplate(path), S_OK);
    EXPECT_TRUE(isNight(1) && isNight(3));
    // The former master was selected and has been replaced, so the selection now shows the new
    // one.
    EXPECT_EQ(presentation().selection().masterPage(), slide(1)->master());
    takeBack();
    EXPECT_EQ(applyDesignTemplate(path + "x"), E_FAIL);

    // A design that no slide uses is replaced, too, in its place.
    Designs& designs = presentation().designs();
    // The new design comes first and has no slides. Its master is selected, so there is a design
    // to replace but no slide to give the new one to.
    presentation().selection().setMasterPage(&designs.add("Spare", 1)->master());
    const int count = designs.count();
    // The first turn replaces the spare design, the second one the template's design from the
    // first turn, through the other function.
    for (int turn = 0; turn < 2; ++turn) {
        const Design* former = designs.item(1);
        ASSERT_EQ(turn == 0 ? applyDesignTemplate(path) : applyTemplateInfo(&presentation(), night.file, {}), S_OK);
        EXPECT_TRUE(former->isFree());
        // One came and one went, and the new design stands at the index of the former.
        EXPECT_EQ(designs.count(), count);
        EXPECT_EQ(presentation().selection().masterPage(), &designs.item(1)->master());
        EXPECT_FALSE(isNight(1));
    }
}

TEST_F(ActiveDesigns, aFailureLeavesNoDesignBehind)
{
    // Both functions ask the selection which slides are meant, so it has to be set first.
    slide(2)->select();
    expectWholeEdit(presentation(), "slides", [&] { return applyDesignTemplate(night.file.localPath, "text", "5"); });
    expectWholeEdit(presentation(), "document", [&] { return applyTemplateInfo(&presentation(), night.file, {}); });
}

TEST_F(ActiveDesigns, themesAreToldToPages)
{
    const ThemeInfo info = getPresentationThemeInfo();
    ASSERT_EQ(info.colors.size(), 12);
    // The colours for pages have no '#', those from themeColorNames() have one.
    EXPECT_EQ("#" + info.colors[4], themeColorNames(slide(1))[4]);
    EXPECT_EQ(info.fontSchemeName, slide(1)->master()->fontScheme().name());
    EXPECT_EQ(info.isCustomFont, !info.fonts.isEmpty());
    drawing::ThemeFontScheme own;
    own.setName("Caladea"); // one of the application's
    slide(1)->master()->setFontScheme(own);
    // The name of the font scheme decides: under a name the application knows it is not custom,
    // and then no fonts are told.
    EXPECT_FALSE(getPresentationThemeInfo().isCustomFont);
    EXPECT_TRUE(getPresentationThemeInfo().fonts.isEmpty());
    own.setName("My fonts");
    // The font without a use serves east Asian headings and the other one Latin headings. Texts
    // get none of their own and take both over, as the "minor" entry below shows.
    applyFontListToScheme({QVariantMap{{"name", "Song"}}, QVariantMap{{"name", "Carlito"}, {"use_type", 3}}}, own);
    slide(1)->master()->setFontScheme(own);
    EXPECT_TRUE(getPresentationThemeInfo().isCustomFont);
    EXPECT_EQ(getPresentationThemeInfo().fonts["minor"].toMap(),
              (QVariantMap{{"latin", "Carlito"}, {"east_asian", "Song"}}));

    // The first number is the row, the second the column. Row 0 has the plain theme colours, and
    // row 1 the same ones with another brightness.
    EXPECT_EQ(themeColorAt(0, 4).getScheme(), drawing::Color::Accent1);
    EXPECT_EQ(themeColorAt(1, 4).getScheme(), drawing::Color::Accent1);
    EXPECT_NE(themeColorAt(1, 4).brightness(), 0);
    // A row that doesn't exist gives a colour without a value and not the nearest one.
    EXPECT_EQ(themeColorAt(9, 0), drawing::Color());
    EXPECT_EQ(currentViewBackgroundStyleNumber(), 1);
}

TEST_F(ActiveDesigns, layoutsAndNewSlidesAreOneStepEach)
{
    TransactionTool& tool = presentation().transactionTool();
    // Steps are counted from here, as the fixture may have made some already.
    const int steps = tool.undoCount();
    const int titleOnly = slide(1)->master()->layoutByCode(LayoutTitleOnly)->id();
    SlideRange inserted;
    ASSERT_EQ(insertNewSlideWithLayout(&presentation(), 1, titleOnly, &inserted), S_OK);
    // Given slide 1, the new one comes behind it and becomes slide 2, which is then the current
    // one.
    EXPECT_EQ(inserted.item(1), slide(2));
    EXPECT_EQ(slide(2)->layoutCode(), LayoutTitleOnly);
    EXPECT_EQ(presentation().currentSlideNumber(), 2);
    EXPECT_EQ(tool.undoName(), stepName(Step::NewSlide));
    ASSERT_EQ(changeSlidesLayout(&presentation(), presentation().slides().range(), titleOnly), S_OK);
    EXPECT_EQ(presentation().slides().range().layoutCode(), LayoutTitleOnly);
    EXPECT_EQ(tool.undoCount(), steps + 2);

    // No layout has this id, so both calls fail, and the count below shows that they leave no
    // step.
    EXPECT_EQ(changeSlidesLayout(&presentation(), presentation().slides().range(), 12345), E_FAIL);
    EXPECT_EQ(insertNewSlideWithLayout(&presentation(), 1, 12345), E_FAIL);
    // The document has this form already. S_FALSE says that nothing was to be done.
    EXPECT_EQ(setPresentationScreenType(&presentation(), WideScreen), S_FALSE);
    // The wide form is answered in the same way without a document, while any real change needs
    // one and fails.
    EXPECT_EQ(setPresentationScreenType(nullptr, WideScreen), S_FALSE);
    EXPECT_EQ(setPresentationScreenType(nullptr, PhoneScreen), E_FAIL);
    EXPECT_EQ(tool.undoCount(), steps + 2);
    ASSERT_EQ(setPresentationScreenType(&presentation(), PhoneScreen), S_OK);
    EXPECT_EQ(getSlideSize(&presentation()), QSizeF(414, 736));
    EXPECT_EQ(tool.undoCount(), steps + 3);

    NewSlidesChoice slides;
    slides.path = night.file.localPath;
    EXPECT_EQ(insertNewSlideFromFile(&presentation(), 1, slides), S_OK);
    // The slides from the file are one more step, however many parts the insertion has.
    EXPECT_EQ(tool.undoCount(), steps + 4);
}

// While a long step lets events pass, no other one can begin, and the document may even close.
TEST_F(ActiveDesigns, whatHappensInsideALongStepIsHarmless)
{
    // Both begin with S_OK, so the failures expected below also prove that the timer has run.
    HRESULT meanwhile = S_OK;
    HRESULT diagramMeanwhile = S_OK;
    const auto insertDiagram = [&] {
        return KPandoBeautifyDiagramTool::instance().insertDiagramFile(view().coreView(), night.file.localPath);
    };
    EXPECT_EQ(inStep(presentation(), Step::BeautifyDocument,
                     [&] {
                         // The timer is due at once but fires only when letEventsPass() handles
                         // events, so both calls come while the step is open.
                         QTimer::singleShot(0, [&] {
                             meanwhile = applyDesignTemplate(night.file.localPath);
                             diagramMeanwhile = insertDiagram();
                         });
                         EXPECT_TRUE(letEventsPass(presentation()));
                         // The step goes on after the events and can still change the document.
                         slide(1)->remove();
                         return S_OK;
                     }),
              S_OK);
    EXPECT_EQ(meanwhile, E_FAIL);
    EXPECT_EQ(diagramMeanwhile, E_FAIL);
    // The same call works after the step, so it was the open step that refused it before.
    EXPECT_EQ(insertDiagram(), S_OK);
    // Three slides less the one that was removed inside the step; the refused calls have added
    // nothing.
    EXPECT_EQ(presentation().slides().count(), 2);

    // What the user does meanwhile waits until the step is over.
    struct Pointer : QObject {
        bool eventFilter(QObject*, QEvent* event) override
        {
            hasMoved |= event->type() == QEvent::MouseMove;
            // The event goes on to the window; the filter merely notes that it has come.
            return false;
        }
        bool hasMoved = false;
    } pointer;
    turn(2);
    window().windowHandle()->installEventFilter(&pointer);
    // Makes the system send a mouse move, which then waits for someone to handle it.
    QCursor::setPos(window().mapToGlobal(QPoint(333, 333)));
    EXPECT_TRUE(letEventsPass(presentation()));
    // letEventsPass() has held the move back, and it arrives with the normal handling of events
    // below.
    EXPECT_FALSE(pointer.hasMoved);
    EXPECT_TRUE(waitUntil([&] { return pointer.hasMoved; }));

    const std::unique_ptr<_Presentation> closing = _Presentation::create();
    // The document closes while its events are handled, and the caller learns of it by the result.
    QTimer::singleShot(0, [&] { closing->close(); });
    EXPECT_FALSE(letEventsPass(*closing));

    // The timer's function shares the holder, so that it can destroy the document while the step
    // still runs. inStep() then has to return the failure without using the document again.
    const auto hidden = std::make_shared<std::unique_ptr<_Presentation>>(_Presentation::create());
    EXPECT_EQ(inStep(**hidden, Step::BeautifyDocument,
                     [&] {
                         QTimer::singleShot(0, [hidden] { hidden->reset(); });
                         return letEventsPass(**hidden) ? S_OK : E_FAIL;
                     }),
              E_FAIL);
}

TEST(DocEditGuard, editsStayWithoutAStepOfTheirOwn)
{
    Deck one = deck().slide();
    // Counted before the guard, to show that the edits under it add no step.
    const int steps = one.tool().undoCount();
    {
        const KDocEditGuard guard(one.presentation());
        one.slide().slide();
    }
    // The guard has closed what it opened, though the edits remain.
    EXPECT_EQ(one.tool().depth(), 0);
    EXPECT_EQ(one.tool().undoCount(), steps);
    EXPECT_EQ(one.slides().count(), 3);

    // The guard lives longer than its document here, so its destructor runs when the document is
    // gone and must not touch it.
    std::unique_ptr<_Presentation> gone = _Presentation::create();
    const KDocEditGuard guard(*gone);
    gone.reset();
}
