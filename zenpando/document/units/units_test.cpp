// Slides read as units: what tags say of a shape, who is whose parent, and what is text of the user.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/placeholder.h"
#include "host/document/table.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A shape as templates make them.
Deck& unit(Deck& deck, const QString& type, const QString& index, const QString& group = "l1-1")
{
    // The flag makes the shape count as a unit whatever its type is; without it a lone "a" would
    // not.
    deck.shape(type).tagged(TagKey::unitType, type).tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
    // An empty index or group code writes no tag, which lets tests check the defaults.
    if (!index.isEmpty())
        deck.tagged(TagKey::unitIndex, index);
    return group.isEmpty() ? deck : deck.tagged(TagKey::diagramGroupCode, group);
}

// "type index [children]" of a unit and all below it.
QString treeOf(const KPandoBeautifyUnit& unit)
{
    // Children are printed in the order in which the unit holds them, so a comparison checks their
    // sorting too.
    QStringList below;
    for (const KPandoBeautifyUnit* child : unit.children())
        below += treeOf(*child);
    const QString self = unit.unitType() + ' ' + unit.unitIndex() + (unit.shape() ? "" : "*");
    return below.isEmpty() ? self : self + " [" + below.join(", ") + ']';
}

// Of all top-level units; * = made up.
QString treeOf(const KBeautifyUnitRoot& root)
{
    QStringList trees;
    // units() holds the units of all levels. Those with something in front of their letter, such
    // as "l_h" in "l_h_t", are printed by their parents and would appear twice.
    for (const KPandoBeautifyUnit* unit : root.units())
        if (unit->unitTypeWithoutLetter().isEmpty())
            trees += treeOf(*unit);
    return trees.join("; ");
}

QString treeOf(_Slide& slide)
{
    // Built anew from the tags at each call, so that grouping, deleting and undo show in the
    // result.
    KBeautifySlide units(&slide);
    units.buildUnits();
    return treeOf(units);
}

} // namespace

TEST(BeautifyTags, readLikeADocumentOrLikeAList)
{
    Deck one = deck().slide().shape();
    KPandoBeautifyTags inFile(one.lastShape().tags());
    KBeautifyTagsContainer inMemory;
    // The tags in the document and those in memory have to pass the same checks, since units use
    // both through KBeautifyTags.
    for (KBeautifyTags* tags : {static_cast<KBeautifyTags*>(&inFile), static_cast<KBeautifyTags*>(&inMemory)}) {
        EXPECT_EQ(tags->value("b", "none"), "none");
        // "b" is set twice: the second value replaces the first, so two tags remain and not three.
        for (const auto& [name, value] : {std::pair("a", "1"), std::pair("b", "2"), std::pair("b", "3")})
            EXPECT_EQ(tags->setValue(name, value), S_OK);
        EXPECT_EQ(tags->count(), 2);
        // Positions count from 0. One past the end or below 0 gives an empty string.
        EXPECT_EQ(tags->nameAt(1) + tags->valueAt(1), "b3");
        EXPECT_EQ(tags->nameAt(2) + tags->valueAt(-1), "");
        // Names are told apart by case.
        EXPECT_EQ(tags->value("B", "none"), "none");
        EXPECT_EQ(tags->remove("none"), S_OK);
        EXPECT_EQ(tags->setValue("empty", ""), S_OK);
    }
    // The one difference: in the document an empty value reads as a missing tag and gives way to
    // the default, while memory keeps it.
    EXPECT_EQ(inFile.value("empty", "none"), "none");
    EXPECT_EQ(inMemory.value("empty", "none"), "");
}

TEST(BeautifyTags, clearingKeepsWhatIsNotMeant)
{
    // The bare name "OVO_VQ" is outside of the family and OVO_VQ_SLIDE_ID is in it. The container
    // lists "OVO_VQ" before "other" although it was set later.
    const std::pair<TagsToClear, QString> cases[] = {
        {TagsToClear::All, ""}, {TagsToClear::Family, "OVO_VQ other"}, {TagsToClear::OutsideFamily, "OVO_VQ_SLIDE_ID"}};
    for (const auto& [which, left] : cases) {
        KBeautifyTagsContainer tags;
        for (const char* name : {"other", "OVO_VQ", "OVO_VQ_SLIDE_ID"})
            tags.setValue(name, "1");
        EXPECT_EQ(clearTags(tags, which), S_OK);
        QStringList names;
        for (int i = 0; i < tags.count(); ++i)
            names += tags.nameAt(i);
        EXPECT_EQ(names.join(' '), left);
    }
}

