#include "service/composing/workpiece/workpiece.h"

#include "service/composing/changes/below.h"
#include "service/composing/changes/harm.h"
#include "service/composing/changes/painted_rows.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/tidying.h"
#include "service/matching/rearrangements.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double mild = 1.03, leastCaution = 1.08;
constexpr double mostCaution = 1.3;

// Of the texts that run over their places.
QHash<int, double> cautionsFor(const PaintedSlide& painted, const Heights& heights)
{
    QHash<int, double> cautions;
    for (auto height = heights.begin(); height != heights.end(); ++height)
        if (const double full = painted.bounds.value(height.key()).height() / *height; full > 1)
            cautions.insert(height.key(), std::clamp(full + 0.04, leastCaution, mostCaution));
    return cautions;
}

QRectF placeOf(int id, const SlideContent& content, const PaintedSlide& painted)
{
    const auto shape =
        std::find_if(content.shapes.begin(), content.shapes.end(), [&](auto& one) { return one.id == id; });
    return painted.bounds.value(id, shape == content.shapes.end() ? QRectF() : shape->box);
}

// Lines between columns that run down to the page's end look cut off.
QSet<int> rulesAtFoot(const SlideContent& before, const SlideContent& after)
{
    constexpr double lowest = 0.95; // of the page's height
    QHash<int, QRectF> former;
    for (const SlideShape& shape : before.shapes)
        if (shape.kind == Kind::Line && shape.box.height() > shape.box.width())
            former.insert(shape.id, shape.box);
    QSet<int> found;
    for (const SlideShape& shape : after.shapes)
        if (former.contains(shape.id) &&
            shape.box.bottom() > std::max(former[shape.id].bottom(), lowest * before.size.height()))
            found += shape.id;
    return found;
}

// Nothing has come onto the slide or moved on it.
bool isUnmoved(const SlideContent& before, const SlideContent& after)
{
    constexpr double nearly = 2; // points
    QHash<int, QRectF> former;
    for (const SlideShape& shape : before.shapes)
        former.insert(shape.id, shape.box);
    return std::all_of(after.shapes.begin(), after.shapes.end(), [&](const SlideShape& shape) {
        const QRectF &was = former[shape.id], &now = shape.box;
        return std::max({std::abs(was.left() - now.left()), std::abs(was.top() - now.top()),
                         std::abs(was.right() - now.right()), std::abs(was.bottom() - now.bottom())}) <
               nearly * before.scale();
    });
}

} // namespace

double fullness(const PaintedSlide& painted, const Heights& heights)
{
    double worst = 0;
    for (auto height = heights.begin(); height != heights.end(); ++height)
        worst = std::max(worst, painted.bounds.value(height.key()).height() / *height);
    return worst;
}

// There is a short line or a few letters in another colour at most, and no tint on the page.
bool Workpiece::seemsUnchanged(const QImage& picture) const
{
    constexpr int width = 160;                           // pixels, where the edges of letters melt
    constexpr int clear = 40, faint = 12;                // of 255
    constexpr double mostClear = 0.002, mostFaint = 0.1; // of the page
    if (!tidies() || m_changesTitle || m_users.picture.isNull())
        return false;
    const QImage before = m_users.picture.scaledToWidth(width, Qt::SmoothTransformation);
    const QImage after = picture.scaled(before.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    int clearOnes = 0, faintOnes = 0;
    for (int y = 0; y < before.height(); ++y)
        for (int x = 0; x < width; ++x) {
            const QRgb one = before.pixel(x, y), other = after.pixel(x, y);
            const int change = std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                                         std::abs(qBlue(one) - qBlue(other))});
            clearOnes += change > clear;
            faintOnes += change > faint;
        }
    const double all = width * before.height();
    return clearOnes < mostClear * all && faintOnes < mostFaint * all;
}

// What has torn the slide apart needn't keep its letters small.
Workpiece::Fit Workpiece::stayPut()
{
    m_staysPut = true;
    m_caution = 1;
    m_harmed.clear();
    m_unlike.clear();
    m_largest.clear();
    m_triedEvenness = false;
    return FitsWithCaution;
}

