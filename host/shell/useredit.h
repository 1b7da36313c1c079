// How the user's own edits reach the document: each is one named step.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <functional>

class QEvent;
class _Presentation;

// False while the document is read-only, the application locked or a step of somebody else open. Ends previews.
bool isFreeForEdits(_Presentation& presentation);
// False when nothing was done: the document wasn't free, or the change failed or found nothing to do.
bool editByUser(_Presentation& presentation, const QString& step, const std::function<HRESULT()>& change);

// Told to a text field before it takes the keys for its own text: undo and redo are the window's, and take back steps of
// the document.
bool asksForUndoOrRedo(const QEvent& event);
