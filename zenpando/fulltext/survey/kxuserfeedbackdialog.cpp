/*
 * Shows a small frameless window that asks for one to five stars, with an optional message and
 * contact, and thanks the user afterwards. Header, main page and thanks page share one layout;
 * send() swaps the pages, starts a countdown that closes the window and emits the answer. The star
 * row reports its score by a signal, which governs the send button. The window shows itself from
 * its constructor and deletes itself when closed, so whoever creates it connects to sendData
 * straight away and does not delete it.
 */
#include "zenpando/fulltext/survey/kxuserfeedbackdialog.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/klitewidget.h"
#include "host/shell/widgets/ktextedit.h"
#include "host/shell/widgets/skinned.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>
#include <QPushButton>
#include <QVBoxLayout>

#include <cmath>

namespace
{

constexpr int starCount = 5;
constexpr int frameWidth = 320;
// Used to test whether the parent has room and to place the window. It does not bound the window's
// height, which follows from the layout.
constexpr int leastHeight = 260;
constexpr int longestMessage = 800;
constexpr int longestContact = 50;
constexpr int starSide = 32;

// These numbers go out unchanged in the answer as "source", so renumbering them changes what the
// service receives.
enum Source { AfterFinishing = 1, AfterQuitting = 2 };

// The first colour for the dark skin.
QColor colorOf(const QColor& dark, const QColor& light)
{
    return KDrawHelper::isDarkSkin() ? dark : light;
}

QLabel* makeLabel(const QString& text, int size, const QColor& color, QWidget* parent)
{
    auto* label = new QLabel(text, parent);
    QFont font = label->font();
    font.setPixelSize(scaled(size));
    label->setFont(font);
    label->setWordWrap(true);
    QPalette palette = label->palette();
    palette.setColor(QPalette::WindowText, color);
    label->setPalette(palette);
    return label;
}

// Builds a closed star from ten corners that lie by turns on an outer and an inner circle. The
// number of points comes from starCount too, so changing the number of stars in the row also
// changes their shape.
QPainterPath starIn(const QRectF& box)
{
    constexpr double innerShare = 0.48;
    QPolygonF points;
    for (int corner = 0; corner < 2 * starCount; ++corner) {
        // Corner 0 is at -90 degrees, which is the top because y grows downwards; the others
        // follow in steps of 36 degrees. In a box 28 wide the even corners lie 14 from the centre
        // and the odd ones 6.72.
        const double angle = corner * M_PI / starCount - M_PI / 2;
        const double reach = box.width() / 2 * (corner % 2 == 0 ? 1 : innerShare);
        points << box.center() + QPointF(std::cos(angle), std::sin(angle)) * reach;
    }
    QPainterPath path;
    path.addPolygon(points);
    path.closeSubpath();
    return path;
}

QString buttonStyle(const QColor& normal, const QColor& hover, const QColor& pressed, const QColor& disabled,
                    const QColor& text)
{
    // The first arg call fills %1 to %5 with the colours together. The single calls after it then
    // take the lowest number left: 4 goes to both places of %6, radius and vertical padding, and
    // 12 to %7.
    return QStringLiteral("QPushButton{background:%1;color:%5;border:none;border-radius:%6px;padding:%6px %7px;}"
                          "QPushButton:hover{background:%2;}QPushButton:pressed{background:%3;}"
                          "QPushButton:disabled{background:%4;}")
        .arg(normal.name(), hover.name(), pressed.name(), disabled.name(), text.name())
        .arg(scaled(4))
        .arg(scaled(12));
}

} // namespace

KxIconListWidget::KxIconListWidget(QWidget* parent)
    : QWidget(parent)
{
    // Without tracking, move events come only while a button is held, and the stars would not
    // light up under a passing mouse.
    setMouseTracking(true);
    setFocusPolicy(Qt::TabFocus);
    setFixedHeight(scaled(starSide + 4));
    setAccessibleName(QStringLiteral("score"));
}

