// What the data services of the presentation application have in common: how operations are called, where failures are
// reported, and the dialog that explains a used-up limit.
#pragma once

#include "zenpando/online/templates/kbeautifyonlinedataservicebase.h"

template<class Base>
class PandoDataService : public Base
{
public:
    using Base::Base;

protected:
    void sendDownloadStatusRecord(const QVariantMap& record) override;
    QString operationName(int operation) override;
    ovolite::KxCommonWebDialog* createPreviewDialog(int width, int height, bool modal, bool closeButton) override;
};

class KPandoBeautifyOnlineDataServiceBase : public PandoDataService<KBeautifyOnlineDataServiceBase>
{
public:
    using PandoDataService::PandoDataService;

    // Of the slide that the service works on, as requests tell it; see background_colors.h.
    virtual QString slideBackgroundColorText() { return {}; }

protected:
    void sendDownloadStatusRecord(const QVariantMap& record) override; // during a preview its page hears it instead
};
