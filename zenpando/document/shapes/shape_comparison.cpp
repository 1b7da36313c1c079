/*
 * Compares shapes and whole pages at three levels. shapesEquivalent asks whether two shapes look
 * about alike, drawingShapesEqual whether they are the same in place, text and properties, and
 * contentTreesEqual whether two pages have equal backgrounds and equal shapes in the same order.
 * drawingShapesEqual first tries SameWords, which compares the XML of both; its yes is final, its
 * no leads on to the slower comparison of properties.
 */
#include "zenpando/document/shapes/shape_comparison.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/shapepropertyset.h"
#include "host/package/package.h"
#include "host/text/textbody.h"

#include <QLineF>

#include <algorithm>
#include <cstring>
#include <string_view>
#include <tuple>

using drawing::AbstractShape;
using drawing::Fill;
using drawing::Outline;

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Two shapes that are no groups match, a group and a single shape don't. Both counts are needed:
// three single members and a pair beside one member have 3 leaves each, but 3 and 2 children.
bool haveSameStructure(AbstractShape& a, AbstractShape& b)
{
    const drawing::GroupShape* first = a.asGroup();
    const drawing::GroupShape* second = b.asGroup();
    if (!first || !second)
        return first == second;
    return first->childCount() == second->childCount() && first->leafCount() == second->leafCount();
}

drawing::PictureAtomPtr pictureOf(const AbstractShape& shape)
{
    // Pictures that have just a vector image are known by the atom of that.
    const drawing::PictureAtomPtr atom = shape.picture().blip().blipAtom();
    return atom ? atom : shape.svg().getSvgBilpAtom();
}

// Pictures with the same data share it.
bool picturesEqual(const AbstractShape& a, const AbstractShape& b)
{
    if (!a.isPicture() && !b.isPicture())
        return true;
    // A picture without any atom equals none, as nothing tells what it shows.
    return a.isPicture() && b.isPicture() && pictureOf(a) && pictureOf(a) == pictureOf(b);
}

bool fillsEqual(const Fill& a, const Fill& b)
{
    // A mixed fill has no one value to compare, so it equals nothing, not even another mixed one.
    return a.kind() != drawing::FillType::Mixed && a.isEqual(b);
}

// What a line leaves open looks like the default.
bool outlinesEqual(const Outline& a, const Outline& b)
{
    const auto seen = [](const Outline& line) {
        return std::make_tuple(line.fill(), line.dashType(), line.customDash(), line.joinType(), line.miterLimit(),
                               line.width(), line.endingCap(), line.compoundLine(), line.alignment());
    };
    return seen(a) == seen(b) && a.head() == b.head() && a.tail() == b.tail();
}

// Marks of proofing and bookmarks are no formats.
constexpr std::array runFormats = {
    text::RunBold,          text::RunItalic,        text::RunUnderline,   text::RunStrike,        text::RunLanguage,
    text::RunSize,          text::RunSpacing,       text::RunKerning,     text::RunClickLink,     text::RunLatinFace,
    text::RunEastAsianFace, text::RunBaseline,      text::RunComplexFace, text::RunSymbolFace,    text::RunHighlight,
    text::RunUnderlineLine, text::RunUnderlineFill, text::RunCapitals,    text::RunUprightDigits, text::RunHoverLink,
    text::RunEqualHeight,   text::RunEffects,       text::RunFill,        text::RunOutline};
// These and the run formats decide alone: a difference in any other property doesn't make texts
// differ.
constexpr std::array paragraphFormats = {text::LineSpacing,
                                         text::SpaceBefore,
                                         text::SpaceAfter,
                                         text::LeftIndent,
                                         text::ParagraphAlignment,
                                         text::FirstLineIndent,
                                         text::RightIndent,
                                         text::DefaultTab,
                                         text::TextDistance,
                                         text::BulletCharacterProperty,
                                         text::BulletFont,
                                         text::BulletSize,
                                         text::BulletNumberingStyle,
                                         text::BulletColor,
                                         text::BulletListIndex,
                                         text::BulletKindProperty,
                                         text::BulletColorFollows,
                                         text::BulletSizeFollows,
                                         text::BulletFontFollows,
                                         text::OutlineLevel,
                                         text::BulletStartNumber,
                                         text::RightToLeft,
                                         text::LineBreakRules,
                                         text::BulletListLevel,
                                         text::Tabs,
                                         text::BulletPicture};

// A property that both lack is equal, one that a single side has is not, even where its value
// would be the default.
template<class Ids>
bool formatsEqual(const text::PropertySet& a, const text::PropertySet& b, const Ids& ids)
{
    return std::all_of(ids.begin(), ids.end(), [&](quint32 id) {
        const text::PropertyValue* first = a.find(id);
        const text::PropertyValue* second = b.find(id);
        return first && second ? *first == *second : first == second;
    });
}

