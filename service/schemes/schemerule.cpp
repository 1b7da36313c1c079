#include "service/schemes/schemerule.h"

#include "service/package/theme.h"
#include "service/schemes/lab.h"

#include <algorithm>

namespace
{

constexpr int accentCount = 6;
constexpr double leastChroma = 8;   // below, a colour looks grey
constexpr double hueForGreys = 262; // a quiet blue goes with them
constexpr double apartFromLast = 26;
constexpr double apartFromAll = 15;

struct Tone {
    double chroma;   // of added accents
    double darkTint; // of the darker grounds
    double lightTint;
};

Tone toneOf(Mood mood)
{
    return mood == Mood::Bright ? Tone{68, 26, 5} : mood == Mood::Soft ? Tone{36, 14, 4} : Tone{50, 34, 10};
}

QVector<double> turnsOf(Harmony harmony)
{
    switch (harmony) {
    case Harmony::OneHue:
        return {0, 14, -14};
    case Harmony::Neighbours:
        return {32, -32, 62, -62, 0};
    case Harmony::Complement:
        return {180, 20, 205, -20, 155};
    case Harmony::Triad:
        return {120, 240, 0, 140, 260};
    }
    return {};
}

struct Grounds {
    QColor dark1, light1, dark2, light2;
};

// Tinted by the first colour, as far as that has a hue. White stays pure: decks mix their greys of it, which would take
// on the hue of any tint in its full strength.
Grounds groundsOf(const Lab& first, const Tone& tone)
{
    const double share = std::min(1.0, first.chroma() / 40);
    const auto tinted = [&](double lightness, double chroma) {
        return Lab::polar(lightness, chroma * share, first.hue()).color();
    };
    return {tinted(12, tone.darkTint * 0.4), QColor(Qt::white), tinted(24, tone.darkTint),
            tinted(95, tone.lightTint)};
}

QVector<Lab> candidatesFor(double hue, const QVector<double>& turns, int from, const Tone& tone, const Grounds& grounds)
{
    QVector<Lab> candidates;
    for (const double chromaShare : {1.0, 0.62, 0.34})
        for (int turn = 0; turn < turns.size(); ++turn)
            for (const double lightness : {52.0, 59.0, 46.5}) {
                const double degrees = hue + turns[(from + turn) % turns.size()];
                const QColor color = Lab::polar(lightness, tone.chroma * chromaShare, degrees).color();
                if (contrast(color, grounds.light1) >= visibleContrast &&
                    contrast(color, grounds.dark1) >= visibleContrast)
                    candidates.append(Lab::of(color));
            }
    return candidates;
}

// 1 and more: it looks like none of those before.
double differenceFrom(const QVector<Lab>& accents, const Lab& candidate)
{
    double least = candidate.distanceTo(accents.last()) / apartFromLast;
    for (const Lab& accent : accents)
        least = std::min(least, candidate.distanceTo(accent) / apartFromAll);
    return least;
}

QString nameOf(const QColor& color)
{
    return color.name().mid(1).toUpper();
}

} // namespace

QStringList makeScheme(const QVector<QColor>& given, Harmony harmony, Mood mood)
{
    const Tone tone = toneOf(mood);
    const Lab first = Lab::of(given.first());
    const double hue = first.chroma() < leastChroma ? hueForGreys : first.hue();
    const Grounds grounds = groundsOf(first, tone);

    QVector<Lab> accents;
    QStringList names;
    for (const QColor& color : given.mid(0, LargestChoice)) {
        accents.append(Lab::of(color));
        names.append(nameOf(color));
    }
    while (accents.size() < accentCount) {
        const QVector<Lab> candidates =
            candidatesFor(hue, turnsOf(harmony), accents.size() - given.size(), tone, grounds);
        const auto differs = [&accents](const Lab& one) { return differenceFrom(accents, one); };
        const auto plain = std::ranges::find_if(
            candidates, [](double difference) { return difference >= 1; }, differs);
        accents.append(plain != candidates.end() ? *plain : *std::ranges::max_element(candidates, {}, differs));
        names.append(nameOf(accents.last().color()));
    }

    const auto link = [&](double chroma, double turn) { return Lab::polar(48, chroma, hue + turn).color(); };
    return QStringList{nameOf(grounds.dark1), nameOf(grounds.light1), nameOf(grounds.dark2), nameOf(grounds.light2)} +
           names + QStringList{nameOf(link(tone.chroma, 0)), nameOf(link(tone.chroma * 0.5, 45))};
}
