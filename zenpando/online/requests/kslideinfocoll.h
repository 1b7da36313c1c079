// Usage events of the module for the server that collects them. Nothing leaves the machine unless the application has
// such a server; and nobody waits for an event or hears what became of it.
#pragma once

#include <QObject>
#include <QStringList>
#include <QVariantMap>

class KSlideInfoColl : public QObject
{
    Q_OBJECT
public:
    // The parameters count from "p0".
    void sendEvent(const QString& action, const QStringList& parameters);

    static QString buildInfoCollectUrl(const QString& server, const QString& action, const QStringList& parameters);
};

// Each reads the members that it knows; missing ones count as empty.
void buildApplyDiagramTemplateEvent(const QVariantMap& values); // "p6" to "p10", "templateID", "templateTotalPage",
                                                                // "selectedPageNum"
void buildSplitTextEvent(const QVariantMap& values);            // "pageSource", "payStatus", "unitType", "dgmItemCnt"
void buildDownloadFailedEvent(const QVariantMap& values);       // "operate", "id", "status", "errCode"
