// What the pane and the window over the slide share.
#pragma once

#include <QVariantMap>

class KxWebViewContainer;
class QPainter;
class QRect;

// The ground that stands for a page until it shows, and a text on it, which may be empty.
void paintWaitingGround(QPainter& painter, const QRect& area, const QString& text);
// The page finds them in host.properties. The container may be null.
void setPageProperties(KxWebViewContainer* container, const QVariantMap& properties);
