/*
 * Reads the line element of a shape into an Outline, fills its open members from another one and
 * writes it back through the journal. What the file leaves out stays open, as an empty optional or
 * a width of -1; over() takes it from the base, and writeTo removes it from the element. The
 * tables of names serve reading and writing alike. writeTo first reads the element again and
 * compares, so that an equal outline leaves no edit.
 */
#include "host/drawing/outline.h"

#include "host/drawing/elements.h"
#include "host/package/journal.h"

namespace drawing
{

namespace
{

// The place of a name is the number of its enumerator, so the order must follow the enums:
// "sysDash" stands at 10 because SystemDash is 10. Place 0 has no dash type.
constexpr const char* dashNames[] = {nullptr,   "solid",         "sysDot",    "dot",       "dash",
                                     "dashDot", "sysDashDotDot", "lgDash",    "lgDashDot", "lgDashDotDot",
                                     "sysDash", "sysDot",        "sysDashDot"};
constexpr const char* joinNames[] = {"a:round", "a:bevel", "a:miter"};
constexpr const char* capNames[] = {"rnd", "sq", "flat"};
constexpr const char* compoundNames[] = {"sng", "dbl", "thickThin", "thinThick", "tri"};
constexpr const char* alignmentNames[] = {"ctr", "in"};
constexpr const char* endNames[] = {"none", "triangle", "stealth", "diamond", "oval", "arrow"};
constexpr const char* sizeNames[] = {"sm", "med", "lg"};

// A missing attribute reads as an empty text, which is in none of the tables, so it stays open
// just like an unknown word.
template<class Value, size_t count>
std::optional<Value> named(pugi::xml_attribute attribute, const char* const (&names)[count])
{
    const int place = placeOf(names, attribute.value(), -1);
    return place < 0 ? std::nullopt : std::optional(static_cast<Value>(place));
}

// An open value removes the attribute. Writing a default instead would hide what the shape's style
// says.
template<class Value, size_t count>
void writeNamed(package::Journal& journal, pugi::xml_node node, const char* name, const std::optional<Value>& value,
                const char* const (&names)[count])
{
    if (value)
        journal.setAttribute(node, name, names[static_cast<int>(*value)]);
    else
        journal.removeAttribute(node, name);
}

DashType readDash(pugi::xml_node node)
{
    // Two numbers share a name; the file's one reads as the later.
    if (std::string_view(node.attribute("val").value()) == "sysDot")
        return DashType::SystemDot;
    // An unknown or missing name counts as 1, a solid line.
    return static_cast<DashType>(placeOf(dashNames, node.attribute("val").value(), 1));
}

Outline::End readEnd(pugi::xml_node node)
{
    // Once the element is there, the end is no longer open: each missing attribute gets its
    // default here and isn't taken from the style.
    return {named<LineEndType>(node.attribute("type"), endNames).value_or(LineEndType::None),
            named<LineEndSize>(node.attribute("w"), sizeNames).value_or(LineEndSize::Medium),
            named<LineEndSize>(node.attribute("len"), sizeNames).value_or(LineEndSize::Medium)};
}

void writeEnd(package::Journal& journal, pugi::xml_node line, const char* name, const Outline::End& end)
{
    const pugi::xml_node node = journal.ensure(line, name);
    journal.setAttribute(node, "type", endNames[static_cast<int>(end.type)]);
    journal.setAttribute(node, "w", sizeNames[static_cast<int>(end.width)]);
    journal.setAttribute(node, "len", sizeNames[static_cast<int>(end.length)]);
}

} // namespace

Outline Outline::over(const Outline& base) const
{
    Outline result = *this;
    if (!m_fill)
        result.m_fill = base.m_fill;
    if (m_width < 0)
        result.m_width = base.m_width;
    // The pieces go with the type. Taken singly, a preset dash of this outline could end up with
    // the custom pieces of the base.
    if (!m_dash) {
        result.m_dash = base.m_dash;
        result.m_customDash = base.m_customDash;
    }
    // The limit has a value even when nothing was set, so it can't tell by itself whether it is
    // open. It follows the join.
    if (!m_join) {
        result.m_join = base.m_join;
        result.m_miterLimit = base.m_miterLimit;
    }
    if (!m_cap)
        result.m_cap = base.m_cap;
    if (!m_compound)
        result.m_compound = base.m_compound;
    if (!m_alignment)
        result.m_alignment = base.m_alignment;
    if (!m_head)
        result.m_head = base.m_head;
    if (!m_tail)
        result.m_tail = base.m_tail;
    return result;
}

Outline Outline::withPlaceholder(const Color& color) const
{
    Outline result = *this;
    if (m_fill)
        result.m_fill = m_fill->withPlaceholder(color);
    return result;
}

Outline Outline::fromElement(pugi::xml_node ln, const package::Part* part)
{
    Outline line;
    // A missing width gives -1 and stays open, while a width of 0 is kept as one that was set.
    line.m_width = ln.attribute("w").as_int(-1);
    line.m_cap = named<LineCap>(ln.attribute("cap"), capNames);
    line.m_compound = named<CompoundLine>(ln.attribute("cmpd"), compoundNames);
    line.m_alignment = named<PenAlignment>(ln.attribute("algn"), alignmentNames);
    if (const pugi::xml_node fill = Fill::elementIn(ln))
        line.m_fill = Fill::fromElement(fill, part);
    if (const pugi::xml_node dash = ln.child("a:prstDash"))
        line.m_dash = readDash(dash);
    // Each piece appends two numbers, so dashes stand at even places and spaces at odd ones, as
    // writeDash expects. A missing length counts as 1.
    if (const pugi::xml_node dash = ln.child("a:custDash")) {
        line.m_dash = DashType::Custom;
        for (const pugi::xml_node piece : dash.children("a:ds")) {
            line.m_customDash.append(fraction(piece.attribute("d"), 1));
            line.m_customDash.append(fraction(piece.attribute("sp"), 1));
        }
    }
    for (int i = 0; i < static_cast<int>(std::size(joinNames)); ++i)
        if (ln.child(joinNames[i]))
            line.m_join = static_cast<JoinType>(i);
    // Without "a:miter" the attribute is null and the standard limit results, the same as in a new
    // Outline, so the two compare equal.
    line.m_miterLimit = fraction(ln.child("a:miter").attribute("lim"), standardMiterLimit);
    if (const pugi::xml_node head = ln.child("a:headEnd"))
        line.m_head = readEnd(head);
    if (const pugi::xml_node tail = ln.child("a:tailEnd"))
        line.m_tail = readEnd(tail);
    return line;
}

// The new element is built in a document of its own, so that the part itself changes through the
// journal alone.
void Outline::writeDash(package::Journal& journal, pugi::xml_node line) const
{
    pugi::xml_document built;
    if (m_dash == DashType::Custom) {
        pugi::xml_node list = built.append_child("a:custDash");
        // A dash at the end without its space is left out.
        for (int i = 0; i + 1 < m_customDash.size(); i += 2) {
            pugi::xml_node piece = list.append_child("a:ds");
            piece.append_attribute("d") = fixedFraction(m_customDash[i]);
            piece.append_attribute("sp") = fixedFraction(m_customDash[i + 1]);
        }
    } else if (m_dash) {
        // A number outside the table, or place 0 with its null pointer, is written as "solid" and
        // never used as an index.
        const int type = static_cast<int>(*m_dash);
        const bool known = type > 0 && type < static_cast<int>(std::size(dashNames));
        built.append_child("a:prstDash").append_attribute("val") = known ? dashNames[type] : "solid";
    }
    journal.removeChildren(line, {"a:prstDash", "a:custDash"});
    if (built.first_child())
        replaceElement(journal, line, built.first_child());
}

void Outline::writeJoin(package::Journal& journal, pugi::xml_node line) const
{
    // The three joins exclude each other. Without this a change from bevel to miter would leave
    // both elements, and fromElement takes the last one in its table.
    journal.removeChildren(line, {"a:round", "a:bevel", "a:miter"});
    if (!m_join)
        return;
    const pugi::xml_node join = journal.ensure(line, joinNames[static_cast<int>(*m_join)]);
    if (m_join == JoinType::Miter)
        journal.setAttribute(join, "lim", static_cast<long long>(fixedFraction(m_miterLimit)));
}

void Outline::writeTo(package::Journal& journal, package::Part& part, pugi::xml_node properties, const char* name) const
{
    // A missing element reads as an outline with everything open. The test below therefore asks
    // for the element too: an outline with nothing set still creates an empty one where there was
    // none.
    const Outline old = fromElement(properties.child(name), &part);
    if (properties.child(name) && old == *this)
        return;
    const pugi::xml_node line = journal.ensure(properties, name);
    if (m_width >= 0)
        journal.setAttribute(line, "w", static_cast<long long>(m_width));
    else
        journal.removeAttribute(line, "w");
    writeNamed(journal, line, "cap", m_cap, capNames);
    writeNamed(journal, line, "cmpd", m_compound, compoundNames);
    writeNamed(journal, line, "algn", m_alignment, alignmentNames);
    if (m_fill)
        m_fill->writeTo(journal, part, line);
    else if (const pugi::xml_node fill = Fill::elementIn(line))
        journal.remove(fill);
    // Dash and join are taken out and built anew, so this happens only when they differ. An
    // unknown dash name reads as solid and survives in the file as long as the dash stays solid.
    if (m_dash != old.m_dash || m_customDash != old.m_customDash)
        writeDash(journal, line);
    if (m_join != old.m_join || m_miterLimit != old.m_miterLimit)
        writeJoin(journal, line);
    if (m_head)
        writeEnd(journal, line, "a:headEnd", *m_head);
    else
        journal.removeChildren(line, {"a:headEnd"});
    if (m_tail)
        writeEnd(journal, line, "a:tailEnd", *m_tail);
    else
        journal.removeChildren(line, {"a:tailEnd"});
}

} // namespace drawing
