/*
 * Sorts what stands on a cover into words to set anew, a badge, rules and shapes that stay, and
 * refuses pages that cannot be sorted so. collect leads: badge and rules are found first so that
 * its loop can skip them, then the words are ordered, their title is found, and those that belong
 * to the art or the head of the page go over to m_kept. It appends to its lists, so it counts on
 * finding them empty. placeBadge moves the badge above a given band.
 */
#include "service/composing/tidying/covers/coversetter.h"

#include "service/composing/tidying/page_marks.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

using Kind = SlideShape::Kind;

bool CoverSetter::collect()
{
    findBadge();
    findRules();
    for (const int shape : qAsConst(m_drawing.body)) {
        const SlideShape& one = at(shape);
        if (isGround(shape))
            return false;
        if (m_badge.contains(shape) || m_rules.contains(shape) || one.isHidden ||
            (one.kind == Kind::Text && !one.hasText() && !one.isPainted))
            continue;
        if (maySetAnew(shape))
            m_words += {.shape = shape, .size = one.size()};
        else if (one.hasText() || (one.kind == Kind::Picture && !m_drawing.isLogoOfCover(shape)))
            return false; // it is drawn, or a picture that may grow
        else if (m_drawing.isSeen(shape))
            m_kept += m_drawing.topOf(shape);
    }
    if (hasUnseenWords())
        return false;
    // An empty list makes findTitle yield index 0, so the emptiness check has to come before
    // m_words is read by m_title.
    orderWords();
    if (m_words.isEmpty() ||
        std::any_of(m_words.begin(), m_words.end(), [&](auto& words) { return isSign(at(words.shape).text()); }))
        return false; // a number stands on something that is a part of the page
    // Taking words out shifts the indexes, so the title is remembered by its shape and looked up
    // again: at index 1 with entry 0 taken it ends at 0. Going from the back keeps the loop from
    // skipping an entry.
    const int title = m_words[m_title].shape;
    for (int i = m_words.size() - 1; i >= 0; --i)
        if (m_words[i].shape != title && (standsByArt(m_words[i].shape) || standsInHead(m_words[i].shape, title)))
            m_kept += m_words.takeAt(i).shape;
    m_title = std::find_if(m_words.begin(), m_words.end(), [&](auto& words) { return words.shape == title; }) -
              m_words.begin();
    findAxis();
    return std::none_of(m_kept.begin(), m_kept.end(), [&](int shape) { return standsBesideWords(shape); });
}

// The tops of the letters give the order from top to bottom, and equal ones stay as they were
// collected. findTitle comes last because sorting moves the entries that m_title counts.
void CoverSetter::orderWords()
{
    std::stable_sort(m_words.begin(), m_words.end(), [&](const Words& one, const Words& other) {
        return m_drawing.letters[one.shape].top() < m_drawing.letters[other.shape].top();
    });
    for (Words& words : m_words)
        calibrate(words);
    findTitle();
}

void CoverSetter::findTitle()
{
    const auto saysLess = [&](const Words& one, const Words& other) {
        return m_drawing.weightAsTitle(one.shape) < m_drawing.weightAsTitle(other.shape);
    };
    m_title = std::max_element(m_words.begin(), m_words.end(), saysLess) - m_words.begin();
}

// Each run that is not blank is compared with the first such run. Different inks count only if at
// least one of the two is not plain; a run of blanks shows no ink and is passed over.
bool CoverSetter::hasEmphasis(const Words& words) const
{
    const Inheritance inherited(m_drawing.slide, at(words.shape).node);
    std::optional<QColor> first;
    for (const pugi::xml_node& run : descendants(textBodyOf(at(words.shape).node), "a:r")) {
        const QColor ink = inherited.inkOf(run, m_drawing.order.inks.theme());
        if (textOfRun(run).trimmed().isEmpty())
            continue;
        if (first && ink != *first && !(isPlain(ink) && isPlain(*first)))
            return true;
        first = first.value_or(ink);
    }
    return false;
}

bool CoverSetter::hasUnseenWords() const
{
    return std::any_of(m_words.begin(), m_words.end(), [&](const Words& words) {
        const Inheritance inherited(m_drawing.slide, at(words.shape).node);
        const QColor ground = m_drawing.order.inks.groundOf(m_drawing.letters[words.shape]);
        const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(words.shape).node), "a:r");
        return std::any_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
            return contrast(inherited.inkOf(run, m_drawing.order.inks.theme()), ground) < unseen;
        });
    });
}

bool CoverSetter::isGround(int shape) const
{
    return !at(shape).hasText() && m_drawing.isSeen(shape) && shareIn(m_page, at(shape).box) > wholePage;
}

bool CoverSetter::standsInHead(int shape, int title) const
{
    const QVector<QRectF> lines = m_drawing.order.marks.lines();
    const QRectF &head = m_drawing.letters[shape], &below = m_drawing.letters[title];
    // The line has to lie between the two and pass the text's middle: with that middle at a height
    // of 40 and the title's top at 100, a line at 60 puts the text in the head.
    return std::any_of(lines.begin(), lines.end(), [&](const QRectF& line) {
        return line.top() > head.center().y() && line.bottom() < below.top() && line.left() < head.center().x() &&
               line.right() > head.center().x();
    });
}

bool CoverSetter::standsByArt(int shape) const
{
    const double near = 26 * m_scale;
    const QRectF letters = m_drawing.letters[shape];
    // With letters from 100 to 300 and near at 26 this is 74 to 100; moved by 226 it becomes 300
    // to 326, the strip at the other side.
    const QRectF left(letters.left() - near, letters.top(), near, letters.height());
    return m_ground.hasNoEdgeIn(letters) &&
           (m_ground.hasSignIn(left) || m_ground.hasSignIn(left.translated(letters.width() + near, 0)));
}

