#include "service/matching/planner.h"

#include "service/matching/fitting/collagefit.h"
#include "service/matching/fitting/objectfit.h"
#include "service/matching/suiting.h"
#include "service/package/geometry.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double captionLetters = 14;  // points, on a slide of the usual size
constexpr double mostCutInTurns = 0.4; // of a picture

} // namespace

QVector<Place> Planner::objectPlaces() const
{
    QVector<Place> places;
    for (const Place& place : m_design.places)
        if (place.isObject())
            places += placed(place);
    std::sort(places.begin(), places.end(), [](auto& a, auto& b) { return a.index.toInt() < b.index.toInt(); });
    for (Place& place : places)
        place.box = place.bleeds ? place.box : clearOfFixed(place.box);
    if (places.size() != 1 || m_reading.objects.size() == 1)
        return places;
    const Place one = places.takeFirst();
    for (const QRectF& box : divideAmong(m_content, m_reading, one.box, 1.5 * gap * m_scale)) {
        places += one;
        places.last().box = box;
        places.last().index = QString::number(places.size());
    }
    return places;
}

bool Planner::planObjects()
{
    if (isCollage(m_design))
        return planCollage();
    if (isCarousel(m_design))
        return planCarousel();
    const QVector<Place> places = m_reading.objects.isEmpty() ? QVector<Place>() : objectPlaces();
    if (places.size() < m_reading.objects.size())
        return false;
    for (int i = 0; i < m_reading.objects.size(); ++i) {
        Place place = places[i];
        PlannedText caption{newPlace("caption", "4", captionLetters, place.box),
                            plainParagraphs(m_reading.objects[i].caption)};
        // Below a table it is a note, and begins where the cells' words do.
        const bool isNote = kindOf(m_content, m_reading.objects[i]) == Kind::Table;
        const double above = (isNote ? gap : gap / 2) * m_scale;
        caption.place.align = !isNote ? "ctr" : m_plan.mirror ? "r" : "l";
        caption.place.box.setHeight(place.box.height() * 0.2);
        const bool hasCaption = !caption.paragraphs.isEmpty();
        if (hasCaption && (place.bleeds || !m_fitter.fit({&caption})))
            return false;
        place.box.setHeight(place.box.height() - (hasCaption ? caption.height + above : 0));

        const std::optional<PlannedObject> object = fitObject(m_content, m_reading, i, place, m_stage, m_measure);
        if (!object || !judgeObject(*object))
            return false;
        m_plan.objects += *object;
        const double beside = isNote && object->table ? object->table->padding.width() : 0;
        caption.place.box = {place.box.left() + beside, object->box.bottom() + above - 2,
                             place.box.width() - 2 * beside, caption.height + 2};
        if (hasCaption)
            m_plan.texts += caption;
    }
    evenOut();
    return true;
}

// Pictures that were of one size still are.
void Planner::evenOut()
{
    constexpr double same = 0.03;
    const auto sizeOf = [&](const PlannedObject& one) { return m_reading.objects[one.object].box.size(); };
    const auto areAlike = [&](const PlannedObject& one, const PlannedObject& other) {
        const QSizeF a = sizeOf(one), b = sizeOf(other);
        return kindOf(m_content, m_reading.objects[one.object]) == Kind::Picture &&
               kindOf(m_content, m_reading.objects[other.object]) == Kind::Picture && !one.isCropped &&
               !other.isCropped && std::abs(a.width() - b.width()) < same * a.width() &&
               std::abs(a.height() - b.height()) < same * a.height();
    };
    const QVector<PlannedObject> all = m_plan.objects;
    for (PlannedObject& one : m_plan.objects)
        for (const PlannedObject& other : all)
            if (areAlike(one, other) && other.box.width() < one.box.width())
                one.box = centredIn(one.box, other.box.size());
}

bool Planner::planCollage()
{
    constexpr double leastOfPage = 0.1;
    Place place = placed(*m_design.place("object"));
    place.box = clearOfFixed(place.box);
    if (areaOf(place.box) < leastOfPage * m_content.size.width() * m_content.size.height())
        return false;
    m_plan.collage = fitCollage(m_content, m_reading, place, m_stage, m_plan.objects);
    double filled = 0;
    for (const PlannedObject& object : qAsConst(m_plan.objects))
        filled += areaOf(object.box) / areaOf(place.box);
    m_plan.merit -= 0.3 * std::max(0.0, 0.9 - filled);
    return m_plan.collage.has_value();
}

// All pictures share the place, in the form that most of them have. What would lose too much is shown whole.
bool Planner::planCarousel()
{
    constexpr double narrowest = 0.75;
    constexpr double widest = 2;
    constexpr double leastOfPage = 0.12;
    Place place = placed(*m_design.place("object"));
    place.box = clearOfFixed(place.box);
    QVector<double> forms;
    for (const SlideObject& object : m_reading.objects)
        forms += object.box.width() / std::max(1.0, object.box.height());
    std::sort(forms.begin(), forms.end());
    const double form = std::clamp(forms[forms.size() / 2], narrowest, widest);
    const QRectF frame = centredIn(place.box, QSizeF(form, 1).scaled(place.box.size(), Qt::KeepAspectRatio));
    if (areaOf(frame) < leastOfPage * m_content.size.width() * m_content.size.height())
        return false;
    m_plan.merit -= 0.3 * std::max(0.0, 0.9 - areaOf(frame) / areaOf(place.box));
    place.box = frame;
    for (int i = 0; i < m_reading.objects.size(); ++i) {
        const SlideObject& object = m_reading.objects[i];
        const double own = object.box.width() / std::max(1.0, object.box.height());
        const bool isCut =
            m_stage.croppable.contains(object.shapes.first()) && std::min(own / form, form / own) > 1 - mostCutInTurns;
        place.index = QString("1_%1_1").arg(i + 1);
        const QSizeF size = isCut ? frame.size() : object.box.size().scaled(frame.size(), Qt::KeepAspectRatio);
        m_plan.objects += PlannedObject{place, i, centredIn(frame, size), isCut, {}, false};
    }
    return true;
}

bool Planner::judgeObject(const PlannedObject& object)
{
    const double weight = 1.0 / m_reading.objects.size();
    const double filled = areaOf(object.box) / areaOf(object.place.box);
    const double scale = std::sqrt(areaOf(object.box) / std::max(1.0, areaOf(m_reading.objects[object.object].box)));
    constexpr double ofBrokenRows = 0.15; // with one more line each
    const double least = object.place.bleeds ? 0.97 : m_design.arrangement == "picture-band" ? 0.85 : 0;
    if (filled < least && !m_reading.isCover())
        return false;
    if (object.table)
        m_plan.merit -= weight * (0.05 * std::max(0.0, 15 - object.table->size / m_scale) +
                                  ofBrokenRows * object.table->broken / object.table->heights.size());
    else if (!object.isCropped && !m_reading.isCover())
        m_plan.merit -= weight * std::max(0.0, 0.95 - scale);
    m_plan.merit -= weight * (object.place.fit == "fill" ? 0.6 : 0.25) * std::max(0.0, 0.9 - filled);
    if (object.place.fit == "contain" && m_stage.croppable.contains(m_reading.objects[object.object].shapes.first()) &&
        !m_reading.items.isEmpty())
        m_plan.merit -= weight * 0.2; // there are designs for photos
    return true;
}
