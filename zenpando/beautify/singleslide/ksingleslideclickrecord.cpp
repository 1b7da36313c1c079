/*
 * Builds one usage event and hands it to the collector. The seven texts are checked before
 * anything changes; then the event's element is swapped into the caller's path, and the one that
 * stood there goes out as "pre_klm", which links each event to the one before.
 */
#include "zenpando/beautify/singleslide/ksingleslideclickrecord.h"

#include "host/runtime/kdcinfoc.h"
#include "zenpando/core/siblinglibraries.h"

#include <QDateTime>

bool KSingleSlideClickRecord::post(QString& path) const
{
    static const QString function = QStringLiteral("pomra_beautifyslide");
    for (const QString* text : {&action, &elementType, &elementName, &moduleName, &pageName, &firstEntry, &entryId})
        if (text->isEmpty())
            return false;

    // With the default names and the type "button" this gives
    // "pomra_beautifyslide.realpreview_page.0.0[button]".
    const QString element =
        QStringLiteral("%1.%2.%3.%4[%5]").arg(function, pageName, moduleName, elementName, elementType);
    const QString before = std::exchange(path, element);
    const KPomraAccount* account = getPomraAccount();
    EventArgs fields = more;
    // Empty values are left out, such as "pre_klm" in the first event, when the path is still
    // empty.
    for (const auto& [name, value] : std::initializer_list<std::pair<const char*, QString>>{
             {"first_entry", firstEntry},
             {"entry_id", entryId},
             {"func_version", "2023.12"},
             {"event_time", QDateTime::currentDateTime().toString("yyyy-MM-dd hh:mm:ss")},
             {"pre_klm", before},
             {"is_login", account && account->isSignedIn() ? "true" : "false"},
             {"func", function},
             {"page_name", pageName},
             {"module_name", moduleName},
             {"element_name", elementName},
             {"element_type", elementType}})
        if (!value.isEmpty())
            fields.insert(name, value);
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(function + '_' + action, fields);
    return true;
}
