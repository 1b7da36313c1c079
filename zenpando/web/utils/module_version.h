// The module as a file.
#pragma once

#include <QString>

QString getModuleFilePath();
QString getModuleBaseName(); // "zenpando"
QString absoluteDirPath();   // the folder that holds the module
QString getModuleFileVersion();

QString getPluginFolder(const QString& name); // of another add-on; empty for an unknown one
bool isModuleLoaded(const QString& library);  // by file name
