#include "zenpando/beautify/apply/layout/unit_text.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textframe.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"
#include "zenpando/beautify/apply/layout/own_lists.h"
#include "zenpando/beautify/apply/layout/unit_paragraphs.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/recognition/templatetextformatter.h"
#include "zenpando/document/shapes/kept_faces.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <QRegularExpression>

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using text::PropertySet;
using text::PropertyValue;

namespace
{

using Paragraphs = std::vector<UnitParagraph>;

const std::vector<quint32> emphasisProperties = {text::RunBold,    text::RunItalic,    text::RunUnderline,
                                                 text::RunStrike,  text::RunFill,      text::RunOutline,
                                                 text::RunSpacing, text::RunHighlight, text::RunEffects};

const std::vector<quint32> markingProperties = {text::RunBold,   text::RunItalic, text::RunUnderline,
                                                text::RunStrike, text::RunFill,   text::RunHighlight};

int levelOf(const UnitParagraph& paragraph)
{
    return paragraphLevel(paragraph.format);
}

bool hasBullet(const PropertySet& paragraph)
{
    return paragraphBulletKind(paragraph) != BulletNone;
}

int highestLevel(const Paragraphs& paragraphs)
{
    int level = paragraphLevelCount;
    for (const UnitParagraph& paragraph : paragraphs)
        level = std::min(level, levelOf(paragraph));
    return level;
}

void moveToLevel(Paragraphs& paragraphs, int highest)
{
    const int now = highestLevel(paragraphs);
    for (UnitParagraph& paragraph : paragraphs)
        paragraph.format.setLevel(std::min(levelOf(paragraph) - now + highest, paragraphLevelCount - 1));
}

bool isHeadingOf(const KPandoBeautifyUnit& heading, const KPandoBeautifyUnit& unit)
{
    return heading.isUnitTypeAOrB() && !unit.isUnitTypeAOrB() && !heading.parentFullUnitId().isEmpty() &&
           heading.parentFullUnitId() == unit.parentFullUnitId();
}

// Each source begins on the highest level, but for the text of a heading that came along, and for points below the
// sentence that leads to them. Events follow each other without marks.
Paragraphs readSources(const Units& sources, const KPandoBeautifyUnit& place, ApplyState& state)
{
    const bool makeList = sources.size() > 1 && isTextUnitType(place.unitTypeLetter()) && !state.joinsEvents();
    const bool hasLead = makeList && sources.front()->parentFullUnitId().isEmpty();
    Paragraphs all;
    int leadLevel = paragraphLevelCount;
    for (auto source = sources.begin(); source != sources.end(); ++source) {
        Paragraphs own = readUnitParagraphs(**source, makeList, state.taken);
        if (hasLead && source == sources.begin())
            leadLevel = highestLevel(own);
        const bool hasHeading = !state.joinsEvents() && std::any_of(sources.begin(), source, [&](const auto* other) {
            return isHeadingOf(*other, **source);
        });
        const bool isBelowLead = hasLead && !all.empty() && !own.empty() && own.front().shape == all.front().shape &&
                                 highestLevel(own) > leadLevel;
        moveToLevel(own, int(hasHeading) + int(isBelowLead));
        all.insert(all.end(), own.begin(), own.end());
    }
    return all;
}

OutlineType outlineTypeOf(const Paragraphs& paragraphs, const ApplyState& state)
{
    std::array<int, paragraphLevelCount> counts{};
    for (const UnitParagraph& paragraph : paragraphs)
        counts[size_t(levelOf(paragraph))] += paragraph.stretches.empty() ? 0 : 1;
    const OutlineType type = outlineTypeFromCounts(counts[0], counts[1], counts[2]);
    return type == OutlineType::OneOne && !state.hasHeadedLines ? OutlineType::OneMulti : type;
}

// An item of a diagram whose heading and sentence share one place.
bool isHeadedLine(const Units& sources, const Paragraphs& paragraphs, const KPandoBeautifyUnit& place)
{
    return sources.size() == 2 && paragraphs.size() == 2 && isHeadingOf(*sources[0], *sources[1]) &&
           !place.parentFullUnitId().isEmpty();
}

bool hadBullet(const UnitParagraph& paragraph)
{
    const text::TextBody& body = *paragraph.shape->drawing().textBody();
    return !paragraph.stretches.empty() && hasBullet(body.paragraphProperties(paragraph.stretches.front().start));
}

// Their lines are names, dates and places.
bool standsOnCover(const KPandoBeautifyUnit& unit)
{
    static const QStringList kinds{"title", "sectionTitle", "endPage"};
    return unit.shape() && kinds.contains(unit.shape()->page().tags().value(TagKey::slideType));
}

enum class Structure {
    Heading, // every paragraph looks like the template's first
    Prose,   // the template's look without its bullets
    AsTemplate,
    List
};

Structure structureOf(const Units& sources, const Paragraphs& paragraphs, const KPandoBeautifyUnit& place,
                      const TextLook& look, const ApplyState& state)
{
    constexpr size_t shortestPlainList = 4;
    const KPandoBeautifyUnit& first = *sources.front();
    if (isHeadedLine(sources, paragraphs, place) && // other items of the diagram have no marks
        (state.hasHeadedLines || !hadBullet(paragraphs.back())))
        return Structure::Prose;
    if (!isTextUnitType(place.unitTypeLetter()) || (sources.size() == 1 && !isTextUnitType(first.unitTypeLetter())))
        return Structure::Heading;

    const bool showsStructure = std::any_of(paragraphs.begin() + 1, paragraphs.end(), [&](const UnitParagraph& one) {
        return hasBullet(one.format) || levelOf(one) != levelOf(paragraphs.front());
    });
    if (showsStructure)
        return Structure::List;
    if (first.extInfoState() == ExtInfoState::None && !first.hasTextHost())
        return Structure::AsTemplate;

    const bool expectsList = look.size() > 1 && std::any_of(look.begin(), look.end(), [](const ParagraphLook& one) {
                                 return hasBullet(one.paragraph);
                             });
    const bool joinsItems = sources.size() > 1 && !first.parentFullUnitId().isEmpty();
    const bool isList = (paragraphs.size() >= shortestPlainList && !standsOnCover(place)) ||
                        (paragraphs.size() > 1 && (expectsList || joinsItems));
    return isList ? Structure::List : Structure::Prose;
}

void dropBullet(PropertySet& paragraph)
{
    paragraph.setBulletKind(BulletNone);
    paragraph.set(text::LeftIndent, 0);
    paragraph.set(text::FirstLineIndent, 0);
}

// A line that leads to a list, or heads a part of it, is none of its points.
void keepPlainLines(TextLook& formats, const Paragraphs& paragraphs)
{
    if (std::ranges::none_of(paragraphs, [](const UnitParagraph& one) { return hasBullet(one.format); }))
        return;
    for (size_t i = 0; i < formats.size(); ++i)
        if (levelOf(paragraphs[i]) == 0 && !hasBullet(paragraphs[i].format))
            dropBullet(formats[i].paragraph);
}

// A number that was typed before a point is its mark.
void leaveMarksToNumbers(TextLook& formats, const Paragraphs& paragraphs)
{
    static const QRegularExpression number(QStringLiteral("^\\s*\\d+[.)、．）](?!\\d)"));
    for (size_t i = 0; i < formats.size(); ++i) {
        if (paragraphs[i].stretches.empty() || !hasBullet(formats[i].paragraph) || hadBullet(paragraphs[i]))
            continue;
        const text::TextSpan& first = paragraphs[i].stretches.front();
        if (paragraphs[i].shape->drawing().textBody()->text(first.start, first.length).contains(number))
            dropBullet(formats[i].paragraph);
    }
}

// An item that stands in a place of its own: its first line needs no mark, least of all beside the design's number.
bool isHeadedItem(const Units& sources, const Paragraphs& paragraphs, const KPandoBeautifyUnit& place)
{
    const QString item = sources.front()->parentFullUnitId();
    return !item.isEmpty() && !place.parentFullUnitId().isEmpty() && levelOf(paragraphs.front()) == 0 &&
           std::all_of(sources.begin(), sources.end(), [&](auto* one) { return one->parentFullUnitId() == item; }) &&
           std::none_of(paragraphs.begin() + 1, paragraphs.end(), [](auto& one) { return levelOf(one) == 0; });
}

// The template's first paragraph. A title that counts keeps its number.
ParagraphLook plainLook(ParagraphLook model, const PropertySet& user, Structure structure, bool isTitle)
{
    if (structure == Structure::Prose && hasBullet(model.paragraph))
        dropBullet(model.paragraph);
    if (isTitle && user.bulletKind() == BulletNumbered && model.paragraph.bulletKind() != BulletNumbered)
        copyBullet(user, model.paragraph);
    return model;
}

// One for each paragraph.
TextLook adoptTemplateFormats(ApplyState& state, const Units& sources, const Paragraphs& paragraphs,
                              const KPandoBeautifyUnit& place, const TextLook& look, Structure structure)
{
    TemplateTextFormatter formatter(
        look, structure == Structure::List ? std::optional(outlineTypeOf(paragraphs, state)) : std::nullopt,
        {[&state] { return state.textUnitReferenceFile(); }, shapeTextPartId(sources.front()->shape())});
    TextLook formats;
    for (const UnitParagraph& paragraph : paragraphs) {
        const PropertySet& user = paragraph.format;
        ParagraphLook format =
            structure == Structure::List || structure == Structure::AsTemplate
                ? ParagraphLook{formatter.formatParagraphFromTemplate(user), formatter.runFormat(user)}
                : plainLook(look.front(), user, structure, isTitleUnitType(sources.front()->unitType()));
        format.paragraph.set(text::RightToLeft, int(user.get(text::RightToLeft) > 0));
        KTextPropBase::ClearProps(format.run, ownRunProperties);
        // Texts of the deck may lean, or have black marks, where neither the template's nor the user's do.
        if (state.look == ShapeRange::TargetLook && !place.shape()->isPlaceholder()) {
            for (const quint32 id : {text::RunBold, text::RunItalic, text::RunUnderline, text::RunStrike})
                if (!format.run.isOwn(id))
                    format.run.set(id, 0);
            if (hasBullet(format.paragraph) && std::ranges::none_of(look, [](const ParagraphLook& one) {
                    return one.paragraph.isOwn(text::BulletColor);
                })) {
                format.paragraph.clear(text::BulletColor);
                format.paragraph.set(text::BulletColorFollows, 1);
            }
        }
        if (state.keepsEmphasis)
            KTextPropBase::ClearProps(format.run, emphasisProperties);
        formats.push_back(std::move(format));
    }
    return formats;
}

PropertyValue valueOf(const PropertySet& run, quint32 id)
{
    const PropertyValue* value = run.find(id);
    return value ? *value : PropertyValue(0);
}

// Black letters are black, whether by the theme's name or by hand.
bool looksLike(const PropertyValue& one, const PropertyValue& other, const Shape& shape)
{
    const auto* fill = std::get_if<drawing::Fill>(&one);
    const auto* same = std::get_if<drawing::Fill>(&other);
    const auto isPlain = [](const drawing::Fill* each) { return each && each->kind() == drawing::FillType::Solid; };
    const auto seen = [&](const drawing::Fill* each) {
        return each->color().toRgb(shape.page().themeAgent().interpreter());
    };
    return one == other || (isPlain(fill) && isPlain(same) && seen(fill) == seen(same));
}

// Calls back for each run of a stretch, with what it holds of it.
template<class Callback>
void visitRuns(const text::TextBody& body, const text::TextSpan& stretch, Callback callback)
{
    const int end = stretch.start + stretch.length;
    for (int start = stretch.start; start < end;) {
        const text::TextSpan run = body.run(body.runAt(start));
        const int length = std::max(1, std::min(end, run.start + run.length) - start);
        callback(text::TextSpan{start, length}, body.runProperties(start));
        start += length;
    }
}

bool isColoredFill(const PropertyValue& value, const Shape& shape)
{
    const auto* fill = std::get_if<drawing::Fill>(&value);
    return fill && fill->kind() == drawing::FillType::Solid &&
           isColored(fill->color().toRgb(shape.page().themeAgent().interpreter()));
}

// How the letters look: that gives way to the template's look, while words that stand out go on doing so.
using UsualMarks = std::map<quint32, PropertyValue>;

// Words in a colour stand out from plain ones, however many they are. Without such it is usual itself.
PropertyValue plainColorBeside(const PropertyValue& color, const Paragraphs& paragraphs)
{
    constexpr double leastShare = 0.05;
    PropertyValue plain = color;
    int letters = 0, plainLetters = 0;
    for (const UnitParagraph& paragraph : paragraphs)
        for (const text::TextSpan& stretch : paragraph.stretches) {
            const text::TextBody& body = *paragraph.shape->drawing().textBody();
            visitRuns(body, stretch, [&](const text::TextSpan& span, const PropertySet& run) {
                const int length = body.text(span.start, span.length).trimmed().size();
                letters += length;
                if (length == 0 || run.isOwn(text::RunFill) ||
                    isColoredFill(valueOf(run, text::RunFill), *paragraph.shape))
                    return;
                plainLetters += length;
                plain = valueOf(run, text::RunFill);
            });
        }
    return plainLetters > leastShare * letters ? plain : color;
}

UsualMarks usualMarksOf(const Paragraphs& paragraphs)
{
    constexpr double nearlyAll = 0.9;
    UsualMarks usual;
    for (const quint32 id : markingProperties) {
        std::vector<std::pair<PropertyValue, int>> counts;
        int letters = 0;
        for (const UnitParagraph& paragraph : paragraphs)
            for (const text::TextSpan& stretch : paragraph.stretches)
                visitRuns(*paragraph.shape->drawing().textBody(), stretch, [&](auto span, const PropertySet& run) {
                    const PropertyValue value = valueOf(run, id);
                    const auto known = std::ranges::find_if(
                        counts, [&](const auto& one) { return looksLike(one.first, value, *paragraph.shape); });
                    (known == counts.end() ? counts.emplace_back(value, 0) : *known).second += span.length;
                    letters += span.length;
                });
        if (counts.empty())
            continue;
        const auto& [most, count] = *std::ranges::max_element(counts, {}, &std::pair<PropertyValue, int>::second);
        const bool isMark = std::holds_alternative<int>(most); // also where half of the words are bold
        // Letters that lean do so because someone wanted it.
        const bool isUsual = count >= nearlyAll * letters && id != text::RunItalic;
        usual[id] = isMark && !isUsual ? PropertyValue(0) : most;
    }
    if (const auto color = usual.find(text::RunFill);
        color != usual.end() && isColoredFill(color->second, *paragraphs.front().shape))
        color->second = plainColorBeside(color->second, paragraphs);
    return usual;
}

// A grey that all words of a text have marks none of them, whatever stands beside it now.
bool isGreyThroughout(const text::TextBody& text, const PropertyValue& color)
{
    const auto* fill = std::get_if<drawing::Fill>(&color);
    const Shape& shape = text.owner().api();
    if (!fill || fill->kind() != drawing::FillType::Solid || isColoredFill(color, shape))
        return false;
    bool isAlike = true;
    visitRuns(text, {0, text.length()}, [&](const text::TextSpan& span, const PropertySet& run) {
        isAlike = isAlike && (text.text(span.start, span.length).trimmed().isEmpty() ||
                              looksLike(valueOf(run, text::RunFill), color, shape));
    });
    return isAlike;
}

HRESULT markWords(text::TextBody& body, int start, const text::TextBody& source, const text::TextSpan& stretch,
                  const UsualMarks& usual)
{
    const Shape& shape = source.owner().api();
    HRESULT code = S_OK;
    visitRuns(source, stretch, [&](const text::TextSpan& span, const PropertySet& run) {
        PropertySet marks;
        for (const auto& [id, value] : usual)
            if (const PropertyValue own = valueOf(run, id);
                run.has(id) && !looksLike(own, value, shape) && !isGreyThroughout(source, own))
                marks.put(id, own);
        for (const quint32 id : {text::RunLatinFace, text::RunSymbolFace})
            if (isSymbolFace(run.text(id)))
                marks.setText(id, run.text(id));
        if (succeeded(code) && !marks.own().empty())
            code = body.apply(marks, start + span.start - stretch.start, span.length);
    });
    return code;
}

// Into the empty paragraph at this position.
HRESULT writeParagraph(text::TextBody& body, int start, const UnitParagraph& paragraph, const ParagraphLook& format,
                       const UsualMarks& usual)
{
    std::vector<int> starts; // of the stretches
    const text::TextBody& source = *paragraph.shape->drawing().textBody();
    const int lengthBefore = body.length();
    const auto end = [&] { return start + body.length() - lengthBefore; };
    for (const text::TextSpan& stretch : paragraph.stretches) {
        const bool needsBlank = end() > start && source.text(stretch.start, 1).front().script() != QChar::Script_Han;
        HRESULT code = needsBlank ? body.insert(end(), QStringLiteral(" ")) : S_OK;
        starts.push_back(end());
        if (succeeded(code))
            code = body.insertCopy(end(), source, stretch);
        if (failed(code))
            return code;
    }
    HRESULT code = body.apply(format.paragraph, start, 1, clearMissingValues);
    if (succeeded(code))
        code = body.apply(format.run, start, end() - start + 1, clearMissingValues);
    for (size_t i = 0; succeeded(code) && i < starts.size(); ++i)
        code = markWords(body, starts[i], source, paragraph.stretches[i], usual);
    return code;
}

HRESULT writeText(text::TextBody& body, const Paragraphs& paragraphs, const TextLook& formats, const UsualMarks& usual)
{
    HRESULT code = body.setText(QString(int(paragraphs.size()) - 1, QChar::CarriageReturn));
    for (size_t i = 0; succeeded(code) && i < paragraphs.size(); ++i)
        code = writeParagraph(body, body.paragraph(int(i)).start, paragraphs[i], formats[i], usual);
    return code;
}

// Bullets don't stand in the middle of a line. When a whole document is beautified, nor does a text of several lines.
HRESULT alignList(text::TextBody& body, const TextLook& formats, bool alignsProse)
{
    const bool hasBullets = formats.size() > 1 && std::any_of(formats.begin(), formats.end(),
                                                              [](const auto& one) { return hasBullet(one.paragraph); });
    const int alignment = formats.front().paragraph.get(text::ParagraphAlignment);
    if (alignment == AlignRight || alignment <= AlignLeft ||
        !(hasBullets || (alignsProse && body.layout().lineCount() > 1)))
        return S_OK;
    return ParagraphFormat(&body, 0, body.length()).setAlignment(AlignLeft);
}

// As clear on the deck's page as its plain text, which may have a hue.
bool isClearOnPage(const PropertyValue& ink, const PropertyValue& plain, const Shape& shape)
{
    const auto distance = [&](const PropertyValue& one) {
        const auto& interpreter = shape.page().themeAgent().interpreter();
        const auto* fill = std::get_if<drawing::Fill>(&one);
        return fill ? std::abs(colorLuminance(fill->color().toRgb(interpreter)) -
                               colorLuminance(drawing::Color(drawing::Color::Background1).toRgb(interpreter)))
                    : 0;
    };
    return distance(ink) >= distance(plain);
}

// A remark in a colour stands out on its card, too.
bool isClearAt(const Shape& place, const PropertyValue& ink)
{
    if (!isColoredFill(ink, place))
        return false;
    const std::optional<QColor> ground = SlideGrounds(place.page()).behind(place.frame());
    const QRgb color = std::get<drawing::Fill>(ink).color().toRgb(place.page().themeAgent().interpreter());
    return ground && drawing::contrast(color, ground->rgb()) >= drawing::visibleContrast;
}

// In the deck's own look its texts keep their usual colour where the template has that of plain text. Those in boxes
// have a colour for their box, and some for a panel below them.
void keepUsualColor(const ApplyState& state, TextLook& formats, const Paragraphs& paragraphs, const Shape& place)
{
    const PropertyValue plain = drawing::Fill::solid(drawing::Color(drawing::Color::Text1));
    const PropertyValue usual = usualMarksOf(paragraphs)[text::RunFill];
    const auto isBare = [](const UnitParagraph& one) { return !one.shape->fill(); };
    const auto isClear = [&](const UnitParagraph& one) {
        return one.shape->isPlaceholder() || isClearOnPage(usual, plain, *one.shape);
    };
    if (!std::ranges::all_of(paragraphs, isBare) ||
        !(std::ranges::all_of(paragraphs, isClear) || (!state.features && isClearAt(place, usual))))
        return;
    for (ParagraphLook& format : formats)
        if (std::holds_alternative<drawing::Fill>(usual) && valueOf(format.run, text::RunFill) == plain)
            format.run.put(text::RunFill, usual);
}

bool isInOwnLook(const ApplyState& state)
{
    return !state.features && state.keepsDrawings;
}

bool isPartlyBold(const UnitParagraph& paragraph)
{
    const text::TextBody& body = *paragraph.shape->drawing().textBody();
    bool hasBold = false, hasLight = false;
    for (const text::TextSpan& stretch : paragraph.stretches)
        visitRuns(body, stretch, [&](const text::TextSpan& span, const PropertySet& run) {
            if (!body.text(span.start, span.length).trimmed().isEmpty())
                (run.get(text::RunBold) > 0 ? hasBold : hasLight) = true;
        });
    return hasBold && hasLight;
}

// A paragraph that were bold as a whole would hide those of its words that are.
void leaveBoldToWords(TextLook& formats, const Paragraphs& paragraphs)
{
    for (size_t i = 0; i < formats.size(); ++i)
        if (isPartlyBold(paragraphs[i]))
            formats[i].run.set(text::RunBold, 0);
}

} // namespace

