/*
 * Builds the table of the diagram pages at the first call and hands out that same constant table
 * afterwards, so references to it stay valid.
 */
#include "zenpando/diagram/gallery/smart_diagram_pages.h"

const KWebPageRoutes& smartDiagramPageRoutes()
{
    static const KWebPageRoutes routes = [] {
        KWebPageRoutes pages(QStringLiteral("/beautifypando/smartdiagram/"));
        pages.setRoute(QStringLiteral("smartdiagram_pop"), QStringLiteral("index.html#/popup"));
        pages.setRoute(QStringLiteral("smartdiagram"), QStringLiteral("index.html#/shortcut/turn-smartgraphic"));
        return pages;
    }();
    return routes;
}
