/*
 * Gives a cover more weight: a panel or a block behind its words, larger letters, a larger
 * picture, or the accent as its ground. Each of these is a separate try that needs bare and
 * answers with false where the page does not suit it. setCover and setBlockOfCover let the letters
 * grow in copies of the Drawing and hand the factors found there, in raised, to a CoverSetter,
 * which then looks for the layout.
 */
#include "service/composing/tidying/drawing.h"

#include "service/composing/changes/harm.h"
#include "service/composing/page/areas.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/covers/coverletters.h"
#include "service/composing/tidying/covers/coversetter.h"
#include "service/composing/tidying/page_marks.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

using Kind = SlideShape::Kind;

bool isSign(const QString& text)
{
    return isNumeral(text) || text.trimmed().size() == 1;
}

// Somebody has drawn it for this cover, of many forms, and a panel would take all attention from it.
static bool hasScene(const SlideContent& content)
{
    constexpr int fewest = 8;
    return std::count_if(content.shapes.begin(), content.shapes.end(), [](const SlideShape& one) {
               return one.isPainted && !one.isHidden && !one.hasText() && one.kind == Kind::Text;
           }) >= fewest;
}

// Lines that the page draws there, up to the text below it.
QVector<QRectF> Drawing::rulesAtTitle() const
{
    constexpr double near = 0.08; // of the page's height
    int title = -1;
    for (const int shape : body)
        if (at(shape).hasText() && !at(shape).isHidden && (title < 0 || weightAsTitle(shape) > weightAsTitle(title)))
            title = shape;
    if (title < 0)
        return {};
    // On a page 540 high this reaches 43.2 beyond the title's letters. If the next text starts
    // lower still, the bottom goes on down to it; with no text below, next stays at the page's
    // bottom and nothing is added.
    QRectF around = grown(letters[title], near * page.height());
    double next = page.bottom(); // the text below it
    for (const int shape : body)
        if (at(shape).hasText() && !at(shape).isHidden && letters[shape].top() > letters[title].center().y())
            next = std::min(next, letters[shape].top());
    if (next < page.bottom())
        around.setBottom(std::max(around.bottom(), next));
    QVector<QRectF> rules;
    // A line may have no height, and QRectF::intersects is false for an empty rectangle, so it is
    // grown a little first.
    for (const QRectF& line : order.marks.lines())
        if (around.intersects(grown(line, 0.1)))
            rules += line;
    return rules;
}

static QColor colourOf(const QRectF& line, const QImage& painted, const QRectF& page)
{
    // One pixel at the middle of the line speaks for all of it. Outside the picture the colour is
    // invalid, which setCover checks before it uses it.
    const QPoint at = transformBetween(page, painted.rect()).map(line.center()).toPoint();
    return painted.rect().contains(at) ? painted.pixelColor(at) : QColor();
}

static constexpr double drawn = 0.4; // grain that is a drawing all over the page

// As the deck has it, unless blanks, or a frame of just its size, have moved it into the page's middle.
QString Drawing::alignmentOnCover(int title) const
{
    constexpr double nearMiddle = 0.04, sameLeft = 0.01; // of the page's width
    constexpr double clear = 0.5;                        // of the size of letters
    const QString align = alignmentOf(title);
    const QRectF &words = letters[title], frame = withoutInsets(title, boxes[title]);
    const double away = clear * at(title).size();
    const auto isInMiddle = [&](const QRectF& line) {
        return std::abs(line.center().x() - page.center().x()) < nearMiddle * page.width();
    };
    // A frame that ends less than half a letter size right of a single line fits it so closely
    // that left and centred look alike. Placeholders are not judged so.
    const bool isFramed = at(title).placeholder.isEmpty() && frame.right() - words.right() < away &&
                          order.users.lines.value(at(title).id).size() == 1;
    const bool isMoved = isInMiddle(words) && (isFramed || words.left() - frame.left() > away);
    // Another text on the same left edge shows that the edge is meant, so the title stays there.
    // The title itself cannot count, because isMoved holds only with its letters in the middle.
    const bool leads = std::any_of(body.begin(), body.end(), [&](int other) {
        return at(other).hasText() && !isInMiddle(letters[other]) &&
               std::abs(letters[other].left() - words.left()) < sameLeft * page.width();
    });
    return align == "l" && isMoved && !leads ? "ctr" : align;
}

