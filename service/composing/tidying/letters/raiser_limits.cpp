#include "service/composing/tidying/letters/raiser.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double leastLetters = 21; // below however small a headline
constexpr double goodName = 28;     // on covers

} // namespace

// Whose own letters stay small: much larger ones beside it would outshout it.
bool Raiser::hasChart() const
{
    return std::any_of(m_drawing.body.begin(), m_drawing.body.end(),
                       [&](int shape) { return m_drawing.at(shape).kind == Kind::Chart; });
}

// The only text, which leaves some of its room free.
bool Raiser::isAlone(const QVector<Text>& texts) const
{
    constexpr double most = 0.85; // of its room's height
    return m_drawing.body.size() == 1 && !m_drawing.order.drawing.isCover() && lettersOf(texts) > fewLetters &&
           texts.first().letters.height() < most * texts.first().reach.height();
}

Raiser::Ground Raiser::groundOf(int shape) const
{
    const bool isOnPage = !m_drawing.at(shape).isPainted && !m_drawing.liesOnPanel(shape);
    const bool isSign = isNumber(m_drawing.at(shape).text()) || liesOnPicture(m_drawing, shape);
    const bool isSentence = m_drawing.letters[shape].width() > comfortable * m_drawing.content.usualSize({shape});
    return isSign ? Sign : isOnPage ? Page : isSentence && isNote(m_drawing, shape) ? Note : Card;
}

// Short ones stand in the boxes of a drawing, whose sentences need not be as small.
bool Raiser::isNumber(const QString& text)
{
    constexpr int longest = 4;
    const QString word = text.trimmed();
    return isSign(word) ||
           (word.size() <= longest && std::all_of(word.begin(), word.end(), [](QChar one) { return one.isDigit(); }));
}

// Labels, each on a figure of its own, which may be no part of what is tidied.
bool Raiser::areOnFigures(const QVector<Text>& texts) const
{
    constexpr int least = 3;
    constexpr double highest = 10; // sizes of letters; others hold a drawing
    const QVector<SlideShape>& shapes = m_drawing.content.shapes;
    return std::count_if(texts.begin(), texts.end(), [&](const Text& text) {
               for (int other = 0; isLabel(text) && other < shapes.size(); ++other)
                   if (shapes[other].isPainted && shapes[other].kind == Kind::Text && !shapes[other].isHidden) {
                       const QRectF figure = m_drawing.shownBox(other);
                       if (figure.height() < highest * text.size && shareIn(text.letters, figure) > 0.8)
                           return true;
                   }
               return false;
           }) >= least;
}

// Free labels of a drawing grow no more than those on its figures can.
double Raiser::mostBesideFigures(const Kinds::value_type& free, Kinds& kinds)
{
    constexpr double alike = 1.5;       // sizes
    constexpr double mostOfNote = 1.16; // whole sentences may become readable in any case
    double most = mostRaised;
    const bool areLabels = std::all_of(free.second.begin(), free.second.end(), isLabel);
    const bool isNote = !areLabels && free.second.size() == 1 && !m_drawing.at(free.second.first().shape).hasMarks();
    if (!(areLabels || isNote) || areOnFigures(free.second))
        return most;
    const bool areHeadings = std::all_of(free.second.begin(), free.second.end(), [&](const Text& text) {
        return m_drawing.standsAbove(text.shape); // others are notes beside it, however large
    });
    for (auto& [kind, texts] : kinds)
        if (kind.second != Sign && (!areHeadings || free.first.first < alike * kind.first) && areOnFigures(texts))
            while (most >= leastRaised && most * free.first.first > kind.first &&
                   !std::all_of(texts.begin(), texts.end(), [&](Text text) { return fits(text, most, false); }))
                most -= 0.04;
    return isNote ? std::max(most, mostOfNote) : most;
}

// Frames that are made alike may have shrunk their letters a little, each for itself: they go on as one kind.
double Raiser::sizeOfKind(int shape) const
{
    constexpr double most = 1.25;
    const auto sizeOf = [&](int one) { return m_drawing.content.usualSize({one}) * m_drawing.raised[one]; };
    const double size = sizeOf(shape);
    const auto near = [](double one, double other) { return std::abs(one - other) < 1; };
    double largest = size;
    for (const int other : qAsConst(m_drawing.body)) {
        const QSizeF own = m_drawing.at(shape).box.size(), there = m_drawing.at(other).box.size();
        if (m_drawing.at(other).hasText() && near(own.width(), there.width()) && near(own.height(), there.height()) &&
            sizeOf(other) < most * size)
            largest = std::max(largest, sizeOf(other));
    }
    return largest;
}

