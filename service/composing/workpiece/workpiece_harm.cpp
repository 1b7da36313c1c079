/*
 * Judges whether setting a slide anew has done damage, by comparing the user's slide with the new
 * one. The user's side is m_users as painted, and m_content or m_former as shapes; the new side is
 * the painted slide handed in, with m_tidied or the slide read back from the file. Many tests ask
 * for a change for the worse, so that what the user's slide already had is let through. Tests
 * against the page's art share one PageArt, made at the first call. The results are ids of shapes
 * or a plain yes, by which judge() and its helpers decide how to go on.
 */
#include "service/composing/workpiece/workpiece.h"

#include "service/composing/changes/below.h"
#include "service/composing/changes/harm.h"
#include "service/composing/page/inks.h"
#include "service/composing/page/shown_colours.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/tidying.h"
#include "service/matching/choice.h"
#include "service/package/geometry.h"
#include "service/reading/sight.h"

#include <QPainter>

namespace
{

using Kind = SlideShape::Kind;

// Boxes are grown by this before they are tested against the art, so one that ends 3 points beside
// it is treated as if it reached it.
constexpr double clearOfArt = 4; // points

bool isShown(const SlideShape& shape)
{
    return shape.kind == Kind::Picture || shape.kind == Kind::Chart || shape.kind == Kind::Media;
}

} // namespace

// A cover's new panel takes in what the page shows below it, and so do opaque ones on other pages.
QImage Workpiece::groundOfTidied() const
{
    // A QImage shares its pixels until it is written to, so painting on this copy leaves
    // m_bare.picture as it is.
    QImage ground = m_bare.picture;
    if (ground.isNull())
        return ground;
    const Theme theme(*m_file);
    QPainter painter(&ground);
    // Painted in the order of the list, so a later panel covers an earlier one. On a cover
    // translucent fills count too and blend with what lies below them; elsewhere an alpha of 254
    // is already left out.
    for (const SlideShape& shape : m_tidied.shapes)
        if (const QColor fill = theme.fillOf(shape.node);
            shape.unitType == "i" && shape.isPainted && fill.isValid() && (m_reading.isCover() || fill.alpha() == 255))
            painter.fillRect(transformBetween({{}, m_content.size}, ground.rect()).mapRect(shape.box), fill);
    return ground;
}

// Texts that lie over each other, but didn't before, touch the slide's edge or have left the panel that they stood on.
QSet<int> Workpiece::spoiltTexts(const PaintedSlide& painted) const
{
    // Overlap may grow by this much. From 0.05 to 0.14 is let through, from 0.05 to 0.16 is not.
    constexpr double least = 0.1;
    // The common area against the smaller of the two: a label of 100 x 20 points that lies half on
    // a large text gives 1000 / 2000 = 0.5. The lower bound of 1.0 keeps empty boxes, and ids
    // without bounds, from dividing by zero.
    const auto overlap = [](const PaintedSlide& slide, int one, int other) {
        const QRectF box = slide.bounds.value(one), there = slide.bounds.value(other);
        return areaOf(box & there) / std::max(1.0, std::min(areaOf(box), areaOf(there)));
    };
    // Only the sides get air, by the height of the first line: 20 points give 7 to the left and 7
    // to the right. A text without painted lines gets none.
    const auto withAir = [&](int text, const QRectF& words) {
        constexpr double air = 0.35; // of a line's height
        const QVector<PaintedLine> lines = painted.lines.value(text);
        const double beside = lines.isEmpty() ? 0 : air * lines.first().box.height();
        return words.adjusted(-beside, 0, beside, 0);
    };
    constexpr double margin = 0.01; // of the page's width
    const QRectF page({}, m_content.size), inner = grown(page, -margin * page.width());
    const QList<int> texts = painted.bounds.keys();
    // On a cover the new panels belong to the ground, so their edges count as well. On other pages
    // isInBox() lets off texts whose own box covers the art.
    const QImage ground = m_reading.isCover() ? groundOfTidied() : m_bare.picture;
    const Theme theme(*m_file);
    const Inks inks(theme, m_content.size, m_bare.picture);
    // The box must be that of the text itself, not a panel of another shape behind it, and has to
    // hold the words along with their air.
    const auto isInBox = [&](int text, const QRectF& words) { // that can be seen there, and hides the page's art
        constexpr double seen = 1.1;                          // contrast
        return std::any_of(m_tidied.shapes.begin(), m_tidied.shapes.end(), [&](const SlideShape& shape) {
            return shape.id == text && shape.isOpaque && shape.box.contains(words) &&
                   contrast(theme.fillOf(shape.node), inks.groundOf(shape.box)) > seen;
        });
    };
    const auto isSpoilt = [&](int one) {
        // A text that the user's slide didn't show is compared with itself, as it has no former
        // place.
        const QRectF now = painted.bounds[one], former = m_users.bounds.value(one, now);
        // Uniting the former box with the inner page lets a text stay as far out as it was. On a
        // page 960 points wide the inner one begins at 9.6; for a text that began at 4, the
        // allowed area begins at 4.
        return now.height() > page.height() || !holds(inner | former, now) ||
               (m_reading.grounds.isEmpty() && // photos have edges
                (m_reading.isCover() || !isInBox(one, withAir(one, now))) &&
                (crossesEdge(ground, page, former, now) ||
                 crossesEdge(ground, page, withAir(one, former), withAir(one, now)))) ||
               std::any_of(texts.begin(), texts.end(), [&](int other) {
                   // Comparing the ids takes a pair once, so the text with the lower id is the one
                   // reported. Both must have been on the user's slide, or there is no former
                   // overlap to measure against.
                   return one < other && m_users.bounds.contains(one) && m_users.bounds.contains(other) &&
                          overlap(painted, one, other) > overlap(m_users, one, other) + least;
               });
    };
    QSet<int> spoilt;
    for (const int text : texts)
        if (isSpoilt(text))
            spoilt += text;
    return spoilt;
}