bool Drawing::setCover(Heights& heights)
{
    constexpr double white = 1.1;                         // contrast
    constexpr double clearOfPanel = 1.3, edgeOfPanel = 4; // contrast of a line that it takes in; points
    constexpr double mostlyPaper = 0.7;                   // else photos, drawings or bars say enough
    // The null checks stand first because shareOfPaper and grainOf read these pictures.
    if (bare.isNull() || order.users.picture.isNull() || order.caution >= keepsLetters ||
        shareOfPaper(order.users.picture) < mostlyPaper || hasScene(content) || grainOf(bare) > drawn)
        return false;
    const QColor ground = order.inks.groundOf(page);
    const bool isEmpty = contrast(ground, Qt::white) < white && isEvenBelowLetters(page, ground) &&
                         (order.drawing.head + order.drawing.grounds + order.drawing.fixed).isEmpty();
    // Kept for two uses: to put bare back on a refusal, and to read the colour of a rule that is
    // gone from the new one.
    const QImage former = bare;
    const QVector<QRectF> rules = rulesAtTitle();
    if (!rules.isEmpty())
        bare = withoutLetters(ground, rules);
    // Copied after bare has lost the rules, so the copy sees the page without them. Only its
    // raised is used.
    Drawing words(*this); // whose letters grow where they stand
    Heights others;
    words.enlargeCover(others, false);
    CoverSetter setter(*this, heights, rules, words.raised);
    if (!setter.run(isEmpty)) {
        bare = former;
        return false;
    }
    const pugi::xml_node panel = addPanel(setter.panel(), lookOfPanel(setter.colour()));
    for (const int rule : setter.rules())
        set(identityOf(at(rule).node), "hidden", 1); // the show may name it
    const int above = setter.lowestOnPanel();
    // Later nodes are painted over earlier ones, so the place just before the lowest shape on the
    // panel puts it over such a sheet and still under the words. A panel of the whole page stays
    // where addPanel has put it.
    if (above >= 0 && setter.panel() != page) // a sheet may lie between
        slide.shapeTree().insert_move_before(panel, at(above).node);
    if (const QColor line = rules.isEmpty() ? QColor() : colourOf(rules.last(), former, page);
        line.isValid() && contrast(line, order.inks.theme().color(setter.colour())) > clearOfPanel) {
        // For a panel that ends at 300 and a scale of 1 the edge covers 300 to 304, just below it.
        const QRectF edge(setter.panel().bottomLeft(), QSizeF(setter.panel().width(), edgeOfPanel * scale));
        slide.shapeTree().insert_move_after(addPanel(edge, lookOfPanel(line.name()), "Line"), panel);
    }
    if (isEmpty)
        for (const int footer : order.drawing.footers)
            setInk(footer, setter.ink());
    return true;
}

bool Drawing::setBlockOfCover(Heights& heights)
{
    if (bare.isNull() || order.caution > 1 || !order.harmed.isEmpty() || grainOf(bare) > drawn)
        return false;
    // In words the texts grow where each stands, in whole by one factor for all of them. Each text
    // gets the larger: 1.2 on its own against 1.35 together gives 1.35.
    Drawing words(*this), whole(*this);
    Heights others;
    words.enlargeCover(others, false);
    const int texts = std::count_if(body.begin(), body.end(), [&](int shape) { return at(shape).hasText(); });
    if (texts > 1 && whole.grow()) // a lone title would only leave its frame
        for (double& by : words.raised)
            by = std::max(by, whole.growth);
    return CoverSetter(*this, heights, {}, words.raised).layBlock();
}

bool Drawing::enlargeCover(Heights& heights, bool onlyOnArt)
{
    constexpr double clearly = 1.15;
    if (bare.isNull() || order.caution >= keepsLetters)
        return false;
    // A copy, so its growth is only a measure: 1.2 hands 1.38 to CoverLetters, and 1 is handed on
    // where nothing can grow.
    Drawing whole(*this);
    return CoverLetters(*this, heights).run(whole.grow() ? clearly * whole.growth : 1, onlyOnArt);
}

