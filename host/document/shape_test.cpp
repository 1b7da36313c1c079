/*
 * Checks shapes on small decks that are built in code: frames inside groups, stacking order,
 * grouping, pictures and their crop, media, alternate content, ids and tables. Structures that
 * need exact markup are written as XML by the helpers and put on the last slide with addXml. The
 * tests then change the shapes through their public calls and compare results in points, twips or
 * EMU, where one point is 20 twips or 12700 EMU. Shapes, slides and cells are counted from 1, but
 * stacking positions from 0. Undo works on steps that the deck's tool has opened with begin() and
 * closed with commit().
 */
#include "host/document/shape.h"

#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/tablegraphic.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace
{

// The XML has to hold one shape, since only the topmost one is returned. It goes in through a
// change of the tool, and a failed change is reported without ending the test.
Shape& addXml(Deck& deck, const std::string& xml)
{
    _Slide& slide = deck.on(deck.slides().count());
    EXPECT_EQ(deck.tool().change([&] {
        slide.journal().insertXml(slide.shapeTree(), xml);
        return S_OK;
    }),
              S_OK);
    // Positions count from 1, so the count itself is the position of the shape that was just
    // appended.
    return *slide.shapes().item(slide.shapes().count());
}

// A rectangle of 50 by 20 pt (635000 by 254000 EMU) without fill, line or text. The offset is in
// EMU too and is measured inside the group if the shape becomes a member.
std::string plainXml(int id, const std::string& name, int x = 0, int y = 0)
{
    return "<p:sp><p:nvSpPr><p:cNvPr id=\"" + std::to_string(id) + "\" name=\"" + name +
           "\"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr><a:xfrm><a:off x=\"" + std::to_string(x) + "\" y=\"" +
           std::to_string(y) +
           "\"/><a:ext cx=\"635000\" cy=\"254000\"/></a:xfrm><a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom>"
           "</p:spPr></p:sp>";
}

// The transform is a whole a:xfrm element, and the members are shapes strung together without
// anything between them. The group has the id 900, so the tests number members from 901.
std::string groupXml(const std::string& transform, const std::string& members)
{
    return "<p:grpSp><p:nvGrpSpPr><p:cNvPr id=\"900\" "
           "name=\"Group\"/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr>" +
           transform + "</p:grpSpPr>" + members + "</p:grpSp>";
}

// Corners of a shape as they are seen on the page.
std::vector<QPointF> cornersOf(const Shape& shape)
{
    // Three corners tell more than a bounding rectangle: a turn or a mirroring changes their
    // places or their order even where the outline stays the same.
    QTransform toPage;
    const QRectF own = shape.drawing().frame().boundingRectangle(&toPage);
    return {toPage.map(own.topLeft()), toPage.map(own.topRight()), toPage.map(own.bottomRight())};
}

// The assertion on the sizes leaves this helper before the loop could read past the end of the
// shorter list.
void expectNear(const std::vector<QPointF>& a, const std::vector<QPointF>& b)
{
    ASSERT_EQ(a.size(), b.size());
    for (size_t at = 0; at < a.size(); ++at) {
        // 0.02 twips are a thousandth of a point, which leaves room for rounding to whole EMU.
        EXPECT_NEAR(a[at].x(), b[at].x(), 0.02); // twips
        EXPECT_NEAR(a[at].y(), b[at].y(), 0.02);
    }
}

// Names are joined from back to front without a separator, so shapes with names of one letter give
// their order as a word, such as "bcda".
std::string namesOn(const Deck& deck, int slide)
{
    std::string names;
    for (const Shape* shape : deck.on(slide).shapes().range())
        names += shape->name().toStdString();
    return names;
}

// Group transforms in EMU; the members stand inside (0, 0) to (1270000, 508000).
const std::map<std::string, std::string> groupTransforms = {
    {"plain", "<a:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"1270000\" cy=\"508000\"/><a:chOff x=\"0\" y=\"0\"/>"
              "<a:chExt cx=\"1270000\" cy=\"508000\"/></a:xfrm>"},
    {"scaled", "<a:xfrm><a:off x=\"1000000\" y=\"2000000\"/><a:ext cx=\"2540000\" cy=\"508000\"/><a:chOff x=\"0\" "
               "y=\"0\"/><a:chExt cx=\"1270000\" cy=\"508000\"/></a:xfrm>"},
    {"turned", "<a:xfrm rot=\"1800000\"><a:off x=\"1000000\" y=\"2000000\"/><a:ext cx=\"1270000\" cy=\"508000\"/>"
               "<a:chOff x=\"0\" y=\"0\"/><a:chExt cx=\"1270000\" cy=\"508000\"/></a:xfrm>"},
    {"turned, mirrored and scaled",
     "<a:xfrm rot=\"18000000\" flipH=\"1\"><a:off x=\"1000000\" y=\"2000000\"/><a:ext cx=\"2540000\" cy=\"1016000\"/>"
     "<a:chOff x=\"0\" y=\"0\"/><a:chExt cx=\"1270000\" cy=\"508000\"/></a:xfrm>"},
};

} // namespace

// --- frames ---

