/*
 * Finds what a shape or table cell looks like by asking a chain of XML nodes, the nearest first,
 * and taking the first answer. The constructor builds the chain: the shape, then for placeholders
 * their counterparts on layout and master, and last a set of text styles. Paragraph and run
 * queries turn it into lists of sources whose positions have a fixed meaning. `standAlone` copies
 * the answers into the shape and then cuts the chain, so it must come after any query that still
 * needs layout or master.
 */
#include "service/package/inheritance.h"

#include "service/package/markup.h"

namespace
{

constexpr double usualSize = 1800; // hundredths of a point
constexpr size_t ownSources = 2;   // a run's and its shape's; the shape's style comes after them

QString typeOf(const pugi::xml_node& shape)
{
    return placeholderOf(shape).attribute("type").as_string("obj");
}

// Finds the counterpart of a placeholder on a layout or master. With `byNumber` an equal `idx`
// within the same family wins; failing that, the first of the family is taken. Subtitles count as
// body text, while date, footer and slide number stay apart, as each is a family by its own type.
pugi::xml_node placeholderBehind(const pugi::xml_node& page, const pugi::xml_node& shape, bool byNumber)
{
    const auto family = [](const pugi::xml_node& one) {
        const QString kind = placeholderKind(one);
        return kind == "footer" ? typeOf(one) : kind == "subTitle" ? QString("body") : kind;
    };
    const unsigned number = placeholderOf(shape).attribute("idx").as_uint();
    pugi::xml_node kindred;
    for (const pugi::xml_node other : shapesIn(page.child("p:cSld").child("p:spTree"))) {
        if (family(other) != family(shape))
            continue;
        if (byNumber && number == placeholderOf(other).attribute("idx").as_uint())
            return other;
        if (!kindred)
            kindred = other;
    }
    return kindred;
}

bool isCellWithStyle(const pugi::xml_node& shape)
{
    // The style is named by the table, two levels above the cell: cell, row, table.
    return is(shape, "a:tc") && shape.parent().parent().child("a:tblPr").child("a:tableStyleId");
}

} // namespace

QString placeholderKind(const pugi::xml_node& shape)
{
    if (!placeholderOf(shape))
        return {};
    const QString type = typeOf(shape);
    if (type == "title" || type == "ctrTitle")
        return "title";
    if (type == "subTitle")
        return type;
    // Whatever is neither title, subtitle nor footer counts as body, including pictures, charts
    // and placeholders without a type.
    return type == "dt" || type == "ftr" || type == "sldNum" || type == "hdr" ? "footer" : "body";
}

Inheritance::Inheritance(const SlideFile& file, const pugi::xml_node& shape)
    : m_shapes{is(shape, "a:tc") ? shape : shownForm(shape)}
{
    const QString kind = placeholderKind(shape);
    // Cells and ordinary shapes have nothing behind them but the deck's default text style.
    if (kind.isEmpty()) {
        m_styles = file.root(file.target("", "officeDocument")).child("p:defaultTextStyle");
        return;
    }
    const pugi::xml_node master = file.root(file.master());
    // The order matters, as every query stops at its first answer: layout before master. The
    // master is searched by family alone, and a counterpart that is missing is left out.
    for (const pugi::xml_node behind :
         {placeholderBehind(file.root(file.layout()), shape, true), placeholderBehind(master, shape, false)})
        if (behind)
            m_shapes.push_back(behind);
    m_styles = master.child("p:txStyles")
                   .child(kind == "title"    ? "p:titleStyle"
                          : kind == "footer" ? "p:otherStyle"
                                             : "p:bodyStyle");
}

QRectF Inheritance::box() const
{
    for (const pugi::xml_node& shape : m_shapes)
        if (frameOf(shape))
            return boxOf(shape);
    return {};
}

QColor Inheritance::fill(const Theme& theme) const
{
    for (const pugi::xml_node& shape : m_shapes)
        if (const QColor found = theme.fillOf(shape); found.isValid())
            return found;
    return {};
}

QColor Inheritance::outline(const Theme& theme) const
{
    for (const pugi::xml_node& shape : m_shapes)
        if (const QColor found = theme.fillIn(shape.child("p:spPr").child("a:ln")); found.isValid())
            return found;
    return {};
}

pugi::xml_attribute Inheritance::ofFrame(const char* attribute) const
{
    for (const pugi::xml_node& shape : m_shapes)
        if (const pugi::xml_attribute found = textBodyOf(shape).child("a:bodyPr").attribute(attribute))
            return found;
    return {};
}

