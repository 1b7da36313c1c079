/*
 * Picks one of three diagram functions by the origin and the number of the texts, and keeps to
 * that choice in m_source.
 */
#include "zenpando/assistant/diagram/zentexttosmartartservice.h"

#include "zenpando/assistant/diagram/smartart_variants.h"

AiBeautifyFunc* ZENTextToSmartArtService::createFunc(int, const ChatCall& call)
{
    if (m_source == Source::Undecided) {
        const QVariant count = call.params.value(QStringLiteral("SelectionTextCount"));
        // A missing "isLLM" counts as true. With it false, a count of 1 gives OneText, 3 gives
        // SeveralTexts, and no count gives Message.
        const bool isWritten = call.params.value(QStringLiteral("isLLM"), true).toBool() || !count.isValid();
        m_source = isWritten ? Source::Message : count.toInt() < 2 ? Source::OneText : Source::SeveralTexts;
    }
    switch (m_source) {
    case Source::OneText:
        return new AISmallModelSingleTextToSmartArtFunc(call, this);
    case Source::SeveralTexts:
        return new AISmallModelMultipleTextToSmartArtFunc(call, this);
    default:
        return new AILLMTextToSmartArtFunc(call, this);
    }
}