TEST(UnitTypes, lettersBelongToTheseSets)
{
    const struct {
        const char* letters;
        bool (*test)(const QString&);
    } cases[] = {{"h", isUnitTypeH},
                 {"mnopqδ", isDecorationUnitType},
                 {"lrmnopqδεζ", isGraphicUnitType},
                 {"hlrmnopqδεζ", isUnitTypeHOrGraphic},
                 {"dj", isUnitTypeDOrJ}};
    for (const auto& one : cases) {
        // A letter has to stand alone: an empty string must not pass as part of the set, nor "ll"
        // as a doubled member.
        EXPECT_FALSE(one.test(""));
        EXPECT_FALSE(one.test("ll"));
        // Goes through members and others alike, so a letter too many in a set fails as well.
        // Capital H and L are there because case counts.
        for (const QChar letter : QString("abcdefghijklmnopqrstuvwxyzHLαβγδεζηθ"))
            EXPECT_EQ(one.test(letter), QString(one.letters).contains(letter)) << one.letters << letter.unicode();
    }
    // The numbers are not plain alphabet positions: δ and ε stand between q and r, which makes r
    // 19 and w 24. x, ζ and strings that aren't one letter have -1.
    const std::pair<const char*, int> numbers[] = {{"a", 0},  {"q", 16}, {"δ", 17}, {"ε", 18}, {"r", 19},
                                                   {"w", 24}, {"x", -1}, {"ζ", -1}, {"", -1},  {"ab", -1}};
    for (const auto& [letter, number] : numbers)
        EXPECT_EQ(unitTypeLetterIndex(letter), number) << letter;
}

TEST(UnitTypes, unitsAnswerByTheirLastLetter)
{
    const struct {
        const char* letters;
        bool (KBeautifyUnitBase::*test)() const;
    } cases[] = {{"i", &KBeautifyUnitBase::isUnitTypeI},
                 {"x", &KBeautifyUnitBase::isUnitTypeX},
                 {"ab", &KBeautifyUnitBase::isUnitTypeAOrB},
                 {"dj", &KBeautifyUnitBase::isUnitTypeDOrJ},
                 {"α", &KBeautifyUnitBase::isUnitTypeAlpha},
                 {"β", &KBeautifyUnitBase::isUnitTypeBeta},
                 {"η", &KBeautifyUnitBase::isUnitTypeEta},
                 {"θ", &KBeautifyUnitBase::isUnitTypeTheta},
                 {"i", &KBeautifyUnitBase::isUnitTypeIWithSubTypeH},
                 {"lrmnopqδεζ", &KBeautifyUnitBase::isGraphicUnit},
                 {"hlrmnopqδεζ", &KBeautifyUnitBase::isTypeHOrGraphic},
                 {"abcdefgijkstuvwxαβηθ", &KBeautifyUnitBase::isGroupedElementUnit}};
    for (const auto& one : cases) {
        for (const QChar letter : QString("abcdefghijklmnopqrstuvwxαβδεζηθ")) {
            // Group code and sub type are filled in for all letters, so that the letter alone
            // decides the answer.
            UnitIdentity identity{QString("l_") + letter, "1_1"};
            identity.diagramGroupCode = "l1-1";
            identity.unitSubType = "h";
            const KPandoBeautifyUnit unit(nullptr, identity);
            EXPECT_EQ((unit.*one.test)(), QString(one.letters).contains(letter)) << one.letters << letter.unicode();
        }
    }
    // The same letters without a sub type or group code are refused, so those two tests need more
    // than the letter.
    EXPECT_FALSE(KPandoBeautifyUnit(nullptr, {"l_i", "1_1"}).isUnitTypeIWithSubTypeH());
    EXPECT_FALSE(KPandoBeautifyUnit(nullptr, {"l_a", "1_1"}).isGroupedElementUnit());
}

TEST(UnitTypes, containersCountTheirChildrenByKind)
{
    // The container decides how a child counts: "t" is an item under l or r but a plain "t" under
    // h, and r keeps "u" apart as dCnt.
    const struct {
        const char* containers;
        const char* child;
        const char* kind;
    } cases[] = {{"lmnopqδεζ", "t", "iCnt"}, {"h", "t", "t"},    {"h", "f", "f"},
                 {"r", "t", "iCnt"},         {"r", "u", "dCnt"}, {"r", "s", "s"}};
    for (const auto& one : cases) {
        for (const QChar container : QString(one.containers)) {
            KBeautifyUnitRoot root;
            // Two children belong to container 1 and one to container 2. Container 1 must count 2
            // and not 3, and the two containers made up for them give the letter count of 2.
            for (const char* index : {"1_1", "1_2", "2_1"})
                root.addUnit(std::make_unique<KPandoBeautifyUnit>(
                    nullptr, UnitIdentity{QString(container) + '_' + one.child, index}));
            EXPECT_EQ(root.findUnit(container, "1")->counter(one.kind), 2) << container.unicode() << one.child;
            EXPECT_EQ(root.letterCount(container), 2);
        }
    }
}

