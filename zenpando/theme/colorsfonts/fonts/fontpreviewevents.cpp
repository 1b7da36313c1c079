#include "zenpando/theme/colorsfonts/fonts/fontpreviewevents.h"

#include "host/runtime/kdcinfoc.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"

#include <QDateTime>

namespace
{

const QString Page = QStringLiteral("unifyfont_realpreview_page");

void post(const QString& event, const QString& place, QHash<QString, QString> fields,
          std::initializer_list<const char*> pointKeys, const QVariantMap& points)
{
    for (const char* key : pointKeys)
        if (points.contains(key))
            fields.insert(key, points.value(key).toString());
    fields.insert({{"KLM", "pomra_changetheme." + Page + '.' + place},
                   {"func_version", KDcInfoCDetail::getVersion()},
                   {"is_login", isUserSignedIn() ? "true" : "false"},
                   {"event_time", QDateTime::currentDateTime().toString("yyyy-MM-dd hh:mm:ss")},
                   {"component", "pando"},
                   {"func", "pomra_changetheme"},
                   {"second_func", "unifyfont"},
                   {"page_name", Page}});
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent("pomra_changetheme_" + event, fields);
}

} // namespace

void postFontPreviewEvent(const QString& event, qint64 duration, const QVariantMap& points)
{
    QHash<QString, QString> fields{{"element_type", "page"}};
    if (duration > 0)
        fields.insert("duration", QString::number(duration));
    post(event, "0.0[page]", fields, {"entry_id", "first_entry", "second_entry", "pre_klm"}, points);
}

void postFontPreviewEvent(const QString& event, const QString& module, const QString& element,
                          const QVariantMap& points)
{
    const QString type = element.isEmpty() ? "module" : "button";
    QHash<QString, QString> fields{{"module_name", module}, {"element_type", type}};
    if (!element.isEmpty())
        fields.insert("element_name", element);
    post(event, module + '.' + (element.isEmpty() ? "0" : element) + '[' + type + ']', fields,
         {"resource_id", "resource_type", "resource_name", "file_type", "resource_uuid", "unifyfont_type", "entry_id",
          "first_entry", "second_entry", "pre_klm"},
         points);
}
