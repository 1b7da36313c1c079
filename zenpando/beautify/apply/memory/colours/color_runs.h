// Art of a design that runs from one colour of its theme to others. Those among them that are meant for grounds and
// letters can't all take the one strong colour of another look, or the run would be flat.
#pragma once

#include <QColor>
#include <QVector>

#include <map>

class _Master;

class ColorRuns
{
public:
    explicit ColorRuns(_Master& master); // as it was before

    // For the place of a strong colour among the theme's: the accent of the coming scheme that leads its run, or a
    // colour as far from it as they were from each other. The first accent for what is in no run.
    QColor inStep(int slot, const QVector<QColor>& coming) const;

private:
    QVector<QColor> m_former;
    std::map<int, int> m_leading; // place in the theme by place
};
