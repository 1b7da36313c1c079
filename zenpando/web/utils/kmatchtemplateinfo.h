// A template slide that a service found for the user's slide, and how the units of both belong together.
#pragma once

#include "zenpando/web/utils/ktemplateinfo.h"

#include <QPair>
#include <QVariantMap>
#include <QVector>

struct KMatchTemplateInfo : KTemplateInfo {
    void clear() override { *this = KMatchTemplateInfo(); }
    // The shape pairs and the kind stay: they belong to the request that this record was made for.
    void copyFrom(const KTemplateInfo& other) override
    {
        const auto* match = dynamic_cast<const KMatchTemplateInfo*>(&other);
        if (!match)
            return KTemplateInfo::copyFrom(other);
        KMatchTemplateInfo copy = *match;
        copy.shapePairs = shapePairs;
        copy.mobanType = mobanType;
        *this = copy;
    }

    using UnitPairs = QVector<QPair<QString, QString>>; // each of the user's units with its partner in the template

    int score = -1;
    QString sid; // slide
    QString stp; // its kind
    int sdx = -1;
    QString mid; // master
    UnitPairs diagramPairs;
    UnitPairs shapePairs;
    bool needsAdapting = true;
    QString mobanType;
};

// From the record of a list or a page, in place of what the info held. False for an empty record, which changes
// nothing.
bool readTemplateRecord(KMatchTemplateInfo& info, const QVariantMap& record, int screenType);
