// Carousels as a person meets them: the slide's pictures take turns, and go on doing so whatever is changed.
#include "zenpando/beautify/apply/layout/layouts_test.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"
#include "zenpando/effects/flashpicture/service/kflashpictureonlinedataservice.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/scene/pages/scenedialog_test.h"

#include "host/animation/slideplayer.h"
#include "host/animation/timeline.h"
#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/shapetree.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/shell/kxview.h"
#include "host/shell/slideeditor.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QFile>
#include <QTemporaryDir>

#include <random>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int Long = 60000;
constexpr QSize pixels(960, 540); // one for each point

QColor colourOf(int number)
{
    return QColor::fromHsv(number * 29 % 360, 255, 120 + number * 37 % 130);
}

QRgb colourOf(const drawing::AbstractShape& picture)
{
    const drawing::Fill fill = picture.picture();
    const QImage image = fill.blip().blipAtom()->image().toImage();
    return image.pixel(fill.sourceRectangle().appliedTo(image.rect()).center().toPoint());
}

QByteArray bytesOf(_Presentation& presentation)
{
    QByteArray bytes;
    presentation.saveToBytes(bytes);
    return bytes;
}

} // namespace

class Carousels : public HostFixture
{
protected:
    Carousels()
        : slide(*presentation().slides().item(2))
    {
        for (Shape* shape : slide.shapes().range())
            shape->remove();
        Shape* title = slide.shapes().addTextBox(60, 30, 400, 40);
        title->textFrame().textRange().setText("Our season");
        slide.select();
        ends = {QObject::connect(&service(), &KFlashPictureOnlineDataService::applyTemplteFinish,
                                 [this](bool ok) { answers.append(ok); }),
                QObject::connect(&service(), &KFlashPictureOnlineDataService::downloadTemplateFailed,
                                 [this] { answers.append(false); })};
    }
    ~Carousels() override
    {
        for (const QMetaObject::Connection& end : ends)
            QObject::disconnect(end);
    }

    static KFlashPictureOnlineDataService& service()
    {
        return *ZenPandoManager::instance()->getFlashPictureOnlineDataService();
    }

    static QVariantMap templateFor(const QString& motion)
    {
        for (const QVariantMap& record : templates())
            if (record["motion"] == motion)
                return record;
        return {};
    }
    static QVector<QVariantMap> templates()
    {
        const QJsonObject all{{"listType", 3}};
        const QString address = getDomainUrlWithPath("pomraclientweb", "/beautify/scene/v1/carousels");
        QVector<QVariantMap> records;
        for (const QJsonValue record : QJsonDocument::fromJson(fetchFromStandIn(address, &all))["data"].toArray())
            records.append(record.toObject().toVariantMap());
        return records;
    }

    void addPhotos(int count)
    {
        for (int i = 0; i < count; ++i) {
            const QSize form = i % 3 == 1 ? QSize(40, 60) : QSize(60, 40);
            const QByteArray photo = pngOf(plainImage(colourOf(++photos), form.width(), form.height()));
            slide.shapes().addPicture(photo, 60 + 160 * (i % 5), 130 + 180 * (i / 5), form.width() * 2,
                                      form.height() * 2);
        }
    }

    bool apply(const QVariantMap& record)
    {
        answers.clear();
        const QVariantMap files{{"data", QVariantList{record}}};
        return service().applyOnlineTemplate(record["type"].toString(), record, files) &&
               waitUntil([&] { return !answers.isEmpty(); }, Long) && answers.last();
    }

    QStringList newFiles(int count)
    {
        QStringList paths;
        for (int i = 0; i < count; ++i) {
            paths.append(folder.filePath(QString::number(++photos) + ".png"));
            plainImage(colourOf(photos)).save(paths.last());
        }
        return paths;
    }

    // The colours of the pictures in the page's order, and those that the show has in the carousel's middle.
    QVector<QRgb> listed() const
    {
        QVector<QRgb> colours;
        const Carousel carousel = service().loadFlashPictures();
        for (const int frame : playedFrames(carousel.layout, carousel.frames.size()))
            colours.append(colourOf(*carousel.frames[frame].pictureShape));
        return colours;
    }
    QVector<QRgb> shown() const
    {
        const Carousel carousel = service().loadFlashPictures();
        const int middle = playedFrames(carousel.layout, carousel.frames.size()).value(0);
        const QPoint place = carousel.frames[middle].pictureShape->api().frame().center().toPoint();
        QVector<QRgb> colours;
        const int clicks = animation::SlidePlayer(slide).clickCount();
        for (int click = 0; click <= clicks; ++click)
            colours.append(animation::pictureOfEffects(slide, click, 600000, pixels).pixel(place));
        return colours;
    }
    QVector<QRgb> rounds(int count) const
    {
        QVector<QRgb> all;
        for (int i = 0; i < count; ++i)
            all += listed();
        return all;
    }

