/*
 * Gives slides the colours, fonts and, where it fits, the plain ground of another look, while
 * their arrangement stays. The tests paint small images of a page and measure shares of light or
 * dark pixels to tell a plain page from one with a ground of its own. The public applyTo sorts
 * slides by that answer, duplicates each design once per kind and moves the slides there, so the
 * original masters keep their colours. Inside changeLook, prepare has to run before the private
 * applyTo changes a copy's master, because it compares with the former colours.
 */
#include "zenpando/beautify/apply/memory/colours/look_colors.h"

#include "zenpando/beautify/apply/memory/colours/color_runs.h"
#include "zenpando/beautify/apply/memory/colours/written_colors.h"
#include "zenpando/beautify/apply/memory/covers/photo_strips.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/grounds/papers.h"
#include "zenpando/beautify/apply/memory/grounds/reversed_sheets.h"
#include "zenpando/beautify/apply/memory/grounds/sheets.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/beautify/apply/memory/losses/lost_photos.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/apply/memory/words/written_faces.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/theme/colour/art_pictures.h"
#include "zenpando/theme/colour/changethemecolor.h"
#include "zenpando/theme/colour/master_art.h"
#include "zenpando/theme/colour/master_colors.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"

#include <QRegion>

#include <algorithm>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

namespace
{

// Beside a page in another colour it would be no part of that.
double lightShareOfRim(const QImage& image, std::optional<QRgb> page = {})
{
    constexpr int clear = 60; // of 255
    int rim = 0, light = 0;
    // Only the outermost rows and columns count. The four tests are joined by "or", so a corner
    // pixel is counted once.
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (x == 0 || y == 0 || x == image.width() - 1 || y == image.height() - 1) {
                const QRgb pixel = image.pixel(x, y);
                ++rim;
                light += isLight(pixel) && (!page || differenceBetween(pixel, *page) <= clear);
            }
    // An image without pixels has no rim; the divisor of 1 makes its share 0.
    return double(light) / std::max(1, rim);
}

// Of a layout: a photo that has an edge towards the page, which may take any colour then.
bool standsOnPage(drawing::AbstractShape& leaf)
{
    constexpr double largest = 0.6; // of the page
    constexpr double fewest = 0.5;  // of the pixels at the rim
    // A picture that covers 0.6 of the page or more is not even looked at: it is taken as the page
    // itself.
    const drawing::PictureAtomPtr picture = shareOfPage(leaf.api()) < largest ? pictureOf(leaf) : nullptr;
    if (!picture)
        return false;
    const QImage image = smallCopyOf(*picture);
    SlideBase& layout = leaf.api().page();
    const drawing::Fill ground = pageOfGround(layout).background().item(1)->fill();
    // The colour is resolved in the layout's own theme. A gradient or a picture gives none, and
    // then lightness alone decides about the rim.
    const std::optional<QRgb> page = ground.kind() == drawing::FillType::Solid
                                         ? std::optional(ground.color().toRgb(layout.themeAgent().interpreter()))
                                         : std::nullopt;
    // With fewer than half of the rim pixels light and close to the page colour, the picture shows
    // an edge against the page. One that blends into it is part of the page instead.
    return !isSeeThrough(image) && lightShareOfRim(image, page) < fewest;
}

// A dark screenshot tells nothing about its ground. Thin lines would fill a smaller picture.
double shareBesidePictures(_Slide& slide, bool (*isMeant)(QRgb pixel), bool countsOwnShapes = true)
{
    constexpr double least = 0.08; // of the page
    // Without its own shapes the slide is painted as its bare page, and the loop below cuts out
    // none of its pictures either, as they are not in the image.
    const QImage seen =
        countsOwnShapes ? drawing::paintSlideOnce(slide, 4 * smallPage)
                        : drawing::paintSlide(slide, 4 * smallPage, {.paintsText = false, .paintsOwnShapes = false});
    QRegion rest = seen.rect();
    const double scale = seen.width() / slide.size().width();
    // Goes from the slide up through its parents and stops at a page that hides the shapes of its
    // master, as these are not painted.
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (leaf->isPicture() && isShown(leaf->api()) && (page == &slide ? countsOwnShapes : standsOnPage(*leaf))) {
                const QRectF frame = seenFrame(leaf->api());
                // Slide units become image pixels. The rectangle is rounded outwards, so that
                // pixels which a picture covers only in part are cut out too.
                rest -= QRectF(frame.topLeft() * scale, frame.size() * scale).toAlignedRect();
            }
    int count = 0, meant = 0;
    // The rectangles of a region don't overlap, so each pixel is counted once. bottom() and
    // right() of a QRect are still inside it, hence the <=.
    for (const QRect& part : rest)
        for (int y = part.top(); y <= part.bottom(); ++y)
            for (int x = part.left(); x <= part.right(); ++x, ++count)
                meant += isMeant(seen.pixel(x, y));
    // If the pictures leave too little, the whole image is measured with them. Of 400 by 200
    // pixels, more than 6400 must remain for the rest to count. This also keeps a count of 0 out
    // of the division.
    return count > least * seen.width() * seen.height() ? double(meant) / count : shareOf(seen, isMeant);
}

// White pictures can hide nearly all of it.
bool isOnDark(_Slide& slide)
{
    constexpr double mostly = 0.5;
    return shareBesidePictures(slide, isDark, false) > mostly;
}

// Few words on a white page are none; several figures with what they say are.
bool hasMoreThanWords(_Slide& slide)
{
    constexpr double large = 0.1; // of the page
    constexpr int fewTexts = 4;
    // Five leaves with text are enough, or a single shown one without text that covers more than a
    // tenth of the page.
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    return std::ranges::count_if(leaves, &drawing::AbstractShape::hasText) > fewTexts ||
           std::ranges::any_of(leaves, [](drawing::AbstractShape* leaf) {
               return !leaf->hasText() && isShown(leaf->api()) && shareOfPage(leaf->api()) > large;
           });
}

bool isStrong(const QColor& color)
{
    constexpr double darkest = 0.2;
    return isStrongColor(color, darkest);
}

bool isNearly(const QColor& one, const QColor& other)
{
    constexpr int most = 24; // of 255
    return differenceBetween(one.rgb(), other.rgb()) <= most;
}

// Yellow and cyan are far brighter than a blue of the same lightness.
QColor asDarkAs(const QColor& former, const QColor& color)
{
    constexpr double step = 0.98;
    // Hue and saturation come from the new colour, lightness from the darker of the two. With 0.5
    // for the new and 0.3 for the former, the search starts at 0.3.
    double lightness = std::min(color.lightnessF(), former.lightnessF());
    const auto ofLightness = [&] { return QColor::fromHslF(color.hslHueF(), color.hslSaturationF(), lightness); };
    // Equal lightness can still look brighter, so it goes down by 2% at a time until the luminance
    // is no higher than before. It ends at black at the latest, which has a luminance of 0.
    while (drawing::relativeLuminance(ofLightness().rgb()) > drawing::relativeLuminance(former.rgb()))
        lightness *= step;
    return ofLightness();
}

bool isGround(const _Master& master, int slot)
{
    // The slots are asked of the mapping, since a master with a dark one has its backgrounds in
    // other slots than a light one.
    const drawing::SchemeColorMapping mapping = master.colorMapping();
    return slot == mapping.mapColor(drawing::Color::Background1) ||
           slot == mapping.mapColor(drawing::Color::Background2);
}

// Of a page that is itself in a strong colour.
bool isForTexts(const _Master& master, const QVector<QColor>& colors, int slot)
{
    const drawing::SchemeColorMapping mapping = master.colorMapping();
    const int ground = mapping.mapColor(drawing::Color::Background1);
    // The colours may be fewer than the slots, so the index is checked first. On a ground that
    // isn't strong the answer is false for every slot.
    return ground < colors.size() && isStrong(colors[ground]) &&
           (slot == mapping.mapColor(drawing::Color::Text1) || slot == mapping.mapColor(drawing::Color::Text2));
}

// A floor of wood keeps its tone, and goes with the blacks and greys that it had around it.
bool hasPartInFixedColor(_Master& master)
{
    constexpr double smallest = 0.05; // of the page
    return std::ranges::any_of(
        collectSlideShapes(master.shapes(), Collect::Leaves), [](const drawing::AbstractShape* leaf) {
            const drawing::PictureAtomPtr picture = isShown(leaf->api()) ? pictureOf(*leaf) : nullptr;
            if (!picture || shareOfPage(leaf->api()) < smallest)
                return false;
            const QImage small = smallCopyOf(*picture);
            // Scaled smoothly to a single pixel, the picture gives roughly its mean colour, so a
            // few coloured spots on a grey photo don't count.
            return !isSeeThrough(small) &&
                   isColored(small.scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixel(0, 0));
        });
}

// A large panel in a colour, with a light page all around it.
bool hasPanelOnLight(_Slide& slide)
{
    constexpr double mostDark = 0.1, mostOfRim = 0.7;
    const QImage page = drawing::paintSlide(slide, 2 * smallPage, {.paintsText = false, .paintsOwnShapes = false});
    // The panel itself is not measured. A panel that is neither light nor dark can push the light
    // share under the half that isPlainAndLight asks for; the light rim then still tells that the
    // page is light.
    return lightShareOfRim(page) > mostOfRim && shareOf(page, isDark) < mostDark;
}

// A light sheet that the page surrounds in a colour. On a white one it would be left over without its frame.
bool isFramed(_Slide& slide)
{
    constexpr double few = 0.1;
    // Looks at the rim only and not for a sheet. That the rest is light has to be known already,
    // as in applyTo, where isPlainAndLight is asked first.
    return lightShareOfRim(drawing::paintSlide(slide, 2 * smallPage, {.paintsText = false, .paintsOwnShapes = false})) <
           few;
}

HRESULT darkenSheetsOf(const std::vector<_Slide*>& slides)
{
    std::set<SlideBase*> pages;
    for (_Slide* slide : slides)
        for (SlideBase* page = slide; page; page = page->parentPage()) {
            // Slides share layouts and masters; each page is darkened once, even if many slides
            // lead to it.
            if (!pages.insert(page).second)
                continue;
            // A mapping of the layout's own goes first, so that its sheets are darkened under the
            // mapping that it inherits.
            HRESULT code = page == slide->layout() ? slide->layout()->dropColorMapping() : S_OK;
            if (succeeded(code))
                code = darkenSheets(*page);
            if (failed(code))
                return code;
        }
    return S_OK;
}

// On a photo that stays: words on a light band would keep the slide light.
HRESULT darkenPanels(SlideBase& page)
{
    constexpr double smallest = 0.1; // of the page
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const drawing::Fill fill = shape.fill();
        // Left alone are pictures, placeholders, gradients, small shapes and those that aren't
        // light, so a panel that is already dark keeps its colour.
        if (leaf->isPicture() || shape.isPlaceholder() || fill.kind() != drawing::FillType::Solid ||
            shareOfPage(shape) < smallest || !isLight(fill.color().toRgb(page.themeAgent().interpreter())))
            continue;
        // A theme colour and not a fixed one, so the panel goes along when the master gets its new
        // scheme after this.
        drawing::Color dark(drawing::Color::Dark1);
        // The transparency is kept, so the photo shows through the band as much as before.
        dark.setTransparency(fill.color().transparency());
        if (const HRESULT code = shape.setFill(drawing::Fill::solid(dark)); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT joinPageColor(_Slide& slide)
{
    // Read once, before any page is changed: all pages from the slide up to its master are joined
    // to the same ground.
    const drawing::Fill ground = pageOfGround(slide).background().item(1)->fill();
    for (SlideBase* page = &slide; page; page = page->parentPage())
        if (const HRESULT code = joinGround(*page, ground); failed(code))
            return code;
    return S_OK;
}

// One of its own, in a plain colour that no theme changes.
HRESULT takeGroundColor(_Slide& slide)
{
    constexpr double leastColor = 0.25; // of saturation
    const drawing::Fill ground = slide.background().item(1)->fill();
    // S_FALSE tells that there was nothing to do. It is a success code, so callers that test with
    // failed() go on.
    if (slide.followMasterBackground() == TriTrue || ground.kind() != drawing::FillType::Solid ||
        ground.color().isScheme())
        return S_FALSE;
    const QColor former(ground.color().toRgb(slide.themeAgent().interpreter()));
    // Blacks, whites and greys stay. RGB 35, 64, 43 has a saturation of (64 - 35) / 64 = 0.45 and
    // goes on; 32, 32, 32 has 0 and ends here.
    if (former.hsvSaturationF() < leastColor)
        return S_FALSE;
    const int gray = qGray(former.rgb()); // a dark one takes the theme's darkest colour, which is no accent
    // The grey of the same brightness is asked first, the colour itself only if that finds
    // nothing. For 35, 64, 43 the grey is (35 * 11 + 64 * 16 + 43 * 5) / 32 = 50.
    std::optional<drawing::Color> color = panelColorInLook(qRgb(gray, gray, gray), slide);
    if (!color)
        color = panelColorInLook(former.rgb(), slide);
    return color ? slide.background().item(1)->setFill(drawing::Fill::solid(*color)) : S_FALSE;
}

bool isInThemeColors(const drawing::Blip& picture)
{
    // A duotone draws the picture in two colours; isPlainAndDark doesn't take such a picture for
    // soft light.
    return std::ranges::any_of(picture.effects(), [](const drawing::BlipEffect& effect) {
        return effect.kind == drawing::BlipEffect::Kind::Duotone;
    });
}

HRESULT dropSoftPicture(_Slide& slide)
{
    // This is the page that the ground comes from, which may be a layout or master that other
    // slides share. The cheap test for a picture comes first, since isPlainAndDark has to paint
    // the slide.
    Shape* ground = pageOfGround(slide).background().item(1);
    return ground->fill().hasBlip() && isPlainAndDark(slide)
               ? ground->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Background1)))
               : S_OK;
}

