/*
 * Answers a page's requests about font schemes: lists the user's files, runs the dialog that
 * creates or edits a scheme, deletes one, and deals with single fonts. The dialog yields a file
 * and a font group for the service, in which online fonts picked in the dialog replace those read
 * from the file. An id of 0 stands for a scheme that is only a file; with another id the service
 * is told too, and refreshCustomFonts follows its answer, whether it accepts or refuses.
 */
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "host/drawing/themefiles.h"
#include "host/runtime/language.h"
#include "host/shell/widgets/schemedialogs.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/designs/theme_info.h"
#include "zenpando/theme/colorsfonts/schemes/kxcustomfontsmgr.h"
#include "zenpando/theme/colorsfonts/schemes/scheme_files.h"
#include "zenpando/theme/colorsfonts/united/kxcustomfontdlgmgr.h"
#include "zenpando/web/utils/pomra_requests.h"

#include <QDir>
#include <QJsonArray>

#include <optional>
#include <QUrl>

using drawing::FontCollection;
using drawing::SimpleThemeParse;
using drawing::ThemeFontScheme;

namespace
{

using Tell = std::function<void(const QString& text)>;

const QString StorePath = QStringLiteral("/user/font_group/v1/");
const QString RefreshEvent = QStringLiteral("refreshCustomFonts");

// The four fonts of a scheme: how their keys in a font group begin, and their lists in the dialog.
struct FontRole {
    // The start of two keys: "c_title" leads to "c_title_font_name" and "c_title_font_id".
    QString key;
    // A property of the dialog, which holds the widget of the list.
    const char* chooser;
    bool isHeading;
    bool isLatin;

