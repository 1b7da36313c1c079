/*
 * Owns units and joins them into a tree by their types and indexes. addUnit() first gives a unit
 * an index that no rival has, then stores it, then looks for its parent; a missing parent is made
 * from the child and goes through addUnit() itself, so the tree grows upwards. Diagrams whose
 * first number had to move are remembered in m_renumberedHeads, and elements that come later
 * follow them. The searches run over the flat list in the order of adding.
 */
#include "zenpando/document/units/kbeautifyunitroot.h"

#include <QHash>
#include <QStringList>

#include <algorithm>
#include <limits>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Templates need five levels at most; a broken file must not build a tower of parents.
constexpr int deepestPath = 16;

bool areOfOneDiagram(const KPandoBeautifyUnit& a, const KPandoBeautifyUnit& b)
{
    return a.templateIndex() == b.templateIndex() && a.diagramGroupCode() == b.diagramGroupCode() &&
           a.templateCategory() == b.templateCategory();
}

// Without copies: each new unit is compared with all others.
QStringRef pathAbove(const QString& path)
{
    // "l_h_t" gives "l_h" and "a" nothing; leftRef(-1) would be the whole text. The result points
    // into path, which must stay alive and unchanged meanwhile.
    return path.leftRef(std::max(0, path.lastIndexOf(QLatin1Char('_'))));
}

// Units that must not have the same index as a new one.
enum class Rival {
    None,
    Twin,       // the same item of the same diagram
    ForeignHead // another diagram of the kind that the new unit belongs to
};

// For a new l_h_t, an l_h_t of the same diagram is a twin and the l of another diagram a foreign
// head. An l_h_t of another diagram is no rival, as the heads keep the two apart.
Rival rivalOf(const KPandoBeautifyUnit& unit, const QString& prefix, const KPandoBeautifyUnit& other)
{
    const bool isOfOneType = other.unitType() == unit.unitType();
    if (!isOfOneType && other.unitType() != prefix)
        return Rival::None;
    if (areOfOneDiagram(other, unit))
        return isOfOneType ? Rival::Twin : Rival::None;
    return other.unitType() == prefix ? Rival::ForeignHead : Rival::None;
}

// Which indexes are taken, and by which unit first.
class TakenIndexes
{
public:
    // Larger than any position, so a free index never wins when two positions are compared.
    static constexpr int free = std::numeric_limits<int>::max();

    void add(const QString& index, int position)
    {
        if (!m_positions.contains(index))
            m_positions.insert(index, position);
    }
    int positionOf(const QString& index) const { return m_positions.value(index, free); }

private:
    QHash<QString, int> m_positions;
};

} // namespace

KBeautifyUnitRoot::KBeautifyUnitRoot(Use use)
    : m_use(use)
{
}

KBeautifyUnitRoot::~KBeautifyUnitRoot() = default;

void KBeautifyUnitRoot::clear()
{
    // These are plain pointers to units that m_units owns, so they have to go with them.
    m_renumberedHeads.clear();
    m_letterCounts.clear();
    m_units.clear();
}

KPandoBeautifyUnit& KBeautifyUnitRoot::addUnit(std::unique_ptr<KPandoBeautifyUnit> unit)
{
    KPandoBeautifyUnit& added = *unit;
    // Before the unit is stored, or it would meet itself as its own twin. The parent is sought
    // later, with the final index.
    registerUnit(added);
    m_units.push_back(std::move(unit));
    attachToParent(added);
    return added;
}

void KBeautifyUnitRoot::removeTopUnit(const KPandoBeautifyUnit& unit)
{
    // The unit must be stored here and have no parent, as only such units are in this count. The
    // reference is dead after the erase.
    --m_letterCounts[unit.unitTypeLetter()];
    m_units.erase(std::find_if(m_units.begin(), m_units.end(), [&](const auto& one) { return one.get() == &unit; }));
}

