/*
 * Reads and writes how a shape's picture is cropped, in two views of the same four fractions:
 * points cut from each side, and a crop object with picture and frame sizes. Both end in
 * setSourceRectangle(), which checks the fractions and writes them to the fill. Neither class
 * keeps anything but the shape's pointer, so each read computes afresh from the fill and the
 * frame. cropToFill() and followFrame() derive a cut from proportions, the latter once the frame
 * already has its new size.
 */
#include "host/document/pictureformat.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <cmath>

using drawing::RelativeRectangle;

namespace
{

constexpr double smallestRest = 1e-4; // of a side that may be left after cutting

// Negative cuts pass, as they are margins. The finite test is needed for minus infinity, which
// would pass the comparison.
bool leavesSomething(double first, double second)
{
    return std::isfinite(first) && std::isfinite(second) && 1 - first - second >= smallestRest;
}

// One axis of the crop: a frame's side, the whole picture's side, and how far their centres lie apart.
struct Axis {
    double cutBefore = 0;
    double cutAfter = 0;

    // With a frame of 100, a picture of 200 and an offset of 10, the cuts are (50 - 10) / 200 =
    // 0.2 and 0.3; picture() and offset() turn them back into 200 and 10.
    static Axis of(double frame, double picture, double offset)
    {
        return {((picture - frame) / 2 - offset) / picture, ((picture - frame) / 2 + offset) / picture};
    }
    double picture(double frame) const { return frame / std::max(smallestRest, 1 - cutBefore - cutAfter); }
    double offset(double frame) const { return picture(frame) * (cutAfter - cutBefore) / 2; }
};

// What stands over where a picture covers its frame.
RelativeRectangle coveringCut(const QSizeF& picture, const QSizeF& frame)
{
    // A 400 x 300 picture on a 100 x 100 frame scales to 133.3 x 100, so 0.125 goes from the left
    // and the right and nothing from top and bottom. Both sizes must be non-empty, which the
    // callers check.
    const QSizeF covering = picture.scaled(frame, Qt::KeepAspectRatioByExpanding);
    const double sideways = std::max(0.0, 1 - frame.width() / covering.width()) / 2;
    const double upright = std::max(0.0, 1 - frame.height() / covering.height()) / 2;
    return {sideways, upright, sideways, upright};
}

bool areAlike(const RelativeRectangle& a, const RelativeRectangle& b)
{
    constexpr double same = 0.005; // of the picture
    return std::max({std::abs(a.left - b.left), std::abs(a.top - b.top), std::abs(a.right - b.right),
                     std::abs(a.bottom - b.bottom)}) < same;
}

} // namespace

// --- the automation face ---

bool PictureFormat::isNull() const
{
    return !m_shape || !m_shape->drawing().picture();
}

RelativeRectangle PictureFormat::sourceRectangle() const
{
    if (!m_shape)
        return {};
    const drawing::Fill picture = m_shape->drawing().picture();
    const RelativeRectangle& source = picture.sourceRectangle();
    const RelativeRectangle& inset = picture.stretchRectangle();
    if (inset.isNull())
        return source;
    // Insets of the shape say the same as a cut of the picture.
    const auto seen = [](double cut, double otherCut, double inset, double otherInset) {
        // Size of the whole picture in units of the frame. Insets of 0.1 on both sides of an uncut
        // picture give 0.8, so each side becomes 0 - 0.1 / 0.8 = -0.125, a margin.
        const double whole = (1 - inset - otherInset) / std::max(smallestRest, 1 - cut - otherCut);
        return whole == 0 ? cut : cut - inset / whole;
    };
    return {seen(source.left, source.right, inset.left, inset.right),
            seen(source.top, source.bottom, inset.top, inset.bottom),
            seen(source.right, source.left, inset.right, inset.left),
            seen(source.bottom, source.top, inset.bottom, inset.top)};
}

