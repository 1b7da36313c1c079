#include "zenpando/theme/template/themetemplateoptions.h"

#include "host/runtime/kfpccomb.h"

#include <cmath>
#include <limits>

namespace
{

constexpr int applyItem = 54931;
constexpr int layoutItem = 55358;

void readSwitch(const KFpccombBlock& item, const char* key, bool& value)
{
    if (const KFpccombEntry entry = item.entries.value(key); entry.type == KFpccombEntry::YesNo)
        value = entry.value.toBool();
}

void readChartTypes(ThemeTemplateOptions& options, const KFpccombEntry& array)
{
    options.targetChartTypes.clear();
    for (const QVariant& element : array.value.toList()) {
        const bool isNumber = element.type() == QVariant::Double || element.type() == QVariant::LongLong;
        const double number = element.toDouble();
        if (isNumber && std::abs(number - std::trunc(number)) < array.precision &&
            std::abs(number) < std::numeric_limits<int>::max())
            options.targetChartTypes.insert(qRound(number));
    }
}

void readApplyOptions(ThemeTemplateOptions& options, const KFpccombBlock& item)
{
    const QString type = item.entries.value("applyType").value.toString();
    if (type == "fore_same_index")
        options.applyType = ThemeTemplateOptions::SameIndex;
    else if (type == "fore_from_tag")
        options.applyType = ThemeTemplateOptions::FromTag;
    if (const KFpccombEntry types = item.entries.value("targetChartTypes"); types.value.type() == QVariant::List)
        readChartTypes(options, types);
    readSwitch(item, "isApplyResourceDgm", options.isApplyResourceDgm);
}

void readLayoutOptions(ThemeTemplateOptions& options, const KFpccombBlock& item)
{
    readSwitch(item, "keep_picture", options.keep_picture);
    readSwitch(item, "isusertemplatefollowslayout", options.isusertemplatefollowslayout);
    readSwitch(item, "isquarxtemplatefollowslayout", options.isquarxtemplatefollowslayout);
    readSwitch(item, "repeat_standard_layout", options.repeat_standard_layout);
}

} // namespace

void loadThemeTemplateOptions(ThemeTemplateOptions& options)
{
    if (options.loaded)
        return;
    const auto apply = KFpccomb::getInstance()->getData(applyItem);
    const auto layout = KFpccomb::getInstance()->getData(layoutItem);
    if (apply)
        readApplyOptions(options, *apply);
    if (layout)
        readLayoutOptions(options, *layout);
    options.loaded = apply || layout;
}

void copyThemeTemplateOptions(ThemeTemplateOptions& destination, const ThemeTemplateOptions& source)
{
    const bool loaded = destination.loaded;
    destination = source;
    destination.loaded = loaded;
}