// Its master may have a strong colour, which would go on as an accent.
HRESULT leaveGround(_Slide& slide)
{
    // Has to come before the loop: it reads the ground that the slide shows now, and the loop
    // takes just that away.
    HRESULT code = joinPageColor(slide);
    SlideBase* page = &pageOfGround(slide);
    // From the page that has the ground up to the master, each one follows its parent. The master
    // has none and ends the loop, so page is the master afterwards.
    for (; succeeded(code) && page->parentPage(); page = page->parentPage())
        code = page->setFollowMasterBackground(true);
    const drawing::Fill ground = page->background().item(1)->fill();
    const bool isColored = ground.kind() == drawing::FillType::Solid &&
                           isStrong(QColor(ground.color().toRgb(page->themeAgent().interpreter())));
    // After a failure page may have stopped halfway; then nothing more is filled and the code is
    // handed on.
    return succeeded(code) && isColored
               ? page->background().item(1)->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Background1)))
               : code;
}

std::optional<QRgb> plainGroundOf(_Slide& slide)
{
    const drawing::Fill ground = pageOfGround(slide).background().item(1)->fill();
    // Resolved in the slide's theme and not in that of the page with the ground. Gradients and
    // pictures give no colour.
    return ground.kind() == drawing::FillType::Solid
               ? std::optional(ground.color().toRgb(slide.themeAgent().interpreter()))
               : std::nullopt;
}

