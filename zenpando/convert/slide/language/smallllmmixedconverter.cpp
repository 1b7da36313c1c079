/*
 * Asks the small model first, and a language model after it only when the page turns out to be a
 * title or an end page. Both converters are kept after they have finished, because buildTree takes
 * the small model's tree and adds the other's texts to it. The small model's failure ends the run;
 * the language model's failure merely leaves its texts out.
 */
#include "zenpando/convert/slide/language/smallllmmixedconverter.h"

#include "host/document/presentation.h"
#include "zenpando/convert/slide/convert_log.h"
#include "zenpando/convert/slide/language/llmconverter.h"
#include "zenpando/convert/slide/smallmodel/smallmodelconverter.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/spans.h"

#include <algorithm>

using namespace beautify_common_data;

namespace slide_convert
{

SmallLLMMixedConverter::SmallLLMMixedConverter() = default;

SmallLLMMixedConverter::~SmallLLMMixedConverter() = default;

void SmallLLMMixedConverter::start(const ConvertParams& params)
{
    m_slide = SlideReference(&slideOf(params));
    // A second start must not merge what the language model said of an earlier slide, so flag and
    // model go before anything new is asked.
    m_hasLanguageAnswer = false;
    m_languageModel.reset();
    m_smallModel = std::make_unique<SmallModelConverter>();
    connect(m_smallModel.get(), &IConverter::identifyFinished, this, &SmallLLMMixedConverter::onSmallModelFinished);
    m_smallModel->start(params);
}

void SmallLLMMixedConverter::onSmallModelFinished(bool isUsable)
{
    const QString kind = m_smallModel->pageKind();
    _Slide* slide = m_slide.slide();
    // When the slide has vanished in the meantime, the small model's verdict is passed on
    // unchanged and the second question is skipped.
    if (!isUsable || !slide || (kind != "title" && kind != "endPage")) {
        emit identifyFinished(isUsable);
        return;
    }
    m_languageModel = std::make_unique<LLMConverter>();
    connect(m_languageModel.get(), &IConverter::identifyFinished, this, [this](bool hasAnswered) {
        m_hasLanguageAnswer = hasAnswered;
        emit identifyFinished(true); // without it the small model's tree is good enough
    });
    // The index is taken from the slide anew, since slides may have been moved while the small
    // model was working.
    m_languageModel->start({.presentation = &slide->presentation(), .slideIndex = slide->index()});
}

RootPtr SmallLLMMixedConverter::buildTree(const ShapeGuids& guids)
{
    RootPtr tree = m_smallModel->buildTree(guids);
    if (tree && m_hasLanguageAnswer)
        mergeTrees(*tree, *m_languageModel->buildTree(guids));
    return tree;
}

void SmallLLMMixedConverter::mergeTrees(Root& tree, const Root& found) const
{
    auto* page = dynamic_cast<Page*>(tree.rootNode.get());
    const auto* foundPage = dynamic_cast<const Page*>(found.rootNode.get());
    if (!page || !foundPage)
        return;
    for (const NodePtr& child : foundPage->children()) {
        // Cast without a test, so the found tree must hold nothing but spans directly below its
        // page, as the Year, Contact and Company nodes of LLMConverter are.
        const auto& text = static_cast<const Span&>(*child);
        // Type and text must both match: a Year "2024" is skipped if the page has that Year, but
        // not if it has a title "2024". Only direct children are compared. Nodes added in this
        // loop count too, so a year found twice is added once.
        const bool isKnown = std::any_of(page->children().begin(), page->children().end(), [&](const NodePtr& own) {
            const auto* span = dynamic_cast<const Span*>(own.get());
            return span && span->nodeType() == text.nodeType() && span->text == text.text;
        });
        if (isKnown)
            continue;
        NodePtr node = createNode(text.nodeType());
        static_cast<Span&>(*node).text = text.text;
        page->addChild(std::move(node));
    }
}

} // namespace slide_convert
