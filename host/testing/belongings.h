// What a person would miss in a presentation: words, pictures and media by their bytes, tables, charts, links, notes.
// It is read from the saved file, with nothing of the engine.
#pragma once

#include <QMap>
#include <QStringList>

using Belongings = QMap<QString, int>; // "word garden" → how often

Belongings belongingsOf(const QByteArray& file);
QStringList lostBetween(const QByteArray& before, const QByteArray& after); // empty when all is still there

// One of the sample talks, such as "en-16x9" or "zh-4x3-branded". Its slides:
// 1 cover, 2 agenda, 3 section, 4 three short points (with notes), 5 five long ones, 6 nested points with a link,
// 7 prose, 8 text and photo, 9 annotated screenshot, 10 table, 11 chart, 12 flow chart, 13 drawn cards, 14 end.
// Those of "film": 1 cover, 2 a film, 3 a film beside points, 4 end.
// Those of "photos": 1 cover, 2 two photos, 3 five of all kinds, 4 nine, 5 text and three photos, 6 one photo, 7 end.
QString sampleTalk(const QString& name = QStringLiteral("en-16x9"));
