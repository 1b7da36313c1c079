// The text of a unit as the paragraphs that it is to become. They point into the user's shapes.
#pragma once

#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "zenpando/document/recognition/beautifyunitextinfo.h"

class KPandoBeautifyUnit;
class Shape;
class TakenContent;

struct UnitParagraph {
    Shape* shape = nullptr;
    std::vector<text::TextSpan> stretches; // each within one paragraph of the shape; none for an empty line
    text::PropertySet format;              // with the level and the bullet that the recognition found
};

// Without the bullets that were typed; a heading keeps its typed number unless it joins a list. All that the paragraphs
// stand for is noted as taken.
std::vector<UnitParagraph> readUnitParagraphs(const KPandoBeautifyUnit& unit, bool joinsList, TakenContent& taken);
