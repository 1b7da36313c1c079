/*
 * Serves translated texts from one catalogue that the whole process shares behind a read-write
 * lock. A lookup first makes sure that some language is loaded, the system's if none has been yet,
 * and then reads under the read lock, while load swaps the texts under the write lock. Choosing a
 * language stores it in the settings and then loads it the way a starting runtime does.
 */
#include "host/runtime/language.h"

#include "host/runtime/settings.h"

#include <QCoreApplication>
#include <QLocale>
#include <QReadWriteLock>
#include <QTranslator>

namespace
{
const QString settingName = QStringLiteral("language");

struct Catalogue {
    QReadWriteLock lock;
    QTranslator texts;
    QString language;
};

Catalogue& catalogue()
{
    static Catalogue* const catalogue = new Catalogue; // texts are asked for until the very end
    return *catalogue;
}

QString systemLanguage()
{
    const QString name = QLocale::system().name();
    return name.contains(QLatin1Char('_')) ? name : QStringLiteral("en_US"); // the neutral locale is called "C"
}

void load(const QString& language)
{
    Catalogue& own = catalogue();
    const QWriteLocker lock(&own.lock);
    // Also settles the case of two threads that both leave ensureLoaded's check empty-handed: the
    // second finds the work done.
    if (own.language == language)
        return;
    // Kept even when no catalogue fits, so "fr_FR" is still reported as the language while its
    // texts come from the English one.
    own.language = language;
    const QString folder = QStringLiteral(":/host/translations");
    // Other languages are served in English, whose catalogue holds the names that files are known by.
    if (!own.texts.load(QStringLiteral("pando_") + language, folder))
        own.texts.load(QStringLiteral("pando_en"), folder);
}

void ensureLoaded()
{
    {
        // This lock has to end before load is called, since a QReadWriteLock cannot turn from
        // reading to writing and the thread would wait for itself.
        const QReadLocker lock(&catalogue().lock);
        if (!catalogue().language.isEmpty())
            return;
    }
    load(systemLanguage());
}
} // namespace

namespace ovrt
{
QString i18n::language(int format, bool)
{
    ensureLoaded();
    const QReadLocker lock(&catalogue().lock);
    QString language = catalogue().language;
    return format == LanguageTag ? language.replace(locale::nameSeparator(), lang::nameSeparator()) : language;
}

QStringList i18n::userLanguages(bool)
{
    QStringList languages{language()};
    for (QString name : QLocale::system().uiLanguages()) {
        // Qt lists these with hyphens. "de-DE" becomes "de_DE" first, or the test for duplicates
        // would miss it.
        name.replace(lang::nameSeparator(), locale::nameSeparator());
        if (name != QLatin1String("C") && !languages.contains(name))
            languages.append(name);
    }
    return languages;
}

void i18n::setLanguage(const QString& language)
{
    KSettings().setValue(settingName, language);
    loadLanguage();
}

void i18n::loadLanguage()
{
    const QString chosen = KSettings().value(settingName).toString();
    load(chosen.isEmpty() ? systemLanguage() : chosen);
}

QTranslator* i18n::translator()
{
    ensureLoaded();
    return &catalogue().texts;
}

QString kCachedTr(const char* context, const char* source, const char* id)
{
    // A null source gives a null QString, a null context the source text as it is.
    if (!context || !source)
        return QString::fromUtf8(source);
    ensureLoaded();
    {
        const QReadLocker lock(&catalogue().lock);
        const QString text = catalogue().texts.translate(context, source, id);
        if (!text.isEmpty())
            return text;
    }
    // When no installed translator knows the text either, Qt answers the source.
    return QCoreApplication::translate(context, source, id); // the catalogues of add-ons
}
} // namespace ovrt