int Raiser::lettersOf(const QVector<Text>& texts) const
{
    return std::accumulate(texts.begin(), texts.end(), 0,
                           [&](int sum, const Text& text) { return sum + widthOf(m_drawing.at(text.shape).text()); });
}

// One text among others that say more.
bool Raiser::isRemark(const QVector<Text>& texts) const
{
    constexpr double most = 0.4; // of all letters
    const int all = std::accumulate(m_drawing.body.begin(), m_drawing.body.end(), 0, [&](int sum, int shape) {
        return sum + (m_drawing.at(shape).isHidden ? 0 : widthOf(m_drawing.at(shape).text()));
    });
    return !m_drawing.order.drawing.isCover() && texts.size() == 1 && lettersOf(texts) < most * all;
}

// Notes to a table say less than it does.
double Raiser::asInTables() const
{
    double size = 0;
    for (const int shape : qAsConst(m_drawing.body))
        size = std::max(size, m_drawing.at(shape).cellSize * grownBy(shape));
    return size > 0 ? size : goodTitle * m_drawing.scale;
}

// Some stay as they are, such as one that would break badly: the others of their size grow without them.
QVector<Raiser::Text> Raiser::growing(const QVector<Text>& texts) const
{
    QVector<Text> growing;
    for (const Text& text : texts)
        if (!m_drawing.order.mayNotGrow(idOf(m_drawing.at(text.shape).node)) &&
            leastRaised * grownBy(text.shape) <= m_drawing.largestGrowthOf({text.shape}))
            growing += text;
    return growing;
}

// Small letters don't outgrow larger ones that have found their place already, such as the captions of what they
// explain.
double Raiser::belowSettled(double size) const
{
    double most = goodTitle * m_drawing.scale;
    for (const int shape : qAsConst(m_drawing.parted))
        if (m_drawing.at(shape).hasText())
            if (const double former = m_drawing.content.usualSize({shape}) * m_drawing.growth; former >= size)
                most = std::min(most, former * m_drawing.raised[shape]);
    return most;
}

// Letters that leave the headline the largest, or the line of a single text that already is.
double Raiser::belowHeadline(double share) const
{
    const Passages& title = m_drawing.order.drawing.title;
    double size = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
    if (size > 0 && m_drawing.body.size() == 1)
        size = std::max(size, m_drawing.at(m_drawing.body.first()).size());
    return size > 0 ? std::max(leastLetters, share * size / m_drawing.scale) : goodTitle;
}

// Of names and dates on a cover.
double Raiser::nameBelow(double title) const
{
    constexpr double ofTitle = 0.6;
    return std::clamp(ofTitle * title * m_drawing.growth / m_drawing.scale, goodLetters, goodName);
}

// Where a cover's title has grown already, names and dates don't come near its size.
double Raiser::belowCoverTitle() const
{
    constexpr double ofTitle = 0.6;
    double title = 0;
    for (const int shape : qAsConst(m_drawing.parted))
        if (m_drawing.order.drawing.isCover() && m_drawing.at(shape).hasText())
            title = std::max(title, m_drawing.at(shape).size() * m_drawing.raised[shape]);
    return title > 0 ? ofTitle * title : goodTitle * m_drawing.scale;
}

// Logos and lines stand there, too. What goes on with a column of others, such as the second of two names, has
// their size.
bool Raiser::isAtFootOfCover(int shape) const
{
    constexpr double foot = 0.78 /* of the page's height */, nearly = 1;
    const auto isLow = [&](int one) { return m_drawing.letters[one].center().y() > foot * m_drawing.page.height(); };
    const auto isAlike = [&](int other) {
        return m_drawing.at(other).hasText() && !isLow(other) &&
               std::abs(m_drawing.at(other).size() - m_drawing.at(shape).size()) < nearly &&
               std::abs(m_drawing.letters[other].left() - m_drawing.letters[shape].left()) < nearly;
    };
    return m_drawing.order.drawing.isCover() && !m_drawing.at(shape).isPainted && !m_drawing.liesOnPanel(shape) &&
           isLow(shape) && std::none_of(m_drawing.body.begin(), m_drawing.body.end(), isAlike);
}
