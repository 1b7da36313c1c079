/*
 * Keeps, for the life of the process, the size and modification time last remembered for a path,
 * and compares them with what the disk says now.
 */
#include "host/shell/filestate.h"

#include <QFileInfo>
#include <QHash>

namespace
{

QHash<QString, FileState>& remembered()
{
    static QHash<QString, FileState> states;
    return states;
}

} // namespace

FileState::FileState(const QString& path)
    : m_path(QFileInfo(path).absoluteFilePath())
    , m_size(QFileInfo(path).size())
    , m_changed(QFileInfo(path).lastModified())
{
}

void FileState::remember() const
{
    remembered().insert(m_path, *this);
}

bool FileState::isChangedByOthers(const QString& path)
{
    // The keys are absolute paths, as the constructor makes them.
    const auto known = remembered().constFind(path);
    return known != remembered().cend() && QFileInfo::exists(path) && !(*known == FileState(path));
}