TEST(BeautifyUnit, answersWhatIsWrittenElseItsDefaults)
{
    // Without a shape the tags live in memory: reading gives defaults and setTag still works.
    KPandoBeautifyUnit bare(nullptr);
    EXPECT_EQ(bare.templateCategory(), "diagram");
    EXPECT_EQ(bare.layerLevel(), "1");
    EXPECT_EQ(bare.parentLayerLevel(), "");
    EXPECT_EQ(bare.unitIndex(), "1");
    EXPECT_EQ(bare.diagramUniqueId(), -1);
    EXPECT_EQ(bare.presetText(), "");
    // One by one and not zero by zero, so a ratio can still be formed from it.
    EXPECT_EQ(bare.pictureSize(), QSize(1, 1));
    EXPECT_EQ(bare.setTag("OVO_VQ_UNIT_HIGHLIGHT", "1"), S_OK);
    EXPECT_TRUE(bare.isHighlightUnit());

    // The unit id deliberately disagrees with the type, and there is no index tag.
    Deck one = deck().slide().shape().tagged(TagKey::unitType, "l_h_t").tagged(TagKey::unitId, "x*l_t*2_3");
    KPandoBeautifyUnit item(&one.lastShape());
    // The default index has a 1 for each of the three parts of the type; the 2_3 in the unit id
    // isn't used.
    EXPECT_EQ(item.unitIndex(), "1_1_1");
    // Letter "t", prefix "l" and the type without its letter "l_h", joined.
    EXPECT_EQ(item.unitTypeLetter() + item.unitTypePrefix() + item.unitTypeWithoutLetter(), "tll_h");
    EXPECT_TRUE(item.isTypePrefixGraphic());
    EXPECT_FALSE(item.isGraphicUnit());
    // Taken from the written id by dropping the last part of type and index: l_t becomes l, 2_3
    // becomes 2. fullUnitId instead puts together slide id, type and index and leaves the written
    // id aside.
    EXPECT_EQ(item.parentFullUnitId(true), "x*l*2");
    EXPECT_EQ(item.fullUnitId(), QString("%1*l_h_t*1_1_1").arg(one.on(1).id()));
    item.setUnitIndex("1_4_1");
    // For 1_4_1 the leaf is 1, the top 1 and the parent 1_4; the string is these joined without
    // separators.
    EXPECT_EQ(item.unitIndex() + item.leafIndex() + item.topIndex() + item.parentIndex(), "1_4_1111_4");
    // setUnitIndex changes the unit alone. Whoever wants the index in the document has to set the
    // tag.
    EXPECT_EQ(one.lastShape().tags().value(TagKey::unitIndex), "");
}

TEST(BeautifyUnit, theFlagDecidesElseTheType)
{
    // A flag other than "#vq#" rules the shape out even with a good type. An empty flag is as good
    // as none and leaves it to the type, where "l_a" and "h" count but a lone "a" doesn't.
    const struct {
        const char* flag;
        const char* type;
        bool isUnit;
    } cases[] = {{"#vq#", "", true}, {"#VQ#", "l", false}, {"", "l_a", true}, {"", "h", true}, {"", "a", false}};
    for (const auto& one : cases) {
        Deck made = deck().slide().shape().tagged(TagKey::beautifyFlag, one.flag).tagged(TagKey::unitType, one.type);
        EXPECT_EQ(KPandoBeautifyUnit(&made.lastShape()).isBeautifyUnit(), one.isUnit) << one.flag << one.type;
    }
}

TEST(BeautifySlide, missingParentsAreMadeUp)
{
    Deck one = deck().slide();
    // No flag and no type: it must not appear in the tree, but it does take the first shape index.
    one.shape("plain");
    unit(one, "a", "", "");
    // 1_10 is added before 1_9, and as text it would also sort before it; the tree must still put
    // 9 first, by number.
    unit(one, "l_h_f", "1_10_1");
    unit(one, "l_h_f", "1_9_1");
    unit(one, "l_h_t", "1_9_1");
    EXPECT_EQ(treeOf(one.on(1)), "a 1; l 1* [l_h 1_9* [l_h_f 1_9_1, l_h_t 1_9_1], l_h 1_10* [l_h_f 1_10_1]]");

    KBeautifySlide slide(&one.on(1));
    slide.buildUnits();
    KPandoBeautifyUnit* list = slide.findUnit("l", "1");
    ASSERT_TRUE(list);
    EXPECT_EQ(list->counter("iCnt"), 2);
    // The last argument says whether to look below the direct children. l_h_t is two levels down,
    // so true finds it and false doesn't.
    EXPECT_EQ(list->findChild("l_h", "1_9", false)->counter("f"), 1);
    EXPECT_EQ(list->findChild("l_h_t", "1_9_1", true)->shape(), &one.shape(1, 5));
    EXPECT_EQ(list->findChild("l_h_t", "1_9_1", false), nullptr);
    // The first leaf follows the sorted tree: it belongs to item 1_9, which was added second.
    EXPECT_EQ(list->firstLeafUnit()->unitType(), "l_h_f");
    EXPECT_EQ(list->shapes().size(), 3U);
    // The made-up list has no tags of its own and gets the group code from the units below it.
    EXPECT_EQ(list->diagramGroupCode(), "l1-1");
    EXPECT_EQ(slide.letterCount("l"), 1);
    // The two stars in a row enclose the empty template index. A key that ends before the index
    // finds nothing.
    EXPECT_EQ(slide.findUnitByKey("diagram**l1-1*l_h*1_10", false)->children().size(), 1U);
    EXPECT_EQ(slide.findUnitByKey("diagram**l1-1*l_h", false), nullptr);
    EXPECT_EQ(slide.findChildUnits("l_h", "1_9", "").size(), 2U);
    EXPECT_TRUE(slideHasGraphicUnit(&one.on(1)));
}

