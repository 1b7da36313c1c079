// A text read as a list: a unit for each item, or a title and a text for each heading with its points. The units have
// no shapes; each covers some paragraphs of the text. Added to a root they get a diagram as their parent.
#pragma once

#include "zenpando/document/units/kpandobeautifyunit.h"

namespace text
{
class TextBody;
}

struct ListOutline {
    QString diagramType = QStringLiteral("l"); // "m", steps, when all paragraphs of the top level are numbered
    int itemCount = 1;                         // blank ones too
};
ListOutline listOutlineOf(text::TextBody& body);

// Empty when the unit's shape can't hold text. No text, or a template's example, makes one item without paragraphs.
std::vector<std::unique_ptr<KPandoBeautifyUnit>> makeParagraphUnits(const KPandoBeautifyUnit& textUnit);
