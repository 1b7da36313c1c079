// Paints a cover. Nothing of it grows or shrinks with the video: its parts are so many pixels large.
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"

#include "zenpando/effects/mediacover/cover_tags.h"
#include "zenpando/effects/mediacover/play_buttons.h"

#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <QApplication>
#include <QFontMetricsF>
#include <QPainter>

namespace
{

constexpr double margin = 10; // pixels, to the edges of the video
constexpr int usualGap = 10;  // pixels, between button and caption
constexpr int usualFontSize = 18;
// A point is 1/72 inch and a pixel 1/96, so the usual 18 points make 24 pixels before m_pixel
// scales them.
constexpr double pixelsPerPoint = 96.0 / 72;

// Where the button stands. A hidden one is a point in the middle.
struct ButtonBox {
    QPointF middle;
    QSizeF size;
};

// Fractions are cut off, not rounded: a place at 10.9, 20 that measures 48 by 48 becomes
// "10*20*48*48".
QString rectangleText(const QRectF& place)
{
    const auto number = [](double value) { return QString::number(int(value)); };
    return QStringList{number(place.left()), number(place.top()), number(place.width()), number(place.height())}.join(
        '*');
}

// Text that is empty, is no whole number or doesn't fit an int gives the other value: "12" is 12,
// "12px" is not. Negative numbers pass.
int numberIn(const QString& text, int otherwise)
{
    bool ok = false;
    const int number = text.toInt(&ok);
    return ok ? number : otherwise;
}

// Made for a single painting. It refers to the tags and the painter instead of owning them, so it
// must not outlive either. Besides drawing, it writes the places of button and caption into the
// tags of the video.
class CoverPainter
{
public:
    // While the video is edited, the scale of the screen counts too: a view pixel of 0.5 at a
    // dpi() of 2 gives an m_pixel of 1. Sizes and distances are multiplied by m_pixel when used,
    // so a new one needs that as well.
    CoverPainter(Shape& video, QPainter& painter, const QRectF& place, const CoverView& view)
        : m_tags(video.tags())
        , m_painter(painter)
        , m_place(place)
        , m_pixel(view.isEdited ? view.pixel * KQUARXStyle::dpi() : view.pixel)
        , m_isEdited(view.isEdited)
    {
    }

    // The order matters: the tint comes first, or it would cover the button, and the button comes
    // before the caption, which may be placed by the box of the button. A hidden button still
    // gives a box, so such a caption then stands one gap away from the middle of the video.
    void paint()
    {
        paintTint();
        const bool hasButton = m_tags.value(CoverTag::hasButton) != "0"; // a cover that nobody has styled has one
        const ButtonBox button = hasButton ? drawPlayButton() : ButtonBox{m_place.center(), {}};
        if (m_tags.value(CoverTag::hasText) != "1")
            return;
        if (m_tags.value(CoverTag::textAnchor) == "btn")
            drawCaptionBesideButton(caption(), m_tags.value(CoverTag::sideOfButton), button);
        else
            drawCaptionInVideo(caption(), m_tags.value(CoverTag::placeInVideo));
    }

private:
    // Only a colour of six characters makes a tint; if they are no hexadecimal number, it is
    // white. The opacity is multiplied with that of the painter, so a tag of "0.4" under a painter
    // at 0.5 gives 0.2. Text that is no number counts as 0, and the tint is invisible.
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

    ButtonBox drawPlayButton()
    {
        // Fineness is how many dots of the image make one pixel. 7559 dots per metre are 192 per
        // inch, twice 96, so an image 96 dots wide is drawn 48 pixels wide. Coarser images, or
        // those that name no resolution, count as 1 and are not enlarged.
        const QImage image = playButton(m_tags.value(CoverTag::buttonName));
        const double fineness =
            qMax(1.0, std::round(image.dotsPerMeterX() * 0.0254 / 96)); // else large screens blur it
        const QSizeF size = QSizeF(image.size()) / fineness * m_pixel;
        const QPointF middle = middleOfButton(m_tags.value(CoverTag::buttonPlace), size);
        const QRectF place(middle - QPointF(size.width() / 2, size.height() / 2), size);
        // The place is noted in the coordinates of the painter, before its transformation, as the
        // caption's is.
        m_tags.add(CoverTag::paintedButton, rectangleText(place));
        m_painter.save();
        m_painter.setRenderHint(QPainter::SmoothPixmapTransform);
        // The length of the mapped edge, not a difference of x, is measured, so that it is also
        // right on a rotated video. If the edge covers 20 dots of the device and the image has 96,
        // the image is first reduced smoothly to 20; one that is small enough is drawn as it is.
        const QLineF across = m_painter.combinedTransform().map(QLineF(place.topLeft(), place.topRight()));
        const int dots =
            qMax(1, qRound(across.length())); // small pictures of slides would show every second line of it
        m_painter.drawImage(place, dots < image.width() ? image.scaledToWidth(dots, Qt::SmoothTransformation) : image);
        m_painter.restore();
        return {middle, size};
    }

    // The letters of a listed code are read one by one: 'l' or 'r' picks the side, 't' or 'b' the
    // height, and whatever is left open is centred. In a video 400 wide that starts at 0, 0, with
    // a button of 48 and an m_pixel of 1, "rt" gives x = 400 - (10 + 24) = 366 and y = 34. An
    // empty or unlisted code means the exact centre, which is not cut to whole numbers.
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

