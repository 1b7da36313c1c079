#include "service/composing/tidying/drawing.h"

#include "service/composing/objects.h"
#include "service/composing/ownlook.h"
#include "service/composing/paper.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QPainter>

using Kind = SlideShape::Kind;

QString lookOfPanel(const QString& fill)
{
    return "<a:solidFill>" + colorMarkup(fill) + "</a:solidFill><a:ln><a:noFill/></a:ln>";
}

bool Drawing::isHardToRead(int text) const
{
    return ::isHardToRead(at(text).lines.first().ink, letters[text], page, bare);
}

// Its outline would run through what the page shows, such as somebody's face.
bool Drawing::cutsArt(const QRectF& panel) const
{
    constexpr double clear = 2.5;   // contrast
    constexpr double most = 0.04;   // of the outline, in all
    constexpr double speck = 0.012; // of the page's width, in one piece
    const QColor ground = order.inks.groundOf(panel);
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(panel).toAlignedRect() & bare.rect();
    int cut = 0, piece = 0, longest = 0;
    const auto look = [&](int x, int y) {
        const bool isArt = contrast(bare.pixelColor(x, y), ground) > clear;
        cut += isArt;
        piece = isArt ? piece + 1 : 0;
        longest = std::max(longest, piece);
    };
    for (const int y : {pixels.top(), pixels.bottom()})
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            look(x, y);
    for (const int x : {pixels.left(), pixels.right()})
        for (int y = pixels.top(); y <= pixels.bottom(); ++y)
            look(x, y);
    return longest > speck * bare.width() || cut > most * 2 * (pixels.width() + pixels.height());
}

bool Drawing::calmGround()
{
    constexpr int opacity = 80; // percent
    constexpr double padding = 14;
    constexpr double few = 0.4; // of the area
    QRectF panel = order.area;
    if (bare.isNull() || order.drawing.isCover())
        return false;
    QRectF words;
    for (const int shape : qAsConst(body)) {
        const bool liesOnPicture = std::any_of(body.begin(), body.end(), [&](int other) {
            return at(other).kind == Kind::Picture && shareIn(letters[shape], shownBox(other)) > 0.5;
        });
        if (at(shape).hasText() && !at(shape).isPainted && !at(shape).isHidden && !liesOnPanel(shape) && !liesOnPicture)
            words |= letters[shape];
    }
    const bool isOnPicture = !order.drawing.grounds.isEmpty();
    if (words.isEmpty() && isOnPicture)
        room = panel;
    if (words.isEmpty() || isEvenIn(words, order.inks.groundOf(words)) ||
        !grown(panel, padding * scale).contains(shownArea()))
        return false;
    if (!isOnPicture) { // but on the deck's own art, which only words alone may cover
        const auto isText = [&](int shape) { return at(shape).hasText() && !at(shape).isPainted; };
        if (!std::all_of(body.begin(), body.end(), isText) ||
            std::none_of(body.begin(), body.end(), [&](int text) { return isHardToRead(text); }))
            return false;
        if (words.height() < few * panel.height())
            panel.setBottom(words.bottom() + 2 * padding * scale);
        panel |= grown(words, padding * scale);
        if (!page.contains(panel) || cutsArt(panel))
            return false;
    }
    QColor tone = order.inks.groundOf(panel);
    addBelow("Card", panel, lookOfPanel(tone.name() + " @" + QString::number(opacity)));
    tone.setAlpha(opacity * 255 / 100);
    QPainter(&bare).fillRect(transformBetween(page, bare.rect()).mapRect(panel), tone);
    order.inks = Inks(order.inks.theme(), page.size(), bare);
    order.inks.takeColoursOf(content);
    room = grown(panel, -padding * scale);
    return true;
}

QImage Drawing::withoutLetters(const QColor& ground) const
{
    QImage plain = bare;
    QVector<int> texts = order.drawing.footers;
    if (!order.drawing.title.isEmpty())
        texts += order.drawing.title.first().parts.first().shape;
    QPainter painter(&plain);
    for (const int text : qAsConst(texts))
        painter.fillRect(transformBetween(page, bare.rect()).mapRect(grown(letters[text], 4 * scale)), ground);
    return plain;
}

