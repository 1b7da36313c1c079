#include "service/composing/tidying/drawing.h"

#include "service/composing/setting/objects.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

QColor shownAround(const QRectF& letters, const QImage& painted, const QSizeF& page)
{
    constexpr double alike = 1.35; // contrast; grounds may be shaded
    constexpr double least = 0.7;  // of what is around
    const QRect edge = transformBetween({{}, page}, painted.rect()).mapRect(letters).toRect() & painted.rect();
    QVector<QColor> seen;
    for (int x = edge.left(); x <= edge.right(); ++x)
        for (const int y : {edge.top(), edge.bottom()})
            seen += painted.pixelColor(x, y);
    for (int y = edge.top(); y <= edge.bottom(); ++y)
        for (const int x : {edge.left(), edge.right()})
            seen += painted.pixelColor(x, y);
    if (seen.isEmpty())
        return {};
    std::sort(seen.begin(), seen.end(),
              [](const QColor& one, const QColor& other) { return qGray(one.rgb()) < qGray(other.rgb()); });
    const QColor ground = seen[seen.size() / 2];
    const auto same =
        std::count_if(seen.begin(), seen.end(), [&](const QColor& one) { return contrast(one, ground) < alike; });
    return same >= least * seen.size() ? ground : QColor();
}

pugi::xml_node outlineIn(pugi::xml_node properties)
{
    if (const pugi::xml_node present = properties.child("a:ln"))
        return present;
    const pugi::xml_node outline = properties.append_child("a:ln");
    for (const char* behind : {"a:effectLst", "a:effectDag", "a:scene3d", "a:sp3d", "a:extLst"})
        if (const pugi::xml_node next = properties.child(behind)) {
            properties.insert_move_before(outline, next);
            break;
        }
    return outline;
}

// A fill would hide what lies behind the box.
bool Drawing::showsThrough(int box) const
{
    constexpr double least = 0.3; // of the smaller one
    const QRectF area = shownBox(box);
    const auto isPanel = [&](int other) {
        return order.drawing.grounds.contains(other) ||
               (at(other).kind == Kind::Text && !at(other).hasText() && shownBox(other).contains(area));
    };
    for (int other = 0; other < box; ++other)
        if (isSeen(other) && !isLine(other) && !isPanel(other) &&
            std::max(shareIn(shownBox(other), area), shareIn(area, shownBox(other))) > least)
            return true;
    return false;
}

bool Drawing::isBackdrop(int text) const
{
    constexpr double faint = 2;     // contrast
    constexpr double initial = 2.5; // times as large: the words begin or end beside it
    return std::any_of(body.begin(), body.end(), [&](int other) {
        if (other == text || !at(other).hasText() || at(other).isHidden || at(other).size() >= at(text).size())
            return false;
        const double least = at(text).size() > initial * at(other).size() ? 0.2 : 0.5;
        const QColor ground = order.inks.groundOf(letters[text] & letters[other]);
        return shareIn(letters[other], letters[text]) > least &&
               contrast(over(at(text).lines.first().ink, ground), ground) < faint;
    });
}

namespace
{

struct Words {
    int shape = 0;
    pugi::xml_node run;
    QColor ink;
    QColor ground;
    double size = 0; // on a slide of the usual size
    bool isLink = false;
    bool isHeadline = false;

