// The parts of the host at work together: an add-on, its page, the services, a document.
#include "host/addons/kpluginmanager.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/slidepainter.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kdomainmgr.h"
#include "host/shell/kcommand.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/testing/hostfixture.h"
#include "host/web/kxwebviewcontainer.h"

#include <QCryptographicHash>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QWebEnginePage>
#include <QWebEngineView>

namespace
{

// A static of the function exists from the first call until the process ends, so the folder is
// there when FirstProof hands it to its base class, before any member of its own could be.
const QTemporaryDir& installation()
{
    static const QTemporaryDir folder;
    return folder;
}

// The page answers later through a callback, so this waits until the text has come. The name goes
// into the script between single quotes as it is, so it must not hold a quote itself.
QString textOf(KxWebViewContainer& page, const QString& element)
{
    QString text;
    // Kept apart from the text, since an empty text is an answer too.
    bool done = false;
    page.getWebView()->page()->runJavaScript(QStringLiteral("document.getElementById('%1').textContent").arg(element),
                                             [&](const QVariant& value) {
                                                 text = value.toString();
                                                 done = true;
                                             });
    waitUntil([&] { return done; });
    return text;
}

// Turns a request with two callbacks into a call that waits. A failed download is noted as a
// failure of the test and yields empty bytes, which the JSON readers below turn into empty
// objects.
QByteArray send(const QString& address, int method, const QByteArray& body = {}, const QVariantMap& headers = {})
{
    QByteArray answer;
    bool done = false;
    KPomraNetWork::instance()->request(
        address, {{"header", headers}, {"data", body}}, method, "test", "1",
        [&](const QByteArray& body) {
            answer = body;
            done = true;
        },
        [&](const ovpomraresnetwork::DownloadFailInfo& why) {
            ADD_FAILURE() << address.toStdString() << ": " << why.errorMsg.toStdString();
            done = true;
        },
        20000);
    waitUntil([&] { return done; }, 25000);
    return answer;
}

// Gives the "data" object of the answer. What is no JSON, or has no such object, comes out empty
// instead of failing here, so callers have to look at the result.
QJsonObject post(const QString& path, const QJsonObject& body)
{
    const QString address = KDomainMgr::instance()->getDomainUrl("pomraapiquarx") + path;
    return QJsonDocument::fromJson(send(address, KPomraNetWork::Post, QJsonDocument(body).toJson()))
        .object()["data"]
        .toObject();
}

// Where the service keeps the slide from now on.
QString upload(_Slide& slide)
{
    const std::unique_ptr<_Presentation> single = _Presentation::create();
    SlideRange copies;
    QByteArray file;
    // The new deck has a slide of its own. The copy goes in at 0, in front of it, which makes that
    // slide number 2; its removal leaves the copy alone in the file.
    EXPECT_EQ(SlideRange({&slide}).copyTo(*single, 0, &copies), S_OK);
    EXPECT_EQ(single->slides().item(2)->remove(), S_OK);
    EXPECT_EQ(single->saveToBytes(file), S_OK);

    const QByteArray digest = QCryptographicHash::hash(file, QCryptographicHash::Md5).toHex();
    // The signature covers the same digest and name that the headers carry, joined in this order
    // with the secret at the end. The digest is of the very bytes that are sent as the body, so
    // the file must not change once it is taken.
    const QByteArray signedText = "zq-zr4-content-md5=" + digest + "zq-zr4-filename=slide.pptx" +
                                  HostConfig::instance().secret("sign.storage").toUtf8();
    const QVariantMap headers{{"zq-zr4-content-md5", digest},
                              {"zq-zr4-filename", "slide.pptx"},
                              {"zq-zr4-sig", QCryptographicHash::hash(signedText, QCryptographicHash::Sha256).toHex()}};
    const QString address =
        KDomainMgr::instance()->getDomainUrl("pomraapiquarx") + "/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload";
    const QByteArray answer = send(address, KPomraNetWork::Post, file, headers);
    return QJsonDocument::fromJson(answer).object()["data"].toObject()["objectKey"].toString();
}

// The user's slide gives way to the one of a file, as one step.
class ApplyDesign : public IActionTarget
{
public:
    ApplyDesign(_Slide& slide, const QByteArray& file)
        : m_slide(slide)
        , m_file(file)
    {
    }

