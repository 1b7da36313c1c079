/*
 * Builds page addresses and makes room for pages in the pane around them.
 */
#include "zenpando/beautify/singleslide/pages/single_slide_pages.h"

#include "host/shell/widgets/skinned.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QStackedWidget>

QString pageServerUrl(const QString& path)
{
    const QString server = KPomraUtils::getDomainUrl(QStringLiteral("pomraclientweb"));
    return server.isEmpty() ? QString() : server + path;
}

void widenPaneAround(QWidget* content)
{
    // Climbs to the nearest QStackedWidget, content itself included; without one the loop ends at
    // null and nothing is widened.
    while (content && !qobject_cast<QStackedWidget*>(content))
        content = content->parentWidget();
    if (content && content->parentWidget())
        content->parentWidget()->setMinimumWidth(scaled(320));
}
