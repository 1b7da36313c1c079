// The files of the templates that were used last: four themes, and four contents files beside them. Whether a file is
// still the right one is for its user to decide. For the UI thread.
#pragma once

#include <QByteArray>
#include <QCache>
#include <QString>

class _Presentation;

namespace slide_theme::cache
{

struct TemplateKey {
    int id = 0;
    int itemCount = -1; // of a contents file
    QByteArray bytes;   // for files that have no id

    bool isUsable() const { return id >= 1 || !bytes.isEmpty(); }
    bool isContents() const { return isUsable() && itemCount > 0; }
    int number() const { return isContents() ? itemCount : id; }
    bool operator==(const TemplateKey&) const = default;
};
uint qHash(const TemplateKey& key, uint seed = 0);

struct CloudTemplateCacheEntry {
    QByteArray data;
    QString fileKey;
};

// Keys that are not usable are never there.
class ICloudTemplateCache
{
public:
    virtual ~ICloudTemplateCache() = default;

    virtual void insert(const TemplateKey& key, const CloudTemplateCacheEntry& entry) = 0;
    virtual CloudTemplateCacheEntry find(const TemplateKey& key, bool* found = nullptr) = 0; // counts as a use
    virtual bool contains(const TemplateKey& key) const = 0;
    virtual bool remove(const TemplateKey& key) = 0;
};

class CloudTemplateCache : public ICloudTemplateCache
{
public:
    static CloudTemplateCache& instance();

    void insert(const TemplateKey& key, const CloudTemplateCacheEntry& entry) override;
    CloudTemplateCacheEntry find(const TemplateKey& key, bool* found = nullptr) override;
    bool contains(const TemplateKey& key) const override;
    bool remove(const TemplateKey& key) override;

private:
    static constexpr int entryLimit = 4;
    using Compartment = QCache<TemplateKey, CloudTemplateCacheEntry>;

    Compartment& compartmentOf(const TemplateKey& key) { return key.itemCount < 1 ? m_themes : m_contents; }

    Compartment m_themes{entryLimit};
    Compartment m_contents{entryLimit};
};

// A theme that was made of a presentation is found again as {0, -1, key}. An empty key keeps nothing.
void cacheConvertedPresentation(const QByteArray& key, _Presentation& presentation);

// Holds the key from the start of a conversion to its end.
class LocalTemplateCacheHepler
{
public:
    void setKey(const QByteArray& fingerprint) { m_key = fingerprint; }
    void put(_Presentation& presentation) const { cacheConvertedPresentation(m_key, presentation); }

private:
    QByteArray m_key;
};

} // namespace slide_theme::cache
