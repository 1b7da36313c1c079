#include "host/shell/krbtabwidget.h"

#include "host/runtime/language.h"
#include "host/shell/commandbutton.h"
#include "host/shell/commandrows.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kquarxstyle.h"

#include <QHBoxLayout>
#include <QLabel>

namespace {

QString translated(const QString& text)
{
    return ovrt::kCachedTr("pando_pandouil", text.toUtf8(), text.toUtf8());
}

QFrame* line()
{
    auto* line = new QFrame;
    line->setFrameShape(QFrame::VLine);
    line->setFrameShadow(QFrame::Plain);
    line->setForegroundRole(QPalette::Mid);
    return line;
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
    m_tabs.append(tab);
    addTab(text);
}

KRbTabWidget::KRbTabWidget(KMainWindow& window)
    : QWidget(&window)
    , m_window(window)
    , m_tabs(new KRbSubTabBar(this))
    , m_pages(new QStackedWidget(this))
{
    m_tabs->setDrawBase(false);
    m_tabs->setExpanding(false);
    m_tabs->setFocusPolicy(Qt::NoFocus);
    m_quick = new QWidget(this);
    m_quick->setLayout(new QHBoxLayout);
    m_quick->layout()->setContentsMargins(6, 0, 12, 0);
    m_quick->layout()->setSpacing(2);

    auto* top = new QHBoxLayout;
    top->setContentsMargins(0, 4, 0, 0);
    top->addWidget(m_quick);
    top->addWidget(m_tabs);
    top->addStretch();
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(0, 0, 0, 0);
    all->setSpacing(0);
    all->addLayout(top);
    all->addWidget(m_pages);
    connect(m_tabs, &QTabBar::currentChanged, m_pages, &QStackedWidget::setCurrentIndex);
}

void KRbTabWidget::build()
{
    const int current = m_tabs->currentIndex();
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
        const QString tab = row.place.section(QLatin1Char('/'), 1, 1);
        if (!tabs.contains(tab))
            tabs.append(tab);
    }
    for (int i = 0; i < tabs.size(); ++i) {
        m_pages->addWidget(makePage(tabs[i]));
        if (i >= m_tabs->count())
            m_tabs->addTabObject(tabs[i], translated(tabs[i]));
    }
    const int shown = current >= 0 && tabs.size() > 1 && current < tabs.size() ? current : 1;
    m_tabs->setCurrentIndex(current > 0 ? shown : qMin(1, tabs.size() - 1));
    m_pages->setCurrentIndex(m_tabs->currentIndex());
}

QWidget* KRbTabWidget::makePage(const QString& tab)
{
    auto* page = new QWidget;
    auto* row = new QHBoxLayout(page);
    const int space = int(KQUARXStyle::dpiScaled(6));
    row->setContentsMargins(space, space, space, space);
    row->setSpacing(space);

    QString group;
    for (const CommandRow& entry : commandRows(QStringLiteral("ribbon/") + tab)) {
        KCommand* command = commandOf(m_window, entry);
        if (!command)
            continue;
        const QString section = entry.place.section(QLatin1Char('/'), 2, 2);
        if (!group.isEmpty() && section != group)
            row->addWidget(line());
        group = section;
        auto* button = new KToolButton;
        button->setButtonStyle(Qt::ToolButtonTextUnderIcon);
        button->setDefaultCommand(command);
        const int width = button->fontMetrics().horizontalAdvance(command->text()) + int(KQUARXStyle::dpiScaled(14));
        button->setFixedSize(qMax(int(KQUARXStyle::dpiScaled(52)), width), int(KQUARXStyle::dpiScaled(50)));
        row->addWidget(button);
    }
    row->addStretch();
    return page;
}
