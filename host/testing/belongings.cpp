/*
 * Counts what a presentation holds by reading its unpacked XML, and compares two such counts. The
 * presentation part lists the slides by relation id; each id leads to a slide part, whose shape
 * tree is walked recursively, followed by its notes. Each slide fills a map of its own, and these
 * are added up. The comparison knows only keys and numbers, so a word that moves to another slide
 * is not lost.
 */
#include "host/testing/belongings.h"

#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QApplication>
#include <QCryptographicHash>
#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <pugixml.hpp>

namespace
{

using Parts = QMap<QString, QByteArray>;

// The digest makes a key of the bytes, so a picture stays the same when its part gets another
// name.
QString digestOf(const QByteArray& bytes)
{
    return QString::fromLatin1(QCryptographicHash::hash(bytes, QCryptographicHash::Md5).toHex());
}

struct Relation {
    QString kind;
    QString target; // a part, or an address outside
};

// A part with what it leads to.
struct Page {
    // The relations lie beside the part: those of "ppt/slides/slide1.xml" are in
    // "ppt/slides/_rels/slide1.xml.rels". A name that is not among the parts gives an empty tree
    // and no relations.
    Page(const Parts& parts, const QString& name)
    {
        const QByteArray xml = parts.value(name);
        // Keeps the text of a run that is just a space. Otherwise the words on both sides of it
        // would grow together.
        tree.load_buffer(xml.data(), xml.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);

        const QFileInfo place(name);
        const QByteArray list = parts.value(place.path() + "/_rels/" + place.fileName() + ".rels");
        pugi::xml_document listed;
        listed.load_buffer(list.data(), list.size());
        for (const pugi::xml_node one : listed.document_element().children()) {
            // Targets inside the file become part names: "../media/image1.png" in
            // "ppt/slides/slide1.xml" gives "ppt/media/image1.png", and a leading slash counts
            // from the root. External ones stay as they are.
            QString target = QString::fromUtf8(one.attribute("Target").value());
            if (one.attribute("TargetMode").value() != QByteArray("External"))
                target = target.startsWith('/') ? target.mid(1) : QDir::cleanPath(place.path() + '/' + target);
            relations.insert(one.attribute("Id").value(),
                             {QString::fromUtf8(one.attribute("Type").value()).section('/', -1), target});
        }
    }

    pugi::xml_document tree;
    QMap<QByteArray, Relation> relations;
};

QString textsOf(pugi::xml_node node, const char* path)
{
    QString texts;
    pugi::xpath_node_set all = node.select_nodes(path);
    all.sort(); // a union comes in any order
    for (const pugi::xpath_node& found : all)
        texts += found.node().name() == QByteArray("a:br") ? " " : QString::fromUtf8(found.node().text().get());
    return texts;
}

void addWords(pugi::xml_node paragraph, const QString& kind, Belongings& found)
{
    // Each Han character is a word of its own, as there are no spaces to cut at; other letters and
    // digits go together in runs.
    static const QRegularExpression word(QStringLiteral("\\p{Han}|(?:(?!\\p{Han})[\\p{L}\\p{N}])+"));
    // The texts are joined before they are cut, since a word can be spread over several runs:
    // "gar" and "den" count as "garden".
    for (auto words = word.globalMatch(textsOf(paragraph, "a:r/a:t | a:br | .//m:t")); words.hasNext();)
        ++found[kind + ' ' + words.next().captured()];
}

// A chart is known by the values in its XML, so it survives being written anew with the same
// numbers. A file that is not among the parts is known by its target instead. Other kinds, and the
// empty one of an unknown id, add nothing.
void addRelated(const Parts& parts, const Relation& related, Belongings& found)
{
    static const QStringList files{"image", "video", "audio", "media", "oleObject", "package"};
    if (related.kind == "hyperlink")
        found["link " + related.target] = 1;
    else if (related.kind == "slide")
        found["jump to a slide"] = 1;
    else if (related.kind == "chart")
        ++found["chart " + digestOf(textsOf(Page(parts, related.target).tree, "//c:v").toUtf8())];
    else if (files.contains(related.kind))
        found[related.kind + ' ' + digestOf(parts.value(related.target, related.target.toUtf8()))] = 1;
}

void addContent(const Parts& parts, const Page& page, pugi::xml_node node, const QString& kind, Belongings& found)
{
    // A shape has its properties in its first child, so a hidden one is seen from its own node and
    // skipped with all that is below it. On other nodes the lookup finds nothing and gives false.
    if (node.first_child().child("p:cNvPr").attribute("hidden").as_bool())
        return;
    if (node.name() == QByteArray("a:p"))
        addWords(node, kind, found);
    // Three rows of four cells give "table of 12 cells"; the words in them are found further down
    // the walk.
    if (node.name() == QByteArray("a:tbl"))
        ++found[QStringLiteral("table of %1 cells").arg(node.select_nodes("a:tr/a:tc").size())];
    // Goes by the prefix, so r:embed, r:link and r:id need no list of their own.
    for (const pugi::xml_attribute attribute : node.attributes())
        if (QByteArray(attribute.name()).startsWith("r:"))
            addRelated(parts, page.relations.value(attribute.value()), found);
    for (const pugi::xml_node child : node.children())
        addContent(parts, page, child, kind, found);
}

} // namespace

Belongings belongingsOf(const QByteArray& file)
{
    const Parts parts = partsOf(file);
    const Page presentation(parts, QStringLiteral("ppt/presentation.xml"));
    Belongings all;
    // Only listed slides count, not a slide part that merely lies in the file.
    for (const pugi::xpath_node& entry : presentation.tree.select_nodes("//p:sldIdLst/p:sldId")) {
        const Page slide(parts, presentation.relations.value(entry.node().attribute("r:id").value()).target);
        Belongings found; // files and links count once a slide
        // Starts at the shape tree, so a picture in the slide's background is not counted.
        addContent(parts, slide, slide.tree.select_node("//p:spTree").node(), "word", found);
        for (const Relation& related : slide.relations) {
            if (related.kind != "notesSlide")
                continue;
            // Notes have their own prefix: a word moved from the slide into the notes counts as
            // lost.
            const Page notes(parts, related.target);
            addContent(parts, notes, notes.tree, "note", found);
        }
        for (auto one = found.begin(); one != found.end(); ++one)
            all[one.key()] += one.value();
    }
    return all;
}

// A key is reported once if it became rarer, no matter by how much: 3 before and 1 after give one
// entry. New keys are ignored.
QStringList lostBetween(const QByteArray& before, const QByteArray& after)
{
    const Belongings had = belongingsOf(before);
    const Belongings has = belongingsOf(after);
    QStringList lost;
    for (auto one = had.begin(); one != had.end(); ++one)
        if (has.value(one.key()) < one.value())
            lost.append(one.key());
    return lost;
}

QString sampleTalk(const QString& name)
{
    return testApplication().applicationDirPath() + QStringLiteral("/samples/talk-%1.pptx").arg(name);
}
