#include "service/composing/tidying/covers/coversetter.h"

#include "service/composing/tidying/page_marks.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"

#include <numeric>

bool CoverSetter::layBlock()
{
    constexpr double tall = 0.5, inMiddle = 0.4; // of the page's height, of the room's
    if (!collect() || !m_badge.isEmpty() || !m_rules.isEmpty())
        return false;
    const QRectF room = takeMainGroup();
    const bool hasSignature = std::any_of(m_words.begin(), m_words.end(), [&](const Words& words) {
        return m_align == QLatin1String("l") && alignmentOf(words) == "r"; // it ends where somebody wanted it
    });
    if (room.isEmpty() || hasSignature || !fitsAsBlock(room) || !gainsAsBlock())
        return false;
    const double height = heightOfBlock();
    QRectF former;
    for (const Words& words : qAsConst(m_words))
        former |= m_drawing.letters[words.shape];
    double middle = former.center().y();
    if (const double margin = inMiddle * room.height(); room.height() > tall * m_page.height())
        middle = std::clamp(middle, room.top() + margin, room.bottom() - margin);
    double top = std::clamp(middle - height / 2, room.top(), room.bottom() - height);
    for (int i = 0; i < m_words.size(); ++i) {
        const QRectF line(room.left(), top, room.width(), m_words[i].height);
        place(m_words[i], i == m_title ? balanced(m_words[i], line) : line, i <= m_title ? "b" : "t");
        top = line.bottom() + gapInBlock(i);
    }
    return true;
}

// In smaller letters where there is little room, unless the title is alone: then nothing comes in line.
bool CoverSetter::fitsAsBlock(const QRectF& room)
{
    for (const double more : {1.0, 0.9, 0.8, 0.7}) {
        if (more < 1 && m_words.size() == 1)
            return false;
        m_more = more;
        if (!setSizes(room.width()) || breaksBadly(room))
            return false;
        if (more == 1)
            enlargeShortTitle(room);
        if (heightOfBlock() <= room.height())
            return true;
    }
    return false;
}

// A headline on a bar of the page stays there, and what is said below it has more room. Null where they don't stand in
// one place.
QRectF CoverSetter::takeMainGroup()
{
    constexpr double least = 0.4; // of the page's height
    const auto areIn = [&](const QRectF& room) {
        return std::all_of(m_words.begin(), m_words.end(),
                           [&](const Words& words) { return room.contains(m_drawing.letters[words.shape].center()); });
    };
    int headline = m_words[m_title].shape;
    for (const int kept : qAsConst(m_kept))
        if (at(kept).hasText() && m_drawing.weightAsTitle(kept) > m_drawing.weightAsTitle(headline))
            headline = kept;
    alignAsTitle();
    QRectF room = roomAroundTitle();
    if (headline == m_words[m_title].shape) {
        if (areIn(room))
            return room;
        m_kept += headline;
        m_words.removeAt(m_title);
        if (m_words.isEmpty())
            return {};
        findTitle();
        m_align = "ctr";
        findAxis();
        alignAsTitle();
        room = roomAroundTitle();
    }
    m_headline = at(headline).size();
    const bool isStatement = at(m_words[m_title].shape).lines.size() == 1 && m_align == QLatin1String("ctr");
    return isStatement && room.height() > least * m_page.height() && areIn(room) ? room : QRectF();
}

// Beside art it stands in no middle of the page.
void CoverSetter::alignAsTitle()
{
    if (alignmentOf(m_words[m_title]) == "ctr")
        m_align = "ctr";
}