bool textsEqual(const text::TextBody* a, const text::TextBody* b)
{
    if (!a || !b)
        return a == b;
    // Bodies without words are equal whatever their formats.
    if (!a->hasText() || !b->hasText())
        return a->hasText() == b->hasText();
    // Comes first as it is cheap, and the loops below rely on it: they use the counts and starts
    // of a to read b.
    if (a->text() != b->text() || a->runCount() != b->runCount())
        return false;
    // Runs must also be split at the same places. Where one side has two runs with equal formats
    // in place of one, the texts count as different.
    for (int run = 0; run < a->runCount(); ++run)
        if (a->run(run).start != b->run(run).start ||
            !formatsEqual(a->runProperties(a->run(run).start), b->runProperties(b->run(run).start), runFormats))
            return false;
    for (int paragraph = 0; paragraph < a->paragraphCount(); ++paragraph) {
        const int start = a->paragraph(paragraph).start;
        if (!formatsEqual(a->paragraphProperties(start), b->paragraphProperties(start), paragraphFormats))
            return false;
    }
    return true;
}

// Equal elements in equal surroundings need no closer look. Reading all that two shapes are takes far longer.
class SameWords
{
public:
    SameWords(const SlideBase& a, const SlideBase& b)
        : m_a(a)
        , m_b(b)
    {
    }

    // What a shape leaves out of its XML it takes from elsewhere: from layout or master, from a
    // group around it or from the colours of its page. So the same XML means the same look only
    // when both pages have one parent, neither shape is in a group and neither page has colours of
    // its own. Pages without a parent don't qualify.
    static bool haveSameSurroundings(const AbstractShape& a, const AbstractShape& b)
    {
        const SlideBase& first = a.api().page();
        const SlideBase& second = b.api().page();
        const auto hasOwnColors = [](const SlideBase& page) {
            return page.hasOwnColorMapping() || page.hasOwnColorScheme();
        };
        return !a.parentGroup() && !b.parentGroup() && first.parentPage() &&
               first.parentPage() == second.parentPage() && !hasOwnColors(first) && !hasOwnColors(second);
    }

    // False also where the same words can mean something else on another slide.
    bool areIn(pugi::xml_node a, pugi::xml_node b) const
    {
        // A field, such as a slide number, can show something else on each slide, so one field
        // anywhere below ends the shortcut.
        if (std::strcmp(a.name(), b.name()) != 0 || std::strcmp(a.value(), b.value()) != 0 || isNamed(a, "a:fld") ||
            !areInAttributes(a, b))
            return false;
        // In this element the id, the name and the extension list belong to the one shape and are
        // passed over.
        const bool isIdentity = isNamed(a, "p:cNvPr");
        pugi::xml_node first = counted(a.first_child(), isIdentity);
        pugi::xml_node second = counted(b.first_child(), isIdentity);
        // Walks both lists of children in step. When a pair differs, both nodes are still set, so
        // the return below gives false, just as when one list is longer.
        while (first && second && areIn(first, second)) {
            first = counted(first.next_sibling(), isIdentity);
            second = counted(second.next_sibling(), isIdentity);
        }
        return !first && !second;
    }

private:
    static bool isNamed(pugi::xml_node node, const char* name) { return std::strcmp(node.name(), name) == 0; }

    // Tags don't count, and neither does what else tells one shape from another.
    static pugi::xml_node counted(pugi::xml_node node, bool isInIdentity)
    {
        // Ends at the last sibling, too, as the name of a null node is empty.
        while (isNamed(node, "p:custDataLst") || (isInIdentity && isNamed(node, "a:extLst")))
            node = node.next_sibling();
        return node;
    }

    bool areInAttributes(pugi::xml_node a, pugi::xml_node b) const
    {
        const bool isIdentity = isNamed(a, "p:cNvPr");
        pugi::xml_attribute first = a.first_attribute();
        pugi::xml_attribute second = b.first_attribute();
        // Attributes must come in the same order. Another order gives false, which costs no more
        // than the slower comparison.
        for (; first && second; first = first.next_attribute(), second = second.next_attribute()) {
            const std::string_view name = first.name();
            if (name != second.name())
                return false;
            // A shape with id 4 and its copy with id 7 still match.
            if (isIdentity && (name == "id" || name == "name"))
                continue;
            // Relationship ids hold within one part: rId2 on one slide can lead to the same
            // picture as rId5 on another, and rId2 on both to different ones. So the targets are
            // compared, not the ids.
            const bool isLink = name.substr(0, 2) == "r:";
            if (isLink ? !leadToOnePart(first.value(), second.value())
                       : std::strcmp(first.value(), second.value()) != 0)
                return false;
        }
        return !first && !second;
    }

    bool leadToOnePart(const char* first, const char* second) const
    {
        const package::Part* target = m_a.part()->target(QString::fromUtf8(first));
        // Without a target nothing shows that both lead to the same thing, so the answer is false.
        return target && target == m_b.part()->target(QString::fromUtf8(second));
    }