    // A file that can't be opened fails before the step begins, so it leaves nothing to undo.
    HRESULT execute(int, int, const QVariant&, IActionTarget*) override
    {
        _Presentation& presentation = m_slide.presentation();
        const OpenFreePresentationFileHelper design(m_file);
        if (!design.GetPresentation())
            return E_FAIL;
        UserStep step(presentation.transactionTool(), "Beautify");
        SlideRange copies;
        // The copy goes in behind the slide and moves up when that is removed: with the slide at
        // 2, the copy arrives at 3 and ends at 2. Each call runs only if the one before it
        // succeeded, and finish() gets the first code that failed.
        HRESULT code = design.GetPresentation()->slides().range(1).copyTo(presentation, m_slide.index(), &copies);
        if (succeeded(code))
            code = m_slide.remove();
        if (succeeded(code))
            code = copies.select();
        return step.finish(code);
    }

private:
    // Held by reference, so the slide must outlive the action.
    _Slide& m_slide;
    QByteArray m_file;
};

} // namespace

class FirstProof : public HostFixture
{
protected:
    FirstProof()
        : HostFixture(installationWithTestAddOn(installation()))
    {
    }
};

TEST_F(FirstProof, anAddOnShowsItsPageAndADesignIsAppliedAndTakenBack)
{
    ASSERT_EQ(KPluginManager::getInstance()->getPlugin("zenpando")->state(), KPlugin::Loaded);
    KCommand* greeting = KCommandFactory::createCommand("GreetingCommand", &window(), &window());
    ASSERT_TRUE(greeting);
    greeting->trigger();
    // There may be no page yet, so the list is checked before last() is used.
    ASSERT_TRUE(waitUntil(
        [] { return !KxWebViewHost::instances().isEmpty() && KxWebViewHost::instances().last()->isScriptReady(); },
        20000));
    KxWebViewContainer* page = KxWebViewHost::instances().last();
    EXPECT_TRUE(waitUntil([&] { return textOf(*page, "answer") == "Hello, Ada"; }));
    EXPECT_TRUE(waitUntil([&] { return textOf(*page, "news") == "Ada was greeted"; }));
    page->window()->close();

    _Slide& slide = *presentation().slides().item(2);
    slide.select();
    slide.shapes().item(1)->textFrame().textRange().setText("The garden's year");
    slide.shapes().item(2)->textFrame().textRange().setText("Sow in spring\rWater in summer\rReap in autumn");
    // Taken after the texts are set, like the count of steps: undo has to come back to this state,
    // not to the slide as it was before the typing.
    const QImage before = drawing::paintSlide(slide);
    const int steps = presentation().transactionTool().undoCount();

    const QString key = upload(slide);
    const QJsonObject found = post("/proxy/orvik/api/easy/pandov3/match/features/v2", {{"structObjKey", key}});
    // A missing level gives an empty value instead of an error, so the one check at the end of the
    // chain covers all of them.
    const QJsonObject design = found["fetchResults"].toArray().first().toObject()["group"].toArray().first().toObject();
    ASSERT_FALSE(design.isEmpty());
    const QJsonObject made =
        post("/proxy/orvik/api/service/task/applysmartlayout",
             {{"data", QJsonObject{{"templateInfo", design}, {"userSlideObjectKey", key}, {"genFile", true}}}});
    const QJsonObject file =
        post("/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy", {{"dlVoucher", made["dl_voucher"]}});

    ApplyDesign apply(slide, send(file["url"].toString(), KPomraNetWork::Get));
    const OvoCommandId beautify = kxApp->findOvoCmd(0, "Beautify");
    ASSERT_EQ(window().actionTarget()->execute(beautify.id, beautify.parameter, {}, &apply), S_OK);

    // One slide came and one went, so the deck is as long as before.
    ASSERT_EQ(presentation().slides().count(), 3);
    _Slide* current = presentation().selection().currentSlide();
    EXPECT_EQ(current->index(), 2);
    EXPECT_NE(drawing::paintSlide(*current), before);
    QStringList texts;
    for (const Shape* shape : current->shapes().range())
        if (shape->hasTextFrame() == TriTrue)
            texts += shape->textFrame().textRange().text();
    EXPECT_TRUE(texts.contains("The garden's year")) << texts.join(" | ").toStdString();
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    EXPECT_EQ(presentation().transactionTool().undoName(), "Beautify");

    window().commands()->command("Undo")->trigger();
    // Compares addresses: undo has to bring back the same slide object, not an equal one.
    EXPECT_EQ(presentation().slides().item(2), &slide);
    EXPECT_EQ(presentation().selection().currentSlide(), &slide);
    EXPECT_EQ(drawing::paintSlide(slide), before);
}
