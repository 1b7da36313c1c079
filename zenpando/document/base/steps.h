// The module's changes as steps in the user's list.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <functional>

class _Presentation;

namespace BEAUTIFYDOCUMENT
{

enum class Step {
    PageSetup,
    DesignTemplate,
    BeautifyDocument,
    DiagramStyle,
    DiagramItemCount,
    IntelligentLayout,
    ChangeLayout,
    ChangeTheme,
    NewSlide,
    BeautifySingleSlide
};
QString stepName(Step step); // in the user's language

// Runs an edit as one step; what fails leaves nothing behind. Steps may stand in each other, and the outermost one
// names them all. E_FAIL for a step that begins while another one lets events pass.
HRESULT inStep(_Presentation& presentation, Step step, const std::function<HRESULT()>& edit);
HRESULT inStep(_Presentation& presentation, const QString& name, const std::function<HRESULT()>& edit);

// Lets the application answer the system between the parts of a long step. The user can't do anything meanwhile. False
// when the document has been closed in the end: nothing of it may be touched any more.
bool letEventsPass(_Presentation& presentation);

} // namespace BEAUTIFYDOCUMENT
