#include "service/composing/tidying/drawing.h"

#include "service/composing/changes/harm.h"
#include "service/composing/setting/objects.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/sight.h"

using Kind = SlideShape::Kind;

static QString lookOfCard(const QString& fill);
static QString cardFill(const Inks& inks, const QColor& ground);

// Half of the edge looks like what lies around it.
static bool meltsIntoGround(const QImage& painted, const QRect& picture)
{
    constexpr double alike = 1.14; // contrast
    constexpr int steps = 24;
    int same = 0, all = 0; // none without a picture of the slide
    const auto compare = [&](const QPoint& inside, const QPoint& outside) {
        if (!painted.rect().contains(inside) || !painted.rect().contains(outside))
            return;
        ++all;
        same += contrast(painted.pixelColor(inside), painted.pixelColor(outside)) < alike;
    };
    for (int i = 1; i < steps; ++i) {
        const int x = picture.left() + picture.width() * i / steps, y = picture.top() + picture.height() * i / steps;
        compare({x, picture.top() + 2}, {x, picture.top() - 2});
        compare({x, picture.bottom() - 2}, {x, picture.bottom() + 2});
        compare({picture.left() + 2, y}, {picture.left() - 2, y});
        compare({picture.right() - 2, y}, {picture.right() + 2, y});
    }
    return 2 * same > all;
}

static bool hasOutline(const SlideShape& picture)
{
    const pugi::xml_node properties = shownForm(picture.node).child("p:spPr"), outline = properties.child("a:ln");
    return (outline && !outline.child("a:noFill")) || properties.child("a:effectLst").first_child(); // or a shadow
}

bool Drawing::hasOurs() const
{
    return std::any_of(content.shapes.begin(), content.shapes.end(), [](const SlideShape& one) {
        const QString name = identityOf(one.node).attribute("name").value();
        return one.unitType == "i" && (name.startsWith("Card ") || name.startsWith("Line "));
    });
}

bool Drawing::decorate(Heights& heights, bool mayHold, bool earnsPanels)
{
    const Passages& title = order.drawing.title;
    const bool isCover = order.drawing.isCover();
    const bool hasHeadline = !isCover && !keepsHeadline && !title.isEmpty() && // else it is a note below the drawing
                             letters[title.first().parts.first().shape].top() < shownArea().center().y();
    bool changes = hasHeadline && !order.keepsGround && paintHeadArea();
    if (mayHold && !isCover) {
        const QColor ground = order.inks.groundOf(shownArea());
        const bool isDark = contrast(ground, Qt::white) > contrast(ground, Qt::black); // a panel only dulls it
        const bool hasPanels = !changes && (putPointsOnPanels(heights) || putWordsOnPanel(heights)); // which is enough
        const bool isHeld = earnsPanels && !hasPanels && !changes && hasHeadline && !isDark && hold();
        changes |= hasPanels || isHeld || (earnsPanels && (putTextsOnCards() || liftLeadingPoints()));
    }
    return changes;
}

QColor Drawing::barIn(const QRectF& area, int thinnest) const
{
    constexpr double clear = 1.5; // contrast
    constexpr double least = 0.7; // of the area
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(area).toAlignedRect() & bare.rect();
    const QColor paper = paperOf(bare);
    const bool isLevel = pixels.width() > pixels.height();
    const int length = std::max(pixels.width(), pixels.height());
    const auto colourAt = [&](int line, int i) {
        return bare.pixelColor(pixels.topLeft() + (isLevel ? QPoint(i, line) : QPoint(line, i)));
    };
    int thick = 0;
    for (int line = 0; line < std::min(pixels.width(), pixels.height()); ++line) {
        int differing = 0;
        for (int i = 0; i < length; ++i)
            differing += contrast(colourAt(line, i), paper) > clear;
        thick = differing > least * length ? thick + 1 : 0;
        if (thick == thinnest)
            return colourAt(line - thinnest / 2, length / 2);
    }
    return {};
}

// A drawing without a ground of its own. On white ones nobody can tell.
bool Drawing::showsGround(const SlideShape& picture) const
{
    constexpr double leastTint = 1.1; // contrast to white
    const QImage& painted = order.users.picture;
    return picture.kind != Kind::Text && contrast(Qt::white, order.inks.groundOf(picture.box)) > leastTint &&
           meltsIntoGround(painted, transformBetween(page, painted.rect()).mapRect(picture.box).toRect());
}