HRESULT takeGroundOfMaster(SlideBase& page)
{
    // Everything but a picture counts as plain here, gradients too. A page that already follows
    // its master is left as it is.
    const bool isPlain = page.followMasterBackground() != TriTrue && !page.background().item(1)->fill().hasBlip();
    return isPlain ? page.setFollowMasterBackground(true) : S_OK;
}

} // namespace

bool isOnGroundOfDeck(_Slide& slide)
{
    constexpr int nearlyWhite = 60, alike = 12; // of 255
    const std::optional<QRgb> ground = plainGroundOf(slide);
    // Another slide is alike if its plain ground is within 12 of this one. Slides on a gradient or
    // a picture never are, so they speak against a common ground.
    return ground && differenceBetween(*ground, 0xFFFFFFFF) > nearlyWhite && !isOfFew(slide, [&](_Slide& other) {
               const std::optional<QRgb> one = plainGroundOf(other);
               return one && differenceBetween(*one, *ground) <= alike;
           });
}

bool isDividerInColor(_Slide& slide)
{
    constexpr int mostLetters = 150;
    const std::optional<QRgb> ground = plainGroundOf(slide);
    int letters = 0;
    // Spaces count as letters too. A slide without text has 0 and is no divider, however strong
    // its colour.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        letters += leaf->hasText() ? leaf->textBody()->text().size() : 0;
    return ground && isStrong(QColor(*ground)) && letters > 0 && letters <= mostLetters && !hasMoreThanWords(slide) &&
           !isOnGroundOfDeck(slide);
}

