/*
 * Tells whether a master and its layouts still have the shape positions of a known blank template.
 * The template's number selects a fixed table of places, and the shapes of each page are read into
 * the same form, rounded to whole points, and compared one by one in order. One moved, added,
 * removed or reordered shape is enough for a no. The separate test by number alone looks at no
 * shapes.
 */
#include "zenpando/document/slides/blank_templates.h"

#include "zenpando/document/base/tag_keys.h"

#include "host/document/design.h"
#include "host/document/shape.h"

#include <QStringList>

#include <algorithm>
#include <cmath>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Whole points. Heights don't count.
struct Place {
    int left;
    int top;
    int width;

    // Comparing two pages rests on this: vectors are equal only with the same number of places in
    // the same order.
    bool operator==(const Place&) const = default;
};
using Page = std::vector<Place>;
using Pages = std::vector<Page>; // the master, then its layouts

// Twelve pages, so this fits a master with 11 layouts. The table is built on the first call and
// lives until the program ends, which keeps the returned pointer valid.
const Pages* wideTemplate()
{
    static const Pages pages{
        {{48, 48, 864}, {48, 117, 864}, {48, 497, 213}, {324, 497, 312}, {699, 497, 213}},
        {{94, 72, 772}, {94, 280, 772}, {48, 497, 213}, {324, 497, 312}, {699, 497, 213}},
        {{48, 48, 864}, {48, 117, 864}, {48, 497, 213}, {324, 497, 312}, {699, 497, 213}},
        {{157, 303, 612}, {157, 363, 612}, {48, 497, 213}, {324, 497, 312}, {699, 497, 213}},
        {{48, 48, 864}, {48, 118, 408}, {505, 118, 408}, {48, 497, 213}, {324, 497, 312}, {699, 497, 213}},
        {{48, 48, 864},
         {48, 113, 421},
         {48, 146, 421},
         {491, 112, 421},
         {491, 146, 421},
         {48, 497, 213},
         {324, 497, 312},
         {699, 497, 213}},
        {{48, 48, 864}, {48, 497, 213}, {324, 497, 312}, {699, 497, 213}},
        {{48, 497, 213}, {324, 497, 312}, {699, 497, 213}},
        {{48, 122, 412}, {500, 122, 412}, {48, 497, 213}, {324, 497, 312}, {699, 497, 213}, {48, 48, 864}},
        {{806, 72, 82}, {72, 72, 722}, {48, 497, 213}, {324, 497, 312}, {699, 497, 213}},
        {{48, 497, 213}, {324, 497, 312}, {699, 497, 213}, {48, 61, 864}},
        {{48, 497, 213}, {324, 497, 312}, {699, 497, 213}, {94, 196, 772}, {94, 280, 772}},
    };
    return &pages;
}

// Eleven pages, so 10 layouts are expected. A place of width 0, as on the ninth page, still stands
// for a shape and has to be matched.
const Pages* olderTemplate()
{
    static const Pages pages{
        {{66, 29, 828}, {66, 144, 828}, {66, 501, 216}, {318, 501, 324}, {678, 501, 216}},
        {{120, 104, 720}, {120, 284, 720}, {66, 501, 216}, {318, 501, 324}, {678, 501, 216}},
        {{51, 20, 828}, {51, 144, 828}, {66, 501, 216}, {318, 501, 324}, {678, 501, 216}},
        {{66, 295, 577}, {66, 363, 577}, {66, 501, 216}, {318, 501, 324}, {678, 501, 216}},
        {{51, 20, 828}, {51, 144, 408}, {471, 144, 408}, {66, 501, 216}, {318, 501, 324}, {678, 501, 216}},
        {{66, 29, 828},
         {66, 137, 406},
         {66, 206, 406},
         {486, 137, 408},
         {486, 206, 408},
         {66, 501, 216},
         {318, 501, 324},
         {678, 501, 216}},
        {{66, 218, 828}, {66, 501, 216}, {318, 501, 324}, {678, 501, 216}},
        {{66, 501, 216}, {318, 501, 324}, {678, 501, 216}},
        {{51, 10, 328}, {408, 60, 458}, {51, 162, 328}, {66, 501, 216}, {318, 501, 324}, {678, 501, 216}, {59, 34, 0}},
        {{774, 29, 120}, {66, 29, 699}, {66, 501, 216}, {318, 501, 324}, {678, 501, 216}},
        {{66, 501, 216}, {318, 501, 324}, {678, 501, 216}, {66, 43, 828}},
    };
    return &pages;
}

const Pages* originalPages(int templateIndex)
{
    switch (templateIndex) {
    case 20205081:
    case 20205175:
    case 20205176:
        return wideTemplate();
    case 20187308:
        return olderTemplate();
    // 20184553 passes isBlankTemplate but has no table here, so isOrgBlankTemplate answers no for
    // it, as for unknown numbers.
    default:
        return nullptr;
    }
}

int wholePoints(float points)
{
    // Halves go up, below zero too: 47.5 becomes 48 and -2.5 becomes -2, where std::round would
    // give -3. The tables hold whole numbers, so small fractions in a shape's position don't count
    // as a change.
    return int(std::floor(points + 0.5F));
}

Page placesOn(SlideBase& page)
{
    Page places;
    for (const Shape* shape : page.shapes().range())
        places.push_back({wholePoints(shape->left()), wholePoints(shape->top()), wholePoints(shape->width())});
    return places;
}

} // namespace

bool isBlankTemplate(const QString& templateIndex)
{
    static const QStringList all{QStringLiteral("20187308"), QStringLiteral("20184553"), QStringLiteral("20205081"),
                                 QStringLiteral("20205175"), QStringLiteral("20205176")};
    return all.contains(templateIndex);
}

bool isOrgBlankTemplate(_Master& master, int templateIndex)
{
    const Pages* original = originalPages(templateIndex);
    // The count has to be checked first: std::equal below gets no end for the table and would read
    // past it if there were more layouts than pages.
    if (!original || master.layoutCount() != int(original->size()) - 1)
        return false;
    Page places = placesOn(master);
    // The marker isn't in the tables, so its place is taken out before comparing. Its z-order
    // position serves as the index, which needs placesOn to list the shapes in z-order, counted
    // from 0. With the marker at 2 of 6 shapes, the places at 3 to 5 move down by one and line up
    // with the table's five.
    if (const Shape* marker = master.shapes().item(TagKey::templateMarker))
        places.erase(places.begin() + marker->zOrderPosition());
    const std::vector<CustomLayout*>& layouts = master.layouts();
    // The master is compared first, so the layouts' shapes are read only if it matches, and
    // reading stops at the first layout that differs. Layouts are matched by position: the same
    // ones in another order fail.
    return places == original->front() &&
           std::equal(layouts.begin(), layouts.end(), original->begin() + 1,
                      [](CustomLayout* layout, const Page& page) { return placesOn(*layout) == page; });
}

} // namespace BEAUTIFYDOCUMENT
