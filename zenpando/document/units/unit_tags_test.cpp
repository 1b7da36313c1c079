// What tags tell of shapes, slides and designs, and what features make of it.
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/contained_sets.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/design_indexes.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/slides/blank_templates.h"
#include "zenpando/document/slides/slide_diagrams.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/timeline_slides.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/document/units/model_types.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/document/units/unit_tags.h"

#include "host/document/shape.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// "category*index" on a shape as templates bring it, or on the master itself.
void markDesign(Design& design, const QString& category, const QString& index, bool onMaster = false)
{
    _Master& master = design.master();
    // With a marker the values then stand on the marker alone, so a test can tell from which of
    // the two places they were read.
    master.tags().clear();
    Tags* tags = &master.tags();
    if (!onMaster) {
        Shape* marker = master.shapes().addShape("rect", 0, 0, 1, 1);
        marker->setName("OVO_TEMPLATE");
        tags = &marker->tags();
    }
    tags->add(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
    tags->add(TagKey::templateCategory, category);
    tags->add(TagKey::templateIndex, index);
}

// Writes nested values as one string for comparing. Lists are joined by spaces without brackets
// and maps stand in braces, as in "{cat: index:1 tdx:0}". An empty value leaves nothing after its
// colon.
QString shown(const QVariant& value)
{
    if (value.type() == QVariant::List) {
        QStringList items;
        for (const QVariant& item : value.toList())
            items += shown(item);
        return items.join(' ');
    }
    if (value.type() != QVariant::Map)
        return value.toString();
    QStringList members;
    // QVariantMap is sorted by key, so the expected strings don't depend on the order in which
    // members were inserted.
    const QVariantMap map = value.toMap();
    for (auto member = map.begin(); member != map.end(); ++member)
        members += member.key() + ':' + shown(member.value());
    return '{' + members.join(' ') + '}';
}

} // namespace

TEST(ModelTypes, tellWhichFeatureMadeAShape)
{
    // The marker tag gets the value "flashPicture" in all cases that have one. Under
    // diagramModelType that value is the answer; for the timeline, placing picture and table tags
    // mere presence decides, and the value doesn't show. A ζ type without a marker has an empty
    // model, which differs from "invalid model type".
    const struct {
        QString type;
        QString tag;
        const char* model;
        DiagramType diagram;
    } cases[] = {
        {"d_l_f", "", "stripeEnum", DiagramType::None},
        {"l_h_f", "", "stripeEnum", DiagramType::Graphic},
        {"f", "", "invalid model type", DiagramType::None},
        {"h_f", "", "invalid model type", DiagramType::None},
        {"r_t", "", "normal", DiagramType::None},
        {"l_m_h_f", "", "normal", DiagramType::Graphic},
        {"ε_h_f", "", "numdgm", DiagramType::NumberDiagram},
        {"ε_l_h_f", "", "stripeEnum", DiagramType::Graphic},
        {"ζ_h_f", TagKey::diagramModelType, "flashPicture", DiagramType::Combination},
        {"ζ_h_f", "", "", DiagramType::Combination},
        {"m_h_f", TagKey::diagramModelType, "flashPicture", DiagramType::Graphic},
        {"l_h_f", TagKey::timelineIdInGroup, "timeline", DiagramType::TimelineItem},
        {"l_h_f", TagKey::placingPicture, "placingPicture", DiagramType::Graphic},
        {"l_h_f", TagKey::tableBeautify, "smartTable", DiagramType::Graphic},
    };
    for (const auto& one : cases) {
        Deck made = deck().slide().shape().tagged(TagKey::unitType, one.type);
        // Set in all cases, so that the differences come from the type and the marker tag alone.
        made.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
        if (!one.tag.isEmpty())
            made.tagged(one.tag, "flashPicture");
        drawing::AbstractShape* shape = getDrawingShape(&made.lastShape());
        EXPECT_EQ(shapeModelType(shape), one.model) << one.type.toStdString();
        EXPECT_EQ(diagramTypeOfShape(shape), one.diagram) << one.type.toStdString();
    }
    // The first shape has no tags and the second has a marker without a unit type or flag.
    Deck two = deck().slide().shape().shape().tagged(TagKey::placingPicture, "1");
    // The null in front and the untagged shape must not end the search: the list still answers
    // with the model of its last shape.
    const DrawingShapes shapes{nullptr, getDrawingShape(&two.shape(1, 1)), getDrawingShape(&two.shape(1, 2))};
    EXPECT_EQ(shapeModelType(shapes[1]), "invalid model type");
    EXPECT_EQ(shapesModelType(shapes), "placingPicture");
    // An empty list is "normal", whereas a single shape without tags is invalid.
    EXPECT_EQ(shapesModelType({}), "normal");
}