bool isPlainAndLight(_Slide& slide, bool mayHavePaper)
{
    constexpr double most = 0.5, largePicture = 0.25, largeContent = 0.6;
    const bool mayBeLarger = hasWordsBesidePhoto(slide);
    bool hasPaper = hasSheetInColorOfLetters(slide);
    const auto isPlain = [&](const drawing::Fill& fill) { return mayHavePaper && isPaper(fill, slide); };
    // A picture as the ground rules the slide out, unless it is paper and the caller lets paper
    // pass.
    if (const drawing::Fill fill = pageOfGround(slide).background().item(1)->fill(); fill.hasBlip() && !isPlain(fill))
        return false;
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (const auto picture = shareOfPage(leaf->api()) > (page == &slide ? largeContent : largePicture)
                                         ? pictureOf(*leaf)
                                         : nullptr)
                if (!isSeeThrough(smallCopyOf(*picture)) && !(page == &slide ? mayBeLarger : standsOnPage(*leaf))) {
                    if (page != &slide || !isPlain(leaf->isPicture() ? leaf->picture() : leaf->api().fill()))
                        return false;
                    hasPaper = true;
                }
    // Light has to be more than half of what is beside the pictures, or the page has to be light
    // around a panel. A light sheet over a dark page passes only as paper.
    return (shareBesidePictures(slide, isLight) > most || hasPanelOnLight(slide)) && (hasPaper || !isOnDark(slide));
}

