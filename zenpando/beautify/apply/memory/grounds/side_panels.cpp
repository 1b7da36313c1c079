/*
 * Carries a coloured panel at a side or the foot of the former page over into a new look, as a
 * picture low in the slide's order. Small paintings of both pages without the slide's own shapes
 * show where the panel was and whether the new page is plain there. comingPanel decides on that
 * and changes nothing; takesSidePanel and bringSidePanel ask it, so they agree. bringSidePanel
 * paints the former page large, cuts the panel out and sets colours, logos and words right. Where
 * the new page isn't light, it tags the panel for removeNeedlessSidePanel.
 */
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"

#include "zenpando/beautify/apply/memory/grounds/backdrops.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/logos/groundmarks.h"
#include "zenpando/beautify/apply/memory/words/kept_placeholders.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/colour/art_pictures.h"
#include "zenpando/theme/colour/engine/pictures/panel_art.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/pictureatom.h"
#include "host/drawing/slidepainter.h"

#include <QSet>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using page_shares::mostFrequent;

namespace
{

constexpr int clear = 60; // of 255

QImage artOf(_Slide& slide, int width)
{
    const QSizeF page = slide.size();
    // The height follows the page's ratio, 108 rows for 192 columns at 16:9, so that one scale
    // serves both directions.
    return drawing::paintSlide(slide, QSize(width, qRound(width * page.height() / page.width())),
                               {.paintsOwnShapes = false});
}

constexpr double leastGround = 0.3; // of the page
constexpr int light = 200;          // of 255

// The middle of a soft gradient, which has no colour that is frequent.
std::optional<QRgb> lightGradientOf(const QImage& art)
{
    constexpr int soft = 30;
    std::vector<QRgb> colors;
    for (int y = 0; y < art.height(); ++y)
        for (int x = 0; x < art.width(); ++x)
            if (qGray(art.pixel(x, y)) >= light)
                colors.push_back(art.pixel(x, y));
    // Of 192 by 108 pixels at least 6221 have to be light.
    if (double(colors.size()) <= leastGround * art.width() * art.height())
        return {};
    // nth_element puts the median by grey in its place without sorting the rest.
    const auto middle = colors.begin() + long(colors.size() / 2);
    std::ranges::nth_element(colors, middle, {}, [](QRgb color) { return qGray(color); });
    // To be light isn't enough: where the light colours are spread widely, too few are near the
    // median, and there is no ground.
    const auto isNear = [ground = *middle](QRgb color) { return differenceBetween(color, ground) <= soft; };
    return double(std::ranges::count_if(colors, isNear)) > leastGround * art.width() * art.height()
               ? std::optional(*middle)
               : std::nullopt;
}

// Without a value the page counts as not light. panelAt finds no panel then, while comingPanel
// asks for less before it lets one come.
std::optional<QRgb> lightGroundOf(const QImage& art)
{
    const auto [color, share] = mostFrequent(art, light);
    return share > leastGround ? std::optional(color) : lightGradientOf(art);
}

enum class Side { Left, Right };

// From top to bottom, in points. Its width is told in shares of the page.
std::optional<QRectF> panelAt(Side side, const QImage& art, const QSizeF& page, double narrowest, double widest)
{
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
    const bool isLeft = side == Side::Left;
    // Counts from the panel's own side inwards, so that the rest serves left and right alike.
    const auto column = [&](int number) { return isLeft ? number : art.width() - 1 - number; };
    int width = 0;
    while (width < art.width() && paintedShare(column(width)) > mostly)
        ++width;
    // In 192 columns a side panel may take 24 to 105. A page that is painted all over fails here,
    // too.
    if (width < narrowest * art.width() || width > widest * art.width())
        return {};
    // Three columns are left out for a soft edge. The six after them, 51 to 56 for a width of 48,
    // have to be nearly bare, or the art runs on and it isn't a panel.
    for (int number = width + edge; number < std::min(width + edge + beside, art.width()); ++number)
        if (paintedShare(column(number)) >= nearlyNothing)
            return {};
    // 48 of 192 columns are 240 of 960 points, and a right panel then starts at 720.
    const double share = double(width) / art.width() * page.width();
    return QRectF(isLeft ? 0 : page.width() - share, 0, share, page.height());
}

std::optional<QRectF> sidePanelOf(const QImage& art, const QSizeF& page)
{
    constexpr double narrowest = 0.12, widest = 0.55;
    // The left one wins where both sides have one.
    const std::optional<QRectF> panel = panelAt(Side::Left, art, page, narrowest, widest);
    return panel ? panel : panelAt(Side::Right, art, page, narrowest, widest);
}

// A foot is a right side of the page that lies on its side.
QImage onItsSide(const QImage& art)
{
    // Swaps x and y, so that the foot comes to lie at the right. Done twice, it gives the first
    // image back.
    return art.transformed(QTransform(0, 1, 1, 0, 0, 0));
}

// The same swap for QRect and QRectF: (0, 420, 960, 120) becomes (420, 0, 120, 960).
template<class Rect>
Rect onItsSide(const Rect& rect)
{
    return {rect.y(), rect.x(), rect.height(), rect.width()};
}

std::optional<QRectF> footBandOf(const QImage& art, const QSizeF& page)
{
    constexpr double lowest = 0.05, highest = 0.3;
    // The page is turned with its picture, as panelAt measures in widths. Of a height of 540
    // points a band may take about 27 to 162.
    const std::optional<QRectF> band = panelAt(Side::Right, onItsSide(art), page.transposed(), lowest, highest);
    return band ? std::optional(onItsSide(*band)) : std::nullopt;
}

bool isAtFoot(const QRectF& panel)
{
    // panelAt lets a side panel start at 0, and a foot turned back starts lower.
    return panel.top() > 0;
}

// The look's own page is plain there, but for bands along its edges.
bool isBare(const QImage& art, const QRectF& panel, const QSizeF& page)
{
    constexpr double mostArt = 0.1, thickest = 0.06; // of the panel, of the page's side
    const double scale = art.width() / page.width();
    const int x = qRound(thickest * art.width()), y = qRound(thickest * art.height());
    // Leaves out 12 columns and 6 rows along the edges of 192 by 108. A foot of 6 rows lies wholly
    // in that rim, so its place is empty and doesn't count as bare.
    const QRect place = QRectF(panel.topLeft() * scale, panel.size() * scale).toAlignedRect().adjusted(1, 1, -1, -1) &
                        art.rect().adjusted(x, y, -x, -y);
    // Plain means near to the colour in the middle, whatever that is, so a dark place can pass as
    // well as a light one.
    const QRgb middle = art.pixel(place.center());
    int painted = 0;
    for (int y = place.top(); y <= place.bottom(); ++y)
        for (int x = place.left(); x <= place.right(); ++x)
            painted += differenceBetween(art.pixel(x, y), middle) > clear;
    return !place.isEmpty() && painted < mostArt * place.width() * place.height();
}

// The panel shows them itself, as long as it is there.
HRESULT hideCopiesOfMarksOn(const QRectF& panel, _Slide& former, _Slide& now)
{
    QSet<QByteArray> logos;
    QSet<QString> words;
    for (SlideBase* page = former.parentPage(); page; page = page->parentPage())
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            // What merely reaches into the panel isn't cut out whole with it, so its copy has to
            // stay visible.
            if (!panel.contains(leaf->api().frame()))
                continue;
            if (const drawing::PictureAtomPtr picture = leaf->picture().blip().blipAtom())
                logos.insert(picture->digest());
            if (leaf->hasText() && !leaf->isPlaceholder())
                words.insert(leaf->textBody()->text());
        }
    // Marks within the ground's picture are placed in shares of the page, hence the scaling to
    // points. For them it is enough that the centre is on the panel.
    if (const drawing::Fill ground = pageOfGround(former).background().item(1)->fill(); ground.hasBlip())
        for (const GroundMark& mark : marksInGround(*ground.blip().blipAtom()))
            if (panel.contains(QPointF(mark.place.center().x() * former.size().width(),
                                       mark.place.center().y() * former.size().height())))
                logos.insert(mark.picture->digest());
    for (Shape* shape : now.shapes().range()) {
        const drawing::PictureAtomPtr picture = shape->drawing().picture().blip().blipAtom();
        const bool isShownThere =
            picture ? logos.contains(picture->digest())
                    : shape->drawing().hasText() && words.contains(shape->drawing().textBody()->text());
        // Shapes without the tag stay, even with the same picture or words. Copies are hidden and
        // not removed, so that removeNeedlessSidePanel can show them again.
        if (isShownThere && shape->tags().contains(theme_color::keptLogoTag))
            if (const HRESULT code = shape->setVisible(false); failed(code))
                return code;
    }
    return S_OK;
}

