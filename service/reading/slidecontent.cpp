#include "service/reading/slidecontent.h"

#include "service/package/markup.h"

#include <QRegularExpression>
#include <QTransform>

#include <numeric>

QString SlideShape::text() const
{
    QStringList texts;
    for (const SlideLine& line : lines)
        texts += line.text;
    return texts.join('\n').trimmed();
}

bool SlideShape::hasMarks() const
{
    return std::any_of(lines.begin(), lines.end(), [](const SlideLine& line) { return line.mark != Mark::None; });
}

double SlideShape::size() const
{
    double largest = 0;
    for (const SlideLine& line : lines)
        largest = std::max(largest, line.size);
    return largest;
}

QRectF SlideShape::bounds() const
{
    const QPointF centre = box.center();
    return QTransform().rotate(rotation).mapRect(box.translated(-centre)).translated(centre);
}

QRectF SlideShape::seen() const
{
    QRectF letters;
    for (const SlideLine& line : lines)
        letters |= line.box;
    return isPainted || rotation != 0 || letters.isEmpty() ? bounds() : letters;
}

bool liesOnSide(const SlideShape& shape)
{
    return std::lround(shape.rotation / 90) % 2 != 0;
}

QSizeF wholeSizeOf(const SlideShape& picture)
{
    constexpr double whole = 100000; // of shares in the file
    const pugi::xml_node cut = pictureFill(picture.node).child("a:srcRect");
    const auto shown = [&](const char* before, const char* behind) {
        return std::max(0.01, 1 - (cut.attribute(before).as_double() + cut.attribute(behind).as_double()) / whole);
    };
    return {picture.box.width() / shown("l", "r"), picture.box.height() / shown("t", "b")};
}

double SlideContent::scale() const
{
    return size.isEmpty() ? 1 : std::min(size.width() / 720, size.height() / 540);
}

QVector<int> SlideContent::membersOf(int group) const
{
    QVector<int> members;
    for (int i = group + 1; i < shapes.size() && shapes[i].group == group; ++i)
        members += i;
    return members;
}

bool SlideContent::hasWords(int shape) const
{
    const QVector<int> members = membersOf(shape);
    return shapes[shape].hasText() ||
           std::any_of(members.begin(), members.end(), [&](int member) { return shapes[member].hasText(); });
}

bool SlideContent::isHiddenMark(int shape) const
{
    constexpr double smallestReadable = 4; // points
    return shapes[shape].size() > 0 && shapes[shape].size() < smallestReadable * scale();
}

double SlideContent::usualSize(const QVector<int>& among) const
{
    std::vector<double> sizes;
    for (const int shape : among)
        for (const SlideLine& line : shapes[shape].lines)
            if (line.size > 0)
                sizes.push_back(line.size);
    const auto middle = sizes.begin() + sizes.size() / 2;
    std::nth_element(sizes.begin(), middle, sizes.end());
    return sizes.empty() ? 0 : *middle;
}

bool SlideContent::isDark() const
{
    constexpr int light = 170;
    int balance = 0;
    for (const SlideShape& shape : shapes)
        for (const SlideLine& line : shape.lines)
            if (!shape.isPainted && shape.placeholder != "footer" && line.ink.isValid())
                balance += qGray(line.ink.rgb()) > light ? line.text.size() : -line.text.size();
    return balance > 0;
}

int widthOf(const QString& text)
{
    return std::accumulate(text.begin(), text.end(), 0,
                           [](int width, QChar letter) { return width + (letter.unicode() >= 0x2E80 ? 2 : 1); });
}

bool isMonospaced(const QString& face)
{
    static const QRegularExpression names("mono\\b|courier|consol|menlo|monaco|\\bcode\\b",
                                          QRegularExpression::CaseInsensitiveOption);
    return face.contains(names);
}

QString unitIndexOf(const QString& type, const QString& index, const QString& unitId)
{
    return type == "f" && unitId.isEmpty() ? QString() : index;
}
