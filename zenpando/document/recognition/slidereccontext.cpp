/*
 * Holds the readings of one slide and answers questions about its shapes from them. The current
 * and the normal reading are kept as positions in m_readings, so whatever changes that list has to
 * keep both in range. Queries by slide id first compare it with the stored one and answer empty
 * for another slide. The presentation is a plain pointer, guarded by a weak reference to its life,
 * so go through presentation() or slide() to use it.
 */
#include "zenpando/document/recognition/slidereccontext.h"

#include "zenpando/document/recognition/recognition_answer.h"

#include "host/document/presentation.h"

#include <QJsonArray>
#include <QJsonObject>

#include <algorithm>

// Counts just units that consist of a single shape. Units with {4}, {4} and {4, 5} give {4}: the
// first puts 4 into seen, the second into shared, and the third is skipped.
QSet<int> SlideRecUnit::sharedShapes() const
{
    QSet<int> seen;
    QSet<int> shared;
    for (const BeautifyUnitExtInfo& unit : units) {
        if (unit.shapeIds.size() != 1)
            continue;
        const int id = unit.shapeIds.front();
        (seen.contains(id) ? shared : seen).insert(id);
    }
    return shared;
}

const BeautifyUnitExtInfo* SlideRecUnit::unitWithShape(int shapeId) const
{
    const auto found =
        std::find_if(units.begin(), units.end(), [&](const auto& unit) { return unit.shapeIds.contains(shapeId); });
    return found == units.end() ? nullptr : &*found;
}

void SlideRecContext::loadShapes(_Slide& slide, const QJsonArray& readings)
{
    setSlide(slide.id(), &slide.presentation());
    for (int i = 0; i < readings.size(); ++i) {
        SlideRecUnitInfo info = parseRecognizedSlideShapes(readings[i].toObject(), slide);
        // The index is the place in this answer, while m_normalIndex below is a position in
        // m_readings. They differ when readings were there before: with two present, the first new
        // one has index 0 at position 2.
        info.unit.index = i;
        // The first type found stays, also over later calls, until the whole object is reset.
        if (m_slideType.isEmpty() && info.unit.recType != QLatin1String("old"))
            m_slideType = info.slideType;
        // Taken before the append, so the size is the position that this reading is about to get.
        // With several normal readings the last one counts.
        if (info.unit.recType == QLatin1String("normal"))
            m_normalIndex = m_readings.size();
        m_readings.append(info.unit);
    }
}

void SlideRecContext::setSlide(int slideId, _Presentation* presentation)
{
    m_slideId = slideId;
    m_presentation = presentation;
    // Without a presentation the life stays empty, which counts as expired, so presentation()
    // answers null.
    m_presentationLife.reset();
    if (presentation)
        m_presentationLife = presentation->transactionTool().life();
}

void SlideRecContext::reset(bool keepsNormalUnit)
{
    if (!keepsNormalUnit) {
        *this = {};
        return;
    }
    // The kept reading moves to the front: from position 2 it goes to 0. Slide and slide type
    // stay.
    const bool hasNormal = m_normalIndex != -1;
    m_readings = hasNormal ? m_readings.mid(m_normalIndex, 1) : QVector<SlideRecUnit>();
    m_normalIndex = hasNormal ? 0 : -1;
    m_currentIndex = 0;
}

void SlideRecContext::setReadings(const QVector<SlideRecUnit>& readings)
{
    m_readings = readings;
    // The normal reading is remembered by position alone, so a new list should have it at the same
    // place.
    if (m_normalIndex >= m_readings.size())
        m_normalIndex = -1;
    setCurrentUnit(m_currentIndex);
}

_Presentation* SlideRecContext::presentation() const
{
    return m_presentationLife.expired() ? nullptr : m_presentation;
}

_Slide* SlideRecContext::slide() const
{
    return presentation() ? m_presentation->findSlideById(m_slideId) : nullptr;
}

bool SlideRecContext::speaksOf(const _Slide& slide) const
{
    // A closed presentation doesn't match any slide, since presentation() is null then, while one
    // that was not given at all leaves the id to decide.
    return isOf(slide.id()) && (!m_presentation || presentation() == &slide.presentation());
}

void SlideRecContext::setCurrentUnit(int index)
{
    m_currentIndex = index >= 0 && index < m_readings.size() ? index : 0;
}

const SlideRecUnit& SlideRecContext::currentUnit() const
{
    // Gives the reference something to point to when there are no readings.
    static const SlideRecUnit none;
    return m_readings.isEmpty() ? none : m_readings[m_currentIndex];
}

bool SlideRecContext::hasShapeInCurrentUnit(int slideId, int shapeId) const
{
    return isOf(slideId) && currentUnit().unitWithShape(shapeId);
}

QString SlideRecContext::tagValueForShape(int slideId, int shapeId, const QString& key, bool fromNormalUnit) const
{
    if (!isOf(slideId))
        return {};
    const bool isNormal = fromNormalUnit && m_normalIndex != -1;
    const SlideRecUnit& reading = isNormal ? m_readings[m_normalIndex] : currentUnit();
    const BeautifyUnitExtInfo* unit = reading.unitWithShape(shapeId);
    return unit ? unit->tags.value(key) : QString();
}

QStringList SlideRecContext::tagValuesForShape(int slideId, int shapeId, const QString& key) const
{
    QStringList values;
    if (!isOf(slideId) || key.isEmpty())
        return values;
    // One value for each reading that has the shape, empty if its unit lacks the key.
    for (const SlideRecUnit& reading : m_readings)
        if (const BeautifyUnitExtInfo* unit = reading.unitWithShape(shapeId))
            values.append(unit->tags.value(key));
    return values;
}

QString SlideRecContext::slideType(int slideId) const
{
    return isOf(slideId) ? m_slideType : QString();
}
