/*
 * Finds the small pictures that serve as logos behind a slide and puts copies of them onto the
 * slide itself. `logosBehind` picks them by form, size and place; `addLogo` then looks for a free
 * corner, inserts the picture with its crop, and adds a plate where the new ground would swallow
 * it. `hasFigureAtEdge` applies the same test for marks but looks for those that are tied to the
 * page's edge. `addLogo` still reads the nodes and parts that `logosBehind` returned, so they must
 * stay in the file until then.
 */
#include "service/composing/setting/logos.h"

#include "service/composing/setting/shapes_behind.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/sight.h"

namespace
{

constexpr double smallestLogo = 0.001; // share of the slide
constexpr double largestLogo = 0.05;
constexpr double slimmestLogo = 9; // more is a rule
constexpr int mostLogos = 2;       // more are ornaments
constexpr double edgeZone = 0.22;  // share of each side
constexpr double faint = 1.8;      // contrast
constexpr double mostFaint = 0.2;  // share of what it shows

// In points, on a slide of the usual size.
constexpr QSizeF sizeOnCover(170, 56);
constexpr QSizeF sizeInFooter(110, 24);
constexpr double padding = 4;

// The centre has to lie outside the middle 56% of the page in at least one direction. On a page of
// 960 by 540 that middle spans 211.2 to 748.8 across, and the area must be between 518.4 and
// 25920; a picture of 120 by 40 in a corner fits with 4800.
bool isMark(const pugi::xml_node& shape, const QRectF& page)
{
    const QRectF box = boxOf(shape);
    const double share = areaOf(box) / areaOf(page);
    const bool isPlain = !placeholderOf(shape) && !identityOf(shape).attribute("hidden").as_bool() &&
                         frameOf(shape).attribute("rot").as_int() == 0;
    const bool isAtEdge = !centredIn(page, page.size() * (1 - 2 * edgeZone)).contains(box.center());
    return is(shape, "p:pic") && isPlain && isAtEdge && share > smallestLogo && share < largestLogo &&
           box.width() < slimmestLogo * box.height() && box.height() < 2 * box.width();
}

// Names may begin at the page's very edge. What is no wider than high belongs there.
bool mayStandElsewhere(const pugi::xml_node& shape, const QRectF& page)
{
    constexpr double asNames = 1.5;
    const QRectF box = boxOf(shape);
    return grown(page, -1).contains(box) || (grown(page, 1).contains(box) && box.width() > asNames * box.height());
}

// Returns the first corner, in the order listed, where the box with its padding lies on even
// ground and touches nothing taken. For 110 by 24 in the footer of a 960 by 540 slide at scale 1,
// the top is 507 and the left side 48, 425 or 802.
std::optional<QRectF> freeCorner(const QSizeF& slide, const QSizeF& size, const LogoRoom& room, const Inks& inks)
{
    const QPointF margin = (room.isCover ? QPointF(48, 24) : QPointF(48, 9)) * room.scale;
    const double left = margin.x(), right = slide.width() - margin.x() - size.width();
    const double top = margin.y(), bottom = slide.height() - margin.y() - size.height();
    const double middle = (left + right) / 2;
    const QVector<QPointF> corners = room.isCover
                                         ? QVector<QPointF>{{left, top}, {left, bottom}, {right, bottom}, {right, top}}
                                         : QVector<QPointF>{{left, bottom}, {middle, bottom}, {right, bottom}};
    for (const QPointF& corner : corners) {
        const QRectF around = grown({corner, size}, padding * room.scale);
        if (inks.isEven(around) &&
            std::none_of(room.taken.begin(), room.taken.end(), [&](auto& box) { return box.intersects(around); }))
            return QRectF(corner, size);
    }
    return {};
}

// Of what the picture shows; nothing for one that brings its own ground.
double faintShare(const QImage& picture, const QColor& ground)
{
    int shown = 0, lost = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (const QColor color = picture.pixelColor(x, y); color.alpha() >= 128) {
                ++shown;
                lost += contrast(color, ground) < faint;
            }
    // A picture without a single clear pixel counts as its own ground, hence 0. The maximum avoids
    // a division by zero when nothing is shown.
    return shown == picture.width() * picture.height() ? 0 : double(lost) / std::max(1, shown);
}

// The colour of a plate below a logo that couldn't be made out; invalid when it needs none.
QColor plateFor(const QByteArray& bytes, const QColor& ground, const QColor& formerGround)
{
    const QImage picture = QImage::fromData(bytes);
    // Without pixels to judge, as with a format Qt can't read, the former ground becomes the plate
    // if the new one differs clearly from it.
    if (picture.isNull())
        return contrast(ground, formerGround) > faint ? formerGround : QColor();
    const QImage sample = picture.scaled(64, 64);
    const QColor plate = ground.lightness() < 200 ? QColor(Qt::white) : QColor(48, 48, 48);
    const double lost = faintShare(sample, ground);
    // A logo that was partly faint on nearly the same ground before is left as it was.
    const bool wasSo = contrast(ground, formerGround) < 1.3 && faintShare(sample, formerGround) < 0.9;
    // The plate must also lose less of the logo than the ground does. A white name on clear pixels
    // that moves from a dark ground to a white one is lost entirely there, so it gets the dark
    // plate.
    return !wasSo && lost > mostFaint && faintShare(sample, plate) < lost ? plate : QColor();
}

// The picture's own fill, and a frame that reaches beyond what it shows.
void addPlate(const pugi::xml_node& picture, const QColor& color, double rim)
{
    const QRectF box = boxOf(picture);
    pugi::xml_node fill = ownPictureFill(picture);
    const pugi::xml_node sides =
        fill.child("a:srcRect") ? fill.child("a:srcRect") : fill.insert_child_after("a:srcRect", fill.child("a:blip"));
    // Negative insets show room beyond the picture, in units of 1/100000 of its side. With a box
    // 100 wide, a rim of 4 and no crop, both sides become -4000; as the box grows to 108, the
    // picture itself keeps its size. The lengths must therefore be those from before `setBox`.
    const auto widen = [&](const char* before, const char* behind, double length) {
        const double shown = 100000 - sides.attribute(before).as_double() - sides.attribute(behind).as_double();
        for (const char* side : {before, behind})
            set(sides, side, std::lround(sides.attribute(side).as_double() - shown * rim / length));
    };
    widen("l", "r", box.width());
    widen("t", "b", box.height());
    setBox(picture, grown(box, rim));
    appendMarkup(picture.child("p:spPr"), "<a:solidFill>" + colorMarkup(color.name()) + "</a:solidFill>");
}

} // namespace

