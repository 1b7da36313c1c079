// What is reported of the preview of a pair of fonts. The points come from the page and tell its context.
#pragma once

#include <QVariantMap>

// "display", "load" or "stay" of the whole view; the duration in ms, 0 for none.
void postFontPreviewEvent(const QString& event, qint64 duration, const QVariantMap& points);
// "display" or "click" of a part of it: of the module "load_pop" or "operate_pop". Without an element the module
// itself.
void postFontPreviewEvent(const QString& event, const QString& module, const QString& element,
                          const QVariantMap& points);
