#include "zenpando/web/pomra/kxpomratpsettingwidget.h"

#include "host/shell/widgets/skinned.h"

#include <QPainter>
#include <QPainterPath>

namespace pomra
{

namespace
{

constexpr double MarkWidth = 26;
constexpr double SwitchWidth = 46; // with the space around it
constexpr double RowHeight = 30;

} // namespace

KxPomraTpSettingsBtn::KxPomraTpSettingsBtn(const QString& text, Look look, QWidget* parent)
    : QAbstractButton(parent)
    , m_look(look)
{
    setText(text);
    setCheckable(true);
    setAttribute(Qt::WA_Hover);
    setFocusPolicy(Qt::TabFocus);
}

QSize KxPomraTpSettingsBtn::sizeHint() const
{
    return {fontMetrics().horizontalAdvance(text()) + scaled(MarkWidth + (m_look == Switch ? SwitchWidth : 8)),
            scaled(RowHeight)};
}

void KxPomraTpSettingsBtn::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    if (underMouse() || hasFocus())
        painter.fillPath(KDrawHelper::getBoundPath(rect(), scaled(4)), commonColor("hover"));
    painter.setPen(commonColor("text"));
    painter.drawText(rect().adjusted(scaled(MarkWidth), 0, 0, 0), Qt::AlignVCenter, text());

    const QColor accent = KDrawHelper::getColorFromTheme("CommonThemePalette", "kd-color-line-brand");
    painter.translate(m_look == Switch ? width() - scaled(SwitchWidth) : 0, height() / 2.0);
    painter.scale(KQUARXStyle::dpiScaled(1.0), KQUARXStyle::dpiScaled(1.0));
    if (m_look == Switch) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(isChecked() ? accent : commonColor("disabled"));
        painter.drawRoundedRect(QRectF(12, -8, 28, 16), 8, 8);
        painter.setBrush(commonColor("window"));
        painter.drawEllipse(QPointF(isChecked() ? 32 : 20, 0), 6, 6);
    } else if (isChecked()) {
        painter.setPen(QPen(accent, 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.drawPolyline(QPolygonF({{7, 0}, {11, 4}, {18, -4}}));
    }
}

KxPomraTpSettingsSeperator::KxPomraTpSettingsSeperator(QWidget* parent)
    : QWidget(parent)
{
    setFixedHeight(scaled(1));
}

void KxPomraTpSettingsSeperator::paintEvent(QPaintEvent*)
{
    QPainter(this).fillRect(rect(), commonColor("line"));
}

KxPomraTpSettingWidget::KxPomraTpSettingWidget(QWidget* parent)
    : QWidget(parent)
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(scaled(12), scaled(12), scaled(12), scaled(12));
    column->setSpacing(scaled(4));
}

} // namespace pomra