TEST(ShapeFrame, measuresMembersOnThePageAndFromTheirGroup)
{
    Deck deck = ::deck().slide();
    // At (100, 100) pt, twice as large as inside; the member stands at (25, 15) inside.
    Shape& group =
        addXml(deck, groupXml("<a:xfrm><a:off x=\"1270000\" y=\"1270000\"/><a:ext cx=\"2540000\" cy=\"2540000\"/>"
                              "<a:chOff x=\"0\" y=\"0\"/><a:chExt cx=\"1270000\" cy=\"1270000\"/></a:xfrm>",
                              plainXml(901, "a", 317500, 190500)));
    // The rectangle is measured from the group's corner and the anchor rectangle from the page's,
    // both in twips after scaling. Across, 25 pt inside become 50 pt, which are 1000 twips; the
    // group's 100 pt add 2000 and make 3000. Down, 15 pt become 600 and 2600.
    const drawing::Frame frame = group.groupItems().item(1)->drawing().frame();
    EXPECT_EQ(frame.rectangle().topLeft(), QPointF(1000, 600));
    EXPECT_EQ(frame.anchorRectangle().topLeft(), QPointF(3000, 2600));
    // The same place in points: 100 + 2 * 25 = 150 and 100 + 2 * 15 = 130. The width of 50 pt
    // doubles to 100.
    EXPECT_EQ(group.groupItems().item(1)->left(), 150);
    EXPECT_EQ(group.groupItems().item(1)->top(), 130);
    EXPECT_EQ(group.groupItems().item(1)->width(), 100);
}

// The group has to take in the new place of its member, and its inner coordinates change with
// that. The other member must come out at the same corners on the page for each kind of transform.
TEST(ShapeFrame, movesOneMemberAndLeavesTheOthers)
{
    // Rotations in the XML are 60000ths of a degree, so the turned group stands at 30 degrees and
    // the last one at 300. "scaled" doubles the width only, the last one both sides.
    for (const auto& [name, transform] : groupTransforms) {
        SCOPED_TRACE(name);
        Deck deck = ::deck().slide();
        // The second member starts at (50, 20) pt, where the first one ends, so together they span
        // the inner box of 100 by 40 pt from corner to corner.
        Shape& group = addXml(deck, groupXml(transform, plainXml(901, "a") + plainXml(902, "b", 635000, 254000)));
        Shape& moved = *group.groupItems().item(1);
        Shape& other = *group.groupItems().item(2);
        const std::vector<QPointF> before = cornersOf(other);

        // The frame is given in points on the page, whatever the group does to its members.
        ASSERT_EQ(moved.setFrame({300, 200, 80, 40}), S_OK);

        EXPECT_NEAR(moved.left(), 300, 1e-3);
        EXPECT_NEAR(moved.top(), 200, 1e-3);
        EXPECT_NEAR(moved.width(), 80, 1e-3);
        EXPECT_NEAR(moved.height(), 40, 1e-3);
        expectNear(cornersOf(other), before);
        // One unit of slack on each side keeps rounding at the border from failing the check.
        const QRectF around = drawing::CalcOutRect(group.drawing()).adjusted(-1, -1, 1, 1);
        EXPECT_TRUE(around.contains(drawing::CalcOutRect(moved.drawing())));

        ASSERT_EQ(deck.tool().undo(), S_FALSE); // outside a step there is nothing of its own to undo
    }
}

// The transform of a group that goes has to be worked into its members, and into the inner group
// in a way that still fits the shapes inside that one.
TEST(ShapeFrame, ungroupingKeepsLookAndPlace)
{
    for (const auto& [name, transform] : groupTransforms) {
        SCOPED_TRACE(name);
        Deck deck = ::deck().slide().shape("below");
        // The outer group has two members, an inner group with "a" and "b" and the single shape
        // "c".
        const std::string inner =
            groupXml(groupTransforms.at("plain"), plainXml(901, "a") + plainXml(902, "b", 635000));
        Shape& group = addXml(deck, groupXml(transform, inner + plainXml(903, "c", 0, 254000)));
        // The pointers are kept because ungrouping has to hand out the same Shape objects, not new
        // ones for the same nodes.
        const std::vector<Shape*> members = group.groupItems().shapes();
        std::vector<std::vector<QPointF>> before;
        for (const Shape* member : members)
            before.push_back(cornersOf(*member));
        // Shape "b" stands two levels deep. It shows whether the inner group passes the new
        // transform on correctly.
        const std::vector<QPointF> deepest = cornersOf(*members[0]->groupItems().item(2));
        // The fill is set before the picture is painted, so a look that depends on the group would
        // be missed in the comparison after ungrouping.
        group.setFill(drawing::Fill::solid(accent(3)));
        const QImage picture = deck.painted(1);
        members[0]->tags().add("kind", "inner");

        ShapeRange range;
        ASSERT_EQ(group.ungroup(&range), S_OK);

        // The range has the members in their old order, and the group object is free from here on.
        ASSERT_EQ(range.shapes(), members);
        EXPECT_TRUE(group.isFree());
        for (size_t at = 0; at < members.size(); ++at)
            expectNear(cornersOf(*members[at]), before[at]);
        expectNear(cornersOf(*members[0]->groupItems().item(2)), deepest);
        EXPECT_EQ(deck.painted(1), picture);
        EXPECT_EQ(members[0]->tags().value("kind"), "inner");
        // "below" keeps place 1. The members take the place of the group in their own order: the
        // inner group, which groupXml names "Group", and then "c".
        EXPECT_EQ(deck.shape(1, 2).name(), "Group");
        EXPECT_EQ(deck.shape(1, 3).name(), "c");
    }
}

// The shape starts at 100 by 50, so twice the width brings twice the height. A whole frame states
// both sides itself and is taken as it is, here 30 by 90.
TEST(ShapeFrame, aLockedAspectMovesTheOtherSideOnlyForSingleSides)
{
    Deck deck = ::deck().slide().shape().at(10, 10, 100, 50);
    Shape& shape = deck.lastShape();
    ASSERT_EQ(shape.setLockAspect(true), S_OK);
    ASSERT_EQ(shape.setWidth(200), S_OK);
    EXPECT_EQ(shape.height(), 100);
    ASSERT_EQ(shape.setFrame({0, 0, 30, 90}), S_OK);
    EXPECT_EQ(shape.frame(), QRectF(0, 0, 30, 90));
}

