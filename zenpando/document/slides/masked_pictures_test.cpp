// Masked pictures become one picture, in a document of the running application and without one.
#include "zenpando/document/slides/masked_pictures.h"

#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/virtual_diagram.h"
#include "zenpando/document/units/unit_key.h"

#include "host/addons/aibeautifytool.h"
#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/color.h"
#include "host/drawing/pictureatom.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/shell/ikview.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/testing/hostfixture.h"

#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Red grows from 0 to 254 to the right and green likewise downwards, so a moved, mirrored or
// stretched picture shows in a comparison of pixels.
Shape* addPhoto(_Slide& slide, const QRectF& frame)
{
    QImage image(400, 400, QImage::Format_RGB32);
    for (int y = 0; y < 400; ++y)
        for (int x = 0; x < 400; ++x)
            image.setPixel(x, y, qRgb(x * 255 / 400, y * 255 / 400, 128));
    return slide.shapes().addPicture(drawing::PictureAtom::fromImage(image), frame);
}

// The mask reaches over the picture's left side and is turned.
Shape* addMasked(_Slide& slide, const QString& maskName = QStringLiteral("normalMask_7"))
{
    // The photo is added first and therefore lies below the mask.
    Shape* photo = addPhoto(slide, {100, 100, 200, 200});
    Shape* mask = slide.shapes().addShape("ellipse", 80, 150, 100, 60);
    mask->fillFormat().setForeColor(drawing::Color::fromRgb(0xFFFFFFFF));
    mask->setRotation(30);
    mask->setName(maskName);
    return ShapeRange({photo, mask}).group();
}

// Mean over all channels, of 255.
double difference(const QImage& first, const QImage& second)
{
    // Equal images give 0, black against white gives 255. Alpha is left out. Both images need the
    // same size, because the first one's bounds are used to read the second.
    double sum = 0;
    for (int y = 0; y < first.height(); ++y)
        for (int x = 0; x < first.width(); ++x) {
            const QRgb a = first.pixel(x, y);
            const QRgb b = second.pixel(x, y);
            sum += std::abs(qRed(a) - qRed(b)) + std::abs(qGreen(a) - qGreen(b)) + std::abs(qBlue(a) - qBlue(b));
        }
    return sum / (3.0 * first.width() * first.height());
}

// Works on a document created without the host's window fixture, on a page emptied of what a new
// slide brings along. The beautify tool is the test's own.
class MaskedPictures : public testing::Test
{
protected:
    MaskedPictures()
    {
        // Has to come first, as the next lines use the application.
        testApplication();
        former = kxApp->aiBeautifyTool();
        kxApp->setAiBeautifyTool(&tool);
        document = _Presentation::create();
        page = document->slides().item(1);
        page->shapes().range().remove();
    }
    // The application holds a plain pointer to the tool, which dies with the fixture, so the
    // former one is put back before that.
    ~MaskedPictures() override { kxApp->setAiBeautifyTool(former); }

    ZenPandoBeautifyTool tool;
    IAiBeautifyTool* former = nullptr;

    std::unique_ptr<_Presentation> document;
    _Slide* page = nullptr;
};

class MixedPictures : public HostFixture
{
};

} // namespace

