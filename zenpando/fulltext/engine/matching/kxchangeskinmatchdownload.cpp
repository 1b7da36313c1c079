/*
 * Finds for each slide the file that a change of skin takes its design from. Text pages use a page
 * of the skin itself; other pages first ask the service for a special page, and fall back to the
 * skin when there is no match, address or file. Pages of the skin are kept per skin with address
 * and path, so slides share what was fetched. Slides without an address wait in one list while a
 * single request runs, and are then taken up again as tasks. Answers come late, so results are
 * held by QPointer and may be gone.
 */
#include "zenpando/fulltext/engine/matching/kxchangeskinmatchdownload.h"

#include "zenpando/beautify/apply/deck/ksliderecognizedata.h"
#include "zenpando/beautify/apply/deck/section_numbers.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/fulltext/engine/tasks.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/online/matching/kxfetchrunners.h"
#include "zenpando/online/matching/kxmatchrunner.h"
#include "zenpando/online/requests/client_body.h"
#include "zenpando/online/requests/kxrunnertimercontrol.h"

#include <QFile>

#include <algorithm>
#include <utility>

namespace
{

// Counted over all skins together, not for each slide.
constexpr int mostFailedAddressRequests = 3;
const QString textPage = QStringLiteral("text");
const QString titlePage = QStringLiteral("title");
const QString contentsPage = QStringLiteral("contents");

} // namespace

kxChangeSkinMatchDownload::kxChangeSkinMatchDownload(KxFullBeautifyController& controller)
    : kxFullTextMatchDownload(controller, KxFullTextBeautifyCommand::ChangeSkin, SkinMatchTask)
{
    const auto takeFile = [this](CommandResult& result, const QString& path) {
        result.skinTemplateFile = path;
        end(result, CommandResult::Ready);
    };
    connect(&m_pageFiles, &TemplateDownloadRunners::success, this,
            [this, takeFile](int id, const QString& path, QObject* asker) {
                // The asker is the result that the download was started for; null when it is gone
                // by now.
                auto* result = qobject_cast<CommandResult*>(asker);
                if (!result)
                    return;
                const auto skin = m_skins.find(result->skinTemplateId);
                // The path is kept even after a stop, so that later slides with this page need no
                // download.
                if (skin != m_skins.end() && skin->second.contains(id))
                    skin->second[id].path = path;
                if (!isStopped())
                    takeFile(*result, path);
            });
    // The path goes to this one slide only: a special page was matched to its content and is not a
    // page of the skin.
    connect(&m_specialFiles, &TemplateDownloadRunners::success, this,
            [this, takeFile](int, const QString& path, QObject* asker) {
                if (auto* result = qobject_cast<CommandResult*>(asker); result && !isStopped())
                    takeFile(*result, path);
            });
    connect(&m_pageFiles, &TemplateDownloadRunners::failure, this, [this](int, QObject* asker) {
        if (auto* result = qobject_cast<CommandResult*>(asker); result && !isStopped())
            end(*result, CommandResult::PreparationFailed);
    });
    connect(&m_specialFiles, &TemplateDownloadRunners::failure, this, [this](int, QObject* asker) {
        // A special page is a bonus, so its failure is not the end: the skin's own page is tried.
        if (auto* result = qobject_cast<CommandResult*>(asker); result && !isStopped())
            fetchPage(*result);
    });
}

void kxChangeSkinMatchDownload::reset()
{
    // What is known of the skins stays, with the addresses and files already fetched.
    m_waiting.clear();
}

