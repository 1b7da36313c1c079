/*
 * Takes the calls of the pane's page and hands them to three sub-APIs, for themes, colours and
 * fonts. Calls shared between tabs are routed by tabOf(); the rest are bound to one sub-API and
 * pass the context on as it came. Two flags describe the page: whether it has loaded, and which
 * kind of view it knows of. webLoadFinish() sets both, and from then on event() lets
 * tellViewKind() report changes of the view.
 */
#include "zenpando/theme/changetheme/pane/kxchangethemeparentjsapi.h"

#include "host/addons/kpomracore.h"
#include "host/base/events.h"
#include "host/shell/kxapplication.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/kxthemejsapi.h"
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifyjsapi.h"
#include "zenpando/theme/colorsfonts/fonts/kxthemefontsbeautifyjsapi.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The order of the list has to match ThemePaneTab, as the index is compared with its values:
// "changeFont" gives 2, FontsTab. An empty or unknown type gives -1, which matches no tab.
int tabOf(const QString& commandType)
{
    static const QStringList types{"changeTheme", "changeColor", "changeFont"};
    return types.indexOf(commandType);
}

} // namespace

KxChangeThemeParentJsApi::KxChangeThemeParentJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
    , m_themeJsApi(new KxThemeJsApi(container))
    , m_colorsJsApi(new KxThemeColorsBeautifyJsApi(container, pageWidget))
    , m_fontsJsApi(new KxThemeFontsBeautifyJsApi(container, pageWidget))
{
    for (QObject* api : {static_cast<QObject*>(m_themeJsApi), static_cast<QObject*>(m_colorsJsApi),
                         static_cast<QObject*>(m_fontsJsApi)})
        api->setParent(this);
    connect(m_themeJsApi, &KxThemeJsApi::closeSideWidget, this, &KxChangeThemeParentJsApi::closeSideWidget);
    kxApp->deferredEvents()->add(this);
}

// Colours and fonts return early and leave the answer to their own API. For themes, and for a type
// tabOf() does not know, the answer is set here, and is_ok then says only that the type was not
// empty.
void KxChangeThemeParentJsApi::apply(KxWebViewJSContext& context)
{
    if (!context.arguments().contains("commandType"))
        return;
    const QString type = context.getValue("commandType").toString();
    if (tabOf(type) == ColorsTab)
        return m_colorsJsApi->apply(context);
    if (tabOf(type) == FontsTab)
        return m_fontsJsApi->apply(context);
    if (tabOf(type) == ThemesTab)
        m_themeJsApi->apply(context);
    setResult(context, QVariantMap{{"is_ok", !type.isEmpty()}});
}

void KxChangeThemeParentJsApi::showSeparateWidget(KxWebViewJSContext& context)
{
    const QString type = context.getValue("commandType").toString();
    if (type.isEmpty())
        return;
    // The side widget is closed before another opens. With "changeFont" or an unknown type it
    // closes and nothing takes its place; with an empty type it stays.
    hideChangeThemeSideWidget();
    if (tabOf(type) == ThemesTab)
        m_themeJsApi->showSeparateWidget(context);
    else if (tabOf(type) == ColorsTab)
        m_colorsJsApi->showMoreThemeColor(context);
}

void KxChangeThemeParentJsApi::webLoadFinish(KxWebViewJSContext&)
{
    emit showView();
    m_pageLoaded = true;
    // A fresh page takes the view to be normal, so the flag goes back to that before the
    // comparison. Were it still false from an earlier load, tellViewKind() would see no change in
    // a view that is not normal, and the new page would not hear of it.
    m_normalView = true;
    tellViewKind();
}

void KxChangeThemeParentJsApi::switchThemeWidget(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    // The int picks the signal, not this slot of the same name. A value that is no number becomes
    // 0, which is ThemesTab.
    emit switchThemeWidget(context.getValue("widgetType").toInt());
    setResult(context, QVariantMap{{"is_ok", true}});
}

void KxChangeThemeParentJsApi::getEntrance(KxWebViewJSContext& context)
{
    // A dynamic property that KxThemePaneWebWidget::setEntrance() writes on this object.
    setResult(context, property("entrance"));
}

void KxChangeThemeParentJsApi::getAutoDisplayData(KxWebViewJSContext& context)
{
    const IKPomraCore* core = getPomraCore();
    setResult(context, QVariantMap{{"auto", core && core->userOption(ThemePaneCommandName)}});
}

