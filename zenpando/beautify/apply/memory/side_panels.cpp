/*
 * Finds a panel down one side of a slide's page art and carries it, as a picture, onto a new page
 * that is bare in that place. The search works on a small painting of the page without the slide's
 * own shapes. comingPanel makes the whole decision, for takesSidePanel, which only asks, as for
 * bringSidePanel, which acts, so the two agree. On a page without a light ground the picture gets
 * a tag, and by this removeNeedlessSidePanel finds it after a later change, takes it away and
 * shows the logos under it again.
 */
#include "zenpando/beautify/apply/memory/side_panels.h"

#include "zenpando/beautify/apply/memory/backdrops.h"
#include "zenpando/beautify/apply/memory/groundmarks.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/pictureatom.h"
#include "host/drawing/slidepainter.h"

#include <QSet>

#include <algorithm>
#include <map>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int clear = 60; // of 255

// Keeps the page's proportions: 192 columns for a page of 960 by 540 give 108 rows. The slide's
// own shapes are left out, so its content can't be taken for a panel, nor can a panel that was
// brought as a picture.
QImage artOf(_Slide& slide, int width)
{
    const QSizeF page = slide.size();
    return drawing::paintSlide(slide, QSize(width, qRound(width * page.height() / page.width())),
                               {.paintsOwnShapes = false});
}

// Its most frequent colour, if that is light.
std::optional<QRgb> lightGroundOf(const QImage& art)
{
    constexpr double least = 0.3; // of the page
    constexpr int light = 200;    // of 255
    // The last three bits of each channel are dropped, so that nearly equal tints are counted
    // together: 0xF9 and 0xFF both become 0xF8. The most frequent one must still cover more than
    // 0.3 of the whole page, or there is no light ground.
    std::map<QRgb, int> colors;
    for (int y = 0; y < art.height(); ++y)
        for (int x = 0; x < art.width(); ++x)
            if (qGray(art.pixel(x, y)) > light)
                ++colors[art.pixel(x, y) & 0xfff8f8f8];
    const auto most = std::ranges::max_element(colors, {}, [](const auto& one) { return one.second; });
    return most != colors.end() && most->second > least * art.width() * art.height() ? std::optional(most->first)
                                                                                     : std::nullopt;
}

// From top to bottom, in points.
std::optional<QRectF> sidePanelOf(const QImage& art, const QSizeF& page)
{
    // At 192 columns a panel is 24 to 105 columns wide. With 48, columns 48 to 50 are skipped as a
    // soft edge, and 51 to 56 must be nearly plain. On a page of 960 points that gives a panel of
    // 240.
    constexpr double narrowest = 0.12, widest = 0.55; // of the page
    constexpr double mostly = 0.7, nearlyNothing = 0.1;
    constexpr int edge = 3, beside = 6; // columns
    const std::optional<QRgb> ground = lightGroundOf(art);
    if (!ground)
        return {};
    const auto paintedShare = [&](int x) {
        int count = 0;
        for (int y = 0; y < art.height(); ++y)
            count += differenceBetween(art.pixel(x, y), *ground) > clear;
        return double(count) / art.height();
    };
    for (const bool isLeft : {true, false}) {
        // Counts from the outer edge inwards on either side, so one loop serves both. The left
        // side is tried first and wins if both have a panel.
        const auto column = [&](int number) { return isLeft ? number : art.width() - 1 - number; };
        int width = 0;
        while (width < art.width() && paintedShare(column(width)) > mostly)
            ++width;
        if (width < narrowest * art.width() || width > widest * art.width())
            continue;
        // Art that goes on or fades slowly into the page is no panel; it has to end within a few
        // columns.
        bool ends = true;
        for (int number = width + edge; number < std::min(width + edge + beside, art.width()); ++number)
            ends = ends && paintedShare(column(number)) < nearlyNothing;
        const double share = double(width) / art.width() * page.width();
        if (ends)
            return QRectF(isLeft ? 0 : page.width() - share, 0, share, page.height());
    }
    return {};
}