// A negative width, a value that isn't a number, an infinite one, and one of 1e9 pt, which would
// be 1.27e13 EMU and far more than 32 bits hold. A refused frame must leave the old one in place.
TEST(ShapeFrame, refusesFramesThatNoPageHas)
{
    Deck deck = ::deck().slide().shape();
    const QRectF before = deck.lastShape().frame();
    for (const QRectF& wrong :
         {QRectF(0, 0, -1, 5), QRectF(qQNaN(), 0, 5, 5), QRectF(0, qInf(), 5, 5), QRectF(1e9, 0, 5, 5)})
        EXPECT_EQ(deck.lastShape().setFrame(wrong), E_INVALIDARG);
    EXPECT_EQ(deck.lastShape().frame(), before);
}

// Reading and writing back must meet the same stored value, or an edit that changes nothing would
// leave something to undo. Each setter is tried on each shape.
TEST(Shape, writingWhatIsReadChangesNothing)
{
    // Fractions are chosen on purpose: 10.3 pt are 130810 EMU, and the way through a float and
    // back has to end at that number again.
    Deck deck = ::deck().slide().picture(plainImage(Qt::red)).shape().at(10.3f, 20.7f, 100.1f, 33.3f);
    addXml(deck, groupXml(groupTransforms.at("turned, mirrored and scaled"),
                          plainXml(901, "a") + plainXml(902, "b", 635000)));
    std::vector<Shape*> shapes = deck.on(1).shapes().range().shapes();
    // The group was added last, so it is at the back of the list. The loop settles its range once,
    // before the list grows, and so walks the members of that group only.
    for (Shape* member : shapes.back()->groupItems())
        shapes.push_back(member);
    // The background is a shape as well, though not one of the slide's list.
    shapes.push_back(deck.on(1).background().item(1));

    const std::pair<const char*, std::function<void(Shape&)>> setters[] = {
        {"name", [](Shape& shape) { shape.setName(shape.name()); }},
        {"left", [](Shape& shape) { shape.setLeft(shape.left()); }},
        {"top", [](Shape& shape) { shape.setTop(shape.top()); }},
        {"width", [](Shape& shape) { shape.setWidth(shape.width()); }},
        {"height", [](Shape& shape) { shape.setHeight(shape.height()); }},
        {"frame",
         [](Shape& shape) {
             shape.setFrame({shape.left(), shape.top(), shape.width(), shape.height()});
         }},
        {"rectangle", [](Shape& shape) { shape.drawing().frame().setRectangle(shape.drawing().frame().rectangle()); }},
        {"anchor",
         [](Shape& shape) { shape.drawing().frame().setAnchorRectangle(shape.drawing().frame().anchorRectangle()); }},
        {"rotation", [](Shape& shape) { shape.setRotation(shape.rotation()); }},
        {"visible", [](Shape& shape) { shape.setVisible(shape.visible()); }},
        {"lock", [](Shape& shape) { shape.setLockAspect(shape.lockAspect()); }},
        {"fill", [](Shape& shape) { shape.setFill(shape.fill()); }},
        {"line", [](Shape& shape) { shape.setLine(shape.line()); }},
        {"effects", [](Shape& shape) { shape.setEffects(shape.effects()); }},
        {"fill shown", [](Shape& shape) { shape.fillFormat().setVisible(shape.fillFormat().visible()); }},
        {"line shown", [](Shape& shape) { shape.lineFormat().setVisible(shape.lineFormat().visible()); }},
        {"weight", [](Shape& shape) { shape.lineFormat().setWeight(shape.lineFormat().weight()); }},
        {"transparency", [](Shape& shape) { shape.fillFormat().setTransparency(shape.fillFormat().transparency()); }},
        {"order", [](Shape& shape) { shape.setZOrderPosition(shape.zOrderPosition()); }},
        {"crop", [](Shape& shape) { shape.picture().crop().setState(shape.picture().crop().state()); }},
    };
    const package::Journal& journal = deck.presentation().journal();
    for (Shape* shape : shapes)
        for (const auto& [name, write] : setters) {
            // The position moves with what is written, so an equal one means that the document
            // wasn't touched. Results of the setters aren't looked at, as a shape may refuse one
            // that doesn't suit it.
            const auto before = journal.position();
            write(*shape);
            EXPECT_EQ(journal.position(), before) << name << " of " << shape->name().toStdString();
        }
}

// --- stacking order ---

TEST(ShapeOrder, movesAmongSiblings)
{
    // The shape is given by its position before the command, and the expected names are read from
    // back to front.
    struct Case {
        int shape;
        Shape::ZOrder command;
        const char* expected;
    };
    // Forward on the second shape of "abcd" changes it with the third and gives "acbd". The last
    // two cases push a shape past the end: the call still succeeds and the order stays.
    const Case cases[] = {{1, Shape::ToFront, "bcda"},  {4, Shape::ToBack, "dabc"},  {2, Shape::Forward, "acbd"},
                          {2, Shape::Backward, "bacd"}, {4, Shape::Forward, "abcd"}, {1, Shape::Backward, "abcd"}};
    for (const Case& one : cases) {
        Deck deck = ::deck().slide().shape("a").shape("b").shape("c").shape("d");
        ASSERT_EQ(deck.shape(1, one.shape).zOrder(one.command), S_OK);
        EXPECT_EQ(namesOn(deck, 1), one.expected);
    }
}

