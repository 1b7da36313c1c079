#include "zenpando/fulltext/dialog/fulltext_web_dialog.h"

#include "host/shell/kmainwindow.h"
#include "zenpando/fulltext/dialog/kxfulltextbeautifywebdialog.h"
#include "zenpando/web/utils/host_access.h"

void openFullTextWebDialog(const QVariantMap& parameters, FullTextTab tab)
{
    (new KxFulltextBeautifyWebDialog(currentMainWindow(), tab, parameters))->start();
}
