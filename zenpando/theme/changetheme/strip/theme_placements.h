// Where a strip of themes stands, as the service, the page and the telemetry are told.
#pragma once

#include <QString>

class KCommand;

struct ThemePlacement {
    QString position; // of the service
    QString stripEntrance;
    QString dropDownEntrance;
    QString resourceType; // of the drop-down's page
    QString suffix;

    QString decorate(const QString& entrance) const { return suffix.isEmpty() ? entrance : entrance + '_' + suffix; }
};

ThemePlacement themePlacement(const KCommand& command); // by its property "id", else by its name
