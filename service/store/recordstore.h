// Records that are kept for good, in one file that is always written whole. Each has an "id" from 1; none is given
// twice. A change happens wholly or not at all, and a file that can't be read is left as it is.
#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QList>

#include <functional>
#include <optional>

class RecordStore
{
public:
    explicit RecordStore(const QString& path);

    std::optional<QList<QJsonObject>> newestFirst() const;
    std::optional<int> add(const QJsonObject& record) const;
    bool replace(int id, const QJsonObject& record) const; // false for an unknown id, too
    bool remove(const QList<int>& ids) const;

private:
    struct Content {
        int lastId = 0;
        QMap<int, QJsonObject> records;
    };
    std::optional<Content> read() const;
    bool change(const std::function<bool(Content&)>& edit) const;

    QString m_path;
};
