/*
 * Gets the layout files for a tidy pass in three steps: a match, the addresses of its files, the
 * downloads. Text pages ask one by one through askForLayout, other pages through
 * askForSpecialPages, where section pages with the same kinds of content share a request and thus
 * a design. All meet in takeMatches, which also accepts a match kept from before, and go on
 * through takeFiles to the download handlers in the constructor. These end a slide as Ready once
 * its result is complete. The layout id and the parked slides belong to one run, and reset clears
 * them.
 */
#include "zenpando/fulltext/engine/matching/kxtidylayoutmatchdownload.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "zenpando/beautify/apply/deck/krepeatedshapegroups.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/fulltext/engine/tasks.h"
#include "zenpando/online/matching/kxfetchrunners.h"
#include "zenpando/online/matching/kxmatchrunner.h"
#include "zenpando/online/requests/client_body.h"
#include "zenpando/online/requests/kxrunnertimercontrol.h"

#include <algorithm>
#include <array>
#include <utility>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int timeoutMs = 10000;
constexpr int mostLayoutRequests = 21;
// The id under which the layout itself is downloaded; the other downloads carry the ids of title
// parts.
constexpr int layoutFile = 0;
const QString textPage = QStringLiteral("text");
const QString sectionPage = QStringLiteral("sectionTitle");

// Titles and other texts of their own: how many of each kind there are, and the frame around them.
struct SectionContent {
    std::array<int, 5> counts{};
    QRectF frame;
};

// A shape is counted by the last letter of its unit type: one that ends in "c" has place 2 in the
// letters and raises counts[2]. Groups, shapes without a type and other letters neither count nor
// widen the frame. If nothing is counted the frame stays null, which matchSections takes as a
// failure. Another letter would need a longer counts array as well.
SectionContent contentOf(_Slide& slide, const SlideRecContext* recognition)
{
    static const QString letters = QStringLiteral("abcfe");
    SectionContent content;
    visitSlideShapeTree(slide, [&](Shape& shape) {
        const QString type = readUnitTypeAndTextSubtype(&shape, recognition, true).type;
        const int letter = type.isEmpty() || shape.type() == ShapeType::Group ? -1 : letters.indexOf(type.back());
        if (letter < 0)
            return true;
        ++content.counts[size_t(letter)];
        content.frame |= shape.frame();
        return true;
    });
    return content;
}

// All slides of a section page look alike, so one description of each is enough.
QVariantList sectionInfos(const QVariantList& infos)
{
    if (infos.isEmpty())
        return infos;
    const auto byTag =
        std::find_if(infos.begin(), infos.end(), [](const QVariant& info) { return info.toMap()["regType"] == "tag"; });
    // Without a tag info the first one stands for the slide.
    if (byTag == infos.end())
        return infos.mid(0, 1);
    QVariantMap info = byTag->toMap();
    // The info now stands alone for its slide, so a regIndex of 2, say, becomes 0. One without an
    // index stays without.
    if (info.contains("regIndex"))
        info["regIndex"] = 0;
    return {info};
}

QVariantMap matchBody(const char* protocol, _Presentation* presentation, int layoutId)
{
    QVariantMap body = clientBody();
    body.insert({{"protocolVersion", QString::fromLatin1(protocol)},
                 {"aspectRatio", aspectRatioText(presentation)},
                 {"aspectRatioAdapt", aspectRatioText(presentation)},
                 {"layoutTid", layoutId}});
    return body;
}

void addUsedDiagrams(QVariantMap& body, _Presentation* presentation, int slideIndex)
{
    // The key is left out when nothing was collected, so no empty list is sent.
    if (const QStringList used = collectSlideVariants(presentation, slideIndex + 1); !used.isEmpty())
        body.insert("usedDiagMbIds", used);
}

// Each side moves out by a tenth of the content's size: 400 by 200 gains 40 left and right and 20
// above and below, which makes 480 by 240.
QRectF withMargins(const QRectF& content)
{
    constexpr double share = 0.1;
    const double x = content.width() * share;
    const double y = content.height() * share;
    return content.adjusted(-x, -y, x, y);
}

} // namespace

