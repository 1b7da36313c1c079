// Fonts that are added while the program runs, for this process only. Text is laid out with them at once.
#pragma once

#include <QStringList>

// Answers the names of the file's faces; none for a file that is no sound font. A second call for a file adds nothing.
QStringList KFT_AddPrivateFont(const QString& path);

// The name is that of a face, or that of the file up to its first dot.
bool KFT_RemovePrivateFont(const QString& name);         // the file stays
QString KFT_GetPrivateFontFilePath(const QString& name); // empty for an unknown one

// All faces are looked up anew, and the open documents paint again.
void ClearRenderFontCache();

class KxOnlineFontController
{
public:
    static int indexOfFont(const QString& name); // among the installed and the private families; -1: unknown
};
