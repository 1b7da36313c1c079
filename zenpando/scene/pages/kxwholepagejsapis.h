// Of sections (and covers) and of ends.
#pragma once

#include "zenpando/scene/pages/kxscenejsapi.h"

class KxChapterPageJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    using KxSceneJsApi::KxSceneJsApi;
};

class KxEndPageJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    using KxSceneJsApi::KxSceneJsApi;

public slots:
    void getExtFilter(KxWebViewJSContext& context); // "extFilter": what the slide lacks
};
