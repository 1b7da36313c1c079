/*
 * Parts a slide into a column of words and the figures beside it, or refuses when the two can't be
 * told apart. collect() does the parting and has to return true before the measures below it mean
 * anything, as they read the members that it fills. It first sorts each shape into texts or
 * figures, then moves shapes between the two lists: lines across both, the column, boxed notes and
 * an upright rule each leave the list they were in. Texts that no step has taken end up among the
 * figures as captions. What remains gives the two areas, m_words and m_shown, from which the sides
 * and the room are worked out.
 */
#include "service/composing/rearranging/words_and_figures.h"

#include "service/composing/changes/meant_places.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

// With more pictures than this, or with overlapping ones, m_arePictures stays false.
static constexpr int mostPictures = 6;

bool WordsAndFigures::collect()
{
    // The paper has to go before the loop, or it would count as a figure that lies under all the
    // words.
    if (!m_drawing.body.isEmpty() && isPaper(m_drawing.body.first()))
        m_drawing.body.removeFirst();
    QVector<int> texts;
    for (const int shape : qAsConst(m_drawing.body)) {
        // Members of a group are passed over, since their group stands for them. The group itself
        // is kept without asking whether it is seen.
        const SlideShape& one = at(shape);
        if (one.group >= 0 || one.isHidden || (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
            continue;
        if (one.kind == Kind::Table)
            return false;
        // Words that lie on a figure count as part of it, so they can't end up in the column.
        if (m_drawing.isPlainText(shape) && !isOnFigure(shape))
            texts += shape;
        else
            m_figures += shape;
    }
    if (m_figures.isEmpty() || texts.isEmpty())
        return false;
    // takeAcross and takeColumn rely on this order: the first and last text are the outermost, and
    // neighbours in the list are neighbours on the page.
    std::sort(texts.begin(), texts.end(), [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
    m_headline = m_drawing.takeHeadline(texts);
    if (std::any_of(texts.begin(), texts.end(),
                    [&](int text) { return pictureNamedBeside(m_drawing.content, text) >= 0; }))
        return false;
    // A shape counts as in the head when its centre is above the room, so one that merely reaches
    // up into it passes.
    const double head = m_drawing.room.top();
    const auto isInHead = [&](int shape) { return m_drawing.shownBox(shape).center().y() < head; };
    if (std::any_of(m_figures.begin(), m_figures.end(), isInHead) || std::any_of(texts.begin(), texts.end(), isInHead))
        return false;
    // Lines across have to leave the texts before the column is built, or it could take them in as
    // its first or last text.
    for (const bool isAbove : {true, false})
        takeAcross(texts, isAbove);
    takeColumn(texts);
    // Notes come before the rule, because the rule is measured against the height of the whole
    // column, notes included.
    takeNotes();
    takeRule();
    if (hasSigns() || areCaptions(m_drawing, m_column.texts, m_figures))
        return false;
    // takeColumn puts at least the longest text into the column, so it is empty only when no text
    // was left to choose from.
    if (m_column.texts.isEmpty())
        return false;
    // By now `texts` holds just what the column has left over.
    if (!areMostWords(texts))
        return false;
    if (!hasFigure())
        return false;
    // Added only after the tests above, which would otherwise take a short caption for a sign or
    // count it as a part of a drawing.
    m_figures += texts; // captions and labels
    m_words = m_column.letters();
    for (const int figure : m_figures)
        m_shown |= grown(m_drawing.shownBox(figure), 0.1);
    // One figure that is turned or of another kind is enough to make this false.
    const bool areAll = std::all_of(m_figures.begin(), m_figures.end(), [&](int one) { return isPicture(one); });
    m_arePictures = areAll && m_figures.size() <= mostPictures && !overlap();
    if (m_arePictures)
        sortAsRead();
    // Words that lie on the figures can't be parted from them, unless the figures are pictures
    // throughout.
    if (shareIn(m_words, m_shown) > 0.08 && !areAll)
        return false;
    // A text that enters later is accepted only when it is the whole column.
    for (const int text : qAsConst(m_column.texts))
        if (m_column.countsBlanks(text) || (entersLater(text) && m_column.texts.size() > 1))
            return false;
    return true;
}

// A picture below all else, as large as the page, that shows what the page shows anyway.
bool WordsAndFigures::isPaper(int shape) const
{
    constexpr double large = 0.9;
    // With just two shapes the large picture is kept, as it may be the very figure that the words
    // go with.
    return m_drawing.body.size() > 2 && areaOf(at(shape).box) > large * areaOf(m_drawing.page) &&
           m_drawing.melts(shape);
}

// Pictures are laid out in this order: each row from its left, wherever they lie in the file.
void WordsAndFigures::sortAsRead()
{
    // Two boxes are in a row when they share more than half the height of the lower one: of
    // heights 100 and 40, a shared 25 is enough, as 25 > 20.
    const auto areInRow = [&](int a, int b) {
        const QRectF one = m_drawing.shownBox(a), other = m_drawing.shownBox(b);
        return sharedHeight(one, other) > 0.5 * std::min(one.height(), other.height());
    };
    const auto sortFrom = [&](auto from, auto to, auto place) {
        std::sort(from, to, [&](int a, int b) { return place(m_drawing.shownBox(a)) < place(m_drawing.shownBox(b)); });
    };
    sortFrom(m_figures.begin(), m_figures.end(), [](const QRectF& box) { return box.top(); });
    // Each row is compared with its topmost picture, not with the one before, so a staircase of
    // pictures doesn't run on as a single row. The row's end is found before the row is sorted
    // from the left, since that sorting changes which picture `row` points to. With heights of 100
    // and tops at 0, 10 and 200, the first two form a row and the third begins the next.
    for (auto row = m_figures.begin(); row != m_figures.end();) {
        const auto next = std::find_if(row, m_figures.end(), [&](int one) { return !areInRow(*row, one); });
        sortFrom(row, next, [](const QRectF& box) { return box.left(); });
        row = next;
    }
}

// Numbers or icons of its lines.
bool WordsAndFigures::hasSigns() const
{
    constexpr double small = 0.16, near = 0.06; // of the page
    // On a page of 1000 by 500, a sign is less than 160 wide and 80 high, has its centre between
    // the top and bottom of a text's letters, and is less than 60 away from them. Lines are left
    // out, since they are thin in one direction anyway.
    return std::any_of(m_figures.begin(), m_figures.end(), [&](int figure) {
        const QRectF box = m_drawing.shownBox(figure);
        return !m_drawing.isLine(figure) && box.height() < small * m_drawing.page.height() &&
               box.width() < small * m_drawing.page.width() &&
               std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) {
                   const QRectF words = lettersOf(text);
                   return box.center().y() > words.top() && box.center().y() < words.bottom() &&
                          gapBetween(box, words) < near * m_drawing.page.width();
               });
    });
}

bool WordsAndFigures::areMostWords(const QVector<int>& others) const
{
    // Other texts may hold less than 45 percent of all the width: 40 beside 60 passes, 50 beside
    // 50 doesn't. Without any width the answer is false, as 0 < 0 fails.
    constexpr double most = 0.45;
    int own = 0, rest = 0;
    for (const int text : m_column.texts)
        own += widthOf(at(text).text());
    for (const int text : others)
        rest += widthOf(at(text).text());
    return rest < most * (own + rest);
}

// Other texts on panels, and lines between columns, are none.
bool WordsAndFigures::hasFigure() const
{
    constexpr int fewest = 4; // parts of a drawing
    int parts = 0;
    // Goes through the whole body, so that members of groups count too, which collect() had passed
    // over. One picture, chart or the like is enough. Other shapes count one each if their
    // outermost group is among the figures, so a group of four seen shapes makes a drawing, while
    // the group itself adds nothing.
    for (const int shape : m_drawing.body) {
        const Kind kind = at(shape).kind;
        if (!at(shape).isHidden && !m_drawing.isWriting(shape) &&
            (kind == Kind::Picture || kind == Kind::Media || kind == Kind::Chart || kind == Kind::Diagram ||
             kind == Kind::Other))
            return true;
        parts += m_figures.contains(m_drawing.topOf(shape)) && kind != Kind::Group && m_drawing.isSeen(shape);
    }
    return parts >= fewest;
}

bool WordsAndFigures::isPicture(int shape) const
{
    return at(shape).rotation == 0 && (at(shape).kind == Kind::Picture || at(shape).kind == Kind::Media);
}

bool WordsAndFigures::overlap() const
{
    for (const int one : m_figures)
        for (const int other : m_figures)
            if (one < other && shareIn(m_drawing.shownBox(one), m_drawing.shownBox(other)) > 0.05)
                return true;
    return false;
}

bool WordsAndFigures::isOnFigure(int text) const
{
    // Only outermost shapes are asked. A text counts as a ground for others when it is painted,
    // while lines never do.
    return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
        return other != text && m_drawing.topOf(other) == other && !at(other).isHidden &&
               (at(other).kind != Kind::Text || at(other).isPainted) && !m_drawing.isLine(other) &&
               shareIn(lettersOf(text), m_drawing.shownBox(other)) > 0.4;
    });
}