    const SlideBase& m_a;
    const SlideBase& m_b;
};

bool hasCommentsOrEffects(SlideBase& page)
{
    // Layouts and masters are searched for animations that target a shape, straight in their XML.
    if (page.kind() != PageKind::Slide)
        return page.part()->root().child("p:timing").select_node(".//p:spTgt");
    auto& slide = static_cast<_Slide&>(page);
    return slide.commentCount() > 0 || slide.timeline().mainSequenceCount() > 0 ||
           slide.timeline().interactiveSequenceCount() > 0;
}

bool groundsEqual(SlideBase& a, SlideBase& b)
{
    // Both take the ground of the same parent, so there is nothing to compare.
    if (a.parentPage() && a.parentPage() == b.parentPage() && a.followMasterBackground() && b.followMasterBackground())
        return true;
    return singleShapeRangesEqual(a.background(), b.background());
}

} // namespace

// Words are not compared, and places and sizes may differ a little. Free shapes match nothing, and
// the type must be the same before any format is looked at.
bool shapesEquivalent(AbstractShape* a, AbstractShape* b)
{
    return a && b && !a->isFree() && !b->isFree() && a->api().type() == b->api().type() && haveSameStructure(*a, *b) &&
           shapeRectsMatch(*a, *b, true) && picturesEqual(*a, *b) && fillsEqual(a->fill(), b->fill()) &&
           outlinesEqual(a->outline(), b->outline()) && a->effects() == b->effects();
}

bool drawingShapesEqual(AbstractShape* a, AbstractShape* b)
{
    if (!a || !b || a->isFree() || b->isFree())
        return false;
    // The nodes are read here with both pages at hand, as relationship ids have to be resolved on
    // the page of each.
    if (SameWords::haveSameSurroundings(*a, *b) &&
        SameWords(a->api().page(), b->api().page()).areIn(a->api().node(), b->api().node()))
        return true;
    // Unlike in shapesEquivalent, the frames must agree without tolerance.
    return haveSameStructure(*a, *b) && shapeRectsMatch(*a, *b, false) && textsEqual(a->textBody(), b->textBody()) &&
           a->propertySet() == b->propertySet();
}

bool shapeRectsMatch(const AbstractShape& a, const AbstractShape& b, bool tolerant)
{
    QRectF first = a.frame().anchorRectangle();
    QRectF second = b.frame().anchorRectangle();
    // Rounded to whole units, so tiny differences from calculation don't count.
    if (first.toRect() == second.toRect())
        return true;
    if (!tolerant)
        return false;
    // Without this the area of a line would be 0, and no two lines of different length could pass
    // the test of areas.
    for (QRectF* rectangle : {&first, &second}) { // lines have a side of 0
        rectangle->setWidth(std::max(rectangle->width(), 1.0));
        rectangle->setHeight(std::max(rectangle->height(), 1.0));
    }
    const double distance = QLineF(first.center(), second.center()).length();
    // The centres may lie apart by up to half the longer side of a: 50 for a shape of 100 x 40.
    if (distance > std::max(first.width(), first.height()) / 2)
        return false;
    constexpr double leastShare = 4; // of the whole area to what it differs by
    const double area = first.width() * first.height();
    const double difference = std::abs(area - second.width() * second.height());
    // For an a of 100 x 100, a b of 100 x 120 differs by 2000, and 10000 / 2000 = 5 passes; 100 x
    // 130 gives 3.3 and fails. The lower bound of 1 avoids a division by zero for equal areas.
    return area / std::max(difference, 1.0) >= leastShare;
}

bool singleShapeRangesEqual(const ShapeRange& a, const ShapeRange& b)
{
    // Meant for ranges of one shape at most: two empty ones are equal, while longer ones are
    // refused without a look.
    if (a.count() != b.count() || a.count() > 1)
        return false;
    return a.count() == 0 || a.item(1)->drawing().propertySet() == b.item(1)->drawing().propertySet();
}

bool contentTreesEqual(SlideBase* a, SlideBase* b)
{
    // Two null pointers are equal, as is a page to itself; a single null is not.
    if (!a || !b || a == b)
        return a == b;
    // Pages with comments or effects are never taken as equal to another page, even when both have
    // the same ones, as these are not compared.
    if (hasCommentsOrEffects(*a) || hasCommentsOrEffects(*b) || !groundsEqual(*a, *b))
        return false;
    const ShapeRange first = a->shapes().range();
    const ShapeRange second = b->shapes().range();
    // Order counts, as it decides what covers what. With both ends given, pages with different
    // numbers of shapes are unequal.
    return std::equal(first.begin(), first.end(), second.begin(), second.end(),
                      [](Shape* one, Shape* other) { return drawingShapesEqual(&one->drawing(), &other->drawing()); });
}

} // namespace BEAUTIFYDOCUMENT
