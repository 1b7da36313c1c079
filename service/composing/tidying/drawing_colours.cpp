#include "service/composing/tidying/drawing.h"

#include "service/composing/objects.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

QColor outlineOf(const Theme& theme, const SlideShape& shape)
{
    const pugi::xml_node node = shownForm(shape.node);
    const QColor own = theme.fillIn(node.child("p:spPr").child("a:ln"));
    return own.isValid() ? own : theme.colorIn(node.child("p:style").child("a:lnRef"));
}

void paint(pugi::xml_node holder, const QString& ink)
{
    for (const char* fill : {"a:noFill", "a:solidFill", "a:gradFill"})
        holder.remove_child(fill);
    const pugi::xml_node made = appendMarkup(holder, "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill>");
    const pugi::xml_node form = holder.child("a:prstGeom") ? holder.child("a:prstGeom") : holder.child("a:custGeom");
    if (form)
        holder.insert_move_after(made, form);
    else
        holder.prepend_move(made);
}

// Pale words among others of their size are meant to step back.
bool hasStrongerLetters(const Drawing& drawing, int shape)
{
    return std::any_of(drawing.body.begin(), drawing.body.end(), [&](int other) {
        return drawing.at(other).hasText() && std::abs(drawing.at(other).size() - drawing.at(shape).size()) < 1 &&
               drawing.at(other).lines.first().ink != drawing.at(shape).lines.first().ink;
    });
}

} // namespace

// Whether the colour is what the painted slide shows below a box and around its letters. They can stand on what their
// frame doesn't.
static bool isShownBelow(const QColor& ground, const PaintedSlide& painted, const QRectF& box, const QSizeF& page)
{
    constexpr double nearly = 1.25; // contrast
    constexpr double least = 0.35;  // of the box; small letters take up most of theirs
    const QRect pixels =
        transformBetween({{}, page}, painted.picture.rect()).mapRect(box).toRect() & painted.picture.rect();
    int shown = 0;
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            shown += contrast(painted.picture.pixelColor(x, y), ground) < nearly;
    return shown > least * pixels.width() * pixels.height();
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
    for (int other = 0; other < box; ++other)
        if (isSeen(other) && !isLine(other) &&
            std::max(shareIn(shownBox(other), area), shareIn(area, shownBox(other))) > least)
            return true;
    return false;
}

// Boxes that nobody has given a colour, black lines around white, take the deck's accent.
bool Drawing::colourPlainBoxes()
{
    constexpr int fewest = 3;
    constexpr int dark = 70;
    const Theme& theme = order.inks.theme();
    if (theme.isDark() || content.isDark())
        return false;
    const auto isBlack = [](const QColor& color) {
        return color.isValid() && color.alpha() > 0 && qGray(color.rgb()) < dark && color.hsvSaturation() < dark;
    };
    QVector<int> boxes, lines;
    for (const int shape : qAsConst(body)) {
        const SlideShape& one = at(shape);
        if (one.kind == Kind::Line && isBlack(outlineOf(theme, one)))
            lines += shape;
        if (one.kind != Kind::Text || !one.hasText() || !one.isPainted || !isBlack(outlineOf(theme, one)))
            continue;
        const QColor fill = theme.fillOf(shownForm(one.node));
        if (!fill.isValid() || fill.alpha() == 0 || contrast(fill, Qt::white) < 1.05)
            boxes += shape;
    }
    if (boxes.size() < fewest)
        return false;
    const QString accent = order.inks.accentOn(theme.color("bg1"));
    for (const int shape : boxes + lines) {
        pugi::xml_node properties = shownForm(at(shape).node).child("p:spPr");
        if (boxes.contains(shape) && !showsThrough(shape))
            paint(properties, accent + " 85");
        paint(outlineIn(properties), accent);
    }
    return true;
}