// The place that a picture beside the words of a cover can take; its own where there is no room. It stays in line with
// what it stood in line with, such as the end of a line of the page.
static QRectF enlarged(const Drawing& drawing, int picture)
{
    constexpr double most = 2, least = 1.2, step = 0.05;
    constexpr double inLine = 4, clear = 10, comfortable = 32; // points
    constexpr double besideWords = 0.8;                        // of the size of their letters
    constexpr double nearMiddle = 0.02;                        // of the page's width
    constexpr double sharp = 0.8;                              // pixels to a point
    const double scale = drawing.scale;
    const QRectF former = drawing.shownBox(picture), page = drawing.withinMargins();
    const CalmGround calm(drawing.bare, drawing.page);
    struct Neighbour {
        QRectF box;
        double air;
    };
    QVector<Neighbour> neighbours;
    QVector<QRectF> lines = drawing.order.marks.lines();
    for (int other = 0; other < drawing.content.shapes.size(); ++other) {
        const SlideShape& one = drawing.at(other);
        // What covers nearly all of the picture's place lies under or over it and is no neighbour;
        // it would block every larger place.
        if (other == picture || !drawing.isSeen(other) || shareIn(former, drawing.shownBox(other)) > 0.9)
            continue;
        const bool areWords = one.hasText() && !one.isPainted;
        const QRectF box = areWords ? drawing.letters[other] : drawing.shownBox(other);
        const double good = std::max(comfortable * scale, areWords ? besideWords * one.size() : 0);
        // A neighbour that is already nearer than is comfortable keeps its present gap: at a scale
        // of 1, a gap of 12 to another picture has to stay 12, while one of 60 may shrink to 32.
        neighbours += {box, std::min(good, gapBetween(former, box))};
        lines += box;
    }
    const auto isFree = [&](const QRectF& place) {
        return page.contains(place) && calm.hasNoEdgeIn(grown(place, clear * scale)) &&
               std::all_of(neighbours.begin(), neighbours.end(),
                           [&](const Neighbour& one) { return gapBetween(place, one.box) >= one.air; });
    };
    // Shares of what it gains that may go before its first side.
    const auto sharesBetween = [&](auto first, auto last) {
        const auto isHeld = [&](auto side) {
            return std::any_of(lines.begin(), lines.end(), [&](const QRectF& line) {
                return std::abs((line.*side)() - (former.*side)()) < inLine * scale;
            });
        };
        const bool holdsFirst = isHeld(first), holdsLast = isHeld(last);
        // Both sides in line leave no share at all, so the loops below find nothing and the
        // picture keeps its size. One side in line stays put and all the gain goes to the other; a
        // free picture tries to grow evenly first.
        return holdsFirst && holdsLast   ? QVector<double>()
               : holdsFirst || holdsLast ? QVector<double>{holdsLast ? 1.0 : 0.0}
                                         : QVector<double>{0.5, 0.25, 0.75, 0, 1};
    };
    const bool isInMiddle =
        std::abs(former.center().x() - drawing.page.center().x()) < nearMiddle * drawing.page.width();
    const QVector<double> across = isInMiddle ? QVector<double>{0.5} : sharesBetween(&QRectF::left, &QRectF::right);
    const QVector<double> down = sharesBetween(&QRectF::top, &QRectF::bottom);
    const double pixels = drawing.order.subjectOf(drawing.at(picture)).size.width();
    // 600 pixels are enough for 750 points, so a picture 500 wide may grow by 1.5 at most. Sizes
    // go down from there, so the first free place is the largest; below 1.2 there is no try.
    for (double by = std::min(most, pixels / sharp / former.width()); by >= least; by -= step)
        for (const double before : across)
            for (const double above : down) {
                const QSizeF size = by * former.size(), gained = size - former.size();
                // A gain of 100 in width with before at 0.25 moves the left side by 25 and the
                // right one by 75.
                const QRectF place(former.topLeft() - QPointF(before * gained.width(), above * gained.height()), size);
                if (isFree(place))
                    return place;
            }
    return former;
}

bool Drawing::enlargePictureOfCover()
{
    if (bare.isNull() || order.caution >= keepsLetters)
        return false;
    QVector<int> pictures; // some look alike, and would no longer
    for (const int shape : qAsConst(body))
        if (at(shape).kind == Kind::Picture && isSeen(shape) && !isLogoOfCover(shape))
            pictures += shape;
    if (pictures.size() != 1 || at(pictures.first()).group >= 0 || at(pictures.first()).rotation != 0 ||
        !is(at(pictures.first()).node, "p:pic"))
        return false;
    const QRectF former = shownBox(pictures.first()), now = enlarged(*this, pictures.first());
    // shownBox and boxes may differ, so the change found for the shown part is applied to the
    // stored box.
    place(pictures.first(), transformBetween(former, now).mapRect(boxes[pictures.first()]));
    return now != former;
}

// A cover of nothing but words on an empty page takes the accent for its ground.
bool Drawing::paintCover()
{
    constexpr double white = 1.1; // contrast
    const QColor ground = order.inks.groundOf(page);
    if (bare.isNull() || contrast(ground, Qt::white) > white || !isEvenBelowLetters(page, ground) ||
        !(order.drawing.head + order.drawing.grounds + order.drawing.fixed).isEmpty())
        return false;
    QColor ink;
    double largest = 0;
    // Collected first and coloured only after every check, so a refusal leaves the slide as it
    // was.
    std::vector<pugi::xml_node> runs;
    for (const int shape : body + order.drawing.footers) {
        const SlideShape& one = at(shape);
        if (one.isPainted || one.kind != Kind::Text || is(one.node, "mc:AlternateContent"))
            return false;
        const Inheritance inherited(slide, one.node);
        for (const pugi::xml_node& run : descendants(textBodyOf(one.node), "a:r")) {
            // Words hidden in the ground's own colour would come to light on a new ground.
            if (run.child("a:rPr").child("a:hlinkClick") ||
                contrast(inherited.inkOf(run, order.inks.theme()), ground) < unseen)
                return false;
            runs.push_back(run);
        }
        if (one.size() > largest) {
            largest = one.size();
            ink = one.lines.first().ink;
        }
    }
    const QString accent = order.inks.accentOn(ground, ink);
    if (runs.empty() || !order.inks.mayFill(order.inks.theme().color(accent)))
        return false;
    addPanel(page, lookOfPanel(order.inks.readable(accent, Qt::white)));
    for (const pugi::xml_node& run : runs)
        setFill(lettersOf(run), "bg1");
    return true;
}

// All that is drawn or written, as a headline does.
bool Drawing::standsAbove(int text) const
{
    // A panel that holds the text does not count, nor does a shape that starts at or below the
    // middle of its letters.
    return std::none_of(body.begin(), body.end(), [&](int other) {
        return other != text && isSeen(other) && !shownBox(other).contains(letters[text]) &&
               shownBox(other).top() < letters[text].center().y();
    });
}