// Of the page's own colour.
bool CoverSetter::hasUnseenFill(int shape) const
{
    const SlideShape& one = at(shape);
    // Passes only a box that shows little but its words. p:style is refused because it can bring
    // an outline or effects from the theme that p:spPr does not show.
    const pugi::xml_node look = one.node.child("p:spPr"), outline = look.child("a:ln");
    return one.kind == Kind::Text && one.hasText() && !one.isHidden && one.group < 0 && one.rotation == 0 &&
           look.child("a:solidFill") && (!outline || outline.child("a:noFill")) && !look.child("a:effectLst") &&
           !one.node.child("p:style") && m_ground.hasNoEdgeIn(one.box) &&
           contrast(m_drawing.order.inks.theme().fillOf(one.node), m_drawing.order.inks.groundOf(one.box)) < unseen;
}

// Of a picture or the like, which would be left there alone.
bool CoverSetter::standsBesideWords(int shape) const
{
    constexpr double near = 1.5; // of the size of letters
    const QRectF box = m_drawing.shownBox(shape);
    return std::any_of(m_words.begin(), m_words.end(), [&](const Words& words) {
        const QRectF& letters = m_drawing.letters[words.shape];
        return sharedHeight(box, letters) > 0 && gapBetween(box, letters) < near * words.size;
    });
}

// Words that stand out by a colour of their own keep it there, and have to be readable.
bool CoverSetter::mayStandOn(const QColor& panel, const Words& words) const
{
    if (!descendants(at(words.shape).node, "a:hlinkClick").empty())
        return false;
    const Inheritance inherited(m_drawing.slide, at(words.shape).node);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(words.shape).node), "a:r");
    return !hasEmphasis(words) || std::all_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
        const QColor ink = inherited.inkOf(run, m_drawing.order.inks.theme());
        return isPlain(ink) || contrast(ink, panel) >= readableContrast;
    });
}

bool CoverSetter::maySetAnew(int shape) const
{
    const SlideShape& one = at(shape);
    return (m_drawing.isPlainText(shape) || hasUnseenFill(shape)) && !linkOf(one.node) && !one.hasMarks();
}

void CoverSetter::findRules()
{
    // m_words is still empty here, so the title is told by size alone. Numerals are left out, as a
    // large section number would otherwise win.
    int title = -1;
    for (const int shape : qAsConst(m_drawing.body))
        if (at(shape).hasText() && !isNumeral(at(shape).text()) && (title < 0 || at(shape).size() > at(title).size()))
            title = shape;
    for (const int shape : qAsConst(m_drawing.body))
        if (title >= 0 && at(shape).group < 0 && isRule(shape, title))
            m_rules += shape;
}

bool CoverSetter::isRule(int shape, int title) const
{
    // At a scale of 1 a rule is less than 5 high and more than 20 wide, and its middle lies
    // between 22 above the title's middle and 22 below its letters.
    const double thin = 5 * m_scale, near = 22 * m_scale;
    const QRectF box = at(shape).box, letters = m_drawing.letters[title];
    return !at(shape).hasText() && !linkOf(at(shape).node) && box.height() < thin && box.width() > 4 * thin &&
           box.width() < 1.4 * letters.width() && box.center().y() > letters.center().y() - near &&
           box.center().y() < letters.bottom() + near && box.left() < letters.right() && box.right() > letters.left();
}

void CoverSetter::findBadge()
{
    constexpr double largest = 0.5; // of the page's height
    const auto isFree = [&](int shape) {
        return at(shape).group < 0 && at(shape).rotation == 0 &&
               (at(shape).kind == Kind::Text || at(shape).kind == Kind::Picture) && !at(shape).isHidden;
    };
    for (const int number : qAsConst(m_drawing.body)) {
        if (!isFree(number) || !isNumeral(at(number).text()))
            continue;
        // A number that is painted itself can be the whole badge; else the form under it comes
        // first, the order that sizeOfBadge relies on. Each match replaces the one before, so the
        // last in the body stays.
        for (const int shape : qAsConst(m_drawing.body))
            if (isFree(shape) && (at(shape).isPainted || at(shape).kind == Kind::Picture) &&
                (shape == number || !at(shape).hasText()) && at(shape).box.height() < largest * m_page.height() &&
                at(shape).box.contains(m_drawing.letters[number].center()))
                m_badge = shape == number ? QVector<int>{number} : QVector<int>{shape, number};
    }
}

QSizeF CoverSetter::sizeOfBadge() const
{
    constexpr double nearly = 1.15;
    if (m_badge.isEmpty())
        return {0, 0};
    const QSizeF size = at(m_badge.first()).box.size();
    const double larger = std::max(size.width(), size.height());
    // 100 by 90 becomes 100 by 100, as 100 is below 103.5; 120 by 100 stays as it is.
    return larger < nearly * std::min(size.width(), size.height()) ? QSizeF(larger, larger) : size;
}

void CoverSetter::placeBadge(const QRectF& band)
{
    if (m_badge.isEmpty())
        return;
    QRectF box(QPointF(), sizeOfBadge());
    // With the band's top at 200, heightOfBadge 80 and a box 60 high, the middle is at 150: the
    // badge spans 120 to 180 and leaves 20 free.
    box.moveCenter({band.center().x(), band.top() - heightOfBadge() + box.height() / 2});
    for (const int shape : qAsConst(m_badge)) {
        m_drawing.boxes[shape] = m_drawing.letters[shape] = box;
        if (at(shape).hasText())
            m_drawing.raised[shape] = setFrame(shape, "ctr", "ctr");
    }
}
