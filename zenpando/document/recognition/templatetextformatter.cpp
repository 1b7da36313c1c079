/*
 * Builds the format for one user paragraph after another from the look of a template text. The
 * outline type and the user's bullet decide which bullet is wanted; then the template's paragraph
 * of that level, a sample text or the user's own bullet supplies it. formatParagraphFromTemplate
 * keeps state about running lists, used bullets and the title's indent, so call it once for each
 * paragraph, in text order. runFormat doesn't touch that state. The look must have at least one
 * paragraph, as its first and last serve as fallbacks.
 */
#include "zenpando/document/recognition/templatetextformatter.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textframe.h"

#include <algorithm>

using text::PropertySet;

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr int sampleSlides[] = {7, 8};
constexpr int deepestSample = 3; // deeper levels look like this one

// The shape with this id, else the last one without any.
const text::TextBody* sampleTextOn(_Slide& slide, const QString& textPartId)
{
    // A body with the wanted id ends the search at once; bodies without an id are just remembered,
    // each replacing the one before. Null means that neither was found.
    const text::TextBody* found = nullptr;
    for (Shape* shape : slide.shapes().range()) {
        const text::TextBody* body = shape->drawing().textBody();
        const QString id = shapeTextPartId(shape);
        if (body && id == textPartId)
            return body;
        if (body && id.isEmpty())
            found = body;
    }
    return found;
}

// Works on a copy, so the look that the paragraph came from stays as it was.
PropertySet pinned(PropertySet paragraph)
{
    pinParagraphFormat(paragraph);
    pinBulletProperties(paragraph);
    return paragraph;
}

} // namespace

TemplateTextFormatter::TemplateTextFormatter(TextLook look, std::optional<OutlineType> type, Samples samples)
    : m_look(std::move(look))
    , m_type(type)
    , m_samples(std::move(samples))
{
}

PropertySet TemplateTextFormatter::formatParagraphFromTemplate(const PropertySet& userParagraph)
{
    const int level = paragraphLevel(userParagraph);
    // A paragraph ends the lists on deeper levels but not its own. With levels 0, 1, 0, 1 the list
    // on level 0 runs on, while the one on level 1 starts again.
    std::fill(m_firstNumbers.begin() + level + 1, m_firstNumbers.end(), 0);
    // Must come before chooseFormat, which may need the kind for a paragraph without a bullet.
    if (level > 0 && paragraphBulletKind(userParagraph) != BulletNone)
        m_subBullet = paragraphBulletKind(userParagraph);

    PropertySet format = chooseFormat(userParagraph);
    // The chosen format may come from the template's first paragraph or a sample of another level,
    // so the user's level is put back.
    format.setLevel(level);
    // Comes after the choice, so that the paragraph is compared with earlier ones and not with
    // itself. The first bullet of a level stays recorded.
    if (!m_bulletNames.contains(level))
        m_bulletNames.insert(level, bulletName(format));
    carryParagraphNumbering(userParagraph, format);
    alignWithTitle(format);
    return format;
}

PropertySet TemplateTextFormatter::runFormat(const PropertySet& userParagraph)
{
    const int level = paragraphLevel(userParagraph);
    const ParagraphLook* found = findParagraphByLevel(m_look, level);
    const ParagraphLook& model = found ? *found : m_look.back();
    PropertySet format = model.run;
    if (paragraphLevel(model.paragraph) == level)
        return format;

    // On another level the text would inherit another look.
    for (const quint32 id : {text::RunFill, text::RunBold, text::RunItalic, text::RunLatinFace, text::RunEastAsianFace})
        format.pin(id);
    // A sample can make the text smaller but not larger: with 20 in the template, a sample of 16
    // gives 16 and one of 24 gives 20.
    const PropertySet* sample = found ? nullptr : findSampleParagraphRun(level, paragraphBulletKind(userParagraph));
    format.setSize(sample ? std::min(format.size(), sample->size()) : format.size());
    return format;
}

// Lists get bullets. A heading above points, and a single text below a heading, get none.
std::optional<int> TemplateTextFormatter::wantedBullet(int level, int userBullet) const
{
    const int listed = userBullet == BulletNumbered ? BulletNumbered : BulletCharacter;
    // A paragraph without a bullet takes the kind last seen below the top level, or a character
    // bullet if there was none.
    const int below = userBullet == BulletNone ? std::max<int>(m_subBullet, BulletCharacter) : userBullet;
    const auto plainUnlessNumbered = userBullet == BulletNumbered ? std::optional(userBullet) : std::nullopt;
    // No value and BulletNone are different answers: the first makes chooseFormat strip the
    // template's bullet, the second lets the template's paragraph pass as it is.
    switch (m_type.value_or(OutlineType::Invalid)) {
    case OutlineType::Multi:
        return listed;
    case OutlineType::OneOne:
        return level == 0 ? listed : plainUnlessNumbered;
    case OutlineType::OneMulti:
        return level == 0 ? plainUnlessNumbered : below;
    case OutlineType::MultiMulti:
        return level == 0 ? listed : below;
    case OutlineType::OneOneOne:
        return level == 1 ? std::nullopt : std::optional(listed);
    default:
        return BulletNone;
    }
}

PropertySet TemplateTextFormatter::chooseFormat(const PropertySet& user)
{
    const int level = paragraphLevel(user);
    const ParagraphLook* model = findParagraphByLevel(m_look, level);
    const std::optional<int> wanted = wantedBullet(level, paragraphBulletKind(user));
    if (!wanted) {
        PropertySet plain = pinned((model ? *model : m_look.front()).paragraph);
        plain.setBulletKind(BulletNone);
        return plain;
    }
    // The template's bullet wins even if its kind is not the wanted one: a numbered paragraph
    // becomes a character bullet where the template has one on that level.
    if (model && (paragraphBulletKind(model->paragraph) != BulletNone || *wanted == BulletNone))
        return pinned(model->paragraph);

    std::optional<PropertySet> sample = findSampleParagraph(level, *wanted);
    if (!sample)
        return withOwnBullet(user);
    // Alignment follows the template, not the sample. Values below AlignLeft are raised to it.
    const int alignment = (model ? *model : m_look.front()).paragraph.get(text::ParagraphAlignment);
    sample->set(text::ParagraphAlignment, std::max<int>(alignment, AlignLeft));
    return *sample;
}