bool isPlainAndDark(_Slide& slide)
{
    constexpr double most = 0.6;
    constexpr int seen = 12;     // of 255
    constexpr int fewEdges = 60; // of some 5000 pixels
    const drawing::Fill ground = pageOfGround(slide).background().item(1)->fill();
    // Soft light needs a picture that isn't a duotone, a dark page and few edges. The && order
    // leaves the counting of edges for last.
    const bool isSoft = ground.hasBlip() && !isInThemeColors(ground.blip()) && isOnDark(slide) &&
                        ornamentsOn(slide, false).edges <= fewEdges;
    if (!isSoft && (ground.kind() != drawing::FillType::Solid || !isOnDark(slide)))
        return false;
    const QImage page = drawing::paintSlide(slide, smallPage, {.paintsText = false, .paintsOwnShapes = false});
    // A plain colour may still have art of the layout on it: one pixel that differs from the top
    // left one by more than 12 is enough to refuse. Soft light differs by its nature and skips
    // this.
    for (int y = 0; y < page.height() && !isSoft; ++y)
        for (int x = 0; x < page.width(); ++x)
            if (differenceBetween(page.pixel(x, y), page.pixel(0, 0)) > seen)
                return false;
    // Now the slide's own shapes count as well, without its pictures: if they leave 0.6 or less of
    // it dark, the slide isn't a dark one.
    return shareBesidePictures(slide, isDark) > most;
}

std::vector<_Slide*> slidesInOwnArrangement(_Presentation& presentation)
{
    std::vector<_Slide*> slides = presentation.slides().all();
    // Either mark is enough to stay, that of the master or that of the slide. Only the list here
    // gets shorter, not the presentation.
    std::erase_if(slides, [](_Slide* slide) {
        return !slide->master()->tags().contains(recoloredCopy) && !slide->tags().contains(recoloredCopy);
    });
    return slides;
}

LookColors::LookColors(_Master& look)
    : m_colors(themeColorsOfModel(&look))
    , m_isDark(look.colorMapping() == drawing::SchemeColorMapping::dark())
    , m_fonts(look.fontScheme())
{
}

// Schemes may have their dark colours in the places of the light ones: a page that is dark by them stays so.
int LookColors::inOrderOf(const QVector<QColor>& former, int slot) const
{
    // Flipping the lowest bit changes 0 with 1 and 2 with 3.
    const int other = slot ^ 1; // they come in pairs
    const auto isLighter = [&](const QVector<QColor>& colors) {
        return std::max(slot, other) < colors.size() && colors[slot].lightnessF() > colors[other].lightnessF();
    };
    // If slot 0 was lighter than slot 1 before and the look has it the other way round, slot 0
    // takes the look's colour 1 and slot 1 its colour 0. Equal lightness counts as not lighter,
    // and so does a list that is too short.
    return std::max(slot, other) < m_colors.size() && isLighter(former) != isLighter(m_colors) ? other : slot;
}

