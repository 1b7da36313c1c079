#pragma once

#include <QHash>

#include <vector>

class Shape;
class _Slide;

// In narrower letters the lines of a title end later: within a word, where these have no blanks between them, or below
// the logo beside it. Then they end where they did.
class TitleLines
{
public:
    explicit TitleLines(_Slide& slide);

    void keep(_Slide& slide) const; // inside the caller's step

    // The margins that its user gave each title, for another look that is to come now.
    static void giveBack(_Slide& slide);

private:
    struct Title {
        QString letters;
        std::vector<int> starts; // of its lines
        bool meetsPicture;
    };
    static bool isWorse(const Title& now, const Title& before);
    static Title titleOf(const Shape& shape);

    QHash<int, Title> m_titles;
};