    _Slide& slide;
    QTemporaryDir folder;
    QVector<bool> answers;
    QVector<QMetaObject::Connection> ends;
    int photos = 0;
};

TEST_F(Carousels, showEachPhotoWithEveryTemplate)
{
    const QVector<QVariantMap> all = templates();
    ASSERT_EQ(all.size(), 9);
    const int counts[] = {1, 2, 3, 6, 10};
    int next = 0;
    for (const QVariantMap& record : all) {
        const int count = counts[next++ % 5];
        const std::string name = record["motion"].toString().toStdString() + ", " + std::to_string(count);
        const int steps = presentation().transactionTool().undoCount();
        photos = 0;
        addPhotos(count);
        const QByteArray filled = bytesOf(presentation());
        ASSERT_TRUE(apply(record)) << name;
        QVector<QRgb> expected;
        for (int i = 1; i <= count; ++i)
            expected.append(colourOf(i).rgb());
        EXPECT_EQ(listed().mid(0, count), expected) << name;
        EXPECT_EQ(service().loadFlashPictures().count(), std::max(3, count)) << name;
        EXPECT_EQ(record["type"] == "stack" ? shown() : shown().mid(0, count), expected) << name;
        presentation().transactionTool().undo();
        EXPECT_EQ(partsOf(bytesOf(presentation())), partsOf(filled)) << name;
        while (presentation().transactionTool().undoCount() > steps)
            presentation().transactionTool().undo();
        while (slide.shapes().count() > 1)
            slide.shapes().item(2)->remove();
    }
}

TEST_F(Carousels, takeTheRoomThatWordsLeave)
{
    Deck made = deck().slide(LayoutObject);
    _Slide& page = made.on(1);
    Shape& content = made.shape(1, 2);
    ASSERT_EQ(content.setFrame({60, 130, 600, 300}), S_OK);
    content.textFrame().textRange().setText("Two\rwords\r\r");
    page.shapes().addPicture(pngOf(plainImage(Qt::red, 60, 40)), 500, 150, 90, 60);
    const QRectF stack = findCarouselRoom(page).stack;
    EXPECT_LT(stack.left(), 300);
    EXPECT_GT(stack.width(), 300);
}

TEST_F(Carousels, takeTheRoomInWhichPicturesGetLargest)
{
    Deck made = deck().slide().shape("Line").at(0, 150, 960, 20).shape("Notes").at(330, 170, 630, 370);
    made.picture(plainImage(Qt::red, 60, 40)).at(20, 30, 150, 80); // in a long flat band, the larger area
    made.picture(plainImage(Qt::blue, 60, 40)).at(20, 200, 200, 150);
    const QRectF stack = findCarouselRoom(made.on(1)).stack;
    EXPECT_GT(stack.top(), 170);
    EXPECT_GT(stack.width(), 280);
}

TEST_F(Carousels, leaveThePhotoBehindTheSlideWhereItIs)
{
    slide.shapes().addPicture(pngOf(plainImage(Qt::gray, 64, 36)), 0, 0, 960, 540)->setZOrderPosition(0);
    EXPECT_EQ(groundPicture(slide), &slide.shapes().item(1)->drawing());
    addPhotos(3);
    const QVector<QRgb> expected{colourOf(1).rgb(), colourOf(2).rgb(), colourOf(3).rgb()};
    ASSERT_TRUE(apply(templateFor("fade")));
    EXPECT_EQ(listed(), expected);
    EXPECT_EQ(slide.shapes().item(1)->frame(), QRectF(0, 0, 960, 540));
}

