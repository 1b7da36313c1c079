/*
 * Keeps pairs of name and value behind one interface, either passed through to a document's Tags
 * or held in a map in memory. Clearing and copying write through that interface, so they serve
 * both kinds. Neither is undone on failure: what was removed or written before the failing tag
 * stays so.
 */
#include "zenpando/document/units/kbeautifytags.h"

#include "zenpando/document/base/tag_keys.h"

#include "host/document/tags.h"

#include <QStringList>

#include <iterator>

int KPandoBeautifyTags::count() const
{
    return m_tags.count();
}

QString KPandoBeautifyTags::value(const QString& name, const QString& fallback) const
{
    QString value = m_tags.value(name);
    if (value.isEmpty())
        return fallback;
    return value;
}

HRESULT KPandoBeautifyTags::setValue(const QString& name, const QString& value)
{
    return m_tags.add(name, value);
}

HRESULT KPandoBeautifyTags::remove(const QString& name)
{
    return m_tags.remove(name);
}

QString KPandoBeautifyTags::nameAt(int position) const
{
    return m_tags.name(position);
}

QString KPandoBeautifyTags::valueAt(int position) const
{
    return m_tags.value(position);
}

QString KBeautifyTagsContainer::value(const QString& name, const QString& fallback) const
{
    return m_values.value(name, fallback);
}

HRESULT KBeautifyTagsContainer::setValue(const QString& name, const QString& value)
{
    m_values.insert(name, value);
    // Set even when the value is the one that was there already.
    m_isModified = true;
    return S_OK;
}

HRESULT KBeautifyTagsContainer::remove(const QString& name)
{
    if (m_values.remove(name) > 0)
        m_isModified = true;
    return S_OK;
}

QString KBeautifyTagsContainer::nameAt(int position) const
{
    // The map has no access by position, so this walks from the start; the range is checked first
    // because a step past the end is undefined.
    return position >= 0 && position < count() ? std::next(m_values.begin(), position).key() : QString();
}

QString KBeautifyTagsContainer::valueAt(int position) const
{
    return position >= 0 && position < count() ? std::next(m_values.begin(), position).value() : QString();
}

HRESULT clearTags(KBeautifyTags& tags, TagsToClear which)
{
    // Names are gathered before anything is removed, since a removal moves later tags down: with
    // position 0 gone, the old 1 would be skipped at i = 1.
    QStringList names;
    for (int i = 0; i < tags.count(); ++i) {
        const QString name = tags.nameAt(i);
        const bool isFamily = name.startsWith(TagKey::familyPrefix);
        // For OutsideFamily the right side is false, so names without the prefix match.
        if (which == TagsToClear::All || isFamily == (which == TagsToClear::Family))
            names.append(name);
    }
    for (const QString& name : names)
        if (const HRESULT code = tags.remove(name); failed(code))
            return code;
    return S_OK;
}

HRESULT copyTags(const Tags& source, KBeautifyTags& target, bool familyOnly)
{
    for (int i = 0; i < source.count(); ++i) {
        const QString name = source.name(i);
        const QString value = source.value(i);
        if (value.isEmpty() || (familyOnly && !name.startsWith(TagKey::familyPrefix)))
            continue;
        if (const HRESULT code = target.setValue(name, value); failed(code))
            return code;
    }
    return S_OK;
}
