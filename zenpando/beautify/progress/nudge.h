#pragma once

#include "host/shell/buttonpress.h"

class QSequentialAnimationGroup;
class QWidget;

// A modal window's answer to a click beside it: it swings aside and back. The animation runs, and deletes itself.
QSequentialAnimationGroup* nudgeWindow(QWidget& window);
