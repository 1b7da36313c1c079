#include "zenpando/fulltext/window/reports.h"

#include "host/document/customproperties.h"
#include "host/document/presentation.h"
#include "host/runtime/appinfo.h"
#include "zenpando/fulltext/window/kxbeautifyfulltextdialog.h"
#include "zenpando/fulltext/window/steps/kxcontroller.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/telemetry.h"

#include <QKeyEvent>

namespace
{

struct ButtonName {
    int eventId;
    const char* name;
};

ButtonName nameOf(KxBeautifyFullCommonDialog::Button id)
{
    static constexpr ButtonName names[] = {{43660, "save"}, {43662, "save_as"}, {43664, "quit"}};
    return names[id];
}

EventArgs fieldsOf(const KxBeautifyFullTextDialog& window, int eventId)
{
    return {{"func_version", "2025.03"},
            {"event_id", QString::number(eventId)},
            {"entry_id", window.entryId()},
            {"first_entry", window.entrance()},
            {"page_name", "beautifyfile_page"}};
}

void addAll(EventArgs& fields, const EventArgs& more)
{
    for (auto field = more.begin(); field != more.end(); ++field)
        fields.insert(field.key(), *field);
}

EventArgs documentFields()
{
    _Presentation* presentation = getActivePresentation();
    const QVariant id =
        presentation ? readDocumentProperty(&presentation->customProperties(), "OVOTemplateUUID") : QVariant();
    return {{"integritycheckuuid", id.toString()}, {"integritycheckvalue", QString()}, {"cloud_file_id", QString()}};
}

EventArgs resourceFields(const fulltext_beautify::KxController& controller)
{
    return {{"comp", ovrt::appName()},
            {"resource_type", controller.joinUsedIds("file_type")},
            {"resource_id", controller.joinUsedIds("id")},
            {"resource_key", controller.joinUsedIds("resource_key")},
            {"rid", controller.joinUsedIds("rid")},
            {"element_type", "button"}};
}

EventArgs buttonFields(const char* name)
{
    return {{"module_name", "topmenu"}, {"element_type", "button"}, {"element_name", name}};
}

} // namespace

ButtonReporter::ButtonReporter(const KxBeautifyFullTextDialog& window, KxBeautifyFullCommonDialog::Button id,
                               QWidget& button)
    : QObject(&button)
    , m_window(window)
    , m_id(id)
{
}

bool ButtonReporter::eventFilter(QObject*, QEvent* event)
{
    const auto [eventId, name] = nameOf(m_id);
    const bool isEscape =
        event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->matches(QKeySequence::Cancel);
    if (event->type() == QEvent::Show) {
        EventArgs fields = fieldsOf(m_window, eventId);
        addAll(fields, buttonFields(name));
        addAll(fields, {{"comp", ovrt::appName()}, {"button_name", name}});
        postTelemetryEvent("pomra_beautifyfile_display", fields);
    } else if ((event->type() == QEvent::MouseButtonRelease || isEscape) && m_id == KxBeautifyFullCommonDialog::Abort) {
        EventArgs fields = fieldsOf(m_window, eventId + 1);
        addAll(fields, buttonFields(name));
        addAll(fields, documentFields());
        postTelemetryEvent("pomra_beautifyfile_click", fields);
    }
    return false;
}

PageReporter::PageReporter(KxBeautifyFullTextDialog& window)
    : QObject(&window)
    , m_window(window)
{
}

bool PageReporter::eventFilter(QObject*, QEvent* event)
{
    const bool isShown = event->type() == QEvent::Show;
    if (!isShown && event->type() != QEvent::Close)
        return false;
    EventArgs fields = fieldsOf(m_window, isShown ? 43690 : 43691);
    addAll(fields, {{"comp", ovrt::appName()}, {"element_type", "page"}});
    if (isShown) {
        m_shownTimer.start();
        fields.insert("act", "login");
    } else {
        fields.insert("duration", QString::number(m_shownTimer.isValid() ? m_shownTimer.elapsed() : 0));
    }
    postTelemetryEvent(isShown ? "pomra_beautifyfile_display" : "pomra_beautifyfile_stay", fields);
    return false;
}

void reportSaveClick(const KxBeautifyFullTextDialog& window, bool ok, bool saveAs)
{
    using Frame = KxBeautifyFullCommonDialog;
    const auto [eventId, name] = nameOf(saveAs ? Frame::SaveAs : Frame::Save);
    EventArgs fields = fieldsOf(window, eventId + 1);
    addAll(fields, buttonFields(name));
    addAll(fields, documentFields());
    fields.insert("status", ok ? "success" : "fail");
    postTelemetryEvent("pomra_beautifyfile_click", fields);
}

void reportQuitQuestion(const KxBeautifyFullTextDialog& window, const fulltext_beautify::KxController& controller)
{
    EventArgs fields = fieldsOf(window, 43666);
    addAll(fields, resourceFields(controller));
    addAll(fields, {{"module_name", "quit_pop"}, {"element_name", "cancel"}});
    postTelemetryEvent("pomra_beautifyfile_display", fields);
}

void reportQuitAnswer(const KxBeautifyFullTextDialog& window, const fulltext_beautify::KxController& controller,
                      const QString& element, int eventId)
{
    EventArgs fields = fieldsOf(window, eventId);
    addAll(fields, resourceFields(controller));
    addAll(fields, {{"module_name", "beautifyfile_pop"}, {"element_name", element}});
    postTelemetryEvent("pomra_beautifyfile_click", fields);
}