std::vector<pugi::xml_node> Inheritance::paragraphSources(const pugi::xml_node& paragraph) const
{
    const pugi::xml_node own = paragraph.child("a:pPr");
    // Levels count from 0 in the paragraph but from 1 in the styles: `lvl="2"` reads `a:lvl3pPr`.
    // A missing level is 0, and larger ones stop at `a:lvl9pPr`.
    const QByteArray level = "a:lvl" + QByteArray::number(std::clamp(own.attribute("lvl").as_int(), 0, 8) + 1) + "pPr";
    // Sources that don't exist stay in the list as null nodes, which answer every question with
    // null. So index 0 is always the paragraph's own and 1 the shape's, as `ownSources` requires.
    std::vector<pugi::xml_node> sources{own};
    for (const pugi::xml_node& shape : m_shapes)
        sources.push_back(textBodyOf(shape).child("a:lstStyle").child(level.constData()));
    sources.push_back(m_styles.child(level.constData()));
    return sources;
}

std::vector<pugi::xml_node> Inheritance::runSources(const pugi::xml_node& run) const
{
    std::vector<pugi::xml_node> sources = paragraphSources(run.parent());
    for (pugi::xml_node& source : sources)
        source = source.child("a:defRPr");
    // The first place belongs to the run itself, not to defaults within the paragraph's own
    // properties. The others hold the run defaults of the same level.
    sources.front() = run.child("a:rPr");
    return sources;
}

pugi::xml_attribute Inheritance::ofParagraph(const pugi::xml_node& paragraph, const char* attribute) const
{
    for (const pugi::xml_node& source : paragraphSources(paragraph))
        if (const pugi::xml_attribute found = source.attribute(attribute))
            return found;
    return {};
}

double Inheritance::spaceAbove(const pugi::xml_node& paragraph) const
{
    return spaceAt("a:spcBef", paragraph);
}

double Inheritance::spaceBelow(const pugi::xml_node& paragraph) const
{
    return spaceAt("a:spcAft", paragraph);
}

double Inheritance::spaceAt(const char* side, const pugi::xml_node& paragraph) const
{
    constexpr double line = 1.2; // of its letters
    for (const pugi::xml_node& source : paragraphSources(paragraph))
        if (const pugi::xml_node space = source.child(side)) {
            const std::vector<pugi::xml_node> runs = runsOf(paragraph);
            // A share of 20000 before letters of 18 points gives 0.2 * 1.2 * 18 = 4.32 points;
            // exact spacing of 600 gives 6. A share in a paragraph without runs comes out as 0.
            const double share = space.child("a:spcPct").attribute("val").as_double() / 100000;
            return share > 0 && !runs.empty() ? share * line * sizeOf(runs.front())
                                              : space.child("a:spcPts").attribute("val").as_double() / 100;
        }
    return 0;
}

double Inheritance::spacingOf(const pugi::xml_node& paragraph) const
{
    for (const pugi::xml_node& source : paragraphSources(paragraph))
        if (const pugi::xml_node spacing = source.child("a:lnSpc"))
            return spacing.child("a:spcPct").attribute("val").as_double(100000) / 100000;
    // Exact spacing has no `a:spcPct`, so the default of 100000 makes it 1. It still ends the
    // search.
    return 1;
}

pugi::xml_node Inheritance::bulletOf(const pugi::xml_node& paragraph) const
{
    for (const pugi::xml_node& source : paragraphSources(paragraph))
        for (const char* name : {"a:buNone", "a:buAutoNum", "a:buChar", "a:buBlip"})
            if (const pugi::xml_node found = source.child(name))
                return found;
    return {};
}

QColor Inheritance::inkOfBullet(const pugi::xml_node& paragraph, const Theme& theme) const
{
    for (const pugi::xml_node& source : paragraphSources(paragraph)) {
        if (const pugi::xml_node found = source.child("a:buClr"))
            return theme.colorIn(found);
        // The nearest source may say that the bullet follows its text; a colour further away must
        // then not be used.
        if (source.child("a:buClrTx"))
            return {};
    }
    return {};
}

pugi::xml_attribute Inheritance::ofRun(const pugi::xml_node& run, const char* attribute) const
{
    for (const pugi::xml_node& source : runSources(run))
        if (const pugi::xml_attribute found = source.attribute(attribute))
            return found;
    return {};
}

double Inheritance::sizeOf(const pugi::xml_node& run) const
{
    // A size of 2400 with a font scale of 0.9 is shown at 21.6 points.
    return ofRun(run, "sz").as_double(usualSize) / 100 * fontScaleOf(m_shapes.front());
}

QString Inheritance::faceOf(const pugi::xml_node& run, const char* script) const
{
    std::vector<pugi::xml_node> sources = runSources(run);
    if (isCellWithStyle(m_shapes.front()))
        sources.resize(ownSources); // its style gives it the theme's
    for (const pugi::xml_node& source : sources)
        if (const pugi::xml_node found = source.child(script))
            return found.attribute("typeface").value();
    // Without any answer, letters take the theme's minor font, by its reference and not by a name.
    return qstrcmp(script, "a:ea") == 0 ? "+mn-ea" : "+mn-lt";
}

