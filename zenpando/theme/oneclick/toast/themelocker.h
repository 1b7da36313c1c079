// Keeps a presentation from being saved by itself in the middle of a change.
#pragma once

#include <QtGlobal>

class _Presentation;

namespace slide_theme
{

class IThemeLocker
{
public:
    virtual ~IThemeLocker() = default;
    virtual void lockAutoSave() = 0;
    virtual void restoreAutoSave() = 0;
};

// Of several for one presentation, the last to let go gives the switch back as the first has found it.
class ThemeLocker : public IThemeLocker
{
public:
    explicit ThemeLocker(const _Presentation* presentation);
    ~ThemeLocker() override;

    void lockAutoSave() override;
    void restoreAutoSave() override;

private:
    const quint32 m_presentationId;
    bool m_autoSaveHeld = false;
};

} // namespace slide_theme
