/*
 * Answers a page's requests about colour schemes: lists custom and built-in ones, reads colours
 * from the active presentation, and creates, saves, edits or deletes the user's own. Lists and
 * colours are answered through the context; saving, editing and deleting report by the event
 * modifyFinish, since the service answers by callback. _modifyOrdeleteCustomColorScheme() checks
 * the arguments and hands over to editScheme() or deleteScheme(), which ask the user first, then
 * change the file and then turn to the service.
 */
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "host/document/design.h"
#include "host/drawing/themefiles.h"
#include "host/runtime/folders.h"
#include "host/runtime/language.h"
#include "host/shell/widgets/schemedialogs.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/slides/colours/fixed_colors.h"
#include "zenpando/theme/changetheme/kxchangethemepanedataservice.h"
#include "zenpando/theme/colorsfonts/schemes/custom_color_schemes.h"
#include "zenpando/theme/colorsfonts/schemes/scheme_files.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDir>

#include <optional>

using drawing::SimpleThemeParse;
using drawing::ThemeColorScheme;

namespace
{

using Tell = std::function<void(const QString& end)>;

const QString EndEvent = QStringLiteral("modifyFinish");
const QString Accepted = QStringLiteral("success");
const QString Failed = QStringLiteral("fail");
const QString GivenUp = QStringLiteral("finished");

// A scheme that a page wants edited or deleted.
struct OwnScheme {
    QString name;
    QString path;
    QString id; // with the service; empty when it is only a file
    int background = 0;
};

// Makes the service's yes or no into the word that the page gets. The sender is captured by value,
// as the callback can outlive the caller.
PomraRequestDone telling(const Tell& tell)
{
    return [tell](bool isAccepted) { tell(isAccepted ? Accepted : Failed); };
}

// The folder must end with a slash, because file names are appended to it directly.
QList<ThemeColorScheme> schemesIn(const QString& folder, QDir::SortFlags order)
{
    QList<ThemeColorScheme> schemes;
    for (const QString& file : QDir(folder).entryList(QDir::Files, order)) {
        const auto scheme = SimpleThemeParse::readColorScheme(folder + file);
        // A file that can't be read or lacks the full set of colours is left out, so callers can
        // count on complete schemes.
        if (!scheme || scheme->count() != ThemeColorScheme::fullCount)
            continue;
        // The name comes from the file, whatever name is stored inside it.
        scheme->setName(schemeNameOfFile(file));
        schemes.append(*scheme);
    }
    return schemes;
}

QList<ThemeColorScheme> builtInSchemes()
{
    QList<ThemeColorScheme> schemes = schemesIn(ovrt::dirs::frameworks() + "/document theme/theme colors/", QDir::Name);
    schemes.prepend(ThemeColorScheme::standard());
    // Translated only after sorting, so the order follows the file names and is the same in each
    // language, with the standard scheme in front.
    for (ThemeColorScheme& scheme : schemes)
        scheme.setName(ovrt::kCachedTr("ovo_theme", scheme.name().toUtf8()));
    return schemes;
}

// All or nothing: one text that QColor can't read, or one colour too few or too many, gives no
// scheme at all.
std::optional<ThemeColorScheme> schemeOfColors(const QVariantList& colors)
{
    if (colors.size() != ThemeColorScheme::fullCount)
        return {};
    ThemeColorScheme scheme;
    for (int slot = 0; slot < colors.size(); ++slot) {
        const QColor color(colors[slot].toString());
        if (!color.isValid())
            return {};
        scheme.setColor(slot, drawing::Color::fromQColor(color));
    }
    return scheme;
}

// The file that the dialog wrote; empty after a cancel.
QString runColorDialog(ThemeColorScheme scheme, const QString& name, QWidget* parent)
{
    scheme.setName(name);
    const auto dialog =
        dialogs::makeSchemeDialog(dialogs::ColorScheme, *KSchemeGalleryItem::createColorGalleryItem(scheme), parent);
    return dialog->exec() == 1 ? dialog->path() : QString();
}

// False only after a cancel. True doesn't mean success: a file that can't be read back also gives
// true, and the event tells "fail".
bool editScheme(const OwnScheme& own, const ThemeColorScheme& colors, QWidget* parent, const Tell& tell)
{
    // Has to be asked before the dialog, which may write this very file. Afterwards nobody could
    // tell a scheme with a file of its own from one that only the service had.
    const bool hadFile = QFile::exists(own.path);
    const QString path = runColorDialog(colors, own.name, parent);
    const auto edited = path.isEmpty() ? nullptr : SimpleThemeParse::readColorScheme(path);
    if (!edited) {
        tell(path.isEmpty() ? GivenUp : Failed);
        return !path.isEmpty();
    }
    // Under a new name the dialog has written a second file. Renaming "A" to "B" must remove "A",
    // or both would be listed.
    if (path != own.path)
        QFile::remove(own.path);
    // Without an id the service has no record to update, so the edited scheme is added as a new
    // one and its file stays.
    if (own.id.isEmpty()) {
        addCustomColorScheme(own.background, schemeNameOfFile(path), *edited, telling(tell));
        return true;
    }
    updateCustomColorScheme(own.background, own.id, schemeNameOfFile(path), *edited, [=](bool isAccepted) {
        if (isAccepted && !hadFile) // until then the file is the only copy of the edit
            QFile::remove(path);
        telling(tell)(isAccepted);
    });
    return true;
}

bool deleteScheme(const OwnScheme& own, QWidget* parent, const Tell& tell)
{
    const QString question =
        ovrt::kCachedTr("KxBeautifyDocumentJsApi", "Do you want to delete \"%1\" custom colors ?").arg(own.name);
    if (showMessageBox(question, BoxYesNo, parent, ovrt::kCachedTr("KxBeautifyDocumentJsApi", "Delete colors")) !=
        AnswerYes) {
        tell(GivenUp);
        return false;
    }
    // Goes at once, whatever the service answers later.
    QFile::remove(own.path);
    if (!own.id.isEmpty())
        deleteCustomColorScheme(own.id, telling(tell));
    return true;
}

} // namespace

