// The levels of an outline while the user types: a small button beside the paragraph with the caret, and what it does.
// One for the module.
#pragma once

#include "host/base/result.h"

#include <QObject>
#include <QPoint>
#include <QPointer>
#include <QStringList>

class KxPandoSelectOutlineCommand;
class Shape;

namespace text
{
class TextBody;
}

class OutlinePicker : public QObject
{
    Q_OBJECT

public:
    static OutlinePicker* instance(); // null while quitting
    ~OutlinePicker() override;

    // --- The button ---
    void placeOutlineButton();       // hides it where none belongs
    void hideOutlineButtonIfMoved(); // the caret, the view or the window
    void hideOutlineButton();
    bool isOutlineButtonShown() const { return m_isShown; }
    KxPandoSelectOutlineCommand* outlineCommand(); // that of the current main window; null without one

    // After a level was chosen the button comes back by itself, which nobody asked for.
    bool isOutlineApplied() const { return m_isApplied; }
    void setOutlineApplied(bool applied) { m_isApplied = applied; }

    // --- What it offers ---
    void requestLevels(); // "levelsReady" follows, once the style that may lend them is there
    QStringList bulletsForPicker();
    int caretParagraphLevel() const; // from 0; -1 without a caret
    HRESULT selectOutlineLevel(int level);

signals:
    void levelsReady();

private:
    OutlinePicker();
    const text::TextBody* sampleText(Shape& shape) const;

    QPointer<KxPandoSelectOutlineCommand> m_command;
    bool m_isShown = false;
    bool m_isApplied = false;
    bool m_isAsking = false;
    QPoint m_caretPlace; // in the view, when the button was placed
    int m_caret = -1;
    int m_shape = -1;
};