// Copies of shapes carry the tags of their originals.
TEST(BeautifySlide, noTwoUnitsHaveOneIndex)
{
    // A doubled l_t moves from 1_2 to 1_3, but a doubled l_h_t 1_2_1 becomes 1_3_1: the copy gets
    // a new item of its own. Lists with different group codes stay apart, so the k list becomes 2
    // and takes its child along, whatever the order of the shapes. Under r, different letters may
    // share an index. Under "a" the child is dropped, though the parent is made up.
    const struct {
        QVector<std::array<QString, 3>> units; // type, index, group code
        const char* tree;
    } cases[] = {
        {{{"l_t", "1_2", "g"}, {"l_t", "1_2", "g"}}, "l 1* [l_t 1_2, l_t 1_3]"},
        {{{"l_h_t", "1_2_1", "g"}, {"l_h_t", "1_2_1", "g"}}, "l 1* [l_h 1_2* [l_h_t 1_2_1], l_h 1_3* [l_h_t 1_3_1]]"},
        {{{"l", "1", "g"}, {"l", "1", "k"}, {"l_t", "1_1", "k"}, {"l_t", "1_1", "g"}}, "l 1 [l_t 1_1]; l 2 [l_t 2_1]"},
        {{{"r_t", "1_1", "g"}, {"r_u", "1_1", "g"}, {"r_s", "1_2", "g"}}, "r 1* [r_t 1_1, r_u 1_1, r_s 1_2]"},
        {{{"a_b", "1_1", "g"}}, "a 1*"}, // only containers have children
    };
    for (const auto& one : cases) {
        Deck made = deck().slide();
        for (const auto& [type, index, group] : one.units)
            unit(made, type, index, group);
        EXPECT_EQ(treeOf(made.on(1)), one.tree);
    }
}

TEST(BeautifySlide, diagramModelsLeaveCombinationsAlone)
{
    for (const auto use : {KBeautifyUnitRoot::Use::Slide, KBeautifyUnitRoot::Use::DiagramModel}) {
        KBeautifyUnitRoot root(use);
        UnitIdentity child{"ζ_a", "1_1"};
        child.diagramModelType = "model";
        root.addUnit(std::make_unique<KPandoBeautifyUnit>(nullptr, child));
        const bool isSlide = use == KBeautifyUnitRoot::Use::Slide;
        // Both uses make up the parent ζ. For a diagram model it gets neither the child nor the
        // child's model type.
        EXPECT_EQ(root.findUnit("ζ", "1")->children().size(), isSlide ? 1U : 0U);
        EXPECT_EQ(root.findUnit("ζ", "1")->diagramModelType(), isSlide ? "model" : "");
    }
}

TEST(BeautifySlide, brokenTagsNeitherHangNorCrash)
{
    KBeautifyUnitRoot root;
    // A type and an index of 50001 levels each. The unit count of 1 shows that no parents are made
    // up for it, which would mean one per level.
    root.addUnit(std::make_unique<KPandoBeautifyUnit>(
        nullptr, UnitIdentity{QString("l_").repeated(50000) + 'l', QString("1_").repeated(50000) + '1'}));
    EXPECT_EQ(root.units().size(), 1U);
    // The index is the largest int, so there is no next free number to move duplicates to. The
    // 1000 units are still kept: with the first unit and one made-up list that is 1002.
    for (int i = 0; i < 1000; ++i)
        root.addUnit(std::make_unique<KPandoBeautifyUnit>(nullptr, UnitIdentity{"l_t", "1_2147483647"}));
    EXPECT_EQ(root.units().size(), 1002U);
    // Empty parts, a negative number and a letter as index. There is no expected result beyond
    // getting through.
    for (const char* type : {"_", "__", "l__t", "_t"})
        root.addUnit(std::make_unique<KPandoBeautifyUnit>(nullptr, UnitIdentity{type, "x_-5_"}));
}