// They wait for more pictures, and nobody sees them until then.
TEST_F(Carousels, hideTheFramesThatNobodyHasFilled)
{
    addPhotos(1);
    Shape& photo = *slide.shapes().item(2);
    QImage halves = plainImage(Qt::red, 60, 40);
    for (int x = 30; x < 60; ++x)
        for (int y = 0; y < 40; ++y)
            halves.setPixelColor(x, y, Qt::blue);
    ASSERT_EQ(photo.picture().replace(drawing::PictureAtom::fromImage(halves)), S_OK);
    ASSERT_EQ(photo.picture().setSourceRectangle({0.5, 0, 0, 0}), S_OK); // red stays off
    const QRgb blue = QColor(Qt::blue).rgb();
    for (const char* motion : {"change", "dots", "small"}) {
        ASSERT_TRUE(apply(templateFor(motion)));
        EXPECT_EQ(listed(), QVector<QRgb>{blue}) << motion;
        EXPECT_EQ(shown(), listed()) << motion;
        ASSERT_EQ(service().loadFlashPictures().spares.size(), 2) << motion;
    }
    EXPECT_FALSE(service().changePictures(2, 1));
    const auto spare = [&](int i) { return service().loadFlashPictures().spares[i].unitId; };
    queueDialogAnswer(newFiles(1).first());
    ASSERT_TRUE(service().addPictures(spare(1)));
    const QVector<QRgb> both{blue, colourOf(photos).rgb()};
    EXPECT_EQ(listed(), both);
    EXPECT_EQ(shown(), both);
    ASSERT_TRUE(service().deletePicture(spare(0)));
    EXPECT_EQ(service().loadFlashPictures().count(), 2);
    EXPECT_EQ(shown(), both);
    presentation().transactionTool().undo(2);
    EXPECT_EQ(service().loadFlashPictures().spares.size(), 2);
    EXPECT_EQ(shown(), listed());
}

// A series of whatever a person may do on the page. After each of them the list is the order of the show.
TEST_F(Carousels, goOnAsTheirPageSays)
{
    std::mt19937 random(qEnvironmentVariableIntValue("SEED") + 7);
    const auto below = [&](int count) { return int(random() % uint(count)); };
    for (const QVariantMap& record : templates()) {
        while (slide.shapes().count() > 1)
            slide.shapes().item(2)->remove();
        addPhotos(4);
        ASSERT_TRUE(apply(record));
        QVector<QRgb> wanted = listed();
        FlashSettings settings;
        QString done = record["motion"].toString();
        for (int i = 0; i < 14 + qEnvironmentVariableIntValue("SEED"); ++i) {
            const Carousel carousel = service().loadFlashPictures();
            const int count = carousel.frames.size();
            const int place = below(count);
            const QString id = carousel.frames[playedFrames(carousel.layout, count)[place]].unitId;
            switch (i == 6 ? 6 : below(6)) {
            case 0: {
                const int more = 1 + below(3);
                if (count == mostFlashPictures) {
                    ASSERT_FALSE(service().addPictures({})); // without asking for files
                    break;
                }
                queueDialogAnswer(newFiles(more).join('|'));
                ASSERT_TRUE(service().addPictures({}));
                for (int k = 0; k < more && wanted.size() < mostFlashPictures; ++k)
                    wanted.append(colourOf(photos - more + k + 1).rgb());
                done += " add";
                break;
            }
            case 1:
                queueDialogAnswer(newFiles(1).join('|'));
                ASSERT_TRUE(service().addPictures(id));
                wanted[place] = colourOf(photos).rgb();
                done += " replace";
                break;
            case 2:
                ASSERT_EQ(service().deletePicture(id), count > 1);
                if (count > 1)
                    wanted.remove(place);
                done += " delete";
                break;
            case 3: {
                const int to = below(count);
                ASSERT_TRUE(service().changePictures(place + 1, to + 1));
                wanted.move(place, to);
                done += " move";
                break;
            }
            case 4:
                settings.rate = 1 + below(4);
                ASSERT_TRUE(service().setFlashRate(settings.rate));
                done += " rate";
                break;
            case 5:
                settings.times = 1 + below(3);
                ASSERT_TRUE(service().setFlashTimes(settings.times));
                done += " rounds";
                break;
            default: // there and back
                ASSERT_TRUE(service().setFlashMode(FlashSettings::automatic));
                EXPECT_EQ(animation::SlidePlayer(slide).clickCount(), 0) << done.toStdString();
                ASSERT_TRUE(service().setFlashMode(1));
                done += " mode";
            }
            ASSERT_EQ(listed(), wanted) << done.toStdString();
            const bool moves = wanted.size() > 1;
            ASSERT_EQ(shown(), moves ? rounds(settings.times) : wanted) << done.toStdString();
            ASSERT_EQ(service().settings().rate, settings.rate);
            ASSERT_EQ(service().settings().times, settings.times);
        }
        const Deck reopened = deckFrom(bytesOf(presentation()));
        const Carousel kept = readCarousel(&reopened.on(slide.index()));
        const QVector<int> played = playedFrames(kept.layout, kept.frames.size());
        ASSERT_EQ(played.size(), wanted.size());
        for (int i = 0; i < played.size(); ++i)
            EXPECT_EQ(colourOf(*kept.frames[played[i]].pictureShape), wanted[i]);
    }
}

