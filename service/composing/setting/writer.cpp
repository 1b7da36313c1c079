/*
 * Fills a shape of the design with planned words. The write method lifts the sample paragraph out
 * and puts the planned ones in its place: writeMark sets their indents and marks, writePart cuts
 * the user's runs to the planned ranges and appends them through appendRun, and keepEmphasis lays
 * the user's own marks over the design's letters. A Look carries ink, size and weight down this
 * path, while m_firstNumbers goes on from one paragraph to the next. The user's nodes are read
 * during the writing, so they must still exist. The second form for equations comes last, since it
 * copies the finished shape.
 */
#include "service/composing/setting/writer.h"

#include "service/package/markup.h"
#include "service/reading/texts/ticks.h"

namespace
{

constexpr double leastColourful = 0.2; // greys mark nothing

// Greyed out: a line of the same rank is black or white, whatever the ground.
bool isMuted(const QColor& ink, const SlideShape& shape, const SlideLine& line)
{
    // With black lines beside it, a grey counts as muted if its contrast with the black is above 3
    // and with white above 1.2. The last bound leaves out ink that is all but white itself.
    constexpr double strong = 12, paler = 3, grey = 1.2; // contrasts
    return ink.isValid() && isPlain(ink) &&
           std::any_of(shape.lines.begin(), shape.lines.end(), [&](const SlideLine& other) {
               // The end of the scale that lies far from the other line's ink. A middle grey is
               // more than 12 away from neither end, so it can't serve as the strong line to
               // compare with.
               const QColor opposite = contrast(other.ink, Qt::white) > strong ? Qt::white : Qt::black;
               return other.level == line.level && other.ink.isValid() && contrast(other.ink, opposite) > strong &&
                      contrast(other.ink, ink) > paler && contrast(ink, opposite) > grey;
           });
}

QString spacing(const char* name, double points)
{
    // The file counts in hundredths of a point, so 4.5 points become 450. Both places marked %1
    // get the name, as one arg call fills them together.
    return QString("<a:%1><a:spcPts val=\"%2\"/></a:%1>").arg(name).arg(std::lround(points * 100));
}

} // namespace

// Content, theme, inks and heirs are kept as references and must outlive the writer. Of these,
// only the heirs are changed.
Writer::Writer(const SlideContent& content, const Theme& former, const Inks& inks, Heirs& heirs, bool isOwnLook)
    : m_content(content)
    , m_former(former)
    , m_inks(inks)
    , m_heirs(heirs)
    , m_isOwnLook(isOwnLook)
{
}

static bool isBold(const pugi::xml_node& run, const SlideLine& line)
{
    // A run without the attribute takes the weight that was read for its line.
    return run.child("a:rPr").attribute("b").as_bool(line.bold);
}

// Some of its words are bold, which nobody would see any more if all became so.
static bool hasStressedWords(const SlideLine& line)
{
    int bold = 0, plain = 0;
    // Runs of mere blanks count on neither side, or a bold space between plain words would pass
    // for stress.
    for (const pugi::xml_node run : line.paragraph.children("a:r"))
        if (!QString(run.child("a:t").text().get()).trimmed().isEmpty())
            ++(isBold(run, line) ? bold : plain);
    return bold > 0 && plain > 0;
}

