// A template as the matching services describe it, with the slide of it that is meant.
#pragma once

#include "zenpando/web/utils/ktemplateinfo.h"

struct KMatchTemplateInfo : KTemplateInfo {
    void clear() override { *this = KMatchTemplateInfo(); }

    int score = -1;
    QString sid; // of the slide; records of several templates are told apart by it
    QString stp; // kind of slide
    int sdx = -1;
    QString mid;
    QString mobanType;
};
