/*
 * Builds a popup palette as a flat list of entries, lets the user pick one and reports the result
 * to a callback. The constructor reads the page's current colour into m_choice, fills the list and
 * checks the entry that matches. A click updates m_choice and closes the palette; tellAnswer,
 * queued from aboutToHide, then turns m_choice into the answer, so closing without a click takes
 * the same path with "select" false. The model and m_entries run in parallel, and an index from
 * the view is valid in both.
 */
#include "zenpando/theme/colorsfonts/colors/kxcolorselector.h"

#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/coloritems.h"
#include "host/shell/widgets/kcolorcombobox.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/web/utils/host_access.h"

namespace
{

constexpr int Columns = KColorCombobox::Columns;
// These go out as "colorPos" and don't depend on what is shown: 11 to 70 are left for theme
// colours, and the third of them is 11 + 2 = 13 even without recent ones.
constexpr int FirstRecentPosition = 1;
constexpr int FirstThemePosition = 11;
constexpr int FirstUsualPosition = 71;
constexpr int MoreColorsPosition = 81;
constexpr int ScreenColorPosition = 82;

QString worded(const char* source)
{
    return ovrt::kCachedTr("KColorCombobox", source);
}

// Pages send theme colours that were rounded on their way.
bool isNearly(const QColor& one, const QColor& other)
{
    // A difference of one per channel passes: 192 matches 191, but not 190. Alpha isn't compared.
    return qAbs(one.red() - other.red()) <= 1 && qAbs(one.green() - other.green()) <= 1 &&
           qAbs(one.blue() - other.blue()) <= 1;
}

} // namespace

void KxColorSelector::open(QWidget* parent, const QVariantMap& arguments, const Answer& answer)
{
    auto* palette = new KxColorSelector(parent, arguments, answer);
    palette->exec(palette->placeFor(arguments));
    palette->m_view->setFocus();
}

KxColorSelector::KxColorSelector(QWidget* parent, const QVariantMap& arguments, Answer answer)
    : KPopupWidget(parent)
    , m_model(new KGalleryAbstractModel(this))
    , m_answer(std::move(answer))
{
    const QString rgb = arguments.value("rgb").toString();
    m_choice.isNoFill = rgb == "transparent";
    // A missing or unreadable "rgb" leaves the colour invalid, and then matchingEntry finds
    // nothing.
    if (!m_choice.isNoFill && !rgb.isEmpty())
        m_choice.color.setNamedColor(rgb);
    m_choice.themeIndex = arguments.value("themeIndex", -1).toInt();
    m_choice.themeRow = arguments.value("themeRow", -1).toInt();

    fill(arguments.value("noFillText").toString());
    m_view = new KScrollGalleryView(*m_model, this);
    m_current = matchingEntry();
    m_view->setCheckedIndex(m_current);
    setContentWidget(m_view);
    connect(m_model, &KGalleryAbstractModel::indexClicked, this, &KxColorSelector::onIndexClicked);
    // Queued, so the popup can finish hiding before tellAnswer runs, which may start picking a
    // colour from the screen.
    connect(this, &KPopupWidget::aboutToHide, this, &KxColorSelector::tellAnswer, Qt::QueuedConnection);
    connect(this, &QObject::destroyed, m_view, &QObject::deleteLater); // a popup lets its content go
}

void KxColorSelector::add(KGalleryModelAbstractItem* item, const Entry& entry)
{
    m_entries.append(entry);
    m_model->addElement(item);
}

void KxColorSelector::addColors(const char* title, const QVector<QColor>& colors, int firstPosition,
                                const QStringList& tips)
{
    using Span = KGalleryModelAbstractItem::Span;
    if (colors.isEmpty())
        return;
    add(new KGalleryTextItem(worded(title), KGalleryTextItem::Role::Title), {Kind::Title});
    for (int at = 0; at < colors.size(); ++at)
        add(new KxColorItem(colors[at], tips.isEmpty() ? MatchColorStringName(colors[at]) : tips[at],
                            at % Columns == 0 ? Span::StartsLine : Span::InLine),
            {Kind::Color, colors[at], firstPosition + at});
}

void KxColorSelector::fill(const QString& noFillText)
{
    using Role = KGalleryTextItem::Role;
    if (!noFillText.isEmpty())
        add(new KGalleryTextItem(noFillText, Role::Action), {Kind::NoFill, {}, 0});

    KColorCombobox::updateThemeColorVector();
    QVector<QColor> themeColors;
    QStringList tips;
    for (const KThemeColorItem& item : KColorCombobox::getThemeColorVector()) {
        themeColors.append(item.shown());
        tips.append(item.name());
    }
    // With a "noFillText" the list holds one entry here, so first is 1 + 1 = 2: index 0 is no
    // fill, 1 the title, 2 the first theme colour.
    const int first = m_entries.size() + 1; // after the title
    addColors("Theme Colors", themeColors, FirstThemePosition, tips);
    for (int at = 0; at < themeColors.size(); ++at) {
        m_entries[first + at].themeIndex = KColorCombobox::getThemeColorVector()[at].color().getScheme();
        m_entries[first + at].themeRow = at / Columns;
    }

    if (const KMainWindow* window = currentMainWindow())
        addColors("Recent Colors", window->recentColors(), FirstRecentPosition);
    addColors(
        "Standard Colors",
        {"#c00000", "#ff0000", "#ffc000", "#ffff00", "#92d050", "#00b050", "#00b0f0", "#0070c0", "#002060", "#7030a0"},
        FirstUsualPosition);
    // The text is looked up with its shortcut mark, which is taken out afterwards: "&More
    // Color..." shows as "More Color...".
    add(new KGalleryTextItem(worded("&More Color...").remove('&'), Role::Action),
        {Kind::MoreColors, {}, MoreColorsPosition});
    add(new KGalleryTextItem(worded("Snapper Color(&E)").remove("(&E)"), Role::Action),
        {Kind::ScreenColor, {}, ScreenColorPosition});
}