// A line above or below both the words and the figure beside them, which stays there.
void WordsAndFigures::takeAcross(QVector<int>& texts, bool isAbove)
{
    // The last text is left for the column.
    if (texts.size() < 2)
        return;
    const int line = isAbove ? texts.first() : texts.last();
    const QRectF& words = lettersOf(line);
    QVector<QRectF> figures, others;
    for (const int figure : qAsConst(m_figures))
        figures += m_drawing.shownBox(figure);
    for (const int text : qAsConst(texts))
        if (text != line)
            others += lettersOf(text);
    // Allows an overlap of one unit: below a line that ends at 120, a box from 119.5 still passes,
    // one from 118 doesn't.
    const auto isPast = [&](const QRectF& box) {
        return isAbove ? box.top() > words.bottom() - 1 : box.bottom() < words.top() + 1;
    };
    const auto faces = [&](const QRectF& box) { return box.left() < words.right() && box.right() > words.left(); };
    // Requires a figure and another text side by side, both facing the line. Without this, the
    // first of several texts stacked above a figure would pass for a line across.
    const auto standsBeside = [&](const QRectF& figure) {
        return faces(figure) && std::any_of(others.begin(), others.end(), [&](const QRectF& text) {
                   return faces(text) && sharedHeight(figure, text) > 0 && !figure.intersects(text);
               });
    };
    if (!std::all_of(figures.begin(), figures.end(), isPast) || !std::all_of(others.begin(), others.end(), isPast) ||
        std::none_of(figures.begin(), figures.end(), standsBeside))
        return;
    (isAbove ? m_above : m_below) = words;
    // It goes into neither the figures nor the column, so its words don't weigh in areMostWords
    // and its box doesn't widen m_shown.
    texts.removeOne(line);
}

