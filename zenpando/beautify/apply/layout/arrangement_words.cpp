// What words and tables lose to narrow places, to others that come first or grow, and to pictures of other words.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/geometry.h"

#include <QSet>

#include <algorithm>
#include <numeric>

// Narrow columns break the lines of their cells.
bool Arrangement::keepsRows(const Arrangement& former) const
{
    constexpr double most = 1.1; // times as many lines
    const auto rows = [](const Arrangement& one) {
        return std::accumulate(one.m_objects.begin(), one.m_objects.end(), 0,
                               [](int sum, const Object& object) { return sum + object.rows; });
    };
    return rows(*this) <= most * rows(former);
}

// What is said below a table sums it up, and comes after it.
bool Arrangement::keepsConclusion(const Arrangement& former) const
{
    const auto tableOf = [](const Arrangement& one) {
        const auto found = std::ranges::find_if(one.m_objects, [](const Object& object) { return object.rows > 0; });
        return found == one.m_objects.end() ? QRectF() : found->box;
    };
    const QRectF was = tableOf(former), now = tableOf(*this);
    return was.isNull() || now.isNull() || std::ranges::none_of(former.m_texts, [&](const Text& one) {
               const Text* there = one.box.center().y() > was.bottom() ? find(one.words) : nullptr;
               return there && there->box.center().y() < now.top();
           });
}

// A small remark stays one beside what is said in larger letters, and none gets larger than what it is about or what
// heads it.
bool Arrangement::keepsWeights(const Arrangement& former) const
{
    constexpr double small = 0.8, nearlyAlike = 0.95, larger = 1.1;
    const auto lettersOfTable = [](const Arrangement& one) {
        const auto table = std::ranges::find_if(one.m_objects, [](const Object& object) { return object.letters > 0; });
        return table == one.m_objects.end() ? 0 : table->letters;
    };
    const double cells = lettersOfTable(former), cellsNow = lettersOfTable(*this);
    const auto isTurned = [&](double one, double other, double now, double there) {
        return (one < small * other && now > nearlyAlike * there) ||
               (one < nearlyAlike * other && now > larger * there);
    };
    const auto leadsTo = [](const Text& heading, const Text& point) {
        return !heading.hasMark && point.hasMark && heading.box.bottom() < point.box.center().y() &&
               heading.box.left() < point.box.right() && point.box.left() < heading.box.right();
    };
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Text* now = one.isTitle ? nullptr : find(one.words);
        return now && ((cellsNow > 0 && isTurned(one.letters, cells, now->letters, cellsNow)) ||
                       std::ranges::any_of(former.m_texts, [&](const Text& other) {
                           const bool isHeaded = (one.letters == other.letters && other.isBold && !one.isBold) ||
                                                 (one.letters <= other.letters && leadsTo(other, one));
                           const Text* there = one.letters < other.letters || isHeaded ? find(other.words) : nullptr;
                           return there && (isTurned(one.letters, other.letters, now->letters, there->letters) ||
                                            (isHeaded && there->letters < now->letters));
                       }));
    });
}

const Arrangement::Object* Arrangement::objectAbove(const QRectF& words) const
{
    constexpr double beside = 4; // points
    const double farthest = 0.25 * m_page.height();
    const Object* nearest = nullptr;
    for (const Object& one : m_objects)
        if (one.box.left() - beside < words.left() && words.right() < one.box.right() + beside &&
            one.box.bottom() < words.center().y() && words.top() < one.box.bottom() + farthest &&
            (!nearest || one.box.bottom() > nearest->box.bottom()))
            nearest = &one;
    return nearest;
}

// Where several have some, each still stands in the column of its own, or nearest to it.
bool Arrangement::keepsWordsBelowPictures(const Arrangement& former) const
{
    const auto standsAt = [&](const QString& name, const QRectF& words) {
        const auto gap = [&](const Object& one) { return BEAUTIFYDOCUMENT::gapBetween(one.box, words); };
        const double middle = words.center().x(), least = gap(*std::ranges::min_element(m_objects, {}, gap));
        return std::ranges::any_of(m_objects, [&](const Object& one) {
            return one.name == name && ((one.box.left() < middle && middle < one.box.right()) || gap(one) <= least);
        });
    };
    QSet<QString> objects;
    bool areParted = false;
    for (const Text& one : former.m_texts) {
        const Object* object = former.objectAbove(one.box);
        if (!object)
            continue;
        objects.insert(object->name);
        areParted |= !m_objects.isEmpty() && find(one.words) && std::ranges::none_of(m_texts, [&](const Text& now) {
            return now.words == one.words && standsAt(object->name, now.box);
        });
    }
    return objects.size() < 2 || !areParted;
}

QHash<int, QStringList> Arrangement::listsByShape() const
{
    QHash<int, QStringList> lists;
    for (const Text& one : m_texts)
        lists[one.shape].append(one.words);
    return lists;
}

QRectF Arrangement::boxOf(const QStringList& texts) const
{
    QRectF box;
    for (const QString& words : texts)
        if (const Text* text = find(words))
            box |= text->box;
    return box;
}

