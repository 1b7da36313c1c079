/*
 * Builds small sets of tagged text boxes on slide 2 and compares the model that
 * KSceneBeautifyAssistant reports with an expected "type id" string. The tests cover which content
 * wins when several models are present, how marks hide what was there before, and how slide tags
 * go ahead of shapes. The last one goes the other way and selects shapes by an id. The fixture
 * selects its slide first, since Marks and model() both work on the current one.
 */
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/view_access.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/testing/hostfixture.h"

class SceneBeautify : public HostFixture
{
protected:
    SceneBeautify()
        : slide(*presentation().slides().item(2))
    {
        slide.select();
    }

    // All shapes get the group code m1-1, so their ids differ by type and index alone: "m_h_f"
    // with "1_1_1" gives diagram**m1-1*m*1, from the part before the first '_' of each.
    Shape& add(const QString& unitType, const QString& index, const std::pair<QString, QString>& more = {})
    {
        Shape& shape = *slide.shapes().addTextBox(10, 10, 100, 20);
        shape.tags().add(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
        shape.tags().add(TagKey::unitType, unitType);
        shape.tags().add(TagKey::unitIndex, index);
        shape.tags().add(TagKey::diagramGroupCode, "m1-1");
        if (!more.first.isEmpty())
            shape.tags().add(more.first, more.second);
        return shape;
    }

    // "type id"; empty without a model.
    QString model() const
    {
        QString type;
        QString id;
        return KSceneBeautifyAssistant::extractModel(&type, &id) ? type + ' ' + id : QString();
    }

    _Slide& slide;
};

TEST_F(SceneBeautify, theNewModelIsTheOneWithoutMarks)
{
    EXPECT_EQ(model(), "");
    slide.shapes().addTable(2, 2, 10, 10, 100, 50);
    add("m_h_f", "1_1_1");
    EXPECT_EQ(model(), "normal diagram**m1-1*m*1");
    {
        const KSceneBeautifyAssistant::Marks marks;
        EXPECT_EQ(model(), "");
        Shape& item = add("ε_h_f", "3_1_1");
        EXPECT_EQ(model(), "numdgm diagram**m1-1*ε*3");
        Shape& plain = *slide.shapes().addTextBox(10, 10, 100, 20);
        // The new group carries no mark of its own, and the item must still be found inside it.
        ASSERT_TRUE(ShapeRange({&item, &plain}).group());
        add("m_h_f", "4_1_1");
        EXPECT_EQ(model(), "numdgm diagram**m1-1*ε*3"); // special ones come before plain diagrams
    }
    // The marks are gone, so diagram 1 counts again, and still the special one goes first.
    EXPECT_EQ(model(), "numdgm diagram**m1-1*ε*3");
}

TEST_F(SceneBeautify, tagsTellTheModel)
{
    const struct {
        std::pair<QString, QString> tag;
        QString model;
    } cases[] = {
        {{TagKey::timelineIdInGroup, "1"}, "timeline diagram**m1-1*m*1"},
        {{TagKey::placingPicture, "7"}, "placingPicture placingPicture_7"},
        {{TagKey::tableBeautify, "7"}, "smartTable diagram**m1-1*m*1"}, // on a shape that is no table
        {{TagKey::diagramModelType, "flashPicture"}, "flashPicture diagram**m1-1*m*1"},
    };
    for (const auto& one : cases) {
        // Removed again after its case, or its model would compete with the next one.
        Shape& shape = add("m_h_f", "1_1_1", one.tag);
        EXPECT_EQ(model(), one.model);
        shape.remove();
    }

    add("m_h_f", "1_1_1");
    slide.tags().add(TagKey::templateIndex, "42");
    for (const QString type : {"title", "sectionTitle", "endPage"}) {
        slide.tags().add(TagKey::slideType, type);
        // A slide with id 257 would give "sectionTitle 257-42", although the diagram is still on
        // it.
        EXPECT_EQ(model(), QString("%1 %2-42").arg(type == "title" ? "cover" : type).arg(slide.id()));
    }
    slide.tags().add(TagKey::slideType, "title");
    slide.tags().add(TagKey::slideSubtype, "defaultBlank");
    EXPECT_EQ(model(), "normal diagram**m1-1*m*1");
}

TEST_F(SceneBeautify, aCountingNumberHidesNoDiagram)
{
    const std::pair<QString, QString> counts{TagKey::diagramModelType, "dynamicNum"};
    add("ζ_h_f", "7_1_1", counts);
    EXPECT_TRUE(model().startsWith("dynamicNum "));
    add("m_h_f", "1_1_1");
    EXPECT_EQ(model(), "normal diagram**m1-1*m*1");
    // Being selected gives a counting number no precedence either.
    add("ζ_h_f", "8_1_1", counts).select();
    EXPECT_EQ(model(), "normal diagram**m1-1*m*1");
}

TEST_F(SceneBeautify, aModelIsSelectedByItsId)
{
    Shape& first = add("m_h_f", "1_1_1");
    Shape& second = add("m_h_f", "2_1_1");
    Shape& alsoSecond = add("m_i", "2_1");
    // "m_i" with "2_1" shares its first type and index parts with "m_h_f" and "2_1_1", so both
    // shapes have one key.
    EXPECT_TRUE(BEAUTIFYDOCUMENT::selectInView("diagram**m1-1*m*2"));
    EXPECT_EQ(presentation().selection().shapes().shapes(), (std::vector<Shape*>{&second, &alsoSecond}));
    EXPECT_TRUE(BEAUTIFYDOCUMENT::selectInView(QString::number(first.id())));
    EXPECT_EQ(presentation().selection().shapes().shapes(), std::vector<Shape*>{&first});
    EXPECT_FALSE(BEAUTIFYDOCUMENT::selectInView("diagram**m1-1*m*3"));
}