QRectF WordsAndFigures::roomBetween(QRectF room, double gap) const
{
    // The lines can only narrow the room. For a room from 100 to 500 and a gap of 10, a line above
    // that ends at 130 moves the top to 140, while one that ends at 80 changes nothing.
    if (!m_above.isNull())
        room.setTop(std::max(room.top(), m_above.bottom() + gap));
    if (!m_below.isNull())
        room.setBottom(std::min(room.bottom(), m_below.top() - gap));
    return room;
}

// The longest text, with those above and below it that nothing parts from it.
void WordsAndFigures::takeColumn(QVector<int>& texts)
{
    if (texts.isEmpty())
        return;
    // Of equally long texts, the topmost is taken.
    const auto longest = std::max_element(texts.begin(), texts.end(),
                                          [&](int a, int b) { return widthOf(at(a).text()) < widthOf(at(b).text()); });
    const int middle = int(longest - texts.begin());
    int from = middle, to = middle;
    QVector<QRectF> figures;
    for (const int figure : qAsConst(m_figures))
        figures += m_drawing.shownBox(figure);
    // Grows upwards and then downwards from the longest text, testing one pair of neighbours at a
    // time, and stops at the first pair that fails. So the column is an unbroken stretch of the
    // sorted list: of five texts with the third as the longest, from = 1 and to = 3 take the
    // middle three and leave the outer two.
    while (from > 0 && areColumn(texts.mid(from - 1, 2), figures))
        --from;
    while (to + 1 < texts.size() && areColumn(texts.mid(to, 2), figures))
        ++to;
    m_column.texts = texts.mid(from, to - from + 1);
    texts.remove(from, to - from + 1);
}

bool WordsAndFigures::isNote(int shape) const
{
    // The box has to stand out through a solid outline or through its fill, and nothing else that
    // is seen may overlap it by more than a trace. Grouped, turned and see-through boxes are
    // refused.
    constexpr double clear = 1.4; // contrast to the page, which panels stay below
    const SlideShape& one = at(shape);
    const Inks& inks = m_drawing.order.inks;
    const QString form = one.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
    return one.kind == Kind::Text && one.hasText() && one.isPainted && one.group < 0 && one.rotation == 0 &&
           one.isOpaque && (form == "rect" || form == "roundRect") &&
           (one.node.child("p:spPr").child("a:ln").child("a:solidFill") ||
            contrast(inks.theme().fillOf(one.node), inks.groundOf(one.box)) > clear) &&
           std::none_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
               return other != shape && m_drawing.isSeen(other) &&
                      shareIn(m_drawing.shownBox(other), m_drawing.shownBox(shape)) > 0.02;
           });
}

