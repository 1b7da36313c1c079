// Several blanks where a line ended, which nobody saw. Lines end elsewhere in another look, and a gap would tear them.
#pragma once

#include <QSet>
#include <QString>

class _Slide;

class TypedBlanks
{
public:
    explicit TypedBlanks(_Slide& slide);
    void keepUnseen(_Slide& slide) const; // inside the caller's step: one is left of them

private:
    QSet<QString> m_unseen; // by the words before them in their paragraph
};
