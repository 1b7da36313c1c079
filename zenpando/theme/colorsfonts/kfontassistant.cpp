/*
 * Files the fonts of groups in a store, has the downloader fetch what is missing, and signals how
 * each group ends. downloadGroupFonts and onFinished both go through record; the first starts its
 * group at once, the second queues a group for each link, which startNextLink starts in turn.
 * applyGroupFontsToSlide reads a stored group and writes its faces into shapes, so the group has
 * to be recorded before.
 */
#include "zenpando/theme/colorsfonts/kfontassistant.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/runtime/folders.h"
#include "host/runtime/jsonhelper.h"
#include "host/text/privatefonts.h"
#include "host/text/textframe.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/colorsfonts/change_font.h"

#include <QDir>
#include <QJsonArray>
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include <algorithm>

namespace
{

// Groups made from links count upwards from here: three links become -1000, -999 and -998. They
// share the store with the groups that callers number.
constexpr int FirstLinkId = -1000;
const QString masterKind = QStringLiteral("master");

QString fontsFolder()
{
    return _XGetOSUserAppDataPath() + "/Tavorine/hiddenfonts/";
}

void recordByName(FontGroup& group, const FontUse& use)
{
    // Use and type count as well as the name, so one face can stand in a group both for headings
    // and for texts.
    const auto isSame = [&use](const FontUse& other) {
        return !other.file && other.name == use.name && other.useType == use.useType && other.fontType == use.fontType;
    };
    if (!use.name.isEmpty() && std::ranges::none_of(group.fonts, isSame))
        group.fonts.push_back(use);
}

// kind is the slide's type tag, or "master" for masters and layouts. Whatever is no placeholder
// counts as text, and so does everything on a "text" page. A centred title counts where the kind
// is empty or "master"; otherwise the shape's own tag decides.
bool isTitleShape(Shape& shape, const QString& kind)
{
    if (kind == "text" || !shape.isPlaceholder())
        return false;
    if ((kind.isEmpty() || kind == masterKind) && shape.placeholderType() == int(PlaceholderType::CenterTitle))
        return true;
    return shape.tags().value(TagKey::unitType) == "a";
}

void writeFaces(Shape& shape, const QString& eastAsian, const QString& latin)
{
    for (Shape* member : shape.groupItems())
        writeFaces(*member, eastAsian, latin);
    if (shape.hasTextFrame() == TriTrue && shape.textFrame().hasText())
        changeTextFont({}, shape, eastAsian, latin);
}

// A group that names no Latin face has one for all scripts.
void writeGroup(const FontGroup& group, SlideBase& page)
{
    const FontCommand fonts = group.command();
    const QString kind = page.kind() == PageKind::Slide ? page.tags().value(TagKey::slideType) : masterKind;
    for (int number = 1; number <= page.shapes().count(); ++number) {
        Shape& shape = *page.shapes().item(number);
        // Decided once for the outer shape: the members of a grouped shape take its role, whatever
        // they are themselves.
        const bool isTitle = isTitleShape(shape, kind);
        const QString eastAsian = fonts[isTitle ? TitleEastAsian : TextEastAsian];
        const QString latin = fonts[isTitle ? TitleLatin : TextLatin];
        writeFaces(shape, eastAsian, latin.isEmpty() ? eastAsian : latin);
    }
}

} // namespace

KFontAssistant* ZenPandoManager::getFontAssistant()
{
    return service<KFontAssistant>([this] {
        auto assistant = std::make_unique<KFontAssistant>();
        // Once the manager begins to quit, no download goes on and no link waits.
        connect(this, &ZenPandoManager::quitBegins, assistant.get(), &KFontAssistant::stop);
        return assistant.release();
    });
}

void ZenPandoManager::registerFetchedFonts()
{
    // Reads the folder without making it, unlike hiddenFontsDir; a missing one gives an empty
    // list. Files ending in "tmp" are passed over.
    for (const QFileInfo& file : QDir(fontsFolder()).entryInfoList(QDir::Files))
        if (file.suffix() != "tmp" && !KFT_AddPrivateFont(file.absoluteFilePath()).isEmpty())
            ClearRenderFontCache();
}

KFontAssistant::KFontAssistant()
{
    using Downloader = internal::CoverFontDownloader;
    connect(&m_downloader, &Downloader::fontDownloadProgress, this, &KFontAssistant::fontDownloadProgress);
    connect(&m_downloader, &Downloader::groupDownloadSuccess, this, &KFontAssistant::groupFontDownloadSuccess);
    connect(&m_downloader, &Downloader::groupDownloadError, this, &KFontAssistant::groupFontDownloadError);
    // Connected after the signals above, since Qt calls slots in the order of connecting. A
    // listener that asks for a new group on hearing the end thereby clears the waiting links
    // first, and startNextLink can't end the download just begun.
    connect(&m_downloader, &Downloader::groupDownloadSuccess, this, &KFontAssistant::startNextLink);
    connect(&m_downloader, &Downloader::groupDownloadError, this, &KFontAssistant::startNextLink);
}