Workpiece::Fit Workpiece::judge(const PaintedSlide& painted, const Heights& heights)
{
    Verdict verdict;
    if (tidies())
        verdict.spoilt = spoiltTexts(painted);
    verdict.worst = verdict.isSpoilt() ? mostCaution : fullness(painted, heights);
    const bool isWhole = verdict.worst <= 1, isTidied = isWhole && tidies();
    if (isWhole && breaksUp(painted))
        return Breaks;
    Relations::Torn torn;
    if (isTidied && !m_users.lines.isEmpty())
        torn = m_relations.tornIn(Relations({m_tidied, painted}, Theme(*m_file), headline()));
    if (!m_keepsGround && (torn.hasSpoiltGround || (isTidied && spoilsGround(painted)))) {
        m_keepsGround = true;
        return FitsWithCaution;
    }
    const Growths largest = isTidied && !m_users.lines.isEmpty() && !m_reading.isCover()
                                ? outgrown({m_former, m_users}, {m_tidied, painted})
                                : Growths();
    if (m_largest.isEmpty() && !largest.isEmpty()) {
        m_largest = largest;
        return FitsWithCaution;
    }
    if (isTidied)
        verdict.harmed = harmedShapes(painted, torn);
    for (const int one : largest.keys())
        verdict.harmed += one;
    if ((verdict.harmed.isEmpty() && evensOut(torn.unlike)) || (isWhole && !isTidied && evensRows(painted, heights)))
        return FitsWithCaution;
    return verdict.fits() ? polish(painted) : mend(verdict, painted, heights);
}

bool Workpiece::breaksUp(const PaintedSlide& painted) const
{
    return (!tidies() && !m_users.lines.isEmpty() && harmsWhatIsSetAnew(painted)) ||
           (m_design->rearranges && partsComparison(m_users.lines, painted.lines));
}

bool Workpiece::spoilsGround(const PaintedSlide& painted) const
{
    return hidesArtBelowCards() || leavesPanels({m_former, m_users}, {m_tidied, painted}) ||
           bringsToLight({m_former, m_users}, {m_tidied, painted}, Theme(*m_file));
}

// By what has happened to them on the tidied slide.
QSet<int> Workpiece::harmedShapes(const PaintedSlide& painted, const Relations::Torn& torn) const
{
    const auto harmedOn = [&](const QImage& ground) {
        return harmedTexts({m_former, m_users}, {m_tidied, painted}, ground);
    };
    QSet<int> harmed = harmedOn(m_reading.isCover() ? groundOfTidied() : m_bare.picture);
    if (!harmed.isEmpty() && !m_reading.isCover()) // opaque panels keep the page's art from words
        harmed &= harmedOn(groundOfTidied());
    const Rearrangement* rearrangement = rearrangementOf(*m_design);
    const auto isWeighed = [&](int id) {
        return rearrangement && rearrangement->weighsPictures &&
               std::any_of(m_former.shapes.begin(), m_former.shapes.end(),
                           [&](auto& shape) { return shape.id == id && shape.kind == SlideShape::Kind::Picture; });
    };
    for (const int one : torn.smaller) // to come off an edge in the page's art they may
        if (!isWeighed(one) && (!m_reading.grounds.isEmpty() ||
                                !crossesEdge(m_bare.picture, {{}, m_content.size}, placeOf(one, m_tidied, painted),
                                             placeOf(one, m_former, m_users))))
            harmed += one;
    if (!m_users.lines.isEmpty())
        harmed += textsLeft({m_former, m_users}, {m_tidied, painted});
    harmed += shapesOnEdges(m_former, m_tidied) + rulesAtFoot(m_former, m_tidied);
    return harmed + torn.apart + (m_design->rearranges ? QSet<int>() : torn.moved);
}

// Texts that were alike are tried with letters of one size. False where that is done, or there are none.
bool Workpiece::evensOut(const QSet<int>& unlike)
{
    const bool isFirst = !m_triedEvenness;
    if (unlike.isEmpty() || !(isFirst || (!m_unlike.isEmpty() && unlike.size() >= m_unlike.size())))
        return false;
    m_triedEvenness = true;
    m_unlike = isFirst ? unlike : QSet<int>(); // it has helped nobody
    return true;
}

bool Workpiece::evensRows(const PaintedSlide& painted, const Heights& heights)
{
    if (!m_wordsInRows.isEmpty())
        return false;
    m_wordsInRows = unevenRows(m_rows, painted, heights);
    return !m_wordsInRows.isEmpty();
}