// Flattens a group between two other shapes and compares position, order, pixels and undo steps
// with the state before.
TEST_F(MixedPictures, flatteningLooksTheSameAndIsOneUndo)
{
    // Not the slide on the screen.
    _Slide& slide = *presentation().slides().item(2);
    // Photo and squares overlap: the photo covers 100 to 300 in both directions, this square ends
    // at 160 and the upper one starts at 250. A wrong order would thus change the pixels as well.
    Shape* below = slide.shapes().addShape("rect", 60, 60, 100, 100);
    Shape* masked = addMasked(slide);
    Shape* above = slide.shapes().addShape("rect", 250, 250, 100, 100);
    // Measured now, because the group is gone after flattening.
    const QRectF place = rectTwipsToPoints(getShapeOutRect(masked));
    const int shapes = slide.shapes().count();
    const QImage before = drawing::paintSlide(slide);
    const std::string content = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();

    Shape* flat = nullptr;
    {
        // The edit's own transaction has to merge into this step, so that the count below grows by
        // one and not by two.
        KUndoTransactionGuard step(presentation().transactionTool(), "Flatten");
        ASSERT_TRUE(flattenMaskedPicture(masked, &flat));
        step.setSuccess();
    }
    ASSERT_TRUE(flat);
    EXPECT_EQ(flat->type(), ShapeType::Picture);
    EXPECT_EQ(&flat->page(), &slide);
    // The group counted as one shape, and one picture has come for it.
    EXPECT_EQ(slide.shapes().count(), shapes);
    EXPECT_TRUE(masked->isFree());
    EXPECT_GT(flat->zOrderPosition(), below->zOrderPosition());
    EXPECT_LT(flat->zOrderPosition(), above->zOrderPosition());
    EXPECT_NEAR(flat->left(), place.left(), 0.1);
    EXPECT_NEAR(flat->top(), place.top(), 0.1);
    EXPECT_NEAR(flat->width(), place.width(), 0.1);
    EXPECT_NEAR(flat->height(), place.height(), 0.1);
    // A small difference is allowed, since the image is painted at its own resolution and scaled
    // again on the slide.
    EXPECT_LT(difference(before, drawing::paintSlide(slide)), 0.5);

    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    EXPECT_EQ(presentation().transactionTool().undo(), S_OK);
    EXPECT_TRUE(contentOf(presentation()) == content);
    // Undo brings back the same object, so pointers to the group can be used again.
    EXPECT_FALSE(masked->isFree());
    // Here the pixels must match exactly, as nothing painted is left on the slide.
    EXPECT_EQ(drawing::paintSlide(slide), before);
}

// Covers the choice of the mixer and the calls a host makes on it directly, with the input they
// refuse.
TEST_F(MixedPictures, theHostHandsOutTheMixer)
{
    _Slide* slide = presentation().slides().item(1);
    IPicturePowerMixer* mixer = hostPictureMixer();
    ASSERT_TRUE(mixer);
    EXPECT_EQ(pictureMixerFor(slide), mixer);
    EXPECT_EQ(pictureMixerFor(nullptr), defaultPictureMixer());

    QImage image;
    EXPECT_EQ(mixer->render({&addMasked(*slide)->drawing()}, &image), S_OK);
    // The mask sticks out to the left but begins lower than the photo's top edge, so this corner
    // of the image is covered by neither and must be transparent.
    EXPECT_EQ(qAlpha(image.pixel(0, 0)), 0);
    // The refused call leaves the image as it was, and it is inserted below.
    EXPECT_LT(mixer->render({nullptr}, &image), 0);
    Shape* inserted = nullptr;
    // Without a view there is no page, and an empty image makes no picture; both are refused.
    EXPECT_FALSE(mixer->insert(nullptr, image, {0, 0, 10, 10}, &inserted));
    EXPECT_FALSE(mixer->insert(&view(), {}, {0, 0, 10, 10}, &inserted));
    ASSERT_TRUE(mixer->insert(&view(), image, {10, 20, 30, 40}, &inserted));
    EXPECT_EQ(&inserted->page(), view().page());
    EXPECT_EQ(inserted->frame(), QRectF(10, 20, 30, 40));
}

TEST_F(MixedPictures, theActiveViewShowsADiagram)
{
    ViewDiagram& diagram = *view().coreView()->diagram();
    EXPECT_TRUE(showVirtualDiagram("diagram*1*l1*l*1"));
    EXPECT_EQ(diagram.current(), "diagram*1*l1*l*1");
    diagram.forbidReset(true);
    // Gets through although resetting has just been forbidden.
    EXPECT_TRUE(resetVirtualDiagram());
    EXPECT_EQ(diagram.current(), "");

    // Shown once more, so that the empty string expected below proves that switching visibility on
    // has cleared it.
    showVirtualDiagram("diagram*1*l1*l*1");
    setVirtualDiagramVisible(true); // the slide follows no model
    EXPECT_TRUE(isVirtualDiagramVisible());
    EXPECT_EQ(diagram.current(), "");
    setVirtualDiagramVisible(false);
    EXPECT_FALSE(isVirtualDiagramVisible());
}

