/*
 * Judges whether a slide's texts and pictures can stand side by side, and describes how they stand
 * now. collect() sorts the body into pictures and texts, and most other checks read these two
 * lists, so they have to be filled first; standBesideOthers() fills them itself and then asks
 * canBeSet() and areLedTo(). areTied() also notes how much the pictures hide, beyond its own
 * answer. Pictures are mostly measured by their shown part, without a clear edge.
 */
#include "service/composing/rearranging/besider.h"

#include "service/composing/changes/meant_places.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

namespace
{

constexpr int mostPictures = 6;

} // namespace

// Such as a large figure below the line that says what it counts.
bool Besider::isHeadlineAmongTexts() const
{
    const Passages& title = m_drawing.order.drawing.title;
    const QRectF headline = title.isEmpty() ? QRectF() : lettersOf(title.first().parts.first().shape);
    // A text counts as above when it ends before the headline's middle, so boxes that overlap a
    // little still do. It must also share some of the headline's width. Without a title the answer
    // is no.
    return !title.isEmpty() && std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int text) {
        return m_drawing.isPlainText(text) && lettersOf(text).bottom() < headline.center().y() &&
               lettersOf(text).right() > headline.left() && lettersOf(text).left() < headline.right();
    });
}

// Lines lead from the others to single words, which have to stay at their ends.
bool Besider::areLedTo() const
{
    constexpr double nearest = 24; // points
    return std::any_of(m_pictures.begin(), m_pictures.end(), [&](int shape) {
        const QRectF& line = m_drawing.boxes[shape];
        // A level line has a box without height, which would intersect nothing; growing it by 1
        // gives it an area. Lines that are higher than wide don't count.
        return at(shape).kind == Kind::Line && line.width() > line.height() &&
               std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) {
                   return grown(lettersOf(text), nearest * m_scale).intersects(grown(line, 1));
               });
    });
}

// They are most of the words. Effects count lines, and each text comes onto a panel of its own.
bool Besider::canBeSet()
{
    constexpr double most = 0.7;
    int letters = 0, all = 0;
    for (const int shape : qAsConst(m_drawing.body)) {
        const int width = at(shape).isHidden ? 0 : widthOf(at(shape).text());
        all += width;
        letters += m_column.texts.contains(shape) ? width : 0;
    }
    // Of 100 in letters, the column must hold at least 70, besides the fewest letters that are
    // asked for in any case. Hidden texts count as nothing on either side.
    return letters >= fewestLetters && letters >= most * all && isColumn() &&
           !areCaptions(m_drawing, m_column.texts, m_pictures) &&
           (m_column.texts.size() == 1 ||
            std::none_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) { return entersLater(text); })) &&
           std::none_of(m_column.texts.begin(), m_column.texts.end(),
                        [&](int text) { return m_column.countsBlanks(text); });
}

bool Besider::isPicture(int shape) const
{
    const SlideShape& one = at(shape);
    const QVector<int> members = m_drawing.content.membersOf(shape);
    // A group passes for a picture if all its members are pictures. The check for an empty one is
    // needed because all_of is true for no members.
    return one.rotation == 0 && (one.kind == Kind::Picture || one.kind == Kind::Media ||
                                 (one.kind == Kind::Group && !members.isEmpty() &&
                                  std::all_of(members.begin(), members.end(),
                                              [&](int member) { return at(member).kind == Kind::Picture; })));
}

// Without the clear edge that some screenshots have.
QRectF Besider::shownBox(int picture) const
{
    // Groups, media and whatever else is no single picture have no share to look up.
    if (at(picture).kind != Kind::Picture)
        return m_drawing.shownBox(picture);
    if (!m_shownShares.contains(picture)) // looking at pictures takes long, and all arrangements ask
        m_shownShares.insert(picture, m_drawing.order.subjectOf(at(picture)).shown);
    // What is remembered is the share of the picture that is shown, not a box; the box is derived
    // from it at each call.
    return shownPartOf(m_drawing, picture, m_shownShares[picture]);
}

