/*
 * Reads the bullets and levels of a text and moves one paragraph to another level.
 * setOutlineLevel() looks for a model in three places: a paragraph of that level in the text, then
 * one in the sample, and failing both it goes on from the text's deepest paragraph. Each way ends
 * in alignLevelNumbering(). Property sets are read, changed and then applied to the paragraph's
 * span, so whatever is still needed from the old state has to be read before the first apply. The
 * first failure ends the work and is returned.
 */
#include "zenpando/textbox/outline/outline_levels.h"

#include "host/text/fonts.h"
#include "host/text/numbering.h"
#include "host/text/textbody.h"
#include "zenpando/document/recognition/paragraph_formats.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using text::PropertySet;
using text::TextBody;
using text::TextSpan;

namespace
{

constexpr int shownLevels = 5;
// 36 points of 20 twips are 720, half an inch.
constexpr int levelStep = 36 * 20; // twips

PropertySet formatOf(const TextBody& body, int number)
{
    return body.paragraphProperties(body.paragraph(number).start);
}

int levelOf(const TextBody& body, int number)
{
    return paragraphLevel(formatOf(body, number));
}

QString bulletOf(const TextBody& body, int number)
{
    const PropertySet paragraph = formatOf(body, number);
    // Shows the style with the number 1, whatever number the paragraph has in its list.
    if (paragraph.bulletKind() == BulletNumbered)
        return text::numberText(paragraph.get(text::BulletNumberingStyle), 1);
    if (paragraph.bulletKind() != BulletCharacter)
        return {};
    // A negative code would become a huge one as uint, so it counts as 0.
    const auto code = uint(std::max(0, paragraph.get(text::BulletCharacterProperty)));
    // A code of a symbol font may mean another character elsewhere; 0 says that no likeness is
    // known, and the code is shown as it is.
    const uint likeness = text::characterOfSymbolFont(paragraph.text(text::BulletFont), code);
    const uint shown = likeness ? likeness : code;
    return QString::fromUcs4(&shown, 1);
}

int deepestParagraph(const TextBody& body)
{
    int deepest = 0;
    // Only a deeper level replaces the one found, so the first of equals wins: levels 0, 2, 1, 2
    // give paragraph 1.
    for (int number = 1; number < body.paragraphCount(); ++number)
        if (levelOf(body, number) > levelOf(body, deepest))
            deepest = number;
    return deepest;
}

// The one that a paragraph of the level is to look like: the first before it, else the first behind; -1 for none.
int likeOf(const TextBody& body, int paragraph, int level)
{
    // Going from the top finds those before the paragraph first. With levels 0, 1, 1, 0, paragraph
    // 3 on its way to level 1 is to look like paragraph 1.
    for (int number = 0; number < body.paragraphCount(); ++number)
        if (number != paragraph && levelOf(body, number) == level && !body.isBlank(number))
            return number;
    return -1;
}

// Own values of the one become those of the other; what it inherits, the other inherits, too.
void take(PropertySet& to, const PropertySet& from, const std::vector<quint32>& ids)
{
    for (const quint32 id : ids) {
        // Cleared even if nothing is put in its place; the callers apply the set with
        // clearMissingValues, so the paragraph then inherits the value.
        to.clear(id);
        if (from.isOwn(id))
            to.put(id, *from.find(id));
    }
}

const std::vector<quint32> indents{text::LeftIndent, text::FirstLineIndent}; // the distance of the text follows

// Some letters look different: then they mean something, and only the size changes.
bool isUniform(const TextBody& body, TextSpan paragraph)
{
    const PropertySet first = body.runProperties(paragraph.start);
    // The last position isn't compared, so a paragraph of length 0 or 1 counts as uniform.
    for (int at = paragraph.start; at < paragraph.start + paragraph.length - 1;) {
        const PropertySet run = body.runProperties(at);
        if (run.get(text::RunBold) != first.get(text::RunBold) || !(run.fill() == first.fill()))
            return false;
        const TextSpan span = body.run(body.runAt(at));
        // Moves on by at least one position, so that an empty run can't hold the loop.
        at = std::max(at + 1, span.start + span.length);
    }
    return true;
}

HRESULT lookLike(TextBody& body, TextSpan paragraph, const PropertySet& like)
{
    // Decided before the loop, which changes the very runs that are compared.
    const bool takesAll = isUniform(body, paragraph);
    const int end = paragraph.start + paragraph.length;
    for (int at = paragraph.start; at < end;) {
        const TextSpan span = body.run(std::max(0, body.runAt(at)));
        // A run can reach beyond the paragraph: for positions 10 to 20 and a run from 5 to 30, the
        // part ends at 20. It is at least one position long, so the loop ends.
        const int runEnd = std::max(at + 1, std::min(end, span.start + span.length));
        // Starts from the run's own properties, so whatever isn't taken below, such as a link,
        // stays.
        PropertySet look = body.runProperties(at);
        take(look, like, {text::RunSize});
        const bool isLink = look.isOwn(text::RunClickLink);
        if (takesAll)
            take(look, like, {text::RunBold});
        // A link keeps its own colour but still takes size and weight.
        if (takesAll && !isLink)
            take(look, like, {text::RunFill});
        if (const HRESULT code = body.apply(look, at, runEnd - at, clearMissingValues); failed(code))
            return code;
        at = runEnd;
    }
    return S_OK;
}

HRESULT setSize(TextBody& body, TextSpan paragraph, int twips)
{
    PropertySet size(PropertySet::Kind::Run);
    // No smaller than 20 twips, one point. The set holds only the size and is applied without
    // clearMissingValues, so other properties stay.
    size.setSize(std::max(20, twips));
    return body.apply(size, paragraph.start, paragraph.length);
}

// The text's letters against those of the sample, by the first paragraph.
double scaleOf(const TextBody& body, const TextLook& sample)
{
    const ParagraphLook* first = findParagraphByLevel(sample, levelOf(body, 0));
    const int size = first ? first->run.size() : 0;
    // Letters of 360 twips against 480 in the sample give 0.75; without a size to compare with,
    // the sample is taken as it is.
    return size > 0 ? double(body.runProperties(0).size()) / size : 1;
}

HRESULT takeFromSample(TextBody& body, TextSpan paragraph, int level, const ParagraphLook& look, double scale)
{
    PropertySet format = body.paragraphProperties(paragraph.start);
    // A copy, as the look belongs to the sample and pinBulletProperties() changes what it is
    // given.
    PropertySet from = look.paragraph;
    pinBulletProperties(from);
    copyBullet(from, format);
    // Indents shrink or grow with the letters: 720 at a scale of 0.75 becomes 540. One that the
    // sample lacks is left as the paragraph has it.
    for (const quint32 id : indents)
        if (from.has(id))
            format.set(id, int(std::lround(from.get(id) * scale)));
    format.setLevel(level);
    if (const HRESULT code = body.apply(format, paragraph.start, paragraph.length, clearMissingValues); failed(code))
        return code;
    return setSize(body, paragraph, int(std::lround(look.run.size() * scale)));
}

// Nothing in the text shows how the level looks.
HRESULT goOnFromDeepest(TextBody& body, int number, int level)
{
    const TextSpan paragraph = body.paragraph(number);
    const PropertySet before = formatOf(body, number);
    // Read before anything is applied, because the deepest paragraph may be this very one.
    const PropertySet source = formatOf(body, deepestParagraph(body));
    const int steps = level - paragraphLevel(before);
    int sizeFrom = -1;
    // Looks for the first other paragraph that is at most one level higher up than the new one.
    // With levels 0, 1, 0 and paragraph 2 going to level 2, that is paragraph 1. If there is none,
    // the last other paragraph serves; a text of one paragraph leaves -1 and keeps its size.
    for (int other = 0; other < body.paragraphCount(); ++other) {
        if (other == number)
            continue;
        sizeFrom = other;
        if (levelOf(body, other) >= level - 1)
            break;
    }
    const int size = sizeFrom < 0 ? -1 : body.runProperties(body.paragraph(sizeFrom).start).size();

    PropertySet format = before;
    format.setLevel(level);
    if (const HRESULT code = body.apply(format, paragraph.start, paragraph.length, clearMissingValues); failed(code))
        return code;
    // A list of the layout has a look for each level; other texts are moved by hand.
    format = formatOf(body, number);
    const int left = format.get(text::LeftIndent);
    // The new level alone has moved the text, so the layout provides for it, and neither bullet
    // nor size is touched.
    if (left != before.get(text::LeftIndent))
        return S_OK;
    copyBullet(source, format);
    format.set(text::FirstLineIndent, source.get(text::FirstLineIndent));
    // From level 0 to 2 an indent of 720 becomes 720 + 2 * 720 = 2160; steps are negative on the
    // way back. With a first line at -360 the result is at least 360, so the bullet doesn't hang
    // out on the left.
    format.set(text::LeftIndent, std::max({0, -source.get(text::FirstLineIndent), left + steps * levelStep}));
    const HRESULT code = body.apply(format, paragraph.start, paragraph.length, clearMissingValues);
    return failed(code) || size <= 0 ? code : setSize(body, paragraph, size);
}

// The nearest numbered paragraph of its list lends the paragraph its first number, so that they count on.
HRESULT alignLevelNumbering(TextBody& body, int number)
{
    PropertySet format = formatOf(body, number);
    if (format.bulletKind() != BulletNumbered)
        return S_OK;
    const int level = paragraphLevel(format);
    // Walks one way past deeper paragraphs until it meets the same level; a higher one ends the
    // list and gives -1. From paragraph 3 of levels 0, 1, 2, 1 it finds paragraph 1 going up, but
    // in 1, 0, 1 paragraph 2 finds nothing.
    const auto search = [&](int step) {
        for (int other = number + step; other >= 0 && other < body.paragraphCount(); other += step)
            if (const int depth = levelOf(body, other); depth <= level)
                return depth == level ? other : -1;
        return -1;
    };
    const int before = search(-1);
    // Looks behind the paragraph only if there is none of its list before it.
    const int near = before >= 0 ? before : search(1);
    if (near < 0)
        return S_OK;
    const PropertySet other = formatOf(body, near);
    // Another style of numbering, or none, makes it another list, which lends no number.
    if (other.bulletKind() != BulletNumbered ||
        other.get(text::BulletNumberingStyle) != format.get(text::BulletNumberingStyle))
        return S_OK;
    take(format, other, {text::BulletStartNumber});
    const TextSpan paragraph = body.paragraph(number);
    return body.apply(format, paragraph.start, paragraph.length, clearMissingValues);
}

} // namespace