bool Drawing::melts(int picture) const
{
    const QImage& painted = order.users.picture;
    return at(picture).kind == Kind::Picture && !shown.contains(picture) && !hasOutline(at(picture)) &&
           meltsIntoGround(painted, transformBetween(page, painted.rect()).mapRect(at(picture).box).toRect());
}

bool Drawing::isLogoOfCover(int picture) const
{
    return order.drawing.isCover() && is(at(picture).node, "p:pic") &&
           (order.subjectOf(at(picture)).isSeeThrough || melts(picture));
}

bool Drawing::isBadge(int picture) const
{
    constexpr double small = 0.07;   // of the page
    constexpr double mostWide = 1.8; // by its height; drawings are wider
    const QSizeF size = boxes[picture].size();
    return is(at(picture).node, "p:pic") && areaOf(at(picture).box) < small * areaOf(page) &&
           std::max(size.width(), size.height()) < mostWide * std::min(size.width(), size.height()) &&
           (order.subjectOf(at(picture)).isSeeThrough || melts(picture));
}

bool Drawing::isOrnament(int picture) const
{
    constexpr double small = 0.06, tiny = 0.025; // of the page, without what is clear around it; nobody reads tiny ones
    if (!is(at(picture).node, "p:pic") || std::any_of(body.begin(), body.end(), [&](int other) {
            return other != picture && at(other).kind == Kind::Picture;
        }))
        return false;
    const Subject subject = order.subjectOf(at(picture));
    const QRectF object = subject.box.isEmpty() ? subject.shown : subject.box & subject.shown;
    const double drawn = areaOf(object) * areaOf(at(picture).box) / areaOf(page);
    return drawn < (isRead(subject.kind) ? tiny : small) && (subject.isSeeThrough || melts(picture));
}

bool Drawing::isPlate(int picture) const
{
    constexpr double small = 0.04; // of the page
    if (!is(at(picture).node, "p:pic") || areaOf(at(picture).box) > small * areaOf(page) || melts(picture))
        return false;
    const Subject subject = order.subjectOf(at(picture));
    return !subject.isSeeThrough && !mayBeCropped(subject.kind) && !showsPeople(subject.kind);
}

bool Drawing::isWriting(int picture) const
{
    return isLowStrip(boxes[picture], page.size()) && melts(picture);
}

// Drawings and pictures on a tinted ground lie on a card, or on a band across the page where there is no margin beside
// it. On white ones a card only looks like a patch; so it does below panels of the drawing's own.
bool Drawing::hold()
{
    constexpr double padding = 16; // points
    constexpr double leastPadding = 4;
    constexpr double leastMargin = 14;
    constexpr double highestBand = 0.85;
    constexpr double leastTint = 1.3; // contrast to white; on cream it is a patch, too
    constexpr double panel = 0.5;     // of the drawing
    const QRectF shown = shownArea();
    const auto isOfWords = [&](int shape) {
        return (at(shape).kind == Kind::Text && !at(shape).isPainted) || isLine(shape);
    };
    if (!this->shown.isEmpty() || std::all_of(body.begin(), body.end(), isOfWords))
        return false;
    const auto isPanel = [&](int shape) {
        const SlideShape& one = at(shape);
        return one.kind != Kind::Line && one.kind != Kind::Group && !one.hasText() &&
               areaOf(one.box & shown) > panel * areaOf(shown) && !showsGround(one);
    };
    if (bare.isNull() || shown.isEmpty())
        return false;
    const QColor ground = order.inks.groundOf(shown);
    if (contrast(ground, Qt::white) < leastTint || std::any_of(body.begin(), body.end(), isPanel) ||
        hasPatches(content, body, order.inks.theme(), ground) ||
        hasPatches(content, body, order.inks.theme(), Qt::white))
        return false;
    const auto isEven = [&](const QRectF& area) { return isEvenIn(area, ground); };
    const QRectF within = grown(page, -leastMargin * scale);
    QRectF card = grown(shown, padding * scale);
    const bool isBand = !within.contains(card);
    if (isBand) {
        card.setLeft(page.left());
        card.setRight(page.right());
        while (card.top() < shown.top() - leastPadding * scale && !isEven({card.topLeft(), QSizeF(card.width(), 1)}))
            card.setTop(card.top() + 1);
        while (card.bottom() > shown.bottom() + leastPadding * scale &&
               !isEven({card.left(), card.bottom() - 1, card.width(), 1}))
            card.setBottom(card.bottom() - 1);
        if (card.bottom() > within.bottom() && isEven({QPointF(0, card.bottom() - 1), page.bottomRight()}))
            card.setBottom(page.bottom());
        if (card.top() < within.top() || card.height() > highestBand * page.height())
            return false;
    }
    if (!isEven(card) || !staysReadable(outermost(), ground, cardColour(ground)))
        return false;
    addBelow("Card", card, cardLook(ground));
    return true;
}

