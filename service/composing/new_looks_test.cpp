/*
 * Puts something on the layout of a sample slide, asks for one look in rows and checks what
 * becomes of it. A line of text has to come back as a footer of the slide, while a picture has to
 * make the offer refused.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

Work offerIn(const QString& look, const QString& arrangement, const SlideFile& file)
{
    return offerFor(file,
                    [&](const Design& design) { return design.look == look && design.arrangement == arrangement; });
}

// The node is a handle into the file, so what is appended to it changes the layout even of a const
// file.
pugi::xml_node shapesOfLayout(const SlideFile& file)
{
    return file.root(file.layout()).child("p:cSld").child("p:spTree");
}

} // namespace

TEST(NewLooks, carryWhatThePagesSay)
{
    const QString society = "Otley Antiquarian Society";
    const SlideFile file = sampleSlide(ShortPoints);
    appendTextBox(shapesOfLayout(file), 900, "Society", {48, 505, 300, 20}, {10}, society);
    const Work offer = offerIn("Terracotta", "rows", file);
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    const QVector<SlideShape> shapes = readSlide(SlideFile::open(offer.file).value()).shapes;
    EXPECT_TRUE(std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
        return shape.placeholder == "footer" && shape.text() == society;
    }));
}

TEST(NewLooks, areNotOfferedWhereTheyTakeAFigureFromThePage)
{
    SlideFile file = sampleSlide(ShortPoints);
    // Done while the layout has no figure, so the refusal at the end is owed to the figure alone.
    ASSERT_EQ(offerIn("Harbour", "rows", file).outcome, Work::Done);
    const pugi::xml_node figure = appendMarkup(
        shapesOfLayout(file), R"(<p:pic><p:nvPicPr><p:cNvPr id="900" name="Figure"/><p:cNvPicPr/><p:nvPr/></p:nvPicPr>)"
                              "<p:blipFill><a:blip/></p:blipFill><p:spPr/></p:pic>");
    const SlideFile photos = sampleSlide(Photo);
    const auto blip = descendants(photos.shapeTree(), "a:blip").front();
    // A relation id holds only for the part that owns it. The bytes are therefore added to this
    // file first, which gives an id for the slide, and the layout then gets its own relation to
    // the same target.
    const QString photo =
        file.addPicture(photos.bytes(photos.targetOf(photos.slide(), blip.attribute("r:embed").value())));
    set(figure.child("p:blipFill").child("a:blip"), "r:embed",
        file.relate(file.layout(), "image", file.targetOf(file.slide(), photo)));
    setBox(figure, {900, 460, 60, 80});
    EXPECT_EQ(offerIn("Harbour", "rows", file).outcome, Work::Refused);
}
