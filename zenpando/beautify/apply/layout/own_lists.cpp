#include "zenpando/beautify/apply/layout/own_lists.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/apply/layout/unit_paragraphs.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using text::PropertySet;

namespace
{

// A coloured mark may be lost on a card.
bool isSeenAt(const Shape& place, const SlideGrounds& grounds, const PropertySet& bullet)
{
    const text::PropertyValue* value = bullet.find(text::BulletColor);
    const auto* color = value ? std::get_if<drawing::Color>(value) : nullptr;
    if (!color || bullet.get(text::BulletColorFollows) > 0)
        return true;
    const std::optional<QColor> ground = grounds.behind(place.frame());
    const QRgb ink = color->toRgb(place.page().themeAgent().interpreter());
    return !ground || drawing::contrast(ink, ground->rgb()) >= drawing::visibleContrast;
}

// A square needs more room than a dot: as much as it had, by the size of the letters.
int missingRoom(const PropertySet& own, int ownSize, const PropertySet& format, int size)
{
    constexpr double most = 1.5; // of its size
    if (own.get(text::BulletCharacterProperty) == format.get(text::BulletCharacterProperty))
        return 0;
    const double share = std::min(most, -double(own.get(text::FirstLineIndent)) / std::max(1, ownSize));
    return std::max(0, int(share * size) + format.get(text::FirstLineIndent));
}

} // namespace

void keepOwnList(TextLook& formats, const std::vector<UnitParagraph>& paragraphs, const Shape& place)
{
    const bool keepsMarks = std::ranges::none_of(formats, [](const ParagraphLook& one) {
        return one.paragraph.isOwn(text::BulletColor) && one.paragraph.get(text::BulletColorFollows) <= 0;
    });
    const SlideGrounds grounds(place.page());
    int pointSize = 0, shift = 0; // of the last point above
    for (size_t i = 0; i < formats.size(); ++i) {
        if (paragraphs[i].stretches.empty())
            continue;
        auto& [format, run] = formats[i];
        const text::TextBody& body = *paragraphs[i].shape->drawing().textBody();
        const int start = paragraphs[i].stretches.front().start, ownSize = body.runProperties(start).size();
        const bool isPoint = paragraphLevel(format) == 0;
        if (!isPoint)
            run.setSize(std::max(run.size(), std::min(pointSize, int(ownSize * body.shownFontScale()))));
        pointSize = isPoint ? run.size() : pointSize;
        const PropertySet own = body.paragraphProperties(start);
        if (!keepsMarks || own.bulletKind() != BulletCharacter || format.bulletKind() != BulletCharacter)
            continue;
        const int room = missingRoom(own, ownSize, format, run.size());
        shift = isPoint ? room : shift;
        format.set(text::LeftIndent, format.get(text::LeftIndent) + room + (isPoint ? 0 : shift));
        format.set(text::FirstLineIndent, format.get(text::FirstLineIndent) - room);
        copyBullet(own, format);
        if (!isSeenAt(place, grounds, own)) {
            format.clear(text::BulletColor);
            format.set(text::BulletColorFollows, 1);
        }
    }
}
