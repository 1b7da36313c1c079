/*
 * Paints what a page shows behind its texts into an image 192 pixels wide, then answers questions
 * about colour and contrast by reading pixels of that image. The constructor does all the
 * painting, in points: first a plain colour, then the page's background, then the ornaments in
 * their order, so that later ones cover earlier ones. The queries take boxes in points as well and
 * find their pixels through pixelsOf. veil alters the image, so whatever is asked after it sees
 * the veiled colours. stretchGround stands apart: it rewrites a tiled background in the markup of
 * a page and touches no image made before.
 */
#include "service/cloning/groundpicture.h"

#include "service/package/markup.h"

#include <QPainter>
#include <QPainterPath>

#include <algorithm>

namespace
{

constexpr int width = 192;      // pixels
constexpr double specks = 0.08; // share of the pixels at either end that don't count

// Takes the first a:blip below the holder whose relation leads to a target; later ones aren't
// tried, even if its bytes can't be decoded. A null image stands for no picture and for an
// unreadable one alike, and callers then fall back to colours.
QImage pictureIn(const SlideFile& file, const QString& part, const pugi::xml_node& holder)
{
    for (const pugi::xml_node blip : descendants(holder, "a:blip"))
        if (const QString target = file.targetOf(part, blip.attribute("r:embed").value()); !target.isEmpty())
            return QImage::fromData(file.bytes(target));
    return {};
}

// Shares are written in 100000ths: 25000 gives 0.25. A missing attribute gives `usual`, which is
// scaled up first because the division applies to it too.
double share(const pugi::xml_attribute& attribute, double usual = 0)
{
    return attribute.as_double(usual * 100000) / 100000;
}

// In points, as large as it is painted.
QRectF tileOf(const QImage& picture, const pugi::xml_node& tile)
{
    constexpr double usualDensity = 96 / 0.0254; // of pictures that don't tell theirs
    // A fresh QImage carries Qt's default density, so a picture with the same value is taken to
    // have stated none and counts as 96 dots per inch. A pixel is then 72 / 96 = 0.75 points.
    static const int unstated = QImage(1, 1, QImage::Format_RGB32).dotsPerMeterX();
    const double density = picture.dotsPerMeterX() == unstated ? usualDensity : picture.dotsPerMeterX();
    const double pixel = 72 / 0.0254 / density;
    // A picture 200 pixels wide at 0.75 points each, with sx of 50000, gives a tile of 200 * 0.75
    // * 0.5 = 75 points. Missing scales count as 1, missing offsets as 0.
    return {tile.attribute("tx").as_double() / emuPerPoint, tile.attribute("ty").as_double() / emuPerPoint,
            picture.width() * pixel * share(tile.attribute("sx"), 1),
            picture.height() * pixel * share(tile.attribute("sy"), 1)};
}

void paintPicture(QPainter& painter, const QRectF& page, const QImage& picture, const pugi::xml_node& fill)
{
    if (const pugi::xml_node tile = fill.child("a:tile")) {
        const QRectF first = tileOf(picture, tile);
        // A scale of zero makes the tile empty; nothing is painted then, and the colour that is
        // already there stays.
        if (first.isEmpty())
            return;
        // A texture brush repeats by itself, with one unit for each pixel of the picture. The
        // transform scales one copy to the size of the tile and then moves it, so the offset stays
        // in points.
        QBrush brush(picture);
        brush.setTransform(QTransform::fromTranslate(first.x(), first.y())
                               .scale(first.width() / picture.width(), first.height() / picture.height()));
        return painter.fillRect(page, brush);
    }
    // Without a:srcRect all four shares are 0 and the whole picture is drawn. With l of 10000 and
    // r of 20000, a picture 1000 pixels wide is read from 100 on for 1000 * 0.8 - 100 = 700
    // pixels.
    const pugi::xml_node crop = fill.child("a:srcRect");
    const double left = share(crop.attribute("l")) * picture.width(),
                 top = share(crop.attribute("t")) * picture.height();
    painter.drawImage(page, picture,
                      QRectF(left, top, picture.width() * (1 - share(crop.attribute("r"))) - left,
                             picture.height() * (1 - share(crop.attribute("b"))) - top));
}

// Needs two stops for a gradient; with fewer it takes the one colour that the theme finds for
// these properties. Without a valid colour the box stays as it was.
void fill(QPainter& painter, const QRectF& box, const pugi::xml_node& properties, const Theme& theme)
{
    const std::vector<pugi::xml_node> stops = descendants(properties.child("a:gradFill"), "a:gs");
    if (stops.size() < 2) {
        if (const QColor color = theme.fillIn(properties); color.isValid())
            painter.fillRect(box, color);
        return;
    }
    // Angles are written in 60000ths of a degree and turn clockwise, as y grows downwards: 5400000
    // is 90 degrees and runs from top to bottom. Without a:lin the angle is 0, from left to right.
    const double angle =
        qDegreesToRadians(properties.child("a:gradFill").child("a:lin").attribute("ang").as_double() / 60000);
    const QPointF half(std::cos(angle) * box.width() / 2, std::sin(angle) * box.height() / 2);
    QLinearGradient gradient(box.center() - half, box.center() + half);
    // Stops whose colour can't be resolved are skipped. QGradient accepts positions from 0 to 1
    // only, hence the clamp.
    for (const pugi::xml_node& stop : stops)
        if (const QColor color = theme.colorIn(stop); color.isValid())
            gradient.setColorAt(std::clamp(stop.attribute("pos").as_double() / 100000, 0.0, 1.0), color);
    painter.fillRect(box, gradient);
}

// Paints one shape, or a group by calling itself for each member in a changed coordinate system. A
// picture comes before any fill. Of the outlines only the ellipse is drawn as such; other shapes
// fill their box.
void paint(QPainter& painter, const SlideFile& file, const QString& part, const pugi::xml_node& shape,
           const Theme& theme)
{
    const QRectF box = boxOf(shape);
    if (is(shape, "p:grpSp")) {
        // Members are placed in a space of the group's own, from a:chOff and a:chExt, which is
        // mapped onto the group's box: a space 200 wide in a box 100 wide halves its members.
        const pugi::xml_node frame = shape.child("p:grpSpPr").child("a:xfrm");
        const QRectF inside(frame.child("a:chOff").attribute("x").as_double() / emuPerPoint,
                            frame.child("a:chOff").attribute("y").as_double() / emuPerPoint,
                            frame.child("a:chExt").attribute("cx").as_double() / emuPerPoint,
                            frame.child("a:chExt").attribute("cy").as_double() / emuPerPoint);
        // An empty space would mean a division by zero below, so such a group is left out.
        if (inside.isEmpty())
            return;
        // The transforms take effect from the last to the first: the space's corner goes to the
        // origin, is scaled there, then moves to the box. Restoring afterwards keeps them from the
        // shapes that follow; nested groups stack theirs.
        painter.save();
        painter.translate(box.topLeft());
        painter.scale(box.width() / inside.width(), box.height() / inside.height());
        painter.translate(-inside.topLeft());
        for (const pugi::xml_node member : shapesIn(shape))
            paint(painter, file, part, member, theme);
        painter.restore();
        return;
    }
    if (const QImage picture = pictureIn(file, part, shape); !picture.isNull())
        return painter.drawImage(box, picture);
    const pugi::xml_node properties = shape.child("p:spPr");
    if (qstrcmp(properties.child("a:prstGeom").attribute("prst").value(), "ellipse") == 0) {
        QPainterPath path;
        path.addEllipse(box);
        if (const QColor color = theme.fillOf(shape); color.isValid())
            painter.fillPath(path, color);
    } else if (properties.child("a:gradFill")) {
        fill(painter, box, properties, theme);
    } else if (const QColor color = theme.fillOf(shape); color.isValid() && !is(shape, "p:cxnSp")) {
        // Connectors are kept out, because their box is just the extent of a line and would hide
        // what lies behind.
        painter.fillRect(box, color);
    }
}

} // namespace

