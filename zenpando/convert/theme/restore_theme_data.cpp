#include "zenpando/convert/theme/restore_theme_data.h"

#include "host/document/presentation.h"
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/designs/templatadata.h"

#include <optional>

qint64 restoreDocumentThemeData(const slide_theme::TemplataData& theme, const ThemeRestoreData& data,
                                slide_theme::ChangeThemeTimeInfoCollector* times)
{
    _Presentation* presentation = theme.presentation();
    if (presentation && data.originals) {
        std::optional<ScopedDurationTimer> timer;
        if (times)
            timer.emplace(&times->durations(), QStringLiteral("theme_data_repair_time"));
        KUndoTransactionGuard step(&presentation->transactionTool(), QStringLiteral("restore_doc"));
        data.originals->restoreSlidePictures(*presentation);
        step.setSuccess();
    }
    if (presentation && data.cache)
        data.cache->put(*presentation);
    return theme.fileSize();
}