// Two copies of one shape must not be one item, and two diagrams of one kind not one diagram.
void KBeautifyUnitRoot::registerUnit(KPandoBeautifyUnit& unit)
{
    QString index = unit.unitIndex();
    const QString prefix = unit.unitTypePrefix();

    const KPandoBeautifyUnit* head = nullptr;
    // Containers are left out because createParentUnit() gives them the child's index, which has
    // moved already: a second shift would take "2_1" to "3_1".
    if (!unit.isTypeHOrGraphic() && isGraphicUnitType(prefix)) {
        const auto found = std::find_if(m_renumberedHeads.begin(), m_renumberedHeads.end(), [&](const auto* other) {
            return other->unitTypePrefix() == prefix && areOfOneDiagram(*other, unit);
        });
        head = found == m_renumberedHeads.end() ? nullptr : *found;
    }
    // If the diagram moved from 1 to 2, its offset is 1 and a later element at "1_2_1" becomes
    // "2_2_1".
    if (head)
        index = shiftUnitIndex(index, FirstPart, head->containerOffset());

    const QStringRef top = index.leftRef(index.indexOf(QLatin1Char('_')));
    const bool isFree = std::none_of(m_units.begin(), m_units.end(), [&](const auto& other) {
        const QString& taken = other->unitIndex();
        if (taken != index && taken != top)
            return false;
        const Rival rival = rivalOf(unit, prefix, *other);
        return (rival == Rival::Twin && taken == index) || (rival == Rival::ForeignHead && taken == top);
    });
    const int shifts = isFree ? 0 : moveToFreeIndex(unit, index);
    unit.setUnitIndex(index);

    // Only shifts caused by a foreign head concern the rest of the diagram; a move away from a
    // twin is this unit's own. A unit that followed a head isn't noted again.
    if (!head && shifts > 0 && isGraphicUnitType(prefix)) {
        unit.setContainerOffset(shifts);
        m_renumberedHeads.push_back(&unit);
    }
}

// Answers by how much the first number of the index grew.
int KBeautifyUnitRoot::moveToFreeIndex(const KPandoBeautifyUnit& unit, QString& index) const
{
    // A twin of "1_2" goes to "1_3" and one of "1_2_1" to "1_3_1".
    const int shiftedPart = index.count(QLatin1Char('_')) < 2 ? LastPart : SecondToLastPart;
    TakenIndexes twins;
    TakenIndexes foreignHeads;
    for (int i = 0; i < int(m_units.size()); ++i) {
        const KPandoBeautifyUnit& other = *m_units[size_t(i)];
        const Rival rival = rivalOf(unit, unit.unitTypePrefix(), other);
        if (rival == Rival::Twin)
            twins.add(other.unitIndex(), i);
        else if (rival == Rival::ForeignHead)
            foreignHeads.add(other.unitIndex(), i);
    }
    int shifts = 0;
    // Ends only because shiftUnitIndex() changes the index in each round.
    while (true) {
        const int twin = twins.positionOf(index);
        const int foreignHead = foreignHeads.positionOf(firstPathPart(index));
        if (twin == TakenIndexes::free && foreignHead == TakenIndexes::free)
            break;
        // When both are in the way, the one that was added first decides: a twin at position 0
        // goes before a foreign head at 3.
        if (twin < foreignHead) {
            index = shiftUnitIndex(index, shiftedPart, 1);
            continue;
        }
        index = shiftUnitIndex(index, FirstPart, 1);
        ++shifts;
    }
    return shifts;
}

void KBeautifyUnitRoot::attachToParent(KPandoBeautifyUnit& unit)
{
    const QStringRef parentType = pathAbove(unit.unitType());
    const QStringRef parentIndex = pathAbove(unit.unitIndex());
    // Units with one letter or one number stay at the top and are counted there, and so are those
    // whose type has 18 letters or more.
    if (parentType.isEmpty() || parentIndex.isEmpty() || parentType.count(QLatin1Char('_')) >= deepestPath) {
        ++m_letterCounts[unit.unitTypeLetter()];
        return;
    }
    KPandoBeautifyUnit* parent = findFirst([&](const KPandoBeautifyUnit& other) {
        return other.unitType() == parentType && other.unitIndex() == parentIndex && areOfOneDiagram(other, unit);
    });
    // An l_h_t at "2_1_1" without parents makes an l_h at "2_1", which makes an l at "2" before
    // the first child is added to its parent.
    addChildCounted(parent ? *parent : createParentUnit(unit), unit);
}

KPandoBeautifyUnit& KBeautifyUnitRoot::createParentUnit(const KPandoBeautifyUnit& child)
{
    UnitIdentity identity;
    identity.unitType = child.unitTypeWithoutLetter();
    identity.unitIndex = child.parentIndex();
    identity.altUnitIndex = child.parentIndex(true);
    identity.templateCategory = child.templateCategory();
    identity.templateIndex = child.templateIndex();
    identity.diagramGroupCode = child.diagramGroupCode();
    identity.unitId = child.givenUnitId();
    identity.layerLevel = child.parentLayerLevel();
    if (m_use == Use::Slide) {
        identity.diagramSubType = child.diagramSubType();
        identity.diagramModelType = child.diagramModelType();
    }
    auto parent = std::make_unique<KPandoBeautifyUnit>(nullptr, std::move(identity));
    parent->setPage(child.page());
    return addUnit(std::move(parent));
}