// Flattening takes several changes to the document. If one of them fails, the earlier ones must be
// undone too, with an undo step around the call or without.
TEST_F(MaskedPictures, nothingIsLeftOfAFailure)
{
    Shape* masked = addMasked(*page);
    expectWholeEdit(*document, "flattenMaskedPicture", [&] {
        Shape* flat = nullptr;
        return flattenMaskedPicture(masked, &flat) ? S_OK : E_FAIL;
    });
    // Without a step around it, too.
    const std::string before = contentOf(*document);
    Shape* flat = nullptr;
    document->journal().failAt(6);
    EXPECT_FALSE(flattenMaskedPicture(masked, &flat));
    document->journal().failAt(0);
    // The result is written after the transaction has succeeded, so it is still null.
    EXPECT_EQ(flat, nullptr);
    EXPECT_TRUE(contentOf(*document) == before);
}

// None of these shapes has a diagram key, so the answers come from the number of shapes and their
// names alone.
TEST_F(MaskedPictures, areTwoShapesOfWhichOneIsTheMask)
{
    const std::pair<const char*, bool> names[] = {
        {"normalMask", true}, {"normalMask_", true}, {"normalMask_1_2", true}, {"normalMasked", false}, {"_", false}};
    for (const auto& [name, isMask] : names) {
        Shape* group = addMasked(*page, name);
        EXPECT_EQ(isMaskedPicture(group, {}), isMask) << name;
        // One of the two parts gives the same answer as the group, because the group is looked up
        // from it.
        EXPECT_EQ(isMaskedPicture(group->groupItems().item(1), {}), isMask) << name;
        Shape* flat = nullptr;
        EXPECT_EQ(flattenMaskedPicture(group, &flat), isMask) << name; // the ellipse shows no picture
        // A flattened group is removed, a refused one stays.
        EXPECT_EQ(group->isFree(), isMask);
    }
    Shape* mask = page->shapes().addShape("rect", 0, 0, 9, 9);
    mask->setName("normalMask_1");
    // The name fits, but with three shapes it would be open which picture the mask belongs to.
    Shape* three = ShapeRange({addPhoto(*page, {0, 0, 9, 9}), addPhoto(*page, {0, 0, 9, 9}), mask}).group();
    EXPECT_FALSE(isMaskedPicture(three, {}));
    Shape* picture = nullptr;
    Shape* found = nullptr;
    EXPECT_EQ(splitMaskedPicture(three, &picture, &found), E_FAIL);
    EXPECT_EQ(splitMaskedPicture(nullptr, &picture, &found), E_FAIL);
    EXPECT_FALSE(isMaskedPicture(nullptr, {}));
}

// The new picture lands on the page, outside the outer group, and directly above it.
TEST_F(MaskedPictures, inAnOuterGroupLeaveItsOtherShapes)
{
    Shape* masked = addMasked(*page);
    Shape* other = page->shapes().addShape("rect", 0, 0, 50, 50);
    Shape* another = page->shapes().addShape("rect", 60, 0, 50, 50);
    Shape* top = page->shapes().addShape("rect", 0, 0, 5, 5);
    // The masked pair is one of three members here, so two are left after it has been taken out.
    Shape* outer = ShapeRange({masked, other, another}).group();
    top->zOrder(Shape::ToFront);
    Shape* flat = nullptr;
    ASSERT_TRUE(flattenMaskedPicture(masked, &flat));
    EXPECT_FALSE(other->isFree());
    EXPECT_EQ(outer->groupItems().count(), 2);
    // With the outer group at position 4, the picture comes to 5 and the shape that was in front
    // of all moves to 6.
    EXPECT_EQ(flat->zOrderPosition(), outer->zOrderPosition() + 1);
    EXPECT_EQ(top->zOrderPosition(), flat->zOrderPosition() + 1);
}

