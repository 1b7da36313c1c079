/*
 * Looks for a frame or a calm side on a cover with art and sets the words there. setBesideArt
 * fills its lists anew, wipes words, rules and labels from a copy of the picture, and builds
 * m_ground from that copy, so that the words themselves do not count as edges. It then tries
 * fillFrame and after it fillSide. Rules have to be found before labels, since findLabels leaves
 * out what is a rule already, and both before withoutWords, which wipes them.
 */
#include "service/composing/tidying/coversetter.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/points.h"

using Kind = SlideShape::Kind;

bool CoverSetter::setBesideArt()
{
    m_words.clear();
    m_badge.clear();
    m_kept.clear();
    m_rules.clear();
    findRules();
    findLabels();
    for (const int shape : qAsConst(m_drawing.body)) {
        if (!m_drawing.isSeen(shape) || m_rules.contains(shape) || m_labels.contains(m_drawing.topOf(shape)) ||
            isGround(shape) || !at(shape).hasText())
            continue;
        if (isSign(at(shape).text())) {
            if (!m_ground.hasNoEdgeIn(m_drawing.letters[shape]))
                return false; // it stands on something that is a part of the page
            continue;
        }
        if (!maySetAnew(shape))
            return false;
        m_words += {.shape = shape, .size = at(shape).size()};
    }
    if (m_words.isEmpty() || hasUnseenWords())
        return false;
    orderWords();
    findAxis();
    m_art = withoutWords();
    m_ground = CalmGround(m_art, m_page);
    m_isPhoto = false;
    if (fillFrame())
        return true;
    QRectF letters;
    for (const Words& words : qAsConst(m_words))
        letters |= m_drawing.letters[words.shape];
    // At a scale of 1, a wordless form less than 5 high whose middle is within 4 of the words
    // counts as a rule. It leaves m_labels as well, or fillSide would move it like a label.
    for (const int label : qAsConst(m_labels)) // between the words; the panel takes its place
        if (!at(label).hasText() && grown(letters, 4 * m_scale).contains(at(label).box.center()) &&
            at(label).box.height() < 5 * m_scale)
            m_rules += label;
    m_labels.erase(std::remove_if(m_labels.begin(), m_labels.end(), [&](int one) { return m_rules.contains(one); }),
                   m_labels.end());
    // A label that shares some of the words' height can be put neither above nor below them in
    // fillSide.
    if (!isPlain(colourOf(m_art, letters)) || std::any_of(m_labels.begin(), m_labels.end(), [&](int label) {
            const QRectF box = m_drawing.shownBox(label);
            return box.top() < letters.bottom() && box.bottom() > letters.top();
        }))
        return false;
    // fillSide measures its strip from the middle of the title, so the title has to be on even
    // ground.
    if (!m_ground.hasNoEdgeIn(m_drawing.letters[m_words[m_title].shape]))
        return false;
    return fillSide();
}

bool CoverSetter::fitsInto(const QRectF& box, double height)
{
    // The widest margin that works wins, down to about 0.5. words.by is read only after setSizes
    // has accepted the width, as && goes from left to right.
    for (m_margin = 1; m_margin > 0.45; m_margin -= 0.1) {
        const double width = columnIn(box).width();
        const auto isBroken = [&](const Words& words) { return rowsIn(words, width, words.by) > words.rows; };
        if (setSizes(width) && heightOf(0, m_words.size()) <= height &&
            std::none_of(m_words.begin(), m_words.end(), isBroken))
            return true;
    }
    return false;
}

bool CoverSetter::fillFrame()
{
    constexpr double least = 0.06, most = 0.6; // of the page
    constexpr double highest = 0.84;           // words, in the frame
    for (const int frame : qAsConst(m_drawing.body)) {
        const SlideShape& one = at(frame);
        const double share = areaOf(one.box) / areaOf(m_page);
        const auto isWithin = [&](const Words& words) { return one.box.contains(m_drawing.letters[words.shape]); };
        // A frame has an explicit a:noFill, holds all the words but no text of its own, and takes
        // 6 to 60 percent of the page: 480 by 270 on 960 by 540 is a quarter and passes.
        if (one.kind != Kind::Text || one.hasText() || one.group >= 0 || one.rotation != 0 || share < least ||
            share > most || !std::all_of(m_words.begin(), m_words.end(), isWithin) ||
            !one.node.child("p:spPr").child("a:noFill"))
            continue;
        // The first frame decides: where the words do not fit it, no other is tried.
        if (!fitsInto(one.box, highest * one.box.height()))
            return false;
        const QRectF words = centredIn(one.box, {one.box.width(), heightOf(0, m_words.size())});
        // paint comes last, so nothing is painted if a label lies in the words' place.
        return std::none_of(m_labels.begin(), m_labels.end(),
                            [&](int label) { return m_drawing.shownBox(label).intersects(words); }) &&
               paint({one.box, int(m_words.size()), 1, m_words});
    }
    return false;
}