bool Drawing::isFaintIn(const QRectF& area) const
{
    constexpr double faint = 1.35, alike = 1.06; // contrast
    constexpr double mostOfEdge = 0.04;          // of the area's outline lies on it; else it would cut a shape in two
    const QColor ground = order.inks.groundOf(area);
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(area).toAlignedRect() & bare.rect();
    int onEdge = 0, edge = 0;
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x) {
            const double there = contrast(bare.pixelColor(x, y), ground);
            const bool isEdge = y == pixels.top() || y == pixels.bottom() || x == pixels.left() || x == pixels.right();
            if (there > faint)
                return false;
            edge += isEdge;
            onEdge += isEdge && there > alike;
        }
    return onEdge <= mostOfEdge * edge;
}

bool Drawing::carriesPanel(const QRectF& area) const
{
    constexpr double softly = 3; // contrast; grounds may run from dark to light
    return isEvenIn(area, order.inks.groundOf(area), softly) || isFaintIn(area) || isPatternIn(area);
}

bool Drawing::mayTakePanel(const QRectF& area) const
{
    return isCalmIn(area) || carriesPanel(area);
}

// An opaque panel may lie on a quiet pattern that goes on around it. Of an ornament it would hide a part.
bool Drawing::isPatternIn(const QRectF& area) const
{
    constexpr double quiet = 1.9, alike = 1.1; // contrast
    constexpr double mostStrong = 0.004;       // of the area
    constexpr double mostAlike = 0.25;         // of its outline, where the panel would seem to have a hole
    const QColor ground = order.inks.groundOf(area), panel = cardColour(ground);
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(area).toAlignedRect() & bare.rect();
    if (art.isHiddenBy(area) || !isSpreadEvenly(area) || !isCalm(bare, pixels, ground, quiet, mostStrong))
        return false;
    int hidden = 0;
    const auto look = [&](int x, int y) { hidden += contrast(bare.pixelColor(x, y), panel) < alike; };
    for (int x = pixels.left(); x <= pixels.right(); ++x) {
        look(x, pixels.top());
        look(x, pixels.bottom());
    }
    for (int y = pixels.top(); y <= pixels.bottom(); ++y) {
        look(pixels.left(), y);
        look(pixels.right(), y);
    }
    return hidden <= mostAlike * 2 * (pixels.width() + pixels.height());
}

// Each part of that area shows some of what the others do.
bool Drawing::isSpreadEvenly(const QRectF& area) const
{
    constexpr int count = 4, visible = 12; // parts; of 255
    constexpr double some = 0.1;
    double least = 1, most = 0;
    for (int part = 0; part < count; ++part) {
        const double width = area.width() / count;
        const double shown = artIn({area.left() + part * width, area.top(), width, area.height()}, page, bare, visible);
        least = std::min(least, shown);
        most = std::max(most, shown);
    }
    return least >= some * most;
}

static QString lookOfCard(const QString& fill)
{
    return "<a:solidFill>" + colorMarkup(fill) + "</a:solidFill><a:ln><a:noFill/></a:ln>";
}