QStringList bulletsOfText(const TextBody& body)
{
    const QString deepest = bulletOf(body, deepestParagraph(body));
    QStringList bullets;
    // The result has five entries whatever the text holds: with levels 0 and 1 only, entries 2 to
    // 4 repeat the bullet of the deepest paragraph.
    for (int level = 0; level < shownLevels; ++level) {
        int first = 0;
        while (first < body.paragraphCount() && levelOf(body, first) != level)
            ++first;
        bullets += first < body.paragraphCount() ? bulletOf(body, first) : deepest;
    }
    return bullets;
}

QStringList bulletsOfSample(const TextBody& sample)
{
    QStringList bullets;
    // One entry for each paragraph in its order; unlike bulletsOfText(), this doesn't look at
    // levels.
    for (int number = 0; number < sample.paragraphCount(); ++number)
        bullets += bulletOf(sample, number);
    return bullets;
}

int levelAt(const TextBody& body, int position)
{
    return paragraphLevel(body.paragraphProperties(position));
}

HRESULT setOutlineLevel(TextBody& body, int position, int level, const TextBody* sample)
{
    const int number = body.paragraphAt(position);
    if (number < 0 || level < 0 || level >= paragraphLevelCount)
        return E_INVALIDARG;
    const TextSpan paragraph = body.paragraph(number);
    HRESULT code = S_OK;
    if (const int like = likeOf(body, number, level); like >= 0) {
        PropertySet format = formatOf(body, number);
        const PropertySet from = formatOf(body, like);
        const PropertySet look = body.runProperties(body.paragraph(like).start);
        take(format, from, bulletPropertyIds);
        take(format, from, indents);
        // take() copies only bullet and indents, so the level has to be set by itself.
        format.setLevel(level);
        code = body.apply(format, paragraph.start, paragraph.length, clearMissingValues);
        if (succeeded(code))
            code = lookLike(body, paragraph, look);
    } else {
        // Without a sample the list of looks is empty, nothing is found in it, and the text has to
        // go on from its deepest paragraph.
        const TextLook looks = sample ? readTextLook(*sample) : TextLook();
        const auto found = std::find_if(looks.begin(), looks.end(), [level](const ParagraphLook& look) {
            return paragraphLevel(look.paragraph) == level;
        });
        code = found != looks.end() ? takeFromSample(body, paragraph, level, *found, scaleOf(body, looks))
                                    : goOnFromDeepest(body, number, level);
    }
    return succeeded(code) ? alignLevelNumbering(body, number) : code;
}