kxTidyLayoutMatchDownload::kxTidyLayoutMatchDownload(KxFullBeautifyController& controller)
    : kxFullTextMatchDownload(controller, KxFullTextBeautifyCommand::TidyLayout, TidyMatchTask)
{
    connect(&m_downloads, &TemplateDownloadRunners::success, this, [this](int id, const QString& path, QObject* asker) {
        auto* result = qobject_cast<CommandResult*>(asker);
        // The asker may have gone while the file was on its way, or the run may have been stopped;
        // the file is then not noted at all.
        if (!result || isStopped())
            return;
        if (id == layoutFile) {
            m_files.insert(path);
            result->layoutTemplateFile = path;
        } else {
            result->removePendingId(id);
            const QString key = QString::number(id);
            if (result->features && result->features->titleContents.contains(key))
                result->features->titleContents[key].path = path;
        }
        // The files may arrive in a different order than they were asked for, so each arrival
        // checks whether the result is complete.
        if (result->isLayoutReady())
            end(*result, CommandResult::Ready);
    });
    connect(&m_downloads, &TemplateDownloadRunners::failure, this, [this](int, QObject* asker) {
        auto* result = qobject_cast<CommandResult*>(asker);
        // One missing file is enough to fail the slide. The first failure moves the status on from
        // Downloading, so further failures of the same slide do not end it again.
        const bool isWaiting = result && result->status(KxFullTextBeautifyCommand::TidyLayout) == Status::Downloading;
        if (isWaiting && !isStopped())
            end(*result, CommandResult::PreparationFailed);
    });
}

// The layout files of the previous run are given up here, so this has to happen before the new run
// notes its own. m_layoutRequests is left alone: requests still on their way lower it when they
// are done, and after a reset to zero they would take it below.
void kxTidyLayoutMatchDownload::reset()
{
    for (const QString& path : std::exchange(m_files, {}))
        controller().removeTemplateFile(path);
    m_layoutId = -1;
    m_parked.clear();
}

// The first slide decides for the run.
bool kxTidyLayoutMatchDownload::prepare(CommandResult&, const QVariantMap& parameters)
{
    // While no valid id is known, each slide's own parameters are tried: "12" gives 12, while a
    // text that is no number gives -1 and the slide is refused. Once an id is set, those of later
    // slides are not looked at.
    if (m_layoutId < 0) {
        bool isNumber = false;
        const int id = parameters["layoutTid"].toInt(&isNumber);
        m_layoutId = isNumber ? id : -1;
    }
    return m_layoutId >= 0;
}

// Matches are kept by layout id, so a run with another layout does not pick up an old one. Section
// pages use one key for all layouts.
QString kxTidyLayoutMatchDownload::matchKey(const CommandResult& result) const
{
    return result.pageType == sectionPage ? result.pageType : QString::number(m_layoutId);
}

void kxTidyLayoutMatchDownload::matchSlide(CommandResult& result)
{
    KSlideRecognizeData* recognition = recognitionOf(result);
    if (!recognition || !workingSlideOf(result))
        return end(result, CommandResult::MatchFailed);
    // A known match saves only the first request; the addresses are asked for again with its
    // vouchers.
    if (const QJsonObject known = recognition->matchResults.value(matchKey(result)); !known.isEmpty())
        return takeMatches({&result}, known);
    if (result.pageType == textPage)
        askForLayout(result);
    else
        askForSpecialPages({&result});
}