void KxBeautifyDocumentJsApi::getSystemColorScheme(KxWebViewJSContext& context)
{
    // Without arguments the page gets no answer.
    if (context.arguments().isEmpty())
        return;
    const QString type = context.getValue("colorSchemeType").toString();
    QList<ThemeColorScheme> schemes;
    // Custom schemes come with the latest changed first, built-in ones by name. An unknown type
    // leaves the list empty.
    if (type == "custom")
        schemes = schemesIn(customSchemeFolder(SchemeKind::Colors), QDir::Time);
    else if (type == "local")
        schemes = builtInSchemes();

    QVariantList entries;
    // The id is only the place in this list, counted from 1 before _adjustSequence() gets it; it
    // isn't the id that the service knows.
    for (const ThemeColorScheme& scheme : std::as_const(schemes))
        entries.append(
            QVariantMap{{"colors", schemeColorNames(scheme)}, {"name", scheme.name()}, {"id", entries.size() + 1}});
    _adjustSequence(entries);
    // An empty list gives a false "result" and no "data" at all.
    QVariantMap answer{{"result", !entries.isEmpty()}};
    if (!entries.isEmpty())
        answer.insert("data", entries);
    setResult(context, answer);
}

void KxBeautifyDocumentJsApi::getCurrentThemeColor(KxWebViewJSContext& context)
{
    setResult(context, QVariant(BEAUTIFYDOCUMENT::themeColorNames(BEAUTIFYDOCUMENT::getCurrentSlide())));
}

void KxBeautifyDocumentJsApi::hasDarkGrounds(KxWebViewJSContext& context)
{
    _Presentation* deck = getActivePresentation();
    context.setResult(deck && BEAUTIFYDOCUMENT::hasDarkGrounds(*deck));
}

