// The page API of the page for tables. Every slot works on the current table and says "isOk".
#pragma once

#include "zenpando/scene/pages/kxscenejsapi.h"

class KxTableJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    using KxSceneJsApi::KxSceneJsApi;

public slots:
    void getSkinInfo(KxWebViewJSContext& context); // "skinIdx", "colorIdx", "onekeySkinIdx"; nothing without a table
    // "skinIdx", "colorIdx", "rgbs": ten colours in hexadecimal digits. What is shown already is kept.
    void setSkin(KxWebViewJSContext& context);
    // The same with "onekeySkinIdx", which comes back. Fits the table, too, and takes its time.
    void onekeyStructBeautify(KxWebViewJSContext& context);
    void getPreviewEmphasizeInfo(KxWebViewJSContext& context); // "emphasizeRow": the one with the caret
    void getEmphasizeInfo(KxWebViewJSContext& context);        // "rowCnt", "currentRow", "id"
    void setEmphasize(KxWebViewJSContext& context);            // "row", "id"
    void clearEmphasize(KxWebViewJSContext& context);
    // Shows what setSkin would do with these arguments; with "type" "emphasize", what setEmphasize would.
    void beginOpPreview(KxWebViewJSContext& context) override;

private:
    bool keepShown(const QVariantMap& choice);

    QVariantMap m_shown; // what the open preview shows; empty when it failed
};
