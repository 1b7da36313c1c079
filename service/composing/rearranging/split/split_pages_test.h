// Slides whose words come onto a panel up to the page's edge.
#pragma once

#include "service/composing/offers_test.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

// Shared ground for tests of "split": helpers that build a slide, run the work and find the words,
// the panel or the picture in a file. They hold no state, and change a slide through its XML
// nodes, which is why a `const SlideFile&` is enough for them.
class SplitPages : public testing::Test
{
protected:
    using Kind = SlideShape::Kind;

    static Work split(const SlideFile& file) { return arrangedAs("split", file); }

    // Takes the shape with the longest text for the words, so a test that adds a box has to keep
    // it shorter. The slide needs at least one shape. The node in the result points into `file`,
    // which has to live as long as it is used.
    static SlideShape textOn(const SlideFile& file)
    {
        const QVector<SlideShape> shapes = readSlide(file).shapes;
        return *std::max_element(shapes.begin(), shapes.end(),
                                 [](auto& a, auto& b) { return a.text().size() < b.text().size(); });
    }

    static void dropColours(const SlideFile& file)
    {
        const pugi::xml_node theme = file.root(file.target(file.master(), "theme"));
        // With the accents and dk2 in one grey, the theme offers no hue to choose among them. An
        // entry holds one colour, so the old one goes first.
        for (pugi::xml_node entry : theme.child("a:themeElements").child("a:clrScheme").children())
            if (QString(entry.name()).startsWith("a:accent") || is(entry, "a:dk2")) {
                entry.remove_children();
                set(entry.append_child("a:srgbClr"), "val", "6E6E6E");
            }
    }

    // Without a panel this gives a default shape and no failure; the caller's expectations about
    // its box have to notice.
    static SlideShape panelOn(const SlideFile& file)
    {
        const QVector<SlideShape> shapes = readSlide(file).shapes;
        const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
        return panel == shapes.end() ? SlideShape() : *panel;
    }

    // From which panels may hang.
    static void putBandBehindHeadline(const SlideFile& file)
    {
        constexpr int id = 91;
        // The band goes on the layout, so the slide shows it as art and has no such shape of its
        // own.
        pugi::xml_node art = file.root(file.layout()).child("p:cSld").child("p:spTree");
        appendTextBox(art, id, "Band", {0, 0, file.size().width(), 100}, {}, "");
        setFill(findShape(art, id).child("p:spPr"), "accent1");
    }

    // It stands for itself, while others join the panel beside them.
    static void roundCorners(const pugi::xml_node& picture)
    {
        set(picture.child("p:spPr").child("a:prstGeom"), "prst", "roundRect");
    }

    // A square photo half as high as the page, 50 from the right edge, with the words at its left.
    // It touches no edge, so reaching one is the work of the split.
    static SlideFile withPhotoAtMargin()
    {
        const SlideFile file = sampleSlide(Photo);
        const QSizeF page = file.size();
        const double side = 0.5 * page.height();
        setBox(descendants(file.shapeTree(), "p:pic").front(), {page.width() - side - 50, 140, side, side});
        setBox(textOn(file).node, {60, 140, 0.5 * page.width(), 300});
        return SlideFile::open(file.save()).value();
    }

    // The remark is 50 high: at 340 it ends at 390, above the photo's lower edge, and at 380
    // exactly level with it.
    static SlideFile withRemarkAt(double top) // beside a photo that ends at 430
    {
        const SlideFile file = sampleSlide(Photo);
        const QSizeF page = file.size();
        const double left = 0.55 * page.width(), width = 0.35 * page.width();
        const pugi::xml_node text = textOn(file).node;
        // 14 points, as sizes are in hundredths, so that the words fit into the 170 above the
        // remark.
        for (const pugi::xml_node run : descendants(textBodyOf(text), "a:r"))
            set(lettersOf(run), "sz", 1400);
        setBox(text, {left, 130, width, 170});
        pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front();
        picture.child("p:blipFill").remove_child("a:srcRect");
        setBox(picture, {50, 130, 0.45 * page.width(), 300});
        // Its own fill and outline make the remark a visible box, whose edges can be in or out of
        // line with the photo.
        const pugi::xml_node box = appendMarkup(
            file.shapeTree(),
            R"(<p:sp><p:nvSpPr><p:cNvPr id="90" name="Remark"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr>)"
            R"(<a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:solidFill><a:srgbClr val="FFF2CC"/></a:solidFill>)"
            R"(<a:ln><a:solidFill><a:srgbClr val="C00000"/></a:solidFill></a:ln></p:spPr><p:txBody><a:bodyPr/><a:p>)"
            R"(<a:r><a:rPr sz="1200"/><a:t>Closed on Mondays</a:t></a:r></a:p></p:txBody></p:sp>)");
        setBox(box, {left, top, width, 50});
        return SlideFile::open(file.save()).value();
    }

    static QRectF pictureOn(const SlideFile& file) { return boxOf(descendants(file.shapeTree(), "p:pic").front()); }
};
