/*
 * Decides which place of the template's slide takes which unit of the user's, and then has the
 * content brought there. Matcher does it in two passes: matchByType or matchByPairs only collects
 * places, number items and prepared diagrams, and fillPlaces afterwards works through the three
 * lists. A place that several units share is thus filled once, with all its sources in order.
 * ApplyState runs through both passes and holds what has been taken so far.
 */
#include "zenpando/beautify/apply/layout/unit_matching.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/layout/overlying_shapes.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/layout/unit_objects.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/beautify/apply/layout/unit_text.h"
#include "zenpando/beautify/apply/visuals/number_visuals.h"
#include "zenpando/beautify/info/number_diagrams.h"
#include "zenpando/beautify/info/unit_groups.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool isOrnament(const KPandoBeautifyUnit& unit)
{
    // A unit without a letter counts as an ornament too, since every string contains the empty
    // one.
    return unit.isUnitTypeI() || unit.isNumVisual() || QStringLiteral("xyz").contains(unit.unitTypeLetter());
}

std::vector<int> numbersOf(const QString& index)
{
    // Compared as numbers, "2_9" comes before "2_10", which as text it would not; "2" comes before
    // "2_1".
    std::vector<int> numbers;
    for (const QString& part : index.split(QLatin1Char('_')))
        numbers.push_back(part.toInt());
    return numbers;
}

// By their letters, each in the order of the numbers.
QMap<QString, Units> byLetter(const Units& units)
{
    // The map also sets the order in which matchByType goes through the letters.
    QMap<QString, Units> sorted;
    for (const UnitGroup& group : groupUnitsByType(units)) {
        QStringList indexes = group.keys();
        std::sort(indexes.begin(), indexes.end(), [](auto& a, auto& b) { return numbersOf(a) < numbersOf(b); });
        for (const QString& index : qAsConst(indexes))
            if (KPandoBeautifyUnit* unit = group.value(index); !isOrnament(*unit))
                sorted[unit->unitTypeLetter()].push_back(unit);
    }
    return sorted;
}

bool areOfOneKind(const KPandoBeautifyUnit& a, const KPandoBeautifyUnit& b)
{
    // Looser than the letters: this is for units whose own letter the template lacks.
    return (isTextBearingUnitType(a.unitType()) && isTextBearingUnitType(b.unitType())) ||
           (a.isUnitTypeDOrJ() && b.isUnitTypeDOrJ()) || (a.isGraphicUnit() && b.isGraphicUnit());
}

bool isFormula(const KPandoBeautifyUnit& unit)
{
    return unit.shape() && unit.shape()->drawing().isEquation();
}

// First decides where everything goes, so that a place knows all that it gets when it is filled.
class Matcher
{
public:
    Matcher(ApplyState& state, KBeautifySlide& copy)
        : m_state(state)
        , m_copy(copy)
    {
    }

    void matchByType(const Units& units, const Units& places)
    {
        // What is taken leaves free, while all stays complete, so that surplus units still find
        // the first or last place of their letter. With three texts for two places, the third
        // joins the first text, or the last one if fewer items are asked for.
        QMap<QString, Units> free = byLetter(places);
        const QMap<QString, Units> all = free;
        Units homeless;
        for (const Units& group : byLetter(units)) {
            for (KPandoBeautifyUnit* unit : group) {
                const QString& letter = unit->unitTypeLetter();
                if (takesPreparedDiagram(*unit, {}))
                    continue;
                // free[letter] adds an empty list for an unknown letter. That is why the next
                // branch asks all, and not free, whether the template has it.
                if (Units& partners = free[letter]; !partners.empty()) {
                    match(*unit, *partners.front());
                    partners.erase(partners.begin());
                } else if (!all.contains(letter)) {
                    // These wait until all letters have had their turn, or they might take a place
                    // from a unit of its own type.
                    homeless.push_back(unit);
                } else if (m_state.takesFewerItems && hasNumberVisualItem(*unit)) {
                    leaveOut(*unit);
                } else if (!isObjectUnit(*unit)) {
                    // A surplus object gets no place here and is not noted as taken.
                    if (m_state.takesFewerItems)
                        tellAtEndOf(*all[letter].back(), *unit);
                    else
                        match(*unit, *all[letter].front(), true);
                }
            }
        }
        for (KPandoBeautifyUnit* unit : homeless)
            if (unit->hasUserContent(false, false))
                matchWithOneOfItsKind(*unit, free);
    }

