/*
 * Runs a journal's edits against a small presentation opened from memory and checks what they
 * leave behind. One fixture holds the archive, the package, its journal and the first slide's
 * shape tree. Most checks take a text snapshot of the whole package, node addresses included,
 * edit, go back or forward, and compare again. A listener keeps its own set of live nodes, so that
 * what it is told can be checked against the real tree. The remaining tests look at the order of
 * children, tags, alternative content and copies within or between packages.
 */
#include "host/package/journal.h"
#include "host/package/jumpmarks.h"

#include "host/package/namespaces.h"
#include "host/package/small_deck_test.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>
#include <set>

using namespace package;
using namespace package::test;

namespace
{

// Has no slash at its end; type() puts one between this and the name.
constexpr char office[] = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";

QString type(const char* name)
{
    return QString(office) + '/' + name;
}

// Goes depth first and gives the first match in document order. The top node itself isn't tested,
// and without a match the result is an empty node.
pugi::xml_node find(pugi::xml_node top, const char* name)
{
    return top.find_node([&](pugi::xml_node node) { return std::strcmp(node.name(), name) == 0; });
}

// Raw format adds no indentation or line breaks, so the text can be compared with a literal.
std::string markupOf(pugi::xml_node node)
{
    std::ostringstream stream;
    node.print(stream, "", pugi::format_raw);
    return stream.str();
}

// Everything that undo has to bring back: content, order and addresses.
std::string state(const Package& package)
{
    std::ostringstream stream;
    // The part's own address goes in too: a part that came back as a new object with equal content
    // would count as a difference.
    const auto add = [&](const Part& part) {
        stream << part.name().toStdString() << part.contentType().toStdString() << &part << '\n';
        for (const Relationship& each : part.relationships())
            stream << each.id.toStdString() << each.type.toStdString() << each.target.toStdString() << each.external;
        // Parts that aren't XML have no markup to compare, so their bytes stand in as hex.
        if (!part.isXml())
            stream << part.bytes().toHex().toStdString();
        stream << markupOf(part.root());
        // Returning false makes the search go on through all descendants. Node addresses are
        // written because handles kept from before an edit must be valid again after its undo.
        part.root().find_node([&](pugi::xml_node node) {
            stream << node.internal_object();
            return false;
        });
    };
    add(package.rootPart());
    for (const Part* part : package.parts())
        add(*part);
    return stream.str();
}

class JournalTest : public testing::Test
{
protected:
    // Members are initialized in the order of their declaration, and each needs those before it:
    // the package reads the archive, the journal and the slide need the package, and the tree is
    // found in the slide.
    JournalTest()
        : archive(zip(smallDeck()))
        , package(Package::open(archive, {}))
        , journal(*package)
        , slide(*package->part("/ppt/slides/slide1.xml"))
        , tree(descend(slide.root(), {"p:cSld", "p:spTree"}))
    {
    }

    // Kept for the whole test, as the saved package is compared with it byte for byte.
    const QByteArray archive;
    std::unique_ptr<Package> package;
    Journal journal;
    Part& slide;
    pugi::xml_node tree;
};

// Follows the live nodes of one tree by what it is told, as the objects of a document do.
class Follower : public JournalListener
{
public:
    // Addresses of the elements that should now be in the tree, built from the notifications alone
    // after the first walk.
    std::set<const void*> live;
    // Roots of the trees reported as freed. It grows until a test clears it.
    std::set<const void*> dropped;

    explicit Follower(pugi::xml_node top) { enter(top); }

    void nodeChanged(Part&, pugi::xml_node) override {}
    void nodeInserted(Part&, pugi::xml_node node) override { enter(node); }
    // The node still stands in its place with all its children, so the whole subtree can be walked
    // here and taken out of the set.
    void nodeRemoved(Part&, pugi::xml_node node) override
    {
        live.erase(node.internal_object());
        // The comma expression erases and then yields false, so the walk doesn't stop at the first
        // erased node. Text nodes were never in the set, and erasing them does nothing.
        node.find_node([&](pugi::xml_node each) { return live.erase(each.internal_object()), false; });
    }
    void nodeDropped(Part&, pugi::xml_node node) override { dropped.insert(node.internal_object()); }
    void partChanged(Part&) override {}
    void tagsChanged(TagStore&) override {}

