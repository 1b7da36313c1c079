/*
 * Replaces the faces of texts by references to the theme's heading and text fonts. A scheme is
 * first turned into a table of four strings, each a reference joined to its face, and this table
 * travels down through designs, masters, slides and groups to the single shape. There the shape's
 * tags and placeholder choose the pair of strings, and a text frame, table or chart takes them.
 * Only charts also use the face behind the reference.
 */
#include "zenpando/theme/template/fonts/theme_fonts.h"

#include "host/document/charttexts.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/charts/chartmodel.h"
#include "host/package/nodes.h"
#include "host/package/package.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/kept_faces.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/template/fonts/font_extraction.h"

#include <QRegularExpression>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Splits a value of the table: of "+mj-ltCarlito" the first six characters are the reference and
// the rest is the face.
constexpr int referenceLength = 6;

bool isReference(const QString& name)
{
    return name.startsWith("+mj-") || name.startsWith("+mn-");
}

// A plain face, without a reference in front, passes through whole.
QString referenceIn(const QString& value)
{
    return isReference(value) ? value.left(referenceLength) : value;
}

HRESULT setChartElementFonts(Shape& chart, charttexts::Element element, const QString& latin, const QString& eastAsian)
{
    if (latin.isEmpty() || eastAsian.isEmpty())
        return E_FAIL;
    // Each script is judged by itself: one that already states a reference gets an empty name, the
    // other gets the new one.
    const charttexts::Fonts stated = charttexts::statedFonts(chart, element);
    return charttexts::setFonts(chart, element,
                                {isReference(stated.latin) ? QString() : referenceIn(latin),
                                 isReference(stated.eastAsian) ? QString() : referenceIn(eastAsian)});
}

// Faces that have the signs of all scripts set typographic quotes and apostrophes as wide as ideographs.
bool isTornInWideFace(const Shape& chart)
{
    static const QRegularExpression wideSigns(QStringLiteral("[\u2018\u2019\u201C\u201D\u2026]")),
        ideographs(QStringLiteral("[\u2E80-\uD7FF\uF900-\uFAFF\uFF00-\uFFEF]"));
    // Without a part both searches find nothing, and the empty text counts as not torn.
    const package::Part* part = chart::partOf(chart);
    QString words;
    for (const char* kind : {"c:v", "a:t"})
        for (const pugi::xml_node one : part ? package::findNamed(part->root(), kind) : std::vector<pugi::xml_node>())
            words += QString::fromUtf8(one.child_value());
    // "The farm’s shop" alone gives true. With one ideograph anywhere in the chart the result is
    // false.
    return words.contains(wideSigns) && !words.contains(ideographs);
}

HRESULT tableOf(_Presentation& presentation, ThemeFontTable& table)
{
    drawing::ThemeFontScheme scheme;
    const HRESULT code = presentationThemeFontScheme(&presentation, &scheme);
    // Runs also when no scheme was found, and then fills the table from a default one. Callers
    // must look at the code before they use the table.
    buildThemeFontTable(scheme, table);
    return code;
}

} // namespace

void buildThemeFontTable(const drawing::ThemeFontScheme& scheme, ThemeFontTable& table)
{
    table.insert(FontCategory::majorLatin, "+mj-lt" + scheme.majorFont().latinFont());
    table.insert(FontCategory::minorLatin, "+mn-lt" + scheme.minorFont().latinFont());
    table.insert(FontCategory::majorFarEast, "+mj-ea" + scheme.majorFont().eastAsianFont());
    table.insert(FontCategory::minorFarEast, "+mn-ea" + scheme.minorFont().eastAsianFont());
}

HRESULT presentationThemeFontScheme(_Presentation* presentation, drawing::ThemeFontScheme* scheme)
{
    if (!presentation || !scheme)
        return E_INVALIDARG;
    // Slides are numbered from 1 here, whereas the indexes for applyThemeFontsToSlides start at 0.
    _Slide* first = presentation->slides().item(1);
    const drawing::ThemeFontScheme* found = first ? first->themeAgent().fontScheme() : nullptr;
    // Up to here the caller's scheme is untouched, so it changes only on success.
    if (!found)
        return E_FAIL;
    *scheme = *found;
    return S_OK;
}

HRESULT applyThemeFonts(_Presentation& presentation, bool skipTitlesOnTitleSlides)
{
    ThemeFontTable table;
    if (const HRESULT code = tableOf(presentation, table); failed(code))
        return code;
    // The results for designs and shapes are dropped. S_OK therefore says that the theme had a
    // scheme, not that each shape took its fonts.
    applyThemeFontsToDesigns(presentation.designs(), table);
    for (_Slide* slide : presentation.slides().range())
        applyThemeFontsToShapes(slide->shapes(), table, skipTitlesOnTitleSlides && isTitleSlide(slide));
    return S_OK;
}

HRESULT applyThemeFontsToSlides(_Presentation& presentation, const std::vector<int>& slideIndexes)
{
    // The fonts come from the first slide even when that slide isn't in the list.
    ThemeFontTable table;
    if (const HRESULT code = tableOf(presentation, table); failed(code))
        return code;
    const Slides& slides = presentation.slides();
    for (_Slide* slide :
         slideIndexes.empty() ? slides.range() : slides.range(QVector<int>(slideIndexes.begin(), slideIndexes.end())))
        applyThemeFontsToShapes(slide->shapes(), table, false);
    return S_OK;
}

