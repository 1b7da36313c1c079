// The small model, and for title and end pages what the assistant finds beside it.
#pragma once

#include "zenpando/convert/slide/iconverter.h"
#include "zenpando/document/slides/slidereference.h"

namespace slide_convert
{

class LLMConverter;
class SmallModelConverter;

class SmallLLMMixedConverter : public IConverter
{
    Q_OBJECT

public:
    SmallLLMMixedConverter();
    ~SmallLLMMixedConverter() override;

    void start(const ConvertParams& params) override;
    RootPtr buildTree(const ShapeGuids& guids) override;

private:
    void onSmallModelFinished(bool isUsable);
    void mergeTrees(beautify_common_data::Root& tree, const beautify_common_data::Root& found) const;

    SlideReference m_slide;
    std::unique_ptr<SmallModelConverter> m_smallModel;
    std::unique_ptr<LLMConverter> m_languageModel;
    bool m_hasLanguageAnswer = false;
};

} // namespace slide_convert
