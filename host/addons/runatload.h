// What the static objects of an add-on want done. They only enter functions here; the host runs the first ones
// once the application object exists, the add-on's unload the second ones, last entered first.
#pragma once

#include <functional>

void runAtLoad(std::function<void()> atLoad, std::function<void()> atUnload = {});

void runLoadFunctions(); // what has been entered since the last call
void runUnloadFunctions();
