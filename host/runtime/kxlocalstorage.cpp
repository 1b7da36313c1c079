/*
 * Keeps rows of key, value and time in one SQLite table, over a named Qt connection that is unique
 * to each object. A non-empty m_path marks the storage as open: open sets it, close clears it, and
 * the web storage calls test it first. When opening fails on an existing file, init moves that
 * file away and tries once more with a new one.
 */
#include "host/runtime/kxlocalstorage.h"

#include "host/runtime/settings.h"

#include <QFileInfo>
#include <QSqlDatabase>
#include <QSqlQuery>
#include <QUuid>

namespace ovolite
{
KxLocalStorage::KxLocalStorage()
    : m_connection(QUuid::createUuid().toString())
{
}

KxLocalStorage::~KxLocalStorage()
{
    close();
}

void KxLocalStorage::close()
{
    // Qt wants no QSqlDatabase or QSqlQuery of this connection alive here, so the other methods
    // hold theirs in local variables only.
    if (!m_path.isEmpty())
        QSqlDatabase::removeDatabase(m_connection);
    m_path.clear();
}

bool KxLocalStorage::open(const QString& path)
{
    QSqlDatabase database = QSqlDatabase::addDatabase(QStringLiteral("QSQLITE"), m_connection);
    database.setDatabaseName(path);
    // Set before the database opens, so that close also removes the connection when opening fails.
    m_path = path;
    if (!database.open())
        return false;
    QSqlQuery query(database);
    // SQLite reads the file only when a statement needs it, so a file that is no database usually
    // fails here and not in the open above.
    return query.exec(QStringLiteral("CREATE TABLE IF NOT EXISTS storage "
                                     "(key TEXT PRIMARY KEY, value TEXT NOT NULL, time TEXT NOT NULL)"));
}

bool KxLocalStorage::init(const QString& path)
{
    if (path.isEmpty())
        return false;
    if (path == m_path)
        return true;
    close();
    if (open(path))
        return true;
    close();
    if (QFileInfo::exists(path)) {
        setAsideDamagedFile(path);
        if (open(path))
            return true;
        close();
    }
    return false;
}

bool KxLocalStorage::webStorageAdd(const QString& key, const QString& value, const QString& time)
{
    if (m_path.isEmpty())
        return false;
    QSqlQuery query(QSqlDatabase::database(m_connection));
    query.prepare(QStringLiteral("INSERT OR REPLACE INTO storage (key, value, time) VALUES (?, ?, ?)"));
    // A null QString would be bound as SQL NULL, which the NOT NULL columns refuse, so it is
    // stored as an empty text.
    for (const QString& text : {key, value, time})
        query.addBindValue(text.isNull() ? QStringLiteral("") : text);
    return query.exec();
}

bool KxLocalStorage::webStorageGet(const QString& key, QString& value, QString& time) const
{
    if (m_path.isEmpty())
        return false;
    QSqlQuery query(QSqlDatabase::database(m_connection));
    query.prepare(QStringLiteral("SELECT value, time FROM storage WHERE key = ?"));
    query.addBindValue(key);
    if (!query.exec() || !query.next())
        return false;
    value = query.value(0).toString();
    time = query.value(1).toString();
    return true;
}

bool KxLocalStorage::webStorageDel(const QString& key)
{
    if (m_path.isEmpty())
        return false;
    QSqlQuery query(QSqlDatabase::database(m_connection));
    query.prepare(QStringLiteral("DELETE FROM storage WHERE key = ?"));
    query.addBindValue(key);
    return query.exec();
}
} // namespace ovolite
