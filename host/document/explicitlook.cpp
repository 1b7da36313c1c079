/*
 * Writes into a shape's own XML what it has so far inherited, so that it keeps its look after it
 * loses a placeholder, a group, a theme or a presentation's text defaults. Each public function
 * deals with one such loss. They build on complete, which fills gaps from a model without touching
 * what is stated, and on TextMove, which states text properties where the old and the new place
 * would give different ones. Edits of the document go through the shape's journal. Where a copy
 * and its source are walked together, shapes are paired by their position in the tree.
 */
#include "host/document/explicitlook.h"

#include "host/document/branches.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/document/table.h"
#include "host/document/tablestyles.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/builtintablestyles.h"
#include "host/drawing/elements.h"
#include "host/drawing/tablestyle.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/text/link_color.h"
#include "host/text/textbody.h"

#include <QUuid>

#include <array>
#include <set>
#include <sstream>
#include <string_view>

namespace explicitlook
{

namespace
{

using package::findAll;
using package::findNamed;
using package::Journal;

// Elements that exclude each other: where one stands, the others mustn't come in from a model.
constexpr std::array<std::string_view, 9> exclusive[] = {
    {"a:noFill", "a:solidFill", "a:gradFill", "a:blipFill", "a:pattFill", "a:grpFill"},
    {"a:effectLst", "a:effectDag"},
    {"a:prstGeom", "a:custGeom"},
    {"a:noAutofit", "a:normAutofit", "a:spAutoFit"},
    {"a:buNone", "a:buAutoNum", "a:buChar", "a:buBlip"},
    {"a:buClrTx", "a:buClr"},
    {"a:buSzTx", "a:buSzPct", "a:buSzPts"},
    {"a:buFontTx", "a:buFont"},
    {"a:prstDash", "a:custDash"},
    {"a:round", "a:bevel", "a:miter"},
};

// Equal names exclude each other as well, which covers elements in no group, such as a:latin. So
// a:noFill excludes a:solidFill, while a:ln and a:solidFill can stand together.
bool excludes(std::string_view a, std::string_view b)
{
    if (a == b)
        return true;
    for (const auto& group : exclusive) {
        const bool hasA = std::find(group.begin(), group.end(), a) != group.end();
        if (hasA && std::find(group.begin(), group.end(), b) != group.end())
            return true;
    }
    return false;
}

// Finds the child that already holds the model's place, which may have another name: for a model
// a:solidFill it may be an a:noFill. Null when the place is free or the parent is null.
pugi::xml_node counterpart(pugi::xml_node parent, pugi::xml_node model)
{
    for (pugi::xml_node child : parent.children())
        if (excludes(child.name(), model.name()))
            return child;
    return {};
}

// Containers whose parts are inherited one by one; all other elements count as a whole.
bool isMadeOfParts(std::string_view name)
{
    // In a:lvl1pPr the first five characters are the prefix, the sixth is the digit and the rest
    // is pPr. The prefix is tested first, so shorter names don't get as far as substr(6).
    return name == "a:ln" || name == "a:defRPr" || (name.substr(0, 5) == "a:lvl" && name.substr(6) == "pPr");
}

void insertInOrder(Journal& journal, pugi::xml_node parent, pugi::xml_node model)
{
    // The empty element only finds the right place among the siblings. The copy is put there and
    // the mark goes away again, so nothing is left of it.
    const pugi::xml_node mark = journal.insertOrdered(parent, model.name());
    journal.insertCopy(parent, model, mark);
    journal.remove(mark);
}

// What the target leaves open is taken from the model.
void complete(Journal& journal, pugi::xml_node target, pugi::xml_node model)
{
    // What stands is kept, so when this is called for several models in turn, the first one that
    // states a property wins: call it with the strongest first. A null model changes nothing.
    for (pugi::xml_attribute attribute : model.attributes())
        if (!target.attribute(attribute.name()))
            journal.setAttribute(target, attribute.name(), attribute.value());
    for (pugi::xml_node child : model.children()) {
        if (child.type() != pugi::node_element || std::string_view(child.name()) == "a:extLst")
            continue;
        const pugi::xml_node own = counterpart(target, child);
        // An own a:ln with w="12700" and a model with w="9525" and a:noFill give a line of 12700
        // with a:noFill. An own a:noFill, however, blocks a model's a:solidFill, since those two
        // exclude each other.
        if (!own)
            insertInOrder(journal, target, child);
        else if (isMadeOfParts(child.name()) && std::string_view(own.name()) == child.name())
            complete(journal, own, child);
    }
}

// Titles take the title style; kinds like the body, and those numbered above Object, take the body
// style; the rest, None among them, take the other style. Null if the page has no master or the
// master lacks the style.
pugi::xml_node masterTextStyle(const SlideBase& page, PlaceholderKind kind)
{
    const _Master* master = page.master();
    const pugi::xml_node styles = master ? master->node().child("p:txStyles") : pugi::xml_node();
    if (placeholder::isTitle(kind))
        return styles.child("p:titleStyle");
    const bool isBody = placeholder::areAlike(kind, PlaceholderKind::Body) || kind > PlaceholderKind::Object;
    return styles.child(isBody ? "p:bodyStyle" : "p:otherStyle");
}

// --- what text inherits ---

constexpr int levelCount = 9;

// Levels count from 0 here and in the lvl attribute, but from 1 in element names: level 0 is
// a:lvl1pPr.
std::string levelName(int level)
{
    return "a:lvl" + std::to_string(level + 1) + "pPr";
}

// How text looks that inherits nothing.
pugi::xml_node neutralLevel()
{
    // Parsed once and then only read. TextMove takes its list of properties from this tree, so a
    // property missing here would not be carried over; whatever a level can say and is to be kept
    // has to be named here.
    static const pugi::xml_document level = [] {
        pugi::xml_document tree;
        tree.load_string(
            R"(<a:lvl1pPr marL="0" marR="0" indent="0" algn="l" defTabSz="914400" rtl="0" hangingPunct="1">)"
            R"(<a:lnSpc><a:spcPct val="100000"/></a:lnSpc><a:spcBef><a:spcPts val="0"/></a:spcBef>)"
            R"(<a:spcAft><a:spcPts val="0"/></a:spcAft><a:buClrTx/><a:buSzTx/><a:buFontTx/><a:buNone/><a:tabLst/>)"
            R"(<a:defRPr sz="1800" b="0" i="0" u="none" strike="noStrike" kern="0" cap="none" spc="0" baseline="0">)"
            R"(<a:ln><a:noFill/></a:ln><a:solidFill><a:schemeClr val="tx1"/></a:solidFill><a:effectLst/>)"
            R"(<a:latin typeface="+mn-lt"/><a:ea typeface="+mn-ea"/><a:cs typeface="+mn-cs"/></a:defRPr></a:lvl1pPr>)");
        return tree;
    }();
    return level.first_child();
}

void appendThemeFaces(pugi::xml_node format, bool isMajor)
{
    const std::string theme = isMajor ? "+mj-" : "+mn-";
    format.append_child("a:latin").append_attribute("typeface") = (theme + "lt").c_str();
    format.append_child("a:ea").append_attribute("typeface") = (theme + "ea").c_str();
    format.append_child("a:cs").append_attribute("typeface") = (theme + "cs").c_str();
}

// What the style of a shape says about its text, in the form of a level.
pugi::xml_document levelOfStyle(pugi::xml_node style)
{
    pugi::xml_document level;
    pugi::xml_node format = level.append_child("a:lvl1pPr").append_child("a:defRPr");
    const pugi::xml_node reference = style.child("a:fontRef");
    // The colour of a font reference becomes an ordinary fill, so that the level can be searched
    // like any list. An idx other than major or minor adds no faces.
    if (const pugi::xml_node color = drawing::Color::elementIn(reference))
        format.append_child("a:solidFill").append_copy(color);
    if (const std::string_view index = reference.attribute("idx").value(); index == "major" || index == "minor")
        appendThemeFaces(format, index == "major");
    return level;
}

// The same for a cell. Only its faces are ever stated: the table's style comes along and goes on giving the rest.
pugi::xml_document levelOfCell(const objtable::CellTextStyle& style)
{
    pugi::xml_document level;
    pugi::xml_node format = level.append_child("a:lvl1pPr").append_child("a:defRPr");
    // The empty attributes and the empty fill are mere stoppers. The same level stands first on
    // both sides of a TextMove, so both lookups end at b="" and agree, and no b is written,
    // however much the lists behind it differ.
    if (style.bold)
        format.append_attribute("b");
    if (style.italic)
        format.append_attribute("i");
    if (style.color)
        format.append_child("a:solidFill");
    if (style.font != drawing::ShapeStyle::FontKind::None)
        appendThemeFaces(format, style.font == drawing::ShapeStyle::FontKind::Major);
    return level;
}

using Sources = std::vector<pugi::xml_node>; // the strongest first

pugi::xml_node textDefaults(const _Presentation& presentation)
{
    return presentation.package().mainPart()->root().child("p:defaultTextStyle");
}

// The presentation's defaults come before the master's other style, because the first list that
// states a property wins.
Sources listsOfPlainText(const SlideBase& page)
{
    return {textDefaults(page.presentation()), masterTextStyle(page, PlaceholderKind::None)};
}

Sources listsOf(const Shape& shape)
{
    // A placeholder that holds graphic data, such as a table, takes its text from the lists for
    // plain text; any other placeholder takes the master's style for its kind.
    if (!shape.isPlaceholder() || shapenode::graphicData(shape.node()))
        return listsOfPlainText(shape.page());
    return {masterTextStyle(shape.page(), PlaceholderKind(shape.placeholderKind()))};
}

bool refersToTheme(pugi::xml_node element)
{
    // Theme faces begin with a plus sign, as in +mn-lt. Without the attribute value() is an empty
    // string, whose first character is the terminating zero, so the test fails as it should.
    const auto refers = [](pugi::xml_node node) {
        return std::string_view(node.name()) == "a:schemeClr" || node.attribute("typeface").value()[0] == '+';
    };
    return refers(element) || element.find_node(refers);
}

// Writes into a text's own list what it would inherit otherwise in its new place.
class TextMove
{
public:
    TextMove(Journal& journal, Sources from, Sources to, bool leavesTheme)
        : m_journal(journal)
        , m_from(std::move(from))
        , m_to(std::move(to))
        , m_leavesTheme(leavesTheme)
    {
    }