    // Adds the top itself by hand, because find_node visits only what is below it.
    static std::set<const void*> elements(pugi::xml_node top)
    {
        std::set<const void*> all{top.internal_object()};
        top.find_node([&](pugi::xml_node each) {
            if (each.type() == pugi::node_element)
                all.insert(each.internal_object());
            return false;
        });
        return all;
    }

private:
    void enter(pugi::xml_node node) { live.merge(elements(node)); }
};

} // namespace

// Each call asks for what is already so. None may add a step, so the position is still 0 at the
// end.
TEST_F(JournalTest, unchangedValuesAreNoEdits)
{
    const pugi::xml_node name = find(tree.child("p:sp"), "p:cNvPr");
    journal.setAttribute(name, "id", 2);
    journal.setAttribute(name, "name", "Text 2");
    journal.removeAttribute(name, "descr");
    journal.setText(find(tree, "a:t"), "Hello");
    journal.rename(name, "p:cNvPr");
    // Without a node to stand before, a move goes to the end, where the last child already is.
    journal.move(tree.last_child(), tree);
    journal.move(tree.child("p:sp"), tree, tree.child("p:pic"));
    journal.ensure(slide.root(), "p:cSld");
    journal.removeRelationship(slide, "rId99");
    // The slide already has a relationship of this type to this picture, so its id comes back and
    // no second one is made.
    EXPECT_EQ(journal.addRelationship(slide, type("image"), *package->part("/ppt/media/image1.png")), "rId2");
    EXPECT_EQ(journal.position(), 0);
}

TEST_F(JournalTest, newChildrenStandWhereTheFormatWantsThem)
{
    // Children are added in the listed order, which differs from the expected one. In the a:tcPr
    // case a:lnB goes before a:noFill, then a:lnL before a:lnB. An mc:AlternateContent ranks by
    // what it holds, here p:transition. Shapes in a p:spTree aren't sorted by name: each new one
    // goes behind the others, but before p:extLst.
    const struct {
        const char* parent;
        std::vector<const char*> added;
        const char* expected;
    } cases[] = {
        {"<p:spPr/>",
         {"a:ln", "a:xfrm", "a:effectLst", "a:solidFill", "a:prstGeom"},
         "a:xfrm a:prstGeom a:solidFill a:ln a:effectLst "},
        {"<a:rPr><a:latin/><a:extLst/></a:rPr>",
         {"a:cs", "a:solidFill", "a:ea", "a:ln"},
         "a:ln a:solidFill a:latin a:ea a:cs a:extLst "},
        {"<p:sld><p:cSld/><mc:AlternateContent><mc:Choice><p:transition/></mc:Choice></mc:AlternateContent></p:sld>",
         {"p:timing", "p:clrMapOvr"},
         "p:cSld p:clrMapOvr mc:AlternateContent p:timing "},
        {"<p:spTree><p:nvGrpSpPr/><p:grpSpPr/><p:pic/><p:extLst/></p:spTree>",
         {"p:sp", "p:pic"},
         "p:nvGrpSpPr p:grpSpPr p:pic p:sp p:pic p:extLst "},
        {"<a:pPr><a:buNone/></a:pPr>", {"a:defRPr", "a:lnSpc", "a:buClr"}, "a:lnSpc a:buClr a:buNone a:defRPr "},
        {"<a:tcPr><a:noFill/></a:tcPr>", {"a:lnB", "a:lnL"}, "a:lnL a:lnB a:noFill "},
        {"<x:unknown><a/><x:extLst/></x:unknown>", {"b"}, "a b x:extLst "},
    };
    for (const auto& each : cases) {
        const pugi::xml_node parent = journal.insertXml(tree, each.parent);
        for (const char* name : each.added)
            journal.insertOrdered(parent, name);
        // Each name is followed by a space, the last one too, hence the space at the end of the
        // expected strings.
        std::string order;
        for (const pugi::xml_node child : parent.children())
            order += std::string(child.name()) + ' ';
        EXPECT_EQ(order, each.expected) << each.parent;
    }
}

