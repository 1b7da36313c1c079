/*
 * Finds out which colours and faces a presentation shows by weighing fills by their area and words
 * by their letters over all slides. paletteOf first asks how much of both is written in colours
 * that the scheme lacks. If that is at most half of each, it returns the deck's own scheme,
 * perhaps with another text colour; otherwise it builds a palette from the weights. facesOf counts
 * letters for each face, titles and texts apart. Both visit words through forEachRun, and both
 * settle ties by value or name, so results don't depend on the order of a hash.
 */
#include "service/cloning/palette.h"

#include "service/cloning/groundpicture.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <algorithm>

namespace
{

// So 250 letters count like a fill of half a page.
constexpr double lettersOfPage = 500; // they weigh as much as a fill of the whole page
// On the scale of difference(), where black and white are about 765 apart.
constexpr double leastDifference = 70;
constexpr int accentCount = 6;

using Weights = QHash<QRgb, double>;

// Heaviest first, by the negated weight; equal weights go by the colour's value.
QVector<QColor> inOrder(const Weights& weights)
{
    QVector<QRgb> colors = QVector<QRgb>::fromList(weights.keys());
    std::ranges::sort(colors, [&](QRgb one, QRgb other) {
        return std::pair(-weights[one], one) < std::pair(-weights[other], other);
    });
    QVector<QColor> order;
    for (const QRgb color : colors)
        order.append(QColor(color));
    return order;
}

// As eyes weigh the three parts.
double difference(const QColor& one, const QColor& other)
{
    const double red = one.red() - other.red(), green = one.green() - other.green(), blue = one.blue() - other.blue();
    // The redder the two are, the more red counts and the less blue. The three factors add up to
    // 9, so greys differ by three times their distance: 23 steps give 69, which is still alike,
    // and 24 give 72.
    const double mean = (one.red() + other.red()) / 512.0;
    return std::sqrt((2 + mean) * red * red + 4 * green * green + (3 - mean) * blue * blue);
}

// Every run of a slide with words, whether it belongs to the title, and what it inherits.
template<class Visit>
void forEachRun(const SourceSlide& slide, Visit visit)
{
    // The title's parts name their shapes by index into content.shapes, the same index that the
    // loop below counts.
    QSet<int> titles;
    for (const Passage& passage : slide.reading.title)
        for (const TextPart& part : passage.parts)
            titles.insert(part.shape);
    for (int i = 0; i < slide.content.shapes.size(); ++i) {
        const pugi::xml_node shape = slide.content.shapes[i].node;
        if (!shape || !textBodyOf(shape))
            continue;
        const Inheritance inheritance(slide.file, shape);
        // Runs of mere space are passed over. Texts are simplified, so repeated blanks don't add
        // weight.
        for (const pugi::xml_node paragraph : textBodyOf(shape).children("a:p"))
            for (const pugi::xml_node run : runsOf(paragraph))
                if (const QString text = textOfRun(run).simplified(); !text.isEmpty())
                    visit(inheritance, run, text, titles.contains(i));
    }
}

// Areas are in pages, summed over all slides, and overlapping shapes each count in full; letters
// are simple counts.
struct Usage {
    Weights fills, titleInks, textInks;
    double plainArea = 0, area = 0; // plain: written as a colour that the scheme doesn't have
    double plainLetters = 0, letters = 0;
};

bool isPlain(const pugi::xml_node& fill, const Theme& theme)
{
    const pugi::xml_node color = fill.child("a:srgbClr");
    // A fixed colour that equals one of the scheme's doesn't count as plain. The scheme is
    // searched for "#rrggbb" in lower case, so the value is brought into that form.
    return color && !theme.scheme().contains('#' + QString(color.attribute("val").value()).toLower());
}

Usage usageOf(const SourceDeck& deck)
{
    Usage usage;
    const QRectF page({}, deck.size());
    for (const SourceSlide& slide : deck.slides()) {
        // The shapes of master and layout are in `behind` of each slide that shows them, so they
        // weigh as often as they are seen.
        for (const Ornament& shape : slide.behind + slide.own) {
            const QColor color = slide.theme.fillOf(shape.shape);
            if (!color.isValid() || color.alphaF() < 0.5)
                continue;
            // Only the part on the page counts; what hangs over its edge adds nothing.
            const double share = areaOf(shape.box & page) / areaOf(page);
            usage.fills[color.rgb()] += share;
            usage.area += share;
            usage.plainArea += share * isPlain(shape.shape.child("p:spPr").child("a:solidFill"), slide.theme);
        }
        forEachRun(
            slide, [&](const Inheritance& inheritance, const pugi::xml_node& run, const QString& text, bool isTitle) {
                const QColor ink = inheritance.inkOf(run, slide.theme);
                (isTitle ? usage.titleInks : usage.textInks)[ink.rgb()] += text.size() / lettersOfPage;
                usage.letters += text.size();
                usage.plainLetters += text.size() * isPlain(run.child("a:rPr").child("a:solidFill"), slide.theme);
            });
    }
    return usage;
}

QColor turned(const QColor& color, int degrees, double lighter)
{
    // Greys have a hue of -1 and keep it. Adding 1 before fmod keeps backward turns in range: 0.05
    // turned by -28 degrees is 0.05 - 0.078 + 1 = 0.972.
    const double hue = color.hslHueF() < 0 ? -1 : std::fmod(color.hslHueF() + degrees / 360.0 + 1, 1.0);
    return QColor::fromHslF(hue, color.hslSaturationF(), std::clamp(color.lightnessF() + lighter, 0.15, 0.85)).toRgb();
}

} // namespace

