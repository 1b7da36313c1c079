/*
 * Finds the chart part behind a shape and reads or rewrites the fonts of its whole text or of its
 * title. Both elements share one path: ownerOf picks the node that carries the text, textOf the
 * body in it, and the faces stand in run formats or in the defaults of paragraphs. Reading takes
 * the first format that states a face, while writing goes to the run formats and the paragraph
 * defaults alike, so that a run's own face doesn't keep hiding the new one.
 */
#include "host/document/charttexts.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"

namespace charttexts
{

namespace
{

pugi::xml_node spaceOf(const Shape& shape)
{
    if (shape.isFree())
        return {};
    const char* id = shapenode::graphicData(shape.node()).child("c:chart").attribute("r:id").value();
    const package::Part* part = shape.part()->target(QString::fromUtf8(id));
    // The relationship may lead to a part of another kind, so the root's name decides whether the
    // callers get a node at all.
    return part && std::string_view(part->root().name()) == "c:chartSpace" ? part->root() : pugi::xml_node();
}

pugi::xml_node ownerOf(const Shape& shape, Element element)
{
    const pugi::xml_node space = spaceOf(shape);
    return element == Element::Area ? space : space.child("c:chart").child("c:title");
}

pugi::xml_node textOf(pugi::xml_node owner)
{
    const pugi::xml_node rich = owner.child("c:tx").child("c:rich");
    return rich ? rich : owner.child("c:txPr");
}

pugi::xml_node defaultsOf(pugi::xml_node paragraph)
{
    return paragraph.child("a:pPr").child("a:defRPr");
}

// The order of the formats is their precedence, and an empty typeface counts as not stated.
QString faceIn(std::initializer_list<pugi::xml_node> formats, const char* script)
{
    for (const pugi::xml_node format : formats)
        if (const char* face = format.child(script).attribute("typeface").value(); *face)
            return QString::fromUtf8(face);
    return {};
}

pugi::xml_node ensureText(package::Journal& journal, pugi::xml_node owner, Element element)
{
    if (const pugi::xml_node stated = textOf(owner))
        return stated;
    // The schema fixes the order of children: in the chart space c:txPr follows c:spPr, or c:chart
    // where that is missing, and in a title it precedes c:extLst.
    const pugi::xml_node after = owner.child("c:spPr") ? owner.child("c:spPr") : owner.child("c:chart");
    return journal.insertXml(owner, "<c:txPr><a:bodyPr/><a:lstStyle/></c:txPr>",
                             element == Element::Area ? after.next_sibling() : owner.child("c:extLst"));
}

void writeFace(package::Journal& journal, pugi::xml_node format, const char* script, const QString& face)
{
    if (face.isEmpty() || faceIn({format}, script) == face)
        return;
    journal.removeChildren(format, {script}); // with what it told of the former face
    journal.setAttribute(journal.ensure(format, script), "typeface", face.toStdString());
}

} // namespace

bool hasTitle(const Shape& chart)
{
    return !ownerOf(chart, Element::Title).empty();
}

std::vector<Run> titleRuns(const Shape& chart)
{
    const pugi::xml_node title = ownerOf(chart, Element::Title);
    const drawing::ThemeFontScheme* scheme = title ? chart.page().themeAgent().fontScheme() : nullptr;
    if (!scheme)
        return {};
    // The chart's own defaults are the last place asked before the theme's body fonts, which
    // "+mn-lt" and "+mn-ea" refer to.
    const pugi::xml_node area = defaultsOf(spaceOf(chart).child("c:txPr").child("a:p"));
    std::vector<Run> runs;
    const auto add = [&](const char* words, pugi::xml_node format, pugi::xml_node paragraph) {
        const auto face = [&](const char* script, const char* otherwise) {
            const QString stated = faceIn({format, defaultsOf(paragraph), area}, script);
            return scheme->resolve(stated.isEmpty() ? QString(otherwise) : stated);
        };
        runs.push_back({QString::fromUtf8(words), face("a:latin", "+mn-lt"), face("a:ea", "+mn-ea")});
    };
    for (const pugi::xml_node run : package::findNamed(title.child("c:tx"), "a:r"))
        add(run.child_value("a:t"), run.child("a:rPr"), run.parent());
    // A title taken from a cell has its words in the cached c:v instead of in runs, so its format
    // comes from the paragraph defaults in c:txPr.
    for (const pugi::xml_node cell : package::findNamed(title.child("c:tx"), "c:v"))
        add(cell.child_value(), {}, textOf(title).child("a:p"));
    return runs;
}

Fonts statedFonts(const Shape& chart, Element element)
{
    // Just the first paragraph and its first run are asked, so a text of mixed fonts reports the
    // one it starts with.
    const pugi::xml_node paragraph = textOf(ownerOf(chart, element)).child("a:p");
    const pugi::xml_node run = paragraph.child("a:r").child("a:rPr");
    return {faceIn({run, defaultsOf(paragraph)}, "a:latin"), faceIn({run, defaultsOf(paragraph)}, "a:ea")};
}

HRESULT setFonts(Shape& chart, Element element, const Fonts& fonts)
{
    const pugi::xml_node owner = ownerOf(chart, element);
    if (!owner)
        return E_FAIL;
    if (fonts.latin.isEmpty() && fonts.eastAsian.isEmpty())
        return S_FALSE;
    return chart.presentation().transactionTool().change([&] {
        package::Journal& journal = chart.journal();
        const pugi::xml_node body = ensureText(journal, owner, element);
        // A c:txPr made just now has no paragraph, and the defaults need one to stand in. Runs
        // without a:rPr get none, as they follow these defaults.
        journal.ensure(body, "a:p");
        std::vector<pugi::xml_node> formats = package::findNamed(body, "a:rPr");
        for (const pugi::xml_node paragraph : body.children("a:p"))
            formats.push_back(journal.ensure(journal.ensure(paragraph, "a:pPr"), "a:defRPr"));
        for (const pugi::xml_node format : formats) {
            writeFace(journal, format, "a:latin", fonts.latin);
            writeFace(journal, format, "a:ea", fonts.eastAsian);
        }
        return S_OK;
    });
}

} // namespace charttexts
