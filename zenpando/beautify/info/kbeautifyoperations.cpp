// The object's life, and the recognition in force.
#include "zenpando/beautify/info/kbeautifyoperations.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/slide_rec_data.h"

#include "host/addons/runatload.h"

#include <QJsonArray>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString markType = QStringLiteral("type");

// Its constructor runs when the static handIn below is initialised and registers two functions
// with runAtLoad. The second undoes the first and also takes the recognition store out of force.
struct HandIn {
    HandIn()
    {
        runAtLoad([] { setBeautifyOperations(&KBeautifyOperations::instance()); },
                  [] {
                      setBeautifyOperations(nullptr);
                      swapRecognitionStore(nullptr);
                  });
    }
};
const HandIn handIn;

// A mark other than the two named ones acts just on a unit of type "i", which becomes "d". A unit
// of type "j" or "h" keeps its type under such a mark.
void applyShapeTypeMark(QMap<QString, QString>& tags, const QString& type)
{
    if (type == QLatin1String("logo"))
        tags.insert(TagKey::unitType, QStringLiteral("j"));
    else if (type == QLatin1String("decoration"))
        tags.insert(TagKey::unitType, QStringLiteral("i"));
    else if (tags.value(TagKey::unitType) == QLatin1String("i"))
        tags.insert(TagKey::unitType, QStringLiteral("d"));
}

void giveTypeToMarks(const BeautifyUnitExtInfo& unit, QVariantMap& marks)
{
    for (const int shapeId : unit.shapeIds) {
        // operator[] adds an entry for a shape that has none. The map is taken out, changed and
        // put back, so that other keys of an existing mark survive.
        QVariant& entry = marks[QString::number(shapeId)];
        QVariantMap mark = entry.toMap();
        mark.insert(markType, unit.pictureType);
        entry = mark;
    }
}

bool takeTypeFromMarks(BeautifyUnitExtInfo& unit, const QVariantMap& marks)
{
    // The first shape with an entry decides for the whole unit. If that entry has no "type", later
    // shapes aren't asked and the unit counts as unmarked.
    const auto marked = std::find_if(unit.shapeIds.cbegin(), unit.shapeIds.cend(),
                                     [&](int shapeId) { return marks.contains(QString::number(shapeId)); });
    if (marked == unit.shapeIds.cend())
        return false;
    const QVariantMap mark = marks.value(QString::number(*marked)).toMap();
    if (!mark.contains(markType))
        return false;
    applyShapeTypeMark(unit.tags, mark.value(markType).toString());
    return true;
}

// Marks are written while the units are walked, so a unit without pictureType can take what an
// earlier unit gave for the same shape id. The result tells of units alone: marks may have changed
// though it is false.
bool applyShapeTypeMarksToRecord(QVariantMap& marks, SlideRecUnit& reading)
{
    bool changed = false;
    for (BeautifyUnitExtInfo& unit : reading.units) {
        if (unit.pictureType.isEmpty())
            changed |= takeTypeFromMarks(unit, marks);
        else
            giveTypeToMarks(unit, marks);
    }
    return changed;
}

} // namespace

KBeautifyOperations& KBeautifyOperations::instance()
{
    static KBeautifyOperations operations;
    return operations;
}

HRESULT KBeautifyOperations::storeStructureRecognition(_Slide* slide, const QJsonArray& readings)
{
    // Checked before the store is touched, so a failed call leaves the former readings in force.
    if (!slide || readings.isEmpty())
        return E_FAIL;
    if (!recognitionStore())
        swapRecognitionStore(std::make_shared<SlideRecContext>());
    recognitionStore()->reset(false);
    recognitionStore()->loadShapes(*slide, readings);
    return S_OK;
}

void KBeautifyOperations::resetRecognitionStore(bool keepsNormalReading)
{
    if (const RecognitionStore store = recognitionStore())
        store->reset(keepsNormalReading);
}

HRESULT KBeautifyOperations::selectRecognizedSlide(int reading)
{
    const RecognitionStore store = recognitionStore();
    if (!store)
        return E_FAIL;
    store->setCurrentUnit(reading);
    return S_OK;
}

void KBeautifyOperations::exportSlideRecData(QJsonObject& request) const
{
    if (const RecognitionStore store = recognitionStore())
        writeSlideRecData(*store, request);
}

bool KBeautifyOperations::applyShapeTypeMarks(QVariantMap& marks)
{
    // The work is done on a separate list, which goes back into the store just when a unit took a
    // mark.
    QVector<SlideRecUnit> readings = currentRecognition().readings();
    bool changed = false;
    for (SlideRecUnit& reading : readings)
        changed |= applyShapeTypeMarksToRecord(marks, reading);
    if (changed)
        recognitionStore()->setReadings(readings);
    return changed;
}
