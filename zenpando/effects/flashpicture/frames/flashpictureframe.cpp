/*
 * Reads the carousel of a slide from the tags and places of its shapes, and writes numbers and
 * settings back into those tags. readCarousel() passes the top-level shapes and the recorded
 * layout to collectFlashPictureFrames(), which picks out the members, splits them into visible
 * frames, hidden spares and the rest, sorts the frames and hands the rest out to them.
 * numberFrames() records the resulting order, so that the next reading can find it again by
 * number.
 */
#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/property_animations.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QHash>
#include <QStringList>

#include <algorithm>
#include <climits>

using namespace BEAUTIFYDOCUMENT;

FlashLayout flashLayoutOf(const QString& name)
{
    static const QHash<QString, FlashLayout> layouts{
        {"stack", FlashLayout::Stack}, {"horizontal", FlashLayout::Row}, {"vertical", FlashLayout::Column}};
    return layouts.value(name, FlashLayout::Unknown);
}

DrawingShapes Carousel::pictures() const
{
    DrawingShapes all;
    for (const FlashPictureFrame& frame : frames)
        all.push_back(frame.pictureShape);
    return all;
}

DrawingShapes Carousel::shapes() const
{
    DrawingShapes all;
    for (const FlashPictureFrame& frame : frames) {
        all.push_back(frame.pictureShape);
        all.insert(all.end(), frame.relatedShapes.begin(), frame.relatedShapes.end());
    }
    return all;
}

// A strip moves on by one place at a time, so the middle is followed by what lies before it; then those at its end come
// round.
QVector<int> playedFrames(FlashLayout layout, int count)
{
    QVector<int> frames;
    // A strip of 5 starts at position 2 and plays 2, 1, 0, 4, 3. Adding the count before the
    // remainder is taken keeps the value from going below zero. A stack plays from 0 upwards.
    const int first = isStrip(layout) ? count / 2 : 0;
    for (int i = 0; i < count; ++i)
        frames.append(isStrip(layout) ? (first - i + count) % count : i);
    return frames;
}

int frameWithId(const FlashPictureFrames& frames, const QString& unitId)
{
    const auto found = std::find_if(frames.begin(), frames.end(),
                                    [&](const FlashPictureFrame& frame) { return frame.unitId == unitId; });
    return found == frames.end() ? -1 : int(found - frames.begin());
}

// --- reading ---

namespace
{

struct Member {
    drawing::AbstractShape* shape;
    int number; // of its frame; 0 when it has none
    QString unitId;
    QString relateUnitId;
    bool isFrame;
};

int flashUnitIndexNumber(const QString& unitIndex)
{
    const QStringList parts = unitIndex.split(QLatin1Char('_'));
    // The number is the last part but one: "1_3_1" gives 3. Fewer than three parts, or a part that
    // is no number, give 0, which means no number.
    return parts.size() < 3 ? 0 : parts[parts.size() - 2].toInt();
}

std::vector<Member> membersAmong(const DrawingShapes& shapes)
{
    std::vector<Member> members;
    for (drawing::AbstractShape* shape : shapes) {
        // Freed shapes have to drop out before their tags are read.
        if (!getApiShape(shape) || shape->isFree())
            continue;
        const KPandoBeautifyUnit unit(&shape->api());
        if (!isFlashPictureModel(unit.diagramModelType()) || !isFlashPictureUnitType(unit.unitType()))
            continue;
        // A frame needs a picture that has an image and names no other unit. A picture that does
        // name one, such as a small copy, belongs to a frame and must not become one itself.
        const bool isPicture = isPlainPicture(*shape) && !shape->picture().blip().isNull();
        const QString related = unit.relateUnitId();
        members.push_back({shape, flashUnitIndexNumber(unit.unitIndex()), unit.fullUnitId(true), related,
                           isPicture && unit.isUnitTypeDOrJ() && related.isEmpty()});
    }
    return members;
}

// Smart animations give their pictures no numbers, and copies that the user makes have those of others. Such ones count
// in the order in which they come in the show.
void sortFramesByIndex(_Slide& slide, std::vector<Member>& frames)
{
    // Holds for each shape the rank of its first effect in the main sequence; later effects of the
    // same shape don't change it.
    QHash<const Shape*, int> shown;
    for (const AnimationEffect* effect : slide.timeline().mainSequence().effects())
        if (!shown.contains(effect->target()))
            shown.insert(effect->target(), shown.size());
    // Numbers go first, then the rank in the show; what lacks either comes last in that respect.
    // Numbers 2, 0, 2 with ranks 5, 1, 3 give the third, the first, the second. Where both are
    // equal, the stable sort keeps the order of the shapes.
    const auto key = [&](const Member& member) {
        return std::pair(member.number > 0 ? member.number : INT_MAX, shown.value(&member.shape->api(), INT_MAX));
    };
    std::stable_sort(frames.begin(), frames.end(), [&](auto& a, auto& b) { return key(a) < key(b); });
}

// What has no place in a tag is told by where the frames stand.
FlashLayout layoutOfPlaces(const std::vector<Member>& frames)
{
    ShapeGeometries places(int(frames.size()));
    for (int i = 0; i < places.size(); ++i)
        readShapeGeometry(frames[size_t(i)].shape, &places[i]);
    // Two boxes lie on each other when their centres are less than half the smaller width and half
    // the smaller height apart. With widths of 400 and 300 that is less than 150 across. Only the
    // first two frames are compared, and a single one counts as a stack.
    const auto lieOnEachOther = [](const ShapeGeometry& a, const ShapeGeometry& b) {
        return std::abs(a.centreX - b.centreX) < std::min(a.width, b.width) / 2 &&
               std::abs(a.centreY - b.centreY) < std::min(a.height, b.height) / 2;
    };
    if (places.size() < 2 || lieOnEachOther(places[0], places[1]))
        return FlashLayout::Stack;
    return isColumn(geometryAlignmentClass(places)) ? FlashLayout::Column : FlashLayout::Row;
}

FlashLayout layoutOnRecord(const _Slide& slide)
{
    const QString text = const_cast<_Slide&>(slide).tags().value(FlashTag::layout);
    // A missing tag reads as 0 just as a stack's does, and only this flag tells them apart.
    // Whatever ends as Unknown is later judged by the places of the frames.
    bool isNumber = false;
    const int number = text.toInt(&isNumber);
    switch (number) {
    case 0:
        return isNumber ? FlashLayout::Stack : FlashLayout::Unknown;
    case 1:
    case 2:
    case 4:
        return FlashLayout(number);
    default:
        return FlashLayout::Unknown;
    }
}

} // namespace

