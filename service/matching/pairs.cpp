#include "service/matching/pairs.h"

#include <QHash>
#include <QSet>

#include <algorithm>

namespace
{

using Unit = UserUnits::Unit;

constexpr int longestHeading = 40; // letters

const QString leadIndex = QStringLiteral("2"); // of the text above the items
const QString objectLetters = QStringLiteral("dαβηθ");
const QString textLetters = QStringLiteral("abcefgtuvw");

// Groups of units stand at any depth; those of containers hold further groups.
struct Amount {
    int letters = 0;
    int paragraphs = 1;
    bool isNumbered = false;
    bool isMarked = false;
    QString lengths; // "12*30"
};

enum ListType { Unmarked = 0, Bulleted = 1, Numbered = 2 }; // as clients count them

void readOutline(const QJsonValue& text, Amount& amount)
{
    const QJsonArray paragraphs = text["paragraphs"].toArray();
    const auto isOf = [](ListType type) { return [=](const QJsonValue& one) { return one["listType"] == type; }; };
    amount.isNumbered = std::any_of(paragraphs.begin(), paragraphs.end(), isOf(Numbered));
    amount.isMarked = std::none_of(paragraphs.begin(), paragraphs.end(), isOf(Unmarked));
}

void collect(const QJsonValue& value, QHash<QString, Amount>& amounts)
{
    for (const QJsonValue element : value.toArray())
        collect(element, amounts);
    const QJsonObject group = value.toObject();
    const QJsonArray ids = group["uid"].toArray();
    for (int i = 0; i < ids.size(); ++i) {
        Amount& amount = amounts[ids[i].toString()];
        amount.letters = std::max(amount.letters, group["cCnt"][i].toInt());
        amount.paragraphs = std::max(amount.paragraphs, group["pCnt"][i].toInt());
        amount.lengths = group["ppcCnt"][i].toString(amount.lengths);
    }
    for (const QJsonValue text : group["txtOutline"].toArray())
        readOutline(text, amounts[text["uid"].toString()]);
    for (const QJsonValue member : group)
        collect(member, amounts);
}

QVector<int> numbersOf(const QString& index)
{
    QVector<int> numbers;
    for (const QString& part : index.split('_'))
        numbers.append(part.toInt());
    return numbers;
}

// Texts that share a place stand there in this order: heads, the lead, the body or its items, notes.
int readingRank(const Unit& unit)
{
    if (unit.item() > 0 || (unit.type == "f" && unit.index == "1"))
        return 2;
    return unit.type != "f" ? 0 : unit.index == leadIndex ? 1 : 3;
}

class Pairer
{
public:
    Pairer(const UserUnits& user, const Design& design)
        : m_user(user)
        , m_design(design)
    {
        // Items are told apart by their diagram and their number there; gaps in the numbers leave no place empty.
        for (const Unit& unit : user.units)
            if (unit.item() > 0 && textLetters.contains(unit.letter()) && !m_items.contains(itemKey(unit)))
                m_items.append(itemKey(unit));
    }

    std::optional<Pairing> run()
    {
        Pairing pairing;
        pairing.regIndex = m_user.regIndex;
        if (m_user.units.isEmpty())
            return pairing;
        for (const Unit& unit : m_user.units) {
            if (!concerns(unit))
                continue;
            const std::optional<Place> place = objectLetters.contains(unit.letter()) ? objectPlace() : textPlace(unit);
            if (!place)
                return {};
            m_used.insert(m_design.unitId(*place));
            pairing.pairs.append(QJsonObject{{"csUid", unit.id}, {"ssUid", m_design.unitId(*place)}});
            if (unit.isNumbered && m_design.items <= 1)
                pairing.tailoring.numbered.insert(place->shape);
        }
        if (m_design.items > 1 && m_items.size() < m_design.items && m_design.objectCount < 2)
            return {};

        for (const Place& place : m_design.places)
            if (!m_used.contains(m_design.unitId(place)) && place.role != "number")
                pairing.tailoring.removed.insert(place.shape);
        for (int i = 0; i < m_design.spare.size(); ++i)
            if (m_used.contains(m_design.unitId(m_design.spare[i])))
                pairing.tailoring.added.insert(i);
        if (m_design.objectCount == 1 && m_objects > 1)
            pairing.tailoring.objects = m_objects;
        return pairing;
    }

private:
    static QString itemKey(const Unit& unit) { return unit.index.section('_', 0, 1); }

    // A design for a part of the slide leaves the rest where it is.
    bool concerns(const Unit& unit) const
    {
        if (m_design.kind == "collage" || m_design.kind == "carousel")
            return unit.letter() == 'd';
        if (m_design.isDiagram())
            return unit.item() > 0;
        return m_design.kind != "table" || unit.letter() == u'β';
    }

    std::optional<Place> objectPlace()
    {
        QVector<Place> places;
        std::copy_if(m_design.places.begin(), m_design.places.end(), std::back_inserter(places),
                     [](const Place& place) { return place.isObject(); });
        std::sort(places.begin(), places.end(), [](auto& a, auto& b) { return a.index.toInt() < b.index.toInt(); });
        if (++m_objects <= places.size())
            return places[m_objects - 1];
        if (m_design.kind == "collage" && !places.isEmpty())
            return places.last();
        if (places.size() != 1)
            return {};
        places[0].index = QString::number(m_objects); // the one place is divided
        return places[0];
    }