// m_page is declared before m_picture and so is ready when the height is worked out: 960 by 540
// points give 192 by 108 pixels. At least one row is kept, since an image without rows would be
// null.
GroundPicture::GroundPicture(const SlideFile& file, const PageLook& look)
    : m_page(file.size())
    , m_picture(width, std::max(1, int(width * m_page.height() / m_page.width())), QImage::Format_RGB32)
{
    // Stays visible wherever the background is missing, translucent or without a valid colour.
    m_picture.fill(look.ground.isValid() ? look.ground : look.theme.color("bg1"));
    QPainter painter(&m_picture);
    painter.scale(m_picture.width() / m_page.width(), m_picture.height() / m_page.height());
    const QRectF page({}, m_page);
    const pugi::xml_node ground = file.root(look.groundPart).child("p:cSld").child("p:bg");
    // Without p:bg each child() gives a null node, so no picture and no reference is found and the
    // last branch is taken.
    if (const QImage picture = pictureIn(file, look.groundPart, ground); !picture.isNull())
        paintPicture(painter, page, picture, ground.child("p:bgPr").child("a:blipFill"));
    else if (const pugi::xml_node reference = ground.child("p:bgRef"))
        painter.fillRect(page, look.theme.colorIn(reference));
    else
        fill(painter, page, ground.child("p:bgPr"), look.theme);
    for (const Ornament& ornament : look.ornaments)
        paint(painter, file, ornament.part, ornament.shape, look.theme);
}

// Rounds outwards and cuts to the image: at 0.2 pixels a point, a box from 12 to 113 covers 2.4 to
// 22.6, so pixels 2 to 22. A box off the page gives the whole image, so the result is never empty
// and callers may divide by its area.
QRect GroundPicture::pixelsOf(const QRectF& box) const
{
    const double scale = m_picture.width() / m_page.width();
    const QRect pixels = QRectF(box.topLeft() * scale, box.size() * scale).toAlignedRect() & m_picture.rect();
    return pixels.isEmpty() ? m_picture.rect() : pixels;
}