// The look's own page is plain there, but for bands along its edges.
bool isBare(const QImage& art, const QRectF& panel, const QSizeF& page)
{
    constexpr double mostArt = 0.1, thickest = 0.06; // of the panel, of the page's side
    const double scale = art.width() / page.width();
    // Of 192 by 108 pixels, 12 columns and 6 rows along each edge are left out, and one more pixel
    // around the panel. What remains is compared with its own middle, so plain grounds pass
    // whether light or dark.
    const int x = qRound(thickest * art.width()), y = qRound(thickest * art.height());
    const QRect place = QRectF(panel.topLeft() * scale, panel.size() * scale).toAlignedRect().adjusted(1, 1, -1, -1) &
                        art.rect().adjusted(x, y, -x, -y);
    const QRgb middle = art.pixel(place.center());
    int painted = 0;
    for (int y = place.top(); y <= place.bottom(); ++y)
        for (int x = place.left(); x <= place.right(); ++x)
            painted += differenceBetween(art.pixel(x, y), middle) > clear;
    return !place.isEmpty() && painted < mostArt * place.width() * place.height();
}

// The panel shows them itself, as long as it is there.
HRESULT hideCopiesOfLogosOn(const QRectF& panel, _Slide& former, _Slide& now)
{
    // Logos are known by the digest of their picture, so a copy is found wherever it stands on the
    // new slide. They come from the pages above the former slide, where they must lie wholly on
    // the panel, and from marks within the ground's picture, for which the centre is enough. The
    // places of marks are shares of the page.
    QSet<QByteArray> logos;
    for (SlideBase* page = former.parentPage(); page; page = page->parentPage())
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (const drawing::PictureAtomPtr picture = leaf->picture().blip().blipAtom();
                picture && panel.contains(leaf->api().frame()))
                logos.insert(picture->digest());
    if (const drawing::Fill ground = pageOfGround(former).background().item(1)->fill(); ground.hasBlip())
        for (const GroundMark& mark : marksInGround(*ground.blip().blipAtom()))
            if (panel.contains(QPointF(mark.place.center().x() * former.size().width(),
                                       mark.place.center().y() * former.size().height())))
                logos.insert(mark.picture->digest());
    for (Shape* shape : now.shapes().range()) {
        const drawing::PictureAtomPtr picture = shape->drawing().picture().blip().blipAtom();
        // Hidden and not removed, so that removeNeedlessSidePanel can show them again.
        if (picture && shape->tags().contains(theme_color::keptLogoTag) && logos.contains(picture->digest()))
            if (const HRESULT code = shape->setVisible(false); failed(code))
                return code;
    }
    return S_OK;
}

// Enough to judge a page by; the picture that is kept is painted again at paintedWidth.
constexpr int seenWidth = 192;
const QString panelMark = QStringLiteral("panel"); // of those that came into the dark, where copies of logos name
                                                   // their picture

// As dark or light as they were there.
bool areAsBefore(const Shape& words, _Slide& former)
{
    const Shape* before = former.shapes().findById(words.id());
    // Judges a text by its first run alone. Texts without a solid fill there count as dark, and
    // words that the former slide didn't have count as changed.
    const auto isLight = [](const Shape& text) {
        const TextRuns runs = textRunsOf(text);
        return !runs.empty() && runs.front().fill.kind() == drawing::FillType::Solid &&
               drawing::relativeLuminance(runs.front().fill.color().toRgb(text.page().themeAgent().interpreter())) >
                   0.5;
    };
    return before && isLight(*before) == isLight(words);
}

struct ComingPanel {
    QRectF place;
    std::vector<Shape*> words; // on it, that have other colours by now
};