TEST(UnitTags, numbersOfRecognisedDiagrams)
{
    // The numbers go up from 19882022 in steps of seven. 19882715 is 693 = 99 * 7 above it and the
    // last one, 19882722 is 700 above and too far, and 19882023 is no multiple. Without a second
    // part, or with "x" there, the number reads as 0 and lies below the range.
    const std::pair<const char*, bool> cases[] = {
        {"diagram*19882022*l1-1", true}, {"a*19882715", true}, {"a*19882722", false},
        {"a*19882023", false},           {"19882022", false},  {"a*x", false}};
    for (const auto& [key, isRecognised] : cases)
        EXPECT_EQ(isAiDiagramId(key), isRecognised) << key;
}

TEST(UnitTags, templatesSayWhereTheirPicturesStand)
{
    KPandoBeautifyUnit unit(nullptr);
    // The rule is there for all kinds, so the cases also show that kinds other than 3 pay no heed
    // to it.
    unit.setTag(TagKey::fillAreaRule, "{\"fill_align\": \"RightBottom\"}");
    const struct {
        int kind;
        PictureFit fit;
        int alignment;
    } cases[] = {{-999, PictureFit::Show, 0},
                 {1, PictureFit::Fill, 0},
                 {2, PictureFit::Show, 0},
                 {3, PictureFit::ShowToo, AlignPictureRight | AlignPictureBottom},
                 {4, PictureFit::ShowToo, 0}};
    for (const auto& one : cases) {
        const ChipFill fill = readChipFillAreaRule(one.kind, unit);
        EXPECT_EQ(fill.fit, one.fit) << one.kind;
        EXPECT_EQ(fill.alignment, one.alignment) << one.kind;
    }
    // Valid JSON, but an array: it yields no member fill_align and thus no alignment.
    unit.setTag(TagKey::fillAreaRule, "[]");
    EXPECT_EQ(readChipFillAreaRule(3, unit).alignment, 0);
}

TEST(UnitTags, backgroundsHaveAnOrder)
{
    // "belt" wins although "frame" stands before it, so rank decides and not position. The number
    // in the list does no harm.
    EXPECT_EQ(slideBackgroundStyle("[\"frame\", \"belt\", 7]"), "belt");
    EXPECT_EQ(slideBackgroundStyle("[\"other\"]"), "general");
    // An object and a bare word are no lists of names and fall back to "general", as unknown names
    // do.
    EXPECT_EQ(slideBackgroundStyle("{\"belt\": 1}"), "general");
    EXPECT_EQ(slideBackgroundStyle("frame"), "general");
}

TEST(UnitTags, onlyTheLargestSetsStay)
{
    // {5} lies within {5, 6}, and {7} and {8} lie within {7, 8}. Of the equal sets 2 and 3 the one
    // with the higher key stays; they must not remove each other. The empty set goes too.
    std::map<int, std::set<int>> sets{{1, {5}}, {2, {5, 6}}, {3, {5, 6}}, {4, {}}, {5, {7}}, {6, {7, 8}}, {7, {8}}};
    removeContainedSets(sets);
    EXPECT_EQ(sets, (std::map<int, std::set<int>>{{3, {5, 6}}, {6, {7, 8}}}));
}

TEST(UnitTags, slidesTakeThemOver)
{
    Deck one = deck().slide().tagged("OVO_VQ_A", "old").tagged("other", "old").slide();
    // Tags go to what was made last: OVO_VQ_B to the second slide, the next two to its first
    // shape.
    one.tagged("OVO_VQ_B", "new").shape().tagged(TagKey::unitSubType, "h").tagged(TagKey::slideBackgroundType, "x");
    one.shape().tagged(TagKey::unitSubType, "j");
    _Slide* target = &one.on(1);
    _Slide* source = &one.on(2);
    expectWholeEdit(one.presentation(), "copy", [&] { return copySlideTags(target, source, true); });
    expectWholeEdit(one.presentation(), "clear", [&] { return clearBackgroundUnitTags(source); });

    // Copying a slide onto itself with clearing must return before the clearing, else OVO_VQ_B
    // would be lost.
    EXPECT_EQ(copySlideTags(source, source, true), S_OK);
    EXPECT_EQ(source->tags().value("OVO_VQ_B"), "new");
    // Called directly once more, so the checks below don't depend on what expectWholeEdit left
    // behind.
    EXPECT_EQ(copySlideTags(target, source, true), S_OK);
    // OVO_VQ_A was cleared and adds nothing, "other" is outside of the family and still "old", and
    // OVO_VQ_B came over as "new".
    EXPECT_EQ(target->tags().value("OVO_VQ_A") + target->tags().value("other") + target->tags().value("OVO_VQ_B"),
              "oldnew");
    EXPECT_EQ(clearBackgroundUnitTags(source), S_OK);
    // The first shape loses both tags. The second keeps its sub type "j", because the one that
    // goes is "h".
    EXPECT_EQ(one.shape(2, 1).tags().count(), 0);
    EXPECT_EQ(one.shape(2, 2).tags().count(), 1);
}