// Makes random edits and notes the snapshot and position after each. Any noted position must later
// give back exactly its snapshot, whether it is reached by undo or by redo.
TEST_F(JournalTest, undoAndRedoAreExact)
{
    // A fixed seed repeats the same run with the same standard library.
    std::mt19937 random(7);
    // Gives an index from 0 to count - 1. The count must not be 0, as the subtraction would wrap
    // around.
    const auto pick = [&](size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random); };
    Follower follower(slide.root());
    journal.setListener(&follower);
    // Without this the tags set in case 13 would not be steps, and undo would not bring them back.
    journal.setRecordTags(true);

    // Both lists run in parallel: states[i] is the package at positions[i], starting with the
    // untouched one at 0.
    std::vector<std::string> states{state(*package)};
    std::vector<Journal::Position> positions{0};
    std::vector<Part*> added;
    for (int round = 0; round < 600; ++round) {
        // Gathered anew each round, since the last edit may have removed nodes. The slide's root
        // element isn't among them, so it is never removed or moved.
        std::vector<pugi::xml_node> nodes;
        slide.root().find_node([&](pugi::xml_node node) {
            if (node.type() == pugi::node_element)
                nodes.push_back(node);
            return false;
        });
        const pugi::xml_node node = nodes[pick(nodes.size())];
        const pugi::xml_node other = nodes[pick(nodes.size())];
        const std::string value = std::to_string(pick(1000));
        // True when the other node is this node or stands below it. A move there would put the
        // node into itself.
        bool isInside = false;
        for (pugi::xml_node above = other; above; above = above.parent())
            isInside = isInside || above == node;
        switch (pick(14)) {
        case 0:
            journal.setAttribute(node, ("x" + std::to_string(pick(4))).c_str(), value);
            break;
        case 1:
            // A node without attributes gives an empty name here, so this also tries to remove an
            // attribute that isn't there.
            journal.removeAttribute(node, node.first_attribute().name());
            break;
        case 2:
            // One time in three the text is set to nothing.
            journal.setText(node, pick(3) ? value : std::string());
            break;
        case 3:
            journal.insert(node, "a:new", node.first_child());
            break;
        case 4:
            journal.insertOrdered(node, "p:sp");
            break;
        case 5:
            // Copies can be copied again, even into themselves, so without a limit the tree could
            // grow out of hand.
            if (markupOf(node).size() < 3000)
                journal.insertCopy(other, node);
            break;
        case 6:
            // Keeps some nodes to pick from, and keeps the shape tree and its parent, because the
            // fixture's handle is used in every round that sets a tag.
            if (nodes.size() > 30 && node != tree && node != tree.parent())
                journal.remove(node);
            break;
        case 7:
            // The node may already be the first child of the other one; it is then asked to move
            // before itself.
            if (!isInside && node != tree && node != tree.parent())
                journal.move(node, other, other.first_child());
            break;
        case 8:
            journal.rename(node, pick(2) ? "a:one" : "a:two");
            break;
        case 9:
            added.push_back(
                &journal.addPart(package->freeName("/ppt/media/new%1.bin"), "image/new", QByteArray(value.c_str())));
            journal.addRelationship(slide, type("image"), *added.back());
            break;
        case 10:
            // Removed parts stay in the list, so the same part can be picked for removal twice.
            if (!added.empty())
                journal.removePart(*added[pick(added.size())]);
            break;
        case 11:
            if (!added.empty() && !added.back()->isDeleted())
                journal.setBytes(*added.back(), QByteArray(value.c_str()));
            break;
        case 12:
            journal.addExternalRelationship(slide, type("hyperlink"), value.c_str());
            break;
        case 13:
            journal.setTag(package->tags(tree), QString::number(pick(4)), QString(value.c_str()));
            break;
        }
        // Now and then the other future is given up.
        if (round % 50 == 49) {
            // Comes up in rounds 49, 99 and so on. With 50 states and back = 10, the first 11 are
            // kept. The next edit then starts from there and replaces the steps that were undone.
            const size_t back = pick(states.size());
            journal.undoTo(positions[back]);
            EXPECT_EQ(state(*package), states[back]);
            states.resize(back + 1);
            positions.resize(back + 1);
            // Parts added after that place are no longer in the package, and their pointers must
            // not be used once the redo steps are given up.
            added.clear();
            continue;
        }
        states.push_back(state(*package));
        positions.push_back(journal.position());
    }
    for (int turn = 0; turn < 40; ++turn) {
        const size_t place = pick(states.size());
        // The noted place lies either before or after the current one, so at most one of the two
        // calls has something to do.
        journal.undoTo(positions[place]);
        journal.redoTo(positions[place]);
        ASSERT_EQ(state(*package), states[place]);
        // Undo and redo must report insertions and removals as well, or the follower's set would
        // drift from the tree.
        EXPECT_EQ(follower.live, Follower::elements(slide.root()));
    }
    journal.undoTo(0);
    EXPECT_EQ(state(*package), states.front());
    QByteArray bytes;
    package->save(bytes);
    // With everything undone, saving gives the very bytes that were opened.
    EXPECT_EQ(bytes, archive);
}

