// A beautify unit is one thing on a beautified or recognised slide as a person sees it: a title, a picture, a diagram,
// an item of it. Its tags say what it is. A unit lives no longer than the call that made it; it keeps what it read, so
// it doesn't see later changes of these tags.
#pragma once

#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/units/kbeautifytags.h"

#include <QMap>

#include <memory>
#include <optional>

class Shape;

// What is known of a unit beforehand. Null texts are read from its tags when they are asked for; empty ones are known
// to be empty.
struct UnitIdentity {
    QString unitType;
    QString unitIndex;
    QString altUnitIndex; // as it stood before the unit made room for others
    QString templateCategory;
    QString templateIndex;
    QString diagramGroupCode;
    QString unitId;
    QString layerLevel;
    QString unitSubType;
    QString diagramSubType;
    QString diagramModelType;
    QString tagVersion;
};

class KBeautifyUnitBase
{
public:
    virtual ~KBeautifyUnitBase();
    KBeautifyUnitBase(const KBeautifyUnitBase&) = delete;
    KBeautifyUnitBase& operator=(const KBeautifyUnitBase&) = delete;

    Shape* shape() const { return m_shape; } // null for units that only group others or cover a part of a text
    virtual bool isBeautifyUnit() const = 0;

    KBeautifyTags& tags() const
    {
        return m_shapeTags ? static_cast<KBeautifyTags&>(*m_shapeTags) : static_cast<KBeautifyTags&>(*m_ownTags);
    }
    QString tagValue(const QString& name, const QString& fallback = {}) const; // an empty value reads as the fallback
    HRESULT setTag(const QString& name, const QString& value) { return tags().setValue(name, value); }
    HRESULT removeTag(const QString& name) { return tags().remove(name); }
    HRESULT clearTags(TagsToClear which = TagsToClear::All) { return ::clearTags(tags(), which); }

    const QString& unitType() const;                  // "l_h_t": letters from the outermost container down
    const QString& unitIndex(bool alt = false) const; // "1_2_1": a number for each letter; ones when nothing is written
    const QString& templateCategory() const;          // "diagram" when nothing is written
    const QString& templateIndex() const;
    const QString& diagramGroupCode() const;
    const QString& unitId() const;
    const QString& givenUnitId() const { return m_known.unitId; } // empty when the unit knows it only by its shape
    const QString& layerLevel() const;                            // "1" when nothing is written
    const QString& unitSubType() const;
    const QString& diagramSubType() const;
    const QString& diagramModelType() const;
    const QString& ownTagVersion() const;
    int diagramUniqueId() const; // -1 = none

    // These change what the unit answers, not its tags.
    void setUnitType(const QString& type);
    void setAltUnitIndex(const QString& index) { m_known.altUnitIndex = index; }
    void setUnitIndex(const QString& index) { m_known.unitIndex = index; }
    void setDiagramSubType(const QString& type) { m_known.diagramSubType = type; }
    void setDiagramModelType(const QString& type) { m_known.diagramModelType = type; }

    const QString& unitTypeLetter() const;
    QString unitTypePrefix() const { return BEAUTIFYDOCUMENT::firstPathPart(unitType()); }
    QString unitTypeWithoutLetter() const { return BEAUTIFYDOCUMENT::parentPath(unitType()); }
    QString topIndex(bool alt = false) const { return BEAUTIFYDOCUMENT::firstPathPart(unitIndex(alt)); }
    QString leafIndex(bool alt = false) const { return BEAUTIFYDOCUMENT::lastPathPart(unitIndex(alt)); }
    QString parentIndex(bool alt = false) const { return BEAUTIFYDOCUMENT::parentPath(unitIndex(alt)); }
    QString parentLayerLevel() const; // its parts are joined by '*'
    QString layerLevelLeaf() const { return BEAUTIFYDOCUMENT::lastPathPart(layerLevel()); }

    // Id, type and index, joined by '*'. Raw: as the tag says.
    QString fullUnitId(bool raw = false) const;
    QString parentFullUnitId(bool raw = false) const; // empty for top-level units

    QString presetText() const; // what the template wrote into the shape
    bool isPresetTextUnchanged() const;

    // What the letter says.
    bool isUnitTypeI() const { return unitTypeLetter() == QLatin1String("i"); }
    bool isUnitTypeX() const { return unitTypeLetter() == QLatin1String("x"); } // icon
    bool isUnitTypeAOrB() const { return BEAUTIFYDOCUMENT::isTitleOrSubTitleUnitType(unitTypeLetter()); }
    bool isUnitTypeDOrJ() const { return BEAUTIFYDOCUMENT::isUnitTypeDOrJ(unitTypeLetter()); }
    bool isUnitTypeAlpha() const { return BEAUTIFYDOCUMENT::isChartUnitType(unitTypeLetter()); }
    bool isUnitTypeBeta() const { return BEAUTIFYDOCUMENT::isTableUnitType(unitTypeLetter()); }
    bool isUnitTypeEta() const { return BEAUTIFYDOCUMENT::isUnitTypeEta(unitTypeLetter()); }
    bool isUnitTypeTheta() const { return BEAUTIFYDOCUMENT::isVideoUnitType(unitTypeLetter()); }
    bool isUnitTypeIWithSubTypeH() const { return isUnitTypeI() && unitSubType() == QLatin1String("h"); }
    bool isGraphicUnit() const { return BEAUTIFYDOCUMENT::isGraphicUnitType(unitTypeLetter()); }
    bool isTypeHOrGraphic() const { return BEAUTIFYDOCUMENT::isUnitTypeHOrGraphic(unitTypeLetter()); } // has children
    bool isTypePrefixGraphic() const { return BEAUTIFYDOCUMENT::isGraphicUnitType(unitTypePrefix()); }
    bool isGroupedElementUnit() const { return !isTypeHOrGraphic() && !diagramGroupCode().isEmpty(); }

    bool isCompatibleUnit() const;
    bool isContentsTitleUnit() const;
    bool isHighlightUnit() const;
    bool isNumVisual() const; // shows a value of a number diagram

protected:
    KBeautifyUnitBase(Shape* shape, UnitIdentity&& identity);
    virtual QString findUnitId() const; // when none was given

private:
    const QString& known(QString& text, const QString& tag) const;
    bool isFlagSet(const QString& tag) const;

    Shape* m_shape;
    mutable std::optional<KPandoBeautifyTags> m_shapeTags;
    std::unique_ptr<KBeautifyTags> m_ownTags; // of units without shape
    mutable UnitIdentity m_known;
    mutable QString m_letter; // of the type; asked for all the time
};

// The unit of one shape, for a look at its tags.
class KBeautifyShapeUnit : public KBeautifyUnitBase
{
public:
    explicit KBeautifyShapeUnit(Shape* shape)
        : KBeautifyUnitBase(shape, {})
    {
    }

    bool isBeautifyUnit() const override;
    HRESULT copyTagsFrom(Shape* source, bool familyOnly);
};
