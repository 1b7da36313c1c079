// How the user's own edits reach the document: each is one named step.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <functional>

class _Presentation;

// False while the document is read-only, the application locked or a step of somebody else open. Ends previews.
bool isFreeForEdits(_Presentation& presentation);
// False when nothing was done: the document wasn't free, or the change failed or found nothing to do.
bool editByUser(_Presentation& presentation, const QString& step, const std::function<HRESULT()>& change);