// A little lighter than the ground; on white and dark ones a breath of the accent.
static QString cardFill(const Inks& inks, const QColor& ground)
{
    const QString light = inks.theme().isDark() ? "tx1" : "bg1";
    const bool isWhite = contrast(inks.theme().color(light), ground) < 1.07;
    const bool isDark = !inks.isLight(ground);
    if (!isWhite && !isDark)
        return light + " @65";
    if (const QString tone = inks.toneOn(ground, inks.accentOn(ground));
        !tone.isEmpty() && (isDark || !tone.startsWith(light)))
        return tone;
    const int hue = inks.theme().color(inks.accentOn(ground)).hsvHue();
    const bool turnsMuddy = isDark && (hue < 90 || hue > 330); // as dark as that
    const QString accent = turnsMuddy ? light : inks.accentOn(ground);
    QString fill = accent + " @8";
    for (int share = 11; isDark && share < 45 && contrast(over(inks.theme().color(fill), ground), ground) < 1.25;
         share += 3)
        fill = accent + " @" + QString::number(share);
    return fill;
}

QString Drawing::cardLook(const QColor& ground) const
{
    return lookOfCard(cardFill(order.inks, ground));
}

QColor Drawing::cardColour(const QColor& ground) const
{
    return over(order.inks.theme().color(cardFill(order.inks, ground)), ground);
}

bool Drawing::areCardsLighter(const QColor& ground) const
{
    return order.inks.isLight(ground) && contrast(cardColour(ground), Qt::black) > contrast(ground, Qt::black);
}

bool Drawing::staysReadable(const QVector<int>& shapes, const QColor& ground, const QColor& now) const
{
    const Theme& theme = order.inks.theme();
    return std::all_of(body.begin(), body.end(), [&](int shape) {
        const SlideShape& one = at(shape);
        const Inheritance inherited(slide, one.node);
        const auto runs = one.hasText() && !one.isPainted && shapes.contains(topOf(shape))
                              ? descendants(textBodyOf(one.node), "a:r")
                              : std::vector<pugi::xml_node>();
        return std::all_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
            const QColor ink = inherited.inkOf(run, theme);
            return contrast(ink, now) >= std::min(0.9 * contrast(ink, ground), readableContrast);
        });
    });
}

// White letters on a ground of middling lightness take a darker one.
QString Drawing::cardLookBelow(const QVector<int>& shapes, const QRectF& card) const
{
    const Theme& theme = order.inks.theme();
    const QColor ground = order.inks.groundOf(card);
    const auto suits = [&](const QString& fill) {
        const QColor colour = over(theme.color(fill), ground);
        return contrast(colour, ground) > unseen && staysReadable(shapes, ground, colour);
    };
    const bool hidesPattern = !isEvenIn(card, ground, 3);
    for (const QString& fill : {cardFill(order.inks, ground), QString(theme.isDark() ? "bg1 @30" : "tx1 @30")})
        if (suits(fill))
            return lookOfCard(hidesPattern ? over(theme.color(fill), ground).name() : fill);
    return {};
}

// Behind what is to stand out.
QString Drawing::tint(const QColor& ground) const
{
    return "<a:solidFill>" + colorMarkup(order.inks.accentOn(ground, headlineInk()) + " @14") +
           "</a:solidFill><a:ln><a:noFill/></a:ln>";
}

// Paper may be shaded softly; what has an edge is an ornament.
bool Drawing::isEvenIn(const QRectF& area, const QColor& ground, double alike) const
{
    constexpr double edge = 1.12;
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(area).toAlignedRect() & bare.rect();
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x) {
            const QColor pixel = bare.pixelColor(x, y);
            if (contrast(pixel, ground) > alike ||
                contrast(pixel, bare.pixelColor(std::max(pixels.left(), x - 1), y)) > edge ||
                contrast(pixel, bare.pixelColor(x, std::max(pixels.top(), y - 1))) > edge)
                return false;
        }
    return true;
}

pugi::xml_node Drawing::addBelow(const QString& name, const QRectF& box, const QString& look)
{
    pugi::xml_node made =
        appendMarkup(slide.shapeTree(),
                     R"(<p:sp><p:nvSpPr><p:cNvPr/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr><a:prstGeom prst="rect">)"
                     "<a:avLst/></a:prstGeom>" +
                         look + "</p:spPr></p:sp>");
    const int id = slide.lastShapeId() + 1;
    made = slide.shapeTree().insert_move_before(made, at(topOf(body.first())).node);
    set(identityOf(made), "id", id);
    set(identityOf(made), "name", name + ' ' + QString::number(id));
    setBox(made, box);
    slide.setTags(applicationPart(made), {{"OVO_VQ_UNIT_TYPE", "i"}});
    order.inks.cover(made);
    return made;
}
