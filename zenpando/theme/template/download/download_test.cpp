#include "zenpando/theme/template/download/icloudtemplate.h"

#include "host/document/pagescale.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/theme/template/download/directorypagefetchurl.h"
#include "zenpando/theme/template/download/requesttemplateinfo.h"
#include "zenpando/theme/template/standard_layouts.h"

using namespace slide_theme;

namespace
{

constexpr int firstTheme = 20270001;
constexpr int themeCount = 16;
const QString recordPath = "/proxy/download/download/adapter/v1/theme_mb";
const QString contentsPath = "/proxy/newpando/api/theme_mb/v1/cententsmb";

struct Download {
    explicit Download(bool toFile)
        : fetcher(createCloudTemplate(toFile))
    {
        const auto hear = [this](auto signal, const QString& name) {
            QObject::connect(fetcher.get(), signal, [=, this](int number) { ends << name + QString::number(number); });
        };
        hear(&ICloudTemplate::downloadSuccess, "theme ");
        hear(&ICloudTemplate::downloadContentSuccess, "contents ");
        hear(&ICloudTemplate::downloadFailure, "no theme ");
        hear(&ICloudTemplate::downloadContentFailure, "no contents ");
        for (const auto signal : {&ICloudTemplate::downloadSuccess, &ICloudTemplate::downloadContentSuccess})
            QObject::connect(fetcher.get(), signal, [this](int, const TemplataData& arrived) { data = arrived; });
    }

    // All that is told of it.
    QString run(const QVariantMap& entry)
    {
        if (!fetcher->takeReply({{"lists", QVariantList{entry}}}))
            return "refused";
        EXPECT_TRUE(ends.isEmpty());
        waitUntil([this] { return !fetcher->isRunning(); }, 30000);
        return std::exchange(ends, {}).join(", ");
    }

    std::unique_ptr<ICloudTemplate> fetcher;
    QStringList ends;
    TemplataData data;
};

struct ThemeFiles : HostFixture {
    ThemeFiles()
    {
        for (int id = firstTheme; id < firstTheme + themeCount; ++id)
            cache::CloudTemplateCache::instance().remove({id, -1, {}});
    }

    static QVariantMap recordOf(int id)
    {
        std::optional<QVariantMap> record;
        RequestTemplateInfo request;
        QObject::connect(&request, &RequestTemplateInfo::requestFinish, [&](const QVariantMap& one) { record = one; });
        request.request(id);
        EXPECT_TRUE(waitUntil([&] { return record.has_value(); }, 30000));
        return record.value_or(QVariantMap());
    }

    static QVariantMap entryOf(int id) { return recordOf(id).value("lists").toList().value(0).toMap(); }

    static ThemeTemplateParams contentsOf(int id)
    {
        bool hasEnded = false;
        DirectoryPageFetchUrl list;
        QObject::connect(&list, &DirectoryPageFetchUrl::finish, [&] { hasEnded = true; });
        list.fetch(QString::number(id));
        EXPECT_TRUE(waitUntil([&] { return hasEnded; }, 30000));
        return list.contents().params;
    }
};

QVariantMap with(QVariantMap entry, const QVariantMap& changes)
{
    entry.insert(changes);
    return entry;
}

QStringList unitsOn(SlideBase& page)
{
    QStringList units;
    for (Shape* shape : page.shapes().range())
        if (const QString type = shape->tags().value(TagKey::unitType); !type.isEmpty())
            units << type + shape->tags().value(TagKey::unitSubType);
    return units;
}

} // namespace

TEST_F(ThemeFiles, allHaveTheStandardLayoutsAndASlideOfEachKind)
{
    QSet<QString> names;
    int dark = 0;
    int fetchedFonts = 0;
    for (int id = firstTheme; id < firstTheme + themeCount; ++id) {
        SCOPED_TRACE(id);
        const QVariantMap record = recordOf(id);
        const QVariantMap entry = record["lists"].toList().value(0).toMap();
        names << record["datas"].toMap()["name"].toString();
        fetchedFonts += entry["extra"].toMap()["font_list"].toList().size();
        Download download(false);
        ASSERT_EQ(download.run(entry), "theme " + QString::number(id));

        Slides& slides = download.data.presentation()->slides();
        ASSERT_EQ(slides.count(), 5);
        EXPECT_TRUE(hasStandardLayouts(*slides.item(1)->design()));
        QStringList kinds;
        for (_Slide* slide : slides.range())
            kinds << slide->tags().value(TagKey::slideType) + ' ' + slideLayoutName(*slide);
        EXPECT_EQ(kinds.join(", "),
                  "title 标题幻灯片, contents 目录, sectionTitle 节标题, text 标题和内容, endPage 末尾幻灯片");
        EXPECT_EQ(unitsOn(*slides.item(1)).join(' '), "a b fb fc");
        EXPECT_EQ(unitsOn(*slides.item(2)).count("l_h_id"), 4);
        EXPECT_EQ(unitsOn(*slides.item(3)).join(' '), "e a b");
        EXPECT_EQ(slides.item(1)->master()->tags().value(TagKey::templateIndex).toInt(), id);
        dark += slides.item(1)->colorMapping() == drawing::SchemeColorMapping::dark();
    }
    EXPECT_EQ(names.size(), themeCount);
    EXPECT_GE(dark, 3);
    EXPECT_EQ(fetchedFonts, 1);
    EXPECT_TRUE(recordOf(7).isEmpty());
}