void KxBeautifyDocumentJsApi::getMainColor(KxWebViewJSContext& context)
{
    _Presentation* deck = getActivePresentation();
    // Both a missing presentation and a presentation without a main colour end in an empty string.
    const std::optional<QRgb> color = deck ? BEAUTIFYDOCUMENT::mainColor(*deck) : std::nullopt;
    context.setResult(color ? QColor(*color).name() : QString());
}

void KxBeautifyDocumentJsApi::suggestColorSwitches(KxWebViewJSContext& context)
{
    _Presentation* deck = getActivePresentation();
    KxChangeThemePaneDataService* switches = ZenPandoManager::instance()->getChangeThemePaneDataService();
    if (deck && switches)
        switches->suggestSmartChangeColor(BEAUTIFYDOCUMENT::showsFixedColors(*deck));
    // Tells only that there were a presentation and a data service to ask, not what came of the
    // suggestion.
    setResult(context, QVariantMap{{"is_ok", deck && switches}});
}

void KxBeautifyDocumentJsApi::canShowCustomColorDlg(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        setResult(context, QVariantMap{{"is_ok", BEAUTIFYDOCUMENT::activePresentationAllowsEditing()}});
}

void KxBeautifyDocumentJsApi::showCustomColorDlg(KxWebViewJSContext& context)
{
    const quint32 now = currentSecsSinceEpoch();
    // The time of this call replaces the last one while the two are compared. Two calls within
    // second 100 open one dialog, and the second call answers false; a call in second 101 opens it
    // again.
    const bool isDoubleClick = std::exchange(m_colorDialogTime, now) == now;
    const QString name = firstFreeSchemeName(SchemeKind::Colors, ovrt::kCachedTr("KxBeautifyDocumentJsApi", "Custom"),
                                             context.getValue("names").toStringList());
    const bool isSaved = !isDoubleClick && !runColorDialog({}, name, prepareForDialog()).isEmpty();
    context.setResult(QJsonObject{{"is_ok", isSaved}});
}

void KxBeautifyDocumentJsApi::saveCurrentColorScheme(KxWebViewJSContext& context)
{
    const Tell tell = eventSender(EndEvent);
    _Master* master = getRelateMaster();
    QString name;
    // The file is written first, and it gives the name for the record. If the service refuses the
    // record, the file stays.
    if (!master ||
        failed(saveCustomColorSchemeFile(master->colorScheme(), &name, context.getValue("names").toStringList())))
        return tell(Failed);
    // A style number below 1 is sent as 1: 0 becomes 1, while 3 stays 3.
    addCustomColorScheme(std::max(1, BEAUTIFYDOCUMENT::backgroundStyleNumber(master)), name, master->colorScheme(),
                         telling(tell));
}

bool KxBeautifyDocumentJsApi::_modifyOrdeleteCustomColorScheme(const QVariantMap& arguments)
{
    constexpr int usualBackground = 2;
    const Tell tell = eventSender(EndEvent);
    const QString command = arguments.value("cmdType").toString();
    const QString name = arguments.value("themeName").toString();
    const int background = arguments.value("background", -1).toInt();
    // A background of -1, which is also what a missing one gives, becomes the usual 2.
    const OwnScheme own{name, customSchemePath(SchemeKind::Colors, name), arguments.value("themeId").toString(),
                        background == -1 ? usualBackground : background};
    const auto colors = schemeOfColors(arguments.value("colors").toList());
    // An edit needs the full set of valid colours, while a deletion works without them. An empty
    // path, an unknown command or an edit with bad colours falls through to "fail".
    if (!own.path.isEmpty() && command == "modifyCommand" && colors)
        return editScheme(own, *colors, prepareForDialog(), tell);
    if (!own.path.isEmpty() && command == "deleteCommand")
        return deleteScheme(own, prepareForDialog(), tell);
    tell(Failed);
    return false;
}