// Position -1 parks a shape while a step is open. Outside a step there is nothing to park it for,
// and it stays where it is.
TEST(ShapeOrder, parkedShapesChangePlacesWithoutMovingOthers)
{
    for (const bool inStep : {true, false}) {
        Deck deck = ::deck().slide().shape("a").shape("b").shape("c").shape("d");
        Shape& a = deck.shape(1, 1);
        Shape& d = deck.shape(1, 4);
        if (inStep)
            deck.tool().begin();
        // In a step, d leaves place 3 free, a moves there and frees place 0, and d takes that one.
        // Without a step, a moves on top and gives "bcda", and d then moves to the bottom. Both
        // ways end at "dbca".
        ASSERT_EQ(d.setZOrderPosition(-1), S_OK);
        EXPECT_EQ(d.zOrderPosition(), inStep ? -1 : 3);
        ASSERT_EQ(a.setZOrderPosition(3), S_OK);
        ASSERT_EQ(d.setZOrderPosition(0), S_OK);
        if (inStep) {
            ASSERT_EQ(deck.tool().commit("exchange"), S_OK);
        }
        EXPECT_EQ(namesOn(deck, 1), "dbca");
    }
}

// The commit has to settle a shape that was parked and never put back. Here c leaves place 2, a
// moves into it, and c ends up in place 0, which a has left; b stays in the middle.
TEST(ShapeOrder, aForgottenParkedShapeFallsIntoTheFreePlace)
{
    Deck deck = ::deck().slide().shape("a").shape("b").shape("c");
    deck.tool().begin();
    deck.shape(1, 3).setZOrderPosition(-1);
    deck.shape(1, 1).setZOrderPosition(2);
    ASSERT_EQ(deck.tool().commit("x"), S_OK);
    EXPECT_EQ(namesOn(deck, 1), "cba");
    // The lowest shape is now c, and its position no longer reads -1.
    EXPECT_EQ(deck.shape(1, 1).zOrderPosition(), 0);
}

TEST(ShapeOrder, comparesShapesOfAnyDepth)
{
    Deck deck = ::deck().slide().shape("below");
    Shape& group = addXml(deck, groupXml(groupTransforms.at("plain"), plainXml(901, "a") + plainXml(902, "b")));
    deck.shape("above");
    // From back to front: a group counts as lying below its own members, and the members as lying
    // below whatever stands above the group.
    const drawing::AbstractShape* order[] = {&deck.shape(1, 1).drawing(), &group.drawing(),
                                             &group.groupItems().item(1)->drawing(),
                                             &group.groupItems().item(2)->drawing(), &deck.shape(1, 3).drawing()};
    // Each pair is asked in both directions, and each shape is also compared with itself, where
    // the answer has to be no.
    for (size_t low = 0; low < std::size(order); ++low)
        for (size_t high = 0; high < std::size(order); ++high)
            EXPECT_EQ(drawing::paintsAbove(*order[high], *order[low]), high > low);
}

// --- groups ---

TEST(ShapeGroup, standsWhereItsTopmostMemberWas)
{
    // Taking a and c out of "abcd" leaves b and d. The group goes where c was, between these two,
    // and so becomes the second of three shapes.
    Deck deck = ::deck().slide().shape("a").shape("b").shape("c").shape("d");
    Shape& a = deck.shape(1, 1);
    Shape& c = deck.shape(1, 3);
    const int id = a.id();
    const QRectF frame = a.frame();

    // Starts as a failure, so S_OK later shows that the call has written its result.
    HRESULT code = E_FAIL;
    // The range names c before a, but the members keep their stacking order, as the check of the
    // group's items shows.
    Shape* group = ShapeRange({&c, &a}).group(&code);

    ASSERT_EQ(code, S_OK);
    EXPECT_EQ(deck.on(1).shapes().item(2), group);
    EXPECT_EQ(group->type(), ShapeType::Group);
    EXPECT_EQ(group->groupItems().shapes(), (std::vector<Shape*>{&a, &c}));
    // Members stay the same objects with their ids and their places on the page. The new group's
    // frame is just large enough for both.
    EXPECT_EQ(a.id(), id);
    EXPECT_EQ(a.frame(), frame);
    EXPECT_EQ(a.parentGroup(), group);
    EXPECT_EQ(group->frame(), frame.united(c.frame()));
}

// One shape that can't be grouped, here a placeholder, makes the whole call fail, and the others
// stay outside a group as well.
TEST(ShapeGroup, isAllOrNothing)
{
    Deck deck = ::deck().slide(LayoutTitleOnly).shape("a").shape("b");
    Shape& title = deck.shape(1, 1);
    ASSERT_TRUE(title.isPlaceholder());
    // Starts as success, so that a negative value, which marks a failed HRESULT, must come from
    // the call.
    HRESULT code = S_OK;
    EXPECT_EQ(ShapeRange({&deck.shape(1, 2), &title}).group(&code), nullptr);
    EXPECT_LT(code, 0);
    // A single shape makes no group either. The slide still has the title and its two shapes.
    EXPECT_EQ(ShapeRange({&deck.shape(1, 2)}).group(), nullptr);
    EXPECT_EQ(deck.on(1).shapes().count(), 3);
}