// Fine lines of the page hardly show at this size.
QImage Drawing::withClearRules(const QColor& ground) const
{
    constexpr double thin = 4, visible = 1.03; // points; contrast
    constexpr double widest = 0.3;             // of the page; others are ornaments
    const CalmGround calm(bare, page, visible);
    QImage clear = withoutLetters(ground);
    QPainter painter(&clear);
    for (const QString& part : {slide.layout(), slide.master()})
        for (const pugi::xml_node shape : shapesIn(slide.root(part).child("p:cSld").child("p:spTree")))
            if (const QRectF box = boxOf(shape); box.height() < thin * scale && box.width() > widest * page.width() &&
                                                 !calm.hasNoEdgeIn(grown(box, scale)))
                painter.fillRect(transformBetween(page, bare.rect()).mapRect(grown(box, scale)),
                                 contrast(ground, Qt::black) > contrast(ground, Qt::white) ? Qt::black : Qt::white);
    return clear;
}

// The ground is, if one takes away headline and footers.
bool Drawing::isEvenBelowLetters(const QRectF& area, const QColor& ground)
{
    QImage withLetters = withoutLetters(ground);
    bare.swap(withLetters);
    const bool isEven = isEvenIn(area, ground);
    bare.swap(withLetters);
    return isEven;
}

// At the very bottom of the slide, so that it hides nothing.
pugi::xml_node Drawing::addPanel(const QRectF& box, const QString& look)
{
    return slide.shapeTree().insert_move_after(addBelow("Card", box, look), slide.shapeTree().child("p:grpSpPr"));
}

double Drawing::topBelowHeadline() const
{
    constexpr double padding = 10;   // points
    constexpr double farthest = 0.1; // of the page's height
    if (bare.isNull() || order.drawing.title.isEmpty())
        return 0;
    const double least = letters[order.drawing.title.first().parts.first().shape].bottom() + padding * scale;
    if (least > room.top() + padding * scale) // it stands beside the body
        return 0;
    const QColor ground = order.inks.groundOf(shownArea());
    for (double top = least; top < least + farthest * page.height(); ++top)
        if (isEvenIn({0, top, page.width(), 2}, ground))
            return top;
    return 0;
}

// Of the page, from its left edge to halfway between a headline and the pictures beside it. Empty where they are none.
QRectF Drawing::columnOfHeadline(const QRectF& words) const
{
    constexpr double widest = 0.36; // of the page
    constexpr double clear = 10;    // points
    const QRectF shown = shownArea();
    const QRectF column(0, 0, std::min(words.right() + words.left(), shown.left() - clear * scale), page.height());
    const bool arePictures = std::all_of(
        body.begin(), body.end(), [&](int shape) { return at(shape).kind == Kind::Picture || at(shape).isHidden; });
    return arePictures && column.right() > words.right() + clear * scale && column.width() < widest * page.width()
               ? column
               : QRectF();
}

// Behind the headline, across the page. Empty where other art stands there.
QRectF Drawing::ribbonOf(const QRectF& words, double below, const QColor& ground, const QColor& colour) const
{
    constexpr int thinnestBar = 2;                 // pixels
    constexpr double alike = 1.15;                 // contrast
    constexpr double besideArt = 14, padding = 16; // points
    constexpr double lopsided = 6;                 // room above the words, against that below them
    // A soft shape on a dark page may go under; on light ones that could be a logo.
    const bool isDark = contrast(ground, Qt::white) > contrast(ground, Qt::black);
    const CalmGround calm(withoutLetters(ground), page, isDark ? 1.7 : 1.3);
    QVector<double> tops{0, words.top() - below};
    if (words.top() > lopsided * below)
        std::swap(tops[0], tops[1]);
    for (const double top : qAsConst(tops)) {
        QRectF strip = calm.strip(top, words.bottom() + below, words.center().x(), besideArt * scale);
        const QColor bar = top > 0 ? barIn({0, 0, page.width(), top}, thinnestBar) : QColor();
        if (bar.isValid() && contrast(bar, colour) > alike)
            continue; // a second one right below it
        if (bar.isValid())
            strip.setTop(0); // they are one
        if (strip.left() < 1 && strip.width() > page.width() - 1 && strip.left() < words.left() - padding * scale &&
            strip.right() > words.right() + padding * scale)
            return strip;
    }
    return {};
}

// On the deck's own paper, as wide as the pictures that fill it.
QRectF Drawing::ribbonOnPaper(const QRectF& words, double below, const QColor& ground) const
{
    constexpr double nearMiddle = 0.03, least = 0.7;         // of the page's width
    constexpr double filled = 0.9;                           // of the paper
    constexpr double leastBelow = 6, step = 2, padding = 10; // points
    const QRectF shown = shownArea();
    const CalmGround calm(withoutLetters(ground), page);
    if (shown.left() > words.left() - padding * scale || shown.right() < words.right() + padding * scale)
        return {};
    for (; below >= leastBelow * scale; below -= step * scale) { // there may be pins
        const QRectF paper = calm.strip(words.top() - below, shown.bottom(), words.center().x(), padding * scale);
        if (paper.left() > 1 && paper.right() < page.right() - 1 && paper.width() > least * page.width() &&
            std::abs(paper.center().x() - page.center().x()) < nearMiddle * page.width() &&
            grown(paper, 1).contains(shown) && shown.width() > filled * paper.width())
            return {shown.left(), words.top() - below, shown.width(), words.height() + 2 * below};
    }
    return {};
}

