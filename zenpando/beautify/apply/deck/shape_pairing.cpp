/*
 * Pairs the units of a slide, or of its recognition, with the tagged shapes of a design. Both
 * sides become lists of Partner, and a Pairing runs over them several times, from strict
 * conditions to loose ones. What is paired is out of reach for later passes, so the order of the
 * passes decides which match wins. A unit whose index changes on the way has it written back to
 * the slide's tags or to the reading, so that the key of its pair still leads to it.
 */
#include "zenpando/beautify/apply/deck/shape_pairing.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/recognition/slidereccontext.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include <functional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString itemTitle = QStringLiteral("l_h_a");
const QString itemText = QStringLiteral("l_h_f");

struct Partner {
    QString type;
    QString index;
    QString subType;
    QString id;
    // Writes into the tags or the reading that the partner was made from, by reference: these must
    // outlive the Pairing.
    std::function<void(const QString&)> writeIndex;
    bool isUsed = false;

    bool isOrnament() const { return type.endsWith(QLatin1Char('i')); }
    bool isBody() const { return isTextUnitType(type); }
};

using Partners = std::vector<Partner>;
using Fits = std::function<bool(const Partner& design, const Partner& user)>;

Partners partnersOn(_Slide& slide)
{
    Partners partners;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Tags& tags = shape->api().tags();
        partners.push_back({tags.value(TagKey::unitType), tags.value(TagKey::unitIndex),
                            tags.value(TagKey::unitSubType), tags.value(TagKey::unitId),
                            [&tags](const QString& index) { tags.add(TagKey::unitIndex, index); }});
    }
    return partners;
}

// A section's number is like nothing else.
bool areCompatible(const Partner& design, const Partner& user)
{
    if (design.type == QLatin1String("e") || user.type == QLatin1String("e"))
        return design.type == user.type;
    return (isTextBearingUnitType(design.type) && isTextBearingUnitType(user.type)) ||
           (isUnitTypeDOrJ(lastPathPart(design.type)) && isUnitTypeDOrJ(lastPathPart(user.type)));
}

bool isPlainBody(const Partner& design)
{
    return design.subType.isEmpty() || design.subType == QLatin1String("a");
}

// Used as the last resort: the types may differ here, as long as the indexes agree and the
// design's type has several parts.
bool haveSameIndex(const Partner& design, const Partner& user)
{
    return !design.isOrnament() && !user.isOrnament() && design.type.contains(QLatin1Char('_')) &&
           design.index == user.index;
}

class Pairing
{
public:
    Pairing(_Slide& design, Partners user, int slideId)
        : m_design(partnersOn(design))
        , m_user(std::move(user))
        , m_slideId(slideId)
    {
        // A pair names the design's shape by its id, so a shape without one is of no use. Units of
        // a recognition have no id and need none.
        std::erase_if(m_design,
                      [](auto& one) { return one.type.isEmpty() || one.index.isEmpty() || one.id.isEmpty(); });
        std::erase_if(m_user, [](auto& one) { return one.type.isEmpty() || one.index.isEmpty(); });
    }

    // Headings go to headings, else to texts. The texts of items without headings go to the headings.
    void pairItems()
    {
        bool hasTitles = false;
        bool hasTitlesAsTexts = false;
        for (Partner& user : m_user) {
            if (user.type != itemTitle)
                continue;
            if (pairWithItemPlace(user, itemTitle))
                hasTitles = true;
            else if (pairWithItemPlace(user, itemText))
                hasTitlesAsTexts = true;
        }
        // The calls in this condition pair as they are asked, so their order counts. A text tries
        // the heading's place with its own index first, and the text's place only when no heading
        // was paired with a heading. After a heading has taken a text's place, the texts are left
        // to the passes.
        for (Partner& user : m_user)
            if (user.type == itemText && !hasTitlesAsTexts && !pairWithItemPlace(user, itemTitle) && !hasTitles)
                pairWithItemPlace(user, itemText);
    }

    enum class TakenKey { Stays, NextNumber };

    // Each free shape of the design takes the first free unit that fits.
    void pass(const Fits& fits, TakenKey taken = TakenKey::Stays)
    {
        // The design's order decides which shape chooses first, the user's order which of several
        // fitting units it gets.
        for (Partner& design : m_design)
            for (auto user = m_user.begin(); !design.isUsed && user != m_user.end(); ++user)
                if (!user->isUsed && fits(design, *user))
                    add(design, *user, taken);
    }

    UnitPairs pairs() const
    {
        UnitPairs list;
        for (auto pair = m_pairs.begin(); pair != m_pairs.end(); ++pair)
            list.append({pair.key(), pair.value()});
        return list;
    }

private:
    bool pairWithItemPlace(Partner& user, const QString& type)
    {
        for (auto design = m_design.begin(); !user.isUsed && design != m_design.end(); ++design)
            if (!design->isUsed && design->type == type && design->index == user.index)
                add(*design, user, TakenKey::Stays);
        return user.isUsed;
    }

