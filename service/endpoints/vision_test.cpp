/*
 * Runs lookAt() on sample pictures from the service's data folder and checks the kind, and that
 * box and mask fit the picture. The folder is relative, so the working directory matters.
 */
#include "service/endpoints/vision.h"

#include <gtest/gtest.h>

#include <QDir>

TEST(Vision, tellsWhatTheServicesPicturesShow)
{
    const QDir folder("bin/service-data");
    const struct {
        const char* picture;
        const char* kind;
    } cases[] = {{"logo", "logo"}, {"photo", "photo"}, {"plant", "photo"}};
    for (const auto& one : cases) {
        const QStringList files = folder.entryList({QString(one.picture) + "-*.png"});
        // Exactly one file may match the prefix; files[0] below depends on it.
        ASSERT_EQ(files.size(), 1) << one.picture;
        const QImage picture(folder.filePath(files[0]));
        const Sight sight = lookAt(picture);
        EXPECT_EQ(sight.kind, one.kind) << one.picture;
        EXPECT_FALSE(sight.object.isNull()) << one.picture;
        EXPECT_EQ(sight.mask.size(), picture.size()) << one.picture;
        EXPECT_TRUE(picture.rect().contains(sight.object)) << one.picture;
    }
}
