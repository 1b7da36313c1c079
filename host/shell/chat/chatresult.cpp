/*
 * Shows the cards a request came back with, each painted as a picture button, above the words to
 * ask next and the buttons More, Discard and Keep. A card gets its picture by itself, out of the
 * address or over the network, and then asks for new layout and painting. Clicks go straight to
 * ChatTalk; news of a card comes back through setCardState and endCards. The state text of a card
 * decides its frame, its fading and the word across it.
 */
#include "host/shell/chat/chatresult.h"

#include "host/net/kpomranetwork.h"
#include "host/runtime/language.h"
#include "host/shell/widgets/skinned.h"

#include <QGridLayout>
#include <QPainter>
#include <QPainterPath>

namespace
{

constexpr QSize PictureSize(132, 74);
constexpr int Columns = 2;
constexpr int Space = 6;
constexpr double Radius = 4;
constexpr int TimeoutMs = 30000;

QString translated(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text);
}

QGridLayout* addGrid(QVBoxLayout& column)
{
    auto* grid = new QGridLayout;
    grid->setSpacing(scaled(Space));
    column.addLayout(grid);
    return grid;
}

} // namespace

// --- a card ---

ChatCard::ChatCard(const copilotprotocol::reply::GraphicImg& image, QWidget* parent)
    : KLiteButton(parent)
    , m_id(image.id)
{
    setCursor(Qt::PointingHandCursor);
    setFocusPolicy(Qt::TabFocus);
    setProperty("qtspyName", "card " + image.id);
    fetch(image.url);
}

ChatCard::~ChatCard()
{
    // Both callbacks hold a pointer to this card, so a request still running must not outlive it.
    // They set m_request to 0, hence anything else is a request under way.
    if (KPomraNetWork* network = m_request ? KPomraNetWork::instance() : nullptr)
        network->cancel(m_request);
}

void ChatCard::fetch(const QString& address)
{
    // Everything after the first comma is the content: "data:image/png;base64,iVBO" gives "iVBO".
    if (address.startsWith("data:"))
        return show(QByteArray::fromBase64(address.section(',', 1).toLatin1()));
    KPomraNetWork* network = KPomraNetWork::instance();
    if (!network || !address.startsWith("http"))
        return;
    m_request = network->request(
        address, {}, KPomraNetWork::Get, "chat", {},
        [this](const QByteArray& bytes) {
            m_request = 0;
            show(bytes);
        },
        [this](const ovpomraresnetwork::DownloadFailInfo&) { m_request = 0; }, TimeoutMs);
}

void ChatCard::show(const QByteArray& bytes)
{
    m_picture = QImage::fromData(bytes);
    // sizeHint follows the picture's shape, so the layout has to ask again. Bytes that are no
    // picture leave a null image and the card at its usual size.
    updateGeometry();
    update();
}

void ChatCard::setState(const QString& state)
{
    m_state = state;
    update();
}

QSize ChatCard::sizeHint() const
{
    // At a scale of 1, a picture of 1600 by 1200 gets 132 * 1200 / 1600 = 99 pixels of height
    // instead of 74.
    const QSize card(scaled(PictureSize.width()), scaled(PictureSize.height()));
    // Wholly to be seen, whatever the slides' shape.
    return m_picture.isNull() ? card : QSize(card.width(), card.width() * m_picture.height() / m_picture.width());
}

void ChatCard::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    const bool isMarked = !m_state.isEmpty() && m_state != "error";
    const bool hasWord = m_state == "start" || m_state == "error";
    const double line = KQUARXStyle::dpiScaled(isMarked || hasFocus() ? 2 : 1);
    // A pen is centred on its path, so the frame is moved in by half the line; otherwise the
    // widget's edge would cut it.
    const QRectF frame = QRectF(rect()).adjusted(line / 2, line / 2, -line / 2, -line / 2);
    const QPainterPath outline = KDrawHelper::getBoundPathF(frame, KQUARXStyle::dpiScaled(Radius));
    painter.save();
    painter.setClipPath(outline);
    painter.fillRect(rect(), m_picture.isNull() ? commonColor("hover") : Qt::white); // some are dark on nothing
    if (!m_picture.isNull()) {
        // Covers the whole card even when the layout gives it another shape than the picture's;
        // what sticks out is clipped.
        QRect place(QPoint(), m_picture.size().scaled(size(), Qt::KeepAspectRatioByExpanding));
        place.moveCenter(rect().center());
        painter.setOpacity(isEnabled() && !hasWord ? 1 : 0.45);
        painter.drawImage(place, m_picture);
    }
    painter.restore();
    if (hasWord) {
        painter.setPen(commonColor("text"));
        painter.drawText(rect(), Qt::AlignCenter, m_state == "start" ? "..." : translated("Failed"));
    }
    const QColor brand = KDrawHelper::getColorFromTheme("CommonThemePalette", "kd-color-line-brand");
    painter.setPen(QPen(isMarked || underMouse() || hasFocus() ? brand : commonColor("line"), line));
    painter.drawPath(outline);
}