void kxTidyLayoutMatchDownload::askForLayout(CommandResult& result)
{
    // At most 21 layout requests are out at a time. With 30 text pages 9 are parked, and
    // endLayoutRequest lets one of them go on for each request that is done.
    if (m_layoutRequests >= mostLayoutRequests) {
        m_parked.push_back(&result);
        return;
    }
    KSlideRecognizeData* recognition = recognitionOf(result);
    _Slide* slide = workingSlideOf(result);
    // A parked slide comes back here much later, so what matchSlide has checked is checked again.
    if (!recognition || !slide)
        return end(result, CommandResult::MatchFailed);
    {
        const KxRunnerTimerPauseGuard pause;
        // What comes again on all slides is no content of this one. It goes for good with the layout.
        KUndoTransactionGuard described(slide->presentation().transactionTool(), QStringLiteral("Describe"));
        if (KRepeatedShapeGroups* repeated = controller().repeatedShapes())
            repeated->stripSlide(*slide, recognition->store.get(), result.slideIndex(), true);
        // Has to follow stripSlide, so that the description is made without the repeated shapes.
        recognition->ensureMatchInfos(*slide, false);
    }
    _Presentation* presentation = controller().presentation();
    QVariantMap body = matchBody("2.1", presentation, m_layoutId);
    body.insert("slideInfos", recognition->matchInfos);
    body.insert("features", recognition->requestedFeatures);
    addUsedDiagrams(body, presentation, result.slideIndex());

    ++m_layoutRequests;
    auto* runner = new KxMultiMatchRunner(this);
    // Connected before listen, so the place is given back before the answer is handled. It is also
    // given back after a stop, when listen drops the answer.
    connect(runner, &KxRunnerBase::done, this, &kxTidyLayoutMatchDownload::endLayoutRequest);
    listen(*runner, [this, slides = Group{&result}](const QJsonValue& data) {
        takeMatches(slides, data["matchResult"].toObject());
    });
    runner->request(network(), question(QStringLiteral("matchlayout"), body), timeoutMs, {result.slideIndex()});
}

void kxTidyLayoutMatchDownload::endLayoutRequest()
{
    --m_layoutRequests;
    // Results that are gone are skipped, so that they do not use up the free place. Then just one
    // slide goes on, as just one place is free. It gets a new task, which checks again for a stop.
    while (!m_parked.empty()) {
        const QPointer<CommandResult> next = m_parked.front();
        m_parked.pop_front();
        if (!next)
            continue;
        return pushTask(TidyMatchTask, *next, [this](CommandResult& result) { askForLayout(result); });
    }
}

// Sections with equal counts share one request: two slides with 1, 0, 0, 0, 1 form a group, while
// a third with 1, 1, 0, 0, 1 is asked for on its own.
void kxTidyLayoutMatchDownload::matchSections(const std::vector<CommandResult*>& results)
{
    std::map<std::array<int, 5>, Group> groups;
    Group empty;
    for (CommandResult* result : results) {
        KSlideRecognizeData* recognition = recognitionOf(*result);
        _Slide* slide = workingSlideOf(*result);
        if (recognition)
            recognition->selectTagRecord();
        // A slide without a recognition or a working slide gets the same null frame as one without
        // counted content, so all of them end up in the empty group and fail.
        const SectionContent content =
            recognition && slide ? contentOf(*slide, recognition->store.get()) : SectionContent();
        (content.frame.isNull() ? empty : groups[content.counts]).append(result);
    }
    endAll(empty, CommandResult::MatchFailed);
    for (const auto& [counts, group] : groups)
        askForSpecialPages(group);
}

// A group is either a single slide or holds section pages only, so the type is the same for all
// its members. Their infos are joined one after the other, and each requested feature is listed
// once.
void kxTidyLayoutMatchDownload::askForSpecialPages(const Group& group)
{
    QVariantList infos;
    QVariantList features;
    QRectF content;
    QString type;
    std::vector<int> slides;
    Group members;
    _Presentation* working = nullptr;
    for (const QPointer<CommandResult>& result : group) {
        KSlideRecognizeData* recognition = result ? recognitionOf(*result) : nullptr;
        _Slide* slide = recognition ? workingSlideOf(*result) : nullptr;
        if (!slide)
            continue;
        const KxRunnerTimerPauseGuard pause;
        working = &slide->presentation();
        type = result->pageType;
        members.append(result);
        slides.push_back(result->slideIndex());
        const QRectF frame = contentOf(*slide, recognition->store.get()).frame;
        // The frame with the largest area stands for the group, not the union of all: of 300 by
        // 100 and 200 by 200 the second is taken, with 40000 against 30000.
        if (frame.width() * frame.height() > content.width() * content.height())
            content = frame;
        recognition->ensureMatchInfos(*slide, true);
        infos += type == sectionPage ? sectionInfos(recognition->matchInfos) : recognition->matchInfos;
        for (const QVariant& feature : recognition->requestedFeatures)
            if (!features.contains(feature))
                features.append(feature);
    }
    if (members.isEmpty())
        return endAll(group, CommandResult::MatchFailed);

    // A frame without an area tells nothing about the room needed, so the whole slide is taken,
    // without margins. The rectangle whose size is sent is also kept for each member.
    content = content.isEmpty() ? QRectF(QPointF(), getSlideSize(working)) : withMargins(content);
    for (const QPointer<CommandResult>& result : qAsConst(members))
        recognitionOf(*result)->contentRect = content;
    QVariantMap body = matchBody("2.0", working, m_layoutId);
    body.insert({{"contentRect", QVariantMap{{"w", content.width()}, {"h", content.height()}}},
                 {"fetchSlideType", type},
                 {"slideInfos", infos},
                 {"features", features}});
    if (type != sectionPage)
        addUsedDiagrams(body, working, slides.front());

    auto* runner = new KxMultiMatchRunner(this);
    listen(*runner, [this, members](const QJsonValue& data) { takeMatches(members, data["matchResult"].toObject()); });
    runner->request(network(), question(QStringLiteral("multi_special"), body), timeoutMs, slides);
}

