/*
 * Lays out and repaints a slide's table by editing its DrawingML nodes in place; pugixml nodes are
 * handles, so even const ones change the deck. layTable() sets measures, padding and letter sizes
 * and then aligns numbers. dressTable() copies lines and fills from a model table, settles them on
 * the slide's ground and picks a readable ink for the runs, keeping colours that seem to say
 * something. For that, Dresser gathers the former look before overwriting it. The remaining
 * functions judge or adjust single traits, from the nodes and the theme or from a painted picture
 * of the slide.
 */
#include "service/composing/tables/tables.h"

#include "service/composing/page/shown_colours.h"
#include "service/composing/tables/tablemarks.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

#include <QRegularExpression>

namespace
{

// Of 500 letters below the head, a colour on 60 may be an exception, one on 150 is dress.
constexpr double mostMarked = 0.2;     // share of the letters; more are no exception but the dress
constexpr int longCell = 120;          // letters
constexpr double otherGround = 1.5;    // contrast
constexpr double enoughForHeads = 2.8; // contrast: they are bold, and white ones on a strong colour read well

// The vector holds handles, not copies of the nodes. It can be counted and indexed, and it stays
// as it is when children are added or removed meanwhile.
std::vector<pugi::xml_node> childrenOf(const pugi::xml_node& node, const char* name)
{
    return {node.children(name).begin(), node.children(name).end()};
}

// A paragraph without runs is blank, too, since all_of() is true for none. Formulas have to be
// asked for by name, or a cell with nothing else would lose them.
bool isBlank(const pugi::xml_node& paragraph)
{
    const std::vector<pugi::xml_node> runs = runsOf(paragraph); // formulas are none
    return !paragraph.child("a14:m") && !paragraph.child("mc:AlternateContent") &&
           std::all_of(runs.begin(), runs.end(), [](auto& run) { return textOfRun(run).trimmed().isEmpty(); });
}

// Blank lines have moved words down or up; all cells of a row begin at one height.
void dropBlankEnds(pugi::xml_node text)
{
    // First from the top, then from the bottom. One paragraph stays even if all are blank, because
    // a text body needs one; blank lines between words stay as well.
    for (const bool isFirst : {true, false}) {
        // Asked anew on each turn, as the former end has just been removed.
        const auto end = [&] { return isFirst ? text.child("a:p") : text.last_child(); };
        while (childrenOf(text, "a:p").size() > 1 && is(end(), "a:p") && isBlank(end()))
            text.remove_child(end());
    }
}

// A whole line that was raised is only smaller than the others.
void dropRaising(const pugi::xml_node& paragraph)
{
    // Blank runs have no say. One run with words on the line keeps the raising of the others, as
    // in a word with a footnote sign; lowered letters have a negative baseline and are left alone.
    const std::vector<pugi::xml_node> runs = runsOf(paragraph);
    if (std::all_of(runs.begin(), runs.end(), [](auto& run) {
            return textOfRun(run).trimmed().isEmpty() || run.child("a:rPr").attribute("baseline").as_int() > 0;
        }))
        for (const pugi::xml_node& run : runs)
            run.child("a:rPr").remove_attribute("baseline");
}

// That of most letters; 0 where none says.
double usualSizeIn(const pugi::xml_node& table)
{
    // Each run counts once, however long it is, and runs of signs or without a size of their own
    // do not count.
    QVector<int> sizes;
    for (const pugi::xml_node run : descendants(table, "a:r"))
        if (const int size = run.child("a:rPr").attribute("sz").as_int(); size > 0 && !hasOnlySigns(textOfRun(run)))
            sizes += size;
    // The median, so a few large runs do not move it. Of an even number it is the upper one of the
    // middle two: 1200 and 1400 give 14 points.
    std::sort(sizes.begin(), sizes.end());
    return sizes.isEmpty() ? 0 : sizes[sizes.size() / 2] / 100.0;
}

// A red dot says all by its colour, and may be larger than letters.
double shareOfSign(const pugi::xml_node& run, double usual)
{
    // A dot of 24 points among letters of 12 would be twice their size and is held at 1.6, so at a
    // new size of 10 it gets 16. With no usual size known, signs are treated like letters.
    constexpr double most = 1.6;
    const double own = run.child("a:rPr").attribute("sz").as_double() / 100;
    return usual > 0 && own > usual && hasOnlySigns(textOfRun(run)) ? std::min(most, own / usual) : 1;
}

// `usual`: the size that the table's letters had.
void resizeParagraph(pugi::xml_node paragraph, double size, double usual)
{
    // Works on what is left after dropBlankEnds(). The former size of a run is read by
    // shareOfSign() before the new one takes its place, so a second pass would measure against
    // sizes already changed.
    dropRaising(paragraph);
    // Empty where the paragraph has no a:pPr; pugixml ignores removals on an empty node. Values
    // are set below only after a negative indent has shown that the node exists.
    pugi::xml_node properties = paragraph.child("a:pPr");
    for (const char* name : {"a:lnSpc", "a:spcBef", "a:spcAft"})
        properties.remove_child(name);
    // An indent of the first line would push it off the centre.
    if (properties.attribute("algn").as_string() == QString("ctr") && properties.attribute("indent").as_int() > 0)
        properties.remove_attribute("indent");
    // A negative indent is a hanging one, as lists have. At size 10 the words begin at 11 points,
    // or at 22 on a deeper level, and the bullet hangs 11 points to their left.
    if (properties.attribute("indent").as_int() < 0) {
        set(properties, "marL", emu(size * (properties.attribute("lvl").as_int() > 0 ? 2.2 : 1.1)));
        set(properties, "indent", -emu(size * 1.1));
    }
    // sz counts hundredths of a point, so 10.5 becomes 1050.
    for (const pugi::xml_node run : runsOf(paragraph))
        set(lettersOf(run), "sz", std::lround(shareOfSign(run, usual) * size * 100));
    // Appended anew, it is the last child, where the schema wants it.
    paragraph.remove_child("a:endParaRPr"); // its faces would make a blank line higher than the others
    set(paragraph.append_child("a:endParaRPr"), "sz", std::lround(size * 100));
}

// Gives one table the lines, fills and inks of a model. The constructor takes down what the former
// look said, and run() then overwrites it cell by cell, so an object is good for one run. It holds
// references to the former theme and the inks, which have to outlive it.
class Dresser
{
public:
    // Nothing in the table is changed yet: heads, marks, style and inks can be judged from the
    // former look here, and no longer once run() has begun.
    Dresser(const pugi::xml_node& shape, const TableLook& look, const Theme& former, const Inks& inks)
        : m_table(tableOf(shape))
        , m_rows(childrenOf(m_table, "a:tr"))
        , m_models(childrenOf(tableOf(look.model), "a:tr"))
        , m_former(former)
        , m_inks(inks)
        , m_ground(inks.groundOf(boxOf(shape)))
        , m_accent(look.accent.isEmpty() ? inks.accentOn(m_ground) : look.accent)
        , m_tone(look.isOwn ? inks.toneOn(m_ground, m_accent) : QString())
        , m_needsPaper(look.isOwn && isTintedPaper(m_ground) && hasTints(look.model))
        , m_heads(countHeads())
        , m_marks(m_rows, m_heads, former)
        , m_isOwn(look.isOwn)
        , m_hadStyle(m_table.child("a:tblPr").child("a:tableStyleId"))
        , m_keepsInks(look.isOwn && speaksByInks(shape, former))
        , m_hasOtherGround(look.isOwn && contrast(inks.theme().color("bg1"), m_ground) > otherGround)
    {
        // Counts how many letters each colour has below the head. dress() compares these sums with
        // mostMarked to tell an exception from the usual ink, so they have to be complete before
        // the first cell is changed.
        for (size_t row = m_heads; row < m_rows.size(); ++row)
            for (const pugi::xml_node cell : m_rows[row].children("a:tc")) {
                for (const pugi::xml_node run : descendants(cell, "a:r")) {
                    m_letters += textOfRun(run).size();
                    m_colors[former.fillIn(run.child("a:rPr")).rgba()] += textOfRun(run).size();
                }
            }
    }