// The calm place that grows from the title's letters to all sides alike.
QRectF CoverSetter::roomAroundTitle() const
{
    constexpr double atEnds = 0.09; // of the page's height
    const double step = 4 * m_scale, clear = 20 * m_scale;
    const QRectF title = m_drawing.letters[m_words[m_title].shape];
    const QRectF page =
        m_page.adjusted(m_side, atEnds * m_page.height(), -marginAtEnd(), -atEnds * m_page.height()) | title;
    QVector<QRectF> taken = m_drawing.order.marks.texts();
    for (const int kept : m_kept)
        taken += grown(m_drawing.shownBox(kept), 0.1); // also a line
    const auto isFree = [&](const QRectF& area) {
        return m_ground.hasNoEdgeIn(area) &&
               std::none_of(taken.begin(), taken.end(), [&](const QRectF& box) { return box.intersects(area); });
    };
    QRectF room = title;
    for (bool grows = isFree(room); grows;) {
        grows = false;
        for (const QMarginsF& side : {QMarginsF(1, 0, 0, 0), {0, 0, 1, 0}, {0, 1, 0, 0}, {0, 0, 0, 1}})
            if (page.contains(room + step * side) && isFree(room + (step + clear) * side)) {
                room += step * side;
                grows = true;
            }
    }
    if (m_align == QLatin1String("l"))
        room.setLeft(title.left());
    if (m_align == QLatin1String("r"))
        room.setRight(title.right());
    if (m_align == QLatin1String("ctr")) {
        const double half = std::min(title.center().x() - room.left(), room.right() - title.center().x());
        room = QRectF(title.center().x() - half, room.top(), 2 * half, room.height());
    }
    return room;
}

// In more lines than one that had been whole, or with a lone word.
bool CoverSetter::breaksBadly(const QRectF& room)
{
    constexpr double even = 0.62; // the longer one of two lines, of both
    const Words& title = m_words[m_title];
    const int rows = rowsIn(title, room.width(), title.by);
    if (rows <= title.rows)
        return false;
    const double whole =
        measured(title, at(title.shape).lines.first()).width() * sizeOf(title, at(title.shape).lines.first(), title.by);
    return title.rows > 1 || rows > 2 || balanced(title, room).width() > even * whole;
}

// A few words may be larger than a whole sentence.
void CoverSetter::enlargeShortTitle(const QRectF& room)
{
    constexpr double largest = 90; // points, on a slide of the usual size
    constexpr double ofRoom = 0.6; // that they take
    Words& title = m_words[m_title];
    const auto isShort = [&](double by) {
        const double width = ofRoom * room.width();
        return rowsIn(title, width, by) <= title.rows && !breaksWord(title, width, by);
    };
    while (title.size * title.by < largest * m_scale && isShort(title.by + 0.05))
        title.by += 0.05;
    if (m_headline > 0)
        title.by = std::min(title.by, std::max(1.0, m_headline / title.size));
    title.height = heightOf(title, room.width(), title.by);
}

double CoverSetter::gapInBlock(int after) const
{
    constexpr double toSubtitle = 0.3, toNames = 0.8, betweenNames = 0.3; // of letters
    const double title = m_words[m_title].size * m_words[m_title].by;
    if (after + 1 == inBandAtFirst())
        return toNames * title;
    return after <= m_title ? toSubtitle * title : betweenNames * m_words[after].size * m_words[after].by;
}

double CoverSetter::heightOfBlock() const
{
    double height = 0;
    for (int i = 0; i < m_words.size(); ++i)
        height += m_words[i].height + (i + 1 < m_words.size() ? gapInBlock(i) : 0);
    return height;
}

// Lines that stood askew, or left a word alone, gain anyway.
bool CoverSetter::gainsAsBlock() const
{
    constexpr double clearly = 1.1, little = 0.8, nearly = 0.95, least = 1.1; // growth; that of the title
    constexpr double askew = 0.015;                                           // of the page's width
    constexpr double lonely = 0.35;                                           // of the line above it
    const QRectF title = m_drawing.letters[m_words[m_title].shape];
    double growth = 0, known = 0;
    const Words& main = m_words[m_title];
    const QVector<PaintedLine> lines = m_drawing.order.users.lines.value(at(main.shape).id);
    bool isAskew = main.by > nearly * m_others[main.shape] && lines.size() > at(main.shape).lines.size() &&
                   lines.last().box.width() < lonely * lines[lines.size() - 2].box.width();
    for (const Words& words : m_words) {
        const QRectF letters = m_drawing.letters[words.shape];
        const double apart = m_align == QLatin1String("l")   ? letters.left() - title.left()
                             : m_align == QLatin1String("r") ? letters.right() - title.right()
                                                             : letters.center().x() - title.center().x();
        isAskew |= std::abs(apart) > askew * m_page.width();
        growth += words.by;
        known += m_others[words.shape];
    }
    return isAskew ? growth > little * known : growth > clearly * known && m_words[m_title].by > least;
}
