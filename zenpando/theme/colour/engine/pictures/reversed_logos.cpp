#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/found_on_slides.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <array>

namespace theme_color
{

namespace
{

using Channels = std::array<int, 3>;

Channels darknessOf(QRgb pixel) // on white
{
    const int alpha = qAlpha(pixel);
    return {(255 - qRed(pixel)) * alpha / 255, (255 - qGreen(pixel)) * alpha / 255, (255 - qBlue(pixel)) * alpha / 255};
}

int mostOf(const Channels& darkness)
{
    return *std::ranges::max_element(darkness);
}

// The darkest part of what is painted. Single pixels may be darker than the letters are.
Channels inkOf(const std::vector<Channels>& pixels)
{
    constexpr double dark = 0.8, specks = 0.005;
    std::vector<int> strengths(pixels.size());
    std::ranges::transform(pixels, strengths.begin(), mostOf);
    const auto strongest = strengths.begin() + long(double(strengths.size()) * (1 - specks));
    std::ranges::nth_element(strengths, strongest);
    std::array<qint64, 3> sum{};
    qint64 count = 0;
    for (const Channels& pixel : pixels)
        if (mostOf(pixel) >= dark * *strongest) {
            std::ranges::transform(sum, pixel, sum.begin(), std::plus());
            ++count;
        }
    return {int(sum[0] / count), int(sum[1] / count), int(sum[2] / count)};
}

constexpr int white = 12; // at most as dark, of 255

double whiteShareOfRim(const QImage& image)
{
    int all = 0, count = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width();
             x += y == 0 || y == image.height() - 1 ? 1 : std::max(1, image.width() - 1)) {
            ++all;
            count += mostOf(darknessOf(image.pixel(x, y))) < white;
        }
    return double(count) / all;
}

QByteArray digestOf(const drawing::AbstractShape& shape)
{
    return BEAUTIFYDOCUMENT::digestOfOriginal(shape.picture().blip().blipAtom());
}

// A cover may show it large in its middle, too.
bool isLogoOfPages(const Shape& picture)
{
    QByteArray digest; // takes a while for a large picture: only where a page shows one that may be the same
    const auto isSame = [&](const drawing::AbstractShape* other) {
        if (!other->isPicture() || !isSmallAtEdge(other->api()))
            return false;
        if (digest.isEmpty())
            digest = digestOf(picture.drawing());
        return !digest.isEmpty() && digestOf(*other) == digest;
    };
    const auto shows = [&](SlideBase& page) {
        return std::ranges::any_of(
            BEAUTIFYDOCUMENT::collectSlideShapes(page.shapes(), BEAUTIFYDOCUMENT::Collect::Leaves), isSame);
    };
    return std::ranges::any_of(picture.page().presentation().designs().masters(), [&](_Master* master) {
        return shows(*master) ||
               std::ranges::any_of(master->layouts(), [&](CustomLayout* layout) { return shows(*layout); });
    });
}

struct PictureOnSlide {
    QByteArray digest;
    drawing::AbstractShape* shape;
};

std::vector<PictureOnSlide> picturesOn(_Slide& slide)
{
    std::vector<PictureOnSlide> pictures;
    for (drawing::AbstractShape* leaf :
         BEAUTIFYDOCUMENT::collectSlideShapes(slide.shapes(), BEAUTIFYDOCUMENT::Collect::Leaves))
        if (leaf->isPicture())
            pictures.push_back({digestOf(*leaf), leaf});
    return pictures;
}

// A portrait or a sign stands on one slide. A new look may give a logo another place on its cover, but parts of
// drawings and ornaments stand here and there, too.
bool comesAgain(Shape& picture)
{
    constexpr double near = 3; // points
    constexpr int mostKnown = 2000;
    static BEAUTIFYDOCUMENT::FoundOnSlides<std::vector<PictureOnSlide>> known(mostKnown);
    if (picture.page().kind() != PageKind::Slide)
        return true;
    const auto samePicturesOn = [&, digest = digestOf(picture.drawing())](_Slide& slide) {
        BEAUTIFYDOCUMENT::DrawingShapes same;
        const auto all = known.on(slide, picturesOn);
        for (const PictureOnSlide& one : *all)
            if (one.digest == digest)
                same.push_back(one.shape);
        return same;
    };
    const auto isThere = [center = frameWithoutPaper(picture).center()](const drawing::AbstractShape* other) {
        const QPointF way = frameWithoutPaper(other->api()).center() - center;
        return std::max(std::abs(way.x()), std::abs(way.y())) < near;
    };
    bool isOnOthers = false;
    size_t most = 0; // on one slide
    for (_Slide* slide : picture.page().presentation().slides().all()) {
        const BEAUTIFYDOCUMENT::DrawingShapes same = samePicturesOn(*slide);
        most = std::max(most, same.size());
        if (slide == &picture.page())
            continue;
        if (std::ranges::any_of(same, isThere))
            return true;
        isOnOthers =
            isOnOthers || std::ranges::any_of(same, [](const auto* other) { return isSmallAtEdge(other->api()); });
    }
    return isOnOthers && most == 1 && !picture.parentGroup();
}

} // namespace

bool isOutOfGround(Shape& picture)
{
    const QString source = picture.tags().value(keptLogoTag); // else it is the picture itself
    return !source.isEmpty() && source != QString::fromLatin1(digestOf(picture.drawing()).toHex());
}

bool isPartOfLogo(Shape& picture)
{
    const QString logo = picture.tags().value(keptLogoTag);
    return !logo.isEmpty() && picture.drawing().isPicture() &&
           std::ranges::any_of(picture.page().shapes().range(), [&](Shape* other) {
               return other != &picture && BEAUTIFYDOCUMENT::isShown(*other) && other->drawing().isPicture() &&
                      other->tags().value(keptLogoTag) == logo;
           });
}

