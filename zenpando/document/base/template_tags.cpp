#include "zenpando/document/base/template_tags.h"

#include "zenpando/document/base/tag_keys.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

namespace BEAUTIFYDOCUMENT
{

Tags* getMasterTemplateTags(_Master* master)
{
    if (!master || master->isFree())
        return nullptr;
    Shape* marker = master->shapes().item(TagKey::templateMarker);
    return marker ? &marker->tags() : &master->tags();
}

Tags* getDesignTemplateTags(const Design* design)
{
    return design ? getMasterTemplateTags(&design->master()) : nullptr;
}

TemplateName templateOf(const Design* design)
{
    const Tags* tags = getDesignTemplateTags(design);
    return tags ? TemplateName{tags->value(TagKey::templateCategory), tags->value(TagKey::templateIndex)}
                : TemplateName();
}

qint64 getAppliedThemeTemplateId(const _Slide* slide)
{
    const Tags* tags = getDesignTemplateTags(slide ? slide->design() : nullptr);
    if (!tags || tags->value(TagKey::templateSubcategory) != TagKey::themeSubcategoryValue)
        return 0;
    return tags->value(TagKey::templateIndex).toLongLong();
}

HRESULT setTemplateName(Tags& tags, const TemplateName& name)
{
    const HRESULT code = tags.add(TagKey::templateCategory, name.category);
    return failed(code) ? code : tags.add(TagKey::templateIndex, name.index);
}

} // namespace BEAUTIFYDOCUMENT