    struct Caption {
        QString text;
        QFont font;
        QSizeF size; // of the whole line

        // As much of the line as there is room for; without any the caption doesn't show.
        QSizeF within(double room) const { return {qMax(0.0, qMin(room, size.width())), size.height()}; }
    };

    // Empty when the user has written none, and nobody is there to be asked for one.
    Caption caption() const
    {
        Caption caption;
        // Line breaks and runs of blanks become single blanks, since the caption is one line. Text
        // of nothing but blanks thus counts as empty.
        caption.text = m_tags.value(CoverTag::text).simplified();
        if (caption.text.isEmpty() && m_isEdited)
            caption.text = ovrt::kCachedTr("KxBeautifyMediaCover", "请输入封面文字内容");
        const QString size = m_tags.value(CoverTag::fontSize);
        // No size, an unreadable one and one of zero or less all lead to the usual size. "20" with
        // an m_pixel of 1 gives int(26.67) = 26 pixels. At least 1 is kept, because QFont doesn't
        // accept a pixel size of 0, which a tiny view could give.
        const int points = size.isEmpty() ? usualFontSize : numberIn(size, 0);
        caption.font = QApplication::font();
        caption.font.setPixelSize(qMax(1, int((points > 0 ? points : usualFontSize) * pixelsPerPoint * m_pixel)));
        const QFontMetricsF metrics(caption.font);
        caption.size = {std::ceil(metrics.horizontalAdvance(caption.text)), metrics.height()};
        return caption;
    }

    // Expects a place already limited by Caption::within. Where no room is left, it returns before
    // the tag is written, so the tag gets only places of captions that were drawn.
    void drawCaption(const Caption& caption, const QRectF& place)
    {
        if (place.width() <= 0)
            return;
        m_tags.add(CoverTag::paintedText, rectangleText(place));
        const QFontMetricsF metrics(caption.font);
        // The extra unit keeps rounding from shortening a line that just fits.
        const QString line = metrics.elidedText(caption.text, Qt::ElideRight, place.width() + 1);
        // drawText takes the start of the baseline, not the upper corner, hence the ascent.
        const QPointF start(place.left(), place.top() + metrics.ascent());
        m_painter.save();
        m_painter.setFont(caption.font);
        if (!m_tags.contains(CoverTag::color)) { // nothing dims the poster below the letters
            // Half-transparent black copies, moved by about a pixel each way, give the letters an
            // edge that keeps them readable on a bright poster. They must come before the white
            // line, which lies on top.
            m_painter.setPen(QColor(0, 0, 0, 110));
            for (const QPointF& way : {QPointF(0, 1), QPointF(1, 0), QPointF(0, -1), QPointF(-1, 0), QPointF(1, 1.5)})
                m_painter.drawText(start + way * m_pixel, line);
        }
        m_painter.setPen(Qt::white);
        m_painter.drawText(start, line);
        m_painter.restore();
    }

    void drawCaptionBesideButton(const Caption& caption, const QString& side, const ButtonBox& button)
    {
        const double gap = m_pixel * numberIn(m_tags.value(CoverTag::gapToButton), usualGap);
        const double across = button.size.width() / 2 + gap;
        const double down = button.size.height() / 2 + gap;
        // To the edges of the video.
        const double left = button.middle.x() - m_place.left() - margin * m_pixel;
        const double right = m_place.right() - margin * m_pixel - button.middle.x();
        // Beside the button there is room from its edge to the margin: in a video 400 wide with a
        // button of 48 in the middle, a gap of 10 and an m_pixel of 1, that is 190 - 34 = 156.
        // Above or below, the caption is centred on the button, so the nearer edge limits both
        // halves: 2 * 190 = 380.
        const double room = side == "l" ? left - across : side == "r" ? right - across : 2 * qMin(left, right);
        const QSizeF size = caption.within(qMin(room, m_place.width() - 2 * gap));

        // Below the button is the place for any side other than "t", "l" and "r".
        QPointF corner(button.middle.x() - size.width() / 2, button.middle.y() + down);
        if (side == "t")
            corner.setY(button.middle.y() - down - size.height());
        else if (side == "l")
            corner = {button.middle.x() - across - size.width(), button.middle.y() - size.height() / 2};
        else if (side == "r")
            corner = {button.middle.x() + across, button.middle.y() - size.height() / 2};
        drawCaption(caption, {corner, size});
    }

    void drawCaptionInVideo(const Caption& caption, const QString& code)
    {
        const double space = margin * m_pixel;
        const QSizeF size = caption.within(m_place.width() - 2 * space);
        // Starts at the middle of the bottom, and the codes move it from there: "lb" only to the
        // left, "ct" only up, "lt" both. An unknown code leaves it where it is.
        QPointF corner(m_place.center().x() - size.width() / 2, m_place.bottom() - space - size.height());
        if (code == "lt" || code == "lb")
            corner.setX(m_place.left() + space);
        else if (code == "rt")
            corner.setX(m_place.right() - space - size.width());
        if (code == "lt" || code == "ct" || code == "rt")
            corner.setY(m_place.top() + space);
        else if (code == "c")
            corner.setY(m_place.center().y() - size.height() / 2);
        drawCaption(caption, {corner, size});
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
    // An empty place is let through, a negative one is not. S_OK doesn't tell whether anything was
    // drawn.
    if (!video || !painter || place.width() < 0 || place.height() < 0)
        return E_FAIL;
    CoverPainter(*video, *painter, place, view).paint();
    return S_OK;
}
