#include "service/store/recordstore.h"

#include <QDir>
#include <QJsonDocument>
#include <QLockFile>
#include <QSaveFile>

#include <algorithm>

RecordStore::RecordStore(const QString& path)
    : m_path(path)
{
}

std::optional<RecordStore::Content> RecordStore::read() const
{
    QFile file(m_path);
    if (!file.exists())
        return Content();
    const QJsonDocument stored =
        file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll()) : QJsonDocument();
    if (!stored.isObject())
        return {};
    Content content{stored["lastId"].toInt(), {}};
    for (const QJsonValue record : stored["records"].toArray())
        content.records.insert(record["id"].toInt(), record.toObject());
    return content;
}

bool RecordStore::change(const std::function<bool(Content&)>& edit) const
{
    QLockFile lock(m_path + ".lock"); // each running application has a service of its own
    if (!QDir().mkpath(QFileInfo(m_path).path()) || !lock.lock())
        return false;
    std::optional<Content> content = read();
    if (!content || !edit(*content))
        return false;
    QJsonArray records;
    for (auto record = content->records.begin(); record != content->records.end(); ++record) {
        record->insert("id", record.key());
        records.append(*record);
    }
    const QByteArray text = QJsonDocument(QJsonObject{{"lastId", content->lastId}, {"records", records}}).toJson();
    QSaveFile file(m_path);
    return file.open(QIODevice::WriteOnly) && file.write(text) == text.size() && file.flush() && file.commit();
}

std::optional<QList<QJsonObject>> RecordStore::newestFirst() const
{
    const std::optional<Content> content = read();
    if (!content)
        return {};
    QList<QJsonObject> records = content->records.values();
    std::reverse(records.begin(), records.end());
    return records;
}

std::optional<int> RecordStore::add(const QJsonObject& record) const
{
    int id = 0;
    const bool isKept = change([&](Content& content) {
        id = ++content.lastId;
        content.records.insert(id, record);
        return true;
    });
    return isKept ? std::optional(id) : std::nullopt;
}

bool RecordStore::replace(int id, const QJsonObject& record) const
{
    return change([&](Content& content) {
        const bool isKnown = content.records.contains(id);
        content.records.insert(id, record);
        return isKnown;
    });
}

bool RecordStore::remove(const QList<int>& ids) const
{
    return change([&](Content& content) {
        return std::all_of(ids.begin(), ids.end(), [&](int id) { return content.records.remove(id) == 1; });
    });
}
