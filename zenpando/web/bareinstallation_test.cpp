// The module alone in an installation: no other add-ons, no texts, and a folder whose name has odd letters.
#include "host/document/presentation.h"
#include "host/runtime/addresses.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"
#include "zenpando/core/moduleresources.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/kxwebviewjsapibase.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDir>
#include <QFileInfo>

namespace
{
QString installation()
{
    static const QTemporaryDir folder(QDir::tempPath() + QStringLiteral("/my programs #XXXXXX"));
    QDir(folder.path()).mkpath(QStringLiteral("frameworks/addons/zenpando/1.2.3.4"));
    return folder.path();
}
} // namespace

class BareInstallation : public HostFixture
{
protected:
    BareInstallation()
        : HostFixture(installation())
    {
    }
};

TEST_F(BareInstallation, givesNeutralAnswersWithoutTheOtherAddOns)
{
    QFunctionPointer slot = nullptr;
    resolvePomraBaseFunction("GetPomraBase", slot);
    EXPECT_FALSE(slot || getPomraCore() || getPomraCoreLite());

    presentation().setSlideShowState(1);
    EXPECT_FALSE(isPandoPlaying(&window()));
    presentation().setSlideShowState(0);
    EXPECT_FALSE(queryDocumentReadOnly(true));
    EXPECT_FALSE(isOneKeyEntranceEnabled("anywhere"));
    EXPECT_FALSE(pomraUnzip("a.zip", "a"));

    KxWebViewJSContext call;
    KxWebViewJsApiBase(nullptr).login(call);
    EXPECT_EQ(call.result(), QJsonValue(false));
}

TEST_F(BareInstallation, findsItsPagesAndShowsSourceTexts)
{
    const QString page = localWebPageUrl(PageLoading);
    EXPECT_EQ(QUrl(page).toLocalFile(), getModuleResourceDir() + "/mui/zh_CN/res/web/common/loading.html");
    EXPECT_TRUE(getModuleResourceDir().endsWith("/1.2.3.4"));
    EXPECT_TRUE(isModulePage(QUrl(page)));
    EXPECT_EQ(ovrt::kCachedTr("KxPandoSmartDiagramBridgeCommand", "Smart Diagram"), "Smart Diagram");
}
