/*
 * Opens, edits and saves decks built in memory. Entries are altered, zipped and opened; edits go
 * through a Journal, and the saved bytes are compared with the archive that went in, as a whole or
 * entry by entry. Much of it rests on one rule: a package in the state in which it was opened
 * saves exactly the bytes it was opened from.
 */
#include "host/package/package.h"

#include "host/package/journal.h"
#include "host/package/small_deck_test.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <csignal>
#include <cstring>

#include <sys/resource.h>

using namespace package;
using namespace package::test;

namespace
{

std::unique_ptr<Package> openDeck(const Entries& entries, OpenFailure* why = nullptr)
{
    return Package::open(zip(entries), {}, why);
}

// Uses EXPECT because ASSERT needs a function that returns void. After a failed save the test is
// marked as failed but goes on.
QByteArray saved(const Package& package, const QString& password = {})
{
    QByteArray bytes;
    EXPECT_EQ(package.save(bytes, password), S_OK);
    return bytes;
}

// Names of the entries that differ.
std::vector<std::string> differences(const QByteArray& left, const QByteArray& right)
{
    std::vector<std::string> names;
    const Entries before = unzip(left);
    const Entries after = unzip(right);
    for (const Entry& each : before)
        if (entry(right, each.name) != each.bytes)
            names.push_back(each.name.toStdString());
    // Entries found on the right alone get a plus sign. Names come in the order of the left
    // archive, then of the right, which matters when several are expected.
    for (const Entry& each : after)
        if (entry(left, each.name).isNull())
            names.push_back("+" + each.name.toStdString());
    return names;
}

} // namespace

