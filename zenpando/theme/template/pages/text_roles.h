// Corrects what the texts of covers, agendas, section and end slides are, in the slide's tags and in its snapshot. All
// of it stands inside the caller's step.
#pragma once

#include "zenpando/theme/template/pages/pagerecord.h"

void setUnitType(PageRecord& page, int shapeId, const QString& type, const QString& subtype = {}); // empty: it stays

void chooseTitle(PageRecord& page); // when it has none
void demoteLongTitles(PageRecord& page);
void markAuthorCompanyDate(PageRecord& page);
void correctContentsHeading(PageRecord& page);
