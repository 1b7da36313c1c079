/*
 * Checks that documents of the tree survive reading and writing, and what becomes of members that
 * are wrong, missing or out of range. Several tests send JSON text through json and roundTrip,
 * which reads it into a Root and writes that Root again. Others fill nodes by hand, from outline
 * levels or from shapes of a test deck, and look at what they write. The test that changes the
 * shared HostConfig resets it at its end.
 */
#include "host/runtime/hostconfig.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/commontree/unit_nodes.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <QJsonArray>
#include <QJsonDocument>

#include <gtest/gtest.h>

using namespace beautify_common_data;

namespace
{

// Text that is no JSON fails the test but doesn't stop it; the caller then goes on with an empty
// object.
QJsonObject json(const QByteArray& text)
{
    QJsonParseError error{};
    const QJsonDocument document = QJsonDocument::fromJson(text, &error);
    EXPECT_EQ(error.error, QJsonParseError::NoError) << text.constData();
    return document.object();
}

std::string shown(const QJsonObject& object)
{
    return QJsonDocument(object).toJson(QJsonDocument::Compact).toStdString();
}

// The least that Root accepts: without either of the two members fromJson fails, as
// documentsThatCannotBeReadAreRefused checks.
QJsonObject documentWith(const QJsonObject& rootNode)
{
    return {{"data_version", "1.0"}, {"root_node", rootNode}};
}

// The root node as it is written after it was read.
QJsonObject roundTrip(const QJsonObject& rootNode)
{
    Root root;
    EXPECT_TRUE(root.fromJson(documentWith(rootNode))) << shown(rootNode);
    QJsonObject out;
    root.toJson(out);
    return out["root_node"].toObject();
}

// Nodes of one type, each the only child of the one before. Depth 2 repeats the opening twice and
// "]}" twice, so the innermost node has an empty list of children.
QByteArray nested(const char* type, int depth)
{
    const QByteArray open = QByteArray(R"({"node_type":")") + type + R"(","children":[)";
    return open.repeated(depth) + QByteArray("]}").repeated(depth);
}

class CommonTree : public testing::Test
{
protected:
    TestRuntime runtime;
};

} // namespace

TEST_F(CommonTree, nodesComeBackAsTheyWere)
{
    // The whole object is compared, so members that are written even when false, such as
    // ignore_matched, have to be given. A logo keeps its 0 for left, where a picture would leave a
    // 0 out. The last node comes back with shape_guids, which an OutLine writes and a Diagram
    // doesn't.
    const char* nodes[] = {
        R"({"node_type":"nt_title","text":"标题","attachment_id":"a","shape_guid":"g","ignore_matched":true,"children":[]})",
        R"({"node_type":"nt_text","text":"x","shape_guids":["g","h"],"copy_user_textbox":true,"ignore_matched":false})",
        R"({"node_type":"nt_section_num","num":-3,"ignore_matched":false})",
        R"({"node_type":"nt_item_num","num":4,"ignore_matched":false})",
        R"({"node_type":"nt_numeric","num":-2.5,"ignore_matched":false})",
        R"({"node_type":"nt_picture","width":30,"height":-20,"attachment_id":"a","shape_guid":"g","shape_id":"7","auto_generate_picture":true,"ignore_matched":false})",
        R"({"node_type":"nt_table","stress_type":"st_column","stress_style":"ss_float","stress_pos":-1,"auto_generate_picture":false,"ignore_matched":true})",
        R"({"node_type":"nt_logo","width":0,"height":20,"top":5,"left":0,"auto_generate_picture":false,"ignore_matched":false})",
        R"({"node_type":"nt_page","page_type":"pt_end","width":960,"height":540,"attachment_id":"a"})",
        R"({"node_type":"nt_diagram","diagram_type":"dt_mat","width":9,"height":8,"shape_guid":"g","attachment_id":"a",
            "children":[{"node_type":"nt_diagram_item","children":[{"node_type":"nt_icon","auto_generate_picture":false,"ignore_matched":false},
                                                                   {"node_type":"nt_text","ignore_matched":false}]}]})",
        R"({"node_type":"nt_diagram","shape_guids":["g"],"children":[{"node_type":"nt_span","text":"One",
            "children":[{"node_type":"nt_span","text":"Two","attachment_id":"a"}]}]})",
    };
    for (const char* text : nodes) {
        QJsonObject node = json(text);
        const QJsonObject written = roundTrip(node);
        // An empty list of children is not written, so it has to go from the expected object too.
        if (node["children"].toArray().isEmpty())
            node.remove("children");
        EXPECT_EQ(written, node) << shown(written);
    }
}

