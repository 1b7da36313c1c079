// New slides as pages ask for them, from the catalogue of the local service.
#pragma once

#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/edits_test.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

inline const QString fileUrls = QStringLiteral("/proxy/smart-mb/api/smart_mb/v1/file_urls");

// The first one, whose slides have no look of their own, has no covers.
inline QVariantMap catalogueSet(int screenType = 2, int number = 1)
{
    const QJsonObject body{{"screenType", screenType}};
    const QString url = getDomainUrlWithPath("pomraapiquarx", "/proxy/orvik/api/easy/pandov3/feature/stylembs");
    const QJsonObject answer = QJsonDocument::fromJson(fetchFromStandIn(url, &body)).object();
    // The sets count from zero, so the default of 1 is the second. When the answer lacks the set,
    // the map is empty.
    return answer["data"]["slides"][number].toObject().toVariantMap();
}

// Gives an entry of a set the form in which the tests hand it over as templateInfo: what belongs
// to the set is copied into it, and id repeats sid. The number of items must match exactly;
// without a match the map is empty.
inline QVariantMap slideOf(QVariantMap set, const QString& kind, int items = 0)
{
    for (const QVariant& entry : set["sids"].toList()) {
        QVariantMap slide = entry.toMap();
        if (slide["stp"] != kind || slide["items"] != items)
            continue;
        for (const char* key : {"cat", "tdx", "tid", "mid"})
            slide[key] = set[key];
        slide["id"] = slide["sid"];
        return slide;
    }
    return {};
}

// Listens to two signals of the service and puts their outcomes into one list, a failed download
// as false. The window is the context of both connections, so they end with it.
class NewSlides : public WithPageApi
{
protected:
    KOnlineNewSlideDataService& service = *ZenPandoManager::instance()->getOnlineNewSlideDataService();

    // The applies that have ended, and how.
    QVector<bool> ends;

    NewSlides()
    {
        QObject::connect(&service, &KOnlineNewSlideDataService::applyTemplteFinish, &window(),
                         [this](bool ok) { ends.append(ok); });
        QObject::connect(&service, &KOnlineNewSlideDataService::downloadTemplateFailed, &window(),
                         [this] { ends.append(false); });
    }

    // The outcomes are gathered over the whole test and not cleared, so waiting for a second
    // request needs a count of 2. When the wait is in vain the test is marked as failed, and the
    // result is that of the last end, or false without one.
    bool awaitEnd(int count = 1)
    {
        EXPECT_TRUE(waitUntil([&] { return ends.size() >= count; }, PatientMs));
        return !ends.isEmpty() && ends.last();
    }

    // Behind the selected one, in the look of the deck.
    bool addTextSlide(const QVariantMap& set = catalogueSet())
    {
        page->ask("insertOnlineSlide", {{"templateInfo", slideOf(set, "text", 3)}, {"showDownloadWindow", false}});
        return awaitEnd();
    }

    // Takes two requests: the first turns the id into an address, the second loads the file from
    // there. The result names the saved file together with its sid.
    QVariantMap fetch(int id, const QString& name)
    {
        const QJsonObject ask{{"ids", QJsonArray{id}}};
        const QByteArray answer = fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", fileUrls), &ask);
        const QJsonValue record = QJsonDocument::fromJson(answer).object()["data"].toArray()[0];
        writeFile(files.filePath(name), fetchFromStandIn(record["mb_url"].toString()));
        return {{"file_name", files.filePath(name)}, {"sid", id}};
    }

    Slides& slides() const { return presentation().slides(); }
};
