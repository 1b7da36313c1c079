// The page API of pages that give the whole presentation fonts of the user's choice.
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

class KxUnitedFontAssistant;
class KxUnitedFontProgressDialog;

class KxPandoUnitedFontJsApi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    explicit KxPandoUnitedFontJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);
    ~KxPandoUnitedFontJsApi() override;

public slots:
    // "font", with "font_group_id" and "fonts"; "from". Answers "id", "is_ok" and "msg", or {"is_ok", "need_download"}.
    // The page hears "onDownloadProgress", "onDownloadSuccess" or "onDownloadError", then "onApplyFinished"; it is
    // hidden while the slides change, and closed at the end.
    void apply(KxWebViewJSContext& context);

private:
    void tellPage(const QString& event, QVariantMap data, int groupId);
    void onDownloadSuccess(int groupId);
    void onApplyFinished(int groupId, const QString& error);
    void applyWithProgress();
    void closePage();

    KxUnitedFontAssistant* m_assistant = nullptr; // a child, for the presentation that was active last
    QPointer<KxUnitedFontProgressDialog> m_progress;
    int m_groupId = -1;
};
