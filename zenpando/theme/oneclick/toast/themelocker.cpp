/*
 * Switches auto-save off while at least one holder needs it off. Holders of one presentation share
 * a counted entry, so the switch is read once by the first and written back by the last.
 */
#include "zenpando/theme/oneclick/toast/themelocker.h"

#include "host/document/application.h"

#include <QHash>

namespace slide_theme
{

namespace
{

struct Lock {
    int holders = 0;
    bool savedAutoSave = true;
};
QHash<quint32, Lock> locks; // by the id of the presentation

} // namespace

ThemeLocker::ThemeLocker(const _Presentation* presentation)
    : m_presentationId(presentation ? presentation->id() : 0)
{
}

ThemeLocker::~ThemeLocker()
{
    ThemeLocker::restoreAutoSave();
}

void ThemeLocker::lockAutoSave()
{
    _Presentation* presentation = DocumentCollection::instance().findPresentationById(m_presentationId);
    // Without a presentation the flag stays false, so the release does nothing either.
    if (!presentation || std::exchange(m_autoSaveHeld, true))
        return;
    Lock& lock = locks[m_presentationId];
    if (lock.holders++ == 0)
        lock.savedAutoSave = presentation->isAutoSaveOn();
    presentation->setAutoSave(false);
}

void ThemeLocker::restoreAutoSave()
{
    if (!std::exchange(m_autoSaveHeld, false) || --locks[m_presentationId].holders > 0)
        return;
    // Taken out even if the presentation is gone, or its entry would stay behind.
    const Lock lock = locks.take(m_presentationId);
    if (_Presentation* presentation = DocumentCollection::instance().findPresentationById(m_presentationId))
        presentation->setAutoSave(lock.savedAutoSave);
}

} // namespace slide_theme
