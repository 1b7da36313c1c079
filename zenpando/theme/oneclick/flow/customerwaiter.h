// Lets an action wait until the user is signed in.
#pragma once

#include <functional>

namespace slide_theme
{

class ThemeAccount
{
public:
    // True: he is, and the action has run. Else he is being signed in; it runs afterwards, or the other one when that
    // has failed.
    bool checkLogin(const std::function<void()>& action, const std::function<void()>& onFailure) const;
};

class ICustomerWaiter
{
public:
    virtual ~ICustomerWaiter() = default;
    virtual bool wait(const std::function<void()>& action, const std::function<void()>& onFailure) = 0;
};

class CustomerWaiter : public ICustomerWaiter
{
public:
    bool wait(const std::function<void()>& action, const std::function<void()>& onFailure) override
    {
        return m_account.checkLogin(action, onFailure);
    }

private:
    ThemeAccount m_account;
};

} // namespace slide_theme
