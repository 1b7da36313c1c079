// Lines that are set close to each other, and whose letters would touch in another face.
#pragma once

#include <QHash>
#include <QString>

class _Slide;

class TightLines
{
public:
    explicit TightLines(_Slide& slide);

    // Where letters touch now that didn't, or did less, the lines move apart; where there is no room, the letters get
    // somewhat smaller instead.
    void keep(_Slide& slide) const;

    // What its user gave the texts that were changed so, for other letters that are to come now.
    static void giveBack(_Slide& slide);

private:
    struct Text {
        QString letters;
        double gap; // in sizes of the letters; below 0 they touch
    };
    QHash<int, Text> m_texts;
};