// On a band one sees that a headline is off the middle: it goes there, or to the left edge of what is below. One at the
// page's left margin stands as on other slides.
void Drawing::alignHeadline(int title)
{
    constexpr double margin = 0.03, atLeft = 0.1, farthest = 0.12; // of the page's width
    const double left = shownArea().left(), toLeft = left - letters[title].left();
    const double toMiddle = page.center().x() - letters[title].center().x();
    const double by = std::abs(toLeft) < std::abs(toMiddle) && left > margin * page.width() ? toLeft : toMiddle;
    if (at(title).group >= 0 || at(title).rotation != 0 || letters[title].left() < atLeft * page.width() ||
        std::abs(by) > farthest * page.width() || letters[title].right() + by > (1 - margin) * page.width())
        return;
    moveBy(title, QTransform::fromTranslate(by, 0));
    setBox(at(title).node, onPage(title));
}

// In its own colour, which it gives away.
QString Drawing::bandBelow(int title, const QColor& ground) const
{
    constexpr double visible = 1.5; // contrast
    const QColor own = headlineInk();
    return !isPlain(own) && contrast(own, Qt::white) >= readableContrast && contrast(own, ground) >= visible &&
                   hasOneInk(title, own)
               ? order.inks.accentOn(ground, own)
               : QString();
}

// A coloured headline gets a band, or a column beside pictures.
bool Drawing::bandHeadline()
{
    constexpr double padding = 8, least = 4; // points
    constexpr double highest = 0.25;
    constexpr double clear = 10;
    constexpr double nearRule = 5;
    if (bare.isNull() || order.drawing.title.isEmpty() || !(order.drawing.head + order.drawing.grounds).isEmpty())
        return false;
    const int title = order.drawing.title.first().parts.first().shape;
    double high = 0; // of its lines, as they were shrunk into their frame
    for (const PaintedLine& line : order.users.lines.value(idOf(at(title).node)))
        high = std::max(high, line.box.height());
    if (high < content.usualSize(body)) // nobody would see it there
        return false;
    const QRectF words = letters[title], shown = shownArea();
    // As much below the words as above them, where the drawing leaves room for it.
    const double free = shown.top() - words.bottom(), usual = std::min(words.top(), free - 2 * padding * scale);
    const double below = std::max(least * scale, std::min(std::max(padding * scale, usual), free - clear * scale));
    const QRectF column = headColumn.isEmpty() ? columnOfHeadline(words) : headColumn;
    QRectF band = column.isEmpty() ? QRectF(0, 0, page.width(), words.bottom() + below) : column;
    const QColor ground = order.inks.groundOf(shown);
    if (at(title).isPainted || (column.isEmpty() && band.bottom() > shown.top() - clear * scale + 0.1))
        return false;
    const QString accent = bandBelow(title, ground);
    const QColor colour = order.inks.theme().color(accent);
    if (column.isEmpty() && band.height() > highest * page.height())
        band = {};
    else if (!isEvenBelowLetters(band, ground))
        band = column.isEmpty() ? ribbonOf(words, below, ground, colour) : QRectF();
    if (band.isEmpty())
        band = ribbonOnPaper(words, below, ground);
    const QRectF edge(words.left(), band.bottom() - nearRule * scale, words.width(), 2 * nearRule * scale);
    const bool hasRule = column.isEmpty() && !isEvenIn(edge, ground);
    const auto hides = [&](int shape) { return isSeen(shape) && shownBox(shape).intersects(band); };
    const QVector<int> others = order.drawing.fixed + order.drawing.spent; // some lie on the slide as its ground
    if (band.isEmpty() || accent.isEmpty() || hasRule || std::any_of(others.begin(), others.end(), hides))
        return false;
    addPanel(band, lookOfPanel(accent));
    QPainter(&bare).fillRect(transformBetween(page, bare.rect()).mapRect(band), colour);
    headBand = band;
    setInk(title, order.inks.theme().isDark() ? "tx1" : "bg1");
    if (band.width() > page.width() - 1)
        alignHeadline(title);
    return true;
}