HRESULT PictureFormat::setSourceRectangle(const RelativeRectangle& fractions)
{
    if (!m_shape || m_shape->isFree())
        return E_FAIL;
    if (!leavesSomething(fractions.left, fractions.right) || !leavesSomething(fractions.top, fractions.bottom))
        return E_INVALIDARG;
    // isNull() is asked here because a shape without a picture can report the very rectangle that
    // is wanted.
    if (fractions == sourceRectangle())
        return isNull() ? E_FAIL : S_OK;
    drawing::Fill picture = m_shape->drawing().picture();
    if (!picture)
        return E_FAIL;
    picture.setSourceRectangle(fractions);
    // sourceRectangle() has already folded the insets into the fractions; left in place they would
    // count twice.
    picture.setStretchRectangle({});
    picture.setStretched(true);
    return m_shape->drawing().setPicture(picture);
}

QSizeF PictureFormat::naturalSize() const
{
    const drawing::PictureAtomPtr atom = this->atom();
    return atom ? atom->naturalSize() : QSizeF(0, 0);
}

drawing::PictureAtomPtr PictureFormat::atom() const
{
    return m_shape ? m_shape->drawing().picture().blip().blipAtom() : nullptr;
}

float PictureFormat::cropLeft() const
{
    return float(sourceRectangle().left * naturalSize().width());
}

float PictureFormat::cropTop() const
{
    return float(sourceRectangle().top * naturalSize().height());
}

float PictureFormat::cropRight() const
{
    return float(sourceRectangle().right * naturalSize().width());
}

float PictureFormat::cropBottom() const
{
    return float(sourceRectangle().bottom * naturalSize().height());
}

HRESULT PictureFormat::setCrop(double RelativeRectangle::*side, double natural, float points)
{
    if (isNull() || natural <= 0)
        return E_FAIL;
    RelativeRectangle fractions = sourceRectangle();
    // Compared as float, the type the getters return, so that writing back a value just read
    // changes nothing.
    if (float(fractions.*side * natural) == points)
        return S_OK;
    fractions.*side = points / natural;
    return setSourceRectangle(fractions);
}

HRESULT PictureFormat::setCropLeft(float points)
{
    return setCrop(&RelativeRectangle::left, naturalSize().width(), points);
}

HRESULT PictureFormat::setCropTop(float points)
{
    return setCrop(&RelativeRectangle::top, naturalSize().height(), points);
}

HRESULT PictureFormat::setCropRight(float points)
{
    return setCrop(&RelativeRectangle::right, naturalSize().width(), points);
}

HRESULT PictureFormat::setCropBottom(float points)
{
    return setCrop(&RelativeRectangle::bottom, naturalSize().height(), points);
}

HRESULT PictureFormat::replace(const QString& path)
{
    const drawing::PictureAtomPtr atom = drawing::PictureAtom::fromFile(path);
    return atom && !atom->image().isNull() ? replace(atom) : E_INVALIDARG;
}

HRESULT PictureFormat::replace(const drawing::PictureAtomPtr& atom)
{
    return m_shape ? m_shape->drawing().setPicID(atom) : E_FAIL;
}

// Depends only on natural size and frame, so an earlier crop is overwritten.
HRESULT PictureFormat::cropToFill()
{
    const QSizeF natural = naturalSize();
    if (isNull() || natural.isEmpty())
        return E_FAIL;
    const QSizeF frame = m_shape->frame().size();
    if (frame.isEmpty())
        return E_FAIL;
    return setSourceRectangle(coveringCut(natural, frame));
}

