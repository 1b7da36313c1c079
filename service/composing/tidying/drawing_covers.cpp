#include "service/composing/tidying/drawing.h"

#include "service/composing/areas.h"
#include "service/composing/tidying/coverletters.h"
#include "service/composing/tidying/coversetter.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/points.h"

using Kind = SlideShape::Kind;

bool isSign(const QString& text)
{
    return isNumeral(text) || text.trimmed().size() == 1;
}

bool Drawing::setCover(Heights& heights)
{
    constexpr double white = 1.1;       // contrast
    constexpr double mostlyPaper = 0.7; // else photos, drawings or bars say enough
    if (bare.isNull() || order.users.picture.isNull() || order.caution >= keepsLetters ||
        shareOfPaper(order.users.picture) < mostlyPaper)
        return false;
    const QColor ground = order.inks.groundOf(page);
    const bool isEmpty = contrast(ground, Qt::white) < white && isEvenBelowLetters(page, ground) &&
                         (order.drawing.head + order.drawing.grounds + order.drawing.fixed).isEmpty();
    CoverSetter setter(*this, heights);
    if (!setter.run(isEmpty))
        return false;
    const pugi::xml_node panel = addPanel(setter.panel(), lookOfPanel(setter.colour()));
    for (const int rule : setter.rules())
        set(identityOf(at(rule).node), "hidden", 1); // the show may name it
    const int above = setter.lowestOnPanel();
    if (above >= 0 && setter.panel() != page) // a sheet may lie between
        slide.shapeTree().insert_move_before(panel, at(above).node);
    if (isEmpty)
        for (const int footer : order.drawing.footers)
            setInk(footer, setter.ink());
    return true;
}

bool Drawing::enlargeCover(Heights& heights, bool onlyOnArt)
{
    constexpr double clearly = 1.15;
    if (bare.isNull() || order.caution >= keepsLetters)
        return false;
    Drawing whole(*this);
    return CoverLetters(*this, heights).run(whole.grow() ? clearly * whole.growth : 1, onlyOnArt);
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
    std::vector<pugi::xml_node> runs;
    for (const int shape : body + order.drawing.footers) {
        const SlideShape& one = at(shape);
        if (one.isPainted || one.kind != Kind::Text || is(one.node, "mc:AlternateContent"))
            return false;
        const Inheritance inherited(slide, one.node);
        for (const pugi::xml_node& run : descendants(textBodyOf(one.node), "a:r")) {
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
    return std::none_of(body.begin(), body.end(), [&](int other) {
        return other != text && isSeen(other) && !shownBox(other).contains(letters[text]) &&
               shownBox(other).top() < letters[text].center().y();
    });
}
