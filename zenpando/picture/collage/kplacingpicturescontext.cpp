/*
 * Finds the pictures that a collage is or could be made of, settles the area it takes, and offers
 * layouts for them. One of the init methods comes first and sets the pictures; buildSchemes then
 * fills the shared data from them and makes a candidate of each layout whose frames are large
 * enough. Membership is read from the tags of the shapes, so a single picture leads to its whole
 * collage. Candidates point into the data of the context, and a later buildSchemes changes that
 * data for earlier ones too.
 */
#include "zenpando/picture/collage/kplacingpicturescontext.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/leaf_shapes.h"

#include <QSet>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool isStillPicture(const Shape& shape)
{
    return shape.drawing().isPicture() && !isMediaShape(&shape.drawing());
}

// The size as it looks on the slide. Rotation is rounded to quarter turns, and an odd number swaps
// the sides: 44 degrees leaves them, 45 and 270 swap them.
CollageFrame seenSize(const Shape& shape, const QSizeF& own)
{
    const bool isOnSide = std::lround(shape.rotation() / 90) % 2 != 0;
    const QSizeF size = isOnSide ? own.transposed() : own;
    return CollageFrame::ofSize(size.width(), size.height());
}

// With what is cut away, or without.
CollageFrame sizeOf(Shape& shape, bool isWhole)
{
    if (!isWhole)
        return seenSize(shape, placingUserViewportSize(&shape, false));
    const drawing::PictureAtomPtr atom = shape.picture().atom();
    return seenSize(shape, atom ? QSizeF(atom->image().orgWidth(), atom->image().orgHeight()) : QSizeF());
}

} // namespace

std::vector<Shape*> collectCollagePictures(_Slide& slide, const QString& key)
{
    const QString id = placingGroupIdOf(key);
    std::vector<Shape*> pictures;
    if (id.isEmpty())
        return pictures;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (pictures.size() < collageMaxPictures && isStillPicture(shape->api()) &&
            shape->api().tags().value(TagKey::placingPicture) == id)
            pictures.push_back(&shape->api());
    return pictures; // the shapes come from the back
}

// A picture belongs to a collage only if it has both the group id and a record that can be read.
// Otherwise info is left untouched, so the caller's defaults stand.
QString readPlacingInfo(Shape& shape, KPlacingPicturesInfo* info)
{
    KPlacingPicturesInfo record;
    const QString id = shape.tags().value(TagKey::placingPicture);
    if (id.isEmpty() || !record.fromJson(shape.tags().value(PlacingTag::info)))
        return {};
    if (info)
        *info = record;
    return placingKeyOf(id);
}

QRectF defaultCollageArea(const QRectF& covered, double areaSum, const QSizeF& slide)
{
    constexpr double mostOfHeight = 0.82;
    // 4 by 3 units make 12 square units: an areaSum of 120000 gives a unit of 100 and a size of
    // 400 by 300.
    const double unit = std::sqrt(areaSum / 12);
    QSizeF size(4 * unit, 3 * unit);
    if (const double most = slide.height() * mostOfHeight; size.height() > most)
        size *= most / size.height();
    // Moves the area back onto the slide without making it smaller: start 700 with length 400 in a
    // room of 960 becomes 560. What is longer than the room starts at 0.
    const auto inside = [](double start, double length, double room) {
        return start < 0 ? 0 : std::min(start, std::max(0.0, room - length));
    };
    return {inside(covered.center().x() - size.width() / 2, size.width(), slide.width()),
            inside(covered.center().y() - size.height() / 2, size.height(), slide.height()), size.width(),
            size.height()};
}

void KPlacingPicturesContext::initFromSelection(const QString& key)
{
    initFromPictures(key, getSelectionShapeRange().shapes());
}

void KPlacingPicturesContext::initFromPictures(const QString& key, const std::vector<Shape*>& candidates)
{
    m_area.reset();
    m_pictures = collectCollagePictures(m_slide, key);
    // With a valid key the candidates do not matter. The area stays unset, and buildSchemes works
    // it out from the pictures.
    if (!placingGroupIdOf(key).isEmpty())
        return;

    QSet<QString> collages;
    QRectF covered;
    double sum = 0;
    for (Shape* candidate : candidates) {
        KPlacingPicturesInfo info;
        const QString own = readPlacingInfo(*candidate, &info);
        // Several pictures of one collage may be among the candidates; the collage is taken once.
        if (own.isEmpty() || collages.contains(own))
            continue;
        collages.insert(own);
        const std::vector<Shape*> pictures = collectCollagePictures(m_slide, own);
        // The recorded margin is added to what the pictures cover, which gives the area of the
        // collage and not just that of its pictures.
        const QRectF area = unionPlacedRects(pictures) + info.margin;
        covered |= area;
        sum += area.width() * area.height();
        m_pictures.insert(m_pictures.end(), pictures.begin(), pictures.end());
    }
    // Has to be taken before the loose pictures join, as it decides below which area is used.
    const size_t inCollages = m_pictures.size();
    std::vector<Shape*> loose;
    for (Shape* candidate : candidates)
        if (isStillPicture(*candidate) &&
            std::find(m_pictures.begin(), m_pictures.end(), candidate) == m_pictures.end())
            loose.push_back(candidate);
    m_pictures.insert(m_pictures.end(), loose.begin(), loose.end());
    if (m_pictures.empty())
        return;

    double ofLoose = 0;
    const QRectF aroundLoose = unionPlacedRects(loose, &ofLoose);
    // A single loose picture keeps its place, and a single collage without loose pictures its
    // area. Anything else gets a new 4:3 area, around the collages if there are any.
    if (inCollages == 0 && loose.size() == 1)
        m_area = aroundLoose;
    else if (loose.empty() && collages.size() == 1)
        m_area = covered;
    else
        m_area = defaultCollageArea(inCollages == 0 ? aroundLoose : covered, sum + ofLoose, m_slide.size());
}