TEST_F(Carousels, stayAutomaticWhenTheirPicturesChange)
{
    for (const char* name : {"change", "small", "row"}) {
        while (slide.shapes().count() > 1)
            slide.shapes().item(2)->remove();
        addPhotos(3);
        ASSERT_TRUE(apply(templateFor(name)));
        ASSERT_TRUE(service().setFlashMode(FlashSettings::automatic));
        queueDialogAnswer(newFiles(2).join('|'));
        ASSERT_TRUE(service().addPictures({}));
        ASSERT_TRUE(service().setFlashTimes(2));
        ASSERT_TRUE(service().deletePicture(service().loadFlashPictures().frames[1].unitId));
        queueDialogAnswer(newFiles(1).first());
        ASSERT_TRUE(service().addPictures({}));
        EXPECT_EQ(animation::SlidePlayer(slide).clickCount(), 0) << name;
        EXPECT_EQ(service().settings().mode, FlashSettings::automatic) << name;
        ASSERT_TRUE(service().setFlashMode(1));
        EXPECT_EQ(shown(), rounds(2)) << name;
    }
}

TEST_F(Carousels, leaveFilmsAndTheUsersOwnEffectsAlone)
{
    addPhotos(3);
    Shape& title = *slide.shapes().item(1);
    AnimationSequence sequence = slide.timeline().mainSequence();
    ASSERT_TRUE(sequence.addEffect(title, animation::EffectType::Wipe, animation::EffectClass::Entrance));
    Shape* film = slide.shapes().addPicture(pngOf(plainImage(Qt::black)), 700, 400, 200, 120);
    ASSERT_EQ(film->drawing().setMedia("film", 0), S_OK);
    for (const char* motion : {"fade", "row"}) {
        ASSERT_TRUE(apply(templateFor(motion)));
        EXPECT_FALSE(film->isFree());
        // The title keeps its click, which comes first; the first picture is there from the start.
        EXPECT_EQ(animation::SlidePlayer(slide).clickCount(), 3) << motion;
        const QVector<QRgb> all = shown();
        EXPECT_EQ(all.mid(1), listed()) << motion;
        EXPECT_EQ(all.first(), listed().first()) << motion;
        ASSERT_TRUE(service().changePictures(1, 3));
        ASSERT_TRUE(service().setFlashTimes(2));
        EXPECT_EQ(sequence.effects().front()->target() == &title || motion == std::string("fade"), true);
        const auto effects = sequence.effects();
        EXPECT_EQ(std::ranges::count(effects, &title, &AnimationEffect::target), 1);
    }
}

TEST_F(Carousels, moveEachPictureWithItsLinkAndDescription)
{
    addPhotos(3);
    int number = 0;
    presentation().transactionTool().begin();
    for (Shape* photo : slide.shapes().range()) {
        if (!photo->drawing().isPicture())
            continue;
        const pugi::xml_node facts = shapetree::nonVisual(photo->node()).child("p:cNvPr");
        slide.journal().setAttribute(facts, "descr", std::to_string(++number));
        if (number == 2)
            slide.journal().setAttribute(slide.journal().ensure(facts, "a:hlinkClick"), "action",
                                         "ppaction://hlinkshowjump?jump=nextslide");
    }
    presentation().transactionTool().commit("describe");
    const auto described = [&] {
        QString all;
        const Carousel carousel = service().loadFlashPictures();
        for (const int frame : playedFrames(carousel.layout, carousel.frames.size())) {
            const Shape& shape = carousel.frames[frame].pictureShape->api();
            all += shape.description() + (shape.hasLink() ? "> " : " ");
        }
        return all;
    };
    for (const char* motion : {"row", "small"}) {
        ASSERT_TRUE(apply(templateFor(motion)));
        EXPECT_EQ(described(), "1 2> 3 ");
        ASSERT_TRUE(service().changePictures(1, 3));
        EXPECT_EQ(described(), "2> 3 1 ");
        ASSERT_TRUE(service().changePictures(3, 1));
        queueDialogAnswer(newFiles(1).first());
        ASSERT_TRUE(service().addPictures({}));
        EXPECT_EQ(described(), "1 2> 3  ");
        ASSERT_TRUE(service().deletePicture(service().loadFlashPictures().frames.last().unitId));
        presentation().transactionTool().undo(2);
    }
}

