// Paints a cover. Nothing of it grows or shrinks with the video: its parts are so many pixels large.
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"

#include "zenpando/effects/mediacover/cover_tags.h"
#include "zenpando/effects/mediacover/play_buttons.h"

#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kquarxstyle.h"

#include <QApplication>
#include <QFontMetricsF>
#include <QPainter>

namespace
{

constexpr double margin = 10; // pixels, to the edges of the video
constexpr int usualGap = 10;  // pixels, between button and caption
constexpr int usualFontSize = 18;
constexpr double pixelsPerPoint = 96.0 / 72;

// Where the button stands. A hidden one is a point in the middle.
struct ButtonBox {
    QPointF middle;
    QSizeF size;
};

QString rectangleText(const QRectF& place)
{
    const auto number = [](double value) { return QString::number(int(value)); };
    return QStringList{number(place.left()), number(place.top()), number(place.width()), number(place.height())}.join('*');
}

int numberIn(const QString& text, int otherwise)
{
    bool ok = false;
    const int number = text.toInt(&ok);
    return ok ? number : otherwise;
}

class CoverPainter
{
public:
    CoverPainter(Shape& video, QPainter& painter, const QRectF& place, const CoverView& view)
        : m_tags(video.tags())
        , m_painter(painter)
        , m_place(place)
        , m_pixel(view.isEdited ? view.pixel * KQUARXStyle::dpi() : view.pixel)
        , m_isEdited(view.isEdited)
    {
    }

    void paint()
    {
        paintTint();
        const bool hasButton = m_tags.value(CoverTag::hasButton) != "0"; // a cover that nobody has styled has one
        const ButtonBox button = hasButton ? paintButton() : ButtonBox{m_place.center(), {}};
        if (m_tags.value(CoverTag::hasText) == "1")
            paintCaption(button);
    }

private:
    void paintTint()
    {
        const QString digits = m_tags.value(CoverTag::color);
        if (digits.size() != 6)
            return;
        bool isNumber = false;
        const uint rgb = digits.toUInt(&isNumber, 16);
        m_painter.save();
        m_painter.setOpacity(m_painter.opacity() * qBound(0.0, m_tags.value(CoverTag::opacity).toDouble(), 1.0));
        m_painter.fillRect(m_place, isNumber ? QColor(QRgb(rgb)) : QColor(Qt::white));
        m_painter.restore();
    }

    ButtonBox paintButton()
    {
        const QImage image = playButton(m_tags.value(CoverTag::buttonName));
        const double fineness = qMax(1.0, std::round(image.dotsPerMeterX() * 0.0254 / 96)); // else large screens blur it
        const QSizeF size = QSizeF(image.size()) / fineness * m_pixel;
        const QPointF middle = middleOfButton(m_tags.value(CoverTag::buttonPlace), size);
        const QRectF place(middle - QPointF(size.width() / 2, size.height() / 2), size);
        m_tags.add(CoverTag::paintedButton, rectangleText(place));
        m_painter.save();
        m_painter.setRenderHint(QPainter::SmoothPixmapTransform);
        const QLineF across = m_painter.combinedTransform().map(QLineF(place.topLeft(), place.topRight()));
        const int dots = qMax(1, qRound(across.length())); // small pictures of slides would show every second line of it
        m_painter.drawImage(place, dots < image.width() ? image.scaledToWidth(dots, Qt::SmoothTransformation) : image);
        m_painter.restore();
        return {middle, size};
    }

    QPointF middleOfButton(const QString& code, const QSizeF& size) const
    {
        static const QStringList codes{"lt", "ct", "rt", "cr", "lb", "cb", "rb"};
        if (!codes.contains(code))
            return m_place.center();
        const double across = margin * m_pixel + size.width() / 2;
        const double down = margin * m_pixel + size.height() / 2;
        const double x = code.contains('l')   ? m_place.left() + across
                         : code.contains('r') ? m_place.right() - across
                                              : m_place.center().x();
        const double y = code.contains('t')   ? m_place.top() + down
                         : code.contains('b') ? m_place.bottom() - down
                                              : m_place.center().y();
        return {std::trunc(x), std::trunc(y)};
    }