TEST_F(JournalTest, treesAreDroppedOnceNobodyCanBringThemBack)
{
    Follower follower(slide.root());
    journal.setListener(&follower);
    const pugi::xml_node made = journal.insertOrdered(tree, "p:sp");
    // Taken while the node is alive. Later only this address is compared, and the freed node is
    // never read.
    const void* address = made.internal_object();
    journal.insert(made, "p:spPr");
    const auto afterInsert = journal.position();
    journal.remove(tree.child("p:pic"));
    journal.undoTo(0);
    // The inserted shape is out of the tree, but redo could still bring it back, so it must not be
    // freed yet.
    EXPECT_TRUE(follower.dropped.empty());
    journal.dropRedo();
    EXPECT_TRUE(follower.dropped.count(address));
    EXPECT_EQ(journal.end(), 0);
    // The picture's removal was undone before the redo steps went, so it is back in the tree and
    // isn't freed.
    EXPECT_TRUE(tree.child("p:pic"));
    follower.dropped.clear();

    const pugi::xml_node picture = tree.child("p:pic");
    journal.remove(picture);
    journal.insertOrdered(tree, "p:sp");
    EXPECT_TRUE(follower.dropped.empty());
    // Gives up the removal, the step from 0 to 1. Nobody can undo it now, so the picture's tree is
    // freed; the shape inserted after it stays.
    journal.dropUndoBefore(1);
    // Only the root of a freed tree is reported, not each node below it. The handle still holds
    // the address, and reading that doesn't touch the node.
    EXPECT_EQ(follower.dropped, std::set<const void*>{picture.internal_object()});
    // Undo can't go further back than the steps that are left, so it stops at 1.
    journal.undoTo(0);
    EXPECT_EQ(journal.position(), 1);
    EXPECT_FALSE(tree.child("p:pic"));
    EXPECT_GT(afterInsert, 0);
}

// Lets the edits fail at the first point, then at the second, and so on, until a pass gets through
// without a refusal. After each pass undo has to restore the snapshot, however far the edits had
// come.
TEST_F(JournalTest, refusedEditsLeaveNothingBehind)
{
    const std::string before = state(*package);
    const auto other = Package::open(zip(smallDeck()), {});
    Part& source = *other->part("/ppt/slides/slide1.xml");
    bool refused = true;
    for (int n = 1; refused; ++n) {
        journal.failAt(n);
        refused = false;
        try {
            journal.insertCopy(tree, descend(source.root(), {"p:cSld", "p:spTree", "p:pic"}));
            // New for each pass, because the parts it would remember from the last one have been
            // undone.
            QHash<const Part*, Part*> map;
            journal.copyPart(source, map);
            journal.setText(find(tree, "a:t"), "changed");
        } catch (const EditRefused&) {
            refused = true;
        }
        journal.undoTo(0);
        journal.dropRedo();
        ASSERT_EQ(state(*package), before) << n;
    }
    // Ends the forced refusals. The three below come from the nodes themselves: a removed one, an
    // empty one and one of another package.
    journal.failAt(0);
    const pugi::xml_node shape = tree.child("p:sp");
    journal.remove(shape);
    EXPECT_THROW(journal.setAttribute(shape, "x", 1), EditRefused);
    EXPECT_THROW(journal.setAttribute({}, "x", 1), EditRefused);
    EXPECT_THROW(journal.setAttribute(source.root(), "x", 1), EditRefused);
}