TEST_F(Carousels, goOnWhereASmartAnimationBeganThem)
{
    addPhotos(3);
    AnimationSequence sequence = slide.timeline().mainSequence();
    Shape* former = nullptr;
    for (Shape* photo : slide.shapes().range()) {
        if (!photo->drawing().isPicture())
            continue;
        photo->setFrame({200, 120, 300, 200});
        for (const auto& [name, value] : {std::pair(TagKey::diagramModelType, QStringLiteral("flashPicture")),
                                          {TagKey::unitType, QStringLiteral("\u03B6_h_d")}})
            photo->tags().add(name, value);
        sequence.addEffect(*photo, animation::EffectType::Fade, animation::EffectClass::Entrance);
        if (former)
            sequence.addEffect(*former, animation::EffectType::Fade, animation::EffectClass::Exit)
                ->setTriggerType(animation::Trigger::WithPrevious);
        former = photo;
    }
    sequence.addEffect(*former, animation::EffectType::Fade, animation::EffectClass::Exit);

    const Carousel carousel = service().loadFlashPictures();
    ASSERT_EQ(carousel.frames.size(), 3);
    queueDialogAnswer(newFiles(1).first());
    ASSERT_TRUE(service().addPictures({}));
    ASSERT_EQ(listed().size(), 4);
    EXPECT_EQ(shown(), listed());
    ASSERT_TRUE(service().deletePicture(service().loadFlashPictures().frames[1].unitId));
    ASSERT_TRUE(service().setFlashTimes(2));
    EXPECT_EQ(shown(), rounds(2));
}

TEST_F(Carousels, fromTemplatesThatDontWorkChangeNothing)
{
    addPhotos(2);
    const QByteArray before = bytesOf(presentation());
    const auto damaged = [&](const QByteArray& content) {
        QFile file(folder.filePath("template.pptx"));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
        QVariantMap record = templateFor("fade");
        const QString path = onlineTemplateLocalPath(record["mb_url"].toString());
        QDir().mkpath(QFileInfo(path).path());
        QFile cached(path);
        EXPECT_TRUE(cached.open(QIODevice::WriteOnly));
        cached.write(content);
        record["md_5"] = QString::fromLatin1(QCryptographicHash::hash(content, QCryptographicHash::Md5).toHex());
        record["file_size"] = QString::number(content.size());
        return record;
    };
    EXPECT_FALSE(apply(damaged("no presentation")));
    EXPECT_FALSE(apply(damaged(deck().slide().shape("no frame").saved())));
    EXPECT_EQ(partsOf(bytesOf(presentation())), partsOf(before));

    // One with a single frame works.
    const int steps = presentation().transactionTool().undoCount();
    const QByteArray frame = deck()
                                 .slide()
                                 .picture(plainImage(Qt::gray))
                                 .at(0, 0, 300, 200)
                                 .tagged(TagKey::diagramModelType, "flashPicture")
                                 .tagged(TagKey::unitType, QStringLiteral("\u03B6_h_d"))
                                 .tagged(TagKey::unitIndex, "1_1_1")
                                 .saved();
    for (const char* type : {"stack", "horizontal"}) {
        QVariantMap record = damaged(frame);
        record["type"] = type;
        ASSERT_TRUE(apply(record)) << type;
        EXPECT_EQ(listed().size(), 2);
        EXPECT_EQ(shown(), listed());
        presentation().transactionTool().undo();
    }
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);

    // The slide goes while the template comes.
    answers.clear();
    const QVariantMap record = templateFor("wipe");
    ASSERT_TRUE(service().applyOnlineTemplate("stack", record, {{"data", QVariantList{record}}}));
    slide.remove();
    ASSERT_TRUE(waitUntil([&] { return !answers.isEmpty(); }, Long));
    EXPECT_FALSE(answers.last());
}

// The small copies of its pictures go with the former one.
TEST_F(Carousels, takeThePicturesOfTheFormerOneOnce)
{
    addPhotos(4);
    const QVector<QRgb> photosInOrder = {colourOf(1).rgb(), colourOf(2).rgb(), colourOf(3).rgb(), colourOf(4).rgb()};
    for (const char* motion : {"small", "fade", "small", "row"}) {
        ASSERT_TRUE(apply(templateFor(motion))) << motion;
        EXPECT_EQ(listed(), photosInOrder) << motion;
    }
}

