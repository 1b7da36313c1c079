// Property sets as the tree writes them: a:rPr and its likes for characters, a:pPr and a:lvl1pPr for paragraphs.
#pragma once

#include "host/text/propertyset.h"

#include <pugixml.hpp>

namespace package
{
class Journal;
class Part;
} // namespace package

namespace text
{

PropertySet::Values readProperties(PropertySet::Kind kind, pugi::xml_node properties, const package::Part* part);

// What applying a set to properties that read so would write and take away.
struct PropertyDifferences {
    std::vector<quint32> changed;
    std::vector<quint32> missing;

    bool isEmpty() const { return changed.empty() && missing.empty(); }
};
PropertyDifferences differences(const PropertySet& set, const PropertySet::Values& present, bool clearMissing);

// Writes the set's own values to a run's or paragraph's element, where they differ. With "clearMissing" the values
// that the set lacks go. Attributes and elements without an identifier stay.
void writeProperties(package::Journal& journal, package::Part& part, pugi::xml_node owner, const char* element,
                     const PropertySet& set, bool clearMissing);

// Equal looks: neighbours with them are one run. Marks of proofing don't count.
bool haveEqualFormat(pugi::xml_node oneRun, pugi::xml_node otherRun);

// Lengths of the format: hundredths of a point, EMU.
constexpr int emuPerTwip = 635;
int twipsFromEmu(long long emu);
bool isTrue(const char* value);
// Whole numbers in thousandths of a percent; newer files may write "30%".
int thousandths(const char* value);
int indexOfName(const char* const* names, int count, const char* name, int absent = 0);

extern const char* const underlineNames[18];

} // namespace text
