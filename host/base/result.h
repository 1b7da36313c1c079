// Answers of the object model. Negative means failure; a failing read leaves the caller's value untouched.
#pragma once

#include <cstdint>

using HRESULT = std::int32_t;

inline constexpr HRESULT S_OK = 0;
inline constexpr HRESULT S_FALSE = 1; // nothing to do, nothing delivered; never a failure
inline constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005u);
inline constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001u);
inline constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002u);
inline constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003u);
inline constexpr HRESULT E_ABORT = static_cast<HRESULT>(0x80004004u);
inline constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057u);

constexpr bool failed(HRESULT code)
{
    return code < 0;
}

constexpr bool succeeded(HRESULT code)
{
    return code >= 0;
}

// Three-state flags of the object model.
enum TriState : int { TriMixed = -2, TriTrue = -1, TriFalse = 0 };

constexpr int triState(bool value)
{
    return value ? TriTrue : TriFalse;
}
