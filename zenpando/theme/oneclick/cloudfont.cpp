/*
 * Sorts out which fonts of a theme are missing, loads those whose files are already in the hidden
 * folder and has a KFontAssistant fetch the rest as one group. New faces gather in m_loadedNames
 * until the last running group has ended. Then finish() drops the assistants and refreshes the
 * open presentations once for all these faces, and the signal of the group follows.
 * removeFetchedFonts() undoes the work by name.
 */
#include "zenpando/theme/oneclick/cloudfont.h"

#include "host/document/application.h"
#include "host/document/shape.h"
#include "host/runtime/localpaths.h"
#include "host/text/privatefonts.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/theme/colorsfonts/kfontassistant.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDir>

namespace slide_theme
{

namespace
{

QString baseNameOf(const QString& name)
{
    // Cuts at the first dot, as QFileInfo::baseName() does, so names and files can be compared:
    // "Some.Font.ttf" gives "Some".
    return name.section('.', 0, 0);
}

// Text that fits itself to its frame was measured with a stand-in.
void fitTextsAnew(_Presentation& presentation, const QStringList& faces)
{
    for (int number = 1; number <= presentation.slides().count(); ++number)
        BEAUTIFYDOCUMENT::visitSlideShapeTree(*presentation.slides().item(number), [&faces](Shape& shape) {
            const TextFrame frame = shape.textFrame();
            if (frame.isNull() || !frame.hasText())
                return true;
            const Font font = frame.textRange().font();
            if (faces.contains(font.name()) || faces.contains(font.eastAsianName()))
                frame.body()->layoutNow();
            return true;
        });
}

// Only a document that is being changed is edited; the others just paint again.
void refreshPresentations(const QStringList& faces)
{
    // Cleared before any text is laid out again, so that the new layout doesn't rest on what was
    // cached without the new faces.
    ClearRenderFontCache();
    const DocumentCollection& documents = DocumentCollection::instance();
    for (int position = 0; position < documents.count(); ++position)
        if (_Presentation& presentation = *documents.item(position); presentation.transactionTool().depth() > 0)
            fitTextsAnew(presentation, faces);
}

} // namespace

void CloudFont::download(const QVariantList& fonts)
{
    m_fontNames.clear();
    QVariantList wanted;
    for (const QVariant& item : fonts) {
        const QVariantMap font = item.toMap();
        const QString name = baseNameOf(font["name"].toString());
        // The full name is tested, as the base name may hide a path: "../x" has an empty one.
        // loadFromFolder() does its work inside this condition and comes before the test of the
        // address, so a font without an address can still come from the folder.
        if (!LocalPaths::plainName(font["name"].toString()) || name.isEmpty() ||
            KxOnlineFontController::indexOfFont(name) != -1 || loadFromFolder(name) ||
            font["file_url"].toString().isEmpty())
            continue;
        // Noted even if an earlier call is already fetching the font, so that fontNames() tells
        // what this call lacked.
        if (!m_fontNames.contains(name))
            m_fontNames.append(name);
        if (const int id = font["id"].toInt(); !m_inFlightIds.contains(id)) {
            m_inFlightIds.insert(id);
            wanted.append(font);
        }
    }
    // With nothing to fetch, finish() shows the faces that came from the folder. While a group is
    // still running it would stop that group, so the faces wait for its end instead.
    if (!wanted.isEmpty())
        startGroup(wanted);
    else if (isIdle())
        finish();
}

bool CloudFont::loadFromFolder(const QString& name)
{
    for (const QFileInfo& file : QDir(KFontAssistant::hiddenFontsDir()).entryInfoList(QDir::Files)) {
        if (file.baseName() != name)
            continue;
        if (const QStringList faces = KFT_AddPrivateFont(file.absoluteFilePath()); !faces.isEmpty()) {
            m_loadedNames += faces;
            return true;
        }
        if (file.suffix() == "ttf")
            QFile::remove(file.absoluteFilePath()); // damaged: it would stand in the way of a sound one
    }
    return false;
}

void CloudFont::startGroup(const QVariantList& fonts)
{
    const QPointer<KFontAssistant> assistant = new KFontAssistant;
    assistant->setParent(this);
    m_assistants.append(assistant);
    // A queued call can still arrive after finish() has disconnected the assistant. The pointer
    // and the list tell whether it still counts.
    const auto endsWith = [this, assistant](bool ok) {
        return [this, assistant, ok](int group) {
            if (assistant && m_assistants.contains(assistant))
                onGroupEnded(*assistant, group, ok);
        };
    };
    connect(assistant, &KFontAssistant::groupFontDownloadSuccess, this, endsWith(true), Qt::QueuedConnection);
    connect(assistant, &KFontAssistant::groupFontDownloadError, this, endsWith(false), Qt::QueuedConnection);
    connect(assistant, &KFontAssistant::fontDownloadProgress, this, &CloudFont::downloadFontProgress);
    // The group has the assistant's place in the list as its number: 0 for the first, 1 for one
    // that starts while the first is running.
    assistant->downloadGroupFonts(m_assistants.size() - 1, fonts);
}

// The texts are fitted before the signal, at which the theme's step is closed.
void CloudFont::onGroupEnded(const KFontAssistant& assistant, int group, bool ok)
{
    // Done for a failed group too: the fonts that did come are used.
    for (const FontUse& font : assistant.group(group)->fonts)
        if (font.file)
            m_loadedNames += KFT_AddPrivateFont(font.file->fontPath());
    // Assistants stay in the list until the last group ends, so its size is the number of groups.
    // With two groups, the first end gives 1 of 2 and the second calls finish().
    if (++m_finishedGroups == m_assistants.size())
        finish();
    if (ok)
        emit downloadFontSuccess();
    else
        emit downloadFontFailure();
}

void CloudFont::finish()
{
    // The list is emptied first, so this object already counts as idle while the assistants are
    // stopped.
    for (KFontAssistant* assistant : std::exchange(m_assistants, {})) {
        assistant->disconnect(this);
        assistant->stop();
        assistant->deleteLater(); // it may be the sender
    }
    m_inFlightIds.clear();
    m_finishedGroups = 0;
    // After an early stop this still shows the faces that had come by then.
    if (!m_loadedNames.isEmpty())
        refreshPresentations(std::exchange(m_loadedNames, {}));
}

void removeFetchedFonts(const QStringList& names)
{
    if (names.isEmpty())
        return;
    QDir folder(KFontAssistant::hiddenFontsDir());
    for (const QString& name : names) {
        const QString base = baseNameOf(name);
        // Asked while the font is still registered, because the next line takes it out.
        const QString path = KFT_GetPrivateFontFilePath(base);
        KFT_RemovePrivateFont(base);
        // A font of this name that lies outside the hidden folder keeps its file.
        if (!path.isEmpty() && LocalPaths::inside(folder.path(), path))
            removeOrRenameAside(path);
        for (const QFileInfo& file : folder.entryInfoList(QDir::Files))
            if (file.baseName() == base)
                folder.remove(file.fileName());
    }
    // Takes the unfinished files of any font, not just of those named.
    for (const QString& file : folder.entryList({"*.tmp"}, QDir::Files | QDir::NoSymLinks))
        folder.remove(file);
}

} // namespace slide_theme