TEST_F(Carousels, refuseWhatTheyCantDo)
{
    EXPECT_FALSE(service().setFlashMode(0)); // there is none yet
    EXPECT_FALSE(service().setConfigStatus(true));
    addPhotos(1);
    ASSERT_TRUE(apply(templateFor("fade")));
    const QByteArray before = bytesOf(presentation());
    EXPECT_FALSE(service().setFlashRate(0));
    EXPECT_FALSE(service().setFlashTimes(0));
    EXPECT_FALSE(service().changePictures(0, 2));
    EXPECT_FALSE(service().deletePicture("unknown"));
    QFile text(folder.filePath("text.png"));
    ASSERT_TRUE(text.open(QIODevice::WriteOnly));
    text.write("no picture");
    text.close();
    queueDialogAnswer(text.fileName());
    EXPECT_FALSE(service().addPictures({}));
    EXPECT_EQ(partsOf(bytesOf(presentation())), partsOf(before));
}

TEST_F(Carousels, areTriedOutWithoutATrace)
{
    addPhotos(3);
    ASSERT_TRUE(apply(templateFor("fade")));
    const QByteArray before = bytesOf(presentation());
    KxWebViewContainer* page = editDesign(".tile.carousel");
    ASSERT_TRUE(page);
    ZenPandoManager* module = ZenPandoManager::instance();
    for (const char* motion : {"wipe", "row"}) {
        const QString tile = QString("document.querySelector('.carousel[data-motion=%1]').").arg(motion);
        runInPage(*page, tile + "onmouseenter()");
        ASSERT_TRUE(waitUntil(
            [&] {
                return service().isPreviewShown({{"data", QVariantList{templateFor(motion)}}});
            },
            Long));
        EXPECT_NE(partsOf(bytesOf(presentation())), partsOf(before));
        runInPage(*page, tile + "onmouseleave()");
        ASSERT_TRUE(waitUntil([&] { return !module->isOpPreviewing(); }, Long));
        EXPECT_EQ(partsOf(bytesOf(presentation())), partsOf(before)) << motion;
    }

    // An edit ends the trial first.
    const QVector<QRgb> own = listed();
    runInPage(*page, "document.querySelector('.carousel[data-motion=row]').onmouseenter()");
    ASSERT_TRUE(waitUntil(
        [&] {
            return service().isPreviewShown({{"data", QVariantList{templateFor("row")}}});
        },
        Long));
    ASSERT_TRUE(service().changePictures(1, 2));
    EXPECT_EQ(listed(), QVector<QRgb>({own[1], own[0], own[2]}));
    EXPECT_EQ(service().loadFlashPictures().layout, FlashLayout::Stack);
}

// A strip from elsewhere may have marks that go along with its pictures.
TEST_F(Carousels, keepTheCompanionsOfAStripInStep)
{
    addPhotos(3);
    ASSERT_TRUE(apply(templateFor("row")));
    const Carousel strip = service().loadFlashPictures();
    AnimationSequence sequence = slide.timeline().mainSequence();
    std::vector<Shape*> marks;
    for (int i = 0; i < 3; ++i) {
        const drawing::AbstractShape& picture = *strip.frames[playedFrames(strip.layout, 3)[i]].pictureShape;
        Shape* mark = slide.shapes().addShape("ellipse", 400 + 30.F * float(i), 500, 20, 20);
        mark->tags().add(TagKey::diagramModelType, "flashPicture");
        mark->tags().add(TagKey::unitType, QStringLiteral("\u03B6_h_i"));
        mark->tags().add(TagKey::unitRelateUnitId, picture.api().tags().value(TagKey::unitId));
        mark->tags().add(TagKey::unitIndex, picture.api().tags().value(TagKey::unitIndex).left(4) + '2');
        if (i > 0) {
            sequence.addEffect(*marks.back(), animation::EffectType::Fade, animation::EffectClass::Exit);
            sequence.addEffect(*mark, animation::EffectType::Fade, animation::EffectClass::Entrance);
        }
        marks.push_back(mark);
    }
    ASSERT_TRUE(service().setFlashTimes(2));
    EXPECT_EQ(shown(), rounds(2));
    for (int click = 0; click < 6; ++click) {
        const QImage picture = animation::pictureOfEffects(slide, click, 600000, pixels);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(picture.pixel(410 + 30 * i, 510) != qRgb(255, 255, 255), i == click % 3) << click << ' ' << i;
    }
    ASSERT_TRUE(service().setFlashRate(4));
    ASSERT_TRUE(service().setFlashTimes(1));
    EXPECT_NEAR(sequence.effects().back()->duration(), 1, 0.01);
}

