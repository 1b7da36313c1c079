// What a slide loses whose things come to the edge of the page or leave it, change their places for nothing, or get to
// others than its words say.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <QRegularExpression>

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

// Such as "Top left: …" below some photos, but not "the right time" or a heading "Links".
bool namesPlace(const QString& words)
{
    static const QRegularExpression place("\\b(top|upper|bottom|lower|far)[ -](left|right|middle|cent(er|re))\\b|"
                                          "\\b(on|at|to) the (left|right)( (side|is|are)\\b|(?! *\\w))|"
                                          "\\b(left|right|links|above|below|middle|cent(er|re)|top|bottom)\\s*[:)]|"
                                          "\\b(?<!nach )(?<!von )(rechts|oben|unten)\\b|" // else that is a way
                                          "\\b(gauche|droite|izquierda|derecha|sinistra|destra|esquerda|direita)\\b|"
                                          "\\b(слева|справа)\\b|[左右上下][图圖]|[左右][侧側边邊]|[左右](から|の)",
                                          QRegularExpression::UseUnicodePropertiesOption |
                                              QRegularExpression::CaseInsensitiveOption);
    return words.contains(place);
}

bool formBlock(const QVector<QRectF>& pictures)
{
    constexpr double filled = 0.9; // of the area around them
    constexpr double touch = 2;    // points
    double sum = 0;
    for (int i = 0; i < pictures.size(); ++i) {
        sum += pictures[i].width() * pictures[i].height();
        for (int k = 0; k < i; ++k)
            if (const QRectF shared = pictures[i] & pictures[k]; std::min(shared.width(), shared.height()) > touch)
                return false;
    }
    const QRectF all = unitedRect(pictures);
    return sum > filled * all.width() * all.height();
}

QVector<QRectF> panelsAmong(const std::vector<QRectF>& art, const QSizeF& size, const SlideGrounds& page)
{
    constexpr double smallest = 0.15, widest = 0.97; // of the page's sides
    QVector<QRectF> panels;
    for (const QRectF& one : art)
        if (one.width() > smallest * size.width() && one.width() < widest * size.width() &&
            one.height() > smallest * size.height() && isSeenOn(page, one))
            panels.append(one);
    return panels;
}

QVector<double> edgesAcross(const std::vector<QRectF>& art, const QSizeF& size, const SlideGrounds& page)
{
    constexpr double acrossPage = 0.97, beside = 5; // of its width; points
    constexpr int steps = 8, clearly = 12;          // of 255
    const auto colorsAt = [&](double height) {
        QPolygonF points;
        for (int step = 1; step < steps; ++step)
            points << QPointF(size.width() * step / steps, height);
        return page.colorsAt(points);
    };
    QVector<double> edges;
    for (const QRectF& one : art)
        for (const double edge : {one.top(), one.bottom()})
            if (one.width() > acrossPage * size.width() && edge > beside && edge < size.height() - beside &&
                std::ranges::equal(colorsAt(edge - beside), colorsAt(edge + beside),
                                   [](QRgb above, QRgb below) { return differenceBetween(above, below) > clearly; }))
                edges.append(edge);
    return edges;
}

// A picture in a window that the design has for it bursts out of it when it grows.
int Arrangement::thingsOnPanelEdges() const
{
    constexpr double least = 0.03;
    int crossed = 0;
    for (const QRectF& panel : m_panels)
        crossed += int(std::ranges::count_if(m_boxes, [&](const QRectF& box) {
            const QRectF shared = panel & box;
            const double share = shared.width() * shared.height() / std::max(1.0, box.width() * box.height());
            return least < share && share < 1 - least;
        }));
    return crossed;
}

// To each other, and to the middle of the page.
bool Arrangement::keepsNamedPlaces(const Arrangement& former) const
{
    constexpr double clearly = 0.05;
    if (!former.m_namesPlaces)
        return true;
    QVector<QPointF> now = {QRectF({}, m_page).center()}, then = now;
    QVector<Object> left = m_objects; // several may have one name
    for (const Object& one : former.m_objects)
        if (const auto found = std::ranges::find(left, one.name, &Object::name); found != left.end()) {
            now.append(found->box.center());
            then.append(one.box.center());
            left.erase(found);
        }
    const auto isTurned = [&](double one, double other, double size) {
        return std::min(one, other) < -clearly * size && std::max(one, other) > clearly * size;
    };
    for (int i = 0; i < now.size(); ++i)
        for (int k = 0; k < i; ++k) {
            const QPointF way = now[i] - now[k], formerWay = then[i] - then[k];
            if (isTurned(way.x(), formerWay.x(), m_page.width()) || isTurned(way.y(), formerWay.y(), m_page.height()))
                return false;
        }
    return true;
}

