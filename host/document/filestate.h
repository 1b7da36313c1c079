// Tells whether others have written to a document's file since it was last read or written here.
#pragma once

#include <QDateTime>
#include <QString>

class _Presentation;

class FileState
{
public:
    explicit FileState(const QString& path); // as it lies there now

    void remember(const _Presentation& presentation) const; // which was read from it or written to it in this state
    // Not when it is gone.
    static bool isChangedByOthers(const _Presentation& presentation);

private:
    bool operator==(const FileState&) const = default;

    QString m_path;
    qint64 m_size;
    QDateTime m_changed;
};
