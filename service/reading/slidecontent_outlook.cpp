// A page as classifiers are told of it: without ids, fills, groups and layout, and measured in its picture.
#include "service/reading/slidecontent.h"

#include "service/package/geometry.h"

#include <QImage>
#include <QJsonArray>

namespace
{

using Kind = SlideShape::Kind;

enum ShapeType { AutoShape = 1, Freeform = 5, Placeholder = 14 };
enum BulletType { NoBullet = 0, NumberBullet = 2 };
constexpr int centredTitle = 3;
constexpr double indentStep = 8;    // points
constexpr double sizeStep = 0.87;   // letters smaller than this stand below the others
constexpr int visibleContrast = 18; // of 255

// Any number the tables lack, and a missing type, which reads as 0, ends as Text.
Kind kindOf(const QJsonValue& shape)
{
    static const QHash<int, Kind> ofType{{3, Kind::Chart},    {7, Kind::Other},    {9, Kind::Line},   {10, Kind::Other},
                                         {12, Kind::Other},   {13, Kind::Picture}, {16, Kind::Media}, {19, Kind::Table},
                                         {24, Kind::Diagram}, {28, Kind::Picture}};
    static const QHash<int, Kind> ofPlaceholder{{7, Kind::Other},   {8, Kind::Chart},    {9, Kind::Picture},
                                                {10, Kind::Media},  {11, Kind::Diagram}, {12, Kind::Table},
                                                {18, Kind::Picture}};
    const int type = shape["shape_type"].toInt();
    // Asked before the tables, so a formula is Other whatever its type, and readShape reads no
    // lines for it.
    if (shape["is_formula"].toBool())
        return Kind::Other;
    // Only a missing "text" leads here. A placeholder with an empty list of paragraphs goes on to
    // ofType, which has no 14, and so is Text.
    if (type == Placeholder && shape["text"].isUndefined()) // an empty one tells its prompt
        return ofPlaceholder.value(shape["placeholder_type"].toInt(), Kind::Text);
    return ofType.value(type, Kind::Text);
}

class OutlookReader
{
public:
    // The reader keeps a reference to the picture, which must outlive it. Boxes arrive in the
    // picture's pixels, and m_toPoints scales them to the page of outlookSize.
    explicit OutlookReader(const QImage& picture)
        : m_picture(picture)
        , m_toPoints(transformBetween(QRectF(picture.rect()), QRectF(QPointF(), outlookSize)))
    {
    }

    SlideShape readShape(const QJsonValue& entry) const
    {
        SlideShape shape;
        shape.kind = kindOf(entry);
        shape.box = boxIn(entry);
        shape.isFormula = entry["is_formula"].toBool();
        if (entry["is_logo"].toBool())
            shape.unitType = "j";
        // The key is tested rather than its value, so a placeholder type of 0 still gets its name
        // looked up.
        if (!entry["placeholder_type"].isUndefined())
            shape.placeholder = placeholderName(entry["placeholder_type"].toInt());
        // A placeholder whose single paragraph lists no fonts holds just its prompt, so its words
        // are not taken for lines of the page.
        const QJsonArray paragraphs = entry["text"].toArray();
        const bool isPrompt =
            !shape.placeholder.isEmpty() && paragraphs.size() == 1 && paragraphs.first()["font"].toArray().isEmpty();
        if (shape.kind == Kind::Text && !isPrompt)
            shape.lines = readLines(paragraphs, shape.box);
        // Without this entry both counts become 0.
        const QJsonValue likes = entry["elsewhere"]; // not every client tells it, nor the slide's layout
        shape.likes = {likes["slides"].toInt(), likes["same_text"].toInt()};
        const int type = entry["shape_type"].toInt();
        // A shape with text has to show its edge in the picture; for one without, the type alone
        // decides.
        shape.isPainted = shape.hasText() ? showsEdge(shape.box) : type == AutoShape || type == Freeform;
        return shape;
    }

private:
    QRectF boxIn(const QJsonValue& entry) const
    {
        return m_toPoints.mapRect(QRectF(entry["left"].toDouble(), entry["top"].toDouble(), entry["width"].toDouble(),
                                         entry["height"].toDouble()));
    }

