// Which template a design comes from. Its master says it, or a shape on it that templates bring for that.
#pragma once

#include "host/base/result.h"

#include <QString>

class Design;
class Tags;
class _Master;

namespace BEAUTIFYDOCUMENT
{

// Null without a master. The shape's tags come first.
Tags* getMasterTemplateTags(_Master* master);
Tags* getDesignTemplateTags(const Design* design);

struct TemplateName {
    QString category;
    QString index;

    bool isComplete() const { return !category.isEmpty() && !index.isEmpty(); }
    bool operator==(const TemplateName&) const = default;
};
TemplateName templateOf(const Design* design); // empty texts when nothing is written
// Slides name their template, too.
HRESULT setTemplateName(Tags& tags, const TemplateName& name);

} // namespace BEAUTIFYDOCUMENT
