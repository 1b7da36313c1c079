// Carousels as a person meets them: the slide's pictures take turns, and go on doing so whatever is changed.
#include "zenpando/effects/flashpicture/carousels_test.h"

namespace
{

QByteArray bytesOf(_Presentation& presentation)
{
    QByteArray bytes;
    presentation.saveToBytes(bytes);
    return bytes;
}

} // namespace

// The nine templates go through the counts 1, 2, 3, 6, 10, 1, 2, 3, 6, so both fewer photos than
// the three frames a carousel has at least, and many more, are tried.
TEST_F(Carousels, showEachPhotoWithEveryTemplate)
{
    const QVector<QVariantMap> all = templates();
    ASSERT_EQ(all.size(), 9);
    const int counts[] = {1, 2, 3, 6, 10};
    int next = 0;
    for (const QVariantMap& record : all) {
        const int count = counts[next++ % 5];
        const std::string name = record["motion"].toString().toStdString() + ", " + std::to_string(count);
        // Taken before the photos are added; the loop at the end undoes down to this count and so
        // removes them as well.
        const int steps = presentation().transactionTool().undoCount();
        // Starts the colours again at 1, which the expected list below relies on.
        photos = 0;
        addPhotos(count);
        const QByteArray filled = bytesOf(presentation());
        ASSERT_TRUE(apply(record)) << name;
        QVector<QRgb> expected;
        for (int i = 1; i <= count; ++i)
            expected.append(colourOf(i).rgb());
        EXPECT_EQ(listed().mid(0, count), expected) << name;
        // One photo gives a count of 3, ten give 10: unfilled frames are counted too.
        EXPECT_EQ(service().loadFlashPictures().count(), std::max(3, count)) << name;
        // A stack must show exactly the photos. For the other types only the first entries are
        // compared.
        EXPECT_EQ(record["type"] == "stack" ? shown() : shown().mid(0, count), expected) << name;
        // One undo must take back the whole template. The parts of the file are compared, not its
        // raw bytes.
        presentation().transactionTool().undo();
        EXPECT_EQ(partsOf(bytesOf(presentation())), partsOf(filled)) << name;
        while (presentation().transactionTool().undoCount() > steps)
            presentation().transactionTool().undo();
        while (slide.shapes().count() > 1)
            slide.shapes().item(2)->remove();
    }
}

// The content frame reaches from x = 60 to 660 but holds two short words. The room found must
// begin inside that frame, left of 300, which works only if the words and not their frame count as
// occupied.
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
    // The line leaves a band of 960 by 150 above it, and the notes leave 330 by 370 at the lower
    // left. The band has more area (144000 against 122100), but its height limits a picture, so
    // the lower room must win.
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
    // A picture that fills the slide and lies at the back is taken for its ground. It must
    // therefore be missing from the list of carousel pictures and keep its frame.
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
    // Each template is applied over the former one. The single photo must remain the only picture
    // listed and shown, with two of the three frames left as spares.
    for (const char* motion : {"change", "dots", "small"}) {
        ASSERT_TRUE(apply(templateFor(motion)));
        EXPECT_EQ(listed(), QVector<QRgb>{blue}) << motion;
        EXPECT_EQ(shown(), listed()) << motion;
        ASSERT_EQ(service().loadFlashPictures().spares.size(), 2) << motion;
    }
    // Only place 1 is filled, so there is nothing at place 2 to move.
    EXPECT_FALSE(service().changePictures(2, 1));
    // Loads the carousel anew on each call, since filling or deleting a spare shifts the others.
    const auto spare = [&](int i) { return service().loadFlashPictures().spares[i].unitId; };
    queueDialogAnswer(newFiles(1).first());
    // The second spare is filled while the first stays empty; the new picture still comes directly
    // after the existing one.
    ASSERT_TRUE(service().addPictures(spare(1)));
    const QVector<QRgb> both{blue, colourOf(photos).rgb()};
    EXPECT_EQ(listed(), both);
    EXPECT_EQ(shown(), both);
    // Deleting the spare that is left lowers the count from 3 to 2 and must not change the show.
    ASSERT_TRUE(service().deletePicture(spare(0)));
    EXPECT_EQ(service().loadFlashPictures().count(), 2);
    EXPECT_EQ(shown(), both);
    // Takes back the deletion and the filling, which brings back both spares.
    presentation().transactionTool().undo(2);
    EXPECT_EQ(service().loadFlashPictures().spares.size(), 2);
    EXPECT_EQ(shown(), listed());
}

