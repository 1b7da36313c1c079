// The addresses of the online services, and what the module says about itself when it asks them.
#pragma once

#include <QString>

// The base address of a service followed by the path as it is. Empty without a key, an application or its domains.
QString getDomainUrlWithPath(const QString& key, const QString& path);

enum class ApiPath {
    Match,
    MatchTemplates,
    AiIcons,
    FileUrls,
    SignedFileUrls,
    TemplateDetail,
    Supporting,
    FeatureDownload,
    FeatureDownloads,
    StyleTemplates,
    StyleTemplatesBooth,
    TemplatesInfo,
    RecordUse,
    MultiSceneMatch,
    MultiDistributeLimit,
    MultiFeedback,
};
enum class ApiProxy { Easy, Ai };

// A path of the template service. Each works behind the proxy that its callers choose.
QString makeApiUrl(ApiPath path, ApiProxy proxy);

QString getChangeThemeModalUrl();
QString webResourceRoot(); // "qrc:/web"

bool isHostApp(const char* name); // upper or lower case
bool isTabroHostApp();
bool isQuarxHostApp();
const char* getModuleAppTag(); // "zentabro", "zenquarx" or "zenpando", by the application that runs

const char* getProtocolVersion();
QString getClientVersion(); // of the application
QString getPluginVersion(); // of this module, "a.b.c.d"; empty when it isn't installed
QString getInfoGuid();      // of this installation, without braces and dashes

quint32 currentSecsSinceEpoch(); // the largest number from the year 2106 on
QString httpDateNow();           // "Sat, 26 Dec 2026 06:50:00 GMT"