TEST(Package, refusesWhatCouldDoHarm)
{
    const QByteArray slide = "ppt/slides/slide1.xml";
    const QByteArray links = "ppt/slides/_rels/slide1.xml.rels";
    // The outer element adds a level: nested(255) is 256 deep and opens, nested(256) is 257 deep
    // and doesn't. The case between others puts nested(255) inside one more element, which makes
    // 257 again, with shallow siblings before and after it.
    const auto nested = [](int depth) {
        return "<a>" + QByteArray("<b>").repeated(depth) + QByteArray("</b>").repeated(depth) + "</a>";
    };
    const auto manyNamespaces = [](int count) {
        QByteArray text;
        for (int i = 0; i < count; ++i)
            text += " xmlns:n" + QByteArray::number(i) + "=\"urn:" + QByteArray::number(i) + '"';
        return text;
    };
    const auto groups = [&](int depth) {
        return changed(
            changed(smallDeck(), slide, "</p:spTree>",
                    QByteArray("<p:grpSp>").repeated(depth) + QByteArray("</p:grpSp>").repeated(depth) + "</p:spTree>"),
            slide, "Hello", "Groups");
    };
    const auto table = [&](const QByteArray& rows) {
        return changed(smallDeck(), slide, "</p:spTree>",
                       "<p:graphicFrame><a:graphic><a:graphicData><a:tbl>" + rows +
                           "</a:tbl></a:graphicData></a:graphic></p:graphicFrame></p:spTree>");
    };
    // Targets are resolved from the folder of the slide. From /ppt/slides two steps up reach the
    // root, so the target becomes /media/image1.png and the deck opens although no such part
    // exists; a third step would leave the package and is refused. Malformed foreign XML is
    // accepted, but not a document type or too great a depth in it.
    const struct {
        const char* name;
        bool opens;
        Entries entries;
    } cases[] = {
        {"the deck itself", true, smallDeck()},
        {"climbing entry", false, with(smallDeck(), "../x", "x")},
        {"climbing entry in disguise", false, with(smallDeck(), "ppt/%2e%2e/%2e%2e/x", "x")},
        {"absolute entry", false, with(smallDeck(), "/etc/x", "x")},
        {"backslash", false, with(smallDeck(), "ppt\\x", "x")},
        {"drive letter", false, with(smallDeck(), "c:x", "x")},
        {"two names but for case", false, with(smallDeck(), "ppt/Presentation.xml", "x")},
        {"document type", false, changed(smallDeck(), slide, "<p:sld", "<!DOCTYPE p:sld [<!ENTITY x \"y\">]><p:sld")},
        {"document type of foreign data", false, with(smallDeck(), "custom/item1.xml", "<!DOCTYPE a><a/>")},
        {"malformed slide", false, changed(smallDeck(), slide, "</p:sld>", "")},
        {"layout that is none", false, changed(smallDeck(), "ppt/slideLayouts/slideLayout1.xml", "p:sldLayout", "p:x")},
        {"slide in disguise without a layout", false,
         changed(changed(smallDeck(), "ppt/slideLayouts/slideLayout1.xml", "p:sldLayout", "p:x"),
                 "ppt/_rels/presentation.xml.rels", "relationships/slide\"", "relationships/x\"")},
        {"malformed foreign data", true, with(smallDeck(), "custom/item1.xml", "<a><b></a>")},
        {"depth 256", true, with(smallDeck(), "custom/item1.xml", nested(255))},
        {"depth 257", false, with(smallDeck(), "custom/item1.xml", nested(256))},
        {"depth 257 between others", false,
         with(smallDeck(), "custom/item1.xml", "<c><d/>" + nested(255) + "<d/></c>")},
        {"1000 namespaces in one place", false,
         with(smallDeck(), "custom/item1.xml", "<a" + manyNamespaces(1001) + "/>")},
        {"groups 64", true, groups(64)},
        {"groups 65", false, groups(65)},
        {"table of 1000 rows", true, table(QByteArray("<a:tr/>").repeated(1000))},
        {"table of 1001 rows", false, table(QByteArray("<a:tr/>").repeated(1001))},
        {"table of 1001 columns", false, table("<a:tr>" + QByteArray("<a:tc/>").repeated(1001) + "</a:tr>")},
        {"climbing target", false, changed(smallDeck(), links, "../media/", "../../../media/")},
        {"target at the root", true, changed(smallDeck(), links, "../media/", "../../media/")},
        {"external address", true,
         changed(smallDeck(), links, "Target=\"../media/image1.png\"",
                 "Target=\"../../../../etc/passwd\" TargetMode=\"External\"")},
        {"slide without layout", false, changed(smallDeck(), links, "slideLayout1.xml", "none.xml")},
        {"layout without master", false, without(smallDeck(), "ppt/slideLayouts/_rels/slideLayout1.xml.rels")},
        {"no presentation", false, without(smallDeck(), "ppt/presentation.xml")},
        {"another document", false,
         changed(changed(smallDeck(), "ppt/presentation.xml", "<p:presentation ", "<p:workbook "),
                 "ppt/presentation.xml", "</p:presentation>", "</p:workbook>")},
        {"no content types", false, without(smallDeck(), "[Content_Types].xml")},
    };
    // Pointer, code and text must agree: a refused deck gives null, a failing code and a text, an
    // opened one leaves the text empty and the code without failure.
    for (const auto& each : cases) {
        OpenFailure why;
        const auto package = openDeck(each.entries, &why);
        EXPECT_EQ(package != nullptr, each.opens) << each.name << ": " << why.text.toStdString();
        EXPECT_EQ(failed(why.code), !each.opens) << each.name;
        EXPECT_EQ(why.text.isEmpty(), each.opens) << each.name;
    }
    EXPECT_FALSE(Package::open(QByteArray("no archive at all"), {}));
    EXPECT_FALSE(Package::open(QByteArray(), {}));
    EXPECT_FALSE(Package::open(QStringLiteral("/no/such/file.pptx"), {}));
}

TEST(Package, countsSizesWhileUnpacking)
{
    // This makes 136314880 bytes, all of them spaces, which deflate to a small fraction of that,
    // so the length of the archive gives no hint. The run is refused inside XML and accepted as a
    // .bin entry.
    const QByteArray zeros(130 << 20, ' ');
    EXPECT_FALSE(openDeck(with(smallDeck(), "custom/item1.xml", "<a>" + zeros + "</a>")));
    EXPECT_TRUE(openDeck(with(smallDeck(), "custom/item1.bin", zeros)));
}

