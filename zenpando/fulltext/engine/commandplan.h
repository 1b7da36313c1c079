// Which commands a slide, or all slides of a job, are to get, with the parameters that the page gave for each.
#pragma once

#include <QMap>
#include <QVariantMap>

class CommandPlan
{
public:
    // A new layout brings back the skin, fonts and colours that were chosen before; a new skin drops fonts and colours.
    void setPlanParameters(int kind, const QVariantMap& parameters);

    QVariantMap parameters(int kind) const { return m_parameters.value(kind); }
    QList<int> kinds() const { return m_parameters.keys(); }
    bool isKindEnabled(int kind) const { return m_enabled.value(kind); }
    void enableKind(int kind) { enable(kind, true); }
    void disableKind(int kind) { enable(kind, false); }
    void disableAllKinds();
    void removeKind(int kind);

private:
    void enable(int kind, bool enabled); // nothing for a kind without parameters

    QMap<int, QVariantMap> m_parameters;
    QMap<int, bool> m_enabled;
};
