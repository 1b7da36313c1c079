#include "service/store/fontgroups.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

FontGroups::FontGroups(const QString& folder)
{
    QFile file(folder + "/fonts.json");
    if (!file.open(QIODevice::ReadOnly))
        return;
    const QJsonDocument list = QJsonDocument::fromJson(file.readAll());
    for (const QJsonValue entry : list["groups"].toArray()) {
        FontGroup group{entry["id"].toInt(), entry["names"]["en"].toString(), entry["names"]["zh"].toString(),
                        entry["styles"].toVariant().toStringList()};
        for (const QJsonValue font : entry["fonts"].toArray())
            group.faces.append(font["name"].toString());
        group.card = entry["card"].toString();
        m_groups.append(group);
    }
    const QJsonObject widths = list["widths"].toObject();
    for (auto width = widths.begin(); width != widths.end(); ++width)
        m_widths.insert(width.key(), width->toDouble());
}

const FontGroup* FontGroups::byId(int id) const
{
    const auto found = std::ranges::find(m_groups, id, &FontGroup::id);
    return found == m_groups.end() ? nullptr : &*found;
}

QVector<const FontGroup*> FontGroups::forDeck(const QString& heading, const QString& body) const
{
    constexpr double usualWidth = 0.48, noticed = 0.005;
    const double most = m_widths.value(body, usualWidth) + noticed;
    QVector<const FontGroup*> order;
    for (const FontGroup& group : m_groups)
        if (group.heading() != heading || group.body() != body)
            order.append(&group);
    std::ranges::stable_partition(order, [&](const FontGroup* group) { return m_widths.value(group->body()) <= most; });
    return order;
}
