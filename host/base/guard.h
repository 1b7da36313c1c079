// The border to callbacks of the add-on: no exception passes it.
#pragma once

#include "host/base/result.h"

#include <exception>
#include <type_traits>
#include <utility>

void logCaughtException(const char* where, const char* what);

// The answer of the call; E_FAIL when it threw. A call without an answer counts as done.
template<typename Call>
HRESULT callGuarded(const char* where, Call&& call)
{
    try {
        if constexpr (std::is_void_v<std::invoke_result_t<Call>>) {
            std::forward<Call>(call)();
            return S_OK;
        } else {
            return std::forward<Call>(call)();
        }
    } catch (const std::exception& error) {
        logCaughtException(where, error.what());
    } catch (...) {
        logCaughtException(where, "unknown exception");
    }
    return E_FAIL;
}
