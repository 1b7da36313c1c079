// A window that lies exactly over the slide view and shows all designs, to filter. The pane's page API makes it, applies
// what is chosen in it, and deletes it.
#pragma once

#include "host/base/openwork.h"
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include <optional>

class KxBeautifyWebWidget;

class KxSmartBeautifyCustomJsApi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    using KxBeautifyDocumentJsApi::KxBeautifyDocumentJsApi;

public slots:
    void closeCustomPane(KxWebViewJSContext&) { emit closePane(); }
    void insertOnlineSlideByUrl(KxWebViewJSContext& context) { emit apply(context); }

signals:
    void closePane();
    void apply(KxWebViewJSContext& context);
};

class KxSmartBeautifyCustomPane : public QWidget
{
    Q_OBJECT

public:
    // Shows itself. The page finds the data in host.properties.
    KxSmartBeautifyCustomPane(QWidget& anchor, const QVariantMap& transferData);

    void onApplyFinish(bool ok); // the one end of each beginApply

signals:
    void beginApply(KxWebViewJSContext& context);
    void releasePane();
    void callBackClosePane(); // before releasePane, when its page hasn't asked for that

protected:
    bool event(QEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void followAnchor();

    KxBeautifyWebWidget* m_webWidget;
    KxSmartBeautifyCustomJsApi* m_jsApi;
    std::optional<OpenWork> m_loading{std::in_place, "the page of all designs"};
};