const PageArt& Workpiece::artOfPage() const
{
    // Made when first asked for and then kept, so the bare picture, the user's painted slide, the
    // reading and the marks have to be there before the first call.
    if (!m_art) {
        // An index into m_content.shapes, not an id. Without a title it is -1, and the art is told
        // of an empty box instead.
        const int title = m_reading.title.isEmpty() ? -1 : m_reading.title.first().parts.first().shape;
        m_art.emplace(m_bare.picture, m_users, m_content.size, title < 0 ? QRectF() : m_content.shapes[title].seen(),
                      m_marks.texts());
    }
    return *m_art;
}

bool Workpiece::hidesArtBelowCards() const
{
    // Told by the id: a painted shape that was there before and has only moved isn't new.
    const auto isNew = [&](const SlideShape& shape) {
        return shape.isPainted && std::none_of(m_former.shapes.begin(), m_former.shapes.end(),
                                               [&](const SlideShape& former) { return former.id == shape.id; });
    };
    const PageArt& art = artOfPage();
    const auto isOnArt = [&](const QRectF& words) { return art.isHiddenBy(words); };
    if (std::any_of(m_users.bounds.begin(), m_users.bounds.end(), isOnArt)) // such words need a calm panel
        return false;
    return std::any_of(m_tidied.shapes.begin(), m_tidied.shapes.end(), [&](const SlideShape& shape) {
        return isNew(shape) && art.isHiddenBy(grown(shape.box, clearOfArt));
    });
}

// That the page itself has, such as a footer.
bool Workpiece::bringsPanelsOntoWords(const SlideContent& after) const
{
    // Shapes with paint but another unit type don't count here.
    return std::any_of(after.shapes.begin(), after.shapes.end(), [&](const SlideShape& shape) {
        return shape.unitType == "i" && shape.isPainted && artOfPage().hasWordsIn(grown(shape.box, clearOfArt));
    });
}

// Pictures, charts and frames that lay within one area or frame of the page and don't any more, or that hide what it
// shows.
QSet<int> Workpiece::shapesOnEdges(const SlideContent& before, const SlideContent& after) const
{
    const QRectF page({}, m_content.size);
    // Holds the former boxes of what is watched. A shape that isn't in it, such as one that has
    // just been added, is never reported.
    QHash<int, QRectF> former;
    for (const SlideShape& shape : before.shapes)
        if (isShown(shape) || (shape.kind == Kind::Text && shape.isPainted))
            former.insert(shape.id, shape.bounds());
    const PageArt& art = artOfPage();
    // On a patterned page no box counts as lying on an edge, which leaves the tests for frames and
    // hidden art.
    const bool hasEdges = !isPatterned(m_bare.picture);
    const auto isOnEdge = [&](const QRectF& box) { return hasEdges && liesOnEdge(m_bare.picture, page, box); };
    QSet<int> found;
    for (const SlideShape& shape : after.shapes) {
        const QRectF was = former.value(shape.id), now = shape.bounds();
        // What hasn't moved is passed over wherever it lies. The three tests each need a good
        // place before and a bad one now, so a picture that already lay across an edge may be
        // moved along it. Pictures keep the extra distance from art, other shapes are taken as
        // they are.
        if (former.contains(shape.id) && was != now &&
            ((!isOnEdge(was) && isOnEdge(now)) || (isShown(shape) && m_marks.frame(was) && !m_marks.frame(now)) ||
             (!art.isHiddenBy(was) && art.isHiddenBy(shape.kind == Kind::Picture ? grown(now, clearOfArt) : now, was))))
            found += shape.id;
    }
    return found;
}

