#include "zenpando/web/kwebresourcelocator.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/language.h"
#include "zenpando/core/moduleresources.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/web/utils/service_urls.h"

#include <QUrlQuery>

namespace
{

struct Page {
    int number;
    const char* path;
};

constexpr Page localPages[] = {{PageLoadingTemplate, "/common/loading_template.html"},
                               {PageNetworkError, "/common/error-net.html"},
                               {PageNotFound, "/common/error-404.html"},
                               {PageLoading, "/common/loading.html"},
                               {PageTemplateDownload, "/common/template_download.html"},
                               {PageThemeDownload, "/common/theme_template_download.html"},
                               {PageThemeReplaceDownload, "/common/theme_replace_template_download.html"},
                               {PageColorsApply, "/common/colors_apply.html"},
                               {PageLocalColors, "/themecolorsbeautify/index.html#/dropdown"}};
constexpr Page onlinePages[] = {{PageTemplateDialog, "/beautifypando/template/index.html#/dialog"},
                                {PageTemplateInline, "/beautifypando/template/index.html#/inline"},
                                {PageTemplatePreview, "/beautifypando/template/index.html#/preview"},
                                {PageSmartBeautifyPane, "/beautifypando/smartmenu/index.html#/pane"},
                                {PageSmartBeautifyFilter, "/beautifypando/smartmenu/index.html#/filter"},
                                {PageFullTextBeautify, "/project/beautify/beautifypando/fulltext/html/"
                                                       "index-1.3.8.html#/fulltext/page/"}};

template<size_t Count>
QString pathOf(const Page (&pages)[Count], int number)
{
    for (const Page& page : pages)
        if (page.number == number)
            return QString::fromLatin1(page.path);
    return {};
}

} // namespace

QString KWebResourceLocator::resourceDir()
{
    const QString folder = ovrt::ovcmc::support(QStringLiteral("AiPandoResInterionalDir"))
                               ? QStringLiteral("/res")
                               : QStringLiteral("/mui/zh_CN/res/web");
    return QUrl::fromLocalFile(getModuleResourceDir() + folder).toString();
}

QString KWebResourceLocator::pageUrl(int page)
{
    if (const QString local = localWebPageUrl(page); !local.isEmpty())
        return local;
    const QString path = pathOf(onlinePages, page);
    const QString base = getDomainUrlWithPath(QStringLiteral("pomraclientweb"), {});
    return path.isEmpty() || base.isEmpty() ? QString() : base + path;
}

QString KWebResourceLocator::pageUrlWithLanguage(int page)
{
    QUrl url(pageUrl(page));
    if (url.isEmpty())
        return {};
    QUrlQuery query(url);
    const QStringList languages = ovrt::i18n::userLanguages();
    if (!query.hasQueryItem(QStringLiteral("lang")))
        query.addQueryItem(QStringLiteral("lang"), ovrt::i18n::language());
    if (!query.hasQueryItem(QStringLiteral("fallback")))
        query.addQueryItem(QStringLiteral("fallback"), languages.mid(1).join(QLatin1Char(',')));
    url.setQuery(query);
    return url.toString();
}

QString localWebPageUrl(int page)
{
    const QString path = pathOf(localPages, page);
    return path.isEmpty() ? QString() : KWebResourceLocator::resourceDir() + path;
}

QString makeErrorUrlBuilder(int kind, bool closeButton)
{
    QUrl url(KWebResourceLocator::pageUrlWithLanguage(kind == 1 ? PageNetworkError : PageNotFound));
    QUrlQuery query(url);
    query.addQueryItem(QStringLiteral("closebtn"), closeButton ? QStringLiteral("1") : QStringLiteral("0"));
    url.setQuery(query);
    return url.toString();
}

QString getServerAppId()
{
    return QStringLiteral("quarx_pc");
}

KWebResourceLocator* ZenPandoManager::getWebResourceLocator()
{
    return service<KWebResourceLocator>([] { return new KWebResourceLocator; });
}

QString KWebPageRoutes::pageUrl(const QString& name) const
{
    const QString path = m_paths.value(name);
    return path.isEmpty() ? QString() : getDomainUrlWithPath(QStringLiteral("pomraclientweb"), m_folder + path);
}
