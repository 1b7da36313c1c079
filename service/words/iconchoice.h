// Which icon suits which text.
#pragma once

#include "service/words/glossary.h"

#include <QJsonArray>

// An entry of the icons' list for each text. None comes twice but the plain mark, which stands where nothing fits.
QVector<QJsonObject> chooseIcons(const QStringList& texts, const QJsonArray& icons, const Glossary& glossary);