// On a light page words may have taken its room.
std::optional<ComingPanel> comingPanel(_Slide& former, _Slide& now)
{
    constexpr double rim = 2; // points
    const std::optional<QRectF> panel = sidePanelOf(artOf(former, seenWidth), now.size());
    const QImage art = artOf(now, seenWidth);
    // A light page must also have kept the panel's room empty; on others it is enough that the art
    // is bare there.
    if (!panel || !isBare(art, *panel, now.size()) || (lightGroundOf(art) && !leavesRoomEmpty(former, now)))
        return {};
    ComingPanel coming{*panel, {}};
    for (drawing::AbstractShape* leaf : collectSlideShapes(now.shapes(), Collect::Leaves)) {
        // Shapes that are hidden or have no text get an empty rectangle, which intersects nothing,
        // and so are passed over.
        const QRectF place = leaf->hasText() && isShown(leaf->api()) ? shapeWordBounds(leaf->api()) : QRectF();
        if (!place.intersects(*panel))
            continue;
        // Words that cross the panel's edge by more than 2 points rule out the whole panel. With
        // an edge at 240, words that end at 241 may stay, but words that end at 260 may not.
        if (!panel->adjusted(-rim, -rim, rim, rim).contains(place))
            return {};
        // The panel brings its former colours along, so words that have turned from light to dark
        // or back may be unreadable on it and are passed on to be mended.
        if (!areAsBefore(leaf->api(), former))
            coming.words.push_back(&leaf->api());
    }
    return coming;
}

} // namespace

bool hasSidePanel(_Slide& slide)
{
    return sidePanelOf(artOf(slide, seenWidth), slide.size()).has_value();
}

bool takesSidePanel(_Slide& former, _Slide& now)
{
    return comingPanel(former, now).has_value();
}

HRESULT bringSidePanel(_Slide& former, _Slide& now)
{
    constexpr int paintedWidth = 1920;
    const std::optional<ComingPanel> panel = comingPanel(former, now);
    // S_FALSE is a success code: there was nothing to bring, and the caller's step needn't fail.
    if (!panel)
        return S_FALSE;
    const QImage art = artOf(former, paintedWidth);
    const double scale = art.width() / now.size().width();
    // Cut to the painting's bounds after rounding, because QImage::copy would fill anything beyond
    // them with transparent pixels.
    const QRect place = QRectF(panel->place.topLeft() * scale, panel->place.size() * scale).toRect() & art.rect();
    Shape* copy = now.shapes().addPicture(drawing::PictureAtom::fromImage(art.copy(place)), panel->place);
    if (!copy)
        return E_FAIL;
    // New shapes come in at the front, where the panel would cover the words on it.
    copy->zOrder(Shape::ToBack);
    // Only a page without a light ground gets the mark, so a panel on a light page isn't found by
    // removeNeedlessSidePanel and stays. The new picture doesn't affect this test, since artOf
    // leaves out the slide's own shapes.
    HRESULT code = lightGroundOf(artOf(now, seenWidth)) ? S_OK : copy->tags().add(theme_color::keptLogoTag, panelMark);
    if (!failed(code))
        code = hideCopiesOfLogosOn(panel->place, former, now);
    // Comes last, because the words are to be readable on the panel that now lies behind them.
    return failed(code) || panel->words.empty() ? code : keepNewTextsReadable(now, ShapeRange(panel->words));
}

void removeNeedlessSidePanel(_Slide& slide)
{
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    const auto panel = std::ranges::find_if(
        shapes, [](Shape* shape) { return shape->tags().value(theme_color::keptLogoTag) == panelMark; });
    if (panel == shapes.end())
        return;
    // The panel is still needed while the page has no light ground and is bare in its place. A
    // light page, or art of the page's own there, makes it needless.
    if (const QImage art = artOf(slide, seenWidth);
        !lightGroundOf(art) && isBare(art, (*panel)->frame(), slide.size()))
        return;
    // Done before the panel is removed, since its frame tells which logos were on it.
    for (Shape* logo : shapes)
        if (logo->tags().contains(theme_color::keptLogoTag) && (*panel)->frame().contains(logo->frame().center()))
            logo->setVisible(true);
    (*panel)->remove();
}