    // The model's rows have fixed parts: the first is the head, the next two are the bands of the
    // body and the last lends its bottom line to the foot. With fewer than four the table is left
    // as it was.
    void run()
    {
        if (m_models.size() < 4)
            return;
        // The style goes with the children, so it no longer paints beneath the new fills;
        // attributes such as firstRow stay.
        pugi::xml_node properties = m_table.child("a:tblPr");
        properties.remove_children();
        for (size_t row = 0; row < m_rows.size(); ++row) {
            // The first row of the body gets band 1 whatever the number of heads: with one head,
            // row 1 gives 1 + 2 % 2 = 1 and row 2 gives 2. Where marks speak, band 1 serves
            // throughout, so stripes do not compete with them.
            const size_t last = m_models.size() - 1, band = m_marks.speak() ? 1 : 1 + (row + m_heads) % 2;
            const pugi::xml_node model = m_models[row < m_heads ? 0 : band];
            // An empty node in all rows but the last, which dress() reads as "no foot".
            const pugi::xml_node foot = row + 1 == m_rows.size() ? m_models[last] : pugi::xml_node();
            size_t column = 0;
            for (const pugi::xml_node cell : m_rows[row].children("a:tc")) {
                const bool isFirst = column == 0;
                // The model's first cell serves the first column and its last cell all the others,
                // so the model needs no more than two columns for a table of any width.
                const auto cellIn = [&](const pugi::xml_node& line) {
                    return isFirst ? line.child("a:tc") : line.last_child();
                };
                // cellIn() goes by isFirst, which was fixed above, so it does not matter when
                // among the arguments column is raised.
                dress(cell, cellIn(model), cellIn(foot), row >= m_heads, isFirst, m_marks.fillAt(row, column++));
            }
        }
    }

private:
    // Neither nearly white nor dark: see-through tints would mix with such a ground, so the cells
    // get paper below them.
    static bool isTintedPaper(const QColor& ground)
    {
        constexpr double leastTint = 1.07, mostTint = 2; // contrast to white
        return contrast(ground, Qt::white) > leastTint && contrast(ground, Qt::white) < mostTint;
    }

