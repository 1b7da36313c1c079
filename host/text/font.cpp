/*
 * Reads and changes the character formatting of a range in a text body. Reading goes through
 * commonValue(), which compares the runs that the range touches and gives a separate mixed value
 * when they differ. The setters first compare the new value with what the getter reports and
 * return S_OK without touching the text when the two agree; otherwise applyValue() hands the body
 * a set with that one property. No formatting is cached, so each call sees the text as it is then.
 */
#include "host/text/textframe.h"

#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <cmath>
#include <functional>

namespace
{

constexpr double twipsPerPoint = 20;

using text::PropertySet;

// One value for all runs that a range touches; the other one when they differ.
template<class T>
T commonValue(text::TextBody* body, int start, int length, const T& mixed,
              const std::function<T(const PropertySet&)>& read)
{
    // Without a body, or with a start that lies in no run, the answer is the mixed value.
    if (!body || body->runAt(start) < 0)
        return mixed;
    // The end stays inside the text, and the maximum serves an empty range: with start 5 and
    // length 0 the last position would be 4, perhaps in the run before, and then the run at 5
    // counts alone.
    const int last = std::max(body->runAt(start), body->runAt(std::min(start + length, body->length()) - 1));
    // The first run always counts, even if it is only the end mark, so an empty text still has
    // formatting to report.
    const T first = read(body->runProperties(start));
    for (int run = body->runAt(start) + 1; run <= last; ++run) {
        const text::TextSpan span = body->run(run);
        // The mark at the end of a text says nothing about it.
        const bool isOnlyMark = span.length == 1 && body->text(span.start, 1) == QChar(QChar::CarriageReturn);
        if (!isOnlyMark && !(read(body->runProperties(span.start)) == first))
            return mixed;
    }
    return first;
}

// Needs a body. The getters call it only inside the function that they give to commonValue(),
// which has already returned if there is no body.
const drawing::ThemeFontScheme* fontsOf(const text::TextBody* body)
{
    return body->owner().page().themeAgent().fontScheme();
}

HRESULT applyValue(text::TextBody* body, int start, int length, quint32 id, text::PropertyValue value)
{
    if (!body)
        return E_FAIL;
    PropertySet set(PropertySet::Kind::Run);
    set.put(id, std::move(value));
    // A range past the end is cut: with 10 characters, a start of 8 and a length of 5, 2 remain.
    return body->apply(set, start, std::min(length, body->length() - start));
}

// A theme's name may be followed by the face that it led to when the text was copied.
QString themeNameIn(const QString& name)
{
    // "+mn-lt Some Face" becomes "+mn-lt", so that the theme's name alone is stored; other names
    // pass unchanged.
    for (const char* theme : {"+mj-lt", "+mn-lt", "+mj-ea", "+mn-ea"})
        if (name.startsWith(QLatin1String(theme)))
            return QLatin1String(theme);
    return name;
}

} // namespace

Font::Font(text::TextBody* body, int start, int length)
    : m_body(body)
    , m_start(start)
    , m_length(length)
{
}

float Font::size() const
{
    const int twips =
        commonValue<int>(m_body, m_start, m_length, TriMixed, [](const PropertySet& set) { return set.size(); });
    if (twips == TriMixed)
        return TriMixed;
    // The size as shown: 360 twips at a scale of 0.9 are 18 * 0.9 = 16.2 points. There is a body
    // here, since a missing one has given TriMixed above.
    return static_cast<float>(twips / twipsPerPoint * m_body->shownFontScale());
}

HRESULT Font::setSize(float points)
{
    // Written as a negation so that NaN is refused too.
    if (!(points >= 1 && points <= 4000))
        return E_INVALIDARG;
    if (points == size())
        return S_OK;
    // Stored in whole twips: 10.5 points become 210.
    return applyValue(m_body, m_start, m_length, text::RunSize, static_cast<int>(std::lround(points * twipsPerPoint)));
}

QString Font::name() const
{
    // The face after the theme has been resolved, not the "+mn-lt" that may be stored; empty when
    // the runs differ.
    return commonValue<QString>(m_body, m_start, m_length, {}, [this](const PropertySet& set) {
        return text::characterStyle(set, fontsOf(m_body)).latin;
    });
}

HRESULT Font::setName(const QString& name)
{
    if (name.isEmpty())
        return E_INVALIDARG;
    // Compared with the resolved name, so choosing the face that the theme already leads to leaves
    // the theme reference in place.
    return name == this->name() ? S_OK : applyValue(m_body, m_start, m_length, text::RunLatinFace, themeNameIn(name));
}

QString Font::eastAsianName() const
{
    return commonValue<QString>(m_body, m_start, m_length, {}, [this](const PropertySet& set) {
        return text::characterStyle(set, fontsOf(m_body)).eastAsian;
    });
}

