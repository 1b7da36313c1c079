// A template that a page has chosen for a slide, and what the page hands over with it.
#pragma once

#include <QPointer>
#include <QVariantMap>

struct TemplateRequest {
    int slide = -1;           // its number in the active presentation, from 1
    int screenType = 2;       // the template's; see ScreenType
    QVariantMap templateInfo; // as the lists of the service have it
    QVariantMap infoCollect;  // for reports
    QVariantList files;       // the template's, when the page knows them
    bool showDownloadWindow = true;
    QObject* asker = nullptr; // the page API; the request ends with it
};
