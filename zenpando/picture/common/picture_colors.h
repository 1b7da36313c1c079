// What a theme can take from a picture: its most frequent colours, those of them that suit accents, and a palette made
// from one. Any thread may ask. What is left to chance follows the seed.
#pragma once

#include <QColor>
#include <QImage>
#include <QRandomGenerator>
#include <QVector>

#include <vector>

struct WeightedColor {
    QRgb color = 0;
    double weight = 0; // its share of the pixels that all of them stand for
};
std::vector<WeightedColor> dominantColorsOfImage(const QImage& image); // 15 at most, the most frequent first

struct ThemeColorCandidates {
    QVector<QColor> preferred;
    QVector<QColor> fallback;

    QColor best() const { return !preferred.isEmpty() ? preferred.first() : fallback.value(0); } // invalid for none
};
// Tones of skin are left out. A picture without colours has no candidates.
ThemeColorCandidates pickThemeColorsFromImage(const QImage& image,
                                              quint32 seed = QRandomGenerator::global()->generate());

// Eight: a dark and a pale one of the same hue, and six from the colour to its neighbour on the colour circle.
QVector<QColor> paletteFromColor(const QColor& color, quint32 seed = QRandomGenerator::global()->generate());
