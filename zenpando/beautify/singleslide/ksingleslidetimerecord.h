// How long the steps of beautifying one slide take, and the usage events that tell it.
#pragma once

#include "zenpando/beautify/singleslide/ktimespan.h"

#include <QMap>
#include <QString>
#include <QVariantMap>

// Spans and fields gather while the record lives; each post sends them as they stand.
class KSingleSlideTimeRecord
{
public:
    explicit KSingleSlideTimeRecord(const QString& eventName);

    void setRecognitionLocalSpan(const KTimeSpan& span) { m_recognitionLocal = span; }
    void setRecognitionServiceSpan(const KTimeSpan& span) { m_recognitionService = span; }
    void setUploadLocalSpan(const KTimeSpan& span) { m_uploadLocal = span; }
    void setUploadServiceSpan(const KTimeSpan& span) { m_uploadService = span; }
    void setCompressionSpan(const KTimeSpan& span) { m_compression = span; }
    void setShowSpan(const KTimeSpan& span) { m_show = span; } // until the page shows its first preview

    void setField(const QString& key, const QString& value) { m_fields.insert(key, value); }
    void addFields(const QVariantMap& fields);

    void post();
    QString toJson(const QString& functionName) const; // for the log

private:
    QString m_eventName;
    QMap<QString, QString> m_fields;
    KTimeSpan m_recognitionLocal;
    KTimeSpan m_recognitionService;
    KTimeSpan m_uploadLocal;
    KTimeSpan m_uploadService;
    KTimeSpan m_compression;
    KTimeSpan m_show;
};

// How long an apply took: "single" of one slide, "full" of the whole document with a theme.
void postApplyClickEvent(qint64 ms, const QString& applyType);

enum class RefreshReason { SlideChange = 0, PageShow = 1, SlideEdit = 2 };
void postRefreshEvent(RefreshReason reason, bool isCached);
