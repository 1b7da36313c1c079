// Libraries of other add-ons. Any may be missing, and every object they hand out may be null.
#pragma once

#include "host/addons/kpomrabase.h"
#include "host/addons/kpomracore.h"
#include "host/addons/kpomracorelite.h"

#include <QtGlobal>

class QObject;

// A filled slot stays; else "kpomrabase" is loaded and the address kept. It stays empty on failure.
void resolvePomraBaseFunction(const char* exportName, QFunctionPointer& slot);

IKPomraBase* getPomraBase();
KPomraNetWork* getPomraNetWork();
IKPomraCore* getPomraCore();
IKPomraCoreLite* getPomraCoreLite();
KPomraAccount* getPomraAccount(); // of "kpomracorelite"

// Does a slide show run in the main window that holds the object, or without one in any window? False in doubt.
bool isPandoPlaying(const QObject* object = nullptr);
