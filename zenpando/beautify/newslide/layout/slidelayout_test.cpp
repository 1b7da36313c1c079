/*
 * Tests the page API by calling its slots by name, as a page would, and the layout service by
 * calling changeInTurn directly. The first test sends an offered arrangement back for a preview
 * and then for the slide; the second mixes layout changes with a step of the user's own.
 */
#include "zenpando/beautify/newslide/layout/konlinechangelayoutdataservice.h"
#include "zenpando/beautify/newslide/layout/kxslidelayoutjsapi.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/core/zenpandomanager.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"

namespace
{

class SlideLayout : public WithPageApi
{
protected:
    QVariant ask(const QByteArray& slot, const QVariantMap& arguments = {})
    {
        // The callback may stay empty because the answer is read from the context as soon as the
        // slot returns; a slot that answered later would give an empty value here.
        KxWebViewJSContext context(arguments, [](const QJsonValue&) {});
        EXPECT_TRUE(QMetaObject::invokeMethod(&api, slot, Q_ARG(KxWebViewJSContext&, context)));
        return context.result().toVariant();
    }

    KxSlideLayoutJsApi api{&container};
};

} // namespace

TEST_F(SlideLayout, movesEachShapeToItsPlaceThoughTwoHaveOneId)
{
    Deck made = open(deck()
                         .slide(LayoutTitleOnly)
                         .textBox("The gardens along the river were planted in spring. They need no water until June.")
                         .picture(plainImage(Qt::darkGreen))
                         .saved());
    made.shape(1, 1).textFrame().textRange().setText("Gardens");
    Shape &text = made.shape(1, 2), &picture = made.shape(1, 3);
    text.setFrame({60, 160, 400, 120});
    picture.setFrame({520, 160, 300, 200});
    // Gives the picture the id of the text, so that only the order of the entries can tell the two
    // apart.
    ASSERT_EQ(made.tool().change([&] {
        made.presentation().journal().setAttribute(package::findNamed(picture.node(), "p:cNvPr").front(), "id",
                                                   text.id());
        return S_OK;
    }),
              S_OK);

    // The offers go back unchanged, which covers the whole way through toPage and fromPage.
    const QVariantList offers = ask("getRearrangements").toList();
    ASSERT_FALSE(offers.isEmpty());
    EXPECT_TRUE(ask("getRearrangedPreviewThumb", {{"frames", offers[0]}, {"width", 480}, {"height", 270}})
                    .toString()
                    .startsWith("data:image"));
    // Without "addSlide" the value is false, so the slide itself changes and the references to its
    // shapes show the result.
    EXPECT_TRUE(ask("rearrangeSlide", {{"frames", offers[0]}}).toBool());
    EXPECT_FALSE(text.frame().intersects(picture.frame()));
    // The picture was set to 300 by 200, so 1.5 means that it has kept its proportions.
    EXPECT_NEAR(picture.frame().width() / picture.frame().height(), 1.5, 0.01);
}

TEST_F(SlideLayout, takingTurnsLeavesTheUsersOwnStepAloneAlsoBehindOneThatChangesNothing)
{
    Deck made = open(deck().slide().textBox("Gardens").saved());
    Shape& text = made.shape(1, made.on(1).shapes().count());
    KOnlineChangeLayoutDataService& layouts = *ZenPandoManager::instance()->getOnlineChangeLayoutDataService();
    // Makes each edit a separate user step, closed with the edit's own result.
    const auto inStepOfItsOwn = [&](const std::function<HRESULT()>& edit) {
        UserStep step(made.tool(), "Step");
        return step.finish(edit());
    };
    const auto move = [&](double left) {
        return layouts.changeInTurn(made.on(1), [&] {
            return inStepOfItsOwn([&] { return text.setFrame({left, 200, 300, 60}); });
        });
    };
    const drawing::Fill own = drawing::Fill::solid(drawing::Color::fromRgb(0xFF2255FF));
    // A layout step comes first, then the user's fill, then a turn that makes no step. If the last
    // turn took back the latest step without checking whose it was, the fill would be lost.
    EXPECT_EQ(move(100), S_OK);
    EXPECT_EQ(inStepOfItsOwn([&] { return text.setFill(own); }), S_OK);
    EXPECT_EQ(layouts.changeInTurn(made.on(1), [] { return S_OK; }), S_OK);
    EXPECT_EQ(move(200), S_OK);
    EXPECT_EQ(text.fill(), own);
}