QString KFontAssistant::hiddenFontsDir()
{
    const QString folder = fontsFolder();
    if (!QFileInfo::exists(folder))
        makePrivateFolder(folder);
    return folder;
}

bool KFontAssistant::record(FontGroup& group, const QVariantMap& font)
{
    const FontUse use{font.value("use_type", FontUse::EastAsianHeadings).toInt(),
                      font.value("font_type", FontUse::OnlineFont).toInt(),
                      {},
                      font["name"].toString()};
    const int id = font["id"].toInt();
    const auto isSameFile = [id](const FontUse& other) { return other.file && other.file->id == id; };
    // Without an id, with a type other than online, or with a file id the group already has, the
    // font is used by its name and nothing is fetched.
    if (!font.contains("id") || use.fontType != FontUse::OnlineFont || std::ranges::any_of(group.fonts, isSameFile)) {
        recordByName(group, use);
        return true;
    }

    const QString url = font["file_url"].toString();
    if (url.isEmpty()) {
        // Without an address the name is kept if the online font controller knows it, and dropped
        // otherwise. Neither counts as unsafe.
        if (KxOnlineFontController::indexOfFont(use.name) != -1)
            recordByName(group, use);
        return true;
    }
    std::optional<FontFile> file = FontFile::make(id, use.name, url, font["md5"].toString());
    if (!file)
        return false;
    if (std::ranges::find(group.fonts, use.name, &FontUse::displayName) != group.fonts.end())
        file->needsDownload = false; // another entry brings it
    group.fonts.push_back({use.useType, use.fontType, std::move(file), {}});
    return true;
}

int KFontAssistant::downloadGroupFonts(int groupId, const QVariantList& fonts, QString* resultJson)
{
    FontGroup& group = m_store.obtainGroup(groupId);
    group.fonts.clear();
    bool areSafe = true;
    // record stands left of the &&, so the fonts after a refused one are still filed.
    for (const QVariant& font : fonts)
        areSafe = record(group, font.toMap()) && areSafe;
    group.updatePending();
    // A refused font leaves no entry for updatePending to find, so the group is kept pending here.
    group.pending = group.pending || !areSafe;
    // Filled before the signals below, which reach listeners while this call is still running.
    if (resultJson)
        *resultJson = JsonHelper::variantMapSerialize({{"is_ok", areSafe}, {"need_download", group.pending}});

    // A waiting link that started later would end the group asked for here.
    m_waitingLinks.clear();
    if (!areSafe)
        emit groupFontDownloadError(groupId);
    else if (group.pending)
        m_downloader.startGroup(group);
    else
        emit groupFontDownloadSuccess(groupId);
    return 0;
}

void KFontAssistant::stop()
{
    m_waitingLinks.clear();
    m_downloader.stop();
}

HRESULT KFontAssistant::applyGroupFontsToSlide(int groupId, _Slide* slide, _Presentation* presentation,
                                               bool wholePresentation)
{
    const FontGroup* fonts = group(groupId);
    // Only the pointer that the chosen mode needs is tested; the other may be null. An unknown
    // group fails before anything is written.
    if (!fonts || (wholePresentation ? !presentation : !slide))
        return E_FAIL;
    if (!wholePresentation) {
        writeGroup(*fonts, *slide);
        return S_OK;
    }
    for (int number = 1; number <= presentation->designs().count(); ++number) {
        _Master& master = presentation->designs().item(number)->master();
        writeGroup(*fonts, master);
        for (CustomLayout* layout : master.layouts())
            writeGroup(*fonts, *layout);
    }
    for (int number = 1; number <= presentation->slides().count(); ++number)
        writeGroup(*fonts, *presentation->slides().item(number));
    return S_OK;
}

void KFontAssistant::onFinished(QNetworkReply* reply)
{
    const QJsonObject answer = JsonHelper::convertByteArrayToQJson(reply->readAll());
    // Reply and manager are given up whatever the answer says, so each request needs a manager of
    // its own. deleteLater, because the manager is still emitting.
    reply->deleteLater();
    if (auto* manager = qobject_cast<QNetworkAccessManager*>(sender()))
        manager->deleteLater();
    if (answer["result"] != "ok")
        return;

    int id = FirstLinkId;
    for (const QJsonValue link : answer["data"]["link"].toArray()) {
        // The number serves as the group's id and the font's. A refused name leaves the group
        // empty; updatePending then finds nothing to fetch and startNextLink passes over it.
        record(m_store.obtainGroup(id),
               {{"id", id}, {"name", link["name"].toString()}, {"file_url", link["url"].toString()}});
        m_waitingLinks.append(id++);
    }
    startNextLink();
}

// One after the other, since a group that starts ends the one before.
void KFontAssistant::startNextLink()
{
    // Stops at the first link with something to fetch; its success or error calls this again for
    // the rest.
    while (!m_waitingLinks.isEmpty()) {
        FontGroup& link = m_store.obtainGroup(m_waitingLinks.takeFirst());
        link.updatePending();
        if (link.pending)
            return m_downloader.startGroup(link);
    }
}