    // The first of the roles that the design has a place for; of the item, or of the last one before it.
    std::optional<Place> firstOf(std::initializer_list<const char*> roles, int item = 0) const
    {
        for (const char* role : roles) {
            const Place* found = nullptr;
            for (const QVector<Place>* list : {&m_design.places, &m_design.spare})
                for (const Place& place : *list)
                    if (place.role == role && place.item <= std::max(item, 1) && (!found || place.item > found->item))
                        found = &place;
            if (found)
                return *found;
        }
        return {};
    }

    // Where a cover has many lines and none of them is its subtitle, the first text takes that place.
    bool standsForSubtitle(const Unit& unit) const
    {
        constexpr int linesOfByline = 3;
        int lines = 0;
        const Unit* first = nullptr;
        for (const Unit& other : m_user.units) {
            if (other.letter() == 'b')
                return false;
            if (!textLetters.contains(other.letter()) || other.letter() == 'a' || other.letter() == 'e')
                continue;
            first = first ? first : &other;
            lines += other.paragraphs;
        }
        return first == &unit && lines > linesOfByline;
    }

    std::optional<Place> textPlace(const Unit& unit) const
    {
        if (unit.item() > 0)
            return itemPlace(unit);
        if (unit.letter() == 'a')
            return firstOf({"title"});
        if (unit.letter() == 'e')
            return firstOf({"number", "subtitle"});
        if (unit.letter() == 'b')
            return firstOf({"subtitle", "lead", "byline", "list"});
        for (const Place& spare : m_design.spare)
            if (spare.type == unit.type && spare.index == unit.index)
                return spare;
        if (m_design.holds == "cover")
            return standsForSubtitle(unit) ? firstOf({"subtitle", "byline"}) : firstOf({"byline", "subtitle"});
        if (const auto place = firstOf({"list", "prose", "statement"}))
            return place;
        if (unit.index == leadIndex && !m_items.isEmpty()) // it must not pass for a part of the last item
            return firstOf({"lead"});
        return unit.index == "1" || m_design.spare.isEmpty() ? firstOf({"detail", "point"}, m_design.items)
                                                             : firstOf({"lead", "note"});
    }

    std::optional<Place> itemPlace(const Unit& unit) const
    {
        const int item = 1 + m_items.indexOf(itemKey(unit));
        const auto texts = std::count_if(m_user.units.begin(), m_user.units.end(), [&](const Unit& other) {
            return other.item() > 0 && itemKey(other) == itemKey(unit) && textLetters.contains(other.letter());
        });
        const bool leads = texts == 1 ? unit.letters <= longestHeading : unit.letter() == 'a';
        if (const Place* heading = leads ? m_design.place("heading", item) : nullptr)
            return *heading;
        return firstOf({"detail", "point", "entry", "list", "prose", "statement", "caption", "heading"}, item);
    }

    const UserUnits& m_user;
    const Design& m_design;
    QStringList m_items;
    QSet<QString> m_used;
    int m_objects = 0;
};

} // namespace

bool UserUnits::isNumbered() const
{
    int points = 0;
    for (const Unit& unit : units)
        points += unit.isNumbered ? unit.paragraphs : 0;
    return points > 1;
}

bool UserUnits::isList() const
{
    return std::all_of(units.begin(), units.end(), [](const Unit& unit) {
        return unit.item() > 0 ? unit.isMarked : unit.type != "f" || unit.index == leadIndex;
    });
}

UserUnits UserUnits::read(const QJsonArray& slideInfos)
{
    const auto normal = std::find_if(slideInfos.begin(), slideInfos.end(),
                                     [](const QJsonValue& info) { return info["regType"] == "normal"; });
    const QJsonValue info = normal != slideInfos.end() ? QJsonValue(*normal) : slideInfos.last();
    QHash<QString, Amount> amounts;
    collect(info, amounts);

    UserUnits user;
    user.regIndex = info["regIndex"].toInt(-1);
    for (auto it = amounts.begin(); it != amounts.end(); ++it) {
        Unit unit{it.key(),
                  it.key().section('*', 1, 1),
                  it.key().section('*', 2, 2),
                  it->letters,
                  it->paragraphs,
                  it->isNumbered,
                  it->isMarked,
                  {}};
        if (unit.type.isEmpty())
            continue;
        for (const QString& length : it->lengths.split('*', Qt::SkipEmptyParts))
            unit.lengths.append(length.toInt());
        if ((objectLetters + textLetters).contains(unit.letter()))
            user.units.append(unit);
        user.hasNumerals = user.hasNumerals || (unit.letter() == 'i' && unit.item() > 0);
    }
    std::sort(user.units.begin(), user.units.end(), [](const Unit& a, const Unit& b) {
        return std::tuple(readingRank(a), numbersOf(a.index), a.type) <
               std::tuple(readingRank(b), numbersOf(b.index), b.type);
    });
    return user;
}

std::optional<Pairing> pairUnits(const UserUnits& user, const Design& design)
{
    return Pairer(user, design).run();
}
