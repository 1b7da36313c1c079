// The documents opened last, newest first.
#pragma once

#include <QDateTime>
#include <QList>
#include <QString>

struct RecentFile {
    QString application; // "pando"
    QString name;        // of the document, with its ending
    QString path;
    QDateTime time;
};

inline constexpr int RecentDocuments = 234; // the only kind there is; others are empty

QList<RecentFile> recentFiles(int kind, int atMost = 100);
void addRecentFile(const QString& path); // moves one that is in the list already to its front