QColor GroundPicture::average(const QRectF& box) const
{
    const QRect area = pixelsOf(box);
    qint64 sums[3] = {};
    // bottom() and right() of a QRect are the last pixels inside it, hence <= here and in the
    // loops below.
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x) {
            const QRgb pixel = m_picture.pixel(x, y);
            sums[0] += qRed(pixel);
            sums[1] += qGreen(pixel);
            sums[2] += qBlue(pixel);
        }
    const qint64 count = qint64(area.width()) * area.height();
    return QColor(int(sums[0] / count), int(sums[1] / count), int(sums[2] / count));
}

QColor GroundPicture::commonest(const QRectF& box) const
{
    // Drops the three lowest bits of each part, so that values from 200 to 207 count as one and
    // slight noise doesn't split a colour.
    constexpr QRgb coarse = 0xf8f8f8;
    const QRect area = pixelsOf(box);
    QHash<QRgb, int> counts;
    // Stands for the leading group by a real pixel of it, not by the masked value. One pass is
    // enough, as a group can only take the lead when its own count grows.
    QRgb best = m_picture.pixel(area.center());
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x)
            if (const QRgb pixel = m_picture.pixel(x, y); ++counts[pixel & coarse] > counts[best & coarse])
                best = pixel;
    return QColor(best);
}

// Returns the dark end first, then the light end, both by grey value.
QVector<QColor> GroundPicture::extremesOf(const QRectF& box) const
{
    const QRect area = pixelsOf(box);
    QVector<QRgb> pixels;
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x)
            pixels.append(m_picture.pixel(x, y));
    std::ranges::sort(pixels, {}, [](QRgb pixel) { return qGray(pixel); });
    // Of 100 pixels, 8 are passed over at either end and those at 8 and 91 are taken. Up to 12
    // pixels give an edge of 0, and then the true ends count.
    const int edge = int(pixels.size() * specks);
    return {QColor(pixels[edge]), QColor(pixels[pixels.size() - 1 - edge])};
}

double GroundPicture::contrastIn(const QRectF& box, const QColor& ink) const
{
    const QVector<QColor> extremes = extremesOf(box);
    return std::min(contrast(ink, extremes[0]), contrast(ink, extremes[1]));
}

QColor GroundPicture::readable(const QColor& ink, const QRectF& box, double enough) const
{
    // `enough` decides only whether the ink may stay; the candidates below are held against
    // readableContrast.
    if (contrastIn(box, ink) >= enough)
        return ink;
    QColor best = ink;
    // Each candidate is made for one end of the ground but measured against both. A tinted one
    // that passes is returned at once, while black, white and greys only become `best`, so a tint
    // made for the second end still goes before them.
    for (const QColor& ground : extremesOf(box))
        for (const QColor& candidate : {shadeFor(ink, ground), QColor(Qt::black), QColor(Qt::white)}) {
            const double reached = contrastIn(box, candidate);
            if (reached >= readableContrast && candidate.saturation() > 0)
                return candidate;
            // Strictly more, so the ink itself stays if no candidate beats it.
            if (reached > contrastIn(box, best))
                best = candidate;
        }
    return best;
}

void GroundPicture::veil(const QRectF& box, const QColor& color)
{
    QPainter painter(&m_picture);
    // Covers exactly the pixels that a query about the same box reads. A translucent colour blends
    // with what is there.
    painter.fillRect(pixelsOf(box), color);
}

void stretchGround(const SlideFile& file, const QString& part)
{
    const pugi::xml_node ground = file.root(part).child("p:cSld").child("p:bg");
    // The node is a handle into the file's tree, so the edits below change the page itself
    // although `file` is const.
    pugi::xml_node fill = ground.child("p:bgPr").child("a:blipFill");
    const pugi::xml_node tile = fill.child("a:tile");
    // Tiles with a crop, or aligned to another corner than the top left, keep their markup,
    // because the shares below are worked out from an uncropped tile placed from the top left.
    const QImage picture = tile && !fill.child("a:srcRect") ? pictureIn(file, part, ground) : QImage();
    const QString corner = tile.attribute("algn").as_string("tl");
    if (picture.isNull() || corner != "tl")
        return;
    const QRectF first = tileOf(picture, tile);
    const QRectF page({}, file.size());
    // A page that shows more than one tile would lose the repeats when stretched.
    if (first.isEmpty() || !first.contains(page))
        return;
    // Each side is cut by the share of the tile that lies off the page. A tile 1200 wide at -120
    // on a page 960 wide gives l = 120 / 1200, written 10000, and r = (1080 - 960) / 1200, again
    // 10000.
    const auto fixed = [](double part) { return std::lround(part * 100000); };
    pugi::xml_node crop = fill.insert_child_before("a:srcRect", tile);
    set(crop, "l", fixed(-first.left() / first.width()));
    set(crop, "t", fixed(-first.top() / first.height()));
    set(crop, "r", fixed((first.right() - page.right()) / first.width()));
    set(crop, "b", fixed((first.bottom() - page.bottom()) / first.height()));
    fill.insert_child_before("a:stretch", tile).append_child("a:fillRect");
    // Goes last, because both inserts above are placed by it.
    fill.remove_child(tile);
}
