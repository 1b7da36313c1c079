// Functions by which add-ons decide whether a command shows. A row of "commands.json" names one in "callback"; it runs
// after each update of the command.
#pragma once

#include <QString>

#include <functional>

class KCommand;

namespace commoncallback
{

using Callback = std::function<bool(KCommand&)>; // the answer has no effect

void registerCallback(const QString& name, const Callback& callback); // in place of the former; empty takes it back
void run(KCommand& command);                                          // the one that its row names, if any

} // namespace commoncallback