// A column is 5 points on a page of 960, so the edges that are found in such a painting are that
// coarse.
constexpr int seenWidth = 192;
const QString panelMark = QStringLiteral("panel"); // of those that came into the dark, where copies of logos name
                                                   // their picture

// As dark or light as they were there. In its new colour it bears only words that stood out from it clearly.
bool areAsBefore(const Shape& words, _Slide& former, QRgb panel)
{
    const Shape* before = former.shapes().findById(words.id());
    const auto isLight = [](const Shape& text) {
        // The first run stands for the whole text. Words that the former slide lacks count as
        // changed.
        const TextRuns runs = textRunsOf(text);
        return !runs.empty() && runs.front().fill.kind() == drawing::FillType::Solid &&
               drawing::relativeLuminance(runs.front().fill.color().toRgb(text.page().themeAgent().interpreter())) >
                   0.5;
    };
    return before && isLight(*before) == isLight(words) && isLight(words) == takesLightWords(panel);
}

// comingPanel fills it without changing a shape. The place is in points and still has the coarse
// edge that withoutPageBeside trims later.
struct ComingPanel {
    QRectF place;
    QRgb color;
    std::vector<Shape*> words;  // on it, that have other colours by now
    std::vector<Shape*> logos;  // across its edge, that have room beside it
    std::vector<Shape*> covers; // in its colour, of what is drawn on it. By now they have that of the page.
};

