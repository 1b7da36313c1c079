/*
 * Gathers the fields and durations of one run and sends them as a usage event or writes them as a
 * JSON record. The constructor sets the common fields, addFields() adds to the same map, and
 * post() writes the measured durations into it. toJson() reads only that map and not the timers,
 * so it shows a duration once post() has put it there. The two functions at the end send small
 * events of their own and need no record.
 */
#include "zenpando/beautify/singleslide/ksingleslidetimerecord.h"

#include "host/runtime/kdcinfoc.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"

#include <QCryptographicHash>
#include <QJsonDocument>
#include <QJsonObject>
#include <QUuid>

#include <algorithm>

namespace
{

const QString uploadEvent = QStringLiteral("pomra_beautifyslide_upload");
const QString clickEvent = QStringLiteral("pomra_beautifyslide_click");

QString nowText()
{
    return QDateTime::currentDateTime().toString(QStringLiteral("yyyy-MM-dd hh:mm:ss"));
}

void postEvent(const QString& name, const QMap<QString, QString>& fields)
{
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(name, fields);
}

} // namespace

KSingleSlideTimeRecord::KSingleSlideTimeRecord(const QString& eventName)
    : m_eventName(eventName)
{
    // A random UUID, hashed so that the id is 32 plain hex digits without braces or hyphens.
    const QByteArray id = QUuid::createUuid().toString().toUtf8();
    m_fields = {{"component", "pando"},
                {"entry_id", QCryptographicHash::hash(id, QCryptographicHash::Md5).toHex()}};
    // Events of another name keep to the two fields above and whatever addFields() brings.
    if (eventName != uploadEvent)
        return;
    m_fields["KLM"] = "pomra_beautifyslide.category_page[x].0.0[page]";
    m_fields["element_type"] = "page";
    m_fields["event_id"] = "15053";
    m_fields["fun_version"] = "2023.7";
    m_fields["func"] = "pomra_beautifyslide";
}

void KSingleSlideTimeRecord::addFields(const QVariantMap& fields)
{
    // A later value replaces an earlier one of the same key, also one that the constructor set.
    // Lists and maps become empty text, as QVariant has no string for them.
    for (auto field = fields.begin(); field != fields.end(); ++field)
        m_fields.insert(field.key(), field->toString());
}

void KSingleSlideTimeRecord::post()
{
    // These keys are written anew with each call, so values given for them through addFields()
    // don't last.
    m_fields["event_time"] = nowText();
    m_fields["upload_local_time"] = QString::number(m_uploadLocal.duration());
    m_fields["upload_service_time"] = QString::number(m_uploadService.duration());
    m_fields["compression_time"] = QString::number(m_compression.duration());
    m_fields["recognition_local_time"] = QString::number(m_recognitionLocal.duration());
    m_fields["recognition_service_time"] = QString::number(m_recognitionService.duration());
    m_fields["show_time"] = QString::number(m_show.duration());
    postEvent(m_eventName, m_fields);
}

QString KSingleSlideTimeRecord::toJson(const QString& functionName) const
{
    const auto fields = [this](std::initializer_list<const char*> keys) {
        QJsonObject object;
        // A key that was never set still appears, with an empty text, so the record keeps its
        // shape.
        for (const char* key : keys)
            object.insert(key, m_fields.value(key));
        return object;
    };
    // A negative index, as when no slide is current, is written as 0.
    const QJsonObject content{{"PageType", m_fields.value("page_name")},
                              {"PageNum", std::max(BEAUTIFYDOCUMENT::getCurrentSlideIndex(), 0)},
                              {"ZipSize", m_fields.value("upload_file_size")},
                              {"first_entry", m_fields.value("first_entry")}};
    const QJsonObject record{
        {"CreateTime", nowText()},
        {"ClientVersion", getClientVersion()},
        {"PlugVersion", getPluginVersion()},
        {"FunctionName", functionName},
        {"Content", content},
        {"upload", fields({"upload_local_time", "upload_service_time"})},
        {"recognize", fields({"recognition_local_time", "recognition_service_time"})},
        {"compress", fields({"compression_time"})},
        {"show", fields({"show_time", "rec_response_time", "slide_upload_finish_callback_time",
                         "first_preview_response_time"})},
    };
    return QJsonDocument(record).toJson(QJsonDocument::Compact);
}

void postApplyClickEvent(qint64 ms, const QString& applyType)
{
    postEvent(clickEvent, {{"apply_time", QString::number(ms)}, {"apply_type", applyType}});
}

void postRefreshEvent(RefreshReason reason, bool isCached)
{
    // Indexed by the number of the reason, so the order must match that of RefreshReason, and a
    // new reason needs its text here.
    static const char* const reasons[] = {"slide_change", "page_show", "slide_edit"};
    postEvent(uploadEvent, {{"refresh", reasons[int(reason)]}, {"is_cache", isCached ? "true" : "false"}});
}