bool kxChangeSkinMatchDownload::prepare(CommandResult& result, const QVariantMap& parameters)
{
    bool hasSkin = false;
    const int skin = parameters["templateId"].toInt(&hasSkin);
    const QVariantList list = parameters["slides"].toList();
    if (!hasSkin || list.isEmpty())
        return false;
    result.skinTemplateId = skin;
    Pages& pages = m_skins[skin];
    // Filled once for each skin. Filling it again would lose the addresses and paths found since.
    if (!pages.empty())
        return true;
    for (const QVariant& entry : list) {
        const QVariantMap map = entry.toMap();
        bool hasId = false;
        const int id = map["id"].toInt(&hasId);
        // An entry without a numeric id is left out, and of two with the same id the first one
        // stays. Address, checksum and path begin empty.
        if (hasId)
            pages.try_emplace(id, Page{id,
                                       map["stp"].toString(),
                                       map["cat"].toString(),
                                       map["tdx"].toInt(),
                                       map["itemCnt"].toInt(),
                                       {},
                                       {},
                                       {}});
    }
    return true;
}

void kxChangeSkinMatchDownload::matchSlide(CommandResult& result)
{
    if (result.pageType == textPage)
        fetchPage(result);
    else
        askForSpecialPage(result);
}

void kxChangeSkinMatchDownload::matchSections(const std::vector<CommandResult*>& results)
{
    std::vector<QPointer<CommandResult>> open(results.begin(), results.end()); // one that ends may end others
    int uncounted = 0;
    for (const QPointer<CommandResult>& result : open) {
        if (!result)
            continue;
        const KxDirtyDocument* copy = controller().workingCopy();
        _Slide* slide = copy ? copy->sourceSlide(result->slideIndex()) : nullptr;
        // An uncounted section gets 0 and moves the later ones down: of three with the indexes 1,
        // 2 and 3, where the first is uncounted, the numbers become 0, 1 and 2.
        if (slide && !isCountedSection(*slide)) {
            result->templateIndex = 0;
            ++uncounted;
            askForSpecialPage(*result);
            continue;
        }
        const int typed = slide ? typedSectionNumber(*slide) : 0;
        // A number typed on the slide wins over the counted one, and the shift does not touch it.
        // The counted one does not fall below 1.
        result->templateIndex =
            typed > 0 ? typed : std::max(1, controller().templatePageIndexOf(result->slideIndex()) - uncounted);
        // Recorded before a lone section is set to 0, so the controller keeps the 1.
        controller().recordTemplatePageIndex(result->slideIndex(), result->templateIndex);
        if (open.size() == 1 && result->templateIndex == 1 && typed == 0)
            result->templateIndex = 0; // there is nothing to count
        askForSpecialPage(*result);
    }
}

void kxChangeSkinMatchDownload::askForSpecialPage(CommandResult& result)
{
    KSlideRecognizeData* recognition = recognitionOf(result);
    _Slide* slide = workingSlideOf(result);
    // One page stands for the whole skin: its number and category tell the service which look the
    // special page should match.
    const Page* page = representativePage(m_skins[result.skinTemplateId]);
    if (!recognition || !slide || !page)
        return end(result, CommandResult::PreparationFailed);
    {
        // Reading the slide may take a while, and that must not use up the time limits of requests
        // already under way.
        const KxRunnerTimerPauseGuard pause;
        recognition->ensureMatchInfos(*slide, true);
    }
    QVariantMap body = clientBody();
    body.insert({{"entrance", "multibeautify"},
                 {"slideInfos", recognition->matchInfos},
                 {"tdx", page->number},
                 {"cat", page->category},
                 {"page", 1},
                 {"pageNum", 1},
                 {"stp", result.pageType}});
    auto* runner = new KxSpecialPageMatchRunner(this);
    listen(*runner, [this, runner, slide = QPointer(&result)](const QJsonValue& data) {
        if (slide)
            takeSpecialPage(*slide, data, runner->elapsedMs());
    });
    runner->request(network(), question(QStringLiteral("supporting"), body), result.slideIndex());
}

