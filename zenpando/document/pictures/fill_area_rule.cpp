#include "zenpando/document/pictures/fill_area_rule.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QMap>

namespace
{

constexpr int lastEffect = 4;

FillAreaRule::Mode modeNamed(const QString& name)
{
    static const QMap<QString, FillAreaRule::Mode> modes = {{QString(), FillAreaRule::Adaptive},
                                                            {QStringLiteral("adaptive"), FillAreaRule::Adaptive},
                                                            {QStringLiteral("full"), FillAreaRule::Full},
                                                            {QStringLiteral("fix"), FillAreaRule::Fixed}};
    return modes.value(name.toLower(), FillAreaRule::OtherMode);
}

QVector<int> effectsIn(const QJsonArray& texts)
{
    QVector<int> effects;
    for (const QJsonValue& text : texts)
        if (const int effect = text.toString().toInt(); effect >= 1 && effect <= lastEffect)
            effects.append(effect);
    return effects;
}

} // namespace

FillAreaRule parseFillAreaRule(const QJsonObject& json)
{
    const auto text = [&](const char* key) { return json[QLatin1String(key)].toString(); };
    const auto number = [&](const char* key) { return json[QLatin1String(key)].toDouble(); };

    FillAreaRule rule;
    rule.fillMode = modeNamed(text("fill_mode"));
    // Templates write the key like this.
    if (text("sacle_strategy").compare(QLatin1String("stretch"), Qt::CaseInsensitive) == 0)
        rule.scaleStrategy = FillAreaRule::Stretch;
    rule.fillEffects = effectsIn(json[QLatin1String("fill_effect")].toArray());
    rule.widthMax = number("width_max");
    rule.widthMin = number("width_min");
    rule.heightMax = number("height_max");
    rule.heightMin = number("height_min");
    rule.fillAlign = text("fill_align");
    return rule;
}

FillAlign fillAlignCode(const QString& text)
{
    static const struct {
        const char* name;
        const char* shortName;
    } names[] = {{"lefttop", "lt"},      {"leftbottom", "lb"},  {"leftmiddle", "lm"}, {"righttop", "rt"},
                 {"rightbottom", "rb"},  {"rightmiddle", "rm"}, {"centertop", "ct"},  {"centerbottom", "cb"},
                 {"centermiddle", "cm"}, {"all", "all"}};
    const QString wanted = text.toLower();
    for (int code = AlignLeftTop; code <= AlignAll; ++code)
        if (wanted == QLatin1String(names[code].name) || wanted == QLatin1String(names[code].shortName))
            return FillAlign(code);
    return NoFillAlign;
}