// Two that stood side by side don't run into one: there is more between them than between their points.
bool Arrangement::keepsListsApart(const Arrangement& former) const
{
    constexpr double clearlyMore = 1.3;
    const QHash<int, QStringList> lists = former.listsByShape();
    const auto areMixed = [&](const QStringList& one, const QStringList& other) {
        const QRectF now = boxOf(one), there = boxOf(other);
        const Text* first = find(one[0]);
        const Text* second = find(one[1]);
        if (!first || !second || there.isNull() || BEAUTIFYDOCUMENT::areSideBySide(now, there) ||
            !BEAUTIFYDOCUMENT::areSideBySide(former.boxOf(one), former.boxOf(other)))
            return false;
        const double between = BEAUTIFYDOCUMENT::gapBetween(first->box, second->box);
        return BEAUTIFYDOCUMENT::gapBetween(now, there) < std::max(first->letters, clearlyMore * between);
    };
    return std::ranges::none_of(lists, [&](const QStringList& one) {
        return one.size() > 1 && std::ranges::any_of(lists, [&](const QStringList& other) {
                   return other.size() > 1 && areMixed(one, other);
               });
    });
}

// Plain paragraphs of one text beside a table are a single remark on it.
bool Arrangement::keepsRemarksWhole(const Arrangement& former) const
{
    const auto isRemark = [&](const QStringList& paragraphs) {
        const QRectF box = former.boxOf(paragraphs);
        return std::ranges::none_of(paragraphs, [&](const QString& one) { return former.find(one)->hasMark; }) &&
               std::ranges::any_of(former.m_objects, [&](const Object& one) {
                   return one.rows > 0 && BEAUTIFYDOCUMENT::areSideBySide(one.box, box);
               });
    };
    return std::ranges::none_of(former.listsByShape(), [&](const QStringList& paragraphs) {
        const Text* first = findOnly(paragraphs.first(), former);
        return first && isRemark(paragraphs) && std::ranges::any_of(paragraphs, [&](const QString& one) {
                   const Text* now = findOnly(one, former);
                   return now && now->shape != first->shape;
               });
    });
}

// "Ann: waters the beans" makes a heading with its text on a card, or like others in a list, but in a flat one it is a
// line.
bool Arrangement::keepsPointsWhole(const Arrangement& former) const
{
    if (std::ranges::any_of(former.m_texts, [](const Text& one) { return one.level > 0; }))
        return true;
    for (int i = 1; i < m_texts.size(); ++i) {
        const Text &above = m_texts[i - 1], &below = m_texts[i];
        if (above.shape == below.shape && !above.isBoxed && !cardOf(above) &&
            former.find(above.words + ' ' + below.words))
            return false;
    }
    return true;
}

// Into a column of a few words, where they had more room. A headline may stand beside the rest, a heading on a label
// may have two lines, and a caption some below its picture.
bool Arrangement::squeezesTexts(const Arrangement& former, double gain) const
{
    constexpr double worthIt = 1.3;
    const double narrow = gain > worthIt ? 10 : 12; // times the size of its letters
    constexpr double clearlyMore = 1.25;            // lines
    constexpr int linesOfCaption = 4;
    const auto isCaption = [&](const Text& one) {
        const double middle = one.box.center().x(), reach = one.box.top() - 2 * one.letters;
        return one.lines <= linesOfCaption && std::ranges::any_of(m_objects, [&](const Object& picture) {
                   return picture.rows == 0 && picture.box.left() < middle && middle < picture.box.right() &&
                          reach < picture.box.bottom() && picture.box.bottom() < one.box.center().y();
               });
    };
    const auto head = std::ranges::max_element(former.m_texts, {}, &Text::letters);
    double widths = 0, lines = 0, formerLines = 0;
    for (const Text& one : former.m_texts)
        if (const Text* now = &one == &*head ? nullptr : find(one.words); now && now->lines > 2 && !isCaption(*now)) {
            widths += now->lines * now->box.width() / std::max(1.0, now->letters);
            lines += now->lines;
            formerLines += one.lines;
        }
    return widths < narrow * lines && lines > clearlyMore * formerLines;
}

// A few long lines are read more easily than a tall block of short ones.
bool Arrangement::stacksLines(const Arrangement& former, bool forLargerPicture) const
{
    constexpr int tall = 6;
    const double clearlyMore = forLargerPicture ? 2.5 : 1.75;
    return std::ranges::any_of(former.m_texts, [&](const Text& one) {
        const Text* now = find(one.words);
        return now && now->lines >= tall && now->lines > clearlyMore * one.lines;
    });
}

// Between lines, for letters of their size.
bool Arrangement::keepsAir(const Arrangement& former) const
{
    constexpr double least = 0.9;
    const auto heightOfLine = [](const Text& text) { return text.box.height() / text.lines / text.letters; };
    double lines = 0, formerLines = 0;
    for (const Text& one : former.m_texts)
        if (const Text* now = find(one.words)) {
            lines += one.words.size() * heightOfLine(*now);
            formerLines += one.words.size() * heightOfLine(one);
        }
    return lines >= least * formerLines;
}

// Whose words come up to the upper or lower edge.
int Arrangement::fullCards() const
{
    constexpr double leastAir = 0.35; // of the height of their letters
    return int(std::ranges::count_if(m_cards, [&](const QRectF& card) {
        return std::ranges::any_of(m_texts, [&](const Text& text) {
            return cardOf(text) == &card &&
                   std::min(text.box.top() - card.top(), card.bottom() - text.box.bottom()) < leastAir * text.letters;
        });
    }));
}
