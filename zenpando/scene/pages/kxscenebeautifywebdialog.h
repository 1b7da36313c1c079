// The window of a scene page: what can be tuned of one model (a cover, a timeline, a diagram ...). The page API is the
// one of the model's key. The page shows once it has called "showView"; one that can't be loaded gives way to the error
// page with its button to try again.
#pragma once

#include "host/web/kxcommonwebwidget.h"

class KxSceneBeautifyWebDialog : public ovolite::KxCommonWebDialog
{
    Q_OBJECT

public:
    // In the middle of the main window's screen; without a size on all of it. The window deletes itself. Null for an
    // address that is never opened. Pages read their data with "getTransferData", and properties of the command.
    static KxSceneBeautifyWebDialog* show(const QString& modelType, const QString& url, int width, int height,
                                          const QVariantMap& data, QObject* command = nullptr);
    using ovolite::KxCommonWebDialog::show;

private:
    KxSceneBeautifyWebDialog(const QString& modelType, const QSize& size, const QVariantMap& data, QObject* command);
};

// Of the page for this model, as the module's own commands open it.
QString scenePageUrl(const QString& modelType);