TEST(Package, pictureThatLiesAboutItsSizeCountsAsAbsent)
{
    // The name stands in the local header before the data and again in the central directory at
    // the end, hence the search for the last occurrence.
    QByteArray bytes = zip(smallDeck());
    // The sizes stand in the central directory, 24 bytes into the record whose name follows at 46.
    const int record = bytes.lastIndexOf("ppt/media/image1.png") - 46;
    ASSERT_EQ(bytes.mid(record, 4), QByteArray("PK\x01\x02"));
    // The picture has 6008 bytes, 0x1778, stored low byte first as 78 17 00 00. With 1 and 0 in
    // the two low bytes the directory claims a size of 1, while the packed data still holds the
    // whole picture.
    bytes[record + 24] = 1;
    bytes[record + 25] = 0;
    const auto package = Package::open(bytes, {});
    ASSERT_TRUE(package);
    // The part is still listed, so the pointer can be used; the null array stands for its missing
    // content.
    EXPECT_TRUE(package->part("/ppt/media/image1.png")->bytes().isNull());
}

TEST(Package, fileDamagedInTheMiddleNeverOpensHalf)
{
    const QByteArray whole = zip(smallDeck());
    int opened = 0;
    for (int place = 0; place < whole.size(); place += 97) {
        QByteArray bytes = whole;
        // 0x55 flips four of the eight bits, so the byte is sure to differ.
        bytes[place] = char(bytes[place] ^ 0x55);
        OpenFailure why;
        const auto package = Package::open(bytes, {}, &why);
        EXPECT_EQ(package == nullptr, failed(why.code));
        if (!package)
            continue;
        ++opened; // the damage lies in a picture, a date or a header that nobody needs
        EXPECT_GT(package->mainPart()->targets("/slide").size(), 0u);
        // The edit forces a real save, since an unchanged package would just give back the bytes
        // as opened, damage included.
        Journal(*package).setAttribute(package->mainPart()->root(), "firstSlideNum", 2);
        QByteArray saved;
        EXPECT_EQ(package->save(saved), S_OK) << place; // what opens can also be kept
        EXPECT_TRUE(Package::open(saved, {}));
    }
    // Without this the test would also pass if each damaged copy were refused.
    EXPECT_GT(opened, 0);
    // A zip is read from the record at its end, which the first half has lost.
    EXPECT_FALSE(Package::open(whole.left(whole.size() / 2), {}));
}

TEST(Package, knownNamespacesHaveOurPrefixes)
{
    const QByteArray slide = "ppt/slides/slide2.xml";
    // The prefixes clash with the usual ones: presentation elements have none, drawing elements
    // have d, and a belongs to an unknown namespace. Giving a to the drawing elements means that
    // the foreign a has to take another name.
    const QByteArray foreign =
        "<sld xmlns=\"http://schemas.openxmlformats.org/presentationml/2006/main\" "
        "xmlns:d=\"http://schemas.openxmlformats.org/drawingml/2006/main\" xmlns:a=\"urn:someone\" "
        "xmlns:x=\"http://schemas.microsoft.com/office/powerpoint/2010/main\" "
        "xmlns:m=\"http://schemas.openxmlformats.org/markup-compatibility/2006\" m:Ignorable=\"x a\">"
        "<cSld><spTree><sp a:mark=\"1\"><txBody><d:p/></txBody></sp></spTree></cSld>"
        "<m:AlternateContent><m:Choice Requires=\"x\"><transition x:dur=\"9\"/></m:Choice>"
        "<m:Fallback><transition/></m:Fallback></m:AlternateContent></sld>";
    const QByteArray archive = zip(with(smallDeck(), slide, foreign));
    const auto package = Package::open(archive, {});
    ASSERT_TRUE(package);
    const pugi::xml_node root = package->part('/' + QString(slide))->root();
    EXPECT_STREQ(root.name(), "p:sld");
    EXPECT_TRUE(descend(root, {"p:cSld", "p:spTree", "p:sp", "p:txBody", "a:p"}));
    const pugi::xml_node choice = descend(root, {"mc:AlternateContent", "mc:Choice"});
    // Requires and Ignorable hold prefixes in their values, so the values have to follow the
    // renaming: x becomes p14 there too.
    EXPECT_STREQ(choice.attribute("Requires").value(), "p14");
    EXPECT_STREQ(choice.child("p:transition").attribute("p14:dur").value(), "9");
    EXPECT_TRUE(QByteArray(root.attribute("mc:Ignorable").value()).startsWith("p14 "));
    // The new prefixes live in the tree alone and don't count as a change, so the slide is saved
    // as it came.
    EXPECT_EQ(saved(*package), archive);

    // Written anew it is the same document, with every prefix declared.
    Journal journal(*package);
    journal.setAttribute(root, "show", 0);
    const QByteArray again = entry(saved(*package), slide);
    pugi::xml_document tree;
    ASSERT_TRUE(tree.load_buffer(again.constData(), again.size()));
    EXPECT_EQ(again.count("urn:someone"), 1);
    EXPECT_STREQ(tree.document_element().attribute("xmlns:a").value(),
                 "http://schemas.openxmlformats.org/drawingml/2006/main");
}

