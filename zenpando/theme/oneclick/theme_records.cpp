/*
 * Turns the record of a fetched theme into nested maps with text keys. toTemplateInfoMap joins the
 * theme's file, the facts about its use, its colors and the result of toFontsMap, which can also
 * be called alone. Fields go in unchecked, so one that was not filled in appears with its default,
 * such as an id of -1.
 */
#include "zenpando/theme/oneclick/theme_records.h"

#include "zenpando/document/base/active_document.h"

namespace slide_theme
{

namespace
{

QVariantMap fileOf(const ThemeFontInfo& font)
{
    return {{"file_size", font.file_size},
            {"id", font.mb_id},
            {"md5", font.md5},
            {"name", font.resource_name},
            {"storage_url", font.storage_url}};
}

// The theme's own file, with its fonts nested under "extra"; toTemplateInfoMap makes it the single
// entry of "lists".
QVariantMap fileOf(const ThemeTemplateFetchData& data)
{
    QVariantList fonts;
    for (const ThemeFontInfo& font : data.fonts)
        fonts.append(fileOf(font));
    return {{"extra", QVariantMap{{"file_key", data.fileKey}, {"font_list", fonts}, {"id", data.templateFileId}}},
            {"file_size", data.fileSize},
            {"id", data.templateFileId},
            {"md5", data.md5},
            {"option_cdn_url_list", QString()},
            {"storage_url", data.storageUrl}};
}

// Only a mobanType of 1 is written as free; any other value, the default of -1 included, is
// written as paid.
QVariantMap factsOf(const ThemeTemplateFetchData& data)
{
    // Counted in the presentation that is active at the time of the call, not taken from the
    // record; both page counts get this number.
    const int pages = BEAUTIFYDOCUMENT::getActivePresentationSlideCount();
    return {{"first_entry", data.firstEntry},
            {"second_entry", data.secondEntry},
            {"is_login", "true"},
            {"resource_id", data.templateId},
            {"resource_name", data.name},
            {"resource_type", "beauty_themeppt"},
            {"file_type", data.fileType},
            {"color", data.colorName},
            {"total_pages", pages},
            {"apply_pages", pages},
            {"current_form", "pop_ups"},
            {"default_form", "pop_ups"},
            {"payment_type", data.mobanType == 1 ? QStringLiteral("免费模板") : QStringLiteral("收费模板")}};
}

} // namespace

QVariantMap toTemplateInfoMap(const ThemeTemplateFetchData& data)
{
    return {{"datas", QVariantMap{{"id", data.templateFileId}, {"name", data.name}}},
            {"lists", QVariantList{fileOf(data)}},
            {"templateInfo", factsOf(data)},
            {"color", data.color},
            {"fonts", toFontsMap(data)}};
}

// In the result of toTemplateInfoMap each font appears twice: in short form in the theme's file
// entry, and here with three more keys.
QVariantMap toFontsMap(const ThemeTemplateFetchData& data)
{
    QVariantList fonts;
    for (const ThemeFontInfo& font : data.fonts) {
        QVariantMap entry = fileOf(font);
        // The same URL stands under "file_url" and "storage_url".
        entry.insert({{"file_url", font.storage_url}, {"font_type", font.font_type}, {"use_type", font.use_type}});
        fonts.append(entry);
    }
    return {{"lists", fonts}};
}

} // namespace slide_theme