// The text needs at least one paragraph, and each paragraph at least one part, for their first
// ones are taken without a check. The shape's first paragraph and its first run serve as the
// sample.
void Writer::write(pugi::xml_node shape, const PlannedText& text, const QColor& ground, double contrast)
{
    pugi::xml_node body = textBodyOf(shape);
    pugi::xml_document sample;
    // The sample is copied to a document of its own because the next step destroys the paragraphs
    // of the shape. It must live as long as the look, whose letters point into it.
    const pugi::xml_node form = sample.append_copy(body.child("a:p"));
    while (body.remove_child("a:p"))
        ;
    setBox(shape, text.place.box);
    set(body.child("a:bodyPr"), "anchor", text.place.anchor);

    Look look{form.child("a:r").child("a:rPr"), ground, contrast};
    // The ink goes into the sample's letters once, and appendRun copies it from there into the
    // runs.
    setFill(look.letters, m_inks.readable(inkFor(text, look.ground), look.ground, contrast));
    m_firstNumbers.clear();
    const QColor inkOfFirst = lineOf(m_content, text.paragraphs.first().parts.first()).ink;
    for (const PlannedParagraph& planned : text.paragraphs) {
        const QColor users = lineOf(m_content, planned.parts.first()).ink;
        // Where the first paragraph is black and the points below it are orange, orange becomes
        // the ink of their rank. Paragraphs of level 0, or with the same ink as the first, get
        // none.
        look.ofRank = m_isOwnLook && planned.level > 0 && users != inkOfFirst ? users : QColor();
        pugi::xml_node paragraph = body.append_child("a:p");
        pugi::xml_node properties = paragraph.append_copy(form.child("a:pPr"));
        const bool runsRightToLeft = textOf(m_content, planned.parts).isRightToLeft();
        set(properties, "rtl", int(runsRightToLeft)); // the deck's own texts may run otherwise
        // Line spacing is written only where the sample gives it in percent: 0.9 becomes 90000.
        if (const pugi::xml_node lines = properties.child("a:lnSpc").child("a:spcPct"))
            set(lines, "val", std::lround(text.place.spacing * 100000));
        set(properties, "algn", planned.hang <= 0 ? text.place.align : runsRightToLeft ? "r" : "l");
        look.size = planned.size;
        writeMark(properties, planned, look);

        // The number goes in front, so an index below number.size() means the number and the rest
        // the words.
        const TextParts parts = planned.number + planned.parts;
        // Applies only where the whole paragraph is to be bold and the user's line mixes both
        // weights. Then writePart leaves the plain pieces plain.
        look.keepsPlain = !text.place.bold && planned.boldParts == planned.parts.size() &&
                          hasStressedWords(lineOf(m_content, planned.parts.first()));
        for (int i = 0; i < parts.size(); ++i) {
            // The number is as bold as the words it leads. With one part of number and two bold
            // parts, indexes 0 to 2 are bold and 3 is not.
            look.bold = text.place.bold || (planned.boldParts > 0 && i < planned.number.size() + planned.boldParts);
            // The first part has nothing before it, so a paragraph without a number gets no tab:
            // index 0 is tested first.
            const QString joint = i == 0                       ? QString()
                                  : i == planned.number.size() ? "\t"
                                                               : jointBetween(m_content, parts[i - 1], parts[i]);
            if (!joint.isEmpty())
                appendRun(paragraph, joint, look);
            look.label = look.bold && !text.place.bold ? text.labels : QString();
            writePart(paragraph, parts[i], look);
            // Records where the words went, from the user's shape and paragraph to the new ones,
            // one entry for each part. The paragraph is already in its place, so its position can
            // be counted.
            m_heirs.texts.append({idOf(m_content.shapes[parts[i].shape].node),
                                  positionOf(lineOf(m_content, parts[i]).paragraph), idOf(shape),
                                  positionOf(paragraph)});
        }
    }
}

// In the deck's own look plain words keep their ink, such as a dark grey.
QString Writer::inkFor(const PlannedText& text, const QColor& ground) const
{
    // The user's ink wins only if it is nearly grey, readable on this ground and not the theme's
    // own text colour. Otherwise the planned ink stands.
    const QColor own = lineOf(m_content, text.paragraphs.first().parts.first()).ink;
    if (!m_isOwnLook || text.place.ink != "tx1" || !own.isValid() || chroma(own) > leastColourful ||
        contrast(own, ground) < readableContrast || own == m_inks.theme().color("tx1"))
        return text.place.ink;
    // A name from the theme is preferred to a fixed value, so that the words follow the theme.
    const QStringList names = m_inks.namesOf(own);
    return names.isEmpty() ? own.name() : names.first();
}

