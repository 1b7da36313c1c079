/*
 * Counts in which fonts a presentation's shapes are written and puts the most used ones into a
 * copy of the theme's font scheme. Each shape is sorted into titles or other texts, and its
 * characters into Latin or not, which gives the four categories of the usage map. Once the slides
 * have been walked, the winner of each category replaces the theme's face. The caller owns both
 * the counts and the scheme.
 */
#include "zenpando/theme/template/fonts/font_extraction.h"

#include "host/document/charttexts.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/template/fonts/font_events.h"
#include "zenpando/theme/template/fonts/theme_fonts.h"

#include <QElapsedTimer>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

using Runs = std::vector<charttexts::Run>;

constexpr int countedRows = 2; // of a table

void appendRuns(const TextFrame& frame, Runs& runs)
{
    if (frame.isNull() || frame.hasText() != TriTrue)
        return;
    const TextRange whole = frame.textRange();
    for (int number = 1, count = whole.runCount(); number <= count; ++number) {
        const TextRange run = whole.run(number);
        runs.push_back({run.text(), run.font().name(), run.font().eastAsianName()});
    }
}

Runs runsOf(const Shape& shape)
{
    Runs runs;
    const Table* table = shape.table();
    if (!table) {
        appendRuns(shape.textFrame(), runs);
        return runs;
    }
    // The first two rows speak for the whole table. The runs of its cells land in one list, so a
    // table counts as one object however many cells it has.
    for (int row = 1; row <= std::min(countedRows, table->rowCount()); ++row)
        for (int column = 1; column <= table->columnCount(); ++column)
            if (const Shape* cell = table->cell(row, column))
                appendRuns(cell->textFrame(), runs);
    return runs;
}

// Characters below 128 count as Latin and all others for the East Asian font, so "é" goes with
// "园". The text "b 园" adds one character to each of the run's two fonts, and the blank adds none.
void countScript(const Runs& runs, bool isLatin, FontUsages& usages)
{
    QSet<QString> names;
    for (const charttexts::Run& run : runs) {
        const auto characters = std::ranges::count_if(run.text, [isLatin](QChar c) {
            return !c.isSpace() && !c.isNonCharacter() && (c.unicode() < 128) == isLatin;
        });
        const QString& name = isLatin ? run.latinFont : run.eastAsianFont;
        // This has to come before usages[name], which would create an entry. Even an entry with
        // zero counts would make the category look used.
        if (characters == 0 || name.isEmpty())
            continue;
        usages[name].name = name;
        usages[name].charCount += int(characters);
        names.insert(name);
    }
    // The set holds each name once, so an object with three runs in the same font adds 1 here.
    for (const QString& name : names)
        ++usages[name].objectCount;
}

void countObject(const Runs& runs, bool isTitle, ThemeFontExtractInfo& info)
{
    countScript(runs, true, info.usage[isTitle ? FontCategory::majorLatin : FontCategory::minorLatin]);
    countScript(runs, false, info.usage[isTitle ? FontCategory::majorFarEast : FontCategory::minorFarEast]);
}

void countShape(Shape& shape, bool skipsTitle, ThemeFontExtractInfo& info)
{
    const QString type = shape.tags().value(TagKey::unitType);
    if (skipsTitle && isTitleUnitType(type))
        return;
    // Tested before anything about text, so a unit of type "l_h_i" never adds to the fonts, even
    // when it has words.
    if (type.endsWith('i')) {
        ++info.pictureUnitCount;
    } else if (isTitleUnitType(type)) {
        ++info.titleCount;
        countObject(runsOf(shape), true, info);
    } else if (shape.hasTable() == TriTrue) {
        ++info.tableCount;
        countObject(runsOf(shape), false, info);
    } else if (shape.hasChart() == TriTrue) {
        ++info.chartCount;
        countObject(charttexts::titleRuns(shape), false, info);
    } else if (shape.hasTextFrame() == TriTrue) {
        const bool isTitle = shape.placeholderType() == int(PlaceholderType::Title);
        ++(isTitle ? info.titleCount : info.textCount);
        countObject(runsOf(shape), isTitle, info);
    } else {
        // Members count as objects of their own. The skipping isn't handed down, so a title inside
        // a group is counted even where titles are skipped.
        for (Shape* member : shape.groupItems())
            countShape(*member, false, info);
    }
}

// Of equals the first by name.
QString mostUsed(const FontUsages& usages, const QString& otherwise)
{
    // Objects decide, and characters only break a tie: a font with 2 objects and 2 characters
    // beats one with 1 object and 14 characters.
    const auto best = std::max_element(usages.begin(), usages.end(), [](const FontUsage& a, const FontUsage& b) {
        return std::pair(a.objectCount, a.charCount) < std::pair(b.objectCount, b.charCount);
    });
    return best == usages.end() ? otherwise : best->name;
}

drawing::FontCollection withMostUsed(drawing::FontCollection fonts, const FontUsages& latin,
                                     const FontUsages& eastAsian)
{
    // A category in which nothing was counted keeps the face that the theme gave it.
    fonts.setLatinFont(mostUsed(latin, fonts.latinFont()));
    fonts.setEastAsianFont(mostUsed(eastAsian, fonts.eastAsianFont()));
    return fonts;
}

} // namespace

HRESULT extractThemeFontScheme(ThemeFontExtractInfo& info, drawing::ThemeFontScheme* scheme,
                               _Presentation* presentation, bool skipTitlesOnTitleSlides)
{
    using namespace FontCategory;
    // Also rejects null pointers, so it must stay ahead of the loop that uses presentation. After
    // a failure info is as it was and no event is sent.
    if (const HRESULT code = presentationThemeFontScheme(presentation, scheme); failed(code))
        return code;
    QElapsedTimer timer;
    timer.start();
    // Starts the usage afresh, so a reused info doesn't mix in the fonts of an earlier call.
    info.usage = {{majorLatin, {}}, {minorLatin, {}}, {majorFarEast, {}}, {minorFarEast, {}}};
    for (_Slide* slide : presentation->slides().range()) {
        ++info.pageCount;
        for (Shape* shape : slide->shapes().range())
            countShape(*shape, skipTitlesOnTitleSlides && isTitleSlide(slide), info);
    }
    scheme->setMajorFont(
        withMostUsed(scheme->majorFont(), info.usage.value(majorLatin), info.usage.value(majorFarEast)));
    scheme->setMinorFont(
        withMostUsed(scheme->minorFont(), info.usage.value(minorLatin), info.usage.value(minorFarEast)));
    // Must be set before the events are posted, as one of them reports it.
    info.elapsedMs = timer.elapsed();
    postExtractFontEvents(info);
    return S_OK;
}