// Shape objects outlive the deletion of what they stand for. While they are free they give empty
// answers and refuse changes; undo has to bring back the same objects, not equal ones.
TEST(ShapeGroup, comesBackWholeWhenItsDeletionIsUndone)
{
    Deck deck = ::deck().slide().shape("a").shape("b").shape("c");
    Shape* group = ShapeRange({&deck.shape(1, 1), &deck.shape(1, 2)}).group();
    Shape* member = group->groupItems().item(1);
    member->tags().add("kind", "x");
    // Kept now, because a free shape gives -1 for its id.
    const int id = member->id();

    deck.tool().begin();
    ASSERT_EQ(group->remove(), S_OK);
    ASSERT_EQ(deck.tool().commit("delete"), S_OK);
    EXPECT_TRUE(group->isFree() && member->isFree());
    EXPECT_EQ(member->id(), -1);
    EXPECT_EQ(member->type(), ShapeType::Unreadable);
    EXPECT_EQ(member->setLeft(5), E_FAIL);
    EXPECT_EQ(member->duplicate(), nullptr);
    EXPECT_TRUE(member->name().isEmpty() && member->frame().isNull());

    ASSERT_EQ(deck.tool().undo(), S_OK);
    // The comparison is between pointers: whoever held the group or its member before the deletion
    // can go on using them.
    EXPECT_EQ(deck.on(1).shapes().item(1), group);
    EXPECT_EQ(group->groupItems().item(1), member);
    EXPECT_EQ(member->id(), id);
    EXPECT_EQ(member->tags().value("kind"), "x");
}

// A group with one member left stays a group and shrinks to the frame of that member. It goes when
// the last one is removed.
TEST(ShapeGroup, goesWithItsLastMember)
{
    Deck deck = ::deck().slide().shape("a").shape("b");
    Shape* group = ShapeRange({&deck.shape(1, 1), &deck.shape(1, 2)}).group();
    ASSERT_EQ(group->groupItems().item(1)->remove(), S_OK);
    EXPECT_EQ(group->frame(), group->groupItems().item(1)->frame());
    // Positions have moved up, so the first member is now the one that was second.
    ASSERT_EQ(group->groupItems().item(1)->remove(), S_OK);
    EXPECT_TRUE(group->isFree());
    EXPECT_EQ(deck.on(1).shapes().count(), 0);
}

// --- pictures ---

TEST(PictureCrop, hasOneStateWithFourFaces)
{
    // Each way cuts a tenth off the left side. What is left fills the frame of 90 pt, so the whole
    // picture is 90 / 0.9 = 100 pt wide.
    const auto viaFractions = [](Shape& shape) { return shape.picture().setSourceRectangle({0.1, 0, 0, 0}); };
    const auto viaPoints = [](Shape& shape) {
        // This crop is measured in the natural size of the picture, not in the size it has on the
        // page.
        return shape.picture().setCropLeft(float(shape.picture().naturalSize().width() / 10));
    };
    const auto viaCropObject = [](Shape& shape) {
        // The whole picture gets wider than its frame, and its right side stays.
        const float whole = shape.width() / 0.9f;
        // Growing from 90 to 100 pt about its middle puts the picture at -5 to 95 in the frame.
        // The offset of (90 - 100) / 2 = -5 moves it to -10 to 90, so the right side is back at
        // the edge.
        const HRESULT code = shape.picture().crop().setPictureWidth(whole);
        return failed(code) ? code : shape.picture().crop().setPictureOffsetX((shape.width() - whole) / 2);
    };
    // Insets are whole percents of the frame, and a negative one reaches beyond it: 10 of 90 pt
    // are 11.1 percent, given as -11.
    const auto viaFill = [](Shape& shape) { return shape.fillFormat().setStretchInsets(-11, 0, 0, 0); };
    const std::pair<const char*, std::function<HRESULT(Shape&)>> faces[] = {
        {"fractions", viaFractions}, {"points", viaPoints}, {"crop object", viaCropObject}, {"fill", viaFill}};

    for (const auto& [name, crop] : faces) {
        SCOPED_TRACE(name);
        Deck deck = ::deck().slide().picture(plainImage(Qt::red, 200, 100)).at(100, 50, 90, 60);
        Shape& shape = deck.lastShape();
        ASSERT_EQ(crop(shape), S_OK);
        // Whole percents can't meet the tenth exactly: -11 gives 0.11 / 1.11 = 0.0991, which is
        // 0.0009 off and within this bound.
        constexpr double wholePercent = 0.002;
        EXPECT_NEAR(shape.drawing().picture().sourceRectangle().left, 0.1, wholePercent);
        EXPECT_NEAR(shape.drawing().picture().sourceRectangle().right, 0, wholePercent);
        EXPECT_NEAR(shape.picture().cropLeft(), shape.picture().naturalSize().width() / 10, 0.3);
        EXPECT_NEAR(shape.picture().crop().state().pictureWidth, 100, 0.2);
        // The offset runs from the middle of the frame to the middle of the picture: 40 - 45 = -5.
        EXPECT_NEAR(shape.picture().crop().state().pictureOffsetX, -5, 0.2);
        EXPECT_EQ(shape.fillFormat().stretchInsets(), (QVector<int>{-11, 0, 0, 0}));
        // Cropping changes what is seen of the picture and leaves the frame alone.
        EXPECT_EQ(shape.frame(), QRectF(100, 50, 90, 60));
    }
}

// Offsets are set before the sizes, and the frame changes last. No setter may disturb a value that
// an earlier one has set.
TEST(PictureCrop, takesAWholeStateInAnyOrder)
{
    Deck deck = ::deck().slide().picture(plainImage(Qt::red, 200, 100)).at(100, 50, 90, 60);
    Shape& shape = deck.lastShape();
    PictureCrop crop = shape.picture().crop();
    crop.setPictureOffsetX(12);
    crop.setPictureOffsetY(-7);
    crop.setPictureWidth(240);
    crop.setPictureHeight(130);
    crop.setFrameLeft(200);
    crop.setFrameTop(150);
    crop.setFrameWidth(80);
    crop.setFrameHeight(70);
    const CropState state = crop.state();
    // Size comes before position for the frame here, unlike the order of the calls above.
    const CropState expected{12, -7, 240, 130, 80, 70, 200, 150};
    // The loop goes through pointers to members, so that each of the eight values is compared by
    // the same line.
    for (float CropState::*member :
         {&CropState::pictureOffsetX, &CropState::pictureOffsetY, &CropState::pictureWidth, &CropState::pictureHeight,
          &CropState::frameWidth, &CropState::frameHeight, &CropState::frameLeft, &CropState::frameTop})
        EXPECT_NEAR(state.*member, expected.*member, 0.05);
}