Palette paletteOf(const SourceDeck& deck)
{
    const Usage usage = usageOf(deck);
    const SourceSlide* text = deck.exampleOf(PageKind::Text);
    // exampleOf gives null if no slide is of that kind; the first slide then stands in, so the
    // deck must have one.
    const SourceSlide& example = text ? *text : deck.slides().first();
    const PageLook look = deck.look(PageKind::Text);
    const QRectF page({}, deck.size());
    // On a page of 960 by 540 points this runs from 96, 162 to 864, 432, which leaves out the
    // edges and the top, where ornaments and titles tend to be.
    const QRectF middle =
        page.adjusted(page.width() * 0.1, page.height() * 0.3, -page.width() * 0.1, -page.height() * 0.2);
    const QColor ground = GroundPicture(example.file, look).average(middle);
    const QVector<QColor> textInks = inOrder(usage.textInks);
    // Written as products, so that a deck without fills or words compares 0 with 0 and keeps its
    // scheme.
    if (2 * usage.plainArea <= usage.area && 2 * usage.plainLetters <= usage.letters) {
        Palette palette{example.theme.scheme()};
        // A master may write in another colour than the scheme has for texts.
        const QString role = example.file.root(example.file.master()).child("p:clrMap").attribute("tx1").value();
        // p:clrMap tells which colour of the scheme plays the part of tx1, and its index among the
        // names is its index in the palette. At -1 the scheme stays as it is.
        const int place = Theme::schemeNames().indexOf(role);
        const QColor usual = example.theme.color("tx1");
        // The commonest ink takes over only if it clearly differs from the scheme's and can be
        // read on the ground at least as well.
        if (!textInks.isEmpty() && place >= 0 && difference(textInks[0], usual) > leastDifference &&
            contrast(textInks[0], ground) >= std::max(readableContrast, contrast(usual, ground)))
            palette.colors[place] = textInks[0].name();
        return palette;
    }

    // Without any words, black or white stands in, whichever has more contrast with the ground.
    const QColor ink =
        shadeFor(textInks.value(0, contrast(Qt::black, ground) > contrast(Qt::white, ground) ? Qt::black : Qt::white),
                 ground, 7);
    const QColor titleInk = shadeFor(inOrder(usage.titleInks).value(0, ink), ground);

    // Inks compete with fills, so a colour seen only in headings can become an accent.
    Weights shown = usage.fills;
    for (const Weights& inks : {usage.titleInks, usage.textInks})
        for (auto it = inks.begin(); it != inks.end(); ++it)
            shown[it.key()] += it.value();
    QVector<QColor> accents;
    // Greys are looked at in a second round, and one is taken only if the first round found
    // nothing. A colour near the ground, the ink or an accent already taken is passed over.
    for (const bool takesGreys : {false, true})
        for (const QColor& color : inOrder(shown)) {
            const bool isGrey = color.hslSaturationF() < 0.12;
            const auto isNear = [&](const QColor& other) { return difference(color, other) < leastDifference; };
            if (accents.size() < accentCount && isGrey == takesGreys && (!takesGreys || accents.isEmpty()) &&
                !isNear(ground) && !isNear(ink) && std::ranges::none_of(accents, isNear))
                accents.append(color);
        }
    // The loop below takes a remainder by the number found, so there must be at least one.
    if (accents.isEmpty())
        accents.append(titleInk);
    const int found = accents.size();
    // Missing accents are variants of those found. With two found, places 2 to 5 take the first
    // four steps, based on accents 0, 1, 0 and 1. At most five are missing, so no step is used
    // twice.
    for (int i = found; i < accentCount; ++i) {
        static constexpr std::pair<int, double> steps[] = {{28, 0.05}, {-28, 0.1}, {0, 0.18}, {0, -0.15}, {55, 0}};
        const auto [degrees, lighter] = steps[(i - found) % std::size(steps)];
        accents.append(turned(accents[i % found], degrees, lighter));
    }

    Palette palette;
    palette.isWorkedOut = true;
    palette.isDark = contrast(Qt::white, ground) > contrast(Qt::black, ground);
    // Moves away from the ground towards the middle: lighter on a dark ground, darker on a light
    // one.
    const QColor second = turned(ground, 0, palette.isDark ? 0.08 : -0.05);
    const QStringList inks{ink.name(), titleInk.name()}, grounds{ground.name(), second.name()};
    // The palette starts with dark, light, dark, light. On a dark ground the grounds fill the dark
    // places and the inks the light ones; on a light ground it is the other way round.
    const QStringList& dark = palette.isDark ? grounds : inks;
    const QStringList& light = palette.isDark ? inks : grounds;
    palette.colors = QStringList{dark[0], light[0], dark[1], light[1]};
    for (const QColor& accent : qAsConst(accents))
        palette.colors.append(accent.name());
    // Two more after the four base colours and six accents make twelve.
    palette.colors += QStringList{shadeFor(accents[0], ground).name(), shadeFor(accents[1], ground).name()};
    return palette;
}

