/*
 * Makes the labels and buttons of a view and handles them as one. There is no list of them: each
 * operation searches the children of the view, so whatever the two make functions have added takes
 * part. Sizes come from the skin, with the constants here as fallback.
 */
#include "zenpando/theme/oneclick/toast/themetoastview.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/theme/oneclick/toast/toast_support.h"

#include <QParallelAnimationGroup>

namespace slide_theme
{

namespace
{
constexpr int RowHeight = 24;
constexpr int IconSide = 16;
} // namespace

KLiteLabel* ThemeToastView::makeLabel(const char* suffix, const QString& text)
{
    auto* label = new KLiteLabel(text, this);
    label->applyThemeClass(toastClass(suffix));
    label->setFixedHeight(toastPixels(suffix, KDrawHelper::Prop_Height, RowHeight));
    return label;
}

KLiteButton* ThemeToastView::makeButton(const char* suffix, const QString& text, const QIcon& icon)
{
    auto* button = new KLiteButton(text, this);
    // The suffix doubles as the object name, by which findChild() can reach the button.
    button->setObjectName(suffix);
    button->applyThemeClass(toastClass(suffix));
    button->setSizeType(KLiteButton::Large);
    button->setFixedHeight(toastPixels(suffix, KDrawHelper::Prop_Height, RowHeight));
    button->setIcon(icon);
    button->setIconSize({scaled(IconSide), scaled(IconSide)});
    return button;
}

void ThemeToastView::resetOpacity()
{
    // Undoes whatever a finished or broken-off fade has left.
    for (KLiteLabel* label : findChildren<KLiteLabel*>())
        label->setOpacity(1);
    for (KLiteButton* button : findChildren<KLiteButton*>())
        button->setOpacity(1);
}

void ThemeToastView::setButtonsEnabled(bool enabled)
{
    for (KLiteButton* button : findChildren<KLiteButton*>())
        button->setEnabled(enabled);
}

QAbstractAnimation* ThemeToastView::fade(double from, double to)
{
    // Owned by the view until another group takes it in. It covers the children that exist at this
    // moment.
    auto* group = new QParallelAnimationGroup(this);
    // Labels and buttons fade through different properties, so each kind needs its own loop.
    for (KLiteLabel* label : findChildren<KLiteLabel*>())
        createPropertyAnimation(label, group, "textOpacity", from, to, toastFadeTime());
    for (KLiteButton* button : findChildren<KLiteButton*>())
        createPropertyAnimation(button, group, "painterOpacity", from, to, toastFadeTime());
    return group;
}

} // namespace slide_theme