// --- all of them ---

ChatResult::ChatResult(const ChatCards& cards, ChatTalk& talk, QWidget* parent)
    : QWidget(parent)
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(scaled(Space));

    QGridLayout* pictures = addGrid(*column);
    for (const copilotprotocol::reply::GraphicImg& image : cards.images) {
        auto* card = new ChatCard(image, this);
        card->setState(image.id == cards.chosen ? "end" : "");
        connect(card, &QAbstractButton::clicked, &talk, [&talk, id = image.id] { talk.choose(id); });
        // The size before appending is the card's index: the third, 2, goes to row 1, column 0.
        pictures->addWidget(card, m_cards.size() / Columns, m_cards.size() % Columns);
        m_cards.append(card);
    }

    // As many words in a row as go below the cards.
    const int room = Columns * scaled(PictureSize.width()) + scaled(Space);
    QHBoxLayout* words = nullptr;
    int left = 0;
    for (const QString& text : cards.words) {
        KLiteButton* word = addButton(text);
        connect(word, &QAbstractButton::clicked, &talk, [&talk, text] { talk.ask(text); });
        const int width = word->sizeHint().width();
        // Starts a row when the word doesn't fit. With a room of 2 * 132 + 6 = 270 and widths of
        // 100, 90 and 80, first 164 and then 68 remain, so the third word goes to a new row. A
        // word wider than the room gets a row to itself.
        if (!words || width > left) {
            words = new QHBoxLayout;
            words->setSpacing(scaled(Space));
            words->addStretch();
            column->addLayout(words);
            left = room;
        }
        words->insertWidget(words->count() - 1, word);
        left -= width + scaled(Space);
    }

    auto* row = new QHBoxLayout;
    row->setSpacing(scaled(Space));
    column->addLayout(row);
    const std::pair<const char*, void (ChatTalk::*)()> actions[] = {
        {"More", &ChatTalk::showMore}, {"Discard", &ChatTalk::discard}, {"Keep", &ChatTalk::keep}};
    for (const auto& [name, action] : actions) {
        if (cards.images.isEmpty() && action == &ChatTalk::showMore)
            continue;
        KLiteButton* button = addButton(translated(name));
        // Replaces the translated name from addButton, because endCards looks for the English
        // "Keep" and "Discard".
        button->setProperty("qtspyName", name);
        connect(button, &QAbstractButton::clicked, &talk, action);
        row->addWidget(button);
    }
    row->addStretch();
}

KLiteButton* ChatResult::addButton(const QString& text)
{
    auto* button = new KLiteButton(text, this);
    button->setSizeType(KLiteButton::Small);
    button->setFocusPolicy(Qt::TabFocus);
    button->setProperty("qtspyName", text);
    return button;
}

// The one that was applied last is marked alone.
void ChatResult::setCardState(const QString& image, const QString& state)
{
    // Only "end" clears the others: while a card is starting or has failed, the one applied before
    // keeps its mark.
    for (ChatCard* card : qAsConst(m_cards))
        if (card->id() == image)
            card->setState(state);
        else if (state == "end")
            card->setState({});
}

void ChatResult::endCards()
{
    // Cards are KLiteButtons too, so they are switched off and fade, along with More and the
    // words. The result itself stays enabled, by which ChatPane::showCards knows that it can still
    // be replaced.
    for (KLiteButton* button : findChildren<KLiteButton*>())
        if (const QString name = button->property("qtspyName").toString(); name != "Keep" && name != "Discard")
            button->setEnabled(false);
}
