/*
 * Paints the plain ground with its text that stands in for a page, and sets the entries of a map
 * as Qt properties on a web container.
 */
#include "zenpando/beautify/pane/pane_look.h"

#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"
#include "host/web/kxwebviewcontainer.h"

#include <QPainter>

void paintWaitingGround(QPainter& painter, const QRect& area, const QString& text)
{
    constexpr int textOffset = 27;
    const auto grey = [](int level) { return QColor(level, level, level); };
    painter.fillRect(area, grey(KDrawHelper::isDarkSkin() ? 45 : 247));
    painter.setPen(grey(102));
    // Only the top edge moves, so the centred text sinks by half the offset, about 13 pixels at
    // normal scale.
    painter.drawText(area.adjusted(0, int(KQUARXStyle::dpiScaled(textOffset)), 0, 0), Qt::AlignCenter, text);
}

void setPageProperties(KxWebViewContainer* container, const QVariantMap& properties)
{
    // The null check is part of the condition, so a null container gets no rounds.
    for (auto property = properties.begin(); container && property != properties.end(); ++property)
        container->setProperty(property.key().toUtf8(), property.value());
}
