// A theme made of a presentation whose look was set by hand on each slide.
#include "service/cloning/themefile.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QFile>

#include <gtest/gtest.h>

namespace
{

// The path is relative, so the test depends on the directory that it is started from. A file that
// can't be opened is reported by name and gives empty bytes.
QByteArray stored(const char* name)
{
    QFile file(QString("bin/service-data/") + name);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << name;
    return file.readAll();
}

} // namespace

TEST(StyleCloning, takesTheLookAndNoneOfTheWords)
{
    const SourceDeck deck(*SlideFile::open(stored("house-style.pptx")));
    const Palette palette = paletteOf(deck);
    EXPECT_TRUE(palette.isWorkedOut);
    EXPECT_FALSE(palette.isDark);
    for (const char* color : {"#0b5d5b", "#e4a11b", "#ffffff", "#2b2f33"})
        EXPECT_TRUE(palette.colors.contains(color)) << color;
    const Faces faces = facesOf(deck);
    EXPECT_EQ(faces.titles.latin, "Caladea");
    EXPECT_EQ(faces.texts.latin, "Liberation Sans");

    // The result is opened again from its bytes, so the checks below see what a reader of the
    // finished file would see.
    const std::optional<SlideFile> theme =
        SlideFile::open(themeFileOf(deck, palette, faces, stored("bare-theme.pptx"), 1500000007));
    ASSERT_TRUE(theme);
    EXPECT_EQ(theme->slides().size(), 5);
    int layouts = 0;
    for (const Relation& relation : theme->relations(theme->master())) {
        // The master has relations of other types as well, and only layouts are to be counted and
        // searched.
        if (relation.type != "slideLayout")
            continue;
        ++layouts;
        QStringList words;
        int pictures = 0;
        const pugi::xml_node layout = theme->root(relation.target);
        // Texts are split at spaces, so that each name is looked for as a word of its own.
        for (const pugi::xml_node text : descendants(layout, "a:t"))
            words += QString::fromUtf8(text.child_value()).split(' ');
        for (const char* own : {"Northwind", "harvest", "Pears", "Thank"})
            EXPECT_FALSE(words.contains(own)) << own;
        for (const pugi::xml_node blip : descendants(layout, "a:blip"))
            pictures += theme->bytes(theme->targetOf(relation.target, blip.attribute("r:embed").value())).size() > 100;
        EXPECT_EQ(pictures, 1) << "the logo"; // on every layout, so that new slides have it, too
        EXPECT_GE(descendants(layout, "a:prstGeom").size(), 2U);
        for (const pugi::xml_node shape : shapesIn(layout.child("p:cSld").child("p:spTree")))
            if (placeholderKind(shape) == "footer")
                EXPECT_GT(boxOf(shape).top(), 507) << "in the dark band, not across its edge";
    }
    EXPECT_EQ(layouts, 11);
    // The number handed to themeFileOf must come back as text among the tags of the slide.
    const auto tags = theme->tags(theme->root(theme->slide()).child("p:cSld"));
    EXPECT_EQ(tags["OVO_VQ_TEMPLATE_INDEX"], "1500000007");
}

TEST(StyleCloning, marksOfTheUsersShapesStayBehind)
{
    SlideFile source = *SlideFile::open(stored("house-style.pptx"));
    // Every slide gets the same group with a dot inside, so it appears throughout the deck and
    // must turn up in the theme. The dot carries a tag link, one level below the group, where a
    // look at outermost shapes alone would miss it.
    for (int index = 0; index < source.slides().size(); ++index) {
        source.select(index);
        // The id rId1 has a meaning only among the relations of the slide that it is written in.
        // Carried into a layout as it stands, it would lead to something else or to nothing.
        appendMarkup(
            source.shapeTree(),
            "<p:grpSp><p:nvGrpSpPr><p:cNvPr id=\"90\" name=\"Art\"/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr>"
            "<a:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"90000\" cy=\"90000\"/><a:chOff x=\"0\" y=\"0\"/>"
            "<a:chExt cx=\"90000\" cy=\"90000\"/></a:xfrm></p:grpSpPr><p:sp><p:nvSpPr><p:cNvPr id=\"91\" name=\"Dot\"/>"
            "<p:cNvSpPr/><p:nvPr><p:custDataLst><p:tags r:id=\"rId1\"/></p:custDataLst></p:nvPr></p:nvSpPr>"
            "<p:spPr><a:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"90000\" cy=\"90000\"/></a:xfrm>"
            "<a:prstGeom prst=\"ellipse\"><a:avLst/></a:prstGeom></p:spPr></p:sp></p:grpSp>");
    }
    const SourceDeck deck(source);
    const std::optional<SlideFile> theme =
        SlideFile::open(themeFileOf(deck, paletteOf(deck), facesOf(deck), stored("bare-theme.pptx"), 1500000007));
    ASSERT_TRUE(theme);
    int groups = 0;
    for (const Relation& relation : theme->relations(theme->master())) {
        // No filter by type is needed here: in pugixml, a child of an empty node is again an empty
        // node, so a part without a shape tree just has no tree to search.
        const pugi::xml_node tree = theme->root(relation.target).child("p:cSld").child("p:spTree");
        groups += int(descendants(tree, "p:grpSp").size());
        // A tags element may stay only with its link; one that lost the attribute would be left
        // without a target.
        for (const pugi::xml_node tags : descendants(tree, "p:tags"))
            EXPECT_TRUE(tags.attribute("r:id")) << relation.target.toStdString();
        // Starts anew for each part, since shape ids have to differ only within one. The groups
        // bring the same 90 and 91 from every slide, so copies that keep their ids would clash
        // here.
        QSet<int> ids;
        for (const pugi::xml_node identity : descendants(tree, "p:cNvPr")) {
            EXPECT_FALSE(ids.contains(identity.attribute("id").as_int())) << relation.target.toStdString();
            ids.insert(identity.attribute("id").as_int());
        }
    }
    // Without this, a theme that dropped the groups altogether would pass, as the loops above
    // would find nothing to object to.
    EXPECT_GT(groups, 0);
}