bool isCoverOn(QRgb panel, const Shape& shape, _Slide& former)
{
    const Shape* before = former.shapes().findById(shape.id());
    const drawing::Fill fill = before ? before->fill() : drawing::Fill();
    return fill.kind() == drawing::FillType::Solid && fill.transparency() <= 0 &&
           differenceBetween(fill.color().toRgb(former.themeAgent().interpreter()), panel) <= theme_color::noise;
}

// As far from its edge as it is from the page's.
QRectF placeBeside(const QRectF& panel, const Shape& logo)
{
    const QRectF frame = logo.frame();
    const double width = logo.page().size().width();
    // With a panel from 0 to 240 on a page of 960, a logo at 180 to 280 has a gap of 180 and moves
    // to 420. One that hangs over the page's edge gets a gap of 0.
    const double gap = std::max(0.0, std::min(frame.left(), width - frame.right()));
    return frame.translated(panel.left() <= 0 ? panel.right() + gap - frame.left() : panel.left() - gap - frame.right(),
                            0);
}

bool hasRoomBeside(const QRectF& panel, const Shape& logo)
{
    const QRectF place = placeBeside(panel, logo);
    // A text counts with its words and not its frame, so the empty part of a large text box takes
    // up no room.
    return std::ranges::none_of(collectSlideShapes(logo.page().shapes(), Collect::Leaves), [&](const auto* leaf) {
        const Shape& other = leaf->api();
        return &other != &logo && isShown(other) &&
               (leaf->hasText() ? shapeWordBounds(other) : other.frame()).intersects(place);
    });
}

struct WordsOnPanel {
    Shape* shape;
    QPointF way; // back to where they were
};