// Boxes with a remark that stand above or below the words, and no wider.
void WordsAndFigures::takeNotes()
{
    constexpr double farthest = 0.03; // of the page, beyond the frames of the words
    if (m_column.texts.isEmpty())
        return;
    QRectF frames;
    for (const int text : qAsConst(m_column.texts))
        frames |= m_drawing.boxes[text];
    // On a page 1000 wide, a note may reach up to 30 past the frames on either side.
    const double beyond = farthest * m_drawing.page.width();
    QVector<int> column = m_column.texts;
    QSet<int> notes;
    for (const int figure : qAsConst(m_figures)) {
        const QRectF box = m_drawing.shownBox(figure);
        if (isNote(figure) && box.left() > frames.left() - beyond && box.right() < frames.right() + beyond) {
            notes += figure;
            column += figure;
        }
    }
    if (notes.isEmpty())
        return;
    // The notes were put at the end, so the order from top to bottom has to be restored before
    // areColumn is asked.
    std::sort(column.begin(), column.end(), [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
    QVector<QRectF> others;
    for (const int figure : qAsConst(m_figures))
        if (!notes.contains(figure))
            others += m_drawing.shownBox(figure);
    // All notes are taken or none: the members change only below this line, so a column that fails
    // leaves them among the figures.
    if (!areColumn(column, others))
        return;
    m_column.texts = column;
    m_column.boxed = notes;
    takeWhere(m_figures, [&](int figure) { return notes.contains(figure); });
}

void WordsAndFigures::takeRule()
{
    constexpr double thin = 5, farthest = 40; // points
    constexpr double shortest = 0.8;          // of the words' height
    constexpr double parts = 0.5;             // of its distance to the words; nearer ones are drawn with it
    const QRectF words = m_column.letters();
    // An empty text shape may serve as a rule as well as a line, if it is thin enough. At a scale
    // of 1, a rule 20 points from the words needs more than 10 points between itself and each
    // other figure. One with a nearer neighbour belongs to the drawing and stays there.
    const auto isRule = [&](int line) {
        const QRectF& box = m_drawing.boxes[line];
        const double apart = gapBetween(box, words);
        return (m_drawing.isLine(line) || at(line).kind == Kind::Text) && !at(line).hasText() &&
               box.width() < thin * m_scale && apart > 0 && apart < farthest * m_scale &&
               sharedHeight(box, words) > shortest * words.height() &&
               std::all_of(m_figures.begin(), m_figures.end(), [&](int other) {
                   return other == line || gapBetween(box, m_drawing.shownBox(other)) > parts * apart;
               });
    };
    const auto rule = std::find_if(m_figures.begin(), m_figures.end(), isRule);
    if (rule == m_figures.end())
        return;
    // Read before the erasure, which makes the iterator invalid.
    m_rule = *rule;
    m_figures.erase(rule);
}

bool WordsAndFigures::standBeside() const
{
    // With words 300 high and figures 200 high, they stand beside each other once they share more
    // than 60.
    return sharedHeight(m_words, m_shown) > 0.3 * std::min(m_words.height(), m_shown.height());
}

// Left stays left. What stood above comes first.
bool WordsAndFigures::isTextLeft() const
{
    if (standBeside())
        return m_words.center().x() < m_shown.center().x();
    // For a script that runs from the left, words above go left and words below go right. Where it
    // runs from the right, the comparison turns this round. The first text is read without a
    // check, which holds as collect() refuses an empty column.
    return (m_words.center().y() < m_shown.center().y()) != at(m_column.texts.first()).text().isRightToLeft();
}

// A panel that begins within the room keeps off a short line below the headline.
QRectF WordsAndFigures::belowOrnaments(const QRectF& room) const
{
    constexpr double farthest = 24, step = 2, leastClear = 9; // points
    const double clear = leastClear * m_scale;
    // Moves the top edge down in small steps until a strip around it, as wide as the room, hides
    // no art. At a scale of 1 and a top at 100, the first strip runs from 91 to 109 and the next
    // from 93 to 111. The bottom edge stays, so the room gets lower by what the top has moved. If
    // no step is clear, the room comes back as it was.
    for (double by = 0; by <= farthest * m_scale; by += step * m_scale)
        if (!m_drawing.art.isHiddenBy({room.left(), room.top() + by - clear, room.width(), 2 * clear}))
            return room.adjusted(0, by, 0, 0);
    return room;
}

bool WordsAndFigures::isCalmFor(const QRectF& panel) const
{
    return !panel.isEmpty() && m_drawing.mayTakePanel(panel);
}

bool WordsAndFigures::isDrawn() const
{
    // Captions are among the figures by now, so they have to be left out here. A turned picture
    // counts as drawn, since isPicture refuses it.
    return std::any_of(m_figures.begin(), m_figures.end(),
                       [&](int figure) { return !m_drawing.isPlainText(figure) && !isPicture(figure); });
}

QRectF WordsAndFigures::bareDrawing() const
{
    // Stays null when the figures are nothing but plain texts.
    QRectF bare;
    for (const int figure : m_figures)
        if (!m_drawing.isPlainText(figure))
            bare |= grown(m_drawing.shownBox(figure), 0.1);
    return bare;
}
