// What can be seen of a slide's words and pictures: not what lies behind others, under other words or off the slide.
#pragma once

#include <QHash>
#include <QString>

class _Slide;

class SeenContent
{
public:
    explicit SeenContent(_Slide& slide);

    // Whether a paragraph or a picture was seen before and isn't any more, here or at all. Paragraphs are known by
    // their words, so other shapes may hold them now.
    bool isLostIn(const SeenContent& now) const;

private:
    struct Words {
        double letters = 0;
        double lost = 0;
    };
    const Words* find(const QString& paragraph) const;

    QHash<QString, Words> m_paragraphs;
    QHash<int, double> m_pictures; // the share that is seen, by the ids of their shapes
};
