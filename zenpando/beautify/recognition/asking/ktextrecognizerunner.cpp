#include "zenpando/beautify/recognition/asking/ktextrecognizerunner.h"

#include "zenpando/beautify/recognition/asking/shape_descriptions.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/shapepainter.h"
#include "host/drawing/theme.h"
#include "host/runtime/kxloggerlite.h"

#include <QNetworkAccessManager>
#include <QPainter>

#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace beautify_ai_recognize
{

namespace
{

QColor firstCharacterColor(const Shape& shape)
{
    const TextRange range = shape.textFrame().textRange();
    const QString words = range.text();
    const auto first = std::ranges::find_if(words, [](QChar letter) { return !letter.isSpace(); });
    if (first == words.end())
        return Qt::black;
    const drawing::Color color = range.characters(int(first - words.begin()), 1).font().color();
    return QColor(color.toRgb(shape.page().themeAgent().interpreter()));
}

QColor groundFor(const QColor& ink)
{
    constexpr double nearlyWhite = 50;
    const QColor inverse(255 - ink.red(), 255 - ink.green(), 255 - ink.blue());
    return std::hypot(inverse.red(), inverse.green(), inverse.blue()) <= nearlyWhite ? inverse : QColor(Qt::white);
}

// A text that reaches beyond the slide is brought to its corner.
QPointF offsetOf(Shape& shape)
{
    const QRectF words = shapeTextBounds(&shape);
    return QRectF(QPointF(), shape.page().size()).contains(words) ? QPointF() : words.topLeft();
}

} // namespace

KTextRecognizeRunner::KTextRecognizeRunner(QObject* parent, int timeoutMs)
    : KRecognizeRunner(parent, 0, readUploadType(), timeoutMs, textImageSize)
{
}

void KTextRecognizeRunner::start(const QString& name, QNetworkAccessManager* manager, _Presentation* presentation,
                                 Shape* shape, const QString& requestId)
{
    if (!manager || !presentation || !shape || shape->isFree())
        return answerAtOnce(RunnerResult::NothingToSend);
    m_question = {name, manager, requestId, Classifier::Outline};
    const QPointF offset = offsetOf(*shape);
    if (failed(buildTextShapeJson(shape, offset, &m_question.pages)) ||
        !deliver({renderTextFrameImage(*shape, offset)}))
        answerAtOnce(RunnerResult::NothingToSend);
}

QImage renderTextFrameImage(Shape& shape, const QPointF& offset)
{
    QImage image(textImageSize, QImage::Format_ARGB32);
    image.fill(groundFor(firstCharacterColor(shape)));
    const QSizeF page = shape.page().size();
    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);
    painter.scale(image.width() / pointsToTwips(page.width()), image.height() / pointsToTwips(page.height()));
    painter.translate(-pointsToTwips(offset.x()), -pointsToTwips(offset.y()));
    drawing::paintShapeText(painter, shape.drawing());
    painter.end();
    return image;
}

void logVisionClassifier(RunnerResult result, const QJsonDocument& reply)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"),
                            QStringLiteral("vision classifier Recognize Result %1, %2 bytes")
                                .arg(int(result))
                                .arg(reply.toJson(QJsonDocument::Compact).size()));
}

} // namespace beautify_ai_recognize
