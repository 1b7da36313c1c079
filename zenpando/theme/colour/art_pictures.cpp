/*
 * Recolours pictures in a single hue on masters, layouts and slides to the theme's first accent.
 * For a master it gathers the pictures that slides have behind them, notes those that must stay,
 * and only then goes through the master's own pictures. TintedPictures works from the original
 * kept with a recoloured picture, so repeated changes don't add up and the original can come back.
 * A tag on the master remembers the accent that belongs to the originals.
 */
#include "zenpando/theme/colour/art_pictures.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/tinted_art.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using drawing::Fill;
using drawing::PictureAtomPtr;

namespace theme_color
{

namespace
{

// On masters: the first accent beside which their pictures have the colours that the user knows.
const QString artTag = QStringLiteral("accentOfArt");

QRgb leadingAccent(const QVector<QColor>& scheme)
{
    return scheme.value(drawing::Color::Accent1).rgb();
}

bool isPlainPicture(const Fill& fill)
{
    // Vector pictures and those with effects are left out, as the pixels of the blip alone don't
    // tell how they look.
    return fill.hasBlip() && fill.blip().svg().isNull() && fill.blip().effects().isEmpty();
}

Fill pictureOf(const Shape& shape)
{
    return shape.drawing().isPicture() ? shape.drawing().picture() : shape.fill();
}

PictureAtomPtr plainPictureOf(const Shape& shape)
{
    const Fill fill = pictureOf(shape);
    return isPlainPicture(fill) ? fill.blip().blipAtom() : nullptr;
}

// Decides for one run what each picture becomes. Answers are kept by the digest of the original,
// so a picture used on many layouts is examined and tinted once. All calls of note have to come
// before the first pictureFor, because a kept answer isn't worked out again when another staying
// picture turns up.
class TintedPictures
{
public:
    TintedPictures(std::optional<QRgb> first, QRgb now)
        : m_first(first)
        , m_now(now)
    {
    }

    bool showsThings(const Shape& art)
    {
        const PictureAtomPtr present = plainPictureOf(art);
        // A hue that isn't the only one marks a picture of things, while a picture without any hue
        // is left to note.
        const std::optional<ArtHue> hue = present ? hueOf(*originalOf(present)) : std::nullopt;
        return hue && !hue->isOnly;
    }

    // A cover with the maker's name on it has to stay, and so do the bars of the other pages in its colour.
    void note(const Shape& art)
    {
        const PictureAtomPtr present = plainPictureOf(art);
        if (present && present->image().isRasterImage() && !hueOf(*originalOf(present)))
            m_staying.insert(present);
    }

    // Null when it has to stay as it is.
    PictureAtomPtr pictureFor(const PictureAtomPtr& present)
    {
        const PictureAtomPtr own = originalOf(present);
        if (!own)
            return nullptr;
        // Null is kept as well, so a picture that has to stay isn't examined again.
        const auto [known, isNew] = m_known.try_emplace(own->digest());
        if (isNew)
            known->second = tinted(own);
        return known->second;
    }

private:
    // The reference stays valid while more pictures are added, since a std::map doesn't move its
    // elements.
    const std::optional<ArtHue>& hueOf(const drawing::PictureAtom& own)
    {
        const auto [known, isNew] = m_hues.try_emplace(own.digest());
        if (isNew && own.image().isRasterImage())
            known->second = hueOfArt(own.image().toImage());
        return known->second;
    }

    PictureAtomPtr tinted(const PictureAtomPtr& own)
    {
        constexpr int alike = 30; // degrees
        const std::optional<ArtHue> hue = hueOf(*own);
        if (!hue || !hue->isOnly)
            return nullptr;
        const QRgb ownColor = QColor::fromHsv(hue->hue, 255, 255).rgb();
        // Returning the original also takes back an earlier tint. That happens when the first
        // accent is the theme's again, when the hues are near enough (a picture of hue 100 beside
        // an accent of 120 is 20 degrees off), or when a staying picture is drawn in the same hue.
        if (m_first == m_now || (isColored(m_now) && hueDistance(ownColor, m_now) <= alike) || isSharedByStaying(*hue))
            return own;
        // The original goes along inside the new picture, where originalOf finds it at the next
        // change.
        return pictureWithOriginal(artInHueOf(m_now, ofSeenPixels(own->image().toImage()), *hue), *own);
    }

    bool isSharedByStaying(const ArtHue& hue) const
    {
        return std::ranges::any_of(m_staying,
                                   [&](const PictureAtomPtr& one) { return isDrawnIn(hue, one->image().toImage()); });
    }

