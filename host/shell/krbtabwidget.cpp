/*
 * Builds the header from command rows: quick buttons and tabs on top, and below them a stack with
 * one page of button groups for each tab. build() throws away the pages and quick buttons and
 * makes them again, but keeps the tabs that exist, so tab and page must agree by index. makePage
 * turns neighbouring rows of one section into a group, and makeButton picks the kind of button for
 * a command.
 */
#include "host/shell/krbtabwidget.h"

#include "host/runtime/language.h"
#include "host/shell/commandbutton.h"
#include "host/shell/commandrows.h"
#include "host/shell/kgalleryinline.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxmultimodecommand.h"
#include "host/shell/ribbonpage.h"
#include "host/shell/widgets/skinned.h"

#include <QHBoxLayout>
#include <QPainter>

namespace
{

QString translated(const QString& text)
{
    return ovrt::kCachedTr("pando_pandouil", text.toUtf8(), text.toUtf8());
}

RibbonGroup::Size sizeOf(const CommandRow& row)
{
    return row.size == QLatin1String("icon")  ? RibbonGroup::Icon
           : row.size == QLatin1String("row") ? RibbonGroup::Row
                                              : RibbonGroup::Large;
}

KToolButton* makeButton(KCommand& command, QWidget* parent)
{
    // A proxy is looked through, since the command behind it may be a split one. The menu button
    // then gets that target as its default command, not the proxy.
    auto* proxy = qobject_cast<KProxyCommand*>(&command);
    auto* modes = qobject_cast<KxMultiModeCommand*>(proxy ? proxy->createTarget() : &command);
    if (modes && modes->isSplit()) {
        auto* button = new KMenuButton(parent);
        button->setTriggerAble(true);
        button->setDefaultCommand(modes);
        return button;
    }
    // A command may bring its own button; the plain one is the fallback.
    if (auto* own = qobject_cast<KToolButton*>(command.createPocketWidget(parent)))
        return own;
    auto* button = new KToolButton(parent);
    button->setDefaultCommand(&command);
    return button;
}

} // namespace

QObject* KRbSubTabBar::tabObject(int index) const
{
    return m_tabs.value(index);
}

void KRbSubTabBar::addTabObject(const QString& id, const QString& text)
{
    auto* tab = new QObject(this);
    tab->setProperty("id", id);
    // The object is listed before addTab, because the first tab added becomes current at once and
    // a listener of currentChanged may already ask for it.
    m_tabs.append(tab);
    addTab(text);
}

KRbTabWidget::KRbTabWidget(KMainWindow& window)
    : QWidget(&window)
    , m_window(window)
    , m_tabs(new KRbSubTabBar(this))
    , m_pages(new QStackedWidget(this))
{
    m_quick = new QWidget(this);
    m_quick->setLayout(new QHBoxLayout);
    m_quick->layout()->setContentsMargins(6, 0, 12, 0);
    m_quick->layout()->setSpacing(2);

    auto* top = new QHBoxLayout;
    top->setContentsMargins(0, 2, 0, 2);
    top->addWidget(m_quick);
    top->addWidget(m_tabs);
    top->addStretch();
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(0, 0, 0, 1);
    all->setSpacing(0);
    all->addLayout(top);
    all->addWidget(m_pages);
    connect(m_tabs, &QTabBar::currentChanged, m_pages, &QStackedWidget::setCurrentIndex);
}

void KRbTabWidget::build()
{
    // Read before anything is torn down; it is -1 on the first build, when there are no tabs.
    const int current = m_tabs->currentIndex();
    // removeWidget only takes the page out of the stack and does not delete it.
    while (QWidget* page = m_pages->widget(0)) {
        m_pages->removeWidget(page);
        page->deleteLater();
    }
    qDeleteAll(m_quick->findChildren<KToolButton*>());
    for (const CommandRow& row : commandRows(QStringLiteral("quick"))) {
        if (KCommand* command = commandOf(m_window, row)) {
            auto* button = new KToolButton(m_quick);
            button->setDefaultCommand(command);
            m_quick->layout()->addWidget(button);
        }
    }

    QStringList tabs;
    for (const CommandRow& row : commandRows(QStringLiteral("ribbon"))) {
        // The place is a path: in "ribbon/a/b", part 1 is the tab "a" and part 2 the section "b".
        // Tabs stand in the order in which the rows first name them.
        const QString tab = row.place.section(QLatin1Char('/'), 1, 1);
        if (!tabs.contains(tab))
            tabs.append(tab);
    }
    for (int i = 0; i < tabs.size(); ++i) {
        m_pages->addWidget(makePage(tabs[i]));
        // On a rebuild only surplus tabs are added: with 5 present, those from index 5 on.
        if (i >= m_tabs->count())
            m_tabs->addTabObject(tabs[i], translated(tabs[i]));
    }
    // With six tabs, a current index of 3 is kept, while -1, 0 and 7 all lead to 1. A single tab
    // gives 0.
    const int shown = current >= 0 && tabs.size() > 1 && current < tabs.size() ? current : 1;
    m_tabs->setCurrentIndex(current > 0 ? shown : qMin(1, tabs.size() - 1));
    // When the index stays the same, currentChanged is not emitted, yet the refilled stack stands
    // on its first page; so the page is set directly.
    m_pages->setCurrentIndex(m_tabs->currentIndex());
}

QWidget* KRbTabWidget::makePage(const QString& tab)
{
    auto* page = new RibbonPage;
    QString name;
    RibbonGroup* group = nullptr;
    for (const CommandRow& row : commandRows(QStringLiteral("ribbon/") + tab)) {
        KCommand* command = commandOf(m_window, row);
        if (!command)
            continue;
        const QString section = row.place.section(QLatin1Char('/'), 2, 2);
        // Only the previous section is compared, so rows of one section must be adjacent; a
        // section that comes back later gets a second group.
        if (!group || section != name) {
            if (group)
                page->add(group);
            group = new RibbonGroup(page);
            name = section;
        }
        // A gallery in a "strip" row never gets an ordinary button, even when it makes no inline
        // widget.
        if (auto* gallery = qobject_cast<KxGalleryCommand*>(command); gallery && row.size == QLatin1String("strip")) {
            if (auto* strip = qobject_cast<KGalleryInline*>(gallery->createInlineWidget(group)))
                group->setStrip(strip);
            continue;
        }
        KToolButton* button = makeButton(*command, group);
        button->setPlace(QStringLiteral("ribbon"));
        group->add(button, sizeOf(row));
    }
    // Groups are added when the next one begins, so the last is still outstanding here. It is null
    // when no row yielded a command.
    if (group)
        page->add(group);
    return page;
}

void KRbTabWidget::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    // The title colour covers everything first; the page area and the bottom line are painted over
    // it.
    painter.fillRect(rect(), commonColor("title"));
    painter.fillRect(m_pages->geometry(), commonColor("ribbon"));
    painter.fillRect(0, height() - 1, width(), 1, commonColor("line"));
}