bool isFlashPictureUnitType(const QString& unitType)
{
    const QStringList parts = unitType.split(QLatin1Char('_'));
    const int count = parts.size();
    // Only the last two parts are compared, but something must stand before them: "a_h_i" passes,
    // "h_i" doesn't.
    return count >= 3 && parts[count - 2] == QLatin1String("h") &&
           (parts[count - 1] == QLatin1String("i") || parts[count - 1] == QLatin1String("d"));
}

bool isPlainPicture(const drawing::AbstractShape& shape)
{
    return shape.isPicture() && !shape.hasMedia() && !isMediaShape(const_cast<drawing::AbstractShape*>(&shape));
}

// Looks for a single plain picture that covers at least nine tenths of the slide and is followed
// by a picture, a text or a group. Without such a follower the result is null, as the picture is
// then the content and not the ground. Hidden shapes don't count.
drawing::AbstractShape* groundPicture(_Slide& slide)
{
    constexpr double groundShare = 0.9;
    const QRectF page(QPointF(), slide.size());
    Shape* ground = nullptr;
    bool isCovered = false;
    for (Shape* shape : slide.shapes().range()) {
        // Only the part on the slide is measured, so a large picture that hangs far over the edge
        // can fall short of the share.
        const QRectF seen = shape->frame() & page;
        const bool isPicture = isPlainPicture(shape->drawing());
        if (shape->visible() != TriTrue)
            continue;
        if (isPicture && seen.width() * seen.height() >= groundShare * page.width() * page.height()) {
            if (ground || isFlashPictureModel(shape->tags().value(TagKey::diagramModelType)))
                return nullptr; // they take turns
            ground = shape;
        } else if (ground && (isPicture || shape->drawing().hasText() || shape->type() == ShapeType::Group)) {
            isCovered = true;
        }
    }
    return isCovered ? &ground->drawing() : nullptr;
}

Carousel readCarousel(_Slide* slide)
{
    if (!slide || slide->isFree())
        return {};
    return collectFlashPictureFrames(*slide, collectSlideShapes(slide->shapes(), Collect::TopLevel),
                                     layoutOnRecord(*slide));
}