    // Lines alone stand well on any ground.
    static bool hasTints(const pugi::xml_node& model)
    {
        // Looks at the fill directly in a:tcPr; that of a line lies deeper, within a:lnB and the
        // like, and does not count.
        const std::vector<pugi::xml_node> cells = descendants(model, "a:tcPr");
        return std::any_of(cells.begin(), cells.end(), [](auto& cell) { return cell.child("a:solidFill"); });
    }

    // Tells the former look only until dress() has replaced the cell's properties.
    QColor fillOf(const pugi::xml_node& cell) const { return m_former.fillIn(cell.child("a:tcPr")); }

    // Lines are meant for the theme's ground, and gaps have its colour.
    void suitGround(const pugi::xml_node& properties) const
    {
        // May be a name of the theme or a colour with '#'. Only a name fits into a:schemeClr, so
        // for the other kind the lines stay tx1.
        const QString light = m_inks.readable("tx1", m_ground);
        for (const char* side : {"a:lnL", "a:lnR", "a:lnT", "a:lnB"})
            for (const pugi::xml_node color : descendants(properties.child(side), "a:schemeClr")) {
                const QString name = color.attribute("val").value();
                if (name == "bg1")
                    setFill(properties.child(side), m_ground.name());
                else if (name == "tx1" && !light.startsWith('#'))
                    set(color, "val", light);
            }
    }

    // In place of stripes.
    static void drawLineBelow(const pugi::xml_node& properties)
    {
        constexpr double thin = 0.75; // points
        // Only where the model draws nothing there; a line of its own is kept.
        if (const pugi::xml_node line = properties.child("a:lnB"); line.child("a:noFill")) {
            set(line, "w", emu(thin));
            setFill(line, "tx1 @20");
        }
    }

    // See-through tints take the ground's colour in, and its drawings.
    void settleOnGround(pugi::xml_node properties, bool isHead) const
    {
        // Opaque fills stay. A tint in the head becomes the full accent if there is a tone. On
        // tinted paper, bare cells turn white and tints are mixed with white, or take the ground's
        // colour if there is a tone. Elsewhere tints take the tone, and without one they stay
        // see-through.
        const QColor fill = m_inks.theme().fillIn(properties);
        const bool isTint = fill.isValid() && fill.alpha() > 0;
        // A default QColor has alpha 255 as well, so isValid() has to be asked, too; else bare
        // cells would leave here and get no paper.
        if (fill.alpha() == 255 && fill.isValid())
            return;
        if (isTint && isHead && !m_tone.isEmpty())
            setFill(properties, m_accent);
        else if (m_needsPaper)
            setFill(properties, !isTint            ? "#FFFFFF"
                                : m_tone.isEmpty() ? over(fill, Qt::white).name()
                                                   : m_ground.name());
        else if (isTint && !m_tone.isEmpty())
            setFill(properties, m_tone);
    }

    // A first row of one cell is a title above the head.
    size_t countHeads() const
    {
        // Tries the clearest signs first: a title across the table, then a first cell that spans
        // rows, then hints that the first row differs from the second. A single row is no head, as
        // nothing would be left below it.
        if (m_rows.size() < 2)
            return 0;
        const pugi::xml_node first = m_rows[0].child("a:tc"), below = m_rows[1].child("a:tc");
        // Asks the last cell, since a bold first one may only belong to a bold first column.
        const auto isBold = [](const pugi::xml_node& row) {
            return bool(row.last_child().select_node(".//a:rPr[@b='1']"));
        };
        // Merged cells keep an a:tc of their own, so a title over four columns has gridSpan 4 in a
        // row of four cells.
        const size_t columns = childrenOf(m_rows[0], "a:tc").size();
        if (columns > 1 && m_rows.size() > 2 && first.attribute("gridSpan").as_uint() == columns)
            return 2;
        // A first cell over two rows means two rows of heads. A span over more than three, or over
        // the whole table, is no head, and the hints below decide.
        if (const size_t span = first.attribute("rowSpan").as_uint(); span > 1 && span < m_rows.size() && span <= 3)
            return span;
        const bool hasStyle = m_table.child("a:tblPr").child("a:tableStyleId");
        // One of these is enough, and the bool becomes 1 or 0. The last one makes a head the rule
        // for tables without a style, unless their units speak against it.
        return m_table.child("a:tblPr").attribute("firstRow").as_bool() || fillOf(first) != fillOf(below) ||
               (isBold(m_rows[0]) && !isBold(m_rows[1])) || (!hasStyle && !measuresFromTheTop());
    }

    // Numbers with one unit all the way down, like "3 min": the first row says no more than the others.
    bool measuresFromTheTop() const
    {
        // Numbers are cut out and what is left is compared as the unit: "3 min" above "12 min"
        // leaves "min" twice, "3 min" above "2 h" does not agree. Bare numbers leave nothing and
        // prove nothing.
        static const QRegularExpression number("[\\d.,\\s]+");
        QVector<QStringList> units;
        for (const pugi::xml_node& row : m_rows) {
            QStringList cells;
            for (const pugi::xml_node cell : row.children("a:tc")) {
                QString text;
                for (const pugi::xml_node run : descendants(cell, "a:r"))
                    text += textOfRun(run);
                cells += text.contains(number) ? QString(text).remove(number) : QString();
            }
            units += cells;
        }
        // value() gives an empty string where a row has fewer cells, so a short row breaks the
        // agreement instead of being read past its end. first() needs a row, which countHeads()
        // has made sure of.
        for (int column = 0; column < units.first().size(); ++column)
            if (!units.first()[column].isEmpty() && std::all_of(units.begin(), units.end(), [&](auto& row) {
                    return row.value(column) == units.first()[column];
                }))
                return true;
        return false;
    }