    double shown() const { return contrast(ink, ground); }
    bool isOn(const Words& other) const { return contrast(ground, other.ground) < 1.3; }
    bool isLighter() const { return contrast(ink, Qt::black) > contrast(ground, Qt::black); } // than the ground
};

bool isLight(const QColor& colour)
{
    return contrast(colour, Qt::black) > contrast(colour, Qt::white);
}

// On a strong colour light letters are read more easily than contrast tells, and dark ones less.
constexpr double ofLightOnColour = 0.67, ofDarkOnColour = 1.33;

bool isStrong(const QColor& ground)
{
    return ground.hsvSaturationF() > 0.3 && ground.valueF() > 0.3;
}

// Than such letters, as black ones on red.
bool isWhiteClearer(const QColor& ink, const QColor& ground)
{
    constexpr double clearly = 1.35;
    return isStrong(ground) && contrast(ink, Qt::black) < contrast(ground, Qt::black) &&
           contrast(ground, Qt::white) / ofLightOnColour > clearly * contrast(ink, ground) / ofDarkOnColour;
}

// Headlines look as on the deck's other slides.
bool wouldBeClearerInWhite(const Words& words)
{
    return !words.isLink && !words.isHeadline && isPlain(words.ink) && isWhiteClearer(words.ink, words.ground);
}

// The contrast that letters need. On pale grounds a strong colour shows by itself, but for small letters in cyan or
// lime.
double leastFor(const QColor& ink, const QColor& ground, double size)
{
    constexpr double large = 28;                          // points
    constexpr double strongAndLarge = 0.4, strong = 0.47; // of the usual contrast
    const bool isOnColour = isStrong(ground);
    const bool isLighter = contrast(ink, Qt::black) > contrast(ground, Qt::black);
    if (!isOnColour && isLight(ground) && ink.hsvSaturationF() > 0.7)
        return (size >= large ? strongAndLarge : strong) * visibleContrast;
    return visibleContrast *
           (!isOnColour ? 1
            : isLighter ? ofLightOnColour
                        : ofDarkOnColour) /
           (size >= large ? 1.5 : 1);
}

// A link is a few letters among others, however large.
bool isHard(const Words& words)
{
    return words.shown() < leastFor(words.ink, words.ground, words.isLink ? 0 : words.size) ||
           wouldBeClearerInWhite(words);
}

} // namespace