TEST(Pictures, arriveInTheirNaturalSizeOrFitThePage)
{
    Deck deck = ::deck().slide();
    Shapes& shapes = deck.on(1).shapes();
    QImage small = plainImage(Qt::red, 96, 48);
    // 3780 dots per metre are 96 per inch, so 96 pixels make one inch, which is 72 pt.
    small.setDotsPerMeterX(3780);
    small.setDotsPerMeterY(3780);
    // -1 for both sides asks for the middle of the page, which is at 480 on a page 960 pt wide.
    const Shape* centred = shapes.addPicture(pngOf(small), -1, -1);
    ASSERT_TRUE(centred);
    EXPECT_NEAR(centred->width(), 72, 0.1);
    EXPECT_NEAR(centred->left() + centred->width() / 2, 480, 0.1);
    EXPECT_EQ(centred->type(), ShapeType::Picture);

    // 4000 pixels are too wide for the page. The picture shrinks to 960 pt, and its proportion of
    // 4 to 1 gives 240 pt of height.
    const Shape* shrunk = shapes.addPicture(pngOf(plainImage(Qt::red, 4000, 1000)), -1, -1);
    EXPECT_NEAR(shrunk->width(), 960, 0.1);
    EXPECT_NEAR(shrunk->height(), 240, 0.1);
    // Data that isn't a picture adds nothing, so the slide still has two shapes afterwards.
    EXPECT_EQ(shapes.addPicture(QByteArray("no picture"), 0, 0), nullptr);
    EXPECT_EQ(shapes.count(), 2);
}

// The placeholder keeps its frame, id and type while its content turns into a picture. Undo has to
// give back the empty one, which takes text or a picture again.
TEST(Pictures, fillAnEmptyPlaceholderWithoutMovingIt)
{
    Deck deck = ::deck().slide(LayoutPictureCaption);
    Shape* frame = nullptr;
    for (Shape* shape : deck.on(1).shapes().range())
        if (shape->acceptsPicture() == TriTrue)
            frame = shape;
    ASSERT_TRUE(frame);
    const QRectF place = frame->frame();
    const int id = frame->id();

    deck.tool().begin();
    // At 30 to 1 the picture is far wider than the frame. It is cropped at the sides instead of
    // changing the frame, so cropLeft is above zero.
    ASSERT_EQ(frame->insertPicture(drawing::PictureAtom::fromImage(plainImage(Qt::blue, 3000, 100))), S_OK);
    ASSERT_EQ(deck.tool().commit("picture"), S_OK);

    EXPECT_EQ(frame->frame(), place);
    EXPECT_EQ(frame->id(), id);
    EXPECT_EQ(frame->type(), ShapeType::Placeholder);
    EXPECT_TRUE(frame->drawing().isPicture());
    EXPECT_GT(frame->picture().cropLeft(), 0);
    EXPECT_EQ(frame->acceptsPicture(), TriFalse);

    ASSERT_EQ(deck.tool().undo(), S_OK);
    EXPECT_EQ(frame->acceptsPicture(), TriTrue);
    EXPECT_EQ(frame->hasTextFrame(), TriTrue);
}

// The media has to survive saving and opening, and its removal has to leave the picture that stood
// for it.
TEST(Media, comesAndGoesWithItsLinks)
{
    Deck deck = ::deck().slide().picture(plainImage(Qt::black));
    Shape& shape = deck.lastShape();
    // The data begins with zero bytes, so its length must be given: four bytes and three words of
    // four letters make 16. The literal is split because the f of the next word would otherwise be
    // read as a further hex digit.
    const QByteArray film("\0\0\0\x18"
                          "ftypmp42film",
                          16);
    ASSERT_EQ(shape.drawing().setMedia(film, 0), S_OK);
    EXPECT_EQ(shape.type(), ShapeType::Media);
    EXPECT_EQ(shape.drawing().integerProperty(0xB0000005), 0);

    Deck again = deck.reopened();
    EXPECT_EQ(again.shape(1, 1).drawing().media(), film);

    ASSERT_EQ(shape.drawing().removeMedia(), S_OK);
    EXPECT_EQ(shape.type(), ShapeType::Picture);
    EXPECT_TRUE(shape.drawing().picture());
    // Starts as true, so that false must come from the call. The property reads 0 while there is
    // media and is absent, with -1 as its value, once that is gone.
    bool present = true;
    EXPECT_EQ(shape.drawing().integerProperty(0xB0000005, &present), -1);
    EXPECT_FALSE(present);
    // The film's part must also be gone from the saved package, not just the links to it.
    for (const QString& name : partsOf(deck.saved()).keys())
        EXPECT_FALSE(name.endsWith(".mp4")) << name.toStdString();
}

// --- alternate content and ids ---

