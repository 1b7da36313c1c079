/*
 * Pairs each card with a bar of text on its upper edge when the card's outline has the bar's
 * colour or its pale ground has the bar's hue. Later it gives the card that outline or ground back
 * if the bar has kept its colour and the card hasn't. The constructor stores shape ids and the
 * colours of that moment, and keep finds the shapes again and compares what they show now. So the
 * object must be built before the colours change, and keep called once the bars have theirs.
 */
#include "zenpando/beautify/apply/memory/colours/cards/headed_cards.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/seen_areas.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;

// On its upper edge, or right above it.
static bool isHeadOf(const Thing& bar, const Thing& card)
{
    constexpr double nearly = 0.6, most = 0.4; // of the bar's height, of the card's
    constexpr double tolerance = 2;            // points
    const QRectF &head = bar.frame, &frame = card.frame;
    // For a card 100 high, a bar 30 high passes as 30 < 40, and its centre must lie less than 18
    // from the card's top. A bar without text or with the page's fill is no heading.
    return &bar != &card && !bar.isOfTable() && bar.fill && !bar.fill->isOfPage && !bar.text.trimmed().isEmpty() &&
           head.height() < most * frame.height() && head.left() > frame.left() - tolerance &&
           head.right() < frame.right() + tolerance &&
           std::abs(head.center().y() - frame.top()) < nearly * head.height();
}

HeadedCards::HeadedCards(const std::vector<Thing>& things)
{
    for (const Thing& card : things)
        for (const Thing& bar : things) {
            if (card.isOfTable() || !isHeadOf(bar, card))
                continue;
            const QRgb ofHead = bar.fill->color;
            const int shape = card.place.first, head = bar.place.first;
            // Edge and ground are tested apart, so one card can give two entries. The edge must
            // match the bar's colour within colored::same, while a tint is paler than its bar and
            // is compared by hue.
            if (card.stroke && differenceBetween(card.stroke->color, ofHead) <= colored::same)
                m_cards.push_back({shape, Part::Edge, *card.stroke, head, ofHead});
            if (card.ground && colored::isPale(card.ground->color) &&
                areOfOneHue(card.ground->color, ofHead, colored::otherHue, colored::leastTint))
                m_cards.push_back({shape, Part::Ground, *card.ground, head, ofHead});
        }
}

HRESULT HeadedCards::keep(_Slide& slide) const
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (const Card& card : m_cards) {
        Shape *shape = slide.shapes().findById(card.shape), *bar = slide.shapes().findById(card.head);
        const std::optional<Paint> head = bar ? colored::paintOf(bar->fill(), theme, 0) : std::nullopt;
        if (!shape || !head || differenceBetween(head->color, card.ofHead) > colored::same)
            continue;
        const bool isEdge = card.part == Part::Edge;
        const std::optional<Paint> now = colored::paintOf(isEdge ? shape->line().fill() : shape->fill(), theme, 0);
        // A colour that has lost its hue, or is still near the former one, is left as the new look
        // made it. So is a ground that is no longer pale.
        if (!now || !hasHue(now->color, colored::leastTint) ||
            hueDistance(now->color, card.former.color) < colored::otherHue ||
            (isEdge ? !isSeenIn(slide, *shape, now->color, card.former.color) : !colored::isPale(now->color)))
            continue;
        const OwnColors own(*shape);
        if (isEdge) {
            drawing::Outline line = shape->line();
            line.setFill(colored::fixed(card.former));
            shape->setLine(line);
        } else {
            shape->setFill(colored::fixed(card.former));
        }
        // A failure ends the loop, and the cards after this one are not visited.
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
