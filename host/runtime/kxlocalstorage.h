#pragma once

#include <QString>

namespace ovolite
{
// Texts that pages and galleries keep between sessions: key, value and a time, in one database file.
// Every operation answers false when the storage has not been opened or the file fails.
class KxLocalStorage
{
public:
    KxLocalStorage();
    ~KxLocalStorage();
    KxLocalStorage(const KxLocalStorage&) = delete;
    KxLocalStorage& operator=(const KxLocalStorage&) = delete;

    // A second call with the same path does nothing; another path is opened instead. A damaged file is set aside.
    bool init(const QString& path);

    bool webStorageAdd(const QString& key, const QString& value, const QString& time); // replaces
    // False, and the arguments untouched, when the key is absent.
    bool webStorageGet(const QString& key, QString& value, QString& time) const;
    bool webStorageDel(const QString& key);

private:
    bool open(const QString& path);
    void close();

    QString m_connection;
    QString m_path;
};
} // namespace ovolite
