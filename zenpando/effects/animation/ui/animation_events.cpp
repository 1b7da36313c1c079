/*
 * Builds the usage events of the animation tab and sends them from a sample of sessions. An
 * event's own fields are set first, postAnimationTabEvent adds those common to the tab, and
 * postSampledAnimationEvent decides about sending. The draws are kept in statics, so a session
 * sends its events or drops them as a whole.
 */
#include "zenpando/effects/animation/ui/animation_events.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/settings.h"

#include <QMap>
#include <QRandomGenerator>

#include <optional>

namespace
{

constexpr int UserRegistry = 3;

// Machines for tests say how many of them report.
std::optional<EventSampling> levelOfTestMachine()
{
    QString text;
    // Without the value the result is empty and the caller's level holds. With it, "mid" gives
    // OneInHundred, and a text that isn't in the map gives Always.
    if (failed(_ovo_RegQueryValue(UserRegistry, QStringLiteral("TestVersion"), text)))
        return {};
    static const QMap<QString, EventSampling> levels{{QStringLiteral("large"), EventSampling::OneInTen},
                                                     {QStringLiteral("mid"), EventSampling::OneInHundred},
                                                     {QStringLiteral("low"), EventSampling::OneInThousand}};
    return levels.value(text, EventSampling::Always);
}

bool draw(int oneIn)
{
    // bounded(10) yields 0 to 9, and only 9 wins: one chance in ten. Where collecting is disabled,
    // nothing is drawn and the answer is false.
    return !ovrt::product::isDisableGlobalInfocollect(true) && QRandomGenerator::global()->bounded(oneIn) == oneIn - 1;
}

} // namespace

bool isAnimationTabEventSampled(EventSampling level)
{
    // All four are settled at the first call, whatever level it asks for; later changes to the
    // registry or to the collecting switch don't count until the next start. The draws are
    // independent: a winner at one in a thousand may lose at one in ten.
    static const std::optional<EventSampling> given = levelOfTestMachine();
    static const bool isOneInTen = draw(10);
    static const bool isOneInHundred = draw(100);
    static const bool isOneInThousand = draw(1000);
    // The level of a test machine replaces the one the caller asked for.
    switch (given.value_or(level)) {
    case EventSampling::Always:
        return true;
    case EventSampling::OneInTen:
        return isOneInTen;
    case EventSampling::OneInHundred:
        return isOneInHundred;
    case EventSampling::OneInThousand:
        return isOneInThousand;
    }
    return false;
}

void postSampledAnimationEvent(const QString& name, EventArgs& args)
{
    // The collector is fetched only for a sampled session, and it may still be null.
    KDcInfoC* collector = isAnimationTabEventSampled(EventSampling::OneInThousand) ? KDcInfoC::instance() : nullptr;
    if (!collector)
        return;
    // Written into the caller's own arguments, which is why the functions below pass a local
    // object.
    args.insert(QStringLiteral("workboard"), QStringLiteral("pando"));
    collector->postGeneralEvent(name, args);
}

void postAnimationTabEvent(const QString& name, EventArgs& args)
{
    args.insert(QStringLiteral("page_name"), QStringLiteral("animation_tab"));
    args.insert(QStringLiteral("func_entry"), QStringLiteral("tab"));
    args.insert(QStringLiteral("klm"), QStringLiteral("animation.animation_tab.0.0"));
    postSampledAnimationEvent(name, args);
}

void postGalleryDisplayEvent()
{
    EventArgs args{{QStringLiteral("element_name"), QStringLiteral("smartanimation")},
                   {QStringLiteral("element_type"), QStringLiteral("resource")}};
    postAnimationTabEvent(QStringLiteral("tob_pando_animation_display"), args);
}

void postDeleteClickEvent()
{
    EventArgs args{{QStringLiteral("element_name"), QStringLiteral("deleteanimation")},
                   {QStringLiteral("element_type"), QStringLiteral("button")}};
    postAnimationTabEvent(QStringLiteral("tob_pando_animation_click"), args);
}