TEST(Package, strictFormStaysStrict)
{
    Entries entries = smallDeck();
    // Turns namespaces and relationship types into their strict forms. Content types and the
    // namespace of the relationship lists are the same in both forms and stay.
    for (Entry& each : entries) {
        each.bytes.replace("http://schemas.openxmlformats.org/presentationml/2006/main",
                           "http://purl.oclc.org/ooxml/presentationml/main");
        each.bytes.replace("http://schemas.openxmlformats.org/drawingml/2006/main",
                           "http://purl.oclc.org/ooxml/drawingml/main");
        each.bytes.replace("http://schemas.openxmlformats.org/officeDocument/2006/relationships",
                           "http://purl.oclc.org/ooxml/officeDocument/relationships");
    }
    const QByteArray archive = zip(entries);
    const auto package = Package::open(archive, {});
    ASSERT_TRUE(package);
    EXPECT_EQ(saved(*package), archive);
    Part& slide = *package->part("/ppt/slides/slide1.xml");
    Journal journal(*package);
    // The type is given in the transitional form, yet it has to come out strict: the loop below
    // allows that address in no entry.
    const QString link = journal.addExternalRelationship(
        slide, "http://schemas.openxmlformats.org/officeDocument/2006/relationships/hyperlink", "http://example.org/");
    // The attribute has to name the new id. Saving drops a hyperlink relationship of a changed
    // part if no attribute holds its id, and the list would come out without it.
    journal.setAttribute(slide.root(), "r:link", link.toStdString());
    const QByteArray again = saved(*package);
    EXPECT_EQ(differences(archive, again),
              (std::vector<std::string>{"ppt/slides/slide1.xml", "ppt/slides/_rels/slide1.xml.rels"}));
    for (const Entry& each : unzip(again))
        EXPECT_FALSE(each.bytes.contains("schemas.openxmlformats.org/officeDocument")) << each.name.constData();
    EXPECT_TRUE(Package::open(again, {}));
}

TEST(Package, savesOnlyWhatChanged)
{
    const QByteArray archive = zip(smallDeck());
    const auto package = Package::open(archive, {});
    ASSERT_TRUE(package);
    EXPECT_EQ(saved(*package), archive);

    Part& slide = *package->part("/ppt/slides/slide1.xml");
    Journal journal(*package);
    journal.setText(slide.root().find_node([](pugi::xml_node node) { return !std::strcmp(node.name(), "a:t"); }),
                    "Good <morning> & more");
    const QByteArray edited = saved(*package);
    EXPECT_EQ(differences(archive, edited), std::vector<std::string>{"ppt/slides/slide1.xml"});
    // The expected entry is the old one with one word replaced, so writing the slide anew must
    // reproduce the declaration, the order of attributes and all the rest byte for byte.
    EXPECT_EQ(entry(edited, "ppt/slides/slide1.xml"),
              entry(archive, "ppt/slides/slide1.xml").replace("Hello", "Good &lt;morning&gt; &amp; more"));
    const Entries before = unzip(archive);
    const Entries after = unzip(edited);
    for (size_t i = 0; i < before.size(); ++i)
        EXPECT_EQ(before[i].name, after[i].name);

    // Saved or not: the state as opened gives the bytes as opened.
    journal.undoTo(0);
    EXPECT_EQ(saved(*package), archive);
    journal.setAttribute(slide.root(), "show", 0);
    EXPECT_NE(saved(*package), archive);
    journal.undoTo(0);
    EXPECT_EQ(saved(*package), archive);
}

