#include "zenpando/theme/oneclick/collectdcinfo.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/service_urls.h"

#include <QCoreApplication>
#include <QDateTime>

namespace slide_theme
{

namespace
{

enum ApplyStatus { Applied = 0, NotApplied = 6, Cancelled = 17 };

const QString clickEvent = QStringLiteral("pomra_changetheme_click");
const QString displayEvent = QStringLiteral("pomra_changetheme_display");
const QString previewPage = QStringLiteral("pomra_changetheme.realpreview_page.");
const QString oneClickButton =
    QStringLiteral("pomra_changetheme.classpage.one_click_apply.one_click_apply_btn[button]");

void post(const QString& name, const EventArgs& fields)
{
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(name, fields);
}

QString flagText(bool flag)
{
    return QVariant(flag).toString();
}

// Those who evaluate clicks and displays expect the two colons.
QString clickTime()
{
    return QDateTime::currentDateTime().toString("yyyy-MM-dd hh::mm:ss");
}

EventArgs withVersions(EventArgs fields)
{
    fields["func_version"] = ovrt::info::version();
    fields["plugin_version"] = KDcInfoCDetail::getVersion();
    return fields;
}

QString elementOf(const QString& command)
{
    if (command == "load_cancel")
        return previewPage + "load_pop.cancel[button]";
    if (command == "cancel")
        return previewPage + "operate_pop.cancel[button]";
    return command == "OneClickChangeBtn" ? previewPage + "operate_pop.change_btn[button]" : oneClickButton;
}

} // namespace

CollectDcInfo::CollectDcInfo(const QVariantMap& entries, qint64 startTime)
    : m_entries(entries)
    , m_startTime(startTime)
{
}

QString CollectDcInfo::entry(const char* key) const
{
    return m_entries.value(key).toString();
}

void CollectDcInfo::copyEntries(EventArgs& fields, std::initializer_list<const char*> keys) const
{
    for (const char* key : keys)
        fields[key] = entry(key);
}

void CollectDcInfo::fillCommonFields(EventArgs& fields) const
{
    copyEntries(fields, {"entry_id", "func_version", "is_login", "resource_id", "resource_type", "resource_name",
                         "file_type", "plugin_version", "default_form", "current_form", "total_pages", "apply_pages",
                         "color", "first_cat_name", "background"});
    fields["event_time"] = QDateTime::currentDateTime().toString("yyyy-MM-dd hh:mm:ss");
    fields["fun"] = "pomra_changetheme";
}

QString CollectDcInfo::stayDuration() const
{
    return QString::number(QDateTime::currentMSecsSinceEpoch() - m_startTime);
}

void CollectDcInfo::startResourceDownload(const QString& url, int fileSize)
{
    m_downloadStart = QDateTime::currentSecsSinceEpoch();
    m_entries["url"] = url;
    m_entries["file_size"] = fileSize;
}

void CollectDcInfo::postResourceDownloadResult(bool ok) const
{
    post("pomra_common_res_download",
         {{"mod_name", QCoreApplication::applicationName()},
          {"app_id", "zenpando"},
          {"app_ver", getPluginVersion()},
          {"uri", entry("url")},
          {"try_count", "1"},
          {"down_error_code", "0"},
          {"down_error_msg", ""},
          {"down_result", ok ? "ok" : "error"},
          {"download_status", ok ? "res_success" : "res_fail"},
          {"download_key", entry("download_key")},
          {"time_stamp", QString::number(m_downloadStart)},
          {"duration", QString::number(QDateTime::currentSecsSinceEpoch() - m_downloadStart)},
          {"res_type", "theme_mb"},
          {"res_id", QString::number(entry("resource_id").toInt())},
          {"res_size", QString::number(entry("file_size").toInt())},
          {"version", "1.0"}});
}

void CollectDcInfo::collectTopbarFilter(bool filterOn, bool titleUniform, bool sidebarForm)
{
    const KPomraAccount* account = getPomraAccount();
    post(clickEvent, {{"page_name", "client"},
                      {"use_common_attr", "0"},
                      {"module_name", "topbar"},
                      {"element_name", filterOn ? "filter" : "close_filter"},
                      {"element_type", "button"},
                      {"klm", "pomra_changetheme.client.topbar.filter[button]"},
                      {"event_id", filterOn ? "10554" : "10555"},
                      {"entry_id", KPomraUtils::generateTraceId()},
                      {"fun_version", "2024.4"},
                      {"is_login", flagText(account && account->isSignedIn())},
                      {"event_time", clickTime()},
                      {"component", "pando"},
                      {"from", "sidebar"},
                      {"total_pages", QString::number(BEAUTIFYDOCUMENT::getActivePresentationSlideCount())},
                      {"title_uniform", flagText(titleUniform)},
                      {"default_form", sidebarForm ? "sidebar" : "pop_ups"},
                      {"plugin_version", KDcInfoCDetail::getVersion()},
                      {"front_end_version", "2024.4"},
                      {"entry", "taskbar"},
                      {"button", "design"},
                      {"auto", flagText(filterOn)}});
}

void CollectDcInfo::collectClick(bool loginFlag, const QString& command) const
{
    post(clickEvent, withVersions({{"first_entry", entry("first_entry")},
                                   {"command", command},
                                   {"is_login", flagText(loginFlag)},
                                   {"event_time", clickTime()},
                                   {"klm", elementOf(command)}}));
}

void CollectDcInfo::collectDisplay(bool operatePop) const
{
    EventArgs fields{{"first_entry", entry("first_entry")},
                     {"klm", previewPage + (operatePop ? "operate_pop.0[module]" : "0.0[page]")}};
    fillCommonFields(fields);
    post(displayEvent, fields);
}

void CollectDcInfo::collectLoadPopDisplay(const QString& entrance)
{
    post(displayEvent, withVersions({{"first_entry", entrance},
                                     {"is_login", "true"},
                                     {"event_time", clickTime()},
                                     {"component", "pando"},
                                     {"element_type", "module"},
                                     {"module_name", "load_pop"},
                                     {"page_name", "realpreview_page"},
                                     {"klm", previewPage + "load_pop.0[module]"}}));
}

void CollectDcInfo::collectLoad(bool beautifyPreview, const QString& downloadStatus) const
{
    EventArgs result{{"downlaod_status", downloadStatus}}; // so it is spelled where it is evaluated
    fillCommonFields(result);
    copyEntries(result, {"first_entry", "title_unit", "download_key", "download_type"});
    if (beautifyPreview) {
        result = withVersions(result);
        result["preview_type"] = "beautifypreview";
    }
    if (beautifyPreview && entry("first_entry") == "previewpane") {
        result["pre_klm"] = "pomra_changetheme.classpage.one_click_apply.resource[resource]";
        post("pomra_changetheme_load",
             {{"first_entry", entry("first_entry")}, {"duration", stayDuration()}, {"klm", previewPage + "0.0[page]"}});
    }
    post("pomra_changetheme_result", result);
    postResourceApply(downloadStatus == "success" ? Applied : downloadStatus == "cancel" ? Cancelled : NotApplied);
}

void CollectDcInfo::collectStay(bool oneClick) const
{
    EventArgs fields{{"pre_klm", oneClick ? oneClickButton : entry("pre_klm")},
                     {"first_entry", entry("first_entry")},
                     {"duration", stayDuration()}};
    fillCommonFields(fields);
    post("pomra_changetheme_stay", oneClick ? withVersions(fields) : fields);
}

void CollectDcInfo::postEvent(const QString& name) const
{
    EventArgs fields;
    for (auto one = m_entries.begin(); one != m_entries.end(); ++one)
        fields[one.key()] = one->toString();
    post(name, fields);
}

void CollectDcInfo::postResourceApply(int status) const
{
    post("pomra_common_res_apply", {{"res_type", "changetheme_mb"},
                                    {"res_id", entry("resource_id")},
                                    {"res_path", ""},
                                    {"app_id", "quarx_pc_zenpando"},
                                    {"status", QString::number(status)}});
}

} // namespace slide_theme