    // A fill or an outline shows as a step of colour across each side.
    bool showsEdge(const QRectF& points) const
    {
        // Back to pixels, since boxIn has already scaled the box. Clipping puts a side that lies
        // beyond the picture on its border, where the pixel outside is not valid: that side shows
        // no step, and the shape doesn't count as painted.
        const QRectF box = m_toPoints.inverted().mapRect(points) & QRectF(m_picture.rect());
        const auto hasStep = [&](const QPointF& middle, const QPoint& outwards) {
            // One pixel two steps outside is compared with three further in, which allows for a
            // side that is off by a pixel. For a top at y = 100 that is 98 against 99, 100 and
            // 101.
            const QPoint outside = middle.toPoint() + 2 * outwards;
            for (int depth = 1; depth <= 3 && m_picture.valid(outside); ++depth) {
                const QPoint inside = outside - depth * outwards;
                const QRgb one = m_picture.pixel(outside),
                           other = m_picture.valid(inside) ? m_picture.pixel(inside) : one;
                // One channel is enough, and it must differ by more than the limit: 255 against
                // 237 is no step, 255 against 236 is one.
                if (std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                              std::abs(qBlue(one) - qBlue(other))}) > visibleContrast)
                    return true;
            }
            return false;
        };
        const QPointF centre = box.center();
        // All four sides must show a step, so a text that merely touches a line or a band on one
        // side isn't painted.
        return hasStep({centre.x(), box.top()}, {0, -1}) && hasStep({centre.x(), box.bottom()}, {0, 1}) &&
               hasStep({box.left(), centre.y()}, {-1, 0}) && hasStep({box.right(), centre.y()}, {1, 0});
    }

    SlideLine readLine(const QJsonValue& entry, const QRectF& frame) const
    {
        SlideLine line;
        line.text = entry["data"].toString();
        // Told from 0, kept from 1: an outline of 0 gives level 1, and anything above 8 gives 9.
        line.level = 1 + std::clamp(entry["outline"].toInt(), 0, 8);
        const int bullet = entry["bullet_type"].toInt();
        line.mark = bullet == NoBullet ? Mark::None : bullet == NumberBullet ? Mark::Number : Mark::Bullet;
        line.box = boxIn(entry);
        // Only a positive indent of a line without a mark is taken off; a hanging one counts as 0.
        const double firstLine = line.mark == Mark::None ? std::max(0.0, entry["first_line_indent"].toDouble()) : 0;
        // In points from the left of the frame, which is scaled already. With a distance of 120, a
        // first line of 20, a scale of 0.5 and a frame at 40, it is (120 - 20) * 0.5 - 40 = 10.
        line.margin = (entry["indent_distance"].toDouble() - firstLine) * m_toPoints.m11() - frame.left();
        takeFonts(line, entry["font"].toArray(), "font_size", "fill_fore_rgb");
        return line;
    }

    // The order matters: blank lines go first, then margins that mean nothing become 0, because
    // both the search for breaks and that for levels compare margins. Levels are worked out only
    // if no line tells one deeper than 1; otherwise the told ones stay.
    QVector<SlideLine> readLines(const QJsonArray& entries, const QRectF& frame) const
    {
        QVector<SlideLine> lines;
        for (const QJsonValue entry : entries)
            if (const SlideLine line = readLine(entry, frame); !line.text.trimmed().isEmpty())
                lines.append(line);
        if (!areFlushLeft(lines))
            for (SlideLine& line : lines)
                line.margin = 0;
        findBreaksAndBlanks(lines);
        if (std::all_of(lines.begin(), lines.end(), [](auto& line) { return line.level == 1; }))
            findLevels(lines);
        return lines;
    }

    // Lines that are centred or flush right begin wherever their length lets them.
    static bool areFlushLeft(const QVector<SlideLine>& lines)
    {
        // Edges agree when each is less than 4 points from that of the first line. A single line
        // agrees with itself, so it never counts as flush left and its margin becomes 0.
        const auto agreeIn = [&](auto edge) {
            return std::all_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
                return std::abs(edge(line.box) - edge(lines.first().box)) < indentStep / 2;
            });
        };
        return !agreeIn([](auto& box) { return box.center().x(); }) && !agreeIn([](auto& box) { return box.right(); });
    }

    // Empty lines aren't told, and breaks are told like the ends of paragraphs: the gaps show both.
    static void findBreaksAndBlanks(QVector<SlideLine>& lines)
    {
        const auto gapBefore = [&](int i) { return lines[i].box.top() - lines[i - 1].box.bottom(); };
        const auto isAlike = [&](int i, int other) {
            return lines[i].mark == lines[other].mark && std::abs(lines[i].margin - lines[other].margin) < indentStep;
        };
        for (int i = 1; i < lines.size(); ++i) {
            // A gap taller than the line's own letters hides a blank line: 25 points before
            // letters of 20. A line of unknown size, 0, never follows one.
            const bool followsBlank = lines[i].size > 0 && gapBefore(i) > lines[i].size;
            // Offsets count one sign between lines and one more for a blank. After "Hello" at 0
            // the next line starts at 6, or at 7 behind a blank; BoxReader::findBlocks finds its
            // blocks by that extra sign.
            lines[i].start = lines[i - 1].start + lines[i - 1].text.size() + 1 + followsBlank;
            // A line without a gap follows a break only if some line like it has a gap of more
            // than 2 points but less than its size. With gaps of 0 and 6 at size 18, the first is
            // a break; where all lines stand tight, none is.
            for (int other = 1; other < lines.size() && gapBefore(i) < 0.5 && isAlike(i, i - 1); ++other)
                lines[i].followsBreak |=
                    isAlike(i, other) && gapBefore(other) > 2 && gapBefore(other) < lines[other].size;
        }
    }

    // By indents, and among lines that begin alike by their sizes. Bullets and bold letters count where points are
    // read.
    static void findLevels(QVector<SlideLine>& lines)
    {
        const auto isBelow = [](const SlideLine& line, const SlideLine& above) {
            const double indent = line.margin - above.margin;
            const bool areNumbered = line.mark == Mark::Number && above.mark == Mark::Number;
            // Two numbered lines need more than 16 points between their margins, others more than
            // 8. Smaller letters put a line below unless it stands 8 points or more further left:
            // under a size of 20, 17 is below and 18 is not.
            return indent > indentStep * (areNumbered ? 2 : 1) ||
                   (indent > -indentStep && line.size > 0 && line.size < above.size * sizeStep);
        };
        // Holds the chain of lines above the current one; those it isn't below are dropped, and
        // what remains gives its level. Margins of 0, 20, 20 and 0 at one size give levels 1, 2, 2
        // and 1.
        QVector<SlideLine> open;
        for (SlideLine& line : lines) {
            while (!open.isEmpty() && !isBelow(line, open.last()))
                open.removeLast();
            line.level = open.size() + 1;
            open.append(line);
        }
    }

    const QImage& m_picture;
    const QTransform m_toPoints;
};

} // namespace

SlideContent readOutlook(const QJsonArray& shapes, int slideCount, const QImage& picture)
{
    const OutlookReader reader(picture);
    SlideContent content;
    content.size = outlookSize;
    content.count = std::max(1, slideCount);
    for (const QJsonValue entry : shapes) {
        // Each shape repeats the facts of its slide, so the last one decides the index, and
        // without shapes index and layout keep their defaults.
        content.index = entry["slide_index"].toInt(1);
        // A centred title names the layout only where its own entry gives no layout name; a later
        // shape that has one replaces it.
        if (const QString layout = layoutName(entry["slide_layout"].toInt()); !layout.isEmpty())
            content.layout = layout;
        else if (entry["placeholder_type"] == centredTitle)
            content.layout = "title";
        // Shapes keep the order of the array, and BoxReader picks its shape by that position.
        content.shapes.append(reader.readShape(entry));
    }
    return content;
}