void KBeautifyUnitRoot::addChildCounted(KPandoBeautifyUnit& parent, KPandoBeautifyUnit& child) const
{
    const QString& container = parent.unitTypeLetter();
    const QString& letter = child.unitTypeLetter();
    // The child stays in m_units but is neither counted nor added to the container.
    if (!isUnitTypeHOrGraphic(container) || (isUnitTypeZeta(container) && m_use == Use::DiagramModel))
        return;
    // Below an h each letter is counted by itself. Below an r, u counts as dCnt, t as iCnt and
    // other letters as themselves. Below other graphic types every child counts as iCnt.
    QString kind = QStringLiteral("iCnt");
    if (isUnitTypeH(container))
        kind = letter;
    else if (isUnitTypeR(container) && letter == QLatin1String("u"))
        kind = QStringLiteral("dCnt");
    else if (isUnitTypeR(container) && letter != QLatin1String("t"))
        kind = letter;
    parent.countUp(kind);
    parent.addChild(child);
}

std::vector<KPandoBeautifyUnit*> KBeautifyUnitRoot::units() const
{
    std::vector<KPandoBeautifyUnit*> units;
    units.reserve(m_units.size());
    for (const auto& unit : m_units)
        units.push_back(unit.get());
    return units;
}

template<typename Condition>
KPandoBeautifyUnit* KBeautifyUnitRoot::findFirst(const Condition& condition) const
{
    const auto found = std::find_if(m_units.begin(), m_units.end(), [&](const auto& unit) { return condition(*unit); });
    return found == m_units.end() ? nullptr : found->get();
}

KPandoBeautifyUnit* KBeautifyUnitRoot::findUnitByKey(const QString& key, bool alt) const
{
    // Category, template index, group code, type and index, as in "diagram*5*A*l_h*1_2". split()
    // keeps empty parts, so "diagram***a*1" has five as well.
    const QStringList parts = key.split(QLatin1Char('*'));
    if (parts.size() != 5)
        return nullptr;
    return findFirst([&](const KPandoBeautifyUnit& unit) {
        return unit.templateCategory() == parts[0] && unit.templateIndex() == parts[1] &&
               unit.diagramGroupCode() == parts[2] && unit.unitType() == parts[3] && unit.unitIndex(alt) == parts[4];
    });
}

KPandoBeautifyUnit* KBeautifyUnitRoot::findUnitByGroupCode(const QString& groupCode, const QString& type,
                                                           const QString& index, bool alt) const
{
    return findFirst([&](const KPandoBeautifyUnit& unit) {
        return unit.diagramGroupCode() == groupCode && unit.unitType() == type && unit.unitIndex(alt) == index;
    });
}

KPandoBeautifyUnit* KBeautifyUnitRoot::findUnit(const QString& type, const QString& index) const
{
    return findFirst(
        [&](const KPandoBeautifyUnit& unit) { return unit.unitType() == type && unit.unitIndex() == index; });
}

std::vector<KPandoBeautifyUnit*> KBeautifyUnitRoot::findChildUnits(const QString& parentType,
                                                                   const QString& parentIndex,
                                                                   const QString& templateIndex) const
{
    // Goes by type and index over the flat list and not by the tree, so with an empty
    // templateIndex the children can belong to several diagrams.
    std::vector<KPandoBeautifyUnit*> found;
    for (const auto& unit : m_units)
        if (unit->unitTypeWithoutLetter() == parentType && unit->parentIndex() == parentIndex &&
            (templateIndex.isEmpty() || unit->templateIndex() == templateIndex))
            found.push_back(unit.get());
    return found;
}

std::vector<KPandoBeautifyUnit*> KBeautifyUnitRoot::collectGraphicUnits() const
{
    std::vector<KPandoBeautifyUnit*> found;
    for (const auto& unit : m_units)
        if (unit->isGraphicUnit())
            found.push_back(unit.get());
    return found;
}

bool KBeautifyUnitRoot::hasGraphicUnit() const
{
    return findFirst([](const KPandoBeautifyUnit& unit) { return unit.isGraphicUnit(); });
}