TEST(AlternateContent, isOneShape)
{
    Deck deck = ::deck().slide().shape("a");
    // Both branches describe the same shape and carry the same id. The slide counts them as one
    // shape and reads its name from the choice.
    Shape& shape =
        addXml(deck, "<mc:AlternateContent><mc:Choice Requires=\"a14\">" + plainXml(50, "new") +
                         "</mc:Choice><mc:Fallback>" + plainXml(50, "old") + "</mc:Fallback></mc:AlternateContent>");
    const auto branches = [&] { return int(shapenode::alternatives(shape.node()).size()); };
    ASSERT_EQ(deck.on(1).shapes().count(), 2);
    EXPECT_EQ(shape.name(), "new");

    deck.tool().begin();
    ASSERT_EQ(shape.zOrder(Shape::ToBack), S_OK);
    ASSERT_EQ(shape.setLeft(77), S_OK);
    deck.tool().commit("move");
    // Moving the shape leaves both branches in place, and each of them gets the new offset of 77 *
    // 12700 = 977900 EMU.
    EXPECT_EQ(branches(), 2);
    for (pugi::xml_node one : shapenode::alternatives(shape.node()))
        EXPECT_EQ(shapenode::transform(one).child("a:off").attribute("x").as_int(), 77 * 12700);

    deck.tool().begin();
    // Typing text ends with a single branch, unlike moving, which writes to both.
    ASSERT_EQ(shape.textFrame().textRange().setText("typed"), S_OK);
    deck.tool().commit("type");
    EXPECT_EQ(branches(), 1);

    // Two steps are taken back, the typing and the move. The shape stands above "a" again, which
    // gives "anew".
    ASSERT_EQ(deck.tool().undo(2), S_OK);
    EXPECT_EQ(branches(), 2);
    EXPECT_EQ(namesOn(deck, 1), "anew");

    ShapeRange copies;
    ASSERT_EQ(ShapeRange({&shape}).copyTo(deck.on(1), ShapeRange::KeepLook, &copies), S_OK);
    const std::vector<pugi::xml_node> both = shapenode::alternatives(copies.item(1)->node());
    ASSERT_EQ(both.size(), 2u);
    // A copy gets one id for both of its branches, since they are still one shape.
    EXPECT_EQ(shapetree::idOf(both[0]), shapetree::idOf(both[1]));
}

// Two shapes come from the file with the id 7. After opening they must differ, and each must be
// found under its own id.
TEST(ShapeIds, areUniqueOnAPageWhateverTheFileSays)
{
    Deck deck = ::deck().slide();
    addXml(deck, plainXml(7, "a"));
    addXml(deck, plainXml(7, "b"));
    Deck again = deck.reopened();
    Shape& a = again.shape(1, 1);
    Shape& b = again.shape(1, 2);
    EXPECT_NE(a.id(), b.id());
    EXPECT_EQ(again.on(1).shapes().findById(b.id()), &b);
    EXPECT_EQ(again.on(1).shapes().findById(a.id()), &a);
}

// --- tables ---

TEST(Table, answersCellsAndMergedAreas)
{
    Deck deck = ::deck().slide();
    // Three rows and four columns on 400 by 150 pt give cells of 100 by 50. Cell (2, 3) therefore
    // starts at 100 + 2 * 100 = 300 and 100 + 50 = 150.
    Shape* shape = deck.on(1).shapes().addTable(3, 4, 100, 100, 400, 150);
    ASSERT_TRUE(shape);
    Table& table = *shape->table();
    EXPECT_EQ(shape->hasTable(), TriTrue);
    EXPECT_EQ(shape->type(), ShapeType::Table);
    EXPECT_EQ(table.rowCount(), 3);
    EXPECT_EQ(table.columnCount(), 4);
    EXPECT_EQ(table.hasHeaderRow(), TriTrue);
    // Cells count from 1, so row 0 is as far outside as row 4 of three.
    EXPECT_EQ(table.cell(4, 1), nullptr);
    EXPECT_EQ(table.cell(0, 1), nullptr);
    // Asking twice has to give the same object.
    EXPECT_EQ(table.cell(2, 3), table.cell(2, 3));
    EXPECT_EQ(table.cell(2, 3)->frame(), QRectF(300, 150, 100, 50));
    EXPECT_EQ(table.cell(2, 3)->tags().add("a", "b"), E_FAIL);

    // Two by two cells from the second row and column.
    deck.tool().change([&] {
        package::Journal& journal = deck.presentation().journal();
        // The upper left cell spans both ways. The one beside it is merged into its left
        // neighbour, the one below into its upper neighbour, and the last one in both directions.
        const char* flags[2][2][2] = {{{"rowSpan", "gridSpan"}, {"rowSpan", "hMerge"}},
                                      {{"gridSpan", "vMerge"}, {"hMerge", "vMerge"}}};
        for (int row = 0; row < 2; ++row)
            for (int column = 0; column < 2; ++column)
                for (const char* flag : flags[row][column])
                    journal.setAttribute(table.cellNode(row + 2, column + 2), flag,
                                         QByteArray(flag).endsWith("Span") ? 2LL : 1LL);
        return S_OK;
    });
    // An area has its first row and the row after its last, then the same for columns, all counted
    // from 0. Rows and columns 2 and 3 become 1 to 3. A cell that isn't merged is an area of one
    // by one.
    const CellBlock area{1, 3, 1, 3};
    for (const auto& [row, column] : {std::pair(2, 2), {2, 3}, {3, 2}, {3, 3}})
        EXPECT_EQ(table.mergeArea(row, column), area);
    EXPECT_EQ(table.mergeArea(2, 4), (CellBlock{1, 2, 3, 4}));
    // The drawing side counts cells from 0 as well. A cell covered by a merge has none of its own
    // there, and the merged one covers two columns and two rows: 200 by 100 pt, or 4000 by 2000
    // twips.
    EXPECT_EQ(shape->drawing().getGraphicData()->cell(1, 2), nullptr);
    EXPECT_EQ(shape->drawing().getGraphicData()->cellRectangle(1, 1).size(), QSizeF(4000, 2000));
}

