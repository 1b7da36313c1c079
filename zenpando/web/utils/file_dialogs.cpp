/*
 * Asks the user for picture files through the application's open dialog. Each public function
 * picks a leading filter list and option bits; askForPictures fills a Setup with them,
 * setOpenParams writes it out as text entries, and the dialog puts the chosen names into a second
 * map. Options and results thus travel as strings, so key spelling and number format matter.
 */
#include "zenpando/web/utils/file_dialogs.h"

#include "host/runtime/language.h"

#include <QCoreApplication>
#include <QDir>
#include <QStandardPaths>

namespace
{
constexpr quint32 OneFile = 0x84206;

using Filters = std::vector<const char*>;

// These lists hold source texts that are only marked for translation, because they are built when
// the module is loaded. The lookup happens each time a dialog is set up.
const Filters pictures = {
    QT_TRANSLATE_NOOP("zenpando_translate", "All Pictures(*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff)|"
                                            "*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff"),
};
const Filters picturesAndMetafiles = {
    QT_TRANSLATE_NOOP("zenpando_translate",
                      "All Pictures(*.emf;*.wmf;*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff)|"
                      "*.emf;*.wmf;*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff"),
    QT_TRANSLATE_NOOP("zenpando_translate", "Windows Enhanced Metafile(*.emf)|*.emf"),
    QT_TRANSLATE_NOOP("zenpando_translate", "Windows Metafile(*.wmf)|*.wmf"),
};
const Filters pictureFormats = {
    QT_TRANSLATE_NOOP("zenpando_translate", "JPEG File InterChange Format(*.jpg;*.jpeg;*.jpe)|*.jpg;*.jpeg;*.jpe"),
    QT_TRANSLATE_NOOP("zenpando_translate", "Portable Network Graphics(*.png)|*.png"),
    QT_TRANSLATE_NOOP("zenpando_translate", "Windows Bitmap(*.bmp)|*.bmp"),
    QT_TRANSLATE_NOOP("zenpando_translate", "Graphics Interchange Format(*.gif)|*.gif"),
    QT_TRANSLATE_NOOP("zenpando_translate", "Tag Image File Format(*.tif;*.tiff)|*.tif;*.tiff"),
};

QString translated(const char* text)
{
    // The context must be the one given to QT_TRANSLATE_NOOP, otherwise the source text comes back
    // untranslated.
    return QCoreApplication::translate("zenpando_translate", text);
}

QString pictureFilter(const Filters& first)
{
    QStringList filters;
    for (const Filters* part : {&first, &pictureFormats})
        for (const char* filter : *part)
            filters.append(translated(filter));
    // Each entry is itself "description|patterns", so the same bar joins them into one alternating
    // row. The plain list gives 1 + 5 = 6 pairs, the one with metafiles 3 + 5 = 8. A translation
    // that lost its bar would shift all pairs after it.
    return filters.join(QLatin1Char('|'));
}

QString askForPictures(const Filters& first, quint32 options, const QString& business)
{
    KOpenSaveDlgParams::Setup setup;
    setup.defaultExtension = QStringLiteral("bmp");
    setup.filter = pictureFilter(first);
    setup.title = translated(QT_TRANSLATE_NOOP("zenpando_translate", "Select Picture"));
    setup.options = options;
    setup.folder = QStandardPaths::writableLocation(QStandardPaths::PicturesLocation);

    KOpenSaveDlgParams params;
    params.setOpenParams(setup);
    params.add(QStringLiteral("BusinessFrom"), business);
    KROStringsMapImpl result;
    QString files;
    // With a result other than 1, files stays empty, and that is what the caller receives.
    if (dialogs::run(dialogs::OpenFiles, params, &result) == 1)
        result.value(QStringLiteral("FileNames"), &files);
    // This runs over the whole joined text; the bars between several files are left alone.
    return QDir::toNativeSeparators(files);
}
} // namespace

void KOpenSaveDlgParams::setOpenParams(const Setup& setup)
{
    add(QStringLiteral("Title"), setup.title.isEmpty() ? ovrt::kCachedTr("pando_pandouil", "Open") : setup.title);
    // Written in hexadecimal with its prefix: SeveralFiles becomes "0x40", OneFile "0x84206".
    add(QStringLiteral("Options"), QStringLiteral("0x") + QString::number(setup.options, 16));
    add(QStringLiteral("FilterIndex"), QString::number(setup.filterIndex));
    add(QStringLiteral("FileName"), setup.fileName);
    add(QStringLiteral("DefaultExt"), setup.defaultExtension);
    addBool(QStringLiteral("Ctl3D"), setup.ctl3D);
    add(QStringLiteral("Filter"), setup.filter);
    add(QStringLiteral("InitialDir"), setup.folder);
    addBool(QStringLiteral("CanCustom"), setup.canCustom);
    // The entry is left out when the bit isn't set. Neither OneFile nor SeveralFiles contains that
    // bit, so the picture dialogs don't send it.
    if (setup.options & NoRecentTab)
        add(QStringLiteral("IsShowRecentTab"), QStringLiteral("false"));
}

void KOpenSaveDlgParams::addBool(const QString& key, bool value)
{
    add(key, value ? QStringLiteral("True") : QStringLiteral("False"));
}

QString showOpenPictureDialog(bool several)
{
    // The two values are alternatives, not additions: with several files the options are 0x40
    // alone, without the bits of OneFile.
    return askForPictures(pictures, several ? KOpenSaveDlgParams::SeveralFiles : OneFile,
                          QStringLiteral("FD_%1_zenbeautify_openPictureSelect").arg(QCoreApplication::applicationName()));
}

QString showOpenPictureOrMetafileDialog(const QString& business)
{
    return askForPictures(picturesAndMetafiles, OneFile, business);
}