    // The style, in the form of a level, is the same in both places.
    void state(pugi::xml_node body, const pugi::xml_document& style) const
    {
        // Only levels that paragraphs use are looked at. A missing lvl counts as 0, and one out of
        // range is pulled in, so 12 becomes 8.
        std::set<int> levels;
        for (const pugi::xml_node paragraph : body.children("a:p"))
            levels.insert(std::clamp(paragraph.child("a:pPr").attribute("lvl").as_int(), 0, levelCount - 1));
        for (const int level : levels) {
            const std::string name = levelName(level);
            const auto sourcesIn = [&](const Sources& lists) {
                // Both sides get the same frame: the shape's style first, then the lists' entries
                // for this level, then the neutral level. That last place matters, as
                // stateDifferences reads the properties to compare from back().
                Sources sources = below(lists, name.c_str());
                sources.insert(sources.begin(), style.first_child());
                sources.push_back(neutralLevel());
                return sources;
            };
            // Called only once a property has to be written or an own value looked up, so a text
            // whose attributes agree on both sides isn't given elements for their sake.
            const auto own = [&] { return m_journal.ensure(m_journal.ensure(body, "a:lstStyle"), name.c_str()); };
            stateDifferences(own, sourcesIn(m_from), sourcesIn(m_to));
        }
    }

private:
    static Sources below(Sources sources, const char* name)
    {
        // A source without the element becomes null but keeps its place, so the order of strength
        // holds and the neutral source stays last.
        for (pugi::xml_node& source : sources)
            source = source.child(name);
        return sources;
    }

