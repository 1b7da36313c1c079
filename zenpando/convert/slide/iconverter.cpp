/*
 * Decides which converter is to read a slide, and builds it. A forced layout recognition comes
 * before the number among the server's parameters, and where no whole number is given the small
 * model is taken. Both decisions sit in function statics, so the first call fixes them for the
 * life of the process.
 */
#include "zenpando/convert/slide/iconverter.h"

#include "host/runtime/kfpccomb.h"
#include "zenpando/convert/slide/config_items.h"
#include "zenpando/convert/slide/convert_log.h"
#include "zenpando/convert/slide/language/llmconverter.h"
#include "zenpando/convert/slide/language/smallllmmixedconverter.h"
#include "zenpando/convert/slide/layout/cvmodelconverter.h"
#include "zenpando/convert/slide/smallmodel/smallmodelconverter.h"
#include "zenpando/document/base/feature_parameters.h"

#include <cmath>

namespace slide_convert
{

namespace
{

constexpr int modelParameters = 44068;
constexpr int slideParameters = 48309;

ModelType readModelType()
{
    if (recognizeTypeSetting())
        return ModelType::Layout;
    const auto block = KFpccomb::getInstance()->getData(modelParameters);
    const KFpccombEntry item = block ? block->entries.value("newSlideBeautifyModelType") : KFpccombEntry();
    if (!isWholeNumber(item))
        return ModelType::Small;
    const int type = configItemIntValue(item);
    logInfo("getSlideConvertModelType", QString::number(type));
    // The number isn't checked against the enumerators: a 7 becomes a ModelType without a name,
    // which the default branch of createConverter answers with the small model.
    return ModelType(type);
}

} // namespace

ModelType getSlideConvertModelType()
{
    static const ModelType type = readModelType();
    return type;
}

bool recognizeTypeSetting()
{
    static const bool isForced = jsonString(slideParameters, "rocognize_type", {}) == "cv"; // spelt so
    return isForced;
}

std::unique_ptr<IConverter> createConverter(ModelType type)
{
    switch (type) {
    case ModelType::Language:
        return std::make_unique<LLMConverter>();
    case ModelType::SmallAndLanguage:
        return std::make_unique<SmallLLMMixedConverter>();
    case ModelType::Layout:
        return std::make_unique<CvModelConverter>();
    default:
        return std::make_unique<SmallModelConverter>();
    }
}

} // namespace slide_convert