HRESULT Font::setEastAsianName(const QString& name)
{
    if (name.isEmpty())
        return E_INVALIDARG;
    if (name == eastAsianName())
        return S_OK;
    return applyValue(m_body, m_start, m_length, text::RunEastAsianFace, themeNameIn(name));
}

quint32 Font::themeReference(Script script) const
{
    const quint32 id = script == EastAsian ? text::RunEastAsianFace : text::RunLatinFace;
    // Reads the stored name, since the resolved one no longer shows the theme. Differing runs give
    // an empty name and so OwnFace.
    const QString name =
        commonValue<QString>(m_body, m_start, m_length, {}, [id](const PropertySet& set) { return set.text(id); });
    return name.startsWith(QLatin1String("+mj"))   ? MajorFont
           : name.startsWith(QLatin1String("+mn")) ? MinorFont
                                                   : OwnFace;
}

namespace
{

int flag(text::TextBody* body, int start, int length, quint32 id)
{
    return commonValue<int>(body, start, length, TriMixed,
                            [id](const PropertySet& set) { return triState(set.get(id) > 0); });
}

HRESULT setFlag(text::TextBody* body, int start, int length, quint32 id, bool on)
{
    // A mixed range matches neither state and is written as a whole.
    if (flag(body, start, length, id) == triState(on))
        return S_OK;
    return applyValue(body, start, length, id, on ? 1 : 0);
}

} // namespace

int Font::bold() const
{
    return flag(m_body, m_start, m_length, text::RunBold);
}

HRESULT Font::setBold(bool on)
{
    return setFlag(m_body, m_start, m_length, text::RunBold, on);
}

int Font::italic() const
{
    return flag(m_body, m_start, m_length, text::RunItalic);
}

HRESULT Font::setItalic(bool on)
{
    return setFlag(m_body, m_start, m_length, text::RunItalic, on);
}

int Font::underline() const
{
    return flag(m_body, m_start, m_length, text::RunUnderline);
}

HRESULT Font::setUnderline(bool on)
{
    return setFlag(m_body, m_start, m_length, text::RunUnderline, on);
}

int Font::shadow() const
{
    return commonValue<int>(m_body, m_start, m_length, TriMixed, [](const PropertySet& set) {
        const auto effects = set.value<drawing::EffectList>(text::RunEffects);
        return triState(effects.outerShadow || effects.innerShadow || effects.presetShadow);
    });
}

drawing::Fill Font::fill() const
{
    return commonValue<drawing::Fill>(
        m_body, m_start, m_length, drawing::Fill(drawing::FillType::Mixed), [](const PropertySet& set) {
            // Where no fill is set, the text counts as filled with the theme's Text1, so setting
            // that colour there writes nothing.
            return set.has(text::RunFill) ? set.fill() : drawing::Fill::solid(drawing::Color(drawing::Color::Text1));
        });
}

HRESULT Font::setFill(const drawing::Fill& fill)
{
    return fill == this->fill() ? S_OK : applyValue(m_body, m_start, m_length, text::RunFill, fill);
}

drawing::Color Font::color() const
{
    return fill().color();
}

HRESULT Font::setColor(const drawing::Color& color)
{
    // This value isn't a colour to store but a request to keep what is there, which counts as
    // success.
    if (color.getScheme() == drawing::Color::LeaveUnchanged)
        return S_OK;
    return setFill(drawing::Fill::solid(color));
}

drawing::Color Font::highlight() const
{
    drawing::Color none;
    none.setTransparency(1);
    return commonValue<drawing::Color>(m_body, m_start, m_length, none, [&none](const PropertySet& set) {
        return set.has(text::RunHighlight) ? set.value<drawing::Color>(text::RunHighlight) : none;
    });
}

HRESULT Font::setHighlight(const drawing::Color& color)
{
    if (color.getScheme() == drawing::Color::LeaveUnchanged || color == highlight())
        return S_OK;
    return applyValue(m_body, m_start, m_length, text::RunHighlight, color);
}

drawing::Outline Font::line() const
{
    return commonValue<drawing::Outline>(m_body, m_start, m_length, {}, [](const PropertySet& set) {
        return set.value<drawing::Outline>(text::RunOutline);
    });
}

HRESULT Font::setLine(const drawing::Outline& line)
{
    return line == this->line() ? S_OK : applyValue(m_body, m_start, m_length, text::RunOutline, line);
}

drawing::Effects Font::effects() const
{
    return commonValue<drawing::Effects>(m_body, m_start, m_length, {}, [](const PropertySet& set) {
        return set.value<drawing::Effects>(text::RunEffects);
    });
}

HRESULT Font::setEffects(const drawing::Effects& effects)
{
    return effects == this->effects() ? S_OK : applyValue(m_body, m_start, m_length, text::RunEffects, effects);
}