TEST(BeautifySlide, staysTheSameOverSavingGroupingAndUndo)
{
    Deck one = deck().slide();
    unit(one, "l_h_f", "1_1_1");
    unit(one, "l_h_f", "1_2_1");
    unit(one, "a", "1", "");
    const QString tree = treeOf(one.on(1));
    // The tree has to come from the document alone, so reading it after saving gives the same one.
    EXPECT_EQ(treeOf(one.reopened().on(1)), tree);

    one.tool().begin();
    ShapeRange({&one.shape(1, 1), &one.shape(1, 2)}).group();
    one.tool().commit("Group");
    // The group and the shape "a"; the two items are no longer shapes of the slide itself, yet the
    // units inside of the group must still be found.
    EXPECT_EQ(one.on(1).shapes().count(), 2);
    KBeautifySlide grouped(&one.on(1));
    grouped.buildUnits();
    EXPECT_EQ(grouped.findUnit("l", "1")->shapes().size(), 2U);

    // Takes the group apart again before the next step, which needs the second item as a shape of
    // the slide.
    one.tool().undo();
    one.tool().begin();
    one.shape(1, 2).remove();
    one.tool().commit("Delete");
    // The item of the deleted shape goes with it; no made-up parent stays behind for 1_2.
    EXPECT_EQ(treeOf(one.on(1)), "l 1* [l_h 1_1* [l_h_f 1_1_1]]; a 1");
    one.tool().undo();
    EXPECT_EQ(treeOf(one.on(1)), tree);
}

TEST(BeautifySlide, aTemplateMadeByHandComesBackAsTheSameTree)
{
    Deck one = deck().slide();
    unit(one, "a", "1", "");
    for (const QString item : {"1_1_1", "1_2_1"})
        for (const QString type : {"l_h_x", "l_h_a", "l_h_f"})
            unit(one, type, item);
    // A picture isn't made by unit(), so it gets its tags here, without a group code.
    one.picture(plainImage(Qt::red)).tagged(TagKey::unitType, "d").tagged(TagKey::unitIndex, "1");
    one.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
    // Added in the wrong order; in the tree 1_1 stands first. Units with the same index, such as
    // x, a and f, keep the order of their shapes.
    unit(one, "m_t", "1_2", "m1");
    unit(one, "m_t", "1_1", "m1");
    const QString tree = treeOf(one.on(1));
    EXPECT_EQ(tree, "a 1; l 1* [l_h 1_1* [l_h_x 1_1_1, l_h_a 1_1_1, l_h_f 1_1_1], "
                    "l_h 1_2* [l_h_x 1_2_1, l_h_a 1_2_1, l_h_f 1_2_1]]; d 1; m 1* [m_t 1_1, m_t 1_2]");

    KBeautifySlide slide(&one.on(1));
    slide.buildUnits();
    for (KPandoBeautifyUnit* unit : slide.units()) {
        // Made-up units have no shape that could carry the tags.
        if (!unit->shape())
            continue;
        // Writing back what was read must change nothing, otherwise the tree would drift with each
        // round.
        unit->setTag(TagKey::unitType, unit->unitType());
        unit->setTag(TagKey::unitIndex, unit->unitIndex());
    }
    EXPECT_EQ(treeOf(one.on(1)), tree);
    EXPECT_EQ(treeOf(one.reopened().on(1)), tree);
}