// Which somebody has filled: that is its panel.
bool Besider::isInOwnBox(int text) const
{
    const SlideShape& one = at(text);
    // A shape without preset geometry is read as a rectangle. One with a custom outline has no
    // preset either and would pass by that default, so it is ruled out by name.
    const pugi::xml_node look = one.node.child("p:spPr");
    return one.kind == Kind::Text && one.hasText() && one.isOpaque && !one.isHidden && one.group < 0 &&
           one.rotation == 0 && is(one.node, "p:sp") && !look.child("a:custGeom") &&
           QString(look.child("a:prstGeom").attribute("prst").as_string("rect")) == "rect" &&
           QStringList{"", "horz"}.contains(Inheritance(m_drawing.slide, one.node).ofFrame("vert").value());
}

// False when there is anything but pictures and plain texts, one below the other.
bool Besider::collect()
{
    for (const int shape : qAsConst(m_drawing.body)) {
        const SlideShape& one = at(shape);
        // Members of a group are skipped because the group itself stands for them. Groups are let
        // through without asking whether they are seen.
        if (one.group >= 0 || one.isHidden || (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
            continue;
        if (isPicture(shape))
            m_pictures += shape;
        else if (m_drawing.isPlainText(shape) || isInOwnBox(shape))
            m_column.texts += shape;
        else
            return false;
    }
    // A filled box becomes the panel itself, so it can't share the column with other texts. take()
    // relies on this.
    if (m_column.texts.size() > 1 &&
        std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) { return isInOwnBox(text); }))
        return false;
    if (m_pictures.size() > mostPictures)
        return false;
    std::sort(m_column.texts.begin(), m_column.texts.end(),
              [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
    // The texts are in order from the top before the headline is looked for, and the letters are
    // counted after that.
    m_headline = m_drawing.takeHeadline(m_column.texts);
    int letters = 0;
    for (const int text : qAsConst(m_column.texts))
        letters += widthOf(at(text).text());
    sortAsRead();
    if (m_column.texts.size() > 1 &&
        std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) { return entersLater(text); }))
        return false;
    if (std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) {
            return m_column.countsBlanks(text) || pictureNamedBeside(m_drawing.content, text) >= 0;
        }))
        return false;
    // Few letters are only noted here, while canBeSet() refuses them.
    m_isShort = letters < fewestLetters;
    m_areOrnaments =
        std::all_of(m_pictures.begin(), m_pictures.end(), [&](int picture) { return m_drawing.isOrnament(picture); });
    // At least one picture and some letters are needed; later steps take the first text without
    // asking whether there is one.
    return letters > 0 && !m_pictures.isEmpty() && isColumn() && !areCaptions(m_drawing, m_column.texts, m_pictures);
}

void Besider::sortAsRead()
{
    std::sort(m_pictures.begin(), m_pictures.end(), [&](int a, int b) {
        const QRectF one = m_drawing.shownBox(a), other = m_drawing.shownBox(b);
        const bool areInRow = sharedHeight(one, other) > 0.5 * std::min(one.height(), other.height());
        return areInRow ? one.left() < other.left() : one.top() < other.top();
    });
}

bool Besider::isColumn() const
{
    QVector<QRectF> pictures;
    for (const int picture : m_pictures)
        pictures += shownBox(picture);
    return !m_column.texts.isEmpty() && areColumn(m_column.texts, pictures) && !hasRemarkApart();
}

// A panel would swallow a last word, such as a greeting, that stands well below the others in an ink of its own.
bool Besider::hasRemarkApart() const
{
    constexpr double farthest = 2.5; // heights of a line
    for (int i = 1; i < m_column.texts.size(); ++i) {
        const SlideShape &above = at(m_column.texts[i - 1]), &below = at(m_column.texts[i]);
        const double between = lettersOf(m_column.texts[i]).top() - lettersOf(m_column.texts[i - 1]).bottom();
        // Both signs are needed, the distance and the other ink. Between letters of 20 and 16 the
        // gap must be over 50. This goes by neighbours, so the texts have to be sorted from the
        // top.
        if (between > farthest * std::max(above.size(), below.size()) &&
            above.lines.last().ink != below.lines.first().ink)
            return true;
    }
    return false;
}