// The template's text has no room for bullets and levels, so they get as much as its letters are high.
PropertySet TemplateTextFormatter::withOwnBullet(const PropertySet& user) const
{
    PropertySet format = pinned(m_look.front().paragraph);
    copyBullet(user, format);
    format.clear(text::BulletColor); // was chosen for another ground
    format.set(text::BulletColorFollows, 1);

    const int step = m_look.front().run.size();
    const int kind = paragraphBulletKind(user);
    // The bullet hangs to the left of the text. With size 20, a numbered paragraph on level 1 gets
    // 20 * 3 / 2 = 30 of hanging, a left indent of 20 + 30 = 50 and a first line at -30, so the
    // number begins at 20.
    const int hanging = kind == BulletNumbered ? step * 3 / 2 : kind == BulletNone ? 0 : step;
    if (hanging > 0 || paragraphLevel(user) > 0) {
        format.set(text::LeftIndent, paragraphLevel(user) * step + hanging);
        format.set(text::FirstLineIndent, -hanging);
    }
    return format;
}

const std::vector<TextLook>& TemplateTextFormatter::sampleTexts()
{
    if (m_sampleTexts)
        return *m_sampleTexts;
    // Set before the file is asked for, so a missing file or slide is remembered as an empty list
    // and not looked up again.
    m_sampleTexts.emplace();
    _Presentation* file = m_samples.file ? m_samples.file() : nullptr;
    for (const int number : sampleSlides) {
        _Slide* slide = file ? file->slides().item(number) : nullptr;
        if (const text::TextBody* body = slide ? sampleTextOn(*slide, m_samples.textPartId) : nullptr)
            m_sampleTexts->push_back(readTextLook(*body));
    }
    return *m_sampleTexts;
}

// A bullet that this level has used itself is fine, even if another level has it too. Bullets
// without a name don't count as used.
bool TemplateTextFormatter::isUsedOnAnotherLevel(const PropertySet& bullet, int level) const
{
    const QString name = bulletName(bullet);
    const QList<int> levels = m_bulletNames.keys(name);
    return !name.isEmpty() && !levels.isEmpty() && !levels.contains(level);
}

// The sample of the level. When another level has its bullet already, a deeper sample lends its own.
std::optional<PropertySet> TemplateTextFormatter::findSampleParagraph(int level, int bulletKind)
{
    for (const TextLook& samples : sampleTexts()) {
        std::optional<PropertySet> found;
        for (const ParagraphLook& sample : samples) {
            const int own = paragraphLevel(sample.paragraph);
            // Just the leading paragraphs of the wanted kind are looked at. If the first is of
            // another kind, the next sample text gets its turn.
            if (paragraphBulletKind(sample.paragraph) != bulletKind)
                break;
            // Indents and the rest come from the first match, the bullet perhaps from a later
            // paragraph. If level 0 has used the bullet of the level 1 sample, level 1 keeps that
            // sample's format and takes the bullet of the level 2 sample. The deepest sample lends
            // its bullet even if that is in use.
            if (!found && (own == level || own == deepestSample))
                found = pinned(sample.paragraph);
            if (found && (own == deepestSample || !isUsedOnAnotherLevel(sample.paragraph, level))) {
                copyBullet(sample.paragraph, *found);
                break;
            }
        }
        if (found)
            return found;
    }
    return std::nullopt;
}

// The result points into m_sampleTexts, which is filled once and then stays.
const PropertySet* TemplateTextFormatter::findSampleParagraphRun(int level, int bulletKind)
{
    for (const TextLook& samples : sampleTexts())
        if (const PropertySet* run = findRunByLevel(samples, level, bulletKind))
            return run;
    return nullptr;
}

// The template says how numbers look, the user where they begin.
void TemplateTextFormatter::carryParagraphNumbering(const PropertySet& user, PropertySet& format)
{
    int& first = m_firstNumbers[size_t(paragraphLevel(user))];
    // A paragraph without a number ends the list on its level, so the next numbered one there
    // starts a new list.
    if (format.bulletKind() != BulletNumbered) {
        first = 0;
        return;
    }
    // The first paragraph of a list fixes the start for all that follow. If the user's paragraphs
    // start at 3 and then 4, both get 3, as the start belongs to the list and not to the
    // paragraph.
    if (first == 0)
        first = user.bulletKind() == BulletNumbered ? std::max(1, user.get(text::BulletStartNumber)) : 1;
    format.set(text::BulletStartNumber, first);
}

// A single text below a heading begins where the heading's letters do.
void TemplateTextFormatter::alignWithTitle(PropertySet& format)
{
    if (m_type != OutlineType::OneOne && m_type != OutlineType::OneOneOne)
        return;
    // The indent is remembered from the last paragraph on level 0, so the heading must have been
    // formatted before its text. A negative indent counts as 0.
    if (paragraphLevel(format) == 0) {
        m_titleIndent = std::max(0, format.get(text::LeftIndent));
    } else if (paragraphLevel(format) == 1 && paragraphBulletKind(format) == BulletNone) {
        format.set(text::LeftIndent, m_titleIndent);
        format.set(text::FirstLineIndent, 0);
    }
}

} // namespace BEAUTIFYDOCUMENT
