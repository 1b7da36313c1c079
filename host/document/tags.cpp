/*
 * Reads and writes the tags of one model object in the store that its package keeps for the
 * object's node. The store is looked up anew in each call; when there is none, reading answers 0,
 * false or an empty text, and writing fails with E_FAIL. add and remove both end in set, where a
 * value of nullopt means removal.
 */
#include "host/document/tags.h"

#include "host/document/presentation.h"
#include "host/document/tagnotes.h"
#include "host/package/journal.h"

Tags::Tags(AbstractModel& owner)
    : m_owner(owner)
{
}

package::TagStore* Tags::store() const
{
    return m_owner.isFree() || !m_owner.takesTags() ? nullptr : &m_owner.presentation().package().tags(m_owner.node());
}

int Tags::count() const
{
    const package::TagStore* tags = store();
    return tags ? int(tags->entries.size()) : 0;
}

QString Tags::name(int position) const
{
    const package::TagStore* tags = store();
    return tags && position >= 0 && position < int(tags->entries.size()) ? tags->entries[position].name : QString();
}

QString Tags::value(int position) const
{
    const package::TagStore* tags = store();
    return tags && position >= 0 && position < int(tags->entries.size()) ? tags->entries[position].value : QString();
}

QString Tags::value(const QString& name) const
{
    const package::TagStore* tags = store();
    const int position = tags ? tags->indexOf(name) : -1;
    return position >= 0 ? tags->entries[position].value : QString();
}

bool Tags::contains(const QString& name) const
{
    const package::TagStore* tags = store();
    return tags && tags->indexOf(name) >= 0;
}

HRESULT Tags::add(const QString& name, const QString& value)
{
    return name.isEmpty() ? E_INVALIDARG : set(name, value);
}

HRESULT Tags::remove(const QString& name)
{
    return set(name, std::nullopt);
}

HRESULT Tags::clear()
{
    const package::TagStore* tags = store();
    if (!tags)
        return E_FAIL;
    // The loop takes entries out of the store, so it runs over a copy of the list.
    const std::vector<package::TagStore::Entry> all = tags->entries;
    return m_owner.presentation().transactionTool().changeTags([&] {
        for (const package::TagStore::Entry& entry : all)
            m_owner.journal().setTag(*store(), entry.name, std::nullopt);
        return S_OK;
    });
}

HRESULT Tags::set(const QString& name, const std::optional<QString>& value)
{
    package::TagStore* tags = store();
    if (!tags)
        return E_FAIL;
    TransactionTool& tool = m_owner.presentation().transactionTool();
    // The open step must not record this tag, or cancelling or undoing the step would take it
    // back. Recording goes on again afterwards because begin switched it on for the step. With no
    // step open, changeTags below decides whether the tag is recorded.
    if (TagNotes::areBeingMade() && tool.depth() > 0) {
        m_owner.journal().setRecordTags(false);
        m_owner.journal().setTag(*tags, name, value);
        m_owner.journal().setRecordTags(true);
        return S_OK;
    }
    return tool.changeTags([&] {
        m_owner.journal().setTag(*tags, name, value);
        return S_OK;
    });
}
