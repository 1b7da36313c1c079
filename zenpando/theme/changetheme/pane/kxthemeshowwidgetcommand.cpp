/*
 * Builds the buttons in the header of the pane and reports clicks on them. followTab() stores a
 * title and a function name for the current tab, and the feedback and report methods use them
 * later. Switching to the dialog is only signalled from here; the pane's command connects that
 * signal to the page. The second command class puts feedback and settings into a popup behind one
 * button.
 */
#include "zenpando/theme/changetheme/pane/kxthemeshowwidgetcommand.h"

#include "host/runtime/kdcinfoc.h"
#include "host/shell/commandbutton.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pane/kxchangethemeparentjsapi.h"
#include "zenpando/theme/changetheme/pane/kxthemesettingswidget.h"
#include "zenpando/web/utils/browser.h"

#include <QDateTime>
#include <QHBoxLayout>

namespace
{

// The layout is set here because addButton() reaches it through header.layout().
QWidget* makeHeader(QWidget* parent)
{
    auto* header = new QWidget(parent);
    auto* row = new QHBoxLayout(header);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(scaled(4));
    return header;
}

KToolButton* addButton(QWidget& header, const char* icon, const QString& tip)
{
    auto* button = new KToolButton(&header);
    button->setProperty("qtspyName", icon);
    button->setToolTip(tip);
    // Holds the bare pointer and reads it again at each change of skin, so the name must outlive
    // the button; the callers pass string literals.
    const auto takeIcon = [button, icon] { button->setIcon(KDrawHelper::loadIcon(QLatin1String(icon))); };
    QObject::connect(kxApp->skin(), &KSkin::skinChanged, button, takeIcon);
    takeIcon();
    header.layout()->addWidget(button);
    return button;
}

void postClick(QHash<QString, QString> fields)
{
    // Inserted last, so on a shared key these values replace the caller's. Without a collector
    // nothing is sent.
    fields.insert({{"is_login", isUserSignedIn() ? "true" : "false"},
                   {"func_version", KDcInfoCDetail::getVersion()},
                   {"element_type", "button"},
                   {"component", "pando"},
                   {"event_time", QDateTime::currentDateTime().toString("yyyy-MM-dd HH:mm:ss")}});
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(QStringLiteral("pomra_changetheme_click"), fields);
}

void postFontTabFeedbackClick()
{
    postClick({{"first_entry", "sidebar"},
               {"second_entry", "task_unifyfont"},
               {"module_name", "task_nav_bar"},
               {"element_name", "feedback"},
               {"pre_klm", "pomra_changetheme.classpage.0.0[0]"},
               {"KLM", "pomra_changetheme.unifyfont_taskpane_my.task_nav_bar.feedback[button]"},
               {"func", "pomra_changetheme"},
               {"second_func", "unifyfont"},
               {"page_name", "unifyfont_taskpane_my"}});
}

} // namespace

QWidget* KxThemeShowWidgetCommand::createPocketWidget(QWidget* parent)
{
    QWidget* header = makeHeader(parent);
    connect(addButton(*header, "tpresource_feedback", tr("feedback question")), &QAbstractButton::clicked, this,
            &KxThemeShowWidgetCommand::onFeedbackClicked);
    m_switchButton = addSwitchButton(*header);
    // followTab() shows it again for themes and colours and keeps it hidden for fonts.
    m_switchButton->hide(); // until the page has told its tab
    return header;
}

KToolButton* KxThemeShowWidgetCommand::addSwitchButton(QWidget& header)
{
    KToolButton* button = addButton(header, "tpresource_popup", tr("switch to dialog"));
    connect(button, &QAbstractButton::clicked, this, [this] {
        emit showWidget();
        postThemePaneClick(QStringLiteral("switch_windows"));
    });
    return button;
}

// The lists follow the order of ThemePaneTab. Tab 1 gives the title of the colours and "aicolor";
// tab 2 gives an empty function, which onFeedbackClicked() takes as the sign of the fonts' tab. A
// number outside the lists leaves title and function as they were.
void KxThemeShowWidgetCommand::followTab(int tab)
{
    if (m_switchButton)
        m_switchButton->setVisible(tab != FontsTab);
    const QStringList titles{tr("changeTheme"), tr("changeColor"), tr("changeFont")};
    const QStringList functions{"theme", "aicolor", ""};
    m_title = titles.value(tab, m_title);
    m_function = functions.value(tab, m_function);
}

void KxThemeShowWidgetCommand::onFeedbackClicked()
{
    openFeedbackPage(m_title);
    if (m_function.isEmpty())
        postFontTabFeedbackClick();
    else
        postThemePaneClick(QStringLiteral("feedback"));
}

// "feedback" becomes "pomra_changetheme.aicolor_taskpane_recommend.task_nav_bar.feedback[button]".
// The page name is the same for each tab, so "function" is what tells them apart.
void KxThemeShowWidgetCommand::postThemePaneClick(const QString& element) const
{
    postClick({{"element_name", element},
               {"KLM", "pomra_changetheme.aicolor_taskpane_recommend.task_nav_bar." + element + "[button]"},
               {"page_name", "aicolor_taskpane_recommend"},
               {"function", m_function}});
}

QWidget* KxThemeShowWidgetCommandVy::createPocketWidget(QWidget* parent)
{
    QWidget* header = makeHeader(parent);
    KToolButton* more = addButton(*header, "tpresource_container", {});
    connect(more, &QAbstractButton::clicked, this, [this, more] { onContainterBtnClicked(*more); });
    // The button is not kept in m_switchButton, so followTab() has no hold on it.
    addSwitchButton(*header);
    return header;
}

void KxThemeShowWidgetCommandVy::onContainterBtnClicked(KToolButton& button)
{
    auto* popup = new KPopupWidgetEx(&button);
    // A child of the popup, since the buttons for the form send their closing event to the parent
    // of the panel.
    auto* content = new KxThemeMoreWidget(popup);
    connect(content, &KxThemeMoreWidget::feedBackBtnClicked, this, [this, popup] {
        popup->close();
        openFeedbackPage(tr("changeTheme"));
        postThemePaneClick(QStringLiteral("feedback"));
    });
    connect(popup, &QObject::destroyed, content, &QObject::deleteLater);
    // Releases the button however the popup is closed. With the button as context the connection
    // ends with it, so the captured reference is not used after that.
    connect(popup, &KPopupWidget::aboutToHide, &button, [&button] { button.setDown(false); });
    popup->setContentWidget(content);
    // Pressed before the popup runs, so that it looks held down while the popup is open.
    button.setDown(true);
    popup->exec(KPopupWidget::getWidgetGlobalBottomLeftPos(button));
}
