#pragma once

#include <QHash>

#include <vector>

class Shape;
class _Slide;

// In narrower letters the lines of titles and labels end later: within a word, where these have no blanks between them,
// between a number and its unit, or below the logo beside them. Then they end where they did.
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
        std::vector<int> starts; // of its lines
        bool meetsPicture;
    };
    static bool isWorse(const Label& now, const Label& before);
    static Label labelOf(const Shape& shape);

    QHash<int, Label> m_labels;
};