    // The first column is a part of the dress; but somebody may have marked a whole row.
    bool isInkOfRow(const pugi::xml_node& first, const QColor& ink) const
    {
        // Compares with the first run of the next cell. That still has its former ink, because
        // run() goes from left to right and dresses the first column before its neighbour. Without
        // a neighbour or letters there, the row is not marked.
        const std::vector<pugi::xml_node> runs = descendants(first.next_sibling("a:tc"), "a:r");
        return !runs.empty() && m_former.fillIn(runs.front().child("a:rPr")) == ink;
    }

    // Replaces the cell's fill and lines first and then inks its letters, since the ink is chosen
    // against the ground that results. An invalid mark means that the cell gets the model's fill.
    void dress(pugi::xml_node cell, const pugi::xml_node& model, const pugi::xml_node& foot, bool isBody, bool isFirst,
               const QColor& mark) const
    {
        constexpr double alike = 1.15, onStripes = 5; // contrast: rows share one ink
        const bool mayBeMarked = isBody && !isFirst;
        // Has to be read before the properties are emptied below. A bare cell had the slide's
        // ground behind its letters.
        const QColor fill = fillOf(cell), formerGround = fill.isValid() ? over(fill, m_ground) : m_ground;
        pugi::xml_node properties = propertiesOfCell(cell);
        // Only children go; attributes such as padding and anchor stay.
        properties.remove_children();
        // The foot's bottom line takes the place of the model's own, so the children keep the
        // order that the schema wants.
        for (const pugi::xml_node child : model.child("a:tcPr").children())
            properties.append_copy(foot && is(child, "a:lnB") ? foot.child("a:tcPr").child("a:lnB") : child);
        if (m_marks.speak() && isBody && !foot)
            drawLineBelow(properties);
        // The order of these steps counts. The accent has to be in before settleOnGround(), which
        // may mix the tint with white and write down the result as a fixed colour. The mark comes
        // last, so that it wins over the tint.
        if (m_hasOtherGround)
            suitGround(properties);
        replaceAccent(properties, m_accent);
        settleOnGround(properties, !isBody);
        if (mark.isValid())
            setFill(properties, over(mark, Qt::white).name());

        const QColor ground = over(m_inks.theme().fillIn(properties), m_ground);
        // A head of an own look whose ground hardly changes: what could be read on it before can
        // be read now, so its ink is kept.
        const bool keepsGround = m_isOwn && !isBody && contrast(formerGround, ground) < alike;
        // Takes the model's first a:rPr as the pattern for all letters of the cell; each cell of a
        // model needs at least one.
        const pugi::xml_node look = descendants(model, "a:rPr").front();
        for (const pugi::xml_node paragraph : textBodyOf(cell).children("a:p")) {
            // Without a colour of their own, bullets follow the ink of the words.
            paragraph.child("a:pPr").remove_child("a:buClr");
            for (const pugi::xml_node run : runsOf(paragraph)) {
                pugi::xml_node letters = lettersOf(run);
                QColor ink = m_former.fillIn(letters);
                if (const QColor outline = m_former.fillIn(letters.child("a:ln"));
                    outline.isValid() && outline.alpha() > 0 &&
                    contrast(ink, formerGround) < contrast(outline, formerGround))
                    ink = outline; // it alone was seen
                // An exception is in the body, has a clear colour and covers at most a fifth of
                // the letters. In the first column its neighbour has to share the ink, or it is
                // taken for the dress of that column.
                const bool standsOut = (mayBeMarked || (isBody && isInkOfRow(cell, ink))) && ink.isValid() &&
                                       chroma(ink) > 0.25 && m_colors.value(ink.rgba()) <= m_letters * mostMarked;
                const bool isOnPage = contrast(ground, m_ground) < otherGround; // else white suits its panel
                const bool suitsPage = isOnPage && contrast(ink, ground) >= visibleContrast; // not only its former fill
                // A foreign look keeps the ink only of exceptions and marked cells. An own look
                // also keeps it where inks alone speak, where the head's ground stays, and in the
                // body where it can still be seen on the page.
                const bool keepsInk =
                    standsOut || mark.isValid() || m_keepsInks || keepsGround || (m_isOwn && isBody && suitsPage);
                const QString wanted = keepsInk && ink.isValid() ? ink.name() : inkOf(look);
                const bool isWhiteHead = !isBody && contrast(m_inks.theme().color(wanted), Qt::white) < 1.1;
                double enough = isWhiteHead || mark.isValid() ? enoughForHeads : isBody ? onStripes : readableContrast;
                // Lowers the demand to what the former ink reaches on the new ground: 2.1 turns
                // 2.8 into 2.1, while 4 leaves it at 2.8. Without this, readable() would be asked
                // for more than the chosen pair has.
                if (ink.isValid() &&
                    (mark.isValid() || keepsGround ||
                     (hasOnlySigns(textOfRun(run)) && !isPlain(ink)))) // readable enough for whoever chose both
                    enough = std::min(enough, contrast(ink, ground));
                setFill(letters, m_inks.readable(wanted, ground, enough));
                const QColor marker = m_former.colorIn(letters.child("a:highlight"));
                // Compared with the new ink, which was set just above: a marker that suited the
                // former one may hide it.
                if (marker.isValid() && contrast(m_inks.theme().fillIn(letters), marker) < readableContrast)
                    letters.remove_child("a:highlight");
                // Adds bold where the model has it; letters that were bold before stay so
                // elsewhere.
                if (look.attribute("b").as_bool())
                    set(letters, "b", 1);
                for (const char* effect : {"a:ln", "a:effectLst"}) // meant for the former ink
                    letters.remove_child(effect);
                const QString stated = letters.child("a:latin").attribute("typeface").value();
                // An own look needs a face only where the style, now removed, may have given it
                // and the run states none. A foreign look replaces all faces but monospaced ones.
                if (m_isOwn ? m_hadStyle && stated.isEmpty() : !isMonospaced(stated))
                    for (const auto& [name, face] : {std::pair("a:latin", "+mn-lt"), std::pair("a:ea", "+mn-ea")}) {
                        letters.remove_child(name); // without any, cells have that of the deck's plain shapes
                        set(putInOrder(letters.append_child(name)), "typeface", face);
                    }
            }
        }
    }