    void paintCaption(const ButtonBox& button)
    {
        QString text = m_tags.value(CoverTag::text).simplified();
        if (text.isEmpty() && m_isEdited)
            text = ovrt::kCachedTr("KxBeautifyMediaCover", "请输入封面文字内容");
        if (text.isEmpty())
            return;
        const bool isBesideButton = m_tags.value(CoverTag::textAnchor) == "btn";
        const double space =
            m_pixel * (isBesideButton ? numberIn(m_tags.value(CoverTag::gapToButton), usualGap) : margin);

        QFont font = QApplication::font();
        const QString size = m_tags.value(CoverTag::fontSize);
        const int points = size.isEmpty() ? usualFontSize : numberIn(size, 0);
        font.setPixelSize(qMax(1, int((points > 0 ? points : usualFontSize) * pixelsPerPoint * m_pixel)));
        const QFontMetricsF metrics(font);
        const double height = metrics.height();
        const QString side = isBesideButton ? m_tags.value(CoverTag::sideOfButton) : QString();
        const double room = qMin(m_place.width() - 2 * space, isBesideButton ? roomBeside(side, button, space) : 1e9);
        const double width = qMin(room, std::ceil(metrics.horizontalAdvance(text)));
        if (width <= 0)
            return;
        const QPointF corner = isBesideButton
                                   ? besideButton(side, button, {width, height}, space)
                                   : inVideo(m_tags.value(CoverTag::placeInVideo), {width, height}, space);
        const QRectF place(corner, QSizeF(width, height));
        m_tags.add(CoverTag::paintedText, rectangleText(place));

        m_painter.save();
        m_painter.setFont(font);
        m_painter.setPen(Qt::white);
        m_painter.drawText(QPointF(place.left(), place.top() + metrics.ascent()),
                           metrics.elidedText(text, Qt::ElideRight, width + 1)); // always one line
        m_painter.restore();
    }

    // Up to the edge of the video.
    double roomBeside(const QString& side, const ButtonBox& button, double gap) const
    {
        const double left = button.middle.x() - m_place.left() - margin * m_pixel;
        const double right = m_place.right() - margin * m_pixel - button.middle.x();
        const double taken = button.size.width() / 2 + gap;
        return side == "l" ? left - taken : side == "r" ? right - taken : 2 * qMin(left, right);
    }

    QPointF besideButton(const QString& side, const ButtonBox& button, const QSizeF& text, double gap) const
    {
        const double left = button.middle.x() - text.width() / 2;
        const double top = button.middle.y() - text.height() / 2;
        const double across = button.size.width() / 2 + gap;
        const double down = button.size.height() / 2 + gap;
        if (side == "t")
            return {left, button.middle.y() - down - text.height()};
        if (side == "l")
            return {button.middle.x() - across - text.width(), top};
        if (side == "r")
            return {button.middle.x() + across, top};
        return {left, button.middle.y() + down};
    }

    QPointF inVideo(const QString& code, const QSizeF& text, double space) const
    {
        const double middle = m_place.center().x() - text.width() / 2;
        if (code == "c")
            return {middle, m_place.center().y() - text.height() / 2};
        const double x = code == "lt" || code == "lb" ? m_place.left() + space
                         : code == "rt"               ? m_place.right() - space - text.width()
                                                      : middle;
        const bool isAtTop = code == "lt" || code == "ct" || code == "rt";
        return {x, isAtTop ? m_place.top() + space : m_place.bottom() - space - text.height()};
    }

    Tags& m_tags;
    QPainter& m_painter;
    const QRectF m_place;
    const double m_pixel;
    const bool m_isEdited;
};

} // namespace

HRESULT KxBeautifyMediaCover::paintCover(Shape* video, QPainter* painter, const QRectF& place, const CoverView& view)
{
    if (!video || !painter || place.width() < 0 || place.height() < 0)
        return E_FAIL;
    CoverPainter(*video, *painter, place, view).paint();
    return S_OK;
}
