// Diagrams as templates leave them, and a short way into the maps that tell of them.
#pragma once

#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/testing/deck.h"

inline KBeautifyOperations& operations()
{
    return KBeautifyOperations::instance();
}

// The last shape becomes a unit of the diagram of template 7.
inline Deck& asUnit(Deck& made, const QString& type, const QString& index, const QMap<QString, QString>& more = {})
{
    made.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue).tagged(TagKey::templateIndex, "7");
    made.tagged(TagKey::unitType, type).tagged(TagKey::unitIndex, index);
    made.tagged(TagKey::diagramGroupCode, type.left(1) + "1-1");
    for (auto tag = more.begin(); tag != more.end(); ++tag)
        made.tagged(tag.key(), *tag);
    return made;
}

inline QString diagramKey(const QString& letter)
{
    return "diagram*7*" + letter + "1-1*" + letter + "*1";
}

inline Deck& addVisual(Deck& made, const QString& name, const QString& type, const QString& index, int modes)
{
    return asUnit(made.shape(name), type, index,
                  {{TagKey::isNumVisual, "1"},
                   {TagKey::numVisualChangeModes, QString::number(modes)},
                   {TagKey::numVisualBindId, index.section('_', 1, 1)},
                   {TagKey::numValue, "40"}});
}

// Item 1: a "bar" that grows to the right, followed by its "label", and an "icon".
// Item 2: a "ring" and its "words". Item 3: a row of "figure1" to "figure5".
inline Deck numberDeck()
{
    Deck made = deck().slide();
    addVisual(made, "bar", "ε_h_h_i", "1_1_1_1", 8).at(100, 50, 120, 30).fill(accent(1));
    made.tagged(TagKey::numVisualDirections, "8").tagged(TagKey::numVisualMaxWidth, "300");
    made.tagged(TagKey::followerIds, "7*ε_h_h_i*1_1_2_1").tagged(TagKey::followerGaps, "10");
    made.tagged(TagKey::followerSides, "r").tagged(TagKey::fillSchemeColor, "5");
    addVisual(made, "label", "ε_h_h_i", "1_1_2_1", 32).at(230, 50, 80, 30).text("40%");
    made.picture(plainImage(Qt::gray)).at(40, 35, 40, 60).lastShape().setName("icon");
    asUnit(made, "ε_h_x", "1_1_1", {{TagKey::iconFileId, "star"}, {TagKey::iconStyle, "2"}});

    addVisual(made, "ring", "ε_h_h_i", "1_2_1_1", 16).at(100, 120, 150, 150);
    asUnit(made.shape("words").at(270, 170, 200, 40).text("Returning guests"), "ε_h_f", "1_2_1");

    for (int i = 1; i <= 5; ++i) {
        addVisual(made, QString("figure%1").arg(i), "ε_h_h_x", QString("1_3_1_%1").arg(i), 1);
        made.at(float(i * 100), 320, 80, 80).tagged(TagKey::iconFileId, "man").tagged(TagKey::iconStyle, "1");
        made.tagged(TagKey::numVisualMainColor, "6").tagged(TagKey::numVisualSecondColor, "14");
    }
    return made;
}

// "seq/cpl/cpls/0": keys of maps and positions in lists.
inline QVariant at(QVariant value, const QString& path)
{
    for (const QString& step : path.split('/'))
        value = value.type() == QVariant::List ? value.toList().value(step.toInt()) : value.toMap().value(step);
    return value;
}

// A list as one text, joined by blanks.
inline std::string textAt(const QVariant& value, const QString& path)
{
    const QVariant found = at(value, path);
    return (found.type() == QVariant::List ? found.toStringList().join(' ') : found.toString()).toStdString();
}
