/*
 * Gives the texts of a slide new faces. applyFonts() first surveys the slide: whether its largest
 * text is in a fixed-width face, and which looks its plain texts and large titles have. Then
 * changeShape() takes each shape, sends tables, charts and group members their own way, and picks
 * the pair for titles or for text by the unit's type and those looks. changeRuns() at last judges
 * run by run. The survey has to come before the first change, since new faces would alter the
 * looks that it compares.
 */
#include "zenpando/theme/colorsfonts/change_font.h"

#include "host/document/charttexts.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/recognition/slidereccontext.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/kept_faces.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/unit_tags.h"

#include <QRegularExpression>
#include <QSet>

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool mayChange(const ChangeFontFlags& flags, bool followsTheme)
{
    return followsTheme ? flags.themeFonts : flags.otherFonts;
}

// In a slide's own face there may be words as well as code.
bool holdsCode(const QString& text)
{
    // One sign is enough: a brace, "()", "://", a closing semicolon, or an option such as "-v"
    // after a space. So "plant(beans) {}" is code by its braces, while "well-known" isn't, as its
    // hyphen follows a letter.
    static const QRegularExpression signs(R"([{}=<>|\\$_^~`]|\(\)|://|;\s*$|(^|\s)-{1,2}\w)",
                                          QRegularExpression::MultilineOption);
    return text.contains(signs);
}

// A word in the theme's face for titles beside others in a face of their own, as Calibri Light beside Calibri: it goes
// with them, or the line would be torn apart.
bool isLikeWordsBeside(const TextRange& whole, const TextRange& word, Font::Script script)
{
    const auto faceOf = [&](const TextRange& run) {
        return script == Font::EastAsian ? run.font().eastAsianName() : run.font().name();
    };
    // Empty unless the word refers to the theme's face for titles; the loop then doesn't run at
    // all.
    const QString own = word.font().themeReference(script) == Font::MajorFont ? faceOf(word) : QString();
    bool isAlike = false;
    // Names are compared by their beginnings, in both directions. Runs without a name are passed
    // over, because any name starts with an empty one.
    for (int number = 1; !own.isEmpty() && number <= whole.runCount() && !isAlike; ++number)
        if (const TextRange other = whole.run(number); other.font().themeReference(script) == Font::OwnFace)
            if (const QString face = faceOf(other); !face.isEmpty())
                isAlike = own.startsWith(face) || face.startsWith(own);
    return isAlike;
}

// Each run is judged by itself, for each script.
HRESULT changeRuns(const ChangeFontFlags& flags, const TextRange& whole, Font::Script script, const QString& name)
{
    if (name.isEmpty())
        return S_OK;
    // Signs of code are sought in the whole text, not in the run: one brace anywhere withdraws the
    // permission from all its runs.
    const bool areWords = flags.fixedWidthWords && !holdsCode(whole.text());
    const auto isKept = [&](const TextRange& run) {
        const QString face = run.font().name();
        return areWords ? isSymbolFace(face) : keepsItsFace(face);
    };
    // Ranges are gathered first and set afterwards, since a change of face could shift the run
    // numbers that the loop counts by.
    std::vector<TextRange> chosen;
    bool isWhole = true;
    for (int number = 1; number <= whole.runCount(); ++number) {
        const TextRange run = whole.run(number);
        const quint32 reference = run.font().themeReference(script);
        // A title in the theme's face for text counts as having a face of its own. With themeFonts
        // off and otherFonts on, a title in "+mn-lt" therefore changes, while one in "+mj-lt"
        // stays.
        const bool followsTheme = reference != Font::OwnFace && !(flags.areTitles && reference == Font::MinorFont);
        const bool changes = !isKept(run) && (mayChange(flags, followsTheme) ||
                                              (!flags.areTitles && isLikeWordsBeside(whole, run, script)));
        const std::vector<TextRange> parts = changes ? withoutGaps(whole.text(), run) : std::vector<TextRange>();
        // Holds only while each run changes in full. A run that is kept has no parts and so ends
        // it, as does a gap that was cut out.
        isWhole = isWhole && parts.size() == 1 && parts.front().length() == run.length();
        chosen.insert(chosen.end(), parts.begin(), parts.end());
    }
    // One range then does for all runs. A text without runs gets here as well, so an empty one
    // takes the face too.
    if (isWhole)
        chosen = {whole};
    for (const TextRange& range : chosen) {
        Font font = range.font();
        // Stops at the first failure; ranges set before it keep the new face.
        if (failed(script == Font::EastAsian ? font.setEastAsianName(name) : font.setName(name)))
            return E_FAIL;
    }
    return S_OK;
}

