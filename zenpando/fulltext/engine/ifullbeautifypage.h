// What the engine tells the page that drives it. A page API that takes part implements it beside its own base.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

class IFullBeautifyPage
{
public:
    virtual ~IFullBeautifyPage() = default;

    virtual QString callbackName() const = 0; // of the page's function that hears of the present pass
    virtual void callPage(const QString& function, const QString& data) = 0;

    virtual void notifyDownloadPercent(int percent) = 0; // of everything: downloads, slides, writing back
    virtual void notifyDownloadTemplateFailed() = 0;
    virtual void notifyBeginApplyTemplate() = 0;
    virtual void notifyApplyTemplateFinished(bool ok) = 0;
    virtual void notifyPreviewFinished(bool ok) = 0; // "smBeaPreviewFinished": a downloaded slide has come in
    virtual void onMultiSceneMatchResult(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& answer) = 0;
};