    static std::string_view inherited(const Sources& sources, pugi::xml_attribute property)
    {
        for (const pugi::xml_node source : sources)
            if (const pugi::xml_attribute found = source.attribute(property.name()))
                return found.value();
        return {};
    }

    // The search goes by place and not by name: for the neutral a:buNone it finds an a:buChar that
    // a list states.
    static pugi::xml_node inherited(const Sources& sources, pugi::xml_node property)
    {
        for (const pugi::xml_node source : sources)
            if (const pugi::xml_node found = counterpart(source, property))
                return found;
        return {};
    }

    // The last source is the neutral one, which names all properties. "own" makes the element when it is needed.
    void stateDifferences(const std::function<pugi::xml_node()>& own, const Sources& from, const Sources& to) const
    {
        // Say the old lists give sz 1800 and the new ones 1200: the text's own level gets
        // sz="1800", unless it has a size already. If both give 1800, nothing is written.
        for (const pugi::xml_attribute property : from.back().attributes())
            if (inherited(from, property) != inherited(to, property) && !own().attribute(property.name()))
                m_journal.setAttribute(own(), property.name(), inherited(from, property));
        for (const pugi::xml_node property : from.back().children()) {
            if (std::string_view(property.name()) == "a:defRPr") {
                // Character formats are compared one by one. As a whole, a single different size
                // would count as a difference in everything, and an own a:defRPr would hide the
                // rest.
                stateDifferences([&] { return m_journal.ensure(own(), "a:defRPr"); }, below(from, "a:defRPr"),
                                 below(to, "a:defRPr"));
                continue;
            }
            const pugi::xml_node wanted = inherited(from, property);
            // Elements are compared by their XML text. When the theme is left behind, equal text
            // isn't enough: a:schemeClr tx1 reads the same on both sides but may mean another
            // colour. It is therefore stated here as it stands, and leaveTheme turns it into a
            // fixed value later.
            const bool differs = drawing::textOf(wanted) != drawing::textOf(inherited(to, property));
            if ((differs || (m_leavesTheme && refersToTheme(wanted))) && !counterpart(own(), property))
                insertInOrder(m_journal, own(), wanted);
        }
    }

