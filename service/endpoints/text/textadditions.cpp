#include "service/endpoints/text/textadditions.h"

#include "service/http/answers.h"
#include "service/secrets/block.h"
#include "service/store/designs.h"
#include "service/words/iconchoice.h"

#include <QCryptographicHash>
#include <QFile>

#include <optional>

namespace
{

constexpr int mostTexts = 100;

class TextAdditions
{
public:
    TextAdditions(const Keys& keys, const QString& folder)
        : m_keys(keys)
        , m_folder(folder)
    {
    }

    HttpReply icons(const HttpRequest& request)
    {
        const QJsonObject body = request.json();
        const std::optional<QMap<int, QString>> texts = openTexts(body, m_keys);
        if (!texts)
            return resultFailure("content: can't be decrypted");
        if (texts->isEmpty() || texts->size() > mostTexts)
            return resultFailure("content: 1 to 100 texts are needed");
        QJsonArray records;
        for (const QJsonObject& icon : chooseIcons(texts->values(), knownIcons(), glossary())) {
            const QJsonValue slide = icon["slide"];
            const QString name = slide["file"].toString();
            records.append(QJsonObject{{"id", icon["number"]},
                                       {"mb_url", Designs::address(request, name)},
                                       {"filesize", QString::number(slide["size"].toInt())},
                                       {"md5", slide["md5"]},
                                       {"filekey", name.section('.', 0, 0)}});
        }
        return resultReply(QJsonObject{{"fetchResults", records}});
    }

    HttpReply translate(const HttpRequest& request)
    {
        const QJsonObject body = request.json();
        const QString content = body["content"].toString(), to = body["to"].toString();
        const QString told = "=content" + content + "from" + body["from"].toString() + "to" + to +
                             body["timestamp"].toVariant().toString();
        const QByteArray sign =
            QCryptographicHash::hash(m_keys.text("translate.sign") + told.toUtf8(), QCryptographicHash::Md5).toHex();
        if (request.header("appkey") != m_keys.text("translate.app") || body["sign"].toString() != sign)
            return jsonReply({{"code", 401}, {"msg", "appkey or sign: wrong"}});
        if (content.isEmpty() || to != "en")
            return jsonReply({{"code", 400}, {"msg", "content: missing; to: only en"}});
        return jsonReply({{"code", 200}, {"msg", ""}, {"data", QJsonObject{{"content", glossary().english(content)}}}});
    }

private:
    // By their numbers. Nothing when the key or one of the texts can't be opened.
    static std::optional<QMap<int, QString>> openTexts(const QJsonObject& body, const Keys& keys)
    {
        const QJsonObject content = body["content"].toObject();
        const QString version = body["kv"].toVariant().toString();
        QMap<int, QString> texts;
        for (auto it = content.begin(); it != content.end(); ++it) {
            const std::optional<QByteArray> text =
                openText(version, body["sk"].toString().toLatin1(), it.value().toString().toLatin1(), keys);
            if (!text)
                return {};
            texts.insert(it.key().toInt(), QString::fromUtf8(*text));
        }
        return texts;
    }

    const QJsonArray& knownIcons()
    {
        if (m_icons.isEmpty()) {
            QFile file(m_folder + "/icons.json");
            file.open(QIODevice::ReadOnly);
            m_icons = QJsonDocument::fromJson(file.readAll()).array();
        }
        return m_icons;
    }

    const Glossary& glossary()
    {
        if (!m_glossary)
            m_glossary.emplace(m_folder);
        return *m_glossary;
    }

    const Keys m_keys;
    const QString m_folder;
    QJsonArray m_icons;
    std::optional<Glossary> m_glossary; // large, and seldom asked
};

} // namespace

void addTextAdditionRoutes(Routes& routes, const Keys& keys, const QString& designsFolder)
{
    const auto additions = std::make_shared<TextAdditions>(keys, designsFolder);
    routes.on("POST", "/proxy/easy/pandov3/fetch/aiicon",
              [additions](const HttpRequest& request) { return additions->icons(request); });
    routes.on("POST", "/v1/translate",
              [additions](const HttpRequest& request) { return additions->translate(request); });
}