// Steps in arrows and warnings in triangles are still in some, and what an arrow among the words shows stands on that
// side of them.
bool Arrangement::keepsPointing(const Arrangement& former) const
{
    if (!std::ranges::includes(m_signs, former.m_signs))
        return false;
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Text* now = one.isPointing ? find(one.words) : nullptr;
        return now && std::ranges::any_of(former.m_objects, [&](const Object& object) {
                   const auto there = std::ranges::find(m_objects, object.name, &Object::name);
                   return areSideBySide(one.box, object.box) && there != m_objects.end() &&
                          (!areSideBySide(now->box, there->box) ||
                           (one.box.left() < object.box.left()) != (now->box.left() < there->box.left()));
               });
    });
}

// Photos that reach to the edge of the page look torn off with a gap there.
bool Arrangement::keepsEdges(const Arrangement& former) const
{
    constexpr double atEdge = 3;
    const auto edgesOf = [&](const QRectF& box) {
        return (box.left() < atEdge) + (box.top() < atEdge) + (box.right() > m_page.width() - atEdge) +
               (box.bottom() > m_page.height() - atEdge);
    };
    const auto edges = [&](const Arrangement& one) {
        return std::accumulate(one.m_objects.begin(), one.m_objects.end(), 0,
                               [&](int sum, const Object& object) { return sum + edgesOf(object.box); });
    };
    return edges(*this) >= edges(former);
}

// Words come no nearer to the sides of the page than anything did that kept off them.
bool Arrangement::keepsMargins(const Arrangement& former) const
{
    constexpr double narrow = 0.025, hair = 2, atEdge = 3;
    const auto marginOf = [&](const QRectF& box) { return std::min(box.left(), m_page.width() - box.right()); };
    double least = narrow * m_page.width();
    for (const Text& one : former.m_texts)
        least = std::min(least, marginOf(one.box) - hair);
    for (const Object& one : former.m_objects)
        if (const double margin = marginOf(one.box); margin > atEdge)
            least = std::min(least, margin - hair);
    return std::ranges::all_of(m_texts, [&](const Text& one) { return marginOf(one.box) > least; });
}

// Such as two photos of which one stood below the other, and that are beside each other now.
bool Arrangement::mixesThings(const Arrangement& former) const
{
    constexpr double touch = 4; // points
    const std::vector<Member> members = former.members();
    const auto placeOf = [&](const Member& one) { // none for what is there several times
        const QVector<QRectF> places = placesOf(one.things);
        return places.size() == one.boxes.size() && former.placesOf(one.things).size() == places.size()
                   ? unitedRect(places)
                   : QRectF();
    };
    return std::ranges::any_of(members, [&](const Member& one) {
        const QRectF above = placeOf(one);
        const double end = unitedRect(one.boxes).bottom();
        return !above.isNull() && std::ranges::any_of(members, [&](const Member& other) {
            const QRectF below = end < unitedRect(other.boxes).top() + touch ? placeOf(other) : QRectF();
            return !below.isNull() && above.center().y() > below.top();
        });
    });
}

// Photos that stood anyhow, or on each other, form one block now. For that they may get somewhat smaller.
bool Arrangement::gathersPictures(const Arrangement& former) const
{
    constexpr double hair = 4; // points
    const QRectF first = former.m_objects.isEmpty() ? QRectF() : former.m_objects.first().box;
    const auto isBelowFirst = [&](const Object& one) {
        return std::abs(one.box.left() - first.left()) < hair && std::abs(one.box.right() - first.right()) < hair;
    };
    const auto isBesideFirst = [&](const Object& one) {
        return std::abs(one.box.top() - first.top()) < hair && std::abs(one.box.bottom() - first.bottom()) < hair;
    };
    if (std::ranges::all_of(former.m_objects, isBelowFirst) || std::ranges::all_of(former.m_objects, isBesideFirst))
        return false;
    const auto standInBlock = [](const Arrangement& one) {
        QVector<QRectF> pictures;
        for (const Object& object : one.m_objects)
            pictures.append(object.box);
        return std::ranges::all_of(one.m_objects, [](const Object& object) { return object.rows == 0; }) &&
               formBlock(pictures);
    };
    return m_objects.size() > 1 && m_objects.size() == former.m_objects.size() && standInBlock(*this) &&
           !standInBlock(former);
}

// Two of which one stood below the other are still in one column, or side by side.
bool Arrangement::keepsPicturesInLine(const Arrangement& former) const
{
    const auto areInColumn = [](const QRectF& one, const QRectF& other) {
        return one.left() < other.right() && other.left() < one.right();
    };
    if (former.m_objects.size() != 2 || m_objects.size() != 2 ||
        !areInColumn(former.m_objects[0].box, former.m_objects[1].box))
        return true;
    const QRectF one = m_objects[0].box, other = m_objects[1].box;
    return areInColumn(one, other) || areSideBySide(one, other);
}

int Arrangement::lineCount() const
{
    return std::accumulate(m_texts.begin(), m_texts.end(), 0,
                           [](int sum, const Text& text) { return sum + text.lines; });
}
