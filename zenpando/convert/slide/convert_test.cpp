#include "zenpando/beautify/recognition/talks_test.h"
#include "zenpando/convert/slide/sequentialconvertctrl.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/slides.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/package/package.h"
#include "host/shell/kxview.h"

#include <random>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;
using namespace slide_convert;

namespace
{

constexpr int Long = 60000;

// Noise, so that its file is large.
drawing::PictureAtomPtr photo(int seed)
{
    QImage image(1200, 800, QImage::Format_RGB32);
    std::minstd_rand random(seed);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, random() & 0xffffff);
    return drawing::PictureAtom::fromImage(image);
}

struct Conversion {
    explicit Conversion(ModelType type = ModelType::Small)
        : control(createSequentialConvertCtrl(type))
    {
        QObject::connect(control.get(), &IConvertCtrl::recognizerFinish,
                         [this](ErrorCode code) { recognized.push_back(code); });
        QObject::connect(control.get(), &IConvertCtrl::uploadFinish,
                         [this](ErrorCode code) { uploaded.push_back(code); });
    }
    void start(_Presentation& presentation, int slide, bool keepsStandardLayouts = true)
    {
        const ConvertParams params{.presentation = &presentation, .slideIndex = slide};
        control->recognizer(params);
        control->upload(params, keepsStandardLayouts);
    }
    bool hasEnded()
    {
        const bool has = waitUntil([&] { return !recognized.empty() && !uploaded.empty(); }, Long);
        runEvents(20);
        return has && recognized.size() == 1 && uploaded.size() == 1;
    }
    QByteArray file() const { return fetchFromStandIn(attachmentUrl(control->dataRoot())); }

    std::unique_ptr<SequentialConvertCtrl> control;
    std::vector<ErrorCode> recognized;
    std::vector<ErrorCode> uploaded;
};

using Codes = std::vector<ErrorCode>;

drawing::PictureAtomPtr pictureOf(const Shape& shape)
{
    return shape.drawing().picture().blip().blipAtom();
}

Deck withId(const Deck& made, const Shape& shape, int id)
{
    made.tool().change([&] {
        made.presentation().journal().setAttribute(shape.node().first_child().child("p:cNvPr"), "id", id);
        return S_OK;
    });
    return made.reopened();
}

int markCount(_Presentation& presentation)
{
    struct Marks : EnumLeafShapeOp {
        bool visitShape(Shape& shape) override
        {
            count += shape.tags().contains(TagKey::shapeGuid);
            return true;
        }
        int count = 0;
    } marks;
    for (_Slide* slide : presentation.slides().range())
        visitSlideLeafShapes(*slide, marks);
    visitPresentationMasterLeafShapes(presentation, marks);
    return marks.count;
}

} // namespace

using Converting = HostFixture;

TEST_F(Converting, aSlideGoesAndComesBackWithItsOriginals)
{
    Deck made = deck().slide();
    ShapeRange pair({made.on(1).shapes().addTextBox(400, 20, 200, 100), made.on(1).shapes().addTextBox(700, 20, 9, 9)});
    pair.item(1)->setFill(drawing::Fill::picture(photo(3)));
    pair.group();
    Shape* film = made.on(1).shapes().addPicture(photo(4), {20, 300, 300, 200});
    film->drawing().setMedia("moving pictures", 0);
    made.on(1).setFollowMasterBackground(false);
    made.on(1).background().item(1)->drawing().setFill(drawing::Fill::picture(photo(5)));
    Shape* logo = made.on(1).master()->shapes().addPicture(photo(1), {850, 10, 90, 60});
    Shape* picture = made.on(1).shapes().addPicture(photo(2), {20, 20, 300, 200});
    const QList<int> own{pair.item(1)->id(), film->id(), logo->id()};
    const Deck user = withId(made, *picture, logo->id()); // as in many files
    _Slide& slide = user.on(1);
    ASSERT_TRUE(slide.shapes().findById(logo->id()));
    const QByteArray before = user.saved();
    const int steps = user.tool().undoCount();

    SlideCompressor compressor;
    EXPECT_FALSE(compressor.decompress(slide));
    compressor.collectShapeIds(slide);
    const ShapeGuids guids = compressor.shapeGuidMap();
    const std::unique_ptr<_Presentation> copy = compressor.compress(slide, false);
    compressor.markShapes(slide, *copy);
    EXPECT_EQ(compressor.shapeGuidMap(), guids);
    EXPECT_EQ(copy->designs().item(1)->master().layoutCount(), 1);
    QByteArray file;
    ASSERT_EQ(copy->saveToBytes(file), S_OK);
    EXPECT_LT(file.size(), before.size() / 4);
    EXPECT_FALSE(copy->slides().item(1)->shapes().findById(own[1])->drawing().hasMedia());
    EXPECT_EQ(user.saved(), before);
    EXPECT_EQ(user.tool().undoCount(), steps);

    // Later recognitions don't make the answer to this upload poorer.
    compressor.collectShapeIds(slide);
    const Deck answer = deckFrom(file);
    EXPECT_TRUE(compressor.decompress(answer.on(1)));
    EXPECT_EQ(markCount(answer.presentation()), 0);
    SlideRange inserted;
    ASSERT_EQ(SlideRange({&answer.on(1)}).copyTo(user.presentation(), 1, &inserted), S_OK);
    EXPECT_EQ(user.designs().count(), 1);
    Shapes& shapes = inserted.item(1)->shapes();
    for (const int id : own)
        EXPECT_EQ(pictureOf(*shapes.findById(id)), pictureOf(*slide.shapes().findById(id))) << id;
    EXPECT_EQ(pictureOf(*inserted.item(1)->background().item(1)), pictureOf(*slide.background().item(1)));
    EXPECT_EQ(shapes.findById(own[1])->drawing().media(), "moving pictures");
}

TEST_F(Converting, theTreeHoldsWhatTheSlidesSayAndTheirFile)
{
    const Deck talk = untaggedTalk(englishTalk, true);
    QStringList trees;
    for (int number = 1; number <= talk.slides().count(); ++number) {
        Conversion conversion;
        conversion.start(talk.presentation(), number);
        ASSERT_TRUE(conversion.hasEnded());
        EXPECT_EQ(conversion.recognized.front(), ErrorCode());
        EXPECT_EQ(conversion.uploaded.front(), ErrorCode());
        const RootPtr root = conversion.control->dataRoot();
        trees += beautify_ai_recognize::told(*root->rootNode);
        const Deck file = deckFrom(conversion.file());
        ASSERT_EQ(file.slides().count(), 1);
        EXPECT_GT(markCount(file.presentation()), 0);
    }
    EXPECT_EQ(trees,
              (QStringList{
                  "title(The garden's year) subtitle(What grew and what did not) "
                  "text(Speaker: Ada Rowan\r12 March 2024)",
                  "diagram[diagram_item[title(The beds)] diagram_item[title(The harvest)] "
                  "diagram_item[title(Next year)]] title(Contents)",
                  "title(The beds)",
                  "diagram[diagram_item[text(Dug twelve beds by hand in spring)] "
                  "diagram_item[text(Laid a pipe from the old well)] diagram_item[text(Built a shed)]] "
                  "title(What we did)",
                  "diagram[diagram_item[title(Prepare) text(Dig the beds in early March)] "
                  "diagram_item[title(Sow seed) text(Begin with the peas in April)] "
                  "diagram_item[title(Watering) text(Twice a week when it is dry)]] title(What we did)",
                  "title(What we did) table", "title(What we did) picture", "title(Thank you)"}));
}
