// What can be seen of a slide's words: not what lies behind others, under other words or off the slide.
#pragma once

#include <QHash>
#include <QSet>
#include <QString>

#include <vector>

class Shape;
class _Slide;

class SeenContent
{
public:
    explicit SeenContent(_Slide& slide);

    // Paragraphs that were seen before and aren't any more. They are known by their words, without needless blanks, so
    // other shapes may hold them now.
    QSet<QString> wordsLostIn(const SeenContent& now) const;

    QSet<QString> hiddenWords(double leastShare = 0.8) const; // paragraphs of which so much isn't seen

private:
    struct Words {
        double letters = 0;
        double lost = 0;
        double hidden = 0;               // the same without those whose edge others merely cross
        std::vector<double> lostLetters; // of each one, in its order
    };
    static bool losesLine(const Words& before, const Words& now);
    const Words* find(const QString& paragraph) const;

    QHash<QString, Words> m_paragraphs;
};

std::vector<Shape*> coveredFooters(_Slide& slide); // by a picture or a shape