    void add(Partner& design, Partner& user, TakenKey taken)
    {
        const auto key = [&] { return makeUnitPairKey(m_slideId, user.type, user.index); };
        bool isNumber = false;
        int number = user.index.toShort(&isNumber);
        // key() reads the index afresh on each turn: with "1" and "2" taken for this type, a unit
        // "1" becomes "3". An index such as "1_2" is no number and keeps its value.
        while (taken == TakenKey::NextNumber && isNumber && m_pairs.contains(key())) {
            user.index = QString::number(++number);
            user.writeIndex(user.index);
        }
        // A key that is there already keeps its first shape; both partners still count as used.
        if (!m_pairs.contains(key()))
            m_pairs.insert(key(), design.id);
        design.isUsed = user.isUsed = true;
    }

    Partners m_design;
    Partners m_user;
    int m_slideId;
    QMap<QString, QString> m_pairs;
};

} // namespace

UnitPairs pairSlideWithSlide(_Slide& slide, _Slide& design, int slideId)
{
    const auto haveSameType = [](const Partner& place, const Partner& user) {
        return place.type == user.type && (!place.isOrnament() || !place.subType.isEmpty()) &&
               (!place.isBody() || place.subType == user.subType);
    };
    // "1_2_1" and "1_2_3" are of one item, as their second parts agree; "1_2" has too few parts to
    // tell.
    const auto areOfOneItem = [](const Partner& place, const Partner& user) {
        const QStringList own = place.index.split(QLatin1Char('_'));
        const QStringList other = user.index.split(QLatin1Char('_'));
        return own.size() >= 3 && own.size() == other.size() && own[1] == other[1];
    };

    Pairing pairing(design, partnersOn(slide), slideId);
    pairing.pairItems();
    pairing.pass([&](auto& place, auto& user) { return haveSameType(place, user) && place.index == user.index; });
    pairing.pass([&](auto& place, auto& user) { return haveSameType(place, user) && areOfOneItem(place, user); });
    pairing.pass(haveSameType);
    // The next pass shuts out places for texts that are not plain, so those with the subtype "e"
    // get their units here.
    pairing.pass(
        [](auto& place, auto& user) {
            return place.isBody() && user.isBody() && place.subType == QLatin1String("e") &&
                   user.subType == QLatin1String("c");
        },
        Pairing::TakenKey::NextNumber);
    pairing.pass(
        [](auto& place, auto& user) { return (!place.isBody() || isPlainBody(place)) && areCompatible(place, user); },
        Pairing::TakenKey::NextNumber);
    pairing.pass(haveSameIndex);
    return pairing.pairs();
}

UnitPairs pairSlideWithRecognition(_Slide& design, SlideRecContext& recognition, int slideId)
{
    QVector<SlideRecUnit> readings = recognition.readings();
    const int current = recognition.currentIndex();
    if (current >= readings.size())
        return {};
    Partners units;
    // The lambdas hold references into readings, which must therefore not be resized before it
    // goes back to the recognition.
    for (BeautifyUnitExtInfo& unit : readings[current].units)
        units.push_back({unit.tags.value(TagKey::unitType),
                         unit.tags.value(TagKey::unitIndex),
                         unit.tags.value(TagKey::unitSubType),
                         {},
                         [&unit](const QString& index) { unit.tags.insert(TagKey::unitIndex, index); }});
    // Looser than between two slides: for texts a plain place or a unit without a subtype is
    // enough. Ornaments are not placed by their type here.
    const auto haveSameType = [](const Partner& place, const Partner& user) {
        return place.type == user.type && !place.isOrnament() &&
               (!place.isBody() || isPlainBody(place) || user.subType.isEmpty() || place.subType == user.subType);
    };

    Pairing pairing(design, units, slideId);
    pairing.pairItems();
    pairing.pass([&](auto& place, auto& user) { return haveSameType(place, user) && place.index == user.index; });
    pairing.pass(haveSameType);
    pairing.pass(areCompatible, Pairing::TakenKey::NextNumber);
    pairing.pass(haveSameIndex);
    // The pairing worked on a copy. Changed indexes reach the recognition here, and the reading
    // that was current is then chosen again.
    recognition.setReadings(readings);
    recognition.setCurrentUnit(current);
    return pairing.pairs();
}

UnitPairs pairFirstSlideWithRecognition(_Presentation* design, SlideRecContext& recognition, int slideId)
{
    // Without a design or a first slide the list stays empty.
    _Slide* first = design ? design->slides().item(1) : nullptr;
    return first ? pairSlideWithRecognition(*first, recognition, slideId) : UnitPairs();
}