TEST(Package, newPartsKeepClearOfWhatOthersLeftBehind)
{
    // The deck has slides 1 and 2, so slide3.xml would be the next name by counting. A
    // relationship list for it is there already and would clash with the list of a new part of
    // that name.
    const QByteArray left = "ppt/slides/_rels/slide3.xml.rels";
    const auto package = Package::open(zip(with(smallDeck(), left, "<Relationships/>")), {});
    ASSERT_TRUE(package);
    Journal journal(*package);
    Part& added =
        journal.addPart(package->freeName("/ppt/slides/slide%1.xml"), "application/xml", std::string_view("<a/>"));
    journal.addRelationship(added, "urn:x/slideLayout", *package->part("/ppt/slideLayouts/slideLayout1.xml"));
    journal.addRelationship(*package->mainPart(), "urn:x/other", added);
    QByteArray saved;
    ASSERT_EQ(package->save(saved), S_OK);
    const auto again = Package::open(saved, {});
    ASSERT_TRUE(again);
    EXPECT_EQ(again->part(added.name())->relationships().size(), 1u);
    EXPECT_TRUE(again->part('/' + left));
}

TEST(Package, newRelationshipsKeepClearOfNamesThatLeadNowhere)
{
    const auto package = Package::open(zip(smallDeck()), {});
    ASSERT_TRUE(package);
    Part& slide = *package->part("/ppt/slides/slide1.xml");
    Journal journal(*package);
    // The slide has rId1 to rId4, so lost is rId5, the name that counting up would give next.
    const QString lost = QStringLiteral("rId%1").arg(slide.relationships().size() + 1);
    journal.setAttribute(slide.root(), "r:embed", lost.toStdString());
    // Were rId5 given out, the attribute that leads nowhere would suddenly lead to the new
    // address.
    EXPECT_NE(journal.addExternalRelationship(slide, "urn:x/link", "https://example.org/"), lost);
}

TEST(Package, partsOfDeletedThingsAreLeftOut)
{
    // No relationship leads to this entry. That was so at opening, so saving keeps it, unlike
    // parts that lost their last link through an edit.
    const QByteArray archive = zip(with(smallDeck(), "ppt/loose.bin", "from the start nobody led here"));
    const auto package = Package::open(archive, {});
    ASSERT_TRUE(package);
    Journal journal(*package);
    // The picture and the tags go with the slide, because nothing else leads to them. The layout
    // stays, as the other slide uses it too.
    journal.removePart(*package->part("/ppt/slides/slide1.xml"));
    const QByteArray less = saved(*package);
    const char* gone[] = {"ppt/slides/slide1.xml", "ppt/slides/_rels/slide1.xml.rels", "ppt/media/image1.png",
                          "ppt/tags/tag1.xml"};
    for (const char* name : gone)
        EXPECT_TRUE(entry(less, name).isNull()) << name;
    EXPECT_FALSE(entry(less, "ppt/loose.bin").isNull());
    EXPECT_FALSE(entry(less, "[Content_Types].xml").contains("slide1.xml"));
    EXPECT_TRUE(Package::open(less, {}));

    // The name is free for another slide.
    Part& fresh = journal.addPart("/ppt/slides/slide1.xml", package->part("/ppt/slides/slide2.xml")->contentType(),
                                  std::string_view("<p:sld/>"));
    journal.addRelationship(*package->mainPart(),
                            "http://schemas.openxmlformats.org/officeDocument/2006/relationships/slide", fresh);
    // The new part was given without a declaration for p, and saving has to add it.
    EXPECT_TRUE(entry(saved(*package), "ppt/slides/slide1.xml").contains("<p:sld xmlns:p="));
    journal.undoTo(0);
    EXPECT_EQ(saved(*package), archive);
}

TEST(Package, deletedPictureIsNotHandedOn)
{
    const QByteArray archive = zip(smallDeck());
    const auto package = Package::open(archive, {});
    ASSERT_TRUE(package);
    Journal journal(*package);
    const pugi::xml_node tree = descend(package->part("/ppt/slides/slide1.xml")->root(), {"p:cSld", "p:spTree"});
    // The copy carries the same r:embed, so two elements now use one relationship.
    const pugi::xml_node twin = journal.insertCopy(tree, tree.child("p:pic"));
    journal.remove(tree.child("p:pic"));
    EXPECT_FALSE(entry(saved(*package), "ppt/media/image1.png").isNull());
    journal.remove(twin);
    // No attribute holds rId2 any more. Saving leaves the relationship out, and with it the
    // picture that nothing else leads to.
    EXPECT_TRUE(entry(saved(*package), "ppt/media/image1.png").isNull());
    EXPECT_TRUE(Package::open(saved(*package), {}));
    journal.undoTo(0);
    // What saving left out was put back afterwards, so undoing the copy and the two removals is
    // enough to get the first bytes.
    EXPECT_EQ(saved(*package), archive);
}

