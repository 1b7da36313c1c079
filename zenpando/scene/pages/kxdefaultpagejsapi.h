// Of slides without a model: offers slides that go with them.
#pragma once

#include "zenpando/scene/pages/kxscenejsapi.h"

class KxDefaultPageJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    using KxSceneJsApi::KxSceneJsApi;

public slots:
    void insertMultiOnlineSlideByUrl(KxWebViewJSContext& context) override; // "data" lists a file for each template
};