HRESULT LookColors::applyTo(_Master& master, Ground ground) const
{
    HRESULT code = S_OK;
    if (ground == Ground::OfLook) {
        // Made before the colours change and asked after it, as in the other branch.
        const theme_color::MasterArt art(master);
        code = applyColorSchemeToMaster(&master, m_colors, m_isDark ? BackgroundDark1 : BackgroundLight1);
        if (succeeded(code))
            code = art.keepVisible();
    } else {
        // The new colours are gathered here and reach the master with setColorScheme. Until then
        // former, runs and the tests in the loop go by what the master had.
        drawing::ThemeColorScheme scheme = master.colorScheme();
        const QVector<QColor> former = themeColorsOfModel(&master);
        const bool keepsGreys = hasPartInFixedColor(master);
        const ColorRuns runs(master);
        constexpr int firstAccent = 4;
        for (int slot = 0; slot < std::min(scheme.count(), int(m_colors.size())); ++slot) {
            // The first four slots are the dark and light pairs, which may be swapped; accents are
            // taken by their place.
            QColor color = m_colors[slot < firstAccent ? inOrderOf(former, slot) : slot];
            if (slot < firstAccent && slot < former.size() &&
                (isNearly(color, former[slot]) || (keepsGreys && !isColored(former[slot].rgb()))))
                color = former[slot]; // things in white would stand out on a page that isn't any more
            // The ground may be a colour among those for texts. It stays as dark, for what stands on it.
            const bool staysColor =
                slot < firstAccent && slot < former.size() && isStrong(former[slot]) && !isStrong(color) &&
                firstAccent < m_colors.size() && !isForTexts(master, former, slot) &&
                !(m_isDark && isGround(master, slot) && color.lightnessF() < former[slot].lightnessF());
            // inStep picks the colour with regard to the runs found before the loop, and asDarkAs
            // then limits its brightness to the former one.
            if (staysColor)
                color = asDarkAs(former[slot], runs.inStep(slot, m_colors));
            scheme.setColor(slot, drawing::Color::fromQColor(color));
        }
        // Read back from the scheme, so slots beyond the look's colours are included with what
        // they had.
        QVector<QColor> coming;
        for (int slot = 0; slot < scheme.count(); ++slot)
            coming.push_back(scheme.getColor(slot).toQColor());
        // Comes before setColorScheme, as it needs the former colours on the master beside the
        // coming ones.
        code = joinColorsOfTheme(master, coming);
        const theme_color::MasterArt art(master);
        if (succeeded(code))
            code = master.setColorScheme(scheme);
        // Pictures are recoloured from the former colours, so these had to be kept. With a part in
        // a fixed colour they stay as they are.
        if (succeeded(code) && !keepsGreys)
            code = theme_color::colorArtPictures(master, former);
        if (succeeded(code))
            code = art.keepVisible();
    }
    return failed(code) ? code : master.setFontScheme(m_fonts);
}

// What their layouts have fixed would stay as it is in any theme.
HRESULT LookColors::prepare(const std::vector<_Slide*>& ofDesign, Ground ground) const
{
    // The list must not be empty. All its slides are on the same copied master, so the first one
    // speaks for them, and that master still has its former colours.
    const bool hasOtherColors = themeColorsOfModel(ofDesign.front()->master()) != m_colors;
    HRESULT code = hasOtherColors ? nameWrittenColors(ofDesign, m_colors) : S_OK;
    if (!failed(code))
        code = nameWrittenFaces(ofDesign);
    // A loop of its own, finished for all slides before the next: they share layouts, and the next
    // loop changes grounds that joinPageColor would read for a later slide.
    for (_Slide* slide : ofDesign)
        if (!failed(code) && ground == Ground::OfLook && !m_isDark)
            code = joinPageColor(*slide);
    for (_Slide* slide : ofDesign)
        if (!failed(code) && ground == Ground::OfLook) {
            // Comes before the layout is asked to follow its master: a layout with a picture would
            // not, but once the picture gives way to a plain colour it does.
            code = dropSoftPicture(*slide);
            if (!failed(code))
                code = takeGroundOfMaster(*slide->layout());
            if (!failed(code) && isPlainAndDark(*slide)) // in a colour for letters it would turn light
                code = takeGroundOfMaster(*slide);
        } else if (!failed(code) && m_isDark && groundPictureOf(*slide))
            code = darkenPanels(*slide->layout());
    return code;
}

