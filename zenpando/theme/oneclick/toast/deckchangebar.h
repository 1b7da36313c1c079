// The bar of a change of theme, for other changes that take all slides of a deck. It shows once one takes long.
#pragma once

#include "host/base/events.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QString>

#include <optional>

class _Presentation;

namespace slide_theme
{

class ThemeToastQWidget;

class DeckChangeBar
{
public:
    DeckChangeBar(_Presentation& presentation, const QString& name); // of the change, in the user's language
    ~DeckChangeBar();
    DeckChangeBar(const DeckChangeBar&) = delete;
    DeckChangeBar& operator=(const DeckChangeBar&) = delete;

    // To be asked between two slides, inside the step. False once the user has stopped the change, or the presentation
    // has been closed: nothing of it may be touched any more.
    bool goesOn(double share);

private:
    bool isStopped() const;

    _Presentation& m_presentation;
    const QString m_name;
    QPointer<ThemeToastQWidget> m_bar;        // deletes itself
    std::optional<LongOperation> m_operation; // while it lets events pass
    QElapsedTimer m_time;
    QElapsedTimer m_lastTurn;
};

} // namespace slide_theme