HRESULT PictureFormat::followFrame(const QSizeF& former)
{
    const QSizeF natural = naturalSize(), frame = isNull() ? QSizeF() : m_shape->frame().size();
    // Also leaves when the proportions stayed the same, since the fractions then still fit.
    if (natural.isEmpty() || former.isEmpty() || frame.isEmpty() || areAlike(coveringCut(former, frame), {}))
        return S_FALSE;
    const RelativeRectangle present = sourceRectangle();
    // The present cut is just what covering the former frame took, so it is worked out anew and
    // can also shrink.
    if (areAlike(present, coveringCut(natural, former)))
        return cropToFill();
    // A frame going from 200 x 100 to 100 x 100 cuts 0.25 from both sides of what is seen. With
    // 0.2 already cut at the left, 0.8 is seen, so left becomes 0.2 + 0.25 * 0.8 = 0.4 and right
    // 0.2.
    const RelativeRectangle more = coveringCut(former, frame); // of what is seen
    const double width = 1 - present.left - present.right, height = 1 - present.top - present.bottom;
    return setSourceRectangle({present.left + more.left * width, present.top + more.top * height,
                               present.right + more.right * width, present.bottom + more.bottom * height});
}

// --- the crop object ---

bool PictureCrop::isNull() const
{
    return PictureFormat(m_shape).isNull();
}

CropState PictureCrop::state() const
{
    if (isNull())
        return {};
    const QRectF frame = m_shape->frame();
    const RelativeRectangle cut = PictureFormat(m_shape).sourceRectangle();
    const Axis x{cut.left, cut.right};
    const Axis y{cut.top, cut.bottom};
    return {float(x.offset(frame.width())),
            float(y.offset(frame.height())),
            float(x.picture(frame.width())),
            float(y.picture(frame.height())),
            float(frame.width()),
            float(frame.height()),
            float(frame.x()),
            float(frame.y())};
}

HRESULT PictureCrop::setState(const CropState& state)
{
    if (isNull())
        return E_FAIL;
    if (state == this->state())
        return S_OK;
    // Written as negations so that NaN is refused too.
    if (!(state.pictureWidth > 0) || !(state.pictureHeight > 0) || !(state.frameWidth > 0) || !(state.frameHeight > 0))
        return E_INVALIDARG;
    const Axis x = Axis::of(state.frameWidth, state.pictureWidth, state.pictureOffsetX);
    const Axis y = Axis::of(state.frameHeight, state.pictureHeight, state.pictureOffsetY);
    // Frame and cut go into one change. The cuts were computed from the wanted state beforehand,
    // so setting the frame first doesn't alter them.
    return m_shape->presentation().transactionTool().change([&] {
        const HRESULT code = m_shape->setFrame({state.frameLeft, state.frameTop, state.frameWidth, state.frameHeight});
        if (failed(code))
            return code;
        return PictureFormat(m_shape).setSourceRectangle({x.cutBefore, y.cutBefore, x.cutAfter, y.cutAfter});
    });
}

// Reads the whole state, swaps one value and writes it back. Widening a frame from 100 to 150 over
// a centred picture of 200 thus lowers the cuts from 0.25 to 0.125 and keeps the picture's size.
HRESULT PictureCrop::setOne(float CropState::*member, float points)
{
    CropState state = this->state();
    state.*member = points;
    return setState(state);
}

HRESULT PictureCrop::setPictureOffsetX(float points)
{
    return setOne(&CropState::pictureOffsetX, points);
}

HRESULT PictureCrop::setPictureOffsetY(float points)
{
    return setOne(&CropState::pictureOffsetY, points);
}

HRESULT PictureCrop::setPictureWidth(float points)
{
    return setOne(&CropState::pictureWidth, points);
}

HRESULT PictureCrop::setPictureHeight(float points)
{
    return setOne(&CropState::pictureHeight, points);
}

HRESULT PictureCrop::setFrameWidth(float points)
{
    return setOne(&CropState::frameWidth, points);
}

HRESULT PictureCrop::setFrameHeight(float points)
{
    return setOne(&CropState::frameHeight, points);
}

// The offset counts from the frame's centre, so the picture moves along and the fractions stay.
HRESULT PictureCrop::setFrameLeft(float points)
{
    return setOne(&CropState::frameLeft, points);
}

HRESULT PictureCrop::setFrameTop(float points)
{
    return setOne(&CropState::frameTop, points);
}