TEST(DesignIndexes, tellWhichDesignComesFromWhichTemplate)
{
    Deck one = deck().slide().slide();
    Design* first = one.designs().item(1);
    Design* second = one.designs().add("Second");
    Design* third = one.designs().add("Third");
    ASSERT_TRUE(second && third);
    // Without tags the first design counts as one of no template: empty category and index 0.
    ASSERT_EQ(first->master().tags().clear(), S_OK);
    // One design is marked through a shape and the other on its master, so both ways of reading
    // are met.
    markDesign(*second, "diagram", "7");
    markDesign(*third, "custom", "8", true);
    one.on(2).setDesign(*second);

    QVariantMap all;
    ASSERT_EQ(buildSlideDesignIndexes(&one.presentation(), &one.on(2), &all), S_OK);
    // Slide and design indexes count from 1, but slideDesignIdxs counts designs from 0 and has one
    // entry per slide: slide 1 uses design 0, slide 2 design 1.
    EXPECT_EQ(shown(all["slide"]), "{designIndex:2 slideIndex:2}");
    EXPECT_EQ(shown(all["slideDesignIdxs"]), "0 1");
    EXPECT_EQ(shown(all["designs"]), "{cat: index:1 tdx:0} {cat:diagram index:2 tdx:7} {cat:custom index:3 tdx:8}");
    // With a subcategory on the marker, the single build below reports an empty category and 0,
    // though category and index are still written there.
    second->master().shapes().item("OVO_TEMPLATE")->tags().add(TagKey::templateSubcategory, "19");
    QVariantMap single;
    ASSERT_EQ(buildSingleDesignIndexes(&one.on(2), &single), S_OK);
    // "designs" is a single map here and not a list, and designIndex is 1 although the map's own
    // index is 2.
    EXPECT_EQ(shown(single), "{designs:{cat: index:2 tdx:0} slide:{designIndex:1 slideIndex:2}}");
    EXPECT_EQ(buildSlideDesignIndexes(nullptr, &one.on(2), &all), E_FAIL);
    EXPECT_EQ(buildSingleDesignIndexes(nullptr, &all), E_FAIL);

    // "diagram*7" is in the list already: it moves behind "other" instead of standing there twice,
    // and "custom*8" isn't added.
    QVariantList keys{"diagram*7", "other"};
    EXPECT_EQ(collectDesignTemplateCatIdx(&one.presentation(), &keys), S_OK);
    EXPECT_EQ(shown(keys), "other diagram*7");
    // The slide has no category tag, so its key takes the default and becomes "diagram*5".
    one.on(1).tags().add(TagKey::templateIndex, "5");
    keys.clear();
    EXPECT_EQ(collectUsedTemplateCatIdx(&one.presentation(), 0, &keys), S_OK);
    EXPECT_EQ(shown(keys), "diagram*5 diagram*7");
    // The keys of the call before are still in the list, and their order turns round. The same
    // call on an empty list, further down, puts 5 before 7.
    EXPECT_EQ(collectUsedTemplateCatIdx(&one.presentation(), 1, &keys), S_OK);
    EXPECT_EQ(shown(keys), "diagram*7 diagram*5");
    keys.clear();
    EXPECT_EQ(collectUsedTemplateCatIdx(&one.presentation(), 1, &keys), S_OK);
    EXPECT_EQ(shown(keys), "diagram*5 diagram*7");

    QVariantMap info;
    // Slide 2 has no template index of its own; the design's doesn't stand in for it, and the
    // output stays empty.
    EXPECT_EQ(slideTemplateInfo(&one.presentation(), 2, &info), E_FAIL);
    EXPECT_TRUE(info.isEmpty());
    one.on(2).tags().add(TagKey::templateIndex, "9");
    EXPECT_EQ(slideTemplateInfo(&one.presentation(), 2, &info), S_OK);
    // tdx is the slide's own 9, masterTdx the 7 of its design.
    EXPECT_EQ(shown(info), "{cat:diagram index:2 masterCat:diagram masterTdx:7 slideType:text tdx:9}");
}