// Two that stand for one are a single stroke only in a face for Chinese, also between words in such a language.
std::vector<TextRange> dashesAsWideAsSigns(const TextRange& whole)
{
    // The pair must be the whole run, with blanks around it at most. In "问题——" as a single run it
    // isn't found.
    static const QRegularExpression dash(QStringLiteral("^\\s*(\u2014{2}|\u2026{2})\\s*$"));
    std::vector<TextRange> dashes;
    // One name for both scripts is the mark of a dash that is drawn in the East Asian face.
    for (int number = 1; number <= whole.runCount(); ++number)
        if (const TextRange run = whole.run(number);
            run.text().contains(dash) && run.font().name() == run.font().eastAsianName())
            dashes.push_back(run);
    return dashes;
}

HRESULT changeChartElement(const ChangeFontFlags& flags, Shape& chart, charttexts::Element element,
                           const charttexts::Fonts& fonts)
{
    // A face that isn't stated, or begins with "+", counts as following the theme. What may not
    // change is passed on as an empty name.
    const auto changed = [&](const QString& stated, const QString& name) {
        return mayChange(flags, stated.isEmpty() || stated.startsWith('+')) ? name : QString();
    };
    const charttexts::Fonts stated = charttexts::statedFonts(chart, element);
    return charttexts::setFonts(chart, element,
                                {changed(stated.latin, fonts.latin), changed(stated.eastAsian, fonts.eastAsian)});
}

// A text that was read as several units is a list with its headings.
bool holdsSeveralUnits(const Shape& shape, const SlideRecContext* recognition)
{
    const auto* slide = dynamic_cast<const _Slide*>(&shape.page());
    return recognition && slide && recognition->speaksOf(*slide) &&
           recognition->currentUnit().sharedShapes().contains(shape.id());
}

QString unitTypeOf(Shape& shape, const SlideRecContext* recognition)
{
    // A shape that several units share has no type of its own. It falls back on its placeholder:
    // "a" for a title, else "f".
    const QString type =
        holdsSeveralUnits(shape, recognition) ? QString() : readUnitTypeAndTextSubtype(&shape, recognition, true).type;
    return !type.isEmpty() ? type : shape.isTitle() ? QStringLiteral("a") : QStringLiteral("f");
}

bool isTextType(const QString& type)
{
    // These letters count only as the whole type, while "f" and "b" also count at the end of a
    // longer one: "h_b" is text, "h_g" isn't.
    static const QString letters = QStringLiteral("gcelmnopqrstuvw");
    return type.endsWith('f') || type.endsWith('b') || (type.size() == 1 && letters.contains(type)) ||
           isUnitTypeEta(type); // words in a drawing
}

// Texts that look alike, such as the labels of a drawing, get one face, whatever each of them was read as.
using Look = QString;
struct Looks {
    QSet<Look> ofPlainTexts;
    QSet<Look> ofTitles; // in large letters
};

Look lookOf(const TextRange& words)
{
    const Font font = words.font();
    // Only the Latin face, the size and bold make a look; colour, slant and the East Asian face
    // don't.
    return QStringLiteral("%1 %2 %3").arg(font.name()).arg(font.size()).arg(int(font.bold()));
}

Look lookOf(const Shape& shape)
{
    // The first character stands for the whole text here. changeShape() passes the full range
    // instead where it compares with titles.
    return lookOf(shape.textFrame().textRange().characters(0, 1));
}

bool isTitleOfSlide(const Shape& shape, const QString& type)
{
    return type == QLatin1String("a") || shape.isTitle();
}

Looks looksOn(_Slide& slide, const SlideRecContext* recognition)
{
    // On a page 540 high this gives 27: a title of 48 is large, one of 18 isn't.
    constexpr double large = 0.05; // of the page's height
    Looks looks;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (!leaf->hasText())
            continue;
        const QString type = unitTypeOf(leaf->api(), recognition);
        if (isTextType(type))
            looks.ofPlainTexts.insert(lookOf(leaf->api()));
        else if (isTitleOfSlide(leaf->api(), type) &&
                 leaf->api().textFrame().textRange().characters(0, 1).font().size() >= large * slide.size().height())
            looks.ofTitles.insert(lookOf(leaf->api()));
    }
    return looks;
}

// Its largest letters are: then such a face is the deck's, and doesn't mark code.
bool isWrittenInFixedWidth(_Slide& slide)
{
    double largest = 0;
    bool isFixed = false;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (!leaf->hasText())
            continue;
        const Font font = leaf->api().textFrame().textRange().characters(0, 1).font();
        // Strictly larger, so among texts of equal size the first one decides. A slide without
        // text isn't fixed.
        if (font.size() > largest) {
            largest = font.size();
            isFixed = isFixedWidthFace(font.name());
        }
    }
    return isFixed;
}

