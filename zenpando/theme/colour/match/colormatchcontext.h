// One shape of a diagram takes a theme colour wherever its records tell of an accent, in the recorded tint. Nothing
// gets a fill, line or effect that it didn't have.
#pragma once

#include "zenpando/theme/colour/elementlook.h"

#include <QVariantMap>

namespace theme_color
{

class ColorMatchContext
{
public:
    ColorMatchContext(Shape& shape, int themeColorIndex);
    static QVariantMap valueOf(Shape& shape); // empty when it has none that can be read

    void apply();

private:
    QVariantMap recordOf(Level level, const char* element) const;
    void applyFillColorMatch(const ElementLook& look);
    void applyLineColorMatch(const ElementLook& look) const;
    void applyEffectsColorMatch(const ElementLook& look) const;
    void applyThreeDColorMatch(Level level) const;

    bool applySchemeColorRecord(drawing::Color& color, const QVariantMap& record) const;
    void applySolidColorMatch(drawing::Fill& fill, const QVariantMap& record) const;
    void applyPatternColorMatch(drawing::Fill& fill, const QVariantMap& record) const;
    void applyGradientStopsColorMatch(drawing::Fill& fill, const QVariantList& records) const;
    void applyLegacyTag(drawing::Fill& fill, const QString& key) const;
    void convertGradientRecordToSolid(Level level, drawing::Fill& fill, QVariantMap record);

    Shape& m_shape;
    QVariantMap m_matchValue;
    int m_themeColorIndex;
};

} // namespace theme_color