// Without a mask the mixer's convert() decides: it refuses plain pictures, shapes without a
// picture and shapes with text.
TEST_F(MaskedPictures, othersAreConvertedWhenTheyShowOnlyPictures)
{
    Shape* out = nullptr;
    EXPECT_FALSE(flattenMaskedPicture(addPhoto(*page, {0, 0, 90, 90}), &out)); // is one already
    EXPECT_FALSE(flattenMaskedPicture(page->shapes().addShape("rect", 0, 0, 90, 90), &out));
    // Two refusals have passed, and neither has touched the result.
    EXPECT_EQ(out, nullptr);
    const drawing::PictureAtomPtr atom = addPhoto(*page, {0, 0, 9, 9})->drawing().picture().blip().blipAtom();
    Shape* filled = page->shapes().addShape("ellipse", 0, 0, 90, 90);
    filled->fillFormat().setPicture(atom);
    Shape* written = page->shapes().addShape("ellipse", 0, 0, 90, 90);
    written->fillFormat().setPicture(atom);
    setShapeText(written, "Words stay words");
    EXPECT_FALSE(flattenMaskedPicture(written, &out));
    ASSERT_TRUE(flattenMaskedPicture(filled, &out));
    EXPECT_EQ(out->type(), ShapeType::Picture);
    EXPECT_TRUE(filled->isFree());
    // The second photo starts at 95 and is 90 wide, so the joined picture reaches from 0 to 185,
    // with the gap of 5 inside it.
    ASSERT_TRUE(flattenMaskedPicture(
        ShapeRange({addPhoto(*page, {0, 0, 90, 90}), addPhoto(*page, {95, 0, 90, 90})}).group(), &out));
    EXPECT_NEAR(out->width(), 185, 0.1);
}

// A key is put together from template index, group code, and the leading parts of unit type and
// index. The level decides how many parts are taken: "l_r_f" with "1_2_1" gives l*1 at level
// 1_1_1, but l_r*1_2 at level 1_2_2. The type "f" alone gives no key.
TEST_F(MaskedPictures, diagramsAreKnownByTheirKey)
{
    const struct {
        const char* type;
        const char* index;
        const char* level;
        const char* key;
    } cases[] = {{"l_h_f", "1_2_1", "1_1_1", "diagram*77*l3*l*1"},
                 {"l_r_f", "1_2_1", "1_1_1", "diagram*77*l3*l*1"},
                 {"l_r_f", "1_2_1", "1_2_2", "diagram*77*l3*l_r*1_2"},
                 {"f", "1", "1", ""}};
    for (const auto& one : cases) {
        Shape* shape = page->shapes().addShape("rect", 0, 0, 9, 9);
        // Without tags a shape belongs to no diagram.
        EXPECT_EQ(unitKey(&shape->drawing()), "");
        const std::pair<QString, QString> tags[] = {{TagKey::beautifyFlag, TagKey::beautifyFlagValue},
                                                    {TagKey::unitType, one.type},
                                                    {TagKey::unitIndex, one.index},
                                                    {TagKey::unitLayerLevel, one.level},
                                                    {TagKey::templateIndex, "77"},
                                                    {TagKey::diagramGroupCode, "l3"}};
        for (const auto& [name, value] : tags)
            shape->tags().add(name, value);
        EXPECT_EQ(unitKey(&shape->drawing()), one.key) << one.type << one.level;
        // The shape stands in no group, so the key alone decides. Its own key makes the answer
        // false; the empty one in the next line makes it true for all cases but the last, which
        // has no key to differ.
        EXPECT_FALSE(isMaskedPicture(shape, one.key));
        EXPECT_EQ(isMaskedPicture(shape, {}), *one.key != 0);
    }
    EXPECT_EQ(unitKey(nullptr), "");
}
