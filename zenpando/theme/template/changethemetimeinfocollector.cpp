/*
 * Collects named values and durations, and posts them as one event when the object is destroyed.
 * The lifetime of the object thus decides when the event is sent.
 */
#include "zenpando/theme/template/changethemetimeinfocollector.h"

#include "host/runtime/kdcinfoc.h"
#include "zenpando/web/utils/signing.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QUuid>

namespace slide_theme
{

ChangeThemeTimeInfoCollector::ChangeThemeTimeInfoCollector(const QString& eventName)
    : m_eventName(eventName)
{
}

ChangeThemeTimeInfoCollector::~ChangeThemeTimeInfoCollector()
{
    QMap<QString, QString> fields = m_values;
    durationsToText(m_durations, fields);
    // Checked before the fixed fields go in, as with them the map would never be empty.
    if (!QCoreApplication::instance() || fields.isEmpty())
        return;
    fields.insert("component", "pando");
    fields.insert("entry_id", QString::fromLatin1(md5Hex(QUuid::createUuid().toByteArray())));
    fields.insert("event_time", QDateTime::currentDateTime().toString("yyyy-MM-dd hh:mm:ss"));
    KDcInfoC::instance()->postGeneralEvent(m_eventName, fields);
}

void ChangeThemeTimeInfoCollector::setValue(const QString& name, int value)
{
    // A second value under the same name replaces the first.
    m_values.insert(name, QString::number(value));
}

bool ChangeThemeTimeInfoCollector::value(const QString& name, QString* text) const
{
    // Durations are not found here, and the caller's text stays untouched on a miss.
    if (!m_values.contains(name))
        return false;
    *text = m_values.value(name);
    return true;
}

} // namespace slide_theme
