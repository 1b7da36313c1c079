/*
 * Keeps a snapshot of path, size and modification time under a presentation's address and compares
 * it with a fresh one of the same path.
 */
#include "host/document/filestate.h"

#include "host/document/presentation.h"

#include <QFileInfo>
#include <QHash>

namespace
{

// Two documents may come from one file.
QHash<const _Presentation*, FileState>& remembered()
{
    static QHash<const _Presentation*, FileState> states;
    return states;
}

} // namespace

FileState::FileState(const QString& path)
    : m_path(QFileInfo(path).absoluteFilePath())
    , m_size(QFileInfo(path).size())
    , m_changed(QFileInfo(path).lastModified())
{
}

void FileState::remember(const _Presentation& presentation) const
{
    // Insert replaces an older state of the same presentation.
    remembered().insert(&presentation, *this);
}

bool FileState::isChangedByOthers(const _Presentation& presentation)
{
    const auto known = remembered().constFind(&presentation);
    // A presentation that was never remembered counts as unchanged.
    return known != remembered().cend() && QFileInfo::exists(known->m_path) && !(*known == FileState(known->m_path));
}