std::vector<WordsOnPanel> wordsOn(const QRectF& panel, _Slide& former, _Slide& now)
{
    std::vector<WordsOnPanel> found;
    for (Shape* shape : now.shapes().range()) {
        const bool isMeant = shape->drawing().hasText() && isShown(*shape) &&
                             !placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind()));
        const Shape* before = isMeant ? former.shapes().findById(shape->id()) : nullptr;
        const QRectF words = before ? shapeWordBounds(*before) : QRectF(), present = shapeWordBounds(*shape);
        // The words have to be on the panel before and after. Those that came to it or left it
        // don't count.
        if (!words.isEmpty() && panel.contains(words) && panel.contains(present))
            found.push_back({shape, words.center() - present.center()});
    }
    return found;
}

// Nothing has been typed yet, and the places for it are beside the panel.
bool awaitsWordsBeside(const QRectF& panel, _Slide& slide)
{
    const ShapeRange shapes = slide.shapes().range();
    // all_of is true for no shapes at all, so an empty slide has to be ruled out first.
    return shapes.count() > 0 && std::ranges::all_of(shapes, [&](const Shape* shape) {
               return shape->isPlaceholder() && !shape->drawing().hasText() && !shape->drawing().isPicture() &&
                      !panel.contains(shape->frame().center());
           });
}

// On a light page words may have taken its room.
std::optional<ComingPanel> comingPanel(_Slide& former, _Slide& now)
{
    constexpr double rim = 2; // points
    if (isOfOurDesign(former))
        return {};
    const QImage before = artOf(former, seenWidth), art = artOf(now, seenWidth);
    std::optional<QRectF> panel = sidePanelOf(before, now.size());
    if (!panel)
        panel = footBandOf(before, now.size());
    const bool areWordsOnIt = panel && !wordsOn(*panel, former, now).empty(); // they would stand beside nothing
    // A foot comes just for words that stand on it. The new page has to be bare at that place, and
    // if it is light, the panel needs a reason: words on it, room left empty or places that await
    // words.
    if (!panel || (isAtFoot(*panel) && !areWordsOnIt) || !isBare(art, *panel, now.size()) ||
        (lightGroundOf(art) && !areWordsOnIt && !leavesRoomEmpty(former, now) && !awaitsWordsBeside(*panel, former)))
        return {};
    const double scale = before.width() / now.size().width();
    const QRgb color =
        mostFrequent(before.copy(QRectF(panel->topLeft() * scale, panel->size() * scale).toRect())).color;
    ComingPanel coming{*panel, color, {}, {}, {}};
    for (drawing::AbstractShape* leaf : collectSlideShapes(now.shapes(), Collect::Leaves)) {
        const QRectF frame = leaf->api().frame();
        if (leaf->isPicture() && leaf->api().tags().contains(theme_color::keptLogoTag) && isShown(leaf->api()) &&
            frame.intersects(*panel) && !panel->contains(frame)) {
            // One logo that can't move aside is enough to give up the panel, whose edge would run
            // through it.
            if (isAtFoot(*panel) || !hasRoomBeside(*panel, leaf->api()))
                return {};
            coming.logos.push_back(&leaf->api());
        }
        if (panel->contains(frame) && isShown(leaf->api()) && isCoverOn(color, leaf->api(), former))
            coming.covers.push_back(&leaf->api());
        const QRectF place = leaf->hasText() && isShown(leaf->api()) ? shapeWordBounds(leaf->api()) : QRectF();
        // Hidden shapes and those without text have an empty rectangle here, which intersects
        // nothing.
        if (!place.intersects(*panel))
            continue;
        // Words across the edge would stand on two grounds, so they rule the panel out. Up to 2
        // points beyond it are let through.
        if (!panel->adjusted(-rim, -rim, rim, rim).contains(place))
            return {};
        if (!areAsBefore(leaf->api(), former, color))
            coming.words.push_back(&leaf->api());
    }
    return coming;
}

