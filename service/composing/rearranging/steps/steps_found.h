// Steps or dates that follow each other at one distance, joined by a line or by their forms, and made of the same
// parts.
#pragma once

#include <QRectF>
#include <QVector>

#include <optional>

class Drawing;

struct Steps {
    // What all of them have at one level.
    struct Band {
        QVector<QVector<int>> shapes; // by step
        QRectF box;
        bool isWords = false; // a text in each, and nothing else
        bool isChain = false; // its forms reach from step to step, as arrows do
    };

    int count = 0;
    double first = 0, pitch = 0; // the middle of the first step, and the way to the next
    QVector<Band> bands;         // from the top
    QVector<int> axes;           // lines along all of them
    QVector<int> rest;           // above or below them
    QRectF box;                  // of all bands
};

std::optional<Steps> findSteps(const Drawing& drawing);
