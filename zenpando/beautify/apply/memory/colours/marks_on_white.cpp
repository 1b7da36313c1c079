/*
 * Exchanges the pictures that serve as bullets on a slide to suit its page: on a dark page their
 * white surround becomes clear, on a light one the original comes back. The walk goes over the
 * paragraphs of all leaf shapes with text. Each picture is worked out from its original, not from
 * what is shown, so repeated changes of look don't add up.
 */
#include "zenpando/beautify/apply/memory/colours/marks_on_white.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"

using namespace BEAUTIFYDOCUMENT;
using drawing::PictureAtomPtr;

// The picture itself where it has no white around it, or would sink in the page without.
static PictureAtomPtr withoutWhite(const PictureAtomPtr& mark, QRgb page)
{
    constexpr QRgb white = 0xFFFFFFFF;
    constexpr double mostly = 0.75; // of the rim, which the rays of a sun may touch
    const QImage whole = theme_color::wholeImage(*mark).convertToFormat(QImage::Format_ARGB32);
    const std::optional<QRgb> rim = theme_color::colorOfRim(whole, mostly);
    // A picture without a prevailing rim colour, or with one that is not white, has no box to
    // remove.
    if (!rim || differenceBetween(*rim, white) > theme_color::noise)
        return mark;
    const QImage alone = theme_color::withoutColor(whole, white, theme_color::Pale::IsThinInk);
    // The cleared picture is compared on white and on the page. Black lines, for one, could vanish
    // on a dark page, and then the white box is the lesser evil.
    const PictureAtomPtr cleared =
        theme_color::losesInk({alone, white}, {alone, page}) ? nullptr : pictureWithOriginal(alone, *mark);
    return cleared ? cleared : mark;
}

HRESULT clearWhiteOfMarks(_Slide& slide)
{
    const bool isDark = isPageDark(slide);
    const QRgb page = drawing::Color(drawing::Color::Background1).toRgb(slide.themeAgent().interpreter());
    // By digest of the original, so a bullet that twenty paragraphs share is cleared once.
    QHash<QByteArray, PictureAtomPtr> known;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        for (int number = 0; leaf->hasText() && number < leaf->textBody()->paragraphCount(); ++number) {
            const text::TextSpan span = leaf->textBody()->paragraph(number);
            const text::PropertySet look = leaf->textBody()->paragraphProperties(span.start);
            drawing::Blip shown = look.value<drawing::Blip>(text::BulletPicture);
            if (look.bulletKind() != BulletPicture || !shown.blipAtom())
                continue;
            const PictureAtomPtr own = originalOf(shown.blipAtom());
            PictureAtomPtr& wanted = known[own->digest()];
            if (!wanted)
                wanted = isDark ? withoutWhite(own, page) : own;
            // Already the right picture, so the paragraph isn't written again.
            if (wanted->digest() == shown.blipAtom()->digest())
                continue;
            shown.setBlipAtom(wanted);
            // Holds nothing but the bullet, so no other property of the paragraph is passed on.
            text::PropertySet turned(text::PropertySet::Kind::Paragraph);
            turned.put(text::BulletPicture, shown);
            // The first failure ends the walk; paragraphs changed before it are not put back here.
            if (const HRESULT code = leaf->textBody()->apply(turned, span.start, span.length); failed(code))
                return code;
        }
    return S_OK;
}