TEST_F(CommonTree, whatIsWrongReadsAsNothing)
{
    // Wrong types read as empty, 0 or false, and unknown members are lost. Given both shape_guid
    // and shape_guids, a text keeps the list. A height of 1e300 doesn't fit an int and reads as 0.
    // The page with an unknown page_type keeps its width, which is read before the type, but loses
    // its children, which would be read after it.
    const struct {
        const char* given;
        const char* written;
    } cases[] = {
        {R"({"node_type":"NT_Text","text":5,"ignore_matched":"true","shape_guid":[],"shape_guids":[1,"g",null],"new":1})",
         R"({"node_type":"nt_text","shape_guids":["g"],"ignore_matched":false})"},
        {R"({"node_type":"nt_text","shape_guid":"a","shape_guids":["b"]})",
         R"({"node_type":"nt_text","shape_guids":["b"],"ignore_matched":false})"},
        {R"({"node_type":"nt_numeric","num":5e-13})", R"({"node_type":"nt_numeric","ignore_matched":false})"},
        {R"({"node_type":"nt_section_num","num":"7"})", R"({"node_type":"nt_section_num","ignore_matched":false})"},
        {R"({"node_type":"nt_picture","width":"9","height":1e300})",
         R"({"node_type":"nt_picture","auto_generate_picture":false,"ignore_matched":false})"},
        {R"({"node_type":"nt_table","stress_type":"st_row","stress_style":"ss_float","stress_pos":0})",
         R"({"node_type":"nt_table","auto_generate_picture":false,"ignore_matched":false})"},
        {R"({"node_type":"nt_table","stress_type":"st_row","stress_style":"?","stress_pos":1})",
         R"({"node_type":"nt_table","auto_generate_picture":false,"ignore_matched":false})"},
        {R"({"node_type":"nt_page","page_type":"?","width":3,"children":[{"node_type":"nt_text"}]})",
         R"({"node_type":"nt_page","page_type":"pt_text","width":3})"},
        {R"({"node_type":"nt_multi_page","children":{"node_type":"nt_text"}})", R"({"node_type":"nt_multi_page"})"},
        // The first bad child ends the list.
        {R"({"node_type":"nt_multi_page","children":[{"node_type":"nt_page"},{"node_type":"nt_container"},{"node_type":"nt_page"}]})",
         R"({"node_type":"nt_multi_page","children":[{"node_type":"nt_page","page_type":"pt_text"}]})"},
        {R"({"node_type":"nt_multi_page","children":[{"node_type":"nt_page"},7]})",
         R"({"node_type":"nt_multi_page","children":[{"node_type":"nt_page","page_type":"pt_text"}]})"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(shown(roundTrip(json(one.given))), shown(json(one.written))) << one.given;
}

TEST_F(CommonTree, documentsThatCannotBeReadAreRefused)
{
    // DT_Diagram shows that case doesn't count. A wrong colour or font is replaced in its place by
    // 0 or an empty text, so "Sans" stays third. The second attachment has an unknown format and
    // comes back as af_pic alone, without its url.
    const QJsonObject good = json(R"({"data_version":"1.0","data_describe_type":"DT_Diagram","doc_name":"d",
        "root_node":{"node_type":"nt_diagram","diagram_type":"dt_pyr","children":[]},
        "theme":{"color":[255,"x"],"font":["Serif",1,"Sans"],"template_id":"t"},
        "attachment":[{"url":"u","attachment_id":"a","attachment_format":"af_pptx"},{"url":"v","attachment_format":"?"}]})");
    Root root;
    ASSERT_TRUE(root.fromJson(good));
    EXPECT_EQ(root.describeType, DescribeType::Diagram);
    QJsonObject out;
    root.toJson(out);
    EXPECT_EQ(out["doc_name"], "d");
    EXPECT_EQ(out["theme"], json(R"({"color":[255,0],"font":["Serif","","Sans"],"template_id":"t"})"));
    const QJsonArray attachments{good["attachment"].toArray()[0], json(R"({"attachment_format":"af_pic"})")};
    EXPECT_EQ(out["attachment"], attachments);

    // Each change alone must make the good document unreadable. Undefined takes the member out. A
    // null theme is refused, although a document without a theme is read, as roundTrip shows.
    const std::pair<const char*, QJsonValue> changes[] = {
        {"data_version", QJsonValue::Undefined},
        {"data_version", "1.1"},
        {"data_version", 1.0},
        {"data_describe_type", "dt_none"},
        {"root_node", QJsonValue::Undefined},
        {"root_node", QJsonArray()},
        {"root_node", QJsonObject()},
        {"root_node", QJsonObject{{"node_type", "nt_outline"}}},
        {"theme", QJsonArray()},
        {"theme", QJsonValue::Null},
        {"attachment", QJsonObject()},
        {"attachment", QJsonArray{1}},
    };
    for (const auto& [key, value] : changes) {
        QJsonObject bad = good;
        bad[key] = value;
        EXPECT_FALSE(Root().fromJson(bad)) << key;
    }
}

TEST_F(CommonTree, theDiagramTypeOfADocumentCanBeChanged)
{
    const QJsonObject document = documentWith({{"node_type", "nt_diagram"}, {"diagram_type", "dt_cir"}});
    // Indexes 0 to 8 are the nine diagram types. The numbers outside that range still return true
    // but leave dt_cir as it was.
    const std::pair<int, const char*> cases[] = {{0, "dt_seq"},  {8, "dt_mat"},       {9, "dt_cir"},
                                                 {-1, "dt_cir"}, {INT_MIN, "dt_cir"}, {INT_MAX, "dt_cir"}};
    for (const auto& [type, name] : cases) {
        QJsonObject changed = document;
        EXPECT_TRUE(setDocumentDiagramType(changed, type));
        EXPECT_EQ(documentDiagramTypeName(changed), name) << type;
    }
    QJsonObject page = documentWith({{"node_type", "nt_page"}});
    const QJsonObject before = page;
    EXPECT_FALSE(setDocumentDiagramType(page, 1));
    EXPECT_EQ(page, before);
    EXPECT_EQ(documentDiagramTypeName(page), "");
}

TEST_F(CommonTree, outlinesGrowAtTheirLastEntry)
{
    const auto entry = [](const QString& text) {
        auto made = std::make_unique<OutLine>();
        made->text = text;
        return made;
    };
    // Level 3 on an empty outline makes two entries without text above "a", and "b" joins "a"
    // below them. Level -5 counts as 1, so "c" opens a new branch and "d" at level 2 goes below
    // it. The null node adds nothing.
    OutLine outline;
    outline.addAtLevel(entry("a"), 3);
    outline.addAtLevel(entry("b"), 3);
    outline.addAtLevel(entry("c"), -5);
    outline.addAtLevel(entry("d"), 2);
    outline.addAtLevel(nullptr, 1);
    // Empty and repeated guids are skipped, but case counts, so "G" stays beside "g".
    for (const char* guid : {"g", "", "g", "G"})
        outline.addShapeGuid(guid);
    EXPECT_EQ(outline.shapeGuids, QStringList({"g", "G"}));

    QJsonObject out;
    outline.toJson(out);
    EXPECT_EQ(shown(out), shown(json(R"({"node_type":"nt_diagram","shape_guids":["g","G"],"children":[
        {"node_type":"nt_span","children":[{"node_type":"nt_span","children":[
            {"node_type":"nt_span","text":"a"},{"node_type":"nt_span","text":"b"}]}]},
        {"node_type":"nt_span","text":"c","children":[{"node_type":"nt_span","text":"d"}]}]})")));

    // The level is cut to DeepestLevel, 9: eight entries are made on the way and "x" is the ninth.
    OutLine deep;
    deep.addAtLevel(entry("x"), INT_MAX);
    QJsonObject written;
    deep.toJson(written);
    EXPECT_EQ(QString::fromStdString(shown(written)).count("nt_span"), OutLine::DeepestLevel);
}

TEST_F(CommonTree, depthIsBorne)
{
    for (const char* type : {"nt_diagram", "nt_span"}) {
        // Qt's JSON parser gives up beyond 1024 levels. A node takes two, its object and its list,
        // so 500 nodes use 1000 of them.
        const QJsonObject node = json(nested(type, 500));
        EXPECT_EQ(QString::fromStdString(shown(roundTrip(node))).count(type), 500);
    }
}

TEST_F(CommonTree, oneEditionDecidesAboutGeneratedPicturesByItself)
{
    Picture picture;
    picture.autoGeneratePicture = true;
    const auto written = [&] {
        QJsonObject out;
        picture.toJson(out);
        return out["auto_generate_picture"].toBool();
    };
    EXPECT_TRUE(written());
    HostConfig& config = HostConfig::instance();
    // This version makes the edition special, so the common switch decides. It isn't set yet,
    // which counts as off even though the picture wishes for one.
    config.set(HostConfig::Section::Values, "PandoBeautify", "version", "vy");
    EXPECT_FALSE(written());
    config.set(HostConfig::Section::Online, "pc_pando_ai", "generate_picture", "on");
    picture.autoGeneratePicture = false;
    EXPECT_TRUE(written());
    // HostConfig is shared by the whole process, so values left here would reach later tests.
    config.reset();
}

TEST_F(CommonTree, aUnitBecomesAnItem)
{
    const Deck source = deck().slide().textBox("First\rSecond");
    Diagram diagram;
    // The unit stands for a whole shape, so the title gets both paragraphs, and the shape's id as
    // its guid.
    appendUnitDiagramItem(diagram, KPandoBeautifyUnit(&source.lastShape()), std::make_unique<Title>());
    QJsonObject out;
    diagram.toJson(out);
    const QJsonObject title = out["children"].toArray()[0].toObject()["children"].toArray()[0].toObject();
    EXPECT_EQ(title["node_type"], "nt_title");
    EXPECT_EQ(title["text"], "First\rSecond");
    EXPECT_EQ(title["shape_guid"], QString::number(source.lastShape().id()));

    // A unit without a shape of its own takes its text from the ranges in its text host.
    // Characters 0 to 4 are "First".
    KPandoBeautifyUnit part(nullptr);
    BeautifyTextRange range;
    range.start = 0;
    range.end = 4;
    range.split = true;
    part.setTextHost(&source.lastShape());
    part.setTextRanges({range});
    auto text = std::make_unique<Text>();
    // Moving the pointer hands over ownership but leaves the node where it is, so this reference
    // still works after the call.
    const Text& filled = *text;
    appendUnitDiagramItem(diagram, part, std::move(text));
    EXPECT_EQ(filled.text, "First"); // without the end of its paragraph
}

TEST_F(CommonTree, typesHaveNames)
{
    EXPECT_EQ(nodeTypeFromName("NT_SPAN"), NodeType::Span);
    EXPECT_EQ(nodeTypeFromName(""), NodeType::Unknown);
    EXPECT_EQ(nodeTypeFromName("nt_container"), NodeType::Container);
    // Container has a name, yet no node can be created from it; that is why such a child ends a
    // list.
    EXPECT_FALSE(createNode(NodeType::Container));
    EXPECT_FALSE(createNode(static_cast<NodeType>(222)));
    // Each number for which createNode makes a node must come back as that node's type; the others
    // are passed over.
    for (int id = 0; id < 700; ++id) {
        const auto type = static_cast<NodeType>(id);
        if (const NodePtr node = createNode(type))
            EXPECT_EQ(node->nodeType(), type);
    }
}
