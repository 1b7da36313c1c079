/*
 * Checks what tree comes out of slides made of placeholders, and that no classifier is asked for
 * them, while a slide with a loose picture does lead to a request. The slides are built in a deck,
 * partly by inserting XML into the package, and each tree is compared in the short text form that
 * told gives. Two smaller tests feed the nesting of paragraphs and the pairing of placeholders
 * with bare values, without a deck.
 */
#include "zenpando/convert/slide/convert_test.h"
#include "zenpando/convert/slide/layout/paragraph_outlines.h"
#include "zenpando/convert/slide/layout/placeholder_pairs.h"

#include "host/document/smartart.h"
#include "host/package/journal.h"
#include "host/package/package.h"

using namespace beautify_common_data;
using namespace slide_convert;
using beautify_ai_recognize::told;

namespace
{

// Requests are looked up under this path; none there means that the layout alone was used.
const QString classifiers = "/beautify/recogz/";

// As other programs store it: points, and lines from the document down.
constexpr std::string_view listOfBeds =
    R"(<dgm:dataModel><dgm:ptLst><dgm:pt modelId="0" type="doc"><dgm:prSet loCatId="list"/></dgm:pt>)"
    R"(<dgm:pt modelId="1"><dgm:t><a:bodyPr/><a:p><a:r><a:t>Beds</a:t></a:r></a:p></dgm:t></dgm:pt>)"
    R"(<dgm:pt modelId="2"><dgm:t><a:bodyPr/><a:p><a:r><a:t>Paths</a:t></a:r></a:p></dgm:t></dgm:pt>)"
    R"(<dgm:pt modelId="3"><dgm:t><a:bodyPr/><a:p><a:r><a:t>Dug</a:t></a:r></a:p></dgm:t></dgm:pt>)"
    R"(<dgm:pt modelId="4"><dgm:t><a:bodyPr/><a:p><a:r><a:t>By hand</a:t></a:r></a:p></dgm:t></dgm:pt>)"
    R"(<dgm:pt modelId="5" type="pres"/></dgm:ptLst><dgm:cxnLst>)"
    R"(<dgm:cxn modelId="10" srcId="0" destId="2" srcOrd="1"/><dgm:cxn modelId="11" srcId="0" destId="1" srcOrd="0"/>)"
    R"(<dgm:cxn modelId="12" srcId="1" destId="3" srcOrd="0"/><dgm:cxn modelId="13" srcId="3" destId="4" srcOrd="0"/>)"
    R"(<dgm:cxn modelId="14" srcId="4" destId="1" srcOrd="0"/><dgm:cxn modelId="15" type="presOf" srcId="1" destId="5"/>)"
    R"(</dgm:cxnLst></dgm:dataModel>)";

// Puts a diagram on the slide as the placeholder with idx 1. In its data Beds has srcOrd 0 and
// Paths 1, though the line to Paths is stored first. Dug hangs under Beds and By hand under Dug,
// and a last line leads from By hand back to Beds.
void addSmartArt(_Slide& slide)
{
    slide.presentation().transactionTool().change([&] {
        package::Journal& journal = slide.presentation().journal();
        const QString kind = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/diagramData";
        package::Part& data = journal.addPart("/ppt/diagrams/data.xml", "application/diagram+xml", listOfBeds);
        // The frame names its data by this id, so part and relationship must exist before the XML
        // is put together.
        const std::string id = journal.addRelationship(*slide.part(), kind, data).toStdString();
        journal.insertXml(
            slide.shapeTree(),
            R"(<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="51" name="Beds"/><p:cNvGraphicFramePr/>)"
            R"(<p:nvPr><p:ph idx="1"/></p:nvPr></p:nvGraphicFramePr><p:xfrm><a:off x="0" y="0"/>)"
            R"(<a:ext cx="5080000" cy="2540000"/></p:xfrm><a:graphic>)"
            R"(<a:graphicData uri="http://schemas.openxmlformats.org/drawingml/2006/diagram"><dgm:relIds r:dm=")" +
                id + R"("/></a:graphicData></a:graphic></p:graphicFrame>)");
        return S_OK;
    });
}

void addDate(_Slide& slide)
{
    slide.presentation().transactionTool().change([&] {
        slide.presentation().journal().insertXml(
            slide.shapeTree(),
            R"(<p:sp><p:nvSpPr><p:cNvPr id="52" name="Date"/><p:cNvSpPr/><p:nvPr><p:ph type="dt" idx="10"/>)"
            R"(</p:nvPr></p:nvSpPr><p:spPr/><p:txBody><a:bodyPr/><a:p><a:r><a:t>May</a:t></a:r></a:p>)"
            R"(</p:txBody></p:sp>)");
        return S_OK;
    });
}

void fill(_Slide& slide, const QStringList& texts)
{
    // Shapes count from 1 and are filled in their order on the slide. There must be at least as
    // many as texts, since a missing one isn't checked for.
    for (int i = 0; i < texts.size(); ++i)
        slide.shapes().item(i + 1)->textFrame().textRange().setText(texts[i]);
}

QString treeOf(_Slide& slide)
{
    Conversion conversion(ModelType::Layout);
    // Only the recognizing half is begun. That is why the wait looks at recognized alone: hasEnded
    // would wait for an upload that never starts.
    conversion.control->recognizer({.presentation = &slide.presentation(), .slideIndex = slide.index()});
    EXPECT_TRUE(waitUntil([&] { return !conversion.recognized.empty(); }, Long));
    EXPECT_EQ(conversion.recognized, Codes{ErrorCode()});
    return told(*conversion.control->dataRoot()->rootNode);
}

} // namespace

