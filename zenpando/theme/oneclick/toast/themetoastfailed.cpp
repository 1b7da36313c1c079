/*
 * Builds one row with a warning picture, a message, a retry button and a close button. It takes no
 * decision itself: both clicks go out as signals, and the owner acts on them.
 */
#include "zenpando/theme/oneclick/toast/themetoastfailed.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/theme/oneclick/toast/toast_support.h"

#include <QHBoxLayout>

namespace slide_theme
{

namespace
{
// Pixels before scaling.
constexpr int WarningSide = 16;
constexpr int BeforeRetry = 18;
constexpr int BeforeClose = 14;
constexpr int AfterClose = 4;
} // namespace

ThemeToastFailed::ThemeToastFailed(QWidget* parent)
    : ThemeToastView(parent)
{
    KLiteLabel* icon = makeLabel("Icon");
    // Replaces the fixed height that makeLabel has set.
    icon->setFixedSize(toastIconSize("Icon"));
    icon->setPixmap(QIcon(":/icons/warn.svg").pixmap(scaled(WarningSide)));
    KLiteLabel* message = makeLabel("Text", tr("Network service error, please try again later."));

    KLiteButton* retry = makeButton("Retry", tr("retry"), {});
    connect(retry, &QAbstractButton::clicked, this, &ThemeToastFailed::retryClicked);
    // When the bar calls setFocus() on this view, the focus lands on the retry button.
    setFocusProxy(retry);
    KLiteButton* close = makeButton("Close", {}, KDrawHelper::loadIcon(QStringLiteral("close")));
    close->setFixedSize(toastIconSize("Close"));
    close->setToolTip(tr("Close"));
    // The button has no text, so a screen reader needs this name.
    close->setAccessibleName(close->toolTip());
    connect(close, &QAbstractButton::clicked, this, &ThemeToastFailed::closeClicked);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, scaled(AfterClose), 0);
    row->setSpacing(0);
    row->addWidget(icon);
    // The message takes all spare width, which keeps the buttons at the right end.
    row->addWidget(message, 1);
    row->addSpacing(scaled(BeforeRetry));
    row->addWidget(retry);
    row->addSpacing(scaled(BeforeClose));
    row->addWidget(close);
}

} // namespace slide_theme
