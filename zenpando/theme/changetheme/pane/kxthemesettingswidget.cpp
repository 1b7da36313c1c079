/*
 * Builds the panels in which the user sets whether the pane opens by itself and in which form the
 * themes appear. Each control takes its state from the stored setting when the panel is built and
 * writes back on a click. The regular panel adds the choice of form to the base's switch; the
 * other panel has that choice and a feedback button, but no switch.
 */
#include "zenpando/theme/changetheme/pane/kxthemesettingswidget.h"

#include "host/addons/kpomracore.h"
#include "host/base/events.h"
#include "host/shell/widgets/klitebutton.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/oneclick/collectdcinfo.h"
#include "zenpando/theme/template/template_units.h"

using pomra::KxPomraTpSettingsBtn;
using pomra::KxPomraTpSettingsSeperator;

namespace
{

// The choice closes the popup around the panel.
void addFormButton(QWidget& panel, const QString& text, ThemeWidgetType type)
{
    auto* button = new KxPomraTpSettingsBtn(text, KxPomraTpSettingsBtn::CheckMark, &panel);
    button->setChecked(changeThemeWidgetType() == type);
    panel.layout()->addWidget(button);
    QObject::connect(button, &QAbstractButton::clicked, &panel, [&panel, type] {
        // Without a store the choice is not saved, but the popup still closes.
        if (ChangeThemeSettingsStore* store = changeThemeSettingsStore())
            store->setWidgetType(currentThemePaneApi(), type);
        // Sent to the parent of the panel, so the panel has to be made as a child of the popup
        // that should close.
        KCommonEvent done;
        sendPropagatedEvent(panel.parentWidget(), &done, false);
    });
}

} // namespace

KxThemeSettingsWidgetBase::KxThemeSettingsWidgetBase(QWidget* parent)
    : KxPomraTpSettingWidget(parent)
{
    auto* button = new KxPomraTpSettingsBtn(tr("allow auto switch"), KxPomraTpSettingsBtn::Switch, this);
    // Off when there is no core. KxChangeThemeParentJsApi::getAutoDisplayData() reads the same
    // option for the page.
    button->setChecked(getPomraCore() && getPomraCore()->userOption(ThemePaneCommandName));
    layout()->addWidget(button);
    connect(button, &QAbstractButton::clicked, this, [](bool isOn) {
        if (IKPomraCore* core = getPomraCore())
            core->setUserOption(ThemePaneCommandName, isOn);
        slide_theme::CollectDcInfo::collectTopbarFilter(isOn, slide_theme::isTitleUnit(),
                                                        changeThemeWidgetType() == ThemeInPane);
    });
}

KxThemeSettingsWidget::KxThemeSettingsWidget(QWidget* parent)
    : KxThemeSettingsWidgetBase(parent)
{
    // The base constructor has already added its switch, so these rows come below it.
    layout()->addWidget(new KxPomraTpSettingsSeperator(this));
    addFormButton(*this, tr("set default mode popup"), ThemeInWindow);
    addFormButton(*this, tr("set default mode task pane"), ThemeInPane);
}

KxThemeMoreWidget::KxThemeMoreWidget(QWidget* parent)
    : KxPomraTpSettingWidget(parent)
{
    layout()->addWidget(new KLiteLabel(tr("Setting"), this));
    addFormButton(*this, tr("Set default mode popup"), ThemeInWindow);
    addFormButton(*this, tr("Set default mode task pane"), ThemeInPane);
    layout()->addWidget(new KxPomraTpSettingsSeperator(this));
    auto* feedback = new KLiteButton(QStringLiteral("Feedback"), this);
    layout()->addWidget(feedback);
    // Only passed on: KxThemeShowWidgetCommandVy, which owns the popup, closes it and opens the
    // feedback page.
    connect(feedback, &QAbstractButton::clicked, this, &KxThemeMoreWidget::feedBackBtnClicked);
}