// A series of whatever a person may do on the page. After each of them the list is the order of the show.
TEST_F(Carousels, goOnAsTheirPageSays)
{
    // Without SEED in the environment the value is 0, so the series is the same on each run. A
    // larger SEED gives another series and also more steps.
    std::mt19937 random(qEnvironmentVariableIntValue("SEED") + 7);
    const auto below = [&](int count) { return int(random() % uint(count)); };
    for (const QVariantMap& record : templates()) {
        while (slide.shapes().count() > 1)
            slide.shapes().item(2)->remove();
        addPhotos(4);
        ASSERT_TRUE(apply(record));
        // The model of the test: each action below is done to the carousel and to this list, and
        // the two are compared after every step.
        QVector<QRgb> wanted = listed();
        FlashSettings settings;
        QString done = record["motion"].toString();
        for (int i = 0; i < 14 + qEnvironmentVariableIntValue("SEED"); ++i) {
            const Carousel carousel = service().loadFlashPictures();
            const int count = carousel.frames.size();
            const int place = below(count);
            // The place counts in the order of play, whereas the frames may be stored in another
            // order; playedFrames() translates from one to the other.
            const QString id = carousel.frames[playedFrames(carousel.layout, count)[place]].unitId;
            // below(6) gives 0 to 5, so the default case is reached only at the seventh step, once
            // for each template.
            switch (i == 6 ? 6 : below(6)) {
            case 0: {
                const int more = 1 + below(3);
                if (count == mostFlashPictures) {
                    ASSERT_FALSE(service().addPictures({})); // without asking for files
                    break;
                }
                queueDialogAnswer(newFiles(more).join('|'));
                ASSERT_TRUE(service().addPictures({}));
                // Files beyond the limit are dropped. With photos at 10 after adding 3, the
                // colours appended are 8, 9 and 10, as far as there is room.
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
                // The last picture can't be deleted, so with a count of 1 the call must fail and
                // the list stays.
                ASSERT_EQ(service().deletePicture(id), count > 1);
                if (count > 1)
                    wanted.remove(place);
                done += " delete";
                break;
            case 3: {
                const int to = below(count);
                // The service counts places from 1, the list from 0. Moving a picture to its own
                // place is allowed and must succeed too.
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
                // In automatic mode the slide must run without a single click; after going back,
                // the comparison below must still hold.
                EXPECT_EQ(animation::SlidePlayer(slide).clickCount(), 0) << done.toStdString();
                ASSERT_TRUE(service().setFlashMode(1));
                done += " mode";
            }
            ASSERT_EQ(listed(), wanted) << done.toStdString();
            const bool moves = wanted.size() > 1;
            // A single picture has nothing to alternate with, so it is shown once however many
            // rounds are set.
            ASSERT_EQ(shown(), moves ? rounds(settings.times) : wanted) << done.toStdString();
            ASSERT_EQ(service().settings().rate, settings.rate);
            ASSERT_EQ(service().settings().times, settings.times);
        }
        // Saves and reads the presentation again, so that the order is proved to be in the file
        // and not just in the objects in memory. The pictures are recognised by their colour.
        const Deck reopened = deckFrom(bytesOf(presentation()));
        const Carousel kept = readCarousel(&reopened.on(slide.index()));
        const QVector<int> played = playedFrames(kept.layout, kept.frames.size());
        ASSERT_EQ(played.size(), wanted.size());
        for (int i = 0; i < played.size(); ++i)
            EXPECT_EQ(colourOf(*kept.frames[played[i]].pictureShape), wanted[i]);
    }
}

// Adding, deleting and setting the rounds each change the effects, and none of them may bring back
// a click.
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
        // The two rounds were set while the carousel was automatic; they must survive the change
        // of mode.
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
    // With media set, the picture is a film and must not be taken as a photo: it stays on the
    // slide, and only the three photos are listed.
    ASSERT_EQ(film->drawing().setMedia("film", 0), S_OK);
    for (const char* motion : {"fade", "row"}) {
        ASSERT_TRUE(apply(templateFor(motion)));
        EXPECT_FALSE(film->isFree());
        // The title keeps its click, which comes first; the first picture is there from the start.
        EXPECT_EQ(animation::SlidePlayer(slide).clickCount(), 3) << motion;
        // The title's click comes before any change of picture, so the first photo is seen twice
        // at the start: 1, 1, 2, 3. Without the first entry this equals the list.
        const QVector<QRgb> all = shown();
        EXPECT_EQ(all.mid(1), listed()) << motion;
        EXPECT_EQ(all.first(), listed().first()) << motion;
        ASSERT_TRUE(service().changePictures(1, 3));
        ASSERT_TRUE(service().setFlashTimes(2));
        // With "row" the title's effect has to remain in front after the carousel was changed. For
        // "fade" its position is not checked, only that it is still there.
        EXPECT_EQ(sequence.effects().front()->target() == &title || motion == std::string("fade"), true);
        const auto effects = sequence.effects();
        // Exactly one: the user's effect must be neither lost nor doubled when the carousel's
        // effects are made anew.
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
        // The photos get the descriptions 1, 2 and 3, and the second gets a link as well. Other
        // shapes, such as the title, are skipped and don't use up a number.
        const pugi::xml_node facts = shapetree::nonVisual(photo->node()).child("p:cNvPr");
        slide.journal().setAttribute(facts, "descr", std::to_string(++number));
        if (number == 2)
            slide.journal().setAttribute(slide.journal().ensure(facts, "a:hlinkClick"), "action",
                                         "ppaction://hlinkshowjump?jump=nextslide");
    }
    presentation().transactionTool().commit("describe");
    // Joins the descriptions in the order of play and marks a link with ">". The result "1 2> 3 "
    // thus shows at once whether a link or a description has stayed behind at its old place.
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
        // The added picture has no description and contributes only its space, hence two spaces at
        // the end.
        EXPECT_EQ(described(), "1 2> 3  ");
        ASSERT_TRUE(service().deletePicture(service().loadFlashPictures().frames.last().unitId));
        // Takes back the deletion and the addition, so the next template finds the three described
        // photos in their order.
        presentation().transactionTool().undo(2);
    }
}

