// A template with a diagram, and which of its units the diagram is.
#pragma once

#include "zenpando/web/utils/kmatchtemplateinfo.h"

struct KMatchDiagramInfo : KMatchTemplateInfo {
    void clear() override { *this = KMatchDiagramInfo(); }
    void copyFrom(const KTemplateInfo& other) override
    {
        KMatchTemplateInfo::copyFrom(other);
        if (const auto* diagram = dynamic_cast<const KMatchDiagramInfo*>(&other)) {
            groupCode = diagram->groupCode;
            unitType = diagram->unitType;
            unitIndex = diagram->unitIndex;
        }
    }

    QString groupCode;
    QString unitType;
    QString unitIndex;
};
