// The languages of the user and the texts of the application in them.
#pragma once

#include <QString>
#include <QStringList>

class QTranslator;

namespace ovrt
{
namespace i18n
{
enum LanguageFormat { LocaleName = 1, LanguageTag = 2 };

// "zh_CN", or "zh-CN" as language tag: chosen in the settings, else the system's, else "en_US".
QString language(int format = LocaleName, bool = true);
// Locale names, the one above first, then the system's others. Never empty.
QStringList userLanguages(bool = true);

void setLanguage(const QString& language); // kept in the settings; texts change at once, widgets when made anew
void loadLanguage();                       // as the settings have it, for a runtime that starts

// The host's own catalogue in the current language, for the application object to install.
QTranslator* translator();
} // namespace i18n

namespace lang
{
inline QString nameSeparator()
{
    return QStringLiteral("-");
}
} // namespace lang

namespace locale
{
inline QString nameSeparator()
{
    return QStringLiteral("_");
}
} // namespace locale

// The text in the user's language; without a catalogue entry the source text. Safe on any thread.
QString kCachedTr(const char* context, const char* source, const char* id = nullptr);
} // namespace ovrt
