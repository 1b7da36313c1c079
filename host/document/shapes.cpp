// New shapes of a page.
#include "host/document/kpandocopypasteimpl.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"

#include <cmath>

namespace
{

// Callers give points and the file holds whole EMU: 72 points become 914400.
constexpr double emuPerPoint = 12700;
constexpr float largestSide = 200000; // points

// The finite test is needed because NaN compares false with everything and would pass the size
// limit. The limit holds for each value by itself, on both sides of zero. Sides of zero are
// accepted, as a level line has no height.
bool isSound(const QRectF& frame)
{
    for (double value : {frame.x(), frame.y(), frame.width(), frame.height()})
        if (!std::isfinite(value) || std::abs(value) > largestSide)
            return false;
    return frame.width() >= 0 && frame.height() >= 0;
}

QByteArray number(double value)
{
    // Rounds to 64 bits: the largest side, 200000 points, is 2540000000 EMU, more than a 32-bit
    // int holds.
    return QByteArray::number(std::llround(value));
}

// The name serves both the opening and the closing tag. Flips are pasted straight behind it, so
// they must bring their own leading space.
QByteArray transformXml(const char* name, const QRectF& points, const char* flips = "")
{
    return QByteArray("<") + name + flips + "><a:off x=\"" + number(points.x() * emuPerPoint) + "\" y=\"" +
           number(points.y() * emuPerPoint) + "\"/><a:ext cx=\"" + number(points.width() * emuPerPoint) + "\" cy=\"" +
           number(points.height() * emuPerPoint) + "\"/></" + name + ">";
}

// The numbers pick a line and a fill from the theme's styles; a fill of 0 means none. With a fill,
// the outline is shaded to 50 percent, so that it stands out from the fill of the same accent
// colour.
QByteArray styleXml(int line, int fill, const char* textColor)
{
    return "<p:style><a:lnRef idx=\"" + QByteArray::number(line) + "\"><a:schemeClr val=\"accent1\">" +
           (fill > 0 ? "<a:shade val=\"50000\"/>" : "") + "</a:schemeClr></a:lnRef><a:fillRef idx=\"" +
           QByteArray::number(fill) +
           "\"><a:schemeClr val=\"accent1\"/></a:fillRef><a:effectRef idx=\"0\"><a:schemeClr val=\"accent1\"/>"
           "</a:effectRef><a:fontRef idx=\"minor\"><a:schemeClr val=\"" +
           textColor + "\"/></a:fontRef></p:style>";
}

// p:cNvPr with a new id; the name counts like the id, so that it is free on the page.
QByteArray commonXml(SlideBase& page, const char* name)
{
    const QByteArray id = QByteArray::number(page.presentation().takeShapeId());
    return "<p:cNvPr id=\"" + id + "\" name=\"" + name + " " + id + "\"/>";
}

} // namespace

// The add functions all end here. The xml callback runs inside the transaction and after the check
// for a free page, because it asks the page's presentation for an id. The finish callback gets the
// shape once it stands in the tree, still within the same transaction, so both steps are one edit.
Shape* Shapes::insert(const std::function<QByteArray()>& xml, const std::function<void(Shape&)>& finish)
{
    if (m_page.isFree())
        return nullptr;
    Shape* shape = nullptr;
    const HRESULT code = m_page.presentation().transactionTool().change([&] {
        const pugi::xml_node tree = m_page.shapeTree();
        // Held in a variable because the string_view below only points at these bytes.
        const QByteArray text = xml();
        // New shapes go in front of p:extLst, which must remain the last child of the tree, and so
        // on top of the shapes already there.
        const pugi::xml_node node = m_page.journal().insertXml(
            tree, std::string_view(text.constData(), size_t(text.size())), tree.child("p:extLst"));
        shape = Shape::of(m_page, node);
        if (finish)
            finish(*shape);
        return S_OK;
    });
    // The pointer was set before the transaction ended, so it is handed out only if that
    // succeeded.
    return succeeded(code) ? shape : nullptr;
}