    // Members are initialised in the order in which they stand here, and later ones use earlier
    // ones: the tone needs ground and accent, the marks need rows and heads. Moving one may make
    // another read what is not there yet.
    const pugi::xml_node m_table;
    const std::vector<pugi::xml_node> m_rows;
    const std::vector<pugi::xml_node> m_models;
    const Theme& m_former;
    const Inks& m_inks;
    const QColor m_ground;
    const QString m_accent;
    const QString m_tone;    // the ground's, where the accent would turn muddy
    const bool m_needsPaper; // below its cells
    // Also the index of the first row of the body; 0 without a head.
    const size_t m_heads;
    const TableMarks m_marks;
    const bool m_isOwn; // the look
    // Noted early, since run() removes the style.
    const bool m_hadStyle;
    const bool m_keepsInks;
    const bool m_hasOtherGround; // than the theme's
    QHash<QRgb, int> m_colors;   // letters below the head, by their colour
    int m_letters = 0;
};

} // namespace

// Adds the node where it is missing, so even a mere question may change the deck. It belongs
// behind a:txBody, and comes first only where there is none.
pugi::xml_node propertiesOfCell(pugi::xml_node cell)
{
    if (const pugi::xml_node known = cell.child("a:tcPr"))
        return known;
    return cell.child("a:txBody") ? cell.insert_child_after("a:tcPr", cell.child("a:txBody"))
                                  : cell.prepend_child("a:tcPr");
}

// Empty for a shape without a table; lists of its rows or cells are then empty, too.
pugi::xml_node tableOf(const pugi::xml_node& shape)
{
    return shownForm(shape).child("a:graphic").child("a:graphicData").child("a:tbl");
}

// True where no visible cell is filled and the letters have at least two inks, one of them a real
// colour. Black with some red words speaks; red words alone are only the table's ink.
bool speaksByInks(const pugi::xml_node& shape, const Theme& theme)
{
    QSet<QRgb> inks;
    bool hasColour = false;
    for (const pugi::xml_node cell : descendants(tableOf(shape), "a:tc")) {
        if (cell.attribute("hMerge").as_bool() || cell.attribute("vMerge").as_bool()) // nobody sees it
            continue;
        // One visible fill settles it, as shading may then carry the meaning; a fully see-through
        // one does not count.
        if (const QColor fill = theme.fillIn(cell.child("a:tcPr")); fill.isValid() && fill.alpha() > 0)
            return false;
        for (const pugi::xml_node run : descendants(cell, "a:r"))
            if (const QColor ink = theme.fillIn(run.child("a:rPr"));
                ink.isValid() && !textOfRun(run).trimmed().isEmpty()) {
                inks += ink.rgb();
                hasColour |= !isPlain(ink);
            }
    }
    return hasColour && inks.size() > 1;
}

// Whether the former dress can stay: each cell is opaque, each run has a known ink that can be
// seen on it, the head differs from the body and the body from the slide.
bool isDressed(const pugi::xml_node& shape, const Theme& theme, const Inks& inks)
{
    constexpr double visible = 1.04; // contrast
    const std::vector<pugi::xml_node> rows = childrenOf(tableOf(shape), "a:tr");
    // The last line reads the fills of three rows.
    if (rows.size() < 3)
        return false;
    QVector<QColor> fills; // of the rows
    for (const pugi::xml_node& row : rows) {
        fills += theme.fillIn(row.child("a:tc").child("a:tcPr"));
        for (const pugi::xml_node cell : row.children("a:tc")) {
            const QColor fill = theme.fillIn(cell.child("a:tcPr"));
            if (!fill.isValid() || fill.alpha() < 255)
                return false;
            for (const pugi::xml_node run : descendants(cell, "a:r"))
                if (const QColor ink = theme.fillIn(run.child("a:rPr"));
                    !ink.isValid() || contrast(ink, fill) < visibleContrast)
                    return false;
        }
    }
    const QColor ground = inks.groundOf(boxOf(shape));
    // One of the first two body rows is enough, because stripes may leave every other row in the
    // colour of the ground.
    return fills[0] != fills[1] && (contrast(fills[1], ground) > visible || contrast(fills[2], ground) > visible);
}

