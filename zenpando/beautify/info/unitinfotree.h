// Units as pages and services are told of them: a map for each type under its short name ("txt", "seq" ...), with
// lists that have an entry for each unit. Diagrams and their items hold the maps of their children.
#pragma once

#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/info/unit_groups.h"

// Made for one payload: what it counts and collects is of all units that it was given.
class UnitInfoTree
{
public:
    using Units = std::vector<KPandoBeautifyUnit*>;

    explicit UnitInfoTree(MatchInfoOptions options = {});

    void build(const Units& siblings, QVariantMap& out); // its other entries stay

    int diagramCount() const { return m_diagramCount; }
    QString diagramCountName() const; // "none", "single" or "multiple"
    // Of the groups that have shapes.
    const QVariantList& shapeIds() const { return m_shapeIds; }
    const QVariantList& unitIds() const { return m_unitIds; }
    const QVariantList& pictureUnitIds() const { return m_pictureUnitIds; } // when objects are measured

private:
    class Lists;

    QVariantMap containerGroup(const UnitGroup& group);
    QVariantMap containerItem(const KPandoBeautifyUnit& unit, Lists& lists);
    QVariantMap leafGroup(const UnitGroup& group);
    void describeLeaf(const KPandoBeautifyUnit& unit, Lists& lists);
    void describeObject(const KPandoBeautifyUnit& unit, Lists& lists);

    MatchInfoOptions m_options;
    int m_diagramCount = 0;
    QVariantList m_shapeIds;
    QVariantList m_unitIds;
    QVariantList m_pictureUnitIds;
};
