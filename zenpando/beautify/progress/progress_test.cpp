/*
 * Drives the toast, the apply button and the progress dialog as real widgets under a host fixture.
 * The helpers read what a user would see: the names of visible parts, and texts that fit without
 * overlap. Transitions and closing take time, so the tests wait for a condition before they go on.
 * Service replies are set per path, and the requests seen there are counted.
 */
#include "host/runtime/folders.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kskin.h"
#include "host/testing/hostfixture.h"
#include "zenpando/beautify/progress/kxbeautifyapplybutton.h"
#include "zenpando/beautify/progress/kxbeautifyprogresswidget.h"
#include "zenpando/beautify/progress/kxbeautifytoastwidget.h"
#include "zenpando/core/moduleresources.h"
#include "zenpando/online/standin_test.h"

#include <QKeyEvent>

using enum KxBeautifyToastWidget::BeautifyStatus;

namespace
{

const QString LookPath = "/proxy/client-mall/api/mall/list_btn_config";

// A look fetched by one button is remembered for later ones, so the constructor clears that store
// to keep the tests independent.
class Progress : public HostFixture
{
protected:
    Progress() { forgetApplyButtonLooks(); }

    // A QPointer, because the toast deletes itself when closed and tests wait for it to turn null.
    QPointer<KxBeautifyToastWidget> shownToast(const ToastOptions& options = {})
    {
        auto* toast = new KxBeautifyToastWidget(&window(), options);
        toast->show();
        return toast;
    }
};

// Names come in the order of creation, not by place in the row. Widgets without an object name,
// such as the warning icon, are left out.
QString shownParts(const QWidget& widget)
{
    QStringList names;
    for (const QWidget* child : widget.findChildren<QWidget*>())
        if (child->isVisible() && !child->objectName().isEmpty())
            names << child->objectName();
    return names.join(' ');
}

void click(QWidget& widget, const char* name)
{
    widget.findChild<QAbstractButton*>(name)->click();
}

void expectNothingCutOff(QWidget& widget)
{
    // Pending layout requests are handled first, or the geometry checked below could still be that
    // of the previous status.
    QApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    for (const QWidget* child : widget.findChildren<QWidget*>()) {
        const QString text = child->property("text").toString();
        if (!child->isVisible() || text.isEmpty())
            continue;
        EXPECT_GE(child->width(), child->fontMetrics().horizontalAdvance(text)) << qPrintable(text);
        EXPECT_TRUE(child->parentWidget()->rect().contains(child->geometry())) << qPrintable(text);
        for (const QWidget* other :
             child->parentWidget()->findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
            if (other != child && other->isVisible() && !other->isWindow())
                EXPECT_FALSE(other->geometry().intersects(child->geometry())) << qPrintable(text);
    }
}

QJsonObject lookReply(const QString& hover, const QString& icon = {})
{
    QJsonObject reply{{"fail", QJsonObject{{"btn_color", "#008000"},
                                           {"btn_color_click", "navy"},
                                           {"btn_color_hover", hover},
                                           {"fontColor", "white"},
                                           {"icon", icon},
                                           {"title", "Use it"}}}};
    // The keys wrap from the inside out, so the reply ends as data > default > default > default >
    // fail, with the look innermost.
    for (const char* key : {"default", "default", "default", "data"})
        reply = QJsonObject{{key, reply}};
    return reply;
}

} // namespace

// In the light skin in English, and in the dark one in Chinese.
class ProgressLooks : public Progress, public testing::WithParamInterface<bool>
{
protected:
    ProgressLooks()
    {
        kxApp->skin()->setDark(GetParam());
        if (!GetParam())
            return;
        ovrt::i18n::setLanguage("zh_CN");
        m_texts.emplace();
    }
    // Skin and language belong to the application, so they are put back for the tests that follow.
    ~ProgressLooks() override
    {
        kxApp->skin()->setDark(false);
        ovrt::i18n::setLanguage("en_US");
    }

private:
    std::optional<ModuleResources> m_texts;
};
INSTANTIATE_TEST_SUITE_P(Both, ProgressLooks, testing::Bool());

TEST_P(ProgressLooks, theToastShowsEachStatusWhole)
{
    const QPointer toast = shownToast();
    QPoint centre = toast->geometry().center();
    const std::pair<BeautifyStatus, const char*> cases[] = {{Applying, "Text Stop"},
                                                            {Finished, "Text Cancel Apply Change"},
                                                            {Failed, "Text Retry Close"},
                                                            {NoResult, "Text Close"}};
    // The centre must hold while the width changes. After each case a press and a move drag the
    // toast by (-20, 30), and the next case expects the shifted centre, not the first one.
    for (const auto& [status, parts] : cases) {
        toast->setBeautifyStatus(status);
        ASSERT_TRUE(waitUntil([&] { return !toast->isInTransition(); }));
        EXPECT_EQ(shownParts(*toast), parts);
        EXPECT_GE(toast->width(), toast->statusWidth(status));
        expectNothingCutOff(*toast);
        EXPECT_EQ(toast->geometry().center(), centre);
        // It stays where the user drags it.
        const QPoint grip(3, 3), way(-20, 30);
        for (const QPoint by : {QPoint(), way}) {
            const QPoint at = toast->mapToGlobal(grip) + by;
            const auto type = by.isNull() ? QEvent::MouseButtonPress : QEvent::MouseMove;
            QMouseEvent event(type, grip, at, Qt::LeftButton, Qt::LeftButton, {});
            QApplication::sendEvent(toast, &event);
        }
        centre += way;
    }

    // Eighty letters need more than the 300 pixels asked for at usual font sizes, so the toast has
    // to outgrow the given width.
    toast->applyStatusStyle(QString(80, 'w'), false, 300);
    EXPECT_EQ(shownParts(*toast), "Text Close");
    expectNothingCutOff(*toast);
    click(*toast, "Close");
    EXPECT_TRUE(waitUntil([&] { return !toast; }));
}

TEST_F(Progress, keysDoWhatTheButtonsSayAndChangesWaitForTheTransition)
{
    const QPointer toast = shownToast({.closeDirectly = false});
    toast->setDefaultCloseBtnVisible(true); // which has no name, and no key
    int stops = 0;
    int closes = 0;
    QObject::connect(toast, &KxBeautifyToastWidget::sigStopClicked, [&] { ++stops; });
    int cancels = 0;
    int applies = 0;
    QObject::connect(toast, &KxBeautifyToastWidget::sigCloseClicked, [&] { ++closes; });
    QObject::connect(toast, &KxBeautifyToastWidget::sigCancelClicked, [&] { ++cancels; });
    QObject::connect(toast, &KxBeautifyToastWidget::sigApplyClicked, [&] { ++applies; });
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, {});
    QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, {});
    // The toast is still in Applying, so this Escape is the one that counts as a stop.
    QApplication::sendEvent(toast, &escape);

    toast->setBeautifyStatus(Finished);
    // Dropped, as the transition to Finished is running. The Escape after it must neither stop nor
    // cancel, so `stops` stays at 1.
    toast->setBeautifyStatus(Failed);
    EXPECT_TRUE(toast->isFinished());
    QApplication::sendEvent(toast, &escape);
    EXPECT_EQ(stops, 1);

    ASSERT_TRUE(waitUntil([&] { return !toast->isInTransition(); }));
    EXPECT_EQ(cancels, 0);
    QApplication::sendEvent(toast, &enter);
    EXPECT_EQ(applies, 1);
    QApplication::sendEvent(toast, &escape);
    EXPECT_EQ(cancels, 1);

    toast->setBeautifyStatus(Failed);
    // Escape clicks Close, and the direct click makes two. With `closeDirectly` off both just
    // emit, so the toast stays visible.
    QApplication::sendEvent(toast, &escape);
    click(*toast, "Close");
    EXPECT_EQ(closes, 2);
    EXPECT_TRUE(toast->isVisible());
}