// Every member of a group gets the same files.
void kxTidyLayoutMatchDownload::takeMatches(const Group& group, const QJsonObject& match)
{
    // Vouchers and ids have to stay in step: the layout comes first, then voucher i belongs to
    // parts[i - 1]. A part that lacks its voucher or its id is therefore left out of both lists.
    QStringList vouchers{match["dlInfo"].toString()};
    QStringList parts;
    for (const QJsonValue part : match["featureInfos"]["titlecontent"].toArray())
        if (const QString voucher = part["dlInfo"].toString(), id = part["sid"].toString();
            !voucher.isEmpty() && !id.isEmpty()) {
            vouchers.append(voucher);
            parts.append(id);
        }
    // A failed request ends here, too, as its undefined data gives an empty match without a
    // voucher.
    if (vouchers.first().isEmpty())
        return endAll(group, CommandResult::MatchFailed);

    std::vector<int> slides;
    for (const QPointer<CommandResult>& result : group) {
        if (!result)
            continue;
        // Kept before any file is there, so a download that fails later does not lose the match.
        if (KSlideRecognizeData* recognition = recognitionOf(*result))
            recognition->matchResults.insert(matchKey(*result), match);
        takeMatch(*result, match);
        for (const QString& id : qAsConst(parts))
            result->addPendingId(id);
        result->setWaitingForIds(!parts.isEmpty());
        slides.push_back(result->slideIndex());
    }
    auto* runner = new KxMultiFeatureDownloadRunner(this);
    listen(*runner, [this, group, count = vouchers.size()](const QJsonValue& data) {
        const QJsonArray files = data.toArray();
        // The files are told apart only by their places, so it is all or nothing: with two parts
        // exactly three files must come, each with an address. Undefined data gives no files and
        // fails as well.
        const bool areAllThere = files.size() == count &&
                                 std::all_of(files.begin(), files.end(),
                                             [](const QJsonValue& file) { return !file["url"].toString().isEmpty(); });
        areAllThere ? takeFiles(group, files) : endAll(group, CommandResult::MatchFailed);
    });
    runner->request(network(), vouchers, slides, entrance());
}

void kxTidyLayoutMatchDownload::takeFiles(const Group& group, const QJsonArray& files)
{
    for (const QPointer<CommandResult>& result : group) {
        if (!result)
            continue;
        // Set before the first download starts, because the failure handler passes over slides in
        // any other status.
        setStatus(*result, CommandResult::Downloading);
        // A copy, since each part that arrives removes its id from the result. It relies on the
        // order in which takeMatches added the ids: file 0 is the layout, and file 2 goes with
        // parts[1].
        const QStringList parts = result->pendingIds();
        // The result is checked in each round, as it may be gone once a download has ended the
        // slide.
        for (int i = 0; i < files.size() && result; ++i)
            m_downloads.download(i == 0 ? layoutFile : parts.value(i - 1).toInt(), files[i]["url"].toString(), {},
                                 result, true);
    }
}

void kxTidyLayoutMatchDownload::endAll(const Group& group, Status status)
{
    // Ending one slide may have effects on others, so each pointer is checked only when its turn
    // comes.
    for (const QPointer<CommandResult>& result : group)
        if (result)
            end(*result, status);
}