Carousel collectFlashPictureFrames(_Slide& slide, const DrawingShapes& shapes, FlashLayout layout)
{
    std::vector<Member> frames = membersAmong(shapes);
    // The partitions are stable because the order of the shapes is the last resort when the frames
    // are sorted.
    const auto firstOther =
        std::stable_partition(frames.begin(), frames.end(), [](const Member& member) { return member.isFrame; });
    std::vector<Member> others(firstOther, frames.end());
    frames.erase(firstOther, frames.end());
    const auto firstSpare = std::stable_partition(
        frames.begin(), frames.end(), [](const Member& member) { return member.shape->api().visible() == TriTrue; });
    const std::vector<Member> spares(firstSpare, frames.end());
    frames.erase(firstSpare, frames.end());
    // Hidden frames alone make no carousel: the result is empty and has no spares either.
    if (frames.empty())
        return {};
    // This has to come before the carousel is filled. From here on a position in this list is the
    // same position in carousel.frames, and the handing out at the end relies on that.
    sortFramesByIndex(slide, frames);

    Carousel carousel{&slide, layout == FlashLayout::Unknown ? layoutOfPlaces(frames) : layout, {}, {}};
    for (const Member& member : frames) {
        // An id that is missing or already taken is replaced by one made from the place, so that
        // frameWithId() can tell the frames apart. If the third frame repeats the id of the first,
        // it becomes "frame_3_1".
        const bool isKnown = member.unitId.isEmpty() || frameWithId(carousel.frames, member.unitId) >= 0;
        const QString ownId = QStringLiteral("frame_%1_1").arg(carousel.frames.size() + 1);
        carousel.frames.append({isKnown ? ownId : member.unitId, 0, member.shape, {}});
    }
    for (const Member& member : spares) {
        // Spares count on behind the frames: after 3 frames come "spare_4_1" and "spare_5_1". The
        // count grows with each one that is added.
        const int number = carousel.count() + 1;
        carousel.spares.append({QStringLiteral("spare_%1_1").arg(number), number, member.shape, {}});
    }
    const QVector<int> played = playedFrames(carousel.layout, carousel.frames.size());
    // In a strip of 3 the middle frame gets 1, the left or upper one 2 and the last one 3.
    for (int i = 0; i < played.size(); ++i)
        carousel.frames[played[i]].playOrder = i + 1;

    // The number decides: copies may go on naming the frame that they were made from.
    for (const Member& other : others) {
        auto owner = std::find_if(frames.begin(), frames.end(), [&](const Member& frame) {
            // Without the check for 0, each shape without a number would go to the first frame
            // without one.
            return frame.number > 0 && frame.number == other.number;
        });
        if (owner == frames.end())
            owner = std::find_if(frames.begin(), frames.end(), [&](const Member& frame) {
                // This compares the id from the tags, not one that was made up above, since the
                // shapes can only name the former.
                return !frame.unitId.isEmpty() && frame.unitId == other.relateUnitId;
            });
        // A shape that matches no frame by number or id is left out of the carousel.
        if (owner != frames.end())
            carousel.frames[int(owner - frames.begin())].relatedShapes.push_back(other.shape);
    }
    return carousel;
}

// --- tags ---

namespace
{

HRESULT numberShape(drawing::AbstractShape& shape, int number)
{
    KPandoBeautifyTags tags(shape.api().tags());
    HRESULT code = writeUnitIndexTag(&shape, number);
    // The text has the form that flashUnitIndexNumber() reads: number 3 is written as "1_3_1" and
    // read as 3 again.
    if (failed(code)) // it had none
        code = tags.setValue(TagKey::unitIndex, QStringLiteral("1_%1_1").arg(number));
    if (succeeded(code) && failed(writeUnitIdTag(&shape, number)))
        code = tags.setValue(TagKey::unitId, KPandoBeautifyUnit(&shape.api()).fullUnitId());
    return code;
}

} // namespace

HRESULT numberFrames(const Carousel& carousel)
{
    for (int i = 0; i < carousel.frames.size(); ++i) {
        const FlashPictureFrame& frame = carousel.frames[i];
        HRESULT code = numberShape(*frame.pictureShape, i + 1);
        // The id is read only after the picture has been numbered, because that may have rewritten
        // it. The related shapes then name the new one; this link also keeps a small copy from
        // being read as a frame next time.
        const QString id = frame.pictureShape->api().tags().value(TagKey::unitId);
        for (drawing::AbstractShape* related : frame.relatedShapes) {
            if (succeeded(code))
                code = numberShape(*related, i + 1);
            if (succeeded(code))
                code = related->api().tags().add(TagKey::unitRelateUnitId, id);
        }
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT tagFrames(const Carousel& carousel, const QString& name, int value)
{
    for (drawing::AbstractShape* picture : carousel.pictures())
        if (const HRESULT code = picture->api().tags().add(name, QString::number(value)); failed(code))
            return code;
    return S_OK;
}

HRESULT setFrameRateTags(const Carousel& carousel, int rate)
{
    // The spares get no rate, since shapes() covers the frames alone.
    for (drawing::AbstractShape* shape : carousel.shapes())
        if (const HRESULT code = shape->api().tags().add(TagKey::flashPictureRate, QString::number(rate)); failed(code))
            return code;
    return S_OK;
}
