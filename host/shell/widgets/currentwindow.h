// The main window that the user works in, for those who need no more of the application than that.
#pragma once

class QWidget;

QWidget* currentWindow(); // null without one
