#include "service/decks/deckcolors.h"

#include "service/composing/setting/looks.h"
#include "service/composing/setting/objects.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QSet>

#include <algorithm>
#include <functional>
#include <numeric>

namespace
{

constexpr int firstAccent = 4; // in a scheme
constexpr int accents = 6;
constexpr int firstLink = firstAccent + accents;
constexpr int fewestUses = 3;      // of a colour that belongs to the deck; others were meant for one place
constexpr double greyBelow = 0.2;  // saturation
constexpr int sameHue = 20;        // degrees
constexpr double sameShade = 0.08; // lightness
constexpr double otherShade = 1.5; // contrast

// A family of hand-picked colours, from pale to deep, becomes one accent in its shades.
struct Family {
    QColor head;
    int uses = 0;
};

QVector<Family> familiesOf(const std::vector<pugi::xml_node>& plainColors)
{
    QMap<QString, int> uses;
    for (const pugi::xml_node color : plainColors)
        ++uses[QString(color.attribute("val").value()).toUpper()];
    QVector<Family> colors, families;
    for (auto color = uses.begin(); color != uses.end(); ++color)
        if (const QColor value('#' + color.key()); value.isValid() && value.hslSaturationF() >= greyBelow)
            colors.append({value, *color});
    const auto byUses = [](const Family& a, const Family& b) { return a.uses > b.uses; };
    std::stable_sort(colors.begin(), colors.end(), byUses);
    for (const Family& color : qAsConst(colors)) {
        const auto kin = std::find_if(families.begin(), families.end(),
                                      [&](const Family& one) { return hueDistance(one.head, color.head) < sameHue; });
        if (kin == families.end())
            families.append(color);
        else
            kin->uses += color.uses;
    }
    std::stable_sort(families.begin(), families.end(), byUses);
    families.erase(std::find_if(families.begin(), families.end(), [](auto& one) { return one.uses < fewestUses; }),
                   families.end());
    return families;
}

void bindToAccent(pugi::xml_node color, int accent, const QColor& newAccent)
{
    const double own = QColor('#' + QString(color.attribute("val").value())).lightnessF();
    const double other = newAccent.lightnessF();
    color.set_name("a:schemeClr");
    set(color, "val", QString("accent%1").arg(accent));
    const bool isPaler = own > other;
    if (std::abs(own - other) < sameShade)
        return;
    const double share = isPaler ? (1 - own) / (1 - other) : own / other;
    // Changes of its own, such as its opacity, come after these.
    if (isPaler)
        set(color.prepend_child("a:lumOff"), "val", std::lround((1 - share) * 100000));
    set(color.prepend_child("a:lumMod"), "val", std::lround(share * 100000));
}

// The slides, all that they show by parts of their own, and the pages behind them.
QStringList coloredParts(const SlideFile& deck)
{
    static const QStringList followed{"slideLayout", "slideMaster", "chart", "diagramDrawing"};
    QStringList parts;
    const std::function<void(const QString&)> add = [&](const QString& part) {
        if (parts.contains(part) || !deck.root(part))
            return;
        parts += part;
        for (const Relation& relation : deck.relations(part))
            if (followed.contains(relation.type) && !relation.external &&
                !(relation.type == "slideLayout" && part.contains("slideMaster"))) // the master's other layouts
                add(relation.target);
    };
    for (const QString& slide : deck.slides())
        add(slide);
    return parts;
}

// Invalid on a picture.
QColor groundOf(const SlideFile& file, const Theme& theme)
{
    for (const QString& page : {file.slide(), file.layout(), file.master()})
        if (const pugi::xml_node ground = file.root(page).child("p:cSld").child("p:bg")) {
            const pugi::xml_node properties = ground.child("p:bgPr");
            return properties ? theme.fillIn(properties) : theme.colorIn(ground.child("p:bgRef"));
        }
    return theme.color("bg1");
}

// Each run of a slide's letters with its ground, which is invalid on a picture.
void visitLetters(const SlideFile& file,
                  const std::function<void(pugi::xml_node run, const QColor& ink, const QColor& ground)>& visit)
{
    const SlideContent content = readSlide(file);
    const Theme theme(file);
    const QColor page = groundOf(file, theme);
    QVector<int> all(content.shapes.size());
    std::iota(all.begin(), all.end(), 0);
    for (const int shape : qAsConst(all)) {
        const pugi::xml_node node = content.shapes[shape].node;
        const QColor ground = groundWithin(content, all, shape, theme, page);
        if (content.shapes[shape].kind != SlideShape::Kind::Text)
            continue;
        const Inheritance inherited(file, node);
        for (const pugi::xml_node run : descendants(textBodyOf(node), "a:r"))
            visit(run, inherited.inkOf(run, theme), ground);
    }
}

void bindPlainColors(const SlideFile& deck, const QVector<QColor>& scheme)
{
    std::vector<pugi::xml_node> plainColors;
    for (const QString& part : coloredParts(deck))
        for (const pugi::xml_node color : descendants(deck.root(part), "a:srgbClr"))
            if (!is(color.parent(), "a:highlight")) // a marker's colour says something
                plainColors.push_back(color);
    const QVector<Family> families = familiesOf(plainColors);
    for (const pugi::xml_node color : plainColors) {
        const QColor value('#' + QString(color.attribute("val").value()));
        const auto kin = std::find_if(families.begin(), families.end(), [&](const Family& family) {
            return value.hslSaturationF() >= greyBelow && hueDistance(value, family.head) < sameHue;
        });
        if (kin == families.end())
            continue;
        const int accent = int(kin - families.begin()) % accents + 1;
        bindToAccent(color, accent, scheme[firstAccent + accent - 1]);
    }
}

// Links have no other colour than the theme's.
void takeColors(const SlideFile& deck, QVector<QColor> colors)
{
    const pugi::xml_node scheme =
        deck.root(deck.target(deck.master(), "theme")).child("a:themeElements").child("a:clrScheme");
    takeScheme(scheme, colors);
    const QColor ground = groundOf(deck, Theme(deck));
    for (int link = firstLink; link < colors.size() && ground.isValid(); ++link)
        colors[link] = shadeFor(colors[link], ground);
    takeScheme(scheme, colors);
}

} // namespace

