/*
 * Weighs how much of a photo would still be seen in a frame of another form, and puts the photo
 * there. The subject is looked up once, when the object is made, and both the tests and the
 * cropping rely on it. fill() does not ask shareKept() itself, so callers have to do that first.
 */
#include "service/composing/rearranging/photo_crop.h"

#include "service/composing/setting/objects.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/sight.h"

PhotoCrop::PhotoCrop(Drawing& drawing, int photo)
    : m_drawing(drawing)
    , m_photo(photo)
    , m_subject(drawing.order.subjectOf(drawing.at(photo)))
{
}

bool PhotoCrop::isPhoto() const
{
    return isPlain() && (mayBeCropped(m_subject.kind) || showsPeople(m_subject.kind)) &&
           !m_subject.edges.ground.isValid();
}

bool PhotoCrop::hasEdges() const
{
    return isPhoto() || (isPlain() && !m_drawing.melts(m_photo));
}

bool PhotoCrop::isPlain() const
{
    const pugi::xml_node look = shownForm(photo().node).child("p:spPr");
    return is(photo().node, "p:pic") && photo().rotation == 0 && !m_subject.isSeeThrough &&
           m_subject.edges.hasCorners && QString(look.child("a:prstGeom").attribute("prst").value()) == "rect";
}

double PhotoCrop::shareKept(const QSizeF& frame) const
{
    constexpr double least = 0.85, mostGrown = 2.2, ofPeople = 0.75;
    constexpr double scene = 0.9; // nothing stands out where all of it does
    const double by = (frame.width() / frame.height()) / (photo().box.width() / photo().box.height());
    const double kept = std::min(by, 1 / by);
    // `by` above 1 means a flatter frame, which costs height, so the subject's height has to fit;
    // otherwise its width does. A photo of 400 by 300 in a frame of 360 by 300 keeps 1.2 / 1.333 =
    // 0.9: a thing may then take up 0.9 of the photo's width, while people count with three
    // quarters of theirs.
    const double needed = areaOf(m_subject.box) > scene ? least
                          : by >= 1                     ? m_subject.box.height()
                          : showsPeople(m_subject.kind) ? ofPeople * m_subject.box.width()
                                                        : m_subject.box.width();
    const bool suits =
        kept > wholePhoto || (isPhoto() && m_drawing.order.mayCrop(photo()) && kept > least && kept >= needed);
    // Even a photo that loses nothing is refused where the frame is 2.2 times as high as its
    // former box, or higher.
    return suits && frame.height() < mostGrown * photo().box.height() ? kept : 0;
}

void PhotoCrop::fill(const QRectF& frame)
{
    m_drawing.boxes[m_photo] = frame;
    cropInto(photo(), frame, m_subject.box);
    m_drawing.shown += m_photo;
}
