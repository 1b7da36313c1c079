/*
 * Checks who hears a notice when filters sit on several levels, come and go inside the call,
 * destroy the source, or stand around a silent one. Filter notes each id and can then run an
 * action, through which the tests change the lists in the middle of a sending.
 */
#include "host/base/notify.h"

#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

namespace
{
struct Filter : IKCoreNotifyFilter {
    int notify(const ovoNotify& notice) override
    {
        // Noted before the action, so a filter that throws or destroys the source has still been
        // counted.
        heard.push_back(notice.id);
        if (action)
            action();
        return 1;
    }
    std::vector<unsigned> heard;
    std::function<void()> action;
};

using Ids = std::vector<unsigned>;
} // namespace

TEST(Notices, aFilterOnSeveralLevelsHearsOnce)
{
    KNotifySource application, mainWindow;
    KNotifySource documents(&application), presentation(&documents), window(&presentation);
    window.addNotifyParent(&mainWindow);
    Filter everywhere, onMainWindow;
    for (KNotifySource* source : {&window, &presentation, &documents, &application, &mainWindow})
        source->addNotifyFilter(&everywhere);
    mainWindow.addNotifyFilter(&onMainWindow);

    window.sendNotify(NotifyActivated);
    presentation.sendNotify(NotifyClosing);

    EXPECT_EQ(everywhere.heard, (Ids{NotifyActivated, NotifyClosing}));
    // The presentation doesn't stand below the main window, so its closing isn't heard there; only
    // the window has both parents.
    EXPECT_EQ(onMainWindow.heard, Ids{NotifyActivated});
}

TEST(Notices, filtersMayJoinLeaveAndDieInside)
{
    KNotifySource parent, source(&parent);
    Filter first, leaver, later, upper;
    auto dying = std::make_unique<Filter>();
    dying->action = [&] {
        source.removeNotifyFilter(dying.get());
        dying.reset();
    };
    // `first` joined first and so runs first: `leaver` is gone before its turn, and `later` joins
    // both levels too late for this notice.
    first.action = [&] {
        source.removeNotifyFilter(&leaver);
        source.addNotifyFilter(&later);
        parent.addNotifyFilter(&later);
    };
    source.addNotifyFilter(&first);
    source.addNotifyFilter(&leaver);
    source.addNotifyFilter(dying.get());
    parent.addNotifyFilter(&upper);
    upper.action = [] { throw std::runtime_error("broken listener"); };

    source.sendNotify(NotifySlideSelection);
    EXPECT_FALSE(dying);
    EXPECT_TRUE(leaver.heard.empty());
    EXPECT_TRUE(later.heard.empty());
    EXPECT_EQ(upper.heard.size(), 1u);

    source.sendNotify(NotifyShapeSelection);
    // It sits on the source and on its parent by now, yet hears the second notice once.
    EXPECT_EQ(later.heard, Ids{NotifyShapeSelection});
}

TEST(Notices, nobodyIsHandedADeadSource)
{
    KNotifySource parent;
    auto source = std::make_unique<KNotifySource>(&parent);
    Filter killer, upper;
    // The source dies in its own filter's call, so the walk must stop before it reaches the
    // parent's filter.
    killer.action = [&] { source.reset(); };
    source->addNotifyFilter(&killer);
    parent.addNotifyFilter(&upper);

    source->sendNotify(NotifyClosed);

    EXPECT_EQ(killer.heard.size(), 1u);
    EXPECT_TRUE(upper.heard.empty());
}

TEST(Notices, aHiddenPresentationIsSilentWithAllBelow)
{
    KNotifySource application, presentation(&application), selection(&presentation);
    Filter filter;
    for (KNotifySource* source : {&application, &presentation, &selection})
        source->addNotifyFilter(&filter);
    // The middle of three levels is silent. The selection's own filter hears nothing either, as
    // the whole way up is checked before the first call.
    presentation.setNotifySilent(true);

    selection.sendNotify(NotifyShapeSelection);
    presentation.sendNotify(NotifyOpened);
    EXPECT_TRUE(filter.heard.empty());
}