const drawing::BlipEffect& reversedInk()
{
    static const drawing::BlipEffect effect = [] {
        drawing::BlipEffect colors{drawing::BlipEffect::Kind::Duotone};
        colors.from = drawing::Color(drawing::Color::Text1);
        colors.to = drawing::Color(drawing::Color::Background1);
        return colors;
    }();
    return effect;
}

bool isInGreyOnTheWhole(const QImage& image)
{
    constexpr double grey = 16, black = 110; // of 255
    std::array<double, 3> sum{};
    double all = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            const QRgb pixel = image.pixel(x, y);
            const double cover = qAlpha(pixel) / 255.0;
            all += cover;
            sum[0] += cover * qRed(pixel);
            sum[1] += cover * qGreen(pixel);
            sum[2] += cover * qBlue(pixel);
        }
    const auto [least, most] = std::ranges::minmax(sum);
    return all > 0 && most - least <= grey * all && most <= black * all;
}

bool isInBlackInk(const QImage& image)
{
    constexpr int seen = 25, mostOff = 50; // of 255
    constexpr double fewOff = 0.12, strong = 0.7, most = 0.5;
    std::vector<Channels> pixels;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (const Channels darkness = darknessOf(image.pixel(x, y)); mostOf(darkness) > seen)
                pixels.push_back(darkness);
    if (pixels.empty())
        return false;
    const Channels ink = inkOf(pixels);
    const QRgb color = qRgb(255 - ink[0], 255 - ink[1], 255 - ink[2]);
    if (BEAUTIFYDOCUMENT::isColored(color))
        return false;
    const double length = ink[0] * ink[0] + ink[1] * ink[1] + ink[2] * ink[2];
    int off = 0, inked = 0;
    for (const Channels& pixel : pixels) {
        const double strength =
            std::clamp((pixel[0] * ink[0] + pixel[1] * ink[1] + pixel[2] * ink[2]) / length, 0.0, 1.0);
        inked += strength >= strong;
        off += std::max({std::abs(pixel[0] - strength * ink[0]), std::abs(pixel[1] - strength * ink[1]),
                         std::abs(pixel[2] - strength * ink[2])}) > mostOff;
    }
    const double all = double(pixels.size());
    return off < fewOff * all && inked >= most * all &&
           drawing::contrast(color, 0xFFFFFFFF) >= drawing::visibleContrast;
}

bool isSmallAtEdge(Shape& picture)
{
    constexpr double largest = 0.05; // of the page
    constexpr double edgeZone = 0.22;
    const QRectF frame = frameWithoutPaper(picture); // which some slides have got already
    const QSizeF page = picture.page().size();
    const double aside = edgeZone * page.width(), above = edgeZone * page.height();
    return frame.width() * frame.height() < largest * page.width() * page.height() &&
           !QRectF({}, page).adjusted(aside, above, -aside, -above).contains(frame.center());
}

bool isLogoOfDeck(Shape& picture)
{
    return (isSmallAtEdge(picture) && (picture.tags().contains(keptLogoTag) || comesAgain(picture))) ||
           isLogoOfPages(picture);
}

// A sign beside the words. Several go on looking alike, whatever their size.
static bool isOnlyPicture(const Shape& picture)
{
    constexpr double largest = 0.08; // of the page
    const QSizeF page = picture.page().size();
    return picture.width() * picture.height() < largest * page.width() * page.height() &&
           std::ranges::none_of(
               BEAUTIFYDOCUMENT::collectSlideShapes(picture.page().shapes(), BEAUTIFYDOCUMENT::Collect::Leaves),
               [&](const drawing::AbstractShape* other) {
                   return &other->api() != &picture && other->isPicture() && !other->api().tags().contains(keptLogoTag);
               });
}

bool isLogoInBlackInk(Shape& picture, const QImage& alone)
{
    constexpr double nearlyAll = 0.95;
    return whiteShareOfRim(alone) >= nearlyAll && isInBlackInk(alone) && isLogoOfDeck(picture);
}

bool turnsLight(const QImage& alone)
{
    constexpr int opaque = 200, nearlyWhite = 230, darkInk = 75; // of 255
    std::vector<int> grays;
    for (int y = 0; y < alone.height(); ++y)
        for (int x = 0; x < alone.width(); ++x)
            if (const QRgb pixel = alone.pixel(x, y); qAlpha(pixel) >= opaque && qGray(pixel) < nearlyWhite)
                grays.push_back(qGray(pixel));
    const auto middle = grays.begin() + long(grays.size() / 2);
    std::ranges::nth_element(grays, middle);
    return !grays.empty() && *middle <= darkInk;
}

QImage withoutNearlyWhite(QImage picture)
{
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (mostOf(darknessOf(picture.pixel(x, y))) < 2 * white)
                picture.setPixel(x, y, 0);
    return picture;
}

bool endsInWhite(const QImage& alone, double leastShare)
{
    return whiteShareOfRim(alone) >= leastShare;
}

QImage inkOnWhite(const QImage& alone)
{
    return endsInWhite(alone) ? withoutNearlyWhite(alone) : QImage();
}

QImage logoWithoutWhite(Shape& picture, const QImage& alone)
{
    constexpr double nearlyAll = 0.95;
    const QImage ink = inkOnWhite(alone);
    if (ink.isNull())
        return {};
    const bool isLogo = picture.tags().contains(keptLogoTag) || isLogoOfDeck(picture); // however large on a cover
    return isLogo || (whiteShareOfRim(alone) >= nearlyAll && isOnlyPicture(picture)) ? ink : QImage();
}

} // namespace theme_color
