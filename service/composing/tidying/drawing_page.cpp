#include "service/composing/tidying/drawing.h"

#include "service/composing/page/ownlook.h"
#include "service/composing/page/paper.h"
#include "service/composing/setting/objects.h"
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

// A veil, lighter below dark words and darker below light ones.
static QColor calmed(const QColor& ground, bool isLight)
{
    constexpr double clearly = 0.5, slightly = 0.25;
    QColor veil = isLight ? Qt::white : Qt::black;
    veil.setAlphaF(isLight ? clearly : slightly);
    return over(veil, ground);
}

bool Drawing::calmGround()
{
    constexpr int opacity = 88; // percent
    constexpr double padding = 14, near = 2;
    constexpr double few = 0.4;    // of the area
    constexpr double hardly = 0.2; // of the title's height, which a large sign among the words may pass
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
    constexpr double softly = 3; // contrast; grounds may run from dark to light
    if (words.isEmpty() || isEvenIn(words, order.inks.groundOf(words), isOnPicture ? 1.3 : softly) ||
        (isOnPicture && !grown(panel, padding * scale).contains(shownArea())))
        return false;
    if (!isOnPicture) { // but on the deck's own art, which only words alone may cover
        const auto isText = [&](int shape) { return at(shape).hasText() && !at(shape).isPainted; };
        const auto pale = std::count_if(body.begin(), body.end(), [&](int text) { return isHardToRead(text); });
        if (!std::all_of(body.begin(), body.end(), isText) || 2 * pale < body.size())
            return false;
        if (words.height() < few * panel.height())
            panel.setBottom(words.bottom() + 2 * padding * scale);
        panel |= grown(words, padding * scale) & grown(page, -near * scale);
        const QRectF title =
            order.drawing.title.isEmpty() ? QRectF() : letters[order.drawing.title.first().parts.first().shape];
        if (!title.isEmpty()) // whose last line may run out of its place
            panel.setTop(std::max(panel.top(), std::min(words.top(), title.bottom() + near * scale)));
        if (!page.contains(panel) || cutsArt(panel) || panel.top() < title.bottom() - hardly * title.height())
            return false;
    }
    const QColor ground = order.inks.groundOf(panel);
    QColor tone = calmed(ground, order.inks.isLight(ground));
    m_calmGround = addBelow("Card", panel, lookOfPanel(tone.name() + " @" + QString::number(opacity)));
    tone.setAlpha(opacity * 255 / 100);
    QPainter(&bare).fillRect(transformBetween(page, bare.rect()).mapRect(panel), tone);
    order.inks = Inks(order.inks.theme(), page.size(), bare);
    order.inks.takeColoursOf(content);
    room = grown(panel, -padding * scale);
    return true;
}

void Drawing::fitCalmGround()
{
    constexpr double padding = 18;
    if (!m_calmGround)
        return;
    QRectF panel = boxOf(m_calmGround), content;
    for (const int shape : qAsConst(body))
        if (isSeen(shape))
            content |= at(shape).hasText() && !at(shape).isPainted ? letters[shape] : shownBox(shape);
    panel.setBottom(std::min(panel.bottom(), content.bottom() + padding * scale));
    setBox(m_calmGround, panel);
}

QImage Drawing::withoutLetters(const QColor& ground, const QVector<QRectF>& ornaments) const
{
    QImage plain = bare;
    QVector<int> texts = order.drawing.footers;
    if (!order.drawing.title.isEmpty())
        texts += order.drawing.title.first().parts.first().shape;
    QPainter painter(&plain);
    for (const int text : qAsConst(texts))
        painter.fillRect(transformBetween(page, bare.rect()).mapRect(grown(letters[text], 4 * scale)), ground);
    for (const QRectF& ornament : ornaments)
        if (!ornament.isNull())
            painter.fillRect(transformBetween(page, bare.rect()).mapRect(grown(ornament, 4 * scale)), ground);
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
pugi::xml_node Drawing::addPanel(const QRectF& box, const QString& look, const QString& name)
{
    return slide.shapeTree().insert_move_after(addBelow(name, box, look), slide.shapeTree().child("p:grpSpPr"));
}

double Drawing::topOfRoomAbove(const QRectF& words, const QRectF& headline) const
{
    constexpr double softly = 3; // contrast
    const QColor ground = order.inks.groundOf(words);
    for (double top = words.top(); top > headline.bottom(); --top)
        if (!isEvenIn({words.left(), top - 1, words.width(), 1}, ground, softly))
            return top;
    return headline.bottom();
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

// Beside or above pictures that have been laid out anew, the headline's own colour becomes that of its panel.
bool Drawing::paintHeadArea()
{
    if (headArea.isEmpty())
        return false;
    const int title = order.drawing.title.first().parts.first().shape;
    const QColor ground = order.inks.groundOf(shownArea());
    const QString accent = bandBelow(title, ground);
    const auto hides = [&](int shape) { return isSeen(shape) && shownBox(shape).intersects(headArea); };
    const QVector<int> others = order.drawing.fixed + order.drawing.spent; // some lie on the slide as its ground
    if (accent.isEmpty() || !isEvenBelowLetters(headArea, ground) || std::any_of(others.begin(), others.end(), hides))
        return false;
    addPanel(headArea, lookOfPanel(accent));
    QPainter(&bare).fillRect(transformBetween(page, bare.rect()).mapRect(headArea), order.inks.theme().color(accent));
    setInk(title, order.inks.theme().isDark() ? "tx1" : "bg1");
    return true;
}