// One cell of more than 120 letters below the first row moves all those rows to the top, so that
// short cells begin level with the long one. The first row stays in the middle, and without long
// cells so do the others.
void anchorCells(const pugi::xml_node& shape)
{
    const std::vector<pugi::xml_node> rows = childrenOf(tableOf(shape), "a:tr");
    const auto isLong = [](const pugi::xml_node& cell) {
        int letters = 0;
        for (const pugi::xml_node run : descendants(cell, "a:r"))
            letters += textOfRun(run).size();
        return letters > longCell;
    };
    const bool hasLongCells = std::any_of(rows.begin(), rows.end(), [&](const pugi::xml_node& row) {
        const std::vector<pugi::xml_node> cells = childrenOf(row, "a:tc");
        return row != rows.front() && std::any_of(cells.begin(), cells.end(), isLong);
    });
    for (const pugi::xml_node& row : rows)
        for (const pugi::xml_node cell : row.children("a:tc"))
            set(propertiesOfCell(cell), "anchor", hasLongCells && row != rows.front() ? "t" : "ctr");
}

// Paragraphs are joined without a gap, so "3" above "4" reads "34". Good for asking whether a cell
// is empty and for matching amounts, not for showing.
static QString wordsOf(const pugi::xml_node& cell)
{
    QString words;
    for (const pugi::xml_node paragraph : textBodyOf(cell).children("a:p"))
        for (const pugi::xml_node run : runsOf(paragraph))
            words += textOfRun(run);
    return words.trimmed();
}

// Of one unit, with or without a sign, and of different length.
static bool areAmounts(const QStringList& words)
{
    // One sign such as a currency may stand before the digits and up to four characters after
    // them. "$5" and "$12" are amounts; "5 kg" and "12 g" differ in unit.
    static const QRegularExpression amount("^[-+\\x{2212}\\x{2013}]?\\s?([^\\d\\s]?)\\s?\\d[\\d.,\\s]*(\\D{0,4})$");
    QSet<QString> units;
    QSet<int> lengths;
    for (const QString& one : words) {
        const QRegularExpressionMatch found = amount.match(one);
        if (!found.hasMatch())
            return false;
        units += found.captured(1) + found.captured(2).trimmed();
        lengths += one.size();
    }
    // Words of one length, like the years 2019 and 2020, line up anyway and are no amounts here.
    // An empty list has no unit and fails as well.
    return units.size() == 1 && lengths.size() > 1;
}

// Tells whether a side really changed. A missing a:pPr is put first in the paragraph, where the
// schema wants it.
static bool alignRight(const pugi::xml_node& cell)
{
    bool changes = false;
    for (pugi::xml_node paragraph : textBodyOf(cell).children("a:p")) {
        const pugi::xml_node known = paragraph.child("a:pPr");
        changes |= known.attribute("algn").as_string() != QLatin1String("r");
        set(known ? known : paragraph.prepend_child("a:pPr"), "algn", "r");
    }
    return changes;
}

// Takes the first row as the head and judges each column by the rows below it. Returns whether
// anything was moved, so a second call finds nothing more to do.
bool alignNumbers(const pugi::xml_node& shape)
{
    const std::vector<pugi::xml_node> rows = childrenOf(tableOf(shape), "a:tr");
    const std::vector<pugi::xml_node> heads = rows.empty() ? rows : childrenOf(rows.front(), "a:tc");
    bool changes = false, mayMove = true;
    // Goes from right to left, as a column may move only while all those to its right are at the
    // right. With "name, note, price" the price moves and the note ends it; with "name, price,
    // note" nothing moves.
    for (size_t column = heads.size(); column-- > 0;) {
        QStringList sides, words;
        std::vector<pugi::xml_node> cells;
        for (size_t row = 1; row < rows.size(); ++row) {
            const std::vector<pugi::xml_node> all = childrenOf(rows[row], "a:tc");
            // Rows may have fewer cells than the first.
            if (column >= all.size())
                continue;
            cells.push_back(all[column]);
            for (const pugi::xml_node paragraph : textBodyOf(all[column]).children("a:p"))
                if (!isBlank(paragraph))
                    sides += QString(paragraph.child("a:pPr").attribute("algn").as_string("l"));
            // Empty cells are left out, so a gap among the numbers does not keep the column from
            // moving.
            if (const QString own = wordsOf(all[column]); !own.isEmpty())
                words += own;
        }
        sides.removeDuplicates();
        // The first column stays, as it usually names the rows. A column already at the right
        // skips the moving, yet its head is still brought over it. One without any words has no
        // side and ends the moving.
        if (mayMove && column > 0 && sides == QStringList("l") && areAmounts(words)) {
            for (const pugi::xml_node& cell : cells)
                changes |= alignRight(cell);
        } else if (sides != QStringList("r")) {
            mayMove = false; // beside words at the right numbers would run into these
            continue;
        }
        if (!heads[column].attribute("gridSpan")) // far from their edges heads would seem to be the next column's
            changes |= alignRight(heads[column]);
    }
    return changes;
}

