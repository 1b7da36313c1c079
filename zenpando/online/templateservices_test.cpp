#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/transactiontool.h"
#include "host/runtime/folders.h"
#include "host/runtime/settings.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/online/kpandobeautifymultionlinedataservicebase.h"
#include "zenpando/online/servicetest.h"
#include "zenpando/online/template_cache.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDir>
#include <QFileInfo>

namespace
{
const QString infoPath = QStringLiteral("/proxy/easy/pandov3/fetch/fileurls");
const QString usePath = QStringLiteral("/proxy/easy/pandov3/record/use");

// A feature that writes on the first slide which files it got.
template<class Base>
class Feature : public Base
{
public:
    Feature()
    {
        QObject::connect(this, &Base::beginDownloadTemplate, [this] { hear("begin"); });
        QObject::connect(this, &Base::updateTemplateDownloadProgress, [this](qlonglong received, qlonglong total) {
            EXPECT_LE(received, total);
            if (total == 1)
                hear("all there");
            else if (!heard.contains("progress"))
                hear("progress");
        });
        QObject::connect(this, &Base::downloadTemplateFailed, [this] { hear("failed"); });
        QObject::connect(this, &Base::downloadTemplateSuccessed, [this] { hear("downloaded"); });
        QObject::connect(this, &Base::beginApplyTemplate, [this] { hear("apply"); });
        QObject::connect(this, &Base::applyTemplteFinish, [this](bool ok) { hear(ok ? "applied" : "not applied"); });
        QObject::connect(this, &Base::downloadFailedWithMessage,
                         [this](const QString& result, const QString& message, int state, int wait) {
                             hear(QStringLiteral("%1 %2 %3 %4").arg(result, message).arg(state).arg(wait).simplified());
                         });
    }

    void request(const QStringList& ids, QObject* asker = nullptr, bool showsWindow = false)
    {
        this->beginRequest(showsWindow, asker);
        start(ids);
    }

    bool isOver() const
    {
        return !heard.isEmpty() &&
               (heard.last() == "failed" || heard.last().endsWith("applied") ||
                (heard.last().contains(' ') && !heard.last().startsWith("ok") && !heard.last().startsWith("all")));
    }

    QStringList heard;
    QMap<QString, std::function<void()>> on; // run once when it is heard

    using Base::m_bTry;
    using Base::m_previewData;
    using Base::m_transferData;

protected:
    void start(const QStringList& ids);

    void hear(const QString& what)
    {
        heard.append(what);
        if (const auto act = std::exchange(on[what], {}))
            act();
    }

    bool applyTemplate() override
    {
        _Presentation& presentation = *getActivePresentation();
        KUndoTransactionGuard step(&presentation.transactionTool(), "Feature");
        for (const KMatchTemplateInfo* info : this->templateInfos()) {
            if (!isTemplateCached(info->localPath, info->md5))
                return false;
            presentation.slides()
                .item(1)
                ->shapes()
                .addTextBox(0, 0, 99, 20)
                ->setName(QFileInfo(info->localPath).fileName());
        }
        step.setSuccess();
        return step.finish() == S_OK;
    }
};

template<>
void Feature<KPandoBeautifyOnlineDataServiceBase>::start(const QStringList& ids)
{
    parseTemplateInfo({{"sid", ids.first()}, {"cat", "custom"}, {"tdx", "7"}, {"sdx", 3}});
    downloadOrFetchFileInfo({}, ids.first());
}

template<>
void Feature<KPandoBeautifyMultiOnlineDataServiceBase>::start(const QStringList& ids)
{
    clearTemplateInfos();
    for (const QString& id : ids)
        addTemplateInfo().sid = id;
    downloadOrBulkFetch({}, ids);
}

using OneTemplate = Feature<KPandoBeautifyOnlineDataServiceBase>;
using SeveralTemplates = Feature<KPandoBeautifyMultiOnlineDataServiceBase>;
} // namespace

class TemplateServices : public ServiceTest
{
protected:
    static QJsonObject fileOf(int id)
    {
        const QJsonValue data = ask(infoPath, KPomraNetWork::Post, {{"ids", QJsonArray{id}}})["data"];
        return data["fetchResults"][0].toObject();
    }
    static QString pathOf(int id) { return QUrl(fileOf(id)["mb_url"].toString()).path(); }

    static QStringList keptFiles()
    {
        return QDir(getOnlineTemplateCacheDir() + "online").entryList(QDir::Files | QDir::Hidden);
    }

    QStringList shapeNames() const
    {
        QStringList names;
        for (const Shape* shape : presentation().slides().item(1)->shapes().range())
            names.append(shape->name());
        return names;
    }
};

TEST_F(TemplateServices, aTemplateComesFromTheServiceIntoTheDocument)
{
    const QStringList before = shapeNames();
    OneTemplate feature;
    feature.request({"1000"});
    EXPECT_TRUE(feature.heard.isEmpty());
    ASSERT_TRUE(waitUntil([&] { return feature.isOver(); }));
    const QString name = QFileInfo(pathOf(1000)).fileName();
    EXPECT_EQ(feature.heard,
              (QStringList{"ok 0 0", "begin", "progress", "downloaded", "all there", "apply", "applied"}));
    EXPECT_EQ(shapeNames(), before + QStringList{name});
    EXPECT_EQ(presentation().transactionTool().undoCount(), 1);
    const QJsonObject use = QJsonDocument::fromJson(seen(usePath).last()["body"].toString().toUtf8()).object();
    EXPECT_EQ(use["recordInfo"], (QJsonObject{{"category", "custom"}, {"tdx", 7}, {"sdx", 3}}));

    // The file is there now.
    feature.heard.clear();
    feature.request({"1000"});
    ASSERT_TRUE(waitUntil([&] { return feature.isOver(); }));
    EXPECT_EQ(feature.heard, (QStringList{"ok 0 0", "all there", "apply", "applied"}));
    EXPECT_EQ(seen("/files/").size(), 1);
}