TEST_F(Carousels, goOnWhereASmartAnimationBeganThem)
{
    addPhotos(3);
    // Builds by hand what a carousel can start from: photos in one place, tagged but without a
    // unit index, where each entrance goes together with the exit of the photo before.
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
    // The last photo has no successor to leave with, so it gets an exit of its own.
    sequence.addEffect(*former, animation::EffectType::Fade, animation::EffectClass::Exit);

    const Carousel carousel = service().loadFlashPictures();
    ASSERT_EQ(carousel.frames.size(), 3);
    queueDialogAnswer(newFiles(1).first());
    ASSERT_TRUE(service().addPictures({}));
    ASSERT_EQ(listed().size(), 4);
    // Equal lists mean that the new picture has joined the chain of effects and not just the
    // slide.
    EXPECT_EQ(shown(), listed());
    ASSERT_TRUE(service().deletePicture(service().loadFlashPictures().frames[1].unitId));
    ASSERT_TRUE(service().setFlashTimes(2));
    // Three pictures are left after one was added and one deleted, and both rounds must run
    // through them.
    EXPECT_EQ(shown(), rounds(2));
}

TEST_F(Carousels, fromTemplatesThatDontWorkChangeNothing)
{
    addPhotos(2);
    const QByteArray before = bytesOf(presentation());
    // Puts the content where the download would be cached and gives the record its matching
    // checksum and size. That way it is the content that decides whether applying works, not a
    // mismatch with the record.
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
    // The first content is no presentation at all; the second is a valid one whose shape lacks the
    // tags of a frame. Both must leave the slide as it was.
    EXPECT_FALSE(apply(damaged("no presentation")));
    EXPECT_FALSE(apply(damaged(deck().slide().shape("no frame").saved())));
    EXPECT_EQ(partsOf(bytesOf(presentation())), partsOf(before));

    // One with a single frame works.
    const int steps = presentation().transactionTool().undoCount();
    // One tagged frame for two photos: applying has to provide the second frame itself, for a
    // stack as well as for a horizontal strip.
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
    // One undo for each successful application brings the count back, so applying is a single
    // step.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);

    // The slide goes while the template comes.
    answers.clear();
    const QVariantMap record = templateFor("wipe");
    // The request is accepted while the slide still exists. Its answer comes later, when the slide
    // has been removed, and must then report failure.
    ASSERT_TRUE(service().applyOnlineTemplate("stack", record, {{"data", QVariantList{record}}}));
    slide.remove();
    ASSERT_TRUE(waitUntil([&] { return !answers.isEmpty(); }, Long));
    EXPECT_FALSE(answers.last());
}