// Also on a slide that isn't the current one: the table is that of the unit.
TEST(BeautifySlide, aHighlightedTableWithoutHeadCountsAsItem)
{
    // With the emphasis the table of one column turns into "i", while the one of three columns
    // stays "β".
    for (const int columns : {1, 3}) {
        Deck one = deck().slide();
        Shape* table = one.on(1).shapes().addTable(3, columns, 10, 10, 300, 100);
        ASSERT_TRUE(table);
        table->tags().add(TagKey::unitType, "β");
        table->tags().add(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
        EXPECT_EQ(treeOf(one.on(1)), "β 1");
        table->tags().add(TagKey::tableEmphasis, "{1}");
        EXPECT_EQ(treeOf(one.on(1)), columns == 1 ? "i 1" : "β 1");
    }
}

TEST(BeautifySlide, readsItsOwnTagsAndThoseOfItsMaster)
{
    Deck one = deck().slide();
    KBeautifySlide slide(&one.on(1));
    EXPECT_EQ(slide.templateCategory(), "diagram");
    // -1 says that there is no count. A count that is no number gives 0 instead, as "many" does
    // below.
    EXPECT_EQ(slide.itemCount(), -1);
    EXPECT_FALSE(slide.isBeautifySlide());
    EXPECT_EQ(slide.setBeautifyFlag(), S_OK);
    EXPECT_TRUE(slide.isBeautifySlide());
    // Another category outweighs the flag, which is still set.
    slide.setTemplateCategory("theirs");
    EXPECT_FALSE(slide.isBeautifySlide());
    slide.setTag(TagKey::slideItemCount, "many");
    EXPECT_EQ(slide.itemCount(), 0);

    _Master& master = *one.on(1).master();
    master.tags().clear();
    EXPECT_FALSE(slide.isBeautifyMaster());
    // A master without the exact flag isn't written to. "#VQ#" in capitals doesn't count either.
    EXPECT_EQ(slide.setMasterTemplateIndex("7"), E_FAIL);
    master.tags().add(TagKey::beautifyFlag, "#VQ#");
    EXPECT_FALSE(slide.isBeautifyMaster());
    master.tags().add(TagKey::beautifyFlag, "#vq#");
    EXPECT_EQ(slide.setMasterTemplateIndex("7"), S_OK);
    EXPECT_EQ(slide.masterTemplateIndex(), "7");
    Shape* marker = master.shapes().addShape("rect", 0, 0, 1, 1);
    // As soon as a shape of this name exists, it is read in place of the master: the index is
    // empty although the master still holds 7.
    marker->setName("OVO_TEMPLATE");
    EXPECT_EQ(slide.masterTemplateIndex(), "");
    // Writing goes to the same place as reading. The flag on the master is enough; the marker has
    // none.
    EXPECT_EQ(slide.setMasterTemplateCategory("custom"), S_OK);
    EXPECT_EQ(marker->tags().value(TagKey::templateCategory), "custom");

    // Without a slide the tags are kept in memory and the type is the default.
    KBeautifySlide none(nullptr);
    none.buildUnits();
    EXPECT_EQ(none.setTag("a", "b"), S_OK);
    EXPECT_EQ(none.tagValue("a"), "b");
    EXPECT_EQ(none.slideType(), "text");
}

TEST(BeautifySlide, theKindComesFromItsLayoutAndTitles)
{
    // The title and section layouts decide by themselves. LayoutTitleOnly makes a title slide when
    // both "a" and "b" are there; with "a" alone it is text.
    const struct {
        int layout;
        const char* units;
        const char* kind;
    } cases[] = {{LayoutTitle, "", "title"},       {LayoutSectionHeader, "a", "sectionTitle"},
                 {LayoutTitle, "ab", "title"},     {LayoutSectionHeader, "ab", "sectionTitle"},
                 {LayoutTitleOnly, "ab", "title"}, {LayoutTitleOnly, "a", "text"},
                 {LayoutBlank, "", "text"}};
    for (const auto& one : cases) {
        Deck made = deck().slide(one.layout);
        for (const char letter : QByteArray(one.units))
            unit(made, QString(QLatin1Char(letter)), "", "");
        EXPECT_EQ(slideTypeOf(&made.on(1)), one.kind) << one.layout << one.units;
    }
    Deck text = deck().slide();
    unit(text, "f", "", "");
    EXPECT_EQ(KBeautifySlide(&text.on(1)).textBodyShape(), &text.shape(1, 1));
    unit(text, "l", "", "");
    EXPECT_EQ(KBeautifySlide(&text.on(1)).textBodyShape(), &text.shape(1, 1)); // the body stands before the diagram
    // With the diagram behind it in the order of shapes, the text is no body any more.
    text.shape(1, 2).zOrder(Shape::ToBack);
    EXPECT_EQ(KBeautifySlide(&text.on(1)).textBodyShape(), nullptr);
}

TEST(BeautifyUnit, exampleTextIsNoContentOfTheUser)
{
    // The text has two spaces and the example one; they still count as the same.
    Deck one = deck().slide().textBox("Your  title").tagged(TagKey::unitPresetText, "Your title");
    one.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue).tagged(TagKey::unitType, "a");
    const KPandoBeautifyUnit title(&one.lastShape());
    EXPECT_FALSE(title.hasUserContent(false, false));
    EXPECT_EQ(title.unitText(), "");
    one.text("your title");
    // The text now differs from the example in case alone. The second argument decides whether
    // that makes it the user's own: false says yes, true says no.
    EXPECT_TRUE(title.hasUserContent(false, false));
    EXPECT_FALSE(title.hasUserContent(false, true));
    EXPECT_EQ(title.unitText(), "your title");
    EXPECT_EQ(title.textLength(), 10);
    one.text("目录");
    EXPECT_TRUE(title.hasUserContent(true, true));
}

