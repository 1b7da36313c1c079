// Which template a design comes from. Its master says it, or a shape on it that templates bring for that.
#pragma once

#include "host/base/result.h"

#include <QString>

class Design;
class Tags;
class _Master;
class _Slide;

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
qint64 getAppliedThemeTemplateId(const _Slide* slide); // of its design; 0 unless that comes from an online theme
// Slides name their template, too.
HRESULT setTemplateName(Tags& tags, const TemplateName& name);

} // namespace BEAUTIFYDOCUMENT