void Writer::writeMark(pugi::xml_node properties, const PlannedParagraph& paragraph, const Look& look)
{
    set(properties, "marL", emu(paragraph.margin));
    set(properties, "indent", -emu(paragraph.hang));
    if (paragraph.level > 0)
        set(properties, "lvl", paragraph.level);
    properties.remove_child("a:spcBef");
    putInOrder(appendMarkup(properties, spacing("spcBef", paragraph.before)));
    putInOrder(appendMarkup(properties, spacing("spcAft", 0)));

    const SlideLine& line = lineOf(m_content, paragraph.parts.first());
    // Cutting the list to this level forgets the deeper ones: after a paragraph of level 0,
    // numbers on level 1 begin anew. New entries start at 0, which means no row yet.
    m_firstNumbers.resize(paragraph.level + 1);
    int& first = m_firstNumbers.last();
    // Ordinals 3, 4, 5 all keep 3 as their first number, while a 1 among them begins a new row.
    // Paragraphs without a number set it back to 0, which is why this comes before the return for
    // unmarked ones.
    first = paragraph.mark != Mark::Number ? 0 : first == 0 || line.ordinal == 1 ? line.ordinal : first;
    if (paragraph.mark == Mark::None)
        return;
    if (paragraph.mark == Mark::Bullet && line.followsBreak && line.mark == Mark::Bullet &&
        paragraph.parts.first().start == 0) { // it goes on below the words of the bullet before it
        set(properties, "indent", 0);
        return;
    }
    // Paragraphs that have returned by now keep the sample's buNone, if there is one.
    properties.remove_child("a:buNone");
    // A tick of the user's is taken over with its font, which has to stand before it. If it has no
    // font, that copy adds nothing.
    if (const pugi::xml_node tick = tickOf(line.paragraph)) {
        for (const pugi::xml_node& own : {tick.parent().child("a:buFont"), tick})
            properties.append_copy(own);
        return;
    }
    // A number is read like the text and needs its contrast, whereas a bullet need only be seen.
    const QString ink = m_inks.readable(m_inks.accentOn(look.ground), look.ground,
                                        paragraph.mark == Mark::Number ? look.contrast : visibleContrast);
    appendMarkup(properties, "<a:buClr>" + colorMarkup(ink) + "</a:buClr>");
    // A number whose style is unknown falls back to a bullet. Level 1 with margin 36 and hang 18
    // gets a dash, but with margin 18 it stands at the very edge and gets a round one.
    if (paragraph.mark == Mark::Bullet || line.numbering.isEmpty()) {
        appendMarkup(properties, QString("<a:buFont typeface=\"Arial\"/><a:buChar char=\"%1\"/>")
                                     .arg(paragraph.level % 2 && paragraph.margin > paragraph.hang ? "–" : "•"));
        return;
    }
    const pugi::xml_node number = appendMarkup(properties, "<a:buFont typeface=\"+mn-lt\"/><a:buAutoNum/>");
    set(number, "type", line.numbering);
    // The row's first number goes into all its paragraphs, as the counting from there is done by
    // the program that shows them. One is the default and needs no attribute.
    if (first > 1)
        set(number, "startAt", first);
}

pugi::xml_node Writer::appendRun(pugi::xml_node paragraph, const QString& text, const Look& look) const
{
    pugi::xml_node run = paragraph.append_child("a:r");
    // A copy for each run, so that later changes to its letters don't reach the sample.
    const pugi::xml_node letters = run.append_copy(look.letters);
    if (!look.label.isEmpty())
        setFill(letters, look.label);
    set(letters, "sz", std::lround(look.size * 100));
    set(letters, "b", int(look.bold));
    if (!letters.attribute("i")) // some decks slant all their boxes
        set(letters, "i", 0);
    run.append_child("a:t").text() = text.toUtf8().constData();
    return run;
}

