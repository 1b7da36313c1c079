// What the slides of a job share when their colours are bound to a new theme: the colours that each master's slides
// showed before, and which masters and layouts are done.
#pragma once

#include <QColor>
#include <QList>
#include <QMap>
#include <QVector>

class _Presentation;

class MasterColors
{
public:
    void computeMasterColors(_Presentation& presentation); // the first time
    QList<QColor> masterColors(int sourceMaster) const;    // six; those that are read as accents 1 to 6
    static bool areShades(QRgb one, QRgb other);           // an amber is none of a brown
    static bool goWith(QRgb words, QRgb band);             // a dark blue title with a vivid blue band
    bool markMasterRebound(int master);                    // false: it was before
    bool markLayoutTreated(int master, int layout);

private:
    QMap<int, QList<QColor>> m_masterColors;
    QMap<int, QVector<int>> m_treatedLayouts;
    QVector<int> m_reboundMasters;
};
