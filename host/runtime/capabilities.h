// What some editions of the application can do.
#pragma once

#include <QtGlobal>

namespace ovolite
{

constexpr quint32 AssistantOfItsOwn = 0x40000; // sessions belong to the application, not to a document

inline bool isSupported(quint32)
{
    return false; // there is one edition, and it has none of them
}

} // namespace ovolite