// It is found in steps of some points, and may have taken a strip of the page with it.
QRect withoutPageBeside(QRect panel, const QImage& art)
{
    constexpr int beyond = 20; // pixels
    const bool isLeft = panel.left() <= 0;
    // A column 20 pixels off the found edge is the sample of the page. It is compared row by row,
    // so a ground that changes from top to bottom still matches.
    const int beside = std::clamp(isLeft ? panel.right() + beyond : panel.left() - beyond, 0, art.width() - 1);
    const auto isPage = [&](int x) {
        int count = 0;
        for (int y = 0; y < art.height(); ++y)
            count += differenceBetween(art.pixel(x, y), art.pixel(beside, y)) <= clear;
        return 2 * count > art.height();
    };
    int strip = 0;
    // Goes inwards from the edge, at most through half the panel. One column of the small painting
    // is 10 pixels at a width of 1920.
    while (strip < panel.width() / 2 && isPage(isLeft ? panel.right() - strip : panel.left() + strip))
        ++strip;
    ++strip; // half a pixel of each
    return panel.adjusted(isLeft ? 0 : strip, 0, isLeft ? -strip : 0, 0);
}

// The former colour goes to artOnPanel along with the picture, the other becomes the fill of the
// copy.
struct PanelColor {
    QRgb former;
    drawing::Color now;
};

// Patterns and photos stay as they are.
std::optional<PanelColor> colorInLook(const QImage& panel, _Slide& now)
{
    constexpr double mostly = 0.6;
    constexpr int seen = 100; // pixels
    // Squeezed to 100 by 100 pixels, whatever its shape. One colour has to fill 60 % of them, or
    // no new one is chosen.
    const auto [former, share] = mostFrequent(panel.scaled(seen, seen));
    const std::optional<drawing::Color> color = share < mostly ? std::nullopt : panelColorInLook(former, now);
    return color ? std::optional(PanelColor{former, *color}) : std::nullopt;
}

// How many of the new look's shapes the panel has to cover, so that none of them lies on it.
int ornamentsBelow(const QRectF& panel, _Slide& former, _Slide& now)
{
    int count = 0, number = 0; // the panel itself is the first
    for (const Shape* shape : now.shapes().range()) {
        // The look's ornaments end at the first shape that has text, is a placeholder or was on
        // the former slide. The panel must not rise above that.
        if (number > 0 &&
            (shape->drawing().hasText() || shape->isPlaceholder() || former.shapes().findById(shape->id())))
            break;
        // With a line on the panel, a dot off it and another line on it, the count goes 1, 1, 3. A
        // frame without height intersects nothing in Qt, so the bare frame of a line wouldn't do.
        if (number > 0 && panel.intersects(thickened(shape->frame())))
            count = number;
        ++number;
    }
    return count;
}

} // namespace

std::optional<drawing::Color> panelColorInLook(QRgb former, _Slide& now)
{
    constexpr double leastColor = 0.25; // of saturation
    constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000;
    const drawing::SchemeColorInterpreter theme = now.themeAgent().interpreter();
    const bool isDark = drawing::contrast(former, white) > drawing::visibleContrast;
    const QRgb words = isDark ? white : black;
    // Asks for no more contrast than such words had on the former panel, so that one of a medium
    // colour can still find a match.
    const float needed = std::min(drawing::contrast(former, words), drawing::readableContrast);
    std::vector<drawing::Color> colors;
    if (QColor(former).hsvSaturationF() < leastColor) {
        // A pale panel with little colour gets no new one. A dark one tries Dark2 first, if that
        // stands out from the page.
        if (!isDark)
            return {};
        const drawing::Color darkest(drawing::Color::Dark2), page(drawing::Color::Background1);
        if (drawing::contrast(darkest.toRgb(theme), page.toRgb(theme)) > drawing::visibleContrast)
            colors.push_back(darkest);
    }
    // Goes away from the colour of the words, darker under white and lighter under black. The
    // first shade that is enough wins, so the accent changes as little as possible.
    for (const double shade : {0.0, 0.25, 0.5})
        colors.emplace_back(drawing::Color::Accent1).setBrightness(isDark ? -shade : shade);
    const auto color = std::ranges::find_if(
        colors, [&](const drawing::Color& one) { return drawing::contrast(one.toRgb(theme), words) >= needed; });
    return color == colors.end() ? std::nullopt : std::optional(*color);
}