TEST_F(JournalTest, tagsOutsideAStepKeepTheRedoList)
{
    TagStore& tags = package->tags(tree.child("p:sp"));
    journal.setRecordTags(true);
    journal.setTag(tags, "UNIT", QStringLiteral("body"));
    journal.setTag(tags, "STYLE", std::nullopt);
    journal.setRecordTags(false);
    journal.undoTo(0);
    EXPECT_FALSE(tags.isChanged());
    // Not recorded, so it adds no step and leaves the two undone ones in place. A recorded edit
    // would have replaced them.
    journal.setTag(tags, "MARK", QStringLiteral("1"));
    EXPECT_EQ(journal.end(), 2);
    journal.redoTo(2);
    // Redo sets UNIT and takes STYLE away again, while MARK, set in between, stays.
    ASSERT_EQ(tags.entries.size(), 2u);
    EXPECT_EQ(tags.entries[tags.indexOf("UNIT")].value, "body");
    EXPECT_EQ(tags.entries[tags.indexOf("MARK")].value, "1");
}

TEST_F(JournalTest, editsInsideAlternativesKeepTheirOwnBranch)
{
    const char choices[] = "<mc:AlternateContent><mc:Choice Requires=\"p14\"><p:sp a=\"1\"/></mc:Choice>"
                           "<mc:Fallback><p:pic a=\"1\"/></mc:Fallback></mc:AlternateContent>";
    const pugi::xml_node content = journal.insertXml(tree, choices);
    // Taken after the insertion, so that undoing to here keeps the content node in the tree.
    const auto start = journal.position();
    EXPECT_STREQ(readBranch(content).first_child().name(), "p:sp");
    journal.move(content, tree, tree.child("p:sp"));
    EXPECT_TRUE(content.child("mc:Fallback"));
    // Changing one branch would leave the other out of date, so the edited one stays and the
    // fallback goes. The move above changed neither, and both stayed.
    journal.setAttribute(readBranch(content).first_child(), "a", 2);
    EXPECT_FALSE(content.child("mc:Fallback"));
    journal.undoTo(start);
    EXPECT_EQ(markupOf(content), choices);

    // A fallback can't be alone.
    const pugi::xml_node strange = journal.insertXml(tree, QByteArray(choices).replace("p14", "zz").constData());
    // Nothing here understands "zz", so the branch read is the fallback. The edit makes its
    // content the only choice, under a requirement that is understood.
    journal.setAttribute(readBranch(strange).first_child(), "a", 2);
    EXPECT_EQ(markupOf(strange), "<mc:AlternateContent><mc:Choice Requires=\"p\"><p:pic a=\"2\"/></mc:Choice>"
                             "</mc:AlternateContent>");
}

