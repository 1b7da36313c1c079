/*
 * Reads the entries of an agenda from the unit tags of its shapes, finds or marks the current one,
 * and handles numbers typed before the words. All operations start from one map of item number to
 * heading and optional number shape, built anew in each call. The finder looks for the same
 * differences in weight, colour and fill that the marker makes, so a marked entry can be found
 * again by its words.
 */
#include "zenpando/theme/template/slide/agenda_entries.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/theme/template/slide/shape_passes.h"

#include <QRegularExpression>

#include <algorithm>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

// After entriesOf() the heading is set; the number stays null where no shape of its own shows it.
struct Entry {
    Shape* heading = nullptr;
    Shape* number = nullptr;
};

std::map<int, Entry> entriesOf(_Slide& slide, const SlideRecContext* reading = nullptr)
{
    std::map<int, Entry> entries;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const Tags& tags = leaf->api().tags();
        // The second part of the index is the item: "1_2" gives 2. A missing or unreadable part
        // gives 0, and the shape is passed over.
        const int item = readUnitIndex(&leaf->api(), reading).section(QLatin1Char('_'), 1, 1).toInt();
        const QString letter = lastPathPart(readUnitTypeAndTextSubtype(&leaf->api(), reading, true).type);
        if (item == 0 || !leaf->hasText())
            continue;
        Entry& entry = entries[item];
        if (isOrnamentUnitType(letter) && tags.value(TagKey::unitSubType) == QLatin1String("d"))
            entry.number = &leaf->api();
        // A title replaces whatever was found before, while other text fills an empty place and
        // doesn't displace a title. So the order of the shapes doesn't let body text win over a
        // title.
        if (isTitleUnitType(letter) || (!entry.heading && isTextBearingUnitType(letter)))
            entry.heading = &leaf->api();
    }
    // A number without words beside it has made an entry too, but callers use the heading
    // unchecked.
    std::erase_if(entries, [](const auto& one) { return !one.second.heading; });
    return entries;
}

QString wordsOf(const Entry& entry)
{
    // Line breaks and repeated blanks are evened out, so that they don't spoil the comparison in
    // markEntry().
    return getShapeTextRange(entry.heading).text().simplified();
}

// The smallest strongly filled shape that a heading stands on, unless others share it.
Shape* cardOf(const Shape& heading, const std::map<int, Entry>& entries, _Slide& slide)
{
    constexpr double largest = 0.25; // of the page
    // The bounds of the words count, not the frame of their box, which may reach beyond the card.
    const auto bears = [](const Shape& shape, const Shape& text) {
        return shape.frame().contains(shapeWordBounds(text));
    };
    const auto areaOf = [](const QSizeF& size) { return size.width() * size.height(); };
    Shape* card = nullptr;
    // The limit starts at a quarter of the page and shrinks to the area of each card found, so the
    // smallest is left at the end.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (Shape& shape = leaf->api();
            !leaf->hasText() && shape.fill().kind() == drawing::FillType::Solid && bears(shape, heading) &&
            areaOf(shape.frame().size()) < (card ? areaOf(card->frame().size()) : largest * areaOf(slide.size())))
            card = &shape;
    // A shape under two headings is a panel for the list; recolouring it would mark all of them.
    if (!card || std::ranges::any_of(entries, [&](const auto& one) {
            return one.second.heading != &heading && bears(*card, *one.second.heading);
        }))
        return nullptr;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const QRgb page = drawing::Color(drawing::Color::Background1).toRgb(theme);
    // A card that hardly differs from the page is rejected, and markEntry() then colours the words
    // instead.
    return drawing::contrast(card->fill().color().toRgb(theme), page) >= drawing::visibleContrast ? card : nullptr;
}

// On a full card other letters would hardly show: its colour goes to its edge and its words.
void turnInsideOut(Shape& card, _Slide& slide)
{
    constexpr float edge = 3; // points
    // Must be read before the fill is overwritten, since words and edge take it over.
    const drawing::Color color = card.fill().color();
    // Covers every text on the card, so a number beside the heading changes along with it.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && card.frame().contains(shapeWordBounds(leaf->api())))
            leaf->api().textFrame().textRange().font().setColor(color);
    card.fillFormat().setForeColor(drawing::Color(drawing::Color::Background1));
    card.lineFormat().setForeColor(color);
    card.lineFormat().setWeight(edge);
}