QColor Inheritance::inkOf(const pugi::xml_node& run, const Theme& theme) const
{
    const std::vector<pugi::xml_node> sources = runSources(run);
    for (size_t i = 0; i < sources.size(); ++i) {
        // The font reference of the shape's style ranks below the run and the shape's own list
        // style, but above everything inherited. There are at least three sources, so its turn
        // comes unless a nearer one has a colour.
        const QColor styled =
            i == ownSources ? theme.colorIn(m_shapes.front().child("p:style").child("a:fontRef")) : QColor();
        if (const QColor ink = styled.isValid() ? styled : theme.fillIn(sources[i]); ink.isValid())
            return ink;
    }
    return theme.color("tx1");
}

void Inheritance::writeOut(pugi::xml_node paragraph) const
{
    const pugi::xml_node bullet = bulletOf(paragraph);
    // Paragraph properties must be the first child of the paragraph, hence prepended.
    pugi::xml_node own = paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
    for (const char* name : {"marL", "indent", "algn"})
        if (const pugi::xml_attribute found = ofParagraph(paragraph, name); found && !own.attribute(name))
            own.append_copy(found);
    for (const pugi::xml_node& source : paragraphSources(paragraph))
        for (const char* name : {"a:lnSpc", "a:spcBef", "a:spcAft", "a:buFont"})
            if (source.child(name) && !own.child(name) && !own.child("a:buFontTx"))
                putInOrder(own.append_copy(source.child(name)));
    // A picture bullet refers to its image by an id that holds only within its own part of the
    // package. Copied to the slide it would point elsewhere, so a plain dot replaces it.
    if (bullet && bullet.parent() != own)
        putInOrder(is(bullet, "a:buBlip") ? appendMarkup(own, "<a:buChar char=\"•\"/>") : own.append_copy(bullet));

    for (const pugi::xml_node run : runsOf(paragraph))
        for (const char* name : {"sz", "b", "i"})
            if (const pugi::xml_attribute found = ofRun(run, name); found && !run.child("a:rPr").attribute(name))
                lettersOf(run).append_copy(found);
    const pugi::xml_node end =
        paragraph.child("a:endParaRPr") ? paragraph.child("a:endParaRPr") : paragraph.append_child("a:endParaRPr");
    // The end mark is passed as if it were a run. It has no `a:rPr` child, so `ofRun` finds only
    // inherited sizes, and its own size has to be tested here.
    if (const pugi::xml_attribute size = ofRun(end, "sz"); size && !end.attribute("sz"))
        set(end, "sz", size.value());
}

void Inheritance::writeOutInkAndFaces(const pugi::xml_node& run) const
{
    const std::vector<pugi::xml_node> sources = runSources(run);
    // Takes the nearest source that has one of the names, and no more. At index 0 the run has it
    // already, so nothing is copied, but the search still ends.
    const auto take = [&](std::initializer_list<const char*> names, size_t count) {
        for (size_t i = 0; i < count; ++i)
            for (const char* name : names)
                if (const pugi::xml_node found = sources[i].child(name)) {
                    if (i > 0)
                        putInOrder(lettersOf(run).append_copy(found));
                    return;
                }
    };
    // A colour in the style's font reference stays with the shape and outranks inherited ones, as
    // in `inkOf`. Copying one from layout or master into the run would override it.
    const bool hasStyle = m_shapes.front().child("p:style").child("a:fontRef").first_child();
    take({"a:solidFill", "a:gradFill", "a:noFill"}, hasStyle ? ownSources : sources.size());
    take({"a:latin"}, sources.size());
    take({"a:ea"}, sources.size());
}

void Inheritance::standAlone(bool staysWithTheme)
{
    pugi::xml_node shape = m_shapes.front();
    if (!placeholderOf(shape))
        return;
    // The box is written out while layout and master can still be asked; a placeholder often has
    // no frame of its own.
    setBox(shape, box());
    // A placeholder may leave its form to the layout; on its own it needs one, placed right after
    // `a:xfrm` as the schema orders it.
    if (pugi::xml_node own = shape.child("p:spPr"); own && !own.child("a:prstGeom") && !own.child("a:custGeom"))
        own.insert_move_after(appendMarkup(own, "<a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom>"),
                              own.child("a:xfrm"));
    pugi::xml_node frame = textBodyOf(shape).child("a:bodyPr");
    for (const char* name : {"anchor", "lIns", "tIns", "rIns", "bIns", "numCol", "vert"})
        if (const pugi::xml_attribute found = ofFrame(name); found && !frame.attribute(name))
            frame.append_copy(found);
    for (const pugi::xml_node paragraph : textBodyOf(shape).children("a:p")) {
        writeOut(paragraph);
        // Without its theme the shape gets no colours or faces written in, so its letters can take
        // those of the new one.
        for (const pugi::xml_node run : staysWithTheme ? runsOf(paragraph) : std::vector<pugi::xml_node>())
            writeOutInkAndFaces(run);
    }
    // Only now may the mark and the chain go, since each step above reads through `m_shapes`.
    // Afterwards the shape is no placeholder, and a second call returns at once.
    applicationPart(shape).remove_child("p:ph");
    m_shapes.resize(1);
}