TEST_F(JournalTest, copiesBringWhatTheyNeed)
{
    // Declares its namespace within the copied markup. The "w" prefix below is declared on the
    // source slide's root instead, so a copy of the picture alone has to bring the declaration
    // along.
    const char unknown[] = "<p:extLst><p:ext uri=\"{1}\"><u:mark xmlns:u=\"urn:unknown\"/></p:ext></p:extLst>";
    const auto other = Package::open(
        zip(changed(changed(smallDeck(), "ppt/slides/slide1.xml", "<p:sld ", "<p:sld xmlns:w=\"urn:widely\" "),
                    "ppt/slides/slide1.xml", "<p:spPr/></p:pic>",
                    QByteArray("<p:spPr w:a=\"1\"/>") + unknown + "</p:pic>")),
        {});
    ASSERT_TRUE(other);
    Part& source = *other->part("/ppt/slides/slide1.xml");
    Part& target = *package->part("/ppt/slides/slide2.xml");
    const pugi::xml_node into = descend(target.root(), {"p:cSld", "p:spTree"});
    const pugi::xml_node from = descend(source.root(), {"p:cSld", "p:spTree"});
    // Added to the store only, not to the markup, so the copy has to take the tags from the store.
    other->tags(from.child("p:sp")).entries.push_back({"NEW", "1"});

    const pugi::xml_node picture = journal.insertCopy(into, from.child("p:pic"));
    const pugi::xml_node shape = journal.insertCopy(into, from.child("p:sp"));
    const pugi::xml_node jump = journal.insertCopy(into, from.last_child());
    // The same picture is there already.
    EXPECT_EQ(target.target(find(picture, "a:blip").attribute("r:embed").value()),
              package->part("/ppt/media/image1.png"));
    EXPECT_EQ(package->tags(shape).entries.size(), 3u);
    EXPECT_FALSE(jumpMarkOf(find(jump, "a:hlinkClick")).empty()) << "the other slide didn't come along";

    QByteArray bytes;
    ASSERT_EQ(package->save(bytes), S_OK);
    const QByteArray xml = entry(bytes, "ppt/slides/slide2.xml");
    EXPECT_EQ(xml.count("=\"urn:widely\""), 1);
    EXPECT_EQ(xml.count("=\"urn:unknown\""), 1);
    // A reader that doesn't know this namespace may skip its attributes only when the prefix is
    // listed as ignorable.
    EXPECT_TRUE(xml.contains("mc:Ignorable=\"w\"")) << xml.constData();
    EXPECT_TRUE(xml.contains("xmlns:mc="));
    const auto again = Package::open(bytes, {});
    ASSERT_TRUE(again);
    const Part& saved = *again->part("/ppt/slides/slide2.xml");
    // Finds the copied shape by its custom data, which shows that the tags were saved as a part
    // and linked from the shape.
    EXPECT_EQ(again
                  ->tags(find(saved.root(), "p:spTree").find_child([](pugi::xml_node node) {
                      return descend(node, {"p:nvSpPr", "p:nvPr", "p:custDataLst"}).first_child() != nullptr;
                  }))
                  .entries.size(),
              3u);
}

TEST_F(JournalTest, copiedSlidesKeepOrChangeTheirLayout)
{
    // At home a copy shares what it is made from, and its pictures.
    QHash<const Part*, Part*> map;
    Part& twin = journal.copyPart(slide, map);
    EXPECT_EQ(twin.name(), "/ppt/slides/slide3.xml");
    EXPECT_EQ(twin.firstTarget("/slideLayout"), slide.firstTarget("/slideLayout"));
    EXPECT_EQ(twin.firstTarget("/image"), slide.firstTarget("/image"));
    EXPECT_NE(twin.firstTarget("/tags"), slide.firstTarget("/tags"));
    EXPECT_EQ(twin.firstTarget("/slide"), slide.firstTarget("/slide"));

    // Elsewhere it brings them along, unless the map knows better.
    const auto other = Package::open(zip(smallDeck()), {});
    Journal there(*other);
    QHash<const Part*, Part*> whole;
    Part& guest = there.copyPart(slide, whole);
    const Part* layout = guest.firstTarget("/slideLayout");
    ASSERT_TRUE(layout);
    EXPECT_EQ(layout->name(), "/ppt/slideLayouts/slideLayout2.xml");
    // Layout and master refer to each other. The copied master has to lead back to the copied
    // layout, not to a second copy.
    EXPECT_EQ(layout->firstTarget("/slideMaster")->firstTarget("/slideLayout"), layout);
    EXPECT_EQ(guest.firstTarget("/slide"), nullptr);

    Part* own = other->part("/ppt/slideLayouts/slideLayout1.xml");
    // A source part mapped to another part is replaced by it; one mapped to null is left out of
    // the copy.
    QHash<const Part*, Part*> known{{slide.firstTarget("/slideLayout"), own}, {slide.firstTarget("/tags"), nullptr}};
    Part& adapted = there.copyPart(slide, known);
    EXPECT_EQ(adapted.firstTarget("/slideLayout"), own);
    EXPECT_EQ(adapted.firstTarget("/tags"), nullptr);
}
