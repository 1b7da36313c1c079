/*
 * Posts telemetry events for the use of text box styles. The enum's number picks an action from a
 * list, and report() joins it to the event's prefix.
 */
#include "zenpando/textbox/styles/style_reports.h"

#include "zenpando/web/utils/telemetry.h"

namespace
{

HRESULT report(const char* prefix, std::initializer_list<const char*> actions, int kind, EventArgs fields = {})
{
    // The enums' values are indexes, so the lists must keep their order. A number outside the list
    // posts nothing.
    if (kind < 0 || kind >= int(actions.size()))
        return E_FAIL;
    postTelemetryEvent(QLatin1String(prefix) + QLatin1String(actions.begin()[kind]), fields);
    return S_OK;
}

} // namespace

HRESULT reportQuickStyleButton(ButtonReport kind)
{
    return report("zq_quickstyle_btn_", {"show", "click"}, int(kind));
}

HRESULT reportOutlineHierarchy(HierarchyReport kind, int level)
{
    EventArgs fields;
    // The level goes along only with a choice; showing has none.
    if (kind == HierarchyReport::LevelChosen)
        fields.insert(QStringLiteral("type"), QString::number(level));
    return report("zq_quickstyle_hierarchy_", {"selectshow", "selectclick"}, int(kind), fields);
}

HRESULT reportMoreStyle(StyleReport kind, const QString& typeName, const QString& templateId)
{
    EventArgs fields{{QStringLiteral("type"), typeName.toLower()}};
    if (kind != StyleReport::Shown)
        fields.insert(QStringLiteral("tid"), templateId.toLower());
    return report("zq_quickstyle_morestyle_", {"show", "preview", "apply"}, int(kind), fields);
}