// Words that are hard to read. What can't be seen at all was forgotten there, or put out of sight.
bool Drawing::mendInks()
{
    constexpr double lost = 1.3;
    constexpr double lostColour = 1.2;
    constexpr double pale = 3;        // of greys
    constexpr double lostOnPanel = 2; // where all plain letters of that size are
    constexpr double lostAnywhere = 1.7;
    constexpr double dullColour = 2.8; // where all words on such panels have it
    constexpr double large = 30;       // points; words that serve as logos, too
    struct Run {
        int shape = 0;
        pugi::xml_node node;
        QColor ink;
        QColor ground;
        int size = 0;
        bool isOnPanel = false;
        bool isLost = false;
    };
    QVector<Run> all;
    for (const int shape : qAsConst(body)) {
        const SlideShape& one = at(shape);
        if (!one.hasText() || one.kind != Kind::Text || std::any_of(body.begin(), body.end(), [&](int other) {
                return other != shape && at(other).hasText() && shareIn(letters[shape], letters[other]) > 0.4;
            }))
            continue;
        const QColor bare = order.inks.groundOf(one.seen());
        const QColor ground = groundWithin(content, body, shape, order.inks.theme(), bare);
        const QRectF shown = order.users.bounds.value(idOf(one.node), one.seen());
        if (!ground.isValid() || !isShownBelow(ground, order.users, shown, content.size))
            continue;
        const Inheritance inherited(slide, one.node);
        QVector<Run> runs;
        for (const pugi::xml_node run : descendants(textBodyOf(one.node), "a:r")) {
            const QColor ink = inherited.inkOf(run, order.inks.theme());
            if (contrast(ink, ground) < unseen)
                continue;
            const bool isGrey = ink.hsvSaturationF() < 0.1 && ink.value() > 100 && ink.value() < 200;
            const double least = isGrey && !hasStrongerLetters(*this, shape) ? pale
                                 : ink.hsvSaturationF() > 0.3                ? lostColour
                                                                             : lost;
            runs += {shape,
                     run,
                     ink,
                     ground,
                     int(std::lround(inherited.sizeOf(run))),
                     ground != bare,
                     contrast(ink, ground) < least};
        }
        // A few letters of a text can stand on something else.
        if (!std::all_of(runs.begin(), runs.end(), [](auto& run) { return run.isLost; }))
            for (Run& run : runs)
                run.isLost = false;
        all += runs;
    }
    const auto isFaintOnPanel = [&](const Run& run, double least) {
        return run.isOnPanel && run.ink.hsvSaturationF() < 0.1 && run.size < large * scale &&
               contrast(run.ink, run.ground) < least;
    };
    // One colour for all words on panels tells nothing, so it may become black or white.
    const auto isDullOnPanel = [&](const Run& run) {
        return run.isOnPanel && run.ink.hsvSaturationF() > 0.3 && run.size < large * scale &&
               contrast(run.ink, run.ground) < dullColour;
    };
    const auto isDull = [&](const Run& run) {
        const auto sharesPanel = [&](const Run& other) {
            return other.isOnPanel && other.ground.rgb() == run.ground.rgb();
        };
        return isDullOnPanel(run) &&
               std::any_of(all.begin(), all.end(),
                           [&](const Run& other) { return other.shape != run.shape && sharesPanel(other); }) &&
               std::all_of(all.begin(), all.end(), [&](const Run& other) {
                   return other.ink == run.ink ? isDullOnPanel(other) : !sharesPanel(other);
               });
    };
    bool hasOne = false;
    for (const Run& run : qAsConst(all)) {
        const bool isFaint =
            std::all_of(all.begin(), all.end(),
                        [&](const Run& other) {
                            return other.ink != run.ink ||
                                   (other.shape == run.shape
                                        ? isFaintOnPanel(other, lostOnPanel)
                                        : other.size != run.size || isFaintOnPanel(other, lostOnPanel));
                        }) ||
            std::all_of(all.begin(), all.end(), [&](const Run& other) {
                return other.ink != run.ink || other.shape != run.shape || isFaintOnPanel(other, lostAnywhere);
            });
        const bool becomesPlain = isFaint || isDull(run);
        if (!run.isLost && !becomesPlain)
            continue;
        setFill(lettersOf(run.node),
                order.inks.readable(becomesPlain && !run.isLost ? "tx1" : run.ink.name(), run.ground));
        hasOne = true;
    }
    return hasOne;
}