Faces facesOf(const SourceDeck& deck)
{
    QHash<QString, int> counts[2][2]; // by title or text, by Latin or Asian
    for (const SourceSlide& slide : deck.slides())
        forEachRun(slide, [&](const Inheritance& inheritance, const pugi::xml_node& run, const QString& text,
                              bool isTitle) {
            // U+2E80 is where the blocks of Chinese and Japanese signs begin. A run of 10 letters
            // with 4 of these adds 6 to its Latin face and 4 to its Asian one.
            const int asian = int(std::ranges::count_if(text, [](QChar letter) { return letter.unicode() >= 0x2e80; }));
            counts[isTitle][0][slide.theme.face(inheritance.faceOf(run))] += text.size() - asian;
            if (asian > 0)
                counts[isTitle][1][slide.theme.face(inheritance.faceOf(run, "a:ea"))] += asian;
        });
    const auto commonest = [](const QHash<QString, int>& faces) {
        QString best;
        // While `best` is empty it stands for letters whose face has no name. A name needs at
        // least as many letters to replace it, the added space letting it win an equal count.
        // Between names, equal counts go to the one that sorts first.
        for (auto it = faces.begin(); it != faces.end(); ++it)
            if (!it.key().isEmpty() && it.value() > 0 &&
                std::pair(-it.value(), it.key()) <
                    std::pair(-faces.value(best), best.isEmpty() ? it.key() + ' ' : best))
                best = it.key();
        return best;
    };
    const auto pair = [&](int isTitle) {
        const int other = 1 - isTitle; // a deck without titles has only texts, and the other way round
        const QString latin = commonest(counts[isTitle][0]), asian = commonest(counts[isTitle][1]);
        return FacePair{latin.isEmpty() ? commonest(counts[other][0]) : latin,
                        asian.isEmpty() ? commonest(counts[other][1]) : asian};
    };
    return {pair(1), pair(0)};
}