// Words that are hard to read. What can't be seen at all was forgotten there, or put out of sight; what can be seen
// steps back on purpose beside stronger words, or has a colour that means something elsewhere.
bool Drawing::mendInks()
{
    constexpr double faint = 1.7;                    // nobody wants that
    constexpr double small = 14, faintIfSmall = 2.5; // of grey letters on a light ground
    QVector<Words> all;
    QVector<int> texts = body;
    const int title = order.drawing.title.isEmpty() ? -1 : order.drawing.title.first().parts.first().shape;
    if (title >= 0)
        texts += title;
    const QVector<int> others = order.drawing.footers + order.drawing.fixed;
    texts += others;
    for (const int shape : qAsConst(texts)) {
        const SlideShape& one = at(shape);
        if (!one.hasText() || one.kind != Kind::Text || one.isHidden || is(one.node, "mc:AlternateContent") ||
            inked.contains(shape) || isBackdrop(shape) || std::any_of(body.begin(), body.end(), [&](int other) {
                const bool isPicture = at(other).kind == Kind::Picture;
                const bool isInFront = other > shape && isSeen(other) &&
                                       (isPicture || order.inks.theme().fillOf(shownForm(at(other).node)).isValid());
                return other != shape && (at(other).hasText() || isInFront) &&
                       (shareIn(letters[shape], isInFront ? boxes[other] : letters[other]) > 0.4 ||
                        (isInFront && isPicture && shareIn(letters[shape], at(other).box) > 0));
            })) // nobody has seen their ground
            continue;
        const QRectF words = shape == title ? letters[title] : order.users.bounds.value(idOf(one.node), one.seen());
        const QColor fill = order.inks.theme().fillOf(one.node); // the edges of signs blur what is around them
        const QColor ground =
            fill.isValid() && fill.alpha() == 255 ? fill : shownAround(words, order.users.picture, content.size);
        if (!ground.isValid())
            continue;
        const Inheritance inherited(slide, one.node);
        for (const pugi::xml_node run : descendants(textBodyOf(one.node), "a:r")) {
            const pugi::xml_node link = run.child("a:rPr").child("a:hlinkClick");
            const bool isLink = link && !link.select_node(".//*[local-name()='hlinkClr']");
            const QColor ink = isLink ? order.inks.theme().color("hlink") : inherited.inkOf(run, order.inks.theme());
            if (contrast(ink, ground) >= unseen && (isLink || !others.contains(shape)))
                all += {shape, run, ink, ground, inherited.sizeOf(run) / scale, isLink, shape == title};
        }
    }
    const auto isGrey = [](const Words& words) {
        return isLight(words.ground) && contrast(words.ink, Qt::white) > contrast(words.ground, Qt::white);
    };
    const auto isOnPurpose = [&](const Words& words) {
        return words.shown() > (words.size <= small && isGrey(words) ? faintIfSmall : faint) && !words.isLink &&
               std::any_of(all.begin(), all.end(), [&](const Words& other) {
                   const bool isAlike =
                       other.ink == words.ink &&
                       (!wouldBeClearerInWhite(words) ||
                        (isStrong(other.ground) && words.shown() >= leastFor(words.ink, words.ground, words.size)));
                   return other.shape != title && !isHard(other) &&
                          (isAlike || (other.isOn(words) && other.shown() >= readableContrast));
               });
    };
    const auto hasClearOnes = [&](const Words& words) { // a few letters can stand on something else, or be a logo
        return !words.isLink && std::any_of(all.begin(), all.end(), [&](const Words& other) {
            return other.shape == words.shape && !other.isLink && !isHard(other);
        });
    };
    const auto goesWithLightHead = [&](const Words& words) { // on middle greys; dark letters look gloomy there
        return !words.isLink && words.isLighter() && words.shown() > faint &&
               std::any_of(all.begin(), all.end(), [&](const Words& other) {
                   return other.size > words.size && other.isOn(words) && other.isLighter() && !isHard(other);
               });
    };
    const QColor headline = headlineInk();
    bool hasOne = false;
    for (const Words& words : qAsConst(all)) {
        if (!isHard(words) || hasClearOnes(words) || isOnPurpose(words) || goesWithLightHead(words))
            continue;
        const bool goesWithHeadline =
            words.shape != title && isPlain(headline) &&
            (isPlain(words.ink) || !isLight(words.ground) || isStrong(words.ground)) &&
            std::any_of(all.begin(), all.end(),
                        [&](const Words& other) { return other.shape == title && other.isOn(words); }) &&
            contrast(headline, words.ground) >= leastFor(headline, words.ground, words.size);
        const bool keepsHue =
            (!isPlain(words.ink) || (words.shown() > faint && isGrey(words))) && isLight(words.ground);
        const QString wanted = goesWithHeadline ? headline.name() : keepsHue ? words.ink.name() : "tx1";
        pugi::xml_node look = lettersOf(words.run);
        const QString ink = goesWithHeadline ? wanted : order.inks.readable(wanted, words.ground);
        setFill(look, isWhiteClearer(order.inks.theme().color(ink), words.ground) ? "#FFFFFF" : ink);
        if (words.isLink)
            showInOwnInk(look.child("a:hlinkClick"));
        hasOne = true;
    }
    return hasOne;
}

bool shows(const QImage& picture, const QColor& colour)
{
    constexpr double least = 0.0005; // of the slide
    constexpr int nearly = 24;
    int count = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const QRgb pixel = picture.pixel(x, y);
            count += std::abs(qRed(pixel) - colour.red()) + std::abs(qGreen(pixel) - colour.green()) +
                         std::abs(qBlue(pixel) - colour.blue()) <
                     nearly;
        }
    return count > least * picture.width() * picture.height();
}

bool Drawing::hasPlainInk(int text, const QColor& ground) const
{
    const Inheritance inherited(slide, at(text).node);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(text).node), "a:r");
    return !runs.empty() && std::all_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
        const QColor present = inherited.inkOf(run, order.inks.theme());
        return isPlain(present) && contrast(present, ground) >= unseen && !run.child("a:rPr").child("a:hlinkClick");
    });
}

bool Drawing::hasOneInk(int text, const QColor& ink) const
{
    const Inheritance inherited(slide, at(text).node);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(text).node), "a:r");
    return std::all_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
        return inherited.inkOf(run, order.inks.theme()) == ink && !run.child("a:rPr").child("a:hlinkClick");
    });
}

void Drawing::setInk(int text, const QString& ink)
{
    for (const pugi::xml_node& run : descendants(textBodyOf(at(text).node), "a:r"))
        setFill(lettersOf(run), ink);
}
