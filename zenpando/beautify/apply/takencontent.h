// What of the user's slide has found a place in a template, and what would be lost if its shapes went.
#pragma once

#include "host/base/result.h"
#include "host/text/textbody.h"

#include <QHash>
#include <QSet>
#include <QStringList>

#include <vector>

class Shape;

class TakenContent
{
public:
    void take(const Shape& shape) { m_whole.insert(&shape); }
    void take(const Shape& shape, text::TextSpan span) { m_parts[&shape].push_back(span); }
    void keep(const Shape& shape) { m_kept.insert(&shape); }             // it is to stay although it holds nothing
    void notePlaced(const QString& unitKey) { m_units.insert(unitKey); } // the unit went with a part of the slide
    void add(const TakenContent& other);

    bool isPlaced(const QString& unitKey) const { return m_units.contains(unitKey); }
    bool isTouched(const Shape& shape) const; // something was taken from it, or from one of its members
    // Words, a picture, a drawing, an object or a link of the user's that nobody has taken. Examples and ornaments that
    // a template left are none, nor are the numbers and separators that stood around a taken text.
    bool holdsContent(Shape& shape) const;

    // Deletes the shape, or those of its members and words that aren't needed any more. Stands inside the caller's
    // step.
    HRESULT removeFrom(Shape& shape) const;

private:
    HRESULT removeTakenText(Shape& shape) const;

    QSet<const Shape*> m_whole;
    QSet<const Shape*> m_kept;
    QSet<QString> m_units;
    QHash<const Shape*, std::vector<text::TextSpan>> m_parts;
};

bool hasWordsOutside(const text::TextBody& body, const std::vector<text::TextSpan>& spans);
bool isCounter(const QString& text); // "3.", "(b)", "IV", "Step 02": it only counts something
// Those texts that only count the others. "1", "2" and "3" do, "03." and "04." as well; "0", "12" and "48" say
// something, and so do "3" and "4" without a 1.
QStringList countersAmong(const QStringList& texts);
bool isHeaderOrFooter(const Shape& shape);
