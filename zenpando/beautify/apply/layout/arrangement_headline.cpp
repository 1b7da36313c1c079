// What a headline loses that breaks, leaves its text or what underlined it, or has something pressed against it.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/geometry.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// A numbered mark on its line is a part of it.
double Arrangement::airAtHeadline(const QString& words) const
{
    const Text* head = find(words);
    if (!head)
        return m_page.height();
    QHash<int, QRectF> parts = {{head->shape, head->box}};
    for (const Text& one : m_texts)
        if (const QRectF frame = one.isBoxed ? m_frames.value(one.shape) : QRectF();
            !parts.contains(one.shape) && !m_cards.contains(frame) && frame.top() < head->box.center().y() &&
            head->box.center().y() < frame.bottom())
            parts.insert(one.shape, frame);
    double air = m_page.height();
    for (const QRectF& part : parts) {
        for (const Text& one : m_texts)
            if (!parts.contains(one.shape))
                air = std::min(air, gapBetween(part, one.box));
        for (const Object& one : m_objects)
            air = std::min(air, gapBetween(part, one.box));
    }
    return air / std::max(1.0, head->letters);
}

// What starts below it, nearest first, with its card.
std::vector<Arrangement::Below> Arrangement::thingsBelow(const Text& head) const
{
    std::vector<Below> things;
    for (const Member& one : membersBeside(head.shape)) {
        const QRectF box = unitedRect(one.boxes);
        if (box.top() < head.box.center().y())
            continue;
        double top = box.top();
        for (const QRectF& card : m_cards)
            if (card.contains(box.center()) && card.top() > head.box.center().y())
                top = std::min(top, card.top());
        things.push_back({one.things.first(), std::max(0.0, top - head.box.bottom()) / head.letters,
                          box.left() < head.box.right() && head.box.left() < box.right()});
    }
    std::ranges::sort(things, {}, &Below::air);
    return things;
}

// What stood right below it is far down in its column, or has left it with nothing else there.
bool Arrangement::leavesHeadline(const Arrangement& former, const Text& head, const Text& now) const
{
    constexpr double muchMore = 1.6, letter = 1;
    const std::vector<Below> before = former.thingsBelow(head), things = thingsBelow(now);
    const auto first = std::ranges::find_if(before, &Below::isInColumn);
    if (first == before.end() || things.empty())
        return false;
    const bool stays =
        std::ranges::any_of(things, [&](const Below& one) { return one.isInColumn && one.thing == first->thing; });
    const double air = (stays ? *std::ranges::find_if(things, &Below::isInColumn) : things.front()).air;
    return air > first->air + letter && air > muchMore * first->air;
}

bool Arrangement::isUnderlined(const Text& head) const
{
    return std::ranges::any_of(m_rules, [&](const QRectF& rule) {
        return rule.left() < head.box.center().x() && head.box.center().x() < rule.right() &&
               rule.top() > head.box.center().y() && rule.top() < head.box.bottom() + head.letters;
    });
}

// Which the page has for it: there it leads the texts below, however far they are.
bool Arrangement::isOnBand(const Text& head) const
{
    const std::vector<Below> things = m_objects.isEmpty() ? thingsBelow(head) : std::vector<Below>();
    const double end = things.empty() ? 0 : head.box.bottom() + things.front().air * head.letters;
    return std::ranges::any_of(m_edges, [&](double edge) { return head.box.center().y() < edge && edge < end; });
}

// One that stood whole doesn't break but for much larger letters, one that stood free has nothing pressed against it,
// and one that stood close to its text isn't left alone. Beside that, or where all is said in one size, there may be
// more lines.
bool Arrangement::keepsHeadline(const Arrangement& former) const
{
    constexpr double muchLarger = 1.3;
    constexpr double little = 0.3, much = 2.5, clearlyLess = 0.6; // in its letters, and of the former air
    const auto head = std::ranges::max_element(former.m_texts, {}, &Text::letters);
    const Text* now = head == former.m_texts.end() ? nullptr : find(head->words);
    if (!now)
        return true;
    const double air = airAtHeadline(head->words), formerAir = former.airAtHeadline(head->words);
    const bool leads = std::ranges::all_of(
        former.m_texts, [&](const Text& one) { return one.shape == head->shape || one.letters < head->letters; });
    const auto isOther = [&](const Text& one) { return one.shape != now->shape; };
    const bool standsBeside =
        std::ranges::any_of(m_texts, isOther) && std::ranges::all_of(m_texts, [&](const Text& one) {
            return !isOther(one) || areSideBySide(one.box, now->box) || one.box.left() > now->box.right();
        });
    const bool mayBreak = !leads || standsBeside || now->letters > muchLarger * head->letters;
    const bool isWhole = now->lines <= head->lines || (!now->endsShort && mayBreak);
    const bool isFree = air > little || air > clearlyLess * formerAir;
    const bool isLeft =
        (air > much && formerAir < little) || (leads && leavesHeadline(former, *head, *now) && !isOnBand(*now));
    return isWhole && isFree && !isLeft && (isUnderlined(*now) || !former.isUnderlined(*head));
}
