// Scripts run in the page of a browser, and what they give.
#pragma once

#include "host/testing/testruntime.h"
#include "host/web/kxwebviewcontainer.h"

#include <QVariant>
#include <QWebEnginePage>
#include <QWebEngineView>

inline QVariant runInPage(const KxWebViewContainer& container, const QString& script)
{
    const auto result = std::make_shared<QVariant>();
    const auto done = std::make_shared<bool>(false);
    container.getWebView()->page()->runJavaScript(script, [result, done](const QVariant& value) {
        *result = value;
        *done = true;
    });
    waitUntil([done] { return *done; });
    return *result;
}

// What the promise gives, as JSON.
inline QString awaitInPage(const KxWebViewContainer& container, const QString& promise)
{
    runInPage(container, QStringLiteral("window.answer = undefined; void Promise.resolve(%1).then("
                                        "function (value) { window.answer = JSON.stringify(value); })")
                             .arg(promise));
    waitUntil([&] { return runInPage(container, QStringLiteral("window.answer !== undefined")).toBool(); });
    return runInPage(container, QStringLiteral("window.answer")).toString();
}
