#pragma once

#include "zenpando/beautify/identify/model/diagram.h"

namespace identify::diagram
{

// Says what each shape of the diagrams is, in the words of the tags: an item's title, number, text or icon, or a
// decoration. Shapes that have a type keep it, so a second run changes nothing.
class UnitTypeIdentify
{
public:
    explicit UnitTypeIdentify(Diagrams& diagrams)
        : m_diagrams(diagrams)
    {
    }

    void identify();

private:
    Diagrams& m_diagrams;
};

bool hasTitle(const Section& section);

} // namespace identify::diagram