HRESULT followThemeFonts(const std::vector<_Slide*>& slides)
{
    // Has to be taken before the fonts change, since keepTextsReadable compares each slide with
    // its earlier state.
    std::vector<TextContrasts> before; // a word that goes to another line may leave its card
    for (_Slide* slide : slides)
        before.emplace_back(*slide);
    HRESULT code = changeLook(slides, SlideMemory::Fonts, [&] {
        for (_Slide* slide : slides)
            if (const drawing::ThemeFontScheme* fonts = slide->themeAgent().fontScheme()) {
                // Built anew for each slide, because slides of different designs have different
                // schemes. A slide without a scheme keeps its fonts.
                ThemeFontTable table;
                buildThemeFontTable(*fonts, table);
                applyThemeFontsToShapes(slide->shapes(), table, false);
            }
        return S_OK;
    });
    // before[i] belongs to slides[i], which is why slides without a scheme got an entry too. The
    // first failure, also that of the change itself, ends the loop and is returned.
    for (size_t i = 0; i < slides.size() && !failed(code); ++i)
        if (const HRESULT seen = keepTextsReadable(*slides[i], before[i]); failed(seen))
            code = seen;
    return code;
}

HRESULT applyThemeFontsToDesigns(Designs& designs, const ThemeFontTable& table)
{
    // Walks a copy of the list, so the loop doesn't depend on the design's own list staying as it
    // is.
    for (_Master* master : std::vector(designs.masters()))
        applyThemeFontsToMaster(*master, table);
    return S_OK;
}

HRESULT applyThemeFontsToMaster(_Master& master, const ThemeFontTable& table)
{
    // Tested before the shapes are reached. The loop over the designs ignores this result and goes
    // on to the next master.
    if (master.isFree())
        return E_FAIL;
    applyThemeFontsToShapes(master.shapes(), table, false);
    for (CustomLayout* layout : std::vector(master.layouts()))
        applyThemeFontsToShapes(layout->shapes(), table, false);
    return S_OK;
}

HRESULT applyThemeFontsToShapes(Shapes& shapes, const ThemeFontTable& table, bool skipTitleUnits)
{
    for (Shape* shape : shapes.range())
        applyThemeFontsToShape(*shape, table, skipTitleUnits);
    return S_OK;
}

HRESULT applyThemeFontsToShape(Shape& shape, const ThemeFontTable& table, bool skipTitleUnits)
{
    const QString type = shape.tags().value(TagKey::unitType);
    // A type such as "l_h_i" with the subtype "d" gets fonts like a text. With another subtype, or
    // as a bare "i", the shape is left alone, and so are the members of such a group.
    const bool isItemNumber = type.endsWith("_i") && shape.tags().value(TagKey::unitSubType) == "d";
    if ((skipTitleUnits && isTitleUnitType(type)) || (type.endsWith('i') && !isItemNumber))
        return S_OK;

    // Either sign is enough, so a title placeholder without a tag gets the heading fonts too. It
    // isn't skipped with the title units, though, as that test looks at the tag alone.
    const bool isTitle = isTitleUnitType(type) || shape.placeholderType() == int(PlaceholderType::Title);
    const QString latin = table.value(isTitle ? FontCategory::majorLatin : FontCategory::minorLatin);
    const QString eastAsian = table.value(isTitle ? FontCategory::majorFarEast : FontCategory::minorFarEast);
    if (shape.hasChart() == TriTrue)
        return setChartThemeFonts(shape, latin, eastAsian);
    if (shape.type() != ShapeType::Group)
        return setTextFrameThemeFonts(shape, latin, eastAsian);
    // Members are judged by their own tags, and a title among them is never skipped.
    for (Shape* member : shape.groupItems())
        applyThemeFontsToShape(*member, table, false);
    return S_OK;
}

HRESULT setTextFrameThemeFonts(Shape& shape, const QString& latin, const QString& eastAsian)
{
    if (latin.isEmpty() || eastAsian.isEmpty())
        return E_FAIL;
    if (const Table* table = shape.table()) {
        // Each cell comes back through this method as a shape of its own. A cell that fails
        // doesn't keep the next ones from being set.
        for (int row = 1; row <= table->rowCount(); ++row)
            for (int column = 1; column <= table->columnCount(); ++column)
                if (Shape* cell = table->cell(row, column))
                    setTextFrameThemeFonts(*cell, latin, eastAsian);
        return S_OK;
    }
    if (shape.hasTextFrame() != TriTrue)
        return E_FAIL;
    const TextRange whole = shape.textFrame().textRange();
    // Stands before the Latin test because that one may return. A text whose Latin letters follow
    // the theme already can still have an East Asian face of its own.
    if (whole.font().themeReference(Font::EastAsian) == Font::OwnFace)
        whole.font().setEastAsianName(referenceIn(eastAsian));
    if (whole.font().themeReference(Font::Latin) != Font::OwnFace)
        return S_OK;
    // Spares runs in a face of signs such as Symbol, whose letters would otherwise turn into other
    // characters.
    setLatinFace(whole, referenceIn(latin));
    // Comes after the words have their new face, which the numbers are to share.
    return giveNumbersTheFaceOfWords(*shape.drawing().textBody());
}

HRESULT setChartThemeFonts(Shape& chart, const QString& latin, const QString& eastAsian)
{
    using charttexts::Element;
    // The result for the title is dropped, and the area alone decides what is returned.
    if (charttexts::hasTitle(chart))
        setChartElementFonts(chart, Element::Title, latin, eastAsian);
    // Sets references first, then mostly puts the plain East Asian face over the Latin one:
    // "+mn-eaCarlito" leaves "Carlito". A second call finds that plain name, sets the reference
    // again and ends with the same fonts.
    const HRESULT code = setChartElementFonts(chart, Element::Area, latin, eastAsian);
    // Labels have one font for all scripts, so it is the one that has them all.
    return failed(code) || isTornInWideFace(chart)
               ? code
               : charttexts::setFonts(chart, Element::Area, {eastAsian.mid(referenceLength), {}});
}