// The small copies of its pictures go with the former one.
TEST_F(Carousels, takeThePicturesOfTheFormerOneOnce)
{
    // "small" adds small copies of the photos. If the next template took these for pictures, more
    // than four would be listed.
    addPhotos(4);
    const QVector<QRgb> photosInOrder = {colourOf(1).rgb(), colourOf(2).rgb(), colourOf(3).rgb(), colourOf(4).rgb()};
    for (const char* motion : {"small", "fade", "small", "row"}) {
        ASSERT_TRUE(apply(templateFor(motion))) << motion;
        EXPECT_EQ(listed(), photosInOrder) << motion;
    }
}

TEST_F(Carousels, refuseWhatTheyCantDo)
{
    // Settings need a carousel, so they fail on a slide that has none.
    EXPECT_FALSE(service().setFlashMode(0)); // there is none yet
    EXPECT_FALSE(service().setConfigStatus(true));
    addPhotos(1);
    ASSERT_TRUE(apply(templateFor("fade")));
    const QByteArray before = bytesOf(presentation());
    // Rates, rounds and places start at 1; 0 is out of range for each of them.
    EXPECT_FALSE(service().setFlashRate(0));
    EXPECT_FALSE(service().setFlashTimes(0));
    EXPECT_FALSE(service().changePictures(0, 2));
    EXPECT_FALSE(service().deletePicture("unknown"));
    // The name says picture, the content does not. Adding must fail when the file can't be read as
    // an image.
    QFile text(folder.filePath("text.png"));
    ASSERT_TRUE(text.open(QIODevice::WriteOnly));
    text.write("no picture");
    text.close();
    queueDialogAnswer(text.fileName());
    EXPECT_FALSE(service().addPictures({}));
    // None of the refused calls may leave a trace in the file, not even one that fails halfway.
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
        // Hovering starts the trial asynchronously, so the test waits until the trial of this very
        // template is shown.
        ASSERT_TRUE(waitUntil(
            [&] {
                return service().isPreviewShown({{"data", QVariantList{templateFor(motion)}}});
            },
            Long));
        // The trial really changes the presentation; otherwise the comparison after leaving would
        // prove nothing.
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
    // The trial shows a row when the edit comes. The edit must apply to the user's own stack: its
    // layout returns, and only its first two pictures change places.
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
        // The frames are walked in the order of play, so the mark at i belongs to the picture
        // shown at turn i.
        const drawing::AbstractShape& picture = *strip.frames[playedFrames(strip.layout, 3)[i]].pictureShape;
        Shape* mark = slide.shapes().addShape("ellipse", 400 + 30.F * float(i), 500, 20, 20);
        mark->tags().add(TagKey::diagramModelType, "flashPicture");
        mark->tags().add(TagKey::unitType, QStringLiteral("\u03B6_h_i"));
        mark->tags().add(TagKey::unitRelateUnitId, picture.api().tags().value(TagKey::unitId));
        // The mark's index is its picture's with another last digit: "1_1_1" becomes "1_1_2".
        // Together with the related unit's id this ties the mark to the picture.
        mark->tags().add(TagKey::unitIndex, picture.api().tags().value(TagKey::unitIndex).left(4) + '2');
        // Each mark but the first fades in after the one before it fades out, so that one mark is
        // visible at a time.
        if (i > 0) {
            sequence.addEffect(*marks.back(), animation::EffectType::Fade, animation::EffectClass::Exit);
            sequence.addEffect(*mark, animation::EffectType::Fade, animation::EffectClass::Entrance);
        }
        marks.push_back(mark);
    }
    ASSERT_TRUE(service().setFlashTimes(2));
    EXPECT_EQ(shown(), rounds(2));
    // Three pictures in two rounds make six states, and the marks must have been given the second
    // round too. At click 4, for instance, 4 % 3 = 1, so only the middle mark may be seen.
    for (int click = 0; click < 6; ++click) {
        const QImage picture = animation::pictureOfEffects(slide, click, 600000, pixels);
        // Samples the centre of each mark: they are 20 wide, start at 400 and stand 30 apart,
        // which gives x = 410, 440 and 470 at y = 510. A pixel that is not white means the mark is
        // visible.
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(picture.pixel(410 + 30 * i, 510) != qRgb(255, 255, 255), i == click % 3) << click << ' ' << i;
    }
    ASSERT_TRUE(service().setFlashRate(4));
    ASSERT_TRUE(service().setFlashTimes(1));
    // The new rate must reach the effects already in the sequence, up to the very last.
    EXPECT_NEAR(sequence.effects().back()->duration(), 1, 0.01);
}