TEST_F(Carousels, areOrderedOnTheirPage)
{
    addPhotos(3);
    ASSERT_TRUE(apply(templateFor("fade")));
    const KxWebViewContainer* page = editDesign(".shot");
    ASSERT_TRUE(page);
    QVector<QRgb> wanted = listed();
    const auto follows = [&] {
        const QString state = "document.getElementById('content').getAttribute('aria-busy') !== 'true'";
        return waitUntil([&] { return listed() == wanted && runInPage(*page, state).toBool(); }, Long);
    };
    runInPage(*page, "document.querySelector('.shot').dispatchEvent("
                     "new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }))");
    wanted.move(0, 1);
    EXPECT_TRUE(follows());
    runInPage(*page,
              "const shots = document.querySelectorAll('.shot'); shots[2].dispatchEvent(new DragEvent('dragstart'));"
              "shots[0].dispatchEvent(new DragEvent('drop', { cancelable: true }))");
    wanted.move(2, 0);
    EXPECT_TRUE(follows());
    runInPage(*page, "document.querySelectorAll('.shot')[1].querySelectorAll('button')[1].click()");
    wanted.remove(1);
    EXPECT_TRUE(follows());
    queueDialogAnswer(newFiles(1).first());
    runInPage(*page, "document.getElementById('add').click()");
    wanted.append(colourOf(photos).rgb());
    EXPECT_TRUE(follows());

    // The page is about this slide still, when the user goes on to the next one.
    _Slide* next = slide.duplicate();
    ASSERT_TRUE(next);
    next->select();
    turn(3);
    const int steps = presentation().transactionTool().undoCount();
    runInPage(*page, "document.querySelector('details').open = true");
    runInPage(*page, "document.querySelectorAll('.shot')[1].querySelectorAll('button')[1].click()");
    EXPECT_TRUE(follows());
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    EXPECT_FALSE(service().configStatus());
}

TEST_F(Carousels, haveAPageThatFollowsTheSlide)
{
    addPhotos(3);
    ASSERT_TRUE(apply(templateFor("fade")));
    _Slide* narrow = slide.duplicate();
    ASSERT_TRUE(narrow);
    narrow->shapes().addShape("rect", 0, 100, 30, 430); // beside the pictures
    slide.select();
    const KxWebViewContainer* page = editDesign("#play");
    ASSERT_TRUE(page);
    const QString hasPlay = "document.getElementById('play') !== null && ";
    const QString row = "document.querySelector('.carousel[data-motion=row]')";
    const std::pair<_Slide*, QString> visits[] = {
        {presentation().slides().item(1), "!document.getElementById('empty').hidden"},
        {&slide, hasPlay + "!" + row + ".disabled"},
        {narrow, hasPlay + row + ".disabled"}};
    for (const auto& visit : visits) {
        visit.first->select();
        turn(3);
        runInPage(*page, "document.documentElement.dispatchEvent(new Event('pointerenter'))");
        EXPECT_TRUE(waitUntil([&] { return runInPage(*page, visit.second).toBool(); }, Long))
            << visit.second.toStdString();
    }
    // And the slide itself may change.
    presentation().transactionTool().begin();
    narrow->shapes().item(narrow->shapes().count())->remove();
    presentation().transactionTool().commit("Delete Object");
    EXPECT_TRUE(waitUntil([&] { return !runInPage(*page, row + ".disabled").toBool(); }, Long));
}

