// Owns the units of a slide or diagram and builds their tree. Each new unit gets an index that no other has, and a
// parent: one that is there, or one made up without shape.
#pragma once

#include "zenpando/document/units/kpandobeautifyunit.h"

class KBeautifyUnitRoot
{
public:
    // Diagram models leave combinations without children, and parents that they make up without diagram type.
    enum class Use { Slide, DiagramModel };
    explicit KBeautifyUnitRoot(Use use = Use::Slide);
    virtual ~KBeautifyUnitRoot();
    KBeautifyUnitRoot(const KBeautifyUnitRoot&) = delete;
    KBeautifyUnitRoot& operator=(const KBeautifyUnitRoot&) = delete;

    virtual void clear(); // all units are gone then
    KPandoBeautifyUnit& addUnit(std::unique_ptr<KPandoBeautifyUnit> unit);

    std::vector<KPandoBeautifyUnit*> units() const; // parents and children alike, as they were added
    int letterCount(const QString& letter) const { return m_letterCounts.value(letter); } // top-level units

    // The first that fits; null without one. "alt" compares the indexes that the tags give.
    // Key: category, template index, group code, type and index, joined by '*'.
    KPandoBeautifyUnit* findUnitByKey(const QString& key, bool alt) const;
    KPandoBeautifyUnit* findUnitByGroupCode(const QString& groupCode, const QString& type, const QString& index,
                                            bool alt) const;
    KPandoBeautifyUnit* findUnit(const QString& type, const QString& index) const;
    // Below the parent with this type and index; of any template when that is empty.
    std::vector<KPandoBeautifyUnit*> findChildUnits(const QString& parentType, const QString& parentIndex,
                                                    const QString& templateIndex) const;
    std::vector<KPandoBeautifyUnit*> collectGraphicUnits() const;
    bool hasGraphicUnit() const;

protected:
    void removeTopUnit(const KPandoBeautifyUnit& unit); // one without parent and children

private:
    void registerUnit(KPandoBeautifyUnit& unit);
    int moveToFreeIndex(const KPandoBeautifyUnit& unit, QString& index) const;
    void attachToParent(KPandoBeautifyUnit& unit);
    void addChildCounted(KPandoBeautifyUnit& parent, KPandoBeautifyUnit& child) const;
    KPandoBeautifyUnit& createParentUnit(const KPandoBeautifyUnit& child);
    template<typename Condition>
    KPandoBeautifyUnit* findFirst(const Condition& condition) const;

    Use m_use;
    std::vector<std::unique_ptr<KPandoBeautifyUnit>> m_units;
    std::vector<const KPandoBeautifyUnit*> m_renumberedHeads; // later units of the same diagram move along
    QMap<QString, int> m_letterCounts;
};