    std::optional<QRgb> m_first;
    QRgb m_now;
    std::map<QByteArray, PictureAtomPtr> m_known;
    std::map<QByteArray, std::optional<ArtHue>> m_hues;
    std::set<PictureAtomPtr> m_staying;
};

// S_FALSE when it stays.
HRESULT color(Shape& shape, TintedPictures& pictures)
{
    const PictureAtomPtr present = plainPictureOf(shape);
    const PictureAtomPtr wanted = present ? pictures.pictureFor(present) : nullptr;
    // Equal digests mean that the shape already shows what it should, so it isn't written and
    // doesn't count as a change.
    if (!wanted || wanted->digest() == present->digest())
        return S_FALSE;
    // Only the picture is exchanged in a copy of the fill, so its other settings stay.
    Fill fill = pictureOf(shape);
    fill.mutableBlip().setBlipAtom(wanted);
    if (!shape.drawing().isPicture())
        return shape.setFill(fill);
    shape.drawing().setPicture(fill);
    return S_OK;
}

std::vector<Shape*> artOn(const std::vector<SlideBase*>& pages)
{
    std::vector<Shape*> art;
    for (SlideBase* page : pages) {
        // A page that follows its master's background has none of its own to colour; the master,
        // which has no parent page, is always asked.
        if (Shape* ground = page->background().item(1);
            ground && (!page->parentPage() || page->followMasterBackground() != TriTrue))
            art.push_back(ground);
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (!leaf->isPlaceholder() && isAlongEdge(leaf->api()))
                art.push_back(&leaf->api());
    }
    return art;
}

std::vector<Shape*> artOf(_Master& master)
{
    std::vector<SlideBase*> pages{&master};
    pages.insert(pages.end(), master.layouts().begin(), master.layouts().end());
    return artOn(pages);
}

// Covers often have a master of their own. Templates come with many more, which nobody sees beside these.
std::vector<Shape*> artBehindSlides(_Presentation& presentation)
{
    std::set<SlideBase*> pages;
    for (_Slide* slide : presentation.slides().all())
        for (SlideBase* page = slide->parentPage(); page; page = page->parentPage())
            pages.insert(page);
    return artOn({pages.begin(), pages.end()});
}

} // namespace

bool isAlongEdge(const Shape& shape)
{
    constexpr double half = 0.5, near = 0.02; // of the page's side
    const QSizeF page = shape.page().size();
    const QRectF frame = shape.frame();
    const double across = near * page.width(), down = near * page.height();
    // On a page of 960 by 540, at the side means within 19.2 of it and at the top or foot within
    // 10.8. A bar 960 wide that ends at 535 counts, and so does a picture that fills the page.
    const bool isAtSide = frame.left() <= across || frame.right() >= page.width() - across;
    const bool isAtTopOrFoot = frame.top() <= down || frame.bottom() >= page.height() - down;
    return (frame.width() >= half * page.width() && isAtTopOrFoot) ||
           (frame.height() >= half * page.height() && isAtSide);
}

HRESULT colorArtPictures(_Master& master, const QVector<QColor>& former, PagesInUse inUse)
{
    const QString tag = master.tags().value(artTag);
    // The former colours matter only until there is a tag. After a second change they would name
    // the accent of the last theme, not the one that suits the originals.
    const QRgb first = tag.isEmpty() ? leadingAccent(former) : tag.toUInt(nullptr, 16);
    // The present accent is read from the master, so its new colours have to be set by now.
    TintedPictures pictures(first, leadingAccent(themeColorsOfModel(&master)));
    const std::vector<Shape*> own = artOf(master);
    std::vector<Shape*> seen = artBehindSlides(master.presentation());
    if (inUse == PagesInUse::WholeMaster)
        seen.insert(seen.end(), own.begin(), own.end());
    // One picture of things behind any slide of the presentation, even under another master,
    // leaves all of this master's pictures as they are.
    for (const Shape* art : seen) {
        if (pictures.showsThings(*art))
            return S_OK; // the same trees stand on the other pages
        pictures.note(*art);
    }
    bool hasChanged = false;
    for (Shape* shape : own) {
        const HRESULT code = color(*shape, pictures);
        if (failed(code))
            return code;
        hasChanged = hasChanged || code == S_OK;
    }
    // Without a change the pictures still go with whatever accent comes next as the former one, so
    // nothing is remembered. An accent of 0xFF4E9A30 is stored as ff4e9a30, the form that toUInt
    // reads above.
    return hasChanged && tag.isEmpty() ? master.tags().add(artTag, QString::number(first, 16)) : S_OK;
}

HRESULT colorArtPicture(Shape& picture)
{
    // Without a first accent no theme counts as the picture's own, so only a near hue keeps it as
    // it is. No staying pictures are noted here either.
    TintedPictures pictures(std::nullopt, leadingAccent(themeColorsOfModel(&picture.page())));
    return color(picture, pictures);
}

} // namespace theme_color
