/*
 * Judges names by their characters and paths by where they really lead. For a path, folder and
 * target are resolved in the file system, then the check climbs from the target towards the root
 * until it meets the folder. An error while resolving answers false.
 */
#include "host/runtime/localpaths.h"

#include <QFile>

#include <algorithm>
#include <filesystem>

namespace LocalPaths
{
namespace
{
constexpr int LongestName = 255; // bytes
}

bool plainName(const QString& text)
{
    // The length counts UTF-8 bytes: 100 characters of three bytes make 300 and are refused.
    if (text.isEmpty() || text == QLatin1String(".") || text == QLatin1String("..") ||
        text.toUtf8().size() > LongestName)
        return false;
    return std::none_of(text.begin(), text.end(), [](QChar c) {
        return c == QLatin1Char('/') || c == QLatin1Char('\\') || c.category() == QChar::Other_Control;
    });
}

bool inside(const QString& folder, const QString& path)
{
    namespace fs = std::filesystem;
    if (folder.isEmpty() || path.isEmpty() || path.contains(QChar::Null))
        return false;

    std::error_code error;
    const fs::path base = fs::canonical(QFile::encodeName(folder).toStdString(), error);
    if (error)
        return false;
    // Follows links as far as the path exists and tidies the rest by text: "/d/new/../../x"
    // becomes "/x", which is not below "/d".
    const fs::path place = fs::weakly_canonical(QFile::encodeName(path).toStdString(), error);
    if (error)
        return false;

    // What is left of links now leads to nothing yet, but a file written there would land outside.
    for (fs::path step = place; step != step.root_path(); step = step.parent_path()) {
        // Whole path steps are compared, so "/data-old" does not pass as lying below "/data".
        if (step == base)
            return place != base;
        if (fs::is_symlink(fs::symlink_status(step, error)))
            return false;
    }
    // The loop stops before the root, so a folder that is the root itself is decided here.
    return base == base.root_path() && place != base;
}
} // namespace LocalPaths
