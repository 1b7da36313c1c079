/*
 * Translates a template's structure code into an animation class and sorts shapes by what they
 * hold. A shape's kind comes from its unit type, its text, its placeholder type or its fill, in
 * that order of checks; text is then sorted by the number, indents and display width of its
 * paragraphs. The kinds of several shapes are summed up as texts, pictures or a mix.
 */
#include "zenpando/effects/animation/engine/structure_codes.h"

#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QHash>
#include <QStringList>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

AnimationClass animationClassOfStructureCode(const QString& code)
{
    using namespace animation_class;
    // The table is built once, on the first call. Codes must match in full: "1_2_3_2" and
    // "1_2_3_2_1" are two classes, and "1_2_3" is none.
    static const QHash<QString, AnimationClass> classes = {
        {"1_1_1_1", WithShadow},
        {"1_2_2_2", OneByOne},
        {"1_2_3_2", ThenStepBack},
        {"1_2_3_2_1", StressInTurn},
        {"1_9_2_2", AllWithOneClick},
        {"1_3_2_3", GatherGrowing},
        {"1_4_2_3", GatherShrinking},
        {"1_5_2_2", AnswerToClicks},
        {"1_5_3_2", GrowOnClicks},
        {"1_2_4_5_2", FadeByLines},
        {"1_2_4_6_2", WipeByLines},
        {"1_2_4_7_2", RiseByLines},
        {"1_9_4_6_2", LinesWithoutClicks},
        {"1_7_3_2", TakeTurns},
        {"1_2_5_1", Cards},
        {"1_5_5_1", Marks},
        {"1_7_6_3", SwapPictures},
        {"2_6_3", LightUpInTurn},
        {"2_6_3_4", LightUpAmongDimmed},
        {"2_6_2", ComeInTurn},
        {"0_8_2", TitleFirst},
        {"0_8_4_8", ColouredEchoes},
        {"0_8_4_9", Letters},
        {"0_8_4_10", Echoes},
        {"0_8_1_1", Pen},
        {"0_8_1_3", LeaderFirst},
        {"0_3_2_3", GatherFromStart},
        {"0_9_1", AllFromStart},
        {"0_10_2", LineUp},
        {"0_11_7", CountSeconds},
        {"0_11_2_2", CountUp},
    };
    return classes.value(code, noAnimationClass);
}

// Two Latin letters and one Chinese character make 4. Characters outside the ranges below, such as
// tabs, add nothing, and a null character ends the count.
int textDisplayWidth(const QString& text)
{
    int width = 0;
    for (const QChar letter : text) {
        const char16_t code = letter.unicode();
        if (code == 0)
            break;
        // Chinese characters, full-width forms and the ideographic space take two columns.
        if ((code >= 0x4E00 && code <= 0x9FA5) || (code >= 0xFF01 && code <= 0xFF5F) || code == 0x3000)
            width += 2;
        else if (code >= 0x20 && code <= 0x7E)
            ++width;
    }
    return width;
}

namespace
{

// Reached by 14 Chinese characters or 28 Latin letters.
constexpr int wide = 28; // in units of textDisplayWidth

// People indent with tabs and blanks as well as with levels.
int indentOf(const QString& text, int level)
{
    const auto firstOther = std::find_if(text.begin(), text.end(), [](QChar letter) { return letter != u'\t'; });
    const int tabs = int(firstOther - text.begin());
    // Each leading tab counts as a level, but leading blanks add one at most, however many there
    // are. Two tabs at level 0 give 2.
    return level + tabs + (text.startsWith(QLatin1String("  ")) ? 1 : 0);
}

} // namespace

// Only paragraphs without indent count as top ones, while the first paragraph's width is taken
// even if it is indented. A body without paragraphs has no top one and ends as NarrowPoints.
ContentKind textContentKind(drawing::AbstractShape* shape)
{
    text::TextBody* body = getShapeTextBody(shape);
    if (!body)
        return ContentKind::Other;
    int firstWidth = 0;
    int topWidth = 0;
    int topCount = 0;
    bool isIndented = false;
    for (int number = 0; number < body->paragraphCount(); ++number) {
        const text::TextSpan span = body->paragraph(number);
        const QString text = body->text(span.start, span.length - 1); // without its mark
        // Levels start at 1 here, so the first one becomes an indent of 0.
        const int indent = indentOf(text, ParagraphFormat(body, span.start, span.length).level() - 1);
        const int width = textDisplayWidth(text);
        if (number == 0)
            firstWidth = width;
        isIndented = isIndented || indent > 0;
        if (indent > 0)
            continue;
        topWidth = std::max(topWidth, width);
        ++topCount;
    }
    // Widths of 10 and 30 without indents start narrow but reach 30 at the top, which gives
    // MixedPoints; 30 and 10 give WidePoints.
    const bool startsWide = firstWidth >= wide;
    if (topCount == 1) {
        if (isIndented)
            return startsWide ? ContentKind::WideTree : ContentKind::NarrowTree;
        return topWidth >= wide ? ContentKind::WideParagraph : ContentKind::NarrowParagraph;
    }
    if (isIndented)
        return startsWide ? ContentKind::WideOutline : ContentKind::NarrowOutline;
    if (startsWide)
        return ContentKind::WidePoints;
    return topWidth >= wide ? ContentKind::MixedPoints : ContentKind::NarrowPoints;
}

ContentKind shapeContentKind(Shape* shape)
{
    if (!shape || shape->isFree())
        return ContentKind::None;
    // This goes first, so that a graphic with text in it is not taken for text.
    if (KBeautifyShapeUnit(shape).isTypePrefixGraphic())
        return ContentKind::Other;
    drawing::AbstractShape& drawn = shape->drawing();
    if (drawn.hasText())
        return textContentKind(&drawn);
    if (drawn.isPicture())
        return ContentKind::Picture;
    // The shape has no text and is no picture by now, so a placeholder is judged by its type
    // alone.
    if (shape->isPlaceholder()) {
        constexpr int lastWithText = 7;
        constexpr int pictureType = 18;
        const int type = shape->placeholderType();
        if (type >= 1 && type <= lastWithText)
            return textContentKind(&drawn);
        return type == pictureType ? ContentKind::Picture : ContentKind::Other;
    }
    // With neither fill nor line there is nothing to see but text, so the shape is treated as a
    // text box even while it is empty.
    if (!shape->fillFormat().visible() && !shape->lineFormat().visible())
        return textContentKind(&drawn);
    return shape->fill().type() == int(drawing::FillType::Picture) ? ContentKind::Picture : ContentKind::Other;
}

ListContent shapeListContentKind(const DrawingShapes& shapes)
{
    if (shapes.empty())
        return ListContent::None;
    bool texts = false;
    bool pictures = false;
    for (drawing::AbstractShape* shape : shapes) {
        const ContentKind kind = shapeContentKind(getApiShape(shape));
        // The comparison relies on the numbers of ContentKind; a new order there changes what
        // counts as text.
        if (int(kind) <= int(ContentKind::NarrowParagraph))
            texts = true;
        else if (kind == ContentKind::Picture)
            pictures = true;
        else
            return ListContent::Mixed;
    }
    if (texts && pictures)
        return ListContent::Mixed;
    return pictures ? ListContent::Pictures : ListContent::Texts;
}

bool isHeadItemUnitType(const QString& unitType)
{
    const QStringList parts = unitType.split(QLatin1Char('_'));
    // The last part but one decides: "l_h_t" is asked for its "h". Fewer than three parts never
    // match.
    return parts.size() >= 3 && isUnitTypeH(parts[parts.size() - 2]);
}
