// The settings of the pane of themes: whether it opens by itself, and in which form the themes are shown.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/web/pomra/kxpomratpsettingwidget.h"

class KxThemeSettingsWidgetBase : public pomra::KxPomraTpSettingWidget
{
    Q_OBJECT

public:
    explicit KxThemeSettingsWidgetBase(QWidget* parent);
};

class KxThemeSettingsWidget : public KxThemeSettingsWidgetBase
{
    Q_OBJECT

public:
    explicit KxThemeSettingsWidget(QWidget* parent);
};

// That of the special edition.
class KxThemeMoreWidget : public pomra::KxPomraTpSettingWidget
{
    Q_OBJECT

public:
    explicit KxThemeMoreWidget(QWidget* parent);

signals:
    void feedBackBtnClicked();
};

class KxThemeSettingsCommand : public KCommand
{
    Q_OBJECT

public:
    using KCommand::KCommand;

    QWidget* createExtendedWidget(QWidget* parent) override { return new KxThemeSettingsWidget(parent); }
};
