#pragma once

#include "zenpando/online/templates/kbeautifymultionlinedataservicebase.h"
#include "zenpando/online/templates/kpandobeautifyonlinedataservicebase.h"

class QJsonArray;

class KPandoBeautifyMultiOnlineDataServiceBase : public PandoDataService<KBeautifyMultiOnlineDataServiceBase>
{
public:
    using PandoDataService::PandoDataService;

    // Of one of the slides that the service works on.
    virtual QString slideBackgroundColorText(const QString& /*slideKey*/) { return {}; }
    // Appends what pages want to know of the slides of the request. False: nothing.
    virtual bool collectSlideCanvasInfo(QJsonArray&) { return false; }
};