TEST(Package, fileAppearsWholeOrNotAtAll)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("deck.pptx");
    const auto package = openDeck(smallDeck());
    ASSERT_EQ(package->save(path), S_OK);
    OpenFailure why;
    EXPECT_TRUE(Package::open(path, {}, &why)) << why.text.toStdString();
    // The deck must be alone in the folder: no helper file used while writing may stay behind.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), 1);

    QString reason;
    EXPECT_EQ(package->save(folder.filePath("no/such/folder/deck.pptx"), {}, &reason), E_FAIL);
    EXPECT_FALSE(reason.isEmpty());
}

TEST(Package, tellsWhyNotAllOfItIsWritten)
{
    const std::unique_ptr<Package> package = openDeck(smallDeck());
    const QTemporaryDir folder;
    // Going over the limit raises SIGXFSZ, which ends the process by default. Ignored, it lets the
    // write fail with EFBIG instead, so this comes before the limit is set.
    const auto former = std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // Lowers the soft limit alone. The hard one stays as it was, since a process without
    // privileges couldn't raise it again.
    const rlimit small{100, usual.rlim_max}; // as a disk that has no more room
    setrlimit(RLIMIT_FSIZE, &small);
    QString reason;
    const HRESULT code = package->save(folder.filePath("deck.pptx"), {}, &reason);
    // Limit and signal handling hold for the whole process, so both are put back before a check
    // can write a report.
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, former);
    EXPECT_EQ(code, E_FAIL);
    EXPECT_TRUE(reason.contains(std::strerror(EFBIG))) << reason.toStdString();
}

TEST(Package, passwords)
{
    const QByteArray archive = zip(smallDeck());
    const QString password = QString::fromUtf8("pässwörd 密码");
    const auto package = Package::open(archive, QStringLiteral("not needed"));
    ASSERT_TRUE(package);
    const QByteArray locked = saved(*package, password);
    // A zip shows the names of its entries in plain text even where their content is packed, so
    // the lock has to cover the archive as a whole.
    EXPECT_FALSE(locked.contains("presentation.xml"));

    // No password, another one, and the right one with a blank after it. The last shows that
    // passwords aren't trimmed before they are compared.
    for (const QString& wrong : {QString(), QStringLiteral("password"), password + " "}) {
        OpenFailure why;
        EXPECT_FALSE(Package::open(locked, wrong, &why));
        EXPECT_EQ(why.text, "The password is wrong.");
    }
    const auto opened = Package::open(locked, password);
    ASSERT_TRUE(opened);
    EXPECT_EQ(saved(*opened), archive);
}

TEST(Package, macrosStayOnlyInTheOwnFile)
{
    const QByteArray links = "ppt/_rels/presentation.xml.rels";
    Entries entries = with(smallDeck(), "ppt/vbaProject.bin", "code");
    // Macros are left out by removing the relationship that leads to them, so the project must be
    // linked and not just lie in the archive.
    entries =
        changed(entries, links, "</Relationships>",
                "<Relationship Id=\"rId9\" Type=\"http://schemas.microsoft.com/office/2006/relationships/vbaProject\" "
                "Target=\"vbaProject.bin\"/></Relationships>");
    entries = changed(entries, "[Content_Types].xml",
                      "application/vnd.openxmlformats-officedocument.presentationml.presentation.main+xml",
                      "application/vnd.ms-powerpoint.presentation.macroEnabled.main+xml");
    const QByteArray archive = zip(entries);
    const auto package = Package::open(archive, {});
    ASSERT_TRUE(package);
    QByteArray plain;
    // For this kind, saving drops the relationship whose type ends in /vbaProject, and the entry
    // goes because nothing leads to it any more. The main part has to lose its macro content type
    // as well.
    ASSERT_EQ(package->save(plain, {}, nullptr, SaveKind::Presentation), S_OK);
    EXPECT_TRUE(entry(plain, "ppt/vbaProject.bin").isNull());
    EXPECT_FALSE(entry(plain, links).contains("vbaProject"));
    EXPECT_FALSE(entry(plain, "[Content_Types].xml").contains("macroEnabled"));
    // The macros were left out for that one save; an ordinary save afterwards has them again.
    EXPECT_EQ(saved(*package), archive);
}

