#include "zenpando/convert/theme/kthemefileopener.h"

#include "zenpando/web/utils/file_dialogs.h"

#include <QCoreApplication>
#include <QFileInfo>

namespace doc_to_theme
{

QString selectPresentation()
{
    static QString lastFolder;
    KOpenSaveDlgParams::Setup setup;
    setup.title = QCoreApplication::translate("KThemeFileOpener", "Select file");
    setup.defaultExtension = "pptx";
    setup.filter = QCoreApplication::translate("KThemeFileOpener", "Presentations") + "(*.pptx)|*.pptx";
    setup.folder = lastFolder;
    KOpenSaveDlgParams params;
    params.setOpenParams(setup);
    params.add("BusinessFrom", "FD_Pando_BeautifyStyleCloneSelect");
    KROStringsMapImpl result;
    QString path;
    if (dialogs::run(dialogs::OpenFiles, params, &result) != 1 || failed(result.value("FileNames", &path)))
        return {};
    lastFolder = QFileInfo(path).absolutePath();
    return path;
}

} // namespace doc_to_theme
