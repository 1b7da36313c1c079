// Carousels as a person meets them: the slide's pictures take turns, and go on doing so whatever is changed.
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"
#include "zenpando/effects/flashpicture/service/kflashpictureonlinedataservice.h"
#include "zenpando/online/standin_test.h"

#include "host/animation/slideplayer.h"
#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/dialogs.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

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
    return picture.picture().blip().blipAtom()->image().toImage().pixel(0, 0);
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
            slide.shapes().addPicture(photo, 60 + 160 * (i % 5), 130 + 180 * (i / 5), form.width() * 2, form.height() * 2);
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
        const QByteArray before = bytesOf(presentation());
        const int steps = presentation().transactionTool().undoCount();
        photos = 0;
        addPhotos(count);
        const QByteArray filled = bytesOf(presentation());
        ASSERT_TRUE(apply(record)) << name;
        QVector<QRgb> expected;
        for (int i = 1; i <= count; ++i)
            expected.append(colourOf(i).rgb());
        EXPECT_EQ(listed().mid(0, count), expected) << name;
        EXPECT_EQ(listed().size(), std::max(3, count)) << name;
        EXPECT_EQ(shown().mid(0, count), expected) << name;
        presentation().transactionTool().undo();
        EXPECT_EQ(partsOf(bytesOf(presentation())), partsOf(filled)) << name;
        while (presentation().transactionTool().undoCount() > steps)
            presentation().transactionTool().undo();
        while (slide.shapes().count() > 1)
            slide.shapes().item(2)->remove();
    }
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
    }
}