// Gives the star under a point, from 1, or 0 outside the widget. At a width of 272, x = 54 gives 1
// + 270 / 272 = 1, x = 55 gives 1 + 275 / 272 = 2, and the last column, 271, gives 5.
int KxIconListWidget::starAt(const QPoint& point) const
{
    return rect().contains(point) ? std::min(starCount, 1 + point.x() * starCount / std::max(1, width())) : 0;
}

// Changes only what is drawn. The lit stars follow the mouse, while m_score keeps the choice made
// by click or key.
void KxIconListWidget::light(int stars)
{
    m_lit = stars;
    update();
}

// Sets choice and display together. The signal goes out even if the score is the same as before.
void KxIconListWidget::setScore(int score)
{
    m_score = score;
    light(score);
    emit scoreChanged(score);
}

void KxIconListWidget::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    // A star stands in the middle of its fifth of the width, the same division starAt uses, so a
    // click anywhere in a cell hits the star drawn there. At a width of 272 the centres are at
    // 27.2, 81.6 and so on.
    const double cell = double(width()) / starCount, side = scaled(starSide);
    for (int star = 1; star <= starCount; ++star) {
        const QRectF box((star - 0.5) * cell - side / 2, (height() - side) / 2, side, side);
        const QColor line = star <= m_lit ? QColor(255, 176, 32) : colorOf({122, 122, 122}, {178, 186, 200});
        painter.setPen(QPen(line, scaled(1.5)));
        painter.setBrush(star <= m_lit ? QBrush(line) : QBrush(Qt::NoBrush));
        // The box is drawn in by 2 on each side to leave room for the outline, which reaches
        // beyond the path by half the pen's width.
        painter.drawPath(starIn(box.adjusted(2, 2, -2, -2)));
    }
    if (hasFocus()) {
        painter.setPen(QPen(colorOf({122, 122, 122}, {178, 186, 200}), 1, Qt::DotLine));
        painter.setBrush(Qt::NoBrush);
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
    }
}

void KxIconListWidget::mousePressEvent(QMouseEvent* event)
{
    if (const int star = starAt(event->pos()); event->button() == Qt::LeftButton && star > 0)
        setScore(star == m_score ? 0 : star);
}

void KxIconListWidget::mouseMoveEvent(QMouseEvent* event)
{
    // While a button is held, moves are reported outside the widget too; starAt then gives 0 and
    // no star is lit.
    light(starAt(event->pos()));
}

void KxIconListWidget::leaveEvent(QEvent*)
{
    // Drops the preview under the mouse and shows the chosen score again.
    light(m_score);
}

void KxIconListWidget::keyPressEvent(QKeyEvent* event)
{
    // The key codes of the digits follow one another, so Key_4 - Key_0 is 4.
    if (event->key() >= Qt::Key_1 && event->key() <= Qt::Key_5)
        setScore(event->key() - Qt::Key_0);
    else if (event->key() == Qt::Key_Right || event->key() == Qt::Key_Left)
        setScore(std::clamp(m_score + (event->key() == Qt::Key_Right ? 1 : -1), 1, starCount));
    else
        QWidget::keyPressEvent(event);
}

KxUserFeedBackDialog::KxUserFeedBackDialog(QWidget* parent, bool quitCase)
    : QWidget(parent, Qt::Dialog | Qt::FramelessWindowHint)
    , m_quitCase(quitCase)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setWindowModality(Qt::WindowModal);
    const QSize least(scaled(frameWidth), scaled(leastHeight));
    // Without a parent, or with one smaller than the window, no question is shown and no pages are
    // made. Deletion waits for the event loop, so the creator can still connect to the object
    // after the constructor returns.
    if (!parent || parent->width() < least.width() || parent->height() < least.height()) {
        deleteLater();
        return;
    }
    new KLiteShadowBorder(this, this);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(scaled(24), scaled(18), scaled(24), scaled(24));
    layout->setSizeConstraint(QLayout::SetFixedSize); // the window grows with its pages
    layout->addWidget(makeHeader());
    layout->addWidget(m_mainPage = makeMainPage());
    layout->addWidget(m_thanksPage = makeThanksPage());
    // Hidden before the window is shown. A hidden page takes no room in the layout, so the window
    // fits the main page alone.
    m_thanksPage->hide();
    // Centres by the least size, not by the size the layout arrives at. With the parent's centre
    // at (800, 500) and no scaling, the top left corner is (640, 370).
    move(parent->mapToGlobal(parent->rect().center()) - QPoint(least.width() / 2, least.height() / 2));
    show();
}

