/*
 * Sorts colours by hue into levels from red to green and collects the things on a slide whose
 * colour carries a meaning. The constructor of SignalColors runs its searches one after another.
 * They look at the things, the dress, the named colours and the signs, never at each other's
 * finds, and put what they find into one list without duplicates, which isOne then looks through.
 * The functions in colored use the same levels to judge the series of a chart, rows of bars and
 * groups of equal shapes. Groups are mostly rejected or accepted as a whole, because one colour
 * off the scale makes it a palette.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/drawings/street_maps.h"
#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include <QColor>
#include <QRegularExpression>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

namespace
{

// The order of the values matters: areInOrder compares them, so from Red to Green they have to
// stand as on a scale.
enum class Level { None, Red, Orange, Yellow, Green };

// The hue decides, and lightness has no say, so pale grounds have a level as well. 0xFFC800 has a
// hue of 47 and is Yellow, 0xF07D00 has 31 and is Orange, 0xF8D7DA has 354 and is Red, while
// 0x0050A0 with 210 is None.
Level levelOf(QRgb color)
{
    constexpr double dullest = 0.3;
    const QColor shown(color);
    // This has to come before the hue is read: QColor gives greys the hue -1, which the test for
    // Red would accept. Pale colours pass, since HSL measures them against their lightness;
    // 0xE2F0D9 still has about 0.43.
    if (shown.hslSaturationF() < dullest)
        return Level::None;
    const int hue = shown.hslHue();
    if (hue <= 17 || hue >= 340)
        return Level::Red;
    return hue <= 36 ? Level::Orange : hue <= 66 ? Level::Yellow : hue <= 170 ? Level::Green : Level::None;
}

constexpr size_t fewestLevels = 3;

// Equal neighbours are in order, too: Green, Green, Yellow, Red passes as a falling row, while
// Yellow, Green, Orange fails both ways. An empty list passes, so callers also ask for a number of
// levels.
bool areInOrder(const std::vector<Level>& levels)
{
    return std::ranges::is_sorted(levels) || std::ranges::is_sorted(levels, std::greater());
}

// A pale card says it by its edge.
std::optional<QRgb> strongestColorOf(const Thing& thing)
{
    // The edge counts if it was picked and has more chroma than the fill. Cells of tables are
    // judged by their fill alone. A thing without a fill has no colour here, even if it has an
    // edge.
    if (!thing.isOfTable() && thing.fill && thing.line && thing.line->isPicked &&
        chromaOf(thing.line->color) > chromaOf(thing.fill->color))
        return thing.line->color;
    return thing.fill ? std::optional(thing.fill->color) : std::nullopt;
}

std::vector<Level> levelsOf(const std::vector<const Thing*>& things)
{
    // Things without a fill leave no entry, so the result can be shorter than the input and their
    // indices don't match. A colour off the scale does leave a None, by which callers can tell
    // that it is no scale.
    std::vector<Level> levels;
    for (const Thing* thing : things)
        if (const std::optional<QRgb> color = strongestColorOf(*thing))
            levels.push_back(levelOf(*color));
    return levels;
}

bool isLevel(const Thing& thing)
{
    const std::optional<QRgb> color = strongestColorOf(thing);
    return color && levelOf(*color) != Level::None;
}

bool isPicked(const Thing* thing)
{
    return !thing->fill || thing->fill->isPicked;
}

using Cells = std::vector<const Thing*>;
using Lines = std::map<std::pair<int, int>, Cells>; // by table and number

// Of the cells across, the first one's like, all heads have the same colour.
Cells withoutHead(const Cells& line, const Cells& across)
{
    // Reads the fill of the first cell unchecked. That holds because isLevel is asked first in
    // `hasHead`, and a level needs a fill. The line itself must not be empty.
    const auto isLikeHead = [&](const Thing* cell) {
        return cell->fill && differenceBetween(cell->fill->color, line.front()->fill->color) <= colored::same;
    };
    // For a row, `across` is the column in which it starts. If that column is green from top to
    // bottom, its first cell is a head and is dropped, although green is a level. If it is red,
    // yellow and green, the cells are values and stay. A column of one cell is like itself and
    // proves nothing, hence the check of the size.
    const bool hasHead = !isLevel(*line.front()) || (across.size() > 1 && std::ranges::all_of(across, isLikeHead));
    return hasHead ? Cells(line.begin() + 1, line.end()) : line;
}

// "#0B3C49", or "11 / 60 / 73".
std::vector<QRgb> colorsNamedIn(const QString& text)
{
    static const QRegularExpression code(QStringLiteral("#([0-9A-Fa-f]{6})\\b"));
    static const QRegularExpression channels(
        QStringLiteral("\\b(\\d{1,3})\\s*[,/ ]\\s*(\\d{1,3})\\s*[,/ ]\\s*(\\d{1,3})\\b"));
    std::vector<QRgb> colors;
    // Six digits carry no alpha. It is set to opaque, as qRgb does below, so that 0x0B3C49 becomes
    // 0xFF0B3C49.
    for (auto found = code.globalMatch(text); found.hasNext();)
        colors.push_back(found.next().captured(1).toUInt(nullptr, 16) | 0xFF000000);
    for (auto found = channels.globalMatch(text); found.hasNext();) {
        const QRegularExpressionMatch one = found.next();
        const int red = one.captured(1).toInt(), green = one.captured(2).toInt(), blue = one.captured(3).toInt();
        // Three digits reach up to 999, so 300, 20, 10 is dropped as no colour, while "242 / 230 /
        // 208" gives 0xFFF2E6D0.
        if (std::max({red, green, blue}) <= 255)
            colors.push_back(qRgb(red, green, blue));
    }
    return colors;
}

// With which a sign begins, in its colour: what warns or forbids, and the way out. What begins other phrases, too,
// stands alone there, and what is an everyday word of another language is called out.
bool isOfSign(const QString& text, Level level)
{
    // Unicode properties make \w know letters beyond ASCII. Without them ^\W* would skip
    // ideographs as if they were punctuation, and (?!\w) would see the end of a word before an
    // umlaut.
    constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;
    // The first group has to end with the word, so "Stopwatch" fails. "Fire" and "attention" need
    // a mark, a line break or the end behind them: "Fire: call 112" passes, "Fire pit" doesn't.
    // The next words need ! or ?, so "Brand!" passes, but "Brand strategy" and "Fare: £3" fail. In
    // the last group up to four characters may come before an accident or a fire that ends the
    // text, as in 发现事故.
    static const QRegularExpression warning(
        QStringLiteral("^\\W*(?:(?:danger|warning|caution|accidente?|emergency|stopp?|alarm|forbidden|"
                       "delete|gefahr|warnung|achtung|vorsicht|unfall|notfall|notruf|feuer|verboten|"
                       "löschen|urgence|incendie|interdit|supprimer|peligro|atención|cuidado|emergencia|incendio|"
                       "prohibido|eliminar|pericolo|attenzione|incidente|emergenza|vietato|perigo|atenção|acidente|"
                       "emergência|incêndio|proibido|gevaar|waarschuwing|let op|ongeval|noodgeval|"
                       "varning|advarsel|olycka|ulykke|uwaga|wypadek|pożar|stój|"
                       "fire (?:alarm|extinguisher)|attention (?:à|aux?))(?!\\w)|"
                       "(?:fire|attention)\\h*(?:[!?:\\v]|$)|(?:halt|brand|alto|pare|fara|fare)\\h*[!?]|"
                       "危[险險]|警告|注意|事故|[紧緊]急|禁止|\\w{1,4}(?:事故|危[险險]|火[灾災])\\s*$)"),
        options);
    static const QRegularExpression rescue(
        QStringLiteral("^\\W*(?:(?:(?:emergency )?exit|way out|first aid|assembly point|(?:not)?ausgang|fluchtweg|"
                       "erste hilfe|sammel(?:stelle|punkt)|sortie|premiers secours|salida|primeros auxilios|uscita|"
                       "pronto soccorso|saída|primeiros socorros|(?:nood)?uitgang|eerste hulp|(?:nöd)?utgång|"
                       "(?:nød)?ud?gang|(?:nød)?utgang|första hjälpen|førstehj[æe]lp|wyjście|pierwsza pomoc)(?!\\w)|"
                       "(?:安全)?出口|急救)"),
        options);
    // The words have to fit the colour: "Exit" on red is no sign, nor is "Stop" on blue, whose
    // level is None.
    if (level == Level::Green)
        return rescue.match(text).hasMatch();
    return level != Level::None && warning.match(text).hasMatch();
}

// Such as the colours of an indicator: more than any theme has, from one hue to the next.
bool isSpectrum(const std::vector<const Thing*>& things)
{
    // Hues are counted in steps of 30 degrees, and 7 colours have to fall into at least 6 of them.
    // The sequence counts as well: 0, 40, 80, 120, 160, 200, 240 passes, but with 0 next to 120
    // the jump is above 75 and the row fails.
    constexpr int fewest = 7, nextHue = 75; // things, degrees
    std::vector<QRgb> colors;
    for (const Thing* thing : things)
        if (thing->fill && isColored(thing->fill->color))
            colors.push_back(thing->fill->color);
    std::set<int> hues;
    for (const QRgb color : colors)
        hues.insert(QColor(color).hslHue() / 30);
    const auto jumps = [](QRgb one, QRgb other) { return hueDistance(one, other) > nextHue; };
    return std::ssize(colors) >= fewest && std::ssize(hues) >= fewest - 1 &&
           std::ranges::adjacent_find(colors, jumps) == colors.end();
}

bool isReddish(const std::optional<colored::Paint>& paint)
{
    return paint && !paint->isOfPage && colored::isReddish(paint->color);
}

bool hasReddishWords(const Thing& thing)
{
    return std::ranges::any_of(thing.words, [](const TextRun& run) {
        return run.isOwn && run.isVisible && run.fill.kind() == drawing::FillType::Solid &&
               !run.fill.color().isScheme() && colored::isReddish(run.fill.color().toRgb());
    });
}

bool isOn(const Thing& frame, const Thing& thing)
{
    // The centre decides, so a thing that sticks out over the edge still belongs to the frame. The
    // frame itself is excluded by its address, which works if both come from the same vector.
    return &thing != &frame && !thing.isOfTable() && frame.frame.contains(thing.frame.center());
}

} // namespace

bool colored::isReddish(QRgb color)
{
    return levelOf(color) == Level::Red;
}

bool colored::isOfMarker(QRgb color)
{
    constexpr int bright = 190, warmest = 50; // of 255, degrees
    // Together with Yellow's upper end this leaves hues from 50 to 66; 0xFFC800 with 47 is Yellow,
    // but not of a marker.
    return levelOf(color) == Level::Yellow && chromaOf(color) >= bright && QColor(color).hslHue() >= warmest;
}

colored::Things colored::barsOfScales(const std::vector<Thing>& things)
{
    Things found;
    for (const Line& bars : linesOf(things)) {
        const std::vector<Level> inTurn = levelsOf(bars);
        const std::set<Level> levels(inTurn.begin(), inTurn.end());
        // Green, yellow, red passes as a falling row. Green, red, yellow has the same levels and
        // fails, and a single blue bar rejects its whole line.
        if (levels.size() >= fewestLevels && !levels.contains(Level::None) && levels.contains(Level::Red) &&
            areInOrder(inTurn))
            found.insert(found.end(), bars.begin(), bars.end());
    }
    return found;
}

colored::Things colored::runsOfHeat(const std::vector<Thing>& things)
{
    constexpr size_t fewest = 4;
    constexpr int leastSpan = 20; // degrees, else they are shades of one colour
    const auto isWarm = [](const Thing* thing) {
        const Level level = levelOf(thing->fill->color);
        return level == Level::Red || level == Level::Orange || level == Level::Yellow;
    };
    const auto areInOneColor = [](const Thing& one, const Thing& other) {
        return differenceBetween(one.fill->color, other.fill->color) <= same;
    };
    const auto isHot = [](const Thing* thing) { return isReddish(thing->fill->color); };
    // The lambdas above read the fill unchecked, so nothing without one may get into `picked`.
    Things picked, found;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && thing.fill->isPicked && !thing.text.trimmed().isEmpty())
            picked.push_back(&thing);
    for (const Things& equal : heapsOf(picked, [](const Thing&one, const Thing&other) { return one.isLike(other); })) {
        const auto hottest = std::ranges::find_if(equal, isHot);
        const auto isFarFromHottest = [&](const Thing* thing) {
            return hueDistance(thing->fill->color, (*hottest)->fill->color) >= leastSpan;
        };
        // `hottest` is the first red one of the group, and its check has to stay before
        // isFarFromHottest, which dereferences it. Hues of 50, 40, 25 and 10 pass, as 50 is 40
        // degrees away from the red. Hues of 16, 12, 8 and 4 are too close together. Two things in
        // one colour make countKinds fall below the size and reject the group.
        if (equal.size() >= fewest && hottest != equal.end() && std::ranges::all_of(equal, isWarm) &&
            std::ranges::any_of(equal, isFarFromHottest) && countKinds(equal, areInOneColor) == equal.size())
            found.insert(found.end(), equal.begin(), equal.end());
    }
    return found;
}

std::vector<size_t> colored::speakingAmong(const std::vector<Paint>& series, const Dress& dress)
{
    constexpr size_t wholeScale = 3;
    std::set<Level> levels;
    int reddest = 0;
    for (const Paint& one : series) {
        if (isColored(one.color))
            levels.insert(levelOf(one.color));
        if (isReddish(one.color))
            reddest = std::max(reddest, chromaOf(one.color));
    }
    const auto isRed = [](const Paint& one) { return isReddish(one.color); };
    // Red ones and those without colour are passed over, so several shades of one blue beside a
    // red series are calm, however strong they are.
    const auto isInHueOfOthers = [&](const Paint& one) {
        return std::ranges::all_of(series, [&](const Paint& other) {
            return isRed(other) || !isColored(other.color) || hueDistance(one.color, other.color) < otherHue;
        });
    };
    const auto isRedOrCalm = [&](const Paint& one) {
        // If the reddest has a chroma of 160, others are calm up to 80.
        return isRed(one) || 2 * chromaOf(one.color) <= reddest || isInHueOfOthers(one);
    };
    const bool isScale = levels.size() > 1 && levels.contains(Level::Red) && !levels.contains(Level::None);
    // Where all are red, none stands out. An empty series ends here as well, since all_of is true
    // for it.
    if (std::ranges::all_of(series, isRed) || (!isScale && !std::ranges::all_of(series, isRedOrCalm)))
        return {};
    const bool isWhole = isScale && levels.size() >= wholeScale; // whatever the deck is dressed in
    // Three levels, such as red, yellow and green, speak even if unpicked or in the dress, and
    // give the numbers 0, 1 and 2. With two levels or a lone red, a paint has to be picked and
    // foreign to the dress.
    const auto isMeant = [&](const Paint& one) { return one.isPicked || (isWhole && !one.isOfPage); };
    std::vector<size_t> speaking;
    for (size_t number = 0; number < series.size(); ++number)
        if (const Paint& one = series[number];
            isMeant(one) && (isScale || isRed(one)) && (isWhole || !dress.has(one.color)))
            speaking.push_back(number);
    // The conditions above can drop the very red that made the others speak, for instance because
    // the dress has it. Without a red nothing is returned.
    const bool warns = std::ranges::any_of(speaking, [&](size_t number) { return isRed(series[number]); });
    return warns ? speaking : std::vector<size_t>();
}

// `things` and `dress` are kept as references, and m_found points into `things`, so both must
// outlive the object and the vector must not change. `named` and `signs` are needed during
// construction only.
SignalColors::SignalColors(const std::vector<Thing>& things, const colored::Dress& dress, const NamedColors& named,
                           const std::vector<const Thing*>& signs)
    : m_things(things)
    , m_dress(dress)
{
    findSamples();
    findNamedColors(named);
    findLevels();
    findTrafficSigns();
    findWarnings(signs);
    for (const colored::Things& ofMaps : {colored::landOnMaps(things, dress), colored::drawnLandmarks(things)})
        for (const Thing* one : ofMaps)
            add(*one);
}

bool SignalColors::isOne(const Thing& thing) const
{
    // Compares addresses, so a copy of a thing is not found.
    return std::ranges::find(m_found, &thing) != m_found.end();
}

void SignalColors::add(const Thing& thing)
{
    if (!isOne(thing))
        m_found.push_back(&thing);
}

// Whatever the deck is dressed in: changed, they would be wrong.
void SignalColors::findSamples()
{
    constexpr int rounded = 2; // of 255
    // All codes are gathered before any thing is compared, because a text can name the colour of a
    // thing that comes earlier, or of a bare square beside it.
    std::vector<QRgb> named;
    for (const Thing& thing : m_things)
        std::ranges::copy(colorsNamedIn(thing.text), std::back_inserter(named));
    for (const Thing& thing : m_things)
        if (thing.ground && std::ranges::any_of(named, [&](QRgb color) {
                return differenceBetween(color, thing.ground->color) <= rounded;
            }))
            add(thing);
}

// With all that is drawn on them, and those like them, which would clash in colours of the new look.
void SignalColors::findNamedColors(const NamedColors& named)
{
    constexpr double nearly = 0.2; // long words have made some of them larger
    // Asks `named` and not m_found, so likeness isn't passed on: what resembles a neighbour of a
    // named thing, but not the named thing, stays out.
    const auto isBesideNamed = [&](const Thing& thing) {
        return !thing.isOfTable() && thing.fill && !thing.fill->isOfPage && !thing.words.empty() &&
               !m_dress.has(thing.fill->color) && std::ranges::any_of(m_things, [&](const Thing& other) {
                   return other.fill && !other.isOfTable() && named.has(other) && thing.isLike(other, nearly);
               });
    };
    for (const Thing& thing : m_things) {
        if (!named.has(thing) && !isBesideNamed(thing))
            continue;
        add(thing);
        for (const Thing& part : m_things)
            if (thing.ground && part.words.empty() && isOn(thing, part))
                add(part);
    }
}

// Among equal shapes, and in a row or a column of a table below its head.
void SignalColors::findLevels()
{
    // Each cell is filed by its row and by its column. So the calls of `at` below find their
    // entry: the first cell of a row has put its column into the other map, and the other way
    // round.
    Lines rows, columns;
    for (const Thing& first : m_things) {
        if (first.isOfTable()) {
            rows[{first.place.first, first.row}].push_back(&first);
            columns[{first.place.first, first.column}].push_back(&first);
            continue;
        }
        std::vector<const Thing*> equal;
        for (const Thing& thing : m_things)
            if (thing.isLike(first))
                equal.push_back(&thing);
        // The sequence matters to areInOrder and isSpectrum. Left plus top sorts rows and columns
        // alike: cards at 40, 100 and 40, 200 and 40, 300 get 140, 240 and 340.
        std::ranges::stable_sort(equal, {}, [](const Thing* one) { return one->frame.left() + one->frame.top(); });
        addLevels(equal);
    }
    for (const Thing* bar : colored::barsOfScales(m_things))
        add(*bar);
    for (const auto& [place, row] : rows)
        addLevels(withoutHead(row, columns.at({place.first, row.front()->column})));
    for (const auto& [place, column] : columns)
        addLevels(withoutHead(column, rows.at({place.first, column.front()->row})));
}

// Those in red, orange, yellow and green, where there are no other colours. Without a red they are in order.
void SignalColors::addLevels(const std::vector<const Thing*>& things)
{
    const std::vector<Level> inTurn = levelsOf(things);
    const std::set<Level> levels(inTurn.begin(), inTurn.end());
    // With a red, any order will do. Without one, green, yellow, orange passes as falling, yellow,
    // green, orange doesn't, and one fill that wasn't picked rejects the group. An empty list,
    // left when a line was nothing but its head, has no levels and adds nothing.
    const bool isOfLevels =
        levels.size() >= fewestLevels && !levels.contains(Level::None) &&
        (levels.contains(Level::Red) || (areInOrder(inTurn) && std::ranges::all_of(things, isPicked)));
    if (!isOfLevels && !isSpectrum(things))
        return;
    for (const Thing* thing : things)
        if (thing->fill)
            add(*thing);
    if (isOfLevels)
        addLampsBeside(things);
}

// Of traffic lights: those that are out, and what they are built in.
void SignalColors::addLampsBeside(const std::vector<const Thing*>& levels)
{
    const auto isBare = [](const Thing& thing) {
        return !thing.isOfTable() && thing.ground && !thing.ground->isOfPage && thing.text.trimmed().isEmpty();
    };
    // `levels` still has the things without a fill, which addLevels passed over. They are added
    // here if they stand on a box that has a ground but no fill; several lamps add the same box,
    // which `add` ignores.
    for (const Thing* lamp : levels) {
        if (!isBare(*lamp))
            continue;
        for (const Thing& box : m_things)
            if (isBare(box) && !box.fill && isOn(box, *lamp)) {
                add(*lamp);
                add(box);
            }
    }
}

// Yellow and red ones with an exclamation mark, and those with the words of signs, whatever the deck is dressed in. The
// arrows to an exit have its colour. Pharmacies and first aid are known by theirs, too.
void SignalColors::findTrafficSigns()
{
    for (const Thing& sign : m_things) {
        const colored::Tone tone = sign.fill && !sign.fill->isOfPage && !sign.isOfTable()
                                       ? colored::toneOf(sign.fill->color)
                                       : colored::Tone::None;
        if (sign.isCross && sign.text.isEmpty() && sign.fill && sign.fill->isPicked &&
            (tone == colored::Tone::Green || tone == colored::Tone::Red))
            add(sign);
        if (tone != colored::Tone::Amber && tone != colored::Tone::Red)
            continue;
        for (const Thing& mark : m_things)
            if (colored::isMarkOfSign(mark.text) && mark.isCaptionOf(sign)) {
                add(sign);
                add(mark);
            }
    }
    for (const Thing& sign : m_things) {
        const bool isMeant =
            sign.fill && !sign.fill->isOfPage && !sign.isOfTable() && !colored::isPale(sign.fill->color) &&
            std::ranges::any_of(m_things, [&](const Thing& words) {
                return (&words == &sign || words.isCaptionOf(sign)) && isOfSign(words.text, levelOf(sign.fill->color));
            });
        // Reads the fill of the sign unchecked, so `isMeant` has to be asked first in the loop
        // below.
        const auto isInItsColor = [&](const std::optional<colored::Paint>& paint) {
            return paint && differenceBetween(paint->color, sign.fill->color) <= colored::same;
        };
        // The sign is among these, being in its own colour. A line counts where there is no fill;
        // a fill in another colour rules the thing out, whatever its line is.
        for (const Thing& thing : m_things)
            if (isMeant && !thing.isOfTable() &&
                (isInItsColor(thing.fill) || (!thing.fill && isInItsColor(thing.line))))
                add(thing);
    }
}

// With all that is red on it.
void SignalColors::findWarnings(const std::vector<const Thing*>& signs)
{
    for (const Thing& frame : m_things) {
        if (isYellowNote(frame))
            add(frame);
        const bool hasSign = std::ranges::any_of(signs, [&](const Thing* sign) { return isOn(frame, *sign); });
        if (!isWarningFrame(frame) || (!hasSign && !isRedNotice(frame)))
            continue;
        add(frame);
        // What is not red on the frame isn't added by this search and can follow the new look.
        for (const Thing& thing : m_things)
            if (isOn(frame, thing) && (isReddish(thing.fill) || hasReddishWords(thing)))
                add(thing);
    }
}

bool SignalColors::isWarningFrame(const Thing& thing) const
{
    const auto isOfDeck = [this](const std::optional<colored::Paint>& paint) {
        return paint && (m_dress.has(paint->color) || m_dress.isMain(paint->color));
    };
    // One red of the two is enough to qualify, and one that belongs to the deck is enough to
    // reject.
    return !thing.isOfTable() && (isReddish(thing.line) || isReddish(thing.ground)) && !isOfDeck(thing.line) &&
           !isOfDeck(thing.ground);
}

// Words on a pale red ground with a red edge. Cards in several colours have others like them.
bool SignalColors::isRedNotice(const Thing& thing) const
{
    // Without a sign on it the frame has to prove more: here both edge and ground must be red,
    // where isWarningFrame takes either.
    return isReddish(thing.line) && isReddish(thing.ground) &&
           std::ranges::any_of(m_things, [&](const Thing& one) { return one.isCaptionOf(thing); }) &&
           std::ranges::none_of(m_things, [&](const Thing& other) {
               return &other != &thing && (other.fill || other.line) && thing.isNearlyLike(other);
           });
}

// Words on pale yellow paper with an edge in a stronger one, where the deck and all other areas have other hues.
bool SignalColors::isYellowNote(const Thing& thing) const
{
    const auto isYellow = [](const std::optional<colored::Paint>& paint) {
        return paint && paint->isPicked && levelOf(paint->color) == Level::Yellow;
    };
    // The checks by isYellow come before ground and line are dereferenced, so their order matters.
    // 0xFFF2CC and 0xBF9000 both have hues near 45 and fit as paper and edge. Two such notes
    // exclude each other, as each finds the yellow ground of the other.
    return !thing.isOfTable() && isYellow(thing.ground) && colored::isPale(thing.ground->color) &&
           isYellow(thing.line) && !m_dress.hasHueOf(thing.line->color) &&
           std::ranges::any_of(m_things, [&](const Thing& one) { return one.isCaptionOf(thing); }) &&
           std::ranges::none_of(m_things,
                                [&](const Thing& other) { return &other != &thing && isYellow(other.ground); });
}
