#pragma once

#include <QHash>
#include <QRectF>

#include <vector>

class Shape;
class _Slide;

// In narrower letters the lines of titles and labels end later: within a word, where these have no blanks between them,
// within a phone number, between a number and its unit, before a single last word, below the logo beside them, on the
// arrow that leads away from them, within brackets, or at the very edge of their card. Then they end where they did;
// longer texts just keep their last words together.
class LabelLines
{
public:
    explicit LabelLines(_Slide& slide);

    void keep(_Slide& slide) const; // inside the caller's step

    // The margins that its user gave each of them, for another look that is to come now.
    static void giveBack(_Slide& slide);

private:
    struct Label {
        QString letters;
        std::vector<int> starts;    // of its lines
        std::vector<int> lastWords; // of paragraphs, where they stand alone on their line
        double toArrow;             // points
        bool meetsPicture;
        bool fillsCard; // from edge to edge
        bool isShort() const { return starts.size() <= 3; }
    };
    static bool tearsUnit(const Label& now, const Label& before);
    static bool isWorse(const Label& now, const Label& before);
    static Label labelOf(const Shape& shape, const std::vector<QRectF>& arrows);
    static void endEarlier(Shape& label, const Label& now, const Label& before, const std::vector<QRectF>& arrows);

    QHash<int, Label> m_labels;
};
