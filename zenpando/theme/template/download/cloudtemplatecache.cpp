#include "zenpando/theme/template/download/cloudtemplatecache.h"

#include "host/document/presentation.h"

namespace slide_theme::cache
{

uint qHash(const TemplateKey& key, uint seed)
{
    return ::qHash(key.bytes, seed) ^ ::qHash(qMakePair(key.id, key.itemCount));
}

CloudTemplateCache& CloudTemplateCache::instance()
{
    static CloudTemplateCache cache;
    return cache;
}

void CloudTemplateCache::insert(const TemplateKey& key, const CloudTemplateCacheEntry& entry)
{
    if (key.isUsable())
        compartmentOf(key).insert(key, new CloudTemplateCacheEntry(entry));
}

CloudTemplateCacheEntry CloudTemplateCache::find(const TemplateKey& key, bool* found)
{
    const CloudTemplateCacheEntry* entry = compartmentOf(key).object(key);
    if (found)
        *found = entry != nullptr;
    return entry ? *entry : CloudTemplateCacheEntry();
}

bool CloudTemplateCache::contains(const TemplateKey& key) const
{
    return m_themes.contains(key) || m_contents.contains(key);
}

bool CloudTemplateCache::remove(const TemplateKey& key)
{
    return compartmentOf(key).remove(key);
}

void cacheConvertedPresentation(const QByteArray& key, _Presentation& presentation)
{
    if (QByteArray file; !key.isEmpty() && succeeded(presentation.saveToBytes(file)))
        CloudTemplateCache::instance().insert({0, -1, key}, {file, {}});
}

} // namespace slide_theme::cache
