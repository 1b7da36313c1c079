// Requests that go through the assistant's channel to a path of their own.
#pragma once

#include "zenpando/copilot/channel/copilot_messages.h"

struct RErazodoRef { // a text or a file that the message speaks of
    QString id;
    QString type;
    QString contentType;
    QString content;
    int groupId = 0;
    QString fileId;
    QString fileUrl;
    QString fileName;
    QString fileType;
    QString ext;
    QJsonObject attrs;
};

// A body as the newer servers take it.
class RErazodoV5Request
{
public:
    virtual ~RErazodoV5Request() = default;
    virtual QJsonObject extraFields() const { return {}; } // they stand over all others

    QJsonObject toJson() const;

    struct BusinessInfo {
        QString productName;
        QString intentionCode;
        QString scene;
        QString from;
    } businessInfo;
    QString sessionId;
    struct Message {
        QString role;
        QString contentType;
        QString content;
    } message;
    QVector<RErazodoRef> refs;
    struct Attr {
        int version = 0;
        QString id;
        QString type;
        QJsonObject metadata;
    } attr;
};

// The request may be null: nothing is sent but the path. What stands in "extra" counts before the other options.
ovcopilot::RErazodoIpcArg makeRawRequestArg(const RErazodoV5Request* request, const QJsonObject& extra,
                                            const QString& apiPath, const QString& apiMethod, bool usesHttp);