Shape* Shapes::addShape(const QString& preset, float left, float top, float width, float height)
{
    const QRectF frame(left, top, width, height);
    const QByteArray name = preset.toLatin1();
    // The name goes into the XML unescaped, so it has to be one that typeOfName knows.
    if (!isSound(frame) || drawing::Geometry2D::typeOfName(name) < 0)
        return nullptr;
    return insert([&] {
        return "<p:sp><p:nvSpPr>" + commonXml(m_page, "Shape") + "<p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr>" +
               transformXml("a:xfrm", frame) + "<a:prstGeom prst=\"" + name + "\"><a:avLst/></a:prstGeom></p:spPr>" +
               styleXml(2, 1, "lt1") +
               "<p:txBody><a:bodyPr rtlCol=\"0\" anchor=\"ctr\"/><a:lstStyle/><a:p><a:pPr algn=\"ctr\"/></a:p>"
               "</p:txBody></p:sp>";
    });
}

Shape* Shapes::addTextBox(float left, float top, float width, float height)
{
    const QRectF frame(left, top, width, height);
    if (!isSound(frame))
        return nullptr;
    // There is no p:style, so the box takes no outline or fill from the theme. Text wraps at the
    // given width, and spAutoFit says that the height follows the text, which makes the given
    // height a start only.
    return insert([&] {
        return "<p:sp><p:nvSpPr>" + commonXml(m_page, "TextBox") +
               "<p:cNvSpPr txBox=\"1\"/><p:nvPr/></p:nvSpPr><p:spPr>" + transformXml("a:xfrm", frame) +
               "<a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom><a:noFill/></p:spPr><p:txBody><a:bodyPr "
               "wrap=\"square\" rtlCol=\"0\"><a:spAutoFit/></a:bodyPr><a:lstStyle/><a:p/></p:txBody></p:sp>";
    });
}

Shape* Shapes::addLine(float x1, float y1, float x2, float y2)
{
    // Sides can't be negative, so the frame starts at the smaller coordinates and the flips keep
    // the direction. From (100, 20) to (40, 50) gives a frame at (40, 20) of 60 by 30, with flipH
    // alone.
    const QRectF frame(std::min(x1, x2), std::min(y1, y2), std::abs(x2 - x1), std::abs(y2 - y1));
    if (!isSound(frame))
        return nullptr;
    const QByteArray flips = QByteArray(x2 < x1 ? " flipH=\"1\"" : "") + (y2 < y1 ? " flipV=\"1\"" : "");
    return insert([&] {
        return "<p:cxnSp><p:nvCxnSpPr>" + commonXml(m_page, "Line") + "<p:cNvCxnSpPr/><p:nvPr/></p:nvCxnSpPr><p:spPr>" +
               transformXml("a:xfrm", frame, flips) + "<a:prstGeom prst=\"line\"><a:avLst/></a:prstGeom></p:spPr>" +
               styleXml(1, 0, "tx1") + "</p:cxnSp>";
    });
}

Shape* Shapes::addTable(int rows, int columns, float left, float top, float width, float height)
{
    constexpr int most = 1000; // what a file may hold to be opened again
    const QRectF frame(left, top, width, height);
    // The lower limits also keep the divisions by rows and columns below from dividing by zero.
    if (!isSound(frame) || rows < 1 || rows > most || columns < 1 || columns > most)
        return nullptr;
    return insert(
        [&] {
            QByteArray grid;
            QByteArray cells;
            for (int column = 0; column < columns; ++column) {
                // Each column is rounded by itself, so the sum may miss the frame slightly: 100
                // points over 3 columns give 423333 EMU each, 1269999 instead of 1270000.
                grid += "<a:gridCol w=\"" + number(width * emuPerPoint / columns) + "\"/>";
                cells += "<a:tc><a:txBody><a:bodyPr/><a:lstStyle/><a:p/></a:txBody><a:tcPr/></a:tc>";
            }
            const QByteArray row = "<a:tr h=\"" + number(height * emuPerPoint / rows) + "\">" + cells + "</a:tr>";
            return "<p:graphicFrame><p:nvGraphicFramePr>" + commonXml(m_page, "Table") +
                   "<p:cNvGraphicFramePr><a:graphicFrameLocks noGrp=\"1\"/></p:cNvGraphicFramePr><p:nvPr/>"
                   "</p:nvGraphicFramePr>" +
                   transformXml("p:xfrm", frame) +
                   "<a:graphic><a:graphicData uri=\"http://schemas.openxmlformats.org/drawingml/2006/table\"><a:tbl>"
                   "<a:tblPr firstRow=\"1\" bandRow=\"1\"><a:tableStyleId>{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}"
                   "</a:tableStyleId></a:tblPr><a:tblGrid>" +
                   grid + "</a:tblGrid>" + row.repeated(rows) + "</a:tbl></a:graphicData></a:graphic></p:graphicFrame>";
        },
        [](Shape& table) { table.table()->fitRows(); });
}

