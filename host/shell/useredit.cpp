#include "host/shell/useredit.h"

#include "host/document/presentation.h"
#include "host/shell/kxapplication.h"

bool isFreeForEdits(_Presentation& presentation)
{
    return presentation.editFlag() != 0 && !(kxApp && kxApp->isLocked()) &&
           presentation.transactionTool().readyForUser();
}

bool editByUser(_Presentation& presentation, const QString& step, const std::function<HRESULT()>& change)
{
    if (!isFreeForEdits(presentation))
        return false;
    UserStep userStep(presentation.transactionTool(), step);
    return userStep.finish(change()) == S_OK;
}
