// Tells whether others have written to a file since it was last read or written here.
#pragma once

#include <QDateTime>
#include <QString>

class FileState
{
public:
    explicit FileState(const QString& path); // as it lies there now

    void remember() const; // that it was read or written here in this state
    // Not when it is gone, or nobody here has looked at it yet.
    static bool isChangedByOthers(const QString& path);

private:
    bool operator==(const FileState&) const = default;

    QString m_path;
    qint64 m_size;
    QDateTime m_changed;
};
