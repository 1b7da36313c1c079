/*
 * Runs an action at once for a signed-in user, and otherwise starts the sign-in and picks the
 * action or the failure call by its outcome.
 */
#include "zenpando/theme/oneclick/flow/customerwaiter.h"

#include "zenpando/core/siblinglibraries.h"
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"

namespace slide_theme
{

bool ThemeAccount::checkLogin(const std::function<void()>& action, const std::function<void()>& onFailure) const
{
    const QString function = QStringLiteral("slide_theme::ThemeAccount::checkLogin");
    writeThemeLog(function, "start check user login");
    KPomraAccount* account = getPomraAccount();
    if (account && account->isSignedIn()) {
        action();
        writeThemeLog(function, "logged in");
        return true;
    }
    writeThemeLog(function, "not logged in");
    // Without an account object neither function is called, and false is returned.
    if (account)
        account->signIn({}, [account, action, onFailure] {
            // The lambda holds copies, since the caller's references may be gone by now.
            const std::function<void()>& next = account->isSignedIn() ? action : onFailure;
            next();
        });
    return false;
}

} // namespace slide_theme