    QString fontOf(const ThemeFontScheme& scheme) const
    {
        const FontCollection& fonts = isHeading ? scheme.majorFont() : scheme.minorFont();
        return isLatin ? fonts.latinFont() : fonts.eastAsianFont();
    }
};
// Heading or body, each in East Asian and Latin. A property name that doesn't match the dialog
// raises no error: takeOnlineFonts() just skips that role.
const FontRole Roles[] = {{"c_title", "asianFontCombo", true, false},
                          {"e_title", "latinFontCombo", true, true},
                          {"c_body", "minorAsianFontComboBox", false, false},
                          {"e_body", "minorLatinFontComboBox", false, true}};

// What the dialog has saved.
struct SavedScheme {
    QString path;
    QJsonObject group;
};

QJsonObject fontGroupOf(const ThemeFontScheme& scheme, const QString& path)
{
    QJsonObject group{{"group_name", schemeNameOfFile(path)}};
    for (const FontRole& role : Roles) {
        const QString font = role.fontOf(scheme);
        group.insert(role.key + "_font_name", font);
        // Looked up by the font's name. A font that isn't in the map gives 0, and a negative
        // number is raised to 0, so -1 is never sent from here.
        group.insert(role.key + "_font_id", std::max(0, scheme.fontIdMap().value(font).toInt()));
    }
    return group;
}

// The row is found by its text: a name that was typed leaves the current row as it was.
void takeOnlineFonts(const QWidget& dialog, QJsonObject& group)
{
    for (const FontRole& role : Roles) {
        const auto* chooser = qobject_cast<KComboBoxEx*>(dialog.property(role.chooser).value<QWidget*>());
        if (!chooser)
            continue;
        const QVariant row = chooser->itemData(chooser->findText(chooser->currentText()), FontRecordRole);
        // Text that matches no row yields an empty record, and an index of -1 is passed over too.
        // In both cases the group keeps what the file said.
        if (const FontDialogInfo font = row.value<FontListItemData>().info; !font.name.isEmpty() && font.index != -1) {
            group.insert(role.key + "_font_name", font.name);
            group.insert(role.key + "_font_id", font.index);
        }
    }
}

// Empty after a cancel and also when the written file can't be read, so callers can't tell the two
// apart.
std::optional<SavedScheme> runFontDialog(ThemeFontScheme scheme, const QString& name, QWidget* parent)
{
    scheme.setName(name);
    const auto dialog =
        dialogs::makeSchemeDialog(dialogs::FontScheme, *KSchemeGalleryItem::createFontGalleryItem(scheme), parent);
    const auto written = dialog->exec() == 1 ? SimpleThemeParse::readFontScheme(dialog->path()) : nullptr;
    if (!written)
        return {};
    SavedScheme saved{dialog->path(), fontGroupOf(*written, dialog->path())};
    // The lists belong to the dialog, so they must be read before it goes at the end of this
    // function.
    takeOnlineFonts(*dialog->widget(), saved.group);
    return saved;
}

// The file goes once the service has the scheme.
void sendFontGroup(const QString& operation, const SavedScheme& saved, const Tell& refresh)
{
    sendPomraRequest(StorePath + operation, saved.group, PomraMethod::Post, [=](bool isAccepted) {
        // After a refusal the file stays, so the scheme isn't lost and getSystemfontScheme() can
        // still list it.
        if (isAccepted)
            QFile::remove(saved.path);
        // Sent after a refusal too, since the dialog has changed the files by then.
        refresh({});
    });
}

// Pages name only the fonts; the file knows their numbers.
ThemeFontScheme schemeToEdit(const QVariantList& fonts, const QString& path)
{
    const auto stored = SimpleThemeParse::readFontScheme(path);
    ThemeFontScheme scheme = stored ? *stored : ThemeFontScheme();
    // The numbers are copied before the page's fonts go in, and put back into both collections
    // afterwards. Without this, fontGroupOf() could find no numbers for fonts that the user left
    // alone.
    const auto withIds = [ids = scheme.fontIdMap()](FontCollection collection) {
        collection.setFontIdMap(ids);
        return collection;
    };
    BEAUTIFYDOCUMENT::applyFontListToScheme(fonts, scheme);
    scheme.setMajorFont(withIds(scheme.majorFont()));
    scheme.setMinorFont(withIds(scheme.minorFont()));
    return scheme;
}

void editScheme(const QString& path, int id, const QVariantList& fonts, QWidget* parent, const Tell& refresh)
{
    std::optional<SavedScheme> saved = runFontDialog(schemeToEdit(fonts, path), schemeNameOfFile(path), parent);
    if (!saved)
        return;
    // The dialog writes a renamed scheme to a new path, so the old file has to go. When "A"
    // becomes "B", only "B" is left, and with an id "B" goes as well once the service has accepted
    // it.
    const bool isRenamed = saved->path != path;
    if (isRenamed)
        QFile::remove(path);
    if (id != 0) {
        // Tells the service which group to change; a new scheme is sent without it.
        saved->group.insert("id", id);
        sendFontGroup("update", *saved, refresh);
    } else if (isRenamed) {
        refresh({});
    }
}

// False only when the user didn't say yes; the caller then has to tell the page.
bool deleteScheme(const QString& path, int id, QWidget* parent, const Tell& refresh)
{
    const QString question =
        ovrt::kCachedTr("KxBeautifyDocumentJsApi", "Do you want to delete \"%1\" custom theme fonts ?");
    if (showMessageBox(question.arg(schemeNameOfFile(path)), BoxYesNo, parent,
                       ovrt::kCachedTr("KxBeautifyDocumentJsApi", "Delete theme fonts")) != AnswerYes)
        return false;
    QFile::remove(path);
    // With an id the page is refreshed only after the service has answered. The answer itself
    // doesn't matter, as the file is already gone.
    if (id == 0)
        refresh({});
    else
        sendPomraRequest(StorePath + "del/" + QString::number(id), {}, PomraMethod::Delete, [=](bool) { refresh({}); });
    return true;
}

} // namespace