void KxChangeThemeParentJsApi::getDocumentData(KxWebViewJSContext& context)
{
    m_colorsJsApi->getDocumentData(context);
}

void KxChangeThemeParentJsApi::preview(KxWebViewJSContext& context)
{
    const int tab = tabOf(context.getValue("commandType").toString());
    if (tab == ColorsTab)
        m_colorsJsApi->preview(context);
    else if (tab == FontsTab)
        m_fontsJsApi->preview(context);
}

// The sub-API is chosen anew from the context, so the page has to send the same type as for
// preview() to end what it began.
void KxChangeThemeParentJsApi::stopPreview(KxWebViewJSContext& context)
{
    const int tab = tabOf(context.getValue("commandType").toString());
    if (tab == ColorsTab)
        m_colorsJsApi->stopPreview(context);
    else if (tab == FontsTab)
        m_fontsJsApi->stopPreview(context);
}

void KxChangeThemeParentJsApi::changeBeautifyMode(KxWebViewJSContext& context)
{
    m_colorsJsApi->changeBeautifyMode(context);
}

void KxChangeThemeParentJsApi::getThemeColorSwitchData(KxWebViewJSContext& context)
{
    m_colorsJsApi->getThemeColorSwitchData(context);
}

void KxChangeThemeParentJsApi::setThemeColorSwitchData(KxWebViewJSContext& context)
{
    m_colorsJsApi->setThemeColorSwitchData(context);
}

void KxChangeThemeParentJsApi::isShowGuideWidget(KxWebViewJSContext& context)
{
    m_colorsJsApi->isShowGuideWidget(context);
}

void KxChangeThemeParentJsApi::notShowGuideWidget(KxWebViewJSContext& context)
{
    m_colorsJsApi->notShowGuideWidget(context);
}

void KxChangeThemeParentJsApi::showMoreThemeColor(KxWebViewJSContext& context)
{
    m_colorsJsApi->showMoreThemeColor(context);
}

void KxChangeThemeParentJsApi::showSelectColorDialog(KxWebViewJSContext& context)
{
    m_colorsJsApi->showSelectColorDialog(context);
}

void KxChangeThemeParentJsApi::showPictureColorDialog(KxWebViewJSContext& context)
{
    m_colorsJsApi->showPictureColorDialog(context);
}

void KxChangeThemeParentJsApi::getFontSwitchData(KxWebViewJSContext& context)
{
    m_fontsJsApi->getFontSwitchData(context);
}

void KxChangeThemeParentJsApi::setFontSwitchData(KxWebViewJSContext& context)
{
    m_fontsJsApi->setFontSwitchData(context);
}

void KxChangeThemeParentJsApi::getSlidePageCount(KxWebViewJSContext& context)
{
    m_themeJsApi->getSlidePageCount(context);
}

void KxChangeThemeParentJsApi::getRecommendData(KxWebViewJSContext& context)
{
    m_themeJsApi->getRecommendData(context);
}

void KxChangeThemeParentJsApi::enableOneKeyApply(KxWebViewJSContext& context)
{
    m_themeJsApi->enableOneKeyApply(context);
}

void KxChangeThemeParentJsApi::OneKeyApply(KxWebViewJSContext& context)
{
    m_themeJsApi->OneKeyApply(context);
}

void KxChangeThemeParentJsApi::convertSelectPres(KxWebViewJSContext& context)
{
    m_themeJsApi->convertSelectPres(context);
}

void KxChangeThemeParentJsApi::openCloudDoc(KxWebViewJSContext& context)
{
    m_themeJsApi->openCloudDoc(context);
}

void KxChangeThemeParentJsApi::deleteCloudDoc(KxWebViewJSContext& context)
{
    m_themeJsApi->deleteCloudDoc(context);
}

bool KxChangeThemeParentJsApi::event(QEvent* event)
{
    // The event is only looked at and still goes to the base class. Until the page has loaded
    // there is nothing to take the callback.
    if (m_pageLoaded && event->type() == DeferredEventType)
        tellViewKind();
    return KxBeautifyDocumentJsApi::event(event);
}

void KxChangeThemeParentJsApi::tellViewKind()
{
    const bool isNormal = isEditModeNormal();
    // The exchange stores the new kind and yields the old one, so a change is told once: going
    // from true to false calls the page, and at the next event false meets false.
    if (std::exchange(m_normalView, isNormal) != isNormal)
        callbackToJS("isNormalSlideView", formatResult(QVariantMap{{"is_ok", true}, {"isNormalView", isNormal}}));
}
