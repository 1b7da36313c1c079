// Why the pane closed, and how long its work took.
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"

#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/web/utils/telemetry.h"

void KxSmartBeautifyPane::reportClose(const QString& closeType)
{
    // pathId() makes an id if the view has none, so the event carries one for each known view.
    EventArgs values = makeEventArgs({{"close_type", closeType}, {"path_id", pathId()}});
    // -1 stands for no match type, and then both fields are left out. A type of 3 gives ab_test
    // "3" and version "2".
    if (const int type = m_controller->matchResultType(); type != -1)
        values.insert({{"ab_test", QString::number(type)}, {"version", "2"}});
    // Reset once it is read, so that a later close without a new match doesn't report this type
    // again.
    m_controller->setMatchResultType(-1);
    postTelemetryEvent("zq_sm_pane_close", values);
}

void KxSmartBeautifyPane::matchFinished(int pageIndex, const QJsonDocument& reply)
{
    // Further pages of offers aren't timed.
    if (pageIndex != 1)
        return;
    // The first number counts the offers in this reply, the second is the reply's own count.
    // Fields that the reply lacks give 0.
    EventArgs values{{"path_id", pathId()},
                     {"page_num", "1"},
                     {"matchreq_start", m_controller->timeStamps().value("matchreq_start")},
                     {"matchreq_end", m_controller->timeStamps().value("matchreq_end")},
                     {"match_result_num", QString::number(reply["data"]["fetchResults"].toArray().size())},
                     {"match_result_count", QString::number(reply["data"]["count"].toInt())}};
    postTelemetryEvent("zq_smtwo_time_match", values);
}

void KxSmartBeautifyPane::onFirstViewLoaded(const QVariantMap& times)
{
    // Stored before the report, which reads them. A first_view_end that isn't empty also keeps the
    // later "close" report from being sent.
    m_controller->setTimeStamp("web_start", times["web_start_time"].toString());
    m_controller->setTimeStamp("first_view_end", times["first_view_end_time"].toString());
    reportAllTimings("first_view");
}

// Once for each opening: at its first view, else when it closes.
void KxSmartBeautifyPane::reportAllTimings(const QString& type)
{
    const QMap<QString, QString>& stamps = m_controller->timeStamps();
    if (!m_reportsTimings || (type == "close" && !stamps.value("first_view_end").isEmpty()))
        return;
    QStringList names{"sm_start", "sm_close", "web_start", "first_view_end"};
    // Each phase gives two names, so "matchreq" becomes matchreq_start and matchreq_end. With the
    // four above, that makes 22.
    for (const QString phase : {"biz_recdata", "biz_recreq", "img_recreq", "img_cutout", "topic_recreq",
                                "userslide_build", "userslide_upload", "userslide_reccache", "matchreq"})
        names << phase + "_start" << phase + "_end";
    EventArgs values{{"type", type}, {"path_id", pathId()}};
    for (const QString& name : std::as_const(names))
        values.insert(name, stamps.value(name));
    postTelemetryEvent("zq_smtwo_time_all", values);
}