void Writer::writePart(pugi::xml_node paragraph, const TextPart& part, const Look& look) const
{
    const SlideLine& line = lineOf(m_content, part);
    // Both ends count characters of the whole paragraph. For pieces "Buy " and "milk", start 2 and
    // end 6 take 2 to 4 of the first and 0 to 2 of the second.
    const int start = line.offset + part.start, end = start + part.length;
    int position = 0;
    for (const pugi::xml_node piece : line.paragraph.children()) {
        const QString text = textOfRun(piece);
        const int from = std::max(start - position, 0), to = std::min(end - position, text.size());
        position += text.size();
        if (from >= to)
            continue;
        // It can't be cut, so it goes to the part that holds its first character. A part that
        // begins further inside skips it.
        if (!is(piece, "a:r") && !is(piece, "a:fld")) { // an equation, which goes whole
            if (from > 0)
                continue;
            for (const pugi::xml_node letters : descendants(paragraph.append_copy(piece), "a:rPr")) {
                set(letters, "sz", std::lround(look.size * 100));
                setFill(letters, inkOf(look.letters));
            }
            continue;
        }
        // A copy, so that a plain piece doesn't take the bold and the label from the pieces after
        // it.
        Look own = look;
        if (look.keepsPlain && !isBold(piece, line)) {
            own.bold = false;
            own.label.clear();
        }
        pugi::xml_node run = appendRun(paragraph, text.mid(from, to - from).replace('\t', ' '), own);
        keepEmphasis(run.child("a:rPr"), piece.child("a:rPr"), part, own);
        // Only a field taken whole stays one. A piece of it becomes plain text, as an update would
        // bring back all its words.
        if (is(piece, "a:fld") && to - from == text.size()) {
            run.set_name("a:fld");
            for (const pugi::xml_attribute attribute : piece.attributes())
                run.append_copy(attribute);
        }
    }
}

// Whether most lines of its rank in the same text are otherwise, or also most on the slide, or those below it.
template<class Differs>
bool Writer::standsOut(const SlideShape& shape, const SlideLine& line, bool alsoOnSlide, Differs differs) const
{
    // The line itself is counted too, as not differing. Three others against two like it give 1,
    // which stands out; a tie does not.
    int balance = 0, onSlide = 0;
    bool leads = false;
    for (const SlideLine& other : shape.lines) {
        if (other.level == line.level && other.mark == line.mark)
            balance += differs(other) ? 1 : -1;
        leads |= other.level > line.level && differs(other);
    }
    for (const SlideShape& text : m_content.shapes)
        if (text.placeholder.isEmpty() || text.placeholder == "body")
            for (const SlideLine& other : text.lines)
                onSlide += differs(other) ? 1 : -1;
    return balance > 0 || (alsoOnSlide && (leads || onSlide > 0));
}

// A table's, which are plain, so that a bold note is not.
bool Writer::standsBesideCells() const
{
    // Without a table the balance stays 0 and the answer is no.
    int balance = 0;
    for (const SlideShape& shape : m_content.shapes)
        for (const TableCell& cell : shape.cells)
            balance += cell.isBold ? -1 : 1;
    return m_isOwnLook && balance > 0;
}