// --- pictures ---

namespace
{

// Drawings are kept with a raster picture, for readers that can't draw them.
drawing::Fill fillOf(const drawing::PictureAtomPtr& atom)
{
    drawing::Fill fill = drawing::Fill::picture(atom);
    if (atom->type() != drawing::PictureAtom::Svg)
        return fill;
    // Only the blip of the fill is exchanged: it then holds the drawing along with an image
    // rendered from it.
    drawing::Blip blip;
    blip.setSvg(drawing::Svg(atom, drawing::PictureAtom::fromImage(atom->image().toImage())));
    fill.setBlip(blip);
    return fill;
}

// A side of -1 is unset. With one side unset, the other sets it by the natural ratio: 800 by 600
// at height 300 becomes 400 wide. With both unset the natural size is used, shrunk to the page if
// needed: 1440 by 720 on a page of 960 by 540 becomes 960 by 480, centred at (0, 30) if the corner
// is unset too. The natural size must not be empty, as it is divided by.
QRectF pictureFrame(const QSizeF& natural, const QSizeF& page, QPointF corner, QSizeF size)
{
    constexpr double unset = -1;
    const bool isNatural = size.width() == unset && size.height() == unset;
    if (isNatural) {
        size = natural;
        if (size.width() > page.width() || size.height() > page.height())
            size.scale(page, Qt::KeepAspectRatio);
    } else if (size.width() == unset) {
        size.setWidth(size.height() * natural.width() / natural.height());
    } else if (size.height() == unset) {
        size.setHeight(size.width() * natural.height() / natural.width());
    }
    // If a size was given, or only one coordinate is -1, then -1 is a position like any other.
    if (isNatural && corner == QPointF(unset, unset))
        corner = {(page.width() - size.width()) / 2, (page.height() - size.height()) / 2};
    return {corner, size};
}

} // namespace

Shape* Shapes::addPicture(const QString& path, float left, float top, float width, float height)
{
    const drawing::PictureAtomPtr atom = drawing::PictureAtom::fromFile(path);
    return atom ? addPicture(atom->data(), left, top, width, height) : nullptr;
}

Shape* Shapes::addPicture(const QByteArray& bytes, float left, float top, float width, float height)
{
    const drawing::PictureAtomPtr atom = drawing::PictureAtom::fromData(bytes);
    // The free page is turned away here already, because the page's size is needed before insert
    // gets to check it.
    if (m_page.isFree() || !atom || atom->naturalSize().isEmpty())
        return nullptr;
    return addPicture(atom, pictureFrame(atom->naturalSize(), m_page.size(), {left, top}, {width, height}));
}

Shape* Shapes::addPicture(const drawing::PictureAtomPtr& atom, const QRectF& frame)
{
    if (!atom || atom->image().isNull() || !isSound(frame))
        return nullptr;
    return insert(
        [&] {
            return "<p:pic><p:nvPicPr>" + commonXml(m_page, "Picture") +
                   "<p:cNvPicPr><a:picLocks noChangeAspect=\"1\"/></p:cNvPicPr><p:nvPr/></p:nvPicPr><p:spPr>" +
                   transformXml("a:xfrm", frame) + "<a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom></p:spPr></p:pic>";
        },
        [&](Shape& picture) {
            // The p:pic was inserted without its picture. This callback returns nothing, so a
            // throw is its way to stop the transaction when the picture can't be set.
            if (failed(picture.drawing().setPicture(fillOf(atom))))
                throw package::EditRefused{};
        });
}

Shape* Shapes::createPicture(const drawing::PictureAtomPtr& atom)
{
    // Natural size at the top left corner: this way in neither shrinks to the page nor centres.
    return atom ? addPicture(atom, QRectF(QPointF(0, 0), atom->naturalSize())) : nullptr;
}

ShapeRange Shapes::paste()
{
    ShapeRange pasted;
    KPandoCopyPasteImpl::paste(m_page, &pasted);
    return pasted;
}
