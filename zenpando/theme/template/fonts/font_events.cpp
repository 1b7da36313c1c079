/*
 * Turns the counts of one font extraction into three telemetry events. They share one event name
 * and a set of fixed fields and differ in their element name and in the fields that go with it.
 * The four categories are walked once, which fills the fields of both "data" and "result".
 */
#include "zenpando/theme/template/fonts/font_events.h"

#include "host/runtime/kdcinfoc.h"
#include "zenpando/theme/template/fonts/font_extraction.h"

namespace
{

using Fields = QMap<QString, QString>;

void post(const QString& element, Fields fields)
{
    // The fixed fields go in last, so they win over an equal key of the caller.
    fields.insert({{"func", "pomra_extractfont"},
                   {"second_func", "from_ppt"},
                   {"first_entry", "aitransform_theme"},
                   {"page_name", "extractfont"},
                   {"module_name", "extractfont"},
                   {"element_type", "resource"},
                   {"element_name", element},
                   {"KLM", "pomra_extractfont_extractfont.extractfont." + element + "[resource]"}});
    KDcInfoC::instance()->postGeneralEvent(QStringLiteral("pomra_extractfont_result"), fields);
}

// The member pointer picks the count to list. Fonts come in the order of their names, as in "Long:
// 14;Often: 2", and a category without fonts gives an empty string.
QString listOf(const FontUsages& usages, int FontUsage::*count)
{
    QStringList items;
    for (const FontUsage& usage : usages)
        items.append(usage.name + ": " + QString::number(usage.*count));
    return items.join(';');
}

} // namespace

void postExtractFontEvents(const ThemeFontExtractInfo& info)
{
    const struct {
        QString category;
        QString script;
        QString role;
    } categories[] = {{FontCategory::majorLatin, "latin", "title"},
                      {FontCategory::minorLatin, "latin", "text"},
                      {FontCategory::majorFarEast, "chinese", "title"},
                      {FontCategory::minorFarEast, "chinese", "text"}};

    Fields data{{"page_number", QString::number(info.pageCount)}, {"title_number", QString::number(info.titleCount)}};
    Fields result;
    int lacking = 0;
    for (const auto& [category, script, role] : categories) {
        // A category missing from the map reads as empty and so counts as lacking.
        const FontUsages usages = info.usage.value(category);
        // The keys become "latintitle_fontnumber" and the like. That one holds the number of
        // objects for each font, not the number of fonts.
        data.insert(script + role + "_fontnumber", listOf(usages, &FontUsage::objectCount));
        data.insert(script + role + "_wordcount", listOf(usages, &FontUsage::charCount));
        result.insert(script + '_' + role, usages.isEmpty() ? "0" : "1");
        // True adds 1, so fonts in three of the four categories give "1".
        lacking += usages.isEmpty();
    }
    result.insert("lack_number", QString::number(lacking));
    post("data", data);
    post("time", {{"extract_time", QString::number(info.elapsedMs)}});
    post("result", result);
}
