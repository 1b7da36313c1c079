#include "zenpando/theme/colorsfonts/fonts/kxpandounitedfontgallerycommand.h"

#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/skinned.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/colorsfonts/fonts/kxthemefontsbeautifyjsapi.h"
#include "zenpando/web/utils/service_urls.h"

namespace
{
const KCommandFactoryItem<KxPandoUnitedFontGalleryCommand, KxMainWindow> item("KxPandoUnitedFontGalleryCommand");
}

KxPandoUnitedFontGalleryCommand::KxPandoUnitedFontGalleryCommand(KMainWindow* window, QObject* parent)
    : SchemeGalleryCommand(window, parent, QStringLiteral("cmd/tab/UnitedFontGallery"))
{
    setText(ovrt::kCachedTr("QObject", "United Font"));
    setIcon(KDrawHelper::loadIcon(QStringLiteral("unitedfont")));
}

QString KxPandoUnitedFontGalleryCommand::customTip() const
{
    return tr("UnitedFont");
}

bool KxPandoUnitedFontGalleryCommand::canBeUsed() const
{
    return SchemeGalleryCommand::canBeUsed() && BEAUTIFYDOCUMENT::getActivePresentationSlideCount() > 0;
}

QWidget* KxPandoUnitedFontGalleryCommand::createContentWidget(QWidget* parent)
{
    auto* view = new kxPandoUnitedFontGalleryView(this, parent);
    view->setFixedSize(view->sizeHint());
    view->init(
        withLanguages(getDomainUrlWithPath("pomraclientweb", "/pomra-change-theme/v4/index.html#/dropdown/home/FONT")),
        "zenpando_online_gallery_unitedfont_command");
    return view;
}

kxPandoUnitedFontGalleryView::kxPandoUnitedFontGalleryView(KCommand* command, QWidget* parent)
    : SchemeGalleryPage(command, parent, QStringLiteral("kunitedfont"), QStringLiteral("unify"),
                        QStringLiteral("pmuni"))
{
}

QSize kxPandoUnitedFontGalleryView::sizeHint() const
{
    const KMainWindow* window = currentMainWindow();
    const int width = window ? window->width() : 0;
    return {scaled(444), scaled(width > scaled(1920) ? 674 : width > scaled(1600) ? 588 : 416)};
}

QWidget* kxPandoUnitedFontGalleryView::createWaitingWidget()
{
    const bool isLarge = sizeHint().height() > scaled(585);
    return KPluginLoadWidget::createPluginLoadWidget(this, isLarge ? "kunitedfont_dp_large" : "kunitedfont_dp_medium");
}

ovolite::KxCommonJsApi* kxPandoUnitedFontGalleryView::createJsApi()
{
    auto* api = new KxThemeFontsBeautifyJsApi(webViewContainer(), this);
    api->setProperty("entrance", "restab");
    connect(api, &KPomraCommonJsApi::webPageInitialed, this, &kxPandoUnitedFontGalleryView::notifyPage);
    connect(api, &KxThemeFontsBeautifyJsApi::sendShowWindow, this, &SchemeGalleryPage::showAgain, Qt::QueuedConnection);
    return api;
}

// Each drop-down is as high as the window allows by now.
void kxPandoUnitedFontGalleryView::showEvent(QShowEvent* event)
{
    if (size() != sizeHint())
        setContentSize(sizeHint());
    SchemeGalleryPage::showEvent(event);
}

void kxPandoUnitedFontGalleryView::hideEvent(QHideEvent* event)
{
    SchemeGalleryPage::hideEvent(event);
    callbackToJS("notifyHide", {});
}