HRESULT LookColors::applyTo(const std::vector<_Slide*>& slides, _Slide* former,
                            const std::vector<_Slide*>& leavingGround) const
{
    // One design gives up to two copies: if two of its three slides take the ground of the look
    // and one keeps its own, both kinds get a copy.
    std::map<std::pair<Design*, Ground>, Design*> designs;
    std::map<Design*, std::vector<_Slide*>> dressed;
    std::vector<_Slide*> plain, inOtherColors;
    const auto inDeck = [&](_Slide* slide) -> _Slide& { return former ? *former : *slide; }; // which may be its end
    for (_Slide* slide : slides) {
        Design* design = slide->design();
        const std::vector<CustomLayout*>& layouts = design->master().layouts();
        // The place is looked up while the slide is still on the original, and finds the same
        // layout in the copy.
        const auto place = std::ranges::find(layouts, slide->layout()) - layouts.begin();
        // Slides told to leave their ground are plain in any case. With a light look, a framed
        // sheet keeps its ground, and so does a dark page with only a few words.
        const bool isPlain = std::ranges::find(leavingGround, slide) != leavingGround.end() ||
                             (isPlainAndLight(inDeck(slide), m_isDark) && (m_isDark || !isFramed(*slide))) ||
                             ((m_isDark || hasMoreThanWords(*slide)) && isPlainAndDark(*slide));
        const Ground ground = isPlain ? Ground::OfLook : Ground::Own;
        // A slide that keeps its ground and already has the look's colours goes into neither list.
        if (ground == Ground::OfLook)
            plain.push_back(slide);
        else if (themeColorsOfModel(slide->master()) != m_colors)
            inOtherColors.push_back(slide);
        Design*& own = designs[{design, ground}];
        // Only the first slide of a pair makes the copy; later ones find it through the reference
        // into the map. The tag is what slidesInOwnArrangement looks for.
        if (!own) {
            own = design->duplicate();
            if (!own || failed(own->setPreserved(false)) || failed(own->master().tags().add(recoloredCopy, "1")))
                return E_FAIL;
        }
        if (const HRESULT code = slide->setLayoutOnly(*own->master().layouts()[size_t(place)]); failed(code))
            return code;
        dressed[own].push_back(slide);
    }
    const auto change = [&]() -> HRESULT {
        Papers papers;
        // These come first, while the copies have their former colours: whether the master's
        // ground is strong is judged by them.
        for (_Slide* slide : leavingGround)
            if (const HRESULT done = leaveGround(*slide); failed(done))
                return done;
        // Papers are taken off before anything is recoloured and put back as the very last step.
        if (m_isDark)
            for (_Slide* slide : plain)
                if (const HRESULT done = papers.takeFrom(*slide); failed(done))
                    return done;
        for (const auto& [design, own] : designs) {
            HRESULT done = prepare(dressed[own], design.second);
            if (!failed(done))
                done = applyTo(own->master(), design.second);
            if (failed(done))
                return done;
        }
        // By now the masters have their new colours, and panelColorInLook chooses among these.
        for (_Slide* slide : inOtherColors) {
            slide->dropColorScheme(); // its own was made for its old look
            if (const HRESULT done = takeGroundColor(*slide); failed(done))
                return done;
        }
        const UpdateThemeColorParams params;
        // All of these slides lose their own schemes and mappings before any sheet is darkened, so
        // that each follows its master.
        for (_Slide* slide : plain) {
            slide->dropColorScheme();
            slide->dropColorMapping();
        }
        if (const HRESULT done = m_isDark ? darkenSheetsOf(plain) : S_OK; failed(done))
            return done;
        for (_Slide* slide : plain) {
            theme_color::ChangeThemeColor().updateThemeColor(slide, true, &params);
            // Asked of the former slide if there is one, but done to the copy.
            if (const HRESULT done = !m_isDark && hasWordsBesidePhoto(inDeck(slide)) ? colorStrip(*slide) : S_OK;
                failed(done))
                return done;
        }
        return papers.putBack();
    };
    const HRESULT code = changeLook(slides, SlideMemory::Colors | SlideMemory::Fonts, change, {}, former);
    // Also after a failure. The slides have left these designs by now; the code of the change is
    // returned either way.
    for (const auto& [design, own] : designs)
        design.first->vanishWhenUnused();
    return code;
}
