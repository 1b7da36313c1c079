/*
 * Splits a text into stretches of one font and describes them as JSON. The host's runs may be
 * finer than needed, so neighbouring runs are joined as long as the font of the joined range is
 * still definite. What is found definite is then written with its colours, which go through
 * colorText.
 */
#include "zenpando/document/description/font_json.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/text/textframe.h"
#include "zenpando/document/description/look_json.h"

#include <QJsonObject>

using drawing::Fill;
using drawing::FillType;

namespace
{

// A range that spans different fonts answers TriMixed, or an empty name, for what differs. Colours
// are not asked, so runs that differ only in colour count as one font.
bool isDefinite(const Font& font)
{
    return font.size() != float(TriMixed) && font.underline() != TriMixed && font.shadow() != TriMixed &&
           font.italic() != TriMixed && font.bold() != TriMixed && !font.name().isEmpty();
}

void addColors(QJsonObject& json, const Shape& shape, const Fill& fill, const char* fore, const char* back)
{
    // Without a single fill there are no colours to tell, and both members stay out of the JSON.
    if (fill.kind() == FillType::None || fill.kind() == FillType::Mixed)
        return;
    json[QLatin1String(fore)] = colorText(shape, fill.color(), fill.transparency());
    json[QLatin1String(back)] = colorText(shape, fill.backgroundColor(), fill.transparency());
}

QJsonObject fontJson(const Shape& shape, const Font& font)
{
    const Fill fill = font.fill();
    // A font without an outline fill gets a default Fill, so that "colorLineType" is still
    // written.
    const Fill line = font.line().fill().value_or(Fill());
    QJsonObject json{{"fontSize", double(font.size())},
                     {"underLine", int(font.underline() != TriFalse)},
                     {"shadow", int(font.shadow() != TriFalse)},
                     {"italic", int(font.italic() != TriFalse)},
                     {"bold", int(font.bold() != TriFalse)},
                     {"name", font.name()},
                     {"colorFillType", int(automationTypeOf(fill))},
                     {"colorLineType", line.type()}};
    addColors(json, shape, fill, "fillForeRGB", "fillBackRGB");
    addColors(json, shape, line, "lineForeRGB", "lineBackRGB");
    // A fully transparent highlight counts as none, and the member is left out.
    if (const drawing::Color highlight = font.highlight(); highlight.transparency() < 1)
        json["highlightRGB"] = colorText(shape, highlight, 1);
    return json;
}

} // namespace

QJsonArray exportFontRuns(const Shape& shape, const TextRange& range)
{
    QJsonArray runs;
    const auto add = [&](int start, int length) {
        const Font font = range.characters(start, length).font();
        if (!isDefinite(font))
            return;
        QJsonObject json = fontJson(shape, font);
        json["start"] = start;
        json["length"] = length;
        runs.append(json);
    };
    const int length = range.text().size();
    // Text in one font throughout needs no walk over the runs.
    if (isDefinite(range.font())) {
        add(0, length);
        return runs;
    }
    int start = 0;
    int end = 0; // of what is known to be in one font
    // Runs count from 1. With runs of 3, 4 and 5 characters where only the third is bold, 0 to 7
    // is definite and 0 to 12 is not, so 0 with length 7 is added and the walk goes on from 7.
    for (int number = 1; number <= range.runCount(); ++number) {
        const TextRange run = range.run(number);
        // Run starts are made relative to the range, as the offsets in the JSON are.
        const int runEnd = run.start() - range.start() + run.length();
        // The first part is false while nothing has been collected, so no empty stretch is added
        // before the first run.
        if (end > start && !isDefinite(range.characters(start, runEnd - start).font())) {
            add(start, end - start);
            start = end;
        }
        end = runEnd;
    }
    // The loop adds a stretch only when the next run does not fit, so the last one is still open
    // here.
    add(start, end - start);
    return runs;
}