TEST_F(ThemeFiles, theirArtStaysAtTheEdgesOfNarrowerSlides)
{
    const auto artOf = [](int id) {
        Download download(false);
        download.run(entryOf(id));
        spreadPresentation(*download.data.presentation(), {720, 540});
        std::vector<QRectF> frames;
        for (const Shape* shape : download.data.presentation()->slides().item(1)->layout()->shapes().range())
            frames.push_back(shape->frame());
        return frames;
    };
    const QRectF arches = artOf(firstTheme + 1).at(0);
    EXPECT_NEAR(arches.bottom(), 540, 0.1);
    EXPECT_NEAR(arches.height() / arches.width(), 482.0 / 400, 0.01);
    const QRectF stripe = artOf(firstTheme + 6).at(0);
    EXPECT_NEAR(stripe.height(), 540, 0.1);
    EXPECT_NEAR(stripe.right(), 700 * 0.75, 0.1);
}

TEST_F(ThemeFiles, contentsComeForTwoToSixEntries)
{
    const ThemeTemplateParams files = contentsOf(firstTheme);
    ASSERT_EQ(files.size(), 5);
    for (int count = 2; count <= 6; ++count) {
        const ThemeTemplateParam& file = *files.value(count);
        Download download(count % 2);
        ASSERT_EQ(download.run({{"id", file.templateId},
                                {"item_count", count},
                                {"storage_url", file.storageUrl},
                                {"md5", file.md5},
                                {"file_size", file.fileSize}}),
                  "contents " + QString::number(count));
        EXPECT_EQ(unitsOn(*download.data.presentation()->slides().item(1)).count("l_h_a"), count);
    }
    EXPECT_TRUE(contentsOf(7).isEmpty());
    bend(contentsPath, {{"status", 500}});
    EXPECT_TRUE(contentsOf(firstTheme).isEmpty());
}

TEST_F(ThemeFiles, aDamagedFileIsAFailureAndIsNotKept)
{
    const QVariantMap entry = entryOf(firstTheme);
    const QString folder = entry["storage_url"].toString().section('/', 0, -2);
    const QVariantMap faults[] = {{{"md5", QString(32, '0')}},
                                  {{"file_size", std::numeric_limits<int>::max()}},
                                  {{"storage_url", folder + "/none.pptx"}},
                                  {{"storage_url", folder + "/themes.json"}, {"md5", ""}, {"file_size", 0}}};
    for (const bool toFile : {false, true}) {
        Download download(toFile);
        for (const QVariantMap& fault : faults)
            EXPECT_EQ(download.run(with(entry, fault)), "no theme " + QString::number(firstTheme)) << toFile;
        EXPECT_EQ(download.run(with(entry, {{"item_count", 3}, {"md5", "1"}})), "no contents 3");
        EXPECT_EQ(download.run(with(entry, {{"storage_url", ""}})), "refused");
    }
    EXPECT_FALSE(cache::CloudTemplateCache::instance().contains({firstTheme, -1, {}}));
    bend(recordPath, {{"body", "{\"result\": \"ok\"}"}});
    EXPECT_TRUE(recordOf(firstTheme).isEmpty());
}

TEST_F(ThemeFiles, aThemeIsFetchedOnceUnlessItIsTheUsersOwn)
{
    const QVariantMap entry = entryOf(firstTheme);
    Download download(false);
    download.run(with(entry, {{"isCustom", true}}));
    EXPECT_EQ(download.data.mode(), 0);
    download.run(entry);
    EXPECT_EQ(seen("/files/").size(), 2);

    EXPECT_EQ(download.run(with(entry, {{"md5", entry["md5"].toString().toUpper()}})), "theme 20270001");
    EXPECT_EQ(seen("/files/").size(), 2);

    const _Presentation* first = download.data.presentation();
    const TemplataData kept = download.data;
    download.fetcher->emitResult();
    EXPECT_NE(download.data.presentation(), first);
}

TEST_F(ThemeFiles, onlyTheLastDownloadIsHeardOf)
{
    const QVariantMap first = entryOf(firstTheme);
    const QVariantMap second = entryOf(firstTheme + 1);
    for (const bool toFile : {true, false, false}) { // the last time from the cache
        Download download(toFile);
        download.fetcher->takeReply({{"lists", QVariantList{first}}});
        EXPECT_EQ(download.run(second), "theme 20270002");
        EXPECT_EQ(download.data.presentation()->designs().item(1)->name(), "Terracotta");

        download.fetcher->takeReply({{"lists", QVariantList{second}}});
        EXPECT_TRUE(download.fetcher->stop());
        EXPECT_FALSE(download.fetcher->stop());
        runEvents(50);
        EXPECT_TRUE(download.ends.isEmpty());
    }
}

TEST(TemplateCache, keepsTheFourThatWereUsedLast)
{
    cache::CloudTemplateCache recent;
    for (int id = 1; id <= 4; ++id)
        recent.insert({id, -1, {}}, {"file", {}});
    recent.find({1, -1, {}});
    recent.insert({1, 3, {}}, {"contents", {}});
    recent.insert({0, -1, {}}, {"nameless", {}});
    recent.insert({0, -1, "fingerprint"}, {"converted", {}});

    EXPECT_FALSE(recent.contains({0, -1, {}}));
    EXPECT_FALSE(recent.contains({2, -1, {}}));
    for (const int id : {1, 3, 4})
        EXPECT_EQ(recent.find({id, -1, {}}).data, "file");
}
