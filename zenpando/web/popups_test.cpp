// What shows in popups outlives them.
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/testing/hostfixture.h"
#include "zenpando/web/kpomracommoncommand.h"
#include "zenpando/web/webgallery.h"

#include <QLabel>

namespace
{
class Gallery : public KxBeautifyDocumentWebGalleryRestartCommand
{
public:
    using KxBeautifyDocumentWebGalleryRestartCommand::KxBeautifyDocumentWebGalleryRestartCommand;
    void restart() override {}
    int made = 0;

protected:
    KxQuarxWebGalleryView* createGalleryView(QWidget* parent) override
    {
        ++made;
        return new KxQuarxWebGalleryView(this, parent);
    }
};

// Makes one page for all its windows, as long as that page lives.
class SharedPageCommand : public KPomraCommonCommand<KxGalleryCommand>
{
public:
    using KPomraCommonCommand::KPomraCommonCommand;
    int made = 0;
    QPointer<QWidget> page;

protected:
    QWidget* createContentWidget(QWidget* parent) override
    {
        if (!page) {
            ++made;
            page = new QLabel("page", parent);
        }
        return page;
    }
};
} // namespace

class PopupContents : public HostFixture
{
};

TEST_F(PopupContents, aHolderMovesFromPopupToPopup)
{
    KPomraCommonIndependWidget holder;
    holder.setContentWidget(new QLabel("page"));
    holder.setAutoClose(false); // a popup that loses the focus stays
    const QPointer<KPopupWidget> first = new KPopupWidget(&window());
    const QPointer<KPopupWidget> second = new KPopupWidget(&window());
    for (KPopupWidget* popup : {first.data(), second.data()}) {
        holder.attachToPopup(popup);
        popup->exec({});
        EXPECT_TRUE(holder.isVisible() && holder.window() == popup);
    }
    first->close(); // which it has left
    EXPECT_TRUE(waitUntil([&] { return !first; }));
    EXPECT_TRUE(holder.isAttached() && holder.isVisible());

    for (const QSize& size : {QSize(400, 300), QSize(100, 80)}) {
        holder.contentWidget()->setFixedSize(size);
        emit second->updateContentWidgetSize();
        EXPECT_EQ(holder.size(), size);
        EXPECT_EQ(second->size(), second->getPreferSize());
    }

    second->close();
    EXPECT_TRUE(waitUntil([&] { return !second; }));
    EXPECT_FALSE(holder.isAttached() || holder.isVisible() || holder.parent());
    EXPECT_TRUE(holder.contentWidget());
}

TEST_F(PopupContents, aGalleryShowsTheSameViewAgainAndTakesItAlong)
{
    auto gallery = std::make_unique<Gallery>(&window());
    QPointer<QWidget> view;
    for (int time = 0; time < 2; ++time) {
        KPopupWidget* popup = KPopupWidget::showCommand(*gallery, window());
        ASSERT_TRUE(popup);
        view = popup->contentWidget();
        EXPECT_TRUE(view && view->isVisible());
        popup->close();
        turn(2);
    }
    EXPECT_EQ(gallery->made, 1);

    KPopupWidget* shown = KPopupWidget::showCommand(*gallery, window());
    gallery->clearWidget();
    EXPECT_TRUE(view->isVisible());
    QMetaObject::invokeMethod(shown, "close", Qt::QueuedConnection); // as at a click
    EXPECT_TRUE(waitUntil([&] { return !view; }));
    shown = KPopupWidget::showCommand(*gallery, window());
    EXPECT_EQ(gallery->made, 2);
    view = shown->contentWidget();
    shown->close();

    gallery->setPageAddress("page");
    Gallery copy(&window());
    copy.copyProperties(*gallery); // as for a further window
    EXPECT_EQ(copy.galleryPageUrl(), "page");
    EXPECT_TRUE(view);
    gallery.reset();
    EXPECT_TRUE(waitUntil([&] { return !view; }));
}

TEST_F(PopupContents, aCommandKeepsItsPageUntilMemoryIsShort)
{
    auto command = std::make_unique<SharedPageCommand>(&window());
    const auto open = [&] { return QPointer<KPopupWidget>(KPopupWidget::showCommand(*command, window())); };
    const auto close = [&](const QPointer<KPopupWidget>& popup) {
        popup->close();
        return waitUntil([&] { return !popup; });
    };
    EXPECT_FALSE(command->createExtendedWidget(&window())) << "that is no popup";

    const QPointer<KPopupWidget> first = open();
    ASSERT_TRUE(first && command->page->isVisible());
    const QPointer<KPopupWidget> second = open(); // the page moves there
    ASSERT_TRUE(second && second->isAncestorOf(command->page));
    emit kxApp->signalReduceMemory();
    EXPECT_TRUE(command->page && command->page->isVisible());
    if (first)
        EXPECT_TRUE(close(first));
    EXPECT_TRUE(close(second));

    const QPointer<KPopupWidget> third = open();
    ASSERT_TRUE(third);
    EXPECT_TRUE(third->isAncestorOf(command->page) && command->page->isVisible()) << "an empty holder came up";
    EXPECT_EQ(command->made, 1);
    EXPECT_TRUE(close(third));
    emit kxApp->signalReduceMemory();
    EXPECT_FALSE(command->page);

    const QPointer<KPopupWidget> last = open();
    EXPECT_TRUE(last && command->page->isVisible());
    const QPointer<QWidget> page = command->page;
    command.reset();
    EXPECT_TRUE(waitUntil([&] { return !page; }));
}