// Columns start at 100 pt and rows at 50. A first column of 150 makes the table 150 + 100 = 250
// wide, and a second row of 80 makes it 50 + 80 = 130 high.
TEST(Table, isAsLargeAsItsRowsAndColumns)
{
    Deck deck = ::deck().slide();
    Shape* shape = deck.on(1).shapes().addTable(2, 2, 100, 100, 200, 100);
    Table& table = *shape->table();
    ASSERT_EQ(table.setColumnWidth(1, 150), S_OK);
    EXPECT_EQ(shape->width(), 250);
    ASSERT_EQ(table.setRowHeight(2, 80), S_OK);
    EXPECT_EQ(shape->height(), 130);
    // A height of zero and a column that the table doesn't have are refused.
    EXPECT_EQ(table.setRowHeight(2, 0), E_INVALIDARG);
    EXPECT_EQ(table.setColumnWidth(3, 10), E_INVALIDARG);

    ASSERT_EQ(table.setRowHeight(1, 0.1f), S_OK);
    EXPECT_GT(table.rowHeight(1), 15); // an empty line of text still needs its place

    // Resizing the shape spreads over the columns in proportion: from 250 to 500 pt doubles them,
    // and the first one goes from 150 to 300.
    ASSERT_EQ(shape->setFrame({50, 60, 500, 400}), S_OK);
    EXPECT_NEAR(shape->width(), 500, 0.01);
    EXPECT_NEAR(table.columnWidth(1), 300, 0.01);
    EXPECT_EQ(shape->left(), 50);
}

// Files may hold numbers that pass the check for digits but overflow when they are added up. The
// table must still answer and take new measures.
TEST(Table, bearsAbsurdMeasures)
{
    Deck deck = ::deck().slide();
    Table& table = *deck.on(1).shapes().addTable(2, 2, 100, 100, 200, 100)->table();
    deck.tool().change([&] {
        package::Journal& journal = deck.presentation().journal();
        // The largest 32-bit number: adding a first row or column to it would overflow. The area
        // has to end at the border of the table, which gives rows and columns 0 to 2.
        for (const char* name : {"rowSpan", "gridSpan"})
            journal.setAttribute(table.cellNode(1, 1), name, "2147483647");
        // The largest 64-bit number, set on both rows, so that even their plain sum would
        // overflow. The height must still come out positive.
        for (int row : {1, 2})
            journal.setAttribute(table.cellNode(row, 1).parent(), "h", "9223372036854775807");
        return S_OK;
    });
    EXPECT_EQ(table.mergeArea(1, 1), (CellBlock{0, 2, 0, 2}));
    EXPECT_GT(table.size().height(), 0);
    // An ordinary height replaces the absurd one and is read back unchanged.
    EXPECT_EQ(table.setRowHeight(1, 50), S_OK);
    EXPECT_EQ(table.rowHeight(1), 50);
}

// --- what other programs leave ---

TEST(Shape, keepsForeignTexts)
{
    Deck deck = ::deck().slide().shape();
    // Angle brackets, ampersand, quotes and a line break all need escaping in XML, or they would
    // come back changed after saving.
    ASSERT_EQ(deck.lastShape().addExtData("state", "<a> & \"b\"\n2"), S_OK);
    ASSERT_EQ(deck.lastShape().addExtData("other", "1"), S_OK);
    // A second value under the same name replaces the first, so two names are left.
    ASSERT_EQ(deck.lastShape().addExtData("other", "2"), S_OK);
    Deck again = deck.reopened();
    EXPECT_EQ(again.shape(1, 1).extData("state"), "<a> & \"b\"\n2");
    EXPECT_EQ(again.shape(1, 1).extData("other"), "2");
    EXPECT_EQ(again.shape(1, 1).extDataNames().size(), 2);
}

// The type follows from what the shape contains. A preset name that doesn't exist gives no shape
// at all.
TEST(Shape, tellsWhatItIs)
{
    Deck deck = ::deck().slide();
    Shapes& shapes = deck.on(1).shapes();
    EXPECT_EQ(shapes.addShape("ellipse", 0, 0, 5, 5)->type(), ShapeType::AutoShape);
    EXPECT_EQ(shapes.addTextBox(0, 0, 50, 50)->type(), ShapeType::TextBox);
    EXPECT_EQ(shapes.addShape("noSuchShape", 0, 0, 5, 5), nullptr);
    // The line runs from (100, 20) to (30, 80). Its frame starts at the smaller values and is 70
    // by 60; going from right to left makes it flipped horizontally, and going down leaves the
    // vertical flip off.
    const Shape* line = shapes.addLine(100, 20, 30, 80);
    EXPECT_EQ(line->type(), ShapeType::Line);
    EXPECT_EQ(line->frame(), QRectF(30, 20, 70, 60));
    EXPECT_EQ(line->horizontalFlip(), TriTrue);
    EXPECT_EQ(line->verticalFlip(), TriFalse);
    EXPECT_EQ(line->hasTextFrame(), TriFalse);
    // The background is as wide as the page but refuses tags.
    EXPECT_EQ(Shape::backgroundOf(deck.on(1))->tags().add("a", "b"), E_FAIL);
    EXPECT_EQ(Shape::backgroundOf(deck.on(1))->width(), 960);
}

TEST(Shape, withoutASizeInTheFileCanBeMoved)
{
    const Deck built = deck().slide().shape();
    Shape& shape = built.lastShape();
    // Takes the transform out of the shape's properties, as in a file that leaves it to be
    // inherited. The width then reads as 0, and the first move has to create what is missing.
    built.presentation().journal().removeChildren(shape.node().child("p:spPr"), {"a:xfrm"});

    EXPECT_EQ(shape.width(), 0);
    EXPECT_EQ(shape.setLeft(30), S_OK);
    EXPECT_EQ(shape.left(), 30);
}
