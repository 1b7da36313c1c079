#include "zenpando/document/diagrams/diagram_content.h"

#include "zenpando/document/diagrams/diagrammodel.h"
#include "zenpando/document/units/scheme_color_tags.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using text::PropertySet;

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr int clearMissing = 2; // mode of TextBody::apply

// What belongs to the words and not to the diagram: emphasis, links, languages.
const std::vector<quint32> propertiesOfWords = {
    text::RunBaseline,    text::RunCapitals,   text::RunLanguage,       text::RunClickLink,     text::RunSpellingMark,
    text::RunBookmark,    text::RunDirtyMark,  text::RunSecondLanguage, text::RunUprightDigits, text::RunHoverLink,
    text::RunEqualHeight, text::RunNoProofing, text::RunBold,           text::RunItalic,        text::RunUnderline,
    text::RunStrike,      text::RunOutline,    text::RunSpacing,        text::RunHighlight,     text::RunEffects};

const std::vector<quint32> propertiesOfLists = {
    text::BulletCharacterProperty, text::BulletFont,         text::BulletSize,
    text::BulletPicture,           text::BulletColor,        text::BulletNumberingStyle,
    text::BulletListIndex,         text::OutlineLevel,       text::BulletStartNumber,
    text::BulletListLevel,         text::BulletKindProperty, text::BulletColorFollows,
    text::BulletSizeFollows,       text::BulletFontFollows,  text::LeftIndent,
    text::FirstLineIndent};

std::vector<PropertySet> paragraphsOf(const text::TextBody& body)
{
    std::vector<PropertySet> paragraphs;
    for (int i = 0; i < body.paragraphCount(); ++i)
        paragraphs.push_back(body.paragraphProperties(body.paragraph(i).start));
    return paragraphs;
}

// Lists keep their look, also what they have from the shape that they come from.
HRESULT keepLists(text::TextBody& body, std::vector<PropertySet> paragraphs)
{
    for (int i = 0; i < body.paragraphCount() && i < int(paragraphs.size()); ++i) {
        PropertySet& paragraph = paragraphs[size_t(i)];
        for (const quint32 property : propertiesOfLists)
            paragraph.pin(property);
        const text::TextSpan span = body.paragraph(i);
        if (const HRESULT code = body.apply(paragraph, span.start, span.length); failed(code))
            return code;
    }
    return S_OK;
}

// The text gets the size, the face and the arrangement of the place.
HRESULT copyText(Shape& from, Shape& to)
{
    const text::TextBody* source = getShapeTextBody(&from.drawing());
    text::TextBody* target = getShapeTextBody(&to.drawing());
    if (!source || !target)
        return E_FAIL;
    PropertySet characters = target->runProperties(0);
    PropertySet paragraph = target->paragraphProperties(0);
    KTextPropBase::ClearProps(characters, propertiesOfWords);
    if (!hasRecordedTextColor(from.drawing()))
        KTextPropBase::ClearProps(characters, {text::RunFill}); // the user's own

    HRESULT code = target->copyFrom(*source);
    const std::vector<PropertySet> paragraphs = paragraphsOf(*source);
    const auto isListed = [](const PropertySet& one) { return one.bulletKind() > 0; };
    if (succeeded(code) && std::any_of(paragraphs.begin(), paragraphs.end(), isListed)) {
        KTextPropBase::ClearProps(paragraph, propertiesOfLists);
        code = keepLists(*target, paragraphs);
    }
    if (succeeded(code))
        code = target->apply(characters, 0, -1, clearMissing);
    if (succeeded(code))
        code = target->apply(paragraph, 0, -1, clearMissing);
    return failed(code) ? code : target->layoutNow();
}

HRESULT copyPicture(const drawing::PictureAtomPtr& picture, Shape& to)
{
    if (!picture)
        return S_FALSE;
    const HRESULT code = to.picture().replace(picture);
    return failed(code) ? code : to.picture().cropToFill();
}