bool Workpiece::mayStayPut() const
{
    return tidies() && !m_design->rearranges && !m_staysPut;
}

// What fits may still need panels behind its points, or be too much like the user's slide.
Workpiece::Fit Workpiece::polish(const PaintedSlide& painted)
{
    if (mayStayPut() && m_caution >= raisesNone && isUnmoved(m_former, m_tidied))
        return stayPut();
    if (!m_needsLines)
        return Fits;
    m_lines = painted.lines;
    return FitsWithCaution;
}

// One of many texts that does harm would hold back all that are like it: letters that are only somewhat larger may do
// none. False where that is done, or they have hardly grown.
bool Workpiece::takeHalf(const QSet<int>& harmed, const PaintedSlide& painted)
{
    if (m_beforeHalf) {
        m_largest = *m_beforeHalf;
        return false;
    }
    constexpr int many = 5;
    const Growths half = halfOfGrowth(harmed, m_users.lines, painted.lines);
    if (half.isEmpty() || painted.lines.size() < many)
        return false;
    m_beforeHalf = m_largest;
    for (auto one = half.begin(); one != half.end(); ++one)
        m_largest[one.key()] = std::min(*one, m_largest.value(one.key(), *one));
    return true;
}

// First what went wrong, each by itself; the others may gain nevertheless.
Workpiece::Fit Workpiece::mend(const Verdict& verdict, const PaintedSlide& painted, const Heights& heights)
{
    if (m_lines && !m_lines->isEmpty()) { // without panels behind its points
        m_lines = PaintedLines();
        return FitsWithCaution;
    }
    if (m_enlargesPicture) { // the texts around it may have done nothing
        m_keepsPicture = true;
        return FitsWithCaution;
    }
    if (tidies() && !m_design->rearranges && !m_reading.isCover() && m_harmed.isEmpty() && m_caution == 1 &&
        takeHalf(verdict.harmed + verdict.spoilt, painted))
        return FitsWithCaution;
    if (!verdict.harmed.isEmpty() && m_harmed.isEmpty()) {
        m_harmed = verdict.harmed;
        return FitsWithCaution;
    }
    if (tidies() && !m_design->rearranges && !verdict.isSpoilt() && verdict.worst > 1 && m_caution == 1 &&
        m_cautions.isEmpty()) {
        m_cautions = cautionsFor(painted, heights);
        return FitsWithCaution;
    }
    return takeCaution(verdict);
}

// Then all of it, step by step.
Workpiece::Fit Workpiece::takeCaution(const Verdict& verdict)
{
    const QVector<double> steps{raisesNone, keepsLetters, keepsPlaces};
    const Rearrangement* rearrangement = rearrangementOf(*m_design);
    const auto suits = [&](double step) { // panels that words don't fill are tried again with smaller ones
        return !rearrangement || step == keepsLetters || (rearrangement->isLoud && step == raisesNone);
    };
    const auto next = std::find_if(steps.begin(), steps.end(), [&](double step) {
        return step > m_caution && suits(step) && (step < keepsPlaces || verdict.worst > 1 || !m_harmed.isEmpty());
    });
    if (mayStayPut() && next != steps.end() && *next == keepsPlaces)
        return stayPut();
    if (tidies() && (m_caution > 1 || !verdict.harmed.isEmpty()) && next != steps.end()) {
        if (*next == keepsPlaces)
            m_harmed.clear(); // broken words are mended even then, but for those that it harms
        m_keepsGround |= *next == keepsPlaces && verdict.isSpoilt(); // panels would lie across what the texts stand on
        m_caution = *next;
        return FitsWithCaution;
    }
    if (m_caution > 1 && mayKeepTables()) {
        m_keepsTables = true;
        m_caution = 1;
        return FitsWithCaution;
    }
    if (tidies() && !m_design->rearranges && m_caution == keepsPlaces) { // as the user has it
        if (m_keepsGround)
            return Fits;
        m_keepsGround = true;
        return FitsWithCaution;
    }
    if (m_caution >= leastCaution)
        return Overflows;
    // A line that is hardly too long needs a second one: then hardly smaller letters will do.
    m_caution = m_caution == 1 && !tidies() ? mild : std::clamp(verdict.worst + 0.04, leastCaution, mostCaution);
    return FitsWithCaution;
}
