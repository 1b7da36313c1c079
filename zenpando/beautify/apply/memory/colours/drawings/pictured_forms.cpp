/*
 * Lets pictures that show one plain form in one colour follow the shapes that had the same colour.
 * add is called for a slide before the change and notes its forms, their colours and which shapes
 * had which ground; keep runs after it, looks up what those shapes have become and repaints the
 * pictures. The shapes on the picture's own slide decide first, and the rest of the deck only
 * where they give no answer. Slides are held by pointer between the two calls.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/pictured_forms.h"

#include "zenpando/beautify/apply/memory/colours/seen_areas.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/tinted_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <map>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using drawing::PictureAtomPtr;

namespace
{

constexpr int alike = 12; // of 255

PictureAtomPtr plainPictureOf(const drawing::AbstractShape& shape)
{
    const drawing::Fill shown = shape.isPicture() ? shape.picture() : drawing::Fill();
    if (!shown.hasBlip() || !shown.blip().svg().isNull())
        return nullptr;
    const PictureAtomPtr atom = shown.blip().blipAtom();
    return atom && atom->image().isRasterImage() ? atom : nullptr;
}

QImage pixelsOf(const PictureAtomPtr& picture)
{
    // ARGB32 is not premultiplied, so inColor can write a colour beside any alpha and have it
    // stored as it is.
    return theme_color::ofSeenPixels(picture->image().toImage()).convertToFormat(QImage::Format_ARGB32);
}

// Letters and signs have gaps in a row or a column.
template<class PixelAt>
bool isWhole(int lines, int length, PixelAt pixelAt)
{
    constexpr int opaque = 128;
    for (int line = 0; line < lines; ++line) {
        int parts = 0;
        bool wasSeen = false;
        for (int place = 0; place < length; ++place) {
            const bool isSeen = qAlpha(pixelAt(line, place)) >= opaque;
            // Only the step from unseen to seen counts. Alphas of 0, 255, 255, 0 make one part,
            // while 255, 0, 255 make two and end the search; an empty line has none and is fine.
            parts += isSeen && !wasSeen;
            wasSeen = isSeen;
        }
        if (parts > 1)
            return false;
    }
    return true;
}

std::optional<QRgb> onlyColorOf(const QImage& picture)
{
    const std::vector<QRgb> pixels = theme_color::opaquePixels(picture);
    // Pixels are compared with the first one, and a picture without opaque pixels has no colour.
    const bool isOnly = !pixels.empty() && std::ranges::all_of(pixels, [&](QRgb pixel) {
        return differenceBetween(pixel, pixels.front()) <= alike;
    });
    return isOnly ? std::optional(pixels[pixels.size() / 2] | 0xFF000000) : std::nullopt;
}

std::optional<QRgb> colorOfForm(const PictureAtomPtr& picture)
{
    if (!onlyColorOf(smallCopyOf(*picture))) // as that of photos, which are large
        return {};
    const QImage seen = pixelsOf(picture);
    // Both directions are needed: two bars above one another are whole in each row, but not in the
    // columns.
    const bool isForm =
        isWhole(seen.height(), seen.width(), [&](int row, int column) { return seen.pixel(column, row); }) &&
        isWhole(seen.width(), seen.height(), [&](int column, int row) { return seen.pixel(column, row); });
    return isForm ? onlyColorOf(seen) : std::nullopt;
}

PictureAtomPtr inColor(QRgb color, const PictureAtomPtr& picture)
{
    // Painting starts from the original, so repeated changes do not wear the form down, and going
    // back to its first colour gives back the very picture.
    const PictureAtomPtr own = originalOf(picture);
    if (const std::optional<QRgb> ofOwn = colorOfForm(own); ofOwn && differenceBetween(*ofOwn, color) <= alike)
        return own;
    QImage form = pixelsOf(own);
    // Only the alpha of each pixel is kept, so soft edges stay soft.
    for (int y = 0; y < form.height(); ++y)
        for (int x = 0; x < form.width(); ++x)
            form.setPixel(x, y, qRgba(qRed(color), qGreen(color), qBlue(color), qAlpha(form.pixel(x, y))));
    return pictureWithOriginal(form, *own);
}

std::optional<QRgb> mostOf(const std::map<QRgb, int>& colors)
{
    // Of equal counts the first in the map wins, which is the lowest colour value, so the choice
    // does not depend on the order of the shapes.
    const auto most = std::ranges::max_element(colors, {}, [](const auto& one) { return one.second; });
    return most == colors.end() ? std::nullopt : std::optional(most->first);
}

std::optional<QRgb> colorOfMost(const std::vector<int>& shapes, _Slide& slide)
{
    std::map<QRgb, int> colors;
    // Shapes that are gone by now, or have no colour in their fill, have no vote.
    for (const int id : shapes)
        if (const Shape* shape = slide.shapes().findById(id))
            if (const auto paint = colored::paintOf(shape->fill(), slide.themeAgent().interpreter(), 0))
                ++colors[paint->color];
    return mostOf(colors);
}

bool endsAtEdge(const Shape& picture) // which logos keep off
{
    // The page is drawn in by 1 on each side, so a picture that starts at 0 is no longer inside,
    // while one at 5 that ends well before the other edges is.
    return !QRectF({}, picture.page().size()).adjusted(1, 1, -1, -1).contains(picture.frame());
}

std::vector<int> likesOf(QRgb color, const std::map<QRgb, std::vector<int>>& areas)
{
    std::vector<int> likes;
    for (const auto& [ofArea, shapes] : areas)
        if (differenceBetween(ofArea, color) <= alike)
            likes.insert(likes.end(), shapes.begin(), shapes.end());
    return likes;
}

} // namespace

void PicturedForms::add(_Slide& slide, const std::vector<colored::Thing>& things)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const PictureAtomPtr picture = plainPictureOf(*leaf);
        if (!picture || !leaf->picture().blip().effects().isEmpty() || !isShown(leaf->api()) ||
            (isLogo(leaf->api()) && !endsAtEdge(leaf->api())))
            continue;
        // A picture used on many slides is examined once; that it is no form is remembered as
        // well.
        const auto [known, isNew] = m_colors.try_emplace(picture);
        // A picture painted before counts only if its original is a form too, since inColor would
        // otherwise fill the outline of something else.
        if (isNew)
            if (const PictureAtomPtr own = originalOf(picture); own == picture || colorOfForm(own))
                known->second = colorOfForm(picture);
        if (known->second)
            m_forms.push_back({&slide, leaf->id(), *known->second});
    }
    Areas areas;
    for (const colored::Thing& thing : things)
        if (!thing.isOfTable() && thing.ground)
            areas[thing.ground->color].push_back(thing.place.first);
    // The first areas of a slide stay if it is added again.
    m_areas.emplace(&slide, std::move(areas));
}

std::optional<QRgb> PicturedForms::colorInDeck(QRgb former) const
{
    std::map<QRgb, int> colors;
    for (const auto& [slide, areas] : m_areas) {
        if (slide->isFree())
            continue;
        // A slide has one vote, however many shapes it has in that colour.
        if (const std::optional<QRgb> color = colorOfMost(likesOf(former, areas), *slide))
            ++colors[*color];
    }
    return mostOf(colors);
}

HRESULT PicturedForms::keep() const
{
    std::map<QRgb, std::optional<QRgb>> found;
    for (const Form& form : m_forms) {
        if (!found.contains(form.color))
            found.emplace(form.color, colorInDeck(form.color));
        // A freed slide must not be asked for its shapes, so this is tested before the search by
        // id.
        const std::optional<QRgb> inDeck = form.slide->isFree() ? std::nullopt : found[form.color];
        Shape* shape = inDeck ? form.slide->shapes().findById(form.picture) : nullptr;
        const PictureAtomPtr present = shape ? plainPictureOf(shape->drawing()) : nullptr;
        if (!present)
            continue;
        // If most slides went teal but the shapes on this one went orange, the picture turns
        // orange.
        const QRgb next = colorOfMost(likesOf(form.color, m_areas.at(form.slide)), *form.slide).value_or(*inDeck);
        // The picture keeps its present look where the new colour would not be seen or words on it
        // not be read.
        if (!isSeenIn(*form.slide, *shape, form.color, next) || !areWordsReadOn(*form.slide, *shape, form.color, next))
            continue;
        drawing::Fill shown = shape->drawing().picture();
        shown.mutableBlip().setBlipAtom(inColor(next, present));
        shown.mutableBlip().setEffects({}); // that another step has found for it alone
        if (const HRESULT code = shape->drawing().setPicture(shown); failed(code))
            return code;
    }
    return S_OK;
}