TEST(BeautifyUnit, textsOfPartsAndOfSeveralShapes)
{
    Deck one = deck().slide().textBox("first\rsecond");
    Shape* text = &one.lastShape();
    one.textBox("third");
    Shape* other = &one.lastShape();

    // Both ends belong to the range: 0 to 4 is "first", 5 is the paragraph mark, and "second"
    // begins at 6.
    const auto range = [](int start, int end, bool split = false) {
        BeautifyTextRange made;
        made.start = start;
        made.end = end;
        made.split = split;
        return made;
    };
    KPandoBeautifyUnit part(nullptr);
    part.setTextHost(text);
    // The range marked as split ends its paragraph, so a break comes before "seco": 5 + 1 + 4 = 10
    // characters.
    part.setTextRanges({range(0, 4, true), range(6, 9)});
    EXPECT_EQ(part.unitText(), "first\rseco");
    EXPECT_EQ(part.textLength(), 10);
    // A range that ends before it starts makes the whole text empty, not just its own part.
    part.setTextRanges({range(0, 4), range(6, 5)});
    EXPECT_EQ(part.unitText(), "");

    KPandoBeautifyUnit own(text);
    BeautifyUnitExtInfo info;
    info.shapeIds = {text->id()};
    // The last character is at 11; an end of 12 is cut to the text and gives 6 characters.
    info.paragraphs = {{range(6, 12)}};
    own.setExtInfo(info, ExtInfoState::OneShape);
    EXPECT_EQ(own.unitText(), "second");
    EXPECT_EQ(own.textLength(), 6);

    KPandoBeautifyUnit several(nullptr);
    // The unit has no shape, so the ids need the page to be looked up on.
    several.setPage(&one.on(1));
    // No shape has the id 4711. Its place isn't skipped: it adds an empty text, which gives the
    // two breaks in a row before "third".
    info.shapeIds = {text->id(), 4711, other->id()};
    info.paragraphs = {{range(0, 12)}, {}, {range(0, 5)}};
    several.setExtInfo(info, ExtInfoState::SeveralShapes);
    EXPECT_EQ(several.unitText(), "first\rsecond\r\rthird");
    // Read as part of one shape, the same information ends before the text of the last shape.
    several.setExtInfo(info, ExtInfoState::PartOfShape);
    EXPECT_EQ(several.unitText(), "first\rsecond\r");
}

TEST(BeautifyUnit, knowsItsPlaceholder)
{
    Deck one = deck().slide(LayoutSectionHeader);
    // A plain shape behind the placeholders of the layout must be neither body nor footer.
    one.shape();
    QStringList found;
    for (Shape* shape : one.on(1).shapes().range()) {
        const KPandoBeautifyUnit unit(shape);
        found += unit.isBodyPlaceholder() ? "body" : unit.isHostValueInRange() ? "footer" : "other";
    }
    EXPECT_EQ(found.join(' '), "other body other");
}

TEST(BeautifyUnit, knowsItsPicture)
{
    Deck one = deck().slide().picture(plainImage(Qt::red, 96, 48)).at(0, 0, 100, 50);
    const KPandoBeautifyUnit picture(&one.lastShape());
    EXPECT_TRUE(picture.isPictureFillShape());
    EXPECT_EQ(picture.shapeWidth(), 352);
    EXPECT_EQ(picture.shapeHeight(), 176);
    // The picture is twice as wide as high. The remainder allows for an odd width, where half of
    // it is rounded down: 97 would go with 48.
    EXPECT_EQ(picture.pictureSize().width(), 2 * picture.pictureSize().height() + picture.pictureSize().width() % 2);
}

TEST(RecognizedUnits, becomeUnitsLikeThoseOfTemplates)
{
    Deck one = deck().slide().shape("first").tagged("theirs", "1").shape("second").tagged(TagKey::unitSubType, "old");
    RecognizedDiagram diagram;
    diagram.groups = {{{"l_t", "1_1", one.shape(1, 1).id(), "h"}}, {{"l_t", "1_2", one.shape(1, 2).id(), {}}}};
    // One names a shape that isn't there, the other has no type. Tagging must pass over both and
    // still succeed.
    diagram.others = {{"l_s", "1_3", 4711, {}}, {"", "1", one.shape(1, 1).id(), {}}};

    // Without tags, for as long as the recogniser knows.
    KBeautifySlide slide(&one.on(1));
    // The position counts from 0 and picks the group. The pointer leads into diagram, which has to
    // live as long as it is used.
    slide.buildRecognizedUnits([&](Shape& shape) { return &diagram.groups[size_t(shape.zOrderPosition())][0]; });
    EXPECT_EQ(treeOf(slide), "l 1* [l_t 1_1, l_t 1_2]");
    EXPECT_EQ(slide.findUnit("l_t", "1_1")->templateIndex(), "19882022");
    // The made-up list has no recognition of its own and takes the version from its items.
    EXPECT_EQ(slide.findUnit("l", "1")->tagVersion(), "2.0");

    // One that only knows the place leaves the rest to the tags.
    Deck tagged = deck().slide().shape().tagged(TagKey::unitType, "a").tagged(TagKey::templateIndex, "7");
    // Type and shape are left open and the index alone is known: type "a" and template index 7
    // then come from the tags, the 3 from here.
    RecognizedUnit place{{}, "3", -1, {}};
    KBeautifySlide other(&tagged.on(1));
    other.buildRecognizedUnits([&](Shape&) { return &place; });
    ASSERT_TRUE(other.findUnit("a", "3"));
    EXPECT_EQ(other.findUnit("a", "3")->templateIndex(), "7");
    other.addUnitsForUnitId(QString("%1*a*1").arg(tagged.on(1).id()), "b", "2");
    EXPECT_EQ(other.findUnit("b", "2")->shape(), &tagged.lastShape());

    EXPECT_EQ(tagRecognizedDiagram(one.on(1), diagram, RecognizedBy::LocalRules), S_OK);
    EXPECT_EQ(treeOf(one.on(1)), "l 1* [l_t 1_1, l_t 1_2]");
    const Tags& first = one.shape(1, 1).tags();
    EXPECT_EQ(first.value(TagKey::unitId), "diagram19882022_2*l_t*1_1");
    EXPECT_EQ(first.value(TagKey::tagVersion), "2.0");
    // Both shapes get the same seven tags, and the first has its sub type as the eighth. So
    // "theirs" is gone, as is the old sub type of the second shape.
    EXPECT_EQ(first.count(), 8);
    EXPECT_EQ(one.shape(1, 2).tags().count(), 7); // without sub type
    EXPECT_EQ(tagRecognizedDiagram(one.on(1), diagram, RecognizedBy::Service), S_OK);
    // Tagging again replaces the version 2.0 of the local rules and adds a diagram version.
    EXPECT_EQ(first.value(TagKey::tagVersion) + first.value(TagKey::diagramVersion), "3.03");
}

