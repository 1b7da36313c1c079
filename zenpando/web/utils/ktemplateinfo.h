// What is known of one template of the online services. Services derive their own records from it.
#pragma once

#include <QString>

struct KTemplateInfo {
    virtual ~KTemplateInfo() = default;
    virtual void clear() { *this = KTemplateInfo(); }
    virtual void copyFrom(const KTemplateInfo& other) { *this = other; }

    int fileType = 0;
    char screenType = 0;
    QString category;
    QString tdx;
    QString tid;
    QString name;
    QString fileSize; // decimal
    QString thumbnailPath;
    QString url;
    QString localPath;
    QString md5; // lower-case hex
    QString fileKey;
    QString fileKeyDigest; // opens the file
    QString sourceCategory;
    QString sourceTdx;
};
