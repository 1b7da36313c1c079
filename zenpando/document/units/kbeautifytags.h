// The tags of a unit or slide, whether they stand in a document or only in memory. Names are exact, case included.
#pragma once

#include "host/base/result.h"

#include <QMap>
#include <QString>

class Tags;

class KBeautifyTags
{
public:
    virtual ~KBeautifyTags() = default;

    virtual int count() const = 0;
    virtual QString value(const QString& name, const QString& fallback = {}) const = 0;
    virtual HRESULT setValue(const QString& name, const QString& value) = 0;
    virtual HRESULT remove(const QString& name) = 0; // 0 also when there is none
    virtual QString nameAt(int position) const = 0;  // from 0; empty outside
    virtual QString valueAt(int position) const = 0;
};

// Those of a shape, slide, layout or master. An empty value reads as the fallback.
class KPandoBeautifyTags : public KBeautifyTags
{
public:
    explicit KPandoBeautifyTags(Tags& tags)
        : m_tags(tags)
    {
    }

    int count() const override;
    QString value(const QString& name, const QString& fallback = {}) const override;
    HRESULT setValue(const QString& name, const QString& value) override;
    HRESULT remove(const QString& name) override;
    QString nameAt(int position) const override;
    QString valueAt(int position) const override;

private:
    Tags& m_tags;
};

// For units that have no shape. Ordered by name; an empty value is a value.
class KBeautifyTagsContainer : public KBeautifyTags
{
public:
    bool isModified() const { return m_isModified; }

    int count() const override { return m_values.size(); }
    QString value(const QString& name, const QString& fallback = {}) const override;
    HRESULT setValue(const QString& name, const QString& value) override;
    HRESULT remove(const QString& name) override;
    QString nameAt(int position) const override;
    QString valueAt(int position) const override;

private:
    QMap<QString, QString> m_values;
    bool m_isModified = false;
};

enum class TagsToClear {
    All,
    Family,        // the module's own
    OutsideFamily, // everyone else's
};
// The first failure ends it.
HRESULT clearTags(KBeautifyTags& tags, TagsToClear which = TagsToClear::All);
// Adds to the tags that are there. Empty values are left out. The first failure ends it.
HRESULT copyTags(const Tags& source, KBeautifyTags& target, bool familyOnly = false);