QVector<Logo> logosBehind(const SlideFile& slide)
{
    QVector<Logo> logos;
    const QRectF whole({}, slide.size());
    forEachBehind(slide, [&](const pugi::xml_node& shape, const QString& page) {
        const QString part = slide.targetOf(page, pictureFill(shape).child("a:blip").attribute("r:embed").value());
        // A mark that overlaps one already found is taken for the same logo, such as on both
        // layout and master, and the first one met is kept.
        const bool isKnown = std::any_of(logos.begin(), logos.end(),
                                         [&](auto& one) { return boxOf(one.picture).intersects(boxOf(shape)); });
        if (isMark(shape, whole) && mayStandElsewhere(shape, whole) && !isKnown && !slide.bytes(part).isEmpty())
            logos.append({shape, part});
    });
    return logos.size() <= mostLogos ? logos : QVector<Logo>();
}

bool hasFigureAtEdge(const SlideFile& slide)
{
    bool found = false;
    const QRectF page({}, slide.size());
    forEachBehind(slide, [&](const pugi::xml_node& shape, const QString& part) {
        if (!isMark(shape, page) || mayStandElsewhere(shape, page))
            return;
        const QString file = slide.targetOf(part, pictureFill(shape).child("a:blip").attribute("r:embed").value());
        const QImage picture = QImage::fromData(slide.bytes(file));
        const QRectF middle = centredIn(picture.rect(), QSizeF(picture.size()) / 2); // cut-outs are clear around it
        // Only the middle half in each direction is examined: of 400 by 300 pixels, 200 by 150. A
        // picture that can't be read doesn't count.
        found |= !picture.isNull() && !isPainted(picture.copy(middle.toRect()));
    });
    return found;
}

pugi::xml_node addLogo(SlideFile& slide, const Logo& logo, const LogoRoom& room, const Inks& inks, const Theme& former)
{
    const QSizeF own = boxOf(logo.picture).size();
    const QSizeF most = (room.isCover ? sizeOnCover : sizeInFooter) * room.scale;
    std::optional<QRectF> box;
    // Tries the full size first and 70% of the limit only if no corner was free. A logo is never
    // enlarged.
    for (const double share : {1.0, 0.7})
        box = box ? box : freeCorner(slide.size(), own * std::min(1.0, scaleBetween(own, most * share)), room, inks);
    // Nothing has been changed in the slide up to here.
    if (!box)
        return {};
    const pugi::xml_node fill = pictureFill(logo.picture);
    // Behind the last shape in the tree, which means drawn above the others.
    const pugi::xml_node picture = slide.shapeTree().insert_child_after("p:pic", shapesIn(slide.shapeTree()).back());
    appendMarkup(picture, R"(<p:nvPicPr><p:cNvPr id="0" name="Logo"/><p:cNvPicPr><a:picLocks noChangeAspect="1"/>)"
                          "</p:cNvPicPr><p:nvPr/></p:nvPicPr>");
    set(identityOf(picture), "descr", identityOf(logo.picture).attribute("descr").value());
    const pugi::xml_node properties = appendMarkup(picture, R"(<p:spPr><a:prstGeom prst="rect"/></p:spPr>)");
    // The fill has to stand before `p:spPr`. Its relation ids belong to the page it came from, so
    // the link and the extensions are dropped and the embedded picture is related anew from the
    // slide.
    pugi::xml_node blip = pugi::xml_node(picture).insert_copy_before(fill, properties).child("a:blip");
    blip.remove_attribute("r:link");
    blip.remove_child("a:extLst");
    set(blip, "r:embed", slide.relate(slide.slide(), "image", logo.part));
    setBox(picture, *box);

    const QColor plate = plateFor(slide.bytes(logo.part), inks.groundOf(*box), former.color("bg1"));
    // The rim equals the padding that `freeCorner` has checked, so the plate stays within the
    // free, even area.
    if (plate.isValid())
        addPlate(picture, plate, padding * room.scale);
    return picture;
}
