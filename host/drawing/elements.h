// Small helpers for the values that the file's elements hold.
#pragma once

#include <QByteArray>

#include <pugixml.hpp>

#include <cmath>
#include <initializer_list>
#include <iterator>

namespace package
{
class Journal;
}

namespace drawing
{

constexpr int whole = 100000; // 100 percent in the file

// "50000" and "50%" are both a half.
double fraction(pugi::xml_attribute attribute, double absent);
// Files may write "NaN" or "inf", which no painter bears: they count as absent.
double number(pugi::xml_attribute attribute, double absent = 0);
int fixedFraction(double value); // to the file's number, rounded half away from zero

// Attributes of plain trees; a value equal to the format's own default is not written.
void setFraction(pugi::xml_node node, const char* name, double value, double standard);
void setNumber(pugi::xml_node node, const char* name, long long value, long long standard);

QByteArray textOf(pugi::xml_node node); // without line breaks of our own

// Enumerations whose values are the places in a row of names.
template<size_t count>
int placeOf(const char* const (&names)[count], const char* name, int absent)
{
    for (size_t i = 0; i < count; ++i)
        if (names[i] && std::string_view(names[i]) == name)
            return static_cast<int>(i);
    return absent;
}

// Makes the element in the tree equal to the one that was built outside. The old one, and those of the group that
// exclude it ("a:noFill" and "a:solidFill"), go.
pugi::xml_node replaceElement(package::Journal& journal, pugi::xml_node parent, pugi::xml_node built,
                              std::initializer_list<const char*> group = {});

} // namespace drawing