void kxChangeSkinMatchDownload::takeSpecialPage(CommandResult& result, const QJsonValue& data, qint64 duration)
{
    // An answer without a count is treated as if it had one, and its first result is looked at. A
    // count of 0 gives an empty object, thus no voucher, and leads to the skin's own page.
    const QJsonObject match = data["count"].toInt(1) == 0 ? QJsonObject() : data["fetchResults"][0].toObject();
    const QString voucher = match["dlInfo"].toString();
    if (voucher.isEmpty())
        return fetchPage(result);
    result.timing.match = duration;
    takeMatch(result, match);
    selectReading(result);
    setStatus(result, CommandResult::Downloading);
    // The match brings only a voucher; a second request trades it for the address of the file.
    auto* runner = new KxFeatureDownloadRunner(this);
    listen(*runner, [this, slide = QPointer(&result)](const QJsonValue& file) {
        if (!slide)
            return;
        const QString url = file["url"].toString();
        if (url.isEmpty())
            return fetchPage(*slide);
        // No page id and no checksum, as the file belongs to no page of the skin.
        m_specialFiles.download(0, url, {}, slide, true);
    });
    runner->request(network(), voucher, result.slideIndex(), entrance());
}

// Contents are read as one diagram where the service has found such a reading.
void kxChangeSkinMatchDownload::selectReading(const CommandResult& result) const
{
    KSlideRecognizeData* recognition = recognitionOf(result);
    // The diagram reading is tried for contents only, and the tag reading is taken when it was not
    // tried or not found.
    if (recognition && !(result.pageType == contentsPage && recognition->selectMultiTextDiagramRecord()))
        recognition->selectTagRecord();
}

// --- pages of the skin itself ---

void kxChangeSkinMatchDownload::fetchPage(CommandResult& result, bool mayAskForAddress)
{
    // Text pages never had a special match, so they have nothing to drop.
    if (result.pageType != textPage) {
        // What was matched belongs to another file.
        result.pairing.reset();
        result.features.reset();
        selectReading(result);
    }
    Page* page = pageFor(result);
    // The file may have been deleted since it was fetched, so a kept path alone is not enough;
    // then it is fetched again.
    if (page && !page->path.isEmpty() && QFile::exists(page->path)) {
        result.skinTemplateFile = page->path;
        return end(result, CommandResult::Ready);
    }
    const bool hasAddress = page && !page->url.isEmpty();
    // Ends the slide where waiting is of no use: no page, or no address and no further request
    // allowed.
    if (!page || (!hasAddress && (!mayAskForAddress || m_failedAddressRequests >= mostFailedAddressRequests)))
        return end(result, CommandResult::PreparationFailed);
    setStatus(result, CommandResult::Downloading);
    if (hasAddress)
        return m_pageFiles.download(page->id, page->url, page->md5, &result, true);
    // Enters the list first: askForAddresses() returns at once for an empty list. While a request
    // is running the slide just waits for its answer.
    m_waiting.append(&result);
    askForAddresses();
}

void kxChangeSkinMatchDownload::askForAddresses()
{
    m_waiting.removeAll(nullptr);
    if (m_isAskingForAddresses || m_waiting.isEmpty())
        return;
    constexpr int mostIds = 50;
    // One request serves one skin, that of the slide waiting longest. Slides of other skins stay
    // in the list.
    const int skin = m_waiting.first()->skinTemplateId;
    QVariantList ids; // of what is needed now, and then of as many others as the service takes
    const auto add = [&ids](const Page& page) {
        if (page.url.isEmpty() && ids.size() < mostIds && !ids.contains(page.id))
            ids.append(page.id);
    };
    // With 60 pages lacking addresses and 4 of them needed now, those 4 go first and 46 others
    // fill up the 50. Later slides then often find their address here.
    for (const QPointer<CommandResult>& result : std::as_const(m_waiting))
        if (const Page* page = result->skinTemplateId == skin ? pageFor(*result) : nullptr)
            add(*page);
    for (const auto& [id, page] : m_skins[skin])
        add(page);
    m_isAskingForAddresses = true;
    auto* runner = new KxFetchfileurlsRunner(this);
    // Has to be cleared before another request can start, the repeated one from takeAddresses()
    // included.
    connect(runner, &KxRunnerBase::done, this, [this] { m_isAskingForAddresses = false; });
    listen(*runner, [this, skin](const QJsonValue& data) { takeAddresses(skin, data); });
    runner->request(network(), ids);
}