bool CoverSetter::fillSide()
{
    constexpr double narrowest = 0.3, widest = 0.8; // of the page's width
    constexpr double hidden = 0.1;                  // of the side
    const QRectF title = m_drawing.letters[m_words[m_title].shape];
    const QRectF side = m_ground.strip(0, m_page.height(), title.center().x(), besideArt * m_scale);
    // The strip has to reach a side of the page, give or take 1; a calm gap in the middle of the
    // art is refused.
    const bool isAtEdge = side.left() < 1 || side.right() > m_page.width() - 1;
    if (!isAtEdge || side.width() < narrowest * m_page.width() || side.width() > widest * m_page.width())
        return false;
    const auto fadesOut = [&](int shape) { // a picture that ends softly there
        return m_drawing.isSeen(shape) && at(shape).kind == Kind::Picture && shareIn(side, at(shape).box) > hidden;
    };
    if (std::any_of(m_drawing.body.begin(), m_drawing.body.end(), fadesOut))
        return false;
    QRectF place = side.adjusted(0, 0.08 * side.height(), 0, -0.08 * side.height());
    QRectF letters;
    for (const Words& words : qAsConst(m_words))
        letters |= m_drawing.letters[words.shape];
    const double gap = 16 * m_scale;
    double move = 0; // of the labels
    for (const int label : qAsConst(m_labels)) {
        const QRectF box = m_drawing.shownBox(label);
        if (!box.intersects(side))
            continue;
        // Also keeps the lower bound of std::clamp below from passing the upper one, which it
        // requires.
        if (box.width() + 2 * gap > side.width())
            return false;
        // With a side from 0 to 400, a gap of 16 and a label from 380 to 460 the bounds are -364
        // and -76, so a move of 0 becomes -76 and the label ends at 384.
        move = std::clamp(move, side.left() + gap - box.left(), side.right() - gap - box.right());
        if (box.center().y() < letters.center().y())
            place.setTop(std::max(place.top(), box.bottom() + gap));
        else
            place.setBottom(std::min(place.bottom(), box.top() - gap));
    }
    if (!fitsInto(side, place.height()) || !paint({side, int(m_words.size()), 1, m_words, place}))
        return false;
    // Only after paint has succeeded, so a refusal leaves the labels where they are.
    for (const int label : qAsConst(m_labels))
        if (m_drawing.shownBox(label).intersects(side))
            m_drawing.place(label, m_drawing.boxes[label].translated(move, 0));
    return true;
}

void CoverSetter::findLabels()
{
    constexpr double largest = 0.08; // of the page
    QRectF words;
    // Uniting with a null rectangle changes nothing, so hidden and wordless shapes do not count.
    for (const int shape : qAsConst(m_drawing.body))
        words |= at(shape).hasText() && !at(shape).isHidden ? m_drawing.letters[shape] : QRectF();
    const auto isAboveOrBelow = [&](const QRectF& box) {
        const double nearly = 2 * m_scale;
        return box.left() > words.left() - nearly && box.right() < words.right() + nearly;
    };
    const auto hasWordsOn = [&](int panel) {
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int shape) {
            return shape != panel && at(shape).hasText() && at(panel).box.contains(m_drawing.letters[shape].center());
        });
    };
    for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
        const SlideShape& one = at(shape);
        const bool isDrawn =
            one.kind == Kind::Group || ((one.kind == Kind::Text || one.kind == Kind::Line) && one.isPainted);
        if (one.group < 0 && isDrawn && !one.isHidden && !m_rules.contains(shape) &&
            areaOf(one.box) < largest * areaOf(m_page) &&
            (m_drawing.content.hasWords(shape) || hasWordsOn(shape) || isAboveOrBelow(one.box)))
            m_labels += shape;
    }
    // A copy, so that a text added below does not become a panel for further texts.
    const QVector<int> panels = m_labels;
    for (const int shape : qAsConst(m_drawing.body))
        if (at(shape).group < 0 && at(shape).hasText() && !panels.contains(shape) &&
            std::any_of(panels.begin(), panels.end(),
                        [&](int panel) { return at(panel).box.contains(m_drawing.letters[shape].center()); }))
            m_labels += shape;
}

QImage CoverSetter::withoutWords() const
{
    constexpr int margin = 3; // pixels
    QImage art =
        m_drawing.order.users.picture.scaled(m_drawing.bare.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    const QTransform toPixels = transformBetween(m_page, art.rect());
    QVector<QRectF> boxes;
    for (const Words& words : m_words)
        boxes += m_drawing.letters[words.shape];
    for (const int shape : m_rules + m_labels)
        boxes += m_drawing.shownBox(shape);
    for (const QRectF& box : qAsConst(boxes)) {
        // The margin takes in the soft edges of the letters. Where nothing is left inside the
        // picture, the rows below do not run.
        const QRect pixels =
            toPixels.mapRect(box).toAlignedRect().adjusted(-margin, -margin, margin, margin) & art.rect();
        for (int y = pixels.top(); y <= pixels.bottom(); ++y) {
            // Each row is blended between the pixels just outside the box: for 10 to 18 these are
            // 9 and 19, and 14 gets half of each. At a border of the picture the one neighbour
            // left gives its colour to the whole row.
            const int before = pixels.left() - 1, after = pixels.right() + 1;
            const QColor left = art.pixelColor(before < 0 ? std::min(after, art.width() - 1) : before, y);
            const QColor right = after < art.width() ? art.pixelColor(after, y) : left;
            for (int x = pixels.left(); x <= pixels.right(); ++x) {
                const double share = double(x - before) / (after - before);
                art.setPixelColor(x, y,
                                  QColor::fromRgbF(left.redF() + share * (right.redF() - left.redF()),
                                                   left.greenF() + share * (right.greenF() - left.greenF()),
                                                   left.blueF() + share * (right.blueF() - left.blueF())));
            }
        }
    }
    return art;
}
