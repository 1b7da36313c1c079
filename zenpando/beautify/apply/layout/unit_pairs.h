// Units as pairs name them: the slide's id, type and index, joined by '*'.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

class KBeautifyUnitRoot;

QString makeUnitPairKey(int slideId, const QString& type, const QString& index);

// While a layout is tried on a copy of the slide, the id doesn't count.
bool namesSameUnit(const QString& one, const QString& other);

int findPair(const UnitPairs& pairs, const QString& key);          // the first one of this user's unit; -1 without one
QString findPairedKey(const UnitPairs& pairs, const QString& key); // its partner; empty without one

// The pairs of a service, for the slide with this id. Keys without an id stay as they are.
UnitPairs rekeyedPairs(UnitPairs pairs, int slideId);

KPandoBeautifyUnit* findUnitOfKey(const KBeautifyUnitRoot& units, const QString& key); // by type and index; else null
Units topLevelUnits(const KBeautifyUnitRoot& units);
