// Runs the batches that a page asks for, one after the other, and shows the user how far they are: in a window that can
// stop them, and that offers another try for what did not come.
#pragma once

#include "zenpando/beautify/newslide/batch/kxnewslideapplyservice.h"

#include <QHash>

class KxBeautifyProgressWidget;

class KxNewSlideApplyCtrl : public QObject
{
    Q_OBJECT

public:
    explicit KxNewSlideApplyCtrl(QObject* parent = nullptr);
    ~KxNewSlideApplyCtrl() override;

    // "download_mbs": "id", "rid", "isUserLayout", "isUserFont", "isUserColor" of each slide, in their order; and
    // "entrance", "info_collect", "channel", "download_key".
    void startApply(const QVariantMap& arguments);

private:
    void applyFinish();
    void singleApplySuccess();
    void singleApplyFail(KxNewSlideApplyService::ErrorInfo kind);
    void showProgressWidget(int pageCount);
    void startProgressAnimation();
    void closeProgressWidget();
    void onRetry();
    void postEvent(const QString& name, const QStringList& buttons) const;

    KxNewSlideApplyService m_service;
    QPointer<KxBeautifyProgressWidget> m_progress;
    QHash<QString, QString> m_eventValues;
    int m_notInserted = 0;
    bool m_reports = true;
};
