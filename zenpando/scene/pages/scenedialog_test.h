// The dialog of "Edit Design" as tests use it.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/scene/pages/kxscenebeautifywebdialog.h"
#include "zenpando/web/pagescripts_test.h"

#include <QApplication>

inline KxSceneBeautifyWebDialog* openSceneDialog()
{
    for (QWidget* widget : QApplication::topLevelWidgets())
        if (auto* dialog = qobject_cast<KxSceneBeautifyWebDialog*>(widget); dialog && dialog->isVisible())
            return dialog;
    return nullptr;
}

// Opens it for the current slide. Null when its page doesn't show the element in time.
inline KxWebViewContainer* editDesign(const QString& selector)
{
    BEAUTIFYDOCUMENT::findHostCommand("EditDesign")->trigger();
    const auto page = []() -> KxWebViewContainer* {
        KxSceneBeautifyWebDialog* dialog = openSceneDialog();
        return dialog && dialog->webWidget() ? dialog->webWidget()->webViewContainer() : nullptr;
    };
    const QString there = "document.querySelector('" + selector + "') !== null";
    const bool isReady =
        waitUntil([&] { return page() && page()->isScriptReady() && runInPage(*page(), there).toBool(); });
    return isReady ? page() : nullptr;
}