    void matchByPairs(const Units& units, const UnitPairs& pairs)
    {
        std::vector<std::pair<int, KPandoBeautifyUnit*>> leaves; // with the positions of their pairs
        collectPaired(units, pairs, leaves);
        // The order of the pairs decides who stands first in a shared place, not the order of the
        // slide. Units with the same position keep the order of the tree.
        std::stable_sort(leaves.begin(), leaves.end(), [](auto& a, auto& b) { return a.first < b.first; });
        for (const auto& [position, unit] : leaves)
            if (KPandoBeautifyUnit* place = findUnitOfKey(m_copy, pairs[position].second))
                assign(*unit, *place);
    }

    HRESULT fillPlaces()
    {
        // Headings are noted for all text places before the first of them is filled.
        for (const Place& place : m_places)
            if (!isObjectUnit(*place.unit))
                noteHeadings(m_state, place.sources, *place.unit);
        HRESULT code = S_OK;
        // The first failure ends the filling. S_FALSE from a place with nothing to do counts as
        // success, and the caller gets S_OK for it.
        for (auto number = m_numbers.begin(); succeeded(code) && number != m_numbers.end(); ++number)
            code = applyNumVisuals(number->second, *number->second, numberValueOf(*number->first));
        for (auto place = m_places.begin(); succeeded(code) && place != m_places.end(); ++place)
            code = applyUnitPair(place->sources, *place->unit);
        for (auto diagram = m_diagrams.begin(); succeeded(code) && diagram != m_diagrams.end(); ++diagram)
            code = replaceWithPreparedShape(*diagram->first, *diagram->second);
        return failed(code) ? code : S_OK;
    }

private:
    struct Place {
        KPandoBeautifyUnit* unit;
        Units sources;
    };

    void match(KPandoBeautifyUnit& unit, KPandoBeautifyUnit& place, bool isSurplus = false)
    {
        // Leaves go straight to a place. Groups are matched anew among their children, so only
        // units below the same pair of parents meet there.
        if (!unit.isTypeHOrGraphic())
            return assign(unit, place);
        // A surplus item joins a place that already shows the value of another, so its own value
        // is not put there.
        if (!isSurplus && hasNumberVisualItem(unit))
            m_numbers.emplace_back(&unit, &place);
        matchByType(unit.children(), place.children());
    }

    // A name says nothing without its value.
    void leaveOut(const KPandoBeautifyUnit& item)
    {
        // Its shapes count as taken although nothing is copied.
        for (const Shape* shape : item.shapes())
            m_state.taken.take(*shape);
    }

    // What follows the last item stands below its text, headings and all: beside its own heading there is no room.
    void tellAtEndOf(KPandoBeautifyUnit& last, KPandoBeautifyUnit& item)
    {
        // All parts, whatever their letter, go to the first "f" text of the last item. Without
        // such a text the item is matched with it part by part.
        const Units details = byLetter(last.children()).value(QStringLiteral("f"));
        if (details.empty())
            return match(item, last, true);
        for (const Units& parts : byLetter(item.children()))
            for (KPandoBeautifyUnit* part : parts)
                assign(*part, *details.front());
    }

    void matchWithOneOfItsKind(KPandoBeautifyUnit& unit, QMap<QString, Units>& free)
    {
        // The lists are tried in the order of their letters, and the front of each speaks for the
        // whole list. If none is of the same kind, the unit stays without a place.
        for (Units& partners : free) {
            if (partners.empty() || !areOfOneKind(unit, *partners.front()))
                continue;
            match(unit, *partners.front());
            partners.erase(partners.begin());
            return;
        }
    }

    void collectPaired(const Units& units, const UnitPairs& pairs,
                       std::vector<std::pair<int, KPandoBeautifyUnit*>>& leaves)
    {
        for (KPandoBeautifyUnit* unit : units) {
            const int position = findPair(pairs, unit->fullUnitId());
            if (isOrnament(*unit) || takesPreparedDiagram(*unit, pairs))
                continue;
            // A group's own pair serves for its value at most; its texts and objects go by the
            // pairs of the leaves. A leaf without a pair is passed over.
            if (unit->isTypeHOrGraphic()) {
                if (KPandoBeautifyUnit* place = hasNumberVisualItem(*unit) ? partnerOfItem(*unit, pairs) : nullptr)
                    m_numbers.emplace_back(unit, place);
                collectPaired(unit->children(), pairs, leaves);
            } else if (position >= 0) {
                leaves.emplace_back(position, unit);
            }
        }
    }

