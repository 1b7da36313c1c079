/*
 * Answers one request after another until the standard input ends. runPainter() reads a line of
 * JSON and the bytes of a deck, paint() opens the deck and makes pictures and measurements, and
 * the answer goes out as a line of JSON followed by raw pixels. A deck that can't be painted is
 * answered with an error and the loop goes on. Input that breaks off or gives no usable size ends
 * the program, as the start of the next request can't be found any more.
 */
#include "host/app/painter.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/slidepainter.h"
#include "host/text/fonts.h"
#include "host/text/textframe.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <cstdio>

namespace
{

constexpr int longestLine = 16 * 1024;
constexpr int largestDeck = 1024 * 1024 * 1024;
constexpr int longestSide = 8192; // pixels
// For all slides together; at four bytes a pixel this is 1 GiB.
constexpr qint64 mostPixels = 256 * 1024 * 1024;
// An inch has 914400 EMU and 72 points: 914400 / 72 = 12700.
constexpr double emuPerPoint = 12700;

struct Answer {
    QJsonObject head;
    std::vector<QImage> pictures;
};

Answer failure(const QString& why)
{
    return {{{"error", why}}, {}};
}

// Text of nothing but blanks stays whole, as no words are left to cut it down to.
TextRange withoutBlankEnds(const TextRange& whole)
{
    const QString text = whole.text();
    const QString words = text.trimmed();
    return words.isEmpty() ? whole : whole.characters(text.indexOf(words), words.size());
}

QJsonObject told(const QRectF& bounds)
{
    return {{"left", bounds.left()}, {"top", bounds.top()}, {"width", bounds.width()}, {"height", bounds.height()}};
}

QRectF boundsOf(const TextRange& text)
{
    return {text.boundLeft(), text.boundTop(), text.boundWidth(), text.boundHeight()};
}

// Without the space that paragraphs and lines keep above them.
QJsonArray linesOf(const TextRange& text)
{
    constexpr double lineHeight = 1.2; // of the letters' size
    QJsonArray lines;
    const int paragraphs = text.paragraphCount();
    for (int paragraph = 0; paragraph < paragraphs; ++paragraph) {
        const TextRange whole = text.paragraph(paragraph + 1);
        const int count = whole.lineCount();
        for (int number = 1; number <= count; ++number) {
            const TextRange line = whole.line(number);
            QRectF bounds = boundsOf(withoutBlankEnds(line));
            // With letters of 20 points, a line from 60 to 100 gets its top at 100 − 1.2 × 20 =
            // 76. setTop() leaves the bottom where it is, and a top that is lower already stays.
            if (const double size = line.font().size(); size > 0)
                bounds.setTop(std::max(bounds.top(), bounds.bottom() - lineHeight * size));
            QJsonObject one = told(bounds);
            one.insert("text", line.text());
            one.insert("paragraph", paragraph);
            lines.append(one);
        }
    }
    return lines;
}

void addBounds(const ShapeRange& shapes, QJsonArray& list)
{
    for (Shape* shape : shapes) {
        QRectF bounds;
        QJsonArray lines;
        // A group has no entry of its own; its members go into the same flat list, however deep
        // they are nested.
        if (shape->type() == ShapeType::Group) {
            addBounds(shape->groupItems(), list);
            continue;
        }
        if (Table* table = shape->table()) {
            // The rows must fit before the size is read. That size is in EMU, while the shape's
            // place is in points, hence the division.
            table->fitRows();
            bounds = {QPointF(shape->left(), shape->top()), table->size() / emuPerPoint};
        } else if (shape->hasTextFrame() == TriTrue && shape->textFrame().hasText() == TriTrue) {
            bounds = boundsOf(withoutBlankEnds(shape->textFrame().textRange()));
            lines = linesOf(shape->textFrame().textRange());
        } else {
            continue;
        }
        QJsonObject one = told(bounds);
        one.insert("id", shape->id());
        one.insert("lines", lines);
        list.append(one);
    }
}

Answer paint(const QByteArray& deck, int width, const QJsonArray& wanted)
{
    QString why;
    const std::unique_ptr<_Presentation> presentation = _Presentation::open(deck, {}, &why);
    if (!presentation)
        return failure(why);
    const double height =
        std::round(width * double(presentation->pageSetup().height()) / presentation->pageSetup().width());
    // Asked as "not within" so that a height of NaN, from a page without any size, is refused too.
    // The product is computed in double, so it can't overflow an int. At 960 × 540 the limit
    // allows 517 slides.
    if (width < 1 || width > longestSide || !(height >= 1 && height <= longestSide) ||
        width * height * presentation->slides().count() > mostPixels)
        return failure(QStringLiteral("pictures of that size can't be made"));
    QVector<int> positions;
    for (const QJsonValue position : wanted)
        positions.append(position.toInt());

    Answer answer;
    QJsonArray slides;
    for (_Slide* slide : wanted.isEmpty() ? presentation->slides().range() : presentation->slides().range(positions)) {
        const QImage picture = drawing::paintSlide(*slide, QSize(width, int(height)));
        if (picture.isNull())
            return failure(QStringLiteral("a slide can't be painted"));
        // This format has four bytes a pixel, so its rows need no padding and runPainter() can
        // write the bytes as they lie in memory.
        answer.pictures.push_back(picture.convertToFormat(QImage::Format_RGB32));
        QJsonArray bounds;
        addBounds(slide->shapes().range(), bounds); // after the picture: it makes rows grow
        slides.append(QJsonObject{{"bounds", bounds}});
    }
    drawing::forgetPaintedSlides();
    answer.head = {{"width", width}, {"height", height}, {"slides", slides}};
    return answer;
}

} // namespace

int runPainter()
{
    char line[longestLine];
    while (std::fgets(line, sizeof line, stdin)) {
        const QJsonObject request = QJsonDocument::fromJson(line).object();
        // A size that is missing or no number becomes −1 and ends the program: without it, nothing
        // tells where the deck stops and the next request starts.
        const int size = request[QLatin1String("size")].toInt(-1);
        if (size < 0 || size > largestDeck)
            return 1;
        QByteArray deck(size, Qt::Uninitialized);
        if (std::fread(deck.data(), 1, size_t(size), stdin) != size_t(size))
            return 1;

        Answer answer =
            paint(deck, request[QLatin1String("width")].toInt(), request[QLatin1String("slides")].toArray());
        QJsonObject families;
        for (const QJsonValue face : request[QLatin1String("faces")].toArray())
            families.insert(face.toString(), text::familyFor(face.toString(), text::Script::Latin));
        answer.head.insert(QLatin1String("families"), families);
        // Compact JSON has no line breaks, so the one that puts() adds marks where the pixels
        // begin.
        std::puts(QJsonDocument(answer.head).toJson(QJsonDocument::Compact).constData());
        for (const QImage& picture : answer.pictures)
            std::fwrite(picture.constBits(), 1, size_t(picture.sizeInBytes()), stdout);
        // The other side needs the whole answer while this one already waits for the next request,
        // so nothing may stay in the buffer.
        if (std::fflush(stdout) != 0)
            return 1;
    }
    return 0;
}
