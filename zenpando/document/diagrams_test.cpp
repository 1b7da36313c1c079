// Diagrams as a whole: files with one are measured and inserted.
#include "zenpando/document/edits_test.h"
#include "zenpando/document/kpandobeautifydiagramtool.h"
#include "zenpando/document/tag_keys.h"

#include "host/shell/ikview.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QTemporaryDir>

namespace
{

// Both units of the test below get the same type and group code, which makes them one diagram;
// only the index tells them apart. The returned deck lets the caller go on with the place, fill
// and text of the shape just added.
Deck& unit(Deck& deck, const QString& type, const QString& index)
{
    return deck.shape()
        .tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue)
        .tagged(TagKey::unitType, type)
        .tagged(TagKey::unitIndex, index)
        .tagged(TagKey::diagramGroupCode, "l1-1");
}

} // namespace

class Diagrams : public HostFixture
{
protected:
    QString file(const Deck& deck, const QString& password = {})
    {
        // Numbered from 1, so that decks saved by one test don't overwrite each other.
        const QString path = m_folder.filePath(QString("%1.pptx").arg(++m_files));
        EXPECT_EQ(deck.presentation().saveCopyAs(path, password), S_OK);
        return path;
    }
    HRESULT insert(const QString& path, const QString& password = {})
    {
        return KPandoBeautifyDiagramTool::instance().insertDiagramFile(view().coreView(), path, password);
    }

private:
    QTemporaryDir m_folder;
    int m_files = 0;
};

TEST_F(Diagrams, filesAreMeasured)
{
    Deck small = deck().slide();
    small.presentation().pageSetup().setSize(720, 540);
    const KPandoBeautifyDiagramTool& tool = KPandoBeautifyDiagramTool::instance();
    // No deck here has this odd size, so the first comparison below shows that failed calls leave
    // the output alone.
    QSizeF size(1, 2);
    EXPECT_EQ(tool.measureDiagramFile("", &size), E_FAIL);
    EXPECT_EQ(tool.measureDiagramFile("/no/such/file.pptx", &size), E_FAIL);
    EXPECT_EQ(tool.measureDiagramFile(file(small, "secret"), &size), E_FAIL);
    EXPECT_EQ(size, QSizeF(1, 2));
    EXPECT_EQ(tool.measureDiagramFile(file(small, "secret"), &size, "secret"), S_OK);
    EXPECT_EQ(size, QSizeF(720, 540));
}

TEST_F(Diagrams, filesAreInsertedInTheSizeAndColorsOfTheSlide)
{
    Deck source = deck().slide();
    source.presentation().pageSetup().setSize(480, 270);
    unit(source, "l_h_f", "1_1_1").at(240, 135, 100, 50).fill(accent(2)).text("One");
    unit(source, "l_h_f", "1_2_1").at(360, 135, 100, 50).fill(accent(3)).text("Two");
    const QString path = file(source);
    Shapes& shapes = presentation().slides().item(1)->shapes();
    const int before = shapes.count();

    // Ends with an undo, so the count taken above still holds for the insertion that follows.
    expectWholeEdit(presentation(), "insert", [&] { return insert(path); });

    ASSERT_EQ(insert(path), S_OK);
    ASSERT_EQ(shapes.count(), before + 2);
    Shape& first = *shapes.item(before + 1);
    // On a page 960 points wide the scale is 2: the first unit moves from 240 to 480 and becomes
    // 200 wide.
    const float scale = presentation().pageSetup().width() / 480;
    EXPECT_NEAR(first.left(), 240 * scale, 0.1);
    EXPECT_NEAR(first.width(), 100 * scale, 0.1);
    // The colour has to remain a reference to the scheme, not a fixed value, or it wouldn't follow
    // the theme of the slide.
    EXPECT_EQ(first.fill().color().getScheme(), drawing::Color::Accent2);
    EXPECT_EQ(first.tags().value("OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX"), "6");
    EXPECT_EQ(presentation().selection().shapes().count(), 2);
    // A single undo has to take back both shapes.
    EXPECT_EQ(presentation().transactionTool().undo(), S_OK);
    EXPECT_EQ(shapes.count(), before);

    // Compares the saved parts, since a failed insertion could leave traces that no shape count
    // shows: no tagged units, no path, no view.
    const std::string untouched = contentOf(presentation());
    EXPECT_EQ(insert(file(deck().slide())), E_FAIL);
    EXPECT_EQ(insert(""), E_FAIL);
    EXPECT_EQ(KPandoBeautifyDiagramTool::instance().insertDiagramFile(nullptr, path), E_FAIL);
    EXPECT_TRUE(contentOf(presentation()) == untouched);
}