// One part of a design that is being applied.
TEST_F(Carousels, standInTheirPlaceOfADesign)
{
    Deck made = deck().slide();
    for (const Qt::GlobalColor colour : {Qt::red, Qt::green, Qt::blue})
        made.picture(plainImage(colour, 120, 80)).tagged(TagKey::originalShape, QString::number(int(colour)));
    // Tells the layout which shapes hold the three pictures. It is in force for as long as this
    // object lives.
    const KRecognitionStoreScope inForce(readingOf(
        made.on(1), {{"d", "1", &made.shape(1, 1)}, {"d", "2", &made.shape(1, 2)}, {"d", "3", &made.shape(1, 3)}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {300, 100, 600, 400});
    const QString carousel = cachedFile(deckFrom(fetchFromStandIn(templateFor("fade")["mb_url"].toString())));
    // Runs once with a real carousel and once with an empty slide, from which no carousel can be
    // made.
    for (const QString& path : {carousel, cachedFile(deck().slide())}) {
        FeatureResult features;
        features.carousels = {{path, "stack", {"t*d*1"}}};
        _Slide& copy = *made.on(1).duplicate();
        // The copy has shapes of its own, so it needs its own reading; the one above refers to the
        // shapes of the first slide.
        const KRecognitionStoreScope ofCopy(readingOf(
            copy,
            {{"d", "1", copy.shapes().item(1)}, {"d", "2", copy.shapes().item(2)}, {"d", "3", copy.shapes().item(3)}}));
        // The three pictures are all paired with the design's one picture place, and the feature
        // says that this place is to become a carousel.
        ASSERT_EQ(applyIntelligentLayout(&made.presentation(), copy.index(),
                                         {cachedFile(design), {}, {}, pairsOf(copy, {"d*1>d*1", "d*2>d*1", "d*3>d*1"})},
                                         {{}, false, false, &features}),
                  S_OK);
        const Carousel found = readCarousel(made.slides().item(copy.index()));
        EXPECT_EQ(found.frames.size(), path == carousel ? 3 : 0);
        // Three shapes in both cases: the pictures are on the slide even when the template gives
        // no carousel, and none is left twice.
        EXPECT_EQ(made.slides().item(copy.index())->shapes().count(), 3);
        for (const drawing::AbstractShape* picture : found.pictures()) {
            // The frames have to stay within the place that the design gives them, and the
            // pictures keep the tag that leads back to their originals.
            EXPECT_TRUE(QRectF(300, 100, 600, 400).contains(picture->api().frame()));
            EXPECT_FALSE(picture->api().tags().value(TagKey::originalShape).isEmpty());
        }
    }
}
