// Beautifies the current slide with one click: signs in, has a design chosen and applied, shows a toast meanwhile, and
// opens the pane for other choices. Where no design fits, the pane is all that opens.
#pragma once

#include "zenpando/beautify/singleslide/ksingleslideclickrecord.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"

#include <QPointer>

class KMainWindow;
class KxBeautifyToastWidget;

class KxPandoBeautifySingleSlideMgr : public QObject
{
    Q_OBJECT

public:
    static KxPandoBeautifySingleSlideMgr* instance(); // null once the module is being unloaded

    // The feature that asks, as reports and the pane know it.
    void setFirstEntry(const QString& entry) { m_firstEntry = entry; }
    void setFrom(const QString& from) { m_from = from; }

    static void openSingleBeautifyTaskPane(bool autoPop, KMainWindow* window, const QString& firstEntry,
                                           const QString& from);

public slots:
    void onBeautifySingleSlide();
    void onBeautifySingleSlideInAlveo(); // for the button in the ribbon: remotely switched to the pane or the window

private:
    KxPandoBeautifySingleSlideMgr();

    bool isSignedIn() const;
    KxBeautifyToastWidget* ensureToast();
    void showLoadingToast();
    void showFailToast();
    void closeToast();
    void showSideWidget(bool mayPopUp, const QString& entrance);
    void onRecommendStatus(RecommendStatu status);
    void onApplyFinish(StatusCode status);
    void onToastDestroyed();
    void tryAnother(const char* module, const char* button);

    KSingleSlideClickRecord record(const char* action, const char* elementType) const;
    void reportClick(const char* module, const char* button);
    void reportLoad();
    void reportApply(bool ok);

    KxPandoBeautifySingleSlideService m_service;
    QPointer<KxBeautifyToastWidget> m_toast;
    QString m_entryId; // of the toast's life
    QString m_firstEntry;
    QString m_from;
    QString m_elementPath;
    qint64 m_loadStart = 0; // ms since the epoch
};
