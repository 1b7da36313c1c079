/*
 * Sets a slide's texts on a panel at one side and its pictures at the other. run() collects both,
 * tries an arrangement, tries again with the places kept, and sets the better-looking result only
 * if it is worth it: pictures first, then texts, then the panel. Where the shapes can't be
 * collected or are tied to each other, standBesideOthers() looks for texts that already have a
 * side to themselves and leaves the rest in place. Both ways end in take().
 */
#include "service/composing/rearranging/besider.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

bool Besider::run()
{
    if (m_drawing.bare.isNull())
        return false;
    if (isHeadlineAmongTexts() || m_drawing.isHeadlineBesidePicture())
        return false;
    // collect() fills the lists that areTied() reads, so their order matters.
    if (!collect() || areTied())
        return standBesideOthers();
    Arrangement best = arrange();
    if (!gainsMuch(best) || (!standBeside() && becomesColumn(best) && breaksLines(best))) // across the page
        best = {};
    // An arrangement without pictures stands for none found. The second try needs m_keepsPlaces
    // set before arrange(), and it is stricter about broken lines: unless texts and pictures
    // already stand side by side, one that breaks lines is dropped, whether or not it becomes a
    // column.
    if (best.pictures.isEmpty()) {
        m_keepsPlaces = true;
        best = arrange();
        if (!gainsMuch(best) || (!standBeside() && breaksLines(best)))
            best = {};
    }
    if (best.pictures.isEmpty() || !isWorthIt(best))
        return false;
    setPictures(best);
    take(best);
    return true;
}

void Besider::take(const Arrangement& best)
{
    setTexts(best);
    m_drawing.panel = best.panel;
    // Looking at the first text is enough: collect() accepts a filled box only as the single text,
    // and standBesideOthers() takes plain texts alone.
    if (isInOwnBox(m_column.texts.first()))
        return m_drawing.fill(m_column.texts.first(), best.panel, paddingOf(best));
    const int first = m_column.texts.first();
    const QString quiet = m_drawing.quietLook(m_column.texts, best.panel); // as rows have it
    const QString look = quiet.isEmpty() ? m_drawing.strongLook(m_column.texts, best.panel) : quiet;
    if (entersLater(first))
        m_drawing.bringPanel(first, best.panel, look, paddingOf(best));
    else
        m_drawing.addCard(best.panel, look);
    for (const int text : qAsConst(m_column.texts))
        m_drawing.keepReadable(text, m_drawing.order.inks.groundOf(best.panel));
}

// Texts have one side of the page for themselves, and the other holds whatever somebody has drawn: that stays as it
// is.
bool Besider::standBesideOthers()
{
    QVector<int> shapes;
    for (const int shape : m_drawing.outermost())
        if (m_drawing.shownBox(shape).bottom() > m_drawing.room.top() && // else a headline that nobody has marked
            !m_drawing.isSubtitle(shape))
            shapes += shape;
    m_column.texts = shapes;
    takeWhere(m_column.texts, [&](int shape) { return !m_drawing.isPlainText(shape); });
    std::sort(m_column.texts.begin(), m_column.texts.end(),
              [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
    const QVector<int> texts = m_column.texts;
    for (const bool isLeft : {true, false}) {
        QVector<int> order = texts;
        std::sort(order.begin(), order.end(), [&](int a, int b) {
            return isLeft ? lettersOf(a).right() < lettersOf(b).right() : lettersOf(a).left() > lettersOf(b).left();
        });
        // Tries the most texts first, counted from the page's edge. With right edges at 200, 220
        // and 700 and a drawing that starts at 400, all three fail, and the two left ones remain;
        // the third then counts among the others.
        for (int count = order.size(); count > 0; --count) {
            m_column.texts = order.mid(0, count);
            m_pictures = shapes;
            takeWhere(m_pictures, [&](int shape) { return m_column.texts.contains(shape); });
            const QRectF words = m_column.letters(), others = picturesNow();
            if (others.isEmpty() || (isLeft ? words.right() > others.left() : words.left() < others.right()))
                continue;
            // They were sorted by their sides; the checks on a column compare neighbours from top
            // to bottom.
            std::sort(m_column.texts.begin(), m_column.texts.end(),
                      [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
            if (!canBeSet() || areLedTo())
                continue;
            const Arrangement kept = withPicturesKept(alignedRoom());
            // The first set of texts that can be set decides. If its letters don't become visibly
            // larger or lines break, no smaller set is tried.
            if (kept.pictures.isEmpty() || kept.raised < visiblyLarger || kept.broken > 0)
                return false;
            take(kept);
            return true;
        }
    }
    return false;
}

double Besider::paddingOf(const Arrangement& chosen) const
{
    return chosen.padding > 0 ? chosen.padding : padding * m_scale;
}

void Besider::setPictures(const Arrangement& chosen)
{
    for (int i = 0; i < m_pictures.size(); ++i) {
        const int picture = m_pictures[i];
        // The shown part goes to its new place and the whole box follows by the same transform. If
        // 80 of a width of 100 are shown and become 160, the box becomes 200 wide.
        const QTransform move = transformBetween(shownBox(picture), chosen.pictures[i]);
        m_drawing.place(picture, move.mapRect(m_drawing.boxes[picture]));
    }
}

void Besider::setTexts(const Arrangement& chosen)
{
    for (const int text : qAsConst(m_column.texts))
        dropUnseenMarks(text, chosen.panel);
    const double pad = chosen.padding > 0 ? chosen.padding : padding * m_scale;
    const QRectF inner = grown(chosen.panel, -pad);
    // What the texts leave free is split above and below them. If they are too tall nothing is
    // left to split, and they start at the top.
    const double spare = std::max(0.0, inner.height() - m_column.heightIn(inner.width(), chosen.raised));
    double top = inner.top() + spare / 2;
    // All heights and gaps are measured before the first text is moved.
    QVector<double> heights, gaps;
    for (int i = 0; i < m_column.texts.size(); ++i) {
        heights += m_column.heightOf(m_column.texts[i], inner.width(), chosen.raised);
        gaps += i + 1 < m_column.texts.size() ? m_column.between(i + 1) * chosen.raised : 0;
    }
    for (int i = 0; i < m_column.texts.size(); ++i) {
        const int text = m_column.texts[i];
        const double height = heights[i];
        QRectF place(inner.left(), top, inner.width(), height);
        if (m_column.texts.size() == 1)
            place = inner;
        m_column.set(text, place, chosen.raised, m_column.texts.size() == 1);
        top += height + gaps[i];
        // A single text fills the whole inner panel, so what is noted for it is that height with
        // half the padding added; one of several gets its own height and 2 more.
        m_heights[idOf(at(text).node)] = place.height() + (m_column.texts.size() == 1 ? pad / 2 : 2);
    }
}

bool Drawing::layBeside(Heights& heights)
{
    return Besider(*this, heights).run();
}