void Writer::keepEmphasis(pugi::xml_node letters, const pugi::xml_node& source, const TextPart& part,
                          const Look& look) const
{
    const SlideShape& shape = m_content.shapes[part.shape];
    const SlideLine& line = lineOf(m_content, part);
    for (const char* name : {"i", "u", "strike", "baseline", "lang", "altLang"})
        if (source.attribute(name))
            set(letters, name, source.attribute(name).value());
    if (m_isOwnLook && line.slants && !source.attribute("i"))
        set(letters, "i", 1);
    // A bold word in a plain line stays bold. A line that is bold as a whole keeps it only if it
    // stands out, or beside plain cells; otherwise the weight of the design holds. Nothing here
    // takes bold away.
    if ((source.attribute("b") ? source.attribute("b").as_bool() : line.bold) &&
        (!line.bold || standsOut(shape, line, true, [](auto& other) { return !other.bold; }) || standsBesideCells()))
        set(letters, "b", 1);
    if (const pugi::xml_node face = source.child("a:latin"); isMonospaced(face.attribute("typeface").value()))
        set(letters.child("a:latin"), "typeface", face.attribute("typeface").value());
    if (const pugi::xml_node symbols = source.child("a:sym"))
        putInOrder(letters.append_copy(symbols));

    QColor ground = look.ground;
    // Read with the former theme, for which the user's letters were written. From here on
    // contrasts are measured against the highlight.
    if (const QColor highlight = m_former.colorIn(source.child("a:highlight")); highlight.isValid()) {
        putInOrder(appendMarkup(letters, "<a:highlight>" +
                                             colorMarkup(ground.rgb() == highlight.rgb() ? "bg1" : highlight.name()) +
                                             "</a:highlight>"));
        ground = highlight;
        setFill(letters, m_inks.readable(inkOf(look.letters), ground));
    }
    const QColor own = m_former.fillIn(source), ink = own.isValid() ? own : look.ofRank;
    const bool isColoured = ink.isValid() && chroma(ink) > leastColourful;
    const bool isVisible = contrast(ink, ground) >= visibleContrast; // else the panel's own ink is the better one
    // An orange word in a black line keeps its colour in any look. An orange line among two black
    // ones does too, its balance being 2 - 1 = 1. If all are orange, a foreign look gives them its
    // own ink.
    if (isColoured &&
        ((m_isOwnLook && isVisible) || ink == look.ofRank || ink != line.ink ||
         standsOut(shape, line, m_isOwnLook && isVisible, [&](auto& other) { return other.ink != line.ink; })))
        setFill(letters, m_inks.readable(ink.name(), ground, look.contrast));
    else if (m_isOwnLook && isMuted(ink.isValid() ? ink : line.ink, shape, line))
        setFill(letters, m_inks.readable((ink.isValid() ? ink : line.ink).name(), ground, look.contrast));

    for (const char* name : {"a:hlinkClick", "a:hlinkMouseOver"}) {
        // The link of a whole shape goes with its words, which may share their new shape with others.
        const bool isClick = qstrcmp(name, "a:hlinkClick") == 0;
        const pugi::xml_node own = source.child(name) || !isClick ? source.child(name) : linkOf(shape.node);
        if (!own)
            continue;
        pugi::xml_node link = putInOrder(letters.append_copy(own));
        link.remove_child("a:extLst");
        // Links are shown in the theme's link colour whatever their fill, so where that is too
        // weak here they must be told to use their own.
        if (contrast(m_inks.theme().color("hlink"), ground) < look.contrast)
            showInOwnInk(link);
    }
}

void Writer::addPlainForm(pugi::xml_node shape)
{
    if (descendants(shape, "a14:m").empty())
        return;
    // Put right before the shape, so that the new pair keeps its place in the stacking order.
    pugi::xml_node forms = shape.parent().insert_child_before("mc:AlternateContent", shape);
    set(forms, "xmlns:mc", "http://schemas.openxmlformats.org/markup-compatibility/2006");
    pugi::xml_node choice = forms.append_child("mc:Choice");
    set(choice, "xmlns:a14", "http://schemas.microsoft.com/office/drawing/2010/main");
    set(choice, "xmlns:m", "http://schemas.openxmlformats.org/officeDocument/2006/math");
    set(choice, "Requires", "a14");
    // The shape itself moves into the choice, and the fallback gets a copy. Only the copy loses
    // its equations below.
    const pugi::xml_node plain = forms.append_child("mc:Fallback").append_copy(choice.append_move(shape));
    for (pugi::xml_node paragraph : textBodyOf(plain).children("a:p"))
        for (pugi::xml_node piece = paragraph.first_child(); piece; piece = piece.next_sibling()) {
            if (!is(piece, "a14:m") && !is(piece, "mc:AlternateContent"))
                continue;
            pugi::xml_node run = paragraph.insert_child_after("a:r", piece);
            run.append_child("a:t").text() = textOfRun(piece).toUtf8().constData();
            // The loop's node moves on to the new run before the old one is destroyed, so that
            // next_sibling is asked of a living node.
            paragraph.remove_child(std::exchange(piece, run));
        }
}
