// What the slide's pictures show, and the cutout of a portrait.
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"

#include "zenpando/beautify/pane/controller/kxrunnercontrolleradapter.h"
#include "zenpando/online/pictures/kximagerecognizerunner.h"

#include <QGuiApplication>
#include <QScreen>

#include <algorithm>

namespace
{

// Learns what the slide's pictures show and has a portrait cut out when that is wanted. The
// pictures collected for the recognition are the ones the cutout sends, so requestImageRecognition
// has to run first. Its reply fills m_known.imageInfos by shape id, starts the search for logo
// colours, completes the match parameters and tries the match. A cutout is kept in m_known.cutout,
// from where it changes the picture sizes told to the match and becomes the picture offered as a
// replacement.
constexpr int Found = 200;
constexpr int mostLogos = 4; // whose colours are looked for

QVariantMap infoOf(int shapeId, const aiapi::ClassifyItem& item)
{
    QVariantMap info{{"shapeId", shapeId}};
    if (item.classified)
        info.insert("type", item.label);
    // The place is told only if the detection itself succeeded; a picture can have a type without
    // a place, or the reverse.
    if (item.detectionCode == Found) {
        const auto [x, y, width, height] = item.coordinate;
        info.insert("coordinate", QVariantMap{{"x", x}, {"y", y}, {"w", width}, {"h", height}});
    }
    return info;
}

// As requests count: about tenths of a millimetre.
QSize requestSize(const ImgCutoutInfo& cutout)
{
    // Makes 253.8 units to the inch. At 96 dots per inch, 192 pixels are 2 inches or 507.6 units,
    // cut down to 507.
    constexpr double unitsOfInch = 72 * 3.525F;
    const QScreen* screen = QGuiApplication::primaryScreen();
    const QSizeF dpi = screen ? QSizeF(screen->logicalDotsPerInchX(), screen->logicalDotsPerInchY()) : QSizeF(96, 96);
    return {int(cutout.width / dpi.width() * unitsOfInch), int(cutout.height / dpi.height() * unitsOfInch)};
}

// The cutout in its own form, as large as the picture's place allows.
QVariantMap fittedInto(QVariantMap place, const QSize& cutout)
{
    // A place without width or height, or an empty cutout, keeps its entries, as there is nothing
    // to scale by.
    if (const QSize room(place.value("w").toInt(), place.value("h").toInt()); !room.isEmpty() && !cutout.isEmpty()) {
        // Scales up as well as down: a cutout of 100 x 200 in a room of 400 x 300 becomes 150 x
        // 300.
        const QSize fitted = cutout.scaled(room, Qt::KeepAspectRatio);
        place.insert({{"w", fitted.width()}, {"h", fitted.height()}});
    }
    // The origin entries take the cutout's unscaled size, and only where the place already had
    // them.
    if (place.contains("originW"))
        place.insert("originW", cutout.width());
    if (place.contains("originH"))
        place.insert("originH", cutout.height());
    return place;
}

} // namespace

void KxRunnerController::requestImageRecognition()
{
    _Slide* slide = m_imageRecognition.isDue() ? slideToAskFor() : nullptr;
    if (!slide)
        return;
    stampTime("img_recreq_start");
    m_known.images = {};
    m_known.images.collect(*slide);
    auto* runner = m_imageRecognition.runner = new KxImageRecognizeRunner(this);
    connect(runner, &KxImageRecognizeRunner::finished, this, &KxRunnerController::_onImageRecRequestDone);
    // If nothing could be sent, no signal will come, so the handler is called directly; otherwise
    // the match would wait forever.
    if (failed(runner->request(pathId(), m_known.images.images(), m_known.images.objects())))
        _onImageRecRequestDone({});
}

// The match goes on without what could not be learnt.
void KxRunnerController::_onImageRecRequestDone(const aiapi::ApiResult& result)
{
    if (result.status != 0 && result.status != Found)
        reportUnusualError("sm_imgrec_fail", result.status, pathId());
    const QVector<int>& shapeIds = m_known.images.shapeIds();
    QVector<int> logos;
    // Items belong to shapes by position alone. With 3 shapes and 2 items nobody could tell which
    // is missing, so none is used.
    if (result.items.size() == shapeIds.size())
        for (int i = 0; i < shapeIds.size(); ++i) {
            m_known.imageInfos.insert(QString::number(shapeIds[i]), infoOf(shapeIds[i], result.items[i]));
            if (result.items[i].classified && result.items[i].label == "logo" && logos.size() < mostLogos)
                logos.append(shapeIds[i]);
        }
    // Has to come before _catchMatchExtraParam and requestMatch, which both go on only once this
    // state is set.
    endImageRecognition();
    // Without logos, or if the search cannot start, the empty answer is given at once. The match
    // does not wait for colours.
    if (logos.isEmpty() || failed(m_logoColors.getPictureMainColors(currentSlide(), logos)))
        deliverLogoColors({});
    _catchMatchExtraParam();
    requestMatch();
}