HRESULT changeShape(const ChangeFontFlags& flags, Shape& shape, const FontCommand& command,
                    const SlideRecContext* recognition, const Looks& looks)
{
    const auto changeText = [&](auto change) {
        return change(flags, shape, command.value(TextEastAsian), command.value(TextLatin));
    };
    if (shape.table())
        return changeText(changeTableFont);
    if (shape.hasChart() == TriTrue)
        return changeText(changeChartFont);
    if (shape.type() == ShapeType::Group) {
        for (Shape* member : shape.groupItems())
            changeShape(flags, *member, command, recognition, looks);
        return S_OK;
    }
    const QString type = unitTypeOf(shape, recognition);
    const bool isHeading = type.endsWith('a');
    const bool hasText = shape.hasTextFrame() == TriTrue;
    // Types that are neither heading nor text, such as "x", keep their faces.
    if (!isHeading && !isTextType(type))
        return S_OK;
    // All of it: a list may only begin with bold words.
    const bool isLikeTitle = hasText && looks.ofTitles.contains(lookOf(shape.textFrame().textRange()));
    // Titles' faces go to a text that looks like a large title throughout, to the slide's title,
    // and to a heading that looks like no plain text. A label "Pump" of type "h_a" beside a "Well"
    // of type "f" in the same look gets the face for text; in larger letters it would get that for
    // titles. hasText is asked before lookOf(), which needs a text frame.
    if (isLikeTitle ||
        (isHeading && (isTitleOfSlide(shape, type) || !hasText || !looks.ofPlainTexts.contains(lookOf(shape))))) {
        ChangeFontFlags ofTitles = flags;
        // A mere heading in the theme's face for text still counts as following the theme, so
        // themeFonts = false spares it.
        ofTitles.areTitles = isLikeTitle || isTitleOfSlide(shape, type);
        return changeTextFont(ofTitles, shape, command.value(TitleEastAsian), command.value(TitleLatin));
    }
    return changeText(changeTextFont);
}

} // namespace

HRESULT changeShapesFont(const ChangeFontFlags& flags, _Slide* slide, const FontCommand& command,
                         const SlideRecContext* recognition)
{
    if (!slide || slide->isFree())
        return E_FAIL;
    return changeLook({slide}, SlideMemory::Fonts, [&] { return applyFonts(flags, *slide, command, recognition); });
}

HRESULT applyFonts(const ChangeFontFlags& given, _Slide& slide, const FontCommand& command,
                   const SlideRecContext* recognition)
{
    // Copied because fixedWidthWords is worked out anew for the slide; what the caller put there
    // is overwritten.
    ChangeFontFlags flags = given;
    flags.fixedWidthWords = isWrittenInFixedWidth(slide);
    const Looks looks = looksOn(slide, recognition);
    for (Shape* shape : slide.shapes().range())
        changeShape(flags, *shape, command, recognition, looks);
    return S_OK;
}

HRESULT changeTextFont(const ChangeFontFlags& flags, Shape& shape, const QString& eastAsian, const QString& latin)
{
    if (shape.hasTextFrame() != TriTrue)
        return S_OK;
    const TextRange whole = shape.textFrame().textRange();
    // Must be found before changeRuns(), which overwrites the names that mark them.
    const std::vector<TextRange> dashes = dashesAsWideAsSigns(whole);
    HRESULT code = changeRuns(flags, whole, Font::EastAsian, eastAsian);
    if (!failed(code))
        code = changeRuns(flags, whole, Font::Latin, latin);
    // A dash that has just got the Latin face is set back to the East Asian one: with "Text East"
    // and "Text" it ends in "Text East". If the Latin face didn't take, the names differ and the
    // dash is left alone.
    for (const TextRange& dash : dashes)
        if (const Font font = dash.font(); !failed(code) && font.name() == latin)
            code = dash.font().setName(font.eastAsianName());
    return code;
}

HRESULT changeTableFont(const ChangeFontFlags& flags, Shape& shape, const QString& eastAsian, const QString& latin)
{
    Table* table = shape.table();
    if (!table)
        return E_FAIL;
    // Rows and columns count from 1, and a place without a cell is skipped. A cell that fails ends
    // the walk, and the rows aren't fitted.
    for (int row = 1; row <= table->rowCount(); ++row)
        for (int column = 1; column <= table->columnCount(); ++column)
            if (Shape* cell = table->cell(row, column))
                if (const HRESULT code = changeTextFont(flags, *cell, eastAsian, latin); failed(code))
                    return code;
    // Only after the last cell, as each new face can alter the height that its row needs.
    return table->fitRows();
}

HRESULT changeChartFont(const ChangeFontFlags& flags, Shape& shape, const QString& eastAsian, const QString& latin)
{
    using charttexts::Element;
    // A pair of empty names is a failure here, whereas changeRuns() accepts an empty name and
    // returns S_OK.
    if ((eastAsian.isEmpty() && latin.isEmpty()) || shape.hasChart() != TriTrue)
        return E_FAIL;
    // The title is judged by the faces stated for itself, apart from the area's. Fonts takes the
    // Latin name first, the reverse of the parameters here.
    if (charttexts::hasTitle(shape))
        if (const HRESULT code = changeChartElement(flags, shape, Element::Title, {latin, eastAsian}); failed(code))
            return code;
    return changeChartElement(flags, shape, Element::Area, {latin, eastAsian});
}
