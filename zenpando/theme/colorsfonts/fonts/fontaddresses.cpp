#include "zenpando/theme/colorsfonts/fonts/fontaddresses.h"

#include "host/runtime/jsonhelper.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/online/requests/template_bodies.h"
#include "zenpando/theme/colorsfonts/fontstore.h"
#include "zenpando/theme/oneclick/fetch/requestbase.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDateTime>
#include <QJsonArray>
#include <QSet>

#include <algorithm>
#include <functional>

namespace
{

constexpr int Timeout = 6000;
constexpr int FontKeyId = 66;

bool lacksAddress(const QVariantMap& font)
{
    return font.value("font_type").toInt() == FontUse::OnlineFont && font.value("file_url").toString().isEmpty();
}

QVariantMap fontIn(const QJsonValue& file)
{
    QVariantMap font{{"id", file["mb_id"].toInt()},
                     {"name", file["resource_name"].toString()},
                     {"file_url", file["storage_url"].toString()},
                     {"md5", file["md5"].toString()}};
    for (const char* key : {"font_type", "use_type"})
        if (const QJsonValue value = file["extra"][key]; !value.isUndefined())
            font.insert(key, value.toInt());
    return font;
}

class FilesRequest : public slide_theme::RequestBase
{
public:
    using RequestBase::RequestBase;

    QVariantList fonts; // of the answer

    void askForToken(const QString& resource, int id)
    {
        const TokenRequest asked(resource, {{"rid", 0},
                                            {"id", id},
                                            {"resource_key_id", FontKeyId},
                                            {"timestamp", QDateTime::currentSecsSinceEpoch()},
                                            {"device_id", ovolite::deviceID()}});
        m_requestId = asked.requestId;
        if (asked.isValid())
            send(asked.url, asked.headers(), asked.body);
        else
            failUnsent();
    }

    void askForFiles(const QString& resource, const QList<int>& ids)
    {
        QVariantList entries;
        for (const int id : ids)
            entries.append(QVariantMap{{"id", id}, {"rid", 0}});
        const QVariantMap body{{"ids", entries},
                               {"guid", KDcInfoCDetail::getGuid()},
                               {"hdid", KDcInfoCDetail::getHdid()},
                               {"uuid", KDcInfoCDetail::getUuid()},
                               {"dist", KDcInfoCDetail::getMC()},
                               {"download_key", KPomraUtils::generateTraceId()},
                               {"channel", "newpri_newest_0_resourcebtn"},
                               {"sub_channel", "pc_pomra_lumeo_unifyfont"},
                               {"client_type", "lumeo_unifont"},
                               {"component", "pando_rtask_beauty"},
                               {"version", KDcInfoCDetail::getVersion()},
                               {"extra", QVariantMap{{"platform", 8}}}};
        const QVariantMap headers{{"Content-Type", "application/json"},
                                  {"quarx-pomra-request-id", KPomraUtils::generateTraceId()},
                                  {"rmsp", KPomraUtils::makeRmspValue(getModuleAppTag())}};
        send(KPomraUtils::getDomainUrl("pomraapiquarx") + "/download/v2/adapter/" + resource, headers,
             JsonHelper::variantMapSerialize(body).toUtf8());
    }

    qint64 errorCode() const override { return m_code; }
    QString errorMessage() const override { return {}; }

protected:
    bool parseReply(const QByteArray& body) override
    {
        const QJsonObject reply = JsonHelper::convertByteArrayToQJson(body);
        m_code = reply["code"].toInt(-1);
        const QJsonArray lists = reply["data"]["lists"].toArray();
        const bool isOther = !m_requestId.isEmpty() && reply["quarx-pomra-request-id"].toString() != m_requestId;
        if (m_code != 0 || isOther || lists.isEmpty())
            return false;
        const bool isGroup = lists[0].toObject().contains("rely_file_list");
        for (const QJsonValue file : isGroup ? lists[0]["rely_file_list"].toArray() : lists)
            fonts.append(fontIn(file));
        return !fonts.isEmpty() && (!isGroup || lists.size() == 1);
    }

private:
    void send(const QString& url, const QVariantMap& headers, const QByteArray& body)
    {
        QNetworkRequest request((QUrl(url)));
        setZqClientHeaders(request, "fonts_beautify");
        for (auto header = headers.begin(); header != headers.end(); ++header)
            request.setRawHeader(header.key().toUtf8(), header->toString().toUtf8());
        addLogin(request);
        setTimeout(Timeout);
        post(request, body);
    }

    QString m_requestId;
    qint64 m_code = -1;
};

} // namespace

bool FontAddresses::areMissing(const FontScheme& scheme)
{
    const QVariantList fonts = scheme.value("fonts").toList();
    return scheme.value("font_group_id").toInt() != 0 &&
           (fonts.isEmpty() ||
            std::ranges::any_of(fonts, [](const QVariant& font) { return lacksAddress(font.toMap()); }));
}

void FontAddresses::request(const FontScheme& scheme, Purpose purpose)
{
    m_scheme = scheme;
    const int group = scheme.value("font_group_id").toInt();
    const bool isWhole = scheme.value("fonts").toList().isEmpty();
    const bool isPreview = purpose == Purpose::Preview;
    QList<int> ids;
    for (const QVariant& font : scheme.value("fonts").toList())
        if (const int id = font.toMap().value("id").toInt(); lacksAddress(font.toMap()) && id != 0 && !ids.contains(id))
            ids.append(id);

    const auto begin = [this, isWhole](auto ask) {
        auto* request = new FilesRequest(this);
        ++m_awaited;
        connect(request, &FilesRequest::requestFinished, this, [this, request, isWhole] {
            request->deleteLater();
            if (request->isSuccess())
                takeFonts(request->fonts, isWhole);
            if (--m_awaited == 0)
                end(!areMissing(m_scheme));
        });
        ask(*request);
    };
    if (isWhole && isPreview)
        begin([=](FilesRequest& request) { request.askForToken("font_scheme", group); });
    else if (isWhole)
        begin([=](FilesRequest& request) { request.askForFiles("font_scheme/0", {group}); });
    else if (isPreview)
        for (const int id : ids)
            begin([=](FilesRequest& request) { request.askForToken("cloudfont", id); });
    else if (!ids.isEmpty())
        begin([=](FilesRequest& request) { request.askForFiles("cloudfont/2", ids); });
    if (m_awaited == 0) // an online font without a number
        QMetaObject::invokeMethod(
            this, [this] { end(false); }, Qt::QueuedConnection);
}

// Fonts that the scheme names keep their roles.
void FontAddresses::takeFonts(const QVariantList& fonts, bool isWhole)
{
    if (isWhole) {
        m_scheme["fonts"] = fonts;
        return;
    }
    QVariantList all = m_scheme.value("fonts").toList();
    for (QVariant& entry : all) {
        QVariantMap font = entry.toMap();
        for (const QVariant& file : fonts)
            if (lacksAddress(font) && file.toMap().value("id") == font.value("id").toInt()) {
                font["file_url"] = file.toMap().value("file_url");
                font["md5"] = file.toMap().value("md5");
            }
        entry = font;
    }
    m_scheme["fonts"] = all;
}

void FontAddresses::end(bool isComplete)
{
    emit finished(isComplete ? m_scheme : FontScheme());
}