void KxRunnerController::endImageRecognition()
{
    stampTime("img_recreq_end");
    // Ends as a success even after a failed reply, because the match can do without this
    // knowledge.
    m_imageRecognition.end(RunnerResult::Success);
}

// Those of logos without colours are empty.
void KxRunnerController::deliverLogoColors(const QJsonArray& schemes)
{
    QJsonArray colors;
    std::copy_if(schemes.begin(), schemes.end(), std::back_inserter(colors),
                 [](const QJsonValue& scheme) { return !scheme.toArray().isEmpty(); });
    // hasLogo speaks of colours, not of logos: a logo whose scheme is empty still gives false.
    QJsonObject answer{{"hasLogo", !colors.isEmpty()}};
    if (!colors.isEmpty())
        answer.insert("logoThemeColors", colors);
    m_known.logoResult = QString::fromUtf8(QJsonDocument(answer).toJson(QJsonDocument::Compact));
    if (!m_known.logoCallback.isEmpty())
        m_owner.logoResult(m_known.logoResult);
}

void KxRunnerController::requestCreativeCutout()
{
    if (!wantsCutout() || !m_cutout.isDue() || !slideToAskFor())
        return;
    stampTime("img_cutout_start");
    m_cutout.runner = new KxImageCutoutRunner(this);
    connect(m_cutout.runner, &KxImageCutoutRunner::imageCutoutFinished, this,
            &KxRunnerController::_onImageCreativeCutoutReqFinished);
    // As with the recognition, a request that could not be sent is ended by hand.
    if (failed(m_cutout.runner->request(m_known.images.images(), m_known.images.shapeIds())))
        _onImageCreativeCutoutReqFinished(RunnerResult::NothingToSend, {});
}

// Without a cutout there are no offers for it, which is no error of the match.
void KxRunnerController::_onImageCreativeCutoutReqFinished(RunnerResult result, const ImgCutoutInfo& info)
{
    stampTime("img_cutout_end");
    m_cutout.end(result);
    m_known.cutout = info;
    if (result == RunnerResult::Success)
        return requestMatch();
    reportFailure("sm_imgcutout_fail", result);
    // Pages waiting for a match get a good answer with empty data, and no match is asked for from
    // here.
    emit matchResult(RunnerResult::Success, QJsonDocument(QJsonObject{{"result", "ok"}, {"data", QJsonObject()}}));
}

QVariantList KxRunnerController::_rewriteCutoutSlideInfos() const
{
    if (!m_cutout.hasSucceeded() || m_known.cutout.shapeId == -1)
        return {};
    // Starts from the stored parameters, which this const method leaves as they are, so a second
    // call does not scale sizes already scaled.
    QVariantList slideInfos = m_known.matchParams.value("slideInfos").toList();
    for (QVariant& entry : slideInfos) {
        QVariantMap slideInfo = entry.toMap();
        QVariantMap pictures = slideInfo.value("pic").toMap();
        QVariantList sizes = pictures.value("picSize").toList();
        const QVariantList infos = pictures.value("picInfo").toList();
        const auto cut = std::find_if(infos.begin(), infos.end(), [this](const QVariant& info) {
            return info.toMap().value("shapeId").toInt() == m_known.cutout.shapeId;
        });
        // picSize and picInfo run side by side, the position in one being that in the other. A
        // slide without the cut picture, or with lists of unequal length, stays unchanged.
        if (cut == infos.end() || sizes.size() != infos.size())
            continue;
        QVariant& size = sizes[int(cut - infos.begin())];
        size = fittedInto(size.toMap(), requestSize(m_known.cutout));
        // The maps and lists taken from a QVariant are copies, so each level has to be put back
        // into the one above.
        pictures.insert("picSize", sizes);
        slideInfo.insert("pic", pictures);
        entry = slideInfo;
    }
    return slideInfos;
}

QVariantList KxRunnerController::cutoutReplacePictures() const
{
    const ImgCutoutInfo& cutout = m_known.cutout;
    if (!wantsCutout() || cutout.shapeId == -1)
        return {};
    // Width and height are the cutout's own here, not converted by requestSize as they are for the
    // match.
    return {QVariantMap{{"isReplaceUserPic", true},
                        {"shapeId", cutout.shapeId},
                        {"picType", "portrait"},
                        {"url", cutout.effectDirectory + "/object.png"},
                        {"width", cutout.width},
                        {"height", cutout.height}}};
}