int KxColorSelector::matchingEntry() const
{
    // The first match wins. A plain colour has to be equal, and theme entries are tried before
    // recent and standard ones. A theme colour needs its index, its row and a nearly equal colour,
    // so after a change of theme there may be no match.
    for (int index = 0; index < m_entries.size(); ++index) {
        const Entry& entry = m_entries[index];
        if (m_choice.isNoFill                                        ? entry.kind == Kind::NoFill
            : entry.kind != Kind::Color || !m_choice.color.isValid() ? false
            : m_choice.themeIndex == -1
                ? entry.color == m_choice.color
                : entry.themeIndex == m_choice.themeIndex && entry.themeRow == m_choice.themeRow &&
                      isNearly(entry.color, m_choice.color))
            return index;
    }
    return -1;
}

// Centred below the place, or above it where the screen ends.
QPoint KxColorSelector::placeFor(const QVariantMap& arguments) const
{
    const QPoint anchor(scaled(arguments.value("x").toDouble()), scaled(arguments.value("y").toDouble()));
    const QSize size = getPreferSize();
    // At scale 1, a palette 200 wide and 300 high with its anchor at 400, 700 starts at 287, 704.
    // If it doesn't fit there, it starts at 704 - 340 = 364 and ends at 664, which is 36 above the
    // anchor.
    const QPoint corner = anchor + QPoint(-size.width() / 2 - scaled(13), scaled(4));
    const QPoint below = parentWidget() ? parentWidget()->mapToGlobal(corner) : anchor;
    if (below.y() + size.height() <= getAvailScreenRect(below).bottom() + 1)
        return below;
    return below - QPoint(0, size.height() + scaled(40));
}

void KxColorSelector::onIndexClicked(int index)
{
    const Entry& entry = m_entries[index];
    m_current = index;
    if (entry.kind == Kind::Color) {
        // The page's own value goes back when it differs by rounding alone: with #c00001 given and
        // #c00000 clicked under the same themeIndex, the answer stays #c00001.
        const bool isSame = isNearly(entry.color, m_choice.color) && entry.themeIndex == m_choice.themeIndex;
        m_choice = {isSame ? m_choice.color : entry.color, entry.themeIndex, entry.themeRow, false, true};
    } else if (entry.kind == Kind::NoFill) {
        m_choice = {{}, -1, -1, true, true};
    } else if (entry.kind == Kind::MoreColors) {
        // The colour dialog takes the focus, and the palette has to outlast that. Should it be
        // destroyed meanwhile, entry and the members are gone with it, so nothing of it may be
        // touched afterwards.
        const QPointer<KxColorSelector> self = this;
        setClosesOnFocusLoss(false);
        const QColor color = kxApp->getColor(m_choice.color.isValid() ? m_choice.color : Qt::white, this);
        if (!self)
            return;
        takeOtherColor(color);
    }
    m_wantsScreenColor = entry.kind == Kind::ScreenColor;
    close();
}

void KxColorSelector::takeOtherColor(const QColor& color)
{
    if (!color.isValid())
        return;
    // Going through rgb() drops the alpha: #80ff0000 becomes #ff0000. The two -1 mark it as no
    // theme colour.
    m_choice = {QColor(color.rgb()), -1, -1, false, true};
    if (KMainWindow* window = currentMainWindow())
        window->addRecentColor(m_choice.color);
}

// The palette is out of the way by now.
void KxColorSelector::tellAnswer()
{
    if (std::exchange(m_wantsScreenColor, false))
        takeOtherColor(kxApp->getSnapperColor(parentWidget()));
    QVariantMap chosen{{"select", m_choice.isMade}, {"noFill", m_choice.isNoFill}};
    if (m_choice.isNoFill)
        chosen["rgb"] = "transparent";
    else if (m_choice.color.isValid())
        chosen["rgb"] = m_choice.color.name();
    if (m_choice.themeIndex != -1 && m_choice.themeRow != -1) {
        chosen["themeIndex"] = m_choice.themeIndex;
        chosen["themeRow"] = m_choice.themeRow;
    }
    if (m_current >= 0)
        chosen["colorPos"] = m_entries[m_current].position;
    // Emptied before the call, so a further aboutToHide can't answer twice; the local one stays
    // alive while it runs.
    if (const Answer answer = std::exchange(m_answer, {}))
        answer(chosen);
}