    // Without a pair of its own: the item that its texts go to.
    KPandoBeautifyUnit* partnerOfItem(const KPandoBeautifyUnit& item, const UnitPairs& pairs) const
    {
        if (KPandoBeautifyUnit* partner = findUnitOfKey(m_copy, findPairedKey(pairs, item.fullUnitId())))
            return partner;
        // The first child whose place is found decides, and the parent of that place is the
        // partner.
        for (const KPandoBeautifyUnit* child : item.children())
            if (const KPandoBeautifyUnit* place = findUnitOfKey(m_copy, findPairedKey(pairs, child->fullUnitId())))
                return findUnitOfKey(m_copy, place->parentFullUnitId());
        return nullptr;
    }

    // An object and a text have nothing to give each other.
    void assign(KPandoBeautifyUnit& unit, KPandoBeautifyUnit& place)
    {
        // These checks hold for both ways of matching. What is turned away stays where it was and
        // is not noted as taken, such as a text sent to a picture's place.
        if (place.isTypeHOrGraphic() || isObjectUnit(unit) != isObjectUnit(place) ||
            !unit.hasUserContent(false, false) || m_state.taken.isPlaced(unit.fullUnitId()))
            return;
        // Sources are listed in the order of the calls. The first one matters most: applyUnitPair
        // takes the tags of overlying shapes from it.
        const auto known =
            std::find_if(m_places.begin(), m_places.end(), [&](const Place& one) { return one.unit == &place; });
        if (known == m_places.end())
            m_places.push_back({&place, {&unit}});
        else
            known->sources.push_back(&unit);
    }

    bool takesPreparedDiagram(const KPandoBeautifyUnit& unit, const UnitPairs& pairs)
    {
        const QString key = unit.fullUnitId();
        for (auto part = m_state.preparedDiagrams.cbegin(); part != m_state.preparedDiagrams.cend(); ++part) {
            if (!namesSameUnit(part.key(), key))
                continue;
            // The caller's pairs stand before the hints; matchByType passes none, so there the
            // hints alone decide. Whoever fills preparedDiagrams has to set features too, because
            // the hints are read from there.
            KPandoBeautifyUnit* place = findUnitOfKey(m_copy, findPairedKey(pairs + m_state.features->pairHints, key));
            // The pointer leads into preparedDiagrams, which must stay unchanged until fillPlaces
            // is done. Without a place the answer is false, and the unit is matched like others.
            if (place)
                m_diagrams.emplace_back(&*part, place);
            return place;
        }
        return false;
    }

    HRESULT applyUnitPair(const Units& sources, KPandoBeautifyUnit& place)
    {
        const bool hasOverlying = m_state.features && !m_state.features->overlyingUids.isEmpty();
        if (const HRESULT code = hasOverlying ? copyOverlyingTags(place, *sources.front()) : S_OK; failed(code))
            return code;
        // A formula that comes alone goes the way of objects even into a text's place. Together
        // with other sources it is handled as text.
        if (isObjectUnit(place) || (sources.size() == 1 && isFormula(*sources.front())))
            return applyObjectUnit(m_state, sources, place);
        return applyUnitText(m_state, sources, place);
    }

    HRESULT replaceWithPreparedShape(const PreparedPart& diagram, KPandoBeautifyUnit& place)
    {
        constexpr double shareOfPlace = 0.85;
        m_state.taken.add(diagram.taken);
        // The whole tree below the place gives way, not just its own shape.
        return replaceShapesWith(diagram.shapes, makeShapeRange(collectUnitTree({&place}), true), m_state.look,
                                 shareOfPlace);
    }

    ApplyState& m_state;
    KBeautifySlide& m_copy;
    std::vector<Place> m_places;
    std::vector<std::pair<KPandoBeautifyUnit*, KPandoBeautifyUnit*>> m_numbers; // items that show a value
    std::vector<std::pair<const PreparedPart*, KPandoBeautifyUnit*>> m_diagrams;
};

} // namespace

HRESULT applyUnitsByMatching(ApplyState& state, const Units& units, KBeautifySlide& copy, const Units& places)
{
    // No units are no failure here: the lists stay empty and the result is S_OK. The pairs below
    // refuse that case.
    Matcher matcher(state, copy);
    matcher.matchByType(units, places);
    return matcher.fillPlaces();
}

HRESULT applyUnitsByPairs(ApplyState& state, const Units& units, KBeautifySlide& copy, const UnitPairs& pairs)
{
    if (units.empty())
        return state.fail(NothingToPair);
    Matcher matcher(state, copy);
    matcher.matchByPairs(units, pairs);
    return matcher.fillPlaces();
}