void KxBeautifyDocumentJsApi::getSystemfontScheme(KxWebViewJSContext& context)
{
    QJsonArray groups;
    for (const QFileInfo& file : QDir(customSchemeFolder(SchemeKind::Fonts)).entryInfoList(QDir::Files)) {
        const auto scheme = SimpleThemeParse::readFontScheme(file.filePath());
        // A file that isn't a readable font scheme is left out of the list.
        if (!scheme)
            continue;
        QJsonObject group = fontGroupOf(*scheme, file.filePath());
        // Marks the group as a mere file. When it comes back as "themeId", editing and deleting
        // leave the service alone.
        group.insert("id", 0);
        groups.append(group);
    }
    context.setResult(QJsonObject{{"fontDatas", groups}});
}

void KxBeautifyDocumentJsApi::showCustomFontDlg(KxWebViewJSContext& context)
{
    const Tell refresh = eventSender(RefreshEvent);
    const QString name = firstFreeSchemeName(SchemeKind::Fonts, ovrt::kCachedTr("KxBeautifyDocumentJsApi", "Custom"),
                                             context.getValue("names").toStringList());
    // A cancel sends nothing, neither a request nor a refresh.
    if (const std::optional<SavedScheme> saved = runFontDialog({}, name, prepareForDialog()))
        sendFontGroup("create", *saved, refresh);
    context.setResult(QJsonObject{{"is_ok", true}}); // the dialog could be shown
}

// True means that the command was taken up, even if the user then backed out. An empty path, an
// unknown command or an edit without fonts gives false and sends no event.
bool KxBeautifyDocumentJsApi::_modifyOrdeleteCustomFontScheme(const QVariantMap& arguments)
{
    const Tell refresh = eventSender(RefreshEvent);
    const Tell tellEnd = eventSender("modifyFinish");
    const QString command = arguments.value("cmdType").toString();
    const QString path = customSchemePath(SchemeKind::Fonts, arguments.value("themeName").toString());
    const int id = arguments.value("themeId").toInt();
    const QVariantList fonts = arguments.value("fonts").toList();
    if (path.isEmpty())
        return false;
    if (command == "modifyCommand" && !fonts.isEmpty()) {
        editScheme(path, id, fonts, prepareForDialog(), refresh);
        return true;
    }
    if (command != "deleteCommand")
        return false;
    // Only a declined question is told here; a deletion reports by refreshing the list.
    if (!deleteScheme(path, id, prepareForDialog(), refresh))
        tellEnd("finished");
    return true;
}

void KxBeautifyDocumentJsApi::isFontExist(KxWebViewJSContext& context)
{
    auto* fonts = ZenPandoManager::instance()->service<KxCustomFontsMgr>([] { return new KxCustomFontsMgr; });
    setResult(context, QVariantMap{{"isExist", fonts && fonts->isFontExist(context.getValue("fontName").toString())}});
}

void KxBeautifyDocumentJsApi::showCustomFontDialog(KxWebViewJSContext& context)
{
    const QVariantMap parameters = context.arguments();
    // Needs a host, not just some text: "fonts/list.html" parses as a mere path and is reported as
    // empty too.
    const bool hasPage = !QUrl(parameters.value("url").toString()).host().isEmpty();
    const QString fault = !parameters.contains("url") ? "args does not contains url" : hasPage ? "" : "url is empty";
    // The answer is set before the dialog opens, and an empty "errorStr" means that it will be
    // shown.
    setResult(context, QVariantMap{{"errorStr", fault}});
    if (fault.isEmpty())
        ::showCustomFontDialog(*this, parameters);
}

void KxBeautifyDocumentJsApi::getCustomFontCardImg(KxWebViewJSContext& context)
{
    // Each byte becomes one character; nothing is decoded as UTF-8.
    setResult(context, QVariantMap{{"data", QString::fromLatin1(::getCustomFontCardImg(context.arguments()))}});
}
