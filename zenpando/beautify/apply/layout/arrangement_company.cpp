// What texts lose when they are taken from the thing that they stood with, or from the lines around them.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/geometry.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

constexpr double farAway = 1e6; // where one of two isn't there

std::vector<Arrangement::Member> Arrangement::members() const
{
    const auto head = std::ranges::max_element(m_texts, {}, &Text::letters);
    return head == m_texts.end() ? membersBeside(0) : membersBeside(head->shape);
}

std::vector<Arrangement::Member> Arrangement::membersBeside(int headline) const
{
    std::vector<Member> members;
    for (const Text& one : m_texts) {
        if (one.shape == headline)
            continue;
        if (members.empty() || members.back().shape != one.shape)
            members.push_back({one.shape, {}, {}});
        members.back().things.append(one.words);
        members.back().boxes.append(one.box);
    }
    for (const Object& one : m_objects)
        members.push_back({0, {one.name}, {one.box}});
    return members;
}

static double gapOf(const QVector<QRectF>& ones, const QVector<QRectF>& others)
{
    double least = farAway;
    for (const QRectF& one : ones)
        for (const QRectF& other : others)
            least = std::min(least, gapBetween(one, other));
    return least;
}

QVector<QRectF> Arrangement::placesOf(const QStringList& things) const
{
    QVector<QRectF> places;
    for (const Text& one : m_texts)
        if (things.contains(one.words))
            places.append(one.box);
    for (const Object& one : m_objects)
        if (things.contains(one.name))
            places.append(one.box);
    return places;
}

// Above, below or beside the middle of one, or one above the other, such as a heading and its list.
static bool isInLineWith(const QVector<QRectF>& things, const QRectF& words)
{
    constexpr double half = 0.5, indent = 36; // points, with the marks of a list
    const QRectF all = unitedRect(things);
    const auto isWithin = [](const QRectF& one, const QRectF& other) {
        return other.left() - indent < one.left() && one.right() < other.right();
    };
    return isWithin(words, all) || isWithin(all, words) ||
           std::ranges::any_of(things, [way = words.center()](const QRectF& one) {
               return std::abs(way.x() - one.center().x()) < half / 2 * one.width() ||
                      std::abs(way.y() - one.center().y()) < half / 2 * one.height();
           });
}

// With others that begin on the same line from above, of which one at least reaches as near to it.
bool Arrangement::isInColumnBeside(const QRectF& object, const QRectF& words, double reach) const
{
    constexpr double hair = 2;
    return areSideBySide(words, object) && std::ranges::any_of(m_texts, [&](const Text& one) {
               return std::abs(one.box.left() - words.left()) < hair && gapBetween(one.box, object) < reach;
           });
}

// A text that clearly belonged to one thing, such as a remark below a box of a drawing, is about as near as it was, or
// in line with it and still close.
bool Arrangement::keepsCompany(const Arrangement& former) const
{
    constexpr double clearly = 2, nearly = 1.5;
    constexpr double little = 6; // points
    const double close = 0.06 * m_page.height();
    const std::vector<Member> members = former.members();
    return std::ranges::none_of(members, [&](const Member& one) {
        const QVector<QRectF> places = one.shape > 0 && members.size() > 2 ? placesOf(one.things) : QVector<QRectF>();
        if (places.isEmpty())
            return false;
        const Member* nearest = nullptr;
        double least = farAway, next = farAway;
        for (const Member& other : members) {
            const double gap = &other == &one ? farAway : gapOf(one.boxes, other.boxes);
            if (gap < least)
                nearest = &other;
            next = std::min(next, std::max(gap, least));
            least = std::min(least, gap);
        }
        if (least > close || next < clearly * std::max(least, little))
            return false;
        const QVector<QRectF> there = placesOf(nearest->things);
        const double now = gapOf(places, there);
        const QRectF words = unitedRect(places);
        return now < farAway && now > little + nearly * least && (now > close + least || !isInLineWith(there, words)) &&
               (nearest->shape > 0 || !isInColumnBeside(unitedRect(there), words, close + least));
    });
}

// Where several pictures stand beside a text, none of its lines gets from one to another, such as a name from its
// photo.
bool Arrangement::keepsLinesAtPictures(const Arrangement& former) const
{
    const auto pictureBeside = [](const Arrangement& page, const QRectF& words) {
        QStringList names;
        for (const Object& one : page.m_objects)
            if (one.rows == 0 && areSideBySide(words, one.box) && one.box.top() < words.center().y() &&
                words.center().y() < one.box.bottom())
                names.append(one.name);
        return names.size() == 1 ? names.first() : QString();
    };
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Text* now = findOnly(one.words, former);
        const QString picture = now ? pictureBeside(former, one.box) : QString();
        const QString there = picture.isEmpty() ? QString() : pictureBeside(*this, now->box);
        return !there.isEmpty() && there != picture;
    });
}

// Thanks, or a name below a letter, don't get above it.
bool Arrangement::keepsLastWords(const Arrangement& former) const
{
    const std::vector<Member> members = former.members();
    const auto isLast = [&](const Member& one) {
        return one.shape > 0 && std::ranges::all_of(members, [&](const Member& other) {
                   return &other == &one || unitedRect(other.boxes).bottom() <= one.boxes.first().top();
               });
    };
    const auto last = std::ranges::find_if(members, isLast);
    const QRectF words = last == members.end() ? QRectF() : unitedRect(placesOf(last->things));
    return words.isEmpty() || std::ranges::none_of(members, [&](const Member& other) {
               return other.shape > 0 && &other != &*last &&
                      unitedRect(placesOf(other.things)).center().y() > words.bottom();
           });
}

// Lines that an empty one parts from the next are still nearer to each other than to those.
bool Arrangement::keepsGroups(const Arrangement& former) const
{
    struct Gaps {
        double widest = -1;
        double narrowest = farAway; // of the parted ones
    };
    QHash<int, Gaps> gaps; // by text
    for (int i = 1; i < former.m_texts.size(); ++i) {
        const Text &above = former.m_texts[i - 1], &below = former.m_texts[i];
        const Text *first = findOnly(above.words, former), *second = findOnly(below.words, former);
        if (above.shape != below.shape || !first || !second)
            continue;
        const double gap = gapBetween(first->box, second->box);
        Gaps& own = gaps[below.shape];
        if (below.isParted)
            own.narrowest = std::min(own.narrowest, gap);
        else
            own.widest = std::max(own.widest, gap);
    }
    return std::ranges::all_of(gaps, [](const Gaps& own) { return own.widest < own.narrowest; });
}
