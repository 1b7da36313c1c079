// Drawings of boxes and lines on a page that has nothing but its headline.
#pragma once

#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

// Gives just the offset and the extent. Callers wrap them in an a:xfrm of their own, where a group
// adds its child measures behind them.
inline QString placed(const QRectF& box)
{
    return QString(R"(<a:off x="%1" y="%2"/><a:ext cx="%3" cy="%4"/>)")
        .arg(emu(box.x()))
        .arg(emu(box.y()))
        .arg(emu(box.width()))
        .arg(emu(box.height()));
}

inline QString form(int id, const char* name, const QRectF& box, const QString& text)
{
    // Box, name and text go in with one call of arg(), so a %1 within the text stays as it is. The
    // text lands in the markup raw: an ampersand in it must come already escaped.
    return QString(R"(<p:sp><p:nvSpPr><p:cNvPr id="%1" name="Form"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr><a:xfrm>%2)"
                   R"(</a:xfrm><a:prstGeom prst="%3"><a:avLst/></a:prstGeom><a:solidFill><a:schemeClr val="accent1"/>)"
                   R"(</a:solidFill></p:spPr><p:txBody><a:bodyPr anchor="ctr"/><a:p><a:pPr algn="ctr"/><a:r>)"
                   R"(<a:rPr sz="1200"/><a:t>%4</a:t></a:r></a:p></p:txBody></p:sp>)")
        .arg(id)
        .arg(placed(box), name, text);
}

inline QString line(int id, const QPointF& from, const QPointF& to)
{
    // The two points become the corners of a box, so an upright line has no width: {384, 235} to
    // {384, 264} gives 0 by 29.
    return QString(R"(<p:cxnSp><p:nvCxnSpPr><p:cNvPr id="%1" name="Line"/><p:cNvCxnSpPr/><p:nvPr/></p:nvCxnSpPr>)"
                   R"(<p:spPr><a:xfrm>%2</a:xfrm><a:prstGeom prst="line"><a:avLst/></a:prstGeom><a:ln w="12700">)"
                   R"(<a:solidFill><a:schemeClr val="tx1"/></a:solidFill></a:ln></p:spPr></p:cxnSp>)")
        .arg(id)
        .arg(placed({from, to}));
}

// `size`: in the measures of its members.
inline QString group(int id, const QRectF& box, const QSizeF& size, const QString& members)
{
    // Members are placed from 0, 0 within `size`, and the page shows them stretched to `box`: with
    // a size of 100 by 50 in a box of 200 by 100 they appear twice as large.
    return QString(R"(<p:grpSp><p:nvGrpSpPr><p:cNvPr id="%1" name="Group"/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr>)"
                   R"(<p:grpSpPr><a:xfrm>%2<a:chOff x="0" y="0"/><a:chExt cx="%3" cy="%4"/></a:xfrm></p:grpSpPr>)"
                   R"(%5</p:grpSp>)")
        .arg(id)
        .arg(placed(box))
        .arg(emu(size.width()))
        .arg(emu(size.height()))
        .arg(members);
}

inline SlideFile pageWithHeadline()
{
    SlideFile file = sampleSlide(Flow);
    // Members of a group are passed over, as their nodes go away together with the group's own
    // node. Placeholders stay, and with them the headline.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.group < 0 && shape.placeholder.isEmpty())
            shape.node.parent().remove_child(shape.node);
    return file;
}

inline SlideFile pageWith(const QString& drawing)
{
    SlideFile file = pageWithHeadline();
    pugi::xml_node tree = file.shapeTree();
    appendMarkup(tree, drawing);
    // Saved and opened anew, so that a test gets the drawing as it is read from a file.
    return SlideFile::open(file.save()).value();
}

inline QRectF boxIn(const SlideFile& file, int id)
{
    return boxOf(findShape(file.shapeTree(), id));
}

inline SlideLine firstLineIn(const SlideFile& file, int id)
{
    // A shape without text gives a default line, as does an unknown id.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (idOf(shape.node) == id && shape.hasText())
            return shape.lines.first();
    return {};
}