void kxChangeSkinMatchDownload::takeAddresses(int skin, const QJsonValue& data)
{
    Pages& pages = m_skins[skin];
    const QJsonArray found = data["fetchResults"].toArray();
    for (const QJsonValue file : found) {
        const auto page = pages.find(file["id"].toInt(-1));
        const QString url = file["mb_url"].toString();
        const QString md5 = file["md5"].toString();
        // Address and checksum are stored together or not at all, so a page with an address can be
        // checked when it is downloaded.
        if (page == pages.end() || url.isEmpty() || md5.isEmpty())
            continue;
        page->second.url = url;
        page->second.md5 = md5;
    }
    // After the first and second empty answer the list stays and is asked for again. The third
    // goes on below, where slides still without an address end as failed.
    if (found.isEmpty() && ++m_failedAddressRequests < mostFailedAddressRequests)
        return askForAddresses();
    // Those of other skins ask anew.
    for (const QPointer<CommandResult>& result : std::exchange(m_waiting, {}))
        if (result)
            pushTask(SkinFileTask, *result,
                     [this, skin](CommandResult& slide) { fetchPage(slide, slide.skinTemplateId != skin); });
}

kxChangeSkinMatchDownload::Page* kxChangeSkinMatchDownload::pageFor(const CommandResult& result)
{
    Pages& pages = m_skins[result.skinTemplateId];
    Page* page = nullptr;
    if (result.pageType == contentsPage)
        page = closestPage(pages, contentsPage, contentsItemCount(result));
    else if (result.pageType != textPage)
        page = closestPage(pages, result.pageType, -1);
    // Text pages come here directly, and others when the skin has no page of their type. Null only
    // when the skin has no pages.
    return page ? page : representativePage(pages);
}

kxChangeSkinMatchDownload::Page* kxChangeSkinMatchDownload::representativePage(Pages& pages)
{
    // A title page is preferred, then a text page, then whatever the map holds first.
    for (const QString& type : {titlePage, textPage})
        if (Page* page = closestPage(pages, type, -1))
            return page;
    return pages.empty() ? nullptr : &pages.begin()->second;
}

// The first one without a count. Of two that are as close, the one with more items.
kxChangeSkinMatchDownload::Page* kxChangeSkinMatchDownload::closestPage(Pages& pages, const QString& type,
                                                                        int itemCount)
{
    Page* closest = nullptr;
    for (auto& [id, page] : pages) {
        if (page.type != type)
            continue;
        // A negative count means that the type alone decides.
        if (itemCount < 0 || page.itemCount == itemCount)
            return &page;
        const int difference = std::abs(page.itemCount - itemCount);
        // The first candidate gets a bound one above its own difference and so is always taken.
        // For 4 items, pages with 3 and 5 are equally close: the 5 replaces the 3, but a 3 does
        // not replace the 5, whichever comes first.
        const int least = closest ? std::abs(closest->itemCount - itemCount) : difference + 1;
        if (difference < least || (difference == least && page.itemCount > itemCount))
            closest = &page;
    }
    return closest;
}

int kxChangeSkinMatchDownload::contentsItemCount(const CommandResult& result) const
{
    constexpr int usualCount = 3;
    const KSlideRecognizeData* recognition = recognitionOf(result);
    if (!recognition)
        return 1;
    // Without a reading there are no units to count, so a usual number is assumed.
    if (recognition->store->readings().isEmpty())
        return usualCount;
    int count = 1;
    for (const BeautifyUnitExtInfo& unit : recognition->store->currentUnit().units) {
        const QString index = unit.tags.value(TagKey::unitIndex);
        // The second part of the index is the number of the item: "1_4" gives 4, and with "1_2"
        // beside it the count stays 4. An index such as "2" is passed over, and a part that is no
        // number gives 0 and changes nothing.
        if (unit.tags.value(TagKey::unitType).contains('_') && index.contains('_'))
            count = std::max(count, index.section('_', 1, 1).toInt());
    }
    return count;
}