QWidget* KxUserFeedBackDialog::makeHeader()
{
    auto* header = new QWidget(this);
    // 48 is the sum of the left and right margins of 24 in the window's layout. The fixed width of
    // 272 that remains sets the width of the pages too.
    header->setFixedWidth(scaled(frameWidth - 48));
    auto* row = new QHBoxLayout(header);
    row->setContentsMargins(0, 0, 0, 0);
    const QString title = m_quitCase ? tr("small survey") : tr("beautify finished");
    setWindowTitle(title);
    row->addWidget(makeLabel(title, 20, colorOf({244, 244, 244}, {12, 15, 23}), header), 1);
    auto* close = new KLiteCloseButton(header);
    connect(close, &QAbstractButton::clicked, this, &QWidget::close);
    row->addWidget(close, 0, Qt::AlignTop);
    return header;
}

QWidget* KxUserFeedBackDialog::makeMainPage()
{
    auto* page = new QWidget(this);
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins(0, scaled(12), 0, 0);
    const QString question = m_quitCase ? tr("are you satisfied with fulltext beautify just now")
                                        : tr("are you satisfied with fulltext beautify");
    layout->addWidget(makeLabel(question, 14, colorOf({169, 169, 169}, {68, 78, 99}), page));

    auto* ends = new QHBoxLayout;
    ends->setContentsMargins(0, scaled(16), 0, 0);
    const QColor quiet = colorOf({150, 150, 150}, {105, 115, 134});
    QLabel* best = makeLabel(tr("satisfaction"), 12, quiet, page);
    best->setAlignment(Qt::AlignRight);
    ends->addWidget(makeLabel(tr("dissatisfaction"), 12, quiet, page));
    ends->addWidget(best);
    layout->addLayout(ends);
    layout->addWidget(m_stars = new KxIconListWidget(page));

    auto* write = new QPushButton(tr("feedback"), page);
    write->setCheckable(true);
    write->setStyleSheet(buttonStyle(colorOf({66, 66, 67}, {242, 244, 247}), colorOf({99, 100, 102}, {222, 227, 232}),
                                     colorOf({123, 126, 130}, {231, 235, 239}), Qt::gray,
                                     colorOf({223, 223, 223}, {51, 56, 64})));
    layout->addWidget(write, 0, Qt::AlignLeft);
    layout->addWidget(m_writePage = makeWritePage());
    m_writePage->hide();
    // Folding the page away keeps its text and its tick, and send() reads them whether the page is
    // open or not.
    connect(write, &QPushButton::toggled, m_writePage, &QWidget::setVisible);

    m_sendButton = new QPushButton(tr("ok"), page);
    m_sendButton->setEnabled(false);
    m_sendButton->setMinimumSize(scaled(80), scaled(30));
    m_sendButton->setStyleSheet(
        buttonStyle(colorOf({190, 86, 52}, {212, 79, 35}), colorOf({205, 98, 62}, {226, 92, 48}),
                    colorOf({167, 75, 45}, {190, 66, 26}), colorOf({110, 84, 76}, {224, 170, 152}), Qt::white));
    connect(m_stars, &KxIconListWidget::scoreChanged, m_sendButton,
            [this](int score) { m_sendButton->setEnabled(score); });
    connect(m_sendButton, &QPushButton::clicked, this, &KxUserFeedBackDialog::send);
    layout->addSpacing(scaled(8));
    layout->addWidget(m_sendButton, 0, Qt::AlignRight);
    return page;
}