TEST(SlideKinds, areFoundByTheirTags)
{
    Deck one = deck().slide().tagged(TagKey::slideType, "contents").tagged(TagKey::slideItemCount, "4");
    one.slide().tagged(TagKey::slideType, "contents").tagged(TagKey::slideItemCount, "5");
    one.slide().tagged(TagKey::slideType, "title").tagged(TagKey::slideItemCount, "x");
    one.slide().tagged(TagKey::slideType, "Title").tagged("other", "1");
    _Presentation* presentation = &one.presentation();
    EXPECT_EQ(findSlideOfType(presentation, "contents"), &one.on(1));
    // With a count the search goes on past slide 1, which has the type but holds 4. Without one
    // the first slide of the type is taken.
    EXPECT_EQ(findSlideOfType(presentation, "contents", 5), &one.on(2));
    EXPECT_EQ(findSlideOfType(presentation, "contents", 6), nullptr);
    // The title slide is found although its count "x" isn't 6: for this type the count is no
    // condition.
    EXPECT_EQ(findSlideOfType(presentation, "title", 6), &one.on(3));
    EXPECT_EQ(slideItemCount(presentation, 2), 5);
    EXPECT_EQ(slideItemCount(presentation, 3), 0);
    // A slide that doesn't exist has 0 items, the same as one whose count can't be read.
    EXPECT_EQ(slideItemCount(presentation, 9), 0);
    EXPECT_TRUE(isTitleSlide(&one.on(3)));
    // "Title" with a capital is another type.
    EXPECT_FALSE(isTitleSlide(&one.on(4)));
    EXPECT_EQ(removeSlideFamilyTags(&one.on(4)), S_OK);
    // The type tag went, "other" stayed.
    EXPECT_EQ(one.on(4).tags().count(), 1);
    EXPECT_EQ(removeSlideFamilyTags(nullptr), E_FAIL);
}

TEST(SlideKinds, aPresentationIsBlankUntilItIsUsed)
{
    testApplication();
    const std::unique_ptr<_Presentation> fresh = _Presentation::create();
    EXPECT_TRUE(isBlankPresentation(fresh.get()));
    Shape* title = fresh->slides().item(1)->shapes().item(1);
    title->textFrame().textRange().setText("x");
    EXPECT_FALSE(isBlankPresentation(fresh.get()));
    // Emptying the title makes the presentation blank again, so its present content decides and
    // not whether it was ever edited.
    title->textFrame().textRange().setText("");
    EXPECT_TRUE(isBlankPresentation(fresh.get()));
    // The new slide has nothing on it, but a second slide alone counts as use.
    fresh->slides().add(0, LayoutBlank);
    EXPECT_FALSE(isBlankPresentation(fresh.get()));
    EXPECT_FALSE(isBlankPresentation(nullptr));
}

class CurrentSlide : public HostFixture
{
};

TEST_F(CurrentSlide, decidesWhatAListIs)
{
    // Case counts: "Timeline" is as unknown as an empty name. The word "null" is a known model and
    // not the same as none.
    const std::pair<const char*, int> cases[] = {{"stripeEnum", 1}, {"normal", 1}, {"timeline", 1}, {"Timeline", 3},
                                                 {"cover", 2},      {"null", 2},   {"", 3}};
    for (const auto& [model, kind] : cases)
        EXPECT_EQ(modelTypeKind(model), kind) << model;
    _Slide* slide = presentation().slides().item(1);
    // The functions below ask for the current slide, so this one has to be it before its tags
    // matter.
    slide->select();
    slide->tags().add(TagKey::slideType, "contents");
    slide->tags().add(TagKey::slideItemCount, "3");
    EXPECT_EQ(currentSlideType(), "contents");
    EXPECT_EQ(currentSlideItemCount(), "3");
    // On a contents slide "stripeEnum" changes from kind 1 to 2 while "normal" stays 1, so the
    // answer depends on the slide that is current at the call.
    EXPECT_EQ(modelTypeKind("stripeEnum"), 2);
    EXPECT_EQ(modelTypeKind("normal"), 1);
}