TEST_F(Carousels, keepWhatTheUserHasCutOffOutOfSightOnly)
{
    QImage halves = plainImage(Qt::blue, 120, 40);
    for (int y = 0; y < 40; ++y)
        for (int x = 60; x < 120; ++x)
            halves.setPixelColor(x, y, Qt::green);
    const struct {
        const char* file;
        drawing::RelativeRectangle crop;
    } cases[] = {{"fills.jpg", {0.5, 0, 0, 0}},
                 {"whole.png", {0.5, 0, 0, 0.6}}, // with air around it
                 {"blurred.jpg", {0.5, 0, 0.4, 0}}};
    for (const auto& [file, crop] : cases) {
        SCOPED_TRACE(file);
        while (slide.shapes().count() > 1)
            slide.shapes().item(2)->remove();
        addPhotos(2);
        const QString photo = folder.filePath(file);
        ASSERT_TRUE(halves.save(photo));
        Shape& cropped = *slide.shapes().addPicture(photo, 400, 300, 120, 80);
        ASSERT_EQ(cropped.picture().setSourceRectangle(crop), S_OK);
        const drawing::PictureAtomPtr atom = cropped.picture().atom();
        ASSERT_TRUE(apply(templateFor("fade")));
        const auto frameOf = [&]() -> drawing::AbstractShape* {
            for (drawing::AbstractShape* frame : service().loadFlashPictures().pictures())
                if (frame->api().picture().atom() == atom)
                    return frame;
            return nullptr;
        };
        for (int turn = 0; turn < 2; ++turn) {
            ASSERT_TRUE(frameOf()) << "the whole picture has left the file";
            EXPECT_GE(frameOf()->picture().sourceRectangle().left, 0.499);
            ASSERT_TRUE(service().changePictures(3, 1));
        }
    }
}

TEST_F(Carousels, leaveNothingOfAPictureThatIsDeletedOnTheSlide)
{
    addPhotos(3);
    ASSERT_TRUE(apply(templateFor("small")));
    const int before = slide.shapes().count();
    const FlashPictureFrame frame = service().loadFlashPictures().frames[1];
    ASSERT_EQ(frame.relatedShapes.size(), 1U);
    frame.pictureShape->api().select();
    ASSERT_TRUE(view().editor().removeSelected("Delete"));
    EXPECT_EQ(slide.shapes().count(), before - 2);
    presentation().transactionTool().undo();
    EXPECT_EQ(slide.shapes().count(), before);
}

TEST_F(Carousels, openOnTheNextPictureWhenTheFirstIsDeletedOnTheSlide)
{
    addPhotos(3);
    for (const QVariantMap& record : templates()) {
        if (record["type"] != "stack")
            continue;
        const std::string name = record["motion"].toString().toStdString();
        ASSERT_TRUE(apply(record)) << name;
        const QVector<QRgb> all = listed();
        service().loadFlashPictures().frames[0].pictureShape->api().select();
        ASSERT_TRUE(view().editor().removeSelected("Delete"));
        EXPECT_EQ(shown(), all.mid(1)) << name;
        presentation().transactionTool().undo(2);
    }
}

// One part of a design that is being applied.
TEST_F(Carousels, standInTheirPlaceOfADesign)
{
    Deck made = deck().slide();
    for (const Qt::GlobalColor colour : {Qt::red, Qt::green, Qt::blue})
        made.picture(plainImage(colour, 120, 80)).tagged(TagKey::originalShape, QString::number(int(colour)));
    const KRecognitionStoreScope inForce(readingOf(
        made.on(1), {{"d", "1", &made.shape(1, 1)}, {"d", "2", &made.shape(1, 2)}, {"d", "3", &made.shape(1, 3)}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {300, 100, 600, 400});
    const QString carousel = cachedFile(deckFrom(fetchFromStandIn(templateFor("fade")["mb_url"].toString())));
    for (const QString& path : {carousel, cachedFile(deck().slide())}) {
        FeatureResult features;
        features.carousels = {{path, "stack", {"t*d*1"}}};
        _Slide& copy = *made.on(1).duplicate();
        const KRecognitionStoreScope ofCopy(readingOf(
            copy,
            {{"d", "1", copy.shapes().item(1)}, {"d", "2", copy.shapes().item(2)}, {"d", "3", copy.shapes().item(3)}}));
        ASSERT_EQ(applyIntelligentLayout(&made.presentation(), copy.index(),
                                         {cachedFile(design), {}, {}, pairsOf(copy, {"d*1>d*1", "d*2>d*1", "d*3>d*1"})},
                                         {{}, false, false, &features}),
                  S_OK);
        const Carousel found = readCarousel(made.slides().item(copy.index()));
        EXPECT_EQ(found.frames.size(), path == carousel ? 3 : 0);
        EXPECT_EQ(made.slides().item(copy.index())->shapes().count(), 3);
        for (const drawing::AbstractShape* picture : found.pictures()) {
            EXPECT_TRUE(QRectF(300, 100, 600, 400).contains(picture->api().frame()));
            EXPECT_FALSE(picture->api().tags().value(TagKey::originalShape).isEmpty());
        }
    }
}
