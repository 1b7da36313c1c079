// Texts that stand close below each other on a panel, such as a heading and its notes, and others made alike.
#pragma once

#include "service/reading/slidecontent.h"

class Drawing;

struct TextColumn {
    // In letters of one size.
    struct Level {
        int text = 0;
        QVector<SlideLine> lines;
        double size = 0;
    };

    int panel = 0; // below them
    QString align;
    QVector<int> texts;
    QVector<Level> levels;
    bool isBox = false;                     // a single text with a panel of its own
    QRectF letters;                         // of all
    double left = 0, width = 0, bottom = 0; // of their room
};

using TextColumns = QVector<TextColumn>;

double sizeOf(const TextColumns& alike, int level); // the largest

// Two or more of each kind, with headings.
QVector<TextColumns> findColumns(const Drawing& drawing);