using ConvertingByLayout = HostFixture;

TEST_F(ConvertingByLayout, slidesOfPlaceholdersAreReadWithoutAskingAnyone)
{
    Deck user = deck().slide(LayoutComparison).slide(LayoutTwoObjects).slide(LayoutObject).slide(LayoutObject);
    // The carriage return parts two paragraphs, so this text gives an outline with two children
    // and "Fast" one with a single child.
    fill(user.on(1), {"Two ways", "By hand", "Slow\rCheap", "By machine", "Fast"});
    fill(user.on(2), {"Two beds", "Beans", "Peas"});
    fill(user.on(3), {"One thing", "A sentence"});
    // Dates are added after the texts, as fill goes by position. They show that a footer appears
    // in the tree without disturbing the comparison.
    addDate(user.on(1));
    addDate(user.on(2));
    // The content placeholder makes room for the diagram, which then becomes the second shape; the
    // checks at the end rely on that place.
    user.on(4).shapes().item(2)->remove();
    fill(user.on(4), {"The garden"});
    addSmartArt(user.on(4));

    EXPECT_EQ(treeOf(user.on(1)),
              "title(Two ways) date(May) diagram[diagram_item[title(By hand) outline[outline outline]] "
              "diagram_item[title(By machine) outline[outline]]]");
    EXPECT_EQ(treeOf(user.on(2)),
              "title(Two beds) date(May) diagram[diagram_item[text(Beans)] diagram_item[text(Peas)]]");
    EXPECT_EQ(treeOf(user.on(3)), "title(One thing) outline[outline]");
    // Beds comes before Paths because srcOrd decides, not the order in the file. The nesting stops
    // at By hand, so the line back to Beds adds nothing.
    EXPECT_EQ(
        treeOf(user.on(4)),
        "title(The garden) diagram[diagram_item[title(Beds) outline[outline[outline]]] diagram_item[title(Paths)]]");
    EXPECT_EQ(seen(classifiers).size(), 0);

    const SmartArt art = SmartArt::of(*user.on(4).shapes().item(2));
    EXPECT_EQ(art.category, "List");
    ASSERT_EQ(art.nodes.size(), 2U); // the circle in the data ends nowhere
    EXPECT_EQ(art.nodes[0].children[0].children[0].text, "By hand");
}

TEST_F(ConvertingByLayout, otherSlidesAreShownToTheClassifier)
{
    // This layout would be readable by itself; the picture is no placeholder, so recognize refuses
    // the slide and the classifier gets its one request.
    Deck user = deck().slide(LayoutObject).picture(plainImage(Qt::darkGreen, 400, 300)).at(280, 250, 400, 200);
    fill(user.on(1), {"The harvest", "Beans and peas"});
    const QString tree = treeOf(user.on(1));
    EXPECT_TRUE(tree.contains("title(The harvest)") && tree.contains("picture")) << tree.toStdString();
    EXPECT_EQ(seen(classifiers).size(), 1);
}

TEST(ParagraphOutlines, countLevelsFromOne)
{
    const struct {
        QList<int> levels;
        // In the first case the two paragraphs of level 1 lie below that of level 0, and the last
        // belongs to the second of them. The other case starts at level 1 and gets no extra layer
        // for the missing level 0.
        QString outline;
    } cases[] = {{{0, 1, 1, 2}, "outline[outline[outline outline[outline]]]"},
                 {{1, 2, 2}, "outline[outline[outline outline]]"}};
    for (const auto& one : cases) {
        // The list starts with an entry without words that takes the level of the first paragraph.
        // For {1, 2, 2} the levels handed over are thus 1, 1, 2, 2.
        QList<ParagraphInfo> paragraphs{{0, false, ""}};
        paragraphs.front().level = one.levels.front();
        for (const int level : one.levels)
            paragraphs.append({level, false, "words"});
        EXPECT_EQ(told(*paragraphsOutline(paragraphs)), one.outline);
    }
}

TEST(PlaceholderPairs, areTheNearestOnes)
{
    const auto at = [](int x, int y, PlaceholderKind kind) { return PlaceholderInfo{{x, y, 100, 50}, kind}; };
    // Each Object box starts 10 below the bottom of its Body box, and the columns are 300 apart,
    // so 1 goes with 2 and 3 with 4. The map holds each pair in both directions.
    const Placeholders aligned{{1, at(0, 0, PlaceholderKind::Body)},
                               {2, at(0, 60, PlaceholderKind::Object)},
                               {3, at(400, 0, PlaceholderKind::Body)},
                               {4, at(400, 60, PlaceholderKind::Object)}};
    EXPECT_EQ(pairNearestPlaceholders(aligned), (QMap<int, int>{{1, 2}, {2, 1}, {3, 4}, {4, 3}}));
    Placeholders crowded = aligned;
    // Moved to x = 60, the second heading overlaps the first by 40. Now both headings lie nearest
    // to 2 and none to 4, and the test expects no pairs at all instead of some.
    crowded[3] = at(60, 0, PlaceholderKind::Body);
    EXPECT_FALSE(pairNearestPlaceholders(crowded));
}