QWidget* KxUserFeedBackDialog::makeWritePage()
{
    auto* page = new QWidget(this);
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins(0, scaled(8), 0, 0);
    // Adds a text field to the page and returns it. Height is given before scaling; most limits
    // the length of the text.
    const auto addField = [&](const QString& placeholder, int height, int most) {
        auto* field = new KTextEdit(page);
        field->setPlaceholderText(placeholder);
        field->setMaxTextCount(most);
        field->setFixedHeight(scaled(height));
        layout->addWidget(field);
        return field;
    };
    m_message = addField(tr("click here to write"), 116, longestMessage);
    m_contact = addField(tr("phone"), 32, longestContact);
    auto* row = new QHBoxLayout;
    m_agreeBox = new QCheckBox(page);
    // A QCheckBox does not wrap its own text, so a label beside it carries the sentence. The box
    // therefore gets the text as its accessible name as well.
    QLabel* note = makeLabel(tr("upload documents and log files to improve product functions and provide you with "
                                "better services"),
                             12, colorOf({169, 169, 169}, {68, 78, 99}), page);
    note->setBuddy(m_agreeBox);
    m_agreeBox->setAccessibleName(note->text());
    row->addWidget(m_agreeBox, 0, Qt::AlignTop);
    row->addWidget(note, 1);
    layout->addLayout(row);
    return page;
}

QWidget* KxUserFeedBackDialog::makeThanksPage()
{
    auto* page = new QWidget(this);
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins(0, scaled(40), 0, scaled(48));
    const auto addLine = [&](const QString& text, int size, const QColor& color) {
        QLabel* label = makeLabel(text, size, color, page);
        label->setAlignment(Qt::AlignCenter);
        layout->addWidget(label);
        return label;
    };
    addLine(QStringLiteral("✓"), 40, QColor(46, 160, 90));
    addLine(tr("thank you feedback"), 14, colorOf({224, 224, 224}, {38, 46, 62}));
    m_countdownLabel = addLine(QStringLiteral("%1S").arg(m_secondsLeft), 12, colorOf({158, 158, 159}, {105, 115, 134}));
    return page;
}

void KxUserFeedBackDialog::send()
{
    // A running timer means the answer has been sent already, so a second call does not send it
    // twice or restart the countdown.
    if (m_stars->score() == 0 || m_timer.isActive())
        return;
    m_mainPage->hide();
    m_thanksPage->show();
    connect(&m_timer, &QTimer::timeout, this, &KxUserFeedBackDialog::countDown);
    m_timer.start(std::chrono::seconds(1));
    // Emitted after the thanks are up and the timer runs, so the user does not wait for the
    // request and sees the thanks whatever becomes of it. The tick for uploading travels apart
    // from the answer, since the receiver decides by it which ids to add.
    emit sendData(m_agreeBox->isChecked(), {{"score", m_stars->score()},
                                            {"msg", m_message->toPlainText()},
                                            {"contact", m_contact->toPlainText()},
                                            {"source", m_quitCase ? AfterQuitting : AfterFinishing}});
}

void KxUserFeedBackDialog::countDown()
{
    // If the count starts at 3, the label goes from 3S to 2S and 1S, and the third tick closes the
    // window; 0S is never shown.
    if (--m_secondsLeft == 0) {
        m_timer.stop();
        close();
        return;
    }
    m_countdownLabel->setText(QStringLiteral("%1S").arg(m_secondsLeft));
}

void KxUserFeedBackDialog::keyPressEvent(QKeyEvent* event)
{
    // A plain QWidget does not close on Escape as a QDialog does. Deletion on close is deferred,
    // so the call to the base class afterwards still has a live object.
    if (event->key() == Qt::Key_Escape)
        close();
    QWidget::keyPressEvent(event);
}

void KxUserFeedBackDialog::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), colorOf({50, 50, 51}, Qt::white));
    painter.setPen(colorOf({111, 111, 111}, {223, 224, 226}));
    // A one pixel pen draws the right and bottom edges one pixel beyond the rectangle, so without
    // the -1 they would fall outside the window.
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}
