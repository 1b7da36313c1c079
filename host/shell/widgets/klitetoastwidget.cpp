#include "host/shell/widgets/klitetoastwidget.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QBoxLayout>
#include <QPropertyAnimation>
#include <QTimer>

namespace
{

constexpr int Margin = 16;

QString signOf(int kind)
{
    switch (kind) {
    case KLiteToastWidget::Warning:
        return QStringLiteral("!");
    case KLiteToastWidget::Success:
        return QString(QChar(0x2713));
    default:
        return QStringLiteral("i");
    }
}

} // namespace

KLiteToastWidget::KLiteToastWidget(QWidget* parent)
    : KLiteWidget(parent)
    , m_sign(new KLiteLabel(this))
    , m_text(new KLiteLabel(this))
    , m_operation(new KLiteButton(this))
{
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus);
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setAttribute(Qt::WA_TranslucentBackground);
    applyThemeClass(QStringLiteral("KLiteToastWidget"));
    m_text->setTextFormat(Qt::PlainText);
    QFont bold = m_sign->font();
    bold.setBold(true);
    m_sign->setFont(bold);
    setMessageType(Information);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(scaled(Margin), scaled(10), scaled(Margin), scaled(10));
    row->setSpacing(scaled(8));
    row->addWidget(m_sign);
    row->addWidget(m_text);
    row->addWidget(m_operation);
    m_operation->setSizeType(KLiteButton::Small);
    m_operation->hide();
    connect(m_operation, &QAbstractButton::clicked, this, &KLiteToastWidget::operationClicked);
}

void KLiteToastWidget::setOperationButton(const QString& text)
{
    m_operation->setText(text);
    m_operation->setProperty("qtspyName", text);
    m_operation->setVisible(!text.isEmpty());
}

void KLiteToastWidget::setMessageType(int kind)
{
    m_sign->setText(signOf(kind));
}

void KLiteToastWidget::setText(const QString& text)
{
    m_text->setText(text);
}

void KLiteToastWidget::setDurations(int showUp, int stay, int showOff)
{
    m_showUp = showUp;
    m_stay = stay;
    m_showOff = showOff;
}

void KLiteToastWidget::show(QWidget* over, Qt::Alignment alignment, const QPoint& offset)
{
    adjustSize();
    const QRect area(over->mapToGlobal(QPoint(0, 0)), over->size());
    QRect place(QPoint(), size());
    place.moveCenter(area.center());
    if (alignment & Qt::AlignLeft)
        place.moveLeft(area.left());
    if (alignment & Qt::AlignRight)
        place.moveRight(area.right());
    if (alignment & Qt::AlignTop)
        place.moveTop(area.top());
    if (alignment & Qt::AlignBottom)
        place.moveBottom(area.bottom());
    move(place.topLeft() + QPoint(scaled(offset.x()), scaled(offset.y())));

    setWindowOpacity(0);
    KLiteWidget::show();
    fade(1, m_showUp, [this] {
        QTimer::singleShot(m_stay, this, [this] {
            emit aboutToHide();
            fade(0, m_showOff, [this] { close(); });
        });
    });
}

void KLiteToastWidget::fade(double to, int ms, const std::function<void()>& then)
{
    auto* animation = new QPropertyAnimation(this, "windowOpacity", this);
    animation->setEndValue(to);
    animation->setDuration(ms);
    connect(animation, &QAbstractAnimation::finished, this, then);
    animation->start(QAbstractAnimation::DeleteWhenStopped);
}