// Only texts and pictures can move: an item with a table or a chart of the user's can't be replaced.
HRESULT copyContent(const KPandoBeautifyUnit& from, Shape& to)
{
    return from.isUnitTypeDOrJ() ? copyPicture(from.fillBlip(), to) : copyText(*from.shape(), to);
}

bool hasContent(const KPandoBeautifyUnit& unit)
{
    return unit.isTextLikeUnit() || unit.isUnitTypeTheta() || unit.hasUserContent(false, false);
}

// What an item holds goes to the places of the same kind in the other item.
HRESULT copyItem(const DiagramNode& from, const DiagramNode* to)
{
    std::vector<const DiagramNode*> places = to ? to->contentNodes() : std::vector<const DiagramNode*>();
    for (const DiagramNode* node : from.contentNodes()) {
        const auto found = std::find_if(places.begin(), places.end(), [&](const DiagramNode* other) {
            return other->shape() && other->unit().unitTypeLetter() == node->unit().unitTypeLetter();
        });
        const DiagramNode* place = found == places.end() ? nullptr : *found;
        if (place)
            places.erase(found);
        if (!node->shape() || !hasContent(node->unit()))
            continue;
        if (const HRESULT code = place ? copyContent(node->unit(), *place->shape()) : E_FAIL; failed(code))
            return code;
    }
    return S_OK;
}

void collectOrnaments(const DiagramNode& node, std::vector<Shape*>& found)
{
    if (node.shape() && node.unit().isUnitTypeI())
        found.push_back(node.shape());
    for (const DiagramNode::Group& group : node.groups())
        for (const auto& part : group.nodes)
            collectOrnaments(*part, found);
}

std::vector<Shape*> ornamentsOf(const DiagramNode* node)
{
    std::vector<Shape*> found;
    if (node)
        collectOrnaments(*node, found);
    return found;
}

// Users write months or years over the numbers of items. A text that the item with the same number has in the new
// diagram, too, is the template's.
HRESULT copyOrnamentTexts(const DiagramNode& from, const DiagramNode* sameNumber, const DiagramNode* to)
{
    const std::vector<Shape*> old = ornamentsOf(&from);
    const std::vector<Shape*> known = ornamentsOf(sameNumber);
    const std::vector<Shape*> places = ornamentsOf(to);
    for (size_t i = 0; i < old.size(); ++i) {
        const QString text = old[i]->textFrame().textRange().text();
        if (text.trimmed().isEmpty() || (i < known.size() && text == known[i]->textFrame().textRange().text()))
            continue;
        if (const HRESULT code = i < places.size() ? copyText(*old[i], *places[i]) : E_FAIL; failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT copyDiagramContent(const DiagramNode& from, const DiagramNode& to, const Shape& selected, bool after)
{
    const DiagramNode* content = from.findContent(selected);
    const DiagramNode* chosen = content ? content->item() : nullptr;
    if (!chosen)
        return E_FAIL;
    const int kind = unitTypeLetterIndex(chosen->unit().unitTypeLetter());
    const std::vector<const DiagramNode*> siblings = from.parts(kind);
    if (to.parts(kind).size() != siblings.size() + 1)
        return E_FAIL;
    const size_t gap = size_t(std::find(siblings.begin(), siblings.end(), chosen) - siblings.begin()) + (after ? 1 : 0);
    for (const DiagramNode::Group& group : from.groups()) {
        const std::vector<const DiagramNode*> items = from.parts(group.letterIndex);
        const std::vector<const DiagramNode*> places = to.parts(group.letterIndex);
        // An item can also be a text and a picture side by side: what has one for each item moves along.
        const bool moves = items.size() == siblings.size() && places.size() == items.size() + 1;
        // From behind: an item's own number in the new diagram must not be written yet.
        for (size_t i = items.size(); i-- > 0;) {
            const size_t number = moves && i >= gap ? i + 1 : i; // the one between keeps what the file says
            const DiagramNode* place = number < places.size() ? places[number] : nullptr;
            HRESULT code = copyItem(*items[i], place);
            if (succeeded(code))
                code = copyOrnamentTexts(*items[i], i < places.size() ? places[i] : nullptr, place);
            if (failed(code))
                return code;
        }
    }
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
