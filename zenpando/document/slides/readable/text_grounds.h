// The colours that are seen behind a text, and how it stands out from them.
#pragma once

#include <QRgb>

#include <vector>

namespace BEAUTIFYDOCUMENT::readable
{

constexpr float unseen = 1.05f; // even by somebody who looks for it

// Of the worse parts of the ground: a text is lost as soon as a part of it is. Thin lines across it don't count.
float contrastOn(const std::vector<QRgb>& ground, QRgb color, double worstPart = 0.2);

QRgb meanOf(const std::vector<QRgb>& ground);
QRgb middleOf(std::vector<QRgb> ground); // letters may look out of their ground: most of it counts
bool isAnotherColor(QRgb one, QRgb other);
bool isLighter(QRgb one, QRgb other);

} // namespace BEAUTIFYDOCUMENT::readable
