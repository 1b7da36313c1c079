// Fetches a designed table and inserts it. "Repeat" (F4) inserts it once more, on the slide of then.
#pragma once

#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"

class _Presentation;
class _Slide;

class kxInsertTableCommandDataService : public KPandoBeautifyMultiOnlineDataServiceBase
{
    Q_OBJECT

public:
    using KPandoBeautifyMultiOnlineDataServiceBase::KPandoBeautifyMultiOnlineDataServiceBase;
    ~kxInsertTableCommandDataService() override;

    // For the slide of now, wherever the user is when the file has come. False when nothing begins.
    bool requestTableUnit(const QString& url, const QString& md5, const QString& key, QObject* asker);

protected:
    bool applyTemplate() override;

private:
    static HRESULT applyTableUnit(const QString& path, const QString& key, _Slide* slide);
    static HRESULT insertTableUnitFile(const QString& path, const QString& key, _Slide& slide);
    static void registerRepeatInsert(const QString& path, const QString& key);

    quint32 m_presentation = 0;
    int m_slide = -1;
};
