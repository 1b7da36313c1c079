// Puts fetched resources to use. Of the type "online_font": fonts that lie as "(name).ttf" in the user's folder
// "pomraFonts" serve all texts at once, and again after the next start.
#pragma once

#include <QVariantMap>

class KPomraResApplySDK
{
public:
    static KPomraResApplySDK* getInstance();

    enum FontAction {
        FontOfFile = 2, // "fontFamily", "fontFilePath"; "copyFile" keeps a copy in the folder
        FontOfName = 3, // "fontName", one that is there already
        FontList = 4    // "installedFonts", names
    };
    // "applyAction" says which; "addRecentFont" enters the fonts among the recent ones. Answers {"is_ok"}.
    bool pomraResApply(const QVariantMap& request, const QVariantMap& parameters, QVariantMap& result);

    static QString fontFolder(); // ends with a slash
    void registerKeptFonts();    // at the start
};