    Journal& m_journal;
    const Sources m_from;
    const Sources m_to;
    const bool m_leavesTheme;
};

// For one shape, without the members of a group.
void stateTexts(Shape& copy, const Shape& source, bool leavesTheme)
{
    // The lists on both sides are fetched before anything is written, and serve every text of the
    // shape.
    const TextMove move(copy.journal(), listsOf(source), listsOf(copy), leavesTheme);
    if (const Table* table = source.table(); table && copy.table()) {
        const objtable::TableStyle style(*table);
        std::vector<std::pair<pugi::xml_node, objtable::CellTextStyle>> cells; // read before the first edit
        for (int row = 1; row <= table->rowCount(); ++row)
            for (int column = 1; column <= table->columnCount(); ++column)
                cells.emplace_back(copy.table()->cellNode(row, column), style.text(row, column));
        const Journal::AllBranches keep(copy.journal());
        for (const auto& [cell, text] : cells)
            move.state(cell.child("a:txBody"), levelOfCell(text));
    } else if (const package::Part* drawing = shapenode::diagramDrawing(copy.node())) {
        // The texts of a diagram lie in a drawing part of its own, each beside the dsp:style that
        // belongs to it.
        for (const pugi::xml_node body : findNamed(drawing->root(), "dsp:txBody"))
            move.state(body, levelOfStyle(body.parent().child("dsp:style")));
    } else if (!copy.isPlaceholder()) { // those ask their master
        branches::editAll(copy.journal(), copy.node(), [&](pugi::xml_node one) {
            move.state(one.child("p:txBody"), levelOfStyle(one.child("p:style")));
        });
    }
}

void leaveNoLevelOpen(Journal& journal, pugi::xml_node text, const Sources& lists, const pugi::xml_document& style)
{
    std::set<int> levels;
    for (const pugi::xml_node paragraph : text.children("a:p"))
        levels.insert(std::clamp(paragraph.child("a:pPr").attribute("lvl").as_int(), 0, levelCount - 1));
    // The order gives the strength: the style of the shape, then the lists, then the neutral
    // values, each filling only what is still open. After the last call the level states every
    // property that the neutral one names.
    for (const int level : levels) {
        const std::string name = levelName(level);
        const pugi::xml_node own = journal.ensure(journal.ensure(text, "a:lstStyle"), name.c_str());
        complete(journal, own, style.first_child());
        for (const pugi::xml_node list : lists)
            complete(journal, own, list.child(name.c_str()));
        complete(journal, own, neutralLevel());
    }
}

// --- placeholders ---

void takeTextStyles(Journal& journal, pugi::xml_node text, const Shape& source)
{
    const pugi::xml_node body = journal.ensure(text, "a:bodyPr");
    const pugi::xml_node styles = journal.ensure(text, "a:lstStyle");
    // Goes from the nearest model outwards, usually from layout to master. As complete keeps what
    // stands, the nearer one wins.
    for (const Shape* one = source.placeholderSource(); one; one = one->placeholderSource()) {
        const pugi::xml_node model = one->node().child("p:txBody");
        complete(journal, body, model.child("a:bodyPr"));
        complete(journal, styles, model.child("a:lstStyle"));
    }
    const pugi::xml_document style = levelOfStyle(text.parent().child("p:style"));
    // The three steps lead from the level through a:defRPr to its first format, so this asks
    // whether the style says anything. If so, it goes into all nine levels, ahead of the master's
    // lists, which would otherwise fill those places first.
    if (style.first_child().first_child().first_child()) // it is stronger than the master's styles
        for (int level = 0; level < levelCount; ++level)
            complete(journal, journal.ensure(styles, levelName(level).c_str()), style.first_child());
    // For a placeholder with text this is the master's style for its kind, completed level by
    // level into the own list.
    if (const pugi::xml_node list = listsOf(source).front())
        complete(journal, styles, list);
    else // a master without styles; the next one may have some for plain texts
        leaveNoLevelOpen(journal, text, {}, style);
}

void takeProperties(Journal& journal, pugi::xml_node shape, const Shape& source)
{
    const pugi::xml_node properties = shapenode::properties(shape);
    if (!properties)
        return;
    // Becomes true with the first shape on the way up that has a style. From then on fills, lines
    // and effects are no longer taken, while geometry and position still are.
    bool hasStyle = shape.child("p:style");
    for (const Shape* one = source.placeholderSource(); one; one = one->placeholderSource()) {
        for (const pugi::xml_node model : shapenode::properties(one->node()).children()) {
            const std::string_view name = model.name();
            const bool isLook = name == "a:ln" || excludes(name, "a:noFill") || excludes(name, "a:effectLst");
            if (model.type() != pugi::node_element || name == "a:extLst" || (isLook && hasStyle))
                continue; // a style hides the looks that lie further up
            // A line is completed part by part, so an own width can be joined by a model's dashes.
            // For the other elements an own one, or one that excludes the model's, stands as it
            // is.
            if (const pugi::xml_node own = counterpart(properties, model); !own)
                insertInOrder(journal, properties, model);
            else if (isMadeOfParts(name))
                complete(journal, own, model);
        }
        // Set after the model's own properties are through: a layout shape with both a style and a
        // fill still passes on its fill, but the line of the master behind it is left out.
        hasStyle = hasStyle || one->node().child("p:style");
    }
    // Without the placeholder there is nothing left to inherit a geometry from, so the default one
    // is written out.
    if (!drawing::Geometry2D::isIn(properties))
        drawing::Geometry2D().writeTo(journal, properties);
}

// What is seen of a shape, wherever it comes from.
struct SeenLook {
    explicit SeenLook(const drawing::AbstractShape& shape)
        : showsBackground(shape.showsBackground())
        , fill(shape.fill())
        , outline(shape.outline())
        , effects(shape.effects())
        , fontScale(shape.textBody() ? shape.textBody()->shownFontScale() : 1)
    {
    }

