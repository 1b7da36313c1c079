// The pictures of play buttons. They lie in a folder of the user's, where pages may put more; six come with the module.
#pragma once

#include <QImage>
#include <QString>

// By the name of its file, without ".png". The module's own one when the folder lacks it, a plain one for other names.
QImage playButton(const QString& name);

QString folderOfPlayButtons(); // ends with a separator; holds the module's own ones from now on