void noteHeadings(ApplyState& state, const Units& sources, const KPandoBeautifyUnit& place)
{
    if (!isInOwnLook(state) || place.parentFullUnitId().isEmpty())
        return;
    TakenContent notYet;
    Paragraphs paragraphs;
    for (const KPandoBeautifyUnit* source : sources)
        std::ranges::move(readUnitParagraphs(*source, true, notYet), std::back_inserter(paragraphs));
    state.hasHeadedLines &= isHeadedLine(sources, paragraphs, place) && !isPartlyBold(paragraphs.front());
}

HRESULT applyUnitText(ApplyState& state, const Units& sources, KPandoBeautifyUnit& place)
{
    text::TextBody* body = place.shape() ? place.shape()->drawing().textBody() : nullptr;
    const Paragraphs paragraphs = body ? readSources(sources, place, state) : Paragraphs();
    if (paragraphs.empty())
        return S_FALSE;

    const TextLook look = readTextLook(*body);
    const Structure structure = structureOf(sources, paragraphs, place, look, state);
    TextLook formats = adoptTemplateFormats(state, sources, paragraphs, place, look, structure);
    if (structure == Structure::List)
        keepPlainLines(formats, paragraphs);
    if (structure == Structure::List && isHeadedItem(sources, paragraphs, place))
        dropBullet(formats.front().paragraph);
    leaveMarksToNumbers(formats, paragraphs);
    if (state.keepsDrawings)
        keepUsualColor(state, formats, paragraphs, *place.shape());
    if (state.hasHeadedLines && isHeadedLine(sources, paragraphs, place)) // else nothing tells the two apart
        formats.front().run.set(text::RunBold, 1);
    UsualMarks usual = usualMarksOf(paragraphs);
    if (isInOwnLook(state)) {
        usual[text::RunBold] = 0;
        usual[text::RunCapitals] = 0;
        keepOwnList(formats, paragraphs, *place.shape());
    } else if (!state.features && structure == Structure::List) {
        keepOwnOrder(formats, paragraphs);
    }
    if (usual[text::RunBold] == PropertyValue(0))
        leaveBoldToWords(formats, paragraphs);

    // The text is fitted once, at the end.
    text::FrameStyle frame = body->frameStyle();
    text::FrameStyle unfitted = frame;
    unfitted.fit = FitNone;
    frame.wraps = frame.wraps || (state.features && sources.front()->unitType() == QLatin1String("l_h_a"));

    HRESULT code = body->setFrameStyle(unfitted);
    if (succeeded(code))
        code = writeText(*body, paragraphs, formats, usual);
    if (succeeded(code))
        code = alignList(*body, formats, state.features && structure == Structure::List);
    if (succeeded(code))
        code = body->setFrameStyle(frame);
    for (auto paragraph = paragraphs.rbegin(); succeeded(code) && paragraph != paragraphs.rend(); ++paragraph)
        code = place.shape()->takeLinkAndDescription(*paragraph->shape);
    return failed(code) ? code : S_OK;
}