// Takes the upright lines out of a ruled table. Each cell needs a line above or below that still
// guides the eye, and merged cells rule it out. Of 40 cells five may be empty, seven may not.
bool openColumns(const pugi::xml_node& shape)
{
    constexpr double mostEmpty = 0.15; // of the cells; lines show where to write
    const pugi::xml_node table = tableOf(shape);
    const std::vector<pugi::xml_node> cells = descendants(table, "a:tc");
    const auto hasLine = [](const pugi::xml_node& cell, const char* side) {
        return bool(cell.child("a:tcPr").child(side).child("a:solidFill"));
    };
    const auto isMerged = [](const pugi::xml_node& cell) {
        return cell.attribute("gridSpan") || cell.attribute("rowSpan");
    };
    const int empty = std::count_if(cells.begin(), cells.end(), [](auto& cell) { return wordsOf(cell).isEmpty(); });
    const bool hasRules = std::all_of(cells.begin(), cells.end(),
                                      [&](auto& cell) { return hasLine(cell, "a:lnT") || hasLine(cell, "a:lnB"); });
    if (!hasRules || empty > mostEmpty * cells.size() || std::any_of(cells.begin(), cells.end(), isMerged))
        return false;
    bool changes = false;
    for (const pugi::xml_node& cell : cells)
        for (const char* side : {"a:lnL", "a:lnR"})
            if (hasLine(cell, side)) {
                pugi::xml_node line = cell.child("a:tcPr").child(side);
                // The line stays as an element with a:noFill: were it missing, a table style could
                // draw its own again.
                line.remove_children();
                line.append_child("a:noFill");
                changes = true;
            }
    return changes;
}

void setMeasures(const pugi::xml_node& shape, const QRectF& box, const QVector<double>& widths,
                 const QVector<double>& heights)
{
    const pugi::xml_node table = tableOf(shape);
    setBox(shape, box);
    int column = 0, row = 0;
    // value() gives 0 past the end, so a column or row without a measure gets no size instead of
    // reading beyond the list.
    for (const pugi::xml_node node : table.child("a:tblGrid").children("a:gridCol"))
        set(node, "w", emu(widths.value(column++)));
    for (const pugi::xml_node node : table.children("a:tr"))
        set(node, "h", emu(heights.value(row++)));
}

// Sets the measures of the fit and then brings each cell's text to the size and padding they
// belong to. Colours and lines are left to dressTable().
void layTable(const pugi::xml_node& shape, const QPointF& corner, const TableFit& fit)
{
    const pugi::xml_node table = tableOf(shape);
    // Has to be taken before resizeParagraph() writes new sizes, or enlarged signs would be
    // compared with the wrong ones.
    const double usual = usualSizeIn(table);
    setMeasures(shape, {corner, fit.total()}, fit.widths, fit.heights);
    for (const pugi::xml_node cell : descendants(table, "a:tc")) {
        for (const char* side : {"marL", "marR"})
            set(propertiesOfCell(cell), side, emu(fit.padding.width()));
        for (const char* side : {"marT", "marB"})
            set(propertiesOfCell(cell), side, emu(fit.padding.height()));
        // Defaults in here would otherwise still reach paragraphs that state nothing themselves.
        textBodyOf(cell).child("a:lstStyle").remove_children();
        dropBlankEnds(textBodyOf(cell));
        for (const pugi::xml_node paragraph : textBodyOf(cell).children("a:p"))
            resizeParagraph(paragraph, fit.size, usual);
    }
    alignNumbers(shape);
}

// Cells are anchored even where the model is too small and run() changes nothing.
void dressTable(const pugi::xml_node& shape, const TableLook& look, const Theme& former, const Inks& inks)
{
    Dresser(shape, look, former, inks).run();
    anchorCells(shape);
}

// Invalid where no plain colour fills much of it.
static QColor mostOf(const QImage& picture, const QRect& area)
{
    // Of 100 by 20 pixels, one exact colour needs more than 600. Letters and soft edges spread
    // over many shades and so seldom win.
    constexpr double least = 0.3;
    QHash<QRgb, int> counts;
    // Clipped to the picture; where nothing is left, no pixel is counted and the answer is
    // invalid.
    const QRect pixels = area & picture.rect();
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            ++counts[picture.pixel(x, y)];
    std::pair<int, QRgb> most;
    // Equal counts are settled by the larger colour value, so the result does not depend on the
    // order of the hash.
    for (auto count = counts.begin(); count != counts.end(); ++count)
        most = std::max(most, std::pair(*count, count.key()));
    return most.first > least * pixels.width() * pixels.height() ? QColor(most.second) : QColor();
}

