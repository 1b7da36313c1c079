/*
 * Puts the faces of a font group on the slide of the command. change() gets them through
 * fontsOfGroup(), which gives nothing while the group is pending, and does the writing in a
 * callback for changeLook(). Each option falls back on a default of its own when the parameters
 * lack it.
 */
#include "zenpando/fulltext/engine/commands/kxchangefont.h"

#include "host/document/slide.h"
#include "zenpando/beautify/apply/deck/ksliderecognizedata.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/theme/changetheme/apply/theme_parts.h"
#include "zenpando/theme/colorsfonts/kfontassistant.h"

#include <algorithm>

static const FullTextCommandItem<KxChangeFont> item("ChangeFont");

std::optional<FontCommand> KxChangeFont::fontsOfGroup(int groupId)
{
    const KFontAssistant* assistant = ZenPandoManager::instance()->getFontAssistant();
    const FontGroup* group = assistant ? assistant->group(groupId) : nullptr;
    if (!group || group->pending)
        return {};
    const FontCommand fonts = group->command();
    // A group whose names are all empty counts as none, so that change() fails instead of writing
    // blank faces.
    const bool namesAny = std::ranges::any_of(fonts, [](const QString& face) { return !face.isEmpty(); });
    return namesAny ? std::optional(fonts) : std::nullopt;
}

bool KxChangeFont::isSet(const char* parameter, bool otherwise) const
{
    return parameters().value(QString::fromLatin1(parameter), otherwise).toBool();
}

HRESULT KxChangeFont::change(CommandResult& result)
{
    // Without this option the command succeeds and leaves the slide alone, even for an unknown
    // group.
    if (!isSet("replaceAllText", false))
        return S_OK;
    const std::optional<FontCommand> fonts = fontsOfGroup(result.fontGroupIndex);
    if (!slide() || slide()->isFree() || !fonts)
        return E_FAIL;
    if (recognition())
        recognition()->selectTagRecord();
    const ChangeFontFlags flags{isSet("replaceThemeFont", true), isSet("replaceOtherFont", true)};
    return changeLook({slide()}, SlideMemory::Fonts, [&] {
        applyFonts(flags, *slide(), *fonts, recognition() ? recognition()->store.get() : nullptr);
        // These fonts come from the parameters, not from the group, and go to the design rather
        // than to the slide alone.
        if (isSet("isUpdataDocTheme", false))
            applyThemeFontData(parameters()["font"].toMap()["fonts"].toList(), slide()->design());
        return S_OK;
    });
}
