#include "zenpando/fulltext/window/kxbeautifyfulltextdialog.h"

void openAiFullTextBeautifyWindow(const QString&) {}
