/*
 * Writes one colour or font scheme to an XML file of its own and reads it back. Both kinds share a
 * pair of templates: the scheme class handles the XML below the root, and the public functions
 * pick the root's name, which has to be the same for writing and reading. Failures come back as
 * false or null, without a reason.
 */
#include "host/drawing/themefiles.h"

#include "host/runtime/folders.h"

#include <QFile>
#include <QSaveFile>

#include <sstream>

namespace drawing
{

namespace
{

constexpr const char drawingNamespace[] = "http://schemas.openxmlformats.org/drawingml/2006/main";

template<class Scheme>
bool writeScheme(const Scheme& scheme, const char* name, const QString& path)
{
    pugi::xml_document document;
    pugi::xml_node root = document.append_child(name);
    root.append_attribute("xmlns:a") = drawingNamespace;
    scheme.write(root);
    std::ostringstream text;
    document.save(text, "  ");

    // The data goes to a temporary file that takes the place of the target only in commit(). A
    // step that fails ends the chain before that, so the older file is kept.
    QSaveFile file(path);
    return file.open(QIODevice::WriteOnly) && file.write(QByteArray::fromStdString(text.str())) >= 0 &&
           file.flush() && file.commit();
}

template<class Scheme>
std::unique_ptr<Scheme> readScheme(const char* name, const QString& path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return nullptr;
    const QByteArray text = file.readAll();
    pugi::xml_document document;
    // A well-formed file with another root gives null as well, for instance a font scheme read as
    // colours.
    if (!document.load_buffer(text.constData(), static_cast<size_t>(text.size())) || !document.child(name))
        return nullptr;
    return std::make_unique<Scheme>(Scheme::read(document.child(name)));
}

} // namespace

bool SimpleThemeExport::exportColorScheme(const ThemeColorScheme& scheme, const QString& path)
{
    return writeScheme(scheme, "a:clrScheme", path);
}

bool SimpleThemeExport::exportFontScheme(const ThemeFontScheme& scheme, const QString& path)
{
    return writeScheme(scheme, "a:fontScheme", path);
}

std::unique_ptr<ThemeColorScheme> SimpleThemeParse::readColorScheme(const QString& path)
{
    return readScheme<ThemeColorScheme>("a:clrScheme", path);
}

std::unique_ptr<ThemeFontScheme> SimpleThemeParse::readFontScheme(const QString& path)
{
    return readScheme<ThemeFontScheme>("a:fontScheme", path);
}

QString SimpleThemeParse::customThemePath(bool colors)
{
    return ovrt::dirs::zavuriData() + QLatin1String("/document theme/")
           + (colors ? QLatin1String("theme colors/") : QLatin1String("theme fonts/"));
}

} // namespace drawing