// "1. ", "(2) ", "03 ", "四、": the number, and how much of the text it takes.
std::pair<int, int> typedNumber(const QString& text)
{
    static const QString numerals = QStringLiteral("一二三四五六七八九十");
    // A digit after the mark rules out "1.5" and "10:30", and at most two digits rule out years.
    // Chinese numerals need a mark, as they also begin ordinary words. The blanks after the mark
    // belong to the match: "(2) Goals" gives 2 and a length of 4. A bare "5" gives no match.
    static const QRegularExpression pattern(
        QStringLiteral("^\\s*[(（]?(?:(\\d{1,2})(?:\\s*[.)）、:：．]\\s*(?!\\d)|\\s+)|([%1])[.)）、:：．]\\s*)")
            .arg(numerals),
        QRegularExpression::UseUnicodePropertiesOption); // wide blanks
    const QRegularExpressionMatch match = pattern.match(text);
    const QString digits = match.captured(1);
    if (!match.hasMatch())
        return {0, 0};
    // The place in the list gives the value: "四" is at index 3, so 4.
    return {digits.isEmpty() ? int(numerals.indexOf(match.captured(2))) + 1 : digits.toInt(), match.capturedLength()};
}

} // namespace

QString currentEntryOf(_Slide& slide, const SlideRecContext* reading)
{
    // Of two unlike entries, neither could be called the exception.
    constexpr size_t fewest = 3;
    const std::map<int, Entry> entries = entriesOf(slide, reading);
    const auto isAlike = [](const Entry& a, const Entry& b) {
        const Font one = getShapeTextRange(a.heading).font();
        const Font other = getShapeTextRange(b.heading).font();
        return one.bold() == other.bold() && one.color() == other.color() &&
               a.heading->drawing().fill() == b.heading->drawing().fill();
    };
    if (entries.size() < fewest)
        return {};
    QString current;
    for (const auto& [number, entry] : entries) {
        // Each entry counts itself. With four entries and one standing out, the counts are 3, 1,
        // 3, 3. If all are alike each count is 4, which is neither 1 nor 3, so the result is
        // empty. A second odd one also ends the search.
        const auto alike = std::ranges::count_if(entries, [&](const auto& one) { return isAlike(one.second, entry); });
        if (alike == 1 && current.isEmpty())
            current = wordsOf(entry);
        else if (alike != int(entries.size()) - 1)
            return {};
    }
    return current;
}

void markEntry(_Slide& slide, const QString& words)
{
    const std::map<int, Entry> entries = entriesOf(slide);
    for (const auto& [number, entry] : entries) {
        // Empty words mark nothing; entries with the same words are all marked.
        if (words.isEmpty() || wordsOf(entry) != words)
            continue;
        Font font = getShapeTextRange(entry.heading).font();
        font.setBold(true);
        if (Shape* card = cardOf(*entry.heading, entries, slide))
            turnInsideOut(*card, slide);
        else
            font.setColor(drawing::Color(drawing::Color::Accent1));
    }
}

int firstNumberOf(_Slide& slide)
{
    const std::map<int, Entry> entries = entriesOf(slide);
    if (entries.empty())
        return 0;
    const Entry& first = entries.begin()->second;
    // A shape of its own goes before a typed number. Text such as "A" or "1." reads as 0 here, and
    // then the heading's words decide.
    const int beside = first.number ? getShapeTextRange(first.number).text().trimmed().toInt() : 0;
    return beside > 0 ? beside : typedNumber(wordsOf(first)).first;
}

void dropTypedNumbers(_Slide& slide)
{
    std::map<int, Entry> entries = entriesOf(slide);
    // Taken before the loop, which fills the map itself when the tags gave no entries. Texts that
    // begin with a number then serve as entries, sorted by that number.
    const bool isMarked = !entries.empty();
    std::set<int> beside; // numbers that stand alone
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QString text = leaf->hasText() ? leaf->textBody()->text().trimmed() : QString();
        // Other text adds 0, which does no harm because the expected number is above 0.
        beside.insert(text.toInt());
        if (const int number = typedNumber(text).first; number > 0 && !isMarked)
            entries[number].heading = &leaf->api();
    }
    int expected = entries.empty() ? 0 : typedNumber(wordsOf(entries.begin()->second)).first;
    // Numbers go just where they count up by one and are also shown apart. "1. Goals" and "2.
    // Plan" beside a lone "1" and "2" qualify; "1." followed by "3." doesn't, and then all stay. A
    // heading that merely starts with a number is thus left whole.
    const bool areCounted = entries.size() > 1 && expected > 0 && std::ranges::all_of(entries, [&](const auto& one) {
                                return (one.second.number || beside.contains(expected)) &&
                                       typedNumber(wordsOf(one.second)).first == expected++;
                            });
    if (!areCounted)
        return;
    for (const auto& [number, entry] : entries) {
        text::TextBody& body = *entry.heading->drawing().textBody();
        // Measured on the body's own text, not on the simplified words: "  1.  Goals" needs 6
        // characters removed, where the simplified form would give 3.
        body.remove(0, typedNumber(body.text(0, body.length() - 1)).second);
    }
}

} // namespace theme_template
