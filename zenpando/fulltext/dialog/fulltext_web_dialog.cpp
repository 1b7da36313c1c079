#include "zenpando/fulltext/dialog/fulltext_web_dialog.h"

void openFullTextWebDialog(const QVariantMap&, FullTextTab) {}
