/*
 * Adds the module's translations, resource bundles and command rows to the application for the
 * life of one object. The constructor records which translators and bundles it could load, and the
 * destructor withdraws them kind by kind in reverse order. A file that can't be loaded is left out
 * and doesn't stop the rest.
 */
#include "zenpando/core/moduleresources.h"

#include "host/runtime/folders.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/language.h"
#include "host/shell/commandrows.h"

#include <QCoreApplication>
#include <QDir>
#include <QResource>
#include <QTranslator>

namespace
{

const QString CommandRows = QStringLiteral(":/zenpando/commands"); // of all features, see CMakeLists.txt

} // namespace

QString getModuleResourceDir()
{
    // An address inside the library tells it apart from other installed versions.
    return ovrt::dirs::resources(QStringLiteral("zenpando"), reinterpret_cast<const void*>(&getModuleResourceDir));
}

struct ModuleResources::Private {
    std::vector<std::unique_ptr<QTranslator>> translators;
    QStringList bundles;
};

ModuleResources::ModuleResources()
    : d(std::make_unique<Private>())
{
    const QString folder = getModuleResourceDir();
    const QString language = ovrt::i18n::language();
    for (const char* name : {"zenpando.qm", "tips.qm"}) {
        // For the language "de" this tries mui/de/zenpando.qm first, then mui/en/zenpando.qm.
        const QString path = QStringLiteral("%1/mui/%2/%3").arg(folder, language, QLatin1String(name));
        const QString english = QStringLiteral("%1/mui/en/%2").arg(folder, QLatin1String(name)); // for all others
        auto translator = std::make_unique<QTranslator>();
        if (!translator->load(path) && !translator->load(english)) {
            KxLoggerLite::writeInfo(QStringLiteral("zenpando"), QStringLiteral("no translation %1").arg(path));
            continue;
        }
        QCoreApplication::installTranslator(translator.get());
        // Qt doesn't take ownership of an installed translator, so the list has to keep it alive.
        d->translators.push_back(std::move(translator));
    }
    // Sorted by name, so the order of registration doesn't depend on the file system.
    for (const QString& bundle : QDir(folder).entryList({QStringLiteral("*.rcc")}, QDir::Files, QDir::Name))
        if (const QString path = folder + QLatin1Char('/') + bundle; QResource::registerResource(path))
            d->bundles.append(path);
    addCommandRows(CommandRows);
}

ModuleResources::~ModuleResources()
{
    withdrawCommandRows(CommandRows);
    for (const QString& bundle : qAsConst(d->bundles))
        QResource::unregisterResource(bundle);
    for (const auto& translator : d->translators)
        QCoreApplication::removeTranslator(translator.get());
}