    // Members are values and not references, since the shape they were read from may be the one
    // that is edited next.
    bool showsBackground;
    drawing::Fill fill;
    drawing::Outline outline;
    drawing::Effects effects;
    double fontScale;
};

// Styles of layouts can't be taken over as they stand, and text that only inherited the wish to shrink never did.
void restore(Shape& shape, const SeenLook& seen)
{
    Journal& journal = shape.journal();
    const pugi::xml_node properties = shapenode::properties(shape.node());
    // Read after the edits, so that the comparisons below show what has been lost on the way.
    const SeenLook now(shape.drawing());
    // A shape that shows the background gets the attribute for it instead of a fill. A fill is
    // written only where neither an own one nor a style gives one.
    if (seen.showsBackground)
        journal.setAttribute(shape.node(), "useBgFill", "1");
    else if (seen.fill && !drawing::Fill::elementIn(properties) && !shape.node().child("p:style"))
        seen.fill.writeTo(journal, *shape.part(), properties);
    // An outline that has vanished or changed its width is written anew; a difference in colour
    // alone doesn't lead here.
    if (seen.outline.isVisible() && (!now.outline.isVisible() || now.outline.width() != seen.outline.width()))
        seen.outline.writeTo(journal, *shape.part(), properties);
    if (!seen.effects.isEmpty() && now.effects.isEmpty())
        seen.effects.writeTo(journal, properties);
    const pugi::xml_node shrink = shape.node().child("p:txBody").child("a:bodyPr").child("a:normAutofit");
    // An a:normAutofit without attributes states no scale yet. If the text was shown at 1 and
    // would now shrink to 0.9, the wish to shrink is dropped; a stated scale is left alone.
    if (shrink && !shrink.first_attribute() && now.fontScale < seen.fontScale)
        journal.rename(shrink, "a:noAutofit");
}

} // namespace

void detachPlaceholder(Shape& copy, const Shape& source)
{
    if (!copy.isPlaceholder())
        return;
    Journal& journal = copy.journal();
    const Journal::AllBranches keep(journal);
    // Look and text lists are read before the first edit. Copy and source may be one shape, and
    // once it is no placeholder, its lists would be those of plain text.
    const SeenLook seen(source.drawing());
    const TextMove move(journal, listsOf(source), listsOfPlainText(copy.page()), false);
    // A shape detached where it stands keeps the coordinates of its container; one copied from
    // elsewhere takes those that its source has on the page.
    shapeframe::writeInContainer(journal, copy.node(),
                                 &copy == &source ? shapeframe::inContainer(source) : shapeframe::onPage(source));
    branches::editAll(journal, copy.node(), [&](pugi::xml_node one) {
        takeProperties(journal, one, source);
        if (const pugi::xml_node text = one.child("p:txBody")) {
            // First comes what the models and the master state. The move then covers what they
            // left open: if no list gave a size, the text was shown at the neutral 1800, and that
            // is written if plain text here would get 1200.
            takeTextStyles(journal, text, source);
            move.state(text, levelOfStyle(one.child("p:style")));
            journal.setAttribute(shapetree::nonVisual(one).child("p:cNvSpPr"), "txBox", "1");
        }
    });
    // Only now: copy and source may be the same shape.
    branches::editAll(journal, copy.node(), [&](pugi::xml_node one) {
        // With p:ph gone the shape no longer finds its models, so this has to follow the loop
        // above, through all branches.
        journal.removeAttribute(shapenode::locks(one), "noGrp");
        journal.removeChildren(shapenode::applicationProperties(one), {"p:ph"});
    });
    if (shapenode::properties(copy.node()))
        restore(copy, seen);
}

// --- groups ---

void leaveGroup(Shape& member, const Shape& group)
{
    Journal& journal = member.journal();
    const pugi::xml_node given = shapenode::properties(group.node());
    branches::editAll(journal, member.node(), [&](pugi::xml_node one) {
        const pugi::xml_node own = shapenode::properties(one);
        // a:grpFill refers to the fill of the group around it. The group's fill is put in front of
        // it, or a:noFill if the group states none, and then the reference goes, so the fill stays
        // in its place among the siblings.
        if (const pugi::xml_node reference = own.child("a:grpFill")) {
            if (const pugi::xml_node fill = drawing::Fill::elementIn(given))
                journal.insertCopy(own, fill, reference);
            else
                journal.insert(own, "a:noFill", reference);
            journal.remove(reference);
        }
        const pugi::xml_node effects = given.child("a:effectLst");
        // An own a:effectLst counts even when it is empty, as it then says that there are no
        // effects. An empty list on the group isn't passed on.
        if (effects.first_child() && own && !counterpart(own, effects))
            insertInOrder(journal, own, effects);
    });
    // Visibility isn't inherited in writing: a member of a hidden group would appear once it
    // stands alone.
    if (group.visible() == TriFalse)
        member.setVisible(false);
}

// --- themes ---

bool haveSameTheme(SlideBase& a, SlideBase& b)
{
    // Base styles are compared by content, with the pointers as a shortcut; two missing ones are
    // equal. The mapping counts too, since it decides which colour of the scheme a name such as
    // tx1 stands for.
    const drawing::ThemeBaseStyles* first = a.themeAgent().baseStyles();
    const drawing::ThemeBaseStyles* second = b.themeAgent().baseStyles();
    const bool sameStyles = first == second || (first && second && *first == *second);
    return sameStyles && a.colorScheme() == b.colorScheme() && a.colorMapping() == b.colorMapping();
}

namespace
{

struct StatedColor {
    pugi::xml_node element;
    std::string rgb;
};

std::vector<StatedColor> themeColorsIn(pugi::xml_node top, const drawing::SchemeColorInterpreter& theme)
{
    std::vector<StatedColor> colors;
    for (pugi::xml_node color : findNamed(top, "a:schemeClr")) {
        // phClr stands for the colour that the user of a style passes in, so there is nothing
        // fixed to replace it with.
        if (std::string_view(color.attribute("val").value()) == "phClr")
            continue;
        // Taken without its modifications, because children such as a:lumMod stay in the element
        // and would otherwise apply twice. The mask drops alpha, and the padding keeps six digits:
        // blue becomes 0000FF.
        const QRgb rgb = drawing::Color::fromElement(color).base().toRgb(theme) & 0xFFFFFF;
        colors.push_back({color, QStringLiteral("%1").arg(rgb, 6, 16, QLatin1Char('0')).toUpper().toStdString()});
    }
    return colors;
}

void stateColors(Journal& journal, pugi::xml_node top, const drawing::SchemeColorInterpreter& theme)
{
    // The elements are gathered before the first rename, so the search by name doesn't run over a
    // tree that is changing.
    for (const StatedColor& color : themeColorsIn(top, theme)) {
        journal.rename(color.element, "a:srgbClr");
        journal.setAttribute(color.element, "val", color.rgb);
    }
}

// A table's colours stand in its style. The copy gets a style of its own, named after what it says, so that the next
// table from there finds it again.
void stateTableStyle(Journal& journal, pugi::xml_node table, const Shape& source, const Shape& copy)
{
    const pugi::xml_node id = table.child("a:tblPr").child("a:tableStyleId");
    // The source's own styles are asked first, then the built-in ones. If neither knows the id,
    // the table keeps it and its style isn't restated.
    pugi::xml_node style = tablestyles::find(source.presentation(), id.child_value());
    if (!style)
        style = objtable::builtInTableStyle(id.child_value());
    if (!style)
        return;
    // This is a scratch tree outside the document, so it is edited directly, without the journal.
    pugi::xml_document stated;
    pugi::xml_node own = stated.append_copy(style);
    for (StatedColor& color : themeColorsIn(own, source.page().themeAgent().interpreter())) {
        color.element.set_name("a:srgbClr");
        color.element.attribute("val").set_value(color.rgb.c_str());
    }
    std::ostringstream text;
    stated.print(text, "", pugi::format_raw);
    // A version 5 UUID is computed from its input, so equal text gives an equal id and the style
    // can be found again by it. The text contains the replaced colours, so the same style under
    // two different themes gets two ids.
    const std::string ownId =
        QUuid::createUuidV5(QUuid(), QByteArray::fromStdString(text.str())).toString().toUpper().toStdString();
    for (const char* name : {"styleId", "styleName"}) { // built-in ones have neither
        own.remove_attribute(name);
        own.append_attribute(name).set_value(ownId.c_str());
    }
    tablestyles::add(copy.presentation(), own);
    journal.setText(id, ownId);
}

// Links take the theme's colour unless they say that the text's own counts.
void stateLinkColors(Journal& journal, pugi::xml_node top, const drawing::SchemeColorInterpreter& theme)
{
    const QRgb rgb = drawing::Color(drawing::Color::Link).toRgb(theme);
    for (pugi::xml_node link : findNamed(top, "a:hlinkClick")) {
        const pugi::xml_node text = link.parent();
        // Links on anything but run properties, such as those of whole shapes, colour no text. One
        // that has an extension list is left as it is.
        if (std::string_view(text.name()) != "a:rPr" || link.child("a:extLst"))
            continue;
        // The colour that the link shows now becomes the fill of the run, as plain RGB. The XML
        // added to the link then makes it follow the text's own colour.
        drawing::Fill::solid(drawing::Color::fromRgb(rgb)).writeTo(journal, *package::partHolding(text), text);
        journal.insertXml(link, text::ownLinkColor);
    }
}

void stateFonts(Journal& journal, pugi::xml_node top, const drawing::ThemeFontScheme& fonts)
{
    for (pugi::xml_node font :
         findAll(top, [](pugi::xml_node node) { return node.attribute("typeface").value()[0] == '+'; })) {
        const QString face = fonts.resolve(QString::fromUtf8(font.attribute("typeface").value()));
        // If the scheme has no face for the reference, the reference is kept.
        if (!face.isEmpty() && !face.startsWith('+'))
            journal.setAttribute(font, "typeface", face.toStdString());
    }
}

// Formats that the shape's style takes from the theme's lists.
void stateFormats(Journal& journal, Shape& copy, const Shape& source)
{
    const pugi::xml_node properties = shapenode::properties(copy.node());
    // Without a style there is nothing taken from the theme's lists, and without properties there
    // is no place to write to.
    if (!copy.node().child("p:style") || !properties)
        return;
    const drawing::AbstractShape& face = source.drawing();
    if (!drawing::Fill::elementIn(properties) && !face.showsBackground())
        face.fill().writeTo(journal, *copy.part(), properties);
    // Written even where an own a:ln exists, since that may state just a width and leave the rest
    // to the style. Own fills and effects count as a whole and are therefore kept.
    face.outline().writeTo(journal, *copy.part(), properties);
    if (!properties.child("a:effectLst") && !properties.child("a:effectDag"))
        face.effects().writeTo(journal, properties);
}

// A chart takes its colours from the theme in many places, so the theme itself comes along.
void bringChartTheme(Journal& journal, pugi::xml_node shape, const Shape& source, const Shape& copy)
{
    const char* id = shapenode::graphicData(shape).child("c:chart").attribute("r:id").value();
    package::Part* chart = copy.part()->target(QString::fromUtf8(id));
    const _Master* master = source.page().master();
    const package::Part* theme = master ? master->themePart() : nullptr;
    // Left alone if the part isn't a chart space, if there is no theme to bring, or if the chart
    // already has an override, which is then the theme it was using.
    if (!chart || std::string_view(chart->root().name()) != "c:chartSpace" || !theme ||
        chart->firstTarget(QStringLiteral("/themeOverride")))
        return;

    package::Part& own =
        journal.addPart(copy.presentation().package().freeName(QStringLiteral("/ppt/theme/themeOverride%1.xml")),
                        QStringLiteral("application/vnd.openxmlformats-officedocument.themeOverride+xml"),
                        std::string_view("<a:themeOverride/>"));
    // The schemes are written into a scratch tree first and copied through the journal, so that
    // undo covers them. Colours, fonts and formats follow each other in the order in which a theme
    // holds them.
    pugi::xml_document schemes;
    drawing::IThemeAgent& agent = source.page().themeAgent();
    agent.colorScheme()->write(schemes.append_child("a:clrScheme"));
    agent.fontScheme()->write(schemes.append_child("a:fontScheme"));
    for (pugi::xml_node scheme : schemes.children())
        journal.insertCopy(own.root(), scheme);
    if (const pugi::xml_node formats = theme->root().child("a:themeElements").child("a:fmtScheme"))
        journal.insertCopy(own.root(), formats);
    journal.addRelationship(
        *chart, QStringLiteral("http://schemas.openxmlformats.org/officeDocument/2006/relationships/themeOverride"),
        own);

    const pugi::xml_node space = chart->root();
    journal.removeChildren(space, {"c:clrMapOvr"});
    // The mapping has to stand before c:pivotSource, c:protection and c:chart, which follow in
    // this order. The loop goes backwards through them, so the earliest one present is what
    // remains.
    pugi::xml_node before = space.child("c:chart");
    for (const char* earlier : {"c:protection", "c:pivotSource"})
        before = space.child(earlier) ? space.child(earlier) : before;
    agent.colorMapping().writeTo(journal, journal.insert(space, "c:clrMapOvr", before));
}

// Only the elements of levels are printed, in the order of the file, so other children of the
// defaults make no difference to the comparison.
std::string textDefaultsOf(const _Presentation& presentation)
{
    std::ostringstream text;
    for (pugi::xml_node level : textDefaults(presentation).children())
        if (std::string_view(level.name()).substr(0, 5) == "a:lvl")
            level.print(text, "", pugi::format_raw);
    return text.str();
}

} // namespace

void leaveTheme(Shape& copy, const Shape& source)
{
    Journal& journal = copy.journal();
    const Journal::AllBranches keep(journal);
    std::vector<pugi::xml_node> sources;
    std::vector<pugi::xml_node> copies;
    shapenode::collect(source.node(), sources);
    shapenode::collect(copy.node(), copies);
    // Both lists come from the same walk over shapes and members, so equal positions mean a shape
    // and its copy; the double limit covers lists of unequal length.
    for (size_t at = 0; at < copies.size() && at < sources.size(); ++at) {
        const Shape& from = *Shape::of(source.page(), sources[at]);
        // Formats and texts come before the colours and fonts further down. They may write
        // references such as a:schemeClr or +mn-lt into the copy, which the last loop then
        // replaces by fixed values; the other way round these would stay.
        stateFormats(journal, *Shape::of(copy.page(), copies[at]), from);
        stateTexts(*Shape::of(copy.page(), copies[at]), from, true);
        if (const pugi::xml_node table = shapenode::table(copies[at]))
            stateTableStyle(journal, table, from, copy);
        if (shapenode::graphicOf(copies[at]) == shapenode::Graphic::Chart)
            bringChartTheme(journal, copies[at], from, copy);
    }
    drawing::IThemeAgent& theme = source.page().themeAgent();
    // Members of a group lie inside this one tree. Drawings of diagrams are parts of their own and
    // have to be added.
    std::vector<pugi::xml_node> trees = {shapetree::placeOf(copy.node())};
    for (pugi::xml_node shape : copies)
        if (const package::Part* drawing = shapenode::diagramDrawing(shape))
            trees.push_back(drawing->root());
    for (pugi::xml_node tree : trees) {
        stateLinkColors(journal, tree, theme.interpreter());
        stateColors(journal, tree, theme.interpreter());
        if (const drawing::ThemeFontScheme* fonts = theme.fontScheme())
            stateFonts(journal, tree, *fonts);
    }
}

namespace
{

// How a shape looks that states nothing and inherits nothing.
pugi::xml_node neutralShape()
{
    // Serves as a model for complete: p:spPr and a:bodyPr stand side by side here just to be
    // picked out, and don't form a real shape.
    static const pugi::xml_document shape = [] {
        pugi::xml_document tree;
        tree.load_string(
            R"(<p:sp><p:spPr><a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:noFill/>)"
            R"(<a:ln w="9525" cap="flat" cmpd="sng" algn="ctr"><a:noFill/><a:prstDash val="solid"/><a:round/></a:ln>)"
            R"(<a:effectLst/></p:spPr><a:bodyPr rot="0" vertOverflow="overflow" horzOverflow="overflow" vert="horz" )"
            R"(wrap="square" lIns="91440" tIns="45720" rIns="91440" bIns="45720" numCol="1" spcCol="0" anchor="t" )"
            R"(anchorCtr="0"><a:noAutofit/></a:bodyPr></p:sp>)");
        return tree;
    }();
    return shape.first_child();
}

} // namespace

void leaveNothingOpen(Shape& shape)
{
    Journal& journal = shape.journal();
    const Journal::AllBranches keep(journal);
    // Has to come before the neutral values: a:noFill from there would otherwise take the place
    // that belongs to the fill of the style. The shape is its own source here.
    stateFormats(journal, shape, shape);
    const Sources lists = listsOfPlainText(shape.page());
    branches::editAll(journal, shape.node(), [&](pugi::xml_node one) {
        complete(journal, shapenode::ensureProperties(journal, one), neutralShape().child("p:spPr"));
        if (const pugi::xml_node text = one.child("p:txBody")) {
            complete(journal, journal.ensure(text, "a:bodyPr"), neutralShape().child("a:bodyPr"));
            leaveNoLevelOpen(journal, text, lists, levelOfStyle(one.child("p:style")));
        }
        // The style goes last, since both the formats and the text levels above are read from it.
        journal.removeChildren(one, {"p:style"});
    });
}

bool haveSameTextDefaults(const _Presentation& a, const _Presentation& b)
{
    return &a == &b || textDefaultsOf(a) == textDefaultsOf(b);
}

void leaveTextDefaults(Shape& copy, const Shape& source)
{
    std::vector<pugi::xml_node> sources;
    std::vector<pugi::xml_node> copies;
    shapenode::collect(source.node(), sources);
    shapenode::collect(copy.node(), copies);
    // The theme is the same here, so references to it may stay, and only what the two places give
    // differently is stated. Members of groups are in the lists too.
    for (size_t at = 0; at < copies.size() && at < sources.size(); ++at)
        stateTexts(*Shape::of(copy.page(), copies[at]), *Shape::of(source.page(), sources[at]), false);
}

void leaveTextDefaults(SlideBase& copy, SlideBase& source)
{
    if (haveSameTextDefaults(copy.presentation(), source.presentation()))
        return;
    const ShapeRange copies = copy.shapes().range();
    const ShapeRange sources = source.shapes().range();
    // Top shapes are paired by number, and the overload for shapes goes down into groups. Numbers
    // beyond the shorter range are left out.
    for (int number = 1; number <= std::min(copies.count(), sources.count()); ++number)
        leaveTextDefaults(*copies.item(number), *sources.item(number));
}

} // namespace explicitlook
