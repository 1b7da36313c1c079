/*
 * Converts attribute text to numbers and back, and puts elements built in a separate document into
 * the journaled tree. The setters work on such separate trees directly, while replaceElement makes
 * its changes through the journal.
 */
#include "host/drawing/elements.h"

#include "host/package/journal.h"

#include <cstdlib>
#include <cstring>

namespace drawing
{

double number(pugi::xml_attribute attribute, double absent)
{
    // Text that isn't a number gives 0, not the absent value.
    const double value = attribute ? std::atof(attribute.value()) : absent;
    return std::isfinite(value) ? value : absent;
}

double fraction(pugi::xml_attribute attribute, double absent)
{
    // An absent attribute has empty text, so its unit is whole; multiplying and dividing by it
    // returns the absent value. For "25%" the parser stops at the sign, and 25 / 100 is 0.25.
    const double unit = std::strchr(attribute.value(), '%') ? 100 : whole;
    return number(attribute, absent * unit) / unit;
}

int fixedFraction(double value)
{
    return static_cast<int>(std::lround(value * whole));
}

void setNumber(pugi::xml_node node, const char* name, long long value, long long standard)
{
    if (value != standard)
        node.append_attribute(name).set_value(value);
}

void setFraction(pugi::xml_node node, const char* name, double value, double standard)
{
    // Compares after rounding: 1.000001 becomes 100000, the same as 1, and is not written.
    setNumber(node, name, fixedFraction(value), fixedFraction(standard));
}

QByteArray textOf(pugi::xml_node node)
{
    struct Writer : pugi::xml_writer {
        QByteArray text;
        void write(const void* data, size_t size) override
        {
            // The printer may deliver the text in several pieces.
            text.append(static_cast<const char*>(data), static_cast<int>(size));
        }
    } writer;
    node.print(writer, "", pugi::format_raw);
    return writer.text;
}

pugi::xml_node replaceElement(package::Journal& journal, pugi::xml_node parent, pugi::xml_node built,
                              std::initializer_list<const char*> group)
{
    // Loops, because a name may occur more than once. The built element must not be a child of the
    // parent, or it would be removed here before it is copied.
    for (const char* name : group)
        while (const pugi::xml_node old = parent.child(name))
            journal.remove(old);
    while (const pugi::xml_node old = parent.child(built.name()))
        journal.remove(old);

    const pugi::xml_node made = journal.insertOrdered(parent, built.name());
    for (const pugi::xml_attribute attribute : built.attributes())
        journal.setAttribute(made, attribute.name(), attribute.value());
    for (const pugi::xml_node child : built.children())
        journal.insertCopy(made, child);
    return made;
}

} // namespace drawing
