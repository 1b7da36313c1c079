// The usage events of one theme change. Its entries describe the entrance and the theme.
#pragma once

#include "zenpando/web/utils/telemetry.h"

#include <QObject>
#include <QVariantMap>

namespace slide_theme
{

class CollectDcInfo : public QObject
{
    Q_OBJECT

public:
    explicit CollectDcInfo(const QVariantMap& entries = {}, qint64 startTime = 0); // ms since the epoch

    void setEntries(const QVariantMap& entries) { m_entries = entries; }

    void startResourceDownload(const QString& url, int fileSize);
    void postResourceDownloadResult(bool ok) const;

    static void collectTopbarFilter(bool filterOn, bool titleUniform, bool sidebarForm);
    void collectClick(bool loginFlag, const QString& command) const;
    void collectDisplay(bool operatePop) const;
    static void collectLoadPopDisplay(const QString& entrance);
    void collectLoad(bool beautifyPreview, const QString& downloadStatus) const; // "success", "cancel" or a failure
    void collectStay(bool oneClick) const;
    void postEvent(const QString& name) const; // with all entries
    void postResourceApply(int status) const;

private:
    QString entry(const char* key) const;
    void copyEntries(EventArgs& fields, std::initializer_list<const char*> keys) const;
    void fillCommonFields(EventArgs& fields) const;
    QString stayDuration() const;

    QVariantMap m_entries;
    qint64 m_downloadStart = 0; // s since the epoch
    qint64 m_startTime;
};

} // namespace slide_theme