QRectF Besider::headlineNow() const
{
    const Passages& title = m_drawing.order.drawing.title;
    // Without a marked title, the headline that collect() found stands in. It may be null, which
    // isHeadlineBeside() checks.
    return title.isEmpty() ? m_headline : lettersOf(title.first().parts.first().shape);
}

// Words on a picture, and pictures on others, say something about them.
bool Besider::areTied()
{
    constexpr double within = 0.5;
    constexpr double hidden = 0.1;
    constexpr double unreadable = 0.2;
    constexpr double touched = 0.3; // less is no label, but a text that was put too near
    // Numbers follow the order of painting: a shape with a lower number lies beneath the picture,
    // one with a higher number on it. Hence a text beneath is noted as hidden, and one on top may
    // tie the two together.
    for (const int picture : m_pictures) {
        const QRectF box = shownBox(picture);
        for (const int other : m_pictures + m_column.texts)
            m_hidesMuch |= other < picture && shareIn(m_drawing.shownBox(other), box) > hidden;
        // Keeps the largest share over all pictures and texts. Hidden words alone don't make the
        // answer true.
        for (const int text : m_column.texts)
            if (text < picture && shareIn(lettersOf(text), box) > unreadable)
                m_hiddenWords = std::max(m_hiddenWords, shareIn(lettersOf(text), box));
        m_hidesWords = m_hiddenWords > 0;
        // Measured against the smaller of the two: a picture of 60 by 60 is tied to a larger one
        // once more than 1800 of its 3600 lie on it, whichever is on top.
        for (const int other : m_pictures)
            if (other != picture && areaOf(box & m_drawing.shownBox(other)) >
                                        within * std::min(areaOf(box), areaOf(m_drawing.shownBox(other))))
                return true;
        for (const int text : m_column.texts)
            if (text > picture && shareIn(lettersOf(text), box) > touched)
                return true;
    }
    return false;
}

bool Besider::standBeside() const
{
    const QRectF words = m_column.letters(), pictures = picturesNow();
    // With words 100 high and pictures 300 high, they have to share more than 30.
    return sharedHeight(words, pictures) > 0.3 * std::min(words.height(), pictures.height());
}

// Left stays left. What stood above comes first.
bool Besider::isTextLeft() const
{
    const QRectF words = m_column.letters(), pictures = picturesNow();
    if (standBeside())
        return words.center().x() < pictures.center().x();
    const bool comesFirst = words.center().y() < pictures.center().y();
    // When one stands above the other, what comes first goes where reading starts: words above the
    // pictures go left, or right if they are read from right to left. Words below the pictures go
    // to the opposite side.
    return comesFirst != at(m_column.texts.first()).text().isRightToLeft();
}

QRectF Besider::picturesNow() const
{
    QRectF all;
    for (const int picture : m_pictures)
        all |= shownBox(picture);
    // Empty when there are no pictures, which standBesideOthers() checks before it compares sides.
    return all;
}

// In a column of its own; the panel would be a third one.
bool Besider::isHeadlineBeside(const QRectF& panel) const
{
    const QRectF headline = headlineNow();
    // The headline has to share more than half of its own height with the panel and lie wholly to
    // one side of it.
    return !headline.isNull() && sharedHeight(headline, panel) > 0.5 * headline.height() &&
           (headline.right() < panel.left() || headline.left() > panel.right());
}

// By the page's edge.
bool Besider::isCut() const
{
    constexpr double most = 4; // points
    // Reaching past the edge by up to 4 points, times the scale, isn't yet a cut.
    return !grown(m_drawing.page, most * m_scale).contains(m_column.letters() | picturesNow());
}