// Looks at the sides alone. For a foot there is takesSidePanel, which needs the new page, too.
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
    if (!panel)
        return S_FALSE;
    const QImage art = artOf(former, paintedWidth);
    const double scale = art.width() / now.size().width();
    const QRect found = QRectF(panel->place.topLeft() * scale, panel->place.size() * scale).toRect() & art.rect();
    // withoutPageBeside knows just left and right, so a foot is turned for it and back again.
    const QRect place = isAtFoot(panel->place) ? onItsSide(withoutPageBeside(onItsSide(found), onItsSide(art)))
                                               : withoutPageBeside(found, art);
    const QImage shown = art.copy(place);
    const std::optional<PanelColor> color = colorInLook(shown, now);
    Shape* copy = now.shapes().addPicture(
        drawing::PictureAtom::fromImage(color ? theme_color::artOnPanel(shown, color->former) : shown),
        QRectF(QPointF(place.topLeft()) / scale, QSizeF(place.size()) / scale));
    if (!copy)
        return E_FAIL;
    // Has to go to the back first, since ornamentsBelow takes the first shape for the panel
    // itself.
    copy->zOrder(Shape::ToBack);
    copy->setZOrderPosition(ornamentsBelow(copy->frame(), former, now));
    for (Shape* logo : panel->logos)
        logo->setFrame(placeBeside(panel->place, *logo));
    if (isAtFoot(panel->place)) // which hides a strip that they may have made room for
        for (const WordsOnPanel& words : wordsOn(panel->place, former, now))
            words.shape->setTop(words.shape->top() + float(words.way.y()));
    // The painting leaves out the slide's own shapes, so the new copy doesn't disturb the test. On
    // a light page the panel gets no mark, and removeNeedlessSidePanel won't find it.
    HRESULT code = lightGroundOf(artOf(now, seenWidth)) ? S_OK : copy->tags().add(theme_color::keptLogoTag, panelMark);
    if (!failed(code))
        code = color ? copy->setFill(drawing::Fill::solid(color->now)) : theme_color::colorArtPicture(*copy);
    // Covers have to match the panel again, or they would show as patches on it. Without a new
    // colour they get the panel's former one.
    for (Shape* cover : panel->covers)
        if (!failed(code))
            code = cover->setFill(drawing::Fill::solid(color ? color->now : drawing::Color::fromRgb(panel->color)));
    if (!failed(code))
        code = hideCopiesOfMarksOn(panel->place, former, now);
    KeptPlaceholders(former).clearOfArt(now);
    // Comes last, when the panel and its covers have their colours, and goes over just the words
    // that comingPanel found changed.
    return failed(code) || panel->words.empty() ? code : keepNewTextsReadable(now, ShapeRange(panel->words));
}

void removeNeedlessSidePanel(_Slide& slide)
{
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    const auto panel = std::ranges::find_if(
        shapes, [](Shape* shape) { return shape->tags().value(theme_color::keptLogoTag) == panelMark; });
    if (panel == shapes.end())
        return;
    // The panel stays as long as the page isn't light and is plain at its place. Being the slide's
    // own shape, it isn't in this painting itself.
    if (const QImage art = artOf(slide, seenWidth); !lightGroundOf(art) && isBare(art, (*panel)->frame(), slide.size()))
        return;
    // Undoes hideCopiesOfMarksOn before the panel goes, by the centres of the logos. The panel
    // bears the tag, too, so it is among them until it is removed.
    for (Shape* logo : shapes)
        if (logo->tags().contains(theme_color::keptLogoTag) && (*panel)->frame().contains(logo->frame().center()))
            logo->setVisible(true);
    (*panel)->remove();
}
