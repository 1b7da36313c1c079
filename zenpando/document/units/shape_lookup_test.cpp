// Finding shapes by what they are and by marks that outlive other changes.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/shape_copies.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_identity.h"
#include "zenpando/document/units/shape_lookup.h"

#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Takes positions on slide 1, counted from 1. Grouping changes the positions of the shapes, so
// later calls have to count anew.
Shape* groupOf(Deck& deck, int first, int second)
{
    return ShapeRange({&deck.shape(1, first), &deck.shape(1, second)}).group();
}

// Reads the name through api() for each entry, so the list must not hold null or deleted shapes.
QStringList namesOf(const DrawingShapes& shapes)
{
    QStringList names;
    for (const drawing::AbstractShape* shape : shapes)
        names += shape->api().name();
    return names;
}

// Group code "g" and template index "7" are the same for all, so type and index alone tell the
// units apart. No template category is tagged; the keys below expect such units to answer
// "diagram".
Deck& unit(Deck& deck, const QString& name, const QString& type, const QString& index)
{
    return deck.shape(name)
        .tagged(TagKey::unitType, type)
        .tagged(TagKey::unitIndex, index)
        .tagged(TagKey::diagramGroupCode, "g")
        .tagged(TagKey::templateIndex, "7");
}

} // namespace

TEST(ShapeLookup, unitsAreFoundByTheStartOfTheirKey)
{
    Deck one = deck().slide().shape("plain");
    unit(one, "a", "l_h_t", "1_2_1");
    unit(one, "b", "l_h_f", "1_2_1");
    unit(one, "c", "l_h_t", "1_20_1");
    unit(one, "d", "l_h_t", "2_2_1");
    // Index "1" takes in "1_2_1" and "1_20_1", while "1_2" leaves out c, because a start has to
    // end at an underscore. A key that fits nothing is still S_OK with an empty list; a wrong
    // number of parts is E_FAIL.
    const struct {
        const char* key;
        HRESULT code;
        const char* names;
    } cases[] = {{"diagram*7*g*l*1", S_OK, "a b c"}, {"diagram*7*g*l*1_2", S_OK, "a b"},
                 {"diagram*7*g*l_h_t*2", S_OK, "d"}, {"diagram*8*g*l*1", S_OK, ""},
                 {"diagram*7*g*l", E_FAIL, ""},      {"", E_FAIL, ""}};
    for (const auto& query : cases) {
        DrawingShapes found;
        EXPECT_EQ(collectSlideUnits(&one.on(1), query.key, &found), query.code) << query.key;
        EXPECT_EQ(namesOf(found).join(' '), query.names) << query.key;
    }
    DrawingShapes none;
    EXPECT_EQ(collectSlideUnits(nullptr, "diagram*7*g*l*1", &none), E_FAIL);

    KBeautifySlide slide(&one.on(1));
    // The units have to be built before findUnit can be asked for them.
    slide.buildUnits();
    EXPECT_EQ(namesOf(collectUnitTree({slide.findUnit("l", "1")})), (QStringList{"a", "b", "c"}));
    ShapeRange range;
    EXPECT_EQ(selectUnitShapes({slide.findUnit("l", "2")}, &range), S_OK);
    // Shape 5 is d, since "plain" lies at the back. The selection is still empty after this call
    // because a range was passed; the same call without one selects d.
    EXPECT_EQ(range.shapes(), std::vector{&one.shape(1, 5)});
    EXPECT_EQ(one.selection().shapes().count(), 0);
    EXPECT_EQ(selectUnitShapes({slide.findUnit("l", "2")}), S_OK);
    EXPECT_EQ(one.selection().shapes().shapes(), range.shapes());
}

TEST(ShapeLookup, plainShapesAreSeenInGroupsToo)
{
    // In "pUP" the group holds a unit and a plain shape, so there are plain shapes but not only
    // such. The empty slide has none, and yet nothing else either.
    const struct {
        const char* shapes; // u = unit, p = plain; the last two are grouped in upper case
        bool some;
        bool all;
    } cases[] = {{"", false, true},   {"u", false, false},  {"p", true, true},    {"up", true, false},
                 {"pPP", true, true}, {"pUP", true, false}, {"UU", false, false}, {"uUP", true, false}};
    for (const auto& one : cases) {
        Deck made = deck().slide();
        for (const char kind : QByteArray(one.shapes)) {
            made.shape();
            if (kind == 'u' || kind == 'U')
                made.tagged(TagKey::unitType, "l");
        }
        // The count is taken when all shapes are there, so count - 1 and count are the two on top.
        if (const int count = made.on(1).shapes().count(); QString(one.shapes).contains(QRegExp("[UP]")))
            groupOf(made, count - 1, count);
        // Starts as false, so the cases that expect true show that the function writes it.
        bool all = false;
        EXPECT_EQ(hasPlainShapes(&made.on(1), &all), one.some) << one.shapes;
        EXPECT_EQ(all, one.all) << one.shapes;
    }
}

TEST(ShapeLookup, membersLeadToTheirGroup)
{
    Deck one = deck().slide().shape("a").shape("b").tagged("kind", "x").shape("c").tagged("kind", "x");
    // This tag goes to c, which is no picture. It lies below the picture with the same value and
    // would be found first if the kind of shape didn't count.
    one.tagged(TagKey::changeFlashPictureId, "1")
        .picture(plainImage(Qt::red))
        .tagged(TagKey::changeFlashPictureId, "1");
    _Slide* slide = &one.on(1);
    Shape* picture = &one.lastShape();
    Shape* member = &one.shape(1, 1);
    // Both b and c have this value; the one further back is the answer.
    EXPECT_EQ(findShapeByTagValue(slide, "kind", "x"), &one.shape(1, 2));
    EXPECT_EQ(findShapeByTagValue(slide, "kind", ""), nullptr);
    EXPECT_EQ(findShapeByTagValue(slide, TagKey::changeFlashPictureId, "1"), picture);
    Shape* group = groupOf(one, 1, 2);
    // The member's own id is asked for, but the group around it comes back.
    EXPECT_EQ(findShapeById(slide, member->id()), group);
    EXPECT_EQ(findShapeById(slide, picture->id()), picture);
    EXPECT_EQ(findShapeById(slide, 4711), nullptr);
    EXPECT_EQ(findShapeById(nullptr, 1), nullptr);
}