TEST(DesignIndexes, knowABlankTemplateThatIsAsItCame)
{
    Deck one = deck().slide();
    _Master& master = one.designs().item(1)->master();
    markDesign(*master.design(), "", "20205081");
    QVariantMap info;
    ASSERT_EQ(buildSingleDesignIndexes(&one.on(1), &info), S_OK);
    // The number of a blank template is told as blankTdx, while tdx stays 0 as for a design of no
    // template.
    EXPECT_EQ(shown(info["designs"]), "{blankTdx:20205081 cat: index:1 isOrgBlank:true tdx:0}");

    Shape* title = master.layout(2)->shapes().item(1);
    const QRectF frame = title->frame();
    // A frame that grows downwards by 50 is still the original, and so is a shift of 0.4 to the
    // side. A shift of 1 downwards or a width larger by 1 is not.
    const std::pair<QRectF, bool> frames[] = {{frame.adjusted(0, 0, 0, 50), true},
                                              {frame.adjusted(0.4, 0, 0.4, 0), true},
                                              {frame.adjusted(0, 1, 0, 1), false},
                                              {frame.adjusted(0, 0, 1, 0), false}};
    for (const auto& [changed, isOriginal] : frames) {
        title->setFrame(changed);
        // The number comes from the argument: the master is marked 20205081 but also passes as
        // 20205176.
        EXPECT_EQ(isOrgBlankTemplate(master, 20205176), isOriginal);
    }
    // Put back first, so that the two refusals below are due to the numbers and not to the last
    // changed frame.
    title->setFrame(frame);
    EXPECT_FALSE(isOrgBlankTemplate(master, 20184553));
    EXPECT_FALSE(isOrgBlankTemplate(master, 20187308));
    // One layout more than it came with is enough to make the template changed.
    ASSERT_TRUE(master.layout(1)->copyTo(master, -1));
    EXPECT_FALSE(isOrgBlankTemplate(master, 20205081));

    one.designs().add("Second");
    ASSERT_EQ(buildSlideDesignIndexes(&one.presentation(), &one.on(1), &info), S_OK);
    // In the list of designs the first one has neither blankTdx nor isOrgBlank, though its marker
    // is unchanged.
    EXPECT_EQ(shown(info["designs"].toList().first()), "{cat: index:1 tdx:0}");

    EXPECT_TRUE(isBlankTemplate("20184553"));
    // The number lacks its last digit: a mere beginning doesn't match.
    EXPECT_FALSE(isBlankTemplate("2020508"));
}

// The functions tested here take the current slide from the active document, which the fixture
// provides.
class TimelineSlides : public HostFixture
{
};

TEST_F(TimelineSlides, tellTheirPageWhatTheyHold)
{
    Tags& tags = getCurrentSlide()->tags();
    QVariantMap info;
    QString range;
    EXPECT_EQ(currentSlideTimelineInfo(&info), S_OK);
    // Missing tags are no failure; the page gets its members with empty values, and the range is
    // two empty bounds around a comma.
    EXPECT_EQ(shown(info), "{category: color: count: emphasis: emphasisId: tdx:}");
    EXPECT_EQ(currentSlideTimelineItemRange(&range), S_OK);
    EXPECT_EQ(range, ",");
    EXPECT_FALSE(hasTimelineType());

    tags.add(TagKey::timelineType, "1");
    tags.add(TagKey::timelineEmphasis, "2,3");
    // The template index is the number between "s" and "_", here 20205081.
    tags.add(TagKey::slideId, "s20205081_4");
    tags.add(TagKey::timelineMinimumItems, "3");
    tags.add(TagKey::timelineMaximumItems, "8");
    // Without a group code there is no diagram to name, so the key is empty.
    EXPECT_EQ(slideDiagramUnitKey(getCurrentSlide(), "custom"), "");
    tags.add(TagKey::diagramGroupCode, "l1-1");
    // The category in the key is the argument; currentSlideTimelineInfo below answers "diagram"
    // for the same slide.
    EXPECT_EQ(slideDiagramUnitKey(getCurrentSlide(), "custom"), "custom*20205081*l1-1*l*1");
    EXPECT_EQ(currentSlideTimelineInfo(&info), S_OK);
    EXPECT_EQ(shown(info), "{category:diagram color: count: emphasis:2,3 emphasisId:1 tdx:20205081}");
    EXPECT_EQ(currentSlideTimelineItemRange(&range), S_OK);
    EXPECT_EQ(range, "3,8");
    EXPECT_TRUE(hasTimelineType());
    EXPECT_FALSE(hasTimelineType(getActivePresentationSlide(2)));

    tags.add(TagKey::timelineEmphasisStyle, "4");
    expectWholeEdit(presentation(), "clear", clearCurrentSlideTimelineEmphasis);
    QVector<int> changed;
    EXPECT_EQ(changeTimelineStyle(&presentation(), 1, {}, &changed), E_FAIL);
    // Neither the clearing tried above nor the failed change of style leaves a trace in the
    // emphasis.
    EXPECT_EQ(tags.value(TagKey::timelineEmphasis), "2,3");
    EXPECT_EQ(changeTimelineEmphasis(&presentation(), getCurrentSlide(), {"1"}, ""), E_FAIL);
    fillDiagramRequestInfo(getCurrentSlide()->shapes().item(1), &info);
    EXPECT_EQ(info["unitType"].toString() + info["dgmItemCnt"].toString(), "0");
}
