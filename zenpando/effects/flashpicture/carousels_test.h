// Slides with photos that a carousel shows.
#pragma once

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

// Empties a slide down to a title, fills it with plain coloured photos and applies online carousel
// templates to it. Each photo takes its colour from a running number, so one pixel tells which
// photo stands where. The service reports its outcome by signals: the constructor connects to two
// of them, the results gather in answers, and apply() waits for one. After that listed() reads the
// order of the photos from the loaded carousel, while shown() reads it from rendered pictures of
// the slide, one for each click count.
constexpr int Long = 60000;
constexpr QSize pixels(960, 540); // one for each point

inline QColor colourOf(int number)
{
    // 29 shares no divisor with 360, so a hue comes back only after 360 numbers. Number 13 gives
    // hue 377 % 360 = 17 and value 120 + 481 % 130 = 211.
    return QColor::fromHsv(number * 29 % 360, 255, 120 + number * 37 % 130);
}

inline QRgb colourOf(const drawing::AbstractShape& picture)
{
    const drawing::Fill fill = picture.picture();
    const QImage image = fill.blip().blipAtom()->image().toImage();
    // The centre of the cropped part, not of the whole image, so the pixel is one that the picture
    // really shows.
    return image.pixel(fill.sourceRectangle().appliedTo(image.rect()).center().toPoint());
}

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
        // Kept for the destructor: the lambdas hold this and have no context object, so Qt
        // wouldn't end the connections with the fixture, and a later signal would write to a dead
        // list.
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
            // The second of each three photos is upright, so carousels meet both forms. Five stand
            // in a line: photo 5 starts the second one at left 60, top 310.
            const QSize form = i % 3 == 1 ? QSize(40, 60) : QSize(60, 40);
            const QByteArray photo = pngOf(plainImage(colourOf(++photos), form.width(), form.height()));
            slide.shapes().addPicture(photo, 60 + 160 * (i % 5), 130 + 180 * (i / 5), form.width() * 2,
                                      form.height() * 2);
        }
    }

    bool apply(const QVariantMap& record)
    {
        // Answers from an earlier call would end the wait at once and pass for this one's.
        answers.clear();
        const QVariantMap files{{"data", QVariantList{record}}};
        // If the service refuses at once, nothing is waited for. The check for an answer also
        // keeps last() from running on an empty list.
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
        // The frame played first marks the middle. An empty order gives 0 here, so the carousel
        // needs at least one frame.
        const int middle = playedFrames(carousel.layout, carousel.frames.size()).value(0);
        const QPoint place = carousel.frames[middle].pictureShape->api().frame().center().toPoint();
        QVector<QRgb> colours;
        const int clicks = animation::SlidePlayer(slide).clickCount();
        // Includes the state before the first click: three clicks give four colours.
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
    // Shared by addPhotos() and newFiles(), so neither colours nor file names start again between
    // calls.
    int photos = 0;
};