// Reads the colour from the painted picture, so it also sees what a style has given. The head is
// tried first and sets the flag; else a tint of the body leads to an accent. Nothing is returned
// for a single row, a missing picture or a body without a tint.
TableColour colourOf(const SlideShape& table, const QRectF& box, const QImage& painted, const QSizeF& page,
                     const Inks& inks)
{
    constexpr double clear = 1.6, clearOnDark = 1.25, strong = 1.15, leastTint = 1.07; // contrast
    constexpr double leastChroma = 0.05;
    constexpr int nearHue = 15;
    const std::vector<pugi::xml_node> rows = childrenOf(tableOf(table.node), "a:tr");
    if (rows.size() < 2 || painted.isNull())
        return {};
    const QTransform toPixels = transformBetween({{}, page}, painted.rect());
    // One pixel less on each side, since edges are blurred with what lies around.
    const QRect pixels = toPixels.mapRect(box).toRect().adjusted(1, 1, -1, -1);
    // From EMU to points to pixels. Rows grow with their text, so the stated height is the least
    // they have.
    const double first = rows.front().attribute("h").as_double() / emuPerPoint * toPixels.m22(); // at least
    const QColor ground = inks.groundOf(box);
    // The upper four fifths of it, at least two pixels: of 40 pixels the top 32, which keeps clear
    // of the line below the head.
    const QColor head = mostOf(painted, {pixels.left(), pixels.top(), pixels.width(), std::max(2, int(0.8 * first))});
    // A strong colour shows as a head with little contrast; a pale or grey one needs more, and on
    // a light ground more than on a dark one.
    if (head.isValid() && contrast(head, ground) > (isStrong(head)         ? strong
                                                    : inks.isLight(ground) ? clear
                                                                           : clearOnDark)) {
        const QStringList names = inks.namesOf(head);
        return {names.isEmpty() ? head.name() : names.first(), true};
    }
    // The lower half, to keep the head out of it.
    const QColor body = mostOf(painted, pixels.adjusted(0, pixels.height() / 2, 0, 0));
    if (!body.isValid() || chroma(body) < leastChroma || contrast(body, ground) < leastTint)
        return {};
    // The first accent of a similar hue wins, even if a later one is nearer; plain ones are passed
    // over, as their hue says little.
    for (int accent = 1; accent <= 6; ++accent) {
        const QString name = "accent" + QString::number(accent);
        if (const QColor color = inks.theme().color(name); hueDistance(color, body) < nearHue && !isPlain(color))
            return {name};
    }
    return {shadeFor(body, Qt::white, visibleContrast).name()};
}

// Unlike the other questions here, this one does not look at alpha: a valid fill counts however
// faint it is.
bool hasFilledCells(const pugi::xml_node& shape, const Theme& theme)
{
    const std::vector<pugi::xml_node> cells = descendants(tableOf(shape), "a:tcPr");
    return std::any_of(cells.begin(), cells.end(), [&](auto& cell) { return theme.fillIn(cell).isValid(); });
}

// Either a cell has a tint, or the table lives by coloured lines below its cells, with no fill and
// no upright line anywhere.
bool hasColoursOfItsOwn(const pugi::xml_node& shape, const Theme& theme)
{
    constexpr double leastTint = 0.03;
    const std::vector<pugi::xml_node> cells = descendants(tableOf(shape), "a:tcPr");
    // A see-through fill is judged as it looks on white; a fully transparent one as if it were not
    // there.
    const auto shown = [&](const pugi::xml_node& painted) {
        const QColor colour = theme.fillIn(painted);
        return colour.isValid() && colour.alpha() > 0 ? over(colour, Qt::white) : QColor();
    };
    const auto has = [&](auto isWanted) { return std::any_of(cells.begin(), cells.end(), isWanted); };
    return has([&](auto& cell) { return shown(cell).isValid() && chroma(shown(cell)) > leastTint; }) ||
           (has([&](auto& cell) {
                return shown(cell.child("a:lnB")).isValid() && !isPlain(shown(cell.child("a:lnB")));
            }) &&
            !has([&](auto& cell) {
                return shown(cell).isValid() || shown(cell.child("a:lnL")).isValid() ||
                       shown(cell.child("a:lnR")).isValid();
            }));
}

// Whether a light table shines out of a dark slide. On a light ground the answer is no.
bool glares(const QRectF& table, const QImage& painted, const QSizeF& page, const Inks& inks)
{
    constexpr double loud = 6, most = 0.7; // contrast, and of its lower half
    constexpr int side = 24;               // pixels, in which letters melt
    const QColor ground = inks.groundOf(table);
    if (painted.isNull() || inks.isLight(ground))
        return false;
    const QRect pixels = transformBetween({{}, page}, painted.rect()).mapRect(table).toRect();
    // Shrinking to 24 by 24 averages letters with the cell around them, so what is counted is
    // mostly the fills. The lower half leaves the head out.
    const QImage body = painted.copy(pixels.adjusted(0, pixels.height() / 2, 0, 0) & painted.rect())
                            .scaled(side, side, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    int light = 0;
    for (int y = 0; y < body.height(); ++y)
        for (int x = 0; x < body.width(); ++x)
            light += contrast(body.pixelColor(x, y), ground) > loud;
    // That is 404 or more of the 576 pixels.
    return light > most * side * side;
}