TEST_F(Progress, aPressOnAnotherWindowNudgesTheToast)
{
    const QPointer toast = shownToast();
    const QPoint place = toast->pos();
    // The fourth word carries the window that was pressed; it differs from the toast's own, which
    // is what sets off the nudge.
    quint32 press[8] = {4, 0, 0, quint32(window().winId())};
    toast->nativeEventFilter("xcb_generic_event_t", press, nullptr);
    // The nudge was created after the transition, so it is the last animation among the direct
    // children. At 200 ms its first move is complete.
    QPointer nudge = toast->findChildren<QAbstractAnimation*>(QString(), Qt::FindDirectChildrenOnly).last();
    nudge->setCurrentTime(200);
    EXPECT_GT(toast->x(), place.x() + 100);
    ASSERT_TRUE(waitUntil([&] { return !nudge; }));
    EXPECT_EQ(toast->pos(), place);
}

TEST_F(Progress, theApplyButtonTakesADeliveredLookOnce)
{
    const auto askedButton = [&] {
        auto* button = new KxBeautifyApplyButton({}, &window());
        button->hide();
        button->requestLookConfig();
        idle();
        return button;
    };
    EXPECT_EQ(askedButton()->text(), "Apply"); // the service has no look

    // One bad colour discards the whole look, its title included, so the button keeps "Apply".
    bend(LookPath, {{"body", lookReply("no colour")}});
    EXPECT_EQ(askedButton()->text(), "Apply");

    // The file has the name that ends the icon URL below once the query is cut: go.svg.
    writeFile(ovrt::dirs::zavuriData() + "/zenpando/icon/go.svg", readFile(":/icons/stop.svg"));
    bend(LookPath, {{"body", lookReply("teal", "https://icons.example/a/go.svg?v=2")}});
    KxBeautifyApplyButton* button = askedButton();
    EXPECT_EQ(button->text(), "Use it");
    EXPECT_FALSE(button->icon().isNull());
    EXPECT_EQ(button->grab().toImage().pixelColor(4, 4), QColor("#008000"));

    // The fourth button gets the remembered look without asking. The three requests are those of
    // the earlier buttons, so the two without a usable look were not remembered.
    EXPECT_EQ(askedButton()->text(), "Use it");
    EXPECT_EQ(seen(LookPath).size(), 3);
    for (const char* url : {"https://a.example/..", "https://a.example/", "https://a.example/..%5Cx.png"})
        EXPECT_EQ(KxBeautifyApplyButton::iconCachePath(url), "") << url;
}

TEST_P(ProgressLooks, theDialogRetriesFailedPagesAndThenCloses)
{
    const QPointer dialog = new KxBeautifyProgressWidget("New slides", 120, &window());
    dialog->show();
    dialog->setPercent(99);
    // 99 percent of 120 pages is 118.8, cut to 118. One failure and one success account for the
    // remaining two, and Retry appears.
    EXPECT_EQ(dialog->currentPage(), 118);
    expectNothingCutOff(*dialog);
    dialog->onPageFailed();
    dialog->onPageSucceeded();
    ASSERT_TRUE(waitUntil([&] { return shownParts(*dialog) == "Retry"; }));
    expectNothingCutOff(*dialog);

    QObject::connect(dialog, &KxBeautifyProgressWidget::sigRetryClicked, [&] {
        // The retry covers just the failed page, so a single success completes it and the dialog
        // closes.
        EXPECT_EQ(dialog->totalPages(), 1);
        dialog->onPageSucceeded();
    });
    click(*dialog, "Retry");
    EXPECT_TRUE(waitUntil([&] { return !dialog; }));
}
