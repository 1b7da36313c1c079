// Units as a recognition sees them, for slides whose shapes have no tags yet.
#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct UnitToCome {
    // Points into the reading's units, so the reading must outlive the list.
    const BeautifyUnitExtInfo* info;
    ExtInfoState state;
    Shape* shape; // only of units that have it for themselves
    QString type;
    QString index;
};

// Units without a type or without shape ids are left out, and so is a single unshared shape that
// the slide doesn't have. A unit with ids 4 and 5 comes as SeveralShapes; one with id 4 alone
// comes as PartOfShape when 4 is shared, else as OneShape.
std::vector<UnitToCome> unitsToCome(const SlideRecUnit& reading, const Shapes& shapes)
{
    std::vector<UnitToCome> found;
    const QSet<int> shared = reading.sharedShapes();
    for (const BeautifyUnitExtInfo& info : reading.units) {
        const QString type = info.tags.value(TagKey::unitType);
        if (type.isEmpty() || info.shapeIds.isEmpty())
            continue;
        const int shapeId = info.shapeIds.front();
        ExtInfoState state = ExtInfoState::OneShape;
        if (info.shapeIds.size() > 1)
            state = ExtInfoState::SeveralShapes;
        else if (shared.contains(shapeId))
            state = ExtInfoState::PartOfShape;
        // Units that share a shape would otherwise read and write the same tags.
        Shape* shape = state == ExtInfoState::OneShape ? shapes.findById(shapeId) : nullptr;
        if (shape || state != ExtInfoState::OneShape)
            found.push_back({&info, state, shape, type, info.tags.value(TagKey::unitIndex)});
    }
    return found;
}

// A unit that belongs to another one brings it to its own place; what stood there goes to the other's old place.
void bringRelatedTogether(std::vector<UnitToCome>& units)
{
    // Take a unit at index 2 that relates to the shape of an a unit at index 3: the a unit at 2
    // gets 3, and the related one gets 2. Only first shape ids are compared; unitsToCome() has
    // made sure that there is one.
    for (const UnitToCome& unit : units) {
        const int relatedShape = unit.info->tags.value(TagKey::unitRelateUnitId).toInt();
        // toInt() answers 0 for a missing tag or one that is no number.
        if (relatedShape == 0)
            continue;
        const auto related = std::find_if(units.begin(), units.end(), [&](const UnitToCome& other) {
            return &other != &unit && other.info->shapeIds.front() == relatedShape;
        });
        if (related == units.end())
            continue;
        const auto inItsPlace = std::find_if(units.begin(), units.end(), [&](const UnitToCome& other) {
            return other.type == related->type && other.index == unit.index;
        });
        // A copy, because the unit found in this place can be this very unit when both have one
        // type; the next assignment would then change unit.index.
        const QString place = unit.index;
        if (inItsPlace != units.end())
            inItsPlace->index = related->index;
        related->index = place;
    }
}

// A unit reads null texts from its shape's tags, and those may tell of a design that is gone.
QString known(const QString& text)
{
    return text.isNull() ? QString(QLatin1String("")) : text;
}

} // namespace

void KBeautifySlide::refreshUnits()
{
    const SlideRecContext& recognition = currentRecognition();
    if (!m_slide || recognition.readings().isEmpty() || !recognition.speaksOf(*m_slide)) {
        buildUnits();
        return;
    }
    clear();
    collectSlideShapes();
    std::vector<UnitToCome> units = unitsToCome(recognition.currentUnit(), m_slide->shapes());
    bringRelatedTogether(units);
    for (const UnitToCome& found : units) {
        UnitIdentity identity{found.type, known(found.index)};
        // The same three values for every unit make them parts of one diagram. Empty rather than
        // null, they also keep old tags on the shapes from splitting it.
        identity.templateCategory = identity.templateIndex = identity.diagramGroupCode = known({});
        identity.unitId = QString::number(recognition.slideId());
        identity.diagramModelType = known(found.info->tags.value(TagKey::diagramModelType));
        KPandoBeautifyUnit& unit = createUnitForShape(found.shape, identity);
        unit.setTextSubtype(found.info->tags.value(TagKey::unitTextSubType));
        unit.setExtInfo(*found.info, found.state);
    }
}

KPandoBeautifyUnit* KBeautifySlide::addStoreUnits(Shape* shape)
{
    IBeautifyOperations* operations = beautifyOperations();
    if (!shape || !operations)
        return nullptr;
    const KPandoBeautifyUnit* first = nullptr;
    for (std::unique_ptr<KPandoBeautifyUnit>& unit : operations->buildVirtualUnits(*shape)) {
        const KPandoBeautifyUnit& added = addUnit(std::move(unit));
        first = first ? first : &added;
    }
    // Collected only now, as adding a unit can create its parents. Without a first unit the list
    // stays empty, so the search below never touches the null pointer.
    const std::vector<KPandoBeautifyUnit*> diagrams =
        first ? collectGraphicUnits() : std::vector<KPandoBeautifyUnit*>();
    const auto found = std::find_if(diagrams.begin(), diagrams.end(), [&](const KPandoBeautifyUnit* diagram) {
        return diagram->diagramGroupCode() == first->diagramGroupCode();
    });
    return found == diagrams.end() ? nullptr : *found;
}
