// Where a presentation lies among the user's files online.
#pragma once

#include <QString>

class _Presentation;

struct CloudFileEntry {
    QString fileId; // a number; empty for a file of this machine
};

// This application opens no files from there, so every entry is empty.
inline CloudFileEntry cloudFileEntry(const _Presentation&)
{
    return {};
}
