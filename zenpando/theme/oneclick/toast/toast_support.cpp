/*
 * Looks up classes, sizes and times in the skin, and builds property animations. Lengths are
 * scaled for the screen after the lookup, the fade time is not.
 */
#include "zenpando/theme/oneclick/toast/toast_support.h"

#include "host/shell/widgets/skinned.h"

#include <QAnimationGroup>
#include <QPropertyAnimation>

namespace slide_theme
{

QString joinThemeClass(const QString& base, const QString& suffix)
{
    // "Icon" gives KxBeautifyToastWidget_Icon; an empty suffix gives the bare name without an
    // underscore.
    return suffix.isEmpty() ? base : base + '_' + suffix;
}

QString toastClass(const char* suffix)
{
    return joinThemeClass(QStringLiteral("KxBeautifyToastWidget"), suffix);
}

int toastPixels(const char* suffix, const QString& entry, int otherwise)
{
    // The fallback is scaled too, so callers pass plain pixels: 24 becomes 48 at double scale.
    return scaled(KDrawHelper::getHintFromTheme(toastClass(suffix), entry, otherwise));
}

QSize toastIconSize(const char* suffix)
{
    constexpr QSize usual(24, 24);
    const QSize size = KDrawHelper::getSizeFromTheme(toastClass(suffix), usual);
    return {scaled(size.width()), scaled(size.height())};
}

int toastFadeTime()
{
    constexpr int usual = 300;
    return KDrawHelper::getHintFromTheme(toastClass(), QStringLiteral("duration"), usual);
}

void createPropertyAnimation(QObject* target, QAnimationGroup* group, const QByteArray& property, const QVariant& start,
                             const QVariant& end, int durationMs)
{
    if (!target || !group)
        return;
    // The group owns the animation, and deletes it along with itself.
    auto* animation = new QPropertyAnimation(target, property, group);
    animation->setDuration(durationMs);
    animation->setStartValue(start);
    animation->setEndValue(end);
    group->addAnimation(animation);
}

} // namespace slide_theme