KPlacingPicturesInfo KPlacingPicturesContext::info() const
{
    KPlacingPicturesInfo info;
    // The picture at the front of the list speaks for all. If it is in no collage, the defaults
    // remain.
    if (!m_pictures.empty())
        readPlacingInfo(*m_pictures.front(), &info);
    return info;
}

std::vector<KPlacingPicturesScheme> KPlacingPicturesContext::buildSchemes(int count, bool crop)
{
    constexpr int everyNumber = 1;
    const KPlacingPicturesInfo record = info();
    if (!m_area && !m_pictures.empty())
        m_area = unionPlacedRects(m_pictures) + record.margin;
    const QRectF area = m_area.value_or(QRectF(0, 0, 60, 60));
    // The object is kept and filled anew, because candidates handed out earlier hold a pointer to
    // it.
    if (m_data)
        m_data->reset(m_pictures, area, record.spacing, !crop);
    else
        m_data = std::make_unique<KPlacingPicturesData>(m_pictures, area, record.spacing, !crop);

    std::vector<KPlacingPicturesScheme> schemes;
    // Zero and negative counts fall through both branches and give no candidates.
    if (count == everyNumber)
        for (int number = 1; number <= collageMaxPictures; ++number)
            appendSchemes(schemes, number);
    else if (count > everyNumber)
        appendSchemes(schemes, std::min(count, collageMaxPictures));
    return schemes;
}

// Ordinals begin anew for each number of pictures.
void KPlacingPicturesContext::appendSchemes(std::vector<KPlacingPicturesScheme>& schemes, int count) const
{
    constexpr size_t most = 12;
    const KPlacingPicturesData& data = *m_data;
    CollagePictures sizes;
    for (int i = 0; i < count; ++i) {
        // Wraps round while i is below the number of pictures, so it may be used only after that
        // case is ruled out. With 3 pictures and i = 4 it is 1.
        const size_t missing = i - data.pictures.size();
        if (size_t(i) < data.pictures.size())
            sizes.push_back(sizeOf(*data.pictures[i], data.fullPicture));
        else if (missing < data.pool.size()) {
            // The pool is read from its end: with two pictures in it, the first missing place gets
            // pool[1], the next pool[0].
            const KPlacingPicturesData::Pooled& pooled = data.pool[data.pool.size() - 1 - missing];
            const ovpt::VariantImage& image = pooled.picture->image();
            sizes.push_back(data.fullPicture ? CollageFrame::ofSize(image.orgWidth(), image.orgHeight())
                                             : CollageFrame::ofSize(pooled.frame.width(), pooled.frame.height()));
        } else {
            // Neither slide nor pool has a picture for this place, so a 4:3 one is assumed.
            sizes.push_back(CollageFrame::ofSize(1440, 1080));
        }
        sizes.back().pictureIndex = i;
    }
    const CollageFrame area = CollageFrame::ofSize(data.area.width(), data.area.height());
    const CollageLayoutSet set =
        data.fullPicture ? collageFreeLayouts(area, sizes) : collageTemplateLayouts(area, sizes);
    const QSizeF slide = getOwnerSlideSize(&m_slide);
    const auto canBeSeen = [&](const CollageLayout& layout) {
        constexpr double mostOfSlide = 0.75; // beside a title
        // The area is judged at the largest size that fits into three quarters of the slide, not
        // at its present one. On 960 by 540 the room is 720 by 405, and an area of 400 by 300
        // grows to 540 by 405.
        const QSizeF room = data.area.size().scaled(slide * mostOfSlide, Qt::KeepAspectRatio);
        const std::vector<CollageFrame> places =
            collagePlaces(layout, CollageFrame::ofSize(room.width(), room.height()), collageSpacing);
        return std::ranges::all_of(places, [&](const CollageFrame& frame) {
            // The least side is meant for a slide 540 high and grows with it: at 1080 it is twice
            // as much.
            return std::min(frame.width, frame.height) >= collageLeastSide * slide.height() / 540;
        });
    };
    // The ordinal is the place in the set, so a layout that is left out leaves a gap and the
    // others keep their codes.
    for (size_t i = 0; i < std::min(most, set.layouts.size()); ++i)
        if (canBeSeen(set.layouts[i]))
            schemes.emplace_back(m_data.get(), set.layouts[i], int(i) + 1);
}

KPlacingPicturesContext::Current KPlacingPicturesContext::currentInfo() const
{
    if (m_pictures.empty())
        return {};
    const KPlacingPicturesInfo record = info();
    // The record holds the spacing for one picture, and two meet at each gap: 5 becomes 10.
    return {int(m_pictures.size()), record.scheme, !record.fullPicture, int(record.spacing * 2)};
}
