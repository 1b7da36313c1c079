#include "service/reading/parts/arrangements.h"

#include "service/package/geometry.h"
#include "service/reading/parts/titles.h"
#include "service/reading/texts/points.h"

namespace
{

using Kind = SlideShape::Kind;

class Arrangement
{
public:
    Arrangement(const SlideContent& content, const Reading& reading, double title)
        : m_content(content)
        , m_reading(reading)
        , m_page(QPointF(), content.size)
        , m_title(title)
    {
    }

    bool saysSomething() const { return hasOwnCards() || isSplit() || showsFigures() || hasBars(); }

private:
    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }

    // "200,000+" in large letters says more than the words around it, and so does one word that is larger than the
    // title.
    bool showsFigures() const
    {
        constexpr double overUsual = 1.6, farOverUsual = 2.2;
        constexpr int longestFigure = 12;
        QVector<int> shapes;
        for (const int shape : qAsConst(m_reading.body))
            shapes += m_content.membersOf(shape) + QVector<int>{shape};
        const double usual = m_content.usualSize(shapes);
        return std::any_of(shapes.begin(), shapes.end(), [&](int shape) {
            const QVector<SlideLine>& lines = at(shape).lines;
            return std::any_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
                const auto isDigit = [](QChar letter) { return letter.isDigit(); };
                const bool isFigure = std::any_of(line.text.begin(), line.text.end(), isDigit);
                return line.size >= (isFigure ? overUsual : farOverUsual) * usual &&
                       (isFigure || (m_title > 0 && line.size > m_title && lines.size() == 1)) &&
                       widthOf(line.text.trimmed()) <= longestFigure && !isCount(line.text.trimmed());
            });
        });
    }

    // A panel from an edge of the slide that holds some of the words and not the others.
    bool isSplit() const
    {
        constexpr double leastShare = 0.2;
        const QVector<int>& body = m_reading.body;
        return std::any_of(body.begin(), body.end(), [&](int panel) {
            const auto liesOnIt = [&](int text) { return shareIn(at(text).seen(), at(panel).box) > 0.8; };
            QVector<int> texts;
            for (const int shape : body)
                if (at(shape).hasText() && shape != panel)
                    texts += shape;
            return at(panel).kind == Kind::Text && !at(panel).hasText() &&
                   areaOf(at(panel).box & m_page) > leastShare * areaOf(m_page) &&
                   !grown(m_page, -1).contains(at(panel).box) && std::any_of(texts.begin(), texts.end(), liesOnIt) &&
                   !std::all_of(texts.begin(), texts.end(), liesOnIt);
        });
    }

    // Alike boxes with words, in a row or a column, are an arrangement already, unless each of them is just one point.
    bool hasOwnCards() const
    {
        constexpr double leastShare = 0.03, likeHeight = 0.12, likeWidth = 0.25, inLine = 8;
        const auto says = [&](int shape) { return at(shape).hasText() && !isNumeral(at(shape).text()); };
        QVector<QRectF> boxes;
        for (const int shape : qAsConst(m_reading.body)) {
            const QRectF& box = at(shape).box;
            const auto lies = [&](int text) {
                return text != shape && says(text) && shareIn(at(text).seen(), box) > 0.8;
            };
            if (at(shape).kind == Kind::Text && at(shape).isPainted && areaOf(box) > leastShare * areaOf(m_page) &&
                (says(shape) || std::any_of(m_reading.body.begin(), m_reading.body.end(), lies)))
                boxes += box;
        }
        const auto countLike = [&](const QRectF& box) {
            return std::count_if(boxes.begin(), boxes.end(), [&](const QRectF& other) {
                return std::abs(box.height() - other.height()) < likeHeight * box.height() &&
                       std::abs(box.width() - other.width()) < likeWidth * box.width() &&
                       (std::abs(box.top() - other.top()) < inLine || std::abs(box.left() - other.left()) < inLine);
            });
        };
        int cards = 0;
        for (const QRectF& box : qAsConst(boxes))
            cards = std::max(cards, int(countLike(box)));
        return cards > 1 && cards != m_reading.items.size();
    }

    // Boxes that stand on one line say by their heights how much each of them is.
    bool hasBars() const
    {
        constexpr int fewest = 3;
        constexpr double offLine = 2, likeWidth = 0.05, leastGrowth = 1.15;
        QVector<QRectF> boxes;
        for (const int shape : qAsConst(m_reading.body))
            if (at(shape).kind == Kind::Text && at(shape).isPainted && at(shape).rotation == 0)
                boxes += at(shape).box;
        return std::any_of(boxes.begin(), boxes.end(), [&](const QRectF& first) {
            QVector<QRectF> row;
            for (const QRectF& box : qAsConst(boxes))
                if (std::abs(box.bottom() - first.bottom()) < offLine &&
                    std::abs(box.width() - first.width()) < likeWidth * first.width() &&
                    std::none_of(row.begin(), row.end(), [&](const QRectF& other) { return box.intersects(other); }))
                    row += box;
            const auto [low, high] = std::minmax_element(
                row.begin(), row.end(), [](auto& one, auto& other) { return one.height() < other.height(); });
            return row.size() >= fewest && high->height() > leastGrowth * low->height();
        });
    }

    const SlideContent& m_content;
    const Reading& m_reading;
    const QRectF m_page;
    const double m_title;
};

} // namespace

bool holdsTogether(const SlideContent& content, const Survey& found)
{
    constexpr int shortestText = 40;
    // Pictures that lie over each other are strewn.
    const auto isPicture = [&](int shape) { return content.shapes[shape].kind == Kind::Picture; };
    const bool isDrawn = std::any_of(found.objects.begin(), found.objects.end(), [&](const SlideObject& object) {
        return (object.shapes.size() > 1 || content.shapes[object.shapes.first()].kind == Kind::Group) &&
               !std::all_of(object.shapes.begin(), object.shapes.end(), isPicture);
    });
    if (!isDrawn || found.objects.size() > 1 || found.texts.size() != 1)
        return isDrawn && found.objects.size() + found.texts.size() > 1;
    const SlideShape& text = content.shapes[found.texts.first()];
    const bool isList = text.lines.size() > 1 && text.lines.first().mark != Mark::None;
    return (text.text().size() < shortestText && !isList) || gapBetween(text.seen(), found.objects.first().box) <= 0;
}

bool isArranged(const SlideContent& content, const Reading& reading, double title)
{
    return Arrangement(content, reading, title).saysSomething();
}
