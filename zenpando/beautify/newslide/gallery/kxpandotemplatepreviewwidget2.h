// A larger picture of the design under the mouse, in a small page of its own. It goes at any click, and when the
// application loses the focus.
#pragma once

#include "host/web/kxcommonwebwidget.h"

#include <QTimer>
#include <QVariantMap>

class KxPandoTemplatePreviewWidget2 : public ovolite::KxCommonWebWidget
{
    Q_OBJECT

public:
    explicit KxPandoTemplatePreviewWidget2(QWidget* window); // loads its page at once
    ~KxPandoTemplatePreviewWidget2() override;

    // After a moment, or when its page has come. "screenTypeValue", "imgUrl".
    void showPreview(const QPoint& position, const QSize& size, const QVariantMap& data);
    void hidePreview();

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    void onLoadedFinished(bool ok) override;
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void onDelayShow();

    QTimer m_delay;
    QPoint m_position;
    QSize m_size;
    QVariantMap m_data;
    bool m_isLoaded = false;
};