// Where texts are set anew, no shape is there on both slides to tell. New cards hide what lies below them.
bool Workpiece::bringsTextsOntoEdges(const PaintedSlide& painted, const SlideContent& after) const
{
    const QRectF page({}, m_content.size);
    using Lies = bool (*)(const QImage&, const QRectF&, const QRectF&);
    // Finds a text that is on the one slide but not on the other, lies where isOn says, and has no
    // painted shape of its own slide around it.
    const auto lie = [&](Lies isOn, const PaintedSlide& slide, const PaintedSlide& other, const SlideContent& content) {
        const QList<int> texts = slide.bounds.keys();
        return std::any_of(texts.begin(), texts.end(), [&](int text) {
            const QRectF& words = slide.bounds[text];
            return !other.bounds.contains(text) && isOn(m_bare.picture, page, words) &&
                   std::none_of(content.shapes.begin(), content.shapes.end(),
                                [&](const SlideShape& shape) { return shape.isPainted && shape.box.contains(words); });
        });
    };
    // A lambda without captures turns into a plain function pointer, so this fits the same type as
    // liesOnEdge and both can be handed to lie().
    const Lies onArt = [](const QImage& ground, const QRectF& page, const QRectF& words) {
        return artIn(words, page, ground, faintOutline) > moreArt; // arcs have no straight edge
    };
    // The slide is asked both ways round: if one of the user's replaced texts lay there too, the
    // new ones are let off.
    const auto areBrought = [&](Lies isOn) {
        return lie(isOn, painted, m_users, after) && !lie(isOn, m_users, painted, m_content);
    };
    return areBrought(liesOnEdge) || areBrought(onArt);
}

bool Workpiece::harmsWhatIsSetAnew(const PaintedSlide& painted) const
{
    // Read back from the file, since m_content still holds the slide as it was before.
    const SlideContent now = readSlide(*m_file);
    // A copy without the texts that belong to objects, so that turnsOrder() doesn't take a caption
    // that moves with its picture for a point out of order.
    PaintedLines points = m_users.lines; // and what else is set anew
    for (const SlideObject& object : m_reading.objects)
        for (const int shape : object.shapes)
            points.remove(m_content.shapes[shape].id);
    // The first group holds only for designs in the deck's own look. The tests after it hold for
    // the others as well, though lines are tested for being squeezed only where the slide has
    // objects.
    return (isForOwnLook(*m_design) &&
            (shrinksLetters(m_users.lines, painted.lines, m_content.scale()) ||
             shrinksFigures(m_users.lines, painted.lines) || fillsPanels({m_content, m_users}, {now, painted}) ||
             bringsTextsOntoEdges(painted, now) || !shapesOnEdges(m_content, now).isEmpty() ||
             (m_marks.cut(painted.lines) && !m_marks.cut(m_users.lines)) ||
             tearsHeadline(m_users.lines, painted.lines, headline()) || bringsPanelsOntoWords(now) ||
             losesHue(m_formerColours, coloursOfForms(now, Theme(*m_file))) ||
             losesHueOfWords(m_formerInks, coloursInTexts(now, Theme(*m_file))))) ||
           breaksLines(m_users.lines, painted.lines) || breaksRows(m_content, m_users.lines, painted.lines) ||
           turnsOrder(points, painted.lines) || partsComparison(m_users.lines, painted.lines) ||
           leavesCaption({m_content, m_users}, {now, painted}) || leavesSign({m_content, m_users}, {now, painted}) ||
           (!m_reading.objects.isEmpty() && squeezesLines(m_users.lines, painted.lines));
}