TEST(ShapeIdentity, findsShapesAgain)
{
    Deck one = deck().slide().shape("a").shape("b").shape("c").shape("d");
    _Slide* slide = &one.on(1);
    const QStringList ids = assignShapeIdentities(slide->shapes().range());
    ASSERT_EQ(ids.size(), 4);
    // Ids are compared with regard to case.
    EXPECT_FALSE(shapeHasIdentity(&one.shape(1, 1), ids[0].toUpper()));
    Shape* b = &one.shape(1, 2);
    Shape* inner = groupOf(one, 1, 2);
    EXPECT_EQ(findShapeByIdentity(slide, ids[1]), b);
    // Puts the first group into a second one, so that b is now two levels down, where the search
    // doesn't reach.
    ShapeRange({inner, one.on(1).shapes().item("c")}).group();
    EXPECT_EQ(findShapeByIdentity(slide, ids[1]), nullptr); // too deep
    EXPECT_EQ(findShapeByIdentity(slide, ""), nullptr);

    ShapeRange found;
    // One id that is still there is enough for S_OK; the missing one is passed over. With no hit
    // at all the result is E_FAIL, but an empty list is a success.
    EXPECT_EQ(findShapesByIdentities(slide, {ids[3], "gone"}, &found), S_OK);
    EXPECT_EQ(found.item(1)->name(), "d");
    EXPECT_EQ(findShapesByIdentities(slide, {"gone"}, &found), E_FAIL);
    EXPECT_EQ(findShapesByIdentities(slide, {}, &found), S_OK);
    EXPECT_EQ(removeShapeIdentities(slide->shapes().range()), S_OK);
    EXPECT_EQ(findShapeByIdentity(slide, ids[3]), nullptr);
}

TEST(ShapeIdentity, stackingOrderOutlivesChanges)
{
    Deck one = deck().slide().shape("a").shape("b").shape("c");
    _Slide* slide = &one.on(1);
    EXPECT_EQ(markZOrderFlags(slide), S_OK);
    EXPECT_EQ(getZOrderFlag(&one.shape(1, 3)), 3);
    // Moves c to the back after the marks were written, so that its flag 3 and its present place
    // disagree. The sort must follow the flag.
    one.shape(1, 3).zOrder(Shape::ToBack);
    one.shape("new").shape("newer").shape("deleted");
    DrawingShapes shapes = collectSlideShapes(slide->shapes(), Collect::TopLevel);
    // A null entry, and a shape deleted after it was collected, have to get through the sort and
    // end up last.
    shapes.insert(shapes.begin(), nullptr);
    one.lastShape().remove();
    sortShapesByZOrderFlag(shapes);
    ASSERT_EQ(shapes.size(), 7U);
    // Cuts off the null and the deleted entry, which namesOf can't read. Of the rest, c, b and a
    // follow their flags 3, 2 and 1; "newer" and "new" have none and follow their present order
    // from the top.
    shapes.resize(5);
    EXPECT_EQ(namesOf(shapes).join(' '), "c b a newer new");
    EXPECT_EQ(copyZOrderFlagTag(slide->shapes().item("b"), slide->shapes().item("new")), S_OK);
    EXPECT_EQ(getZOrderFlag(slide->shapes().item("new")), 2);
    EXPECT_EQ(clearZOrderFlags(slide), S_OK);
    EXPECT_EQ(getZOrderFlag(slide->shapes().item("b")), 0);
}

TEST(ShapeLookup, editsHappenWhollyOrNotAtAll)
{
    Deck one = deck().slide(LayoutTitle).shape("a").shape("b").shape("c");
    _Slide* slide = &one.on(1);
    Shape* title = slide->shapes().item(1);
    title->textFrame().textRange().setText("Title");
    // Counted before the grouping. The same number after ungrouping proves that both levels are
    // gone, as a remaining group would stand for several shapes.
    const int count = slide->shapes().count();
    ShapeRange({groupOf(one, 3, 4), slide->shapes().item("c")}).group();

    expectWholeEdit(one.presentation(), "ungroup", [&] { return processSlideShapeTrees(slide); });
    expectWholeEdit(one.presentation(), "placeholder", [&] { return replacePlaceholderByCopy(title) ? S_OK : E_FAIL; });

    // Run again outside expectWholeEdit, so that the count below is taken from its result.
    EXPECT_EQ(processSlideShapeTrees(slide), S_OK);
    EXPECT_EQ(slide->shapes().count(), count);
    const QRectF frame = title->frame();
    const Shape* copy = replacePlaceholderByCopy(title);
    ASSERT_EQ(copy, title); // so its animations and connectors stay as they are
    EXPECT_EQ(copy, slide->shapes().item(1));
    EXPECT_FALSE(copy->isPlaceholder());
    EXPECT_EQ(copy->frame(), frame);
    EXPECT_EQ(copy->textFrame().textRange().text(), "Title");
    EXPECT_EQ(slide->shapes().count(), count);
    // A shape that is no placeholder gives null.
    EXPECT_EQ(replacePlaceholderByCopy(slide->shapes().item("a")), nullptr);
}