TEST(Package, thumbnailWithoutOpening)
{
    const QByteArray archive = zip(smallDeck());
    QTemporaryDir folder;
    QFile file(folder.filePath("deck.pptx"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(archive);
    // close() flushes what QFile has buffered, so the overload for paths finds the whole archive.
    file.close();
    EXPECT_EQ(readThumbnail(archive), "a small picture");
    EXPECT_EQ(readThumbnail(file.fileName()), "a small picture");
    EXPECT_TRUE(readThumbnail(QByteArray("nothing")).isNull());
}

TEST(Package, tagsAreWrittenAtSavingOnly)
{
    const QByteArray archive = zip(smallDeck());
    const auto package = Package::open(archive, {});
    ASSERT_TRUE(package);
    const pugi::xml_node page = package->part("/ppt/slides/slide1.xml")->root();
    const pugi::xml_node tree = descend(page, {"p:cSld", "p:spTree"});
    TagStore& ofShape = package->tags(tree.child("p:sp"));
    TagStore& ofPicture = package->tags(tree.child("p:pic"));
    TagStore& ofPage = package->tags(page);
    // Asking twice for the same owner gives the same store, so edits through either reference
    // meet.
    EXPECT_EQ(&ofPage, &package->tags(page));
    ASSERT_EQ(ofShape.entries.size(), 2u);
    EXPECT_EQ(ofShape.entries[0].value, "title");
    EXPECT_EQ(saved(*package), archive);

    Journal journal(*package);
    // Holds what is hard to keep in XML: quotes, markup, a line break that a parser would turn
    // into a blank inside an attribute, control characters that XML doesn't allow, and _x000B_,
    // which looks like an escaped vertical tab but is plain text here.
    const QString anyText = QStringLiteral("a \"b\" <c>\n&\v _x000B_ _x_ \x01");
    journal.setTag(ofShape, "UNIT", std::nullopt);
    journal.setTag(ofPicture, "KEY", anyText);
    journal.setTag(ofPage, "PAGE", QStringLiteral("1"));
    // Tag changes leave no step in the journal. undoTo can't take them back, so the end of the
    // test restores the old tags by hand.
    EXPECT_EQ(journal.end(), 0);
    const auto again = Package::open(saved(*package), {});
    ASSERT_TRUE(again);
    const pugi::xml_node pageAgain = again->part("/ppt/slides/slide1.xml")->root();
    const pugi::xml_node treeAgain = descend(pageAgain, {"p:cSld", "p:spTree"});
    ASSERT_EQ(again->tags(treeAgain.child("p:sp")).entries.size(), 1u);
    EXPECT_EQ(again->tags(treeAgain.child("p:sp")).entries[0].name, "STYLE");
    ASSERT_EQ(again->tags(treeAgain.child("p:pic")).entries.size(), 1u);
    EXPECT_EQ(again->tags(treeAgain.child("p:pic")).entries[0].value, anyText);
    EXPECT_EQ(again->tags(pageAgain).entries.size(), 1u);

    // An empty list leaves nothing behind; lists as they were give the bytes as they were.
    journal.setTag(ofShape, "STYLE", std::nullopt);
    const QByteArray without = saved(*package);
    EXPECT_FALSE(entry(without, "ppt/slides/slide1.xml").contains("rId3"));
    EXPECT_FALSE(entry(without, "ppt/slides/_rels/slide1.xml.rels").contains("rId3"));
    // These are the tags from the file in their first order, so saving finds the list as it was.
    journal.setTag(ofShape, "UNIT", QStringLiteral("title"));
    journal.setTag(ofShape, "STYLE", QStringLiteral("7"));
    journal.setTag(ofPicture, "KEY", std::nullopt);
    journal.setTag(ofPage, "PAGE", std::nullopt);
    EXPECT_EQ(saved(*package), archive);
}
