/*
 * Follows one helper from a missing file through its arrival to its removal, and then tries a file
 * that is no presentation.
 */
#include "zenpando/document/base/documentopenhelper.h"

#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(DocumentOpenHelper, opensItsFileOnceItIsThere)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("late.pptx");
    DocumentOpenHelper helper(path);
    EXPECT_FALSE(helper.presentation());

    writeFile(path, deck().slide().textBox("Here").saved());
    _Presentation* presentation = helper.presentation();
    ASSERT_TRUE(presentation);
    EXPECT_EQ(presentation->slides().count(), 1);
    // The opened presentation must not depend on the file any more: the same pointer comes back
    // without it.
    QFile::remove(path);
    EXPECT_EQ(helper.presentation(), presentation);

    writeFile(path, "no presentation");
    EXPECT_FALSE(DocumentOpenHelper(path).presentation());
}