void recolourDeck(SlideFile& deck, const QStringList& scheme)
{
    QVector<QColor> colors;
    for (const QString& color : scheme)
        colors.append(QColor(color));

    struct Letters {
        pugi::xml_node run;
        QColor ink;
        bool areReadable; // white words on a band of the master seem not to be, and are no worse afterwards
    };
    QVector<std::vector<Letters>> former(deck.slides().size());
    for (int i = 0; i < deck.slides().size(); ++i) {
        deck.select(i);
        visitLetters(deck, [&](pugi::xml_node run, const QColor& ink, const QColor& ground) {
            former[i].push_back({run, ink, ground.isValid() && contrast(ink, ground) >= visibleContrast});
        });
    }

    bindPlainColors(deck, colors);
    QSet<QString> masters;
    for (int i = 0; i < deck.slides().size(); ++i) {
        deck.select(i);
        for (const QString& page : {deck.slide(), deck.layout(), deck.master()}) {
            takeScheme(deck.root(deck.target(page, "themeOverride")).child("a:clrScheme"), colors);
            if (page == deck.master() && !masters.contains(page))
                takeColors(deck, colors);
        }
        masters.insert(deck.master());
    }

    for (int i = 0; i < deck.slides().size(); ++i) {
        deck.select(i);
        const Inks inks(Theme(deck), deck.size());
        auto letters = former[i].begin();
        visitLetters(deck, [&](pugi::xml_node run, const QColor& ink, const QColor& ground) {
            const Letters before = *letters++;
            if (!ground.isValid() && contrast(ink, before.ink) > otherShade)
                setFill(lettersOf(run), before.ink.name()); // the picture below stays, too
            else if (before.areReadable && ground.isValid() && contrast(ink, ground) < readableContrast)
                setFill(lettersOf(run), inks.readable(ink.hsvSaturationF() > 0.3 ? ink.name() : "tx1", ground));
        });
    }
    deck.select(0);
}
